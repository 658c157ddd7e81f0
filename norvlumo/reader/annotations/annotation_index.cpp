/*
 * Sorts the annotation objects of a block into lookups by view, by kind and by represented object.
 * The constructor walks the references once, and NoteRelations gathers during that walk which
 * dimensions are displayed by other annotations. Only then do ListMembers and either ListPart or
 * ListProduct run, because they leave out such dimensions and need the complete set. The queries
 * afterwards only look up, and give null or an empty list for what is unknown.
 */
#include "norvlumo/reader/annotations/annotation_index.h"

namespace norvlumo::tps {
namespace {

// Of a view.
bool CanBeMember(std::int32_t kind) {
  using namespace KvTPSKind;
  // Kinds are excluded by name, so a kind added later counts as a member until it is named here.
  return !IsOneOf(kind, kNone, kSet, kView, kReferenceFrame, kLeader, kNote);
}

}  // namespace

void AnnotationList::Add(const Object* annotation, std::int32_t kind) {
  if (All().empty()) firstKind_ = kind;
  // Must run before the new annotation joins all_, or it would be filed under the first kind as
  // well. For kinds 5, 5, 7 the first two adds fill only all_; the third copies both under 5, and
  // the next line files the new one under 7.
  if (kind != firstKind_ && byKind_.empty()) byKind_[firstKind_].assign(all_.begin(), all_.end());
  if (!byKind_.empty()) byKind_[kind].push_back(annotation);
  all_.Append(annotation);
}

std::span<const Object* const> AnnotationList::OfKind(std::int32_t kind) const {
  // While byKind_ is empty, the whole list is the answer for the one kind present. The span points
  // into the list's own memory, so a later Add can invalidate it.
  if (byKind_.empty() && kind == firstKind_) return All();
  const auto found = byKind_.find(kind);
  return found == byKind_.end() ? std::span<const Object* const>() : found->second;
}

Index::Index(const Block* annotations, const Block* drafting, Standard standard, const Object* product)
    : annotations_(annotations), standard_(std::move(standard)) {
  std::vector<Met> objects;  // all that are no locations in the B-rep
  objects.reserve(static_cast<std::size_t>(Block::GetReferenceCount(annotations)));
  for (std::int32_t i = 0; i < Block::GetReferenceCount(annotations); ++i) {
    const Object* object = Block::GetReference(annotations, i);
    if (Object::GetBrpLocationFlag(object) != 1) continue;
    const std::int32_t kind = GetAnnotationKind(object);
    const Data display(object, "AnnotBloc");
    const Object* view = CanBeMember(kind) ? DraftingViewOf(FeatureIn(drafting, display.Link(0))) : nullptr;
    // Objects that cannot be members are kept too, with a null view, since ListPart may still list
    // them.
    objects.push_back({object, view, kind, display.Links() > 0});
    NoteRelations(object, kind);
  }
  // Has to wait for the end of the pass: a tolerance late in the block can claim a dimension that
  // came before it.
  ListMembers(objects);
  if (product == nullptr)
    ListPart(objects);
  else
    ListProduct(product);
}

void Index::NoteRelations(const Object* object, std::int32_t kind) {
  constexpr std::int32_t kRepresents = 1;
  if (kind == KvTPSKind::kView) {
    const Data view(object, "ViewBloc");
    areViewsSound_ = areViewsSound_ && view.Links() > 0;
    // One view without a link stops the recording for good: if the second of three has none, only
    // the first is found. When two views name the same drafting view, the earlier one stays.
    if (areViewsSound_) views_.try_emplace(view.Link(0), object);
  } else if (IsOneOf(kind, KvTPSKind::kDatum, KvTPSKind::kTolerance)) {
    // An id of 0 means that no dimension is displayed, and is not stored.
    if (const std::int32_t id = DisplayedDimensionOf(object)) displayedDimensions_.insert(id);
  } else if (IsTtrs(object) && Data(object, "Nature").Int(1) == kRepresents) {
    const Data represented(object, "RepresentedTTRS");
    if (represented.Ids() == 1) representing_.try_emplace(represented.Id(0), object);
  }
}

bool Index::IsDisplayedByAnother(const Object* dimension) const {
  return displayedDimensions_.contains(Object::GetSignedId(dimension));
}

void Index::ListMembers(std::span<const Met> objects) {
  using namespace KvTPSKind;
  members_.reserve(views_.size());
  for (const auto& [object, view, kind, hasDisplay] : objects) {
    if (IsOneOf(kind, kDimension, kCoordDimension) && IsDisplayedByAnother(object)) continue;
    if (view != nullptr) members_[view].Add(object, kind);
  }
}

void Index::List(const Object* object, std::int32_t kind) {
  if (kind != KvTPSKind::kDimension || !IsDisplayedByAnother(object)) listed_.Add(object, kind);
}

void Index::ListPart(std::span<const Met> objects) {
  using namespace KvTPSKind;
  for (const auto& [object, view, kind, hasDisplay] : objects) {
    // Should the block hold several sets, the last one is kept.
    if (kind == kSet) set_ = object;
    // These three kinds are listed even without a display; all others need a link in their
    // AnnotBloc.
    if (IsOneOf(kind, kView, kReferenceFrame, kCapture) || hasDisplay) List(object, kind);
  }
  for (std::int32_t i = 0; i < Block::GetFeatureCount(annotations_); ++i) {
    const Object* feature = Block::GetFeature(annotations_, i);
    const std::int32_t kind = IsConstruction(feature) ? GetAnnotationKind(feature) : kNone;
    // Relies on the numeric order of the constants: whatever is numbered between these two is
    // listed.
    if (kind >= kExtendedCylinder && kind <= kThread) List(feature, kind);
  }
}

void Index::ListProduct(const Object* product) {
  const Object* owner =
      ObjectIn(annotations_, Block::FindMappedId(annotations_, Object::GetSignedId(product)));
  const Object* set = ReferenceIn(annotations_, RawIdOf(Referenced(owner, "ListOfExtensions"), "TPSSets"));
  // Without a set, GetSet stays null and the list stays empty.
  if (GetAnnotationKind(set) != KvTPSKind::kSet) return;
  set_ = set;
  // The order of these names is the order in which a product's annotations are listed.
  for (const char* name : {"SetBloc", "SetViewBloc", "SetCaptureBloc"}) {
    const Data list(set, name);
    // The first view is the active one, which is listed again.
    for (std::int32_t i = TextOrEmpty(name) == "SetViewBloc" ? 1 : 0; i < list.Ids(); ++i) {
      if (const Object* object = ReferenceIn(annotations_, list.Id(i)))
        List(object, GetAnnotationKind(object));
      // The same id is looked up among the features as well, where only those of a known kind are
      // listed.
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
  // Gives a miss something to refer to that outlives the call. A null view ends here too, as
  // ListMembers never stores one.
  static const AnnotationList kNoMembers;
  const auto found = members_.find(draftingView);
  return found == members_.end() ? kNoMembers : found->second;
}

const Object* Index::RepresentingTtrs(std::int32_t id) const {
  const auto found = representing_.find(id);
  return found == representing_.end() ? nullptr : found->second;
}

}  // namespace norvlumo::tps
