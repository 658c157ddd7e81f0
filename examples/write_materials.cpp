// An example host: writes a material document, and a part with a material of its own and a link to one of
// that document. Then it follows the link back.
#include <norvlumo/norvlumo.h>
#include <norvlumo/reader.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <string>

namespace {

int Check(int result, const std::string& what) {
  if (result < 0) throw std::runtime_error(what + " gives " + std::to_string(result));
  return result;
}

// SI units.
KvWMaterial Metal(const char* name, double density, double youngModulus, const KvWColor& color) {
  KvWMaterial material;
  material.name = norvlumo::CopyText(name);
  // Kept under its own type as well, so that density and modulus can be set after the material has
  // taken it. It is handed over before SetShader, whose failure throws: by then the material owns
  // it.
  auto* analysis = new KvWIsotropicMaterial;
  material.analysis = analysis;  // the material owns both
  analysis->density = density;
  analysis->youngModulus = youngModulus;
  material.rendering.lighting.diffuseColor = color;
  constexpr KvWShaderType kPolishedMetal{3};
  KvWShader defaults;
  Check(material.rendering.SetShader(kPolishedMetal, &defaults), "making the shader");
  return material;
}

// Gives the id of the linked material.
int Write(const std::string& partPath, const std::string& libraryPath) {
  constexpr int kLine = 1, kSet = 2;
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  KvWPartOpt options;
  // Points into partPath, which outlives the options.
  options.filePath = partPath.c_str();
  options.release = KvWV5Rx(12);
  CKvWCATPart* part = nullptr;
  Check(module.CreateV5CATPart(&options, part), "creating the part");

  // Must come before the steel is added, since that goes into this document.
  Check(part->CreateLinkedMaterialDoc(libraryPath.c_str()), "creating the material document");
  KvWMaterial steel = Metal("Steel", 7860, 2e11, {160, 160, 170});
  const int id = Check(part->AddMaterialToLinkedFile(&steel, true), "giving the first body steel");

  CKvWEntity* entity = nullptr;
  Check(part->CreateKvWEntity(kLine, entity, kSet), "making a line");
  // The cast is right because kLine was asked for; another kind needs another type here.
  const std::unique_ptr<CKvWLine3D> wire(static_cast<CKvWLine3D*>(entity));
  Check(wire->CreateEntity({0, 0, 0}, {100, 0, 0}, "Wire"), "placing the line");
  KvWMaterial copper = Metal("Copper", 8900, 1.1e11, {200, 110, 60});
  // The line must be created before it can take a material. This copper goes to the line itself,
  // while the steel goes through the material document.
  Check(wire->SetMaterial(&copper), "giving the line copper");
  Check(module.CloseV5CATPart(part), "closing the part");
  return id;
}

// Reads the finished document by its path, apart from the session. The id must be the one that
// Write gave for this document.
void Print(const std::string& libraryPath, int id) {
  const CKvMaterialDocument library(libraryPath);
  CKvMaterialFeature* found = nullptr;
  // The reader reports success as CKV_DONE, so Check, which looks for negative numbers, is not
  // used here.
  if (library.GetMaterial(id, found) != CKV_DONE) throw std::runtime_error("the material is not read back");
  // Takes over the feature that the library handed out through a bare pointer, so it is deleted on
  // return.
  const std::unique_ptr<CKvMaterialFeature> material(found);
  std::string label;
  material->GetLabel(label);

  // Stays null if no analysis data is handed out. Then the block below is skipped, the values
  // remain 0 and the density prints as 0.
  CKvAnalysisMaterial* side = nullptr;
  material->GetAnalysisMaterial(side);
  std::array<double, 5> values{};
  if (const std::unique_ptr<CKvAnalysisMaterial> analysis{side}) analysis->GetIsotropicProperties(values);
  std::printf("%s: %s, %g kg/m3\n", libraryPath.c_str(), label.c_str(), values[2]);
}

}  // namespace

int main(int argumentCount, char** arguments) {
  if (argumentCount != 2) {
    std::fprintf(stderr, "usage: %s FOLDER\n", arguments[0]);
    return EXIT_FAILURE;
  }
  try {
    const std::string name = std::string(arguments[1]) + "/Metals";
    Check(CCatiaV5Session::InitializeV5Session(), "starting the session");
    // The id is kept past the end of the session, because Print needs it to find the steel.
    // Reading comes last, when the part has been closed and the session ended.
    const int id = Write(name + ".CATPart", name + ".CATMaterial");
    Check(CCatiaV5Session::TerminateV5Session(), "ending the session");
    std::printf("%s.CATPart: a copper line in a set of steel\n", name.c_str());
    Print(name + ".CATMaterial", id);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
  }
  return EXIT_SUCCESS;
}
