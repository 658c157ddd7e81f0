// The containers of a part that hold what its entities wrote: geometry, graphic attributes, and the lists of
// shown entities and their features.
#include <vector>

#include "norvlumo/containers/container_frame.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/geometry_stream.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/part/reference_planes.h"
#include "norvlumo/session/entity.h"

using norvlumo::ByRelease;
using norvlumo::ByteBuffer;
using norvlumo::ContainerFrame;
using norvlumo::DataStreamName;
using norvlumo::GeometryStream;
using norvlumo::kReferencePlanes;
using norvlumo::OutputFile;
namespace part_containers = norvlumo::part_containers;

namespace {

// Bytes of the part "CATMFBRP" behind its nodes: a table of attributes, which is empty. From release index 10
// on its head is longer, and filled with zeros.
constexpr ByRelease<std::uint16_t> kAttributeTableSize{{0, 10}, {10, 39}, {11, 43}, {13, 47}, {14, 76}};

// Notes the container's data, which ends here, and appends the streams that close the container.
void CloseContainer(OutputFile& output, std::uint32_t dataStart, const ContainerFrame& frame) {
  output.NoteStream(DataStreamName(frame.identifier), dataStart);
  norvlumo::AppendStreams(output, frame.Streams());
}

}  // namespace

void CCatV5Part::WritePendingGeometry() {
  // The size is read again on each turn, so what an entity queues while it writes is reached as
  // well. geometryWritten outlives the call, and a later call goes on from there.
  for (; geometryWritten < geometryQueue.size(); ++geometryWritten) {
    // An id without an entity is passed over, but still counts as written.
    if (CCatV5Entity* entity = GetEntity(geometryQueue[geometryWritten])) entity->WriteGeometry();
  }
}

// One set of attributes ends up in two places of the container, so its halves are gathered in two
// streams. Both are appended in the same order here, and the count goes into the head of the
// container.
void CCatV5Part::WriteAttributes(const norvlumo::GraphicAttributes& attributes) {
  ByteBuffer scopes, nodes;
  attributes.AppendTo(releaseIndex, scopes, nodes);
  attributeHeaders.Append(scopes.Bytes());
  attributeCells.Append(nodes.Bytes());
  ++counters.attributeRecordCount;
}

void CCatV5Part::WriteGeometryGroup() {
  // Built before anything is written, because the frame around the geometry needs its size.
  const std::vector<std::uint8_t> planes = norvlumo::ReferencePlaneGeometry(releaseIndex);
  std::vector<std::uint32_t> planeBodies;
  for (const norvlumo::ReferencePlane& plane : kReferencePlanes) planeBodies.push_back(plane.body);

  // Taken before the head, so that the container's data includes it.
  const std::uint32_t start = output.Size();
  // The counters begin at 99 records and id 115, which leaves room for the planes' 3 × 33 records;
  // the count therefore needs no addition here. The size given to Around() is that of the planes
  // and the entities' records together, just what is appended between head and end.
  const GeometryStream::Frame around =
      GeometryStream{.releaseIndex = releaseIndex,
                     .recordCount = counters.recordCount,
                     .lastRecordId = counters.nextRecordId - 1,
                     .identifier = part_containers::kGeometry.identifier,
                     .planes = planeBodies,
                     .axisSystems = axisSystems}
          .Around(static_cast<std::uint32_t>(planes.size()) + geometryStream.Size());
  output.Append(around.head);
  output.Append(planes);
  geometryStream.MoveTo(output);
  output.Append(around.end);
  CloseContainer(
      output, start,
      {.container = part_containers::kGeometry, .number = 19, .identifierInOnePiece = releaseIndex >= 10});
}

