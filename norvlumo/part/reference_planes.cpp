#include "norvlumo/part/reference_planes.h"

#include <initializer_list>
#include <span>
#include <string_view>

#include "norvlumo/format/by_release.h"
#include "norvlumo/part/graphic_attributes.h"

namespace norvlumo {
namespace {

// Of features whose geometry is a surface.
constexpr std::string_view kPlaneAttributes = "9899A54150F20D00";

// A record's type: up to release index 9 the code, from 10 on the number.
struct RecordType {
  std::uint16_t code;
  std::uint8_t number;
  std::uint8_t flags = 0x03;
};
constexpr RecordType kPointOnCurve{14, 6};
constexpr RecordType kVertexPoint{13, 5};
constexpr RecordType kLine{150, 24};
constexpr RecordType kEdgeCurve{192, 36};
constexpr RecordType kPlane{200, 39};
constexpr RecordType kBody{500, 91, 0x13};
constexpr RecordType kVertex{510, 93};
constexpr RecordType kEdge{511, 94};
constexpr RecordType kFace{512, 95, 0x83};
constexpr RecordType kShell{520, 97};
constexpr RecordType kLoop{521, 98};

// Directions and signs behind a record's references.
constexpr ByRelease<std::string_view> kBodyEnd{
    {0, "01000000000001"}, {10, "05001400"}, {11, "01000000000001"}, {12, "05001400"}};
constexpr ByRelease<std::string_view> kFaceEnd{{0, "0100"}, {10, "05"}, {11, "0100"}, {12, "05"}};
constexpr ByRelease<std::string_view> kShellEnd{
    {0, "8103000100FFFF"}, {10, "810D010003"}, {11, "13FFFF"}, {12, "1303"}, {18, "001303"}};
constexpr ByRelease<std::string_view> kLoopEnd{
    {0, "8401000100FFFF0100010001000100010001000100010001000100010001000000"},
    {10, "8405050301000100010001000100010001000100010001000100010001"},
    {11, "8441FF0F0000"},
    {12, "8441FF0F01"}};
constexpr std::string_view kVertexEnd = "00";
constexpr std::string_view kEdgeEnd = "21";

// An edge curve's link to its line, around the range; from release index 13 on the range is the line's own.
constexpr ByRelease<std::string_view> kBeforeRange{
    {0, "010000000000"}, {1, "810000"}, {10, "8101"}, {11, "0F"}, {13, "0F87"}};
constexpr ByRelease<std::string_view> kAfterRange{
    {0, "000000000000000000000000"}, {10, "000000000000000001"}, {11, ""}};

// An end of an edge curve: its parameter on the curve and on the line, each followed by the number of the
// span. From release index 13 on one byte says which end it is.
constexpr ByRelease<std::string_view> kParameterCount{{0, "02000000"}, {1, "82"}, {11, ""}};
constexpr ByRelease<std::string_view> kSpan{{0, "01000000"}, {10, "05"}, {11, "01000000"}, {12, "05"}};
constexpr std::string_view kLineStart = "88";
constexpr std::string_view kLineEnd = "84";

// The sides run around the square. Line is origin + t * direction, for t from one end of the extent to the
// other.
struct Side {
  double u, v, du, dv;
  // From release index 10 on: 1 a line of constant u, 2 of constant v, which need no direction; 0 any other.
  std::uint8_t kind;
  // From release index 13 on: a byte that tells which values are the plane's own limits.
  std::uint8_t defaults;
};
constexpr std::array<Side, 4> kSides{{{0, -kModelExtent, 1, 0, 2, 0x1E},
                                      {kModelExtent, 0, 0, 1, 1, 0x0D},
                                      {0, kModelExtent, -1, 0, 0, 0xA4},
                                      {-kModelExtent, 0, 0, -1, 0, 0x54}}};

class PlaneWriter {
public:
  PlaneWriter(int releaseIndex, ByteBuffer& output) : release_(releaseIndex), output_(output) {}

