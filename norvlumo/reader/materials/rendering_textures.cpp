// The textures of a rendering material. The attributes of every kind stand on the one object.
#include <algorithm>
#include <span>

#include "norvlumo/reader/materials/attribute_reader.h"
#include "norvlumo/reader/materials/rendering_material.h"
#include "norvlumo/reader/materials/stored_color.h"

namespace rendering = norvlumo::rendering;
using norvlumo::AttributeReader;

namespace {

// Both are rounded, and meant so.
constexpr double kRadiansPerDegree = 0.0174533;
// The reciprocal of the rounded constant above, not of the exact one: 3.14159265 comes out as
// 179.99992 and not as 180.
constexpr double kDegreesPerRadian = 57.2957549575152;

// Five colours of red, green and blue, here without opacities. ReadColors copies as many as it is
// asked for from the front, so its span must not be longer than these 15.
constexpr std::int32_t kAssumedTextureColors[] = {252, 242, 229, 94, 28, 0, 127, 0, 0, 178, 0, 0, 51, 0, 0};
constexpr double kAssumedCoefficients[] = {0.0, 0.25, 0.5, 0.75, 1.0};

// The parts of a procedural texture, to be read in the order of these operations.
class ProceduralReader : public AttributeReader {
public:
  using AttributeReader::AttributeReader;

  // Each is stored with an opacity. What a short list lacks stays 0; for a rock it is -255.
  void ReadColors(std::span<std::int32_t> colors, bool isOfRock = false) {
    // Where the attribute is missing there are no reals, the loop does not run and the assumed
    // colours stand.
    if (IsAbsent(rendering::kColors)) std::copy_n(kAssumedTextureColors, colors.size(), colors.begin());
    const CKvSpecVal* reals = FindReals(rendering::kColors);
    for (std::size_t i = 0; reals != nullptr && i < colors.size(); ++i) {
      // Skips the opacity after each three components: i of 0, 1, 2 reads places 0, 1, 2, then 3,
      // 4, 5 reads 4, 5, 6, and 6 reads 8. A list of 6 reals thus leaves the sixth component as it
      // was.
      const auto place = static_cast<std::int32_t>(i + i / 3);
      if (isOfRock || place < CKvSpecVal::GetValueCount(reals))
        colors[i] = norvlumo::TruncatedComponent(reals, place);
    }
  }

  // The last of the five.
  void ReadCoefficients(std::span<double> coefficients) {
    const CKvSpecVal* reals = FindReals(rendering::kColorsCoef);
    // Lines a shorter span up with the end of the five: three coefficients start at place 2 and
    // are assumed as 0.5, 0.75 and 1. More than five would make the start negative.
    auto place = static_cast<std::int32_t>(std::size(kAssumedCoefficients) - coefficients.size());
    for (double& coefficient : coefficients) {
      if (IsAbsent(rendering::kColorsCoef)) coefficient = kAssumedCoefficients[place];
      // Places count from the front of the stored list, so with three coefficients wanted a list
      // of only three reals fills just the first of them.
      if (place < CKvSpecVal::GetValueCount(reals)) coefficient = CKvSpecVal::GetDouble(reals, place);
      ++place;
    }
  }

  // Neither the first coefficient nor the last has a flag.
  void ReadFlags(std::span<std::int32_t> flags) {
    const CKvSpecVal* reals = FindReals(rendering::kColorsCoef);
    std::int32_t place = 0;
    for (std::int32_t& flag : flags) {
      // Place is raised before the test, so the flags start at the second real and stop before the
      // last. Of 5 reals, places 1, 2 and 3 give flags. Exactly -1 gives -1 and another value 1; a
      // flag without a real keeps what it had.
      if (++place + 1 < CKvSpecVal::GetValueCount(reals))
        flag = CKvSpecVal::GetDouble(reals, place) == -1.0 ? -1 : 1;
    }
  }

  void ReadPair(const rendering::Attribute& attribute, double& u, double& v, double assumedU,
                double assumedV) {
    // The assumed pair is only for a missing attribute. One that is there without reals leaves
    // both values as the caller set them.
    if (IsAbsent(attribute)) {
      u = assumedU;
      v = assumedV;
    } else if (const CKvSpecVal* reals = FindReals(attribute)) {
      u = CKvSpecVal::GetDouble(reals, 0);
      v = CKvSpecVal::GetDouble(reals, 1);
    }
  }

