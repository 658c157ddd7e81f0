// Where a view lies on the paper.
#include <numbers>

#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/drw_view.h"

using namespace norvlumo::drawing;

namespace {

// The index of a quick detail's type is not known, so it goes by its name.
bool IsDetail(const Object* operation) {
  return Is(operation, drafting_type::kDetail) || TextOrEmpty(Object::GetName(operation)) == "QuickDetail";
}

// A detail is centred on what it shows.
std::optional<DrwPoint> CenterOfDetail(const Object* view) {
  const Object* box = Referenced(Referenced(view, "HlrViewattr"), "DrwBox2D");
  if (box == nullptr || std::ranges::none_of(Listed(view, "Operator"), IsDetail)) return std::nullopt;
  const Data corners(box, "DrwBox2DData");
  return DrwPoint{(corners.Real(0) + corners.Real(2)) / 2, (corners.Real(1) + corners.Real(3)) / 2};
}

// The origin of the axis system that the view was taken in, seen along the view's direction.
DrwPoint ProjectedAxisOrigin(const Object* view) {
  const Object* system = Referenced(view, "AxisSysteme");
  const Object* axis = Referenced(view, "AbsoluteAxis");
  DrwPoint projected{};
  if (system == nullptr || RealCount(axis, "DataBloc") < 6) return projected;
  for (std::int32_t i = 0; const char* name : {"X_Origin", "Y_Origin", "Z_Origin"}) {
    projected[0] += RealAt(system, name) * RealAt(axis, "DataBloc", i);
    projected[1] += RealAt(system, name) * RealAt(axis, "DataBloc", i + 3);
    ++i;
  }
  return projected;
}

}  // namespace

CKv_ERROR CKvDrwViewMakeUp::GetVisibility(bool& isShown) const {
  isShown = Object::IsShown(view_);
  return CKV_DONE;
}

CKv_ERROR CKvDrwViewMakeUp::GetReal(const char* name, double& value) const {
  if (Referenced(makeUp_, name) == nullptr) return CKV_OBJECT_MISSING;
  return Answer(LiteralReal(makeUp_, name), value, CKV_WRONG_VALUE);
}

CKv_ERROR CKvDrwViewMakeUp::GetPosition(DrwPoint& position) const {
  const CKv_ERROR status = GetReal("X", position[0]);
  return status != CKV_DONE ? status : GetReal("Y", position[1]);
}

CKv_ERROR CKvDrwView::GetAxis(std::array<double, 9>& axis) const {
  const Object* stored = Referenced(view_, "AbsoluteAxis");
  axis = DataBloc<9>(stored).value_or(std::array<double, 9>{});
  return Has(stored, "DataBloc") ? CKV_DONE : CKV_NOTHING;
}

CKv_ERROR CKvDrwView::GetMakeUp(std::unique_ptr<CKvDrwViewMakeUp>& makeUp) const {
  makeUp.reset();
  if (!Has(sheet_, "ViewMU")) return CKV_ATTRIBUTE_MISSING;
  if (KindOf(sheet_, "ViewMU") != SpecValueKind::kObject) return CKV_NOTHING;
  makeUp = New<CKvDrwViewMakeUp>(makeUp_, *view_);
  return DoneIf(makeUp != nullptr, CKV_NOT_BUILT);
}

CKv_ERROR CKvDrwView::GetVector2D(DrwPoint& vector) const {
  vector = {RealAt(view_, "vector2Dx"), RealAt(view_, "vector2Dy")};
  return CKV_DONE;
}

CKv_ERROR CKvDrwView::GetMatrix(DrwMatrix& matrix) const {
  matrix = kDrwIdentity;
  if (KindOf(sheet_, "ViewMU") != SpecValueKind::kObject) return CKV_DONE;
  if (std::int32_t type = 0; GetType(type) == CKV_NOTHING) return CKV_NOTHING;

  const CKvDrwViewMakeUp makeUp(makeUp_, *view_);
  DrwPoint position{}, offset{};
  double degrees = 0, scale = 1;
  if (makeUp.GetPosition(position) != CKV_DONE) position = {};
  makeUp.GetAngle(degrees);
  makeUp.GetScale(scale);
  GetVector2D(offset);

  // The point of the view that comes to lie at its position.
  DrwPoint pivot = CenterOfDetail(view_).value_or(DrwPoint{-offset[0], -offset[1]});
  const DrwPoint origin = ProjectedAxisOrigin(view_);
  pivot = {pivot[0] - origin[0], pivot[1] - origin[1]};

  const auto placing = DrwViewTransform::Placing(pivot, degrees * std::numbers::pi / 180, scale, position);
  const DrwMatrix placed = placing.ToMatrix();
  if (!placing.IsUsable() || !std::ranges::all_of(placed, [](double value) { return std::isfinite(value); }))
    return CKV_NOTHING;
  matrix = placed;
  return CKV_DONE;
}