  // The plane spanned by two of the axes x, y and z, which are numbered from 0.
  void Write(const ReferencePlane& plane, std::uint8_t uAxis, std::uint8_t vAxis) {
    const std::uint32_t surface = plane.body + 4, line = plane.body + 5, curve = plane.body + 9,
                        corner = plane.body + 21, loop = plane.body + 33, shell = plane.body + 35;
    const auto curveOf = [&](std::uint32_t side) { return curve + 3 * (side % 4); };
    const auto startOf = [&](std::uint32_t side) { return curveOf(side) + 1; };
    const auto endOf = [&](std::uint32_t side) { return curveOf(side) + 2; };
    const auto vertexOf = [&](std::uint32_t side) { return corner + 2 * (side % 4) + 1; };

    Begin(plane.body).Counted({shell}).Hex(kBodyEnd[release_]);
    End(kBody);
    Begin(surface).Fixed({});
    WriteSurface(uAxis, vAxis);
    End(kPlane);
    for (std::uint32_t i = 0; i < 4; ++i) {
      Begin(line + i).Fixed({surface});
      WriteLine(kSides[i]);
      End(kLine);
    }
    for (std::uint32_t i = 0; i < 4; ++i) {
      Begin(curveOf(i)).Counted({line + i}).Hex(kBeforeRange[release_]);
      if (release_ < 13) Reals({-kModelExtent, kModelExtent}).Hex(kAfterRange[release_]);
      End(kEdgeCurve);
      WriteCurveEnd(startOf(i), curveOf(i), line + i, -kModelExtent, kLineStart);
      WriteCurveEnd(endOf(i), curveOf(i), line + i, kModelExtent, kLineEnd);
    }
    for (std::uint32_t i = 0; i < 4; ++i) {
      const std::uint32_t before = endOf(i + 3);
      if (i == 0) {
        Begin(vertexOf(i) - 1).Counted({startOf(i), before});
      } else {
        Begin(vertexOf(i) - 1).Counted({before, startOf(i)});
      }
      End(kVertexPoint);
      Begin(vertexOf(i)).Fixed({vertexOf(i) - 1}).Hex(kVertexEnd);
      End(kVertex);
    }
    for (std::uint32_t i = 0; i < 4; ++i) {
      Begin(plane.Edge(i));
      if (release_ == 11) {
        References({vertexOf(i), vertexOf(i + 1), startOf(i), endOf(i)});
      } else {
        Fixed({curveOf(i), vertexOf(i), vertexOf(i + 1), startOf(i), endOf(i)});
      }
      Hex(kEdgeEnd);
      End(kEdge);
    }
    Begin(loop)
        .Counted({line, plane.Edge(0), line + 1, plane.Edge(1), line + 2, plane.Edge(2), line + 3,
                  plane.Edge(3), surface})
        .Hex(kLoopEnd[release_]);
    End(kLoop);
    Begin(plane.Face()).Counted({surface, loop}).Hex(kFaceEnd[release_]);
    End(kFace);
    Begin(shell).Counted({plane.Face()}).Hex(kShellEnd[release_]);
    End(kShell);
  }

private:
  // Origin, both directions, two scales and the limits. Release indexes 8 and 9 leave out components that are
  // 0, later ones also scales and limits, and from 13 on the directions are bits.
  void WriteSurface(std::uint8_t uAxis, std::uint8_t vAxis) {
    const auto zeros = static_cast<std::uint8_t>(0x3F & ~(1 << uAxis) & ~(8 << vAxis));
    if (release_ < 8 || release_ == 10) {
      Reals({0, 0, 0});
      for (const std::uint8_t axis : {uAxis, vAxis}) {
        for (std::uint8_t i = 0; i < 3; ++i) Reals({i == axis ? 1.0 : 0.0});
      }
    } else if (release_ < 13) {
      Reals({0, 0, 0});
      record_.U8(release_ < 10 ? zeros : zeros | 0xC0);
      Reals({1, 1});
    } else {
      record_.U8(0x08);
      record_.U8(static_cast<std::uint8_t>(0x8F | (zeros & 0x07) << 4));
      record_.U8(static_cast<std::uint8_t>(0x08 | zeros >> 3));
    }
    if (release_ < 11) Reals({1, 1, -kModelExtent, kModelExtent, -kModelExtent, kModelExtent});
  }

  void WriteLine(const Side& side) {
    const std::uint8_t kind = release_ < 10 ? 0 : side.kind;
    if (release_ >= 13) {
      record_.U8(side.defaults);
      if (side.kind == 1) Reals({side.u});
      return;
    }
    if (release_ == 11) {
      record_.U16(kind);
    } else if (release_ >= 10) {
      record_.U8(static_cast<std::uint8_t>(kind << 2 | 1));
    }
    if (kind == 0) {
      Reals({side.u, side.v});
      if (release_ < 8) Hex("CDF8CEFECDF8CEFE");
      Reals({side.du, side.dv});
    } else {
      Reals({kind == 1 ? side.u : side.v});
    }
    Reals({-kModelExtent, kModelExtent});
    if (release_ < 8) Reals({1});
  }

