// The captures of a part: what they show, and how.
#include <algorithm>
#include <array>
#include <memory>
#include <set>

#include "norvlumo/session/vectors.h"
#include "tests/memory/part/part_host.h"

namespace norvlumo::memory {
namespace {

// From this release on captures store more than their lists and states.
constexpr int kFirstWithWholeCaptures = 16;

}  // namespace

// Keeps what it tells the part as a record in said_.captures, which CompareCapture later sets
// against what is read. The record must exist before the call, as the part gets a pointer to it.
void PartHost::MakeCapture(int id, Choices& choices) {
  SaidCapture& said = said_.captures.emplace_back();
  KvWCapture& capture = said.value;
  // The text is a temporary that ends with this statement, so its characters have to be copied. A
  // word "abc" with the id 7 gives "abc-7".
  capture.name = CopyText(Text(choices.Word(), '-', id).c_str());
  capture.hiddenText = CopyText(choices.Word().c_str());
  capture.textProperties = AnyTextProperties(choices);
  capture.viewSet = AnyView(choices, -id, false);
  capture.visibility = choices.Once(4) ? KvW_HIDE : KvW_SHOW;
  // Goes through pointers, so that the loop sets the fields themselves and not copies of them.
  for (bool* state :
       {&capture.threeDState, &capture.clippingPlane, &capture.activeViewState, &capture.manageHideShowBody})
    *state = choices.Once(2);
  // The record is already in the list, so a size of 1 means the first capture, and it alone is the
  // current one.
  capture.currentState = said_.captures.size() == 1;
  // Named views count from 1 here, and 0 stands for none: with three views this gives 0 to 3.
  capture.namedViewId = choices.Number(0, static_cast<int>(views_.size()));
  choices.Perhaps("layer", 3, [&](Choices& part) { capture.layer = part.Number(0, 999); });
  Call(Text("capture ", capture.name), [&](auto& part) { return part.CreateCapture(&capture); });
  // This may fill an earlier capture instead, since FillCapture picks one of all there are by now.
  FillCapture(id, choices);
}

// With some of what there is by now, though it may have that already.
void PartHost::FillCapture(int /*id*/, Choices& choices) {
  if (said_.captures.empty()) return;
  // Captures count from 1 for the part but from 0 in the list, so number 3 is said_.captures[2].
  const int number = choices.Number(1, static_cast<int>(said_.captures.size()));
  SaidCapture& capture = said_.captures[static_cast<std::size_t>(number) - 1];
  // One way for annotations and bodies: picks some of the things, adds their numbers to the record
  // and lets update make the call that fits. The record is a set, so a thing that is shown again
  // in a later call counts once.
  const auto show = [&](const char* kind, const auto& things, std::set<int>& said, auto update) {
    std::vector<int> shown;
    for (const auto& thing : things) {
      choices.Perhaps(Text(kind, thing.number), 3, [&](Choices&) { shown.push_back(thing.number); });
    }
    if (shown.empty()) return;
    said.insert(shown.begin(), shown.end());
    Call(Text("capture ", number, " shows ", kind, " ", shown),
         [&](auto& part) { return update(part, static_cast<int>(shown.size()), shown.data()); });
  };
  show("annotation", annotations_, capture.annotations, [&](auto& part, int count, const int* numbers) {
    return part.UpdateCaptureWithAnnotations(number, count, numbers);
  });
  // For earlier releases no bodies are given, and so none are put on record either.
  if (release_ < kFirstWithWholeCaptures) return;
  show("body", said_.bodies, capture.bodies, [&](auto& part, int count, const int* numbers) {
    return part.UpdateCaptureWithBodies(number, count, numbers);
  });
}

void PartHost::CompareCaptures(const CKvTPSSet* annotations, const Targets& targets) {
  // Without a set of annotations the count stays 0, which is right as long as no capture was made.
  std::int32_t count = 0;
  if (annotations != nullptr) annotations->GetAnnotationCount(KvTPSKind::kCapture, count);
  story_.Compare("captures: their number", "part", said_.captures.size(), count);
  // The loop below asks by position, so both lists must be of one length. This also guards the
  // pointer: if it is null, the loop is reached only with no captures to go through.
  if (count != static_cast<int>(said_.captures.size())) return;
  for (int i = 0; const SaidCapture& said : said_.captures) {
    CKvTPSShape::Shape shape;
    annotations->GetAnnotation(KvTPSKind::kCapture, i++, shape);
    // Captures are matched by the order in which they were made. An annotation of another class
    // ends in std::bad_cast.
    CompareCapture(said, dynamic_cast<const CKvTPSCapture&>(*shape), targets);
  }
}

void PartHost::CompareCapture(const SaidCapture& capture, const CKvTPSCapture& read, const Targets& targets) {
  const KvWCapture& said = capture.value;
  const auto ask = [&](const char* question, const Value& expected, const Value& answer) {
    story_.Compare(Text("capture: ", question), said.name, expected, answer);
  };
  std::string name;
  read.GetName(name);
  ask("name", said.name, name);
  // The three flags are read in the same order as the expected array below lists them; change both
  // together.
  std::array<bool, 3> states{};
  read.GetCaptureFlag(states[0]);
  read.GetViewFlag1(states[1]);
  read.GetViewFlag2(states[2]);
  ask("current, active view and clipping plane",
      std::array{said.currentState, said.activeViewState, said.clippingPlane}, states);
  std::unique_ptr<CKvTPSProjectedView> view;
  read.GetView(view);
  ask("makes a view active", said.activeViewState, view != nullptr);
  // The plane of a capture in space is that of its camera.
  if (view && (!said.threeDState || said.namedViewId == 0)) {
    KvTPSPlane plane{};
    view->GetAxis(plane);
    // The plane that is read has its axes before its origin, so the parts are put in that order to
    // compare.
    const auto [origin, u, v] = WithExactAxes(said.viewSet.viewPlane);
    ask("plane", std::array{u, v, origin}, plane);
  }
  std::int32_t kind = 0;
  CKvTPSCapture::CachedCamera cached;
  std::unique_ptr<CKvNamedView> camera;
  std::string cameraName;
  read.GetCamera(kind, cached, camera);
  if (camera) camera->GetName(cameraName);
  // The id 2 means views_[1]. An id of 0 must not reach the index, which would be out of range.
  ask("camera", said.namedViewId > 0 ? views_[static_cast<std::size_t>(said.namedViewId) - 1].first : "",
      cameraName);

  std::set<int> annotations;
  CKvTPSShape::Shape annotation;
  // There is no count to go by, so the loop ends at the first position that gives no annotation.
  // Collected in a set, their order does not matter.
  for (int i = 0; read.GetCapturedAnnotation(i, annotation) == CKV_DONE; ++i)
    annotations.insert(NumberOf(annotation.get()));
  ask("annotations", capture.annotations, annotations);
  if (release_ < kFirstWithWholeCaptures) return;

  std::string hidden;
  read.GetText(hidden);
  ask("hidden text", said.hiddenText, hidden);
  bool isShown = false, isInSpace = false, managesBodies = false;
  read.GetVisibility(isShown);
  read.Get3DViewFlag(isInSpace);
  read.GetManageHideShowBody(managesBodies);
  ask("shown", said.visibility == KvW_SHOW, isShown);
  ask("in space", said.threeDState, isInSpace);
  // Bodies that were given are expected to turn this on by themselves, even if the flag was said
  // to be false.
  ask("manages bodies", said.manageHideShowBody || !capture.bodies.empty(), managesBodies);
  // A layer of -1 lies outside the 0 to 999 that MakeCapture draws, so one that was not read
  // cannot pass for one drawn.
  std::int32_t layer = -1, leaders = 0;
  read.GetLayer(layer);
  read.GetLeaderCount(leaders);
  ask("layer", said.layer, layer);
  // Expects one leader or none, and none at all unless the capture is in space.
  ask("leaders", said.threeDState && said.viewSet.isLeader, leaders);
  TextDataStruct text;
  TextStyleStruct style;
  TextFrameStruct frame;
  read.GetTextData(text, style);
  read.GetFrame(frame);
  ask("text", said.name, text.text);
  memory::Compare(story_, said.name, said.textProperties, style);
  ask("frame", said.threeDState ? FrameOf(said.textProperties.frameType) : 0, frame.frameType);
  ask("colour of its frame", said.textProperties.frameColor, frame.lineColor);
  // The anchor is read one higher than it was said: 0 comes back as 1.
  ask("anchor", said.viewSet.anchorPos + 1, frame.anchor);
  if (said.viewSet.isLeader) ask("position", said.viewSet.annotPos, std::array{text.x, text.y});
  CompareBodies(capture, read, targets);
}

// As all that stands in them.
void PartHost::CompareBodies(const SaidCapture& capture, const CKvTPSCapture& read, const Targets& targets) {
  // Bodies are compared by the labels of the features in them. A feature that is found for two of
  // the captured bodies is listed twice, just as its entity is if both bodies give it.
  std::vector<std::string> said, seen;
  for (const int body : capture.bodies) {
    for (const Feature& feature : said_.features) {
      const auto isIt = [&](const SaidBody& above) { return above.number == body; };
      if (said_.AskAbove(feature.body, isIt)) said.push_back(feature.Label());
    }
  }
  std::int32_t count = 0;
  read.GetPartBodyCount(count);
  for (int i = 0; i < count; ++i) {
    std::vector<CKvEntity*> entities;
    read.GetPartBody(i, entities);
    for (const CKvEntity* entity : entities) seen.push_back(targets.LabelOf(entity));
  }
  // Sorting takes the order out of the comparison but keeps repeats, so a label too many or too
  // few still shows.
  std::ranges::sort(said);
  std::ranges::sort(seen);
  story_.Compare("capture: what stands in its bodies", capture.value.name, said, seen);
}

}  // namespace norvlumo::memory
