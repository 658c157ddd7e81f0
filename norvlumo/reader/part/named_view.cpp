// Older cameras hold their values in attributes; newer ones also in parameters, which take precedence.
#include "norvlumo/reader/part/named_view.h"

#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_block.h"

namespace {

using Object = CKvSpecObject;
using Value = CKvSpecVal;
using CoordinateNames = std::array<const char*, 3>;

constexpr SpecType kCamera{norvlumo::catalogs::kCameras, "CATCameraFeat"};

// Rows of the camera's matrix.
constexpr std::int32_t kMatrixSize = 12;
constexpr std::int32_t kZenithRow = 3;
constexpr std::int32_t kBackwardRow = 6;
constexpr std::int32_t kOriginRow = 9;

CKv_ERROR FoundOrNothing(bool isFound) { return isFound ? CKV_DONE : CKV_NOTHING; }

bool TakeFirst(const Value* value, double& number) {
  if (Value::CountOfKind(value, SpecValueKind::kDouble) == 0) return false;
  number = Value::GetDouble(value, 0);
  return true;
}

bool TakeFirst(const Value* value, std::int32_t& number) {
  if (Value::CountOfKind(value, SpecValueKind::kInt) == 0) return false;
  number = Value::GetInt(value, 0);
  return true;
}

template <typename Number>
bool TakeParameter(const Object* camera, const char* name, Number& number) {
  return TakeFirst(Object::GetLiteralValue(Object::GetReferencedObject(camera, name, 0)), number);
}

// True when all three are there.
bool TakeParameters(const Object* camera, const CoordinateNames& names, CKvNamedView::Triple& triple) {
  bool hasAll = true;
  for (std::size_t i = 0; i < triple.size(); ++i) hasAll &= TakeParameter(camera, names[i], triple[i]);
  return hasAll;
}

bool TakeMatrixRow(const Object* camera, std::int32_t row, CKvNamedView::Triple& triple) {
  const Value* matrix = Object::FindValue(camera, "matrix");
  if (Value::CountOfKind(matrix, SpecValueKind::kDouble) != kMatrixSize) return false;
  for (double& coordinate : triple) coordinate = Value::GetDouble(matrix, row++);
  return true;
}

CKv_ERROR ReadCameraTriple(const Object* camera, std::int32_t row, const CoordinateNames& names,
                           CKvNamedView::Triple& triple) {
  if (camera == nullptr) return CKV_OBJECT_MISSING;
  const bool hasMatrix = TakeMatrixRow(camera, row, triple);
  return FoundOrNothing(TakeParameters(camera, names, triple) || hasMatrix);
}

template <typename Number>
CKv_ERROR ReadCameraNumber(const Object* camera, const char* attribute, const char* parameter,
                           Number& number) {
  if (camera == nullptr) return CKV_OBJECT_MISSING;
  const bool hasAttribute = TakeFirst(Object::FindValue(camera, attribute), number);
  return FoundOrNothing(TakeParameter(camera, parameter, number) || hasAttribute);
}

}  // namespace

CKv_ERROR CKvNamedView::GetName(std::string& name) const {
  name.clear();
  if (camera_ == nullptr) return CKV_OBJECT_MISSING;
  if (Object::FindAttribute(camera_, "Name") != nullptr) {
    name = Object::FindString(camera_, "Name").value_or("");
    return FoundOrNothing(Value::CountOfKind(Object::FindValue(camera_, "Name"), SpecValueKind::kString) > 0);
  }
  const char* own = Object::GetName(camera_);
  if (own != nullptr) name = own;
  return FoundOrNothing(own != nullptr);
}

CKv_ERROR CKvNamedView::GetOrigin(Triple& eye) const {
  eye = {};
  return ReadCameraTriple(camera_, kOriginRow, {"KweOriginX", "KweOriginY", "KweOriginZ"}, eye);
}

CKv_ERROR CKvNamedView::GetZenith(Triple& up) const {
  return ReadCameraTriple(camera_, kZenithRow, {"KweZenithX", "KweZenithY", "KweZenithZ"}, up);
}

CKv_ERROR CKvNamedView::GetSight(Triple& direction) const {
  direction = {};
  if (camera_ == nullptr) return CKV_OBJECT_MISSING;
  if (Object::FindAttribute(camera_, "matrix") == nullptr) return CKV_ATTRIBUTE_MISSING;
  if (Object::FindValue(camera_, "matrix") == nullptr) return CKV_VALUE_MISSING;
  if (!TakeMatrixRow(camera_, kBackwardRow, direction)) return CKV_WRONG_VALUE;
  for (double& coordinate : direction) coordinate = -coordinate;
  return CKV_DONE;
}

CKv_ERROR CKvNamedView::GetTarget(Triple& point) const {
  if (camera_ == nullptr) return CKV_OBJECT_MISSING;
  if (TakeParameters(camera_, {"KweTargetX", "KweTargetY", "KweTargetZ"}, point)) return CKV_DONE;
  Triple origin;
  Triple sight;
  double focus = 0;
  if (GetOrigin(origin) != CKV_DONE || GetFocus(focus) != CKV_DONE || GetSight(sight) != CKV_DONE) {
    return CKV_NOTHING;
  }
  for (std::size_t i = 0; i < point.size(); ++i) point[i] = origin[i] + focus * sight[i];
  return CKV_DONE;
}

CKv_ERROR CKvNamedView::GetFocus(double& distance) const {
  if (camera_ == nullptr) return CKV_OBJECT_MISSING;
  return FoundOrNothing(TakeFirst(Object::FindValue(camera_, "focus"), distance));
}

CKv_ERROR CKvNamedView::GetViewAngle(double& angle) const {
  return ReadCameraNumber(camera_, "viewAngle", "KweViewAngle", angle);
}

CKv_ERROR CKvNamedView::GetType(std::int32_t& projection) const {
  return ReadCameraNumber(camera_, "type", "KweType", projection);
}

CKv_ERROR CKvNamedView::GetZoom(double& zoom) const {
  return ReadCameraNumber(camera_, "zoom", "KweZoom", zoom);
}

CKv_ERROR CKvNamedView::GetDisplay(bool& shown, std::int32_t& layer, KvRgb& color) const {
  constexpr KvRgb kWithoutColor{1, 1, 1};
  shown = true;
  layer = -1;
  color = kWithoutColor;
  if (camera_ == nullptr) return CKV_OBJECT_MISSING;
  shown = Object::IsShown(camera_);
  Object::GetLayer(camera_, layer);
  if (!Object::GetColor(camera_, color)) color = kWithoutColor;
  return CKV_DONE;
}

namespace norvlumo {

std::vector<CKvNamedView> NamedViewsOf(const CKvSpecBlock* cameras) {
  std::vector<CKvNamedView> views;
  for (std::int32_t i = 0; i < CKvSpecBlock::GetFeatureCount(cameras); ++i) {
    const Object* camera = CKvSpecBlock::GetFeature(cameras, i);
    if (Object::IsOfType(camera, kCamera)) views.emplace_back(camera);
  }
  return views;
}

std::unique_ptr<CKvNamedView> StartupViewOf(const CKvSpecBlock* cameras) {
  const std::vector<CKvNamedView> views = NamedViewsOf(cameras);
  if (!views.empty()) return std::make_unique<CKvNamedView>(views.front());
  for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(cameras); ++i) {
    const Object* camera = CKvSpecBlock::GetObject(cameras, i);
    if (camera != nullptr && EqualTexts(camera->GetHeaderString(), "CATCameraFeat")) {
      return std::make_unique<CKvNamedView>(camera);
    }
  }
  return nullptr;
}

}  // namespace norvlumo
