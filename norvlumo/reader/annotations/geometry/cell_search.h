// An annotated cell belongs to the state of the part at which it was annotated. This finds what became of it
// in the bodies that the part shows, and is the collection of what it found.
#pragma once

#include <map>
#include <unordered_map>
#include <unordered_set>

#include "norvlumo/reader/brep/topology/kv_group.h"
#include "norvlumo/reader/core/base/object_collection.h"
#include "norvlumo/reader/part/part_inside.h"

namespace norvlumo::tps {

class CellSearch final : public CKvObjectCollection {
public:
  explicit CellSearch(CKvPartInside& part);

  // False for null.
  bool Add(CKvEntity* entity);
  // A face or segment itself where it is shown, else the cells of its name; in the one solid if it is given.
  void AddCell(CKvEntity& cell, const CKvGroup* solid);
  // Likewise all cells of a group, and these themselves when none is left. False for a damaged group.
  bool AddMembers(const CKvGroup& group, const CKvGroup* solid, bool takesAll);
  bool IsShownGroup(const CKvEntity& group) const;

  bool GetCount(std::int32_t& count) const override;
  bool GetItem(std::int32_t index, CKvObject*& object) const override;
  bool CopyItems(CKvObject** objects) const override;

private:
  struct Cells {
    std::vector<CKvEntity*> faces;
    std::vector<std::pair<CKvEntity*, const CKvEntity*>> edges;  // each use, with its face
    std::unordered_set<std::int32_t> indexes;
  };

  const Cells& CellsOf(const CKvGroup& group);
  // Its faces or segments, or the member itself.
  std::vector<CKvEntity*> CellsOfMember(CKvEntity& member);
  template <typename Entity>
  std::vector<Entity*> Keep(Members<Entity> members);
  std::vector<const CKvEntity*> FindFacesAt(const CKvEntity& edge);
  void AddNamesakes(const CKvGroup& solid, const std::vector<const CKvEntity*>& faces);
  bool HaveSameName(const CKvEntity& first, const CKvEntity& second);
  const CKvPersistentID* NameOf(const CKvEntity& cell);

  std::vector<const CKvGroup*> allSolids_;
  std::vector<const CKvGroup*> shown_;
  std::map<const CKvGroup*, Cells> cells_;
  std::unordered_map<std::int32_t, std::unique_ptr<CKvPersistentID>> names_;
  std::vector<std::unique_ptr<CKvEntity>> kept_;  // the results and their owners
  std::vector<CKvEntity*> results_;
  std::unordered_set<std::int32_t> resultIndexes_;
};

}  // namespace norvlumo::tps
