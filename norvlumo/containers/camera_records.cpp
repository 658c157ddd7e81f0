#include "norvlumo/containers/camera_records.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/catalog_manager.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo::cameras {
namespace {

constexpr CatalogObject kCamera{catalogs::kCameras, "CATCameraFeat"};

// Each value stands in an attribute and from V5R11 on in a parameter, too, which is made from an object of
// the catalog. The rows have the order of these objects.
struct Parameter {
  std::string_view name;
  int magnitude;
  int place;      // after the camera
  int usual = 0;  // an integer that nobody has changed
};
constexpr std::uint32_t kFirstPrototype = 3;
constexpr Parameter kParameters[] = {
    {"KweType", KvW_INTEGER, 9},    {"KweViewAngle", KvW_ANGLE, 14},    {"KweFocus", KvW_LENGTH, 15},
    {"KweZoom", KvW_REAL, 10},      {"KweVisuMode", KvW_INTEGER, 4, 1}, {"KweUpdateFromView", KvW_INTEGER, 8},
    {"KweOriginX", KvW_LENGTH, 11}, {"KweOriginY", KvW_LENGTH, 12},     {"KweOriginZ", KvW_LENGTH, 13},
    {"KweTargetX", KvW_LENGTH, 1},  {"KweTargetY", KvW_LENGTH, 2},      {"KweTargetZ", KvW_LENGTH, 3},
    {"KweZenithX", KvW_REAL, 5},    {"KweZenithY", KvW_REAL, 6},        {"KweZenithZ", KvW_REAL, 7},
};

// Lists that stay empty, each with its first release.
constexpr std::pair<std::string_view, Release> kLists[] = {
    {"LensShaders", kR23},
    {"OutputShaders", kR23},
    {"CameraOutput", kR23},
    {"CameraBehavior", kR23},
    {"CameraShot", kR23},
    {"CameraPostEffect", kR23},
    {"CATCameraPhotographic", kR29},
    {"CATCameraColorGrading", kR29},
    {"CATCameraEffect", kR29},
    {"CameraPhotographic", kR29},
    {"CameraColorGrading", kR29},
    {"CameraEffect", kR29},
};

constexpr double kUsualFocus = 500, kUsualAngle = 13.5, kUsualZoom = 0.0083306;

// Views look the other way than cameras: their direction points at the eye.
KvWCamera Reversed(KvWCamera camera) {
  camera = Completed(camera);
  camera.sight = Scaled(camera.sight, -1);
  return camera;
}

struct View {
  explicit View(const KvWCamera& camera)
      : toEye(Reversed(camera)),
        isParallel(camera.type == KvW_PARALLEL),
        angle(camera.type == KvW_PERSPECTIVE ? toEye.param : kUsualAngle),
        zoom(isParallel ? toEye.param : kUsualZoom) {}

  const KvWCamera toEye;
  const bool isParallel;
  const double angle;
  const double zoom;
};

void AddValues(FeatureRecord& record, const View& view) {
  const KvWCamera& eye = view.toEye;
  std::vector<double> matrix;
  for (const KvWVector& row : {Cross(eye.zenith, eye.sight), eye.zenith, eye.sight, eye.origin}) {
    matrix.insert(matrix.end(), {row.x, row.y, row.z});
  }
  record.Attributes({{"matrix", {1509, kList | kReal}, RealsValue(matrix)},
                     {"type", {1418, kInteger}, IntegerValue(view.isParallel ? 1 : 0)},
                     {"viewAngle", {1421, kReal}, RealValue(view.angle)},
                     {"focus", {1424, kReal}, RealValue(eye.focus)},
                     {"zoom", {1427, kReal}, RealValue(view.zoom)}});
}

// Up to V5R22 the camera with which a document opens has no type, but is one.
void MakeType(FeatureRecord& record, const FeatureStream& target) {
  constexpr std::uint32_t kBase = 10;
  const Release release = target.release;
  SpecObjectRecord& object = record.entry.object;
  object.typeIndex = kNoTypeIndex;
  SpecDataRecord& data = record.entry.data;
  data.size = release < kR18 ? kWithOwner : kStartupData;
  data.name = kCamera.name;
  if (release < kR15) {
    data.firstHex = data.secondHex = "FEFE";
    return;
  }
  record.Attributes({{"$OSM_Xts", {0, kList | kComponent}}});
  object.catalog = target.links.ByIdentifier(catalogs::kObjectSpecs);
  object.catalogUses = 1;
  const std::string base =
      "E5" + TypeDefinition(catalogs::kObjectSpecs, kBase, release) + EncodeInteger(object.catalog);
  if (release < kR18) data.firstHex = "FE" + base;
  data.secondHex = release < kR18 ? "FEFE" : base;
}

// The focal length of a picture that is 24 mm high.
double FocalLength(double angle) { return angle > 0 && angle < 90 ? 12 / std::tan(ToRadians(angle)) : 0; }

void LinkParameters(FeatureRecord& record) {
  for (const Parameter& parameter : kParameters) {
    record.Attributes({{parameter.name, {0, kInput | kComponent}}});
    record.entry.data.Link(parameter.name, record.number + parameter.place);
  }
}

void WriteParameters(const FeatureStream& target, const View& view, int camera, bool isMarked) {
  const auto& [focus, param, type, eye, backward, zenith] = view.toEye;
  const KvWVector seen = Sum(eye, Scaled(backward, -focus));
  const double values[] = {view.isParallel ? 1.0 : 0.0,
                           view.angle,
                           FocalLength(view.angle),
                           view.zoom,
                           1,
                           0,
                           eye.x,
                           eye.y,
                           eye.z,
                           seen.x,
                           seen.y,
                           seen.z,
                           zenith.x,
                           zenith.y,
                           zenith.z};
  static_assert(std::size(values) == std::size(kParameters));
  for (int place = 1; place <= std::ssize(kParameters); ++place) {
    const auto row = std::ranges::find(kParameters, place, &Parameter::place) - std::begin(kParameters);
    const Parameter& parameter = kParameters[row];
    const bool isInteger = parameter.magnitude == KvW_INTEGER;
    const bool isChanged = !isInteger || values[row] != parameter.usual;
    const std::uint8_t flags = isChanged ? 0 : kUnused;
    FeatureRecord record =
        LiteralRecord(target, parameter.magnitude,
                      {.name = parameter.name, .classFlags = flags, .objectClass = flags}, kGiven, isChanged);
    record.entry.object.isDated = isChanged;
    record.entry.object.isMarked = isMarked;
    if (isInteger) {
      record.entry.object.literal->integer = static_cast<std::int32_t>(values[row]);
    } else {
      record.entry.object.literal->real = values[row];
    }
    record.SetPrototype({parameter.name, kCamera.catalog, kFirstPrototype + static_cast<std::uint32_t>(row)},
                        camera);
    record.Append();
  }
}

}  // namespace

