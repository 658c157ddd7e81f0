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
constexpr Release kFirstWithIndexedEdges = kR16;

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
  MeshEncoder(const KvWBodyTess& mesh, std::span<const float> normals, Release release, MeshForm form,
              TemporaryStream& stream)
      : mesh_(mesh),
        vertices_(HostItems(mesh.Vertices, mesh.nVertices / 3, 3)),
        normals_(vertices_.empty() ? std::span<const float>() : normals),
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

  std::uint32_t Face(const MeshFace& cell, bool isReversed) {
    const KvWFaceTess& face = *cell.given;
    const std::span<const float> normal =
        cell.normal ? std::span<const float>(*cell.normal) : std::span<const float>();
    const bool hasShortSizes = form_ != MeshForm::kSingleFace && release_ < kFirstWithLongRunSizes;
    const int longest = hasShortSizes ? (1 << 8 * indexWidth_) - 1 : INT32_MAX;
    const Runs strips(face.nStripIndices, face.nStrips, face.StripIndices, longest, false);
    const Runs fans(face.nFanIndices, face.nFans, face.FanIndices, longest, true);
    form_ == MeshForm::kOld ? OldFace(face, normal, isReversed, strips, fans)
                            : NewFace(face, normal, strips, fans);
    return EndPiece();
  }

  std::uint32_t Edge(const MeshEdge& edge) {
    constexpr std::uint8_t kIndexedPoints = 2, kOwnPoints = 3;
    const std::span<const int> indices =
        edge.given == nullptr ? edge.vertices
                              : HostItems<const int>(edge.given->PointIndices, edge.given->nPoints);
    const bool hasOwnPoints = edge.given != nullptr && !edge.given->IsIndicesType;
    const std::size_t count = hasOwnPoints ? static_cast<std::size_t>(edge.given->nPoints) : indices.size();
    const bool isIndexed = edge.given == nullptr && release_ >= kFirstWithIndexedEdges;
    if (form_ != MeshForm::kOld) head_.U8(isIndexed ? kIndexedPoints : kOwnPoints);
    AppendCount(head_, count);
    if (isIndexed) {
      Indices(indices);
      return EndPiece();
    }
    head_.U8(kPlainFloats);
    if (hasOwnPoints) {
      Floats({edge.given->Coord, 3 * count});
    } else {
      for (const int index : indices)
        AppendFloats(head_, vertices_.subspan(3 * static_cast<std::size_t>(index), 3));
    }
    return EndPiece();
  }

