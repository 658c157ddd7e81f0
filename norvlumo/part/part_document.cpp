#include "norvlumo/part/part_document.h"

#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/part/geometry/shell_build.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/entity.h"
#include "norvlumo/session/session_state.h"
#include "norvlumo/session/temporary_directory.h"

using norvlumo::BodyKind;
using namespace norvlumo::releases;

namespace {

char* CopyName(const char* name) {
  return name == nullptr ? nullptr : norvlumo::CopyText(DuplicateTextBlankControls(name).c_str());
}

// A colour out of range leaves the body without one, and only a full material is taken.
KvWBodyProp TakeBodyProperties(const KvWBodyProp& given) {
  KvWBodyProp taken;
  taken.name = CopyName(given.name);
  taken.layerName = CopyName(given.layerName);
  if (norvlumo::IsColor(given.color)) taken.color = given.color;
  taken.layer = given.layer;
  taken.visibility = given.visibility;
  taken.bodyType = given.bodyType;
  taken.curveLineType = given.curveLineType;
  taken.curveLineThickness = given.curveLineThickness;
  taken.edgeLineType = given.edgeLineType;
  taken.edgeLineThickness = given.edgeLineThickness;
  if (given.GetMaterial() != nullptr && given.GetMaterial()->GetType() == norvlumo::kFullMaterial) {
    taken.SetMaterial(given.GetMaterial());
  }
  return taken;
}

}  // namespace

CCatV5Part::CCatV5Part(std::string_view outputPath, std::string_view existingIdentifier)
    : shellBuild(std::make_unique<norvlumo::ShellBuild>()),
      graphicAttributes(norvlumo::ReferencePlaneAttributes()),
      existingIdentifier_(existingIdentifier) {
  kind = norvlumo::DocumentKind::kPart;
  path = outputPath;
  const std::string folder = norvlumo::FolderForTemporaryFiles();
  if (!output.Open(path)) {
    setUpStatus = -1;
  } else if (!geometryStream.Open(folder, "cgm")) {
    setUpStatus = -2;
  }
}

CCatV5Part::~CCatV5Part() = default;

// Those that nothing names in the end don't reach the file.
void CCatV5Part::LinkStandardCatalogs() {
  using namespace norvlumo::catalogs;
  const bool beginsWithProduct = release >= kR24;
  links.ByName(beginsWithProduct ? kProductModel : kLiterals);
  links.ByName(beginsWithProduct ? kLiterals : kProductModel);
  links.ByName(kMechanicalModeler);
  links.ByName(kAssemblyConstraints);
  links.ByIdentifier(kMechanicalModeler);
  links.ByName(kHybridShape);
  links.ByIdentifier(kHybridShape);
  links.ByIdentifier(kProductModel);
  links.ByIdentifier(kLiterals);
}

void CCatV5Part::LinkFeatureCatalog(norvlumo::Catalog catalog) {
  if (std::ranges::find(featureCatalogs_, catalog) == featureCatalogs_.end())
    featureCatalogs_.push_back(catalog);
  links.ByIdentifier(catalog);
}

int CCatV5Part::InitializePart(const KvWPartOpt& options, bool fromSession) {
  release = norvlumo::ReleaseOfIndex(options.release);
  LinkStandardCatalogs();
  if (options.bodyProperties != nullptr) {
    mainBodyKind = static_cast<BodyKind>(options.bodyProperties->bodyType);
    mainBodyProperties = TakeBodyProperties(*options.bodyProperties);
  }

  if (CCatiaV5File* session = FindSessionDocument(0); session != nullptr) {
    if (fromSession) {
      if (session->journal != nullptr) journal = std::move(session->journal);
      visualization = visualization || session->visualization;
    }
    if (visualization) cgrOption = session->cgrOption;
  }
  if (visualization) {
    cgrRelease = release;
    embeddedVisualization = true;
  }

  if (!existingIdentifier_.empty()) {
    identity.Keep(norvlumo::part_containers::kProduct, existingIdentifier_);
  }

  BeginWrite();
  return 0;
}

int CCatV5Part::BeginWrite() { return WriteContent(); }

int CCatV5Part::WriteContent() {
  CreateStandardLayersAndFilters();
  BuildDefaultSpecTree();  // the first body can be on a layer of its own
  return 0;
}
