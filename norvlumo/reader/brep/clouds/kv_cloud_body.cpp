// Bodies, sets and point sets.
#include "norvlumo/reader/brep/clouds/kv_cloud_body.h"

#include <algorithm>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/member_walk.h"
#include "norvlumo/reader/brep/records/record_types.h"

using namespace norvlumo;

namespace {

constexpr int kDeepestCloudSet = 64;

// The first child is the point set.
std::int32_t CountCloudMembers(const CKvEntity& group) {
  return std::max(GetEntityChildCount(group.GetId(), group.Table()) - 1, 0);
}

std::int32_t CloudMemberRecord(const CKvEntity& group, std::int32_t index) {
  return index < 0 || index >= CountCloudMembers(group)
             ? kNotFound
             : GetEntityChildId(group.GetId(), index + 1, group.Table());
}

// It is shown with its owner, and named after the feature of the body.
template <typename Member>
std::unique_ptr<Member> NewCloudMember(std::int32_t record, const CKvEntity& owner) {
  auto member = std::make_unique<Member>(record, &owner);
  member->SetShown(owner.IsShown());
  if (const std::int32_t feature = owner.GetCreatingFeatureId(); feature >= 1) {
    if (const auto name = owner.Document().GetEntityFeatures().GetFeatureDisplayName(feature, 0, false, 0))
      member->SetName(name->c_str());
  }
  return CKvEntity::Held(std::move(member));
}

std::unique_ptr<CKvEntity> NewCloudMemberOfType(std::int32_t record, const CKvEntity& owner) {
  switch (GetEntityTypeCode(record, owner.Table())) {
    case record_type::kCloudOfPoints:
      return NewCloudMember<CKvCloudOfPoints>(record, owner);
    case record_type::kCloudScan:
      return NewCloudMember<CKvCloudScan>(record, owner);
    case record_type::kCloudGrid:
      return NewCloudMember<CKvCloudGrid>(record, owner);
    case record_type::kCloudMesh:
      return NewCloudMember<CKvCloudMesh>(record, owner);
    case record_type::kCloudSetOfScans:
      return NewCloudMember<CKvCloudSetOfScans>(record, owner);
    case record_type::kCloudSetOfGrids:
      return NewCloudMember<CKvCloudSetOfGrids>(record, owner);
    default:
      return nullptr;
  }
}

// Neither the members' answers nor a request to stop end it.
template <typename Group>
std::int32_t WalkCloudMembers(Group& group) {
  if (group.GetVisitor() == nullptr) return 0;
  return WalkMembers(group, {.level = WalkRule::Level::kIfEntered, .countsVisits = true},
                     CountCloudMembers(group), [&](std::int32_t index) { return group.GetMember(index); });
}

}  // namespace

// ---- Body ----

std::int32_t CKvCloudBody::GetType() const { return record_type::kCloudBody; }

std::int32_t CKvCloudBody::Traverse() { return WalkCloudMembers(*this); }

std::int32_t CKvCloudBody::GetMemberCount() const { return CountCloudMembers(*this); }

std::unique_ptr<CKvEntity> CKvCloudBody::GetMember(std::int32_t index) const {
  return NewCloudMemberOfType(CloudMemberRecord(*this, index), *this);
}

std::unique_ptr<CKvCloudPointSet> CKvCloudBody::GetPointSet() const {
  const std::int32_t first = GetEntityChildId(GetId(), 0, Table());
  return GetEntityData<CloudPointSetData>(first, Table()) == nullptr
             ? nullptr
             : NewCloudMember<CKvCloudPointSet>(first, *this);
}

std::int32_t CKvCloudBody::GetPoints(std::vector<double>& coordinates) const {
  const CloudPointSetData* set = FindCloudPointSet(GetId(), Table());
  coordinates.clear();
  if (set == nullptr) return 0;
  coordinates = set->doubles;
  coordinates.insert(coordinates.end(), set->floats.begin(), set->floats.end());
  return static_cast<std::int32_t>(set->numbers.size());
}

std::int32_t CKvCloudBody::GetPoint(std::int32_t number, Coordinates& point) const {
  const CloudPointSetData* set = FindCloudPointSet(GetId(), Table());
  const auto found = set == nullptr ? std::nullopt : set->Point(number);
  point = found.value_or(Coordinates{kMissingReal, kMissingReal, kMissingReal});
  return found ? CKV_DONE : CKV_VALUE_MISSING;
}