  // Only veins have an amplitude. An alternate one takes an empty value for 0, not for an absent one.
  void ReadNoise(norvlumo::TextureNoise& noise, double* amplitude = nullptr, bool isAlternate = false) {
    // For an alternate vein this holds back the read of an attribute that is there without a value
    // of its kind, so the field keeps what the caller's reset gave it. A missing one is still
    // read, to get its absent value. Turbulence and amplitude do not go through this test.
    const auto isTaken = [&](const rendering::Attribute& attribute,
                             SpecValueKind kind = SpecValueKind::kDouble) {
      return !isAlternate || IsAbsent(attribute) || Find(attribute.name, kind) != nullptr;
    };
    Read(rendering::kUseTurbulence, noise.turbulence);
    if (amplitude != nullptr) Read(rendering::kAmplitude, *amplitude);
    if (isTaken(rendering::kComplexity, SpecValueKind::kInt)) Read(rendering::kComplexity, noise.complexity);
    if (isTaken(rendering::kLacunarity)) Read(rendering::kLacunarity, noise.lacunarity);
    if (isTaken(rendering::kGain)) Read(rendering::kGain, noise.gain);
    if (isTaken(rendering::kFilterWidth)) {
      Read(rendering::kFilterWidth, noise.filterWidth);
      // Turns the stored width into the one handed out: 2 becomes 0 and 4 becomes 1. It is tied to
      // the read above, since a width that was not read would be shifted too, 0 to -1.
      if (IsGood()) noise.filterWidth = (noise.filterWidth - 2) * 0.5;
    }
  }

  // Comes last in each getter of a procedural texture, because the status it returns is that of
  // the reader for the whole texture and not just for the placement.
  CKv_ERROR ReadPlacement(auto& texture) {
    Read(rendering::kBumpAmplitude, texture.bumpAmplitude);
    ReadTriple(texture.scale, rendering::kScaleU, rendering::kScaleV, rendering::kScaleW);
    // The third angle is kRotation, the same attribute that an image texture uses for its only
    // one.
    ReadTriple(texture.rotation, rendering::kRotationU, rendering::kRotationV, rendering::kRotation);
    // Dividing by the radians in a degree gives degrees: 1.5 becomes about 85.94.
    for (double& angle : texture.rotation) angle /= kRadiansPerDegree;
    ReadTriple(texture.translation, rendering::kTranslationU, rendering::kTranslationV,
               rendering::kTranslationW);
    return Status();
  }

private:
  // False for a reader that is no longer good, so that assumed values do not cover up a failure
  // such as a missing object.
  bool IsAbsent(const rendering::Attribute& attribute) const { return IsGood() && !Has(attribute.name); }
  const CKvSpecVal* FindReals(const rendering::Attribute& attribute) {
    return Find(attribute.name, SpecValueKind::kDouble);
  }
  void ReadTriple(std::array<double, 3>& triple, const rendering::Attribute& u, const rendering::Attribute& v,
                  const rendering::Attribute& w) {
    Read(u, triple[0]);
    Read(v, triple[1]);
    Read(w, triple[2]);
  }
};

// A list of an ISL texture that holds the entry of that index. The object is null for another texture.
CKv_ERROR FindISLList(const CKvSpecObject* object, const rendering::Attribute& attribute, SpecValueKind kind,
                      std::int32_t index, const CKvSpecVal*& list, std::int32_t entrySize = 1) {
  list = nullptr;
  // ISLObject() gives null for another texture as well as for a missing object, so both end as
  // CKV_NOTHING here.
  if (object == nullptr) return CKV_NOTHING;
  if (CKvSpecObject::FindAttribute(object, attribute.name) == nullptr) return CKV_ATTRIBUTE_MISSING;
  const CKvSpecVal* value = CKvSpecObject::FindValue(object, attribute.name);
  // Only whole entries count. With 7 reals and an entry size of 3 there are 2 entries, so index 2
  // is refused although a seventh real is there.
  if (index < 0 || index >= CKvSpecVal::CountOfKind(value, kind) / entrySize) return CKV_VALUE_MISSING;
  list = value;
  return CKV_DONE;
}

CKv_ERROR CountISLNames(const CKvSpecObject* object, const rendering::Attribute& names, std::int32_t& count) {
  const CKvSpecVal* list = nullptr;
  // Asking for entry 0 makes an empty list a failure instead of a count of 0.
  const CKv_ERROR status = FindISLList(object, names, SpecValueKind::kString, 0, list);
  count = CKvSpecVal::GetValueCount(list);
  return status;
}

CKv_ERROR ReadISLText(const CKvSpecObject* object, const rendering::Attribute& texts, std::int32_t index,
                      std::string& text) {
  const CKvSpecVal* list = nullptr;
  const CKv_ERROR status = FindISLList(object, texts, SpecValueKind::kString, index, list);
  // A list is only set once the index has passed, so the text is read from an entry that exists.
  text = CKvSpecVal::GetString(list, index).value_or("");
  return status;
}

CKv_ERROR ReadISLName(const CKvSpecObject* object, const rendering::Attribute& names, std::int32_t index,
                      std::string& name) {
  // Every failure becomes CKV_NOTHING, so a caller cannot tell a missing list from an index
  // outside it.
  return ReadISLText(object, names, index, name) == CKV_DONE ? CKV_DONE : CKV_NOTHING;
}

}  // namespace

