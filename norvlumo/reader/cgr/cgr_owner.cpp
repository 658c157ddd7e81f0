#include "norvlumo/reader/cgr/cgr_owner.h"

#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/spec/spec_block.h"

namespace {

template <typename Question>
std::int32_t AskPart(V5ContainerStruct& record, Question question) {
  try {
    return question();
  } catch (const CKvException&) {
    SetContainerError(ReaderError::kCgrAnnotations, record);
    return CKV_NOTHING;
  }
}

std::int32_t HandOutName(std::optional<std::string> found, std::string& name) {
  if (!found) return CKV_NOTHING;
  name = *std::move(found);
  return CKV_DONE;
}

bool IsBodyFeature(const CKvSpecObject* object) {
  return CKvSpecObject::IsBody(object) || CKvSpecObject::IsOfType(object, spec_type::kOpenBody);
}

}  // namespace

std::int32_t CgrOwner::GetCollectionName(std::uint32_t feature, std::string& name) {
  name.clear();
  if (record_.kind != DocumentKind::kPart) return CKV_NOT_APPLICABLE;
  if (feature == 0) return CKV_NOTHING;
  return AskPart(record_,
                 [&] { return HandOutName(GetFeaturePathName(static_cast<std::int32_t>(feature)), name); });
}

std::int32_t CgrOwner::GetBodyName(std::uint32_t tag, std::int32_t mode, std::string& name) {
  name.clear();
  if (record_.kind != DocumentKind::kPart) return CKV_NOT_APPLICABLE;
  if (tag == 0) return CKV_OBJECT_MISSING;
  return AskPart(record_, [&] { return HandOutName(FindBodyName(tag, mode), name); });
}

std::optional<std::string> CgrOwner::FindBodyName(std::uint32_t tag, std::int32_t mode) {
  const std::int32_t feature = GetFeatureIndexOfTag(tag);
  if (feature < 1) return std::nullopt;
  const auto id = static_cast<std::uint32_t>(feature);
  const CKvSpecBlock* block = GetFeatureBlock();
  const CKvSpecObject* object = CKvSpecBlock::FindFeature(block, id);
  if (object == nullptr) object = CKvSpecBlock::FindLiteral(block, id);
  if (object == nullptr) return std::nullopt;
  return IsBodyFeature(object) ? GetOwningBodyName(feature) : GetFeatureDisplayName(feature, mode);
}

std::int32_t CgrOwner::GetBodyFeatureId(std::uint32_t tag, std::int32_t& id) {
  if (record_.kind == DocumentKind::kCgr) return CKV_NOTHING;
  return AskPart(record_, [&] {
    const std::optional<bool> isTold = FindFeatureOfBodyGroup(tag, id);
    return !isTold ? CKV_OBJECT_MISSING : *isTold ? CKV_DONE : CKV_NOTHING;
  });
}

std::int32_t CgrOwner::GetPersistentID(std::uint32_t faceTag, std::unique_ptr<CKvPersistentID>& id) {
  if (record_.kind == DocumentKind::kCgr) return CKV_NOTHING;
  return AskPart(record_, [&] { return FindPersistentID(faceTag, id); });
}
