// Writes a part anew for another release of V5, as a converter would: what it shows of solids, sheets, curves
// and points, in its tree, with names, colours and materials, and what the part says about itself. It leaves
// out parameters, publications, annotations, axis systems, views, layers, styles of lines, meshes and clouds,
// triangles, properties that users have added, and of materials the textures and what isn't isotropic.
//
//   copy_part PART RELEASE COPY      copy_part Wheel.CATPart 19 Wheel_R19.CATPart
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "../output.h"
#include "bodies.h"
#include "geometry.h"
#include "wires.h"

namespace {

// Subtracted from the release to give the writer's value for it: 10 becomes 0, and 19 becomes 9.
constexpr int kFirstRelease = 10;
// The order matters: the numbers 0 to 3 go as they are into KvWBodyProp::bodyType.
enum BodyType { kGeometricalSet, kHybridBody, kPartBody, kOrderedSet };

// A colour that can't be read and one that isn't set both give kUnsetColor.
KvWColor ColorOf(const CKvEntity& entity) {
  KvRgb color;
  bool isSet = false;
  return entity.GetColor(color, isSet) == 1 && isSet ? KvWColor{color.red, color.green, color.blue}
                                                     : norvlumo::kUnsetColor;
}

// Missing text becomes an empty string and not a null pointer. The temporary string dies on
// return, so the result must not point into it.
char* CopyText(const std::optional<std::string>& text) {
  return norvlumo::CopyText(text.value_or("").c_str());
}

KvWColor ToColor(const KvMaterialColor& color) { return {color[0], color[1], color[2]}; }

// What the copy points at is its own.
KvWMaterial CopyMaterial(const CKvMaterialFeature& feature) {
  KvWMaterial copy;
  std::string name;
  // Both callers run inside a Try, so this ends the work on one feature or on the part's material,
  // not the whole copy.
  if (feature.GetLabel(name) != CKV_DONE) throw std::runtime_error("a material that the part doesn't hold");
  copy.name = CopyText(name);
  std::int32_t inheritance = 0;
  feature.GetInheritance(inheritance);
  copy.inheritanceMode = KvWMaterialInheritanceMode(inheritance);

  std::unique_ptr<CKvAnalysisMaterial> structure;
  feature.GetAnalysisMaterial(structure);
  std::array<double, 5> values{};
  // The analysis pointer stays as it was unless the five values come together. Their places in the
  // array are fixed, as the assignments below show.
  if (structure != nullptr && structure->GetIsotropicProperties(values) == CKV_DONE) {
    auto* analysis = new KvWIsotropicMaterial;
    copy.analysis = analysis;
    analysis->youngModulus = values[0];
    analysis->poissonRatio = values[1];
    analysis->density = values[2];
    analysis->shearModulus = values[3];
    analysis->thermalExpansion = values[4];
  }

  std::unique_ptr<CKvRenderingMaterial> look;
  feature.GetRenderingMaterial(look);
  CKvRmaLighting light;
  if (look != nullptr && look->GetLighting(light) == CKV_DONE) {
    // The two sides name these differently: luminosity fills the ambient coefficient, contrast the
    // diffuse one, shininess the specular one, and specularExponent the roughness.
    copy.rendering.lighting = {.ambientCoefficient = light.luminosity,
                               .ambientColor = ToColor(light.ambientColor),
                               .diffuseCoefficient = light.contrast,
                               .diffuseColor = ToColor(light.diffuseColor),
                               .specularCoefficient = light.shininess,
                               .specularColor = ToColor(light.specularColor),
                               .roughness = light.specularExponent,
                               .transparencyCoefficient = light.transparency,
                               .transparencyColor = ToColor(light.transparencyColor),
                               .refraction = light.refraction,
                               .reflectivity = light.reflectivity};
  }
  return copy;
}

// Carries one part over, and serves for one call of Copy, as isWhole_ and firstBody_ are not
// reset. CopyNode walks the tree and makes bodies and sets, CopyFeature picks the one that a
// result goes into, and CopyGroup makes the geometry.
class PartCopier {
public:
  PartCopier(CKvPart& part, int release) : part_(part), release_(release) {}

