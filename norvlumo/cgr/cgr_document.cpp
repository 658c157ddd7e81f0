#include "norvlumo/cgr/cgr_document.h"

#include "norvlumo/cgr/cgr_file.h"
#include "norvlumo/cgr/entity_scene.h"
#include "norvlumo/cgr/mesh_encoder.h"
#include "norvlumo/records/errors.h"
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
    if (!cgrOption) return WriteBodyListRecords(scene, *this);
    (rootRep != nullptr ? *rootRep : MakeRoot()).WriteAsRoot(scene);
  });
  return 1;
}

// A single collection needs no other above it.
CRepCollectionInside& CCatV5CGR::MakeRoot() {
  std::vector<CRepCollectionInside*> outermost;
  for (const auto& rep : reps_) {
    auto* collection = dynamic_cast<CRepCollectionInside*>(rep.get());
    if (collection != nullptr && collection->IsOutermost()) outermost.push_back(collection);
  }
  if (outermost.size() == 1) return *outermost.front();
  auto& root = MakeRep<CRepCollectionInside>(*this);
  for (CRepCollectionInside* collection : outermost) {
    if (root.AddRep(collection) < 0) throw norvlumo::WriteError("collections are nested too deeply");
  }
  return root;
}
