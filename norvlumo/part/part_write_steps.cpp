// How a part is written: front to back, each container behind the one before it. The directory names them
// all.
#include "norvlumo/containers/assembly.h"
#include "norvlumo/containers/file_header.h"
#include "norvlumo/containers/part_containers.h"
#include "norvlumo/part/part_document.h"

using norvlumo::WriteContainer;
namespace part_containers = norvlumo::part_containers;

int CCatV5Part::WriteMainContainers() {
  WritePendingGeometry();
  SettleMaterials();
  norvlumo::AppendFileHeader(output);
  WriteFormatContainer();
  WriteGesTolerContainer();
  WriteIndexeContainer();
  WriteContainerTable();
  WriteProjectContainer();
  WriteProjectHeaderContainer();
  WriteTimeStampContainer();

  AddCatalogManagerRecord();
  WritePartSpecStream();
  WriteContainer<CPartSPEC>(*this);

  WriteGeometryGroup();
  WriteGraphicAttributeGroup();
  output.AppendStream(identity.Of(part_containers::kSeeBody).DataStreamName(), BuildSeeBodyStream());
  WriteContainer<CSeeBody>(*this);
  output.AppendStream(identity.Of(part_containers::kBRepMode).DataStreamName(), BuildBRepModeStream());
  WriteContainer<CBRepMode>(*this);
  // Nothing asks for the entities from here on: their handles find them detached.
  DetachEntities();
  WriteStandardStream();
  WriteVisualisationGroup();

  if (content.selectionSets) {
    CompleteSelectionSetMembers();
    WriteSpecStreamOfKind(SpecKind::kSelectionSets);
  }
  if (content.materials) WriteMaterialStream();
  if (content.partNamedViews) {
    WriteCameraStream();
    WriteContainer<CCameraCont>(*this);
  }
  if (content.defaultCamera) {
    WriteDefaultViewSpec();
    WriteContainer<CCameraStUpCont>(*this);
  }
  if (content.annotations) WriteAnnotationGroup();
  return 1;
}

int CCatV5Part::WriteOptionalContainers() {
  WriteStorageProperty1Container();
  WriteDocPropertyContainer();
  WriteLastContainers();
  return 1;
}
