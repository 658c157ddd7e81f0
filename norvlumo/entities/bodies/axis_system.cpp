/*
 * Creates an axis system in two forms: a feature with twelve literals for its origin and axes, and
 * a sheet of three squares as its geometry. Create checks and stores the values before it hands
 * over to CreateInPart. The part keeps the number of the current axis system, so creating a new
 * feature also changes the one before it. The cells that CreateGeometryObjects collects serve
 * BuildVisualData and are gone after TakeCells.
 */
#include "norvlumo/entities/bodies/axis_system.h"

#include <utility>

#include "norvlumo/entities/bodies/axis_sheet.h"
#include "norvlumo/part/geometry/brep_records.h"
#include "norvlumo/records/algorithms.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/records/product_record.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

constexpr FeatureAttribute kAxisSystemAttributes[] = {{"_Elts", {977, kList | kSource | kReference | kUnset}},
                                                      {"_Coord", {0, kList | kSource | kReference}},
                                                      {"_Mode", {1005, kSource | kInteger}, "8080AF0300FE"},
                                                      {"_Cur", {984, kInteger}, "82FE"},
                                                      {kAlgorithm.name, {2, kList | kByte}},
                                                      {"fixed", {1, kInteger}, "82FE"},
                                                      {"_FtrList", {12, kList | kComponent}}};
// The place of "_Cur" in kAxisSystemAttributes. Demote writes by this index, so a row added or
// moved ahead of it must change the number too.
constexpr std::size_t kCurrentRow = 3;
constexpr FeatureValue kAxisSystemValues[] = {{"VPLine", {{kR10, "8EED8419FFFFFF0101"}}},
                                              {"VPGlobal", {{kR10, "8EEA84C4FF00"}}}};
// Its catalog is linked with the part's first axis system.
constexpr FeatureEntityKind kAxisSystem{.type = EntityType::kAxisSystem,
                                        .handleClass = "CKvWAxisSystem",
                                        .feature = {.name = "AxisSystem",
                                                    .className = "AxisSystem",
                                                    .classFlags = kNumbered,
                                                    .objectClass = 0x11,
                                                    .type = {catalogs::kAxisSystems, "AxisSystem"}},
                                        .nameStem = "Axis System.",
                                        .count = &PartCounters::axisSystems,
                                        .attributes = kAxisSystemAttributes,
                                        .alias = {969, kString},
                                        .values = kAxisSystemValues,
                                        .takesCurveData = false,
                                        .showsLayer = false};

// In the order of Coordinates(), because one index walks through both.
constexpr std::string_view kCoordinateNames[] = {"OriginX", "OriginY", "OriginZ", "XAxisX",
                                                 "XAxisY",  "XAxisZ",  "YAxisX",  "YAxisY",
                                                 "YAxisZ",  "ZAxisX",  "ZAxisY",  "ZAxisZ"};
constexpr int kCoordinateCount = std::size(kCoordinateNames);

// One that is no longer current is dashed, unless its host chose the type of its lines.
void Demote(SpecEntry& axisSystem, bool hasLineTypeOfHost) {
  constexpr int kDashedLine = 3;
  axisSystem.object.attributes[kCurrentRow].value = "81FE";
  if (!hasLineTypeOfHost) ChangeGraphicStyle(axisSystem, "VPLine", {.lineType = kDashedLine});
}

}  // namespace
}  // namespace norvlumo

using norvlumo::FeatureRecord;

CAxisSystem::CAxisSystem(CCatV5Part& part, std::optional<int> body)
    : FeatureEntity(part, body, norvlumo::kAxisSystem) {}

// A zero axis is refused first, for it has no direction that could be at right angles to another.
// Then each of the three pairs is tested.
bool CAxisSystem::AreOrthogonal(const std::array<KvWVector, 3>& axes) {
  const auto& [x, y, z] = axes;
  return std::ranges::none_of(axes, norvlumo::IsZero) && norvlumo::AreOrthogonal(x, y) &&
         norvlumo::AreOrthogonal(y, z) && norvlumo::AreOrthogonal(z, x);
}

int CAxisSystem::Create(const KvWVector& origin, const std::array<KvWVector, 3>& axes, const char* name,
                        bool isInBody) {
  // Both checks come before the members are set, so a refused call leaves the object as it was.
  if (!AreOrthogonal(axes)) return codes::kNotOrthogonal;
  if (!norvlumo::AreInReach(origin, axes)) return -1;
  origin_ = origin;
  axes_ = axes;
  isInBody_ = isInBody;
  return CreateInPart(name);
}

bool CAxisSystem::ChooseBody() {
  if (!body_) body_ = Part().currentBody;
  return true;
}

int CAxisSystem::Holder() const {
  // A part body does not hold the feature: even when asked for, it gives way to the root. body_ is
  // read only when isInBody_ is set, and ChooseBody must have filled it by then.
  const bool isMember = isInBody_ && Part().LookupBodyType(*body_) != norvlumo::BodyKind::kPartBody;
  return isMember ? FeatureEntity::Holder() : norvlumo::kPartRoot;
}

