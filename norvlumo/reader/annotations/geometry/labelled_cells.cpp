/*
 * Finds the cells that a feature's label names within the result of its support. The names at the
 * label are matched to tags in the support's scope, and an edge is found as what the faces on its
 * two sides have in common. The tags from both ways go into one set, so a cell is looked up once.
 * The cells found are the part's own objects, from which a separate copy can be made when there is
 * just one.
 */
#include "norvlumo/reader/annotations/geometry/labelled_cells.h"

#include <array>
#include <set>

#include "norvlumo/reader/annotations/stored_data.h"
#include "norvlumo/reader/naming/part_naming.h"
#include "norvlumo/reader/part/part_inside.h"

namespace norvlumo::tps {
namespace {

using CellTags = std::set<std::int32_t>;

CellTags TagsOfLabel(const Object* label, const CKvMfBrpScope& scope, CellNames& names) {
  CellTags tags;
  for (const Object* location : Object::GetReferencedObjects(label, "_Support")) {
    const std::optional<NameId> name = names.NameOfSupport(location);
    // A location without a readable name is passed over, and the remaining ones still count.
    if (!name) continue;
    for (const std::int32_t tag : names.NamesOf(scope).FindMatchingTags(*name, false)) tags.insert(tag);
  }
  return tags;
}

CellTags EdgesOfFaces(const Object* label, const CKvMfBrpScope& scope, PartNaming& naming) {
  CellTags edges;
  for (const std::int32_t face : TagsOfLabel(label, scope, naming.GetNames())) {
    // This is the union over all faces of one side, since a name may match several faces.
    for (const std::int32_t edge : naming.GetTopology().GetFaceEdges(face)) edges.insert(edge);
  }
  return edges;
}

// Up to V5R23 each has an attribute of its own.
std::array<const Object*, 2> SidesOfEdge(const Object* label) {
  const auto both = Object::GetReferencedObjects(label, "_Supports");
  if (both.size() == 2) return {both[0], both[1]};
  return {Referenced(label, "_LeftSupport"), Referenced(label, "_RightSupport")};
}

}  // namespace

std::vector<CKvEntity*> FindLabelledCells(CKvPartInside& part, const Object* feature) {
  const Object* label = Referenced(feature, "Label");
  const Object* support = Referenced(feature, "Support");
  if (label == nullptr || support == nullptr) return {};
  const CKvMfBrpScope* scope = part.GetMfBrpBlock().GetScopeOfFeature(Object::GetSignedId(support), 0);
  if (scope == nullptr) return {};

  // A label names its cell itself, or an edge by the faces on either side.
  PartNaming& naming = part.GetPartNaming();
  CellTags tags = TagsOfLabel(label, *scope, naming.GetNames());
  const auto sides = SidesOfEdge(label);
  const CellTags left = EdgesOfFaces(sides[0], *scope, naming),
                 right = EdgesOfFaces(sides[1], *scope, naming);
  // The sets are sorted, as the algorithm needs. Left edges 11 and 14 with right edges 14 and 20
  // add tag 14; a side without faces adds nothing.
  std::ranges::set_intersection(left, right, std::inserter(tags, tags.end()));

  std::vector<CKvEntity*> cells;
  for (const std::int32_t tag : tags) {
    CKvEntity* cell = part.Cells().FindCellByFirstMap(tag);
    // The second map is asked only for a tag that the first does not know.
    if (cell == nullptr) cell = part.Cells().FindCellBySecondMap(tag);
    if (cell != nullptr) cells.push_back(cell);
  }
  return cells;
}

std::unique_ptr<CKvEntity> CreateLabelledCell(CKvPartInside& part, const Object* feature) {
  const std::vector<CKvEntity*> cells = FindLabelledCells(part, feature);
  if (cells.size() != 1) return nullptr;
  const CKvEntity& kept = *cells.front();
  std::unique_ptr<CKvEntity> cell;
  if (const auto* loop = dynamic_cast<const CKvLoop*>(kept.GetParent())) {
    // Cells under a loop are taken to be its segments, so the index suffices to get a new object
    // from the loop. Anything else is rebuilt as a face.
    cell = loop->GetSegment(static_cast<const CKvCurveSegment&>(kept).GetIndex());
  } else {
    cell = NewFace(kept.GetId(), kept.GetContext(), kept.GetParent());
  }
  if (cell) {
    // The new object takes over the display state and activity of the part's cell, so that both
    // answer alike.
    cell->SetShown(kept.IsShown());
    cell->SetActivity(kept.GetActivity());
  }
  return cell;
}

}  // namespace norvlumo::tps
