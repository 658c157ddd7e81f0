/*
 * Follows a feature of the material container to its material, and from there to the label and to
 * the sides for rendering, drawing, analysis and composites. FindLink gets from a bearer or its
 * extension to the link, FindMaterial from the link to the material, and FindSide from the
 * material to a listed side that MakeSide wraps. A direct id skips the link and names the material
 * at once. Inheritance, the link flag and the path of the other document are read from the link
 * itself, so they need a bearer and not a material.
 */
#include "norvlumo/reader/materials/material_feature.h"

#include <algorithm>

#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/loader/document_contents.h"
#include "norvlumo/reader/materials/analysis_material.h"
#include "norvlumo/reader/materials/drawing_material.h"
#include "norvlumo/reader/materials/rendering_material.h"

namespace {

using Object = CKvSpecObject;
using Value = CKvSpecVal;

constexpr SpecType kPositionedMaterialExtension{norvlumo::catalogs::kMaterialExtensions,
                                                "PositionedMaterialExtension"};

// One row pairs a kind with a spec type that counts as it. A kind may have several rows, as
// analysis has six; a new type of a side needs only a new row. kFeature has none, so asking
// FindSide for it finds nothing.
struct MaterialSide {
  CKvMaterial::Kind kind;
  SpecType type;
};
constexpr MaterialSide kMaterialSides[] = {
    {CKvMaterial::kAnalysis, {norvlumo::catalogs::kAnalysis, "SAMIsotropicMaterial"}},
    {CKvMaterial::kAnalysis, {norvlumo::catalogs::kAnalysis, "SAMOrthotropicMaterial"}},
    {CKvMaterial::kAnalysis, {norvlumo::catalogs::kAnalysis, "SAMFiberMaterial"}},
    {CKvMaterial::kAnalysis, {norvlumo::catalogs::kAnalysis, "SAMHoneyCombMaterial"}},
    {CKvMaterial::kAnalysis, {norvlumo::catalogs::kAnalysis, "SAMAnisotropicMaterial"}},
    {CKvMaterial::kAnalysis, {norvlumo::catalogs::kAnalysis, "SAMOrthotropic3DMaterial"}},
    {CKvMaterial::kComposite, {norvlumo::catalogs::kComposites, "Composites"}},
    {CKvMaterial::kDrawing, {norvlumo::catalogs::kDrafting, "DrwFeatureMaterial"}},
    {CKvMaterial::kRendering, {norvlumo::catalogs::kMaterial, "PlasticMaterial"}},
};

// CKV_NOTHING for a value of another kind, or an empty one.
CKv_ERROR CheckMaterialAttribute(const Object* object, const char* name, SpecValueKind kind) {
  // The three failures are kept apart: no attribute, an attribute without a value, and a value
  // that holds nothing of the wanted kind. Callers turn the last one, CKV_NOTHING, into codes of
  // their own.
  if (Object::FindAttribute(object, name) == nullptr) return CKV_OBJECT_MISSING;
  const Value* value = Object::FindValue(object, name);
  if (value == nullptr) return CKV_VALUE_MISSING;
  return Value::CountOfKind(value, kind) > 0 ? CKV_DONE : CKV_NOTHING;
}

// The one attribute carries two things: an int that numbers the document link, and raw data that
// holds the material's id.
const CKvRawData* MaterialReferenceOf(const Object* link) {
  return CKvSpecAttribute::GetRawData(Object::FindAttribute(link, "MaterialLink"), 0);
}

}  // namespace

const CKvSpecObject* norvlumo::FindPositionedMaterial(const CKvSpecObject* bearer) {
  const Object* extension = Object::GetReferencedObject(bearer, "ListOfExtensions", 0);
  return Object::GetReferencedObject(extension, "PositionedMaterialLink", 0);
}

// The flag is still false while GetAsLink runs, and FindLink does not consult it, so the id is
// first taken for a bearer's. If AsLink is above 0, FindMaterial afterwards looks up that same id
// directly. A failed GetAsLink leaves 0, and so an id that is not direct.
CKvMaterialFeature::CKvMaterialFeature(std::int32_t featureId, const CKvSpecBlock* block,
                                       CKvDocProp* properties)
    : CKvMaterial(block, properties), featureId_(featureId) {
  std::int32_t asLink = 0;
  GetAsLink(asLink);
  isDirect_ = asLink > 0;
}