  void WriteCurveEnd(std::uint32_t id, std::uint32_t curve, std::uint32_t line, double parameter,
                     std::string_view whichEnd) {
    Begin(id).Counted({curve, line});
    if (release_ >= 13) {
      Hex(whichEnd);
    } else {
      Hex(kParameterCount[release_]);
      for (int i = 0; i < 2; ++i) Reals({parameter}).Hex(kSpan[release_]);
    }
    End(kPointOnCurve);
  }

  PlaneWriter& Begin(std::uint32_t id) {
    id_ = id;
    return *this;
  }
  // References to other records, with their number before them.
  PlaneWriter& Counted(std::initializer_list<std::uint32_t> ids) {
    record_.U8(static_cast<std::uint8_t>(0x80 + ids.size()));
    return References(ids);
  }
  // Where the type has a fixed number of them, it stands there up to release index 10 only.
  PlaneWriter& Fixed(std::initializer_list<std::uint32_t> ids) {
    return release_ <= 10 ? Counted(ids) : References(ids);
  }
  PlaneWriter& References(std::initializer_list<std::uint32_t> ids) {
    for (const std::uint32_t id : ids) {
      record_.U8(release_ <= 10 ? static_cast<std::uint8_t>(0x80 + id) : Difference(id_, id));
    }
    return *this;
  }
  PlaneWriter& Hex(std::string_view hexText) {
    record_.Hex(hexText);
    return *this;
  }
  PlaneWriter& Reals(std::initializer_list<double> values) {
    for (const double value : values) record_.F64(value);
    return *this;
  }

  // How far back another record lies, as a compact integer: all distances here fit one byte.
  static std::uint8_t Difference(std::uint32_t id, std::uint32_t other) {
    const auto distance = static_cast<std::int32_t>(id - other);
    return static_cast<std::uint8_t>(distance >= 0 ? distance << 2 | 1 : ~distance << 2 | 3);
  }

  // Writes the record behind its head. From release index 10 on, a head that is not one of 165 to 170 says
  // that the record's length fits one byte.
  void End(const RecordType& type) {
    constexpr std::uint8_t kShortHead = 20;
    const auto length = static_cast<std::uint32_t>(record_.Size());
    if (release_ < 10) {
      output_.U8(0xE5).U8(0x0D).U8(type.flags).U16(type.code).U32(length).U32(id_);
    } else {
      output_.U8(kShortHead).U8(type.flags).U8(type.number).U8(static_cast<std::uint8_t>(length));
      if (release_ == 10) {
        output_.U32(id_);
      } else {
        output_.U8(Difference(id_, lastId_));
      }
    }
    output_.Raw(record_.Bytes());
    record_.Clear();
    lastId_ = id_;
  }

  int release_;
  ByteBuffer& output_;
  ByteBuffer record_;
  std::uint32_t id_ = 0;
  std::uint32_t lastId_ = 0;
};

}  // namespace

std::vector<std::uint8_t> ReferencePlaneGeometry(int releaseIndex) {
  ByteBuffer bytes;
  PlaneWriter writer(releaseIndex, bytes);
  for (std::uint8_t i = 0; i < 3; ++i) {
    writer.Write(kReferencePlanes[i], i, static_cast<std::uint8_t>((i + 1) % 3));
  }
  return bytes.Take();
}

void AppendReferencePlaneAttributes(int releaseIndex, ByteBuffer& scopes, ByteBuffer& nodes) {
  std::uint32_t id = 1;
  for (const ReferencePlane& plane : kReferencePlanes) {
    GraphicAttributes attributes{.id = id,
                                 .type = kPlaneAttributes,
                                 .feature = plane.feature,
                                 .body = plane.body,
                                 .cells = {{plane.Face()}},
                                 .lastByteFrom = 7};
    for (std::uint32_t side = 0; side < 4; ++side) attributes.cells.push_back({plane.Edge(side), side + 1});
    attributes.AppendTo(releaseIndex, scopes, nodes);
    id += static_cast<std::uint32_t>(attributes.cells.size()) + 1;
  }
}

}  // namespace norvlumo
