// How a representation, face, edge or point of a CGR is drawn.
#pragma once

#include <array>
#include <cstdint>

#include "norvlumo/reader/core/base/kv_object.h"

// Red, green and blue, 0 to 255.
using CgrColor = std::array<std::int32_t, 3>;

class NORVLUMO_API CKvGraphicAttribute : public CKvObject {
public:
  // All from 0 to 255; a transparency of 0 is opaque. Answers 1.
  virtual std::int32_t GetColor(std::uint32_t& red, std::uint32_t& green, std::uint32_t& blue,
                                std::uint32_t& transparency) const = 0;
};

class NORVLUMO_API CKvGraphicAttributeSet final : public CKvGraphicAttribute {
public:
  // Opaque black.
  CKvGraphicAttributeSet() = default;
  CKvGraphicAttributeSet(std::uint32_t attributeWord, std::uint32_t colorWord)
      : attributeWord_(attributeWord), colorWord_(colorWord) {}

  // As stored. One of its bits tells whether a face has a colour.
  std::uint32_t GetAttributeWord() const { return attributeWord_; }
  // Red, green, blue and opacity, from the highest byte down.
  std::uint32_t GetColorWord() const { return colorWord_; }

  bool HasColor() const { return (attributeWord_ & 0x02000000) != 0; }
  CgrColor GetColor() const { return {Byte(3), Byte(2), Byte(1)}; }
  std::uint8_t GetTransparency() const { return static_cast<std::uint8_t>(255 - Byte(0)); }
  std::int32_t GetColor(std::uint32_t& red, std::uint32_t& green, std::uint32_t& blue,
                        std::uint32_t& transparency) const override {
    red = Byte(3);
    green = Byte(2);
    blue = Byte(1);
    transparency = GetTransparency();
    return 1;
  }

private:
  std::uint8_t Byte(int place) const { return static_cast<std::uint8_t>(colorWord_ >> 8 * place); }

  std::uint32_t attributeWord_ = 0xFD040400;
  std::uint32_t colorWord_ = 255;
};
