#include "norvlumo/part/named_view.h"

#include <utility>

#include "norvlumo/containers/camera_records.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/catalogs.h"
#include "norvlumo/session/vectors.h"

using namespace norvlumo::releases;

namespace cameras = norvlumo::cameras;

int CNamedView::Create(const KvWPartNamedView& view) {
  if (!part_.content.partNamedViews) {
    part_.content.partNamedViews = true;
    cameras::AppendCatalogManager(part_.specStreams.partViews, part_);
  }
  if (part_.IsJournalOn()) part_.LogPartNamedView(view, -1);
  return AddCameraEntry(view);
}

int CNamedView::AddCameraEntry(const KvWPartNamedView& view) {
  const KvWCamera reversed = cameras::Reversed(view.camera);
  const KvWVector side = norvlumo::Cross(reversed.zenith, reversed.sight);

  const std::string name = cameras::TakeViewName(part_, view.name);

  norvlumo::SpecStream& stream = part_.specStreams.partViews;
  SpecEntry entry = cameras::NamedObject(stream, name, cameras::kCameraClass);
  cameras::SetCameraType(entry.object, stream, "CATICamera",
                         part_.links.ByIdentifier(norvlumo::catalogs::kCameras));
  cameras::AddCamera(entry, stream, side, reversed);
  cameras::FinishNamedView(entry, stream, name);
  const auto number = static_cast<int>(stream.Append(std::move(entry)).object.objectNumber);

  if (part_.release > kR15) part_.viewFrames.push_back({reversed.origin, side, reversed.zenith});
  return number;
}
