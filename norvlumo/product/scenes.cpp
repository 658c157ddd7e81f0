// Scenes. From V5R13 on a scene is a root, a camera and the tree of the instances that take part. Before, it
// shows one component with all below it, and these stand in a stream of their own.
#include <algorithm>
#include <span>

#include "norvlumo/api/codes.h"
#include "norvlumo/containers/camera_records.h"
#include "norvlumo/containers/document_containers.h"
#include "norvlumo/format/backwards.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/product/look.h"
#include "norvlumo/product/product_views.h"
#include "norvlumo/product/structure/product_kinds.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/catalog_manager.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/records/product_record.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/host_text.h"

namespace norvlumo::scenes {
namespace {

constexpr CatalogObject kNewScene{catalogs::kNewScenes, "CATNewSceneFeat"};
constexpr CatalogObject kSceneProduct{catalogs::kNewScenes, "CATScenePrdDataFeat"};
constexpr CatalogObject kOlderScene{catalogs::kScenes, "CATWorkSceneFeat"};

constexpr int kWhole = SceneInstance::kWhole;
constexpr int kUnsetTransparency = -1;

std::span<const KvWSceneComp> ChangesOf(const KvWScene& scene) {
  return {scene.components, static_cast<std::size_t>(scene.componentCount)};
}

int Check(const CCatV5Product& product, const KvWScene& scene) {
  for (const KvWSceneComp& change : ChangesOf(scene)) {
    if (!product.HasComponent(change.componentId)) return codes::kNoSuchComponent;
    const int id = change.subComponentId;
    if (id != kWhole && (id < 1 || id > product.components[change.componentId].layout.subComponents)) {
      return codes::kNoSuchSubComponent;
    }
  }
  const bool arePlaced = std::ranges::all_of(ChangesOf(scene), [](const KvWSceneComp& change) {
    return change.transformation == nullptr || IsPlacement(*change.transformation);
  });
  return arePlaced ? 0 : -1;
}

void AddInstance(Scene& scene, SceneInstance instance, const InstanceLook& look,
                 const std::optional<KvWTransform>& position) {
  instance.style = look.style;
  instance.isShown = !look.IsHidden();
  instance.position = position;
  if (instance.parent >= 0)
    scene.instances[instance.parent].children.push_back(static_cast<int>(scene.instances.size()));
  scene.instances.push_back(std::move(instance));
}

void ListInstances(Scene& scene, CCatV5Product& product) {
  for (int id = 0; id < std::ssize(product.components); ++id) {
    const Component& component = product.components[id];
    const int first = static_cast<int>(scene.instances.size());
    scene.firsts.push_back(first);
    InstanceLook look = component.look;
    if (component.file != nullptr) Complete(look, component.file->look);
    AddInstance(scene, {id, kWhole, id == 0 ? -1 : scene.firsts[component.parent]}, look, component.position);
    for (int place = 0; place < component.layout.subComponents; ++place) {
      const InstanceOrigin origin = product.existingFiles.FindOrigin(*component.file, place);
      const SubComponent& change = component.ChangeAt(place);
      look = change.look;
      Complete(look, origin.look);
      const int parent = first + 1 + component.file->instances[place].parent;
      AddInstance(scene, {id, place, parent}, look, change.position ? change.position : origin.position);
    }
  }
}

class Writer {
public:
  Writer(CCatV5Product& product, Scene& scene)
      : product_(product),
        scene_(scene.said),
        changes_(ChangesOf(scene.said)),
        count_(static_cast<int>(&scene - product.scenes.data()) + 1),
        instances_(scene.instances),
        firsts_(scene.firsts) {}

