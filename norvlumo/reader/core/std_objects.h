// The objects of the drafting-standard stream: layers, filters, enumerations, types and named values.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "norvlumo/reader/core/kv_object.h"
#include "norvlumo/reader/core/std_stream.h"

class CKvStdBlock;
class CKvStdVALtable;

// A value and its tag, which tells what the items are.
struct StdValueRecord {
  using Item = std::variant<std::uint32_t, double, StdString, std::shared_ptr<const CKvStdVALtable>>;

  std::uint8_t tag = 0;
  std::vector<Item> items;
};

// Value tables hold values that hold tables: a stream that nests them without end is malformed.
StdValueRecord ReadStdValue(StdStream& stream, const CKvStdBlock& block);

class CKvStdLayersFilter : public CKvObject {
public:
  explicit CKvStdLayersFilter(StdStream& stream);

  StdString shownName;
  StdString definition;
  StdString storedName;
};

class CKvStdLayer : public CKvObject {
public:
  explicit CKvStdLayer(StdStream& stream);

  StdString name;
  std::int32_t number = -1;
};

class CKvStdENM : public CKvObject {
public:
  explicit CKvStdENM(StdStream& stream);

  const StdString* GetItem(std::int32_t index) const;
  static bool IsKeptEnum(std::string_view name);

  StdString name;
  std::vector<StdString> items;
};

// A record type: per field its default.
class CKvStdTYP : public CKvObject {
public:
  CKvStdTYP(StdStream& stream, const CKvStdBlock& block);

  // Nothing is kept without a suffix behind the name's first point.
  static bool IsKeptType(std::string_view name, std::string_view& suffix);

  StdString name;
  std::map<std::string, StdValueRecord, std::less<>> fields;
};

class CKvStdVALtable : public CKvObject {
public:
  CKvStdVALtable(StdStream& stream, const CKvStdBlock& block);

  StdString name;
  std::map<std::string, StdValueRecord, std::less<>> fields;
};

class CKvStdVAL : public CKvObject {
public:
  CKvStdVAL(StdStream& stream, const CKvStdBlock& block);

  static bool IsKeptOption(std::string_view name, std::string_view& suffix);

  StdString name;
  StdString typeName;
  StdValueRecord value;
};
