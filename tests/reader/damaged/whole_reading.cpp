#include "tests/reader/damaged/whole_reading.h"

#include <gtest/gtest.h>

#include <cstring>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/standard/std_block.h"
#include "norvlumo/reader/manager/reader_interface.h"
#include "norvlumo/reader/manager/whole_document.h"

namespace norvlumo::testing {
namespace {

void AskEveryStream(const V5ContainerStruct& record) {
  for (std::int32_t stream = 0; stream < GetContainerStreamCount(record); ++stream) {
    GetContainerStreamName(stream, record);
    for (const std::int32_t entry : GetStreamLinks(stream, record)) {
      GetContainerDescriptorItems(entry, record);
    }
  }
}

std::size_t FollowLinks(CKvDocProp* properties) {
  constexpr std::int32_t kIds = 32;  // more than a written part has
  std::size_t links = 0;
  for (std::int32_t id = 0; id < kIds; ++id) {
    bool found = false, match = false;
    Touch(CKvDocProp::ResolveLinkPath(properties, id, found, match));
    links += CKvDocProp::GetLinkName(properties, id) != nullptr;
  }
  return links;
}

}  // namespace

void Touch(const char* text) {
  [[maybe_unused]] volatile std::size_t length = text == nullptr ? 0 : std::strlen(text);
}

void AskEveryEntity(const V5ContainerStruct& record) {
  for (std::int32_t entity = 0; GetEntityRecord(entity, record) != nullptr; ++entity) {
    for (const auto others : {GetEntityChildren(entity, record), GetEntityReferences(entity, record)}) {
      for (const std::int32_t other : others) EXPECT_NE(GetEntityRecord(other, record), nullptr);
    }
    ClassifyEntityChildren(entity, record);
    HasCurveLinkChild(entity, record);
    GetEntityChildTagOfType500(entity, record);
    GetAxisSystemOrigin(entity, record);
    GetBodyPoints(entity, record);
  }
}

Findings ReadEverything(const std::string& path) {
  Findings findings;
  ProbeDocumentFile(path.c_str());
  if (const auto preview = GetPreviewFile(path.c_str())) findings.previewBytes = preview->size();
  GetLastSaveVersionFile(path.c_str());
  GetDocumentPropertiesFile(path.c_str());

  WholeDocument document(path);
  const V5ContainerStruct& record = document.GetRecord();
  findings.failure = document.GetFailure();
  findings.links = FollowLinks(document.GetDocProp());
  findings.entities = record.entities.size();
  AskEveryStream(record);
  AskEveryEntity(record);
  if (const auto& standard = document.GetStdBlock()) {
    findings.layers = standard->GetLayers().size();
    findings.filters = standard->GetFilters().size();
    Touch(standard->GetFilterDefinition(standard->GetCurrentFilterIndex()));
  }
  for (std::size_t container = 0; container < record.containers.size(); ++container) {
    CKvSpecBlock* block = document.GetBlock(container);
    findings.objects += static_cast<std::size_t>(CKvSpecBlock::GetObjectCount(block));
    if (block != nullptr) AskEverything(*block);
  }
  return findings;
}

}  // namespace norvlumo::testing
