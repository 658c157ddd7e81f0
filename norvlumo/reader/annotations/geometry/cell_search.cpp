#include "norvlumo/reader/annotations/geometry/cell_search.h"

#include "norvlumo/reader/annotations/stored_data.h"
#include "norvlumo/reader/brep/topology/kv_composite_curve.h"
#include "norvlumo/reader/brep/topology/kv_loop.h"
#include "norvlumo/reader/brep/topology/kv_skin.h"
#include "norvlumo/reader/brep/topology/kv_solid.h"
#include "norvlumo/reader/naming/persistent_id.h"

namespace norvlumo::tps {

CellSearch::CellSearch(CKvPartInside& part) {
  for (const CKvGroup* group : part.GetBodyGroups()) {
    if (group == nullptr) continue;
    if (group->GetType() == entity_type::kSolidGroup) allSolids_.push_back(group);
    if (group->IsShown() != 0 || group->IsResultElement() != 0) shown_.push_back(group);
  }
}

bool CellSearch::Add(CKvEntity* entity) {
  if (entity != nullptr && resultIndexes_.insert(entity->GetId()).second) results_.push_back(entity);
  return entity != nullptr;
}

bool CellSearch::IsShownGroup(const CKvEntity& group) const { return std::ranges::count(shown_, &group) > 0; }

template <typename Entity>
std::vector<Entity*> CellSearch::Keep(Members<Entity> members) {
  std::vector<Entity*> kept;
  for (auto& member : members) {
    if (!member) continue;
    kept.push_back(member.get());
    kept_.push_back(std::move(member));
  }
  return kept;
}

std::vector<CKvEntity*> CellSearch::CellsOfMember(CKvEntity& member) {
  std::vector<CKvEntity*> cells;
  const auto append = [&](const auto& more) { cells.insert(cells.end(), more.begin(), more.end()); };
  if (const auto* wire = dynamic_cast<CKvCompositeCurve*>(&member)) {
    append(Keep(wire->GetSegments()));
  } else if (const auto* skin = dynamic_cast<CKvSkin*>(&member)) {
    append(Keep(skin->GetFaces()));
  } else if (const auto* solid = dynamic_cast<CKvSolid*>(&member)) {
    for (const CKvBody* body : Keep(solid->GetBodies())) {
      for (const CKvSkin* shell : Keep(body->GetSkins())) append(Keep(shell->GetFaces()));
    }
  } else {
    cells.push_back(&member);
  }
  return cells;
}

const CellSearch::Cells& CellSearch::CellsOf(const CKvGroup& group) {
  const auto [entry, isNew] = cells_.try_emplace(&group);
  Cells& cells = entry->second;
  if (!isNew) return cells;
  for (CKvEntity* member : Keep(group.GetMembers())) {
    for (CKvEntity* cell : CellsOfMember(*member)) {
      cells.indexes.insert(cell->GetId());
      const auto* face = dynamic_cast<CKvFace*>(cell);
      if (face == nullptr) continue;
      cells.faces.push_back(cell);
      for (const CKvLoop* loop : Keep(face->GetLoops())) {
        for (CKvCurveSegment* segment : Keep(loop->GetSegments())) {
          cells.indexes.insert(segment->GetId());
          cells.edges.emplace_back(segment, face);
        }
      }
    }
  }
  return cells;
}

const CKvPersistentID* CellSearch::NameOf(const CKvEntity& cell) {
  const auto [entry, isNew] = names_.try_emplace(cell.GetId());
  if (CKvPersistentID* name = nullptr; isNew && cell.GetPersistentID(name) == 1) entry->second.reset(name);
  return entry->second.get();
}

bool CellSearch::HaveSameName(const CKvEntity& first, const CKvEntity& second) {
  const CKvPersistentID* one = NameOf(first);
  const CKvPersistentID* other = NameOf(second);
  for (std::int32_t i = 0; one != nullptr && other != nullptr && i < one->GetCount(); ++i) {
    for (std::int32_t j = 0; j < other->GetCount(); ++j) {
      std::span<const std::int32_t> codes, otherCodes;
      if (one->GetCodes(i, codes) && other->GetCodes(j, otherCodes) && std::ranges::equal(codes, otherCodes))
        return true;
    }
  }
  return false;
}

// Two, or none.
std::vector<const CKvEntity*> CellSearch::FindFacesAt(const CKvEntity& edge) {
  std::vector<const CKvEntity*> faces;
  for (const CKvGroup* solid : allSolids_) {
    for (const auto& [segment, face] : CellsOf(*solid).edges) {
      if (segment->GetId() == edge.GetId()) faces.push_back(face);
      if (faces.size() == 2) return faces;
    }
  }
  return {};
}

// The faces named like the one, or the edges between faces named like the two.
void CellSearch::AddNamesakes(const CKvGroup& solid, const std::vector<const CKvEntity*>& faces) {
  const Cells& cells = CellsOf(solid);
  if (faces.size() == 1) {
    for (CKvEntity* face : cells.faces) {
      if (HaveSameName(*face, *faces[0])) Add(face);
    }
    return;
  }
  std::unordered_map<std::int32_t, const CKvEntity*> firstFaces;
  for (const auto& edge : cells.edges) {
    const auto first = firstFaces.try_emplace(edge.first->GetId(), edge.second);
    const auto isBeside = [&](const CKvEntity* face) {
      return HaveSameName(*face, *first.first->second) || HaveSameName(*face, *edge.second);
    };
    if (!first.second && std::ranges::all_of(faces, isBeside)) Add(edge.first);
  }
}

void CellSearch::AddCell(CKvEntity& cell, const CKvGroup* solid) {
  const bool isFace = entity_type::IsFace(cell.GetType());
  if (!isFace && !entity_type::IsSegment(cell.GetType())) return void(Add(&cell));
  const std::vector<const CKvGroup*> groups = solid != nullptr ? std::vector{solid} : shown_;
  for (const CKvGroup* group : groups) {
    if (CellsOf(*group).indexes.contains(cell.GetId())) return void(Add(&cell));
  }
  std::vector<const CKvEntity*> faces = isFace ? std::vector<const CKvEntity*>{&cell} : FindFacesAt(cell);
  // A face has its name in a solid.
  for (std::size_t i = 0; isFace && faces[0] == &cell && i < allSolids_.size(); ++i) {
    for (const CKvEntity* face : CellsOf(*allSolids_[i]).faces) {
      if (face->GetId() == cell.GetId()) faces[0] = face;
    }
  }
  const std::size_t before = results_.size();
  for (const CKvGroup* group : groups) {
    if (faces.empty() || results_.size() > before) return;
    if (group->GetType() == entity_type::kSolidGroup) AddNamesakes(*group, faces);
  }
}

bool CellSearch::AddMembers(const CKvGroup& group, const CKvGroup* solid, bool takesAll) {
  const std::vector<CKvEntity*> members = Keep(group.GetMembers());
  if (CountOf(members) != group.GetMemberCount()) return false;
  std::vector<CKvEntity*> lastResort;
  for (CKvEntity* member : members) {
    const std::vector<CKvEntity*> cells = CellsOfMember(*member);
    const bool isSolid = member->GetType() == entity_type::kSolid;
    if (!isSolid) lastResort.insert(lastResort.end(), cells.begin(), cells.end());
    if (takesAll && !isSolid) continue;
    const std::size_t before = results_.size();
    if (!isSolid && solid != nullptr && IsShownGroup(*solid)) {
      for (CKvEntity* cell : cells) AddCell(*cell, solid);
    }
    if (results_.size() > before) continue;
    for (CKvEntity* cell : cells) AddCell(*cell, nullptr);
  }
  if (takesAll || results_.empty()) {
    for (CKvEntity* cell : lastResort) Add(cell);
  }
  return true;
}

bool CellSearch::GetCount(std::int32_t& count) const {
  count = CountOf(results_);
  return count > 0;
}

bool CellSearch::GetItem(std::int32_t index, CKvObject*& object) const {
  object = ItemOr(results_, index);
  return object != nullptr;
}

bool CellSearch::CopyItems(CKvObject** objects) const {
  if (objects != nullptr) std::ranges::copy(results_, objects);
  return objects != nullptr;
}

}  // namespace norvlumo::tps
