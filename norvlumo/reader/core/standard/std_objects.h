// The objects of the drafting-standard stream: layers, filters, enumerations, types and named values.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/standard/std_stream.h"

class CKvStdBlock;
class CKvStdVALtable;

// A value and its tag, which tells what the items are.
struct StdValueRecord {
  enum Tag : std::uint8_t {
    kInteger = 3,
    kReal = 7,
    kTable = 14,
    kEnumItem = 17,
    kString = 18,
    kIntegers = 67,
    kReals = 71,
    kTables = 78,
    kStrings = 82,
    kMeasuredIntegers = 131,
    kUnknown = 195,
  };

  std::uint8_t tag = 0;
  std::vector<std::uint32_t> integers;
  std::vector<double> reals;
  std::vector<StdString> strings;
  std::vector<const StdString*> enumItems;  // of the enumerations that the block keeps
  std::vector<std::shared_ptr<const CKvStdVALtable>> tables;
};

// Tables hold values that hold tables, down to a limit that no document reaches.
StdValueRecord ReadStdValue(StdStream& stream, const CKvStdBlock& block, int depth = 0);

class NORVLUMO_API CKvStdLayersFilter : public CKvObject {
public:
  explicit CKvStdLayersFilter(StdStream& stream);

  StdString shownName;
  StdString definition;  // the layers that it shows
  StdString storedName;
};

class NORVLUMO_API CKvStdLayer : public CKvObject {
public:
  explicit CKvStdLayer(StdStream& stream);

  StdString name;
  std::int32_t number = -1;
};

class NORVLUMO_API CKvStdENM : public CKvObject {
public:
  explicit CKvStdENM(StdStream& stream);

  const StdString* GetItem(std::int32_t index) const;
  static bool IsKeptEnum(std::string_view name);

  StdString name;
  std::vector<StdString> items;
};

// A record type: per field its default.
class NORVLUMO_API CKvStdTYP : public CKvObject {
public:
  CKvStdTYP(StdStream& stream, const CKvStdBlock& block);

  // The suffix is the text after the first point, empty without one.
  static bool IsKeptType(std::string_view name, std::string_view& suffix);

  StdString name;
  std::map<std::string, StdValueRecord, std::less<>> fields;
};

class NORVLUMO_API CKvStdVALtable : public CKvObject {
public:
  CKvStdVALtable(StdStream& stream, const CKvStdBlock& block, int depth);

  StdString name;  // without what stands in front of the first point
  std::map<std::string, StdValueRecord, std::less<>> fields;
};

class NORVLUMO_API CKvStdVAL : public CKvObject {
public:
  CKvStdVAL(StdStream& stream, const CKvStdBlock& block);

  const StdValueRecord& GetValue() const { return value; }
  static bool IsKeptOption(std::string_view name, std::string_view& suffix);

  StdString name;
  StdString typeName;
  StdValueRecord value;
};

// The layers of a document, as its part hands them out. Null for a block that was not loaded.
class NORVLUMO_API CKvLayer : public CKvObject {
public:
  explicit CKvLayer(const CKvStdBlock* block) : block_(block) {}
  const CKvStdBlock* GetBlock() const { return block_; }

private:
  const CKvStdBlock* block_;
};
