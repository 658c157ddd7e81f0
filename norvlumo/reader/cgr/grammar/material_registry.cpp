/*
 * Turns stream data into materials and images, keeps them, and hands out pointers to them. A
 * reference to a shared material that is known is answered from the map, and nothing more is read
 * for it; else the material follows, with its texture inside. Both kinds live in deques, where
 * adding at the end leaves earlier elements in place, so the pointers last as long as the
 * registry's own elements. Since later references rely on what earlier ones stored, the reading
 * has to keep the order of the stream.
 */
#include "norvlumo/reader/cgr/grammar/material_registry.h"

namespace norvlumo {

const CKvMaterialInheritance* MaterialRegistry::ReadMaterialReference(CKvCgrStream& stream, Release release) {
  const bool isShared = stream.ReadByte() != 0;
  const std::int32_t id = isShared ? stream.ReadCompactInt() : 0;
  stream.Skip(1);
  if (const auto known = shared_.find(id); isShared && known != shared_.end()) return known->second.material;
  const CKvMaterialInheritance* material = &materials_.emplace_back(ReadMaterial(stream, release));
  // The texture of this material may have taken the id while it was read. In that case try_emplace
  // leaves the image's entry as it is.
  if (isShared) shared_.try_emplace(id, Shared{.material = material});
  return material;
}

CKvMaterialInheritance MaterialRegistry::ReadMaterial(CKvCgrStream& stream, Release release) {
  CKvMaterialInheritance material;
  material.lighting_ = stream.ReadFloats<15>();
  if (stream.ReadByte() != 0) {
    material.texture_ = ReadTexture(stream, release);
  } else {
    // Without a texture a number still stands in its place.
    stream.ReadCompactInt();
  }
  for (std::int8_t& option : material.options_) option = stream.Read<std::int8_t>();
  material.color4_ = stream.ReadFloats<3>();
  material.planes_ = stream.ReadFloats<16>();
  material.inheritanceMode_ = stream.Read<std::int8_t>();
  return material;
}

// The id of an image and a number that is 0 where it has been stored before. Else the image and another
// number.
const CKvTexturePixelImage* MaterialRegistry::ReadTexture(CKvCgrStream& stream, Release release) {
  stream.Skip(1);
  const std::int32_t id = stream.ReadCompactInt();
  if (stream.ReadCompactInt() != 0) {
    if (!shared_.contains(id)) shared_[id] = {.image = &images_.emplace_back(ReadImage(stream, release))};
    stream.ReadCompactInt();
  }
  // The answer is null if the id is unknown or belongs to a material.
  const auto known = shared_.find(id);
  return known == shared_.end() ? nullptr : known->second.image;
}

CKvTexturePixelImage MaterialRegistry::ReadImage(CKvCgrStream& stream, Release release) {
  CKvTexturePixelImage image;
  if (release >= kR14) stream.Skip(1);
  image.xSize_ = stream.ReadCompactInt();
  image.ySize_ = stream.ReadCompactInt();
  const std::uint32_t length = stream.ReadCount();
  image.format_ = stream.Read<std::int8_t>();
  stream.Skip(1);
  image.xPixelSize_ = stream.ReadFloat();
  image.yPixelSize_ = stream.ReadFloat();
  image.pixels_ = stream.Take(length);
  const std::string_view path = stream.TakeText(stream.ReadCount());
  // The stored length may go past a terminating zero, so the path ends at the first one. Without
  // one, find answers npos and the whole text is kept.
  image.pathName_ = path.substr(0, path.find('\0'));
  return image;
}

}  // namespace norvlumo
