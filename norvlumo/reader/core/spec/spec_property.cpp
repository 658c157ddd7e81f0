#include "norvlumo/reader/core/spec/spec_property.h"

#include <optional>
#include <utility>

#include "norvlumo/format/graphic_flags.h"
#include "norvlumo/reader/core/base/text_helpers.h"

using enum norvlumo::GraphicFlag;
using enum norvlumo::VisibilityFlag;

namespace {

// The bytes of a property. Outside them everything reads as -1.
class Record {
public:
  explicit Record(const CKvSpecProperty* property)
      : property_(property), bytes_(CKvSpecProperty::GetBytes(property)) {}

  int operator[](int index) const { return CKvByteBuffer::GetByte(bytes_, index); }
  std::int32_t Size() const { return CKvByteBuffer::GetSize(bytes_); }
  bool IsEmpty() const { return Size() == 0; }
  int Flags() const { return (*this)[PlaceOfFlags()]; }
  int LastByte() const { return (*this)[Size() - 1]; }
  bool Has(int flags) const { return Flags() >= 0 && (Flags() & flags) == flags; }
  KvRgb ColorAt(int position) const {
    return {(*this)[position], (*this)[position + 1], (*this)[position + 2]};
  }

  // Where the field of that flag stands; nothing without it.
  std::optional<int> Find(int field) const {
    if (IsColorNumber()) return field == kWithColor ? std::optional(1) : std::nullopt;
    if (!Has(field)) return std::nullopt;
    const int announced = Is("VPGlobal") ? Flags() & kWithLayer : Flags();
    if ((announced & field) == 0) return std::nullopt;
    int position = PlaceOfFlags() + 1;
    for (int lower = kWithColor; lower < field; lower *= 2) {
      if ((announced & lower) != 0) position += lower == kWithColor ? 3 : 1;
    }
    return position;
  }
  bool IsInForce(int field) const {
    return !Is("VPAsm") || !Has(kWithFlagsInForce) || (LastByte() & field) != 0;
  }

  bool Is(const char* name) const { return EqualTexts(CKvSpecProperty::GetName(property_), name); }
  bool IsColorNumber() const { return property_ != nullptr && property_->IsColorNumber(); }

private:
  // After some kinds a byte stands before them.
  int PlaceOfFlags() const {
    constexpr int kLastWideKind = 4;
    return (*this)[0] >= 1 && (*this)[0] <= kLastWideKind ? 2 : 1;
  }

  const CKvSpecProperty* property_;
  const CKvByteBuffer* bytes_;
};

bool ReadLineField(const CKvSpecProperty* property, int field, std::int32_t missing, std::int32_t& value) {
  const Record record(property);
  const std::optional<int> position = record.IsInForce(field) ? record.Find(field) : std::nullopt;
  value = position ? record[*position] : missing;
  return position.has_value();
}

}  // namespace

const char* CKvSpecProperty::GetName(const CKvSpecProperty* property) {
  return property == nullptr ? nullptr : property->name_;
}

const char* CKvSpecProperty::GetText(const CKvSpecProperty* property) {
  return property == nullptr ? nullptr : property->text_;
}

const CKvByteBuffer* CKvSpecProperty::GetBytes(const CKvSpecProperty* property) {
  return property == nullptr || !property->hasBytes_ ? nullptr : &property->bytes_;
}

const std::uint8_t* CKvSpecProperty::GetColorBytes(const CKvSpecProperty* property) {
  const std::optional<int> position = Record(property).Find(kWithColor);
  const auto bytes = CKvByteBuffer::GetBytes(GetBytes(property));
  const auto first = static_cast<std::size_t>(position.value_or(0));
  return position && bytes.size() >= first + 3 ? &bytes[first] : nullptr;
}

bool CKvSpecProperty::HasColor(const CKvSpecProperty* property) {
  return Record(property).Find(kWithColor).has_value();
}

std::uint8_t CKvSpecProperty::GetFields(const CKvSpecProperty* property) {
  std::uint8_t fields = 0;
  for (const norvlumo::GraphicFlag field :
       {kWithColor, kWithOpacity, kWithSymbol, kWithLineType, kWithLineThickness}) {
    if (Record(property).Find(field)) fields |= field;
  }
  return fields;
}