CKv_ERROR CKvRenderingMaterial::GetTextureType(std::int32_t& kind) const {
  constexpr std::int32_t kStoredISL = 9;
  AttributeReader reader(object_);
  std::int32_t stored = 0;
  reader.Read(rendering::kTextureType, stored);
  // A stored 9 is the ISL texture, whose own enum value is 8. A stored 8 is therefore not passed
  // through but becomes kNone, as do other codes outside 0 to 7.
  kind = stored >= kNone && stored <= kOther ? stored : kNone;
  if (stored == kStoredISL) kind = kISL;
  return reader.Status();
}

CKv_ERROR CKvRenderingMaterial::CheckTexture(TextureKind wanted) const {
  std::int32_t kind = kNone;
  // Only a missing object is passed on. After another failure the kind decides, and one that
  // differs from the wanted one gives CKV_NOTHING.
  if (GetTextureType(kind) == CKV_OBJECT_MISSING) return CKV_OBJECT_MISSING;
  return kind == wanted ? CKV_DONE : CKV_NOTHING;
}

CKv_ERROR CKvRenderingMaterial::GetImageTexture(CKvRmaImageTexture& texture) const {
  texture = {};
  if (const CKv_ERROR status = CheckTexture(kImage); status != CKV_DONE) return status;
  AttributeReader reader(object_);
  reader.ReadFileName(rendering::kTextureImage.name, properties_, texture.fileName);
  reader.Read(rendering::kRepeatU, texture.repeatU);
  reader.Read(rendering::kRepeatV, texture.repeatV);
  reader.Read(rendering::kFlipU, texture.flipU);
  reader.Read(rendering::kFlipV, texture.flipV);
  reader.Read(rendering::kScaleU, texture.scaleU);
  reader.Read(rendering::kScaleV, texture.scaleV);
  reader.Read(rendering::kTranslationU, texture.translationU);
  reader.Read(rendering::kTranslationV, texture.translationV);
  reader.Read(rendering::kRotation, texture.rotation);
  reader.Read(rendering::kBumpAmplitude, texture.bumpAmplitude);
  double size = 1.0;
  // The status is not needed, as GetPreviewSize sets a size even when it fails.
  GetPreviewSize(size);
  // The stored translation is scaled by both the preview size and the texture's scale, so the
  // scales must be read first. With a translation of 0.5, a size of 100 and a scale of 2 it
  // becomes 100. Procedural textures keep theirs as stored.
  texture.translationU = texture.translationU * size * texture.scaleU;
  texture.translationV = texture.translationV * size * texture.scaleV;
  texture.rotation *= kDegreesPerRadian;
  return reader.Status();
}

// The getters of the procedural textures share this course: reset, check the kind, then use one
// reader for all parts. The reset matters, since several reads leave a field alone when its value
// is missing.
CKv_ERROR CKvRenderingMaterial::GetMarbleTexture(CKvRmaMarbleTexture& texture) const {
  texture = {};
  if (const CKv_ERROR status = CheckTexture(kMarble); status != CKV_DONE) return status;
  ProceduralReader reader(object_);
  reader.ReadColors(texture.colors);
  reader.ReadCoefficients(texture.coefficients);
  // The texture is passed as its TextureNoise base, so the noise fields are filled in place.
  reader.ReadNoise(texture);
  return reader.ReadPlacement(texture);
}

CKv_ERROR CKvRenderingMaterial::GetVeinTexture(CKvRmaVeinTexture& texture) const {
  texture = {};
  if (const CKv_ERROR status = CheckTexture(kVein); status != CKV_DONE) return status;
  ProceduralReader reader(object_);
  reader.ReadColors(texture.colors);
  reader.ReadCoefficients(texture.coefficients);
  reader.ReadNoise(texture, &texture.amplitude);
  return reader.ReadPlacement(texture);
}

CKv_ERROR CKvRenderingMaterial::GetAlternateVeinTexture(CKvRmaAlternateVeinTexture& texture) const {
  texture = {};
  if (const CKv_ERROR status = CheckTexture(kAlternateVein); status != CKV_DONE) return status;
  ProceduralReader reader(object_);
  reader.ReadColors(texture.colors);
  reader.ReadCoefficients(texture.coefficients);
  reader.ReadNoise(texture, &texture.amplitude, /*isAlternate=*/true);
  return reader.ReadPlacement(texture);
}

