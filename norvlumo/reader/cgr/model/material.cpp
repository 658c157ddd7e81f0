/*
 * Answers the size of a texture image and single pixels from its bytes, checking a pixel against
 * both the stated size and the bytes held.
 */
#include "norvlumo/reader/cgr/model/material.h"

#include <algorithm>

std::uint32_t CKvTexturePixelImage::GetSize(std::uint32_t& x, std::uint32_t& y) const {
  x = static_cast<std::uint32_t>(xSize_);
  return y = static_cast<std::uint32_t>(ySize_);
}

bool CKvTexturePixelImage::GetPixel(std::int32_t i, std::int32_t j,
                                    std::array<std::uint32_t, 4>& components) const {
  if (i < 0 || i >= xSize_ || j < 0 || j >= ySize_) return false;
  const auto count = static_cast<std::size_t>(GetComponentCount());
  // Must come before the division by count below. Unlike an index outside the image, an unknown
  // format clears the output.
  if (count == 0) {
    components = {};
    return false;
  }
  const auto number = static_cast<std::uint64_t>(std::int64_t{j} * xSize_ + i);
  // Only whole pixels count: 10 bytes of 3 components hold numbers 0 to 2.
  if (number >= pixels_.size() / count) return false;
  const auto pixel = pixels_.subspan(static_cast<std::size_t>(number) * count, count);
  if (count == 2) {
    components[0] = pixel[0];
    components[3] = pixel[1];
  } else {
    std::ranges::copy(pixel, components.begin());
  }
  return true;
}