bool CKvSpecProperty::HasLayer(const CKvSpecProperty* property) {
  return Record(property).Find(kWithLayer).has_value();
}

bool CKvSpecProperty::ReadColor(const CKvSpecProperty* property, KvRgb& color) {
  const Record record(property);
  const std::optional<int> position = record.Find(kWithColor);
  if (position) color = record.ColorAt(*position);
  if (position && record.IsColorNumber()) std::swap(color.red, color.blue);
  return position.has_value();
}

void CKvSpecProperty::ReadLayer(const CKvSpecProperty* property, std::int32_t& layer) {
  constexpr std::int32_t kLastLayer = 1000;
  const Record record(property);
  const std::optional<int> position = record.Find(kWithLayer);
  if (!position) return;
  layer = record[*position] + record.Flags() / 64 * 256;
  if (layer > kLastLayer || record.Size() <= *position) layer = -1;
}

bool CKvSpecProperty::IsValidAsmColor(const CKvSpecProperty* property) {
  constexpr int kKindWithOwnColor = 132;
  const Record record(property);
  if (!record.Is("VPAsm") || !record.Find(kWithColor)) return false;
  return record.Has(kWithFlagsInForce) ? record.IsInForce(kWithColor) : record[0] == kKindWithOwnColor;
}

std::int32_t CKvSpecProperty::GetFlagByte(const CKvSpecProperty* property) {
  const Record record(property);
  return record.Flags() < kWithFlagsInForce ? record.Flags() : record.LastByte();
}

std::int32_t CKvSpecProperty::GetExtendedFlags(const CKvSpecProperty* property) {
  const Record record(property);
  return record.Flags() > kWithFlagsInForce ? record.LastByte() : -1;
}

bool CKvSpecProperty::Tells(const CKvSpecProperty* property, norvlumo::VisibilityFlag state) {
  return Record(property).Has(state);
}

std::int32_t CKvSpecProperty::GetShowPickCode(const CKvSpecProperty* property) {
  const Record record(property);
  const bool isPickable = !record.Has(kWithPickState) || record.Has(kPickableFlags);
  return (record.Has(kHiddenFlags) ? kHiddenCode : 0) + (isPickable ? 0 : kNotPickableCode);
}

std::int32_t CKvSpecProperty::GetTransparency(const CKvSpecProperty* property, std::int32_t& transparency) {
  const Record record(property);
  if (record.IsEmpty()) return -1;
  transparency = 0;
  const std::optional<int> position = record.Find(kWithOpacity);
  if (!position) return -1;
  transparency = 255 - record[*position];
  if (!record.Has(kWithFlagsInForce)) return 2;
  return record.IsInForce(kWithOpacity) ? 1 : 0;
}

bool CKvSpecProperty::GetLineThickness(const CKvSpecProperty* property, std::int32_t& thickness) {
  return ReadLineField(property, kWithLineThickness, -1, thickness);
}

bool CKvSpecProperty::GetLineType(const CKvSpecProperty* property, std::int32_t& type) {
  return ReadLineField(property, kWithLineType, -1, type);
}

bool CKvSpecProperty::GetLineRecordThickness(const CKvSpecProperty* property, std::int32_t& thickness) {
  return ReadLineField(property, kWithLineThickness, 1, thickness);
}

bool CKvSpecProperty::GetLineRecordType(const CKvSpecProperty* property, std::int32_t& type) {
  return ReadLineField(property, kWithLineType, 1, type);
}

bool CKvSpecProperty::DecodeLineAttributes(const CKvSpecProperty* property, KvRgb& color, std::int32_t& type,
                                           std::int32_t& thickness) {
  color = {-1, -1, -1};
  type = thickness = 1;
  const Record record(property);
  const int kind = record[0];
  if ((kind < 1 || kind > 4) && (kind < 128 || kind > 132)) return false;
  if (const auto position = record.Find(kWithColor)) color = record.ColorAt(*position);
  for (const auto& [field, value] : {std::pair{kWithLineType, &type}, {kWithLineThickness, &thickness}}) {
    const auto position = record.Find(field);
    if (position && *position < record.Size()) *value = record[*position];
  }
  return true;
}