CKv_ERROR CKvRenderingMaterial::GetRockTexture(CKvRmaRockTexture& texture) const {
  texture = {};
  if (const CKv_ERROR status = CheckTexture(kRock); status != CKV_DONE) return status;
  ProceduralReader reader(object_);
  // A rock has colours but no coefficients, and reads its colours past the end of a short list
  // too.
  reader.ReadColors(texture.colors, /*isOfRock=*/true);
  reader.ReadNoise(texture);
  return reader.ReadPlacement(texture);
}

CKv_ERROR CKvRenderingMaterial::GetChessTexture(CKvRmaChessTexture& texture) const {
  texture = {};
  if (const CKv_ERROR status = CheckTexture(kChess); status != CKV_DONE) return status;
  ProceduralReader reader(object_);
  reader.ReadColors(texture.colors);
  // The flags come from the same attribute that gives other textures their coefficients.
  reader.ReadFlags(texture.coefficientFlags);
  reader.ReadPair(rendering::kChessboardTile, texture.tileU, texture.tileV, 5.0, 3.0);
  reader.ReadPair(rendering::kChessboardJoint, texture.jointU, texture.jointV, 1.0, 1.0);
  const rendering::Attribute& blend = rendering::kChessboardBlend;
  // As with the contrast, a blend that is there but unreadable is assumed 0, and only a missing
  // one gets the absent value.
  reader.Read(blend.name, texture.blend, reader.Has(blend.name) ? 0.0 : blend.absent);
  return reader.ReadPlacement(texture);
}

CKv_ERROR CKvRenderingMaterial::GetISLFile(std::string& file) const {
  return ReadISLText(ISLObject(), rendering::kShaderISLFile, 0, file);
}

// The count is that of the names. The values stand in a list of their own with its own bounds, so
// a name does not promise a value.
CKv_ERROR CKvRenderingMaterial::GetISLColorCount(std::int32_t& count) const {
  return CountISLNames(ISLObject(), rendering::kISLShaderColorName, count);
}

CKv_ERROR CKvRenderingMaterial::GetISLColorName(std::int32_t index, std::string& name) const {
  return ReadISLName(ISLObject(), rendering::kISLShaderColorName, index, name);
}

CKv_ERROR CKvRenderingMaterial::GetISLFloatCount(std::int32_t& count) const {
  return CountISLNames(ISLObject(), rendering::kISLShaderFloatName, count);
}

CKv_ERROR CKvRenderingMaterial::GetISLFloatName(std::int32_t index, std::string& name) const {
  return ReadISLName(ISLObject(), rendering::kISLShaderFloatName, index, name);
}

CKv_ERROR CKvRenderingMaterial::GetISLStringCount(std::int32_t& count) const {
  return CountISLNames(ISLObject(), rendering::kISLShaderStringName, count);
}

CKv_ERROR CKvRenderingMaterial::GetISLStringName(std::int32_t index, std::string& name) const {
  return ReadISLName(ISLObject(), rendering::kISLShaderStringName, index, name);
}

CKv_ERROR CKvRenderingMaterial::GetISLColorValue(std::int32_t index, KvMaterialColor& color,
                                                 double& intensity) const {
  constexpr std::int32_t kComponents = 3;
  // Marks a colour that was not found, together with the intensity of -1; a stored black stays
  // distinct from it.
  color.fill(-1);
  intensity = -1.0;
  const CKvSpecVal* list = nullptr;
  const CKv_ERROR status = FindISLList(ISLObject(), rendering::kISLShaderColorValue, SpecValueKind::kDouble,
                                       index, list, kComponents);
  // Entries lie end to end without opacities, so index 2 starts at real 6. Unlike the colours of
  // the procedural textures, these are rounded and not truncated.
  if (list != nullptr) norvlumo::ReadRoundedColor(list, kComponents * index, color, intensity);
  return status;
}

CKv_ERROR CKvRenderingMaterial::GetISLFloatValue(std::int32_t index, double& value) const {
  const CKvSpecVal* list = nullptr;
  const CKv_ERROR status =
      FindISLList(ISLObject(), rendering::kISLShaderFloatValue, SpecValueKind::kDouble, index, list);
  // A stored -1 looks the same as a failure here, so only the status tells them apart.
  value = list == nullptr ? -1.0 : CKvSpecVal::GetDouble(list, index);
  return status;
}

CKv_ERROR CKvRenderingMaterial::GetISLStringValue(std::int32_t index, std::string& value) const {
  return ReadISLText(ISLObject(), rendering::kISLShaderStringValue, index, value);
}
