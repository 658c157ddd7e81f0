// The records of a product structure: that of a product, and the one that a part carries. What all objects of
// a kind share is a table:
//
//   ProductRecord bag(structure, kBag, "3DIC");
//   bag.Attributes({{"_Reps", {0, kList | kComponent}}});
//   bag.entry.data.Link("_Reps", std::vector{shape});
//   bag.Append({.father = kRootProduct});
#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/values/properties.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/format/release.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/records/feature_record.h"

namespace norvlumo {

// Object numbers that every product structure begins with, after the catalog manager.
inline constexpr int kRootProduct = 2;
inline constexpr int kRootBag = 3;
inline constexpr int kPartShape = 4;  // in the bag of a part

// Forms of attributes that lead to other containers and documents.
inline constexpr ByRelease<AttributeForm> kLinkForm{{kR10, kLink}, {kR20, kLink | kFlag40}};
inline constexpr ByRelease<AttributeForm> kLinkListForm{{kR10, kWithoutC0 | kList | kLink | kUnset},
                                                        {kR11, kWithoutC0 | kList | kLink},
                                                        {kR20, kList | kLink | kFlag40}};

struct ProductKind {
  std::string_view className;  // this and the next two from V5R19 on
  std::uint8_t classKind = 0;
  std::uint8_t classFlags = 0;  // see ObjectFlags
  std::uint8_t objectClass = 0;
  SpecSpelling nameSpelling = SpecSpelling::kOnce;
  CatalogObject type = {};       // none without a name
  bool isDefinedByEach = false;  // below V5R21
};

// What tells the added properties of one document from those of another.
struct BomForm {
  const ProductKind& manager;
  std::uint8_t literalFlags = 0;
  std::uint8_t laterLiteralClass = 0;  // of all but the first of a type
};

struct ProductStructure : FeatureStream {
  // The number of the object in a place: the one that it had in the older document, or one that none ever
  // had.
  int NumberOf(const ObjectPlace& place) const;
  // Leaves out those that the older document gave to its objects. The first few have the same in all.
  void SkipNumbers() const;
  // To be called when objects were not written in the order of their numbers. The first of a type defines it,
  // and types are numbered in the order of their definitions.
  void NumberTypes() const;

  // The first object. It can list further catalogs, up to V5R13.
  void WriteCatalogManager(std::span<const Catalog> further = {}) const;
  // The manager of an object's added properties, and a literal for each of a type that the release has.
  void WriteBom(const BomForm& form, const KvWFileProperties& properties, int owner,
                std::string_view name) const;

  SpecDataRecord& DataOf(int object) const { return stream.At(object).data; }
  // A link of a product's data part to one object. It stands before "_RefProduct".
  void Link(int product, std::string_view attribute, int object) const;
};

// The objects that follow one.
std::vector<int> ObjectsAfter(int object, std::ptrdiff_t count);

// How an object hangs in the structure.
struct ProductRelations {
  std::string prototype = {};  // hex: an object number, or a link with its number
  std::optional<int> instanceNumber = {};
  int father = 0;
  bool isInherited = false;  // a bag that only mirrors its prototype; told up to V5R17
};

class ProductRecord {
public:
  // Takes the next object number.
  ProductRecord(const ProductStructure& structure, const ProductKind& kind, std::string_view name)
      : ProductRecord(structure, kind, name, static_cast<int>(structure.stream.NextObjectNumber())) {}
  ProductRecord(const ProductStructure& structure, const ProductKind& kind, std::string_view name,
                int objectNumber);
  // A literal of one of the parameter types, without its value.
  static ProductRecord Literal(const ProductStructure& structure, int type, std::string_view name,
                               std::uint8_t classFlags, int objectNumber);

  // The object number.
  const int number;
  SpecEntry entry;

  void Attributes(std::initializer_list<FeatureAttribute> attributes) {
    AddAttributes(entry.object.attributes, attributes);
  }
  // The last attributes of a product that this document defines, and of an instance.
  void EndReference(const KvWFileProperties& properties, int bag, bool hasMaterial = false);
  void EndInstance(bool hasBag, const std::vector<int>& components);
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

// The one text whose line breaks and tabs are kept.
inline std::string StoredDescription(const KvWFileProperties& properties) {
  return std::string(TextOrEmpty(properties.description));
}

// Null for an unknown source.
inline const char* SourceWord(const KvWFileProperties& properties) {
  return properties.source == KvW_MADE ? "made" : properties.source == KvW_BOUGHT ? "bought" : nullptr;
}

}  // namespace norvlumo
