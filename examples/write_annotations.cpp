// An example host: writes a part or a product with 3D annotations, in session mode.
#include <norvlumo/norvlumo.h>

#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>

namespace {

// Starts the session, announces a part or a product according to the ending of the path, creates
// the file, annotates it and closes it. The entities and annotations name no document: they go
// into the one that the session has open, so they have to stand between creating and closing.
// Annotations of the document itself go into both kinds; geometry, with a datum, its target and a
// capture, goes into a part only. Check turns a negative result into an exception, which main
// prints before it returns failure.
constexpr KvWV5Rx kRelease{20};  // products take annotations from release index 9

CCatV5Module& Module() { return *CCatiaV5Session::GetSessionObject(); }

// Negative results are codes of failures; all others are ids or counts.
int Check(int result, const std::string& what) {
  if (result < 0) throw std::runtime_error(what + " gives " + std::to_string(result));
  return result;
}

// In the xy plane, with a leader to its origin.
template <typename Annotation>
Annotation At(double x, double y) {
  Annotation annotation;
  annotation.viewSet.viewPlane = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}};
  annotation.viewSet.annotPos[0] = x;
  annotation.viewSet.annotPos[1] = y;
  annotation.textProperties.fontSize = 3.5;
  return annotation;
}

// The annotation owns the array and its texts.
void SetText(KvWText*& texts, int& count, const char* text) {
  texts = new KvWText[]{{false, norvlumo::CopyText(text)}};
  count = 1;
}

void AnnotateDocument() {
  auto text = At<KvWDrwText>(20, 30);
  SetText(text.texts, text.textCount, "Break all edges\nDo not paint");
  Check(Module().SetAnnotation(&text), "a text");

  auto note = At<KvWDrwFlagNote>(20, 50);
  SetText(note.nameTexts, note.nameCount, "Assembly");
  // The old count serves as the index: from 0, the link goes to links[0] and linkCount becomes 1.
  note.links[note.linkCount++] = norvlumo::CopyText("manual.pdf");
  Check(Module().SetAnnotation(&note), "a flag note");

  auto roughness = At<KvWDrwRoughness>(0, 0);
  SetText(roughness.fieldTexts[0], roughness.fieldCounts[0], "Ra 3.2");
  Check(Module().SetAnnotation(&roughness), "a roughness symbol");
}

// Curves, faces and edges take annotations as the point does.
void AnnotateGeometry() {
  CKvWLine3D axis;
  Check(axis.CreateEntity({0, 0, 0}, {100, 0, 0}, "Axis"), "a line");
  auto datum = At<KvWDrwDatumElement>(50, -20);
  datum.label = norvlumo::CopyText("A");
  // This number is kept for the capture below; the datum target refers to the datum by another id.
  const int datumNumber = Check(axis.SetAnnotation(&datum), "a datum");

  CKvWPoint3D rest;
  Check(rest.CreateEntity({80, 0, 0}, "Rest"), "a point");
  auto target = At<KvWDrwDatumTarget>(80, -20);
  target.label = norvlumo::CopyText("A1");
  target.targetType = 1;
  // The id is looked up by the label, so the datum "A" has to be on the axis before this call.
  target.semantic = {.datumId = Check(Module().GetDatumElementID("A"), "the datum's id"),
                     .targetForm = 2,
                     .dimensions = {8.0}};
  const int shown[] = {datumNumber, Check(rest.SetAnnotation(&target), "a datum target")};

  KvWCapture capture;
  capture.name = norvlumo::CopyText("Datums");
  const int id = Check(Module().CreateCapture(&capture), "a capture");
  // The 2 has to match the length of shown, which holds the numbers of the datum and its target.
  Check(Module().UpdateCaptureWithAnnotations(id, 2, shown), "filling the capture");
}

}  // namespace

int main(int argumentCount, char** arguments) {
  if (argumentCount != 2) {
    std::fprintf(stderr, "usage: %s FILE.CATPart | FILE.CATProduct\n", arguments[0]);
    return EXIT_FAILURE;
  }
  try {
    const std::string path = arguments[1];
    // The comparison heeds case, and any other ending counts as a part: "a.CATProduct" gives a
    // product, "a.catproduct" a part.
    const bool isPart = !path.ends_with(".CATProduct");
    Check(CCatiaV5Session::InitializeV5Session(), "starting the session");
    KvWBodyProp set;
    set.bodyType = 0;
    // Just one of the two calls runs, and set matters to a part alone.
    Check(
        isPart ? Module().InitializeCATPart(&set, kRelease, false) : Module().InitializeCATProduct(kRelease),
        "announcing the document");
    const int id = Check(Module().CreateV5File(path.c_str(), false), "creating " + path);
    AnnotateDocument();
    if (isPart) AnnotateGeometry();
    Check(Module().CloseV5File(id), "closing " + path);
    Check(CCatiaV5Session::TerminateV5Session(), "ending the session");
    std::printf("%s: a text, a flag note, a roughness symbol%s\n", path.c_str(),
                isPart ? ", a datum with its target, a capture" : "");
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
  }
  return EXIT_SUCCESS;
}