  void Write() {
    SpecStreams& streams = product_.specStreams;
    const bool isFirst = count_ == 1;
    if (product_.release >= kFirstNewScenes) {
      if (isFirst)
        WriteCatalogManager(product_.FeaturesIn(streams.newScenes),
                            {catalogs::kLiterals, catalogs::kNewScenes});
      for (const KvWSceneComp& change : changes_) Apply(change, IndexOf(change));
      ActivateTargets();
      WriteSceneProducts(WriteSceneRoot());
    } else {
      if (isFirst) {
        WriteCatalogManager(product_.FeaturesIn(streams.scenes), {catalogs::kLiterals});
        WriteCatalogManager(product_.FeaturesIn(streams.sceneComponents), {catalogs::kMechanicalModeler});
      }
      WriteLegacyScene();
      WriteLegacyComponents(changes_.front());
    }
  }

private:
  // ---- The instances ----

  int IndexOf(const KvWSceneComp& change) const {
    return firsts_[change.componentId] + std::max(change.subComponentId, 0);
  }

  void Apply(const KvWSceneComp& change, int index) {
    SceneInstance& instance = instances_[index];
    if (IsColor(change.color)) instance.style.color = change.color;
    if (change.transparency != kUnsetTransparency) instance.style.opacity = kOpaque - change.transparency;
    if (change.transformation != nullptr) instance.position = *change.transformation;
    instance.isShown = change.visibility != KvW_HIDE;
    instance.isActive |= change.targetComponent;
  }

  // All that is below a target takes part, and all above it. Parents stand before their children.
  void ActivateTargets() {
    for (SceneInstance& instance : instances_)
      instance.isActive |= instance.parent >= 0 && instances_[instance.parent].isActive;
    for (const SceneInstance& instance : Backwards(instances_)) {
      if (instance.parent >= 0) instances_[instance.parent].isActive |= instance.isActive;
    }
  }

  // Each before its children.
  std::vector<int> ActiveFrom(int top) const {
    std::vector<int> order;
    for (std::vector<int> pending{top}; !pending.empty();) {
      const SceneInstance& instance = instances_[order.emplace_back(pending.back())];
      pending.pop_back();
      for (const int child : Backwards(instance.children)) {
        if (instances_[child].isActive) pending.push_back(child);
      }
    }
    return order;
  }

  // Gives the instances their object numbers, by index.
  std::vector<int> Number(const std::vector<int>& order, const SpecStream& stream) const {
    std::vector<int> numbers(instances_.size());
    for (int next = static_cast<int>(stream.NextObjectNumber()); const int index : order)
      numbers[index] = next++;
    return numbers;
  }

  void LinkChildren(FeatureRecord& record, std::string_view attribute, const SceneInstance& instance,
                    const std::vector<int>& numbers) {
    std::vector<int> members;
    for (const int child : instance.children) {
      if (instances_[child].isActive) members.push_back(numbers[child]);
    }
    if (!members.empty()) record.entry.data.Link(attribute, std::move(members));
  }

  std::string NameOf(const SceneInstance& instance) const {
    if (instance.component == 0) return DocumentFiles::SplitPath(product_.path).name;
    const ExistingFile& file = *product_.components[instance.component].file;
    return instance.place == kWhole ? file.ProductName() : file.instances[instance.place].name;
  }

  int ObjectOf(const SceneInstance& instance) const {
    const ComponentLayout& layout = product_.components[instance.component].layout;
    return instance.place == kWhole ? product_.GetInstanceNumber(instance.component)
                                    : layout.SubComponent(instance.place, layout.level);
  }

  // ---- What both forms have ----

  FeatureRecord Begin(SpecStream& stream, std::string_view name, const CatalogObject& type) {
    return {product_.FeaturesIn(stream),
            {.name = name, .className = type.name, .classFlags = kUnused, .objectClass = 4, .type = type}};
  }

  // After its scene.
  void WriteCamera(SpecStream& stream, int scene) {
    stream.At(scene).data.Link(
        "SceneCamera",
        cameras::Write(
            product_, stream,
            {.name = "Camera_Scene." + std::to_string(count_), .view = *scene_.camera, .scene = scene}));
  }

  std::string Image() const {
    return EncodeInteger(scene_.imageSize) + "81" +
           BytesToHex(std::span(scene_.imageBytes, static_cast<std::size_t>(scene_.imageSize))) + "FE";
  }

