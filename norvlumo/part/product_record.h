// The entry of an object in the product structure that a part carries. What all objects of a kind share is a
// table.
#pragma once

#include <cstdint>
#include <string_view>

#include "norvlumo/records/feature_type.h"
#include "norvlumo/records/spec_records.h"

class CCatV5Part;

namespace norvlumo {

// The document link to the catalog that defines the types of product structures.
inline constexpr int kProductCatalog = 8;

// The object number of the product that stands for the part.
inline constexpr int kRootProduct = 2;

struct ProductKind {
  std::string_view className;  // this and the next two from release index 9 on
  std::uint8_t classKind = 0;
  std::uint8_t classFlags = 0;
  // Identity. With a full identifier the object id is "FE".
  std::string_view typeCode;
  std::string_view firstStamp;
  std::string_view secondStamp;
  std::string_view objectId;
  std::string_view identifier = {};
  std::uint8_t objectClass = 0;
  SpecSpelling nameSpelling = SpecSpelling::kAlways;
};

class ProductRecord {
public:
  ProductRecord(CCatV5Part& part, const ProductKind& kind, std::string_view name);

  // The object number.
  const int number;
  SpecEntry entry;

  void SetType(const FeatureType& type);
  // Defines the type again, which each object of it does below release index 11.
  void DefineType(const FeatureType& type);
  // Begins the data part with the object's type and its owner. Below release index 8 a number stands for the
  // type.
  void SetOwner(int owner, int typeNumber);

  int Append();

private:
  CCatV5Part& part_;
};

}  // namespace norvlumo
