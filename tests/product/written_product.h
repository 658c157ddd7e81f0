// Products that a host writes and our reader opens again.
#pragma once

#include <gmock/gmock.h>

#include <filesystem>
#include <memory>
#include <string>

#include "norvlumo/format/release.h"
#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/support/release_text.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {

// A quarter turn about z, then a shift along x.
inline KvWTransform Turned(double x) { return {{0, 1, 0, 0, -1, 0, 0, 0, 0, 0, 1, 0, x, 0, 0, 1}}; }
inline KvPlacement TurnedPlacement(double x) { return {0, 1, 0, -1, 0, 0, 0, 0, 1, x, 0, 0}; }

inline std::unique_ptr<CKvProduct> OpenWithEverything(const std::string& path) {
  return OpenProductFile(path.c_str(),
                         {.loadAnnotations = 1, .loadMaterials = 1, .loadScenes = 1, .loadFeatures = 1});
}

// Instance names with the x of their origins: "A@1 B@2(C@0)". Hidden ones end in "-"; then what is set
// follows: the red of a colour "#200", transparency "~100", line type "/3", thickness "|5".
inline std::string Outline(const CKvProduct& product) {
  std::string text;
  for (std::int32_t i = 0; i < product.GetChildCount(); ++i) {
    const auto child = product.GetChild(i);
    const char* name = child->GetInstanceName();
    text += (i == 0 ? "" : " ") + std::string(name == nullptr ? "?" : name) + "@" +
            std::to_string(int(child->GetPosition()[9]));
    if (!child->IsShown()) text += "-";
    if (KvRgb color; child->GetColor(color)) text += "#" + std::to_string(color.red);
    std::int32_t value = 0;
    if (child->GetTransparency(value)) text += "~" + std::to_string(value);
    if (child->GetLineType(value)) text += "/" + std::to_string(value);
    if (child->GetLineThickness(value)) text += "|" + std::to_string(value);
    if (child->GetChildCount() > 0) text += "(" + Outline(*child) + ")";
  }
  return text;
}

inline const KvWCamera kEye{
    .focus = 100, .param = 20, .origin = {1, 2, 3}, .sight = {1, 0, 0}, .zenith = {0, 0, 1}};

// Gives the result of the call.
inline int CreateScene(CKvWCATProduct& product, const KvWSceneComp& change) {
  KvWScene scene;
  scene.name = CopyText("Open");
  scene.imageSize = 3;
  scene.imageBytes = new unsigned char[3]{1, 2, 0xFE};
  scene.camera = new KvWCamera(kEye);
  scene.componentCount = 1;
  scene.components = new KvWSceneComp[1]{change};
  scene.components->targetComponent = true;
  return product.CreateScene(&scene);
}

// It shows one component, moved to 77, with all that is in it.
inline void AddScene(CKvWCATProduct& product, int component) {
  KvWSceneComp change;
  change.componentId = component;
  change.transformation = new KvWTransform(Turned(77));
  EXPECT_EQ(CreateScene(product, change), 0);
}

// The places of all nodes or scene entries below one, each before its children, with its level.
using Places = std::vector<std::pair<int, KvPlacement>>;
template <typename Node>
void ListPlaces(const Node& node, int level, Places& places) {
  for (std::int32_t i = 0; i < node.GetChildCount(); ++i) {
    const auto child = node.GetChild(i);
    KvPlacement& position = places.emplace_back(level, KvPlacement()).second;
    if constexpr (std::is_same_v<Node, CKvProduct>) {
      position = child->GetPosition();
    } else {
      child->GetPosition(position);
    }
    ListPlaces(*child, level + 1, places);
  }
}
template <typename Node>
Places PlacesBelow(const Node& node) {
  Places places;
  ListPlaces(node, 1, places);
  return places;
}

// Below the component of the first scene.
inline Places PlacesInScene(const CKvProduct& product) {
  const auto scene = product.GetScenesManager()->GetScene(0);
  const auto top = scene->GetRootProduct();
  return PlacesBelow(scene->GetMode() == CKvScene::kWorkScene ? *top : *top->GetChild(0));
}

// The parameter is the release.
class WrittenProduct : public ::testing::TestWithParam<Release> {
protected:
  std::string WritePart(const std::string& name) {
    const std::string path = folder_.File(name + ".CATPart");
    KvWPartOpt options;
    options.filePath = path.c_str();
    options.release = KvWV5Rx(IndexOf(GetParam()));
    CKvWCATPart* part = nullptr;
    EXPECT_GE(session_.Module().CreateV5CATPart(&options, part), 0);
    EXPECT_GE(session_.Module().CloseV5CATPart(part), 0);
    return path;
  }

  std::string WriteNeutralFile(const std::string& name) {
    WriteWholeFile(folder_.File(name), "not looked at");
    return folder_.File(name);
  }

  std::string WriteProduct(const std::string& name, auto fill) {
    const std::string path = folder_.File(name + ".CATProduct");
    KvWProdOpt options;
    options.filePath = path.c_str();
    options.release = KvWV5Rx(IndexOf(GetParam()));
    options.scenes = true;
    options.existingDocument = std::filesystem::exists(path);  // links to it hold
    CKvWCATProduct* product = nullptr;
    EXPECT_GE(session_.Module().CreateV5CATProduct(&options, product), 0);
    fill(*product);
    EXPECT_GE(session_.Module().CloseV5CATProduct(product), 0);
    EXPECT_EQ(SurveyDocument(path)["problems"].Print(), "[]") << name;
    return path;
  }

  static int Add(CKvWCATProduct& product, const std::string& path, double x, int parent = 0) {
    const KvWTransform placement = Turned(x);
    const int id = product.AddExistingComponent(path.c_str(), &placement, parent);
    EXPECT_GT(id, 0) << path;
    return id;
  }

  // Two bolts.
  std::string WritePair() {
    const std::string bolt = WritePart("Bolt");
    return WriteProduct("Pair", [&](CKvWCATProduct& product) {
      Add(product, bolt, 1);
      Add(product, bolt, 2);
    });
  }

  ScratchDirectory folder_;
  RunningSession session_;
};

}  // namespace norvlumo::testing
