// The room that texts and leaders take.
#include <numbers>
#include <unordered_set>

#include "norvlumo/reader/drawing/annotations/drw_leader.h"
#include "norvlumo/reader/drawing/annotations/drw_text.h"
#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/drw_document.h"

using namespace norvlumo::drawing;

namespace {

// Sets characters into lines. A subscript and a superscript stand above each other, and take the wider's
// room.
class LineSetter {
public:
  // A wrapping width of 0 means that lines end at line feeds alone.
  explicit LineSetter(double wrappingWidth) : wrappingWidth_(wrappingWidth) {}

  // Scale and spacing are percentages of the height: height 5, scale 100 and spacing 10 give a
  // width of 5 and a gap of 0.5. A plain character then advances by 0.875 * 5 = 4.375, one of a
  // script by 0.525 * 5 = 2.625.
  void AddRun(std::string_view characters, const TextStyleStruct& style) {
    const double width = style.height * style.scale / 100, gap = style.height * style.spacing / 100;
    for (bool isFirst = true; const char byte : characters) {
      // One advance per character, not per byte: a letter of two bytes counts at its first byte.
      if ((byte & 0xC0) == 0x80) continue;  // continues a character of UTF-8
      if (byte == '\n') {
        EndLine();
        ++lines_;
      } else if (style.superscript != 0 || style.subscript != 0) {
        AddScript(style.superscript != 0 ? superscript_ : subscript_, kScriptAdvance * width, gap, isFirst);
      } else {
        AddPlain(kAdvance * width, gap);
      }
      isFirst = false;
    }
  }
  // Folds the open line into the widest one but does not count a line. It must run once more after
  // the last run, else Width misses the last line.
  void EndLine() {
    CloseScripts();
    widest_ = std::max(widest_, std::exchange(line_, 0));
  }

  // A wrapping width is the answer even where the lines are shorter, so that the box keeps the
  // width set for it.
  double Width() const { return wrappingWidth_ != 0 ? wrappingWidth_ : widest_; }
  double Lines() const { return lines_; }

private:
  static constexpr double kAdvance = 0.875, kScriptAdvance = 0.525, kScriptGap = 0.601;

  bool Overflows(double width) const { return wrappingWidth_ != 0 && width > wrappingWidth_; }
  // Adds the wider of the two scripts and clears both, so that what follows starts behind the
  // pair.
  void CloseScripts() { line_ += std::max(std::exchange(subscript_, 0), std::exchange(superscript_, 0)); }

  // With advance 4.375 and gap 0.5, two characters take 9.25. At a wrapping width of 9 the second
  // one opens a new line, and line_ is 4.375 again. widest_ can stay behind here, since Width does
  // not use it when lines wrap.
  void AddPlain(double advance, double gap) {
    CloseScripts();
    line_ = line_ == 0 ? advance : line_ + gap + advance;
    if (!Overflows(line_)) return;
    ++lines_;
    line_ = advance;
  }
  // The full gap stands before a script's run and after plain text, 0.601 of it between the
  // characters of a run, none where a run opens the line. After a plain character of 4.375, two
  // script characters with advance 2.625 and gap 0.5 take 3.125 and 2.9255.
  void AddScript(double& script, double advance, double gap, bool beginsRun) {
    const bool followsPlain = line_ != 0 && script == 0;
    if (beginsRun && line_ == 0 && script == 0) gap = 0;
    script += advance + (beginsRun || followsPlain ? gap : kScriptGap * gap);
    if (!Overflows(line_ + script)) return;
    ++lines_;
    // The character that overflows moves to the new line alone; what either script had gathered
    // stays on the old one.
    line_ = subscript_ = superscript_ = 0;
    script = advance;
  }

