/*
 * Answers for one sheet: its format, scale and projection, its views, and the geometry of all
 * views in one list. The constructor counts the views and pairs them with their make-ups, which
 * GetView then looks up. The geometry is gathered by the first call that needs it and kept, so
 * later calls to GetGeometry just index it. The items belong to the sheet and go with it.
 */
#include "norvlumo/reader/drawing/drw_sheet.h"

#include <unordered_set>

#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/drw_document.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::drawing;

// format_ is read through sheet_, so the class must declare sheet_ before it.
CKvDrwSheet::CKvDrwSheet(const CKvSpecObject& sheet, const CKvDrwDocument& document)
    : sheet_(&sheet), format_(Referenced(sheet_, "FormatSheet")), document_(document) {
  // Null entries are not counted, but they keep their positions in the list, so viewCount_ can be
  // less than the list's length.
  for (const Object* view : Listed(sheet_, "ViewList")) viewCount_ += view != nullptr ? 1 : 0;
  for (const Object* makeUp : Listed(sheet_, "ViewMU"))
    makeUps_.try_emplace(Referenced(makeUp, "View"), makeUp);
}

CKv_ERROR CKvDrwSheet::GetId(std::int32_t& id) const {
  id = Object::GetSignedId(sheet_);
  return CKV_DONE;
}

// A sheet without alias or name gives an empty text and still CKV_DONE.
CKv_ERROR CKvDrwSheet::GetName(std::string& name) const {
  name.clear();
  return Guarded(
      [&] { return Answer(document_.GetFeatureModel().GetAliasOrName(sheet_, 0), name, CKV_DONE); });
}

CKv_ERROR CKvDrwSheet::IsDetail(bool& isDetail) const {
  isDetail = IntAt(sheet_, "Detail") == 1;
  return CKV_DONE;
}

// Tells four failures apart: no format, no such attribute, an attribute without a value, and a
// value that is not a text.
CKv_ERROR CKvDrwSheet::GetFormatText(const char* name, std::string& text) const {
  text.clear();
  if (format_ == nullptr) return CKV_OBJECT_MISSING;
  if (!Has(format_, name)) return CKV_ATTRIBUTE_MISSING;
  if (Object::FindValue(format_, name) == nullptr) return CKV_NOTHING;
  const char* stored = TextAt(format_, name);
  return stored == nullptr ? CKV_WRONG_VALUE : CopyText(stored, text);
}

CKv_ERROR CKvDrwSheet::GetStandard(std::string& standard) const {
  return GetFormatText("Standard", standard);
}
CKv_ERROR CKvDrwSheet::GetFormatName(std::string& name) const { return GetFormatText("FormatName", name); }

CKv_ERROR CKvDrwSheet::GetOrientation(std::int32_t& orientation) const {
  orientation = -1;
  return ReadInt(format_, "Orientation", orientation);
}

CKv_ERROR CKvDrwSheet::GetFormatSize(double& width, double& height) const {
  // Stored sides are divided by this: 297000 becomes 297. A portrait format stored as 297000 by
  // 210000 is answered as 210 by 297.
  constexpr double kMicrometres = 1000;

  width = height = 0;
  if (format_ == nullptr) return CKV_OBJECT_MISSING;
  for (const auto& [name, side] : {std::pair{"FormatWidth", &width}, {"FormatHeight", &height}}) {
    const auto stored = LiteralReal(format_, name);
    // No referenced object gives CKV_WRONG_VALUE, one without a real CKV_NOTHING. The width may
    // already be set when the height fails.
    if (!stored) return Referenced(format_, name) == nullptr ? CKV_WRONG_VALUE : CKV_NOTHING;
    *side = *stored / kMicrometres;
  }
  // Only some releases store a portrait format upright.
  if (Object::FindInt(format_, "Orientation") == kPortrait && width > height) std::swap(width, height);
  return CKV_DONE;
}

CKv_ERROR CKvDrwSheet::GetProjectionMethod(std::int32_t& method) const {
  constexpr const char* kMethod = "ProjectionMethod";

  method = 0;
  const Object* holder = sheet_;
  // A sheet without the attribute takes the method of the first sheet in the drawing's list. If
  // that one has none either, the answer is 0 with CKV_DONE. A sheet whose father is no drawing
  // stays its own holder and ends in CKV_NOTHING.
  if (const Object* root = Object::GetFather(sheet_);
      !Has(sheet_, kMethod) && Is(root, drafting_type::kDrawing)) {
    holder = Referenced(root, "SheetList");
    if (holder == nullptr) return CKV_WRONG_VALUE;
    if (!Has(holder, kMethod)) return CKV_DONE;
  }
  return Answer(Object::FindInt(holder, kMethod), method, CKV_NOTHING);
}

