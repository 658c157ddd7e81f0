// The pattern that fills a section through a material. A question for another kind gives CKV_NOTHING.
#pragma once

#include <optional>
#include <string>

#include "norvlumo/reader/materials/material_side.h"

class NORVLUMO_API CKvDrawingMaterial : public norvlumo::MaterialSideOf<CKvMaterial::kDrawing> {
public:
  enum PatternKind : std::int32_t { kHatching, kDotting, kColoring, kMotif, kPlain };
  using Color = std::optional<KvMaterialColor>;

  using MaterialSideOf::MaterialSideOf;

  CKv_ERROR GetPatternKind(std::int32_t& kind) const;
  // Many real patterns of one hatching answer CKV_VALUE_MISSING, with a count of 1.
  CKv_ERROR GetHatchingCount(std::uint32_t& count) const;
  CKv_ERROR GetHatching(std::uint32_t index, std::string& comment, double& angle, double& pitch,
                        double& offset, Color& color, std::int32_t& texture, std::int32_t& thickness) const;
  CKv_ERROR GetDotting(double& pitch, std::int32_t& zigzag, Color& color) const;
  CKv_ERROR GetColoring(Color& color) const;
  CKv_ERROR GetMotif(std::string& fileName, double& angle, double& scale) const;

private:
  const CKvSpecObject* Pattern() const;
  CKv_ERROR CheckPattern(PatternKind wanted) const;
};
