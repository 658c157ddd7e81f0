// Holds what the reader tells of annotations against what their hosts said.
#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <memory>
#include <set>
#include <span>

#include "norvlumo/session/host_arrays.h"
#include "norvlumo/session/vectors.h"
#include "tests/memory/annotations.h"
#include "tests/memory/parameters.h"

namespace norvlumo::memory {
namespace {

using Numbers = std::vector<double>;
// Takes vectors, arrays and spans alike; the items are converted to double as they are inserted.
void Add(Numbers& numbers, const auto& more) { numbers.insert(numbers.end(), more.begin(), more.end()); }

// All numbers of a leader, then those of its children. Without an anchor point it has the usual one.
Numbers NumbersOf(const KvWLeader& leader, int usualAnchor = 0) {
  // The braces make a list that holds one number, the anchor. Parentheses would make a vector of
  // that many zeros instead.
  Numbers numbers{static_cast<double>(leader.anchorPoint != 0 ? leader.anchorPoint : usualAnchor)};
  // The first point stands where the other overload puts the start point. With anchor 9 and the
  // points (1, 2) and (3, 4) the list begins 9, 1, 2, 3, 4, and the reader's point 0 answers to
  // the host's point 1.
  for (int i = 0; i < leader.pointCount; ++i) Add(numbers, std::array{leader.xValues[i], leader.yValues[i]});
  Add(numbers, HostItems(leader.gaps, leader.gapCount, 2));
  // The usual anchor is not handed down, so a child without an anchor point counts as having 0
  // even where its parent would have 9.
  for (const KvWLeader& child : HostItems(leader.children, leader.childCount)) Add(numbers, NumbersOf(child));
  return numbers;
}
// The reader's side of the same list. Both overloads must add their numbers in the same order
// (anchor, points, gaps, children), since AskLeaders compares the two lists as wholes.
Numbers NumbersOf(const CKvTPSLeader& leader) {
  std::int32_t anchor = 0;
  LeaderStartStruct start;
  leader.GetAnchorPoint(anchor);
  leader.GetStartPoint(start);
  Numbers numbers{static_cast<double>(anchor), start.x, start.y};
  CKvTPSLeader::Pair pair{};
  // The reader tells the number of points only by refusing the first index past the end; the loops
  // over gaps and children end the same way.
  for (int i = 0; leader.GetPoint(pair, i) == CKV_DONE; ++i) Add(numbers, pair);
  for (int i = 0; leader.GetGap(pair, i) == CKV_DONE; ++i) Add(numbers, pair);
  std::unique_ptr<CKvTPSLeaderGeneric> child;
  // The question also fills the pair, which is not used here. The cast to a reference throws
  // std::bad_cast if a child is of another class.
  for (int i = 0; leader.GetChildLeader(child, pair, i) == CKV_DONE; ++i)
    Add(numbers, NumbersOf(dynamic_cast<const CKvTPSLeader&>(*child)));
  return numbers;
}

// Asks one annotation for all that was said of it.
class AnnotationQuestions {
public:
  // Apart from the release and the label, which it keeps itself, it refers to what the caller
  // owns. Compare makes one for each annotation that was found and uses it up in the same
  // statement, so nothing can go out of scope before it.
  AnnotationQuestions(StoryTeller& story, int release, const std::vector<SaidAnnotation>& all,
                      const SaidAnnotation& said, const CKvTPSAnnotation& read)
      : story_(story), release_(release), all_(all), said_(said), read_(read), where_(said.Label()) {}

