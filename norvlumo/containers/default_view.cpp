#include "norvlumo/containers/default_view.h"

#include <utility>

#include "norvlumo/containers/camera_records.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/feature_type.h"

using namespace norvlumo::releases;

namespace cameras = norvlumo::cameras;

namespace {

constexpr std::string_view kDefaultName = "* Document Default Camera";
constexpr std::string_view kCameraFeature = "CATCameraFeat";
}  // namespace

int CDefaultNamedView::Create(const KvWCamera& camera) {
  document_.content.defaultCamera = true;
  // A document opens with one camera: the last that its host gave.
  norvlumo::SpecStream& stream = document_.specStreams.defaultView;
  stream = {};
  cameras::AppendCatalogManager(stream, document_);
  const KvWCamera reversed = cameras::Reversed(camera);
  return AddCameraEntry({reversed.origin.x + reversed.focus * reversed.sight.x,
                         reversed.origin.y + reversed.focus * reversed.sight.y,
                         reversed.origin.z + reversed.focus * reversed.sight.z},
                        reversed, true);
}

void CDefaultNamedView::CreateForScenes() {
  cameras::AppendCatalogManager(document_.specStreams.defaultView, document_);
  AddCameraEntry({-0.408762, 0.912640, 0.001527},
                 {.focus = 500.0,
                  .param = 0.0083306,
                  .type = KvW_PARALLEL,
                  .origin = {411.50174, 183.945389, 216.403366},
                  .sight = {0.823003, 0.367891, 0.432807},
                  .zenith = {-0.394435, -0.178172, 0.901485}},
                 false);
}

int CDefaultNamedView::AddCameraEntry(const KvWVector& target, const KvWCamera& reversed, bool repeatsName) {
  norvlumo::SpecStream& stream = document_.specStreams.defaultView;
  SpecEntry entry = cameras::NamedObject(stream, kDefaultName, cameras::kCameraClass);
  entry.object.referenceFlag = SpecObjectRecord::kNoCatalogType;
  stream.dictionary.types.Add("CATICamera");
  cameras::AddCamera(entry, stream, target, reversed);
  if (repeatsName) cameras::AddNameAttribute(entry, stream, kDefaultName);
  entry.data.size = 4;
  entry.data.firstHex = "FEFE";
  // A name that is spelled out takes a number, which those of the values follow.
  entry.data.secondHex = norvlumo::SpellOut(kCameraFeature) + "FEFE";
  stream.dictionary.names.Add(kCameraFeature);
  norvlumo::AddStandardValues(entry, kR10);
  return static_cast<int>(stream.Append(std::move(entry)).object.objectNumber);
}
