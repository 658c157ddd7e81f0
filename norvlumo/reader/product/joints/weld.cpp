/*
 * Reads the plain data of a weld, all but its geometry, from the attributes of its extension. The
 * constructor finds the extension by the id of the connection and turns the stored type number
 * into an index of a table, which is the type that the other methods branch on. A weld whose
 * number is not in the table stays unknown, and most methods then answer CKV_NOTHING. Dimensions
 * are filled in two steps, defaults by type and document version first, stored values over them.
 */
#include "norvlumo/reader/product/joints/weld.h"

#include <algorithm>

namespace norvlumo::assembly {
namespace {

// By type: its "AwmType", and the dimensions of a weld that stores none.
struct WeldKind {
  // The row's place is the type that GetWeldType gives: stored 11 is type 1, stored 101 is type 8.
  // Rows must therefore keep their order.
  std::int32_t stored;
  double width, angle, length;
};
constexpr double kNone = -1;
// clang-format off
constexpr WeldKind kWeldKinds[] = {
    {  1, kNone, kNone,     5},
    { 11,     4, kNone, kNone},
    { 12,     2,    50,     1},
    { 13,     2,    45,     1},
    { 14,     2,    10,     1},
    { 15,     2,    15,     1},
    { 16,     2,    50,     3},
    { 17,     2,    45,     3},
    {101, kNone, kNone,     5},
    {112,     2,    50,     1},
    {113,     2,    45,     1},
    {114,     2,    10,     1},
    {115,     2,    15,     1},
    {116,     2,    50,     3},
    {117,     2,    45,     3},
};
// clang-format on

bool IsAnyOf(std::int32_t type, std::initializer_list<std::int32_t> types) {
  return std::ranges::count(types, type) > 0;
}
// These need no preparation.
bool IsFillet(std::int32_t type) { return IsAnyOf(type, {0, 8}); }

// Where an early document's length belongs; null for types that have none.
double* EarlyLengthOf(WeldParametersStruct& parameters, std::int32_t type) {
  // The pointer leads into the caller's parameters. Types 2, 3 and 8 to 14 get null.
  return IsAnyOf(type, {0, 6, 7}) ? &parameters.length
         : type == 1              ? &parameters.lengthOfType1
         : IsAnyOf(type, {4, 5})  ? &parameters.lengthOfTypes4And5
                                  : nullptr;
}

}  // namespace

CKvWeldInside::CKvWeldInside(const Object& connection, const CKvProdAsm& root, std::int32_t groupLinkCount)
    : ConnectionOf(nullptr, root),
      connection_(&connection),
      extension_(root.GetLoader()->FindWeldExtension(Object::GetSignedId(connection_))),
      groupLinkCount_(groupLinkCount) {
  // No row stores 0, so a missing number finds nothing. The base starts with a null described_ and
  // gets the connection only for a known type, which makes its methods answer CKV_NOTHING for an
  // unknown one.
  const WeldKind* kind =
      std::ranges::find(kWeldKinds, Object::FindInt(extension_, "AwmType").value_or(0), &WeldKind::stored);
  if (kind == std::end(kWeldKinds)) return;
  type_ = static_cast<std::int32_t>(kind - kWeldKinds);
  described_ = connection_;
}

CKv_ERROR CKvWeldInside::GetElementKind(std::int32_t& kind) const {
  return ReadElementKind(described_, kind);
}

std::int32_t CKvWeldInside::GetId() const { return Object::GetSignedId(connection_); }

CKv_ERROR CKvWeldInside::GetWeldType(std::int32_t& type) const {
  // A number that is stored but not in the table gives kUnknownType together with CKV_DONE.
  type = type_;
  if (!Has(extension_, "AwmType")) return CKV_NOTHING;
  return Object::FindInt(extension_, "AwmType") ? CKV_DONE : CKV_VALUE_MISSING;
}

std::int32_t CKvWeldInside::GetPreparationMode() const {
  if (extension_ == nullptr) return -1;
  // An empty optional is unequal to 0, so a missing attribute counts as prepared.
  return !IsFillet(type_) && Object::FindInt(extension_, "PreparationMode") != 0;
}

// Here a missing attribute means inactive, since an empty optional does not equal 0.
bool CKvWeldInside::IsActive() const { return IsValid() && Object::FindInt(extension_, "AwmActivity") == 0; }

void CKvWeldInside::SetDefaults(WeldParametersStruct& parameters, bool isEarly) const {
  if (isEarly) {
    parameters.surfaceState = 0;
    // EarlyLengthOf has a field for each of these four types, so the pointer is not null. Types 4
    // and 5 keep -1.
    if (IsAnyOf(type_, {0, 1, 6, 7})) *EarlyLengthOf(parameters, type_) = 3;
    if (IsAnyOf(type_, {2, 3, 6, 7})) parameters.angle = 45;
  } else if (IsFillet(type_) || GetPreparationMode() > 0) {
    // Needs a known type, as kUnknownType lies beyond the table. GetParameters has checked that
    // before the call.
    const WeldKind& kind = kWeldKinds[type_];
    parameters.width = kind.width;
    parameters.angle = kind.angle;
    parameters.length = kind.length;
  }
}

CKv_ERROR CKvWeldInside::GetParameters(WeldParametersStruct& parameters) const {
  constexpr SpecVersion kFirstVersion = kSpecR10;
  constexpr SpecVersion kLastEarlyVersion = kSpecR12;
  constexpr std::int32_t kFirstStoredState = 20;
  constexpr std::int32_t kLastStoredState = 24;

  parameters = {};
  if (!IsValid()) {
    parameters.firstLimit = parameters.secondLimit = kNone;
    return CKV_NOTHING;
  }
  const SpecVersion version = Object::GetBlock(extension_)->GetSpecVersion();
  if (version < kFirstVersion) return CKV_NOTHING;
  const bool isEarly = version <= kLastEarlyVersion;
  // Must precede the reads, which keep the present value where an attribute is missing. A prepared
  // weld of type 9 without stored values ends with width 2, angle 50 and length 1.
  SetDefaults(parameters, isEarly);

  const auto read = [&](const char* name, double* value) {
    // Null is the length of an early type that has none; its stored value is passed over.
    if (value != nullptr) *value = FirstRealOf(extension_, name).value_or(*value);
  };
  read("AwmWidthValue", &parameters.width);
  read("AwmAngleValue", &parameters.angle);
  read("AwmLengthValue", isEarly ? EarlyLengthOf(parameters, type_) : &parameters.length);
  read("AwmFirstLim", &parameters.firstLimit);
  read("AwmSecondLim", &parameters.secondLimit);
  const std::int32_t state = Object::FindInt(extension_, "AwmSurfState").value_or(0);
  // A stored 22 becomes state 2. Any number outside 20 to 24 keeps the default, 0 in early
  // documents and 3 in later ones.
  if (state >= kFirstStoredState && state <= kLastStoredState)
    parameters.surfaceState = state - kFirstStoredState;
  if (IsAnyOf(parameters.surfaceState, {1, 2})) {
    // A missing value reads as 0, while one that is there but is no number stays -1.
    if (!Has(extension_, "AwmSurfStateVal")) parameters.surfaceStateValue = 0;
    read("AwmSurfStateVal", &parameters.surfaceStateValue);
  }
  return CKV_DONE;
}

CKv_ERROR CKvWeldInside::GetDash(WeldDashStruct& dash) const {
  dash = {false, -1, kNone};
  if (!IsValid()) return CKV_NOTHING;
  const std::int32_t number = Object::FindInt(extension_, "AwmDashNumber").value_or(1);
  dash = {number != 1, number, FirstRealOf(extension_, "AwmDashLength").value_or(0)};
  return CKV_DONE;
}

CKv_ERROR CKvWeldInside::GetAnnotationName(std::string& name) const {
  constexpr std::string_view kSymbolType = "3dccd85dccb211d394740004ac96129f";

  name.clear();
  if (!IsValid()) return CKV_NOTHING;
  if (!Has(extension_, "AwmAnnotation")) return CKV_ATTRIBUTE_MISSING;
  const std::int32_t id = RawIdOf(extension_, "AwmAnnotation");
  const CKvSpecBlock* block = root_.GetLoader()->GetBlock(ContainerSlot::kTtrs);
  if (id == 0 || block == nullptr) return CKV_VALUE_MISSING;
  const char* stored = Object::GetName(ObjectWithId(block, id));
  if (stored == nullptr) return CKV_OBJECT_MISSING;
  name = stored;
  // Everything before the last dot is replaced, so that a name ending in ".3" becomes
  // "WeldSymbol.3". Without a dot rfind gives npos and the whole name is replaced.
  if (name.starts_with(kSymbolType)) name.replace(0, name.rfind('.'), "WeldSymbol");
  return CKV_DONE;
}

}  // namespace norvlumo::assembly
