// The containers of a part that hold what its entities wrote: geometry, graphic attributes, and the lists of
// shown entities and their features.
#include <algorithm>
#include <array>
#include <map>
#include <vector>

#include "norvlumo/containers/document_containers.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/geometry/attribute_stream.h"
#include "norvlumo/part/geometry/geometry_stream.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/part/geometry/result_table.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/entity.h"

using norvlumo::AppendFrame;
using norvlumo::ByteBuffer;
using norvlumo::GeometryStream;
using namespace norvlumo::releases;
namespace part_containers = norvlumo::part_containers;

// Entities write their geometry in the order of a queue; the two group writers append a stream and
// its frame to the output, and the two builders return the bytes of theirs. ShownBodies is the one
// source for what is visible, so the streams agree as long as graphicAttributes and the entities
// stay unchanged in between. The geometry group takes counters, sum and stream as they stand, so
// the queue has to be worked off before it.
void CCatV5Part::WritePendingGeometry() {
  // The position is a member, so a later call goes on where this one stopped. The size is read
  // anew each round, so what is queued meanwhile is written too.
  for (; geometryWritten < geometryQueue.size(); ++geometryWritten) {
    if (CCatV5Entity* entity = GetEntity(geometryQueue[geometryWritten])) entity->WriteGeometry();
  }
}

std::vector<std::uint32_t> CCatV5Part::ShownBodies() const {
  std::vector<std::uint32_t> shown;
  for (const norvlumo::GraphicAttributes& feature : graphicAttributes) {
    const CCatV5Entity* entity = GetEntity(static_cast<int>(feature.body));
    // An id without an entity is treated as a default plane, and one switch of the part shows or
    // hides those.
    if (entity != nullptr ? entity->IsShown() : !defaultPlanesOff) shown.push_back(feature.body);
  }
  // The geometry stream wants rising ids, and the attributes need not be in that order.
  std::ranges::sort(shown);
  return shown;
}

void CCatV5Part::WriteGeometryGroup() {
  const std::vector<std::uint8_t> planes = norvlumo::ReferencePlaneGeometry(release);
  norvlumo::WordSum records;
  // The head is made before the records are moved, so size and sum must cover the same bytes in
  // the same order as they are appended below: planes, then the entities' records.
  records.Add(planes);
  records.Add(geometrySum);

  const std::uint32_t start = output.Size();
  const std::vector<std::uint32_t> shown = ShownBodies();
  // GeometryStream only views this text and the shown ids, so both need variables that last until
  // Around returns.
  const std::string model = identity.Take().Hex();
  const GeometryStream::Frame around = GeometryStream{.release = release,
                                                      .recordCount = counters.recordCount,
                                                      .lastRecordId = counters.nextRecordId - 1,
                                                      .identifier = model,
                                                      .savedAt = identity.SavedAt(),
                                                      .shownBodies = shown,
                                                      .axisSystems = axisSystems}
                                           .Around(records);
  output.Append(around.head);
  output.Append(planes);
  geometryStream.MoveTo(output);
  output.Append(around.end);
  output.NoteStream(identity.Of(part_containers::kGeometry).DataStreamName(), start);
  AppendFrame(*this, norvlumo::part_containers::kGeometry);
}

void CCatV5Part::WriteGraphicAttributeGroup() {
  const std::vector<std::uint32_t> shown = ShownBodies();
  const norvlumo::AttributeStream stream{release, identity.MadeAt(), graphicAttributes, shown};
  output.AppendStream(identity.Of(part_containers::kGraphicAttributes).DataStreamName(), stream.Compose());
  AppendFrame(*this, part_containers::kGraphicAttributes);
}

// Five lists of record ids. From V5R19 on the first has all; before, solids stand in the second, the others
// in the third.
std::vector<std::uint8_t> CCatV5Part::BuildSeeBodyStream() const {
  std::array<std::vector<std::uint32_t>, 5> lists;
  for (const std::uint32_t body : ShownBodies()) {
    const CCatV5Entity* entity = GetEntity(static_cast<int>(body));
    const bool isSolid = entity != nullptr && entity->Type() == norvlumo::EntityType::kSolidBody;
    // Before kR19 a solid 7 and a sheet 9 give the counts 0, 1, 1, 0, 0, with 7 and 9 each behind
    // its own; later the counts are 2, 0, 0, 0, 0.
    lists[release >= kR19 ? 0 : isSolid ? 1 : 2].push_back(body);
  }
  ByteBuffer stream;
  for (const std::vector<std::uint32_t>& list : lists) {
    stream.U32(static_cast<std::uint32_t>(list.size()));
    for (const std::uint32_t body : list) stream.U32(body);
  }
  return stream.Take();
}

std::vector<std::uint8_t> CCatV5Part::BuildBRepModeStream() const {
  using norvlumo::BodyKind;
  using norvlumo::EntityType;
  constexpr int kNone = -1;
  std::map<int, const norvlumo::Body*> holders;  // by the features in them
  for (const auto& [number, body] : bodies.All()) {
    // A feature listed by two bodies would go to the one visited last.
    for (const int member : body.members) holders[member] = &body;
  }
  const auto holderOf = [&](int feature) {
    const auto found = holders.find(feature);
    return found == holders.end() ? nullptr : found->second;
  };

  norvlumo::ResultTable table(release);
  const bool namesPart = release < kR11;  // as the father of sets, in place of a row of its own
  if (!namesPart) table.AddBody(norvlumo::kPartRoot, kNone, 0);
  for (const auto& [number, body] : bodies.All()) {
    const norvlumo::Body* father = holderOf(body.featureId);
    const int inPart = namesPart && !body.TakesSolids() ? norvlumo::kPartRoot : kNone;
    // A holder is the father in each release; the part can only become father of a body that no
    // other holds.
    table.AddBody(body.featureId, father == nullptr ? inPart : father->featureId, body.Result());
  }
  if (release >= kR14) {
    for (const int plane : norvlumo::kPlanes) table.Add(plane, kNone);
  }
  entities.ForEach([&](int, const CCatV5Entity& entity) {
    if (!entity.HasFeature()) return;
    const int feature = static_cast<int>(entity.SpecId());
    const norvlumo::Body* holder = holderOf(feature);
    if (holder != nullptr && holder->TakesSolids()) {
      // Members of a body that takes solids are added together with whether they are solids
      // themselves; the rest, also those in no body, get a plain row.
      table.AddToBody(feature, holder->featureId, entity.Type() == EntityType::kSolidBody,
                      holder->kind == BodyKind::kHybridBody);
    } else {
      table.Add(feature, holder == nullptr ? kNone : holder->featureId);
    }
  });
  return table.Compose(specStreams.main, norvlumo::kMainBody);
}