  // Asks first what all kinds have in common, then lets the type held in the variant choose the
  // AskOf for the rest. A new kind in the variant needs an AskOf of its own, and its view set must
  // be called viewSet for the question about the plane.
  void AskAll() {
    KvTPSPlane plane{};
    read_.GetAxis(plane);
    const auto [origin, u, v] =
        WithExactAxes(std::visit([](const auto& any) { return any.viewSet.viewPlane; }, said_.value));
    // The reader gives the plane as one row of numbers with both axes before the origin, so what
    // was said is put in that order too. NumberOf relies on the same order when it reads index 6.
    Ask("plane", std::array{u, v, origin}, plane);
    // Starts as the wrong answer, so that a question which fails shows up as a difference.
    bool isShown = false;
    read_.GetVisibility(isShown);
    Ask("shown", true, isShown);
    CKvTPSShape::Shape other;
    // This call also fills the shape that the next question looks at, so the two must stay in this
    // order.
    Ask("tied to geometry", said_.target != "nothing", read_.GetAssociatedPosition(other) == CKV_DONE);
    // The expected answer is fixed: an annotation that hangs on another annotation counts as a
    // difference.
    Ask("tied to another", false, other != nullptr);
    std::visit([&](const auto& value) { AskOf(value); }, said_.value);
  }

private:
  template <typename Kind>
  const Kind& As() const {
    // A cast to a reference throws std::bad_cast when the reader made an object of another class,
    // so a wrong kind is not told as an ordinary difference.
    return dynamic_cast<const Kind&>(read_);
  }
  // Puts the kind before the question and gives the label of the annotation as the place, so the
  // AskOf methods need to name neither.
  void Ask(std::string_view question, const Value& said, const Value& read) {
    story_.Compare(Text(said_.Kind(), ": ", question), where_, said, read);
  }

  // Joins the pieces into one text, as the reader has it, and notes where the symbols stand in it.
  // The pieces "ab", a symbol stored as "X" and "c" give the text "abXc" and the symbol position
  // 2.
  void AskText(const std::string& question, std::span<const KvWText> said, const CKvTPSFormattedText* read) {
    std::string text, seenText;
    std::vector<int> symbols, seenSymbols;
    for (const KvWText& piece : said) {
      if (!piece.isSymbol) {
        text += piece.text;
        continue;
      }
      // Taken before the symbol itself is appended, so it is the place of its first byte.
      // Positions count bytes, not letters: a "ß" before the symbol moves it by two in UTF-8.
      symbols.push_back(static_cast<int>(text.size()));
      // The name of a symbol must be one of kSymbols; the search has no branch for others.
      text += std::ranges::find(kSymbols, std::string_view(piece.text), &SaidSymbol::first)->second;
    }
    std::vector<TPSTextSymbol> seen;
    // A missing text counts as an empty one without symbols, which is what a host says with no
    // pieces at all.
    if (read != nullptr) read->GetText(seenText), read->GetSymbols(seen);
    for (const TPSTextSymbol& symbol : seen) seenSymbols.push_back(symbol.first);
    Ask(question, text, seenText);
    Ask("symbols of its " + question, symbols, seenSymbols);
  }

  void AskPlace(const double (&position)[2], double shift, const CKvTPSAnnotation::Placement& place) {
    Ask("position", std::array{position[0], position[1], shift}, std::array{place.x, place.y, place.shift});
  }

  // A host says its leaders in one of two ways: as a list, compared number by number, or as a mere
  // flag with a position, of which the reader can be asked the number and the tip alone.
  void AskLeaders(const KvWViewSet& said, int usualAnchor = 0) {
    const auto leaders = HostItems(said.leaders.leaders, said.leaders.count);
    std::int32_t count = 0;
    read_.GetLeaderCount(count);
    // Without a list the flag itself is the number: true expects one leader, false expects none.
    Ask("number of leaders", leaders.empty() ? std::size_t{said.isLeader} : leaders.size(), count);
    std::unique_ptr<CKvTPSLeaderGeneric> leader;
    for (int i = 0; read_.GetLeader(leader, i) == CKV_DONE; ++i) {
      const auto& read = dynamic_cast<const CKvTPSLeader&>(*leader);
      if (!leaders.empty()) {
        Ask("leader", NumbersOf(leaders[static_cast<std::size_t>(i)], usualAnchor), NumbersOf(read));
      } else {
        LeaderStartStruct start;
        read.GetStartPoint(start);
        // What the reader calls the start of a leader is the end that the host placed with
        // leaderPos.
        Ask("tip of its leader", said.leaderPos, std::array{start.x, start.y});
      }
    }
  }

