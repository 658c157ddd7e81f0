#include "norvlumo/part/named_view.h"

#include <utility>

#include "norvlumo/containers/camera_records.h"
#include "norvlumo/containers/document_locator.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/catalogs.h"
#include "norvlumo/session/vectors.h"

using namespace norvlumo::releases;

namespace cameras = norvlumo::cameras;

namespace {

constexpr std::string_view kCameraCatalog = "CATCamCatalog.feat";

}  // namespace

// A part names the catalog of cameras among its links when its first camera comes.
int CCatV5Part::LinkCameraCatalog() {
  if (cameraCatalogLink < 0) {
    links.Add(norvlumo::PartLinkText({.name = kCameraCatalog}, 1));
    cameraCatalogLink = links.Add(
        norvlumo::PartLinkText({.name = kCameraCatalog, .identifier = norvlumo::catalog_ids::kCameras}, 1));
  }
  return cameraCatalogLink;
}

int CNamedView::Create(const KvWPartNamedView& view) {
  if (!part_.content.partNamedViews) {
    part_.content.partNamedViews = true;
    part_.LinkCameraCatalog();
    AddCatalogManagerEntry();
  }
  if (part_.IsJournalOn()) part_.LogPartNamedView(view, -1);
  return AddCameraEntry(view);
}

void CNamedView::AddCatalogManagerEntry() {
  norvlumo::SpecStream& stream = part_.specStreams.partViews;
  stream.Append(cameras::CatalogManager(stream, cameras::LinkToCatalog(part_.cameraCatalogLink)));
}

int CNamedView::AddCameraEntry(const KvWPartNamedView& view) {
  const KvWCamera reversed = cameras::Reversed(view.camera);
  const KvWVector side = norvlumo::Cross(reversed.zenith, reversed.sight);

  const std::string name = cameras::TakeViewName(part_, view.name);

  norvlumo::SpecStream& stream = part_.specStreams.partViews;
  SpecEntry entry = cameras::NamedObject(stream, name, cameras::kCameraClass);
  cameras::SetCameraType(entry.object, stream, "CATICamera",
                         norvlumo::EncodeInteger(part_.cameraCatalogLink));
  cameras::AddCamera(entry, stream, side, reversed);
  cameras::FinishNamedView(entry, stream, name);
  const auto number = static_cast<int>(stream.Append(std::move(entry)).object.objectNumber);

  if (part_.release > kR15) part_.viewFrames.push_back({reversed.origin, side, reversed.zenith});
  return number;
}
