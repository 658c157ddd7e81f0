/*
 * Finds the entities of a part by body index, tag, feature or persistent name, and makes them on
 * demand. Keep moves ownership into owned_, so the maps and the callers hold only raw pointers.
 * Body groups can be had on their own, but the first question for a face, edge or other cell
 * builds all cell maps in one pass over the bodies. The points at the ends of edges are built from
 * those maps in turn. Faces and edges get their visibility as they enter a map, from the records
 * that can be reached from the shown bodies.
 */
#include "norvlumo/reader/part/cell_maps.h"

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/brep/shown_elements.h"
#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/topology/kv_axis.h"
#include "norvlumo/reader/topology/kv_composite_curve.h"
#include "norvlumo/reader/topology/kv_group.h"
#include "norvlumo/reader/topology/kv_loop.h"
#include "norvlumo/reader/topology/kv_point.h"
#include "norvlumo/reader/topology/kv_solid.h"

using norvlumo::features::ValueOr;

CKvGroup* CellMaps::GetBodyGroup(std::int32_t body) {
  return norvlumo::MadeOnce(groups_, body, [&] { return Keep(NewGroup(body, document_)); });
}

CKvGroup* CellMaps::FindBodyGroupByTag(std::int32_t tag) {
  const auto* body = model_.FindBody(tag);
  return body == nullptr ? nullptr : GetBodyGroup(body->entity);
}

CKvGroup* CellMaps::FindSolidGroupByTag(std::int32_t tag) {
  CKvGroup* group = FindBodyGroupByTag(tag);
  return group != nullptr && group->GetType() == norvlumo::entity_type::kSolidGroup ? group : nullptr;
}

std::unique_ptr<CKvAxis> CellMaps::CreateAxis(std::int32_t position) const {
  return NewAxis(position, document_);
}

std::unique_ptr<CKvCloudBody> CellMaps::CreateCloudBody(std::int32_t entity) const {
  auto body = std::make_unique<CKvCloudBody>(entity, &document_, nullptr);
  body->SetShown(GetEntityVisibility(entity, document_));
  return CKvEntity::Held(std::move(body));
}

// Asks for axes at positions 0, 1, 2 and so on until none comes back. The local map is moved into
// axes_ only when complete, so an exception on the way leaves axes_ empty and the next call starts
// afresh.
CKvEntity* CellMaps::FindAxisOfBody(std::int32_t tag) {
  if (axes_.empty()) {
    ByNumber<CKvEntity> axes;
    for (std::int32_t i = 0; auto axis = CreateAxis(i); ++i) {
      const std::int32_t bodyTag = GetEntityChildTagOfType500(axis->GetId(), document_.GetRecord());
      if (!axes.contains(bodyTag)) axes[bodyTag] = Keep(std::move(axis));
    }
    axes_ = std::move(axes);
  }
  return ValueOr(axes_, tag, nullptr);
}

// A body group is tried before a cloud. A group whose record is marked as an appended body gives
// way to its axis, but is still returned when no axis has that tag.
CKvEntity* CellMaps::GetFeatureResultEntity(std::int32_t id) {
  const std::int32_t tag = model_.FindBodyTagOfFeature(id);
  if (tag == 0) return nullptr;
  if (CKvGroup* group = FindBodyGroupByTag(tag)) {
    const bool isOfAxis = GetEntityRecord(group->GetId(), document_.GetRecord())->appendedBody;
    CKvEntity* axis = isOfAxis ? FindAxisOfBody(tag) : nullptr;
    return axis != nullptr ? axis : group;
  }
  return norvlumo::MadeOnce(clouds_, tag, [&]() -> CKvEntity* {
    const std::int32_t cloud = model_.FindCloudOfTag(tag);
    return cloud == -1 ? nullptr : Keep(CreateCloudBody(cloud));
  });
}

CKvEntity* CellMaps::FindResultEntity(std::int32_t id) {
  if (CKvEntity* own = GetFeatureResultEntity(id)) return own;
  // The substitute is followed for one step only; if it has no entity either, the answer is null.
  const std::int32_t result = model_.FindResultFeatureId(model_.FindObject(id));
  return result > 0 ? GetFeatureResultEntity(result) : nullptr;
}

std::vector<CKvEntity*> CellMaps::CollectSubtreeResultEntities(std::int32_t id) {
  std::vector<CKvEntity*> results;
  for (const std::int32_t descendant : model_.GetDescendants(id)) {
    if (CKvEntity* result = GetFeatureResultEntity(descendant)) results.push_back(result);
  }
  return results;
}

CKvEntity* CellMaps::GetPointOfGroup(const CKvEntity& group) {
  return Derive(group, Role::kPoint, [&] {
    const V5ContainerStruct& table = document_.GetRecord();
    // Two double steps down the record tree: from the group to the vertex, then from the vertex to
    // the record of the point.
    const std::int32_t vertex = norvlumo::GetRecordFirstGrandchild(group.GetId(), table);
    auto point = NewPoint(norvlumo::GetRecordFirstGrandchild(vertex, table), &document_, &group);
    if (point) point->SetShown(group.IsShown());
    return point;
  });
}

