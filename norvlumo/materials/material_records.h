// The records of the material stream of a part, a product or a material document. A material is a feature
// with its sides for rendering, drafting and analysis; four more records apply it to its bearer:
//
//   MaterialRecords(part).Write(material, {container, body});
//
// Records name each other by their distance, so the order in which they are written is part of the format.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/values/materials.h"
#include "norvlumo/format/analysis_properties.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/format/release.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/feature_record.h"
#include "norvlumo/session/document.h"

namespace norvlumo {

// Where a material stands: in the stream itself, or in the document's material document.
struct MaterialReference {
  int feature = 0;
  bool isOfLibrary = false;
  std::string previewType;  // the stored one, which also tells how textures lie on its bearer
};

struct MaterialBearer {
  std::string_view container;  // its identifier
  int object;
  int positioned = 0;  // the record that has given it a material before
};

// By its version a program brings an older material up to date. Renderings have versions of their own.
inline constexpr ByRelease<int> kMaterialVersion{{kR10, 100}, {kR11, 111}, {kR13, 140},
                                                 {kR16, 150}, {kR17, 160}, {kR18, 180}};

// "New Material" for one without a name.
const char* MaterialName(const KvWMaterial& material);
// That name, or the one in the document's material document; null for a link that leads nowhere.
const char* NameOfMaterial(const CCatiaV5File& document, const KvWMaterialGeneric& material);
// Makes an object of a part's or product's own stream the literal that names a material.
void SetMaterialLiteral(SpecObjectRecord& object, std::string_view name, Release release);

class MaterialRecords {
public:
  // Begins the stream when it is empty: with the catalog manager, and in a material document with a library
  // of one family, which takes all materials.
  explicit MaterialRecords(CCatiaV5File& document);
  MaterialRecords(const MaterialRecords&) = delete;
  MaterialRecords& operator=(const MaterialRecords&) = delete;

  // Applies a full material, which is written first, or one of the material document. Gives the number of the
  // positioned material.
  int Write(const KvWMaterialGeneric& material, const MaterialBearer& bearer);

  // All but the shader. Gives the number of the material's feature.
  int WriteMaterial(const KvWMaterial& material);
  // With all its nodes; nothing where the release has no shaders, or the kind is unknown.
  void WriteShader(const KvWMaterial& material, int feature);
  // For after a full material: what is complete becomes bytes, which take a twentieth of the room.
  void PackRecords();
  // The last step of a material document.
  void FillFamilyMaterialList();

private:
  using Reals = std::vector<double>;

  // ---- What differs between releases and documents ----

  Release GetRelease() const { return target_.release; }
  bool HasOlderForm() const { return GetRelease() < kR17; }
  bool IsPart() const { return kind_ == DocumentKind::kPart; }
  bool IsLibrary() const { return kind_ == DocumentKind::kMaterial; }
  // Parts and products hold copies of a library's objects, which are numbered.
  std::uint8_t ClassFlags() const { return IsLibrary() ? kUnused : kNumbered | kUnused; }

  // ---- Values of attributes, each with its end ----

  static std::string Stored(int value) { return IntegerValue(value); }
  static std::string Stored(double value) { return RealValue(value); }
  static std::string Stored(const Reals& values) { return RealsValue(values); }
  static std::string Stored(const KvWColor& color) {
    return Stored(Reals{color.r / 255.0, color.g / 255.0, color.b / 255.0});
  }
  std::string Stored(const MaterialReference& material) const;
  // An image, or none, for which older documents link to a file without a name. Paths of Windows have
  // backslashes alone.
  std::string StoredImage(std::string_view path) const {
    if (path.empty() && GetRelease() >= kR14) return kNoValue;
    const std::string stored = platform::PathText(platform::ToPath(path).make_preferred());
    return FileLinkValue(target_.links.ReferTo(HyperlinkLocator(stored)));
  }

  // ---- The frame of every record ----

  void AddText(FeatureRecord& record, std::string_view name, const AttributeHead& head,
               std::string_view text);
  void AddTexts(FeatureRecord& record, std::string_view name, const AttributeHead& head,
                std::vector<std::string> texts);
  // A data attribute that lists records with consecutive numbers.
  void AddRun(FeatureRecord& record, std::string_view name, int first, int count);
  // Writes the data part, whose attributes must have been added, and appends the record.
  int Finish(FeatureRecord& record, const std::string& owner);

  // ---- The records ----

  void WriteLibrary();
  int WriteFeature(const KvWMaterial& material);
  void WriteRendering(const KvWRendering& given);
  void WriteDrafting();
  void WritePattern();
  void WriteAnalysis(const KvWAnalysis* given);
  void WriteProperty(const analysis::AnalysisProperty& property, double value, int owner);
  int Apply(const MaterialReference& material, int inheritanceMode, const MaterialBearer& bearer);
  int WritePositioned();
  void WriteExtension(int positioned, const MaterialBearer& bearer);
  void WritePlacement(int positioned);
  void SetPositioned(int positioned, const MaterialReference& material, int inheritanceMode);
  int WriteShaderTree(const KvWShader& shader, int owner, std::vector<int>& nodes);
  void WriteShaderParameter(const KvWShaderParameterEntry& parameter, int shader);

  const DocumentKind kind_;
  const DocumentLocator library_;
  const std::uint32_t libraryDate_;  // of its materials
  FeatureStream target_;
  std::vector<int> familyMaterials_;
};

}  // namespace norvlumo
