/*
 * Finds the cells, such as faces and edges, of a part's shown groups that correspond to the
 * members of a given group, first by id and then by persistent name. The constructor sorts the
 * part's groups, AddMembers splits a group into cells, and AddCell looks them up and collects the
 * matches, which the last three methods hand out. The index of a group and the names of a cell are
 * made on first use and reused. These hold plain pointers, so kept_ retains the entities behind
 * them for as long as the search lives.
 */
#include "norvlumo/reader/annotations/geometry/cell_search.h"

#include "norvlumo/reader/annotations/stored_data.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/naming/persistent_id.h"
#include "norvlumo/reader/topology/kv_composite_curve.h"
#include "norvlumo/reader/topology/kv_loop.h"
#include "norvlumo/reader/topology/kv_skin.h"
#include "norvlumo/reader/topology/kv_solid.h"

namespace norvlumo::tps {

// Solid groups are noted even when hidden, because names and neighbouring faces are looked up
// there. Matches are taken from shown_, which also admits result elements and groups that are no
// solids.
CellSearch::CellSearch(CKvPartInside& part) {
  for (const CKvGroup* group : part.GetBodyGroups()) {
    if (group == nullptr) continue;
    if (group->GetType() == entity_type::kSolidGroup) allSolids_.push_back(group);
    if (group->IsShown() != 0 || group->IsResultElement() != 0) shown_.push_back(group);
  }
}

// An entity whose id is already among the results is not added again but still gives true; false
// means null.
bool CellSearch::Add(CKvEntity* entity) {
  if (entity != nullptr && resultIndexes_.insert(entity->GetId()).second) results_.push_back(entity);
  return entity != nullptr;
}

bool CellSearch::IsShownGroup(const CKvEntity& group) const { return std::ranges::count(shown_, &group) > 0; }

// Null members are dropped, so the result can be shorter than the input. AddMembers relies on this
// to notice them.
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

// Breaks wires into segments, and skins and solids into faces; other members stand for themselves.
// The caller passes the same met for all members of a group, so it spans their common faces.
std::vector<CKvEntity*> CellSearch::CellsOfMember(CKvEntity& member, FirstMeetings& met) {
  std::vector<CKvEntity*> cells;
  const auto append = [&](const auto& more) { cells.insert(cells.end(), more.begin(), more.end()); };
  if (const auto* wire = dynamic_cast<CKvCompositeCurve*>(&member)) {
    append(Keep(wire->GetSegments()));
  } else if (const auto* skin = dynamic_cast<CKvSkin*>(&member)) {
    append(Keep(met.Among(skin->GetFaces())));
  } else if (const auto* solid = dynamic_cast<CKvSolid*>(&member)) {
    for (const CKvBody* body : Keep(met.Among(solid->GetBodies()))) {
      for (const CKvSkin* shell : Keep(met.Among(body->GetSkins())))
        append(Keep(met.Among(shell->GetFaces())));
    }
  } else {
    cells.push_back(&member);
  }
  return cells;
}

void CellSearch::NoteFace(CKvFace& face, Cells& cells, FirstMeetings& met) {
  Face& noted = cells.faces.emplace_back(Face{&face});
  for (const CKvLoop* loop : Keep(met.Among(face.GetLoops()))) {
    // Segments do not go through met: an edge shared by two faces has to be recorded once for
    // each, or its neighbours could not be found.
    for (CKvCurveSegment* segment : Keep(loop->GetSegments())) {
      noted.edges.push_back(segment->GetId());
      cells.cellOfId.try_emplace(segment->GetId(), segment);
      // The number is taken before the use is appended, so it is the place of the use added next.
      cells.usesOfEdge[segment->GetId()].push_back(cells.uses.size());
      cells.uses.push_back({segment, &face});
    }
  }
}

CellSearch::Cells& CellSearch::CellsOf(const CKvGroup& group) {
  return MadeOnce(cells_, &group, [&] {
    Cells cells;
    FirstMeetings met;
    for (CKvEntity* member : Keep(met.Among(group.GetMembers()))) {
      for (CKvEntity* cell : CellsOfMember(*member, met)) {
        cells.cellOfId.try_emplace(cell->GetId(), cell);
        if (auto* face = dynamic_cast<CKvFace*>(cell)) NoteFace(*face, cells, met);
      }
    }
    return cells;
  });
}

// Kept by id, so cells with equal ids share one list. It is empty if the cell has no persistent
// id.
const std::vector<CellSearch::Name>& CellSearch::NamesOf(const CKvEntity& cell) {
  return MadeOnce(names_, cell.GetId(), [&] {
    std::vector<Name> names;
    std::unique_ptr<CKvPersistentID> id;
    if (cell.GetPersistentID(id) != 1) return names;
    for (std::int32_t i = 0; id && i < id->GetCount(); ++i) {
      if (std::span<const std::int32_t> codes; id->GetCodes(i, codes))
        names.emplace_back(codes.begin(), codes.end());
    }
    return names;
  });
}

bool CellSearch::HaveSameName(const CKvEntity& first, const CKvEntity& second) {
  // The first list is held by reference while the second may be added to names_, so that container
  // must not move its elements. Cells without names match nothing, not even each other.
  const std::vector<Name>& names = NamesOf(first);
  return std::ranges::find_first_of(names, NamesOf(second)) != names.end();
}

// A face has its name in a solid.
const CKvEntity& CellSearch::FaceInSolid(const CKvEntity& face) {
  for (const CKvGroup* solid : allSolids_) {
    const auto& cells = CellsOf(*solid).cellOfId;
    if (const auto found = cells.find(face.GetId()); found != cells.end()) return *found->second;
  }
  return face;
}

// Two, or none.
std::vector<const CKvEntity*> CellSearch::FindFacesAt(const CKvEntity& edge) {
  std::vector<const CKvEntity*> faces;
  for (const CKvGroup* solid : allSolids_) {
    const Cells& cells = CellsOf(*solid);
    const auto found = cells.usesOfEdge.find(edge.GetId());
    if (found == cells.usesOfEdge.end()) continue;
    for (const std::size_t use : found->second) {
      faces.push_back(cells.uses[use].face);
      if (faces.size() == 2) return faces;
    }
  }
  return {};
}

// The places of the faces that share a name with the one.
std::set<std::size_t> CellSearch::FindNamesakes(Cells& cells, const CKvEntity& face) {
  const auto& facesOfName = MadeOnce(cells.facesOfName, [&] {
    std::map<Name, Places> placesOf;
    for (std::size_t place = 0; place < cells.faces.size(); ++place) {
      for (const Name& name : NamesOf(*cells.faces[place].entity)) placesOf[name].push_back(place);
    }
    return placesOf;
  });
  std::set<std::size_t> places;
  // A face can share several names with the one sought; the set keeps its place once.
  for (const Name& name : NamesOf(face)) {
    if (const auto found = facesOfName.find(name); found != facesOfName.end())
      places.insert(found->second.begin(), found->second.end());
  }
  return places;
}

// The faces named like the one, or the edges between faces named like the two.
void CellSearch::AddNamesakes(const CKvGroup& solid, const std::vector<const CKvEntity*>& faces) {
  Cells& cells = CellsOf(solid);
  const std::set<std::size_t> namesakes = FindNamesakes(cells, *faces[0]);
  if (faces.size() == 1) {
    for (const std::size_t place : namesakes) Add(cells.faces[place].entity);
    return;
  }
  // An edge lies between the face of its first use and that of a later one.
  std::map<std::size_t, const CKvEntity*> firstFaces;  // by later use
  for (const std::size_t place : namesakes) {
    for (const std::int32_t edge : cells.faces[place].edges) {
      const Places& uses = cells.usesOfEdge.at(edge);
      if (uses.size() < 2 || firstFaces.contains(uses[1])) continue;
      // An edge with uses 4, 9 and 12 makes two entries, 9 and 12, both with the face of use 4. An
      // edge with one use has no second side and is passed over.
      for (const std::size_t later : std::span(uses).subspan(1)) firstFaces[later] = cells.uses[uses[0]].face;
    }
  }
  for (const auto& [later, firstFace] : firstFaces) {
    const EdgeUse& use = cells.uses[later];
    const CKvEntity& first = *firstFace;
    const auto isBeside = [&](const CKvEntity* face) {
      return HaveSameName(*face, first) || HaveSameName(*face, *use.face);
    };
    if (std::ranges::all_of(faces, isBeside)) Add(use.segment);
  }
}

// A match by id in one of the groups ends the search. Names are tried after no group has the id,
// and cells that are neither faces nor segments are added as they are.
void CellSearch::AddCell(CKvEntity& cell, const CKvGroup* solid) {
  const bool isFace = entity_type::IsFace(cell.GetType());
  if (!isFace && !entity_type::IsSegment(cell.GetType())) return void(Add(&cell));
  const std::vector<const CKvGroup*> groups = solid != nullptr ? std::vector{solid} : shown_;
  for (const CKvGroup* group : groups) {
    const auto& cells = CellsOf(*group).cellOfId;
    if (const auto found = cells.find(cell.GetId()); found != cells.end()) return void(Add(found->second));
  }
  const std::vector<const CKvEntity*> faces = isFace ? std::vector{&FaceInSolid(cell)} : FindFacesAt(cell);
  const std::size_t before = results_.size();
  for (const CKvGroup* group : groups) {
    // Stops at the first group that brought something new. A match that was already among the
    // results does not count, so the next group is tried.
    if (faces.empty() || results_.size() > before) return;
    if (group->GetType() == entity_type::kSolidGroup) AddNamesakes(*group, faces);
  }
}

bool CellSearch::AddMembers(const CKvGroup& group, const CKvGroup* solid, bool takesAll) {
  const std::vector<CKvEntity*> members = Keep(group.GetMembers());
  // A null member makes the counts differ, and the call fails before anything is added.
  if (CountOf(members) != group.GetMemberCount()) return false;
  std::vector<CKvEntity*> lastResort;
  FirstMeetings met;
  for (CKvEntity* member : members) {
    if (!met.IsNew(member)) continue;
    const std::vector<CKvEntity*> cells = CellsOfMember(*member, met);
    const bool isSolid = member->GetType() == entity_type::kSolid;
    if (!isSolid) lastResort.insert(lastResort.end(), cells.begin(), cells.end());
    if (takesAll && !isSolid) continue;
    const std::size_t before = results_.size();
    // The given solid is asked first, provided it is shown. If that brings nothing new, the cells
    // are sought in all shown groups.
    if (!isSolid && solid != nullptr && IsShownGroup(*solid)) {
      for (CKvEntity* cell : cells) AddCell(*cell, solid);
    }
    if (results_.size() > before) continue;
    for (CKvEntity* cell : cells) AddCell(*cell, nullptr);
  }
  // The cells themselves are taken if so asked, or if there are still no results, including those
  // of earlier calls. Faces of solid members are not among them.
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

// The array needs room for as many pointers as GetCount reports.
bool CellSearch::CopyItems(CKvObject** objects) const {
  if (objects != nullptr) std::ranges::copy(results_, objects);
  return objects != nullptr;
}

}  // namespace norvlumo::tps