// A tag in the shown lists stands for itself. Any group but a solid one answers for itself or with
// 0. A solid group asks for the feature of its body and takes the tag of that feature's first
// child with a solid result.
std::int32_t CellMaps::FindShowingBodyTag(std::int32_t tag) {
  if (IsTagInShownLists(tag, document_)) return tag;
  const CKvGroup* group = FindBodyGroupByTag(tag);
  if (group == nullptr) return 0;
  if (group->GetType() != norvlumo::entity_type::kSolidGroup) return group->IsResultElement() == 1 ? tag : 0;
  std::int32_t body = 0;
  if (group->GetFeatureId(body) != 1) return 0;
  // Keyed by the feature of the body, so all solid steps of one history share a single search.
  return norvlumo::MadeOnce(solidsOfBodies_, body, [&] {
    for (const std::int32_t child : model_.GetChildren(body)) {
      if (model_.GetResultKind(child) == norvlumo::entity_type::kSolidGroup)
        return model_.FindBodyTagOfFeature(child);
    }
    return 0;
  });
}

// Bodies share cells, so one that is hidden with its own body may be seen in another.
std::vector<bool> CellMaps::CollectShownRecords() {
  const auto isShown = [](const CKvGroup* group) { return group != nullptr && group->IsShown() == 1; };
  const V5ContainerStruct& table = document_.GetRecord();
  std::vector<std::int32_t> pending;
  for (const std::int32_t body : table.bodies) {
    // A step of a history may be hidden itself while the body that shows it in the end is visible;
    // either is enough.
    if (isShown(GetBodyGroup(body)) ||
        isShown(FindBodyGroupByTag(FindShowingBodyTag(GetEntityTag(body, table))))) {
      pending.push_back(body);
    }
  }
  std::vector<bool> shown(table.entities.size());
  // Walks down from the shown bodies with a stack of its own instead of recursion. The mark in
  // shown keeps a cell that several bodies share from being expanded twice. The record is tested
  // first, so that an index without one never reaches the vector.
  while (!pending.empty()) {
    const std::int32_t entity = pending.back();
    pending.pop_back();
    if (GetEntityRecord(entity, table) == nullptr || shown[entity]) continue;
    shown[entity] = true;
    const auto children = GetEntityChildren(entity, table);
    pending.insert(pending.end(), children.begin(), children.end());
  }
  return shown;
}

bool CellMaps::IsRecordShown(std::int32_t entity) {
  const auto& shown = norvlumo::MadeOnce(shownRecords_, [&] { return CollectShownRecords(); });
  // The same order as in the walk: an entity without a record is not looked up in the vector.
  return GetEntityRecord(entity, document_.GetRecord()) != nullptr && shown[entity];
}

template <typename Entity>
Entity* CellMaps::KeepFirst(ByNumber<Entity>& cells, std::unique_ptr<Entity> cell) {
  // On a null cell or a tag already present the result is null and the new cell is destroyed.
  // AddFaces relies on that to skip the loops of a repeated face.
  if (!cell) return nullptr;
  const std::int32_t tag = cell->GetTag();
  if (cells.contains(tag)) return nullptr;
  cell->SetShown(IsRecordShown(cell->GetId()));
  return cells[tag] = Keep(std::move(cell));
}

void CellMaps::AddFaces(const CKvSkin& skin, bool isMarked, norvlumo::FirstMeetings& met) {
  for (auto& made : skin.GetFaces()) {
    // Must come before KeepFirst, which takes the face away. It also marks a face whose tag is
    // already in the map, so a face first met in a hidden solid is still marked by a shown one.
    if (made && isMarked) markedFaces_.insert(made->GetTag());
    const CKvFace* face = KeepFirst(faces_, std::move(made));
    for (std::int32_t i = 0; face != nullptr && i < face->GetLoopCount(); ++i) {
      const CKvLoop* loop = Keep(face->GetLoop(i));
      // A loop met before adds nothing new, so its segments are not made again.
      if (!met.IsNew(loop)) continue;
      for (auto& segment : loop->GetSegments()) KeepFirst(segments_, std::move(segment));
    }
  }
}

void CellMaps::AddMember(std::unique_ptr<CKvEntity> made, bool isShown, norvlumo::FirstMeetings& met) {
  // The member must not be null, as the last branch reads its tag; BuildCellMaps filters null
  // members out. Keeping it first also lets the raw pointers below outlive this call.
  CKvEntity* const member = Keep(std::move(made));
  if (const auto* solid = dynamic_cast<const CKvSolid*>(member)) {
    for (auto& volume : met.Among(solid->GetBodies())) {
      for (auto& skin : met.Among(Keep(std::move(volume))->GetSkins()))
        AddFaces(*Keep(std::move(skin)), isShown, met);
    }
  } else if (const auto* skin = dynamic_cast<const CKvSkin*>(member)) {
    // Only faces of solids can be marked, so a skin passes false whatever its group shows.
    AddFaces(*skin, false, met);
  } else if (const auto* wire = dynamic_cast<const CKvCompositeCurve*>(member)) {
    for (auto& segment : wire->GetSegments()) KeepFirst(compositeSegments_, std::move(segment));
  } else {
    otherCells_.try_emplace(member->GetTag(), member);
  }
}

