// Scenes: other looks and places of components, and of the parts of sub-assemblies.
#include <algorithm>
#include <map>
#include <memory>

#include "tests/memory/product/product_host.h"

namespace norvlumo::memory {
namespace {

using Entries =
    std::map<std::vector<std::int32_t>, const CKvSceneProduct*>;  // by the paths of their instances

// Walks the entries of a scene depth first. The map holds plain pointers: kept owns the children,
// the caller owns the root, and both must outlive the map. Since kept stores unique pointers, its
// growth does not move the entries themselves.
void Collect(const CKvSceneProduct& entry, Entries& entries,
             std::vector<std::unique_ptr<CKvSceneProduct>>& kept) {
  if (const auto product = entry.GetProduct()) entries[product->GetInstancePath()] = &entry;
  for (int i = 0; i < entry.GetChildCount(); ++i) {
    if (auto child = entry.GetChild(i)) Collect(*kept.emplace_back(std::move(child)), entries, kept);
  }
}

// Follows indices from the root: {2, 0} is the first child of the third component. The path must
// not be empty. Each child is fetched before its parent is released.
std::unique_ptr<CKvProduct> NodeAt(const CKvProduct& root, const std::vector<int>& path) {
  std::unique_ptr<CKvProduct> node = root.GetChild(path.front());
  for (std::size_t i = 1; i < path.size(); ++i) node = node->GetChild(path[i]);
  return node;
}

}  // namespace

// Builds the model of a scene and the changes for the product side by side, then hands everything
// over in one call. Without components there is nothing to change, and no scene is made.
void ProductHost::MakeScene(int id, Choices& choices) {
  if (components_.empty()) return;
  SaidScene& said = scenes_.emplace_back();
  said.name = Text("Szene ", id);
  // One to 99 bytes between two fixed pairs, so the images differ in size, from 5 to 103 bytes.
  said.image = "\xFF\xD8" + std::string(static_cast<std::size_t>(choices.Number(1, 99)), 'i') + "\xFF\xD9";
  said.camera = AnyCamera(choices);
  std::vector<KvWSceneComp> changes;
  // Up to V5R12 a scene holds one change.
  for (int i = release_ < 13 ? 1 : choices.Number(1, 4); i > 0; --i) {
    choices.Perhaps("change" + std::to_string(i), 1, [&](Choices& part) {
      const auto& [component, subComponent, path] = AnyPart(part);
      // A second change of the same part is dropped, as the model has one for each path.
      if (said.changes.contains(path)) return;
      // The entry is made even if nothing is chosen below. The scene must then still list the
      // part, with the looks it has in the product.
      SceneChange& change = said.changes[path];
      // Valid only during this pass, since the next emplace_back can move the vector's elements.
      KvWSceneComp& value = changes.emplace_back();
      value.componentId = component;
      value.subComponentId = subComponent;
      value.targetComponent = true;
      // Assigns and tests in one: the model keeps the optional, empty or not, and the product's
      // structure is touched only if there is a colour.
      if ((change.color = part.Perhaps("colour", 2, [](Choices& more) { return more.Color(); }))) {
        value.color = *change.color;
      }
      if ((change.transparency =
               part.Perhaps("transparency", 3, [](Choices& more) { return more.Number(0, 255); }))) {
        value.transparency = *change.transparency;
      }
      // Up to V5R12 a part of a component stays in its place.
      const bool mayMove = release_ >= 13 || path.size() == 1;
      if (mayMove && (change.placement = part.Perhaps("place", 3, AnyPlacement))) {
        value.transformation = new KvWTransform(MatrixOf(*change.placement));
      }
      part.Perhaps("hide", 3, [&](Choices&) {
        change.isShown = false;
        value.visibility = KvW_HIDE;
      });
      story_.Note(Text("in ", said.name, " part ", path, " has colour ", change.color, ", transparency ",
                       change.transparency, change.isShown ? ", shown" : ", hidden",
                       change.placement ? ", another place" : ""));
    });
  }
  // Each change can be left out. If all are, no scene is written, so the model must forget this
  // one too, or the count in CompareScenes would be wrong.
  if (changes.empty()) return scenes_.pop_back();

  KvWScene scene;
  scene.name = CopyText(said.name.c_str());
  scene.imageSize = static_cast<int>(said.image.size());
  scene.imageBytes = new unsigned char[said.image.size()];
  std::ranges::copy(said.image, scene.imageBytes);
  scene.camera = new KvWCamera(said.camera);
  scene.componentCount = static_cast<int>(changes.size());
  scene.components = new KvWSceneComp[changes.size()];
  std::ranges::copy(changes, scene.components);
  choices.Perhaps("no axes", 4, [&](Choices&) {
    KvWScene flat = scene;
    // There is at least one change here, so a first component exists. It gets a blank matrix,
    // which has no axes, in place of the one it had, if any.
    delete std::exchange(flat.components->transformation, new KvWTransform);
    ExpectRefusal("a scene with a component without axes",
                  [&](auto& product) { return product.CreateScene(&flat); });
  });
  Call(said.name, [&](auto& product) { return product.CreateScene(&scene); });
}

// A product without a scenes manager counts as having no scenes. Scenes are matched by their
// order, so a different number ends the comparison.
void ProductHost::CompareScenes(const CKvProduct& product) {
  const std::unique_ptr<CKvScenesManager> manager = product.GetScenesManager();
  const int count = manager ? manager->GetSceneCount() : 0;
  story_.Compare("scenes: their number", "product", scenes_.size(), count);
  if (static_cast<int>(scenes_.size()) != count) return;
  for (int i = 0; const SaidScene& said : scenes_) {
    const std::unique_ptr<CKvScene> scene = manager->GetScene(i++);
    story_.Compare("scene: name", said.name, said.name, scene->GetName());
    const std::span<const std::uint8_t> image = scene->GetImage();
    story_.Compare("scene: image", said.name, said.image, std::string(image.begin(), image.end()));
    memory::Compare(story_, said.name, said.camera, scene->GetCamera().get());

    // The entries point into kept and root, so all three live until the changes of this scene are
    // compared.
    Entries entries;
    std::vector<std::unique_ptr<CKvSceneProduct>> kept;
    const std::unique_ptr<CKvSceneProduct> root = scene->GetRootProduct();
    if (root) Collect(*root, entries, kept);
    for (const auto& [path, change] : said.changes) {
      const std::unique_ptr<CKvProduct> node = NodeAt(product, path);
      const std::string where = Text(said.name, " part ", path);
      const std::string kind = path.size() > 1 ? "scene: part of a component: " : "scene: ";
      // The model knows a part by its indices, the scene by its instance path. The node in the
      // product tree translates one into the other.
      const auto found = entries.find(node->GetInstancePath());
      story_.Compare(kind + "an entry", where, true, found != entries.end());
      if (found == entries.end()) continue;
      const CKvSceneProduct& entry = *found->second;
      KvRgb color;
      std::int32_t transparency = -1;
      bool isSet = false, isShown = true;
      KvPlacement placement{};
      entry.GetColor(color);
      entry.GetTransparency(transparency, isSet);
      entry.GetShowState(isShown);
      entry.GetPosition(placement);
      KvRgb colorBefore;
      std::int32_t transparencyBefore = 0;
      // What the scene does not change should look as in the product: with only a transparency
      // changed, the entry still shows the node's own colour. If neither has a colour, there is
      // nothing definite to expect and nothing is compared.
      if (change.color || node->GetColor(colorBefore))
        story_.Compare(kind + "colour", where, change.color ? Value(*change.color) : colorBefore, color);
      if (change.transparency || node->GetTransparency(transparencyBefore))
        story_.Compare(kind + "transparency", where, change.transparency.value_or(transparencyBefore),
                       transparency);
      story_.Compare(kind + "shown", where, change.isShown, isShown);
      // Without a change of place, the entry should stand where the product has the part.
      story_.Compare(kind + "place", where, change.placement.value_or(node->GetPosition()), placement);
    }
  }
}

}  // namespace norvlumo::memory
