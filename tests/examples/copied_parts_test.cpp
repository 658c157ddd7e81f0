// copy_part, run as its users run it: the copy looks, weighs and introduces itself as the part does.
#include <gmock/gmock.h>

#include <cstdlib>
#include <map>

#include "examples/body_faces.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;

// Its name and density.
std::string Describe(const std::unique_ptr<CKvMaterialFeature>& material) {
  if (material == nullptr) return "no material";
  std::string name;
  material->GetLabel(name);
  std::unique_ptr<CKvAnalysisMaterial> analysis;
  material->GetAnalysisMaterial(analysis);
  std::array<double, 5> values{};
  if (analysis != nullptr) analysis->GetIsotropicProperties(values);
  return name + " " + std::to_string(int(values[2]));
}

std::string LookOf(const CKvFace& face) {
  KvRgb color;
  bool isSet = false;
  std::int32_t transparency = 0;
  face.GetColor(color, isSet);
  face.GetTransparency(transparency);
  return std::to_string(color.red) + " " + std::to_string(color.green) + " " + std::to_string(color.blue) +
         "/" + std::to_string(transparency);
}

std::unique_ptr<CKvPart> Open(const std::string& path) {
  const LoadOptionsStruct options{.loadMaterials = 1, .loadCgr = 1, .loadFeatures = 1};
  CKvManager* manager = nullptr;
  CKvPart* part = nullptr;
  GetReaderManager(manager);
  manager->OpenPart(path.c_str(), nullptr, part, ::DocumentKind::kProbe, &options);
  return std::unique_ptr<CKvPart>(part);
}

// The part, then its solids in the order of their names, each with how many of its faces look alike.
std::vector<std::string> Describe(const std::string& path) {
  const std::unique_ptr<CKvPart> part = Open(path);
  if (part == nullptr) return {};
  std::string text;
  const auto info = part->GetPartProductInfo();
  for (const auto& value : {info->GetPartNumber(), info->GetRevision(), info->GetDefinition(),
                            info->GetNomenclature(), info->GetDescriptionRef()})
    text += value.value_or("-") + ", ";
  std::int32_t transparency = 0;
  part->GetTransparency(transparency);
  std::unique_ptr<CKvMaterialFeature> material;
  part->GetMaterial(material);
  text += std::to_string(transparency) + ", " + Describe(material);
  std::vector<std::string> lines{text + (part->GetNode(0)->IsShown() == 1 ? ", planes" : "")};
  for (const CKvGroup* group : part->GetBodyGroups()) {
    if (group == nullptr || group->GetType() != entity_type::kSolidGroup || group->IsShown() != 1) continue;
    const BodyFaces faces(*group);
    std::map<std::string, int> looks;
    for (const auto& shells : faces.Volumes()) {
      for (const Shell& shell : shells) {
        for (const Face& face : shell) ++looks[LookOf(*face.entity)];
      }
    }
    group->GetMaterial(material);
    std::string& line = lines.emplace_back(group->GetBodyName().value_or("-") + ": ");
    line += Describe(material);
    for (const auto& [look, count] : looks) line += ", " + std::to_string(count) + " of " + look;
  }
  std::sort(lines.begin() + 1, lines.end());
  return lines;
}

class CopiedParts : public ::testing::Test {
protected:
  bool Copy(const std::string& part, const std::string& release) {
    const std::string command =
        "\"" COPY_PART "\" \"" + part + "\" " + release + " " + copy_ + " 2>" + errors_;
    return std::system(command.c_str()) == 0;
  }
  std::string Errors() { return ReadWholeFile(errors_); }

  const ScratchDirectory scratch_;
  const std::string part_ = scratch_.File("Part.CATPart"), copy_ = scratch_.File("Copy.CATPart"),
                    errors_ = scratch_.File("errors");
};

KvWMaterial MakeMaterial(const char* name, double density) {
  KvWMaterial material;
  material.name = CopyText(name);
  auto* analysis = new KvWIsotropicMaterial;
  analysis->density = density;
  material.analysis = analysis;
  return material;
}

KvWFileProperties MakeProperties() {
  KvWFileProperties properties;
  properties.partNumber = CopyText("N-7");
  properties.revision = CopyText("B");
  properties.definition = CopyText("drawn");
  properties.nomenclature = CopyText("wheel");
  properties.description = CopyText("turns\r\nleft");
  properties.displayProperties = new KvWDisplayProp;
  const KvWMaterial steel = MakeMaterial("Steel", 7860);
  properties.displayProperties->SetMaterial(&steel);
  properties.displayProperties->transparency = 40;
  return properties;
}

KvWBodyProp MakeBody(const char* name, int type) {
  KvWBodyProp body;
  body.name = CopyText(name);
  body.bodyType = type;
  return body;
}

