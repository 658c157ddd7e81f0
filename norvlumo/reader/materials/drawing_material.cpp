/*
 * Answers questions about a material's section pattern, whose object type decides its kind. Each
 * getter for one kind goes through CheckPattern before it reads attributes, so a question for
 * another kind ends early. A hatching pattern is itself the first hatching, and its "Hatching"
 * attribute lists the further ones; counting and indexing both rest on that. An AttributeReader
 * carries the first error through a series of reads, which is why the status is mostly asked once,
 * at the end.
 */
#include "norvlumo/reader/materials/drawing_material.h"

#include <utility>

#include "norvlumo/reader/materials/attribute_reader.h"

namespace {

// Every other type is a hatching.
constexpr std::pair<SpecType, CKvDrawingMaterial::PatternKind> kPatternTypes[] = {
    {{norvlumo::catalogs::kDrafting, "DottingPattern"}, CKvDrawingMaterial::kDotting},
    {{norvlumo::catalogs::kDrafting, "ColoringPattern"}, CKvDrawingMaterial::kColoring},
    {{norvlumo::catalogs::kDrafting, "MotifPattern"}, CKvDrawingMaterial::kMotif},
    {{norvlumo::catalogs::kDrafting, "Pattern"}, CKvDrawingMaterial::kPlain}};

// The lowest byte is the opacity.
CKvDrawingMaterial::Color PatternColor(const CKvSpecObject* pattern) {
  const std::optional<std::int32_t> stored = CKvSpecObject::FindInt(pattern, "Color");
  if (!stored) return std::nullopt;
  // For example, -16776961 is FF0000FF in hexadecimal and gives 255, 0, 0. The mask removes the
  // sign bits that shifting a negative number brings in.
  return KvMaterialColor{*stored >> 24 & 255, *stored >> 16 & 255, *stored >> 8 & 255};
}

}  // namespace

const CKvSpecObject* CKvDrawingMaterial::Pattern() const {
  return CKvSpecObject::GetReferencedObject(object_, "Pattern", 0);
}

CKv_ERROR CKvDrawingMaterial::GetPatternKind(std::int32_t& kind) const {
  // Stays for types outside the table, and also when there is no pattern, which CheckPattern
  // builds on.
  kind = kHatching;
  if (Pattern() == nullptr) return CKV_OBJECT_MISSING;
  for (const auto& [type, itsKind] : kPatternTypes) {
    if (type.index == CKvSpecObject::GetTypeIndex(Pattern())) kind = itsKind;
  }
  return CKV_DONE;
}

CKv_ERROR CKvDrawingMaterial::CheckPattern(PatternKind wanted) const {
  std::int32_t kind = 0;
  const CKv_ERROR status = GetPatternKind(kind);
  // A material without a pattern counts as kHatching here: asked for a dotting it gives
  // CKV_NOTHING, asked for a hatching CKV_OBJECT_MISSING.
  return object_ != nullptr && kind != wanted ? CKV_NOTHING : status;
}

CKv_ERROR CKvDrawingMaterial::GetHatchingCount(std::uint32_t& count) const {
  count = 0;
  if (const CKv_ERROR status = CheckPattern(kHatching); status != CKV_DONE) return status;
  norvlumo::AttributeReader pattern(Pattern());
  if (!pattern.Has("Hatching")) return CKV_OBJECT_MISSING;
  const CKvSpecVal* further = pattern.Find("Hatching", SpecValueKind::kObject);
  if (pattern.Status() != CKV_WRONG_VALUE)
    count = static_cast<std::uint32_t>(CKvSpecVal::GetValueCount(further)) + 1;
  return pattern.Status();
}

CKv_ERROR CKvDrawingMaterial::GetHatching(std::uint32_t index, std::string& comment, double& angle,
                                          double& pitch, double& offset, Color& color, std::int32_t& texture,
                                          std::int32_t& thickness) const {
  comment.clear();
  color.reset();
  pitch = offset = 0.0;
  texture = thickness = 0;
  if (object_ == nullptr) return CKV_OBJECT_MISSING;
  std::uint32_t count = 0;
  // The status is left aside on purpose, because a single hatching may answer CKV_VALUE_MISSING
  // with a usable count of 1. A count of 0 covers other kinds as well.
  GetHatchingCount(count);
  if (count == 0) return CKV_NOTHING;
  norvlumo::AttributeReader pattern(Pattern());
  // The comment belongs to the whole pattern, so it is the same for each index, and is filled in
  // even when the index is too large.
  pattern.Read("Comment", comment);
  if (!pattern.IsGood()) return pattern.Status();
  if (index >= count) return CKV_OBJECT_MISSING;

  const CKvSpecObject* object =
      index == 0 ? Pattern() : CKvSpecObject::GetReferencedObjects(Pattern(), "Hatching")[index - 1];
  norvlumo::AttributeReader hatching(object);
  hatching.Read("Angle", angle, 45.0);
  hatching.Read("Pitch", pitch, 4.0);
  hatching.Read("Offset", offset);
  // PatternColor does not go through the reader, so an earlier error has to be checked for here.
  if (hatching.IsGood()) color = PatternColor(object);
  // The spelling is the key that is looked up; a corrected one would ask for a different
  // attribute.
  hatching.Read("Thikness", thickness, 1);
  hatching.Read("Texture", texture, 1);
  return hatching.Status();
}

CKv_ERROR CKvDrawingMaterial::GetDotting(double& pitch, std::int32_t& zigzag, Color& color) const {
  pitch = 0.0;
  zigzag = 0;
  color.reset();
  if (const CKv_ERROR status = CheckPattern(kDotting); status != CKV_DONE) return status;
  norvlumo::AttributeReader pattern(Pattern());
  pattern.Read("Pitch", pitch);
  pattern.Read("ZigZag", zigzag);
  if (pattern.IsGood()) color = PatternColor(Pattern());
  return pattern.Status();
}

CKv_ERROR CKvDrawingMaterial::GetColoring(Color& color) const {
  const CKv_ERROR status = CheckPattern(kColoring);
  // A coloring without a stored color still succeeds, with an empty color.
  color = status == CKV_DONE ? PatternColor(Pattern()) : std::nullopt;
  return status;
}

CKv_ERROR CKvDrawingMaterial::GetMotif(std::string& fileName, double& angle, double& scale) const {
  fileName.clear();
  angle = scale = 0.0;
  if (const CKv_ERROR status = CheckPattern(kMotif); status != CKV_DONE) return status;
  norvlumo::AttributeReader pattern(Pattern());
  pattern.Read("MotifFileName", fileName);
  pattern.Read("MotifAngle", angle);
  // Tells two cases apart: an absent scale gives 0, one that is present but empty gives -1.
  pattern.Read("MotifScale", scale, pattern.Has("MotifScale") ? -1.0 : 0.0);
  return pattern.Status();
}
