/*
 * Builds the axis line of a circle and, unless it is normal to the circle, the direction feature
 * that it refers to. CAxisLine::Create keeps the circle, curve and axis settings for the overrides
 * that CreateInPart runs, then creates a CAxisDirection owned by the line. That direction is
 * followed by three number features for the coordinates of its vector. Records link ahead by
 * number to features not yet written, so the features have to be appended in exactly this order:
 * line, direction, then x, y and z.
 */
#include "norvlumo/entities/curves/axis_line.h"

#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/session/display_ranges.h"

using norvlumo::FeatureAttribute;
using norvlumo::FeatureEntityKind;
using norvlumo::FeatureRecord;
using norvlumo::IntegerValue;
using namespace norvlumo::attribute_forms;
using namespace norvlumo::releases;

namespace {

// The place of "Type" in kAxisLineAttributes, counted from 0. CreateFeatureRecord fills that row
// by index, so this has to move with any row put in before it.
constexpr std::size_t kAxisTypeRow = 2;
constexpr std::string_view kAxisTypes[] = {"84FE", "82FE", "83FE"};  // by KvWAxisLine::axisType
constexpr FeatureAttribute kAxisLineAttributes[] = {
    {"Element", {0, kSource | kReference}},
    {"Direction", {4275, kSource | kReference}},
    {"Type", {4278, kSource | kInteger}},
    {"VisuGraph", {2, kInteger}, "8001000010FE"},
    {"Component", {1, kList | kComponent}},
    norvlumo::kActivity,
    norvlumo::kNewActivity,
    {"FromExternalSpecification", {970, kSource | kComponent | kUnset}}};
constexpr FeatureEntityKind kAxisLine{.type = norvlumo::EntityType::kAxisLine,
                                      .handleClass = "",
                                      .feature = {.name = "GSMAxisLine",
                                                  .className = "GSMAxisLine",
                                                  .classFlags = norvlumo::kNumbered,
                                                  .objectClass = 0xF1,
                                                  .type = {norvlumo::catalogs::kHybridShape, "GSMAxisLine"}},
                                      .nameStem = "Axis.",
                                      .count = &norvlumo::PartCounters::axisLines,
                                      .attributes = kAxisLineAttributes,
                                      .alias = {969, kString},
                                      .lastAttributes = {},
                                      .values = {&norvlumo::kEarlyArtToShape, 1},
                                      .takesCurveData = false};

constexpr FeatureEntityKind kDirection{
    .type = norvlumo::EntityType::kAxisDirection,
    .handleClass = "",
    .feature = {.name = "GSMDirection",
                .className = "GSMDirection",
                .classFlags = norvlumo::kNumbered,
                .objectClass = 0x41,
                .type = {norvlumo::catalogs::kHybridShape, "GSMDirection"}},
    .takesCurveData = false};

// In tessellations an axis line reaches so many radii to either side.
constexpr double kVisibleRadii = 2.25;

}  // namespace

CAxisLine::CAxisLine(CCatV5Part& part, std::optional<int> body) : WireEntity(part, body, kAxisLine) {}

int CAxisLine::Create(const Circle& circle, const KvWVector& direction, const KvWAxisLine& axis,
                      const char* name) {
  // The line has no end of its own, so it gets the model's extent for this release to either side
  // of the centre.
  const double extent = norvlumo::kModelExtent[Part().release];
  circle_ = circle;
  curve_ = {circle.center, direction, -extent, extent};
  // CreateFeatureRecord, AddLooks and AddVisualRecords read the axis through this pointer, so it
  // has to be set before CreateInPart. It is cleared afterwards because the caller's object need
  // not live any longer.
  axis_ = &axis;
  const int id = CreateInPart(name);
  axis_ = nullptr;
  // The direction has to be the very next feature, because the line's record already links to it
  // by number. An axis normal to the circle has no such link. The id given back stays that of the
  // line.
  if (id > 0 && axis.axisType != norvlumo::kAxisNormalToCircle) {
    std::make_shared<CAxisDirection>(Part(), body_)
        ->Create(static_cast<int>(specId_), axis.referenceDirection);
  }
  return id;
}

int CAxisLine::CreateFeatureRecord(const char* name) {
  CCatV5Part& part = Part();
  FeatureRecord feature(part, kAxisLine.feature);
  Describe(feature, name);
  // The type is the index, so it has to be 0 to 2; AxisDirectionOf in conic.cpp turns others away
  // first.
  feature.entry.object.attributes[kAxisTypeRow].value = kAxisTypes[axis_->axisType];
  feature.SetOwner(Holder());
  SpecDataRecord& data = feature.entry.data;
  data.Link("Element", circle_.feature);
  if (axis_->axisType == norvlumo::kAxisNormalToCircle) {
    data.Link("Component", std::vector<int>());
  } else {
    // Refers ahead to a feature not yet written: with the line as 40, its direction has to become
    // 41.
    data.Link("Direction", feature.number + 1);
    data.Link("Component", std::vector{feature.number + 1});
  }
  AddLooks(feature.entry);

  const int number = feature.Append();
  JoinBody(number);
  // This can only hide: a line that is already not shown stays so, even for KvW_SHOW.
  shown_ = shown_ && axis_->visibility == KvW_SHOW;
  return number;
}

