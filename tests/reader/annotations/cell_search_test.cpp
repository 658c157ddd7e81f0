// What became of the cells of one solid in another, held against a comparison of each name with each.
#include "norvlumo/reader/annotations/geometry/cell_search.h"

#include <ranges>

#include "norvlumo/reader/naming/persistent_id.h"
#include "norvlumo/reader/topology/kv_loop.h"
#include "norvlumo/reader/topology/kv_solid.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

using CellIds = std::set<std::int32_t>;

// The slow but plain answer that the search is held against: it walks every solid of a group down
// to faces and loop segments and notes the names of each by cell id. It owns all entities it met,
// so the pointers in its cells are good only as long as it lives.
class NamedCells {
public:
  using Names = std::set<std::vector<std::int32_t>>;
  struct Cell {
    CKvEntity* entity = nullptr;
    std::vector<Names> faces;  // a face's own names, or those of the faces at an edge (four, say)

    // A face gets exactly one entry and an edge one for each segment noted under its id, so two or
    // more mean an edge.
    bool IsEdge() const { return faces.size() > 1; }
  };

  explicit NamedCells(const CKvGroup& group) {
    for (CKvEntity* member : Keep(group.GetMembers())) {
      const auto* solid = dynamic_cast<CKvSolid*>(member);
      if (solid == nullptr) continue;
      for (const CKvBody* body : Keep(solid->GetBodies()))
        for (const CKvSkin* skin : Keep(body->GetSkins()))
          for (CKvFace* face : Keep(skin->GetFaces())) Note(*face);
    }
  }

  // Those at which each of the cell's faces has a namesake; of an edge its first two faces count.
  CellIds Like(const Cell& cell) const {
    CellIds ids;
    for (const auto& [id, other] : cells) {
      // The names of all faces at the other cell go into one pool, so two faces of an edge may
      // find their namesakes in the same face there.
      Names there;
      for (const Names& names : other.faces) there.insert(names.begin(), names.end());
      const auto isThere = [&](const Names& names) {
        // One shared name is enough. A face without names finds nothing, so its cell has no
        // namesakes.
        return std::ranges::find_first_of(names, there) != names.end();
      };
      if (other.IsEdge() == cell.IsEdge() && std::ranges::all_of(cell.faces | std::views::take(2), isThere))
        ids.insert(id);
    }
    return ids;
  }

  std::map<std::int32_t, Cell> cells;

private:
  template <typename Entity>
  std::vector<Entity*> Keep(Members<Entity> members) {
    std::vector<Entity*> kept;
    for (auto& member : members) {
      kept.push_back(member.get());
      // The entity itself stays where it is when its owner moves, so the raw pointer taken just
      // before remains valid.
      kept_.push_back(std::move(member));
    }
    return kept;
  }

  void Note(CKvFace& face) {
    std::unique_ptr<CKvPersistentID> id;
    face.GetPersistentID(id);
    Names names;
    // Without a persistent id the names stay empty, but the face is noted all the same.
    for (std::int32_t i = 0; id && i < id->GetCount(); ++i) {
      if (std::span<const std::int32_t> codes; id->GetCodes(i, codes))
        names.emplace(codes.begin(), codes.end());
    }
    cells[face.GetId()] = {&face, {names}};
    for (const CKvLoop* loop : Keep(face.GetLoops())) {
      for (CKvCurveSegment* segment : Keep(loop->GetSegments())) {
        cells[segment->GetId()].entity = segment;
        // The segments of neighbouring faces meet under one id: each adds the names of its face,
        // while the entity is the one seen last.
        cells[segment->GetId()].faces.push_back(names);
      }
    }
  }

  std::vector<std::unique_ptr<CKvEntity>> kept_;
};

CellIds FoundBy(const tps::CellSearch& search) {
  CellIds ids;
  CKvObject* object = nullptr;
  for (std::int32_t i = 0; search.GetItem(i, object); ++i)
    ids.insert(static_cast<CKvEntity*>(object)->GetId());
  return ids;
}

const CKvEntity* GroupOf(const tps::CellSearch& search) {
  CKvObject* object = nullptr;
  // Nothing found gives null, which can't equal the expected solid and so fails the test.
  if (!search.GetItem(0, object)) return nullptr;
  const auto* entity = static_cast<const CKvEntity*>(object);
  while (entity->GetParent() != nullptr) entity = entity->GetParent();
  return entity;
}

TEST(CellSearch, FindsTheNamesakesOfCellsThatALaterSolidLacks) {
  NORVLUMO_NEED_SAMPLES();
  constexpr std::uintmax_t kLargestFile = 300'000;
  std::array<int, 2> followed{}, kept{};  // faces and edges
  for (const std::string& path : Samples(".CATPart")) {
    if (std::filesystem::file_size(path) > kLargestFile) continue;
    const auto part = CKvPartInside::Open(path, {}, DocumentKind::kPart, {.loadFeatures = 1});
    if (!part) continue;
    std::vector<CKvGroup*> solids = part->GetBodyGroups();
    std::erase_if(
        solids, [](const CKvGroup* group) { return !group || group->GetType() != entity_type::kSolidGroup; });
    if (solids.size() < 2) continue;

    const NamedCells earlier(*solids.front()), later(*solids.back());
    // Cells that live on under their id are tried once for faces and once for edges in each file;
    // cells that are gone are all tried.
    std::array<bool, 2> isKeptSeen{};
    for (const auto& [id, cell] : earlier.cells) {
      bool& isSeen = isKeptSeen[cell.IsEdge()];
      if (later.cells.contains(id) && isSeen) continue;
      tps::CellSearch search(*part);
      if (later.cells.contains(id)) {  // one of them will do
        isSeen = true;
        search.AddCell(*cell.entity, solids.back());
        // A cell that is still there must be found as itself alone, without its namesakes, and the
        // climb to its root must end in the later solid and not the earlier one.
        EXPECT_EQ(FoundBy(search), CellIds{id}) << path;
        EXPECT_EQ(GroupOf(search), solids.back()) << path << ", cell " << id;
        ++kept[cell.IsEdge()];
        continue;
      }
      search.AddCell(*cell.entity, solids.back());
      const CellIds expected = later.Like(cell);
      EXPECT_EQ(FoundBy(search), expected) << path << ", cell " << id;
      // An empty expectation is still compared, but only cells that have namesakes count as
      // followed.
      followed[cell.IsEdge()] += !expected.empty();
    }
  }
  // Without these counts the test would also pass if no sample had a cell of the kind in question.
  EXPECT_GT(followed[0], 0);
  EXPECT_GT(followed[1], 0);
  EXPECT_GT(kept[0], 0);
  EXPECT_GT(kept[1], 0);
  RecordProperty("faces", followed[0]);
  RecordProperty("edges", followed[1]);
}

}  // namespace
}  // namespace norvlumo::testing
