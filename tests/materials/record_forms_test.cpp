// The bytes in which the records of parts, products and material documents differ, and which no reader minds.
#include "norvlumo/materials/material_records.h"
#include "norvlumo/product/product_document.h"
#include "tests/materials/material_fixture.h"

namespace norvlumo::testing {
namespace {

struct Form {
  norvlumo::DocumentKind kind;
  Release release;
  const char* record;
  const char* expected;  // option byte, class and its flags, prefix of the value; or an attribute
  const char* attribute = nullptr;
};

std::string Describe(const Form& form) {
  const ScratchDirectory folder;
  CCatV5Product document(folder.File("a"), form.release, false, "");
  document.kind = form.kind;
  MaterialRecords records(document);
  records.Write(KvWMaterial(), {document.identity.Of(product_containers::kProduct).hex, 2});
  records.WriteRenderingPositionedMaterialRecord();
  for (const auto& entry :
       (document.IsProduct() ? document.specStreams.productMaterials : document.specStreams.materials)
           .entries) {
    const SpecObjectRecord& object = entry->object;
    if (object.name != form.record) continue;
    if (form.attribute != nullptr) {
      const auto found = std::ranges::find(object.attributes, form.attribute, &SpecAttributeRecord::name);
      return found == object.attributes.end() ? "absent"
                                              : std::to_string(found->head.changes) + " " +
                                                    std::string(found->head.form) + " " + found->value;
    }
    return std::to_string(object.objectClass) + " " + object.className + " " +
           std::to_string(object.osmxFlags) + " " +
           (object.literal ? object.literal->hex : entry->data.firstHex);
  }
  return "no record";
}

TEST(MaterialRecordForms, DifferByDocumentAndRelease) {
  using enum norvlumo::DocumentKind;
  for (const Form& form : std::initializer_list<Form>{
           {kPart, kR14, "catalogManager", "0 E018 858182E8016F84E8016F85E8016F86E8016FFE", "catalogLinks"},
           {kProduct, kR14, "catalogManager", "0 E018 838182E8016F84E8016FFE", "catalogLinks"},
           {kPart, kR17, "SAMDensity", "4  0 859681"},
           {kProduct, kR16, "SAMDensity", "4  0 859681"},
           {kProduct, kR17, "SAMDensity", "0  0 859681"},
           {kPart, kR19, "SAMYoungModulus", "4 PRESSURE 4 859681"},
           {kProduct, kR19, "SAMYoungModulus", "0 PRESSURE 0 849681"},
           {kProduct, kR16, "SAMShearModulus", "0  0 849681"},
           {kMaterial, kR19, "SAMShearModulus", "0 PRESSURE 0 859681"},
           {kPart, kR19, "SAMThermalExpansion", "20 Real 4 858881FE"},
           {kMaterial, kR19, "SAMThermalExpansion", "20 INVERSE_TEMPRTRE 0 858881FE"},
           {kPart, kR32, "NewMaterial", "1 C41C D164FE", "Version"},
           {kProduct, kR13, "NewMaterial", "1 C41C D18CFE", "Version"},
           {kProduct, kR32, "NewMaterial", "1 C41C D1B4FE", "Version"},
           {kMaterial, kR19, "RenderingMaterial", "1 D41C D182FE", "Version"},
           {kProduct, kR11, "RenderingMaterial", "absent", "CarPaintDensity"},
           {kProduct, kR11, "RenderingMaterial", "1 D418 86E8016FFE", "TextureImage"},
           {kPart, kR19, "RenderingPositionedMaterial",
            "4 RenderingPositionedMaterial 4 8DFE40FD83403AFD833AFE"},
           {kProduct, kR19, "RenderingPositionedMaterial", "4  0 8DFE40FD83403AFD833AFE"},
       }) {
    EXPECT_EQ(Describe(form), form.expected) << form.record << " " << int(form.kind) << " " << form.release;
  }
}

}  // namespace
}  // namespace norvlumo::testing