// The base gets no properties here; they are asked of the owner when a link or a side needs them.
CKvMaterialFeature::CKvMaterialFeature(const DocumentContents* owner, std::int32_t featureId,
                                       const CKvSpecBlock* block, bool isDirect)
    : CKvMaterial(block), featureId_(featureId), isDirect_(isDirect), owner_(owner) {}

CKv_ERROR CKvMaterialFeature::GetKind(std::int32_t& kind) const {
  kind = kFeature;
  return CKV_DONE;
}

CKv_ERROR CKvMaterialFeature::FindLink(const CKvSpecObject*& link) const {
  const Object* feature = CKvSpecBlock::FindFeature(block_, static_cast<std::uint32_t>(featureId_));
  link = nullptr;
  // A bearer is two steps from the link, its extension one. A feature of another type, such as a
  // material in a material document, leaves the link null.
  if (Object::IsOfType(feature, spec_type::kExtension)) {
    link = norvlumo::FindPositionedMaterial(feature);
  } else if (Object::IsOfType(feature, kPositionedMaterialExtension)) {
    link = Object::GetReferencedObject(feature, "PositionedMaterialLink", 0);
  }
  if (link == nullptr) return CKV_OBJECT_MISSING;
  // An object of the wrong type is still handed out in link, so callers must go by the status and
  // not by the pointer.
  return Object::IsOfType(link, spec_type::kPositionedMaterial) ? CKV_DONE : CKV_NOTHING;
}

CKv_ERROR CKvMaterialFeature::FindMaterial(const CKvSpecObject*& material) const {
  material = nullptr;
  std::int32_t id = featureId_;
  if (!isDirect_) {
    const Object* link = nullptr;
    if (const CKv_ERROR status = FindLink(link); status != CKV_DONE) return status;
    const CKv_ERROR status = CheckMaterialAttribute(link, "MaterialLink", SpecValueKind::kInt);
    // A MaterialLink that is empty or no int means that no material is named, which is CKV_DONE
    // with null. Callers therefore test the pointer and not only the status.
    if (status != CKV_DONE) return status == CKV_NOTHING ? CKV_DONE : status;
    const CKvRawData* reference = MaterialReferenceOf(link);
    if (reference == nullptr) return CKV_VALUE_MISSING;
    // The id is one of the other document. Here it can be that of another material.
    if (Object::FindInt(link, "MaterialLink") != 0) return CKV_OBJECT_MISSING;
    // Link number 0 stands for this same container, so the id in the reference can be looked up in
    // block_.
    id = CKvRawData::GetReferencedId(reference);
  }
  material = CKvSpecBlock::FindFeature(block_, static_cast<std::uint32_t>(id));
  return material == nullptr ? CKV_OBJECT_MISSING : CKV_DONE;
}

CKv_ERROR CKvMaterialFeature::GetLabel(std::string& label) const {
  label.clear();
  const Object* material = nullptr;
  // The pointer decides, as CKV_DONE can come without a material; the label is then empty and the
  // answer still CKV_DONE.
  if (const CKv_ERROR status = FindMaterial(material); material == nullptr) return status;
  label = Object::FindString(material, "Label").value_or("");
  const CKv_ERROR status = CheckMaterialAttribute(material, "Label", SpecValueKind::kString);
  // A label that is there but empty, or no string, is reported as a wrong value and not as
  // nothing.
  return status == CKV_NOTHING ? CKV_WRONG_VALUE : status;
}

CKv_ERROR CKvMaterialFeature::GetInheritance(std::int32_t& mode) const {
  mode = 0;
  const Object* link = nullptr;
  if (const CKv_ERROR status = FindLink(link); status != CKV_DONE) return status;
  if (Object::FindAttribute(link, "Inheritance") == nullptr) return CKV_ATTRIBUTE_MISSING;
  // An attribute without an int still answers CKV_DONE, with 0.
  mode = Object::FindInt(link, "Inheritance").value_or(0);
  return CKV_DONE;
}

CKv_ERROR CKvMaterialFeature::GetAsLink(std::int32_t& asLink) const {
  asLink = 0;
  const Object* link = nullptr;
  if (const CKv_ERROR status = FindLink(link); status != CKV_DONE) return status;
  asLink = Object::FindInt(link, "AsLink").value_or(0);
  // The check comes after the read, so a value that is no int gives 0 together with a status that
  // tells why.
  return CheckMaterialAttribute(link, "AsLink", SpecValueKind::kInt);
}

