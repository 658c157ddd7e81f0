// The directory of a part: its streams in the order of their numbers. Those of a container begin with the
// list of its streams.
#include <deque>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/containers/container_directory.h"
#include "norvlumo/containers/name_list.h"
#include "norvlumo/containers/properties/property_containers.h"
#include "norvlumo/part/part_document.h"

using norvlumo::DirectoryRow;
using norvlumo::kDocumentProperty;
using norvlumo::kPropertySets;
using norvlumo::kStorageProperty;
using namespace norvlumo::releases;

namespace {

constexpr auto kList = DirectoryRow::kList;
constexpr auto kData = DirectoryRow::kData;

constexpr std::string_view kNone = "0000000000000000";
constexpr std::string_view kStart = "063DDCC001C4AB99";
constexpr std::string_view kFormat = "06457DE001C4AB99";
constexpr std::string_view kHeader = "06488B2001C4AB99";
constexpr std::string_view kProduct = "06502C4001C4AB99";
constexpr std::string_view kProductProperty = "0651B2E001C4AB99";
constexpr std::string_view kSpec = "0653398001C4AB99";
constexpr std::string_view kGeometry = "0664297001C4AB99";
constexpr std::string_view kAttributes = "0665B01001C4AB99";
constexpr std::string_view kSeeBody = "06F6CC8001C4AB99";
constexpr std::string_view kBRepMode = "06F8532001C4AB99";
constexpr std::string_view kVisualisation = "070C294001C4AB99";
constexpr std::string_view kEnd = "070F368001C4AB99";
constexpr std::string_view kSelectionSets = "A79E6C1001CA3500";
constexpr std::string_view kMaterials = "226072E001C76BB4";
constexpr std::string_view kNamedViews = "B69A07F001C7E864";
constexpr std::string_view kDefaultView = "B69B07F001C7E865";
constexpr std::string_view kAnnotations = "4EF4897001C659FB";
constexpr std::string_view kAnnotationsStart = "4EE6319001C659FB";
constexpr std::string_view kPreview = "6A66376001C91EFE";

// What the directory's end less a distance names depends on these kinds of content alone.
std::uint32_t Distance(const norvlumo::ContentFlags& content) {
  if (content.annotations) {
    if (content.partNamedViews) return 18900;
    return content.materials ? 16200 : 14948;
  }
  if (content.materials && content.partNamedViews) return 17496;
  return content.materials || content.partNamedViews ? 12390 : 13610;
}

}  // namespace