CKv_ERROR CKvDrwSheet::GetScale(double& scale) const {
  // 1 stands in for a missing scale, which is no error; an attribute that holds no real is one.
  scale = RealAt(sheet_, "Scale", 0, 1);
  return Has(sheet_, "Scale") && RealCount(sheet_, "Scale") == 0 ? CKV_NOTHING : CKV_DONE;
}

CKv_ERROR CKvDrwSheet::GetViewCount(std::int32_t& count) const {
  count = viewCount_;
  return CKV_DONE;
}

CKv_ERROR CKvDrwSheet::GetView(std::int32_t position, std::unique_ptr<CKvDrwView>& view) const {
  view.reset();
  const auto* entry = ElementAt(Listed(sheet_, "ViewList"), position);
  // With three views and no null entries, position 3 gives CKV_DONE and a null view, position 4
  // CKV_OUT_OF_RANGE. Callers must therefore test the view as well as the status.
  if (entry == nullptr && position != viewCount_) return CKV_OUT_OF_RANGE;
  if (entry == nullptr || *entry == nullptr) return CKV_DONE;
  if (!IsFeature(*entry)) return CKV_OBJECT_MISSING;
  const auto makeUp = makeUps_.find(*entry);
  // A view may lack a make-up, and is then built with null.
  view = New<CKvDrwView>(**entry, *sheet_, makeUp == makeUps_.end() ? nullptr : makeUp->second, document_);
  return DoneIf(view != nullptr, CKV_NOT_BUILT);
}

CKv_ERROR CKvDrwSheet::GetCurrentViewId(std::int32_t& id) const {
  return AnswerCurrentId(sheet_, "Current_View", "ViewList", CKV_NOTHING, id);
}

// Gathers into a local and moves it over at the end, so that a failure leaves geometry_ unset and
// the next call tries again.
CKv_ERROR CKvDrwSheet::CollectGeometry() const {
  Geometry geometry;
  // Each item is an object of its own. Only a damaged document lists more, by naming them again and again.
  std::int64_t itemsLeft = CKvSpecBlock::GetObjectCount(document_.GetBlock());
  const auto views = Listed(sheet_, "ViewList");
  std::unordered_set<const Object*> met;
  for (std::int32_t position = 0; itemsLeft > 0 && position < CountOf(views); ++position) {
    // A view that is listed twice gives its items once.
    if (!met.insert(ItemOr(views, position)).second) continue;
    std::unique_ptr<CKvDrwView> view;
    if (GetView(position, view) == CKV_NOT_BUILT) return CKV_NOT_BUILT;
    if (!view) continue;
    // One matrix per view. Items keep its index, not its address, since the vector moves its
    // elements as it grows.
    view->GetMatrix(geometry.matrices.emplace_back());
    std::int32_t generated = 0, sketched = 0;
    view->GetGeneratedCount(generated);
    view->GetSketchCount(sketched);
    // Checked before a view, not within it: of 100 objects, a view with 70 items leaves 30, a
    // second such view is still taken whole, and the loop then ends.
    itemsLeft -= generated + sketched;
    for (std::int32_t i = 0; i < generated + sketched; ++i) {
      CKvDrwView::Item item;
      // Generated items come first, then the sketched ones, counted from 0 again: with 3
      // generated, i = 4 asks for sketch item 1.
      const CKv_ERROR status =
          i < generated ? view->GetGeneratedGeometry(i, item) : view->GetSketchGeometry(i - generated, item);
      if (status == CKV_NOT_BUILT) return status;
      // Items that could not be made are left out, so an index in this list is not a position in
      // the view.
      if (item) geometry.items.push_back({std::move(item), geometry.matrices.size() - 1});
    }
  }
  geometry_ = std::move(geometry);
  return CKV_DONE;
}

CKv_ERROR CKvDrwSheet::GetGeometryCount(std::int32_t& count) const {
  // A const call that fills the cache, which is why two threads must not ask at once. After a
  // failure the count is 0.
  const CKv_ERROR status = geometry_ ? CKV_DONE : Guarded([&] { return CollectGeometry(); });
  count = geometry_ ? CountOf(geometry_->items) : 0;
  return status;
}

CKv_ERROR CKvDrwSheet::GetGeometry(std::int32_t index, const CKvDrwGeomEntity*& item,
                                   DrwMatrix& matrix) const {
  item = nullptr;
  std::int32_t count = 0;
  if (const CKv_ERROR status = GetGeometryCount(count); status != CKV_DONE) return status;
  const Geometry::Item* found = ElementAt(geometry_->items, index);
  if (found == nullptr) return CKV_OUT_OF_RANGE;
  // The sheet keeps the ownership; the pointer must not be deleted or used after the sheet is
  // gone.
  item = found->entity.get();
  matrix = geometry_->matrices[found->matrix];
  return CKV_DONE;
}
