// A skin: faces that hang together, open in a group of surfaces and closed in a solid.
#pragma once

#include <optional>
#include <vector>

#include "norvlumo/reader/topology/kv_face.h"

class NORVLUMO_API CKvSkin final : public CKvEntity {
public:
  struct Frame {
    Coordinates origin{};
    std::array<Coordinates, 3> axes{};
  };

  using CKvEntity::CKvEntity;

  std::int32_t GetType() const override { return norvlumo::entity_type::kSkin; }
  // Of reference planes it leaves out the faces.
  std::int32_t Traverse() override;

  std::int32_t GetFaceCount() const;
  // Null outside the count, and for a face without a known surface.
  std::unique_ptr<CKvFace> GetFace(std::int32_t index) const;
  Members<CKvFace> GetFaces() const;
  std::vector<UnsupportedMember> GetUnsupportedFaces() const;

  // By the id of the face: 1 when the skin uses it reversed, else 0; -1 for one that it does not know.
  std::int32_t IsFaceReversed(std::int32_t face) const;
  // The same for all faces in their order.
  std::vector<std::int32_t> GetFaceReversedFlags() const;
  bool IsSkinCodeUnset() const;

  // The three planes of an axis system, and its frame. Nothing for another skin.
  bool IsReferencePlanesSkin() const;
  std::optional<Frame> GetReferenceFrame() const;

private:
  friend class CKvFace;

  std::int32_t IsFaceReversedAt(std::int32_t position) const;
};
