/*
 * Builds the directory of a material document from a fixed table and appends it to the output.
 * List rows carry three marks and data rows one, and the name in the first row comes from the
 * document itself.
 */
#include "norvlumo/containers/container_directory.h"
#include "norvlumo/containers/name_list.h"
#include "norvlumo/containers/properties/property_containers.h"
#include "norvlumo/materials/material_document.h"

int CCatV5Material::WriteContainerDirectory() {
  using norvlumo::DirectoryRow;
  constexpr auto kList = DirectoryRow::kList;
  constexpr auto kData = DirectoryRow::kData;
  constexpr std::string_view kNone = "0000000000000000";
  constexpr std::string_view kStart = "237A481001D54052";
  constexpr std::string_view kEnd = "237F2A1001D54052";
  // The storage property stands here twice, but the last row has another number and mark than the
  // earlier one, so it is no plain duplicate.
  const DirectoryRow rows[] = {
      {kList, 2, {kEnd, kNone, kNone}, CGUID_File::Name(*this)},
      {kList, 3, {kEnd, kStart, kStart}, "CATIA1"},
      {kData, 3, {kStart}, "Format"},
      {kData, 3, {kStart}, "GesToler"},
      {kData, 3, {kStart}, "Indexe"},
      {kData, 3, {kStart}, "Data"},
      {kData, 3, {kStart}, "Project"},
      {kData, 3, {kStart}, "ProjectHeader"},
      {kData, 3, {kStart}, "TimeStamp"},
      {kData, 3, {kStart}, norvlumo::kStorageProperty},
      {kData, 3, {kStart}, norvlumo::kDocumentProperty},
      {kData, 3, {kStart}, norvlumo::kPropertySets},
      {kData, 2, {kEnd}, norvlumo::kStorageProperty},
  };
  norvlumo::AppendDirectory(output, rows, {.distance = 3740});
  return 0;
}
