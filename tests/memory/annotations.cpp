/*
 * Builds random 3D annotations in the form in which hosts hand them over. SaidAnnotation's
 * constructor draws a kind, has that kind's maker in kAnnotations fill the fields of its own, then
 * adds the text properties and the view that all kinds share. Texts come from CopyText and arrays
 * from new[], and they go into the returned structs. The release matters to two makers only,
 * roughness and datum target, which say less for older ones.
 */
#include "tests/memory/annotations.h"

#include <utility>

#include "norvlumo/session/host_arrays.h"
#include "tests/memory/frame.h"
#include "tests/support/made_annotations.h"

namespace norvlumo::memory {
namespace {

enum class Pieces { kAny, kPlain };

// Sets the count and the array together, so the two agree, with at least one piece. The old
// pointer is overwritten and not released, so call this only on a field that has no texts yet.
void SetTexts(Choices& choices, KvWText*& texts, int& count, Pieces pieces = Pieces::kAny) {
  count = choices.Number(1, 3);
  texts = new KvWText[static_cast<std::size_t>(count)];
  for (KvWText& text : HostItems(texts, count)) {
    text.isSymbol = pieces == Pieces::kAny && choices.Once(4);
    // data() can stand for a C string here because kSymbols is made of literals, which end in a
    // null. A symbol goes in by its host spelling, such as D for ⌀.
    text.text = CopyText(text.isSymbol ? choices.Of(kSymbols).first.data() : choices.Word().c_str());
  }
}

void SetLinks(Choices& choices, LinkedNoteFields& note) {
  note.hiddenText = CopyText(choices.Word().c_str());
  static constexpr const char* kPlaces[] = {"http://example.com/", "C:\\docs\\", "/nowhere/", "page"};
  note.linkCount = choices.Number(0, 3);
  // A place, a number and an ending: "page" and 7 give "page7.htm". Slots from linkCount on stay
  // as the struct has them.
  for (int i = 0; i < note.linkCount; ++i)
    note.links[i] = CopyText(Text(choices.Of(kPlaces), choices.Number(1, 99), ".htm").c_str());
}

Annotation AnyText(Choices& choices, int /*release*/) {
  KvWDrwText text;
  SetTexts(choices, text.texts, text.textCount);
  choices.Perhaps("lines", 4, [&](Choices& part) {
    // exchange puts the new text in and hands back the old one, which is then released rather than
    // leaked.
    ReleaseText(std::exchange(text.texts->text, CopyText((part.Word() + "\nzweite Zeile").c_str())));
    // The first piece may have been drawn as a symbol, and a word with a line break is none.
    text.texts->isSymbol = false;
  });
  return text;
}
Annotation AnyFlagNote(Choices& choices, int /*release*/) {
  KvWDrwFlagNote note;
  SetTexts(choices, note.nameTexts, note.nameCount);
  SetLinks(choices, note);
  return note;
}
Annotation AnyNoteObjectAttribute(Choices& choices, int /*release*/) {
  KvWDrwNoteObjectAttribute note;
  for (char** text : {&note.name, &note.featureName, &note.featureName2})
    *text = CopyText(choices.Word().c_str());
  note.enhanced = choices.Once(2);
  SetLinks(choices, note);
  return note;
}
Annotation AnyTolerance(Choices& choices, int /*release*/) {
  KvWDrwGeometricalTolerance tolerance;
  tolerance.rowCount = choices.Number(1, 3);
  tolerance.rows = new KvWToleranceDetails[static_cast<std::size_t>(tolerance.rowCount)];
  for (KvWToleranceDetails& row : HostItems(tolerance.rows, tolerance.rowCount)) {
    row.toleranceType = choices.Number(1, 14);
    SetTexts(choices, row.valueTexts, row.valueCount);
    // Types 1 to 4 have no references; from 5 on there are up to three, each with texts of its
    // own.
    const int references = row.toleranceType > 4 ? choices.Number(0, 3) : 0;
    for (int i = 0; i < references; ++i) SetTexts(choices, row.referenceTexts[i], row.referenceCounts[i]);
  }
  choices.Perhaps("upper", 2,
                  [&](Choices& part) { SetTexts(part, tolerance.upperTexts, tolerance.upperTextCount); });
  choices.Perhaps("lower", 2,
                  [&](Choices& part) { SetTexts(part, tolerance.lowerTexts, tolerance.lowerTextCount); });
  return tolerance;
}
Annotation AnyRoughness(Choices& choices, int release) {
  const bool isWhole = release >= kFirstWithWholeRoughness;
  KvWDrwRoughness roughness;
  roughness.surfaceLay = choices.Number(1, 8);
  roughness.roughnessContact = choices.Number(1, 4);
  roughness.roughnessType = choices.Number(1, 4);
  // Release 12 gets fields 0 to 5 with plain texts, release 13 fields 0 to 7 that may hold
  // symbols. Fields passed over keep their initial state.
  for (int i = 0; i < (isWhole ? 8 : 6); ++i) {
    choices.Perhaps(Text("field", i), 2, [&](Choices& part) {
      SetTexts(part, roughness.fieldTexts[i], roughness.fieldCounts[i],
               isWhole ? Pieces::kAny : Pieces::kPlain);
    });
  }
  return roughness;
}
Annotation AnyDatum(Choices& choices, int /*release*/) {
  KvWDrwDatumElement datum;
  datum.label = CopyText(choices.Word().c_str());
  return datum;
}
Annotation AnyTarget(Choices& choices, int release) {
  constexpr int kFirstWithSquares = 26;
  KvWDrwDatumTarget target;
  target.label = CopyText(choices.Word().c_str());
  target.nonSemantic.upperText = CopyText(choices.Word().c_str());
  target.nonSemantic.SetSymbolType(
      KvWDrwDatumTargetSymbolType{choices.Number(0, release >= kFirstWithSquares ? 2 : 1)});
  return target;
}

// In the order of their type.
constexpr struct {
  // Kind() finds it by the variant's index, while the constructor uses the same row number to pick
  // a maker.
  const char* name;
  Annotation (*make)(Choices&, int release);
} kAnnotations[] = {
    {"text", AnyText},
    {"flag note", AnyFlagNote},
    {"note object attribute", AnyNoteObjectAttribute},
    {"tolerance", AnyTolerance},
    {"roughness", AnyRoughness},
    {"datum", AnyDatum},
    {"datum target", AnyTarget},
};

// Those of datums and their targets have neither gaps nor children.
KvWLeader AnyLeader(Choices& choices, bool isPlain) {
  KvWLeader leader = testing::MakeLeader(choices.Number(1, 4));
  for (double& x : HostItems(leader.xValues, leader.pointCount)) x = choices.Real(-99, 99);
  leader.anchorPoint = choices.Number(0, 8);
  if (isPlain) return leader;
  leader.gapCount = choices.Number(0, 2);
  leader.gaps = new double[4]{choices.Real(0, 9), choices.Real(0, 9), choices.Real(0, 9), choices.Real(0, 9)};
  // Nothing but this draw ends the recursion. With two children a time, a chance of one half would
  // already leave the average size of a tree without bound.
  if (choices.Once(3)) {
    testing::SetLeaders(leader.children, leader.childCount,
                        {AnyLeader(choices, false), AnyLeader(choices, false)});
  }
  return leader;
}

}  // namespace

KvWTextProperties AnyTextProperties(Choices& choices) {
  static constexpr const char* kFonts[] = {"Monospac821 BT", "Arial (TrueType)", "SSS4", "Größe"};
  // Those that have one number for hosts and in documents.
  static constexpr int kFrames[] = {0, 1, 3, 7, 11, 13, 20, 51, 57, 62, 70};
  KvWTextProperties properties;
  for (bool* flag : {&properties.bold, &properties.italic, &properties.underline}) *flag = choices.Once(2);
  properties.textColor = choices.Color();
  properties.fontName = CopyText(choices.Of(kFonts));
  properties.fontSize = choices.Real(1, 9);
  properties.frameType = choices.Of(kFrames);
  properties.frameColor = choices.Color();
  return properties;
}

KvWViewSet AnyView(Choices& choices, int number, bool hasPlainLeaders) {
  KvWViewSet view;
  // The number becomes x of the origin, so annotations with different numbers get different
  // planes, whatever the other draws yield.
  const Frame frame =
      Frame::Turned({static_cast<double>(number), choices.Real(-99, 99), choices.Real(-99, 99)},
                    choices.Real(0, 6), choices.Real(0, 6))
          .Rounded(choices.Number(3, 9));
  view.viewPlane = {frame.origin, frame.x, frame.y};
  for (double* value :
       {&view.leaderPos[0], &view.leaderPos[1], &view.annotPos[0], &view.annotPos[1], &view.shiftDist})
    *value = choices.Real(-99, 99);
  view.anchorPos = choices.Number(0, 8);
  view.isLeader = choices.Once(2);
  view.isParallelToScreen = choices.Once(4);
  choices.Perhaps("leaders", 3, [&](Choices& part) {
    std::vector<KvWLeader> leaders;
    for (int i = part.Number(1, 3); i > 0; --i) leaders.push_back(AnyLeader(part, hasPlainLeaders));
    testing::SetLeaders(view, std::move(leaders));
  });
  return view;
}

SaidAnnotation::SaidAnnotation(Choices& choices, int itsNumber, int release, bool isInPart)
    : number(itsNumber) {
  // All but 2, the note object attribute, which is drawn in parts only.
  static constexpr int kInProducts[] = {0, 1, 3, 4, 5, 6};
  const int kind = isInPart ? choices.Number(0, 6) : choices.Of(kInProducts);
  value = kAnnotations[kind].make(choices, release);
  // Words may repeat, so the number goes in: "A" of annotation 4 becomes "A-4". The new label is
  // built from the old one before that is released.
  if (auto* element = std::get_if<KvWDrwDatumElement>(&value))
    ReleaseText(std::exchange(element->label, CopyText(Text(element->label, "-", number).c_str())));
  std::visit(
      [&](auto& annotation) {
        annotation.textProperties = AnyTextProperties(choices);
        // Asks whether the type has a member label, which datums and their targets do; a label in
        // another kind would make its leaders plain too.
        constexpr bool kIsDatumOrTarget = requires { annotation.label; };
        annotation.viewSet = AnyView(choices, number, kIsDatumOrTarget);
      },
      value);
}

std::string SaidAnnotation::Kind() const { return kAnnotations[value.index()].name; }

}  // namespace norvlumo::memory