// A clear solid, and one in a body that stands in its body: so it is when the operation between the two is
// switched off.
void WritePart(const std::string& path) {
  const RunningSession session;
  CCatV5Module& module = session.Module();
  const ShapeHost host;
  const auto addSolid = [&](double x, const CellHooks& hooks) {
    const int lump = host.Lump({host.Shell(host.Faces(Box(x), hooks))});
    CKvWSolidBody solid;
    EXPECT_GT(solid.CreateEntity(1, &lump, nullptr, nullptr, false), 0);
    return solid;
  };
  KvWBodyProp outer = MakeBody("Outer", 1), set = MakeBody("Set", 3), inner = MakeBody("Inner", 1);
  module.InitializeCATPart(&outer, KvWV5Rx(IndexOf(kR23)), false);
  const int part = module.CreateV5File(path.c_str(), false);
  EXPECT_EQ(module.SetFileProperties(MakeProperties()), 0);
  module.SetDefaultPlanesOff();
  CKvWSolidBody clear = addSolid(0, {.onFace = [](CKvWFace& face, int position) {
                                   if (position == 0) face.SetColor({255, 0, 0});
                                   if (position == 1) face.SetTransparency(0);
                                 }});
  clear.SetColor({0, 255, 0});
  clear.SetTransparency(128);
  module.SetCurrentBody(module.CreateCurrentBody(&inner, module.CreateCurrentBody(&set, 1)));
  KvWMaterial copper = MakeMaterial("Copper", 8900);
  EXPECT_EQ(addSolid(20, {}).SetMaterial(&copper), 0);
  EXPECT_EQ(module.CloseV5File(part), 1);
}

TEST_F(CopiedParts, AreLikeTheOriginal) {
  WritePart(part_);
  const std::vector<std::string> original = Describe(part_);
  EXPECT_THAT(original,
              ElementsAre("N-7, B, drawn, wheel, turns\r\nleft, 40, Steel 7860",
                          "Inner: Copper 8900, 6 of 210 210 255/0",
                          "Outer: no material, 1 of 0 255 0/0, 4 of 0 255 0/128, 1 of 255 0 0/128"));
  for (const std::string release : {"12", "20"}) {
    ASSERT_TRUE(Copy(part_, release)) << Errors();
    EXPECT_EQ(Describe(copy_), original) << release;
  }
}

// In a geometrical set. Its top has the mouth of a pit, which is listed before the border.
void WriteTank(const std::string& path) {
  const RunningSession session;
  CCatV5Module& module = session.Module();
  const ShapeHost host;
  KvWBodyProp set = MakeBody("Tanks", 0);
  module.InitializeCATPart(&set, KvWV5Rx(IndexOf(kR23)), false);
  const int part = module.CreateV5File(path.c_str(), false);
  Polyhedron block = Box();
  block.points.insert(block.points.end(), {{6, 2, 10}, {2, 6, 10}, {3, 3, 5}});
  block.faces.insert(block.faces.end(), {{8, 9, 10}, {4, 8, 10}, {9, 4, 10}, {4, 9, 8}});
  block.holes = {{9, 1}};
  std::vector<std::vector<int>> loops = host.Boundaries(block);
  const int mouth = host.Loop(loops[9], false), top = host.Face({mouth, host.Loop(loops[1])});
  loops.erase(loops.begin() + 9);
  loops.erase(loops.begin() + 1);
  std::vector<int> faces = host.Faces(loops);
  faces.push_back(top);
  const int lump = host.Lump({host.Shell(faces)});
  EXPECT_GT(CKvWSolidBody().CreateEntity(1, &lump, nullptr, "Tank", true), 0);
  EXPECT_EQ(module.CloseV5File(part), 1);
}

TEST_F(CopiedParts, HaveVolumesInTheirSetsAndHolesInTheirFaces) {
  WriteTank(part_);
  for (const std::string release : {"12", "20"}) {
    ASSERT_TRUE(Copy(part_, release)) << Errors();
    for (const std::string& path : {part_, copy_}) {
      const std::unique_ptr<CKvPart> part = Open(path);
      const auto set = part->GetNode(4);  // after the planes and the part body
      ASSERT_EQ(set->GetType(), CKvNodeObject::kGeometricalSet);
      ASSERT_EQ(set->GetChildCount(), 1);
      const auto tank = set->GetChild(0);
      EXPECT_EQ(tank->GetName(), "Tank");
      const BodyFaces solid(dynamic_cast<const CKvGroup&>(*tank->GetResultEntity()));
      std::vector<bool> areHoles;
      for (const Face& face : solid.Volumes().at(0).at(0)) {
        for (const Loop& loop : face.loops) areHoles.push_back(loop.entity->IsSecondSignNegative());
      }
      EXPECT_THAT(areHoles, ElementsAre(false, false, false, false, false, false, false, false, true, false));
    }
  }
}

TEST_F(CopiedParts, OfADamagedPartAreNotCalledWhole) {
  WritePart(part_);
  std::string bytes = ReadWholeFile(part_);
  const std::size_t face = bytes.rfind("\xB2\x03\x62");
  const std::size_t reference = bytes.find('\x84', face);  // its first byte tells its length
  ASSERT_NE(reference, std::string::npos);
  bytes[reference] = '\xFF';
  WriteWholeFile(part_, bytes);
  EXPECT_FALSE(Copy(part_, "20"));
  EXPECT_THAT(Errors(), HasSubstr("copy_part: the part is damaged"));
}

TEST_F(CopiedParts, AreLikeTheirRealOriginals) {
  NORVLUMO_NEED_SAMPLES();
  for (const char* name : {"/06/DOG_HOUSE_1.CATPart", "/17/CAD/Part88.CATPart", "/29/pot/B.catpart",
                           "/41/Joint tournant/Bague Elastomere d55_D70_E10.CATPart",
                           "/58/CAD/Relapse/Sustainer/Nose Section/Nosecone.CATPart",
                           "/75/CAO/Tube principal.CATPart", "/89/parts/battery.CATPart"}) {
    SCOPED_TRACE(name);
    ASSERT_TRUE(Copy(SampleFolder() + name, "10")) << Errors();
    EXPECT_EQ(Describe(copy_), Describe(SampleFolder() + name));
  }
}

}  // namespace
}  // namespace norvlumo::testing