private:
  // The format of coordinates that follow.
  static constexpr std::uint8_t kPackedFloats = 0, kPlainFloats = 1;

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
    AppendCount(head_, normals_.size());
    release_ < kFirstWithPairedSigns ? OldNormals() : PackedNormals();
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

  // A vertex can leave out x, x and y, or all that it has in common with the one before.
  void Coordinates() {
    constexpr std::uint8_t kCodes[] = {0, 3, 2, 1};  // by the number of coordinates that are left out
    constexpr VisualPoint kFirst{};
    const std::size_t count = VertexCount();
    std::vector<std::uint8_t> codes((count + 3) / 4);
    std::size_t floats = 0;
    const float* before = kFirst.data();
    for (std::size_t i = 0; i < count; ++i) {
      const float* vertex = &vertices_[3 * i];
      const std::size_t repeated = vertex[0] != before[0]   ? 0
                                   : vertex[1] != before[1] ? 1
                                   : vertex[2] != before[2] ? 2
                                                            : 3;
      codes[i / 4] |= static_cast<std::uint8_t>(kCodes[repeated] << i % 4 * 2);
      floats += 3 - repeated;
      before = vertex;
    }
    const bool hasWord = form_ == MeshForm::kOld;
    const std::size_t packedSize = codes.size() + 4 * floats + (hasWord ? 4 : floats < 255 ? 1 : 5);
    if (packedSize >= vertices_.size_bytes()) {
      head_.U8(kPlainFloats);
      return Floats(vertices_);
    }

    head_.U8(kPackedFloats).Raw(codes);
    hasWord ? head_.U32(static_cast<std::uint32_t>(floats)) : AppendCount(head_, floats);
    for (std::size_t i = 0; i < count; ++i) {
      const std::uint8_t code = codes[i / 4] >> i % 4 * 2 & 3;
      const std::size_t given = code == 0 ? 3 : code - std::size_t{1};
      AppendFloats(head_, vertices_.subspan(3 * i + 3 - given, given));
      if (head_.Size() >= kBlockSize) Flush();
    }
  }

  void TextureCoordinates() {
    const int dimension = TextureDimensionOf(mesh_);
    head_.U8(static_cast<std::uint8_t>(dimension));
    Floats(HostItems(mesh_.TextureCoord, dimension, VertexCount()));
  }

  // The greatest component is left out; its axis and sign make a code of four bits. One that is all there is
  // needs no others.
  void PackedNormals() {
    constexpr unsigned kWholeAxis = 6;
    constexpr std::size_t kGreatest[] = {0, 1, 2, 2}, kOthers[][2] = {{1, 2}, {0, 2}, {0, 1}};
    const std::size_t count = NormalCount();
    std::vector<std::uint8_t> codes((count + 1) / 2);
    std::vector<std::int16_t> others(2 * count);
    std::size_t taken = 0;
    for (std::size_t i = 0; i < count; ++i) {
      const float* normal = &normals_[3 * i];
      const float x = std::abs(normal[0]), y = std::abs(normal[1]), z = std::abs(normal[2]);
      // Without branches: no processor guesses the direction of a normal.
      const std::size_t axis = kGreatest[(y > x ? 1U : 0U) | (z > std::max(x, y) ? 2U : 0U)];
      others[taken] = Quantise(normal[kOthers[axis][0]]);
      others[taken + 1] = Quantise(normal[kOthers[axis][1]]);
      const bool isWhole = others[taken] == 0 && others[taken + 1] == 0;
      const unsigned code =
          2 * static_cast<unsigned>(axis) + (normal[axis] < 0 ? 1 : 0) + (isWhole ? kWholeAxis : 0);
      codes[i / 2] |= static_cast<std::uint8_t>(code << i % 2 * 4);
      taken += isWhole ? 0 : 2;
    }
    others.resize(taken);
    AppendCount(head_, others.size());
    Blocks<2>(others.size(), [&others](std::size_t i, std::uint8_t* bytes) {
      StoreNumber(bytes, others[i], ByteOrder::kLittle);
    });
    head_.Raw(codes);
  }

  // x and y of each, then the signs of z.
  void OldNormals() {
    const std::size_t count = NormalCount();
    Blocks<4>(count, [this](std::size_t i, std::uint8_t* bytes) {
      StoreNumber(bytes, Quantise(normals_[3 * i]), ByteOrder::kLittle);
      StoreNumber(bytes + 2, Quantise(normals_[3 * i + 1]), ByteOrder::kLittle);
    });
    std::vector<std::uint8_t> signs((count + 7) / 8);
    for (std::size_t i = 0; i < count; ++i)
      signs[i / 8] |= static_cast<std::uint8_t>((normals_[3 * i + 2] < 0 ? 1U : 0U) << i % 8);
    head_.Raw(signs);
  }

  void OldFace(const KvWFaceTess& face, std::span<const float> normal, bool isReversed, const Runs& strips,
               const Runs& fans) {
    AppendCount(head_.U8(0), normal.size());  // floats of its own vertices and normals
    for (const std::size_t count :
         {static_cast<std::size_t>(face.nTriangles), strips.sizes.size(), fans.sizes.size()})
      AppendCount(head_, count);
    head_.U8(SideOf(isReversed)).U8(normal.empty() ? 0 : 4);
    for (const float component : normal) head_.Number(Quantise(component));
    for (const auto numbers : {HostItems<const int>(face.TriangleIndices, face.nTriangles, 3), strips.sizes,
                               strips.indices, fans.sizes, fans.indices})
      Indices(numbers);
  }

  void NewFace(const KvWFaceTess& face, std::span<const float> normal, const Runs& strips, const Runs& fans) {
    const std::span<const int> triangles = HostItems(face.TriangleIndices, face.nTriangles, 3);
    const bool isSingle = form_ == MeshForm::kSingleFace;
    // An empty face tells that it has no triangles.
    const bool countsTriangles = !triangles.empty() || (strips.sizes.empty() && fans.sizes.empty());
    if (!isSingle) head_.U8(1);
    head_.U8(static_cast<std::uint8_t>(
        kWithCounts | (countsTriangles ? kWithTriangles : 0) | (strips.sizes.empty() ? 0 : kWithStrips) |
        (fans.sizes.empty() ? 0 : kWithFans) | (normal.empty() ? 0 : kWithNormal)));
    if (countsTriangles) AppendCount(head_, triangles.size() / 3);
    for (const Runs* runs : {&strips, &fans}) {
      if (!runs->sizes.empty()) AppendCount(head_, runs->sizes.size());
    }
    AppendLongCount(head_, triangles.size() + strips.indices.size() + fans.indices.size());
    AppendFloats(head_, normal);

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

void EncodeMesh(const KvWBodyTess& tessellation, std::span<const float> normals, const MeshCells& cells,
                Release release, TemporaryStream& stream, CBodyCGR& body) {
  MeshEncoder encoder(tessellation, normals, release, body.form, stream);
  body.hasVertices = tessellation.nVertices >= 3;
  body.encodedOffset = stream.Size();
  body.encodedVerticesSize = encoder.Vertices();
  for (std::size_t i = 0; i < body.faces.size(); ++i)
    body.faces[i].encodedSize = encoder.Face(cells.faces[i], body.faces[i].isReversed);
  for (std::size_t i = 0; i < body.edges.size(); ++i)
    body.edges[i].encodedSize = encoder.Edge(cells.edges[i]);
}

}  // namespace norvlumo
