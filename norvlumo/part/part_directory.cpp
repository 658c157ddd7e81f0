// The directory of a part: its streams in the order of their numbers. Those of a container begin with the
// list of its streams.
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
  const std::string product = productContainer.text;
  const std::string productData = "Cont_" + product;
  const std::string spec = specContainer.text;
  const std::string specData = "Cont_" + spec;
  const std::string cgr = cgrContainer.text;
  const std::string cgrData = "Cont_" + cgr;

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
      {kList, 11, {kProductProperty, kHeader, kHeader}, product},
      {kData, 11, {kProduct}, productData},
      {kData, 11, {kProductProperty, kProduct, kProduct}, kStorageProperty},
      {kData, 3, {kProductProperty}, kPropertySets},
      {kList, 15, {kSpec, kProductProperty, kProductProperty}, spec},
      {kData, 15, {kSpec}, specData},
      {kData, 15, {kSpec}, kStorageProperty},
      {kData, 3, {kSpec}, kPropertySets},
      {kList, 19, {kGeometry, kSpec, kSpec}, "f04075b5_52c_4163d933_286"},
      {kData, 19, {kGeometry}, "Cont_f04075b5_52c_4163d933_286"},
      {kData, 3, {kGeometry}, kStorageProperty},
      {kList, 22, {kAttributes, kGeometry, kGeometry}, "f04075b5_52c_4163d934_288"},
      {kData, 22, {kAttributes}, "Cont_f04075b5_52c_4163d934_288"},
      {kData, 3, {kAttributes}, kStorageProperty},
      {kList, 25, {kSeeBody, kAttributes, kAttributes}, "f04075b5_52c_4163d934_28a"},
      {kData, 25, {kSeeBody}, "Cont_f04075b5_52c_4163d934_28a"},
      {kData, 25, {kSeeBody}, kStorageProperty},
      {kData, 3, {kSeeBody}, kPropertySets},
      {kList, 29, {kBRepMode, kSeeBody, kSeeBody}, "f04075b5_52c_4163d934_28c"},
      {kData, 29, {kBRepMode}, "Cont_f04075b5_52c_4163d934_28c"},
      {kData, 3, {kBRepMode}, kStorageProperty},
      {kList, 32, {kBRepMode}, "f04075b5_52c_4163d935_310"},
      {kData, 32, {kBRepMode}, "Cont_f04075b5_52c_4163d935_310"},
      {kData, 3, {kBRepMode}, kStorageProperty},
      {kList, 35, {kVisualisation, kBRepMode, kBRepMode}, cgr},
      {kData, 35, {kVisualisation}, cgrData},
      {kData, 3, {kVisualisation}, kStorageProperty},
  };
  const auto add = [&](std::initializer_list<DirectoryRow> more) { rows.insert(rows.end(), more); };

  if (content.selectionSets) add({{kData, 3, {kSelectionSets}, "Cont_7274ec3a_ee0_4aaddbc8_40c"}});
  std::uint32_t link = 38;  // of the first of these containers
  if (content.materials) {
    add({{kList, link, {kMaterials}, "0_1220_46012467_138e"},
         {kData, link, {kMaterials}, "Cont_0_1220_46012467_138e"},
         {kData, link, {kMaterials}, kStorageProperty},
         {kData, 3, {kMaterials}, kPropertySets}});
    link = 42;
  }
  if (content.partNamedViews) {
    add({{kList, link, {kNamedViews}, "22586154_96c_46d255ec_5ff"},
         {kData, link, {kNamedViews}, "Cont_22586154_96c_46d255ec_5ff"},
         {kData, link, {kNamedViews}, kStorageProperty},
         {kData, 3, {kNamedViews}, kPropertySets}});
    link = 42;
  }
  if (content.defaultCamera) {
    add({{kList, link, {kDefaultView}, "22586154_96c_46d255ec_5ee"},
         {kData, link, {kDefaultView}, "Cont_22586154_96c_46d255ec_5ee"},
         {kData, link, {kDefaultView}, kStorageProperty},
         {kData, 3, {kDefaultView}, kPropertySets}});
    link = 42;
  }
  if (content.annotations) {
    add({{kList, link, {kAnnotations, kAnnotationsStart, kAnnotationsStart}, "ad82fa52_550_4435e9a9_949"},
         {kData, link, {kAnnotations}, "Cont_ad82fa52_550_4435e9a9_949"},
         {kData, link, {kAnnotations}, kStorageProperty},
         {kData, link, {kAnnotations}, kPropertySets},
         {kData, link, {kAnnotations}, "Cont_ad82fa52_550_4435e9a9_94c"},
         {kData, link, {kAnnotations}, "Cont_ad82fa52_550_4435e9a9_94f"},
         {kData, link, {kAnnotations}, "Cont_ad82fa52_550_4435e9a9_951"},
         {kData, link, {kAnnotations}, "Cont_ad82fa52_550_4435e9a9_953"},
         {kData, link, {kAnnotations}, "Cont_ad82fa52_550_4435e9a9_955"}});
  }
  add({{kData, 3, {kVisualisation}, kStorageProperty},
       {kData, 3, {kEnd, kVisualisation, kVisualisation}, kDocumentProperty},
       {kData, 2, {kEnd}, kPropertySets},
       {kData, 2, {kEnd}, kStorageProperty}});
  if (!preview.empty()) add({{kData, 2, {kPreview}, norvlumo::kPreviewStream}});

  norvlumo::AppendDirectory(output, rows, {Distance(content), release < kR17});
  return 0;
}
