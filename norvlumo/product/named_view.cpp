#include "norvlumo/product/named_view.h"

#include <utility>

#include "norvlumo/containers/camera_records.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/records/graphic_properties.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/vectors.h"

namespace cameras = norvlumo::cameras;

int CProductNamedView::Create(const KvWProductNamedView& view) {
  if (!product_.content.productNamedViews) {
    product_.content.productNamedViews = true;
    cameras::AppendCatalogManager(product_.specStreams.productViews, product_);
  }
  AddCameraEntry(view);
  if (product_.IsJournalOn()) CLogFile::ProductNamedViews(&view, 0, product_);
  return 0;
}

void CProductNamedView::AddCameraEntry(const KvWProductNamedView& view) {
  const KvWCamera reversed = cameras::Reversed(view.camera);

  const std::string name = cameras::TakeViewName(product_, view.name);

  norvlumo::SpecStream& stream = product_.specStreams.productViews;
  SpecEntry entry = cameras::NamedObject(stream, name, cameras::kCameraClass);
  cameras::SetCameraType(entry.object, stream, "CATIProdCamera",
                         product_.links.ByIdentifier(norvlumo::catalogs::kCameras));
  cameras::AddCamera(entry, stream, norvlumo::Cross(reversed.zenith, reversed.sight), reversed);
  cameras::AddAttribute(entry, stream, "Version", {0, "C007"}, cameras::Real(12.0));
  cameras::FinishNamedView(entry, stream, name);
  entry.AddValue("VPGlobal", norvlumo::EncodeViewVisibility(view.visibility, view.layer));
  entry.AddValue("VPLine", norvlumo::EncodeGraphicStyle(
                               {.color = norvlumo::IsColor(view.color) ? view.color : norvlumo::kWhite}));
  stream.Append(std::move(entry));
}
