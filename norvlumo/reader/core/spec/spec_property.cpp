#include "norvlumo/reader/core/spec/spec_property.h"

#include "norvlumo/reader/core/base/text_helpers.h"

namespace {

// The flag byte. Fields follow in the order of their flags.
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

// The line type or the thickness, behind that many bytes of colour and opacity.
bool ReadLineField(const Record& record, int field, int bytesBefore, std::int32_t& value) {
  if (!record.Has(field) || record.Has(kLayer)) return false;
  value = record[kFirstField + bytesBefore + (field == kThickness && record.Has(kLineType) ? 1 : 0)];
  return true;
}

bool ReadGenericLineField(const Record& record, int field, std::int32_t& value) {
  value = -1;
  if (record.Flags() > kExtended && (record.LastByte() & field) == 0) return false;
  return ReadLineField(record, field, (record.Has(kColor) ? 3 : 0) + (record.Has(kOpacity) ? 1 : 0), value);
}

// A colour has a fourth byte, unless the record is just long enough without one, as the writer's are.
bool ReadLineRecordField(const Record& record, int field, std::int32_t& value) {
  value = 1;
  if (!record.Has(kColor)) return !record.Has(kOpacity) && ReadLineField(record, field, 0, value);
  const int tightSize = kFirstField + 3 + (record.Has(kLineType) ? 1 : 0) + (record.Has(kThickness) ? 1 : 0);
  return ReadLineField(record, field, !record.Has(kOpacity) && record.Size() == tightSize ? 3 : 4, value);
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
  return ReadGenericLineField(Record(property), kThickness, thickness);
}

bool CKvSpecProperty::GetLineType(const CKvSpecProperty* property, std::int32_t& type) {
  return ReadGenericLineField(Record(property), kLineType, type);
}

bool CKvSpecProperty::GetLineRecordThickness(const CKvSpecProperty* property, std::int32_t& thickness) {
  return ReadLineRecordField(Record(property), kThickness, thickness);
}

bool CKvSpecProperty::GetLineRecordType(const CKvSpecProperty* property, std::int32_t& type) {
  return ReadLineRecordField(Record(property), kLineType, type);
}

bool CKvSpecProperty::DecodeLineAttributes(const CKvSpecProperty* property, KvRgb& color, std::int32_t& type,
                                           std::int32_t& thickness) {
  color = {-1, -1, -1};
  type = thickness = 1;
  const Record record(property);
  const bool hasWideKind = record[0] >= 1 && record[0] <= 4;
  if (!hasWideKind && (record[0] < 128 || record[0] > 132)) return false;

  int position = hasWideKind ? 2 : 1;
  const int flags = record[position++];
  if ((flags & kColor) != 0) {
    color = record.ColorAt(position);
    position += 3;
  }
  if ((flags & kOpacity) != 0) ++position;
  if ((flags & kLayer) != 0) ++position;
  if ((flags & kLineType) != 0 && position < record.Size()) type = record[position++];
  if ((flags & kThickness) != 0 && position < record.Size()) thickness = record[position];
  return true;
}
