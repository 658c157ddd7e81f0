// Cameras: named views, the view that a document opens with, those of scenes.
#pragma once

#include <string>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "norvlumo/session/vectors.h"
#include "tests/memory/choices.h"
#include "tests/memory/frame.h"

namespace norvlumo::memory {

inline KvWCamera AnyCamera(Choices& choices) {
  const Frame frame = Frame::Turned({}, choices.Real(0, 6), choices.Real(0, 6)).Rounded(choices.Number(3, 9));
  // Drawn ahead because param means something else for each type.
  const int type = choices.Number(KvW_PERSPECTIVE, KvW_PARALLEL);
  // A parallel camera's param is its zoom, 1/64 to 9/64, a perspective one's its angle, 5 to 40.
  // Sight and zenith are axes of one frame, so they are at right angles but for the rounding.
  return {.focus = choices.Real(1, 900),
          .param = type == KvW_PARALLEL ? choices.Real(1, 9) / 64 : choices.Real(5, 40),
          .type = type,
          .origin = {choices.Real(-99, 99), choices.Real(-99, 99), choices.Real(-99, 99)},
          .sight = frame.x,
          .zenith = frame.z};
}

inline void Compare(StoryTeller& story, const std::string& where, const KvWCamera& said,
                    const CKvNamedView* read) {
  story.Compare("camera: one", where, true, read != nullptr);
  if (read == nullptr) return;
  CKvNamedView::Triple origin{}, sight{}, zenith{};
  read->GetOrigin(origin);
  read->GetSight(sight);
  read->GetZenith(zenith);
  // The said axes were rounded, so they are made exact before they are compared with those read.
  // Sight goes in as u and zenith as v.
  const KvWPlane axes = WithExactAxes({said.origin, said.sight, said.zenith});
  story.Compare("camera: origin", where, said.origin, origin);
  story.Compare("camera: sight", where, axes.uVector, sight);
  story.Compare("camera: zenith", where, axes.vVector, zenith);
  std::int32_t type = -1;
  double focus = 0, param = 0;
  read->GetType(type);
  read->GetFocus(focus);
  // The said type picks the getter, not the one read; a wrong type shows in the comparison of
  // types below.
  said.type == KvW_PARALLEL ? read->GetZoom(param) : read->GetViewAngle(param);
  story.Compare("camera: type", where, said.type, type);
  story.Compare("camera: focus", where, said.focus, focus);
  story.Compare("camera: zoom or angle", where, said.param, param);
}

}  // namespace norvlumo::memory
