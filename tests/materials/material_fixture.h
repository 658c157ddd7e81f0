// Materials for a host to write, and ways to ask for those of a document.
#pragma once

#include <gmock/gmock.h>

#include <array>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "norvlumo/format/release.h"
#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/support/release_text.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {

inline KvWMaterial NamedMaterial(const std::string& name) {
  KvWMaterial material;
  // The text needs storage of its own, since name may be a temporary that is gone by the time the
  // material is used.
  material.name = CopyText(name.c_str());
  return material;
}

inline KvWMaterialAsLink LinkTo(int id) {
  KvWMaterialAsLink link;
  link.SetReferenceMaterialID(id);
  return link;
}

// What an operation hands out through its argument.
template <typename Owner, typename Result>
std::unique_ptr<Result> Take(const Owner& owner, CKv_ERROR (Owner::*get)(std::unique_ptr<Result>&) const) {
  // The error code is dropped, so a caller can tell only by a null pointer that nothing was handed
  // out.
  std::unique_ptr<Result> result;
  (owner.*get)(result);
  return result;
}

inline std::string LabelOf(const CKvMaterialFeature& material) {
  std::string label;
  material.GetLabel(label);
  return label;
}

// The label, or "->" and the id in the material document.
inline std::string Describe(const CKvMaterialFeature& material) {
  std::int32_t asLink = 0, id = 0;
  std::string path;
  material.GetAsLink(asLink);
  if (asLink == 0) return LabelOf(material);
  material.GetMaterialLink(path, id);
  // An id of 5 gives ->5 if the path is that of a material document and ?5 otherwise. A link whose
  // document is not found has an empty path and a negative id, so it shows as a question mark and
  // that id.
  return (path.ends_with(".CATMaterial") ? "->" : "?") + std::to_string(id);
}

// Those of the material's kind; none unless all are read.
inline std::vector<double> AnalysisValues(const CKvMaterialFeature& material) {
  const auto analysis = Take(material, &CKvMaterialFeature::GetAnalysisMaterial);
  std::array<double, 20> room{};
  // The span has a fixed length of 20, the longest set of values, so each first() below has a
  // fixed length too.
  const std::span values(room);
  const auto first = [&](int count) { return std::vector(room.begin(), room.begin() + count); };
  if (analysis == nullptr) return {};
  // One getter after another is asked, and the first to answer CKV_DONE settles the kind. The
  // length of the result then tells the kind as well: 5 is isotropic, 18 orthotropic, 14 fiber, 7
  // honeycomb, 20 orthotropic in 3D and 13 anisotropic.
  if (analysis->GetIsotropicProperties(values.first<5>()) == CKV_DONE) return first(5);
  if (analysis->GetOrthotropicProperties(values.first<18>()) == CKV_DONE) return first(18);
  if (analysis->GetFiberProperties(values.first<14>()) == CKV_DONE) return first(14);
  if (analysis->GetHoneyCombProperties(values.first<7>()) == CKV_DONE) return first(7);
  if (analysis->GetOrthotropic3DProperties(values) == CKV_DONE) return first(20);
  if (analysis->GetAnisotropicProperties(values.first<13>()) == CKV_DONE) return first(13);
  return {};
}

inline std::vector<const CKvSpecObject*> ObjectsOf(const CKvSpecBlock* block) {
  std::vector<const CKvSpecObject*> objects;
  for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i) {
    objects.push_back(CKvSpecBlock::GetObject(block, i));
  }
  return objects;
}

// Applied or not, in the order of the stream.
inline std::vector<std::unique_ptr<CKvMaterialFeature>> StoredMaterials(const WholeDocument& document) {
  std::vector<std::unique_ptr<CKvMaterialFeature>> materials;
  const CKvSpecBlock* block = document.FindBlock("CATMaterialCont");
  for (const CKvSpecObject* object : ObjectsOf(block)) {
    if (!CKvSpecObject::IsOfType(object, {catalogs::kMaterial, "MaterialFeature"})) continue;
    // The feature is given a pointer to the document, which must therefore outlive the result.
    // True goes with the id of the material itself; AppliedMaterials() passes false with the id of
    // the object that positions one.
    materials.push_back(
        std::make_unique<CKvMaterialFeature>(&document, CKvSpecObject::GetSignedId(object), block, true));
  }
  return materials;
}

// By the ids of their bearers.
inline std::map<int, std::unique_ptr<CKvMaterialFeature>> AppliedMaterials(const WholeDocument& document) {
  std::map<int, std::unique_ptr<CKvMaterialFeature>> materials;
  const CKvSpecBlock* block = document.FindBlock("CATMaterialCont");
  for (const CKvSpecObject* object : ObjectsOf(block)) {
    if (FindPositionedMaterial(object) == nullptr) continue;
    // A second material with the same bearer would take the place of the first, so the size of the
    // map counts bearers.
    materials[object->GetExternalLinkId()] =
        std::make_unique<CKvMaterialFeature>(&document, CKvSpecObject::GetSignedId(object), block, false);
  }
  return materials;
}

// A session that writes into a folder. The parameter is the release.
class MaterialHost : public ::testing::TestWithParam<Release> {
protected:
  static constexpr int kSet = 0, kHybridBody = 1, kPartBody = 2, kOrderedSet = 3;

  CCatV5Module& Module() { return session_.Module(); }

  // Must come before AddLine() and Close(), which work on the part begun here. A failed ASSERT
  // leaves only this method, and the test that called it goes on.
  void BeginPart(int firstBody = kPartBody, const KvWMaterial* material = nullptr) {
    KvWBodyProp properties;
    properties.bodyType = firstBody;
    properties.SetMaterial(material);
    ASSERT_EQ(Module().InitializeCATPart(&properties, KvWV5Rx(IndexOf(GetParam())), false), 0);
    document_ = Module().CreateV5File(part_.c_str(), false);
    ASSERT_GT(document_, 0);
  }
  void Close() { ASSERT_GE(Module().CloseV5File(document_), 0); }

  // Hangs the material on a new line and gives the answer of SetMaterial(): 0 if it was taken,
  // below 0 if it was refused.
  static int AddLine(KvWMaterialGeneric& material) {
    CKvWLine3D line;
    EXPECT_GE(line.CreateEntity({0, 0, 1}, {3, 4, 1}, nullptr), 0);
    return line.SetMaterial(&material);
  }

  // The order of the members counts: the paths are made from folder_, which must be there first,
  // and the session is destroyed before the folder it writes into.
  ScratchDirectory folder_;
  RunningSession session_;
  const std::string part_ = folder_.File("a.CATPart");
  const std::string library_ = folder_.File("m.CATMaterial");
  int document_ = 0;
};

}  // namespace norvlumo::testing
