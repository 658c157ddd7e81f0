#include "norvlumo/reader/annotations/annotation_index.h"

namespace norvlumo::tps {

void AnnotationList::Add(const Object* annotation, std::int32_t kind) {
  all_.push_back(annotation);
  byKind_[kind].push_back(annotation);
}

std::span<const Object* const> AnnotationList::OfKind(std::int32_t kind) const {
  const auto found = byKind_.find(kind);
  return found == byKind_.end() ? std::span<const Object* const>() : found->second;
}

Index::Index(const Block* annotations, const Block* drafting, Standard standard, const Object* product)
    : annotations_(annotations), standard_(std::move(standard)) {
  for (std::int32_t i = 0; i < Block::GetReferenceCount(annotations); ++i) {
    const Object* object = Block::GetReference(annotations, i);
    if (Object::GetBrpLocationFlag(object) == 1) kinds_.emplace_back(object, GetAnnotationKind(object));
  }
  NoteRelations();
  ListMembers(drafting);
  if (product == nullptr)
    ListPart();
  else
    ListProduct(product);
}

void Index::NoteRelations() {
  constexpr std::int32_t kRepresents = 1;
  bool areViewsSound = true;  // none is found behind one that names no drafting view
  for (const auto& [object, kind] : kinds_) {
    if (kind == KvTPSKind::kView) {
      const Data view(object, "ViewBloc");
      areViewsSound = areViewsSound && view.Links() > 0;
      if (areViewsSound) views_.try_emplace(view.Link(0), object);
    } else if (IsOneOf(kind, KvTPSKind::kDatum, KvTPSKind::kTolerance)) {
      if (const std::int32_t id = DisplayedDimensionOf(object)) displayedDimensions_.insert(id);
    } else if (IsTtrs(object) && Data(object, "Nature").Int(1) == kRepresents) {
      const Data represented(object, "RepresentedTTRS");
      if (represented.Ids() == 1) representing_.try_emplace(represented.Id(0), object);
    }
  }
}

bool Index::IsDisplayedByAnother(const Object* dimension) const {
  return displayedDimensions_.contains(Object::GetSignedId(dimension));
}

void Index::ListMembers(const Block* drafting) {
  using namespace KvTPSKind;
  for (const auto& [object, kind] : kinds_) {
    if (IsOneOf(kind, kNone, kSet, kView, kReferenceFrame, kLeader, kNote)) continue;
    if (IsOneOf(kind, kDimension, kCoordDimension) && IsDisplayedByAnother(object)) continue;
    const Object* view = DraftingViewOf(FeatureIn(drafting, Data(object, "AnnotBloc").Link(0)));
    if (view != nullptr) members_[view].Add(object, kind);
  }
}

void Index::List(const Object* object, std::int32_t kind) {
  if (kind != KvTPSKind::kDimension || !IsDisplayedByAnother(object)) listed_.Add(object, kind);
}

void Index::ListPart() {
  using namespace KvTPSKind;
  for (const auto& [object, kind] : kinds_) {
    if (kind == kSet) set_ = object;
    if (IsOneOf(kind, kView, kReferenceFrame, kCapture) || Data(object, "AnnotBloc").Links() > 0)
      List(object, kind);
  }
  for (std::int32_t i = 0; i < Block::GetFeatureCount(annotations_); ++i) {
    const Object* feature = Block::GetFeature(annotations_, i);
    const std::int32_t kind = IsConstruction(feature) ? GetAnnotationKind(feature) : kNone;
    if (kind >= kExtendedCylinder && kind <= kThread) List(feature, kind);
  }
}

void Index::ListProduct(const Object* product) {
  const Object* owner =
      ObjectIn(annotations_, Block::FindMappedId(annotations_, Object::GetSignedId(product)));
  const Object* set = ReferenceIn(annotations_, RawIdOf(Referenced(owner, "ListOfExtensions"), "TPSSets"));
  if (GetAnnotationKind(set) != KvTPSKind::kSet) return;
  set_ = set;
  for (const char* name : {"SetBloc", "SetViewBloc", "SetCaptureBloc"}) {
    const Data list(set, name);
    // The first view is the active one, which is listed again.
    for (std::int32_t i = TextOrEmpty(name) == "SetViewBloc" ? 1 : 0; i < list.Ids(); ++i) {
      if (const Object* object = ReferenceIn(annotations_, list.Id(i)))
        List(object, GetAnnotationKind(object));
      const Object* feature = FeatureIn(annotations_, list.Id(i));
      if (const std::int32_t kind = GetAnnotationKind(feature); kind != KvTPSKind::kNone) List(feature, kind);
    }
  }
}

const Object* Index::ViewHolding(const Object* feature) const {
  const Object* view = DraftingViewOf(feature);
  const auto found = view == nullptr ? views_.end() : views_.find(Object::GetSignedId(view));
  return found == views_.end() ? nullptr : found->second;
}

const AnnotationList& Index::MembersOf(const Object* draftingView) const {
  static const AnnotationList kNoMembers;
  const auto found = members_.find(draftingView);
  return found == members_.end() ? kNoMembers : found->second;
}

const Object* Index::RepresentingTtrs(std::int32_t id) const {
  const auto found = representing_.find(id);
  return found == representing_.end() ? nullptr : found->second;
}

}  // namespace norvlumo::tps
