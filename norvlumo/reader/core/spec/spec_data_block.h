// A typed data block of a spec object: a named record of annotation, selection-set or early-feature data,
// read into typed lists. The order of the lists is part of the format, since their readers take values by
// position.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/format/attribute_head.h"
#include "norvlumo/reader/core/base/compact_list.h"
#include "norvlumo/reader/core/base/kv_raw_data.h"

class CKvSpecStream;

class NORVLUMO_API CKvSpecDataBlock {
public:
  // The four bytes of an integer as stored, zero for one in short form.
  using Tag = std::array<std::uint8_t, 4>;

  // Where the block stands in the stream, for writers that change a stream in place.
  struct Offsets {
    std::uint32_t values = 0;
    std::uint32_t links = 0;
    std::uint32_t valuesEnd = 0;
    std::uint32_t linksEnd = 0;
  };

  // Reads name, type name and values. False when the stream ends before them; what was read stays.
  bool ReadValues(CKvSpecStream& stream);
  void ClassifyType();

  // These answer on a null block too.
  static const char* GetName(const CKvSpecDataBlock* block);
  static const char* GetTypeName(const CKvSpecDataBlock* block);
  static std::int32_t GetIntCount(const CKvSpecDataBlock* block);
  static std::int32_t GetInt(const CKvSpecDataBlock* block, std::int32_t index);
  static const Tag* GetTag(const CKvSpecDataBlock* block, std::int32_t index);
  static std::int32_t GetDoubleCount(const CKvSpecDataBlock* block);
  static double GetDouble(const CKvSpecDataBlock* block, std::int32_t index);
  static std::int32_t GetStringCount(const CKvSpecDataBlock* block);
  static const char* GetString(const CKvSpecDataBlock* block, std::int32_t index);
  static std::int32_t GetBufferCount(const CKvSpecDataBlock* block);
  static const CKvByteBuffer* GetBuffer(const CKvSpecDataBlock* block, std::int32_t index);
  static std::int32_t GetObjectIdCount(const CKvSpecDataBlock* block);
  static std::int32_t GetObjectId(const CKvSpecDataBlock* block, std::int32_t index);
  static std::int32_t GetLinkIdCount(const CKvSpecDataBlock* block);
  static std::int32_t GetLinkId(const CKvSpecDataBlock* block, std::int32_t index);
  static std::int32_t GetLinkTextCount(const CKvSpecDataBlock* block);
  static const char* GetLinkText(const CKvSpecDataBlock* block, std::int32_t index);
  // The buffer that a "CATTPSSetData" block of the annotation container keeps.
  static const CKvByteBuffer* GetSetBuffer(const CKvSpecDataBlock* block);
  static bool GetSecondLinkFlag(const CKvSpecDataBlock* block);

  std::int32_t GetTypeCode() const { return typeCode_; }
  const Offsets* GetOffsets() const { return DetailsOf(this).offsets.get(); }

  void AddObjectId(std::int32_t id) { EnsureDetails().objectIds.Append(id); }
  // One for each link, borrowed; null for a link within the document.
  void AddLinkText(const char* text) { EnsureDetails().linkTexts.Append(text); }
  void AddLinkId(std::int32_t id) { EnsureDetails().linkIds.Append(id); }
  void SetSecondLinkFlag(bool present) { secondLink_ = present; }
  // Made on first use.
  Offsets& EnsureOffsets();

private:
  friend class DataBlockLayoutReader;

  // Both are kept apart and made on first use: two bytes make a block, and two more a value of it.
  struct Lists {
    norvlumo::CompactList<std::int32_t> integers;
    norvlumo::CompactList<Tag> tags;
    norvlumo::CompactList<double> doubles;
    norvlumo::CompactList<const char*> strings;
  };
  struct Details {
    norvlumo::CompactList<std::int32_t> objectIds;
    norvlumo::CompactList<std::int32_t> linkIds;
    norvlumo::CompactList<const char*> linkTexts;
    std::vector<CKvByteBuffer> buffers;
    std::optional<CKvByteBuffer> setBuffer;
    std::unique_ptr<Offsets> offsets;
  };
  Lists& EnsureLists();
  Details& EnsureDetails();
  // Empty for a null block too.
  static const Lists& ListsOf(const CKvSpecDataBlock* block);
  static const Details& DetailsOf(const CKvSpecDataBlock* block);

  const char* name_ = nullptr;
  const char* typeName_ = nullptr;
  std::int32_t typeCode_ = 0;
  bool secondLink_ = false;
  std::unique_ptr<Lists> lists_;
  std::unique_ptr<Details> details_;
};

// Codes in the flag byte of an attribute: its direction, and the width that stands for its access mode.
constexpr std::int32_t FlagByteCount(std::uint8_t flags) {
  const norvlumo::AttributeForm form(flags);
  return form.Has(norvlumo::kOutput) ? 2 : form.Has(norvlumo::kInput) ? 1 : 4;
}
constexpr std::int32_t FlagWidthBits(std::uint8_t flags) {
  const norvlumo::AttributeForm form(flags);
  return form.Has(norvlumo::kMandatory) ? 32 : form.Has(norvlumo::kPrivate) ? 8 : 16;
}
// "PRIVATE", "PUBLIC" or "MANDATORY" for the widths 8, 16 and 32; else "Unknown".
NORVLUMO_API const char* GetAccessModeName(std::int32_t mode);
// "SP_IN", "SP_OUT" or "SP_NEUTRAL" for the codes 1, 2 and 4; else "Unknown".
NORVLUMO_API const char* GetDirectionName(std::int32_t direction);

// Attribute types 25 and 20 of a stream are the types 64 and 128 of the model.
constexpr std::uint8_t MapStreamTypeCode(std::uint8_t code) {
  return code == 25 ? 64 : code == 20 ? 128 : code;
}
constexpr std::uint8_t UnmapStreamTypeCode(std::uint8_t code) {
  return code == 64 ? 25 : code == 128 ? 20 : code;
}
