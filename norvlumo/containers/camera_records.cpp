#include "norvlumo/containers/camera_records.h"

#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/catalogs.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/feature_type.h"

namespace norvlumo::cameras {
namespace {

constexpr std::uint32_t kCameraType = 2;  // in the catalog of cameras
constexpr std::uint8_t kManagerClass = 20;

}  // namespace

KvWCamera Reversed(KvWCamera camera) {
  camera.sight = {-camera.sight.x, -camera.sight.y, -camera.sight.z};
  return camera;
}

std::string Real(double value) { return EncodeFullReal(value) + "FE"; }

void AddAttribute(SpecEntry& entry, SpecStream& stream, std::string_view name, const AttributeHead& head,
                  std::string_view value) {
  SpecAttributeRecord& attribute = entry.object.AddAttribute("", head, value);
  stream.dictionary.names.Use(name, attribute.nameIndex, attribute.name);
}

void AddCamera(SpecEntry& entry, SpecStream& stream, const KvWVector& first, const KvWCamera& reversed) {
  std::string matrix;
  for (const KvWVector& vector : {first, reversed.zenith, reversed.sight, reversed.origin}) {
    for (const double value : {vector.x, vector.y, vector.z}) matrix += EncodeFullReal(value);
  }
  const bool isPerspective = reversed.type == KvW_PERSPECTIVE;
  AddAttribute(entry, stream, "matrix", {1509, "E007"}, "8D81" + matrix + "FE");
  AddAttribute(entry, stream, "type", {1418, "C01C"}, isPerspective ? "81FE" : "82FE");
  AddAttribute(entry, stream, "viewAngle", {1421, "C007"}, Real(isPerspective ? reversed.param : 13.5));
  AddAttribute(entry, stream, "focus", {1424, "C007"}, Real(reversed.focus));
  AddAttribute(entry, stream, "zoom", {1427, "C007"},
               Real(reversed.type == KvW_PARALLEL ? reversed.param : 0.0083306));
}

void AddNameAttribute(SpecEntry& entry, SpecStream& stream, std::string_view name) {
  const std::string number = EncodeNameIndex(stream.dictionary.names.Find(name));
  AddAttribute(entry, stream, "Name", {4, "C012"}, number + "FE");
}

SpecEntry NamedObject(SpecStream& stream, std::string_view name, std::uint8_t objectClass) {
  SpecEntry entry;
  stream.dictionary.names.Use(name, entry.object.nameIndex, entry.object.name);
  entry.object.objectClass = objectClass;
  entry.object.objectNumber = stream.NextObjectNumber();
  return entry;
}

void FinishNamedView(SpecEntry& entry, SpecStream& stream, std::string_view name) {
  AddNameAttribute(entry, stream, name);
  entry.data.size = 16;
  entry.data.firstHex = "FE";
  AddStandardValues(entry, kR10);
}

SpecEntry CatalogManager(SpecStream& stream, std::span<const int> links) {
  SpecEntry entry = NamedObject(stream, "catalogManager", kManagerClass);
  AddAttribute(entry, stream, "catalogLinks", {0, "E018"}, FileLinksValue(links, kR10));
  MakeCatalogManager(entry, kR10);
  AddStandardValues(entry, kR10);
  return entry;
}

void AppendCatalogManager(SpecStream& stream, CCatiaV5File& document) {
  constexpr Catalog kListed[] = {catalogs::kLiterals, catalogs::kCameras};
  constexpr Release kFirstWithoutList = kR24;
  const std::span<const Catalog> listed(kListed,
                                        document.release < kFirstWithoutList ? std::size(kListed) : 0);
  stream.Append(CatalogManager(stream, document.links.List(stream, listed, document.release)));
}

void SetCameraType(SpecObjectRecord& object, SpecStream& stream, std::string_view type, int catalogLink) {
  object.catalog = catalogLink;
  const int known = stream.dictionary.types.Find(type);
  if (known < 0) {
    object.dataBlock =
        TypeDefinition(catalogs::kCameras.identifier, kCameraType) + EncodeInteger(catalogLink);
    stream.dictionary.types.Add(type);
  } else {
    object.referenceFlag = SpecObjectRecord::kTypeByNumber;
    object.dataBlock = EncodeInteger(known);
  }
}

std::string TakeViewName(CCatiaV5File& document, const char* given) {
  ++document.namedViewCount;
  if (given != nullptr) return document.viewNames.Take(DuplicateTextBlankControls(given));
  std::string name = "Camera   " + std::to_string(document.namedViewCount);
  document.viewNames.Add(name);
  return name;
}

}  // namespace norvlumo::cameras
