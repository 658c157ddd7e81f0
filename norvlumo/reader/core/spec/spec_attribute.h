// A named attribute of a spec object. Most hold a name and a value; the rest is kept apart, so that the
// many stay small. Queries answer on a null attribute too.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/format/attribute_head.h"
#include "norvlumo/reader/core/base/arena.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/kv_raw_data.h"
#include "norvlumo/reader/core/spec/spec_value.h"

struct SpecType;

class NORVLUMO_API CKvSpecAttribute : public CKvObject {
public:
  enum Type : std::uint8_t {
    kReal = norvlumo::kReal.Type(),
    kBoolean = norvlumo::kBoolean.Type(),
    kByte = norvlumo::kByte.Type(),
    kObjectOrText = norvlumo::kObjectOrText.Type(),
    kTruth = norvlumo::kTruth.Type(),
    kString = norvlumo::kString.Type(),
    kMeasure = norvlumo::kMeasure.Type(),
    kReference = norvlumo::kReference.Type(),
    kLink = norvlumo::kLink.Type(),  // each integer with a raw link
    kComponent = norvlumo::kComponent.Type(),
    kInteger = norvlumo::kInteger.Type(),
  };

  // Where the attribute stands in the stream, for writers that change a stream in place.
  struct Offsets {
    std::uint32_t definition = 0;
    std::uint32_t value = 0;
    std::uint32_t definitionEnd = 0;
    std::uint32_t valueEnd = 0;
    std::uint32_t text = 0;
    std::uint32_t textLength = 0;
  };

  // An entry of a "V5SceneGraph" list.
  struct SceneEntry {
    std::int32_t number = 0;
    std::vector<float> values;
    std::array<std::uint8_t, 9> name{};
  };

  // A link that came with a reference. Empty ones are only counted.
  struct RawLink {
    std::int32_t index = 0;
    CKvRawData data;
  };

  // What few attributes carry.
  struct Details {
    const char* text = nullptr;  // stands in place of a value
    std::vector<RawLink> rawLinks;
    std::vector<std::array<std::uint8_t, 4>> rawIntegers;  // after the first
    std::vector<std::int32_t> path;
    std::vector<const char*> itemTexts;  // of the object list "paramout"; null for items without one
    std::optional<std::vector<std::uint8_t>> dataBytes;
    std::vector<SceneEntry> sceneEntries;
    std::optional<Offsets> offsets;
    std::int32_t rawLinkCount = 0;
  };

  static const char* GetName(const CKvSpecAttribute* attribute) {
    return attribute == nullptr ? nullptr : attribute->name_;
  }
  static CKvSpecVal* GetValue(const CKvSpecAttribute* attribute);
  static std::uint8_t GetTypeCodeByte(const CKvSpecAttribute* attribute);  // 255 for null
  // A flag that ends with V5R1, and no stream before V5R6 is parsed.
  static bool IsHeaderFlagSet(const CKvSpecAttribute*) { return false; }
  static std::int32_t GetRawDataCount(const CKvSpecAttribute* attribute);
  static const CKvRawData* GetRawData(const CKvSpecAttribute* attribute, std::int32_t index);
  // Nothing when there are none, which differs from an empty list.
  static std::optional<std::span<const std::uint8_t>> GetRawBytes(const CKvSpecAttribute* attribute);
  static std::int32_t GetRawIntegerCount(const CKvSpecAttribute* attribute);
  static const std::array<std::uint8_t, 4>* GetRawInteger(const CKvSpecAttribute* attribute,
                                                          std::int32_t index);
  // The first object of that type in an object list.
  static CKvSpecObject* FindObjectOfType(const CKvSpecAttribute* attribute, const SpecType& type);

  std::int8_t GetTypeCode() const { return static_cast<std::int8_t>(type_); }
  bool IsList() const { return isList_; }
  bool HasText() const { return hasText_; }
  bool IsParameterOut() const { return isParameterOut_; }
  // Of a list of bytes: the low four bits of the first, in which drawings keep flags.
  std::uint8_t GetFlagNibble() const { return flagNibble_; }

  void SetName(const char* name) { name_ = name; }
  void SetTypeCode(std::uint8_t type) { type_ = type; }
  void SetList(bool isList) { isList_ = isList; }
  void SetHasText(bool hasText) { hasText_ = hasText; }
  void SetParameterOut(bool isParameterOut) { isParameterOut_ = isParameterOut; }
  void SetFlagNibble(std::uint8_t firstByte) { flagNibble_ = firstByte & 15; }
  // Sets the value and gives it back for filling.
  template <typename Value>
  Value& SetValue(norvlumo::ArenaPtr<Value> value) {
    Value& kept = *value;
    value_ = std::move(value);
    return kept;
  }
  void AddRawData(std::span<const std::uint8_t> link);
  std::int32_t AddRawInteger(const std::array<std::uint8_t, 4>& bytes);
  // Made on first use.
  Details& EnsureDetails();
  Offsets& EnsureOffsets();
  const Details* GetDetails() const { return details_.get(); }

private:
  const char* name_ = nullptr;
  norvlumo::ArenaPtr<CKvSpecVal> value_;
  std::unique_ptr<Details> details_;
  // The bytes of integers in long form are kept as stored. Many attributes have one, few have more.
  std::array<std::uint8_t, 4> rawInteger_{};
  std::uint8_t type_ = 0;
  bool hasRawInteger_ : 1 = false;
  bool isList_ : 1 = false;
  bool hasText_ : 1 = false;
  bool isParameterOut_ : 1 = false;
  std::uint8_t flagNibble_ : 4 = 0;
};
