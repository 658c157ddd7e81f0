// How a part is written: front to back, each container after the one before it. The directory names them
// all.
#include "norvlumo/containers/document_containers.h"
#include "norvlumo/containers/file_header.h"
#include "norvlumo/part/part_document.h"

using norvlumo::AppendFrame;
namespace part_containers = norvlumo::part_containers;

int CCatV5Part::WriteMainContainers() {
  // Geometry and materials are settled before the first byte, the file header, is appended.
  WritePendingGeometry();
  SettleMaterials();
  norvlumo::AppendFileHeader(output, release);
  WriteFormatContainer();
  WriteGesTolerContainer();
  WriteIndexeContainer();
  WriteContainerTable();
  WriteProjectContainer();
  WriteProjectHeaderContainer();
  WriteTimeStampContainer();

  // This record goes into the product stream, which WritePartSpecStream composes. Added any later,
  // it would be missing from the file, and the objects of the product structure would be numbered
  // without it.
  AddCatalogManagerRecord();
  WritePartSpecStream();
  // Only the frame of kSpec is due here, as the product's was appended inside WritePartSpecStream.
  AppendFrame(*this, part_containers::kSpec);

  WriteGeometryGroup();
  WriteGraphicAttributeGroup();
  output.AppendStream(identity.Of(part_containers::kSeeBody).DataStreamName(), BuildSeeBodyStream());
  AppendFrame(*this, part_containers::kSeeBody);
  output.AppendStream(identity.Of(part_containers::kBRepMode).DataStreamName(), BuildBRepModeStream());
  AppendFrame(*this, part_containers::kBRepMode);
  // Nothing asks for the entities from here on: their handles find them detached.
  DetachEntities();
  WriteStandardStream();
  WriteVisualisationGroup();

  if (content.selectionSets) {
    // The members must be complete before the next call composes the stream from them.
    CompleteSelectionSetMembers();
    WriteSpecStreamOfKind(SpecKind::kSelectionSets);
    AppendFrame(*this, part_containers::kSelectionSets);
  }
  // Unlike the selection sets and the views around it, this call appends its frame itself.
  if (content.materials) WriteMaterialStream();
  if (content.partNamedViews) {
    WriteCameraStream();
    AppendFrame(*this, part_containers::kNamedViews);
  }
  if (content.defaultCamera) {
    WriteDefaultViewSpec();
    AppendFrame(*this, part_containers::kDefaultView);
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
