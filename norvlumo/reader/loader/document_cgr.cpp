#include "norvlumo/reader/loader/document_cgr.h"

#include "norvlumo/reader/loader/document_contents.h"
#include "norvlumo/reader/naming/mf_brp_block.h"
#include "norvlumo/reader/topology/first_meetings.h"
#include "norvlumo/reader/topology/kv_face.h"
#include "norvlumo/reader/topology/kv_group.h"
#include "norvlumo/reader/topology/kv_solid.h"

namespace {

std::uint32_t Unsigned(std::int32_t tag) { return static_cast<std::uint32_t>(tag); }

void AddSolidFaces(const CKvSolid& solid, norvlumo::FirstMeetings& met, std::vector<std::uint32_t>& tags) {
  for (const auto& volume : met.Among(solid.GetBodies())) {
    for (const auto& skin : met.Among(volume->GetSkins())) {
      for (const auto& face : met.Among(skin->GetFaces())) tags.push_back(Unsigned(face->GetTag()));
    }
  }
}

void AddSurfaceFaces(const CKvSkin& skin, const CKvGroup& group, std::vector<std::uint32_t>& tags) {
  constexpr std::int32_t kPlanarFace = 1200;
  for (const auto& face : skin.GetFaces()) {
    if (!face) continue;
    const bool isPlane = face->GetType() == kPlanarFace && !face->HasBoundedDomain();
    tags.push_back(Unsigned(isPlane ? group.GetTag() : face->GetTag()));
  }
}

}  // namespace

DocumentCgr::DocumentCgr(DocumentContents& document) : CgrOwner(document.GetRecord()), document_(document) {}

void DocumentCgr::NoteFailure(const CKvException& failure) {
  CKvException inDocument = failure;
  if (GetRecord().kind != DocumentKind::kCgr) inDocument.AddPlace({.container = "CATCGRCont"});
  document_.NoteFailure(inDocument);
}

CgrOwner::FaceTags DocumentCgr::GetFaceTags() {
  FaceTags tags;
  norvlumo::FirstMeetings inSolids;
  for (const std::int32_t body : GetRecord().bodies) {
    const auto group = NewGroup(body, document_);
    if (!group || group->IsShown() == 0) continue;
    for (const auto& member : norvlumo::FirstMeetings().Among(group->GetMembers())) {
      if (const auto* solid = dynamic_cast<const CKvSolid*>(member.get()))
        AddSolidFaces(*solid, inSolids, tags.ofSolids);
      if (const auto* skin = dynamic_cast<const CKvSkin*>(member.get()))
        AddSurfaceFaces(*skin, *group, tags.ofSurfaces);
    }
  }
  return tags;
}

CKvSpecBlock* DocumentCgr::GetFeatureBlock() { return document_.GetPartBlock(); }

std::int32_t DocumentCgr::GetFeatureIndexOfTag(std::uint32_t tag) {
  return document_.GetMfBrpBlock().GetFeatureIndexOfTag(static_cast<std::int32_t>(tag));
}

std::optional<std::uint32_t> DocumentCgr::FindCellColorWord(std::int32_t tag, std::int32_t ownerTag) {
  CKvGraphicAttributeSet set;
  if (!reader->FindCellGraphicAttribute(set, Unsigned(tag), Unsigned(ownerTag))) return std::nullopt;
  return set.GetColorWord();
}

std::optional<std::uint32_t> DocumentCgr::FindEntityColorWord(std::int32_t key) {
  CKvGraphicAttributeSet set;
  if (!reader->FindEntityGraphicAttribute(set, Unsigned(key))) return std::nullopt;
  return set.GetColorWord();
}

bool DocumentCgr::GetCellColor(std::int32_t tag, KvRgb& color, std::int32_t mode) {
  auto& [red, green, blue] = color;
  std::array<std::uint32_t, 3> rgb{Unsigned(red), Unsigned(green), Unsigned(blue)};
  const bool isFound = reader->GetCellColor(Unsigned(tag), rgb, mode);
  red = static_cast<std::int32_t>(rgb[0]);
  green = static_cast<std::int32_t>(rgb[1]);
  blue = static_cast<std::int32_t>(rgb[2]);
  return isFound;
}

bool DocumentCgr::GetCellTransparency(std::int32_t tag, std::int32_t& transparency, std::int32_t mode) {
  std::uint32_t found = 0;
  const bool isFound = reader->GetCellTransparency(Unsigned(tag), found, mode);
  transparency = static_cast<std::int32_t>(found);
  return isFound;
}
