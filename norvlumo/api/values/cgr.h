// Annotations of CGR documents: lines, arcs, texts and arrows, already drawn in the plane of the annotation.
// All coordinates lie in that plane; the angles of arcs are radians. Values own what they point at.
#pragma once

#include "norvlumo/api/values/geometry.h"

struct NORVLUMO_API KvWCGRGraphicPrimitive {
  explicit KvWCGRGraphicPrimitive(int type = 0) : primitiveType(type) {}
  KvWCGRGraphicPrimitive(const KvWCGRGraphicPrimitive&) = default;
  KvWCGRGraphicPrimitive& operator=(const KvWCGRGraphicPrimitive&) = default;
  virtual ~KvWCGRGraphicPrimitive() = default;

  int primitiveType;  // each class below sets its own
  KvWColor color = norvlumo::kWhite;
};

// A copy of the same class; null when it is none of the library's, nor derived from one.
NORVLUMO_API KvWCGRGraphicPrimitive* Clone(const KvWCGRGraphicPrimitive& primitive);

namespace norvlumo {
inline constexpr float kFullTurn = 6.2831855F;  // radians

struct CgrPolyLineFields : KvWCGRGraphicPrimitive {
  CgrPolyLineFields() : KvWCGRGraphicPrimitive(0) {}

  int lineType = 0;
  int pointCount = 0;
  float* points = nullptr;  // x and y of each

  void ForEachOwned(auto own) { own(points, pointCount, 2); }
};

struct CgrPolygonFields : KvWCGRGraphicPrimitive {
  CgrPolygonFields() : KvWCGRGraphicPrimitive(3) {}

  int pointCount = 0;
  float* points = nullptr;  // x and y of each

  void ForEachOwned(auto own) { own(points, pointCount, 2); }
};

struct CgrTextFields : KvWCGRGraphicPrimitive {
  CgrTextFields() : KvWCGRGraphicPrimitive(5) {}

  float position[2] = {};
  float geometry[8] = {};    // these, the values and the final value are stored as they are given
  char* fontFile = nullptr;  // without an extension of three letters or more: "Monos.pfb"
  char* text = nullptr;      // UTF-8 of the basic plane; null is a blank
  float values[4] = {3.5F, 0.0F, 1.0F, 0.0F};
  int finalValue = 0;

  void ForEachOwned(auto own) {
    own(fontFile);
    own(text);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWCGR2DPolyLine : norvlumo::OwningValue<norvlumo::CgrPolyLineFields> {};

struct NORVLUMO_API KvWCGR2DArcCircle : KvWCGRGraphicPrimitive {
  KvWCGR2DArcCircle() : KvWCGRGraphicPrimitive(1) {}

  float center[2] = {};
  float radius = 1.0F;
  float startAngle = 0.0F;
  float endAngle = norvlumo::kFullTurn;
};

struct NORVLUMO_API KvWCGR2DArcEllipse : KvWCGRGraphicPrimitive {
  KvWCGR2DArcEllipse() : KvWCGRGraphicPrimitive(2) {}

  float center[2] = {};
  float firstRadius = 1.0F;
  float secondRadius = 1.0F;
  float startAngle = 0.0F;
  float endAngle = norvlumo::kFullTurn;
  float seventhValue = 0.0F;  // not stored
};

struct NORVLUMO_API KvWCGR2DPolygon : norvlumo::OwningValue<norvlumo::CgrPolygonFields> {};

struct NORVLUMO_API KvWCGR2DRectangle : KvWCGRGraphicPrimitive {
  KvWCGR2DRectangle() : KvWCGRGraphicPrimitive(4) {}

  float bottomLeft[2] = {};
  float topRight[2] = {};
};

struct NORVLUMO_API KvWCGR2DGeometricText : norvlumo::OwningValue<norvlumo::CgrTextFields> {};

struct NORVLUMO_API KvWCGRArrowSymbol : KvWCGRGraphicPrimitive {
  KvWCGRArrowSymbol() : KvWCGRGraphicPrimitive(6) { InitializeDefaultValues(); }
  void InitializeDefaultValues();

  float point[2] = {};
  float direction[2] = {};
  float size;   // millimetres
  float angle;  // degrees
  int symbolType = 0;
};

struct NORVLUMO_API KvWCGRLeader {
  KvWCGR2DPolyLine line;
  KvWCGRArrowSymbol arrow;  // in the colour of the line
};

namespace norvlumo {
struct CgrFrameFields {
  int shapeCount = -1;  // no frame
  KvWCGRGraphicPrimitive** shapes = nullptr;

  void ForEachOwned(auto own) { own(shapes, shapeCount); }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWCGRFrame : norvlumo::OwningValue<norvlumo::CgrFrameFields> {};

namespace norvlumo {
// A 4 x 4 matrix, row by row; the identity unless told otherwise.
struct CgrMatrix {
  float elements[16] = {1.0F, 0.0F, 0.0F, 0.0F, 0.0F, 1.0F, 0.0F, 0.0F,
                        0.0F, 0.0F, 1.0F, 0.0F, 0.0F, 0.0F, 0.0F, 1.0F};
};

struct CgrAnnotationFields {
  int annotationType = 0;  // 1 text, 2 flag note, 3 tolerance, 4 datum, 5 datum target, 6 roughness
  CgrMatrix transformation;
  KvWBoundingSphere boundingSphere;
  int primitiveCount = 0;
  KvWCGRGraphicPrimitive** primitives = nullptr;
  int leaderCount = 0;
  KvWCGRLeader* leaders = nullptr;
  KvWCGRFrame frame;
  int viewPlaneId = -1;  // what the creation of its plane gave

  void ForEachOwned(auto own) {
    own(primitives, primitiveCount);
    own(leaders, leaderCount);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWCGRAnnotation : norvlumo::OwningValue<norvlumo::CgrAnnotationFields> {};

// The plane that shows the axes of annotations. Its colours are not stored, and a file
// without annotations has none.
struct NORVLUMO_API KvWCGRViewPlane {
  norvlumo::CgrMatrix firstTransformation;
  norvlumo::CgrMatrix secondTransformation;
  bool isAxisLines = true;
  KvWCGR2DPolyLine axisLines[3];
  KvWCGRArrowSymbol arrowSymbols[3];
  bool isViewFrame = true;
  KvWCGR2DRectangle frame;
  KvWBoundingSphere boundingSphere;
};
