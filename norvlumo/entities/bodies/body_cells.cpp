#include "norvlumo/entities/bodies/body_cells.h"

#include <algorithm>
#include <set>
#include <utility>

#include "norvlumo/annotations/part_annotations.h"
#include "norvlumo/entities/bodies/cell_references.h"
#include "norvlumo/entities/surfaces/surface.h"
#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/entities/topology/edge_form.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

// The labels of the faces that use each edge, by rising id and label. A face can use one twice.
std::vector<std::pair<std::uint32_t, std::uint32_t>> FacesByEdge(const CCatV5Part& part,
                                                                 std::span<const BodyCells::Face> faces) {
  std::vector<std::pair<std::uint32_t, std::uint32_t>> uses;
  for (const BodyCells::Face& face : faces) {
    for (const std::uint32_t loop : Find<CFace>(part, face.id)->Record().loops) {
      for (const LoopRecord::Use& use : Find<CLoop>(part, loop)->Record().uses)
        uses.emplace_back(use.edge, face.label);
    }
  }
  std::ranges::sort(uses);
  return uses;
}

void Publish(CCatV5Part& part, CellAttributes& attributes, ElementReference cell) {
  if (attributes.publication == nullptr) return;
  cell.name = *std::exchange(attributes.publication, nullptr);
  part.Publish(std::move(cell));
}

// Note object attributes alone give a body no list.
bool HasListedAnnotation(const CellAttributes& given) {
  return std::ranges::any_of(given.annotations, [](const FiledAnnotation& filed) {
    return !std::holds_alternative<KvWDrwNoteObjectAttribute>(filed.value);
  });
}

GraphicStyle StyleOf(const CellAttributes& given) {
  GraphicStyle style{.color = given.color};
  if (given.transparency) style.opacity = kOpaque - *given.transparency;
  return style;
}
bool HasStyle(const CellAttributes& given) { return !StyleOf(given).IsEmpty(); }

AnnotatedGeometry GeometryOf(const CCatV5Part& part, const BodyCells::Face& face) {
  const SurfaceEntity& surface = *Find<SurfaceEntity>(part, Find<CFace>(part, face.id)->Record().surface);
  AnnotatedGeometry geometry{.type = EntityType::kFace, .anchors = {.axes = surface.FaceAxes()}};
  const auto& [origin, direction] = surface.Axis();
  if (IsZero(direction)) return geometry;
  geometry.type = surface.Type();
  const AnnotationAnchors::Anchor center{origin, {}}, axis{origin, DirectionOf(direction)};
  AnnotationAnchors& anchors = geometry.anchors;
  if (geometry.type == EntityType::kPlanarSurface) {
    anchors.plane = axis;
  } else {
    if (geometry.type != EntityType::kCylindricalSurface) anchors.point = center;
    if (geometry.type != EntityType::kSphericalSurface) anchors.line = axis;
  }
  return geometry;
}

AnnotatedGeometry GeometryOf(const CCatV5Part& part, const BodyCells::Edge& cell) {
  const EdgeInSpace edge = InSpace(part, cell.id);
  const EdgeForm form = FormOf(edge);
  const KvWVector start = edge.At(0), pointOfAxes = edge.At(kAxesOfCurve);
  switch (form.kind) {
    case EdgeForm::kLine:
      return {
          .type = EntityType::kLine,
          .anchors = AnchorsOfLine({start, DirectionOf(Sum(edge.At(1), Scaled(start, -1)))}, pointOfAxes)};
    case EdgeForm::kCircle:
      return {.type = EntityType::kCircle, .anchors = AnchorsOfCircle({form.center, form.axis}, pointOfAxes)};
    default:
      return {.type = EntityType::kEdge};
  }
}

// The turns of the seven kinds: all datums come before the targets that establish them.
constexpr int kTurnsOfFaces[] = {0, 1, 2, 3, 4, 11, 13};
constexpr int kTurnsOfEdges[] = {5, 6, 7, 8, 9, 10, 12};

}  // namespace

BodyCells BodyCells::OfShells(const CCatV5Part& part, std::span<const std::uint32_t> shells, bool isSolid) {
  std::vector<std::uint32_t> ids;
  for (const std::uint32_t shell : shells) {
    const std::vector<std::uint32_t>& ofShell = Find<CShell>(part, shell)->Record().faces;
    ids.insert(ids.end(), ofShell.begin(), ofShell.end());
  }
  std::ranges::sort(ids);
  ids.erase(std::unique(ids.begin(), ids.end()), ids.end());

  BodyCells cells{.isSolid = isSolid};
  std::uint32_t label = 0;
  for (const std::uint32_t id : ids) cells.faces.push_back({id, ++label, Find<CFace>(part, id)->attributes});
  for (const auto& [id, face] : FacesByEdge(part, cells.faces)) {
    if (cells.edges.empty() || cells.edges.back().id != id) {
      cells.edges.push_back({id, 0, {face, 0}, Find<CEdge>(part, id)->attributes});
    } else if (std::array<std::uint32_t, 2>& both = cells.edges.back().faces; both[1] <= both[0]) {
      both[1] = face;
    }
  }
  std::ranges::stable_sort(cells.edges, {}, [](const Edge& edge) { return edge.faces[0]; });
  for (Edge& edge : cells.edges) {
    if (cells.IsBorder(edge)) edge.label = ++label;
  }
  if (!isSolid && cells.faces.size() == 1) cells.faces.front().label = 0;
  return cells;
}

