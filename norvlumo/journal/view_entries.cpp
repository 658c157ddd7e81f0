// Journal entries of named views, captures, scenes and section planes.
#include <string>

#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/journal/view_blocks.h"
#include "norvlumo/session/document.h"

using norvlumo::EntryText;
using norvlumo::List;
using norvlumo::NameElement;
using norvlumo::SixDecimals;
using norvlumo::VisibilityWord;

namespace {

// Formats cameras, named views, scenes, section planes and captures as tagged text and journals
// each as one entry. The helpers append blocks to an EntryText owned by the calling method, which
// opens and closes the outer tag around them. Methods of CLogFile write through the document they
// are given and journal an entry even for a null pointer, with an empty text. Those of
// CCatiaV5File take references, write through their own object and return 0. The order of the
// calls is the order of the elements in the entry.
const char* OnOrOff(bool value) { return value ? "ON" : "OFF"; }

// Only the value 1 shows a scene or one of its components; named views are shown by every value but 0.
const char* SceneVisibilityWord(int visibility) { return VisibilityWord(visibility == KvW_SHOW); }

void AddSceneComponent(EntryText& text, const KvWSceneComp& component) {
  text.Open("ComponentDetails")
      .Element("ID", component.componentId)
      .Element("SubCompID", component.subComponentId)
      .Element("TargetComponent", component.targetComponent ? "true" : "false")
      .Element("Color", component.color)
      .Element("Transparency", component.transparency)
      .Element("CompVisib", SceneVisibilityWord(component.visibility));
  // The transformation is optional. Without one the Transform element is missing altogether,
  // rather than being written as an identity.
  if (component.transformation != nullptr) {
    text.Element("Transform", SixDecimals{List(component.transformation->elements)});
  }
  text.Close("ComponentDetails");
}

void AddResultsWindow(EntryText& text, const KvWResultsWindow& window) {
  text.Open("ResultWindowDetails")
      .Element("ClashDetection", OnOrOff(window.clashDetection))
      .Element("GridMode", OnOrOff(window.gridMode));
  // The grid block depends on the pointer alone, not on GridMode, so the mode can be ON with no
  // details after it.
  if (const KvWGridDetails* grid = window.gridDetails) {
    text.Open("GridDetails")
        .Element("Height", grid->height)
        .Element("Width", grid->width)
        .Element("Mode", grid->mode == 1 ? "KvWRelative;" : "KvWAbsolute")  // the semicolon belongs to it
        .Element("Style", grid->style == 1 ? "KvWCrosses" : "KvWLines")
        .Element("AutomaticFiltering", OnOrOff(grid->automaticFiltering))
        .Close("GridDetails");
  }
  text.Close("ResultWindowDetails");
}

void AddInterference(EntryText& text, const KvWInterference& interference) {
  text.Element("CompID", interference.componentId)
      .Element("Color", interference.color)
      .Element("nPoints", interference.pointCount)
      .Open("PointCoord");
  // The PointCoord tags are written in either case, so missing coordinates leave an empty element
  // rather than none.
  if (interference.pointCoordinates != nullptr) {
    const double* point = interference.pointCoordinates;
    // The array holds three doubles for each point, hence the step of 3; pointCount counts points,
    // so 2 points need 6 doubles. The separator goes in front of each point but the first, which
    // leaves no trailing comma.
    for (int i = 0; i < interference.pointCount; ++i, point += 3) {
      text.Text(i > 0 ? ",\n" : "").Joined(point[0], point[1], point[2]);
    }
  }
  text.Close("PointCoord")
      .Element("nSegments", interference.segmentCount)
      .Element("PointsOnEachSegment", List(interference.segmentCount, interference.pointsOnEachSegment));
}

}  // namespace

// The default view has no name of its own, so the entry always carries this fixed one, even when
// the camera is null.
void CLogFile::LogDefaultCameraView(const KvWCamera* camera, int id, Document document) {
  EntryText text;
  if (camera != nullptr) {
    text.Open("DefaultCamViewsDetails");
    AddCamera(text, *camera);
    text.Close("DefaultCamViewsDetails");
  }
  document.WriteJournalEntity("DefaultNamedView", id, NameElement("* Document Default Camera"), text);
}

