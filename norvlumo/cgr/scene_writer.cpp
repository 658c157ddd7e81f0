#include "norvlumo/cgr/scene_writer.h"

#include <utility>

#include "norvlumo/api/values/tessellation.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {

void SceneWriter::Collection(const NodeHeader& header, std::size_t childCount,
                             const std::optional<Matrix>& matrix) {
  BeginNode(NodeType::kCollection, header);
  AppendHeader(header, !isEmbedded);
  bytes_.U8(matrix.has_value());
  if (matrix) AppendFloats(bytes_, *matrix);
  AppendLongCount(bytes_, childCount);
  Flush();
}

void SceneWriter::BeginNode(NodeType type, const NodeHeader& header) {
  if (std::exchange(isAtRoot_, false)) {
    // Flat files tell twice the centre of all first.
    if (release < kFirstCgrWithBlocks) {
      for (const float coordinate : header.sphere.center) bytes_.F32(2 * coordinate);
      bytes_.Hex("00FF00000000");
    }
    if (release == kFirstCgrWithBlocks) bytes_.Hex("0100000000");
  } else if (sharedId_) {
    Reference(*std::exchange(sharedId_, std::nullopt));
  } else {
    bytes_.U8(0);
  }
  bytes_.U8(static_cast<std::uint8_t>(type));
}

void SceneWriter::AppendHeader(const NodeHeader& header, bool isOfHostCollection) {
  IsOldLayout() ? bytes_.U32(header.properties) : AppendCount(bytes_, header.properties);
  bytes_.Hex(header.attribute).Raw(header.color).Raw(header.flags);
  AppendFloats(bytes_.F32(header.sphere.radius).F32(header.screenRadius), header.sphere.center);
  bytes_.U32(header.id).U16(header.layer).U8(static_cast<std::uint8_t>(header.role));
  bytes_.U8(header.material != nullptr);
  if (header.material != nullptr) AppendMaterial(*header.material, isOfHostCollection);
}

void SceneWriter::AppendMaterial(const KvWCGRMaterial& material, bool isOfHostCollection) {
  AppendLongCount(bytes_.U8(1), nextId_++).U8(1);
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
  bytes_.U8(1);  // gives way to a material above
}

void SceneWriter::AppendTexture(const KvWCGRTexture& texture, bool isOfHostCollection) {
  (isOfHostCollection ? AppendCount : AppendLongCount)(bytes_.U8(1), nextId_++);
  bytes_.Hex(IsOldLayout() ? "FFFF01DAFA" : "FF0001DAFA03");
  for (const int size : {texture.xSize, texture.ySize, texture.PixelLength}) bytes_.U8(255).I32(size);
  bytes_.U8(static_cast<std::uint8_t>(texture.leadingValue)).U8(1);
  bytes_.F32(texture.xPixelSize).F32(texture.yPixelSize).Raw(HostItems(texture.pixels, texture.PixelLength));

  const std::string_view path = TextOrEmpty(texture.PathName);
  if (path.empty()) {
    bytes_.U8(0);
  } else {
    AppendLongCount(bytes_, path.size()).Hex(isOfHostCollection ? TextToHex(path) : BytesToHex(path));
  }
}

std::size_t SceneWriter::BeginLeaf(NodeType type, const NodeHeader& header) {
  BeginNode(type, header);
  const std::size_t sizeField = bytes_.U8(255).Size();
  bytes_.U32(0);
  AppendHeader(header, false);
  return sizeField;
}

void SceneWriter::Encoded(std::uint32_t offset, std::uint32_t size) {
  if (!pieces_.empty() && pieces_.back().position == bytes_.Size() &&
      pieces_.back().offset + pieces_.back().size == offset) {
    pieces_.back().size += size;
  } else {
    pieces_.push_back({bytes_.Size(), offset, size});
  }
}

void SceneWriter::EndLeaf(std::size_t sizeField, SizeRule rule) {
  auto size = static_cast<std::uint32_t>(bytes_.Size() - sizeField);
  for (const EncodedPiece& piece : pieces_) size += piece.size;
  if (rule == SizeRule::kWithNext) ++size;
  bytes_.Patch(sizeField, rule == SizeRule::kPlain ? size : ~size);
  Flush();
}

void SceneWriter::Identify(const ByteBuffer& cells) {
  constexpr std::size_t kHeadSize = 14;
  AppendLongCount(bytes_, surfacicReps_.Size());
  AppendLongCount(surfacicReps_, kHeadSize + cells.Size()).Hex("DB0F493FA5D4685300").Raw(cells.Bytes());
}

void SceneWriter::Finish(bool withLastPrefix) {
  if (withLastPrefix) bytes_.U8(0);
  Flush();
}

void SceneWriter::Flush() {
  std::size_t written = 0;
  for (const EncodedPiece& piece : pieces_) {
    output_.Append(bytes_.Bytes().subspan(written, piece.position - written));
    meshes_.CopyTo(output_, piece.offset, piece.size);
    written = piece.position;
  }
  output_.Append(bytes_.Bytes().subspan(written));
  bytes_.Clear();
  pieces_.clear();
}

}  // namespace norvlumo