  double wrappingWidth_;
  double widest_ = 0, line_ = 0, subscript_ = 0, superscript_ = 0;
  double lines_ = 1;
};

// For height 5, two lines and spacing 1, case 1 gives 1.7142856 * 5 * 2 + 1 = 18.14 and case 2
// gives 2.71428 * 5 + 1 = 14.57. For one line both give about 1.714 heights. Case 3 has the height
// of one line for any number of lines, and an unknown justification gives a flat box.
double HeightOfLines(double lines, double characterHeight, const TPSTextFrame& frame) {
  constexpr double kLineHeight = 1.7142856;
  const double between = (lines - 1) * frame.lineSpacing;
  switch (frame.justification) {
    case 1:
      return kLineHeight * characterHeight * lines + between;
    case 2:
      return (1.05 * lines + 0.35 - 0.05 * (lines - 1) + 0.31428) * characterHeight + between;
    case 3:
      return kLineHeight * characterHeight;
    default:
      return 0;
  }
}

// Anchors count down the left, the middle and the right of the box.
DrwBox PlaceTextBox(double width, double height, std::int32_t anchor, const TPSTextData& data) {
  // Anchor 6 becomes place 5, so column 1 and row 2: the middle of the lower edge. A number
  // outside 1 to 9 is taken as 1, the upper left corner.
  const std::int32_t place = anchor >= 1 && anchor <= 9 ? anchor - 1 : 0;
  const std::int32_t column = place / 3, row = place % 3;
  // The unplaced box has its upper left corner at the origin and reaches down to -height. The
  // multiplication comes first, so that the halving is done in reals and column 1 gives half the
  // width.
  const DrwPoint pivot{width * column / 2, -height * row / 2};
  const auto placing =
      DrwViewTransform::Placing(pivot, data.angle * std::numbers::pi / 180, 1, {data.x, data.y});
  // All four corners are mapped, because in a turned text any of them may be the outermost.
  DrwBox box = DrwBox::At(placing.MapPoint({0, 0}));
  for (const DrwPoint corner : {DrwPoint{width, 0}, DrwPoint{0, -height}, DrwPoint{width, -height}})
    box.Add(placing.MapPoint(corner));
  return box;
}

using LeaderSet = std::unordered_set<const Object*>;

// Requires a point at least, which the callers rely on when they read the first coordinates.
bool IsReadableLeader(const Object* leader) {
  return Object::GetTypeIndex(leader) == drafting_type::kLeader.index && RealCount(leader, "XList") > 0 &&
         RealCount(leader, "YList") > 0;
}

// Adds the points of a leader and its descendants, except those that were met before.
void AddLeaders(const Object* first, const DrwViewTransform& transform, LeaderSet& met, DrwBox& box) {
  // A list of pending leaders instead of recursion, so that a long chain does not use up the
  // stack. Marking a leader as met before its children are listed ends cycles. An unreadable
  // leader is dropped together with its descendants.
  std::vector<const Object*> pending{first};
  while (!pending.empty()) {
    const Object* leader = pending.back();
    pending.pop_back();
    if (!IsReadableLeader(leader) || !met.insert(leader).second) continue;
    // The shorter list decides: three x and two y give two points.
    const std::int32_t count = std::min(RealCount(leader, "XList"), RealCount(leader, "YList"));
    for (std::int32_t i = 0; i < count; ++i)
      box.Add(transform.MapPoint({RealAt(leader, "XList", i), RealAt(leader, "YList", i)}));
    const auto children = Listed(leader, "LeaderList");
    pending.insert(pending.end(), children.begin(), children.end());
  }
}

// The height at which leaders leave a text. Nothing for an unknown standard.
std::optional<double> AttachmentHeight(std::string_view standard, const DrwBox& text) {
  constexpr std::string_view kAtLowerCorners[] = {"ISO", "ISO_3D", "JIS", "JIS_3D"};
  constexpr std::string_view kAtSides[] = {"ANSI", "ASME", "ASME_3D"};
  if (std::ranges::count(kAtLowerCorners, standard) != 0) return text.yMin;
  if (std::ranges::count(kAtSides, standard) != 0) return (text.yMin + text.yMax) / 2;
  return std::nullopt;
}

// Left or right of the text. The anchor 0 means the nearer side.
double AttachmentX(const CKvDrwLeader& leader, const DrwBox& text) {
  TPSLeaderStart start;
  std::int32_t anchor = -1;
  leader.GetStartPoint(start);
  leader.GetAnchorPoint(anchor);
  // An offset that still has its default value counts as none.
  if (start.anchorDelta == TPSLeaderStart{}.anchorDelta) start.anchorDelta = 0;
  // For a text from 10 to 30 and a start at 18, the distances are 8 and 12, so anchor 0 goes left;
  // a tie goes left too. An anchor that is neither 0 nor 1, such as the initial -1, goes right.
  const bool isLeft =
      anchor == 1 || (anchor == 0 && std::abs(start.x - text.xMin) <= std::abs(start.x - text.xMax));
  return isLeft ? text.xMin - start.anchorDelta : text.xMax + start.secondAnchorValue;
}

}  // namespace

