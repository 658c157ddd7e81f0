#include "norvlumo/containers/camera_records.h"

#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/feature_type.h"

namespace norvlumo::cameras {
namespace {

constexpr std::string_view kCameraDefinition =
    "2E0000001103B341DCFB000002153C6146340000000E0700000005000902000000000C000000000000000000000400000000";

constexpr std::uint8_t kManagerClass = 20;

void AppendReal(std::string& hexText, double value) {
  hexText += "E6";
  AppendHexNumber(hexText, value);
}

void AppendVector(std::string& hexText, const KvWVector& vector) {
  for (const double value : {vector.x, vector.y, vector.z}) AppendReal(hexText, value);
}

// Names that the stream holds already are written by their numbers.
void SetName(SpecObjectRecord& object, SpecStream& stream, std::string_view name) {
  const int known = stream.dictionary.names.Find(name);
  if (known >= 0) {
    object.nameIndex = static_cast<std::uint32_t>(known);
  } else {
    object.name = name;
    stream.dictionary.names.Add(name);
  }
}

}  // namespace

KvWCamera Reversed(KvWCamera camera) {
  camera.sight = {-camera.sight.x, -camera.sight.y, -camera.sight.z};
  return camera;
}

std::string Real(double value) {
  std::string hexText;
  AppendReal(hexText, value);
  return hexText + "FE";
}

void AddAttribute(SpecEntry& entry, SpecStream& stream, std::string_view name, std::string_view code,
                  std::string_view value) {
  SpecAttributeRecord& attribute = entry.object.AddAttribute("", code, value);
  const int known = stream.dictionary.names.Find(name);
  if (known >= 0) {
    attribute.nameIndex = static_cast<std::uint32_t>(known);
  } else {
    attribute.name = name;
    stream.dictionary.names.Add(name);
  }
}

void AddCamera(SpecEntry& entry, SpecStream& stream, const KvWVector& first, const KvWCamera& reversed) {
  std::string matrix;
  for (const KvWVector& vector : {first, reversed.zenith, reversed.sight, reversed.origin}) {
    AppendVector(matrix, vector);
  }
  const bool isPerspective = reversed.type == KvW_PERSPECTIVE;
  AddAttribute(entry, stream, "matrix", "80AB150000E8E007018D81", matrix + "FE");
  AddAttribute(entry, stream, "type", isPerspective ? "8093150000E8C01C0181" : "8093150000E8C01C0182", "FE");
  AddAttribute(entry, stream, "viewAngle", "8076150000E8C00701", Real(isPerspective ? reversed.param : 13.5));
  AddAttribute(entry, stream, "focus", "80AC150000E8C00701", Real(reversed.focus));
  AddAttribute(entry, stream, "zoom", "80AD150000E8C00701",
               Real(reversed.type == KvW_PARALLEL ? reversed.param : 0.0083306));
}

void AddNameAttribute(SpecEntry& entry, SpecStream& stream, std::string_view name) {
  const std::string number = EncodeNameIndex(stream.dictionary.names.Find(name));
  AddAttribute(entry, stream, "Name", "82E8C01237", (number + "FE").append(kEnd));
}

SpecEntry NamedObject(SpecStream& stream, std::string_view name, std::uint8_t objectClass) {
  SpecEntry entry;
  SetName(entry.object, stream, name);
  entry.object.objectClass = objectClass;
  entry.object.objectNumber = stream.NextObjectNumber();
  return entry;
}

void FinishNamedView(SpecEntry& entry, SpecStream& stream, std::string_view name) {
  AddNameAttribute(entry, stream, name);
  entry.data.size = 16;
  entry.data.firstHex = "FEFE";
  AddStandardValues(entry, 0);
}

void Identify(CCatiaV5File& document, SpecObjectRecord& object, const Identity& identity) {
  const std::uint32_t timeStamp = document.GetTimeStamp();
  document.MakeObjectGuid(object, identity.streamKind, timeStamp, identity.code, identity.prefix);
  if (identity.isStamped) {
    object.firstStamp = object.secondStamp = EncodeInteger(static_cast<std::int32_t>(timeStamp));
  }
}

SpecEntry CatalogManager(CCatiaV5File& document, SpecStream& stream, const Identity& identity,
                         std::string_view catalogLink) {
  SpecEntry entry = NamedObject(stream, "catalogManager", kManagerClass);
  Identify(document, entry.object, identity);
  entry.object.referenceFlag = 0x81;
  AddAttribute(entry, stream, "catalogLinks", "8041150000E8E01801",
               std::string("838182E8016F").append(catalogLink));
  entry.data.size = 222;
  entry.data.firstHex = "04FEFE";
  entry.data.AddAttribute("CATCatalogManager", "FEFEFE");
  AddStandardValues(entry, 0);
  return entry;
}

void SetCameraType(SpecObjectRecord& object, SpecStream& stream, std::string_view type,
                   const std::string& catalogLink) {
  const int known = stream.dictionary.types.Find(type);
  if (known < 0) {
    object.dataBlock = std::string(kCameraDefinition) + catalogLink;
    stream.dictionary.types.Add(type);
  } else {
    object.referenceFlag = 0xFD;
    object.dataBlock = EncodeInteger(known);
  }
}

std::string LinkToCatalog(int link) { return EncodeInteger(link - 1) + "E8016FFE"; }

std::string TakeViewName(CCatiaV5File& document, const char* given) {
  ++document.namedViewCount;
  if (given != nullptr) return document.viewNames.Take(DuplicateTextBlankControls(given));
  std::string name = "Camera   " + std::to_string(document.namedViewCount);
  document.viewNames.Add(name);
  return name;
}

}  // namespace norvlumo::cameras
