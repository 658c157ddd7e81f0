#include "norvlumo/cgr/mesh_encoder.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numeric>
#include <vector>

#include "norvlumo/cgr/cgr_format.h"

namespace norvlumo {
namespace {

constexpr Release kFirstWithPairedSigns = kR12;
constexpr Release kFirstWithLongRunSizes = kR19;

enum FaceContent : std::uint8_t {
  kWithTriangles = 1,
  kWithStrips = 2,
  kWithFans = 4,
  kWithNormal = 8,
  kWithCounts = 64,
};

// A component of a unit vector, cut toward zero.
std::int16_t Quantise(float component) {
  constexpr double kStep = 3.051850947599719e-05;
  const float held = std::isnan(component) ? 0.0F : std::min(std::max(component, -1.0F), 1.0F);
  return static_cast<std::int16_t>(held / kStep);
}

// The strips or the fans of a face. Those that are too long for the width of their size are cut into pieces
// that share two indices; the others stay in the host's arrays.
class Runs {
public:
  Runs(const int* givenSizes, int count, const int* givenIndices, int longest, bool areFans)
      : sizes(HostItems(givenSizes, count)),
        indices(givenIndices, std::accumulate(sizes.begin(), sizes.end(), std::size_t{0})) {
    if (std::ranges::all_of(sizes, [&](int size) { return size <= longest; })) return;
    for (const int size : sizes)
      Cut({std::exchange(givenIndices, givenIndices + size), Size(size)}, Size(longest), areFans);
    sizes = cutSizes_;
    indices = cutIndices_;
  }
  Runs(const Runs&) = delete;

  std::span<const int> sizes;
  std::span<const int> indices;

private:
  static std::size_t Size(int size) { return static_cast<std::size_t>(size); }

  void Cut(std::span<const int> run, std::size_t longest, bool isFan) {
    // Even, so that each piece of a strip begins with a triangle that is not turned.
    const std::size_t step = longest / 2 * 2 - 2;
    for (std::size_t start = 0;; start += step) {
      const bool isLast = run.size() - start <= longest;
      const std::span<const int> piece = run.subspan(start, isLast ? run.size() - start : step + 2);
      cutSizes_.push_back(static_cast<int>(piece.size()));
      cutIndices_.insert(cutIndices_.end(), piece.begin(), piece.end());
      if (isFan && start != 0) cutIndices_[cutIndices_.size() - piece.size()] = run.front();
      if (isLast) return;
    }
  }

  std::vector<int> cutSizes_;
  std::vector<int> cutIndices_;
};

class MeshEncoder {
public:
  MeshEncoder(const KvWBodyTess& mesh, Release release, MeshForm form, TemporaryStream& stream)
      : mesh_(mesh),
        vertices_(HostItems(mesh.Vertices, mesh.nVertices / 3, 3)),
        normals_(HostItems(mesh.Normals, vertices_.empty() ? 0 : mesh.nNormals / 3, 3)),
        indexWidth_(VertexCount() < 0x100     ? 1
                    : VertexCount() < 0x10000 ? 2
                                              : 3),
        release_(release),
        form_(form),
        stream_(stream),
        taken_(stream.Size()) {}

  // Each gives the number of its bytes.
  std::uint32_t Vertices() {
    form_ == MeshForm::kOld ? OldVertices() : NewVertices();
    return EndPiece();
  }

  std::uint32_t Face(const KvWFaceTess& face) {
    const bool hasShortSizes = form_ != MeshForm::kSingleFace && release_ < kFirstWithLongRunSizes;
    const int longest = hasShortSizes ? (1 << 8 * indexWidth_) - 1 : INT32_MAX;
    const Runs strips(face.nStripIndices, face.nStrips, face.StripIndices, longest, false);
    const Runs fans(face.nFanIndices, face.nFans, face.FanIndices, longest, true);
    form_ == MeshForm::kOld ? OldFace(face, strips, fans) : NewFace(face, strips, fans);
    return EndPiece();
  }

  std::uint32_t Edge(const KvWEdgeTess& edge) {
    constexpr std::uint8_t kIndexedPoints = 2, kOwnPoints = 3;
    const bool isOld = form_ == MeshForm::kOld;
    if (!isOld) head_.U8(edge.IsIndicesType ? kIndexedPoints : kOwnPoints);
    AppendLongCount(head_, static_cast<std::size_t>(edge.nPoints));
    if (!edge.IsIndicesType) {
      head_.U8(kPlainFloats);
      Floats(HostItems(edge.Coord, edge.nPoints, 3));
    } else if (isOld) {
      head_.U8(kPlainFloats);
      for (const int index : HostItems(edge.PointIndices, edge.nPoints))
        AppendFloats(head_, vertices_.subspan(3 * static_cast<std::size_t>(index), 3));
    } else {
      Indices(HostItems(edge.PointIndices, edge.nPoints));
    }
    return EndPiece();
  }

private:
  static constexpr std::uint8_t kPlainFloats = 1;  // the format of coordinates that follow