int CCatV5Part::WriteContainerDirectory() {
  namespace containers = norvlumo::part_containers;
  std::deque<std::string> names;
  const auto list = [&](const norvlumo::ContainerClass& container) -> std::string_view {
    return identity.Of(container).StreamName();
  };
  const auto data = [&](const norvlumo::ContainerClass& container) -> std::string_view {
    return names.emplace_back(identity.Of(container).DataStreamName());
  };

  std::vector<DirectoryRow> rows = {
      {kList, 2, {kEnd, kNone, kNone}, CGUID_File::Name(*this)},
      {kList, 3, {kEnd, kStart, kStart}, "CATIA1"},
      {kData, 3, {kFormat}, "Format"},
      {kData, 3, {kHeader, kFormat, kFormat}, "GesToler"},
      {kData, 3, {kHeader}, "Indexe"},
      {kData, 3, {kHeader}, "Data"},
      {kData, 3, {kHeader}, "Project"},
      {kData, 3, {kHeader}, "ProjectHeader"},
      {kData, 3, {kHeader}, "TimeStamp"},
      {kList, 11, {kProductProperty, kHeader, kHeader}, list(containers::kProduct)},
      {kData, 11, {kProduct}, data(containers::kProduct)},
      {kData, 11, {kProductProperty, kProduct, kProduct}, kStorageProperty},
      {kData, 3, {kProductProperty}, kPropertySets},
      {kList, 15, {kSpec, kProductProperty, kProductProperty}, list(containers::kSpec)},
      {kData, 15, {kSpec}, data(containers::kSpec)},
      {kData, 15, {kSpec}, kStorageProperty},
      {kData, 3, {kSpec}, kPropertySets},
      {kList, 19, {kGeometry, kSpec, kSpec}, list(containers::kGeometry)},
      {kData, 19, {kGeometry}, data(containers::kGeometry)},
      {kData, 3, {kGeometry}, kStorageProperty},
      {kList, 22, {kAttributes, kGeometry, kGeometry}, list(containers::kGraphicAttributes)},
      {kData, 22, {kAttributes}, data(containers::kGraphicAttributes)},
      {kData, 3, {kAttributes}, kStorageProperty},
      {kList, 25, {kSeeBody, kAttributes, kAttributes}, list(containers::kSeeBody)},
      {kData, 25, {kSeeBody}, data(containers::kSeeBody)},
      {kData, 25, {kSeeBody}, kStorageProperty},
      {kData, 3, {kSeeBody}, kPropertySets},
      {kList, 29, {kBRepMode, kSeeBody, kSeeBody}, list(containers::kBRepMode)},
      {kData, 29, {kBRepMode}, data(containers::kBRepMode)},
      {kData, 3, {kBRepMode}, kStorageProperty},
      {kList, 32, {kBRepMode}, list(containers::kStandard)},
      {kData, 32, {kBRepMode}, data(containers::kStandard)},
      {kData, 3, {kBRepMode}, kStorageProperty},
      {kList, 35, {kVisualisation, kBRepMode, kBRepMode}, list(containers::kVisualisation)},
      {kData, 35, {kVisualisation}, data(containers::kVisualisation)},
      {kData, 3, {kVisualisation}, kStorageProperty},
  };
  const auto add = [&](std::initializer_list<DirectoryRow> more) { rows.insert(rows.end(), more); };

  if (content.selectionSets) add({{kData, 3, {kSelectionSets}, data(containers::kSelectionSets)}});
  std::uint32_t link = 38;  // of the first of these containers
  if (content.materials) {
    add({{kList, link, {kMaterials}, list(containers::kMaterials)},
         {kData, link, {kMaterials}, data(containers::kMaterials)},
         {kData, link, {kMaterials}, kStorageProperty},
         {kData, 3, {kMaterials}, kPropertySets}});
    link = 42;
  }
  if (content.partNamedViews) {
    add({{kList, link, {kNamedViews}, list(containers::kNamedViews)},
         {kData, link, {kNamedViews}, data(containers::kNamedViews)},
         {kData, link, {kNamedViews}, kStorageProperty},
         {kData, 3, {kNamedViews}, kPropertySets}});
    link = 42;
  }
  if (content.defaultCamera) {
    add({{kList, link, {kDefaultView}, list(containers::kDefaultView)},
         {kData, link, {kDefaultView}, data(containers::kDefaultView)},
         {kData, link, {kDefaultView}, kStorageProperty},
         {kData, 3, {kDefaultView}, kPropertySets}});
    link = 42;
  }
  if (content.annotations) {
    add({{kList, link, {kAnnotations, kAnnotationsStart, kAnnotationsStart}, list(containers::kDrafting)},
         {kData, link, {kAnnotations}, data(containers::kDrafting)},
         {kData, link, {kAnnotations}, kStorageProperty},
         {kData, link, {kAnnotations}, kPropertySets},
         {kData, link, {kAnnotations}, data(containers::kInDrafting[0])},
         {kData, link, {kAnnotations}, data(containers::kInDrafting[1])},
         {kData, link, {kAnnotations}, data(containers::kInDrafting[2])},
         {kData, link, {kAnnotations}, data(containers::kInDrafting[3])},
         {kData, link, {kAnnotations}, data(containers::kInDrafting[4])}});
  }
  add({{kData, 3, {kVisualisation}, kStorageProperty},
       {kData, 3, {kEnd, kVisualisation, kVisualisation}, kDocumentProperty},
       {kData, 2, {kEnd}, kPropertySets},
       {kData, 2, {kEnd}, kStorageProperty}});
  if (!preview.empty()) add({{kData, 2, {kPreview}, norvlumo::kPreviewStream}});

  norvlumo::AppendDirectory(output, rows, {Distance(content), release < kR17});
  return 0;
}