  // False when something stayed behind.
  bool Copy(const char* path) {
    // The session begins here but ends in main, whether Copy returns or throws.
    CCatiaV5Session::InitializeV5Session();
    module_ = CCatiaV5Session::GetSessionObject();
    std::vector<std::unique_ptr<CKvNodeObject>> nodes;
    for (int i = 0; i < part_.GetNodeCount(); ++i) {
      // Kept are nodes without a result of their own that aren't hidden. A hidden node at the top
      // is dropped with what is below it.
      auto node = part_.GetNode(i);
      // Every part has planes and axis systems of its own there.
      if (node->GetResultEntity() == nullptr && node->IsShown() != 0) nodes.push_back(std::move(node));
    }
    // The first body is announced with the part.
    const auto first = std::ranges::find(nodes, CKvNodeObject::kBody, &CKvNodeObject::GetType);
    KvWBodyProp properties;
    if (first != nodes.end()) {
      // Kept so that CreateBody knows this body when the walk comes to it, and doesn't make it
      // twice.
      firstBody_ = (*first)->GetId();
      properties = Describe(**first, TypeOfBody(**first));
    }
    // The release and the first body go in before the file is created. A failure of this call, or
    // of creating or closing the file, isn't caught by Try: it leaves Copy, and main reports it.
    Check(module_->InitializeCATPart(&properties, KvWV5Rx(release_ - kFirstRelease), false), "the release");
    const int copy = Check(module_->CreateV5File(path, false), "the copy");
    CopyProperties();
    // The empty owner has 0 for body and set, so what stands outside bodies and sets goes to the
    // part.
    for (const auto& node : nodes) CopyNode(*node, {});
    Check(module_->CloseV5File(copy), "closing the copy");
    return isWhole_;
  }

private:
  // Where solids go, and where all else does. 0 is the part.
  struct Owner {
    // Passed down the tree by value: what a node changes here holds for its children, not for its
    // siblings.
    int body = 0, set = 0;
    bool takesVolumes = false;  // a geometrical set does, in place of solids
  };

  // What fails is named, and stays behind.
  void Try(const std::string& name, auto copy) {
    // The walk goes on after a failure, so the file is still finished and closed, but isWhole_
    // makes the program end with EXIT_FAILURE.
    try {
      copy();
    } catch (const std::exception& failure) {
      std::fprintf(stderr, "%s: %s\n", Printable(name).c_str(), failure.what());
      isWhole_ = false;
      CKvWShell().CreateEntity(0, nullptr, nullptr, false, false);  // drops what is half made
    }
  }

  void CopyProperties() {
    // The first node is the xy plane, and the other planes follow it.
    const auto plane = part_.GetNode(0);
    if (plane != nullptr && plane->IsShown() == 0) module_->SetDefaultPlanesOff();

    KvWFileProperties properties;
    if (const auto info = part_.GetPartProductInfo()) {
      properties.partNumber = CopyText(info->GetPartNumber());
      properties.revision = CopyText(info->GetRevision());
      properties.definition = CopyText(info->GetDefinition());
      properties.nomenclature = CopyText(info->GetNomenclature());
      properties.description = CopyText(info->GetDescriptionRef());
      const auto source = info->GetSource();
      // A source that is absent or has another word counts as unknown.
      properties.source = source == "made" ? KvW_MADE : source == "bought" ? KvW_BOUGHT : KvW_UNKNOWN;
    }
    auto* display = new KvWDisplayProp;
    properties.displayProperties = display;  // which own it
    if (std::int32_t transparency = 0; part_.GetTransparency(transparency))
      display->transparency = transparency;
    std::unique_ptr<CKvMaterialFeature> material;
    part_.GetMaterial(material);
    if (material) {
      // A material that fails costs just the material: the other properties are still set below.
      Try("the part", [&] {
        const KvWMaterial copy = CopyMaterial(*material);
        display->SetMaterial(&copy);
      });
    }
    Check(module_->SetFileProperties(properties), "the properties");
  }

