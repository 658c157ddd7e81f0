#include "norvlumo/cgr/cgr_document.h"

#include "norvlumo/cgr/cgr_file.h"
#include "norvlumo/cgr/entity_scene.h"
#include "norvlumo/cgr/mesh_encoder.h"
#include "norvlumo/session/temporary_directory.h"

using namespace norvlumo::releases;

CCatV5CGR::CCatV5CGR(std::string_view outputPath, Release ofDocument, bool representationMode) {
  kind = norvlumo::DocumentKind::kCgr;
  path = outputPath;
  release = cgrRelease = ofDocument;
  cgrOption = representationMode;
  if (!output.Open(path)) {
    setUpStatus = -1;
  } else if (!meshStream.Open(norvlumo::FolderForTemporaryFiles(), norvlumo::kMeshStreamPrefix)) {
    setUpStatus = -2;
  }
}

CRep* CCatV5CGR::FindRep(int id) const {
  return id >= 1 && id <= std::ssize(reps_) ? reps_[static_cast<std::size_t>(id - 1)].get() : nullptr;
}

int CCatV5CGR::WriteMainContainers() {
  norvlumo::AppendCgr(*this, [&](norvlumo::SceneWriter& scene) {
    cgrOption ? WriteRepTreeRecords(scene) : WriteBodyListRecords(scene, *this);
  });
  return 1;
}

void CCatV5CGR::WriteRepTreeRecords(norvlumo::SceneWriter& scene) {
  CRepCollectionInside empty(*this);
  (rootRep != nullptr ? *rootRep : empty).WriteAsRoot(scene);
}
