// What every kind of file has: probe, preview, properties, streams, links, the drafting standard.
#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

void AskProbe(const DocumentProbe& probe, Report& report) {
  constexpr const char* kKinds[] = {"part", "product", "cgr", "drawing", "part", "material"};
  // The result is an index into the kinds, where both 0 and 4 give "part". A result below 0 or
  // above 5 sets no kind.
  if (probe.result >= 0 && probe.result < std::ssize(kKinds)) report.Set("kind", kKinds[probe.result]);
  if (probe.release > 0) report.Set("release", probe.release);
}

void AskEveryStream(const V5ContainerStruct& record) {
  for (std::int32_t stream = 0; stream < GetContainerStreamCount(record); ++stream) {
    GetContainerStreamName(stream, record);
    for (const std::int32_t entry : GetStreamLinks(stream, record))
      GetContainerDescriptorItems(entry, record);
  }
}

// Tries the ids 0 to 31 without asking how many links exist, and counts those with a name. Whether
// a path was found does not affect the count.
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

void AskContainer(const std::string& path, WholeDocument& document, Report& report) {
  // A figure of zero is left out, so a missing key in the report means none.
  const auto count = [&](std::string_view key, std::size_t number) {
    if (number > 0) report.Set(key, number);
  };
  AskProbe(document.GetProbe(), report);
  // A document that is not whole is reported, yet the questions below are still put to what could
  // be read.
  if (!document.IsWhole()) report.Problem(document.GetFailure());

  // These four calls work from the path and not from the document already loaded; only the
  // preview's size is kept.
  ProbeDocumentFile(path.c_str());
  if (const auto preview = GetPreviewFile(path.c_str())) count("previewBytes", preview->size());
  GetLastSaveVersionFile(path.c_str());
  GetDocumentPropertiesFile(path.c_str());

  AskEveryStream(document.GetRecord());
  count("links", FollowLinks(document.GetDocProp()));
  count("entities", document.GetRecord().entities.size());
  // Without a standard block, the layers, filters and current filter are not asked for.
  if (const auto& standard = document.GetStdBlock()) {
    count("layers", standard->GetLayers().size());
    count("filters", standard->GetFilters().size());
    Touch(standard->GetFilterDefinition(standard->GetCurrentFilterIndex()));
  }
}

}  // namespace norvlumo::testing