  std::string UniqueName() {
    return product_.sceneNames.Take(HasText(scene_.name) ? HostText(scene_.name)
                                                         : "Scene" + std::to_string(count_));
  }

  int AppendScene(FeatureRecord& record) {
    if (scene_.visibility == KvW_HIDE) record.entry.AddValue("VPGlobal", "8EE9842B00");
    return record.Append();
  }

  std::string LinkTo(int object) const {
    return product_.identity.LinkTo(product_containers::kProduct, object);
  }

  // ---- From V5R13 on ----

  int WriteSceneRoot() {
    SpecStream& stream = product_.specStreams.newScenes;
    FeatureRecord record = Begin(stream, kNewScene.name, kNewScene);
    record.entry.object.instanceNumber = count_;
    record.entry.object.objectClass = 5;
    if (product_.release >= kR19) record.entry.object.classFlags = kNumbered | kUnused;
    const std::string root = LinkTo(kRootProduct);
    record.Attributes({
        {"SceneRoot", {1, kLinkForm[product_.release]}, "81" + root + "FE"},
        {"SceneCamera", {1, kComponent}},
        {"SceneImage", {15, kList | kByte}, Image()},
        {"SceneMode", {14, kByte}, IntegerValue(1)},
        {"ScenePrdData", {1, kInput | kComponent}},
    });
    if (HasText(scene_.name)) {
      record.entry.object.AddAttribute("PersistentName", {1, kString}, "FE").valueName = UniqueName();
    }
    record.SetScope(root);
    const int scene = AppendScene(record);
    WriteCamera(stream, scene);
    stream.At(scene).data.Link("ScenePrdData", static_cast<int>(stream.NextObjectNumber()));
    return scene;
  }

  void WriteSceneProducts(int root) {
    SpecStream& stream = product_.specStreams.newScenes;
    const std::vector<int> order = ActiveFrom(0);
    const std::vector<int> numbers = Number(order, stream);
    for (const int index : order) {
      const SceneInstance& instance = instances_[index];
      FeatureRecord record = Begin(stream, NameOf(instance), kSceneProduct);
      record.Attributes({
          {"AssociatedProduct", {20, kReference}},
          {"ChildPrdData", {0, kList | kInput | kComponent}},
          {"Position",
           {24, kList | kInput | kReal},
           EncodePosition(instance.position.value_or(norvlumo::kIdentity))},
          {"NodeActivation", {1, kInput | kInteger}, IntegerValue(1)},
          {"OverloadedVisProp", {1, kInput | kByte}, IntegerValue(255)},
          {"RootNode", {30, kByte}, IntegerValue(1)},
      });
      record.SetLiteralOwner(instance.parent < 0 ? root : numbers[instance.parent]);
      record.entry.data.AddHex("AssociatedProduct", LinkTo(ObjectOf(instance)) + "81");
      LinkChildren(record, "ChildPrdData", instance, numbers);
      record.entry.AddValue("VPGlobal", EncodeSceneVisibility(instance.isShown));
      record.entry.AddValue("VPAsm", EncodeSceneStyle(instance.style));
      record.Append();
    }
  }

  // ---- Below V5R13 ----

  // An instance is made from an object of the product's structure.
  void SetPrototype(FeatureRecord& record, int object, int owner) const {
    record.entry.data.size = DataSize(product_.release, record.entry.object.typeIndex,
                                      kWithPrototype | (owner == 0 ? kNoRelations : kWithOwner));
    record.entry.data.firstHex = LinkTo(object) + "81" + (owner == 0 ? "" : EncodeInteger(owner)) + "FE";
  }

