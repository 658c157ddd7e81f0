/*
 * Added materials gather as records and their names in a map, until WriteMainContainers composes
 * the records into one block and appends it behind the header and the first containers. The
 * optional containers follow in a call of their own.
 */
#include "norvlumo/materials/material_document.h"

#include "norvlumo/containers/file_header.h"
#include "norvlumo/records/spec_stream_writer.h"

using namespace norvlumo::releases;

namespace {

const std::string* FindMaterialName(const std::map<int, std::string>& names, int id) {
  const auto found = names.find(id);
  return found == names.end() ? nullptr : &found->second;
}

}  // namespace

CCatV5Material::CCatV5Material(std::string_view outputPath, Release ofDocument, bool /*registered*/) {
  kind = norvlumo::DocumentKind::kMaterial;
  path = outputPath;
  release = ofDocument;
  setUpStatus = output.Open(path) ? 0 : -1;
  // This must stay last, since MaterialRecords reads the kind and release of the document. It also
  // runs when the output could not be opened.
  records_.emplace(*this);
}

int CCatV5Material::AddMaterial(const KvWMaterial& material) {
  const int feature = records_->WriteMaterial(material);
  records_->WriteShader(material, feature);
  records_->PackRecords();
  return feature;
}

int CCatV5Material::WriteMainContainers() {
  constexpr std::size_t kWordSize = 8;
  // The family must know its materials before the stream is composed. The size is taken after the
  // padding and so includes it.
  records_->FillFamilyMaterialList();
  norvlumo::ByteBuffer block = norvlumo::ComposeSpecStream(specStreams.materials, release,
                                                           norvlumo::spec_profiles::kMaterials, identity);
  innerStreamSize = static_cast<std::uint32_t>(block.PadTo(kWordSize).Size());
  norvlumo::AppendFileHeader(output, release);
  WriteFormatContainer();
  WriteGesTolerContainer();
  WriteIndexeContainer();
  WriteContainerTable();
  output.Append(block.Bytes());
  output.ExtendStream();
  return 1;
}

int CCatV5Material::WriteOptionalContainers() {
  WriteProjectContainer();
  WriteProjectHeaderContainer();
  WriteTimeStampContainer();
  WriteStorageProperty1Container();
  WriteDocPropertyContainer();
  WriteLastContainers();
  return 1;
}

int CCatV5Material::SetMaterialName(int id, std::string_view name) {
  names_.emplace(id, name);
  return 0;
}

const std::string* CCatV5Material::GetMaterialName(int id) const { return FindMaterialName(names_, id); }

// While the material document is open it is asked itself; afterwards the names kept from it
// answer. Null if the id has no name.
const std::string* CCatiaV5File::GetLinkedMaterialName(int id) const {
  return linkedMaterial != nullptr ? linkedMaterial->GetMaterialName(id)
                                   : FindMaterialName(closedMaterialNames, id);
}
