// Named views, the camera with which a document opens, scenes and sections.
#include <algorithm>
#include <cstdint>
#include <numeric>

#include "norvlumo/api/codes.h"
#include "norvlumo/containers/camera_records.h"
#include "norvlumo/containers/default_view.h"
#include "norvlumo/containers/document_containers.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/part/named_view.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/product/named_view.h"
#include "norvlumo/product/product_views.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/host_arrays.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

// Gives 0 for a camera that can be stored, otherwise the code of the first check that fails. A NaN
// focus is not below 0, so it passes the first line and is refused by the last with -1.
int CheckCamera(const KvWCamera& camera) {
  if (camera.focus < 0.0) return codes::kNegativeFocus;
  if (!cameras::HasAxes(camera)) return codes::kSkewCamera;
  return AreFinite(camera.focus, camera.param, camera.origin) ? 0 : -1;
}

// The component number 0 passes; negative ones do not. Each color part and the transparency may go
// down to -1, so a color with a part of 256 is refused, and so is a transparency of -2.
int CheckSceneComponent(const KvWSceneComp& component) {
  const KvWColor& color = component.color;
  if (component.componentId < 0) return codes::kNoSuchComponent;
  if (!IsInRange(color.r, -1, 255) || !IsInRange(color.g, -1, 255) || !IsInRange(color.b, -1, 255)) {
    return codes::kBadColor;
  }
  return IsInRange(component.transparency, -1, 255) ? 0 : codes::kBadTransparency;
}

// The checks run from the whole to the parts, and the first that fails gives the code. The
// pointers and counts are tested before HostItems and front() use them, so the list of components
// is not empty there.
int CheckScene(const CCatV5Product& product, const KvWScene& scene) {
  if (!product.processesScenes) return codes::kScenesNotAnnounced;
  if (scene.camera == nullptr) return codes::kNoSceneCamera;
  if (const int refusal = CheckCamera(*scene.camera)) return refusal;
  if (scene.componentCount <= 0 || scene.components == nullptr) return codes::kBadScene;
  if (scene.imageSize <= 0 || scene.imageBytes == nullptr) return codes::kNoSceneImage;

  // Only scenes of the new form have a target and several components, or places for what is inside one.
  const auto components = HostItems(scene.components, scene.componentCount);
  const bool hasNewForm = product.release >= kFirstNewScenes;
  const KvWSceneComp& first = components.front();
  // Looking at the first component is enough: in the old form a second one is refused in any case,
  // and in the new form this value is not used.
  const bool movesSubComponent = first.subComponentId > 0 && first.transformation != nullptr;
  // In the old form, two components are refused, and so is one with subComponentId 5 and a
  // transformation. The same component without a transformation passes.
  if (!hasNewForm && (components.size() > 1 || movesSubComponent)) return codes::kBadScene;
  for (const KvWSceneComp& component : components) {
    if (const int refusal = CheckSceneComponent(component)) return refusal;
  }
  // This comes after the check of each component, so a bad color is reported before a missing
  // target.
  const bool hasTarget = std::ranges::any_of(components, &KvWSceneComp::targetComponent);
  return !hasNewForm || hasTarget ? 0 : codes::kNoSceneTarget;
}

// The points of the segments are all the points.
bool AreSegmentsComplete(const KvWInterference& interference) {
  // With segments of 3 and 2 points, pointCount has to be 5. No segments, or a negative count,
  // make an empty sum, which fits only a pointCount of 0.
  const int* first = interference.pointsOnEachSegment;
  if (interference.segmentCount > 0 && first == nullptr) return false;
  const int* last = first + std::max(interference.segmentCount, 0);
  // The sum is kept in 64 bits because int counts from the host could overflow an int when added.
  return std::accumulate(first, last, std::int64_t{0}) == interference.pointCount;
}

// Tells whether the numbers of the section are neither NaN nor infinite. The grid sizes count only
// when the grid is in use, under the same condition as in CheckSection.
bool IsSectionFinite(const KvWSectionPlane& plane) {
  const KvWResultsWindow* window = plane.resultsWindow;
  const bool hasGrid = window != nullptr && window->gridMode && window->gridDetails != nullptr;
  return AreFinite(plane.height, plane.width, plane.thickness, plane.origin) &&
         (!hasGrid || AreFinite(window->gridDetails->height, window->gridDetails->width)) &&
         std::ranges::all_of(
             HostItems(plane.interferences, plane.interferenceCount),
             [](const KvWInterference& interference) {
               // A point has 3 coordinates, so 2 points are 6 numbers.
               return AreFinite(HostItems(interference.pointCoordinates, interference.pointCount, 3));
             });
}

// The directions of a section are stored at the length 1.
bool ArePerpendicular(const KvWVector& a, const KvWVector& b) {
  // A zero vector has no direction, so it is sorted out before DirectionOf is called. Comparing
  // directions keeps the lengths that the host chose out of the test.
  return !IsZero(a) && !IsZero(b) && AreOrthogonal(DirectionOf(a), DirectionOf(b));
}

