// The records from which spec streams are written. A spec stream is the feature tree of one container: a list
// of spec objects, each with its attributes, its data part and its named values. Writers fill one SpecEntry
// an object and append it to its stream; the stream's form decides what reaches the file, and where.
//
// Fields called hex hold hex text whose bytes go into the stream unchanged. A name is a pair of index and
// text: an index other than 0 refers to the stream's name table, else the text stands inline.
#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/attribute_head.h"
#include "norvlumo/format/object_flags.h"
#include "norvlumo/format/release.h"
#include "norvlumo/format/spec_relations.h"

namespace norvlumo {

enum class ObjectKind : std::uint8_t { kFeature = 0, kLiteral = 2, kList = 3, kExtension = 7 };

// The size of a data part is no count of bytes: it tells which relations follow. Below V5R18 the number of
// the type stands in it, too; later that is the first of what follows.
constexpr std::uint32_t DataSize(Release release, std::uint32_t typeIndex, std::uint32_t relations) {
  return release < kR18 ? typeIndex << RelationBits() | (relations & ~kWithRoot)
                        : RelationsByte(relations & ~kWithInheritedList, kTypeByNumber);
}
// From V5R18 on, of an object with an owner and a type.
inline constexpr std::uint32_t kOwnedData = DataSize(kR18, 0, kWithOwner);
// Below V5R17 nothing but this size tells where the data parts of a stream begin.
inline constexpr std::uint32_t kFirstOlderData = 222;

}  // namespace norvlumo

// How the older form writes a text. Whatever stands in full takes the next number of the stream.
enum class SpecSpelling : std::uint8_t {
  kOnce,    // by its number when it is known
  kAlways,  // in full
  kApart,   // in full, and no later text refers to it
};

// Of an attribute that has none. Readers take it for an empty one, too.
inline constexpr char kNoValue[] = "FEFE";

// One attribute of a spec object. After the head stands the value class or, without one, an empty name; then
// the value's name; then its bytes.
struct SpecAttributeRecord {
  std::uint32_t nameIndex = 0;
  SpecSpelling nameSpelling = SpecSpelling::kOnce;
  SpecSpelling valueNameSpelling = SpecSpelling::kOnce;
  std::string name;
  norvlumo::AttributeHead head;
  std::string value;                     // hex
  std::string valueClass;                // the type name of the object that the attribute refers to
  std::optional<std::string> valueName;  // a plain text, such as the display name of "MMAlias"
  std::vector<std::string> texts;        // of a list, which has no other value
};

// The objects that an attribute leads to, as the data part has them: one, or a list.
struct SpecLinkRecord {
  std::uint32_t nameIndex = 0;
  SpecSpelling nameSpelling = SpecSpelling::kOnce;
  std::string name;
  int object = 0;
  std::string_view attribute;  // of that object, which is meant; a constant
  std::vector<int> members;
  bool isList = false;
  bool isInput = false;  // the stream finds out from the attribute's head when it is written
  std::string hex;       // what follows, or stands in the place of both

  // Calls a function with the number of each object.
  void ForEach(auto visit) const {
    if (object != 0) visit(object);
    for (const int member : members) visit(member);
  }
};

// One value of a list object: its two names, type, texts and value, in this order.
struct SpecValueRecord {
  std::string_view name;  // both are constants
  std::string_view secondName;
  std::string type;  // hex
  std::vector<std::string> texts;
  std::string value;  // hex
};

// What a literal adds to its attributes: its value, in the order of the fields. Texts are
// written with their lengths, or by their numbers.
struct SpecLiteral {
  std::string hex;
  std::optional<std::string> typeName;
  std::optional<std::string> text;
  std::optional<double> real;
  bool realInFull = false;  // older form: eight bytes also for 0, 1 and -1
  SpecSpelling typeNameSpelling = SpecSpelling::kOnce;
  std::optional<std::int32_t> integer;
};

// What a list object has in place of attributes: a list of values, or the place of a cell in the geometry.
struct SpecList {
  // An object that the list is made from, and the place of the value that leads to it. 0 is none.
  struct Input {
    std::size_t value;
    int object;
  };

  std::string secondName;
  std::vector<SpecValueRecord> values;
  std::vector<Input> inputs;  // the newest one's change follows the type of the value
  std::string location;       // hex, below V5R14
};
inline constexpr std::string_view kLocationName = "BrpLocation", kLocationType = "CATEarlySpecBrpLocation";
inline constexpr std::string_view kLocationData = "data";

