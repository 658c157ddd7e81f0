// The containers of a part that hold what its entities wrote: geometry, graphic attributes, and the lists of
// shown entities and their features.
#include <vector>

#include "norvlumo/containers/document_containers.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/geometry/attribute_stream.h"
#include "norvlumo/part/geometry/geometry_stream.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/entity.h"

using norvlumo::AppendFrame;
using norvlumo::ByteBuffer;
using norvlumo::GeometryStream;
using norvlumo::kReferencePlanes;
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
  std::string features;
  for (const auto& [id, entity] : entities) features += entity->GetSpecIdText();
  const auto count = static_cast<std::uint32_t>(features.size() / 8);

  ByteBuffer stream;
  stream.U32(2).U32(0).U32(2);
  if (count == 0) {
    std::vector<std::uint8_t> bytes = stream.Take();
    bytes.resize(40);
    return bytes;
  }
  for (const std::int32_t value : {1, 15, 1, -1, 1, -1, 1, 2, 1, 10809}) stream.I32(value);
  stream.U32(count).Hex(features).U32(count);
  for (std::uint32_t i = 0; i < count; ++i) stream.U32(15);
  return stream.Take();
}