bool HasAxes(const KvWCamera& camera) {
  if (IsZero(camera.sight) || IsZero(camera.zenith)) return false;
  // Rounded ones can be a little less perpendicular at the length 1.
  return AreViewAxes(camera.sight, camera.zenith) ||
         AreViewAxes(DirectionOf(camera.sight), DirectionOf(camera.zenith));
}

KvWCamera Completed(KvWCamera camera) {
  if (camera.focus == 0) camera.focus = kUsualFocus;
  if (camera.param == 0) camera.param = camera.type == KvW_PARALLEL ? kUsualZoom : kUsualAngle;
  const KvWPlane axes = WithExactAxes({camera.origin, camera.sight, camera.zenith});
  camera.sight = axes.uVector;
  camera.zenith = axes.vVector;
  return camera;
}

void BeginStream(CCatiaV5File& document, SpecStream& stream) {
  constexpr Catalog kListed[] = {catalogs::kLiterals, catalogs::kCameras};
  constexpr ByRelease<std::size_t> kListedCount{{kR10, 1}, {kR11, 2}, {kR24, 0}};
  WriteCatalogManager(document.FeaturesIn(stream), {kListed, kListed + kListedCount[document.release]});
}

int Write(CCatiaV5File& document, SpecStream& stream, const Camera& camera) {
  const Release release = document.release;
  const FeatureStream target = document.FeaturesIn(stream);
  target.links.ByIdentifier(catalogs::kLiterals);  // its link stands before that of the cameras
  const bool isType = camera.isDefault && release < kR23;
  const bool hasParameters = !isType && release >= kR11;
  const bool hasName = camera.scene == 0 && !(isType && release < kR11);
  const View view(camera.view);

  FeatureRecord record(
      target,
      {.name = camera.name,
       .className = kCamera.name,
       .classKind = static_cast<std::uint8_t>(isType ? 1 : 0),
       .classFlags = static_cast<std::uint8_t>(camera.isDefault && !isType ? kNumbered | kUnused : kUnused),
       .objectClass = static_cast<std::uint8_t>(isType && hasName ? 0x64 : 0x54),
       .type = isType ? CatalogObject{} : kCamera});
  AddValues(record, view);
  if (hasParameters) LinkParameters(record);
  if (hasName) record.entry.object.AddAttribute("Name", {4, kString}, "FE").valueName = camera.name;
  if (isType) {
    MakeType(record, target);
  } else {
    for (const auto& [name, first] : kLists) {
      if (release >= first) record.Attributes({{name, {0, kList | kComponent}}});
    }
    if (camera.isDefault) record.entry.object.instanceNumber = SpecObjectRecord::kUncounted;
    if (camera.scene == 0) {
      record.SetNoOwner();
    } else {
      record.SetLiteralOwner(camera.scene);
    }
  }
  const int number = record.Append();
  constexpr Release kFirstWithMarkedDefaults = kR29;
  const bool isMarked = !camera.isDefault || release >= kFirstWithMarkedDefaults;
  if (hasParameters) WriteParameters(target, view, number, isMarked);
  return number;
}

std::string TakeViewName(CCatiaV5File& document, const char* given) {
  ++document.namedViewCount;
  if (HasText(given)) return document.viewNames.Take(DuplicateTextBlankControls(given));
  std::string name = "Camera   " + std::to_string(document.namedViewCount);
  document.viewNames.Add(name);
  return name;
}

}  // namespace norvlumo::cameras
