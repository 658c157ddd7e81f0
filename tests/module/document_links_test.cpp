// How often documents say that they use their links.
#include <gtest/gtest.h>

#include <map>

#include "norvlumo/reader/core/container/document_links.h"
#include "tests/containers/written_file.h"
#include "tests/module/module_fixture.h"
#include "tests/support/made_camera.h"

namespace norvlumo::testing {
namespace {

struct Uses {
  std::uint32_t count;
  std::uint16_t products = 0;
  bool operator==(const Uses&) const = default;
};
[[maybe_unused]] void PrintTo(const Uses& uses, std::ostream* out) {
  *out << uses.count << " and " << uses.products;
}

class DocumentLinksTest : public ModuleTest {
protected:
  std::string Path(const std::string& name) { return folder_.File(name); }

  void WritePart(const std::string& name, Release release, auto fill) {
    KvWBodyProp body;
    ASSERT_EQ(Module().InitializeCATPart(&body, KvWV5Rx(IndexOf(release)), false), 0);
    Write(name, fill);
  }
  void WriteProduct(const std::string& name, Release release, auto fill) {
    ASSERT_EQ(Module().InitializeCATProduct(KvWV5Rx(IndexOf(release))), 0);
    Write(name, fill);
  }
  void Add(const std::string& component, int parent = 0) {
    EXPECT_GT(Module().AddExistingComponent(Path(component).c_str(), nullptr, parent), 0);
  }

  // By the names of the documents; # stands after those that are linked by identifier.
  std::map<std::string, Uses> UsesIn(const std::string& name) {
    const std::string stream = WrittenFile(Path(name)).Stream("\003CATDocumentProperty");
    const std::span bytes(reinterpret_cast<const std::uint8_t*>(stream.data()), stream.size());
    const ::DocumentLinks found = ReadDocumentLinks(bytes);
    EXPECT_TRUE(found.complete);
    std::map<std::string, Uses> uses;
    for (std::size_t i = 0; i < found.links.size(); ++i) {
      // The count stands so far from the end of its record, to which the beginning of the next one belongs.
      constexpr std::size_t kDistance = 11, kBeginning = 11;
      const bool isLast = i + 1 == found.links.size();
      ByteCursor cursor = CursorOn(stream);
      cursor.Seek(found.recordBounds.at(i + 2) - kDistance - (isLast ? 0 : kBeginning));
      const std::uint32_t count = cursor.Read<std::uint32_t>().value();
      cursor.Skip(1);
      const std::string file = DocumentFiles::SplitPath(found.links[i].name.value_or("")).name;
      uses[file + (found.links[i].identifier ? "#" : "")] = {count, cursor.Read<std::uint16_t>().value()};
    }
    return uses;
  }

private:
  void Write(const std::string& name, auto fill) {
    const int id = Module().CreateV5File(Path(name).c_str(), false);
    ASSERT_GE(id, 0);
    fill();
    ASSERT_GE(Module().CloseV5File(id), 0);
  }
};

using Expected = std::map<std::string, Uses>;

// Each object of a part uses the catalog of its type twice; catalogs by name are used by the managers that
// list them. The part's product leads to its own catalog.
TEST_F(DocumentLinksTest, OfAPartAreTheTypesOfItsObjectsAndWhatManagersList) {
  const Expected ofTypes{
      {"MechMod#", {8}}, {"CATHybridShape#", {12}}, {"ProductModel#", {6, 1}}, {"Literals#", {6}}};
  const struct {
    Release release;
    Expected byName;
  } cases[] = {
      {kR11,
       {{"Literals", {2}},
        {"ProductModel", {1}},
        {"MechMod", {2}},
        {"AsmCst", {1}},
        {"CATHybridShape", {1}},
        {"MaterialExt", {1}}}},
      {kR14, {{"Literals", {2}}, {"ProductModel", {1}}, {"MechMod", {1}}, {"CATHybridShape", {1}}}},
      {kR24, {{"Literals", {2}}, {"ProductModel", {1}}, {"MechMod", {1}}, {"CATHybridShape", {1}}}},
      {kR25, {{"ProductModel", {1}}, {"MechMod", {1}}, {"CATHybridShape", {1}}}},
  };
  for (const auto& [release, byName] : cases) {
    WritePart("Wheel.CATPart", release, [] {});
    Expected all = ofTypes;
    all.insert(byName.begin(), byName.end());
    EXPECT_EQ(UsesIn("Wheel.CATPart"), all) << release;
  }
}

TEST_F(DocumentLinksTest, GrowWithTheStreamsOfAPart) {
  for (const Release release : {kR22, kR23, kR25}) {
    WritePart("Wheel.CATPart", release, [&] {
      KvWPartNamedView view;
      view.camera = kPlainCamera;
      EXPECT_GE(Module().CreateNamedView(&view), 0);
      EXPECT_GE(Module().CreateNamedView(&view), 0);
      EXPECT_EQ(Module().SetDefaultCameraView(&view.camera), 0);
      EXPECT_GE(Module().CreateSelectionSet("Picked"), 0);
    });
    const Expected uses = UsesIn("Wheel.CATPart");
    const bool areListed = release < kR24;
    EXPECT_EQ(uses.contains("Literals") ? uses.at("Literals").count : 0, areListed ? 5U : 0U) << release;
    EXPECT_EQ(uses.contains("CATCamCatalog") ? uses.at("CATCamCatalog").count : 0, areListed ? 2U : 0U)
        << release;
    // Cameras and their parameters, whose prototypes have the type, too. Up to V5R22 the last camera is a
    // type, which names the one that it is of.
    const bool hasType = release < kR23;
    const std::uint32_t cameras = hasType ? 2 : 3;
    EXPECT_EQ(uses.at("CATCamCatalog#"), Uses{cameras * (2 + 15)}) << release;
    EXPECT_EQ(uses.at("Literals#"), Uses{6 + cameras * 15}) << release;
    EXPECT_EQ(uses.contains("ObjectSpecsModeler#") ? uses.at("ObjectSpecsModeler#").count : 0,
              hasType ? 1U : 0U)
        << release;
  }
}

// An instance, its bag and its shape each use its document and the catalog of products once, since they have
// their types from there; the root and its bag use the catalog twice. Sub-components are product objects,
// too.
TEST_F(DocumentLinksTest, OfAProductAreItsInstancesWithAllBelowThem) {
  for (const Release release : {kR14, kR25}) {
    WritePart("Wheel.CATPart", release, [] {});
    WriteProduct("Axle.CATProduct", release, [&] { Add("Wheel.CATPart"), Add("Wheel.CATPart"); });
    WriteProduct("Cart.CATProduct", release, [&] { Add("Axle.CATProduct"), Add("Wheel.CATPart"); });
    Expected axle{{"ProductModel", {1}}, {"ProductModel#", {4 + 2 * 3, 1}}, {"Wheel#", {2 * 3, 2}}};
    Expected cart{{"ProductModel", {1}},
                  {"ProductModel#", {4 + 2 + 2 + 3, 1}},
                  {"Axle#", {2 + 2, 1 + 2}},
                  {"Wheel#", {3, 1}}};
    for (Expected* uses : {&axle, &cart}) {
      if (release < kR25) uses->emplace("Literals", Uses{1});
    }
    EXPECT_EQ(UsesIn("Axle.CATProduct"), axle) << release;
    EXPECT_EQ(UsesIn("Cart.CATProduct"), cart) << release;
  }
}

}  // namespace
}  // namespace norvlumo::testing
