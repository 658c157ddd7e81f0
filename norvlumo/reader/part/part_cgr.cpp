// What a part tells its tessellation of features and cells.
#include "norvlumo/reader/loader/document_cgr.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/topology/kv_face.h"
#include "norvlumo/reader/topology/kv_group.h"

namespace {

class PartCgr final : public DocumentCgr {
public:
  explicit PartCgr(CKvPartInside& part) : DocumentCgr(part), part_(part) {}

private:
  std::optional<std::string> GetFeaturePathName(std::int32_t feature) override {
    return part_.Features().GetFeaturePathName(feature, CKvPartFeatureModel::kAnyResult, true);
  }
  std::optional<std::string> GetOwningBodyName(std::int32_t feature) override {
    return part_.Features().GetOwningBodyName(feature);
  }
  std::optional<std::string> GetFeatureDisplayName(std::int32_t feature, std::int32_t mode) override {
    return part_.Features().GetFeatureDisplayName(feature, mode, true, CKvPartFeatureModel::kStandIn);
  }
  std::optional<bool> FindFeatureOfBodyGroup(std::uint32_t tag, std::int32_t& feature) override {
    const CKvGroup* group = part_.Cells().FindBodyGroupByTag(static_cast<std::int32_t>(tag));
    return group == nullptr ? std::nullopt : std::optional(group->GetFeatureId(feature) == 1);
  }
  std::int32_t FindPersistentID(std::uint32_t tag, std::unique_ptr<CKvPersistentID>& id) override {
    const CKvFace* face = part_.Cells().FindCellByFirstMap(static_cast<std::int32_t>(tag));
    return face == nullptr ? 0 : face->GetPersistentID(id);
  }

  CKvPartInside& part_;
};

}  // namespace

std::unique_ptr<DocumentCgr> CKvPartInside::NewDocumentCgr() { return std::make_unique<PartCgr>(*this); }

std::int32_t CKvPart::GetCgr(CKvCgr*& reader) {
  CKvCgr* cgr = Inside().DocumentContents::GetCgr();
  reader = cgr != nullptr && cgr->GetStatus() != CKvCgr::kFailed ? cgr : nullptr;
  return reader != nullptr ? 1 : -1;
}
