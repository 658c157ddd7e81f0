// 3D annotations as a host makes them, one of each kind. All pass the checks as they are.
#pragma once

#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/api/values.h"

namespace norvlumo::testing {

inline constexpr KvWPlane kAnnotationPlane{{10, 20, 30}, {0, 1, 0}, {0, 0, 1}};

// Copies every line. The array that texts pointed to before is not freed, so this is for a field
// not yet filled.
inline void SetTexts(KvWText*& texts, int& count, const std::vector<std::string>& lines) {
  texts = new KvWText[lines.size()];
  count = 0;
  for (const std::string& line : lines) texts[count++].text = CopyText(line.c_str());
}

// Sets the place and the font size that the makers below share; the type needs a viewSet and
// textProperties, and the rest keeps its defaults.
template <typename Annotation>
Annotation Placed() {
  Annotation annotation;
  annotation.viewSet.viewPlane = kAnnotationPlane;
  annotation.viewSet.annotPos[0] = 5.0;
  annotation.viewSet.annotPos[1] = 7.5;
  annotation.viewSet.leaderPos[0] = -2.0;
  annotation.viewSet.leaderPos[1] = 3.0;
  annotation.textProperties.fontSize = 3.5;
  return annotation;
}

// Point i is (i + 1, -i - 1).
inline KvWLeader MakeLeader(int pointCount) {
  KvWLeader leader;
  leader.pointCount = pointCount;
  leader.xValues = new double[static_cast<std::size_t>(pointCount)];
  leader.yValues = new double[static_cast<std::size_t>(pointCount)];
  for (int i = 0; i < pointCount; ++i) leader.yValues[i] = -(leader.xValues[i] = i + 1);
  return leader;
}

// Works for the leaders of a view and for the children of a leader alike, as both are a pointer
// and a count. It replaces the pointer without freeing what it held.
inline void SetLeaders(KvWLeader*& leaders, int& count, std::vector<KvWLeader> given) {
  leaders = new KvWLeader[given.size()];
  count = 0;
  for (KvWLeader& leader : given) leaders[count++] = std::move(leader);
}
inline void SetLeaders(KvWViewSet& view, std::vector<KvWLeader> given) {
  SetLeaders(view.leaders.leaders, view.leaders.count, std::move(given));
}

// Two leaders; the first has a gap and two children.
inline std::vector<KvWLeader> LeaderTree() {
  KvWLeader parent = MakeLeader(2);
  parent.gapCount = 1;
  // One gap takes two numbers, so the array is twice as long as gapCount.
  parent.gaps = new double[2]{0.25, 0.5};
  SetLeaders(parent.children, parent.childCount, {MakeLeader(1), MakeLeader(3)});
  return {parent, MakeLeader(3)};
}

inline KvWDrwText MakeText(const std::string& line = "Break all edges") {
  auto text = Placed<KvWDrwText>();
  SetTexts(text.texts, text.textCount, {line});
  return text;
}

inline KvWDrwFlagNote MakeFlagNote(const std::string& name = "See the manual") {
  auto note = Placed<KvWDrwFlagNote>();
  SetTexts(note.nameTexts, note.nameCount, {name});
  // Fills the next free slot and raises the count with it.
  note.links[note.linkCount++] = CopyText("manual.pdf");
  return note;
}

inline KvWDrwNoteObjectAttribute MakeNoa(const char* name = "Weld here") {
  auto note = Placed<KvWDrwNoteObjectAttribute>();
  note.name = CopyText(name);
  note.featureName = CopyText("Weld");
  return note;
}

// A position of 0.1 to A and B.
inline KvWDrwGeometricalTolerance MakeTolerance() {
  auto tolerance = Placed<KvWDrwGeometricalTolerance>();
  tolerance.rowCount = 1;
  // A reference to the element of the new array, so that the lines below fill the row that the
  // tolerance holds.
  KvWToleranceDetails& row = *(tolerance.rows = new KvWToleranceDetails[1]);
  row.toleranceType = 10;
  SetTexts(row.valueTexts, row.valueCount, {"0.1"});
  // Slot 0 is for A and slot 1 for B; the letter A matches the default label of MakeDatum.
  SetTexts(row.referenceTexts[0], row.referenceCounts[0], {"A"});
  SetTexts(row.referenceTexts[1], row.referenceCounts[1], {"B"});
  return tolerance;
}

inline KvWDrwRoughness MakeRoughness() {
  auto roughness = Placed<KvWDrwRoughness>();
  // Fills the first field only; the others stay as a new roughness has them.
  SetTexts(roughness.fieldTexts[0], roughness.fieldCounts[0], {"Ra 3.2"});
  return roughness;
}

inline KvWDrwDatumElement MakeDatum(const std::string& label = "A") {
  auto datum = Placed<KvWDrwDatumElement>();
  datum.label = CopyText(label.c_str());
  return datum;
}

inline KvWDrwDatumTarget MakeTarget(const char* label = "A1") {
  auto target = Placed<KvWDrwDatumTarget>();
  target.label = CopyText(label);
  target.nonSemantic.upperText = CopyText("12");
  return target;
}

// A rectangle of 12.5 by 4 that establishes a datum.
inline KvWDrwDatumTarget MakeSemanticTarget(int datumId) {
  // Keeps the label and the upper text of the plain target; the type and the semantic part come on
  // top.
  KvWDrwDatumTarget target = MakeTarget();
  target.targetType = 1;
  target.semantic = {datumId, 3, {12.5, 4.0}};
  return target;
}

}  // namespace norvlumo::testing