std::vector<AttributeCell> BodyCells::Named() const {
  std::vector<AttributeCell> cells;
  auto edge = edges.begin();
  std::uint32_t number = 0;
  for (const Face& face : faces) {
    cells.push_back({face.id, face.label, face.isHeld});
    ++number;
    for (; edge != edges.end() && edge->faces[0] == number; ++edge) {
      if (IsBorder(*edge)) cells.push_back({edge->id, edge->label});
    }
  }
  return cells;
}

bool BodyCells::NeedFeatures(Release release) const {
  const bool listsComponents = release < kFirstWithSurfaceSet;
  const auto ofFace = [&](const Face& face) {
    return HasStyle(*face.attributes) || (listsComponents && HasListedAnnotation(*face.attributes));
  };
  // A colour that was given while an edge curve was the last element has no effect.
  const auto ofEdge = [&](const Edge& edge) {
    return listsComponents && std::ranges::any_of(edge.attributes, [](const auto& given) {
             return HasListedAnnotation(*given);
           });
  };
  return std::ranges::any_of(faces, ofFace) || std::ranges::any_of(edges, ofEdge);
}

void BodyCells::AddTopologyGroups(CCatV5Part& part, int body) {
  for (const Face& face : faces) {
    const ElementReference cell{.kind = ElementReference::kFace, .featureId = body, .firstLabel = face.label};
    for (const int set : face.attributes->selectionSets) part.AddSelectionSetMember(set, cell);
    Publish(part, *face.attributes, cell);
  }
  for (const Edge& edge : edges) {
    if (edge.attributes.empty()) continue;
    const bool isBorder = IsBorder(edge);
    const ElementReference cell{.kind = isBorder ? ElementReference::kBorder : ElementReference::kInnerEdge,
                                .featureId = body,
                                .firstLabel = isBorder ? edge.label : edge.faces[0],
                                .secondLabel = isBorder ? 0 : edge.faces[1]};
    std::set<int> sets;
    for (const auto& given : edge.attributes) {
      sets.insert(given->selectionSets.begin(), given->selectionSets.end());
      Publish(part, *given, cell);
    }
    for (const int set : sets) part.AddSelectionSetMember(set, cell);
  }

  // Faces with a colour come before those that are only transparent.
  for (const bool hasColor : {true, false}) {
    for (Face& face : faces) {
      const CellAttributes& given = *face.attributes;
      if (given.color.has_value() != hasColor || !HasStyle(given)) continue;
      part.entityLiterals.emplace(body, AddColoredFace(part, body, face.label, StyleOf(given)));
      face.isHeld = true;
    }
  }
  AddAnnotations(part, body);
}

void BodyCells::AddAnnotations(CCatV5Part& part, int body) const {
  struct Waiting {
    int turn;
    FiledAnnotation* filed;
    const Face* face;
    const Edge* edge;
  };
  std::vector<Waiting> waiting;
  for (const Face& face : faces) {
    for (FiledAnnotation& filed : face.attributes->annotations) {
      waiting.push_back({kTurnsOfFaces[filed.value.index()], &filed, &face, nullptr});
    }
  }
  for (const Edge& edge : edges) {
    for (const auto& given : edge.attributes) {
      for (FiledAnnotation& filed : given->annotations)
        waiting.push_back({kTurnsOfEdges[filed.value.index()], &filed, nullptr, &edge});
    }
  }
  if (waiting.empty()) return;
  std::ranges::stable_sort(waiting, {}, &Waiting::turn);

  PrepareSurfaces(part);
  const bool isListed = part.release < kFirstWithSurfaceSet && NeedFeatures(part.release);
  for (const auto& [turn, filed, face, edge] : waiting) {
    const int cell = face != nullptr   ? AddAnnotatedFace(part, body, isSolid, face->label)
                     : IsBorder(*edge) ? AddAnnotatedBorder(part, body, edge->label)
                                       : AddAnnotatedInnerEdge(part, body, edge->faces);
    AnnotatedGeometry geometry = face != nullptr ? GeometryOf(part, *face) : GeometryOf(part, *edge);
    geometry.feature = body;
    geometry.cellFeature = cell;
    const int component = WriteFiledAnnotation(part, *filed, geometry);
    if (isListed) part.entityLiterals.emplace(body, component);
  }
}

void BodyCells::LeaveAttributes(CCatV5Part& part, bool isVolume) const {
  const auto leave = [&](CellAttributes& given) {
    if (!isVolume) {
      given = {.color = given.color, .transparency = given.transparency};
    } else if (given.publication != nullptr) {
      given.publication = std::make_shared<const std::string>(*given.publication);
    }
  };
  for (const Face& face : faces) {
    if (HasStyle(*face.attributes)) part.shellBuild->visual.faceStyles[face.id] = StyleOf(*face.attributes);
    leave(*face.attributes);
  }
  for (const Edge& edge : edges) {
    for (const auto& given : edge.attributes) leave(*given);
    if (!isVolume) continue;
    // The next body may have a shell of its own.
    const CEdge& cell = *Find<CEdge>(part, edge.id);
    Find<CEdgeCurve>(part, cell.Record().curve)->GiveBackMadeAgain(cell.madeAgain);
  }
}

}  // namespace norvlumo
