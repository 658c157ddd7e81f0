#include "norvlumo/reader/annotations/context.h"

#include <unordered_set>

#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/product/assembly/assembly_node.h"
#include "norvlumo/reader/product/product_neighbours.h"

namespace norvlumo::tps {
namespace {

bool HasExtension(std::string_view path, std::string_view extension) {
  return path.size() >= extension.size() &&
         EqualIgnoringCase(path.substr(path.size() - extension.size()), extension);
}

CKv_ERROR StatusOfAttribute(const Object* owner, const char* name, bool isRead) {
  if (!Has(owner, name)) return CKV_ATTRIBUTE_MISSING;
  return Object::FindValue(owner, name) == nullptr ? CKV_VALUE_MISSING : DoneIf(isRead);
}

}  // namespace

SharedContext Context::Of(CKvPartInside& part) {
  auto context = std::make_shared<Context>();
  context->document = &part;
  context->part = &part;
  context->annotations = part.Block(ContainerSlot::kPart);
  context->drafting = part.Block(ContainerSlot::kDrawing);
  context->parameterOwner_ = part.AsParameterOwner();
  context->ListPart();
  context->BuildIndex();
  return context;
}

SharedContext Context::Of(const CKvProdAsm& product) {
  auto context = std::make_shared<Context>();
  CKvProdApp& loader = *product.GetLoader();
  context->document = &loader;
  context->node = &product;
  context->annotations = loader.GetBlock(ContainerSlot::kTtrs);
  context->drafting = loader.GetBlock(ContainerSlot::kDrawing);
  context->product = loader.GetBlock(ContainerSlot::kProduct);
  context->parameterOwner_ = assembly::ParameterOwnerOf(product);
  context->ListProduct();
  context->BuildIndex();
  return context;
}

void Context::ListPart() {
  using namespace KvTPSKind;
  for (std::int32_t i = 0; i < Block::GetReferenceCount(annotations); ++i) {
    const Object* object = Block::GetReference(annotations, i);
    if (Object::GetBrpLocationFlag(object) != 1) continue;
    const std::int32_t kind = GetAnnotationKind(object);
    if (kind == kSet) set = object;
    if (IsOneOf(kind, kView, kReferenceFrame, kCapture) || Data(object, "AnnotBloc").Links() > 0)
      listed[kind].push_back(object);
  }
  for (std::int32_t i = 0; i < Block::GetFeatureCount(annotations); ++i) {
    const Object* feature = Block::GetFeature(annotations, i);
    const std::int32_t kind = IsConstruction(feature) ? GetAnnotationKind(feature) : kNone;
    if (kind >= kExtendedCylinder && kind <= kThread) listed[kind].push_back(feature);
  }
}

void Context::ListProduct() {
  const Object* owner = Any(Block::FindMappedId(annotations, Object::GetSignedId(node->GetProductObject())));
  const Object* found = Reference(RawIdOf(Referenced(owner, "ListOfExtensions"), "TPSSets"));
  if (GetAnnotationKind(found) != KvTPSKind::kSet) return;
  set = found;
  for (const char* name : {"SetBloc", "SetViewBloc", "SetCaptureBloc"}) {
    const Data list(set, name);
    // The first view is the active one, which is listed again.
    for (std::int32_t i = ViewOf(name) == "SetViewBloc" ? 1 : 0; i < list.Ids(); ++i) {
      if (const Object* object = Reference(list.Id(i))) listed[GetAnnotationKind(object)].push_back(object);
      const Object* feature = Feature(list.Id(i));
      if (GetAnnotationKind(feature) != KvTPSKind::kNone)
        listed[GetAnnotationKind(feature)].push_back(feature);
    }
  }
}

void Context::BuildIndex() {
  using namespace KvTPSKind;
  release = parameterOwner_.release;
  for (std::int32_t i = 0; standard == nullptr && i < Block::GetFeatureCount(drafting); ++i) {
    if (ViewOf(Object::GetName(Block::GetFeature(drafting, i))) == "DrwStandard")
      standard = Block::GetFeature(drafting, i);
  }

  std::unordered_set<std::int32_t> displayed;
  std::vector<std::pair<const Object*, std::int32_t>> candidates;
  bool areViewsSound = true;
  for (std::int32_t i = 0; i < Block::GetReferenceCount(annotations); ++i) {
    const Object* object = Block::GetReference(annotations, i);
    if (Object::GetBrpLocationFlag(object) != 1) continue;
    const std::int32_t kind = GetAnnotationKind(object);
    if (kind == kView) {
      const Data view(object, "ViewBloc");
      areViewsSound = areViewsSound && view.Links() > 0;
      if (areViewsSound) views_.try_emplace(view.Link(0), object);
    } else if (IsTtrs(object)) {
      const Data represented(object, "RepresentedTTRS");
      if (Data(object, "Nature").Int(1) == 1 && represented.Ids() == 1)
        representing_.try_emplace(represented.Id(0), object);
    } else if (!IsOneOf(kind, kNone, kSet, kReferenceFrame, kLeader, kNote)) {
      candidates.emplace_back(object, kind);
      if (const std::int32_t id = DisplayedDimensionOf(object)) displayed.insert(id);
    }
  }

  const auto isDisplayed = [&](const Object* object) {
    return displayed.contains(Object::GetSignedId(object));
  };
  std::erase_if(listed[kDimension], isDisplayed);
  for (const auto& [object, kind] : candidates) {
    const Object* view = DraftingViewOf(DisplayOf(object));
    if (view == nullptr || (IsOneOf(kind, kDimension, kCoordDimension) && isDisplayed(object))) continue;
    ViewMembers& members = members_[view];
    members.all.push_back(object);
    members.byKind[kind].push_back(object);
  }
}

const char* Context::LinkPath(std::int32_t link) const {
  bool isFound = false;
  bool isMatch = false;
  return CKvDocProp::ResolveLinkPath(document->GetDocProp(), link, isFound, isMatch);
}

SharedContext Context::OpenLinkedPart(std::int32_t link) const {
  if (SharedContext open = linkedParts_[link].lock()) return open;
  try {
    const char* path = LinkPath(link);
    if (path == nullptr) return nullptr;
    std::shared_ptr<CKvPartInside> opened =
        CKvPartInside::Open(path, {}, DocumentKind::kPart, {.loadAnnotations = 1, .loadFeatures = 1});
    if (!opened) return nullptr;
    const auto context = std::const_pointer_cast<Context>(Of(*opened));
    context->openedPart_ = std::move(opened);
    linkedParts_[link] = context;
    return context;
  } catch (...) {
    return nullptr;
  }
}

SharedContext Context::OpenLinkedDocument(std::int32_t link) const {
  const std::string_view path = ViewOf(LinkPath(link));
  if (HasExtension(path, ".CATPart")) return OpenLinkedPart(link);
  if (node == nullptr || !HasExtension(path, ".CATProduct")) return nullptr;
  const std::string file = platform::FileIdentity(std::string(path).c_str());
  const CKvProdAsm* found = nullptr;
  node->VisitDescendants([&](const CKvProdAsm& below) {
    if (found == nullptr && below.IsOwner() && platform::FileIdentity(below.GetSource().path.stored) == file)
      found = &below;
  });
  return found == nullptr ? nullptr : Of(*found);
}

const Object* Context::DisplayOf(const Object* object, const char* blockName) const {
  const Data link(object, blockName);
  return link ? FeatureIn(drafting, link.Link(0)) : nullptr;
}

const Object* Context::ViewHolding(const Object* feature) const {
  const Object* view = DraftingViewOf(feature);
  return view == nullptr ? nullptr : features::ValueOr(views_, Object::GetSignedId(view), nullptr);
}

const ViewMembers& Context::MembersOf(const Object* draftingView) const {
  static const ViewMembers kNoMembers;
  const auto found = members_.find(draftingView);
  return found == members_.end() ? kNoMembers : found->second;
}

const Object* Context::RepresentingTtrs(std::int32_t id) const {
  return features::ValueOr(representing_, id, nullptr);
}

std::optional<std::int32_t> Context::BodyTagOf(std::int32_t featureId) const {
  const CKvMfBrpScope* scope =
      part == nullptr ? nullptr : part->GetMfBrpBlock().GetScopeOfFeature(featureId, 0);
  return scope == nullptr ? std::nullopt : std::optional(scope->GetGuidTag());
}

Parameter Context::CreateParameter(const Object* literal) const {
  return IsParameter(literal) ? std::make_unique<CKvUserParameter>(literal, parameterOwner_) : nullptr;
}

Surface Context::CreateSurface(const Object* object) const {
  return object == nullptr ? nullptr : std::make_unique<CKvUserSurface>(object, shared_from_this());
}

CKv_ERROR Context::Build(const Object* object, Shape& shape, CKv_ERROR missing, CKv_ERROR notBuilt) const {
  shape = CreateAnnotation(object);
  return object == nullptr ? missing : DoneIf(shape != nullptr, notBuilt);
}

CKv_ERROR Context::GetParameter(const Object* owner, const char* name, Parameter& parameter) const {
  const Object* literal = Referenced(owner, name);
  parameter = Object::GetKind(literal) == Object::kLiteral ? CreateParameter(literal) : nullptr;
  return StatusOfAttribute(owner, name, parameter != nullptr);
}

CKv_ERROR Context::GetUserSurface(const Object* owner, const char* name, Surface& surface) const {
  surface = IsTtrs(Referenced(owner, name)) ? CreateSurface(Referenced(owner, name)) : nullptr;
  return StatusOfAttribute(owner, name, surface != nullptr);
}

CKv_ERROR Context::GetAssociatedGeometry(const Object* owner, const char* name, Shape& shape) const {
  const Object* target = Reference(RawIdOf(Referenced(owner, name), "PositionnalReference"));
  shape = CreateAnnotation(target);
  return DoneIf(IsTtrs(target), CKV_OBJECT_MISSING);
}

CKv_ERROR Context::GetBasicDimensions(const Object* owner, Collection& dimensions) const {
  const Data ids(owner, "BasicDimBloc");
  std::vector<std::unique_ptr<CKvObject>> entries;
  for (std::int32_t i = 0; i < ids.Ids(); ++i) {
    const Object* object = Reference(ids.Id(i));
    entries.push_back(GetAnnotationKind(object) == KvTPSKind::kDimension ? CreateAnnotation(object)
                                                                         : nullptr);
  }
  dimensions = Collect(std::move(entries));
  return CKV_DONE;
}

const DataBlock* Context::StandardData() const { return document->GetDataBlock().get(); }
const CKvStdBlock* Context::StdBlock() const { return document->GetStdBlock().get(); }

}  // namespace norvlumo::tps
