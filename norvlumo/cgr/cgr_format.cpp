#include "norvlumo/cgr/cgr_format.h"

namespace norvlumo {

ByteBuffer& AppendShape(ByteBuffer& bytes, const ExactShape& shape, Release release, bool isOfCurve) {
  struct Count {
    ExactShape::Kind kind;
    std::size_t values;
  };
  constexpr Count kCounts[] = {{ExactShape::kPlane, 0},  {ExactShape::kCylinder, 6}, {ExactShape::kCone, 6},
                               {ExactShape::kSphere, 4}, {ExactShape::kLine, 0},     {ExactShape::kCircle, 4},
                               {ExactShape::kTorus, 7}};
  constexpr ByRelease<std::uint16_t> kNoShape{{kR10, 0}, {kR11, 0xFFFF}, {kR17, 0}},
      kNoShapeOfCurve{{kR10, 0}, {kR11, 0xFFFF}, {kR17, 0}, {kR19, 0xFFFF}};
  for (const auto& [kind, values] : kCounts) {
    if (kind != shape.kind) continue;
    ByteBuffer data(ByteOrder::kBig);
    AppendFloats(data.U8('3').U8(static_cast<std::uint8_t>(kind)), std::span(shape.values).first(values));
    return bytes.U16(static_cast<std::uint16_t>(data.Size())).Raw(data.Bytes());
  }
  return bytes.U16((isOfCurve ? kNoShapeOfCurve : kNoShape)[release]);
}

}  // namespace norvlumo
