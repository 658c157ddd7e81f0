/*
 * Runs the writers of the example for one release after another, inside a single session that main
 * opens first and ends last. Within a release the order matters: the products place the tree's CGR
 * file and the whole part as components, so both files are written before WriteProducts. A failing
 * call throws from Check, and main turns that into a message and a failing exit code, so the first
 * failure ends the run.
 */
#include "../output.h"
#include "host.h"

namespace {

// With its tessellation, and from V5R19 with a material document beside it.
void WriteWholePart(const std::string& name, int release) {
  constexpr int kFirstReleaseWithMaterialDocuments = 19;
  const bool hasMaterialDocument = release >= kFirstReleaseWithMaterialDocuments;
  // Runs inside WriteWorkDocument, once the part has been created, so the Add functions find it as
  // the work document.
  const auto fill = [&] {
    Check(Module().EnableVisualization(), "asking for a tessellation");
    if (hasMaterialDocument) AddMaterialDocument(name + ".CATMaterial", release);
    KvWMaterial copper = Copper(release);
    AddBodies(copper);
    AddCurves(release);
    AddSurfaces();
    AddClouds();
    AddAnnotations();
    AddAnnotatedGeometry();
  };
  KvWBodyProp partBody;
  Check(Module().InitializeCATPart(&partBody, V5R(release), false), "announcing a part");
  WriteWorkDocument(name + ".CATPart", "curves, surfaces, a sheet, solids, clouds, materials, annotations",
                    fill);
  if (hasMaterialDocument) Report(name + ".CATMaterial", "the steel of that part");
}

void WriteDocuments(const std::string& folder) {
  for (int release = kFirstRelease; release <= kLatestRelease; ++release) {
    // With folder "out" and release 23 the stem is "out/R23_", and the whole part becomes
    // "out/R23_Whole.CATPart".
    const std::string stem = folder + "/R" + std::to_string(release) + "_";
    WriteWireParts(stem, release);
    WriteTreeCgr(stem + "Tree.cgr", release);
    WriteWholePart(stem + "Whole", release);
    WriteProducts(stem, release, stem + "Whole.CATPart");
    WriteEntityCgr(stem + "Entities.cgr", release);
  }
  WriteJournalledPart(folder + "/Journalled.CATPart");
}

}  // namespace

// Paths are UTF-8, on Windows too.
int main(int argumentCount, char** arguments) {
  if (argumentCount != 2) {
    std::fprintf(stderr, "usage: %s FOLDER\n", arguments[0]);
    return EXIT_FAILURE;
  }
  try {
    Check(CCatiaV5Session::InitializeV5Session(), "starting the session");
    WriteDocuments(arguments[1]);
    Check(CCatiaV5Session::TerminateV5Session(), "ending the session");
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
  }
  return Finish(EXIT_SUCCESS);
}
