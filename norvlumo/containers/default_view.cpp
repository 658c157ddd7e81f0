#include "norvlumo/containers/default_view.h"

#include "norvlumo/containers/camera_records.h"

namespace cameras = norvlumo::cameras;

int CDefaultNamedView::Create(const KvWCamera& camera) {
  document_.content.defaultCamera = true;
  return Write(camera);
}

void CDefaultNamedView::CreateForScenes() {
  Write({.type = KvW_PARALLEL,
         .origin = {411.50174, 183.945389, 216.403366},
         .sight = {-0.823003, -0.367891, -0.432807},
         .zenith = {-0.394435, -0.178172, 0.901485}});
}

// A document opens with one camera: the last that its host gave.
int CDefaultNamedView::Write(const KvWCamera& camera) {
  norvlumo::SpecStream& stream = document_.specStreams.defaultView;
  stream = {};
  cameras::BeginStream(document_, stream);
  return cameras::Write(document_, stream,
                        {.name = "* Document Default Camera", .view = camera, .isDefault = true});
}