  // Texts and notes.
  void AskFramed(const KvWTextProperties& properties, const KvWViewSet& view,
                 std::span<const KvWText> texts) {
    TextStyleStruct style;
    TextDataStruct data;
    TextFrameStruct frame;
    // One question fills both the text data and the style. The formatted text in the data may be
    // missing, which the code below allows for.
    As<CKvTPSFramedText>().GetTextData(data, style);
    As<CKvTPSFramedText>().GetFrame(frame);
    AskPlace(view.annotPos, view.shiftDist, {data.x, data.y, data.shift});
    Ask("parallel to the screen", view.isParallelToScreen, data.parallelToScreen);
    Ask("frame", FrameOf(properties.frameType), frame.frameType);
    Ask("colour of its frame", properties.frameColor, frame.lineColor);
    // The host counts anchors from 0, the reader from 1, so an anchor said as 0 is read as 1. The
    // other kinds shift it likewise.
    Ask("anchor", view.anchorPos + 1, frame.anchor);
    AskLeaders(view);
    AskText("text", texts, data.formatted.get());
    Compare(story_, where_, properties, style);
    Ask("underlined", properties.underline, style.underline);
    std::vector<TPSTextRun> runs;
    if (data.formatted) data.formatted->GetRuns(runs);
    // All pieces were said with one set of properties, so every run must show the same letters as
    // the whole text does.
    for (const TPSTextRun& run : runs) Compare(story_, where_, properties, run.style);
  }

  // Takes the question as a callable because flag notes and object attributes name it differently
  // and take index and link in opposite order. It must return CKV_DONE until the links run out.
  void AskLinks(const LinkedNoteFields& said, auto get) {
    std::vector<std::string> links;
    const char* link = nullptr;
    for (int i = 0; get(link, i) == CKV_DONE; ++i) links.emplace_back(link);
    Ask("links", std::span(said.links, static_cast<std::size_t>(said.linkCount)), links);
  }

  void AskOf(const KvWDrwText& said) {
    AskFramed(said.textProperties, said.viewSet, HostItems(said.texts, said.textCount));
  }

  void AskOf(const KvWDrwFlagNote& said) {
    AskFramed(said.textProperties, said.viewSet, HostItems(said.nameTexts, said.nameCount));
    const auto& note = As<CKvTPSFlagNote>();
    std::string hidden;
    note.GetTextBlocString(hidden);
    // V5R10 keeps none.
    if (release_ > 10) Ask("hidden text", said.hiddenText, hidden);
    AskLinks(said, [&](const char*& link, int i) { return note.GetLink(link, i); });
  }

  void AskOf(const KvWDrwNoteObjectAttribute& said) {
    // The name is a plain string; wrapped as a single piece that is no symbol, it can go through
    // the same questions as the texts of other kinds.
    const KvWText name{false, said.name};
    AskFramed(said.textProperties, said.viewSet, {&name, 1});
    const auto& note = As<CKvTPSNOA>();
    std::array<std::string, 4> texts;
    note.GetName(texts[0]);
    note.GetNoaFirstString(texts[1]);
    note.GetNoaSecondString(texts[2]);
    note.GetNoaEditText(texts[3]);
    // The name is asked for a second time here: AskFramed has compared it as the drawn text, and
    // now it must also come back as the text to edit.
    Ask("names", std::array{said.featureName, said.featureName2, said.hiddenText, said.name}, texts);
    bool isEnhanced = false;
    note.GetNoaEnhancedFlag(isEnhanced);
    Ask("enhanced", said.enhanced, isEnhanced);
    AskLinks(said, [&](const char*& link, int i) { return note.GetLinkedDocumentPath(i, link); });
  }

