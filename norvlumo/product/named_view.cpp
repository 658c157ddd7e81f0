#include "norvlumo/product/named_view.h"

#include <utility>

#include "norvlumo/containers/camera_records.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/product/look.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/records/graphic_properties.h"
#include "norvlumo/session/display_ranges.h"

namespace cameras = norvlumo::cameras;

int CProductNamedView::Create(const KvWProductNamedView& view) {
  norvlumo::SpecStream& stream = product_.specStreams.productViews;
  if (!std::exchange(product_.content.productNamedViews, true)) cameras::BeginStream(product_, stream);

  const int camera = cameras::Write(
      product_, stream, {.name = cameras::TakeViewName(product_, view.name), .view = view.camera});
  SpecEntry& entry = stream.At(camera);
  entry.AddValue("VPGlobal", norvlumo::EncodeViewVisibility(view.visibility, view.layer));
  entry.AddValue("VPLine", norvlumo::EncodeGraphicStyle(
                               {.color = norvlumo::IsColor(view.color) ? view.color : norvlumo::kWhite}));
  if (product_.IsJournalOn()) CLogFile::ProductNamedViews(&view, 0, product_);
  return 0;
}
