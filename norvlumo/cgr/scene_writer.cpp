#include "norvlumo/cgr/scene_writer.h"

#include <algorithm>
#include <utility>

#include "norvlumo/api/values/tessellation.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

// Where the fields of a header stand after its attribute, which begins with the digit.
constexpr std::size_t kColorSize = 4, kFlags = 4 + kColorSize, kRadius = kFlags + 2,
                      kScreenRadius = kRadius + 4, kCenter = kScreenRadius + 4;

VisualPoint Transformed(const SceneWriter::Matrix& matrix, const float* point) {
  VisualPoint moved;
  for (std::size_t axis = 0; axis < 3; ++axis)
    moved[axis] = matrix[axis] * point[0] + matrix[4 + axis] * point[1] + matrix[8 + axis] * point[2] +
                  matrix[12 + axis];
  return moved;
}

ShownExtent Transformed(const SceneWriter::Matrix& matrix, const ShownExtent& shown) {
  ShownExtent moved = shown;
  float scale = 0;
  constexpr VisualPoint kNowhere{};
  for (std::size_t axis = 0; axis < 3; ++axis)
    scale = std::max(scale, DistanceBetween(&matrix[4 * axis], kNowhere.data()));
  if (shown.sphere.radius >= 0) moved.sphere.radius *= scale;
  std::ranges::copy(Transformed(matrix, shown.sphere.center), moved.sphere.center);

  moved.corners = {};
  const VisualPoint ends[] = {shown.corners.Min(), shown.corners.Max()};
  for (unsigned corner = 0; corner < 8 && !shown.corners.IsEmpty(); ++corner) {
    const VisualPoint point{ends[corner & 1][0], ends[corner >> 1 & 1][1], ends[corner >> 2][2]};
    moved.corners.Add(Transformed(matrix, point.data()));
  }
  return moved;
}

// Hosts leave out the format, and 0 is grey: then the bytes of a pixel tell it.
int FormatOf(const KvWCGRTexture& texture) {
  const std::int64_t pixels = std::int64_t{texture.xSize} * texture.ySize;
  if (texture.leadingValue != 0 || texture.xSize < 1 || pixels < 1 || texture.PixelLength % pixels != 0)
    return texture.leadingValue;
  const std::int64_t bytesEach = texture.PixelLength / pixels;
  return bytesEach >= 2 && bytesEach <= 4 ? static_cast<int>(bytesEach) - 1 : 0;
}

}  // namespace

ShownExtent& ShownExtent::Add(const ShownExtent& other) {
  if (other.IsEmpty()) return *this;
  attributeDigit = IsEmpty() || attributeDigit == other.attributeDigit ? other.attributeDigit : '0';
  hasUnbounded |= other.hasUnbounded;
  sphere = Joined(sphere, other.sphere);
  screenRadius = std::max(screenRadius, other.screenRadius);
  corners.Add(other.corners);
  return *this;
}

void SceneWriter::Collection(const NodeHeader& header, std::size_t childCount,
                             const std::optional<Matrix>& matrix) {
  const bool isScaled = open_.empty() && HasScale();
  BeginNode(isScaled ? NodeType::kScaledCollection : NodeType::kCollection);
  if (isScaled) bytes_.U8(255).U32(0);
  const std::size_t fields = AppendHeader(header, !isEmbedded);
  bytes_.U8(matrix.has_value());
  if (matrix) AppendFloats(bytes_, *matrix);
  AppendLongCount(bytes_, childCount);
  open_.push_back({fields, childCount, header.sphere, matrix, ofLastBegun_});
  if (childCount == 0) EndCollection();
}

void SceneWriter::BeginNode(NodeType type) {
  ofLastBegun_ = std::exchange(sharedId_, std::nullopt);
  if (ofLastBegun_) {
    AppendCount(bytes_.U8(1), *ofLastBegun_);
  } else if (!open_.empty()) {
    bytes_.U8(0);
  }
  bytes_.U8(static_cast<std::uint8_t>(type));
}

