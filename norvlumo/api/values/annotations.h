// 3D annotations as a host describes them: texts, flag notes, roughness symbols, tolerances and datums, each
// with the properties of its text and its place in a view. An annotation owns all that it refers to.
#pragma once

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/format/annotation_codes.h"

// One piece of text. The annotation that holds it owns the text. Of a symbol it is the character in UTF-8, or
// its place in V5's symbol font, as the reader gives it: "D" is a diameter sign, "M" maximum material.
struct NORVLUMO_API KvWText {
  bool isSymbol = false;
  char* text = nullptr;

  void ForEachHeld(auto own) { own(text); }
};

namespace norvlumo {
struct TextPropertyFields {
  bool bold = false;
  bool italic = false;
  bool underline = false;
  KvWColor textColor = kWhite;
  char* fontName = nullptr;  // as its user sees it; null: "Monospac821 BT"
  double fontSize = 0.2;     // the height of capitals in millimetres: V5's own are 3.5, and 0.2 can't be read
  // One of KvTextFrame, up to the scored rectangle, with or without kFixedSize. A few count otherwise here:
  // 11 to 13 are a right and a left oblong and an ellipse, 60 to 63 a right, a left and a whole oblong and an
  // ellipse, all of fixed size.
  int frameType = 0;
  KvWColor frameColor = kWhite;

  void ForEachOwned(auto own) { own(fontName); }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWTextProperties : norvlumo::OwningValue<norvlumo::TextPropertyFields> {};

struct KvWLeader;

namespace norvlumo {
struct LeaderFields {
  int pointCount = 0;
  double* xValues = nullptr;  // the first point is the tip, at the geometry
  double* yValues = nullptr;
  int anchorPoint = 0;  // 0 is 9 for datums and their targets
  int gapCount = 0;
  double* gaps = nullptr;  // x and y of each
  int childCount = 0;
  KvWLeader* children = nullptr;

  void ForEachOwned(auto own) {
    own(xValues, pointCount);
    own(yValues, pointCount);
    own(gaps, gapCount, 2);
    own(children, childCount);
  }
};

struct LeaderListFields {
  int count = 0;
  KvWLeader* leaders = nullptr;

  void ForEachOwned(auto own) { own(leaders, count); }
};
}  // namespace norvlumo

// A leader line, from the geometry to the annotation; leaders nest to any depth.
struct NORVLUMO_API KvWLeader : norvlumo::OwningValue<norvlumo::LeaderFields> {};
struct NORVLUMO_API KvWLeaderMultiple : norvlumo::OwningValue<norvlumo::LeaderListFields> {};

// Where an annotation stands. Positions and the points of leaders are x and y in the view plane.
struct NORVLUMO_API KvWViewSet {
  // A new one has no axes: the host gives two of unit length, within 1e-3, and at right angles, with a dot
  // product of 2e-3 at most: three decimals are enough. Else the annotation or capture is refused with -1.
  KvWPlane viewPlane;
  double leaderPos[2] = {};  // the tip of a single leader; a roughness symbol stands here
  double shiftDist = 0.0;
  double annotPos[2] = {};  // where the annotation stands; a roughness symbol doesn't use it
  int anchorPos = 0;        // the text's point at annotPos: 0 top left to 8 bottom right, column by column
  bool isLeader = true;     // one leader to leaderPos, unless there is a list of leaders
  bool isParallelToScreen = false;  // it always faces the user, and keeps its size whatever the zoom
  KvWLeaderMultiple leaders;
};

namespace norvlumo {
struct DrawingTextFields {
  KvWTextProperties textProperties;
  KvWViewSet viewSet;
  int textCount = 0;
  KvWText* texts = nullptr;

  void ForEachOwned(auto own) { own(texts, textCount); }
};

// What flag notes and note object attributes begin with.
struct LinkedNoteFields {
  LinkedNoteFields() { textProperties.frameType = 7; }

  KvWTextProperties textProperties;
  KvWViewSet viewSet;
  char* hiddenText = nullptr;
  int linkCount = 0;
  char* links[49] = {};  // the addresses of hyperlinks

  void ForEachOwned(auto own) {
    own(hiddenText);
    for (char*& link : links) own(link);
  }
};

struct FlagNoteFields : LinkedNoteFields {
  int nameCount = 0;
  KvWText* nameTexts = nullptr;

  void ForEachOwned(auto own) {
    LinkedNoteFields::ForEachOwned(own);
    own(nameTexts, nameCount);
  }
};

struct NoteObjectAttributeFields : LinkedNoteFields {
  char* name = nullptr;
  char* featureName = nullptr;
  char* featureName2 = nullptr;  // taken when there is no featureName
  bool enhanced = true;

