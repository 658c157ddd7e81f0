#include <algorithm>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/reader/product/constraints/constraint_objects.h"

namespace norvlumo::assembly {
namespace {

// "ftype" refers to a type of the constraints' catalog: by its id, and from V5R23 on by a number.
struct ConstraintKind {
  CKvConstraint::Type type;
  std::int32_t id;
  std::uint32_t number;
};
// clang-format off
constexpr ConstraintKind kConstraintKinds[] = {
    {CKvConstraint::kOffset,            2, 0xCE2100},
    {CKvConstraint::kOffset,            3, 0xCE2100},
    {CKvConstraint::kCoincidence,       4, 0xD3D600},
    {CKvConstraint::kSurfaceContact,    6, 0xDA0200},
    {CKvConstraint::kSurfaceContact,    7, 0xD7CF00},
    {CKvConstraint::kPointContact,      9, 0xE1B700},
    {CKvConstraint::kLineContact,      10, 0xE3DF00},
    {CKvConstraint::kAngle,            11, 0xE98300},
    {CKvConstraint::kParallelism,      13, 0xF3FF00},
    {CKvConstraint::kParallelism,      14, 0xF3FF00},
    {CKvConstraint::kPerpendicularity, 15, 0xF92F00},
    {CKvConstraint::kFix,              16, 0xFC8800},
    {CKvConstraint::kAnnularContact,   17, 0xDC3100},
};
// clang-format on

CKvConstraint::Type ReadType(const Object* feature) {
  constexpr std::uint8_t kReference = 17;
  constexpr std::size_t kNumber = 39;  // a 4, then its three bytes
  constexpr std::uint32_t kNumberMark = 0x04000000;

  if (Object::IsOfType(feature, spec_type::kFixTogether)) return CKvConstraint::kFixTogether;
  const auto bytes = BytesOf(RawLinkOf(feature, "ftype"));
  const auto isKind = [&](const ConstraintKind& kind) {
    if (Object::GetBlock(feature)->GetRelease() < kR23) {
      return CKvRawData::GetReferencedId(bytes) == kind.id;
    }
    return bytes.size() >= kNumber + 4 && bytes[0] == kReference &&
           LoadNumber<std::uint32_t>(&bytes[kNumber], ByteOrder::kBig) == (kNumberMark | kind.number);
  };
  const ConstraintKind* kind = std::ranges::find_if(kConstraintKinds, isKind);
  return kind == std::end(kConstraintKinds) ? CKvConstraint::kUnknownType : kind->type;
}

// Of the literal that an attribute lists first.
std::optional<std::int32_t> LiteralIntegerOf(const Object* feature, const char* name) {
  const CKvSpecVal* value = Object::GetLiteralValue(Referenced(feature, name));
  if (CKvSpecVal::CountOfKind(value, SpecValueKind::kInt) == 0) return std::nullopt;
  return CKvSpecVal::GetInt(value, 0);
}

class CKvConstraintInside final : public CKvConstraint {
public:
  CKvConstraintInside(const Object* feature, const Object* connection, std::vector<std::int32_t> members,
                      const CKvProdAsm& root)
      : feature_(feature),
        connection_(connection),
        members_(std::move(members)),
        root_(root),
        type_(ReadType(feature)) {}

  std::int32_t GetObjectType() const override { return kConstraint; }
  std::int32_t GetId() const override { return Object::GetSignedId(feature_); }
  std::int32_t GetType() const override { return type_; }
  bool IsVisible() const override { return Object::IsShown(feature_); }

  std::optional<std::string> GetName() const override {
    if (connection_ == nullptr) return std::nullopt;
    const std::string_view name = NameOf(connection_);
    return Object::FindString(feature_, "MMAlias").value_or(std::string(name.substr(name.rfind('_') + 1)));
  }

  CKv_ERROR IsActive(bool& isActive) const override {
    constexpr std::int32_t kInactive = 1;  // in the literal; the integer is a plain flag
    const auto literal = LiteralIntegerOf(feature_, "Activity");
    isActive = literal != kInactive;
    if (type_ == kFixTogether) return CKV_DONE;
    if (Has(feature_, "activity_boolean")) {
      const auto flag = Object::FindInt(feature_, "activity_boolean");
      isActive = flag.value_or(0) != 0;
      return flag ? CKV_DONE : CKV_NOTHING;
    }
    if (literal || (Has(feature_, "Activity") && !Object::FindValue(feature_, "Activity"))) return CKV_DONE;
    isActive = false;
    return CKV_NOTHING;
  }