void CKvCloudBody::GetBoundingBox(KvCloudBox& box) const {
  const auto set = GetPointSet();
  std::vector<std::int32_t> flagged;
  if (set == nullptr || set->GetFlaggedPointIndices(flagged) == kNotFound) {
    const auto* body = GetEntityData<CloudGroupData>(GetId(), Table());
    box = body == nullptr ? KvCloudBox() : body->box;
    return;
  }
  bool isFirst = true;
  for (const std::int32_t number : flagged) {
    std::array<float, 3> point{};
    if (!set->GetPointAsFloats(number, point)) continue;
    if (std::exchange(isFirst, false)) box = {point[0], point[1], point[2], point[0], point[1], point[2]};
    for (std::size_t axis = 0; axis < 3; ++axis) {
      box[axis] = std::min<double>(box[axis], point[axis]);
      box[axis + 3] = std::max<double>(box[axis + 3], point[axis]);
    }
  }
}

// ---- Sets ----

std::int32_t CKvCloudSet::GetType() const { return GetEntityTypeCode(GetId(), Table()); }

std::int32_t CKvCloudSet::Traverse() { return WalkCloudMembers(*this); }

std::int32_t CKvCloudSet::GetMemberCount(std::int32_t& count) const {
  count = CountCloudMembers(*this);
  return CKV_DONE;
}

std::unique_ptr<CKvEntity> CKvCloudSet::GetMember(std::int32_t index) const {
  const std::int32_t record = CloudMemberRecord(*this, index);
  const std::int32_t type = GetEntityTypeCode(record, Table());
  const bool ofScans = GetType() == record_type::kCloudSetOfScans;
  if (type != GetType() && type != (ofScans ? record_type::kCloudScan : record_type::kCloudGrid))
    return nullptr;
  int depth = 0;
  for (const CKvEntity* owner = this; owner != nullptr; owner = owner->GetParent()) {
    if (owner->GetId() == record || ++depth > kDeepestCloudSet) return nullptr;
  }
  return NewCloudMemberOfType(record, *this);
}

std::int32_t CKvCloudSet::GetBoundingBox(KvCloudBox& box) const {
  box.fill(kMissingReal);
  const auto* set = GetEntityData<CloudGroupData>(GetId(), Table());
  if (set != nullptr) box = set->box;
  return set != nullptr;
}

// ---- Point set ----

std::int32_t CKvCloudPointSet::GetType() const { return record_type::kFloatPointSet; }

bool CKvCloudPointSet::GetPointAsFloats(std::int32_t number, std::array<float, 3>& point) const {
  const auto* set = GetEntityData<CloudPointSetData>(GetId(), Table());
  return set != nullptr && set->PointAsFloats(number, point);
}

std::int32_t CKvCloudPointSet::VisitEntries(const auto& visit) const {
  const auto* set = GetEntityData<CloudPointSetData>(GetId(), Table());
  const std::size_t room = set == nullptr ? 0 : set->numbers.size();
  std::optional<std::size_t> count;
  for (const std::int32_t child :
       GetEntityChildren(GetParent() == nullptr ? kNotFound : GetParent()->GetId(), Table())) {
    const auto* cloud = GetEntityData<CloudEntriesData>(child, Table());
    if (cloud == nullptr || GetEntityTypeCode(child, Table()) != record_type::kCloudOfPoints) continue;
    const auto entries =
        std::span(cloud->entries).first(std::min(cloud->entries.size(), room - count.value_or(0)));
    std::ranges::for_each(entries, visit);
    count = count.value_or(0) + entries.size();
  }
  return count ? static_cast<std::int32_t>(*count) : kNotFound;
}

std::int32_t CKvCloudPointSet::GetEntryCount() const {
  return VisitEntries([](const CloudEntry&) {});
}

std::int32_t CKvCloudPointSet::GetEntryFlags(std::vector<std::int16_t>& flags) const {
  flags.clear();
  return VisitEntries(
      [&](const CloudEntry& entry) { flags.push_back(static_cast<std::int8_t>(entry.flags)); });
}

std::int32_t CKvCloudPointSet::GetEntryPointIndices(std::vector<std::int32_t>& numbers) const {
  numbers.clear();
  return VisitEntries([&](const CloudEntry& entry) { numbers.push_back(entry.point); });
}

std::int32_t CKvCloudPointSet::GetFlaggedPointIndices(std::vector<std::int32_t>& numbers) const {
  numbers.clear();
  const std::int32_t count = VisitEntries([&](const CloudEntry& entry) {
    if (entry.flags == CloudEntry::kFirst) numbers.push_back(entry.point);
  });
  return count == kNotFound ? count : static_cast<std::int32_t>(numbers.size());
}

bool CKvCloudPointSet::HasMesh() const {
  return GetParent() != nullptr &&
         FindEntityChildOfType(GetParent()->GetId(), record_type::kCloudMesh, Table()) != kNotFound;
}
