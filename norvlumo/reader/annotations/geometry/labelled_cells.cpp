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
    if (!name) continue;
    for (const std::int32_t tag : names.NamesOf(scope).FindMatchingTags(*name, false)) tags.insert(tag);
  }
  return tags;
}

// The faces on either side of an edge. Up to V5R23 each has an attribute of its own.
std::array<const Object*, 2> SidesOfEdge(const Object* label) {
  const auto both = Object::GetReferencedObjects(label, "_Supports");
  if (both.size() == 2) return {both[0], both[1]};
  return {Referenced(label, "_LeftSupport"), Referenced(label, "_RightSupport")};
}

// As many times as the faces use them.
std::multiset<std::int32_t> EdgesOf(const CellTags& faces, PartNaming& naming) {
  std::multiset<std::int32_t> edges;
  for (const std::int32_t face : faces) {
    const auto ofFace = naming.GetTopology().GetFaceEdges(face);
    edges.insert(ofFace.begin(), ofFace.end());
  }
  return edges;
}

CellTags EdgesBetween(const CellTags& left, const CellTags& right, PartNaming& naming) {
  CellTags edges;
  const std::multiset<std::int32_t> ofLeft = EdgesOf(left, naming), ofRight = EdgesOf(right, naming);
  for (const std::int32_t edge : ofLeft) {
    // A face that is closed around meets itself in the edge that it uses twice.
    if (left == right ? ofLeft.count(edge) > 1 : ofRight.contains(edge)) edges.insert(edge);
  }
  return edges;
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
  const auto tagsOf = [&](const Object* named) { return TagsOfLabel(named, *scope, naming.GetNames()); };
  const auto [left, right] = SidesOfEdge(label);
  const CellTags tags = left == nullptr ? tagsOf(label) : EdgesBetween(tagsOf(left), tagsOf(right), naming);

  std::vector<CKvEntity*> cells;
  for (const std::int32_t tag : tags) {
    CKvEntity* cell = part.Cells().FindCellByFirstMap(tag);
    if (cell == nullptr) cell = part.Cells().FindCellBySecondMap(tag);
    if (cell != nullptr) cells.push_back(cell);
  }
  return cells;
}

std::unique_ptr<CKvEntity> CreateLabelledCell(CKvPartInside& part, const Object* feature) {
  const std::vector<CKvEntity*> cells = FindLabelledCells(part, feature);
  if (cells.size() != 1) return nullptr;
  const CKvEntity& kept = *cells.front();
  if (const auto* loop = dynamic_cast<const CKvLoop*>(kept.GetParent()))
    return loop->GetSegment(static_cast<const CKvCurveSegment&>(kept).GetIndex());
  std::unique_ptr<CKvEntity> face = NewFace(kept.GetId(), kept.GetContext(), kept.GetParent());
  if (face) {
    face->SetShown(kept.IsShown());
    face->SetActivity(kept.GetActivity());
  }
  return face;
}

}  // namespace norvlumo::tps