  CKv_ERROR GetOrientation(std::int32_t& orientation) const override {
    constexpr Type kOriented[] = {kCoincidence, kLineContact, kParallelism, kOffset, kUnknownType};
    orientation = -1;
    if (std::ranges::count(kOriented, type_) == 0 || !Has(feature_, "CstAttr_Orientation")) {
      return CKV_NOTHING_TO_RESOLVE;
    }
    const auto stored = LiteralIntegerOf(feature_, "CstAttr_Orientation");
    orientation = stored.value_or(-1);
    return stored ? CKV_DONE : CKV_NOTHING;
  }

  CKv_ERROR GetSide(std::int32_t& side) const override {
    constexpr std::int32_t kSectors[2][2] = {{1, 4}, {2, 3}};  // by orientation and side, each 1 or 2
    side = -1;
    if (type_ != kAngle) return CKV_NOTHING_TO_RESOLVE;
    if (!Has(feature_, "CstAttr_Orientation") || !Has(feature_, "CstAttr_Side")) {
      return CKV_ATTRIBUTE_MISSING;
    }
    const std::int32_t row = LiteralIntegerOf(feature_, "CstAttr_Orientation").value_or(0);
    const std::int32_t column = LiteralIntegerOf(feature_, "CstAttr_Side").value_or(0);
    if ((row == 1 || row == 2) && (column == 1 || column == 2)) side = kSectors[row - 1][column - 1];
    return CKV_DONE;
  }

  CKv_ERROR GetPosition(std::vector<double>& values) const override {
    values.clear();
    if (type_ == kFix) {
      for (const char* name : {"pos_x", "pos_y", "pos_z", "pos_rotx", "pos_roty", "pos_rotz"}) {
        values.push_back(FirstRealOf(feature_, name).value_or(0));
      }
      return CKV_DONE;
    }
    if (type_ != kAngle && type_ != kOffset) return CKV_NOTHING_TO_RESOLVE;
    if (!Has(feature_, "values")) return CKV_ATTRIBUTE_MISSING;
    const CKvSpecVal* value = Object::GetLiteralValue(Referenced(feature_, "values"));
    if (CKvSpecVal::CountOfKind(value, SpecValueKind::kDouble) == 0) return CKV_NOTHING;
    values.push_back(CKvSpecVal::GetDouble(value, 0));
    return CKV_DONE;
  }

  CKv_ERROR GetGraphicProperties(KvRgb& color, std::int32_t& lineType,
                                 std::int32_t& lineThickness) const override {
    constexpr KvRgb kGreen{0, 128, 0};
    color = kUnsetColor;
    lineType = lineThickness = -1;
    if (type_ == kFixTogether) return CKV_NOTHING_TO_RESOLVE;
    if (!Object::GetLineColor(feature_, color)) color = kGreen;
    const CKvSpecProperty* line = Object::FindProperty(feature_, "VPLine");
    CKvSpecProperty::GetLineRecordType(line, lineType);
    CKvSpecProperty::GetLineRecordThickness(line, lineThickness);
    return CKV_DONE;
  }

  std::int32_t GetElementCount() const override {
    return type_ == kFixTogether ? CountOf(members_) : CountOf(Families());
  }

  CKv_ERROR GetElement(std::int32_t index, std::unique_ptr<CKvConstraintElement>& element) const override {
    element.reset();
    if (connection_ == nullptr) return CKV_OBJECT_MISSING;
    if (!Has(connection_, "_ToConnectorsFamily")) return CKV_ATTRIBUTE_MISSING;
    element = MakeConstraintElement(ObjectAt(Families(), index), root_);
    return CKV_DONE;
  }

  CKv_ERROR GetFixedElement(std::vector<std::int32_t>& ids) const override {
    ids.clear();
    if (type_ != kFix && type_ != kFixTogether) return CKV_NOTHING_TO_RESOLVE;
    if (members_.empty() && !Has(connection_, "_ToConnectorsFamily")) return CKV_ATTRIBUTE_MISSING;
    const auto add = [&](std::int32_t component) {
      const CKvProdAsm* node = root_.FindNodeByObjectId(component);
      ids.push_back(node == nullptr ? -1 : node->GetInstanceId());
    };
    if (type_ == kFixTogether) std::ranges::for_each(members_, add);
    if (type_ == kFix) std::ranges::for_each(FixedBy(connection_), add, ComponentIdOf);
    return ids.empty() || std::ranges::count(ids, -1) > 0 ? CKV_NOTHING : CKV_DONE;
  }

private:
  std::span<Object* const> Families() const { return Listed(connection_, "_ToConnectorsFamily"); }

  const Object* feature_;
  const Object* connection_;
  std::vector<std::int32_t> members_;
  const CKvProdAsm& root_;
  Type type_;
};

}  // namespace

std::unique_ptr<CKvConstraint> MakeConstraint(const Object& feature, const Object* connection,
                                              std::vector<std::int32_t> members, const CKvProdAsm& root) {
  return std::make_unique<CKvConstraintInside>(&feature, connection, std::move(members), root);
}

}  // namespace norvlumo::assembly
