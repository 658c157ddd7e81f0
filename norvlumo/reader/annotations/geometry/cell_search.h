// An annotated cell belongs to the state of the part at which it was annotated. This finds what became of it
// in the bodies that the part shows, and is the collection of what it found.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <unordered_map>
#include <unordered_set>

#include "norvlumo/reader/core/base/object_collection.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/topology/first_meetings.h"
#include "norvlumo/reader/topology/kv_group.h"

class CKvFace;

namespace norvlumo::tps {

class CellSearch final : public CKvObjectCollection {
public:
  explicit CellSearch(CKvPartInside& part);

  // False for null.
  bool Add(CKvEntity* entity);
  // A face or segment as the shown body has it, else the cells of its name; in the one solid if it is given.
  void AddCell(CKvEntity& cell, const CKvGroup* solid);
  // Likewise all cells of a group, and these themselves when none is left. False for a damaged group.
  bool AddMembers(const CKvGroup& group, const CKvGroup* solid, bool takesAll);
  bool IsShownGroup(const CKvEntity& group) const;

  bool GetCount(std::int32_t& count) const override;
  bool GetItem(std::int32_t index, CKvObject*& object) const override;
  bool CopyItems(CKvObject** objects) const override;

private:
  struct Face {
    CKvEntity* entity;
    std::vector<std::int32_t> edges = {};  // by their ids
  };
  struct EdgeUse {
    CKvEntity* segment;
    const CKvEntity* face;
  };
  using Name = std::vector<std::int32_t>;  // the codes of one of a cell's persistent names
  using Places = std::vector<std::size_t>;
  // Of one group. The maps give places in the two lists, so that no search walks these.
  struct Cells {
    std::vector<Face> faces;
    std::vector<EdgeUse> uses;
    std::unordered_map<std::int32_t, CKvEntity*> cellOfId;
    std::unordered_map<std::int32_t, Places> usesOfEdge;
    std::optional<std::map<Name, Places>> facesOfName;  // made on first use
  };

  Cells& CellsOf(const CKvGroup& group);
  void NoteFace(CKvFace& face, Cells& cells, FirstMeetings& met);
  // Its faces or segments, or the member itself.
  std::vector<CKvEntity*> CellsOfMember(CKvEntity& member, FirstMeetings& met);
  template <typename Entity>
  std::vector<Entity*> Keep(Members<Entity> members);
  const CKvEntity& FaceInSolid(const CKvEntity& face);
  std::vector<const CKvEntity*> FindFacesAt(const CKvEntity& edge);
  std::set<std::size_t> FindNamesakes(Cells& cells, const CKvEntity& face);
  void AddNamesakes(const CKvGroup& solid, const std::vector<const CKvEntity*>& faces);
  bool HaveSameName(const CKvEntity& first, const CKvEntity& second);
  const std::vector<Name>& NamesOf(const CKvEntity& cell);

  std::vector<const CKvGroup*> allSolids_;
  std::vector<const CKvGroup*> shown_;
  std::map<const CKvGroup*, Cells> cells_;
  std::unordered_map<std::int32_t, std::vector<Name>> names_;  // by cell
  std::vector<std::unique_ptr<CKvEntity>> kept_;               // the results and their owners
  std::vector<CKvEntity*> results_;
  std::unordered_set<std::int32_t> resultIndexes_;
};

}  // namespace norvlumo::tps