// The name is declared outside the null check because the entry is written in both cases; for a
// null view it stays empty.
void CLogFile::ProductNamedViews(const KvWProductNamedView* view, int id, Document document) {
  std::string name;
  EntryText text;
  if (view != nullptr) {
    name = NameElement(view->name);
    text.Open("NamedViewsDetails");
    AddCamera(text, view->camera);
    text.Element("CameraVisib", VisibilityWord(view->camera.type == KvW_PARALLEL))
        .Element("Layer", view->layer)
        .Element("Visibility", VisibilityWord(view->visibility != KvW_HIDE))
        .Element("Color", view->color)
        .Close("NamedViewsDetails");
  }
  document.WriteJournalEntity("KvWProductNamedView", id, name, text);
}

void CLogFile::Scenes(const KvWScene* scene, int id, Document document) {
  EntryText text;
  if (scene != nullptr) {
    text.Open("Scene");
    // The camera's elements are written out here because a scene orders them differently from
    // AddCamera: Focus comes first and Type next to last. Calling the shared helper would change
    // the entry.
    if (const KvWCamera* camera = scene->camera) {
      text.Open("CameraData")
          .Element("Focus", camera->focus)
          .Element("Origin", camera->origin)
          .Element("Sight", camera->sight)
          .Element("Zenith", camera->zenith)
          .Element("Type", norvlumo::CameraTypeWord(camera->type))
          .Element("Param", camera->param)
          .Close("CameraData");
    }
    text.Element("CompCount", scene->componentCount);
    for (const KvWSceneComp& component : List(scene->componentCount, scene->components)) {
      AddSceneComponent(text, component);
    }
    text.Element("Visibility", SceneVisibilityWord(scene->visibility)).Close("Scene");
  }
  // The name has to be picked with its own null check, since this line also runs when there is no
  // scene.
  document.WriteJournalEntity("KvWScene", id, NameElement(scene == nullptr ? nullptr : scene->name), text);
}

void CLogFile::SectionPlane(const KvWSectionPlane* plane, int id, Document document) {
  std::string name;
  EntryText text;
  if (plane != nullptr) {
    name = NameElement(plane->name);
    text.Open("SectionPlaneDetails")
        .Element("CutMode", OnOrOff(plane->cutMode))
        .Element("ResultWindow", OnOrOff(plane->hasResultsWindow))
        .Element("Layer", plane->layer)
        .Element("Origin", plane->origin)
        .Element("U-dir", plane->uDirection)
        .Element("V-dir", plane->vDirection)
        .Element("W-dir", plane->wDirection)
        .Element("Height", plane->height)
        .Element("Width", plane->width)
        .Element("nCompIDs", plane->componentCount);
    // ResultWindow above reports the flag, while this block follows the pointer; the two are
    // tested independently.
    if (plane->resultsWindow != nullptr) AddResultsWindow(text, *plane->resultsWindow);
    text.Open("InterferenceDetails").Element("nInterferences", plane->interferenceCount);
    for (const KvWInterference& interference : List(plane->interferenceCount, plane->interferences)) {
      AddInterference(text, interference);
    }
    text.Close("InterferenceDetails").Close("SectionPlaneDetails");
  }
  document.WriteJournalEntity("KvWSectionPlane", id, name, text);
}

// The name is an element of the text here, and the name argument of the entry stays empty. The
// line end passed to AddCamera breaks the line after Type, Origin, Zenith and Sight; Param and
// Focus stay on one line.
int CCatiaV5File::LogPartNamedView(const KvWPartNamedView& view, int id) {
  EntryText text;
  text.Element("Name", view.name);
  AddCamera(text, view.camera, "\n");
  WriteJournalEntity("KvWPartNamedView", id, {}, text);
  return 0;
}

int CCatiaV5File::LogCapture(const KvWCapture& capture) {
  EntryText text;
  text.Line("Name", capture.name).Line("HiddenText", capture.hiddenText);
  // OpenViewSet and OpenTextProperties leave their tags open so that callers can add elements of
  // their own. A capture adds none, so each block is closed at once, with the line break that Line
  // would otherwise supply.
  OpenViewSet(text, capture.viewSet).Text("</ViewSet>\n");
  OpenTextProperties(text, capture.textProperties).Text("</TextProperties>\n");
  text.Line("Visibility", VisibilityWord(capture.visibility != KvW_HIDE))
      .Line("ThreeDState", capture.threeDState)
      .Line("ActiveViewState", capture.activeViewState)
      .Line("ClippingPlane", capture.clippingPlane)
      .Line("CurrentState", capture.currentState)
      .Line("ManageHideShowBody", capture.manageHideShowBody)
      .Line("LayerName", capture.layerName)
      .Line("Layer", capture.layer)
      .Line("NamedViewId", capture.namedViewId);
  // A capture is journaled without an id, hence -1.
  WriteJournalEntity("KvWCAPTURE", -1, {}, text);
  return 0;
}