CKv_ERROR CKvDrwText::ComputeTextBox(const TPSTextData& data, const TPSTextFrame& frame, DrwBox& box) {
  std::string text;
  std::vector<TPSTextRun> runs;
  // Only short memory ends the work here. Other failures leave the text or the runs as they were
  // read, and without runs or a wrapping width the answer is CKV_NOTHING.
  if (data.formatted &&
      (data.formatted->GetText(text) == CKV_NOT_BUILT || data.formatted->GetRuns(runs) == CKV_NOT_BUILT))
    return CKV_NOT_BUILT;

  LineSetter setter(data.wrappingWidth);
  for (const TPSTextRun& run : runs) {
    // Both ends of a run are inclusive, so 2 to 4 are three bytes. The start must lie in the text,
    // since substr throws beyond it; an end that is too far is cut off by substr.
    if (!IsInside(run.first, CountOf(text)) || run.last < run.first) continue;
    const auto first = static_cast<std::size_t>(run.first), last = static_cast<std::size_t>(run.last);
    setter.AddRun(std::string_view(text).substr(first, last - first + 1), run.style);
  }
  setter.EndLine();
  if (setter.Width() == 0) return CKV_NOTHING;
  // The last run's character height stands for all lines, also where the runs differ.
  const double height = HeightOfLines(setter.Lines(), runs.empty() ? 0 : runs.back().style.height, frame);
  box = PlaceTextBox(setter.Width(), height, frame.anchor, data);
  return CKV_DONE;
}

CKv_ERROR CKvDrwText::GetBoundingBox(DrwBox& box) const {
  TPSTextData data;
  DrwTextStyle style;
  TPSTextFrame frame;
  DrwBox text;
  if (GetTextData(data, style) == CKV_NOT_BUILT) return CKV_NOT_BUILT;
  GetFrame(frame);
  if (const CKv_ERROR status = ComputeTextBox(data, frame, text); status != CKV_DONE) return status;

  return Guarded([&] {
    // Taken from the text alone; the box that grows with the leaders would shift the height.
    const std::optional<double> height = AttachmentHeight(document_.GetStandard().Name(), text);
    DrwBox whole = text;
    LeaderSet met;
    for (const Object* leader : Listed(object_, "LeaderList")) {
      // A leader that an earlier one already reached as a descendant gets no point of its own at
      // the text.
      if (!IsReadableLeader(leader) || met.contains(leader)) continue;
      AddLeaders(leader, transform_, met, whole);
      if (height)
        whole.Add(DrwPoint{AttachmentX(CKvDrwLeader({*leader, document_, transform_}), text), *height});
    }
    // Written last, so that a failure within leaves the caller's box as it was.
    box = whole;
    return CKV_DONE;
  });
}

CKv_ERROR CKvDrwLeader::GetBoundingBox(DrwBox& box) const {
  if (!IsReadableLeader(object_)) return CKV_NOTHING;
  return Guarded([&] {
    // A box needs a first point to start from; AddLeaders adds the same point again without
    // effect.
    DrwBox whole = DrwBox::At(transform_.MapPoint({RealAt(object_, "XList"), RealAt(object_, "YList")}));
    LeaderSet met;
    AddLeaders(object_, transform_, met, whole);
    box = whole;
    return CKV_DONE;
  });
}
