/*
 * Completes a host's camera, writes it to the stream of the part's views and keeps its origin and
 * two directions as a plane for captures. The number that the writing returns is kept with that
 * plane.
 */
#include "norvlumo/part/named_view.h"

#include <utility>

#include "norvlumo/containers/camera_records.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/vectors.h"

namespace cameras = norvlumo::cameras;

int CNamedView::Create(const KvWPartNamedView& view) {
  norvlumo::SpecStream& stream = part_.specStreams.partViews;
  // exchange returns the old flag and sets it, so the stream is begun only before the first view.
  if (!std::exchange(part_.content.partNamedViews, true)) cameras::BeginStream(part_, stream);
  // Logs the view as the host gave it, before the camera is completed.
  if (part_.IsJournalOn()) part_.LogPartNamedView(view, -1);

  const KvWCamera camera = cameras::Completed(view.camera);
  const int number =
      cameras::Write(part_, stream, {.name = cameras::TakeViewName(part_, view.name), .view = camera});
  // Captures take its plane.
  part_.namedViews.push_back({camera.origin,
                              norvlumo::DirectionOf(norvlumo::Cross(camera.sight, camera.zenith)),
                              norvlumo::DirectionOf(camera.zenith), number});
  // Counted after the view was added, so the first one gets 1.
  return static_cast<int>(part_.namedViews.size());
}
