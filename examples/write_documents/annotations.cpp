// 3D annotations of a part or product, and of geometry.
#include <type_traits>

#include "host.h"

namespace {

// In the xy plane, with a leader to its origin. A roughness symbol has none, and stands at the place where
// the leaders of others end.
template <typename Annotation>
Annotation At(double x, double y) {
  Annotation annotation;
  KvWViewSet& view = annotation.viewSet;
  view.viewPlane = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}};
  double* place = std::is_same_v<Annotation, KvWDrwRoughness> ? view.leaderPos : view.annotPos;
  place[0] = x;
  place[1] = y;
  annotation.textProperties.fontSize = 3.5;
  return annotation;
}

// The annotation owns the array and its texts.
void SetText(KvWText*& texts, int& count, const char* text) {
  texts = new KvWText[]{{false, norvlumo::CopyText(text)}};
  count = 1;
}

}  // namespace

void AddAnnotations() {
  auto text = At<KvWDrwText>(20, 30);
  SetText(text.texts, text.textCount, "Break all edges\nDo not paint");
  Check(Module().SetAnnotation(&text), "a text");

  auto note = At<KvWDrwFlagNote>(20, 50);
  SetText(note.nameTexts, note.nameCount, "Assembly");
  note.links[note.linkCount++] = norvlumo::CopyText("manual.pdf");
  Check(Module().SetAnnotation(&note), "a flag note");

  auto roughness = At<KvWDrwRoughness>(0, 0);
  SetText(roughness.fieldTexts[0], roughness.fieldCounts[0], "Ra 3.2");
  Check(Module().SetAnnotation(&roughness), "a roughness symbol");
}

// Other curves and faces take annotations as the point does.
void AddAnnotatedGeometry() {
  CKvWLine3D axis;
  Check(axis.CreateEntity({0, 0, 0}, {100, 0, 0}, "Axis"), "a line");
  auto datum = At<KvWDrwDatumElement>(50, -20);
  datum.label = norvlumo::CopyText("A");
  const int datumNumber = Check(axis.SetAnnotation(&datum), "a datum");

  CKvWPoint3D rest;
  Check(rest.CreateEntity({80, 0, 0}, "Rest"), "a point");
  auto target = At<KvWDrwDatumTarget>(80, -20);
  target.label = norvlumo::CopyText("A1");
  target.targetType = 1;
  target.semantic = {.datumId = Check(Module().GetDatumElementID("A"), "the datum's id"),
                     .targetForm = 2,
                     .dimensions = {8.0}};
  const int shown[] = {datumNumber, Check(rest.SetAnnotation(&target), "a datum target")};

  KvWCapture capture;
  capture.name = norvlumo::CopyText("Datums");
  const int id = Check(Module().CreateCapture(&capture), "a capture");
  Check(Module().UpdateCaptureWithAnnotations(id, 2, shown), "filling the capture");
}

// At once, before the points of the edge.
void AnnotateEdge(CKvWEdgeCurve& edge) {
  auto text = At<KvWDrwText>(40, -120);
  SetText(text.texts, text.textCount, "Keep sharp");
  Check(edge.SetAnnotation(&text), "a text at an edge");
}

void AnnotateFace(CKvWFace& face) {
  auto tolerance = At<KvWDrwGeometricalTolerance>(30, -130);
  tolerance.rowCount = 1;
  tolerance.rows = new KvWToleranceDetails[1];
  tolerance.rows->toleranceType = 2;  // flatness
  SetText(tolerance.rows->valueTexts, tolerance.rows->valueCount, "0.1");
  Check(face.SetAnnotation(&tolerance), "a tolerance");

  auto note = At<KvWDrwNoteObjectAttribute>(30, -140);
  note.name = norvlumo::CopyText("Seal");
  Check(face.SetAnnotation(&note), "a note object attribute");

  auto roughness = At<KvWDrwRoughness>(30, -150);
  SetText(roughness.fieldTexts[0], roughness.fieldCounts[0], "Ra 1.6");
  Check(face.SetAnnotation(&roughness), "a roughness symbol at a face");
}