void SceneWriter::Reference(std::uint32_t id) {
  AppendCount(bytes_.U8(1), id);
  EndNode(shared_.at(id), {});
}

std::size_t SceneWriter::AppendHeader(const NodeHeader& header, bool isOfHostCollection) {
  IsOldLayout() ? bytes_.U32(header.properties) : AppendCount(bytes_, header.properties);
  const std::size_t fields = bytes_.Size();
  bytes_.Hex(header.attribute).Raw(header.color).Raw(header.flags);
  AppendFloats(bytes_.F32(header.sphere.radius).F32(header.screenRadius), header.sphere.center);
  bytes_.U32(header.id).U16(header.layer).U8(static_cast<std::uint8_t>(header.role));
  bytes_.U8(header.material != nullptr);
  if (header.material != nullptr) AppendMaterial(*header.material, header.inheritance, isOfHostCollection);
  return fields;
}

void SceneWriter::AppendMaterial(const KvWCGRMaterial& material, MaterialInheritance inheritance,
                                 bool isOfHostCollection) {
  AppendCount(bytes_.U8(1), nextId_++).U8(1);
  for (const auto* color : {&material.AmbientColor, &material.DiffuseColor, &material.SpecularColor})
    AppendFloats(bytes_, *color);
  bytes_.F32(material.SpecularExpt).F32(material.AmbientCoef).F32(material.DiffuseCoef);
  bytes_.F32(material.SpecularCoef).F32(material.TransparencyCoef).F32(material.ReflectivityCoef);

  bytes_.U8(material.IsTexture);
  if (material.IsTexture) AppendTexture(material.TextureData, isOfHostCollection);

  const auto& values = material.furtherValues;
  for (const int option : {0, values[0], values[1], 5, values[2], values[3], values[4], 0})
    bytes_.U8(static_cast<std::uint8_t>(option));
  AppendFloats(bytes_, material.BlendColor);
  for (const auto* plane : {&material.PlanarS, &material.PlanarT, &material.PlanarR, &material.PlanarQ})
    AppendFloats(bytes_, *plane);
  bytes_.U8(static_cast<std::uint8_t>(inheritance));
}

void SceneWriter::AppendTexture(const KvWCGRTexture& texture, bool isOfHostCollection) {
  AppendCount(bytes_.U8(1), nextId_++);
  bytes_.Hex(IsOldLayout() ? "FFFF01DAFA" : "FF0001DAFA03");
  for (const int size : {texture.xSize, texture.ySize, texture.PixelLength})
    AppendCount(bytes_, static_cast<std::uint32_t>(size));
  bytes_.U8(static_cast<std::uint8_t>(FormatOf(texture))).U8(1);
  bytes_.F32(texture.xPixelSize).F32(texture.yPixelSize).Raw(HostItems(texture.pixels, texture.PixelLength));

  const std::string_view path = TextOrEmpty(texture.PathName);
  if (path.empty()) {
    bytes_.U8(0);
  } else {
    AppendCount(bytes_, path.size()).Hex(isOfHostCollection ? TextToHex(path) : BytesToHex(path));
  }
}

std::size_t SceneWriter::BeginLeaf(NodeType type, const NodeHeader& header) {
  BeginNode(type);
  const std::size_t start = bytes_.Size() - 1;
  encodedBeforeLeaf_ = encodedSize_;
  bytes_.U8(255).U32(0);
  AppendHeader(header, false);
  return start;
}

void SceneWriter::Encoded(std::uint32_t offset, std::uint32_t size) {
  if (!pieces_.empty() && pieces_.back().position == bytes_.Size() &&
      pieces_.back().offset + pieces_.back().size == offset) {
    pieces_.back().size += size;
  } else {
    pieces_.push_back({bytes_.Size(), offset, size});
  }
  encodedSize_ += size;
}