void CellMaps::BuildCellMaps() {
  // An earlier try may have run out of memory.
  faces_.clear();
  // When the build throws, std::call_once leaves its flag unset and the next lookup runs this
  // again. Half-filled maps would then make KeepFirst refuse cells; what they pointed to stays in
  // owned_.
  segments_.clear();
  compositeSegments_.clear();
  otherCells_.clear();
  markedFaces_.clear();
  const V5ContainerStruct& table = document_.GetRecord();
  std::unordered_set<std::int32_t> memberTags;
  norvlumo::FirstMeetings inShown, inHidden;  // a shown solid marks what it shares with a hidden one
  for (const std::int32_t body : table.bodies) {
    const CKvGroup* group = GetBodyGroup(body);
    if (group == nullptr) continue;
    for (auto& member : group->GetMembers()) {
      // A member with a tag seen in an earlier body is skipped whole, so the order of table.bodies
      // decides which one supplies the cells.
      if (!member || !memberTags.insert(member->GetTag()).second) continue;
      const bool isShown = member->GetType() == norvlumo::entity_type::kSolid && group->IsShown() == 1;
      // With one set for both, a hidden solid that comes first would use up the shared skins, and
      // the shown solid after it would no longer mark their faces.
      AddMember(std::move(member), isShown, isShown ? inShown : inHidden);
    }
  }
}

template <typename Entity>
Entity* CellMaps::FindCell(const ByNumber<Entity>& cells, std::int32_t tag) {
  // The map comes in by reference and is read only after the build, so it may still be empty at
  // the call. BuildCellMaps must not lead back here, as it would wait on its own flag.
  std::call_once(cellsBuilt_, [this] { BuildCellMaps(); });
  return ValueOr(cells, tag, nullptr);
}

CKvFace* CellMaps::FindCellByFirstMap(std::int32_t tag) { return FindCell(faces_, tag); }
CKvCurveSegment* CellMaps::FindCellBySecondMap(std::int32_t tag) { return FindCell(segments_, tag); }
CKvCurveSegment* CellMaps::FindCompositeSegmentByTag(std::int32_t tag) {
  return FindCell(compositeSegments_, tag);
}
CKvEntity* CellMaps::FindOtherCellByTag(std::int32_t tag) { return FindCell(otherCells_, tag); }

std::int32_t CellMaps::GetCellMark(std::int32_t tag) {
  // The order matters: the lookup on the left triggers the build that fills markedFaces_.
  return FindCellByFirstMap(tag) != nullptr && markedFaces_.contains(tag);
}

// Of the edges that end in a vertex, the one with the lowest tag owns it.
void CellMaps::BuildPointsOnCurves() {
  std::call_once(cellsBuilt_, [this] { BuildCellMaps(); });
  const V5ContainerStruct& table = document_.GetRecord();
  // Copied into an ordered map because the hash map has no fixed order. If edges 12 and 7 end in
  // one vertex, 7 comes first and 12 is skipped.
  for (const auto& [edgeTag, segment] : std::map(segments_.begin(), segments_.end())) {
    const std::int32_t vertex = GetEntityChildId(segment->GetId(), norvlumo::kEndVertex, table);
    const std::int32_t point = GetEntityChildId(segment->GetId(), norvlumo::kEndPoint, table);
    // Negative ids mean that the edge has no such child; they are ruled out before the vertex's
    // tag is read.
    if (vertex < 0 || point < 0 || pointsOnCurves_.contains(GetEntityTag(vertex, table))) continue;
    pointsOnCurves_[GetEntityTag(vertex, table)] = Keep(std::make_unique<CKvPointOnCurve>(point, segment));
  }
}

CKvEntity* CellMaps::FindPointOnCurveByTag(std::int32_t tag) {
  std::call_once(pointsBuilt_, [this] { BuildPointsOnCurves(); });
  return ValueOr(pointsOnCurves_, tag, nullptr);
}

std::unique_ptr<CKvEntity> CellMaps::NewPointOfRecord(std::int32_t entity) {
  auto point = NewPoint(entity, &document_, nullptr);
  if (point) point->SetShown(IsRecordShown(entity));
  return point;
}

const std::vector<CKvEntity*>& CellMaps::ResolveName(std::string_view name, bool withVertices) {
  // The flag is part of the key, since the same name can give other cells with vertices than
  // without.
  return norvlumo::MadeOnce(namedCells_, {std::string(name), withVertices}, [&] {
    std::vector<CKvEntity*> cells;
    const CKvPersistentNameResolver resolver(name, *this, true, withVertices);
    for (std::int32_t i = 0; i < resolver.GetResultCount(); ++i) {
      CKvPersistentNameResolver::Result result = resolver.GetResult(i);
      // A point that the result owns would die with it at the end of each turn. Keep takes it over
      // first, and does nothing when there is none.
      Keep(std::move(result.point));
      cells.push_back(result.entity);
    }
    return cells;
  });
}
