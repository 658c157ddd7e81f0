// What an annotation is drawn with, in the plane of its node. GetType tells the class. The values are those
// of the record, in its order; the reader gives them no meaning.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "norvlumo/reader/cgr/model/graphic_attribute.h"

struct NORVLUMO_API CKvCGRGraphicPrimitive {
  enum Type : std::uint8_t {
    kText = 105,
    kArcCircle = 121,
    kArcEllipse = 128,
    kPolyLine = 129,
    kPolygon = 131,
    kRectangle = 132,
    kArrowSymbol = 135,
    kSymbol = 136,
  };
  using Pair = std::array<float, 2>;

  virtual ~CKvCGRGraphicPrimitive() = default;

  std::uint8_t type = 255;
  CKvGraphicAttributeSet attribute;

  std::uint8_t GetType() const { return type; }
  // A transparency of 0 is opaque.
  bool GetColor(std::uint8_t& red, std::uint8_t& green, std::uint8_t& blue,
                std::uint8_t& transparency) const {
    const CgrColor color = attribute.GetColor();
    red = static_cast<std::uint8_t>(color[0]);
    green = static_cast<std::uint8_t>(color[1]);
    blue = static_cast<std::uint8_t>(color[2]);
    transparency = attribute.GetTransparency();
    return true;
  }
};

struct NORVLUMO_API CKvCGR2DAnnotationText final : CKvCGRGraphicPrimitive {
  std::string font;
  std::string text;  // the low byte of each character
  float valueA = 0;
  float valueB = 0;
  Pair valuePair{};
  float valueC = 0;
  float valueD = 0;
  std::array<float, 8> valueOctet{};
  float valueE = 0;

  const std::string& GetFont() const { return font; }
  // In Latin-1.
  const std::string& GetText() const { return text; }
};

template <std::size_t Values>
struct NORVLUMO_API CKvCGR2DArc final : CKvCGRGraphicPrimitive {
  std::array<double, 2> point{};
  std::array<double, Values> values{};
  std::uint16_t flags = 0;

  bool GetArc(std::array<double, 2>& arcPoint, std::array<double, Values>& arcValues) const {
    arcPoint = point;
    arcValues = values;
    return true;
  }
};
using CKvCGR2DArcCircle = CKvCGR2DArc<3>;
using CKvCGR2DArcEllipse = CKvCGR2DArc<4>;

struct NORVLUMO_API CKvCGR2DPolyLine final : CKvCGRGraphicPrimitive {
  std::vector<float> points;  // two floats each
  std::uint32_t code = 0;

  // False, leaving the outputs, without points.
  bool GetPoints(const float*& coordinates, std::uint32_t& count, std::uint32_t& lineCode) const {
    if (points.empty()) return false;
    coordinates = points.data();
    count = static_cast<std::uint32_t>(points.size() / 2);
    lineCode = code;
    return true;
  }
};

struct NORVLUMO_API CKvCGR2DPolygon final : CKvCGRGraphicPrimitive {
  std::vector<float> points;  // two floats each
  std::uint32_t kind = 0;

  // False, leaving the outputs, without points and for a kind other than 0.
  bool GetPoints(const float*& coordinates, std::uint32_t& count) const {
    if (points.empty() || kind != 0) return false;
    coordinates = points.data();
    count = static_cast<std::uint32_t>(points.size() / 2);
    return true;
  }
};

struct NORVLUMO_API CKvCGR2DRectangle final : CKvCGRGraphicPrimitive {
  Pair firstPair{};
  Pair secondPair{};

  bool GetValues(Pair& first, Pair& second) const {
    first = firstPair;
    second = secondPair;
    return true;
  }
};

// The primitive of both kSymbol and kArrowSymbol. Only some types of arrow have the second point and value.
struct NORVLUMO_API CKvCGR2DSymbol final : CKvCGRGraphicPrimitive {
  std::int32_t code = 0;
  Pair point{};
  float value = 0;
  std::uint8_t symbolType = 0;
  Pair secondPoint{};
  float secondValue = 0;

  bool GetSymbol(Pair& position, float& symbolValue, std::uint32_t& kind, std::int32_t& symbolCode) const {
    position = point;
    symbolValue = value;
    kind = symbolType;
    symbolCode = code;
    return true;
  }
  bool GetArrow(Pair& first, Pair& second, float& valueOfFirst, float& valueOfSecond,
                std::uint32_t& kind) const {
    first = point;
    second = secondPoint;
    valueOfFirst = value;
    valueOfSecond = secondValue;
    kind = symbolType;
    return true;
  }
};
using CKvCGR2DArrowSymbol = CKvCGR2DSymbol;
