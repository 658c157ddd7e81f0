// The containers of a part that hold what its entities wrote: geometry, graphic attributes, and the lists of
// shown entities and their features.
#include <map>
#include <vector>

#include "norvlumo/containers/document_containers.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/geometry/attribute_stream.h"
#include "norvlumo/part/geometry/geometry_stream.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/part/geometry/result_table.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/entity.h"

using norvlumo::AppendFrame;
using norvlumo::ByteBuffer;
using norvlumo::GeometryStream;
using norvlumo::kReferencePlanes;
using namespace norvlumo::releases;
namespace part_containers = norvlumo::part_containers;

void CCatV5Part::WritePendingGeometry() {
  for (; geometryWritten < geometryQueue.size(); ++geometryWritten) {
    if (CCatV5Entity* entity = GetEntity(geometryQueue[geometryWritten])) entity->WriteGeometry();
  }
}

void CCatV5Part::WriteAttributes(const norvlumo::GraphicAttributes& attributes) {
  ByteBuffer scopes, nodes;
  attributes.AppendTo(release, scopes, nodes);
  attributeHeaders.Append(scopes.Bytes());
  attributeCells.Append(nodes.Bytes());
  ++counters.attributeRecordCount;
}

void CCatV5Part::WriteGeometryGroup() {
  const std::vector<std::uint8_t> planes = norvlumo::ReferencePlaneGeometry(release);
  std::vector<std::uint32_t> planeBodies;
  for (const norvlumo::ReferencePlane& plane : kReferencePlanes) planeBodies.push_back(plane.body);

  const std::uint32_t start = output.Size();
  const GeometryStream::Frame around =
      GeometryStream{.release = release,
                     .recordCount = counters.recordCount,
                     .lastRecordId = counters.nextRecordId - 1,
                     .identifier = identity.Of(part_containers::kGeometry).hex,
                     .savedAt = identity.SavedAt(),
                     .planes = planeBodies,
                     .axisSystems = axisSystems}
          .Around(static_cast<std::uint32_t>(planes.size()) + geometryStream.Size());
  output.Append(around.head);
  output.Append(planes);
  geometryStream.MoveTo(output);
  output.Append(around.end);
  output.NoteStream(identity.Of(part_containers::kGeometry).DataStreamName(), start);
  AppendFrame(*this, norvlumo::part_containers::kGeometry);
}

void CCatV5Part::WriteGraphicAttributeGroup() {
  ByteBuffer planeScopes, planeNodes;
  norvlumo::AppendReferencePlaneAttributes(release, planeScopes, planeNodes);
  const auto scopeCount = static_cast<std::uint32_t>(kReferencePlanes.size() + counters.attributeRecordCount);

  const std::uint32_t start = output.Size();
  output.Append(norvlumo::AttributeStreamHead(release, scopeCount));
  output.Append(planeScopes.Bytes());
  attributeHeaders.MoveTo(output);
  output.Append(ByteBuffer().U32(counters.attributeEntryCount).Raw(planeNodes.Bytes()).Bytes());
  attributeCells.MoveTo(output);
  output.Append(norvlumo::AttributeStreamEnd(release, counters.nextAttributeId));
  output.NoteStream(identity.Of(part_containers::kGraphicAttributes).DataStreamName(), start);
  AppendFrame(*this, norvlumo::part_containers::kGraphicAttributes);
}

std::vector<std::uint8_t> CCatV5Part::BuildSeeBodyStream() const {
  std::string shown;
  if (!defaultPlanesOff) {
    for (const norvlumo::ReferencePlane& plane : kReferencePlanes) {
      norvlumo::AppendHexNumber(shown, plane.body);
    }
  }
  for (const auto& [id, entity] : entities) {
    if (entity->IsShown()) shown += entity->GetGeometryIdText();
  }
  ByteBuffer stream;
  stream.U32(0).U32(0).U32(static_cast<std::uint32_t>(shown.size() / 8)).Hex(shown).U32(0).U32(0);
  return stream.Take();
}

std::vector<std::uint8_t> CCatV5Part::BuildBRepModeStream() const {
  using norvlumo::BodyKind;
  using norvlumo::EntityType;
  constexpr int kNone = -1;
  std::map<int, const norvlumo::Body*> holders;  // by the features in them
  for (const auto& [number, body] : bodies.All()) {
    for (const int member : body.members) holders[member] = &body;
  }
  const auto holderOf = [&](int feature) {
    const auto found = holders.find(feature);
    return found == holders.end() ? nullptr : found->second;
  };

  norvlumo::ResultTable table(release);
  table.AddBody(norvlumo::kPartRoot, kNone);
  for (const auto& [number, body] : bodies.All()) {
    const norvlumo::Body* father = holderOf(body.featureId);
    table.AddBody(body.featureId, father == nullptr ? kNone : father->featureId);
  }
  if (release >= kR14) {
    for (const int plane : norvlumo::kPlanes) table.Add(plane, kNone);
  }
  for (const auto& [id, entity] : entities) {
    if (!entity->HasFeature()) continue;
    const int feature = static_cast<int>(entity->SpecId());
    const norvlumo::Body* holder = holderOf(feature);
    if (holder != nullptr && holder->TakesSolids()) {
      table.AddToBody(feature, holder->featureId, entity->Type() == EntityType::kSolidBody,
                      holder->kind == BodyKind::kHybridBody);
    } else {
      table.Add(feature, holder == nullptr ? kNone : holder->featureId);
    }
  }
  return table.Compose(specStreams.main, norvlumo::kMainBody);
}