  void CopyNode(const CKvNodeObject& node, Owner owner) {
    // Below a hidden result others may be shown.
    if (node.GetResultEntity() == nullptr && node.IsShown() == 0) return;
    // A hidden group comes this far so that its children are visited. CopyFeature then leaves out
    // the group itself.
    if (const auto* group = dynamic_cast<const CKvGroup*>(node.GetResultEntity())) {
      CopyFeature(*group, node.GetName().value_or(""), owner);
    } else if (node.GetType() == CKvNodeObject::kBody) {
      // Drops the nested body with its whole subtree, so no empty body is left in the copy.
      if (owner.body != 0 && !ShowsResults(node)) return;  // the body around it has used it up
      owner.takesVolumes = false;
      // Solids and the rest share the body at first. Take a body with a solid and a sketch: for
      // release 19 it becomes one hybrid body that holds both. For release 12 it becomes a part
      // body with the solid, and the next line adds a geometrical set of the same name for the
      // sketch.
      owner.body = owner.set = CreateBody(node, TypeOfBody(node), 0);
      if (HoldsMoreThanSolids(node) && !HasHybridBodies()) owner.set = CreateBody(node, kGeometricalSet, 0);
    } else if (node.GetType() == CKvNodeObject::kGeometricalSet) {
      // Below release 14 an ordered set is written as a plain geometrical set.
      const bool isOrdered = node.IsOrderedSet() && HasHybridBodies();
      owner.takesVolumes = true;
      // The parent is the current set, so sets nest. The body stays in the owner, but takesVolumes
      // keeps solids of this subtree out of it.
      owner.set = CreateBody(node, isOrdered ? kOrderedSet : kGeometricalSet, owner.set);
    }
    for (int i = 0; i < node.GetChildCount(); ++i) CopyNode(*node.GetChild(i), owner);
  }

  // Searches depth first and, unlike CopyNode, goes on below hidden nodes. One shown result is
  // enough.
  static bool ShowsResults(const CKvNodeObject& node) {
    const CKvEntity* result = node.GetResultEntity();
    if (result != nullptr && result->IsShown() == 1) return true;
    for (int i = 0; i < node.GetChildCount(); ++i) {
      if (ShowsResults(*node.GetChild(i))) return true;
    }
    return false;
  }

  // Decides on ordered sets as well as on hybrid bodies. A mixed body is split in two at 13 and
  // stays whole at 14.
  bool HasHybridBodies() const { return release_ >= 14; }

  // Counts shown geometrical sets and shown groups other than solids. It descends just into
  // children that have a result, so a nested body without one doesn't count for the body around
  // it: CopyNode asks about it separately.
  static bool HoldsMoreThanSolids(const CKvNodeObject& body) {
    using namespace norvlumo::entity_type;
    for (int i = 0; i < body.GetChildCount(); ++i) {
      const auto child = body.GetChild(i);
      const int type = child->GetType();
      const bool isMore = type == CKvNodeObject::kGeometricalSet || (IsGroup(type) && type != kSolidGroup);
      if (isMore && child->IsShown() == 1) return true;
      if (child->GetResultEntity() != nullptr && HoldsMoreThanSolids(*child)) return true;
    }
    return false;
  }

  // Used both when the first body is announced and when bodies are created, so the two agree on
  // the type.
  BodyType TypeOfBody(const CKvNodeObject& body) const {
    return HasHybridBodies() && HoldsMoreThanSolids(body) ? kHybridBody : kPartBody;
  }

  static KvWBodyProp Describe(const CKvNodeObject& node, BodyType type) {
    KvWBodyProp properties;
    properties.name = CopyText(node.GetName());
    properties.color = ColorOf(node);
    properties.bodyType = type;
    return properties;
  }

  int CreateBody(const CKvNodeObject& node, BodyType type, int parent) {
    // The body announced to InitializeCATPart has the id 1. A geometrical set is exempt, because
    // below release 14 the first body may need one beside it, made with the same node.
    if (node.GetId() == firstBody_ && type != kGeometricalSet) return 1;
    KvWBodyProp properties = Describe(node, type);
    // Anything but a positive id leads to a second attempt, directly under the part. If that fails
    // too, Check throws outside Try, and the whole copy ends.
    const int body = module_->CreateCurrentBody(&properties, parent);
    // What cannot stand there stands beside it.
    return body > 0 ? body : Check(module_->CreateCurrentBody(&properties, 0), "a body");
  }

  void CopyFeature(const CKvGroup& group, const std::string& name, const Owner& owner) {
    if (group.IsShown() != 1) return;
    const bool isSolid = group.GetType() == norvlumo::entity_type::kSolidGroup;
    // A solid outside bodies, or in a geometrical set, goes where everything else goes.
    const bool isInBody = isSolid && owner.body != 0 && !owner.takesVolumes;
    // This is state of the writer that holds for whatever CopyGroup creates, so it must come
    // first.
    module_->SetCurrentBody(isInBody ? owner.body : owner.set);
    Try(name, [&] { CopyGroup(group, name.c_str(), owner.takesVolumes); });
  }

