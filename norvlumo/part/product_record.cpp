/*
 * Builds one object of the product structure and adds it to the stream specStreams.partProduct.
 * The constructor takes the stream's next object number and copies the identity from the kind; the
 * type, the owner and any attributes follow, and Append hands the entry over. The type has to be
 * set before the owner, because from release index 8 on SetOwner encodes the object's typeIndex.
 */
#include "norvlumo/part/product_record.h"

#include <utility>

#include "norvlumo/part/part_document.h"

namespace norvlumo {

ProductRecord::ProductRecord(CCatV5Part& part, const ProductKind& kind, std::string_view name)
    : number(static_cast<int>(part.specStreams.partProduct.NextObjectNumber())), part_(part) {
  SpecObjectRecord& object = entry.object;
  object.name = name;
  object.nameSpelling = kind.nameSpelling;
  object.typeCode = kind.typeCode;
  object.firstStamp = kind.firstStamp;
  object.secondStamp = kind.secondStamp;
  object.objectId = kind.objectId;
  object.identifier = kind.identifier;
  if (!kind.identifier.empty()) object.idFlag = 0xF6;
  object.objectClass = kind.objectClass;
  object.objectNumber = static_cast<std::uint32_t>(number);
  if (part.releaseIndex >= 9) {
    object.className = kind.className;
    object.osmxKind = kind.classKind;
    object.osmxFlags = kind.classFlags;
  }
  AddStandardValues(entry, part.releaseIndex);
}

void ProductRecord::SetType(const FeatureType& type) {
  norvlumo::SetType(entry.object, type, part_.specStreams.partProduct.dictionary, part_.releaseIndex);
}

void ProductRecord::DefineType(const FeatureType& type) {
  SpecDictionary& dictionary = part_.specStreams.partProduct.dictionary;
  // The first object of a type finds no name in the dictionary and goes through SetType, at any
  // release. Only later objects below release index 11 add the name again and carry the definition
  // themselves.
  if (part_.releaseIndex >= 11 || dictionary.types.Find(type.name) < 0) {
    SetType(type);
    return;
  }
  dictionary.types.Add(type.name);
  entry.object.dataBlock = type.definition[part_.releaseIndex];
  entry.object.dataBlock += EncodeInteger(type.catalog);
  entry.object.typeDetail = static_cast<std::uint32_t>(type.catalog);
  entry.object.typeIndex = static_cast<std::uint32_t>(dictionary.types.Find(type.name));
}

void ProductRecord::SetOwner(int owner, int typeNumber) {
  if (part_.releaseIndex >= 8) {
    entry.data.size = 18;
    entry.data.firstHex =
        EncodeInteger(static_cast<std::int32_t>(entry.object.typeIndex)) + EncodeInteger(owner);
  } else {
    entry.data.size = static_cast<std::uint32_t>(typeNumber);
    entry.data.firstHex = EncodeInteger(owner) + "FE";
  }
}

// Moves the entry away, so nothing may use it afterwards. Below release index 7 an entry without
// data attributes ends in "FEFE" after SetOwner: one "FE" from there, one from here.
int ProductRecord::Append() {
  // The end of the data part's attributes, which stands with the last of them.
  if (part_.releaseIndex < 7 && entry.data.attributes.empty()) entry.data.firstHex += "FE";
  part_.specStreams.partProduct.Append(std::move(entry));
  return number;
}

}  // namespace norvlumo
