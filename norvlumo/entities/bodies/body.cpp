/*
 * Creates sheets, solids and volumes, each as a feature with a body record for its geometry. The
 * two Create methods check their shells or lumps and end in CreateOf, which settles the cells and
 * the box and keeps them for the later steps. ChooseBody decides between an existing body and a
 * new one, and CreateFeatureRecord acts on that through needsOwner_. contents_ and cells_ are
 * handed on once and are empty afterwards. A volume is a solid with another table in kind_, so
 * IsVolume has to be asked wherever the two differ.
 */
#include "norvlumo/entities/bodies/body.h"

#include <algorithm>
#include <utility>

#include "norvlumo/entities/bodies/body_shape.h"
#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/display_ranges.h"

namespace norvlumo {
namespace {

constexpr FeatureValue kFirstArtToShape{"FromArtToShape", {{kR10, "8382"}, {kR11, ""}}};
constexpr FeatureValue kVolumeShown{"VPGlobal", {{kR10, ""}, {kR11, "8EEA84C4FF00"}}};

constexpr FeatureAttribute kSheetAttributes[] = {kVisuGraph, kActivity, kNewActivity, kAlgorithm};
constexpr FeatureValue kSheetValues[] = {kArtToShape, kShownOnNoLayer};
constexpr FeatureEntityKind kSheet{.type = EntityType::kSheetBody,
                                   .handleClass = "CKvWSheetBody",
                                   .feature = {.name = "GSMBiDim",
                                               .className = "GSMBiDim",
                                               .classFlags = kNumbered,
                                               .objectClass = 17,
                                               .type = {catalogs::kHybridShape, "GSMBiDim"}},
                                   .nameStem = "Sheet.",
                                   .count = &PartCounters::sheets,
                                   .nameCount = &PartCounters::unnamedSheets,
                                   .attributes = kSheetAttributes,
                                   .values = kSheetValues,
                                   .colorName = "VPMesh",
                                   .lineStyleName = "VPEdge",
                                   .takesCurveData = false};

constexpr FeatureAttribute kSolidAttributes[] = {{"Activity", {972, kSource | kReference | kUnset}},
                                                 {"NewActivity", {1019, kSource | kBoolean | kUnset}}};
constexpr FeatureValue kSolidValues[] = {kFirstArtToShape};
constexpr FeatureEntityKind kSolid{.type = EntityType::kSolidBody,
                                   .handleClass = "CKvWSolidBody",
                                   .feature = {.name = "Solid",
                                               .className = "Solid",
                                               .classFlags = kNumbered,
                                               .objectClass = 1,
                                               .type = {catalogs::kMechanicalModeler, "Solid"}},
                                   .nameStem = "Solid.",
                                   .count = &PartCounters::solids,
                                   .nameCount = &PartCounters::unnamedSolids,
                                   .isSolid = true,
                                   .attributes = kSolidAttributes,
                                   .alias = {969, kString},
                                   .values = kSolidValues,
                                   .colorName = "VPMesh",
                                   .takesCurveData = false};

constexpr FeatureAttribute kVolumeAttributes[] = {
    {"VisuGraph", {2, kInteger}, "8001000020FE"},
    {"Component", {0, kList | kComponent}},
    {"FromExternalSpecification", {970, kSource | kComponent | kUnset}},
    {"Activity", {1643, kSource | kReference | kUnset}},
    {"NewActivity", {1645, kSource | kBoolean | kUnset}}};
constexpr FeatureAttribute kLastVolumeAttributes[] = {
    {"Activity2", {5659, kSource | kBoolean | kUnset}, "82FE"},
    {"NewTMLayDownTolerance", {5633, kSource | kReal | kUnset}},
    {"GSMApproximation", {0, kSource | kReference | kUnset}}};
constexpr FeatureValue kVolumeValues[] = {kFirstArtToShape, kVolumeShown};
// Starts as a copy of kSolid, so the handle class, the counters, the alias and isSolid stay the
// same; only what differs is set here.
constexpr FeatureEntityKind kVolume = [] {
  FeatureEntityKind kind = kSolid;
  kind.feature = {.name = "GSMTriDim",
                  .className = "GSMTriDim",
                  .classFlags = kNumbered,
                  .objectClass = 1,
                  .type = {catalogs::kHybridShape, "GSMTriDim"}};
  kind.nameStem = "Volume.";
  kind.attributes = kVolumeAttributes;
  kind.lastAttributes = kLastVolumeAttributes;
  kind.values = kVolumeValues;
  return kind;
}();

// Lays the box out as a lowest and a highest bound for each axis: (0, 0, 0) to (10, 20, 30)
// becomes 0, 10, 0, 20, 0, 30. A box that is zero throughout counts as not given.
std::optional<std::array<float, 6>> StoredBox(const KvWBoundingBox& box) {
  std::array<float, 6> bounds{};
  for (std::size_t axis = 0; axis < 3; ++axis) {
    bounds[2 * axis] = static_cast<float>(box.min[axis]);
    bounds[2 * axis + 1] = static_cast<float>(box.max[axis]);
  }
  return bounds == std::array<float, 6>{} ? std::nullopt : std::optional(bounds);
}

// What the list holds is entered when the part is closed, with the parameters that follow.
void DeclareFeatureList(SpecObjectRecord& object) {
  SpecAttributeRecord list;
  list.name = "_FtrList";
  list.head = {2, kList | kComponent};
  list.value = kNoValue;
  // The new row goes directly behind this one, which must therefore exist: a place after end() is
  // undefined.
  const auto activity = std::ranges::find(object.attributes, kNewActivity.name, &SpecAttributeRecord::name);
  object.attributes.insert(activity + 1, std::move(list));
}

}  // namespace

// Compares addresses, so kind_ must point at this very table; a copy with the same contents would
// not count as a volume.
bool BodyEntity::IsVolume() const { return kind_ == &kVolume; }

int BodyEntity::CreateOf(std::span<const int> contents, std::span<const std::uint32_t> shells,
                         const KvWBoundingBox& box, const char* name) {
  CCatV5Part& part = Part();
  BodyCells cells = BodyCells::OfShells(part, shells, IsSolid());
  // Early releases limit the named cells, and exactly kMostEarlyCells still passes. This and the
  // test of the box come before the members change, so a refusal leaves them alone.
  if (part.release < kFirstWithManyCells && cells.Named().size() > kMostEarlyCells) {
    return codes::kTooManyCells;
  }
  const auto givenBox = StoredBox(box);
  // The bounds are tested after they are narrowed to float, as that is the form in which they are
  // kept. When no box is given, one is computed around the shells below.
  if (givenBox && !AreFinite(*givenBox)) return -1;
  cells_ = std::move(cells);
  contents_.assign(contents.begin(), contents.end());
  shells_.assign(shells.begin(), shells.end());
  box_ = givenBox;
  if (!box_) box_ = BoxAround(part, shells);
  return CreateInPart(name);
}

bool BodyEntity::ChooseBody() {
  if (!IsSolid()) return FeatureEntity::ChooseBody();
  if (!body_) body_ = Part().currentBody;
  const Body* body = Part().bodies.Find(*body_);
  if (body == nullptr) return false;
  if (IsVolume()) {
    // A volume does not stand in a body that takes solids; there it asks for a geometrical set of
    // its own.
    needsOwner_ = body->TakesSolids();
  } else {
    ChooseBodyOfSolid();
  }
  return true;
}

// A part body holds one solid; the next gets a new one, unless its host chose the body.
void BodyEntity::ChooseBodyOfSolid() {
  if (hasOwnBody_) return;
  const auto hasRoom = [](const Body* body) {
    return body != nullptr && body->TakesSolids() && body->solids.empty();
  };
  const PartBodies& bodies = Part().bodies;
  // The body that the chosen one stands for is tried first, and the solid moves there if it has
  // room. Otherwise body_ stays and is tried itself; only when that has no room either is a new
  // body asked for. Find(*body_) is not null here, because ChooseBody has checked it.
  if (const int other = bodies.Find(*body_)->standsFor; hasRoom(bodies.Find(other))) body_ = other;
  needsOwner_ = !hasRoom(bodies.Find(*body_));
}

int BodyEntity::CreateFeatureRecord(const char* name) {
  CCatV5Part& part = Part();
  FeatureRecord feature(part, kind_->feature);
  Describe(feature, name);
  // A new owner is made after the feature, so its number is foretold: feature 300 names 301 as its
  // owner. CreateOwner must then run before anything else is appended.
  feature.SetOwner(needsOwner_ ? feature.number + 1 : Holder());
  if (!IsVolume() && cells_.NeedFeatures(part.release)) DeclareFeatureList(feature.entry.object);

  const int number = feature.Append();
  if (needsOwner_) {
    CreateOwner(number);
  } else {
    JoinBody(number);
  }
  // The groups need the number of the feature, and they come after CreateOwner so that they don't
  // take the number foretold for the owner.
  if (!IsVolume()) cells_.AddTopologyGroups(part, number);
  cells_.LeaveAttributes(part, IsVolume());
  return number;
}

void BodyEntity::CreateOwner(int feature) {
  CCatV5Part& part = Part();
  if (!IsVolume()) {
    part.currentSolidFeature = part.CreateMechanicalBody(feature, {});
  } else if (hasOwnBody_) {
    part.CreateGeometricalSet({}, 0, 0, false);
  } else {
    BeginGeometricalSet(part);
  }
  // The new body is the last one, so the count is its number: with three bodies before, body_
  // becomes 4. A volume still has to join its set, while a solid was already passed to
  // CreateMechanicalBody.
  body_ = part.GetBodyCount();
  if (IsVolume()) JoinBody(feature);
}

std::uint32_t BodyEntity::CreateGeometryObjects(GeometryRecords& records) {
  CCatV5Part& part = Part();
  part.WritePendingGeometry();
  // The order counts: the size is read after the queue has been written, so the pending build
  // begins behind whatever the queue holds then.
  part.shellBuild->pending = {.firstQueued = part.geometryQueue.size()};
  const std::uint32_t id = part.counters.TakeRecordIds(1);
  // contents_ is emptied on the way, so this step can run only once for each Create.
  AppendBody(records, id, std::exchange(contents_, {}), box_);
  return id;
}

// Leaves cells_ empty, so CreateFeatureRecord, which still reads the cells, has to come first.
std::vector<AttributeCell> BodyEntity::TakeCells() { return std::exchange(cells_, {}).Named(); }

// Holds for a solid in a body that takes solids, and never for a sheet. For such a solid, Bearer
// answers with the holder and hiding goes through the body.
bool BodyEntity::IsResultOfBody() const {
  const Body* body = Part().bodies.Find(body_.value_or(0));
  return IsSolid() && body != nullptr && body->TakesSolids();
}

int BodyEntity::Bearer() const { return IsResultOfBody() ? Holder() : FeatureEntity::Bearer(); }

// What hides with a solid shows when its body is complete.
void BodyEntity::HideFeature(SpecEntry& entry) {
  if (IsResultOfBody()) {
    // The solid is only noted with its body here; its own entry stays unchanged.
    Part().bodies.Find(*body_)->hiddenSolids.insert(static_cast<int>(specId_));
  } else {
    FeatureEntity::HideFeature(entry);
  }
}

int BodyEntity::SetLayer(int layer, const char* name) {
  // body_ is read only when the host gave one. The refusal covers real layers alone: a value that
  // IsLayer turns down still goes on to the base, as does every call for a sheet.
  const bool isInHybridBody = hasOwnBody_ && Part().LookupBodyType(*body_) == BodyKind::kHybridBody;
  if (IsSolid() && isInHybridBody && IsLayer(layer)) return codes::kNoLayerInHybridBody;
  return FeatureEntity::SetLayer(layer, name);
}

// A body has one try.
int BodyEntity::SetPublication(const char* name) {
  // The mark is set before the base is asked, so a first call that fails uses up the try as well.
  return std::exchange(publicationSet_, true) ? codes::kPublishedBefore : FeatureEntity::SetPublication(name);
}

int BodyEntity::SetParameter(const KvWParameter& parameter) {
  return IsVolume() ? codes::kTakesNoParameters : FeatureEntity::SetParameter(parameter);
}

}  // namespace norvlumo

