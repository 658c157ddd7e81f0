#include "norvlumo/annotations/annotation_values.h"

#include <algorithm>
#include <initializer_list>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/api/codes.h"
#include "norvlumo/records/document_links.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/host_text.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

// The older elements of datums and targets hold no more.
constexpr int kMostFlatLeaders = 32, kMostFlatPoints = 15;

enum class LeaderRule { kIgnored, kFlat, kTrees };

template <typename Kind>
struct KindRow {
  int nullCode;
  LeaderRule leaders;
  bool needsFontSize;
  int (CCatiaV5File::*log)(const Kind&, int);
};
template <typename Kind>
constexpr KindRow<Kind> kRow{};
template <>
constexpr KindRow<KvWDrwText> kRow<KvWDrwText>{codes::kNoText, LeaderRule::kTrees, true,
                                               &CCatiaV5File::LogText};
template <>
constexpr KindRow<KvWDrwFlagNote> kRow<KvWDrwFlagNote>{codes::kNoFlagNote, LeaderRule::kTrees, true,
                                                       &CCatiaV5File::LogFlagNote};
template <>
constexpr KindRow<KvWDrwNoteObjectAttribute> kRow<KvWDrwNoteObjectAttribute>{
    codes::kNoNote, LeaderRule::kTrees, true, &CCatiaV5File::LogNoteObjectAttribute};
template <>
constexpr KindRow<KvWDrwGeometricalTolerance> kRow<KvWDrwGeometricalTolerance>{
    codes::kNoTolerance, LeaderRule::kTrees, true, &CCatiaV5File::LogGeomTolerance};
template <>
constexpr KindRow<KvWDrwRoughness> kRow<KvWDrwRoughness>{codes::kNoRoughness, LeaderRule::kIgnored, true,
                                                         &CCatiaV5File::LogRoughness};
template <>
constexpr KindRow<KvWDrwDatumElement> kRow<KvWDrwDatumElement>{codes::kNoLabel, LeaderRule::kFlat, false,
                                                               &CCatiaV5File::LogDatumElement};
template <>
constexpr KindRow<KvWDrwDatumTarget> kRow<KvWDrwDatumTarget>{codes::kNoDatumTarget, LeaderRule::kFlat, false,
                                                             &CCatiaV5File::LogDatumTarget};

// ---- Checks ----

int FirstOf(std::initializer_list<int> codes) {
  const auto found = std::ranges::find_if(codes, [](int code) { return code != 0; });
  return found != codes.end() ? *found : 0;
}

// Places are stored in the axes of their geometry, too: these stay numbers there.
bool AreNear(std::span<const double> places) {
  return std::ranges::all_of(places, [](double place) { return IsInReach(place); });
}

bool AreSound(const KvWLeader* leaders, int count, LeaderRule rule) {
  if (count <= 0) return true;
  if (leaders == nullptr || (rule == LeaderRule::kFlat && count > kMostFlatLeaders)) return false;
  return std::ranges::all_of(HostItems(leaders, count), [rule](const KvWLeader& leader) {
    const bool isFlat =
        leader.pointCount <= kMostFlatPoints && leader.gapCount <= 0 && leader.childCount <= 0;
    return (isFlat || rule != LeaderRule::kFlat) &&
           (leader.pointCount <= 0 || (leader.xValues != nullptr && leader.yValues != nullptr)) &&
           (leader.gapCount <= 0 || leader.gaps != nullptr) &&
           AreNear(HostItems(leader.xValues, leader.pointCount)) &&
           AreNear(HostItems(leader.yValues, leader.pointCount)) &&
           AreFinite(HostItems(leader.gaps, leader.gapCount, 2)) &&
           AreSound(leader.children, leader.childCount, rule);
  });
}

