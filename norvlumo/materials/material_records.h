// The records of a material stream. A material is a feature with its sides for rendering, drafting and
// analysis; three more records apply it to its bearer:
//
//   MaterialRecords records(stream, links, linkImage);
//   const int feature = records.WriteMaterial(material);
//   records.Apply({.container = ..., .feature = feature}, material.inheritanceMode, document, owner);
//
// Records name each other by their distance, so the order in which they are written is part of the format.
#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/api/values/materials.h"
#include "norvlumo/format/analysis_properties.h"
#include "norvlumo/records/feature_record.h"

namespace norvlumo {

// The identifiers of the catalogs that define the types of material records.
namespace material_catalogs {
inline constexpr std::string_view kObjectSpecs = "AC9606A2000001F53769F5C900000001";
inline constexpr std::string_view kMaterial = "690B9E1600001C2335DD39050004C6F9";
inline constexpr std::string_view kExtension = "80A9235500001388388C53D800072D45";
inline constexpr std::string_view kAnalysis = "80926F310000263D38A3DB44000A0813";
inline constexpr std::string_view kDrafting = "5F9B5476000000DE35EFA7BF00000001";
inline constexpr std::string_view kLiterals = "8086F01C00006EF135DAEBC0000B71B7";
inline constexpr std::string_view kShaders = "722230EF000012B045ACE64300000026";
}  // namespace material_catalogs

// The numbers of the document's links to these catalogs.
struct MaterialLinks {
  int objectSpecs, material, extension, analysis, drafting, unloadable, literals;
};

// Where a material stands: in the document itself (link 0) or in a material document.
struct MaterialReference {
  int link = 0;
  std::string_view container;  // 32 hex digits
  int feature = 0;
};

class MaterialRecords {
public:
  static constexpr int kFirstShaderRelease = 9;
  static constexpr int kLastForm = 10;  // later releases keep it

  // linkImage gives the number of the document's link to a file.
  MaterialRecords(const FeatureStream& target, const MaterialLinks& links,
                  std::function<int(std::string_view)> linkImage)
      : target_(target), links_(links), linkImage_(std::move(linkImage)) {}

  // The first record of the stream, with the links that lead to catalogs by name.
  void WriteCatalogManager(std::initializer_list<int> catalogs);
  // Makes this the stream of a material document: a library with one family, which takes all materials.
  void WriteLibrary();
  void ListFamilyMaterials();
  // All but the shader. Gives the number of the material's feature.
  int WriteMaterial(const KvWMaterial& material);
  void Apply(const MaterialReference& material, int inheritanceMode, std::string_view document, int bearer);
  // Whether the release can hold the shader, and its kind is known.
  bool Holds(const KvWShader* shader) const;
  // Adds a shader that the stream holds, with all its nodes, to the material of that number.
  void WriteShader(const KvWShader& shader, int material, int catalogLink);

private:
  struct Type {
    std::string_view key;
    std::string_view catalog;
    int link;
    std::uint16_t number;
    std::string_view stamp = "00000000";
  };
  using Reals = std::vector<double>;

  int Release() const { return target_.releaseIndex; }
  bool HasOlderForm() const { return Release() < 7; }
  std::string_view ByForm(std::string_view older, std::string_view newer) const {
    return HasOlderForm() ? older : newer;
  }
  int LinkImage(std::string_view path) const { return linkImage_(path); }

  // Values of attributes, each with its end.
  static std::string Stored(int value) { return EncodeInteger(value) + "FE"; }
  static std::string Stored(double value) { return EncodeReal(value) + "FE"; }
  static std::string Stored(const Reals& values);
  static std::string Stored(const KvWColor& color) {
    return Stored(Reals{color.r / 255.0, color.g / 255.0, color.b / 255.0});
  }
  static std::string FileReference(int link) { return EncodeInteger(link) + "E8016FFE"; }
  static std::string Definition(const Type& type);
  void Stamp(FeatureRecord& record, std::string_view id, std::string_view secondStamp = "8008734749") const;
  void Identify(FeatureRecord& record) const;
  bool IsLibrary() const { return family_ != 0; }

  void GiveType(FeatureRecord& record, const Type& type);
  void AddText(FeatureRecord& record, std::string_view name, std::string_view typeCode,
               std::string_view text);
  // A data attribute that lists records with consecutive numbers.
  void AddRun(FeatureRecord& record, std::string_view name, int first, int count);
  // Writes the data part, whose attributes must have been added, and appends the record.
  int Finish(FeatureRecord& record, const std::string& owner);

  int WriteFeature(const char* name);
  void WriteRendering(const KvWRendering& rendering);
  void WriteDrafting();
  void WritePattern();
  // With the pattern, which stands between the analysis and its values.
  void WriteAnalysis(const KvWAnalysis* given);
  void WriteProperty(const analysis::AnalysisProperty& property, double value, int owner);
  int WriteShaderTree(const KvWShader& shader, int owner, int catalogLink, std::vector<int>& nodes);
  void WriteShaderParameter(const KvWShaderParameterEntry& parameter, int shader, int catalogLink);

  int family_ = 0;
  std::vector<int> familyMaterials_;
  FeatureStream target_;
  MaterialLinks links_;
  std::function<int(std::string_view)> linkImage_;
};

}  // namespace norvlumo
