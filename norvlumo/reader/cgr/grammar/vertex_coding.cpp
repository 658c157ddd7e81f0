// Vertices, normals and texture coordinates. Each decoder takes its bytes before it allocates.
#include <algorithm>
#include <cmath>

#include "norvlumo/platform/large_arrays.h"
#include "norvlumo/reader/cgr/grammar/scene_parser.h"

namespace norvlumo {
namespace {

constexpr const char* kInNormals = "In Normals Data::-";

// Components of unit vectors, 16 bits each.
class Quantised {
public:
  Quantised(CKvCgrStream& stream, std::uint64_t count)
      : bytes_(stream.Take(2 * count)), order_(stream.Order()) {}

  bool HasPair() const { return bytes_.size() - position_ >= 4; }
  float Next() {
    position_ += 2;
    return static_cast<float>(LoadNumber<std::int16_t>(&bytes_[position_ - 2], order_)) / 32767.0f;
  }

private:
  std::span<const std::uint8_t> bytes_;
  ByteOrder order_;
  std::size_t position_ = 0;
};

// Takes two components, and completes the one of that axis.
void CompleteNormal(Quantised& components, std::size_t axis, bool isNegative, float* normal) {
  const float first = components.Next();
  const float second = components.Next();
  const float third = std::sqrt(std::max(1 - (first * first + second * second), 0.0f));
  normal[axis == 0 ? 1 : 0] = first;
  normal[axis == 2 ? 1 : 2] = second;
  normal[axis] = isNegative ? -third : third;
}

// Codes of so many bits, the lowest of a byte first.
template <unsigned Bits>
class PackedCodes {
public:
  PackedCodes(CKvCgrStream& stream, std::uint64_t count) : bytes_(stream.Take((count * Bits + 7) / 8)) {}
  unsigned operator[](std::size_t i) const {
    return bytes_[i / kPerByte] >> i % kPerByte * Bits & ((1u << Bits) - 1);
  }

private:
  static constexpr unsigned kPerByte = 8 / Bits;
  std::span<const std::uint8_t> bytes_;
};

}  // namespace

// Format 1 is plain. In format 0 a code tells how many coordinates, from x on, are those of the vertex
// before.
std::vector<float> SceneParser::ReadVertices(std::uint8_t format, std::uint32_t count) {
  constexpr std::size_t kRepeatedByCode[] = {0, 3, 2, 1};
  stream_.SetContext("In Vertices Data::-");
  std::vector<float> vertices;
  if (format == 1) {
    stream_.AppendFloats(std::uint64_t{3} * count, vertices);
    return vertices;
  }
  if (format != 0) throw CKvException("Unknown vertex format @ CGR");

  const PackedCodes<2> codes(stream_, count);
  const std::int32_t statedFloats =
      layout_.release < kR14 ? stream_.Read<std::int32_t>() : stream_.ReadCompactInt();
  std::uint64_t floats = 0;
  for (std::size_t i = 0; i < count; ++i) floats += 3 - kRepeatedByCode[codes[i]];
  scene_.consistency.wrongFloatCounts += std::cmp_not_equal(statedFloats, floats);
  const std::uint8_t* next = stream_.Take(floats * sizeof(float)).data();

  vertices = platform::ReservedArray<float>(std::size_t{3} * count);
  CgrVector vertex{};
  for (std::size_t i = 0; i < count; ++i) {
    for (std::size_t axis = kRepeatedByCode[codes[i]]; axis < 3; ++axis, next += sizeof(float)) {
      vertex[axis] = LoadNumber<float>(next, stream_.Order());
    }
    vertices.insert(vertices.end(), vertex.begin(), vertex.end());
  }
  return vertices;
}

void SceneParser::ReadTextureCoordinates(BodyContent& content, std::uint8_t dimension, std::uint32_t count) {
  if (dimension < 1 || dimension > 3) return;
  content.textureDimension = dimension;
  stream_.AppendFloats(std::uint64_t{dimension} * count, content.textureCoordinates);
}

std::vector<float> SceneParser::ReadNormals(std::uint32_t count) {
  if (count == 0) return {};
  stream_.SetContext(kInNormals);
  if (layout_.release < kR12) return layout_.headerFlag8 ? ReadFullNormals(count) : ReadLegacyNormals(count);
  auto normals = ReadPackedNormals(count);
  if (!normals && layout_.release < kR14) throw CKvException("Problem while processing CGR Normal");
  return std::move(normals).value_or(std::vector<float>{});
}

// A code is twice an axis, plus 1 for its negative side. Codes 0 to 5 complete that axis from a pair of
// components, 6 to 11 are the axis itself, the others no vector.
std::optional<std::vector<float>> SceneParser::ReadPackedNormals(std::uint32_t count) {
  stream_.SetContext(kInNormals);
  Quantised components(stream_, stream_.ReadCount());
  const PackedCodes<4> codes(stream_, count);
  auto normals = platform::ZeroedArray<float>(std::size_t{3} * count);
  for (std::size_t i = 0; i < count; ++i) {
    const unsigned code = codes[i];
    if (code < 6) {
      if (!components.HasPair()) return std::nullopt;
      CompleteNormal(components, code / 2, code % 2 != 0, &normals[3 * i]);
    } else if (code < 12) {
      normals[3 * i + (code - 6) / 2] = code % 2 != 0 ? -1.0f : 1.0f;
    }
  }
  return normals;
}

// x and y, and a bit for the sign of z.
std::vector<float> SceneParser::ReadLegacyNormals(std::uint32_t count) {
  Quantised components(stream_, std::uint64_t{2} * count);
  const PackedCodes<1> signs(stream_, count);
  auto normals = platform::ZeroedArray<float>(std::size_t{3} * count);
  for (std::size_t i = 0; i < count; ++i) CompleteNormal(components, 2, signs[i] != 0, &normals[3 * i]);
  return normals;
}

std::vector<float> SceneParser::ReadFullNormals(std::uint32_t count) {
  Quantised components(stream_, std::uint64_t{3} * count);
  auto normals = platform::ZeroedArray<float>(std::size_t{3} * count);
  for (float& component : normals) component = components.Next();
  return normals;
}

}  // namespace norvlumo