// The leader position counts where a leader begins there, or the symbol itself stands there.
template <typename Kind>
bool HasSoundNumbers(const Kind& annotation) {
  const KvWViewSet& view = annotation.viewSet;
  const bool hasPlaceOfLeader =
      std::is_same_v<Kind, KvWDrwRoughness> || HasSingleLeader(view) ||
      std::ranges::any_of(Leaders(view), [](const KvWLeader& leader) { return leader.pointCount < 1; });
  if constexpr (std::is_same_v<Kind, KvWDrwDatumTarget>) {
    if (annotation.targetType == kSemanticTarget && !AreFinite(annotation.semantic.dimensions)) return false;
  }
  const auto& [origin, u, v] = view.viewPlane;
  return AreInReach(origin, view.shiftDist) && AreViewAxes(u, v) && AreNear(view.annotPos) &&
         IsFinite(annotation.textProperties.fontSize) && (!hasPlaceOfLeader || AreNear(view.leaderPos));
}

template <typename Kind>
int CheckContent(const Kind&, const AnnotationChecks&) {
  return 0;
}
int CheckContent(const KvWDrwText& text, const AnnotationChecks&) {
  const auto hasText = [](const KvWText& line) { return line.text != nullptr; };
  return std::ranges::any_of(HostItems(text.texts, text.textCount), hasText) ? 0 : codes::kNoText;
}
int CheckContent(const KvWDrwGeometricalTolerance& tolerance, const AnnotationChecks&) {
  if (tolerance.rows == nullptr) return codes::kNoToleranceRow;
  if (tolerance.rows[0].toleranceType == 0) return codes::kNoToleranceType;
  return tolerance.rowCount < 1 ? codes::kNoToleranceRow : 0;
}
int CheckContent(const KvWDrwDatumTarget& target, const AnnotationChecks& checks) {
  return target.targetType == kSemanticTarget && !checks.hasGeometry ? -1 : 0;
}

template <typename Kind>
int Check(const Kind* annotation, const AnnotationChecks& checks) {
  if (annotation == nullptr) return kRow<Kind>.nullCode;
  constexpr LeaderRule kRule = kRow<Kind>.leaders;
  const KvWLeaderMultiple& list = annotation->viewSet.leaders;
  const int color = IsColor(annotation->textProperties.textColor) ? 0 : codes::kBadTextColor;
  const int leaders =
      kRule == LeaderRule::kIgnored || AreSound(list.leaders, list.count, kRule) ? 0 : codes::kBadLeaders;
  const int numbers = HasSoundNumbers(*annotation) ? 0 : -1;
  if constexpr (std::is_same_v<Kind, KvWDrwDatumElement>) {
    const int missing = annotation->label == nullptr ? codes::kNoLabel : 0;
    const bool isTaken =
        missing == 0 && checks.takenLabels != nullptr && checks.takenLabels->contains(annotation->label);
    const int taken = isTaken ? codes::kLabelTaken : 0;
    return checks.isOnCell ? FirstOf({color, missing, taken, leaders, numbers})
                           : FirstOf({missing, color, leaders, taken, numbers});
  } else {
    return FirstOf({CheckContent(*annotation, checks), color, leaders, numbers});
  }
}

// ---- Changes ----

enum class LineFeeds { kBlanked, kKept };

void Blank(char* text, LineFeeds lineFeeds) {
  for (; text != nullptr && *text != '\0'; ++text) {
    if (IsControlByte(*text) && (*text != '\n' || lineFeeds == LineFeeds::kBlanked)) *text = ' ';
  }
}
// Symbols can have the places of control characters.
void Blank(KvWText* texts, int count, LineFeeds lineFeeds = LineFeeds::kBlanked) {
  for (const KvWText& item : HostItems(texts, count)) {
    if (!item.isSymbol) Blank(item.text, lineFeeds);
  }
}

