// The entry of a feature in the part's main spec stream while it is built. What all features of a kind share
// is a table, which makes most of the record:
//
//   constexpr FeatureKind kPoint{
//       .name = "GSMPoint", .typeCode = "808B2A0000", .className = "GSMPoint", .classFlags = 8,
//       .objectClass = 0x11, .type = {"GSMPoint", kShapeCatalog, {{0, "2E..."}, {13, "3B..."}}}};
//
//   FeatureRecord point(part, kPoint);
//   point.Identify();
//   point.entry.object.rootMark = ...;
//   point.Attributes({{"Type", "801C180000E8D41C", "9FFE"}, ...});
//   point.SetOwner(part.UseBodyFeatureId(body), 1);
//   point.entry.AddValue("VPGlobal", ...);
//   return point.Append();
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

#include "norvlumo/records/encoders.h"
#include "norvlumo/records/feature_type.h"
#include "norvlumo/records/spec_records.h"

class CCatV5Part;

namespace norvlumo {

// The document links of every part to the catalogs that define its types.
inline constexpr int kPartCatalog = 5;     // part, bodies, sets
inline constexpr int kShapeCatalog = 7;    // wireframe and surfaces
inline constexpr int kLiteralCatalog = 9;  // values

// The object number of the part's root.
inline constexpr int kPartRoot = 2;

enum class ObjectKind : std::uint8_t { kFeature = 0, kLiteral = 2 };

struct FeatureKind {
  ObjectKind kind = ObjectKind::kFeature;
  std::string_view name;
  std::string_view typeCode = "81";
  std::string_view className = {};  // this and the next two from release index 9
  std::uint8_t classKind = 0;
  std::uint8_t classFlags = 0;
  std::uint8_t objectClass = 0;
  FeatureType type = {};  // none without a name
};

struct FeatureAttribute {
  std::string_view name;
  std::string_view typeCode;
  std::string_view value = {};
  std::string_view valueClass = {};
};

class FeatureRecord {
public:
  // Registers the type, and the object under its name.
  FeatureRecord(CCatV5Part& part, const FeatureKind& kind) : FeatureRecord(part, kind, kind.name) {}
  FeatureRecord(CCatV5Part& part, const FeatureKind& kind, std::string_view objectName);

  // The object number: features refer to each other by it.
  const int number;
  SpecEntry entry;

  // Gives the feature an identifier of its own, and the time as its two stamps.
  void Identify();
  // Fixed texts in place of both.
  void Identify(std::string_view firstStamp, std::string_view secondStamp, std::string_view objectId);

  void Attributes(std::initializer_list<FeatureAttribute> attributes);
  void DataAttributes(std::initializer_list<FeatureAttribute> attributes);
  // "MMAlias", the name that the user sees.
  void Alias(std::string_view typeCode, std::string_view displayName, std::string_view value = "FE");

  // The last attribute also carries the end of the list. Tables of fixed attributes have it in their last
  // value.
  void EndAttributes() { entry.object.attributes.back().value += "FE"; }

  // The type's number in the stream, as data parts begin with it from release index 8.
  std::string TypeNumber() const { return EncodeInteger(static_cast<std::int32_t>(entry.object.typeIndex)); }
  // Begins the data part with the feature's type and its owner. Below release index 8 the type is an id that
  // the part gives to the type code. A feature of the tree names the part's root, too, a literal does not.
  void SetOwner(int owner, int typeCode, bool inTree = true);
  void SetLiteralOwner(int owner, int typeCode);

  // Appends the entry to the stream and gives its number. Nothing may have been appended since this record
  // took it.
  int Append();

private:
  void BeginData(std::uint32_t size, int owner, int typeCode);

  CCatV5Part& part_;
};

// The display name of a feature: its host's name, with a number when another feature has it already, or the
// default of a feature without a name.
std::string TakeDisplayName(CCatV5Part& part, const char* name, std::string_view defaultName);

// Notes in a feature with a material that the material container extends it.
void NameMaterialContainer(SpecObjectRecord& object);

// The reference to the part's root by which features of the tree name it.
std::string RootReference(const CCatV5Part& part);

}  // namespace norvlumo
