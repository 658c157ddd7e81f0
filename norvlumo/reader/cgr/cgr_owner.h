// The document that a CGR belongs to. Its record gives the options and takes the errors. A part overrides the
// private questions to give bodies their names and faces their persistent ids; all else works without them.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/api/export.h"

class CKvException;
class CKvPersistentID;
class CKvSpecBlock;
struct V5ContainerStruct;

class NORVLUMO_API CgrOwner {
public:
  // Of the faces in the shown body groups. A face of a surface whose parameter box is unbounded stands for a
  // plane, and is listed with the tag of its group.
  struct FaceTags {
    std::vector<std::uint32_t> ofSolids;
    std::vector<std::uint32_t> ofSurfaces;
  };

  explicit CgrOwner(V5ContainerStruct& record) : record_(record) {}
  virtual ~CgrOwner() = default;

  V5ContainerStruct& GetRecord() const { return record_; }
  // Told of every failure, with its place in the CGR.
  virtual void NoteFailure(const CKvException& /*failure*/) {}
  // Asked only below V5R14. May throw a CKvException.
  virtual FaceTags GetFaceTags() { return {}; }

  // With the results of the queries of representations and faces. They throw only for want of memory.
  std::int32_t GetCollectionName(std::uint32_t feature, std::string& name);
  std::int32_t GetBodyName(std::uint32_t tag, std::int32_t mode, std::string& name);
  std::int32_t GetBodyFeatureId(std::uint32_t tag, std::int32_t& id);
  std::int32_t GetPersistentID(std::uint32_t faceTag, std::unique_ptr<CKvPersistentID>& id);

private:
  // All of these may throw a CKvException.
  virtual CKvSpecBlock* GetFeatureBlock() { return nullptr; }
  // The feature that made the cell; below 1 for none.
  virtual std::int32_t GetFeatureIndexOfTag(std::uint32_t /*tag*/) { return 0; }
  // With mode 0 and flag 1.
  virtual std::optional<std::string> GetFeaturePathName(std::int32_t /*feature*/) { return std::nullopt; }
  virtual std::optional<std::string> GetOwningBodyName(std::int32_t /*feature*/) { return std::nullopt; }
  // With flag 1 and kind 0.
  virtual std::optional<std::string> GetFeatureDisplayName(std::int32_t /*feature*/, std::int32_t /*mode*/) {
    return std::nullopt;
  }
  // Whether the body group of that tag tells its feature; nothing without such a group.
  virtual std::optional<bool> FindFeatureOfBodyGroup(std::uint32_t /*tag*/, std::int32_t& /*feature*/) {
    return std::nullopt;
  }
  // What the face of that tag answers.
  virtual std::int32_t FindPersistentID(std::uint32_t /*tag*/, std::unique_ptr<CKvPersistentID>& /*id*/) {
    return 0;
  }

  std::optional<std::string> FindBodyName(std::uint32_t tag, std::int32_t mode);

  V5ContainerStruct& record_;
};
