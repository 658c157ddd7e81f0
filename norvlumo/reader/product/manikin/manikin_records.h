// The numbers of manikins, as "SWKHmiAppCont" holds them. All is big-endian:
//
//   container  i32 count, a 16-byte key for each, an i32 for each, a record for each
//   record     its kind in four digits and 'B', f64 version, i32 length, its fields, the digits and 'E'
//   text       i32 count, that many UTF-16 units
//
// Angles are stored in radians and kept in degrees.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/product/product_values.h"

class CKvSWKPart {
public:
  virtual ~CKvSWKPart() = default;

  // The records inside it that are of a class, in their order.
  template <typename Record>
  std::vector<const Record*> All() const {
    std::vector<const Record*> records;
    for (const auto& child : children) {
      if (const auto* record = dynamic_cast<const Record*>(child.get())) records.push_back(record);
    }
    return records;
  }
  template <typename Record>
  const Record* First() const {
    const std::vector<const Record*> records = All<Record>();
    return records.empty() ? nullptr : records.front();
  }

  std::int32_t kind = 0;
  std::vector<std::unique_ptr<CKvSWKPart>> children;
};

// These only hold others, or nothing that is asked for.
class CKvSWKManikin : public CKvSWKPart {};
class CKvSWKPosture : public CKvSWKPart {};
class CKvSWKPrefAngles : public CKvSWKPart {};
class CKvSWKJointLimits : public CKvSWKPart {};
class CKvSWKJointLimitsDBReference : public CKvSWKPart {};
class CKvSWKAnthroDBReference : public CKvSWKPart {};
class CKvSWKIKSpecs : public CKvSWKPart {};
class CKvSWKUserDBAnthro : public CKvSWKPart {};
class CKvSWKUserDBAnthroVariable : public CKvSWKPart {};

struct CKvSWKAnthropometry : CKvSWKPart {
  std::int32_t category = 0;
};

struct CKvSWKAnthroVariable : CKvSWKPart {
  double value = 0;
  std::int32_t number = 0;
};

struct CKvSWKMemo : CKvSWKPart {
  std::optional<std::string> text;
};

struct CKvSWKPrefAngle : CKvSWKPart {
  std::int32_t segment = 0;
  std::int32_t subIndex = 0;
  double firstAngle = 0;
  double secondAngle = 0;
  double value = 0;
  KvRgb color;
  std::optional<std::string> name;
};

struct CKvSWKJointLimitsVariable : CKvSWKPart {
  double negativeLimit = 0;
  double positiveLimit = 0;
  std::int32_t segment = 0;
  std::int32_t subIndex = 0;
};

struct CKvSWKVision : CKvSWKPart {
  std::int32_t type = 0;
  std::array<double, 8> values{};  // as a host gets them
};

struct CKvSWKPostureVariable : CKvSWKPart {
  double angle = 0;
  std::int32_t segment = 0;
  std::int32_t dof = 0;
};

// Null for a kind without a class, and for a header without 'B'. The count is that of the children of a list.
// Throws a CKvException for a record that is cut, or nested more than 100 deep.
std::unique_ptr<CKvSWKPart> ReadSWKRecord(norvlumo::CheckedCursor& bytes, std::int32_t childCount,
                                          int depth = 0);
// A preferred angle without its header, as a customized joint keeps it. Null when it is cut.
std::unique_ptr<CKvSWKPrefAngle> ReadSWKPrefAngle(std::span<const std::uint8_t> bytes);

class CKvSWKCont : public CKvObject {
public:
  // A stream that cannot be read to its last record gives an empty container.
  explicit CKvSWKCont(std::span<const std::uint8_t> stream);

  // Null unless the first entry of that key is a manikin.
  const CKvSWKManikin* FindManikin(std::span<const std::uint8_t, 16> key) const;

private:
  std::map<KvIdentifier, std::unique_ptr<CKvSWKPart>> records_;
};
