// The entry of a feature in a spec stream while it is built. What all features of a kind share
// is a table, which makes most of the record:
//
//   constexpr FeatureKind kPoint{
//       .name = "GSMPoint", .className = "GSMPoint", .classFlags = kNumbered,
//       .objectClass = 0x11, .type = {catalogs::kHybridShape, "GSMPoint"}};
//
//   FeatureRecord point(part, kPoint);  // a part stands for its main stream
//   point.entry.object.instanceNumber = ...;
//   point.Attributes({{"Type", {1, kSource | kInteger}, IntegerValue(30)}, ...});
//   point.SetOwner(part.GetBodyFeatureId(body));
//   point.entry.data.Link("TypeObject", point.number + 1);
//   point.entry.AddValue("VPGlobal", ...);
//   return point.Append();
//
// The stream ends the lists of attributes and links, and gives the feature its identifier and dates.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/records/encoders.h"
#include "norvlumo/records/feature_stream.h"
#include "norvlumo/records/spec_records.h"
#include "norvlumo/records/type_definition.h"

namespace norvlumo {

struct FeatureKind {
  ObjectKind kind = ObjectKind::kFeature;
  std::string_view name;
  std::string_view className = {};  // this and the next two from V5R19
  std::uint8_t classKind = 0;
  std::uint8_t classFlags = 0;  // see ObjectFlags
  std::uint8_t objectClass = 0;
  CatalogObject type = {};  // none without a name
};

struct FeatureAttribute {
  std::string_view name;
  AttributeHead head;
  std::string_view value = kNoValue;
  std::string_view valueClass = {};
};

void AddAttributes(std::vector<SpecAttributeRecord>& records,
                   std::initializer_list<FeatureAttribute> attributes);

class FeatureRecord {
public:
  FeatureRecord(const FeatureStream& target, const FeatureKind& kind);

  // The object number: features refer to each other by it.
  const int number;
  SpecEntry entry;

  void Attributes(std::initializer_list<FeatureAttribute> attributes);
  // "MMAlias", the name that the user sees.
  void Alias(const AttributeHead& head, std::string_view displayName);

  // The type's number in the stream, as data parts begin with it from V5R18.
  std::string TypeNumber() const { return EncodeInteger(static_cast<std::int32_t>(entry.object.typeIndex)); }
  // Each begins the data part with the feature's type. A feature of the tree names its owner and the root, in
  // whose scope it is known by its name and a number; a literal names its owner alone.
  void SetOwner(int owner, bool inTree = true);
  void SetLiteralOwner(int owner);
  void SetNoOwner();
  // Of a literal that is made from an object of a catalog.
  void SetPrototype(const CatalogObject& prototype, int owner);
  // Of a feature that belongs to an object of another container. See DocumentIdentity::LinkTo.
  void SetScope(std::string_view link);

  // Appends the entry to the stream and gives its number. Nothing may have been appended since this record
  // took it.
  int Append();

private:
  void BeginData(std::uint32_t relations, int owner);

  const FeatureStream target_;
};

}  // namespace norvlumo
