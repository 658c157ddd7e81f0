// The 3D annotations and captures of a part. Their records are made at once.
#include "norvlumo/annotations/part_annotations.h"

#include <memory>
#include <utility>

#include "norvlumo/annotations/annotation_writer.h"
#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/records/document_links.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/host_text.h"

namespace norvlumo {
namespace {

// The datum that a semantic target establishes. One without geometry, or not yet written, can have none.
Datum* DatumOf(CCatV5Part& part, const KvWDrwDatumTarget* target) {
  if (target == nullptr || target->targetType != kSemanticTarget) return nullptr;
  const int id = target->semantic.datumId;
  // Ids count from 1, so datumId 1 is datums[0]. An id of 0, a negative one or one past the last
  // datum gives no datum.
  if (!IsInRange(id, 1, static_cast<int>(part.datums.size()))) return nullptr;
  Datum& datum = part.datums[static_cast<std::size_t>(id) - 1];
  return datum.featureId != 0 && datum.hasGeometry ? &datum : nullptr;
}

WrittenAnnotation WriteRecords(CCatV5Part& part, AnnotationPointer annotation,
                               const AnnotatedGeometry* geometry) {
  part.PrepareAnnotations();
  if (geometry != nullptr) PrepareSurfaces(part);
  // This points into part.datums, so nothing may add to that vector until the target has been
  // noted below.
  Datum* established = DatumOf(part, As<KvWDrwDatumTarget>(annotation));
  const WrittenAnnotation written =
      part.annotationWriter->Write(annotation, geometry, established != nullptr ? established->featureId : 0);
  // The target can be noted only after Write, which gives the number of its feature.
  if (established != nullptr) established->targets.push_back(written.feature);
  return written;
}

void Register(CCatV5Part& part, AnnotationPointer annotation, int number, int feature, bool hasGeometry) {
  part.annotationFeatures.emplace(number, feature);
  // The datum's entry was made by NumberAnnotation, which has to come before this; otherwise at()
  // throws. The whole entry is replaced, with an empty list of targets. None can be lost, because
  // DatumOf passes over a datum whose featureId is still 0.
  if (const auto* datum = As<KvWDrwDatumElement>(annotation)) {
    part.datums.at(static_cast<std::size_t>(part.datumLabels.at(datum->label)) - 1) = {
        feature, hasGeometry, {}};
  }
}

int WriteAtOnce(CCatV5Part& part, AnnotationPointer annotation, const AnnotatedGeometry* geometry, int id) {
  // Writing comes before numbering, so if it throws, NumberAnnotation has neither taken a label
  // nor counted the annotation.
  const int feature = WriteRecords(part, annotation, geometry).feature;
  const int number = NumberAnnotation(part, annotation);
  Register(part, annotation, number, feature, geometry != nullptr);
  LogAnnotation(part, annotation, id);
  return number;
}

int AnnotatePart(CCatV5Part& part, AnnotationPointer annotation) noexcept {
  return GuardedChange(part, codes::kFailed, [&] {
    const int refusal = CheckAnnotation(annotation, {.takenLabels = &part.datumLabels, .hasGeometry = false});
    if (refusal != 0) return refusal;
    // The records are made from a copy, not from the host's own struct. Success gives 0 here, and
    // the number from WriteAtOnce is dropped.
    Annotation copy = CopyAnnotation(annotation);
    WriteAtOnce(part, PointerTo(copy), nullptr, 0);
    return 0;
  });
}

// What of a host's capture counts: early releases know little of it, and values out of range are left out.
KvWCapture WorkingCopy(const KvWCapture& given, Release release, bool hasViews) {
  KvWCapture copy;
  copy.currentState = given.currentState;
  copy.namedViewId = given.namedViewId;
  copy.activeViewState = given.activeViewState && hasViews;
  copy.clippingPlane = given.clippingPlane && hasViews;
  // For early releases the members set above are all that counts; the rest keep their default
  // values.
  if (release < kFirstWithFullCaptures) return copy;

  // Taken before the next line overwrites the copy, as the defaults replace values that are out of
  // range.
  const KvWTextProperties defaults = copy.textProperties;
  copy = given;
  KvWTextProperties& properties = copy.textProperties;
  if (!IsColor(properties.textColor)) properties.textColor = defaults.textColor;
  if (!IsColor(properties.frameColor)) properties.frameColor = defaults.frameColor;
  // Written as a negation so that a NaN falls back to the default too, along with 0 and negative
  // sizes.
  if (!(properties.fontSize > 0.0)) properties.fontSize = defaults.fontSize;
  return copy;
}

}  // namespace

void PrepareSurfaces(CCatV5Part& part) {
  part.PrepareAnnotations();
  // A surface set that is already there has a number other than 0, so repeated calls write it
  // once.
  if (part.release < kFirstWithSurfaceSet || part.annotationWriter->SurfaceSet() != 0) return;
  part.LinkFeatureCatalog(catalogs::kSurfaces);
  part.annotationWriter->WriteSurfaceSet();
}

int NumberAnnotation(CCatV5Part& part, AnnotationPointer annotation) {
  if (const auto* datum = As<KvWDrwDatumElement>(annotation)) {
    // The entry is added first and its number is the new size: the first datum gets 1 and sits at
    // index 0. The label must be new, since emplace would keep the number of an earlier one. The
    // returned number is another count, that of the annotations.
    part.datums.emplace_back();
    part.datumLabels.emplace(datum->label, static_cast<int>(part.datums.size()));
  }
  return part.CountAnnotation();
}

int WriteFiledAnnotation(CCatV5Part& part, FiledAnnotation& filed, const AnnotatedGeometry& geometry) {
  // NumberAnnotation is not called here, as filed.number was given at filing and a second call
  // would count the annotation twice.
  const WrittenAnnotation written = WriteRecords(part, PointerTo(filed.value), &geometry);
  Register(part, PointerTo(filed.value), filed.number, written.feature, true);
  return written.component;
}

int AnnotateEntity(CCatV5Part& part, AnnotationPointer annotation, const AnnotatedGeometry& geometry,
                   int id) {
  if (const int refusal = CheckAnnotation(annotation, {.takenLabels = &part.datumLabels})) return refusal;
  // A datum target is written from a copy. For the other kinds AdjustAnnotation works on the
  // struct the caller passed in.
  if (As<KvWDrwDatumTarget>(annotation) != nullptr) {
    Annotation copy = CopyAnnotation(annotation);
    return WriteAtOnce(part, PointerTo(copy), &geometry, id);
  }
  AdjustAnnotation(annotation);
  return WriteAtOnce(part, annotation, &geometry, id);
}

}  // namespace norvlumo