template <typename Kind>
void Clean(Kind&) {}
void Clean(KvWDrwText& text) { Blank(text.texts, text.textCount, LineFeeds::kKept); }
void Clean(KvWDrwFlagNote& note) {
  Blank(note.nameTexts, note.nameCount);
  Blank(note.hiddenText, LineFeeds::kKept);
}
void Clean(KvWDrwNoteObjectAttribute& note) {
  for (char* text : {note.name, note.hiddenText}) Blank(text, LineFeeds::kKept);
}
void Clean(KvWDrwGeometricalTolerance& tolerance) {
  Blank(tolerance.upperTexts, tolerance.upperTextCount);
  Blank(tolerance.lowerTexts, tolerance.lowerTextCount);
  for (KvWToleranceDetails& row : HostItems(tolerance.rows, tolerance.rowCount)) {
    row.ForEachOwned([](KvWText* texts, int count) { Blank(texts, count); });
  }
}
void Clean(KvWDrwRoughness& roughness) {
  roughness.ForEachOwned([](KvWText* texts, int count) { Blank(texts, count); });
}

template <typename Kind>
void MendFontSize(Kind& annotation) {
  double& size = annotation.textProperties.fontSize;
  if (kRow<Kind>.needsFontSize && size <= 0.0) size = KvWTextProperties().fontSize;
}

template <typename Kind>
Kind Copy(Kind& given) {
  if constexpr (std::is_same_v<Kind, KvWDrwText>) {
    MendFontSize(given);
  } else {
    Clean(given);
  }
  if constexpr (std::is_same_v<Kind, KvWDrwNoteObjectAttribute>) {
    for (char* name : {given.featureName, given.featureName2}) Blank(name, LineFeeds::kKept);
  }

  Kind copy = given;
  Clean(copy);
  MendFontSize(copy);
  if (kRow<Kind>.leaders == LeaderRule::kIgnored) copy.viewSet.leaders = {};
  if constexpr (std::is_same_v<Kind, KvWDrwDatumTarget>) {
    KvWDrwNonSemanticDatumTarget& symbol = copy.nonSemantic;
    symbol.SetSymbolType(symbol.symbolType == -1 ? KvWDrwDatumTargetSymbolType{symbol.hasDiameter}
                                                 : symbol.symbolType);
    // An empty text is none.
    for (char** text : {&copy.label, &symbol.upperText}) {
      if (!HasText(*text)) ReleaseText(std::exchange(*text, nullptr));
    }
  }
  return copy;
}

}  // namespace

AnnotationPointer PointerTo(Annotation& annotation) {
  return std::visit([](auto& value) { return AnnotationPointer(&value); }, annotation);
}

int CheckAnnotation(AnnotationPointer annotation, const AnnotationChecks& checks) {
  return std::visit(
      [&]<typename Kind>(const Kind* value) {
        if (const int refusal = Check(value, checks)) return refusal;
        if constexpr (std::is_base_of_v<LinkedNoteFields, Kind>) {
          for (const std::string_view address : Hyperlinks(*value)) Compose(HyperlinkLocator(address));
        }
        return 0;
      },
      annotation);
}

std::vector<std::string_view> Hyperlinks(const LinkedNoteFields& note) {
  std::vector<std::string_view> addresses;
  for (const char* address :
       HostItems(note.links, std::min(note.linkCount, static_cast<int>(std::size(note.links))))) {
    if (HasText(address)) addresses.emplace_back(address);
  }
  return addresses;
}

Annotation CopyAnnotation(AnnotationPointer annotation) {
  return std::visit([](auto* value) { return Annotation(Copy(*value)); }, annotation);
}

void AdjustAnnotation(AnnotationPointer annotation) {
  std::visit(
      [](auto* value) {
        Clean(*value);
        MendFontSize(*value);
      },
      annotation);
}

void LogAnnotation(CCatiaV5File& part, AnnotationPointer annotation, int id) {
  if (!part.IsJournalOn()) return;
  std::visit([&]<typename Kind>(Kind* value) { (part.*kRow<Kind>.log)(*value, id); }, annotation);
}

}  // namespace norvlumo