void CAxisLine::AddLooks(SpecEntry& entry) const {
  const KvWAxisLine& axis = *axis_;
  if (norvlumo::IsColor(axis.color)) norvlumo::ChangeGraphicStyle(entry, "VPLine", {.color = axis.color});
  const bool hasLayer = norvlumo::IsLayer(axis.layer);
  entry.AddValue("VPGlobal", norvlumo::EncodeVisibility(axis.visibility == KvW_SHOW,
                                                        hasLayer ? axis.layer : norvlumo::kNoLayer));
  if (hasLayer) Part().AddLayer(axis.layer, axis.layerName);
}

std::uint32_t CAxisLine::CreateGeometryObjects(norvlumo::GeometryRecords& records) {
  return AddWire(records, LineWire(Part().counters, curve_));
}

void CAxisLine::AddVisualRecords() {
  if (axis_->visibility == KvW_SHOW) AddVisualRecordsUnder(circle_.feature);
}

bool CAxisLine::BuildVisualData(CgrVisualRecord& record) const {
  // With a radius of 10 the line is drawn from -22.5 to 22.5 along its direction, not over its
  // whole extent.
  const double reach = kVisibleRadii * circle_.radius;
  record.body.wires.emplace_back().polylines.push_back(
      {.points = {norvlumo::ToFloats(curve_.PointAt(-reach)), norvlumo::ToFloats(curve_.PointAt(reach))},
       .elementId = geometryId_,
       .isAxisLine = true});
  return true;
}

CAxisDirection::CAxisDirection(CCatV5Part& part, std::optional<int> body)
    : WireEntity(part, body, kDirection) {}

int CAxisDirection::Create(int axisLine, const KvWVector& vector) {
  axisLine_ = axisLine;
  vector_ = vector;
  shown_ = false;
  return CreateInPart(nullptr);
}

int CAxisDirection::CreateFeatureRecord(const char*) {
  constexpr norvlumo::ByRelease<int> kVisuGraph{{kR10, 0x100001}, {kR20, 0x10100001}};
  CCatV5Part& part = Part();
  const std::pair<std::string_view, double> ratios[] = {
      {"RatioX", vector_.x}, {"RatioY", vector_.y}, {"RatioZ", vector_.z}};

  FeatureRecord feature(part, kDirection.feature);
  feature.Attributes({{"DirType", {10445, kSource | kInteger}, IntegerValue(1)},
                      {"ElementDir", {0, kSource | kReference | kUnset}},
                      {"RatioX", {25198, kSource | kReference}},
                      {"RatioY", {25204, kSource | kReference}},
                      {"RatioZ", {25127, kSource | kReference}},
                      {"VisuGraph", {2, kInteger}, IntegerValue(kVisuGraph[part.release])},
                      {"Component", {1, kList | kComponent}},
                      norvlumo::kActivity,
                      norvlumo::kNewActivity,
                      norvlumo::kFromExternal[0]});
  feature.SetOwner(axisLine_);
  std::vector<int> components;
  for (const auto& [name, value] : ratios) {
    // The numbers that the three ratios will get: for a direction with number 41 they are 42, 43
    // and 44. This holds only while they are appended directly after it and in the order of the
    // list, as the loop below does.
    components.push_back(feature.number + 1 + static_cast<int>(components.size()));
    feature.entry.data.Link(name, components.back());
  }
  feature.entry.data.Link("Component", std::move(components));

  const int number = feature.Append();
  for (const auto& [name, value] : ratios) CreateRatioRecord(number, name, value);
  return number;
}

void CAxisDirection::CreateRatioRecord(int direction, std::string_view name, double value) const {
  FeatureRecord ratio =
      norvlumo::LiteralRecord(Part(), KvW_REAL, {.name = name}, norvlumo::kGiven, value != 0);
  ratio.entry.object.literal->real = value;
  ratio.SetOwner(direction);
  ratio.Append();
}

std::uint32_t CAxisDirection::CreateGeometryObjects(norvlumo::GeometryRecords& records) {
  // The curve starts from the middle of the vector and goes half the length to each side. For (0,
  // 0, 10) that is (0, 0, 5) with limits -5 and 5, so the line runs from the origin to the tip. A
  // zero vector would give no direction.
  const double half = norvlumo::LengthOf(vector_) / 2;
  return AddWire(records, LineWire(Part().counters, {norvlumo::Scaled(vector_, 0.5),
                                                     norvlumo::DirectionOf(vector_), -half, half}));
}
