/*
 * Pins down what freshly constructed API objects hold, which is what a host gets for the fields it
 * leaves alone. The tests do not depend on one another: two compare new objects with literal
 * numbers, one ties magnitude codes to the rows of norvlumo::Magnitudes, and the last drives a
 * setter that has to keep two fields in step.
 */
#include <gtest/gtest.h>

#include "norvlumo/api/values.h"
#include "norvlumo/format/magnitudes.h"

namespace {

TEST(Defaults, EachAnnotationHasItsOwnPlaceAndFrame) {
  struct Case {
    const char* annotation;
    // Refers into the objects declared below, so these must outlive the array of cases.
    const KvWViewSet& viewSet;
    int anchorPos;
    bool isLeader;
    const KvWTextProperties& textProperties;
    int frameType;
    double fontSize;
  };
  const KvWDrwText text;
  const KvWDrwFlagNote note;
  const KvWDrwNoteObjectAttribute attribute;
  const KvWDrwRoughness roughness;
  const KvWDrwGeometricalTolerance tolerance;
  const KvWDrwDatumElement datum;
  const KvWDrwDatumTarget target;
  const KvWCapture capture;
  // No single default would fit all rows: roughness and capture have no leader, the two notes have
  // frame type 7, and the capture's font size is 3.5 where the others have 0.2.
  const Case cases[] = {
      {"text", text.viewSet, 0, true, text.textProperties, 0, 0.2},
      {"flag note", note.viewSet, 0, true, note.textProperties, 7, 0.2},
      {"note object attribute", attribute.viewSet, 0, true, attribute.textProperties, 7, 0.2},
      {"roughness", roughness.viewSet, 5, false, roughness.textProperties, 0, 0.2},
      {"tolerance", tolerance.viewSet, 1, true, tolerance.textProperties, 0, 0.2},
      {"datum", datum.viewSet, 4, true, datum.textProperties, 0, 0.2},
      {"datum target", target.viewSet, 0, true, target.textProperties, 0, 0.2},
      {"capture", capture.viewSet, 0, false, capture.textProperties, 0, 3.5},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.annotation);
    EXPECT_EQ(c.viewSet.anchorPos, c.anchorPos);
    EXPECT_EQ(c.viewSet.isLeader, c.isLeader);
    EXPECT_EQ(c.textProperties.frameType, c.frameType);
    EXPECT_EQ(c.textProperties.fontSize, c.fontSize);
  }
}

TEST(Defaults, EachClassKnowsItsKind) {
  // Nothing is called after construction, so each class has to set its own number while it is
  // built.
  EXPECT_EQ(KvWIsotropicMaterial().analysisKind, 0);
  EXPECT_EQ(KvWOrthotropicMaterial2D().analysisKind, 1);
  EXPECT_EQ(KvWFiberMaterial().analysisKind, 2);
  EXPECT_EQ(KvWHoneyCombMaterial().analysisKind, 3);
  EXPECT_EQ(KvWOrthotropicMaterial3D().analysisKind, 4);
  EXPECT_EQ(KvWAnIsotropicMaterial().analysisKind, 5);

  EXPECT_EQ(KvWCGR2DPolyLine().primitiveType, 0);
  EXPECT_EQ(KvWCGR2DArcCircle().primitiveType, 1);
  EXPECT_EQ(KvWCGR2DArcEllipse().primitiveType, 2);
  EXPECT_EQ(KvWCGR2DPolygon().primitiveType, 3);
  EXPECT_EQ(KvWCGR2DRectangle().primitiveType, 4);
  EXPECT_EQ(KvWCGR2DGeometricText().primitiveType, 5);
  EXPECT_EQ(KvWCGRArrowSymbol().primitiveType, 6);
}

TEST(MagnitudeCodes, NameTheirRowOfTheTable) {
  const auto magnitudes = norvlumo::Magnitudes();
  // The codes index the table directly, so a row inserted or moved without its code breaks the
  // pairing. Code and row may differ in name, as VELOCITY and SPEED do.
  EXPECT_EQ(magnitudes[KvW_STRING].name, "String");
  EXPECT_EQ(magnitudes[KvW_VELOCITY].name, "SPEED");
  EXPECT_EQ(magnitudes[KvW_Exothermy].name, "Exothermy");
  // The general magnitudes start right behind this code; a code added after it has to move that
  // constant too.
  EXPECT_EQ(KvW_SPECIFICHEATCAPACITYCUBICPART + 1, norvlumo::kFirstGeneralMagnitude);
}

TEST(DatumTarget, HasADiameterExactlyWithItsSymbol) {
  KvWDrwNonSemanticDatumTarget target;
  EXPECT_EQ(target.GetSymbolType(), -1);
  // One object runs through the symbols, so the flag must be switched off again as well as on: 2,
  // 1, 0, -1 give false, true, false, false.
  for (const int symbol : {2, 1, 0, -1}) {
    target.SetSymbolType(KvWDrwDatumTargetSymbolType(symbol));
    EXPECT_EQ(target.GetSymbolType(), symbol);
    EXPECT_EQ(target.hasDiameter, symbol == 1);
  }
}

}  // namespace
