// The 3D annotations of a product. They are kept until it is closed, since their records name links whose
// numbers follow from all that it holds.

#include "norvlumo/annotations/annotation_writer.h"
#include "norvlumo/annotations/product_extension.h"
#include "norvlumo/containers/document_containers.h"
#include "norvlumo/containers/standard_container.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/part/geometry/attribute_stream.h"
#include "norvlumo/part/geometry/geometry_stream.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "norvlumo/session/call.h"

namespace norvlumo {
namespace {

constexpr Release kFirstWithProductAnnotations = kR19;

enum class Journalled { kAsGiven, kAsKept };

template <typename Kind, typename Log>
int KeepAnnotation(CCatV5Product& product, Kind* annotation, Log log,
                   Journalled journalled = Journalled::kAsGiven) noexcept {
  if (product.release < kFirstWithProductAnnotations) return codes::kNotInRelease;
  return GuardedChange(product, codes::kFailed, [&] {
    if (const int refusal = CheckAnnotation(annotation, {.hasGeometry = false})) return refusal;
    const Kind& kept = std::get<Kind>(product.annotations.emplace_back(CopyAnnotation(annotation)));
    product.content.annotations = true;
    if (product.IsJournalOn()) log(journalled == Journalled::kAsKept ? &kept : annotation, product);
    return 0;
  });
}

}  // namespace
}  // namespace norvlumo

using norvlumo::Journalled;
using norvlumo::KeepAnnotation;

int CCatV5Product::SetAnnotation(KvWDrwDatumTarget* annotation) {
  return KeepAnnotation(*this, annotation, CLogFile::SetKvWDrwDatumTargetLogFile, Journalled::kAsKept);
}
int CCatV5Product::SetAnnotation(KvWDrwDatumElement* annotation) {
  return KeepAnnotation(*this, annotation, CLogFile::SetKvWDrwDatumElementLogFile);
}
int CCatV5Product::SetAnnotation(KvWDrwRoughness* annotation) {
  return KeepAnnotation(*this, annotation, CLogFile::SetKvWDrwRoughnessLogFile);
}
int CCatV5Product::SetAnnotation(KvWDrwGeometricalTolerance* annotation) {
  return KeepAnnotation(*this, annotation, CLogFile::SetKvWDrwGDTLogFile);
}
int CCatV5Product::SetAnnotation(KvWDrwFlagNote* annotation) {
  return KeepAnnotation(*this, annotation, CLogFile::SetKvWDrwFlagNoteLogFile);
}
int CCatV5Product::SetAnnotation(KvWDrwText* annotation) {
  return KeepAnnotation(*this, annotation, CLogFile::SetKvWDrwTextLogFile, Journalled::kAsKept);
}

void CCatV5Product::WriteStoredAnnotations() {
  using namespace norvlumo;
  const FeatureStream features = FeaturesIn(specStreams.annotationExtension);
  WriteAnnotationSetRecords(features);

  AnnotationWriter writer(
      {.features = features,
       .streams = specStreams,
       .content = drafting,
       .drafting = {.featureContainer = identity.Of(product_containers::kTolerancing).hex,
                    .draftingContainer = identity.Of(product_containers::kDrafting).hex,
                    .elementContainer = identity.Of(product_containers::kInDrafting[0]).hex},
       .isProduct = true});
  for (; !annotations.empty(); annotations.pop_front()) writer.Write(PointerTo(annotations.front()));
  writer.CompleteAnnotationSet();
}

void CCatV5Product::WriteAnnotationGroup() {
  using namespace norvlumo;
  using namespace product_containers;
  const auto writeRecords = [this](const ContainerClass& container, SpecStream& stream,
                                   const SpecProfile& profile = spec_profiles::kAnnotations) {
    output.AppendStream(identity.Of(container).DataStreamName(),
                        ComposeOsmxForm(stream, release, profile, identity).Bytes());
  };
  writeRecords(kTolerancing, specStreams.annotationExtension, spec_profiles::kFeatures);
  AppendFrame(*this, kTolerancing);
  writeRecords(kDrafting, specStreams.annotations);
  AppendFrame(*this, kDrafting);

  const auto& [standard, geometry3D, geometry, attributes, settings] = kInDrafting;
  writeRecords(standard, specStreams.annotationStandard);
  output.AppendStream(identity.Of(geometry3D).DataStreamName(), {});
  output.AppendStream(identity.Of(geometry).DataStreamName(),
                      EmptyGeometryStream(release, identity.Take().Hex(), identity.SavedAt()));
  output.AppendStream(identity.Of(attributes).DataStreamName(),
                      AttributeStream{.release = release}.Compose());
  writeRecords(settings, specStreams.annotationCatalog);
  CStdCont(layers, StandardFilters(release)).Write(*this);
}