  // At most one of the three branches makes a solid, a datum plane or a sheet. The loop after them
  // runs in each case, as a group may hold wires and points too.
  void CopyGroup(const CKvGroup& group, const char* name, bool isInSet) {
    const KvWColor color = ColorOf(group);
    const BodyFaces faces(group);
    if (group.GetType() == norvlumo::entity_type::kSolidGroup) {
      CopyLook(group, *CopySolid(faces, name, isInSet));
    } else if (const CKvPlane* plane = faces.GetUnboundedPlane()) {
      CKvWPlanarSurface copy;
      CopyPlane(*plane, copy, true, name);
      copy.SetColor(color);
    } else if (!faces.Volumes().empty()) {
      CopyLook(group, *CopySheet(faces, name));
    }
    // Members that are neither wires nor points are passed over here without a message, and don't
    // make the copy incomplete.
    for (const auto& member : group.GetMembers()) {
      if (const auto* wire = dynamic_cast<const CKvCompositeCurve*>(member.get())) {
        CopyWire(*wire, name, color);
      } else if (const auto* point = dynamic_cast<const CKvPointEntity*>(member.get())) {
        Coordinates place;
        if (point->GetCoordinates(place) != 1) throw std::runtime_error("a point without a place");
        CKvWPoint3D copy;
        Check(copy.CreateEntity(ToVector(place.data()), name), "a point");
        copy.SetColor(color);
      }
    }
  }

  static void CopyLook(const CKvGroup& group, norvlumo::BodyHandle& copy) {
    copy.SetColor(ColorOf(group));
    std::int32_t transparency = 0;
    // A transparency of 0 isn't written.
    if (group.GetTransparency(transparency) && transparency > 0) copy.SetTransparency(transparency);
    std::unique_ptr<CKvMaterialFeature> material;
    group.GetMaterial(material);
    if (material) {
      KvWMaterial ofCopy = CopyMaterial(*material);
      // A failure here is reported under the name of the group and marks the copy as incomplete.
      Check(copy.SetMaterial(&ofCopy), "the material");
    }
  }

  CKvPart& part_;
  int release_;
  // Null until Copy has opened the session, which hands it out.
  CCatV5Module* module_ = nullptr;
  // 0 when the part has no shown body at the top of its tree.
  int firstBody_ = 0;
  bool isWhole_ = true;
};

}  // namespace

// Gives 2 for a wrong call, EXIT_SUCCESS for a copy with nothing left behind, and EXIT_FAILURE
// otherwise, even if a file was written.
int main(int count, char** arguments) {
  if (count != 4) {
    std::fputs("usage: copy_part PART RELEASE COPY\n", stderr);
    return 2;
  }
  // These are defaults for documents that are opened later, so they come before OpenPartDocument.
  EnableDefaultLoadFeatures();
  SetDefaultLoadCgr(1);
  SetDefaultLoadMaterials(1);
  CKvPart* part = OpenPartDocument(arguments[1], nullptr, DocumentKind::kProbe);
  // A CGR file opens, too, but has a picture alone.
  if (part == nullptr || part->GetNodeCount() == 0) {
    std::fprintf(stderr, "copy_part: %s\n", FailureOf(arguments[1], "no part").c_str());
    return EXIT_FAILURE;
  }
  // Stays false if Copy throws.
  bool isWhole = false;
  try {
    isWhole = PartCopier(*part, std::atoi(arguments[2])).Copy(arguments[3]);
  } catch (const std::exception& failure) {
    std::fprintf(stderr, "copy_part: %s\n", failure.what());
  }
  // Runs after success and failure alike.
  CCatiaV5Session::TerminateV5Session();
  // A part reads its records when they are asked for.
  if (part->GetError() != ReaderError::kNone) {
    std::fputs("copy_part: the part is damaged\n", stderr);
    isWhole = false;
  }
  // ReleaseReaderObject takes the address of a base pointer. The address of a CKvPart* doesn't
  // convert to that, hence this second pointer.
  CKvObject* object = part;
  ReleaseReaderObject(&object);
  return isWhole ? EXIT_SUCCESS : EXIT_FAILURE;
}