  void AskOf(const KvWDrwGeometricalTolerance& said) {
    const auto& tolerance = As<CKvTPSGeometricTolerance>();
    CKvTPSAnnotation::Placement place;
    TextFrameStruct frame;
    tolerance.GetPosition(place);
    tolerance.GetFrame(frame);
    AskPlace(said.viewSet.annotPos, said.viewSet.shiftDist, place);
    Ask("colour of its frame", said.textProperties.frameColor, frame.lineColor);
    Ask("anchor", said.viewSet.anchorPos + 1, frame.anchor);
    AskLeaders(said.viewSet);

    CKvTPSAnnotation::FormattedText text;
    tolerance.GetUpperFormattedText(text);
    AskText("upper text", HostItems(said.upperTexts, said.upperTextCount), text.get());
    tolerance.GetLowerFormattedText(text);
    AskText("lower text", HostItems(said.lowerTexts, said.lowerTextCount), text.get());
    // The style is asked for only where the host said an upper text; a tolerance with just a lower
    // text skips the question.
    if (said.upperTextCount > 0) {
      TextStyleStruct style;
      tolerance.GetTextStyle(style);
      Compare(story_, where_, said.textProperties, style);
    }
    std::int32_t rows = 0;
    tolerance.GetRowCount(rows);
    Ask("number of rows", said.rowCount, rows);
    // The reader counts rows from 1, the host from 0. The smaller number keeps the loop within the
    // rows that both have; a difference in number has been told just before.
    for (int row = 1; row <= std::min(rows, said.rowCount); ++row) AskRow(said.rows[row - 1], tolerance, row);
  }
  void AskRow(const KvWToleranceDetails& said, const CKvTPSGeometricTolerance& tolerance, int row) {
    std::int32_t type = 0, last = 0;
    tolerance.GetToleranceType(row, type);
    tolerance.GetBoxCount(row, last);
    Ask("type of a row", said.toleranceType, type);
    // Box 0 holds the value and the references follow from box 1, so the last box has the number
    // of references that are not empty. Of three counts 1, 2 and 0 one is zero, which leaves 2.
    Ask("last box of a row", std::size(said.referenceCounts) - std::ranges::count(said.referenceCounts, 0),
        last);
    CKvTPSAnnotation::FormattedText text;
    tolerance.GetBoxFormattedText(row, 0, text);
    AskText("value", HostItems(said.valueTexts, said.valueCount), text.get());
    // Not more than three references are asked for, whatever the reader says of the last box.
    for (int i = 0; i < std::min(last, 3); ++i) {
      tolerance.GetBoxFormattedText(row, i + 1, text);
      AskText("reference", HostItems(said.referenceTexts[i], said.referenceCounts[i]), text.get());
    }
  }

  // It stands where the leaders of others begin.
  void AskOf(const KvWDrwRoughness& said) {
    const auto& roughness = As<CKvTPSRoughness>();
    CKvTPSAnnotation::Placement place;
    TextFrameStruct frame;
    TextStyleStruct style;
    roughness.GetPosition(place);
    roughness.GetFrame(frame);
    roughness.GetTextStyle(style);
    AskPlace(said.viewSet.leaderPos, said.viewSet.shiftDist, place);
    if (release_ >= kFirstWithWholeRoughness) {  // else no reader tells these
      Ask("anchor", said.viewSet.anchorPos + 1, frame.anchor);
      Ask("colour of its frame", said.textProperties.frameColor, frame.lineColor);
    }
    Compare(story_, where_, said.textProperties, style);

    std::int32_t lay = 0, type = 0, contact = 0;
    roughness.GetRoughMode(lay);
    roughness.GetRoughTypes(type, contact);
    Ask("lay, type and contact", std::array{said.surfaceLay, said.roughnessType, said.roughnessContact},
        std::array{lay, type, contact});
    // The eight fields are counted from 1 by the reader. The text is made anew in each round, so
    // no field can show the text of the one before.
    for (int i = 0; i < 8; ++i) {
      CKvTPSAnnotation::FormattedText text;
      roughness.GetFieldFormattedText(i + 1, text);
      AskText("field", HostItems(said.fieldTexts[i], said.fieldCounts[i]), text.get());
    }
  }

  // What datum elements and datum targets share. Their own AskOf methods call it first and then
  // ask for labels and semantics.
  void AskDatum(const KvWTextProperties& properties, const KvWViewSet& view, const CKvTPSDatum& datum) {
    // The anchor expected of a leader for which the host gave none; the other kinds expect 0
    // there.
    constexpr int kDatumAnchor = 9;
    std::int32_t anchor = 0;
    CKvTPSAnnotation::Position position{};
    TextStyleStruct style;
    datum.GetPosition(anchor, position);
    datum.GetTextStyle(style);
    Ask("position", view.annotPos, position);
    Ask("anchor", view.anchorPos + 1, anchor);
    Compare(story_, where_, properties, style);
    AskLeaders(view, kDatumAnchor);
    double shift = 0;
    std::array<double, 3> normal{};
    // The normal comes with the shift but is not compared; the plane was already asked for in
    // AskAll.
    datum.GetRotation(shift, normal);
    Ask("shift", view.shiftDist, shift);
  }

