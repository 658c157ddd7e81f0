// The set of annotations, their views, and captures.
#include "norvlumo/annotations/annotation_writer.h"

#include <tuple>

#include "norvlumo/records/container_classes.h"
#include "norvlumo/records/graphic_properties.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

constexpr int kSetOwner = 2;

const char* Flag(bool isSet) { return isSet ? "82" : "81"; }

// The named view, then the active view and the capture's own.
std::string CaptureViews(const DocumentIdentity& identity, const KvWCapture& capture, int view, int camera) {
  std::string list = EncodeInteger(view != 0 ? 3 : 2);
  if (camera != 0) {
    list += identity.LinkTo(part_containers::kNamedViews, camera) + "81";
  } else {
    list += "FE";
  }
  list += view != 0 && capture.activeViewState ? EncodeInteger(view) : "FE";
  return view != 0 ? list + EncodeInteger(view) : list;
}

}  // namespace

bool IsReservedFeatureName(std::string_view name) {
  return name == "BrpLocation" || name == "CATEarlySpecBrpLocation";
}

AnnotationWriter::AnnotationWriter(const Context& context)
    : features_(context.features),
      isProduct_(context.isProduct),
      drafting_(features_, context.streams, context.content, context.drafting),
      set_(NextNumber()) {
  features_.stream.Append({});  // until it is complete
}

std::string AnnotationWriter::NextName(std::string_view className, std::string_view prefix) {
  return std::string(prefix) + std::to_string(++counts_[className]);
}

std::string AnnotationWriter::DraftingLink(int record) const {
  return "82" +
         ObjectLink(drafting_.Context().draftingContainer, static_cast<std::uint32_t>(record),
                    features_.identity.MadeAt()) +
         "81";
}

int AnnotationWriter::Append(BlockFeature& feature) {
  features_.stream.Append(feature.Finish());
  return feature.number;
}

WrittenAnnotation AnnotationWriter::Write(AnnotationPointer annotation, const AnnotatedGeometry* geometry,
                                          int datum) {
  const KvWViewSet& view = *std::visit([](auto* value) { return &value->viewSet; }, annotation);
  const KvWPlane plane = WithExactAxes(view.viewPlane);
  WrittenAnnotation written;
  Setting setting{{}, datum};
  if (geometry != nullptr) {
    written.component = WriteGeometricComponent(*geometry);
    setting.surface = WriteUserSurface(*geometry, written.component, plane, view.shiftDist);
  }
  WriteTPSView(plane, true);
  constexpr std::tuple kWriters{
      &AnnotationWriter::WriteTPSText,       &AnnotationWriter::WriteTPSFlagNote,
      &AnnotationWriter::WriteTPSNoa,        &AnnotationWriter::WriteTPSNonSemanticGDT,
      &AnnotationWriter::WriteTPSRoughness,  &AnnotationWriter::WriteTPSDatum,
      &AnnotationWriter::WriteTPSDatumTarget};
  written.feature = std::visit(
      [&]<typename Value>(Value* value) {
        return (this->*std::get<int (AnnotationWriter::*)(Value&, const Setting&)>(kWriters))(*value,
                                                                                              setting);
      },
      annotation);
  return written;
}

int AnnotationWriter::WriteTPSView(const KvWPlane& plane, bool hasText) {
  const Release release = GetRelease();
  constexpr std::string_view prefix = "83ac740f150011d4949b0004ac96129fProjView.";
  BlockFeature view(release, NextNumber(), NextName("CATTPSView", prefix), "CATTPSView");
  view.Block("ViewBloc", release < kR18 ? "CATTPSViewData" : "CATTPSViewDataUpgrade01", "81",
             "8181818181810081");
  view.Lists(DraftingLink(drafting_.WriteViewRecord(plane, hasText)));
  if (release >= kR12) {
    view.Block("TTRSViewBloc", "CATTPSTTRSViewData", "8281", "8181818281818110");
    view.Inputs({});
    view.Lists(kNoFeature);
    view.Block("ViewTransfo", "CATTPSViewTransfData",
               release == kR12 ? "8DE7E8E8E8E7E8E8E8E7E8E8E8D500828281" : "8181", "8181818181810481");
  }
  if (release >= kR18) view.Block("DisplayRatioBloc", "CATTPSViewRatioData", "", "8182E7818181810481");
  if (release >= kFirstWithVersions) {
    view.Block("ViewSketchBloc", "CATTPSViewSketchData", "", "8181818181810081");
    view.Lists(kNoFeature);
    view.StatusBlock();
  }
  if (release >= kR13) view.ReleaseBlock(AnnotationLevel(release));
  if (release >= kFirstWithVersions) view.Block("ViewTS", "CATTPSViewTSData", "", "828181818181810281");
  view.SetOwner(HasOlderForm() ? 0 : set_);
  if (!isProduct_) view.AddProperty("VPGlobal", "8EE9840900");
  return views_.emplace_back(Append(view));
}