using norvlumo::AnnotatePart;

// These overloads share AnnotatePart and return 0 or a code, not the number of the annotation.
int CCatV5Part::SetAnnotation(KvWDrwDatumTarget* annotation) { return AnnotatePart(*this, annotation); }
int CCatV5Part::SetAnnotation(KvWDrwDatumElement* annotation) { return AnnotatePart(*this, annotation); }
int CCatV5Part::SetAnnotation(KvWDrwRoughness* annotation) { return AnnotatePart(*this, annotation); }
int CCatV5Part::SetAnnotation(KvWDrwGeometricalTolerance* annotation) {
  return AnnotatePart(*this, annotation);
}
int CCatV5Part::SetAnnotation(KvWDrwNoteObjectAttribute* annotation) {
  return AnnotatePart(*this, annotation);
}
int CCatV5Part::SetAnnotation(KvWDrwFlagNote* annotation) { return AnnotatePart(*this, annotation); }
int CCatV5Part::SetAnnotation(KvWDrwText* annotation) { return AnnotatePart(*this, annotation); }

void CCatV5Part::PrepareAnnotations() {
  using namespace norvlumo;
  // The writer is made once for a part, so callers may ask for it before each annotation.
  if (annotationWriter != nullptr) return;

  annotationWriter = std::make_shared<AnnotationWriter>(AnnotationWriter::Context{
      .features = *this,
      .streams = specStreams,
      .content = drafting,
      .drafting = {.featureContainer = identity.Of(norvlumo::part_containers::kSpec).hex,
                   .draftingContainer = identity.Of(part_containers::kDrafting).hex,
                   .elementContainer = identity.Of(part_containers::kInDrafting[0]).hex}});
  annotationSet = annotationWriter->Set();
  content.annotations = true;
}

void CCatV5Part::CompleteAnnotationSet() {
  // The surface set, if there is one, becomes a root feature ahead of the annotation set.
  // PrepareAnnotations must have run, as the writer is used without a test.
  if (const int surfaces = annotationWriter->SurfaceSet(); surfaces != 0) AppendRootFeature(surfaces);
  AppendRootFeature(annotationSet);
  annotationWriter->CompleteAnnotationSet();
}

int CCatV5Part::WriteTPSView(const KvWPlane& plane, bool textList) {
  return annotationWriter->WriteTPSView(plane, textList);
}

int CCatV5Part::WriteTPSCapture(const KvWCapture& capture, int view) {
  using namespace norvlumo;
  KvWCapture copy = WorkingCopy(capture, release, annotationWriter->HasViews());
  if (capture.name != nullptr && IsReservedFeatureName(capture.name)) aliases.Add(capture.name);
  // The new capture is not in the list yet, so with two captures present the name offered is
  // "Capture.3". This has to stay ahead of the emplace_back below.
  const std::string name =
      TakeDisplayName(*this, capture.name, "Capture." + std::to_string(captures.size() + 1));
  ReleaseText(std::exchange(copy.name, CopyText(name.c_str())));
  if (IsLayer(copy.layer)) {
    AddLayer(copy.layer, copy.layerName);
  }

  // Named views count from 1, so id 1 is namedViews[0]. An id below 1 means no camera and gives 0,
  // and one past the end makes at() throw.
  const int camera =
      copy.namedViewId < 1 ? 0 : namedViews.at(static_cast<std::size_t>(copy.namedViewId) - 1).camera;
  const int feature = annotationWriter->WriteTPSCapture(copy, view, camera);
  captures.emplace_back().featureId = feature;
  // The journal gets the capture as the host gave it, not the working copy with its replaced
  // values.
  if (IsJournalOn()) LogCapture(capture);
  return feature;
}
