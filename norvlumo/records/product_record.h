// The records of a product structure: that of a product, and the one that a part carries. What all objects of
// a kind share is a table:
//
//   ProductRecord bag(structure, kBag, "3DIC");
//   bag.Attributes({{"_Reps", "DCEDE8E01A", "FEFE"}});
//   bag.Append({.father = kRootProduct});
//   ...
//   structure.EndDataParts();
//
// No value holds the end of a list of attributes: Append and EndDataParts add them.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/values/properties.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/feature_record.h"

namespace norvlumo {

// Object numbers that every product structure begins with, behind the catalog manager.
inline constexpr int kRootProduct = 2;
inline constexpr int kRootBag = 3;

struct ProductKind {
  std::string_view className;  // this and the next two from V5R19 on
  std::uint8_t classKind = 0;
  std::uint8_t classFlags = 0;
  // Identity. With a full identifier the object id is "FE".
  std::string_view typeCode = "81";
  std::string_view firstStamp = "81";
  std::string_view secondStamp = "81";
  std::string_view objectId = "81";
  std::string_view identifier = {};
  std::uint8_t objectClass = 0;
  SpecSpelling nameSpelling = SpecSpelling::kOnce;
  // The type is known by the name of the class, unless it has one of its own.
  ByRelease<std::string_view> definition = {{kR10, ""}};
  std::string_view typeName = {};
  bool isOfLiteralCatalog = false;
  bool isDefinedByEach = false;  // below V5R21
};

// What tells the added properties of one document from those of another.
struct BomForm {
  const ProductKind& manager;
  std::uint8_t literalFlags = 0;
  std::uint8_t laterLiteralClass = 0;  // of all but the first of a type
};

// The stream, and the numbers of its document's links to the catalogs that define its types.
struct ProductStructure {
  SpecStream& stream;
  Release release;
  int productCatalog;
  int literalCatalog;

  // The first object.
  void WriteCatalogManager(const ProductKind& kind, std::string_view linksTypeCode) const;
  // The manager of an object's added properties, and a literal for each of a type that the release has.
  void WriteBom(const BomForm& form, const KvWFileProperties& properties, int owner,
                std::string_view name) const;

  std::vector<SpecAttributeRecord>& DataOf(int object) const { return stream.At(object).data.attributes; }
  // An attribute for a data part. Members have the type code from V5R17 on.
  SpecAttributeRecord ListOf(std::string_view name, const std::vector<int>& objects,
                             std::string_view typeCode = "81") const;
  // The same for the objects that follow one.
  SpecAttributeRecord ListBehind(std::string_view name, int object, std::ptrdiff_t count) const;
  // An attribute of a product's data part that names one object. It stands before "_RefProduct".
  void Link(int product, std::string_view attribute, int object) const;
  // Records add to the data parts of earlier ones until the last is made.
  void EndDataParts() const;
};

// How an object hangs in the structure.
struct ProductRelations {
  std::string prototype = {};  // hex: an object number, or a link with its number
  std::optional<int> instanceNumber = {};
  int father = 0;
  bool isInherited = false;  // a bag that only mirrors its prototype; told up to V5R17
};

class ProductRecord {
public:
  ProductRecord(const ProductStructure& structure, const ProductKind& kind, std::string_view name);
  // A literal of one of the parameter types, without its value.
  static ProductRecord Literal(const ProductStructure& structure, int type, std::string_view name,
                               std::uint8_t classFlags);

  // The object number.
  const int number;
  SpecEntry entry;

  bool DefinesType() const { return entry.object.typeDetail != 0; }
  void Attributes(std::initializer_list<FeatureAttribute> attributes) {
    AddAttributes(entry.object.attributes, attributes);
  }
  // Ends the object's attributes, begins its data part and gives its number.
  int Append(const ProductRelations& relations);

private:
  void BeginData(const ProductRelations& relations);

  SpecStream& stream_;
  const Release release_;
};

inline std::span<const KvWAddedProperty> AddedProperties(const KvWFileProperties& properties) {
  if (properties.addedProperties == nullptr || properties.addedPropertyCount <= 0) return {};
  return {properties.addedProperties, static_cast<std::size_t>(properties.addedPropertyCount)};
}

// Null for an unknown source.
inline const char* SourceWord(const KvWFileProperties& properties) {
  return properties.source == KvW_MADE ? "made" : properties.source == KvW_BOUGHT ? "bought" : nullptr;
}

}  // namespace norvlumo