// Runs from sizes to directions, grid, interferences and components, and leaves the test for
// finite numbers to the end. The first failure decides the code.
int CheckSection(const CCatV5Product& product, const KvWSectionPlane& plane) {
  // Written as a negated comparison so that NaN is refused here too, with the code for a bad
  // height. Infinity passes and gets -1 at the end.
  if (!(plane.height > 0.0)) return codes::kBadSectionHeight;
  if (!(plane.width > 0.0)) return codes::kBadSectionWidth;
  if (!ArePerpendicular(plane.uDirection, plane.vDirection) ||
      !ArePerpendicular(plane.wDirection, plane.uDirection) ||
      !ArePerpendicular(plane.wDirection, plane.vDirection)) {
    return codes::kSkewSection;
  }
  const KvWResultsWindow* window = plane.resultsWindow;
  if (window != nullptr && window->gridMode && window->gridDetails != nullptr) {
    // A grid size of 0 is allowed. NaN is not below 0, so it goes on to IsSectionFinite.
    if (window->gridDetails->height < 0.0) return codes::kBadGridHeight;
    if (window->gridDetails->width < 0.0) return codes::kBadGridWidth;
  }
  // With a count of 0 or less the pointer is not looked at, so it may be null.
  if (plane.interferenceCount > 0) {
    if (plane.interferences == nullptr) return codes::kNoInterferences;
    const auto interferences = HostItems(plane.interferences, plane.interferenceCount);
    if (!std::ranges::all_of(interferences, AreSegmentsComplete)) return codes::kIncompleteSegments;
  }
  if (const int refusal = product.CheckSectionComponents(plane)) return refusal;
  return IsSectionFinite(plane) ? 0 : -1;
}

}  // namespace

// Null is tested before the camera, and the camera before the kind of document, so a bad camera on
// a product gives the camera's code and not kNotAPart. Unlike the operation for products, this one
// uses no GuardedChange and writes no journal entry here.
int CreatePartNamedView(const Call& call, const KvWPartNamedView* view) {
  if (view == nullptr) return -1;
  if (const int refusal = CheckCamera(view->camera)) return refusal;
  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr) return codes::kNotAPart;
  return CNamedView(*part).Create(*view);
}

int CreateProductNamedView(const Call& call, const KvWProductNamedView* view) {
  const int result = GuardedChange(call.document, codes::kFailed, [&] {
    if (view == nullptr) return -1;
    if (const int refusal = CheckCamera(view->camera)) return refusal;
    // The cast gives null for a document of another kind, which is how the kind is tested.
    auto* product = dynamic_cast<CCatV5Product*>(&call.document);
    if (product == nullptr) return codes::kNotAProduct;
    CProductNamedView(*product).Create(*view);
    return 0;
  });
  // Only failures are written here. The view can be null at this point, since a null view is one
  // of them.
  if (result != 0 && call.document.IsJournalOn()) CLogFile::ProductNamedViews(view, result, call.document);
  return result;
}

// The journal entry comes before the checks, so a null or refused camera is recorded too. The
// result of Create goes back unchanged, and the module's method limits it for its hosts.
int SetDefaultCameraView(const Call& call, const KvWCamera* camera) {
  CCatiaV5File& document = call.document;
  if (document.IsJournalOn()) CLogFile::LogDefaultCameraView(camera, -1, document);
  if (camera == nullptr) return -1;
  if (const int refusal = CheckCamera(*camera)) return refusal;
  if (!document.IsPart() && !document.IsProduct()) return codes::kWrongDocumentKind;
  return CDefaultNamedView(document).Create(*camera);
}

// Null is tested before the kind of document, so a null scene on a part gives kNoScene. The
// journal entry is written after the change, with its result, for success and failure alike.
int CreateScene(const Call& call, const KvWScene* scene) {
  const int result = GuardedChange(call.document, codes::kFailed, [&] {
    if (scene == nullptr) return codes::kNoScene;
    auto* product = dynamic_cast<CCatV5Product*>(&call.document);
    if (product == nullptr) return codes::kNotAProduct;
    const int refusal = CheckScene(*product, *scene);
    return refusal != 0 ? refusal : CProductScene(*product).Create(*scene);
  });
  if (call.document.IsJournalOn()) CLogFile::Scenes(scene, result, call.document);
  return result;
}

// Here the kind of document comes first: a null plane on a part gives kNotAProduct. The result of
// the creator is not used, and success is 0.
int CreateSection(const Call& call, const KvWSectionPlane* plane) {
  const int result = GuardedChange(call.document, codes::kFailed, [&] {
    auto* product = dynamic_cast<CCatV5Product*>(&call.document);
    if (product == nullptr) return codes::kNotAProduct;
    if (plane == nullptr) return codes::kNoSectionPlane;
    if (const int refusal = CheckSection(*product, *plane)) return refusal;
    CProductSectionView(*product).Create(*plane);
    return 0;
  });
  if (call.document.IsJournalOn()) CLogFile::SectionPlane(plane, result, call.document);
  return result;
}

}  // namespace norvlumo

// The type of the pointer chooses between this overload and the next, not the kind of the work
// document. A part view on a product is refused in the operation with kNotAPart.
int CCatiaV5File::CreateNamedView(KvWPartNamedView* view) {
  return norvlumo::OnWorkDocument(norvlumo::CreatePartNamedView, view);
}
int CCatiaV5File::CreateNamedView(KvWProductNamedView* view) {
  return norvlumo::OnWorkDocument(norvlumo::CreateProductNamedView, view);
}
// The module does not tell the camera's number.
int CCatiaV5File::SetDefaultCameraView(KvWCamera* camera) {
  // Codes below 0 pass unchanged and a positive number becomes 0: 3 gives 0, and -1 stays -1.
  return std::min(norvlumo::OnWorkDocument(norvlumo::SetDefaultCameraView, camera), 0);
}

// Announces scenes for the next product document; again, when a creation was refused meanwhile.
int CCatiaV5File::ProcessScenes() {
  // An announcement that is still pending is not made twice; the second call gets -1 and changes
  // nothing.
  if (g_bProcessScenes == 1) return -1;
  g_bProcessScenes = 1;
  return 0;
}

int CCatiaV5File::CreateScene(const KvWScene* scene) {
  return norvlumo::OnWorkDocument(norvlumo::CreateScene, scene);
}
int CCatiaV5File::CreateSection(KvWSectionPlane* plane) {
  return norvlumo::OnWorkDocument(norvlumo::CreateSection, plane);
}