  void AskOf(const KvWDrwDatumElement& said) {
    const auto& datum = As<CKvTPSSimpleDatum>();
    AskDatum(said.textProperties, said.viewSet, datum);
    std::string label;
    datum.GetLabel(label);
    Ask("label", said.label, label);
    std::unique_ptr<CKvTPSSimpleDatumSemantic> semantic;
    datum.GetSemantic(semantic);
    // An element has a semantic exactly when the host tied it to geometry. For a datum target it
    // depends on its datum instead.
    Ask("semantic", said_.target != "nothing", semantic != nullptr);
    CKvTPSObject::Parameter parameter;
    if (semantic) semantic->GetLabelParameter(parameter);
    // Without a semantic the parameter stays null, and "none" is expected of it.
    AskParameter("parameter of its label", semantic ? Value(said.label) : "none", parameter);
    std::set<int> targets, seenTargets;
    for (const SaidAnnotation& target : all_) {
      // Targets name their datum by its label. If the annotations 3 and 5 were said with datum
      // "A", the element labelled "A" must lead to the set of 3 and 5; as both sides are sets, the
      // order does not matter.
      if (target.datum == label) targets.insert(target.number);
    }
    CKvTPSShape::Shape target;
    for (int i = 0; datum.GetTarget(i, target) == CKV_DONE; ++i) seenTargets.insert(NumberOf(target.get()));
    Ask("targets", targets, seenTargets);
  }

  void AskOf(const KvWDrwDatumTarget& said) {
    const auto& target = As<CKvTPSDatumTarget>();
    AskDatum(said.textProperties, said.viewSet, target);
    std::string upper, lower;
    std::int32_t symbol = 0;
    target.GetUpperText(upper, symbol);
    target.GetLowerText(lower);
    Ask("label", said.label, lower);
    std::unique_ptr<CKvTPSDatumTargetSemantic> semantic;
    target.GetSemantic(semantic);
    Ask("semantic", !said_.datum.empty(), semantic != nullptr);
    // Without a semantic, the upper text and the symbol are what the host said directly. With one,
    // they follow from the sizes, as asked below.
    if (!semantic) {
      Ask("upper text", said.nonSemantic.upperText, upper);
      Ask("symbol", said.nonSemantic.symbolType, symbol);
      return;
    }
    // A point has none, a circle one, a rectangle two.
    const std::span sizes(said.semantic.dimensions, static_cast<std::size_t>(said.semantic.targetForm) - 1);
    std::int32_t area = 0;
    CKvTPSObject::Parameter label, first, second;
    semantic->GetTargetParameter(label);
    semantic->GetTargetArea(area, first, second);
    // The area is the number of sizes, except that a point, which has none, is told as 3: circle
    // 1, rectangle 2, point 3.
    Ask("area", sizes.empty() ? 3 : sizes.size(), area);
    AskParameter("parameter of its label", said.label, label);
    AskParameter("first size", sizes.empty() ? Value("none") : sizes[0], first);
    AskParameter("second size", sizes.size() < 2 ? Value("none") : sizes[1], second);
    // The two sizes of a rectangle are shown as one text with an x between them.
    Ask("sizes that it shows", sizes.size() == 2 ? Text(sizes[0], "x", sizes[1]) : Text(sizes), upper);
    // The symbol must be 1 for a circle and 0 for the other forms.
    Ask("diameter", sizes.size() == 1, symbol);
  }
  void AskParameter(std::string_view question, const Value& said, const CKvTPSObject::Parameter& read) {
    KvParameterValues value;
    // A missing parameter leaves the value as it was made, which callers expect to read as "none".
    if (read) read->GetValue(value);
    Ask(question, said, ValueOf(value));
  }

