// A design table of a part or product: it drives parameters from the rows of a sheet. Tables, sheets and
// their texts live no longer than the document. Queries give CKV_DONE, or CKV_NOTHING where the document does
// not say.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/parameters/parameter_owner.h"

enum class CKvDTValueType : std::int32_t {
  kUnknown = 0,
  kLength = 1,
  kAngle = 2,  // or another dimension
  kText = 3,
  kInteger = 4,
  kReal = 5,
  kBoolean = 6,
};

// Where a driven parameter lives.
enum class CKvDTOwnerKind : std::int32_t {
  kNone = 0,
  kPart = 1,
  kProduct = 2,
  kParameterSet = 3,
  kProxy = 4
};

// Display names are in the code page of their language: 1252, but 932, 949, 936 and 1251 for the last four.
// Names that the document holds stay as they are stored.
enum class CKvDTLanguage : std::uint32_t {
  kEnglish = 0,
  kFrench = 1,
  kGerman = 2,
  kItalian = 3,
  kJapanese = 4,
  kKorean = 5,
  kChinese = 6,
  kRussian = 7,
};

class NORVLUMO_API CKvDTTextSheet : public CKvObject {
public:
  CKvDTTextSheet(const CKvSpecObject* sheet, CKvDocProp* links) : object_(sheet), links_(links) {}

  // Whether the document keeps a copy of the cells.
  bool IsCopyMode() const;
  CKv_ERROR GetRowCount(std::int32_t& count) const;
  CKv_ERROR GetColumnCount(std::int32_t& count) const;
  // Where a regular file of the stored name was found, else that name; null without one. The name is the
  // document's, so a stranger's: the reader takes no cells from the file.
  CKv_ERROR GetFilePath(const char*& path) const;
  // As stored; 1 when it is not.
  std::int32_t GetVerticalColumns() const;
  // Which sheet of the workbook the table uses, from 1; 0 for a text file.
  std::int32_t GetSheetNumber() const;
  // The copy of the cells, row after row, the titles first; none of them is null.
  CKv_ERROR GetSheetCopy(std::vector<const char*>& cells) const;

private:
  const CKvSpecObject* object_;
  CKvDocProp* links_;
};

class NORVLUMO_API CKvDesignTable : public CKvObject {
public:
  CKvDesignTable(const CKvSpecObject* table, ParameterOwner owner);

  // Null without one.
  const char* GetName() const;
  CKv_ERROR IsActive(bool& isActive) const;
  // Null when it is empty.
  CKv_ERROR GetComment(const char*& comment) const;
  // The columns that drive a parameter, null for one without a title. The list stays when none is stored.
  std::int32_t GetAssociationCount(std::vector<const char*>& columns) const;
  // The row that is applied, from 1 for the one below the titles. It stays, with CKV_DONE, when none is.
  CKv_ERROR GetConfigurationRow(std::int32_t& row) const;
  // It belongs to the table; null, with CKV_DONE, when there is none.
  CKv_ERROR GetSheet(const CKvDTTextSheet*& sheet) const;
  // What a column drives, as a path of display names parted by backslashes.
  CKv_ERROR GetAssociation(std::int32_t index, CKvDTLanguage language, std::string& path,
                           CKvDTValueType& valueType, CKvDTOwnerKind& ownerKind) const;

private:
  const CKvSpecObject* object_;
  ParameterOwner owner_;
  std::optional<CKvDTTextSheet> sheet_;
};