// The order is: head, scopes of the planes, scopes of the entities, number of entries, nodes of
// the planes, nodes of the entities, attribute table. The planes come first in both halves, so
// that scopes and nodes keep the same order.
void CCatV5Part::WriteGraphicAttributeGroup() {
  ByteBuffer head, planeNodes;
  head.U8(ByRelease<std::uint8_t>{{0, 10}, {10, 12}, {11, 13}, {14, 15}}[releaseIndex]);
  head.U8(0).U8(1).U32(0);
  // WriteAttributes does not count the planes, so they are added here.
  head.U32(counters.attributeRecordCount + static_cast<std::uint32_t>(kReferencePlanes.size()));
  // Fills both buffers at once; the nodes wait in planeNodes until the entities' scopes are
  // written.
  norvlumo::AppendReferencePlaneAttributes(releaseIndex, head, planeNodes);

  const std::uint32_t start = output.Size();
  output.Append(head.Bytes());
  attributeHeaders.MoveTo(output);
  output.Append(ByteBuffer().U32(counters.attributeEntryCount).Raw(planeNodes.Bytes()).Bytes());
  attributeCells.MoveTo(output);

  ByteBuffer table;
  const std::uint16_t size = kAttributeTableSize[releaseIndex];
  // A table of 39 bytes begins with 29, and one of 10 bytes with 0.
  table.U32(size - 10u);
  std::vector<std::uint8_t> bytes = table.Take();
  // Fills the rest behind the first four bytes with zeros.
  bytes.resize(size);
  output.Append(bytes);
  CloseContainer(output, start,
                 {.container = part_containers::kGraphicAttributes,
                  .number = 22,
                  .identifierInOnePiece = releaseIndex >= 10,
                  .format = releaseIndex >= 14 ? norvlumo::PropertyWriter::kOlderFormat
                                               : norvlumo::PropertyWriter::kFormat});
}

std::vector<std::uint8_t> CCatV5Part::BuildSeeBodyStream() const {
  std::string shown;
  // With the default planes off their bodies are only missing from this list; WriteGeometryGroup
  // writes their geometry all the same.
  if (!defaultPlanesOff) {
    for (const norvlumo::ReferencePlane& plane : kReferencePlanes)
      norvlumo::AppendHexNumber(shown, plane.body);
  }
  for (const auto& [id, entity] : entities) {
    if (entity->IsShown()) shown += entity->GetGeometryIdText();
  }
  ByteBuffer stream;
  // An id takes eight hex digits, so a text of 48 digits is written as a count of 6 and 24 bytes.
  stream.U32(0).U32(0).U32(static_cast<std::uint32_t>(shown.size() / 8)).Hex(shown);
  return stream.Take();
}

std::vector<std::uint8_t> CCatV5Part::BuildBRepModeStream() const {
  std::string features;
  // Joined as hex text like the shown entities, eight digits to an id; an entity whose text is
  // empty adds nothing to the count.
  for (const auto& [id, entity] : entities) features += entity->GetSpecIdText();
  const auto count = static_cast<std::uint32_t>(features.size() / 8);

  ByteBuffer stream;
  stream.U32(2).U32(0).U32(2);
  // Without features the twelve bytes written so far are filled up with zeros to 40, and neither
  // the fixed values nor the lists follow.
  if (count == 0) {
    std::vector<std::uint8_t> bytes = stream.Take();
    bytes.resize(40);
    return bytes;
  }
  for (const std::int32_t value : {1, 15, 1, -1, 1, -1, 1, 2, 1, 10809}) stream.I32(value);
  stream.U32(count).Hex(features).U32(count);
  // A second list beside the features, with one value for each, so it has to have the same count.
  for (std::uint32_t i = 0; i < count; ++i) stream.U32(15);
  return stream.Take();
}

// A tessellated copy of the part stands here, or zeros in the place of one.
void CCatV5Part::WriteVisualisationGroup() {
  constexpr std::size_t kWithoutTessellation = 4096;
  const std::uint32_t start = output.Size();
  // The size is fixed and does not depend on what the part contains.
  output.Append(std::vector<std::uint8_t>(kWithoutTessellation));
  CloseContainer(output, start,
                 {.container = part_containers::kVisualisation,
                  .number = 35,
                  .identifierInOnePiece = releaseIndex >= 10,
                  .identifier = cgrContainer.hex});
}