  StoryTeller& story_;
  const int release_;
  const std::vector<SaidAnnotation>& all_;
  const SaidAnnotation& said_;
  const CKvTPSAnnotation& read_;
  const std::string where_;
};

}  // namespace

// Seven frames have another number in the document than in the host's call; all others pass
// unchanged. So 11 becomes kRightOblong, 61 becomes kFixedSize + kLeftOblong, and a number outside
// the table, such as 2, stays 2.
int FrameOf(int said) {
  using namespace KvTextFrame;
  constexpr std::pair<int, int> kOthers[] = {{11, kRightOblong},
                                             {12, kLeftOblong},
                                             {13, kEllipse},
                                             {60, kFixedSize + kRightOblong},
                                             {61, kFixedSize + kLeftOblong},
                                             {62, kFixedSize + kOblong},
                                             {63, kFixedSize + kEllipse}};
  for (const auto& [frame, stored] : kOthers) {
    if (frame == said) return stored;
  }
  return said;
}

// An annotation carries its number as the first coordinate of its plane's origin, so it can be
// recognised whatever order the reader gives. Null, or a shape that is no annotation, leaves the
// plane at zero and gives 0, which is no annotation's number, since DocumentHost counts from 1.
int NumberOf(const CKvTPSShape* annotation) {
  KvTPSPlane plane{};
  const auto* drawn = dynamic_cast<const CKvTPSAnnotation*>(annotation);
  if (drawn != nullptr) drawn->GetAxis(plane);
  // The number was stored as a real; rounding, unlike cutting off, forgives a tiny error such as
  // 2.9999999.
  return static_cast<int>(std::lround(plane[6]));
}

// Underlining is left out here; AskFramed asks for it separately, for texts and notes.
void Compare(StoryTeller& story, const std::string& where, const KvWTextProperties& said,
             const TextStyleStruct& read) {
  story.Compare("letters: font", where, said.fontName, read.fontName);
  story.Compare("letters: size", where, said.fontSize, read.height);
  story.Compare("letters: colour", where, said.textColor, read.color);
  story.Compare("letters: bold and italic", where, std::array{said.bold, said.italic},
                std::array{read.bold, read.italic});
}

// Collects what the reader has by number, then goes through what was said and looks up each one.
// With no set at all nothing is seen, so every annotation said is told as missing.
void Compare(StoryTeller& story, int release, const std::vector<SaidAnnotation>& said, const CKvTPSSet* read,
             const std::function<std::string(const CKvEntity*)>& labelOf) {
  std::map<int, CKvTPSShape::Shape> seen;
  using namespace KvTPSKind;
  for (const int kind : {kText, kFlagNote, kNote, kTolerance, kRoughness, kDatum, kDatumTarget}) {
    CKvTPSShape::Shape shape;
    // The index counts within one kind and starts again at 0 for the next. NumberOf still sees the
    // shape, since std::move is a mere cast and the shape moves only inside emplace. Of two with
    // the same number the first stays, so they count as one.
    for (int i = 0; read != nullptr && read->GetAnnotation(kind, i, shape) == CKV_DONE; ++i)
      seen.emplace(NumberOf(shape.get()), std::move(shape));
  }
  story.Compare("annotations: their number", "document", said.size(), seen.size());
  for (const SaidAnnotation& annotation : said) {
    const auto found = seen.find(annotation.number);
    if (found == seen.end()) {
      // Tells the loss once and goes on, since there is nothing to put the other questions to.
      story.Compare("annotations: one", annotation.Label(), true, false);
      continue;
    }
    const auto& drawn = dynamic_cast<const CKvTPSAnnotation&>(*found->second);
    AnnotationQuestions(story, release, said, annotation, drawn).AskAll();
    std::unique_ptr<CKvEntity> target;
    drawn.GetGeometricComponent(0, target);
    // The question gets just the first word of the target, the place gets the label: for a target
    // "face 12" it reads "annotation on face". Without a space, find gives npos and the whole
    // target is taken, as with "nothing".
    story.Compare(Text("annotation on ", annotation.target.substr(0, annotation.target.find(' '))),
                  annotation.Label(), annotation.target, labelOf(target.get()));
  }
}

}  // namespace norvlumo::memory
