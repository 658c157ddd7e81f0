// What hosts ask of a file without loading it.
#include <algorithm>

#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/core/container/document_survey.h"

using norvlumo::ByteOrder;
using norvlumo::CheckedCursor;
using norvlumo::kOldestRelease;
using norvlumo::ReadRelease;
using norvlumo::Survey;
using norvlumo::SurveyContainers;

namespace {

// How a property of a set is stored.
enum StoredProperty : std::uint32_t {
  // Types 2 and 4 carry two bytes, which are skipped, type 3 a 32-bit number, and type 14 a 32-bit
  // length with that many characters after it.
  kShortProperty = 2,
  kIntegerProperty = 3,
  kOtherShortProperty = 4,
  kTextProperty = 14
};

// A value stands between two tags alike but for a slash before the second: "<Release>21/<Release>".
std::optional<std::string> TaggedValue(std::string_view text, std::string_view tag) {
  const std::size_t open = text.find(tag);
  if (open == std::string_view::npos) return std::nullopt;
  const std::size_t begin = open + tag.size();
  // In "<Release>21/<Release>" the first tag ends at 9 and the slash stands at 11, which leaves
  // "21". A tag that is never closed gives no value.
  const std::size_t end = text.find("/" + std::string(tag), begin);
  if (end == std::string_view::npos) return std::nullopt;
  return std::string(text.substr(begin, end - begin));
}

// Joins the parts with dots in the order of the list: 5, 21 and 3 give "5.21.3". A part without a
// value is left out with its dot, so a shorter result does not tell which part is absent.
void ReadLastSave(std::string_view text, LastSaveVersion& version) {
  version.buildDate = TaggedValue(text, "<BuildDate>");
  for (const std::string_view tag : {"<Version>", "<Release>", "<ServicePack>"}) {
    const auto value = TaggedValue(text, tag);
    if (!value) continue;
    version.version = version.version ? *version.version + "." + *value : *value;
  }
}

// The property sets, each with its name and its properties. All but one are passed over.
LastSaveVersion ReadPropertySets(std::span<const std::uint8_t> bytes) {
  LastSaveVersion version;
  CheckedCursor sets(bytes);
  // The first byte tells the order of the numbers after it, so it has to be applied before the
  // first count is read.
  sets.SetOrder(sets.Read<std::uint8_t>() == 0 ? ByteOrder::kBig : ByteOrder::kLittle);
  sets.Skip(2);
  const auto readName = [&] { return sets.TakeText(sets.Read<std::uint16_t>()); };
  for (auto count = sets.Read<std::uint32_t>(); count > 0; --count) {
    const std::string_view set = readName();
    // No property count is read for this set; the next set's name is expected right behind it.
    if (set == "CATPreview") continue;
    const bool isSummary = set == "CATSummaryInformation";
    for (auto properties = sets.Read<std::uint32_t>(); properties > 0; --properties) {
      const std::string_view name = readName();
      switch (sets.Read<std::uint32_t>()) {
        case kTextProperty: {
          const std::string_view text = sets.TakeText(sets.Read<std::uint32_t>());
          if (isSummary && name == "LastSaveVersion") ReadLastSave(text, version);
          if (isSummary && name == "MinimalVersionToRead") version.minimalVersion = text;
          break;
        }
        case kIntegerProperty: {
          const auto number = sets.Read<std::int32_t>();
          if (isSummary && name == "OMBDocument_0001") version.number = number;
          break;
        }
        case kShortProperty:
        case kOtherShortProperty:
          sets.Skip(2);
          break;
        // Nothing is skipped for other types, so the next property's name is expected at once.
        default:
          break;
      }
    }
    // Only this set fills the version, so the sets behind it are not read and damage there does
    // not matter.
    if (isSummary) break;
  }
  return version;
}

// The first release stream that holds any bytes decides. A prefix of one byte is enough to pass
// over the empty ones. Without such a stream the release counts as not read.
bool IsReleaseRead(const Survey& survey, const V5ContainerStruct& record) {
  for (std::int32_t stream = 0; stream < GetContainerStreamCount(record); ++stream) {
    if (GetContainerStreamName(stream, record) != survey.ReleaseContainer()) continue;
    if (ReadContainerStreamPrefix(stream, 1, record).empty()) continue;
    return ReadRelease(stream, survey, record) >= kOldestRelease;
  }
  return false;
}

}  // namespace