using norvlumo::AreAllOnce;
using norvlumo::Find;

CSheetBody::CSheetBody(CCatV5Part& part, std::optional<int> body)
    : BodyEntity(part, body, norvlumo::kSheet) {}

int CSheetBody::Create(std::span<const int> shells, const KvWBoundingBox& box, const char* name) {
  if (shells.empty()) return codes::kNoShells;
  // A shell that is given twice is refused with the same code as an id that is no shell.
  if (!AreAllOnce<CShell>(Part(), shells)) return codes::kNotAShell;
  // The shells serve twice: as the contents of the body record and as the source of its cells and
  // box.
  return CreateOf(shells, std::vector<std::uint32_t>(shells.begin(), shells.end()), box, name);
}

CSolidBody::CSolidBody(CCatV5Part& part, std::optional<int> body)
    : BodyEntity(part, body, norvlumo::kSolid) {}

int CSolidBody::Create(std::span<const int> lumps, const KvWBoundingBox& box, const char* name,
                       bool isVolume) {
  if (lumps.empty()) return codes::kNoLumps;
  if (!norvlumo::AreAll<CLump>(Part(), lumps)) return codes::kNotALump;
  // Set before CreateOf, because the steps behind it read kind_ for the feature record and for the
  // choice of the body.
  if (isVolume) kind_ = &norvlumo::kVolume;
  std::vector<std::uint32_t> shells;
  // The body record lists the lumps, but the cells and the box come from shells, which are reached
  // through the volume of each lump.
  for (const int lump : lumps) {
    const auto ofLump = Find<CVolume>(Part(), Find<CLump>(Part(), lump)->Volume())->Shells();
    shells.insert(shells.end(), ofLump.begin(), ofLump.end());
  }
  // Catches a lump given twice as well as two lumps that share a shell: lumps 7 and 7 bring the
  // same shells in two times.
  if (norvlumo::HasRepeats(shells)) return codes::kNotALump;
  return CreateOf(lumps, shells, box, name);
}
