// Named views, scenes, section planes and captures.
#pragma once

#include "norvlumo/api/values/annotations.h"

namespace norvlumo {
struct PartNamedViewFields {
  char* name = nullptr;
  KvWCamera camera;

  void ForEachOwned(auto own) { own(name); }
};

struct ProductNamedViewFields {
  char* name = nullptr;
  int layer = -1;
  KvWColor color = kUnsetColor;
  int visibility = KvW_SHOW;
  KvWCamera camera;

  void ForEachOwned(auto own) { own(name); }
};

struct SceneComponentFields {
  int componentId = 0;      // 0: the product itself
  int subComponentId = -1;  // -1: the component itself
  // From V5R13 a scene needs one, and holds its targets alone, with all above and below them.
  bool targetComponent = false;
  KvWColor color = kUnsetColor;
  int visibility = KvW_SHOW;  // never unset: a hidden component that a scene only moves is shown there
  int transparency = -1;
  KvWTransform* transformation = nullptr;  // relative to what holds it, not to the product

  void ForEachOwned(auto own) { own(transformation); }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWPartNamedView : norvlumo::OwningValue<norvlumo::PartNamedViewFields> {};
struct NORVLUMO_API KvWProductNamedView : norvlumo::OwningValue<norvlumo::ProductNamedViewFields> {};

// How a scene shows one component; what is unset stays as it is. Below V5R13 a sub-component cannot be moved.
struct NORVLUMO_API KvWSceneComp : norvlumo::OwningValue<norvlumo::SceneComponentFields> {};

namespace norvlumo {
struct SceneFields {
  char* name = nullptr;
  int imageSize = 0;
  unsigned char* imageBytes = nullptr;  // a JPEG file; a scene needs an image, a camera and a component
  int visibility = KvW_SHOW;
  KvWCamera* camera = nullptr;
  int componentCount = 0;
  KvWSceneComp* components = nullptr;

  void ForEachOwned(auto own) {
    own(name);
    own(imageBytes, imageSize);
    own(camera);
    own(components, componentCount);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWScene : norvlumo::OwningValue<norvlumo::SceneFields> {};

struct NORVLUMO_API KvWGridDetails {
  bool automaticFiltering = false;
  double width = 100.0;
  double height = 100.0;
  int mode = 0;   // 1 relative, else absolute
  int style = 0;  // 1 crosses, else lines
};

namespace norvlumo {
struct ResultsWindowFields {
  bool visualisation = false;
  bool gridMode = false;
  bool clashDetection = false;
  KvWGridDetails* gridDetails = nullptr;

  void ForEachOwned(auto own) { own(gridDetails); }
};

struct InterferenceFields {
  int componentId = 0;
  KvWColor color = kUnsetColor;
  int segmentCount = 0;
  int* pointsOnEachSegment = nullptr;  // they add up to pointCount
  int pointCount = 0;
  double* pointCoordinates = nullptr;  // x, y and z of each

  void ForEachOwned(auto own) {
    own(pointsOnEachSegment, segmentCount);
    own(pointCoordinates, pointCount, 3);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWResultsWindow : norvlumo::OwningValue<norvlumo::ResultsWindowFields> {};

// Where a section cuts one component.
struct NORVLUMO_API KvWInterference : norvlumo::OwningValue<norvlumo::InterferenceFields> {};

namespace norvlumo {
struct SectionPlaneFields {
  bool hasResultsWindow = false;
  bool cutMode = false;  // else it draws lines, and cuts nothing away
  int layer = -1;
  char* name = nullptr;
  double height = 2.0;  // it cuts only within height and width about the origin: 2 mm show nothing
  double width = 2.0;
  double thickness = 0.4;
  KvWColor color = kUnsetColor;
  KvWColor secondColor = kUnsetColor;
  KvWVector origin;
  KvWVector uDirection{0.0, 1.0, 0.0};  // of any length but 0; all three are perpendicular, within 1e-5
  KvWVector vDirection{0.0, 0.0, 1.0};
  KvWVector wDirection{1.0, 0.0, 0.0};
  int visibility = KvW_SHOW;
  int mode = 0;
  int freezeMode = 0;  // 2 frozen
  KvWResultsWindow* resultsWindow = nullptr;
  int interferenceCount = 0;
  KvWInterference* interferences = nullptr;
  int componentCount = 0;
  int* componentIds = nullptr;

  void ForEachOwned(auto own) {
    own(name);
    own(resultsWindow);
    own(interferences, interferenceCount);
    own(componentIds, componentCount);
  }
};

struct CaptureFields {
  CaptureFields() {
    textProperties.fontSize = 3.5;
    viewSet.viewPlane.uVector = {-1.0, -1.0, -1.0};  // no view plane given
    viewSet.isLeader = false;
  }

  char* name = nullptr;
  char* hiddenText = nullptr;
  KvWTextProperties textProperties;
  KvWViewSet viewSet;
  KvWVisibility visibility = KvW_SHOW;
  bool threeDState = false;
  bool clippingPlane = false;
  bool activeViewState = false;
  bool currentState = false;
  int namedViewId = 0;  // from 1; 0: none
  int layer = -1;
  char* layerName = nullptr;
  bool manageHideShowBody = false;

  void ForEachOwned(auto own) {
    own(name);
    own(hiddenText);
    own(layerName);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWSectionPlane : norvlumo::OwningValue<norvlumo::SectionPlaneFields> {};

// A view of the annotations of a part, with what it shows of them.
struct NORVLUMO_API KvWCapture : norvlumo::OwningValue<norvlumo::CaptureFields> {};
