// What ties a material to its bearer: the positioned material, an extension that owns it, the manager of the
// bearer's extensions, which alone names the bearer, and the placement of textures.
#include <algorithm>

#include "norvlumo/format/rendering_attributes.h"
#include "norvlumo/materials/material_records.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/records/parameter_literal.h"

namespace norvlumo {
namespace {

// Write takes a full material or a link to one of the library; a full one is written first, and
// both end in Apply. A bearer without a positioned material gets four new records there, one that
// has them keeps them, and SetPositioned fills in what depends on the material. The records refer
// to each other by number, so their order is fixed: positioned material n, extension n + 1,
// manager n + 2, placement n + 3.
constexpr int kPlacementOfPositioned = 3;  // so many records after it

}  // namespace

// A link gives the name noted for its id, or null if there is none. The pointer leads into the
// document's names or the material, so it must not outlive them. A material of neither type makes
// the second cast throw std::bad_cast.
const char* NameOfMaterial(const CCatiaV5File& document, const KvWMaterialGeneric& material) {
  const auto* link = dynamic_cast<const KvWMaterialAsLink*>(&material);
  if (link == nullptr) return MaterialName(dynamic_cast<const KvWMaterial&>(material));
  const std::string* name = document.GetLinkedMaterialName(link->referenceMaterialId);
  return name == nullptr ? nullptr : name->c_str();
}

void SetMaterialLiteral(SpecObjectRecord& object, std::string_view name, Release release) {
  object.kind = ObjectKind::kLiteral;
  object.literal = BeginLiteral(KvW_STRING, release);
  object.literal->text = name;
}

// Zero in front stands for the document itself. A library material takes a use of the link to the
// library instead, which SetPositioned gives back later, so call this once for each text that is
// really stored.
std::string MaterialRecords::Stored(const MaterialReference& material) const {
  const ContainerClass& own = IsPart() ? part_containers::kMaterials : product_containers::kMaterials;
  const std::string link =
      material.isOfLibrary
          ? BareObjectLink(library_.identifier, static_cast<std::uint32_t>(material.feature), libraryDate_)
          : target_.identity.LinkTo(own, material.feature);
  return EncodeInteger(material.isOfLibrary ? target_.links.ReferTo(library_) : 0) + link + "FE";
}

// MaterialLink, AsLink and Inheritance are left for SetPositioned. The owner is the extension,
// which must become the very next record.
int MaterialRecords::WritePositioned() {
  FeatureRecord record(target_, {.name = "PositionedMaterial",
                                 .className = "PositionedMaterial",
                                 .classFlags = kUnused,
                                 .objectClass = 4,
                                 .type = {catalogs::kMaterial, "PositionedMaterial"}});
  record.Attributes({{"ApplicativeSpecList", {1, kList | kInput | kComponent}}});
  AddTexts(record, "ApplicativeNameList", {4, kList | kSource | kString}, {"Rendering"});
  // Releases before R11 take the version of R11. The matrix is three unit axes and a zero offset.
  record.Attributes(
      {{"MaterialLink", {4, kSource | kLink}, ""},
       {"Inheritance", {}},
       {"Version", {4, kSource | kInteger}, Stored(kMaterialVersion[std::max(GetRelease(), kR11)])},
       {"AsLink", {4, kSource | kInteger}, ""},
       {"FreeSpace01", {3, kSource | kInteger | kUnset}},
       {"FreeSpace02", {3, kSource | kInteger | kUnset}},
       {"Matrix", {5, kList | kSource | kReal | kUnset}, Stored(Reals{1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0})}});
  // The placement does not exist yet: record 20 names 23 here, which WritePlacement writes after
  // the extension and the manager.
  record.entry.data.Link("ApplicativeSpecList", std::vector{record.number + kPlacementOfPositioned});
  record.entry.staysRecord = true;  // its bearer may get another material
  return Finish(record, EncodeInteger(record.number + 1));
}

int MaterialRecords::Write(const KvWMaterialGeneric& material, const MaterialBearer& bearer) {
  if (const auto* link = dynamic_cast<const KvWMaterialAsLink*>(&material)) {
    return Apply({link->referenceMaterialId, true, Stored(int(rendering::kPreviewType.absent))},
                 link->inheritanceMode, bearer);
  }
  const auto& full = dynamic_cast<const KvWMaterial&>(material);
  const int feature = WriteMaterial(full);
  // WriteMaterial puts the rendering right after the feature. Its preview type is copied, so the
  // text does not depend on this record while Apply adds others.
  SpecObjectRecord& look = target_.stream.At(feature + 1).object;
  const std::string preview = look.FindAttribute(rendering::kPreviewType.name)->value;
  const int positioned = Apply({feature, false, preview}, full.inheritanceMode, bearer);
  WriteShader(full, feature);
  PackRecords();
  return positioned;
}

int MaterialRecords::Apply(const MaterialReference& material, int inheritanceMode,
                           const MaterialBearer& bearer) {
  int positioned = bearer.positioned;
  // Zero means that the bearer has no positioned material so far. If it becomes record 20, the
  // calls write 20, then 21 and 22, then 23; another order would lead the links astray.
  if (positioned == 0) {
    positioned = WritePositioned();
    WriteExtension(positioned, bearer);
    WritePlacement(positioned);
  }
  SetPositioned(positioned, material, inheritanceMode);
  return positioned;
}

void MaterialRecords::WriteExtension(int positioned, const MaterialBearer& bearer) {
  constexpr std::string_view kExtension = "PositionedMaterialExtension";
  FeatureRecord extension(target_, {.kind = ObjectKind::kExtension,
                                    .name = kExtension,
                                    .className = kExtension,
                                    .classKind = 6,
                                    .classFlags = kNumbered | kUnused,
                                    .objectClass = 5,
                                    .type = {catalogs::kMaterialExtensions, kExtension}});
  extension.entry.object.instanceNumber = 1;
  extension.Attributes({{"PositionedMaterialLink", {1, kComponent}}});
  extension.entry.data.Link("PositionedMaterialLink", positioned);
  Finish(extension, EncodeInteger(extension.number + 1));

  FeatureRecord manager(target_, {.name = "CATSpecXMan",
                                  .className = "CATSpecXMan",
                                  .classFlags = kNumbered | kUnused,
                                  .objectClass = 5,
                                  .type = {catalogs::kObjectSpecs, "CATSpecXMan"}});
  manager.entry.object.instanceNumber = 1;
  manager.Attributes({{"ListOfExtensions", {1, kList | kComponent}}});
  AddRun(manager, "ListOfExtensions", extension.number, 1);
  // In place of an owner's number the manager gets F6, the bearer's container and the number of
  // its object there.
  Finish(manager, "F6" + std::string(bearer.container) + EncodeInteger(bearer.object));
}

void MaterialRecords::WritePlacement(int positioned) {
  constexpr std::string_view kName = "RenderingPositionedMaterial";
  FeatureRecord record(target_, {.name = kName,
                                 .className = kName,
                                 .classFlags = kUnused,
                                 .objectClass = 4,
                                 .type = {catalogs::kMaterial, kName}});
  record.Attributes({{"Matrix", {6, kList | kInput | kReal}},
                     {"Type", {6, kSource | kInteger}, ""},
                     {"MaterialLink", {4, kInput | kLink}}});
  // Both are tied to the attributes of the same name in the positioned material, so a new material
  // set there needs no change here.
  for (const std::string_view shared : {"Matrix", "MaterialLink"}) {
    record.entry.data.Link(shared, positioned).attribute = shared;
  }
  record.entry.staysRecord = true;  // as the positioned material
  Finish(record, EncodeInteger(positioned));
}

void MaterialRecords::SetPositioned(int positioned, const MaterialReference& material, int inheritanceMode) {
  SpecObjectRecord& object = target_.stream.At(positioned).object;
  // The new text takes its use of the library before the old one is given back, so a change
  // between two library materials leaves no moment without a use.
  object.FindAttribute("MaterialLink")->value = Stored(material);
  std::string& isOfLibrary = object.FindAttribute("AsLink")->value;
  // AsLink still tells of the former material here, so this must come before it is overwritten.
  if (isOfLibrary == Stored(1)) target_.links.Unrefer(target_.links.To(library_));
  isOfLibrary = Stored(material.isOfLibrary ? 1 : 0);
  SpecAttributeRecord& inheritance = *object.FindAttribute("Inheritance");
  // Head and value change together: mode 0 makes the attribute unset again, even if an earlier
  // material had set it, while a mode such as 2 is stored.
  inheritance.head = inheritanceMode == 0 ? AttributeHead{3, kSource | kInteger | kUnset}
                                          : AttributeHead{4, kSource | kInteger};
  inheritance.value = inheritanceMode == 0 ? kNoValue : Stored(inheritanceMode);

  SpecObjectRecord& placement = target_.stream.At(positioned + kPlacementOfPositioned).object;
  placement.FindAttribute("Type")->value = material.previewType;
}

}  // namespace norvlumo
