// A named property of a spec object: a text, or a small record of colour, transparency, layer, line type,
// thickness and visibility. norvlumo/format/graphic_flags.h tells its fields. Stored as one four-byte number
// it holds blue, green and red from byte 1 on.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "norvlumo/api/export.h"
#include "norvlumo/format/graphic_flags.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/kv_raw_data.h"

struct KvRgb {
  std::int32_t red = 0;
  std::int32_t green = 0;
  std::int32_t blue = 0;

  friend bool operator==(const KvRgb&, const KvRgb&) = default;
};

class NORVLUMO_API CKvSpecProperty : public CKvObject {
public:
  // The bits of a show and pick code.
  static constexpr std::int32_t kNotPickableCode = 1;
  static constexpr std::int32_t kHiddenCode = 2;

  struct Offsets {
    std::uint32_t begin = 0;
    std::uint32_t end = 0;
  };

  // These answer on a null property too.
  static const char* GetName(const CKvSpecProperty* property);
  static const char* GetText(const CKvSpecProperty* property);
  static const CKvByteBuffer* GetBytes(const CKvSpecProperty* property);
  // Three bytes; null without them.
  static const std::uint8_t* GetColorBytes(const CKvSpecProperty* property);
  static bool HasColor(const CKvSpecProperty* property);
  // The flags of all fields that it has, in force or not. See norvlumo/format/graphic_flags.h.
  static std::uint8_t GetFields(const CKvSpecProperty* property);
  static bool HasLayer(const CKvSpecProperty* property);
  // These leave the value of a record without one.
  static bool ReadColor(const CKvSpecProperty* property, KvRgb& color);
  static void ReadLayer(const CKvSpecProperty* property, std::int32_t& layer);
  static bool IsValidAsmColor(const CKvSpecProperty* property);
  static std::int32_t GetFlagByte(const CKvSpecProperty* property);
  static std::int32_t GetExtendedFlags(const CKvSpecProperty* property);
  // Whether a "VPGlobal" record says that of its object.
  static bool Tells(const CKvSpecProperty* property, norvlumo::VisibilityFlag state);
  static std::int32_t GetShowPickCode(const CKvSpecProperty* property);
  // -1 without a transparency, 2 for a record without extended flags, else 1 when these confirm it.
  static std::int32_t GetTransparency(const CKvSpecProperty* property, std::int32_t& transparency);
  static bool GetLineThickness(const CKvSpecProperty* property, std::int32_t& thickness);
  static bool GetLineType(const CKvSpecProperty* property, std::int32_t& type);
  // The same, with 1 in place of -1 where there is none.
  static bool GetLineRecordThickness(const CKvSpecProperty* property, std::int32_t& thickness);
  static bool GetLineRecordType(const CKvSpecProperty* property, std::int32_t& type);
  static bool DecodeLineAttributes(const CKvSpecProperty* property, KvRgb& color, std::int32_t& type,
                                   std::int32_t& thickness);

  bool IsColorNumber() const { return isColorNumber_; }
  std::int32_t GetNumber() const { return number_; }

  void SetName(const char* name) { name_ = name; }
  void SetText(const char* text) { text_ = text; }
  void SetNumber(std::int32_t number) { number_ = number; }
  void SetBytes(std::span<const std::uint8_t> bytes) {
    bytes_ = CKvByteBuffer(bytes);
    hasBytes_ = true;
  }
  void SetColorNumber(std::span<const std::uint8_t, 4> bytes) {
    SetBytes(bytes);
    isColorNumber_ = true;
  }
  void SetOffsets(const Offsets& offsets) { offsets_ = std::make_unique<Offsets>(offsets); }
  const Offsets* GetOffsets() const { return offsets_.get(); }

private:
  const char* name_ = nullptr;
  const char* text_ = nullptr;
  CKvByteBuffer bytes_;
  std::unique_ptr<Offsets> offsets_;
  std::int32_t number_ = 0;
  bool hasBytes_ = false;
  bool isColorNumber_ = false;
};