// The object part of an entry. The defaults are those of a plain object.
struct SpecObjectRecord {
  static constexpr std::int32_t kUncounted = -1;    // stands in the place of an instance number
  static constexpr std::uint8_t kNumberTag = 0xEA;  // in front of the object number
  // What tells the type: its definition, the number of one defined before, nothing.
  static constexpr std::uint8_t kDefinesType = 0xE5, kTypeByNumber = norvlumo::kNumberFollows,
                                kNoCatalogType = 0x81;

  norvlumo::ObjectKind kind = norvlumo::ObjectKind::kFeature;
  SpecSpelling nameSpelling = SpecSpelling::kOnce;
  std::uint32_t nameIndex = 0;
  std::string name;

  // Its identifier, its number of changes and its dates come from the document's identity when it is written.
  bool isManager = false;    // a catalog manager, whose attributes have no end
  bool isDated = true;       // a value that nobody set has no dates, a selection set no change
  bool isMarked = true;      // from V5R21 on: whether the byte after the dates is set
  std::uint32_t madeAt = 0;  // of an object that a document written anew keeps; 0 is that of the document

  std::uint8_t objectClass = 0;     // see kNumberedObject
  std::int32_t instanceNumber = 0;  // which of the objects of its name it is; 0 where it is not told
  std::uint32_t objectNumber = 0;
  std::uint8_t typeTag = kNoCatalogType;
  std::string typeHex;
  int catalog = 0;               // the link to that of the type
  std::uint8_t catalogUses = 2;  // 1 of one that has its type from a prototype, or is a type
  int prototypeCatalog = 0;      // the link to that of its prototype, where it has one
  std::uint32_t typeIndex = 0;
  std::string referencedName;  // none when empty

  // From V5R19.
  std::uint8_t classKind = 0;
  std::uint8_t classFlags = 0;  // see ObjectFlags
  std::string className;
  std::uint32_t classNameIndex = 0;

  std::unique_ptr<SpecLiteral> literal;  // of a literal
  std::unique_ptr<SpecList> list;        // of a list, which has no attributes
  std::vector<SpecAttributeRecord> attributes;

  bool DefinesType() const { return typeTag == kDefinesType; }
  SpecAttributeRecord& AddAttribute(std::string_view attributeName, const norvlumo::AttributeHead& head,
                                    std::string_view value = kNoValue);
  SpecAttributeRecord* FindAttribute(std::string_view attributeName);  // null when there is none
};

// An object of this type index has no type but is one, and its data part has this size.
inline constexpr std::uint32_t kNoTypeIndex = 0xFFFFFFFF;
inline constexpr std::uint32_t kStartupData =
    norvlumo::RelationsByte(norvlumo::kWithPrototype, norvlumo::kTypeByName);

// The data part of an entry.
struct SpecDataRecord {
  std::uint32_t size = 0;     // see DataSize
  bool hasPrototype = false;  // from V5R21 on: one stands in place of the type
  std::string firstHex;
  std::string_view name;  // between both texts: of the father's list up to V5R17; of a type without a catalog
  std::string secondHex;
  std::vector<SpecLinkRecord> links;
  std::vector<std::string> values;  // newer form: what the values of a list lead to, hex

  SpecLinkRecord& Link(std::string_view attribute, int object);
  SpecLinkRecord& Link(std::string_view attribute, std::vector<int> members);
  // In front of the link that stands there.
  void LinkAt(std::size_t place, std::string_view attribute, std::vector<int> members);
  // What is no plain link.
  SpecLinkRecord& AddHex(std::string_view attribute, std::string hex);
  SpecLinkRecord* FindLink(std::string_view attribute);  // null when there is none
};

// A named value of an entry, such as "CreationDate" or "VPGlobal".
struct SpecAttrValueRecord {
  std::uint32_t keyIndex = 0;  // in the stream's attribute-key table; 0: the name stands inline
  std::string name;
  std::string value;                     // hex
  std::optional<std::string> valueName;  // a plain text after it

  auto operator<=>(const SpecAttrValueRecord&) const = default;
};

struct SpecEntry {
  SpecObjectRecord object;
  SpecDataRecord data;
  std::vector<SpecAttrValueRecord> attributeValues;
  bool staysRecord = false;  // when those around it are packed; see PackOsmxForm

  SpecAttrValueRecord& AddValue(std::string_view name, std::string_view value);
  // The first value of that name, or null.
  SpecAttrValueRecord* FindValue(std::string_view name);
};