  void WriteLegacyScene() {
    SpecStream& stream = product_.specStreams.scenes;
    FeatureRecord record = Begin(stream, UniqueName(), kOlderScene);
    const std::uint32_t top = product_.specStreams.sceneComponents.NextObjectNumber();
    record.Attributes({
        {"SceneRoot",
         {3253, kLink},
         "81" + product_.identity.LinkTo(product_containers::kSceneComponents, static_cast<int>(top)) + "FE"},
        {"SceneCamera", {3255, kComponent}},
        {"SceneImage", {3361, kList | kByte}, Image()},
    });
    record.SetNoOwner();
    WriteCamera(stream, AppendScene(record));
  }

  void WriteLegacyComponents(const KvWSceneComp& change) {
    SpecStream& stream = product_.specStreams.sceneComponents;
    const int top = firsts_[change.componentId];
    Apply(change, IndexOf(change));
    for (SceneInstance& instance : instances_) instance.isActive = true;
    const std::vector<int> order = ActiveFrom(top);
    const std::vector<int> numbers = Number(order, stream);
    for (const int index : order) {
      const SceneInstance& instance = instances_[index];
      FeatureRecord record = Begin(stream, NameOf(instance), product_types::kProduct);
      record.Attributes({{"_ViewsList", {3244, kList | kComponent}},
                         {"_Connectors", {3245, kList | kInput | kComponent}},
                         {"_RepresentedBy", {3246, kList | kInput | kComponent}},
                         {"_Component", {3247, kList | kInput | kComponent}}});
      if (index == top) record.Attributes({{"_BagRepsList", {3248, kList | kComponent}}});
      record.Attributes(
          {{"_PubConnectors", {3250, kList | kComponent}}, {"_AttrForLiterals", {3251, kList | kComponent}}});
      SetPrototype(record, ObjectOf(instance), index == top ? 0 : numbers[instance.parent]);
      LinkChildren(record, "_Component", instance, numbers);
      if (index == top) record.entry.data.Link("_BagRepsList", std::vector{numbers[order.back()] + 1});
      record.entry.AddValue("VPGlobal", EncodeSceneVisibility(instance.isShown));
      if (instance.style.color || instance.style.opacity) {
        record.entry.AddValue("VPAsm", EncodeSceneStyle(instance.style));
      }
      record.Append();
    }
    WriteLegacyBagRep(change, numbers[top]);
  }

  void WriteLegacyBagRep(const KvWSceneComp& change, int top) {
    SpecStream& stream = product_.specStreams.sceneComponents;
    const ComponentLayout& layout = product_.components[change.componentId].layout;
    const bool hasShape = change.componentId != 0 && layout.hasShape;
    FeatureRecord bag = Begin(stream, product_kinds::kBagName, product_types::kBag);
    if (change.transformation != nullptr)
      bag.Attributes({{"_Position",
                       {3084, kWithoutC0 | kList | kSource | kReal},
                       EncodePosition(*change.transformation)}});
    bag.Attributes({{"_Reps", {3249, kList | kComponent}}});
    SetPrototype(bag, change.componentId == 0 ? kRootBag : layout.Bag(), top);
    if (hasShape) bag.entry.data.Link("_Reps", std::vector{bag.number + 1});
    bag.Append();
    if (!hasShape) return;

    FeatureRecord shape = Begin(stream, product_kinds::kShapeName, product_types::kShape);
    SetPrototype(shape, layout.Shape(), bag.number);
    shape.Append();
  }

  CCatV5Product& product_;
  const KvWScene& scene_;
  const std::span<const KvWSceneComp> changes_;
  const int count_;  // of the product's scenes, with this one
  std::vector<SceneInstance>& instances_;
  const std::vector<int>& firsts_;
};

}  // namespace
}  // namespace norvlumo::scenes

int CProductScene::Create(const KvWScene& scene) {
  const int refusal = norvlumo::scenes::Check(product_, scene);
  if (refusal != 0) return refusal;
  norvlumo::Scene made{scene};
  norvlumo::scenes::ListInstances(made, product_);
  product_.scenes.push_back(std::move(made));
  product_.content.scenes = true;
  return 0;
}

void CProductScene::WriteRecords(norvlumo::Scene& scene) {
  norvlumo::scenes::Writer(product_, scene).Write();
}