  void ForEachOwned(auto own) {
    LinkedNoteFields::ForEachOwned(own);
    own(name);
    own(featureName);
    own(featureName2);
  }
};

struct RoughnessFields {
  RoughnessFields() {
    viewSet.anchorPos = 5;
    viewSet.isLeader = false;
  }

  KvWTextProperties textProperties;
  KvWViewSet viewSet;
  int surfaceLay = KvSurfaceLay::kNone;
  int roughnessContact = KvRoughnessContact::kWithLine;  // any other number counts as this
  int roughnessType = KvRoughnessType::kBasic;           // likewise
  int fieldCounts[8] = {};
  KvWText* fieldTexts[8] = {};  // below V5R13 the first six are kept

  void ForEachOwned(auto own) {
    for (int i = 0; i < 8; ++i) own(fieldTexts[i], fieldCounts[i]);
  }
};

struct ToleranceRowFields {
  int toleranceType = 0;  // one of KvToleranceType
  int valueCount = 0;
  KvWText* valueTexts = nullptr;
  int referenceCounts[3] = {};
  KvWText* referenceTexts[3] = {};  // the datums, up to the first that is missing; types 1 to 4 have none

  void ForEachOwned(auto own) {
    own(valueTexts, valueCount);
    for (int i = 0; i < 3; ++i) own(referenceTexts[i], referenceCounts[i]);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWDrwText : norvlumo::OwningValue<norvlumo::DrawingTextFields> {};
struct NORVLUMO_API KvWDrwFlagNote : norvlumo::OwningValue<norvlumo::FlagNoteFields> {};
struct NORVLUMO_API KvWDrwNoteObjectAttribute : norvlumo::OwningValue<norvlumo::NoteObjectAttributeFields> {};
struct NORVLUMO_API KvWDrwRoughness : norvlumo::OwningValue<norvlumo::RoughnessFields> {};

// One row of a geometrical tolerance.
struct NORVLUMO_API KvWToleranceDetails : norvlumo::OwningValue<norvlumo::ToleranceRowFields> {};

namespace norvlumo {
struct GeometricalToleranceFields {
  GeometricalToleranceFields() { viewSet.anchorPos = 1; }

  KvWViewSet viewSet;
  int rowCount = 0;
  KvWToleranceDetails* rows = nullptr;
  KvWTextProperties textProperties;
  int upperTextCount = 0;
  KvWText* upperTexts = nullptr;
  int lowerTextCount = 0;
  KvWText* lowerTexts = nullptr;

  void ForEachOwned(auto own) {
    own(rows, rowCount);
    own(upperTexts, upperTextCount);
    own(lowerTexts, lowerTextCount);
  }
};

struct DatumElementFields {
  DatumElementFields() { viewSet.anchorPos = 4; }

  char* label = nullptr;
  KvWTextProperties textProperties;
  KvWViewSet viewSet;

  void ForEachOwned(auto own) { own(label); }
};
}  // namespace norvlumo

// It is only drawn: who asks the reader what it means finds neither value nor datums.
struct NORVLUMO_API KvWDrwGeometricalTolerance : norvlumo::OwningValue<norvlumo::GeometricalToleranceFields> {
};
struct NORVLUMO_API KvWDrwDatumElement : norvlumo::OwningValue<norvlumo::DatumElementFields> {};

struct NORVLUMO_API KvWDrwSemanticDatumTarget {
  // What GetDatumElementID gives. A datum without geometry takes no targets; one on a face takes those on
  // other geometry only after its body is made. What it doesn't take is only drawn.
  int datumId = 0;
  int targetForm = 1;         // 1 point, 2 circular, 3 rectangular
  double dimensions[2] = {};  // the diameter, or both sides
};

// -1 unset, 0 none, 1 diameter, 2 square.
enum KvWDrwDatumTargetSymbolType : int {};

namespace norvlumo {
struct NonSemanticDatumTargetFields {
  char* upperText = nullptr;
  bool hasDiameter = false;
  KvWDrwDatumTargetSymbolType symbolType{-1};

  void ForEachOwned(auto own) { own(upperText); }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWDrwNonSemanticDatumTarget
    : norvlumo::OwningValue<norvlumo::NonSemanticDatumTargetFields> {
  void SetSymbolType(KvWDrwDatumTargetSymbolType type);
  KvWDrwDatumTargetSymbolType GetSymbolType() const { return symbolType; }
};

namespace norvlumo {
struct DatumTargetFields {
  KvWDrwSemanticDatumTarget semantic;
  KvWDrwNonSemanticDatumTarget nonSemantic;
  int targetType = 2;  // 1: the semantic part counts
  char* label = nullptr;
  KvWTextProperties textProperties;
  KvWViewSet viewSet;

  void ForEachOwned(auto own) { own(label); }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWDrwDatumTarget : norvlumo::OwningValue<norvlumo::DatumTargetFields> {};