  std::size_t VertexCount() const { return vertices_.size() / 3; }
  std::size_t NormalCount() const { return normals_.size() / 3; }

  // The counts are those of floats.
  void OldVertices() {
    AppendCount(AppendCount(head_, vertices_.size()), static_cast<std::size_t>(mesh_.nFaces));
    head_.U8(0).Hex(kTolerances);
    if (!vertices_.empty()) {
      Coordinates();
      TextureCoordinates();
    }
    if (normals_.empty()) {
      head_.U8(0);
      return;
    }
    AppendLongCount(head_, normals_.size());
    release_ < kFirstWithPairedSigns ? Normals<0, 2, 1>() : PackedNormals();
  }

  void NewVertices() {
    const bool hasTexture = TextureDimensionOf(mesh_) != 0;
    if (vertices_.empty() && form_ == MeshForm::kSingleFace) {
      head_.U8(0);
      return;
    }
    AppendCount(AppendCount(head_.U8(1), VertexCount()), NormalCount()).U8(hasTexture).U16(0);
    if (hasTexture) TextureCoordinates();
    if (!vertices_.empty()) Coordinates();
    if (!normals_.empty()) PackedNormals();
  }

  void Coordinates() {
    head_.U8(kPlainFloats);
    Floats(vertices_);
  }

  void TextureCoordinates() {
    const int dimension = TextureDimensionOf(mesh_);
    head_.U8(static_cast<std::uint8_t>(dimension));
    Floats(HostItems(mesh_.TextureCoord, dimension, VertexCount()));
  }

  void PackedNormals() {
    AppendLongCount(head_, 2 * NormalCount());
    Normals<1, 0, 4>();
  }

  // Two components of each, from the first on; then of each the sign of the third, in so many bits.
  template <std::size_t First, std::size_t Third, std::size_t Bits>
  void Normals() {
    const float* normals = normals_.data();
    const std::size_t count = NormalCount();
    Blocks<4>(count, [normals](std::size_t i, std::uint8_t* bytes) {
      StoreNumber(bytes, Quantise(normals[3 * i + First]), ByteOrder::kLittle);
      StoreNumber(bytes + 2, Quantise(normals[3 * i + First + 1]), ByteOrder::kLittle);
    });
    constexpr std::size_t kPerByte = 8 / Bits;
    Blocks<1>((count + kPerByte - 1) / kPerByte, [normals, count](std::size_t i, std::uint8_t* bytes) {
      unsigned signs = 0;
      for (std::size_t j = 0; j < kPerByte && i * kPerByte + j < count; ++j)
        signs |= (normals[3 * (i * kPerByte + j) + Third] < 0 ? 1U : 0U) << j * Bits;
      *bytes = static_cast<std::uint8_t>(signs);
    });
  }

  void OldFace(const KvWFaceTess& face, const Runs& strips, const Runs& fans) {
    head_.U8(0).U8(face.IsPlanar ? 3 : 0);  // floats of its own vertices and normals
    for (const std::size_t count :
         {static_cast<std::size_t>(face.nTriangles), strips.sizes.size(), fans.sizes.size()})
      AppendCount(head_, count);
    head_.U8(255).U8(face.IsPlanar ? 4 : 0);
    for (const float component : HostItems(face.FaceNormal, face.IsPlanar ? 3 : 0))
      head_.Number(Quantise(component));
    for (const auto numbers : {HostItems<const int>(face.TriangleIndices, face.nTriangles, 3), strips.sizes,
                               strips.indices, fans.sizes, fans.indices})
      Indices(numbers);
  }

