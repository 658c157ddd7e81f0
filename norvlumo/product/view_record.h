// An entry of a stream of scenes or sections while it is built. These streams number a name when it is first
// used, so an entry is filled in the order of its bytes.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "norvlumo/containers/camera_records.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/feature_record.h"
#include "norvlumo/records/object_link.h"

namespace norvlumo {

// A type that the object of this number in a catalog defines.
struct CatalogObject {
  std::string_view name;
  const Catalog& catalog;
  std::uint32_t number;
  std::string_view mark = "00000000";
};

class ViewRecord {
public:
  ViewRecord(SpecStream& stream, std::string_view name, std::uint8_t objectClass)
      : number(static_cast<int>(stream.NextObjectNumber())),
        entry(cameras::NamedObject(stream, name, objectClass)),
        stream_(stream) {
    AddStandardValues(entry, kR10);
  }

  const int number;
  SpecEntry entry;

  // The first object of a type defines it. The link leads to its catalog; 0 is the document itself. Tells
  // whether it did.
  bool SetType(const CatalogObject& type, DocumentLinks& links) {
    return SetType(type.name, BareObjectLink(type.catalog.identifier, type.number, type.mark),
                   links.ByIdentifier(type.catalog));
  }
  bool SetType(std::string_view name, std::string_view valueLink, int link) {
    entry.object.catalog = link;
    const int known = stream_.dictionary.types.Find(name);
    if (known < 0) {
      stream_.dictionary.types.Add(name);
      entry.object.dataBlock =
          std::string(valueLink.substr(2)).append(EncodeInteger(link));  // its mark is the reference flag
    } else {
      entry.object.referenceFlag = SpecObjectRecord::kTypeByNumber;
      entry.object.dataBlock = EncodeInteger(known);
    }
    return known < 0;
  }

  void Attributes(std::initializer_list<FeatureAttribute> attributes) {
    for (const FeatureAttribute& attribute : attributes) {
      cameras::AddAttribute(entry, stream_, attribute.name, attribute.head, attribute.value);
    }
  }

  void Data(std::uint32_t size, std::string hex) {
    entry.data.size = size;
    entry.data.firstHex = std::move(hex);
  }
  // The value in the data part of one of the object's attributes.
  template <typename Objects>
  void Link(std::string_view attribute, Objects objects) {
    entry.data.Link("", std::move(objects)).nameIndex = IndexOf(attribute);
  }
  void LinkOut(std::string_view attribute, std::string link) {
    entry.data.AddHex("", std::move(link)).nameIndex = IndexOf(attribute);
  }

  SpecEntry& Append() { return stream_.Append(std::move(entry)); }

private:
  std::uint32_t IndexOf(std::string_view attribute) const {
    return static_cast<std::uint32_t>(stream_.dictionary.names.Find(attribute));
  }

  SpecStream& stream_;
};

}  // namespace norvlumo