void SceneWriter::EndLeaf(NodeType type, const NodeHeader& header, std::size_t start) {
  constexpr std::size_t kSizeField = 2;  // after the type and its mark
  const std::size_t length = Size() - encodedBeforeLeaf_ - start;
  const std::size_t size = type == NodeType::kBody ? identifiedAt_ - start - 1
                           : type == NodeType::kAxisLine || type == NodeType::kOldPlane ? length - kSizeField
                                                                                        : 0 - length;
  bytes_.Patch(start + kSizeField, static_cast<std::uint32_t>(size));
  ShownExtent shown{header.sphere, header.screenRadius, header.extent, false, header.attribute.front()};
  if (header.flags[0] == kUnbounded) shown = {.hasUnbounded = true, .attributeDigit = shown.attributeDigit};
  EndNode(shown, ofLastBegun_);
}

void SceneWriter::Identify(const ByteBuffer& cells) {
  constexpr std::size_t kHeadSize = 14;
  identifiedAt_ = Size() - encodedBeforeLeaf_;
  AppendCount(bytes_, surfacicReps_.Size());
  AppendLongCount(surfacicReps_, kHeadSize + cells.Size()).Hex("DB0F493FA5D4685300").Raw(cells.Bytes());
}

void SceneWriter::EndNode(const ShownExtent& shown, const std::optional<std::uint32_t>& sharedId) {
  if (sharedId) shared_[*sharedId] = shown;
  if (open_.empty()) {
    root_ = shown;
    return;
  }
  open_.back().shown.Add(shown);
  if (--open_.back().childrenLeft == 0) EndCollection();
}

// It may be the last child of another.
void SceneWriter::EndCollection() {
  const OpenCollection collection = std::move(open_.back());
  open_.pop_back();
  EndNode(Settle(collection), collection.sharedId);
}

// Settles the fields that tell what it shows, as its parent sees it.
ShownExtent SceneWriter::Settle(const OpenCollection& collection) {
  ShownExtent shown = collection.shown;
  const bool isEmpty = shown.sphere.radius < 0;
  const KvWBoundingSphere& ofHost = collection.sphereOfHost;
  if (ofHost.radius >= 0 && Holds(ofHost, shown.sphere)) shown.sphere = ofHost;
  if (collection.matrix && !isEmpty) shown = Transformed(*collection.matrix, shown);

  const std::size_t header = collection.fields;
  const int flag = (isEmpty ? 0 : kBounded) | (shown.hasUnbounded ? kUnbounded : 0);
  bytes_.Patch(header + kFlags, static_cast<std::uint8_t>(flag));
  if (flag == 0) bytes_.Patch(header + kFlags + 1, std::uint8_t{0});
  if (isEmbedded && !open_.empty() && flag != 0) {
    bytes_.Patch(header, static_cast<std::uint8_t>((shown.attributeDigit - '0') << 4));
  }
  bytes_.Patch(header + kRadius, shown.sphere.radius < 0 ? 1.0F : shown.sphere.radius);
  bytes_.Patch(header + kScreenRadius, shown.screenRadius);
  for (std::size_t axis = 0; axis < 3; ++axis)
    bytes_.Patch(header + kCenter + 4 * axis, shown.sphere.center[axis]);

  if (open_.empty() && HasScale()) {
    constexpr std::size_t kSizeField = 2;
    bytes_.F32(kScale).Patch(kSizeField, static_cast<std::uint32_t>(Size() - kSizeField));
  }
  return isEmpty ? collection.shown : shown;
}

void SceneWriter::AppendTo(OutputFile& output) const {
  std::size_t written = 0;
  for (const EncodedPiece& piece : pieces_) {
    output.Append(bytes_.Bytes().subspan(written, piece.position - written));
    meshes_.CopyTo(output, piece.offset, piece.size);
    written = piece.position;
  }
  output.Append(bytes_.Bytes().subspan(written));
}

}  // namespace norvlumo
