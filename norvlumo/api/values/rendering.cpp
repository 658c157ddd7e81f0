/*
 * Takes over a host's texture and corrects the numbers of a lighting. A texture is tried as each
 * of six classes in turn, and the first copy whose class and type agree replaces the earlier one.
 * Lighting is corrected in place, value by value, and nothing is reported back.
 */
#include "norvlumo/api/values/rendering.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/format/rendering_attributes.h"

namespace {

// A copy of a texture whose class and type agree, else null.
template <typename Texture>
std::unique_ptr<KvWTexture> CopyAs(const KvWTexture& texture) {
  const auto* source = dynamic_cast<const Texture*>(&texture);
  // A default Texture carries the type number of its class, so an object whose number was changed
  // gives no copy.
  if (source == nullptr || source->textureType != Texture().textureType) return nullptr;
  auto copy = std::make_unique<Texture>(*source);
  if (copy->previewType != norvlumo::rendering::kAdaptivePreview) copy->adaptiveCoefficient = 0;
  // Ends the path in the last place of the array, should the host have filled it whole.
  if constexpr (requires { copy->imagePath; }) *std::rbegin(copy->imagePath) = '\0';
  return copy;
}

}  // namespace

int KvWRendering::SetTexture(const KvWTexture* hostTexture) {
  if (hostTexture == nullptr) return -1;
  const auto* image = dynamic_cast<const KvWTextureImage*>(hostTexture);
  if (image != nullptr && image->textureType == 1 && image->imagePath[0] == '\0') return codes::kBadPath;

  std::unique_ptr<KvWTexture> copy;
  for (const auto copyAs :
       {CopyAs<KvWTextureImage>, CopyAs<KvWTextureMarble>, CopyAs<KvWTextureVein>,
        CopyAs<KvWTextureAlternateVein>, CopyAs<KvWTextureRock>, CopyAs<KvWTextureChess>}) {
    if (copy == nullptr) copy = copyAs(*hostTexture);
  }
  // A texture that none of the classes accepts leaves the earlier one in place.
  if (copy != nullptr) delete std::exchange(texture, copy.release());
  return 0;
}

void KvWLighting::BringIntoRange() {
  // An outlier gets the fallback, not the nearest bound: a roughness of 1.2 becomes 0.0.
  const auto keepWithin = [](double& value, double low, double high, double fallback) {
    if (!(value >= low && value <= high)) value = fallback;  // also what is not a number
  };
  keepWithin(ambientCoefficient, 0.0, 1.0, 1.0);
  keepWithin(diffuseCoefficient, 0.0, 1.0, 1.0);
  keepWithin(specularCoefficient, 0.0, 1.0, 0.0);
  keepWithin(roughness, 0.0, 1.0, 0.0);
  keepWithin(transparencyCoefficient, 0.0, 1.0, 0.0);
  keepWithin(refraction, 1.0, 3.0, 1.0);
  keepWithin(reflectivity, 0.0, 1.0, 0.0);
  // A negative component stays as it is.
  for (KvWColor* color : {&ambientColor, &diffuseColor, &specularColor, &transparencyColor}) {
    // One component too high costs the whole colour: 300, 0, 0 becomes white, not 255, 0, 0.
    if (std::max({color->r, color->g, color->b}) > 255) *color = norvlumo::kWhite;
  }
}