int AnnotationWriter::WriteTPSCapture(const KvWCapture& capture, int view, int camera) {
  BlockFeature feature(GetRelease(), NextNumber(), capture.name, "CATTPSCapture");
  const bool isUpgraded = GetRelease() >= kR21;
  const char* const end = isUpgraded ? "81815081" : "81811081";
  const std::string current = isUpgraded && !capture.currentState ? "D1FF" : Flag(capture.currentState);
  feature.Block("CaptureBloc", isUpgraded ? "CATTPSCaptureDataUpgrade01" : "CATTPSCaptureData",
                "82" + current + "81", "81818182" + current + end);
  feature.Lists(kEmptyList);  // its annotations, and its bodies below, are told when the part is closed
  if (isUpgraded) {
    feature.Block("CapturedCaptureBloc", "CATTPSCapturedCapture", "", "8181818181814081");
    feature.Lists(FeatureList({feature.number}));
  }
  const std::string states =
      std::string("8481") + Flag(capture.activeViewState) + Flag(capture.clippingPlane);
  feature.Block("CaptureViewBloc", isUpgraded ? "CATTPSCaptureViewDataUpgrade01" : "CATTPSCaptureViewData",
                states + "81", "818181" + states + end);
  feature.Lists(CaptureViews(features_.identity, capture, view, camera));

  if (GetRelease() >= kFirstWithFullCaptures) {
    const bool hasLayer = IsLayer(capture.layer);
    const std::string visibility = hasLayer ? EncodeVisibility(capture.visibility == KvW_SHOW, capture.layer)
                                            : EncodeVisibility(capture.visibility != KvW_HIDE);
    const std::string inSpace = Flag(capture.threeDState);
    feature.Block("3DView", "CATTPSCaptureView3DData", "8AE8E8E8E8E8E8E8E8E882" + inSpace + "81",
                  "818AE8E8E8E8E8E8E8E8E88182" + inSpace + "81811481");
    AddDrawing(feature, drafting_.WriteDrwTextForCapture(capture, visibility), 0.0);
    feature.Block("PartBodyBloc", "CATTPSCapturePartInstAndBodyData", "", "");
    feature.TextBlock(capture.hiddenText, "D500828281");
    feature.AddProperty("TPSManageHideShowBody", capture.manageHideShowBody ? "8382" : "8381");
    feature.AddProperty("VPGlobal", visibility);
  }
  if (isUpgraded) {
    feature.ReleaseBlock(AnnotationLevel(GetRelease()));
    feature.Block("CacheCam", "CATTPSCameraCache", "", "82818FE8E8E8E8E8E8E8E8E8E8E8E8E8E881828181811681");
    feature.Block("V4TPSIdxBloc", "CATTPSCaptureV4IndexData", "", "8181818181810281");
    feature.Block("ViewIdxBloc", "CATTPSCaptureV4ViewIndexData", "", "8181818181810281");
    feature.Block("CaptureCGBloc", "CATTPSCaptureCGData", "", "8181818181810081");
    feature.Lists(kEmptyList);
    feature.Block("ExtLinkCaptureCGBloc", "CATTPSExtLinkCaptureCGData", "", "8181818181814081");
  }
  feature.SetOwner(HasOlderForm() ? 0 : set_);
  return captures_.emplace_back(Append(feature));
}

void AnnotationWriter::CompleteAnnotationSet() {
  const Release release = GetRelease();
  BlockFeature set(release, set_, "f4a2d38f3ddc11d3a929006094b99c4b.1", "CATTPSSet");
  const std::string container =
      std::string("81E51C0000001103").append(drafting_.Context().draftingContainer) + "00000000054341544941";
  set.Block("SetBloc", "CATTPSSetData", "8281828282" + container, "8281818182828182" + container + "8152");
  set.Inputs(annotations_);
  set.Lists(FeatureList(annotations_));

  // The first view is the active one, too.
  std::vector<int> views = views_;
  if (!views.empty()) views.insert(views.begin(), views_.front());
  set.Block("SetViewBloc", "CATTPSSetViewData", "81", "8181818181810081");
  set.Lists(views.empty() && HasOlderForm() ? std::string(kNoFeature) : FeatureList(views));

  if (release >= kR11) {
    std::vector<int> members = annotations_;
    members.insert(members.end(), views_.begin(), views_.end());
    members.insert(members.end(), captures_.begin(), captures_.end());
    set.ListBlock("AgregatedBloc", "CATTPSFeaturesData");
    set.Inputs(members);
    set.Lists({}, FeatureList(members));
    if (release >= kFirstWithVersions) {
      set.IntegerBlock("StandardVersion", "CATTPSStandardVersionData", 4);
      constexpr float kPixelsPerMillimetre = 96 / 25.4F;
      set.Block("LayoutRatio", "CATTPSLayoutRatioData", "",
                "8182" + EncodeReal(kPixelsPerMillimetre) + "8181818104D500818182");
    }
    set.ReleaseBlock(AnnotationLevel(release));
  }
  if (!captures_.empty()) {
    set.Block("SetCaptureBloc", "CATTPSSetCaptureData", "81", "8181818181810081");
    set.Lists(FeatureList(captures_));
  }
  set.SetOwner(kSetOwner);
  features_.stream.At(set_) = set.Finish();
  CompleteSurfaceSet();
  drafting_.WriteDrwMappingTableRecord();
}

}  // namespace norvlumo