std::array<double, 12> CAxisSystem::Coordinates() const {
  const auto& [x, y, z] = axes_;
  return {origin_.x, origin_.y, origin_.z, x.x, x.y, x.z, y.x, y.y, y.z, z.x, z.y, z.z};
}

void CAxisSystem::CreateCoordinateRecords(int feature) const {
  const std::array<double, 12> coordinates = Coordinates();
  for (std::size_t i = 0; i < coordinates.size(); ++i) {
    // The first three values are lengths, the nine components of the axes plain numbers.
    const int magnitude = i < 3 ? KvW_LENGTH : KvW_REAL;
    FeatureRecord literal = norvlumo::LiteralRecord(
        Part(), magnitude, {.name = norvlumo::kCoordinateNames[i]}, norvlumo::kGiven, coordinates[i] != 0);
    literal.entry.object.literal->real = coordinates[i];
    literal.SetLiteralOwner(feature);
    literal.Append();
  }
}

int CAxisSystem::CreateFeatureRecord(const char* name) {
  CCatV5Part& part = Part();
  part.LinkFeatureCatalog(norvlumo::catalogs::kAxisSystems);
  // The literals need the number of their owner before the feature exists, so it is worked out
  // ahead. With 200 as the next number, the literals take 200 to 211 and the feature 212. Nothing
  // else may be appended in between, or the owner and the links would point at other objects.
  const int first = static_cast<int>(part.specStreams.main.NextObjectNumber());
  CreateCoordinateRecords(first + norvlumo::kCoordinateCount);
  const std::vector<int> coordinates = norvlumo::ObjectsAfter(first - 1, norvlumo::kCoordinateCount);

  FeatureRecord feature(part, kind_->feature);
  Describe(feature, name);
  feature.entry.object.FindAttribute(norvlumo::kAlgorithm.name)->value =
      AlgorithmConfiguration(norvlumo::ComputedFeature::kAxisSystem, part.release);
  feature.SetOwner(Holder());
  feature.entry.data.Link("_Coord", coordinates);
  feature.entry.data.Link("_FtrList", coordinates);
  const int number = feature.Append();
  // Holder() has already named the owner; the same test decides whether the root or the body takes
  // up the number, so the two agree.
  if (Holder() == norvlumo::kPartRoot) {
    part.AppendRootFeature(number);
  } else {
    JoinBody(number);
  }
  // The mark describes the axis system that is about to lose its place, so it is read for that one
  // and cleared for the new one in a single step. When there was none before, the number is 0 and
  // nothing is demoted.
  const bool hasLineTypeOfHost = std::exchange(part.hasCurrentAxisLineTypeOfHost, false);
  if (const int before = std::exchange(part.currentAxisSystem, number)) {
    norvlumo::Demote(part.specStreams.main.At(before), hasLineTypeOfHost);
  }
  return number;
}

int CAxisSystem::SetCurveLineType(int lineType) {
  const int result = FeatureEntity::SetCurveLineType(lineType);
  // Only a change that succeeded on the current axis system sets the mark, which later keeps
  // Demote from replacing that line type.
  if (result == 0 && Part().currentAxisSystem == static_cast<int>(specId_))
    Part().hasCurrentAxisLineTypeOfHost = true;
  return result;
}

std::uint32_t CAxisSystem::CreateGeometryObjects(norvlumo::GeometryRecords& records) {
  CCatV5Part& part = Part();
  const norvlumo::AxisSheet sheet = norvlumo::MakeAxisSheet(part, origin_, axes_);
  // MakeAxisSheet leaves its entities queued. They are written out before the body is appended, as
  // its record refers to their shell.
  part.WritePendingGeometry();
  const std::uint32_t body = part.counters.TakeRecordIds(1);
  AppendBody(records, body, {&sheet.shell, 1});
  const auto& [first, second, third] = sheet.squares;
  // Edge 0 of a square is its first axis, so the last three ids stand for the axes in their given
  // order.
  part.axisSystems.push_back(
      {{body, first.face, second.face, third.face, first.edges[0], second.edges[0], third.edges[0]},
       sheet.origin,
       Coordinates()});

  // The faces are 1 to 3, their outer edges 4 to 9; the axes have no label.
  for (std::uint32_t i = 0; i < 3; ++i) {
    // For i = 1 this gives face 2 and edges 6 and 7. The face of square 0 ends up at the front,
    // where BuildVisualData looks for it.
    const auto& [face, edges] = sheet.squares[i];
    cells_.insert(cells_.end(), {{face, 1 + i}, {edges[1], 4 + 2 * i}, {edges[2], 5 + 2 * i}});
  }
  return body;
}

std::vector<norvlumo::AttributeCell> CAxisSystem::TakeCells() { return std::exchange(cells_, {}); }

// The first face stands for the geometry. This needs cells_ filled by CreateGeometryObjects and
// not yet emptied by TakeCells, since front() of an empty vector is undefined.
bool CAxisSystem::BuildVisualData(CgrVisualRecord& record) const {
  record.axisSystem = {.frame = Coordinates(), .geometryId = cells_.front().record};
  return true;
}
