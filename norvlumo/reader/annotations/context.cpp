/*
 * Ties annotation objects to the document they come from: its blocks, its index, its parameters
 * and the documents it links to. Of makes a context for a part or for a node of an assembly, At
 * moves a copy to another node, and the OpenLinked methods lead on to the contexts of other
 * documents. The remaining methods follow stored references and turn their targets into reader
 * objects, mostly with a status that tells why there is none. Created objects get the context by
 * shared_from_this, so a Context must be owned by a shared_ptr.
 */
#include "norvlumo/reader/annotations/context.h"

#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/product/assembly/assembly_node.h"
#include "norvlumo/reader/product/product_neighbours.h"

namespace norvlumo::tps {
namespace {

bool HasExtension(std::string_view path, std::string_view extension) {
  // The size test comes first because the subtraction would wrap around for a shorter path. For
  // "A.catpart" and ".CATPart" the last 8 of 9 characters are compared, and they match.
  return path.size() >= extension.size() &&
         EqualIgnoringCase(path.substr(path.size() - extension.size()), extension);
}

CKv_ERROR StatusOfAttribute(const Object* owner, const char* name, bool isRead) {
  // Tells apart an attribute that is absent, one that is present without a value, and one whose
  // value could not be used.
  if (!Has(owner, name)) return CKV_ATTRIBUTE_MISSING;
  return Object::FindValue(owner, name) == nullptr ? CKV_VALUE_MISSING : DoneIf(isRead);
}

// It keeps a part open that was opened for a link.
class AnnotationParameter final : public CKvParameter {
public:
  AnnotationParameter(const Object* literal, ParameterOwner owner, SharedContext context)
      : CKvParameter(literal, std::move(owner)), context_(std::move(context)) {}

private:
  // The context owns openedPart_, so the part lives at least as long as this parameter.
  SharedContext context_;
};

}  // namespace

// For a linked part, opened owns the same object that part refers to. It is null when somebody
// else keeps the part open.
std::shared_ptr<Context> Context::Of(CKvPartInside& part, std::shared_ptr<CKvPartInside> opened) {
  auto context = std::make_shared<Context>();
  context->document = &part;
  context->part = &part;
  context->annotations = part.Block(ContainerSlot::kPart);
  context->drafting = part.Block(ContainerSlot::kDrawing);
  context->parameterOwner_ = part.AsParameterOwner();
  // A reference to the part's own slot, so the index made below is stored in the part and later
  // contexts share it.
  std::shared_ptr<const Index>& index = part.AnnotationIndex();
  if (!index) {
    index = std::make_shared<Index>(context->annotations, context->drafting,
                                    Standard(context->drafting, part.GetStdBlock().get(), opened));
  }
  // Moved only now, since the Standard above still needed the pointer.
  context->openedPart_ = std::move(opened);
  context->index = index;
  return context;
}

// The blocks belong to the loader, but the index depends on the product's object, so each call
// makes a new one. The part is left unset, by which ResolveLink and BodyTagOf know an assembly.
std::shared_ptr<Context> Context::Of(const CKvProdAsm& product) {
  auto context = std::make_shared<Context>();
  CKvProdApp& loader = *product.GetLoader();
  context->document = &loader;
  context->node = &product;
  context->annotations = loader.GetBlock(ContainerSlot::kTtrs);
  context->drafting = loader.GetBlock(ContainerSlot::kDrawing);
  context->product = loader.GetBlock(ContainerSlot::kProduct);
  context->parameterOwner_ = assembly::ParameterOwnerOf(product);
  context->index = std::make_shared<Index>(context->annotations, context->drafting,
                                           Standard(context->drafting, loader.GetStdBlock().get()),
                                           product.GetProductObject());
  return context;
}

SharedContext Context::At(const CKvProdAsm& component) const {
  // The copy shares the blocks and the index and differs in its node. Being owned by a shared_ptr
  // of its own, it hands itself, not the original, to the objects it creates.
  const auto context = std::make_shared<Context>(*this);
  context->node = &component;
  return context;
}

bool Context::Link::IsPart() const { return HasExtension(TextOrEmpty(path), ".CATPart"); }
bool Context::Link::IsProduct() const { return HasExtension(TextOrEmpty(path), ".CATProduct"); }

Context::Link Context::ResolveLink(std::int32_t link) const {
  Link resolved;
  bool isMatch = false;
  resolved.path = CKvDocProp::ResolveLinkPath(document->GetDocProp(), link, resolved.isFound, isMatch);
  // A part has no list of shared documents, so its result is final. The test also guards the cast
  // below, which holds only for a context made from a product.
  if (part != nullptr || resolved.path == nullptr) return resolved;
  // All links of an assembly take the same file of a document, which another product may have found.
  auto& holder = static_cast<CKvProdApp&>(*document);
  const assembly::Source* source = holder.GetDocuments().OfLink(holder, link);
  // When the assembly knows no file for the link, or that file is missing, the first result stands
  // with its own isFound.
  return source == nullptr || source->isFileMissing ? resolved : Link{source->path.stored, true};
}

SharedContext Context::OpenLinkedPart(std::int32_t link) const try {
  // The entries are weak: while somebody uses the linked part, it is shared, and after the last
  // user lets go, the next call opens it again. A link seen for the first time gets an empty entry
  // here, which locks to null.
  if (SharedContext open = linkedParts_[link].lock()) return open;
  const char* path = ResolveLink(link).path;
  if (path == nullptr) return nullptr;
  const std::shared_ptr<CKvPartInside> opened = ReaderCall::LetThrow([&] {
    return CKvPartInside::Open(path, {}, DocumentKind::kPart, {.loadAnnotations = 1, .loadFeatures = 1});
  });
  if (!opened) return nullptr;
  // Passed twice, as the part to read and as its owner, so that the context keeps it open.
  const SharedContext context = Of(*opened, opened);
  linkedParts_[link] = context;
  return context;
} catch (const CKvException&) {
  // A part that cannot be opened is treated like a link without a path. Exceptions of other types
  // pass on to the caller.
  return nullptr;
}

SharedContext Context::OpenLinkedDocument(std::int32_t link) const {
  const Link resolved = ResolveLink(link);
  if (resolved.IsPart()) return OpenLinkedPart(link);
  // A product is never opened from its file here, only looked for below the node, so a context
  // without a node has none to offer.
  if (node == nullptr || !resolved.IsProduct()) return nullptr;
  const std::string file = platform::FileIdentity(resolved.path);
  const CKvProdAsm* found = nullptr;
  node->VisitDescendants([&](const CKvProdAsm& below) {
    // The first match is kept and later ones are passed over. Both sides go through FileIdentity,
    // so that paths are not compared as plain text.
    if (found == nullptr && below.IsOwner() && platform::FileIdentity(below.GetSource().path.stored) == file)
      found = &below;
  });
  return found == nullptr ? nullptr : Of(*found);
}

const Object* Context::DisplayOf(const Object* object, const char* blockName) const {
  const Data link(object, blockName);
  return link ? FeatureIn(drafting, link.Link(0)) : nullptr;
}

std::optional<std::int32_t> Context::BodyTagOf(std::int32_t featureId) const {
  // Without a part there is no B-rep block to ask, and the result is empty.
  const CKvMfBrpScope* scope =
      part == nullptr ? nullptr : part->GetMfBrpBlock().GetScopeOfFeature(featureId, 0);
  return scope == nullptr ? std::nullopt : std::optional(scope->GetGuidTag());
}

Parameter Context::CreateParameter(const Object* literal) const {
  return IsParameter(literal) ? New<AnnotationParameter>(literal, parameterOwner_, shared_from_this())
                              : nullptr;
}

Surface Context::CreateSurface(const Object* object) const {
  return object == nullptr ? nullptr : New<CKvUserSurface>(object, shared_from_this());
}

CKv_ERROR Context::Build(const Object* object, Shape& shape, CKv_ERROR missing,
                         CKv_ERROR withoutClass) const {
  // Assigned before any return, so an object the caller held before is gone on failure too.
  shape = CreateAnnotation(object);
  if (object == nullptr) return missing;
  // An object that has a class but gave no shape is reported as not built; one without a class
  // gets the status the caller chose for it.
  return DoneIf(shape != nullptr, HasClass(object) ? CKV_NOT_BUILT : withoutClass);
}

CKv_ERROR Context::Build(const Object* object, Surface& surface, CKv_ERROR missing) const {
  surface = CreateSurface(object);
  return object == nullptr ? missing : DoneIf(surface != nullptr, CKV_NOT_BUILT);
}

CKv_ERROR Context::GetParameter(const Object* owner, const char* name, Parameter& parameter) const {
  const Object* literal = Referenced(owner, name);
  // A reference to anything but a literal yields no parameter, and the status below then tells
  // what was found instead.
  parameter = Object::GetKind(literal) == Object::kLiteral ? CreateParameter(literal) : nullptr;
  return StatusOfAttribute(owner, name, parameter != nullptr);
}

CKv_ERROR Context::GetUserSurface(const Object* owner, const char* name, Surface& surface) const {
  const Object* target = Referenced(owner, name);
  if (IsTtrs(target)) return Build(target, surface);
  // The target is no TTRS, so there is nothing to build, and the status is taken from the
  // attribute alone.
  surface.reset();
  return StatusOfAttribute(owner, name, false);
}

CKv_ERROR Context::GetAssociatedGeometry(const Object* owner, const char* name, Shape& shape) const {
  // Two steps: the attribute leads to an object, and the PositionnalReference of that object holds
  // the id of the geometry.
  const Object* target = Reference(RawIdOf(Referenced(owner, name), "PositionnalReference"));
  shape = CreateAnnotation(target);
  return DoneIf(IsTtrs(target), CKV_OBJECT_MISSING);
}

CKv_ERROR Context::GetBasicDimensions(const Object* owner, Collection& dimensions) const {
  // Cleared outside the guard and filled only at its end, so a failure midway leaves no partial
  // collection.
  dimensions.reset();
  return Guarded([&] {
    const Data ids(owner, "BasicDimBloc");
    std::vector<std::unique_ptr<CKvObject>> entries;
    for (std::int32_t i = 0; i < ids.Ids(); ++i) {
      const Object* object = Reference(ids.Id(i));
      // An id that leads to no dimension keeps its place as a null entry. If the second of three
      // is not one, the result has three entries with the middle one null, and indices still match
      // the stored ids.
      entries.push_back(GetAnnotationKind(object) == KvTPSKind::kDimension ? CreateAnnotation(object)
                                                                           : nullptr);
    }
    dimensions = Collect(std::move(entries));
    return CKV_DONE;
  });
}

const DataBlock* Context::StandardData() const { return document->GetDataBlock().get(); }

const Object* SurfaceOf(const Object* annotation, std::int32_t index, const Context& context) {
  const Object* surface = context.Reference(Data(annotation, "TTRSBloc").Id(index));
  // For kinds other than a datum the data is made from null, has no ids, and the surface itself is
  // returned. A datum's surface stands for another one, and the first id it names is followed.
  const Data represented(GetAnnotationKind(annotation) == KvTPSKind::kDatum ? surface : nullptr,
                         "RepresentedTTRS");
  return represented.Ids() > 0 ? context.Reference(represented.Id(0)) : surface;
}

Objects SurfacesOf(const Object* annotation, const Context& context) {
  Objects surfaces;
  const std::int32_t count = Data(annotation, "TTRSBloc").Ids();
  for (std::int32_t i = 0; i < count; ++i) {
    // Entries that are no TTRS are dropped, so a position in the result need not be the index that
    // SurfaceOf takes.
    if (const Object* surface = SurfaceOf(annotation, i, context); IsTtrs(surface))
      surfaces.push_back(surface);
  }
  return surfaces;
}

}  // namespace norvlumo::tps
