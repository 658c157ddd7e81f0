// Copies of polymorphic values by their own class. Of a class that a host derived, the library's part is
// copied.
#include "norvlumo/api/values/cgr.h"
#include "norvlumo/api/values/materials.h"

namespace {

template <typename... Classes, typename Base>
Base* CloneAsOneOf(const Base& value) {
  Base* clone = nullptr;
  const auto copy = [&]<typename Class>(const Class* known) {
    if (known != nullptr) clone = new Class(*known);
    return known != nullptr;
  };
  static_cast<void>((copy(dynamic_cast<const Classes*>(&value)) || ...));
  return clone;
}

}  // namespace

KvWAnalysis* Clone(const KvWAnalysis& analysis) {
  return CloneAsOneOf<KvWIsotropicMaterial, KvWOrthotropicMaterial2D, KvWFiberMaterial, KvWHoneyCombMaterial,
                      KvWOrthotropicMaterial3D, KvWAnIsotropicMaterial>(analysis);
}

KvWMaterialGeneric* Clone(const KvWMaterialGeneric& material) {
  return CloneAsOneOf<KvWMaterial, KvWMaterialAsLink>(material);
}

KvWTexture* Clone(const KvWTexture& texture) {
  return CloneAsOneOf<KvWTextureImage, KvWTextureMarble, KvWTextureVein, KvWTextureAlternateVein,
                      KvWTextureRock, KvWTextureChess>(texture);
}

KvWCGRGraphicPrimitive* Clone(const KvWCGRGraphicPrimitive& primitive) {
  return CloneAsOneOf<KvWCGR2DPolyLine, KvWCGR2DArcCircle, KvWCGR2DArcEllipse, KvWCGR2DPolygon,
                      KvWCGR2DRectangle, KvWCGR2DGeometricText, KvWCGRArrowSymbol>(primitive);
}
