// A solid holds volumes that do not touch, a volume the skins that bound it: the outer one, and its cavities.
// The volumes of a hidden solid may share faces.
#pragma once

#include "norvlumo/reader/topology/kv_skin.h"

// A volume.
class NORVLUMO_API CKvBody final : public CKvEntity {
public:
  using CKvEntity::CKvEntity;

  std::int32_t GetType() const override { return norvlumo::entity_type::kBody; }
  std::int32_t Traverse() override;

  std::int32_t GetSkinCount() const;
  std::unique_ptr<CKvSkin> GetSkin(std::int32_t index) const;  // null outside the count
  Members<CKvSkin> GetSkins() const;

  std::int32_t GetColor(KvRgb& color, bool& isSet) const override;
  bool GetTransparency(std::int32_t& transparency) const override;

private:
  // -1 without the options.
  std::int32_t GetGraphicFeatureId() const;
};

// Its volumes tell its colour, which can be the document's preset one. Its own GetColor may answer that of a
// coloured face.
class NORVLUMO_API CKvSolid final : public CKvEntity {
public:
  using CKvEntity::CKvEntity;

  std::int32_t GetType() const override { return norvlumo::entity_type::kSolid; }
  std::int32_t Traverse() override;

  std::int32_t GetBodyCount() const;
  std::unique_ptr<CKvBody> GetBody(std::int32_t index) const;  // null outside the count
  Members<CKvBody> GetBodies() const;

  // Names the results in which it appeared, was split or was merged. 0 for what an operation removes or adds,
  // and for solids of some user features.
  std::int32_t GetPersistentID(std::unique_ptr<CKvPersistentID>& identifier) const override;
};