CKv_ERROR CKvMaterialFeature::GetMaterialLink(std::string& path, std::int32_t& materialId) const {
  path.clear();
  materialId = -1;
  const Object* link = nullptr;
  if (const CKv_ERROR status = FindLink(link); status != CKV_DONE) {
    // A link object of another type counts as no link: CKV_DONE with an empty path and -1.
    return status == CKV_NOTHING ? CKV_DONE : status;
  }
  const CKv_ERROR status = CheckMaterialAttribute(link, "MaterialLink", SpecValueKind::kInt);
  if (status != CKV_DONE) return status;

  // The check above has made sure of an int, without which this must not be dereferenced.
  const std::int32_t number = *Object::FindInt(link, "MaterialLink");
  // The constructors set either properties_ or owner_, not both, so it makes no difference that
  // MakeSide asks the owner first.
  CKvDocProp* properties = properties_ == nullptr && owner_ != nullptr ? owner_->GetDocProp() : properties_;
  const char* name = CKvDocProp::GetLinkName(properties, number);
  if (name == nullptr) return CKV_NOTHING;
  bool found = false;
  bool match = false;
  const char* resolved = CKvDocProp::ResolveLinkPath(properties, number, found, match);
  // This must return before path is set. A file that was not found falls through to the stored
  // name, while one that was found but does not match gives no path at all.
  if (found && !match) return CKV_FILE_MISSING;
  path = found && resolved != nullptr ? resolved : name;

  const CKvRawData* reference = MaterialReferenceOf(link);
  // The path is already filled here, so this status comes with a path but with the id still -1.
  if (reference == nullptr) return CKV_VALUE_MISSING;
  materialId = CKvRawData::GetReferencedId(reference);
  return CKV_DONE;
}

CKv_ERROR CKvMaterialFeature::FindSide(Kind kind, const CKvSpecObject*& side) const {
  side = nullptr;
  const Object* material = nullptr;
  if (const CKv_ERROR status = FindMaterial(material); material == nullptr) return status;
  // The first match in the order of the list wins; later ones of the same kind are passed over.
  for (const Object* listed : Object::GetReferencedObjects(material, "ApplicativeSpecList")) {
    const auto isIt = [&](const MaterialSide& row) {
      return row.kind == kind && Object::IsOfType(listed, row.type);
    };
    if (side == nullptr && std::ranges::any_of(kMaterialSides, isIt)) side = listed;
  }
  const CKv_ERROR status = CheckMaterialAttribute(material, "ApplicativeSpecList", SpecValueKind::kObject);
  // An empty list is a material without sides, which is no failure.
  return status == CKV_NOTHING ? CKV_DONE : status;
}

// Defined here and not in the header, as only the four getters below use it. Each must pass the
// kind that belongs to its class, since nothing checks that the two agree.
template <typename Side>
CKv_ERROR CKvMaterialFeature::MakeSide(Kind kind, std::unique_ptr<Side>& material) const {
  material.reset();
  const Object* side = nullptr;
  const CKv_ERROR status = FindSide(kind, side);
  // The object decides and not the status, so a material that lacks the side gives null with
  // CKV_DONE.
  if (side != nullptr)
    material = std::make_unique<Side>(side, owner_ != nullptr ? owner_->GetDocProp() : properties_);
  return status;
}

CKv_ERROR CKvMaterialFeature::GetAnalysisMaterial(std::unique_ptr<CKvAnalysisMaterial>& material) const {
  return MakeSide(kAnalysis, material);
}

CKv_ERROR CKvMaterialFeature::GetCompositeMaterial(std::unique_ptr<CKvCompositeMaterial>& material) const {
  return MakeSide(kComposite, material);
}

CKv_ERROR CKvMaterialFeature::GetDrawingMaterial(std::unique_ptr<CKvDrawingMaterial>& material) const {
  return MakeSide(kDrawing, material);
}

CKv_ERROR CKvMaterialFeature::GetRenderingMaterial(std::unique_ptr<CKvRenderingMaterial>& material) const {
  return MakeSide(kRendering, material);
}
