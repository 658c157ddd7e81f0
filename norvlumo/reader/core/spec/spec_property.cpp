#include "norvlumo/reader/core/spec/spec_property.h"

#include <optional>
#include <utility>

#include "norvlumo/reader/core/base/text_helpers.h"

namespace {

// The flag byte. Fields follow in the order of their flags, the colour with three bytes.
constexpr int kColor = 1;
constexpr int kOpacity = 2;
constexpr int kLayer = 4;
constexpr int kLineType = 8;
constexpr int kThickness = 16;
constexpr int kExtended = 32;
// What two of the flags mean in a "VPGlobal" record.
constexpr int kNotPickable = kOpacity;
constexpr int kHidden = kColor | kLineType;

constexpr int kFirstField = 2;
// The type code of a short record is this plus its length.
constexpr std::int32_t kLengthCode = 230;

// The bytes of a property. Outside them everything reads as -1.
class Record {
public:
  explicit Record(const CKvSpecProperty* property) : bytes_(CKvSpecProperty::GetBytes(property)) {}

  int operator[](int index) const { return CKvByteBuffer::GetByte(bytes_, index); }
  std::int32_t Size() const { return CKvByteBuffer::GetSize(bytes_); }
  bool IsEmpty() const { return Size() == 0; }
  int Flags() const { return (*this)[1]; }
  int LastByte() const { return (*this)[Size() - 1]; }
  bool Has(int flags) const { return !IsEmpty() && (Flags() & flags) == flags; }
  KvRgb ColorAt(int position) const {
    return {(*this)[position], (*this)[position + 1], (*this)[position + 2]};
  }

private:
  const CKvByteBuffer* bytes_;
};

// Where the field of that flag stands. After some kinds the flags come one byte later.
std::optional<int> FindField(const Record& record, int field) {
  constexpr int kLastWideKind = 4;
  const int flagsAt = record[0] >= 1 && record[0] <= kLastWideKind ? 2 : 1;
  const int flags = record[flagsAt];
  if (flags < 0 || (flags & field) == 0) return std::nullopt;
  int position = flagsAt + 1;
  for (int lower = kColor; lower < field; lower *= 2) {
    if ((flags & lower) != 0) position += lower == kColor ? 3 : 1;
  }
  return position;
}

bool ReadLineField(const CKvSpecProperty* property, int field, std::int32_t missing, std::int32_t& value) {
  const Record record(property);
  const std::optional<int> position = FindField(record, field);
  // Of an instance the last byte tells which fields count.
  const bool isUnset = EqualTexts(CKvSpecProperty::GetName(property), "VPAsm") && record.Has(kExtended) &&
                       (record.LastByte() & field) == 0;
  value = position && !isUnset ? record[*position] : missing;
  return position && !isUnset;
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
  if (property == nullptr) return nullptr;
  const auto bytes = CKvByteBuffer::GetBytes(GetBytes(property));
  const std::size_t first = property->type_ == kFourByteColor ? 1 : kFirstField;
  return bytes.size() >= first + 3 ? &bytes[first] : nullptr;
}

bool CKvSpecProperty::HasColorForm(const CKvSpecProperty* property) {
  if (property == nullptr) return false;
  const std::int32_t type = property->type_;
  return type == kFourByteColor || (type >= kLengthCode + 5 && type <= kLengthCode + 9);
}

bool CKvSpecProperty::HasLayerForm(const CKvSpecProperty* property) {
  return property != nullptr && (property->type_ == kLengthCode + 3 || property->type_ == kLengthCode + 4);
}

void CKvSpecProperty::ReadColor(const CKvSpecProperty* property, KvRgb& color) {
  const Record record(property);
  if (record.IsEmpty()) return;
  color = property->type_ == kFourByteColor ? KvRgb{record[3], record[2], record[1]}
                                            : record.ColorAt(kFirstField);
}

// The two high bits of the flag byte are the high bits of the layer.
void CKvSpecProperty::ReadLayer(const CKvSpecProperty* property, std::int32_t& layer) {
  constexpr std::int32_t kLastLayer = 1000;
  const Record record(property);
  if (!record.Has(kLayer)) return;
  layer = record[kFirstField] + record.Flags() / 64 * 256;
  if (layer > kLastLayer || record.Size() <= kFirstField) layer = -1;
}

bool CKvSpecProperty::HasColorFlag(const CKvSpecProperty* property) { return Record(property).Has(kColor); }
bool CKvSpecProperty::HasLayerFlag(const CKvSpecProperty* property) { return Record(property).Has(kLayer); }

bool CKvSpecProperty::IsValidAsmColor(const CKvSpecProperty* property) {
  constexpr int kKindWithOwnColor = 132;
  const Record record(property);
  if (!EqualTexts(GetName(property), "VPAsm") || !record.Has(kColor)) return false;
  return record.Has(kExtended) ? (record.LastByte() & kColor) != 0 : record[0] == kKindWithOwnColor;
}

std::int32_t CKvSpecProperty::GetFlagByte(const CKvSpecProperty* property) {
  const Record record(property);
  return record.Flags() < kExtended ? record.Flags() : record.LastByte();
}

std::int32_t CKvSpecProperty::GetExtendedFlags(const CKvSpecProperty* property) {
  const Record record(property);
  return record.Flags() > kExtended ? record.LastByte() : -1;
}

std::int32_t CKvSpecProperty::GetShowPickCode(const CKvSpecProperty* property) {
  const Record record(property);
  return (record.Has(kHidden) ? kHiddenCode : 0) +
         (record.Has(kNotPickable) && !record.Has(kExtended) ? kNotPickableCode : 0);
}

std::int32_t CKvSpecProperty::GetTransparency(const CKvSpecProperty* property, std::int32_t& transparency) {
  const Record record(property);
  if (record.IsEmpty()) return -1;
  transparency = 0;
  if (!record.Has(kOpacity)) return -1;
  transparency = 255 - record[kFirstField + (record.Has(kColor) ? 3 : 0)];
  if (!record.Has(kExtended)) return 2;
  return (record.LastByte() & kOpacity) != 0 ? 1 : 0;
}

bool CKvSpecProperty::GetLineThickness(const CKvSpecProperty* property, std::int32_t& thickness) {
  return ReadLineField(property, kThickness, -1, thickness);
}

bool CKvSpecProperty::GetLineType(const CKvSpecProperty* property, std::int32_t& type) {
  return ReadLineField(property, kLineType, -1, type);
}

bool CKvSpecProperty::GetLineRecordThickness(const CKvSpecProperty* property, std::int32_t& thickness) {
  return ReadLineField(property, kThickness, 1, thickness);
}

bool CKvSpecProperty::GetLineRecordType(const CKvSpecProperty* property, std::int32_t& type) {
  return ReadLineField(property, kLineType, 1, type);
}

bool CKvSpecProperty::DecodeLineAttributes(const CKvSpecProperty* property, KvRgb& color, std::int32_t& type,
                                           std::int32_t& thickness) {
  color = {-1, -1, -1};
  type = thickness = 1;
  const Record record(property);
  const int kind = record[0];
  if ((kind < 1 || kind > 4) && (kind < 128 || kind > 132)) return false;
  if (const auto position = FindField(record, kColor)) color = record.ColorAt(*position);
  for (const auto& [field, value] : {std::pair{kLineType, &type}, {kThickness, &thickness}}) {
    const auto position = FindField(record, field);
    if (position && *position < record.Size()) *value = record[*position];
  }
  return true;
}
