#include "norvlumo/module/captures.h"

#include "norvlumo/api/codes.h"
#include "norvlumo/journal/entry_text.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/host_arrays.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

// From this release on, captures show bodies and can take the plane of a named view.
constexpr Release kFirstRelease = kR16;

// Earlier releases store no more of a capture than its plane.
bool HasSoundNumbers(const KvWCapture& capture, const std::optional<KvWPlane>& plane, Release release) {
  const KvWViewSet& view = capture.viewSet;
  return (!plane || (IsFinite(plane->origin) && AreViewAxes(plane->uVector, plane->vVector))) &&
         (release < kFirstRelease ||
          AreFinite(view.annotPos, view.shiftDist, capture.textProperties.fontSize));
}

CaptureMembers* FindCapture(CCatV5Part& part, int id) {
  if (id < 1 || static_cast<std::size_t>(id) > part.captures.size()) return nullptr;
  return &part.captures[static_cast<std::size_t>(id) - 1];
}

}  // namespace

std::optional<KvWPlane> CapturePlane(const CCatV5Part& part, const KvWCapture& capture) {
  const KvWVector& given = capture.viewSet.viewPlane.uVector;
  const bool hasPlane = given.x != -1.0 || given.y != -1.0 || given.z != -1.0;
  if (part.release >= kFirstRelease) {
    if (capture.namedViewId > 0 && (capture.threeDState || !hasPlane)) {
      const NamedView& view = part.namedViews.at(static_cast<std::size_t>(capture.namedViewId) - 1);
      return KvWPlane{view.origin, view.side, view.zenith};
    }
    if (!hasPlane) return KvWPlane{{0.0, 0.0, 0.0}, {1.0, 0.0, 0.0}, {0.0, 1.0, 0.0}};
  }
  if (!hasPlane) return std::nullopt;
  return capture.viewSet.viewPlane;
}

int CreateCapture(const Call& call, const KvWCapture* capture) {
  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr) return codes::kNotAPart;
  if (capture == nullptr) return -1;
  if (capture->namedViewId > std::ssize(part->namedViews)) return codes::kNoSuchNamedView;

  const std::optional<KvWPlane> plane = CapturePlane(*part, *capture);
  if (!HasSoundNumbers(*capture, plane, part->release)) return -1;
  part->PrepareAnnotations();
  const int view = plane ? part->WriteTPSView(WithExactAxes(*plane), part->release >= kFirstRelease) : 0;
  part->WriteTPSCapture(*capture, view);
  return static_cast<int>(part->captures.size());
}

int UpdateCaptureWithBodies(const Call& call, int captureId, int count, const int* bodies) {
  if (bodies == nullptr) return -1;
  // Other documents have no release for captures either, hence one code for both.
  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr || part->release < kFirstRelease) return codes::kCapturesHaveNoBodies;
  CaptureMembers* capture = FindCapture(*part, captureId);
  if (capture == nullptr) return codes::kNoSuchCapture;

  int result = 0;
  for (const int number : HostItems(bodies, count)) {
    if (const Body* body = part->bodies.Find(number)) {
      capture->bodies.push_back(body->featureId);
    } else {
      result = codes::kNoSuchBody;
    }
  }
  part->WriteJournalEntity("CAPTUREWITHBODIES", -1, "",
                           EntryText()
                               .Line("CAPTUREID", captureId)
                               .Line("NOOFBODIES", count)
                               .Line("BODYIDS", List(count, bodies)));
  return result;
}

int UpdateCaptureWithAnnotations(const Call& call, int captureId, int count, const int* annotations) {
  if (annotations == nullptr) return -1;
  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr) return codes::kNotAPart;
  CaptureMembers* capture = FindCapture(*part, captureId);
  if (capture == nullptr) return codes::kNoSuchCapture;

  int result = 0;
  for (const int annotation : HostItems(annotations, count)) {
    if (IsInRange(annotation, 1, part->GetAnnotationCount())) {
      capture->annotations.push_back(annotation);
    } else {
      result = -1;
    }
  }
  part->WriteJournalEntity("CAPTUREWITHANNOTATIONS", -1, "",
                           EntryText()
                               .Line("CaptureId", captureId)
                               .Line("NoOfAnnotations", count)
                               .Line("AnnotationIds", List(count, annotations)));
  return result;
}

}  // namespace norvlumo

int CCatiaV5File::CreateCapture(const KvWCapture* capture) {
  return norvlumo::OnWorkDocument(norvlumo::CreateCapture, capture);
}
int CCatiaV5File::UpdateCaptureWithBodies(int capture, int count, const int* bodies) {
  return norvlumo::OnWorkDocument(norvlumo::UpdateCaptureWithBodies, capture, count, bodies);
}
int CCatiaV5File::UpdateCaptureWithAnnotations(int capture, int count, const int* annotations) {
  return norvlumo::OnWorkDocument(norvlumo::UpdateCaptureWithAnnotations, capture, count, annotations);
}