std::optional<LastSaveVersion> ReadLastSaveVersion(std::string_view path) {
  return ReaderCall::Try([&]() -> std::optional<LastSaveVersion> {
    V5ContainerStruct record;
    const auto keptOpen = OpenContainerFile(path, {}, record);
    if (!keptOpen) return std::nullopt;
    switch (ReadFileHeaderAndDirectory(record)) {
      case DirectoryResult::kCgr:
        // An empty version tells the caller that the file was recognised but has no version to
        // give, unlike nullopt for one that could not be read.
        return LastSaveVersion{};
      case DirectoryResult::kRead:
        break;
      default:
        return std::nullopt;
    }
    if (ReadTableOfContents(record) != ContentsResult::kRead) return std::nullopt;
    return ReadVersionProperty(record);
  });
}

// A record without a property-set stream and one whose stream is empty both give an empty version.
// Nullopt is left for a stream that cannot be read or breaks off inside its sets.
std::optional<LastSaveVersion> ReadVersionProperty(const V5ContainerStruct& record) {
  return ReaderCall::Try([&]() -> std::optional<LastSaveVersion> {
    if (record.propertySetStream < 0) return LastSaveVersion{};
    const auto file = OpenRecordFile(record);
    const BlockStream& stream = record.streams[static_cast<std::size_t>(record.propertySetStream)];
    const auto bytes = file ? ReadStreamSegments(*file, stream) : std::nullopt;
    if (!bytes) return std::nullopt;
    if (bytes->empty()) return LastSaveVersion{};
    try {
      return ReadPropertySets(*bytes);
    } catch (const CKvException&) {
      return std::nullopt;
    }
  });
}

std::optional<std::vector<std::uint8_t>> ReadPreviewStream(std::string_view path) {
  return ReaderCall::Try([&]() -> std::optional<std::vector<std::uint8_t>> {
    constexpr std::size_t kHeadLength = 4;
    V5ContainerStruct record;
    const auto keptOpen = OpenContainerFile(path, {}, record);
    // Only a failure is refused, so a CGR in a container file can give a preview too.
    if (!keptOpen || ReadDocumentTables(record) == OpenResult::kFailed) return std::nullopt;
    for (std::int32_t stream = 0; stream < GetContainerStreamCount(record); ++stream) {
      if (!IsPreviewName(GetContainerStreamName(stream, record))) continue;
      auto bytes = ReadContainerStream(stream, record);
      // A stream with nothing behind its four head bytes is passed over, and the search goes on to
      // the next preview stream.
      if (!bytes || bytes->size() <= kHeadLength) continue;
      bytes->erase(bytes->begin(), bytes->begin() + kHeadLength);
      return bytes;
    }
    return std::nullopt;
  });
}

// The checks go from the file to its kind to its release, and the first that fails names the
// result. The identifier is looked for only after all of them have passed.
MainContainerIdentifier ReadDocumentProperties(std::string_view path) {
  const MainContainerIdentifier notOpened{MainContainerIdentifier::kNotOpened, {}};
  return ReaderCall::Try(notOpened, [&]() -> MainContainerIdentifier {
    V5ContainerStruct record;
    const auto keptOpen = OpenContainerFile(path, {}, record);
    if (!keptOpen || ReadDocumentTables(record) != OpenResult::kOpened) return notOpened;
    const Survey survey = SurveyContainers(record);
    if (survey.shape == ShapeCheck::kMalformed || (!survey.hasPart && !survey.hasProduct)) {
      return {MainContainerIdentifier::kOtherKind, {}};
    }
    try {
      if (!IsReleaseRead(survey, record)) return {MainContainerIdentifier::kReleaseNotRead, {}};
    } catch (const CKvException&) {
      return notOpened;
    }
    MainContainerIdentifier main;
    // A product container goes before a part container when a file has both. With neither, no
    // identifier is filled in.
    for (const std::string_view name : {"CATProdCont", "CATPrtCont"}) {
      const auto container = std::ranges::find(record.containers, name, &ContainerEntry::name);
      if (container == record.containers.end()) continue;
      const auto item = FindDescriptorItem(container->descriptor, DirectoryItem::kIdentifier, record);
      std::ranges::copy(item->data.first(16), main.identifier.emplace().begin());
      break;
    }
    return main;
  });
}
