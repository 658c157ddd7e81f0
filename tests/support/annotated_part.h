// A part with annotations of every kind that the writer has: free ones, some on a box, and a capture.
#pragma once

#include <string>

#include "norvlumo/format/release.h"

#include "tests/support/made_annotations.h"
#include "tests/support/running_session.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {

inline constexpr std::size_t kAnnotationsOfPart = 8;

// The session is made first and therefore ends last, after the host and the hooks that work with
// its module.
inline void WriteAnnotatedPart(const std::string& path, Release release) {
  const RunningSession session;
  CCatV5Module& module = session.Module();
  KvWBodyProp body;
  body.bodyType = 0;
  module.InitializeCATPart(&body, KvWV5Rx(IndexOf(release)), false);
  const int document = module.CreateV5File(path.c_str(), false);
  // Takes a copy, so that the call gets the address of an object of its own, and hands on what
  // SetAnnotation returns.
  const auto give = [](auto& receiver, auto annotation) { return receiver.SetAnnotation(&annotation); };

  KvWDrwText text = MakeText();
  SetLeaders(text.viewSet, LeaderTree());
  give(module, text);
  give(module, MakeFlagNote());
  give(module, MakeNoa());
  give(module, MakeRoughness());
  int shown = 0;
  // The hooks run while the box is built and fill in shown by reference; the capture below
  // therefore has to come after the solid, or it would be given 0.
  const CellHooks hooks{.onFace =
                            [&](CKvWFace& face, int position) {
                              if (position != 0) return;
                              shown = give(face, MakeDatum());
                              // Looks the datum up by the label that MakeDatum gives by default,
                              // so the datum has to be set first.
                              give(face, MakeSemanticTarget(module.GetDatumElementID("A")));
                            },
                        .onEdge =
                            [&](CKvWEdgeCurve& edge, int from, int to) {
                              if (from == 0 && to == 1) give(edge, MakeTolerance());
                            }};
  const ShapeHost host;
  host.Solid(host.Shell(host.Faces(Box(), hooks)));
  const KvWCapture capture;
  module.UpdateCaptureWithAnnotations(module.CreateCapture(&capture), 1, &shown);
  module.CloseV5File(document);
}

}  // namespace norvlumo::testing
