// Points, directions, colours, boxes and the enumerations that nearly every operation takes.
#pragma once

#include "norvlumo/api/values/owning_value.h"

// A point or a direction.
struct KvWVector {
  double x = 0.0;
  double y = 0.0;
  double z = 0.0;
};

// Each component 0 to 255; -1 in all three where a value leaves its colour unset.
struct KvWColor {
  int r = 0;
  int g = 0;
  int b = 0;
};

namespace norvlumo {
inline constexpr KvWColor kUnsetColor{-1, -1, -1};
inline constexpr KvWColor kWhite{255, 255, 255};
}  // namespace norvlumo

// A 4 x 4 matrix: row i, column j at 4 * i + j. The first three rows are the axes, the last is the
// origin: elements 12 to 14. A new one is all zeros, and is refused with -1 until each axis has a length; so
// is one with its origin in the last column. Operations take a null pointer for no transformation.
struct KvWTransform {
  double elements[16] = {};
};

struct KvWPlane {
  KvWVector origin;
  KvWVector uVector;
  KvWVector vVector;
};

// An interval, or a point (u, v) in the parameter space of a surface.
struct KvWLimit {
  double first = 0.0;
  double second = 0.0;
};

// Types of a camera; every other value counts as perspective.
enum { KvW_PERSPECTIVE = 0, KvW_PARALLEL = 1 };

struct KvWCamera {
  double focus = 0.0;  // the distance from the eye to what it looks at; not negative, and 0 counts as 500
  // Half of the angle that a perspective camera sees from top to bottom, in degrees (0 counts as 13.5), or
  // the zoom of a parallel one (0 counts as 0.0083306), which sees 2 / zoom millimetres.
  double param = 0.0;
  int type = KvW_PERSPECTIVE;
  KvWVector origin;  // the eye
  KvWVector sight;   // the direction in which it looks, of any length but 0
  KvWVector zenith;  // upwards, likewise, and at right angles to the sight; three decimals are enough
};

// The entities that the last assembly of a shell complained about.
struct KvWShellErrDetails {
  int count = 0;
  int* ids = nullptr;
};

struct NORVLUMO_API KvWBoundingBox {
  double min[3] = {};
  double max[3] = {};
};

struct NORVLUMO_API KvWBoundingSphere {
  float radius = -1.0F;  // negative: no sphere
  float center[3] = {};
};

enum KvWVisibility : int { KvW_HIDE = 0, KvW_SHOW = 1 };

// The V5 release that a document is written for, less 10: 0 to 22.
enum KvWV5Rx : int {};

// Every value but 0 means one direction, from the origin on.
enum KvW_InfiniteLineType : int { KvW_INFINITELINE_BOTHDIRECTION = 0, KvW_INFINITELINE_ONEDIRECTION = 1 };

// What a CGR document creates: 0 curve, 1 sheet body, 2 solid body.
enum KvW_CGREntityType : int {};

// Which end of an edge curve a point marks: 0 start, 1 end.
enum KvWParamType : int {};

namespace norvlumo {
struct AxisLineFields {
  char* name = nullptr;
  int layer = -1;
  char* layerName = nullptr;
  KvWColor color = kUnsetColor;
  int visibility = KvW_SHOW;
  int axisType = 0;              // 0 normal to the circle, 1 along the reference direction, 2 normal to it
  KvWVector referenceDirection;  // in the circle's plane; read for axis types 1 and 2

  void ForEachOwned(auto own) {
    own(name);
    own(layerName);
  }
};
}  // namespace norvlumo

// The axis line of a circle.
struct NORVLUMO_API KvWAxisLine : norvlumo::OwningValue<norvlumo::AxisLineFields> {};