  void NewFace(const KvWFaceTess& face, const Runs& strips, const Runs& fans) {
    const std::span<const int> triangles = HostItems(face.TriangleIndices, face.nTriangles, 3);
    const bool isSingle = form_ == MeshForm::kSingleFace;
    // An empty face tells that it has no triangles.
    const bool countsTriangles = !triangles.empty() || (strips.sizes.empty() && fans.sizes.empty());
    if (!isSingle) head_.U8(1);
    head_.U8(static_cast<std::uint8_t>(
        kWithCounts | (countsTriangles ? kWithTriangles : 0) | (strips.sizes.empty() ? 0 : kWithStrips) |
        (fans.sizes.empty() ? 0 : kWithFans) | (face.IsPlanar ? kWithNormal : 0)));
    if (countsTriangles) AppendCount(head_, triangles.size() / 3);
    for (const Runs* runs : {&strips, &fans}) {
      if (!runs->sizes.empty()) AppendCount(head_, runs->sizes.size());
    }
    AppendLongCount(head_, triangles.size() + strips.indices.size() + fans.indices.size());
    if (face.IsPlanar) AppendFloats(head_, face.FaceNormal);

    for (const Runs* runs : {&strips, &fans}) {
      if (isSingle) {
        Counts(runs->sizes);
      } else {
        release_ < kFirstWithLongRunSizes ? Indices(runs->sizes) : LongCounts(runs->sizes);
      }
    }
    isSingle ? LongCounts(triangles) : Indices(triangles);
    for (const Runs* runs : {&strips, &fans}) isSingle ? Counts(runs->indices) : Indices(runs->indices);
  }

  // ---- Arrays ----

  void Floats(std::span<const float> values) {
    if constexpr (std::endian::native == std::endian::little) {
      Flush();
      stream_.Append({reinterpret_cast<const std::uint8_t*>(values.data()), values.size_bytes()});
    } else {
      Blocks<4>(values.size(), [values](std::size_t i, std::uint8_t* bytes) {
        StoreNumber(bytes, values[i], ByteOrder::kLittle);
      });
    }
  }

  void Indices(std::span<const int> values) {
    indexWidth_ == 1 ? IndicesOf<1>(values) : indexWidth_ == 2 ? IndicesOf<2>(values) : IndicesOf<3>(values);
  }

  template <std::size_t Width>
  void IndicesOf(std::span<const int> values) {
    Blocks<Width>(values.size(), [indices = values.data()](std::size_t i, std::uint8_t* bytes) {
      const int index = indices[i];
      for (std::size_t j = 0; j < Width; ++j)
        bytes[j] = static_cast<std::uint8_t>(index >> 8 * (Width - 1 - j));
    });
  }

  void LongCounts(std::span<const int> values) {
    Blocks<5>(values.size(), [counts = values.data()](std::size_t i, std::uint8_t* bytes) {
      bytes[0] = 255;
      StoreNumber(bytes + 1, counts[i], ByteOrder::kLittle);
    });
  }

  void Counts(std::span<const int> values) {
    for (const int value : values) {
      if (AppendCount(head_, static_cast<std::size_t>(value)).Size() >= kBlockSize) Flush();
    }
  }

  // encode(i, bytes) gives the bytes of item i.
  template <std::size_t BytesEach, typename Encode>
  void Blocks(std::size_t count, Encode encode) {
    std::uint8_t block[kBlockSize];
    for (std::size_t first = 0; first < count; first += kBlockSize / BytesEach) {
      const std::size_t items = std::min(count - first, kBlockSize / BytesEach);
      for (std::size_t i = 0; i < items; ++i) encode(first + i, block + i * BytesEach);
      Flush();
      stream_.Append({block, items * BytesEach});
    }
  }

  void Flush() {
    stream_.Append(head_.Bytes());
    head_.Clear();
  }

  std::uint32_t EndPiece() {
    Flush();
    return stream_.Size() - std::exchange(taken_, stream_.Size());
  }

  static constexpr std::size_t kBlockSize = 1 << 15;

  const KvWBodyTess& mesh_;
  std::span<const float> vertices_;
  std::span<const float> normals_;
  int indexWidth_;
  Release release_;
  MeshForm form_;
  TemporaryStream& stream_;
  std::uint32_t taken_;  // the end of the last piece
  ByteBuffer head_;      // small values on their way to the stream
};

}  // namespace

void EncodeMesh(const KvWBodyTess& tessellation, Release release, TemporaryStream& stream, CBodyCGR& body) {
  MeshEncoder encoder(tessellation, release, body.form, stream);
  body.hasVertices = tessellation.nVertices >= 3;
  body.encodedOffset = stream.Size();
  body.encodedVerticesSize = encoder.Vertices();
  for (std::size_t i = 0; i < body.faces.size(); ++i)
    body.faces[i].encodedSize = encoder.Face(tessellation.FaceDetails[i]);
  for (std::size_t i = 0; i < body.edges.size(); ++i)
    body.edges[i].encodedSize = encoder.Edge(tessellation.EdgeData[i]);
}

}  // namespace norvlumo
