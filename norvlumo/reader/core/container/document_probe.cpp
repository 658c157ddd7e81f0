/*
 * Finds out the kind, release, service pack and byte order of a file from a few of its fields.
 * ProbeDocument tries the flat CGR layout first and then the container file, where a document goes
 * to ProbeContainers and a CGR to ProbeContainedCgr. They fill one DocumentProbe, whose result is
 * either a document kind or a code for why the file is not read. A CKvException from the container
 * steps ends as kOtherFormat. ProbeCgrFile runs the flat test alone, and
 * GetDocumentKindByExtension looks at nothing but the path.
 */
#include "norvlumo/reader/core/container/document_probe.h"

#include <algorithm>
#include <array>

#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/document_survey.h"

using norvlumo::ByteOrder;
using norvlumo::CheckedCursor;
using norvlumo::kLatestRelease;
using norvlumo::kOldestRelease;
using norvlumo::kTooNew;
using norvlumo::kUndetermined;
using norvlumo::kUnknownRelease;
using norvlumo::LeadingNumber;
using norvlumo::ReadRelease;
using namespace norvlumo::releases;
using norvlumo::Survey;
using norvlumo::SurveyContainers;
using norvlumo::TextOf;

namespace {

// Of CGR: flat files from the first to the last, in a container file from there on.
constexpr Release kFirstFlatCgr = kR6;
// Flat files of R6 to R9 are recognised but reported as not read; R10 and R11 are accepted.
constexpr Release kFirstFlatCgrRead = kR10;
constexpr Release kLastFlatCgr = kR11;
// Contained CGRs are accepted from R12 up to this release; a later one counts as too new.
constexpr Release kLastContainedCgr = kR19;
// The stream "Project" grows with the releases: from V5R32 on it has as many bytes, or more.
constexpr std::int32_t kNewestProject = 355;

// What the property sets say about releases.
struct VersionHints {
  // Set only by a version from R8 to the latest known release.
  Release minimumRelease{};
  std::int32_t servicePack = -1;
};

// Containers have property sets too, so a document has several streams of that name. Each adds what it knows.
void ReadVersionHints(std::int32_t stream, const V5ContainerStruct& record, VersionHints& hints) {
  const auto bytes = ReadContainerStream(stream, record);
  // The first set's name begins behind the order byte, two skipped bytes, the 32-bit set count and
  // the 16-bit length of the name: 1 + 2 + 4 + 2 = 9.
  constexpr std::size_t kFirstSet = 9;
  if (!bytes || bytes->size() < kFirstSet) return;
  const std::string_view text = TextOf(*bytes);
  const std::string_view firstSet = text.substr(kFirstSet);
  const bool isSummary = firstSet.starts_with("CATSummaryInformation");
  if (!isSummary && !firstSet.starts_with("CATContainerLinksUpdateInformation") &&
      !firstSet.starts_with("CATPreview")) {
    return;
  }
  constexpr std::string_view kMinimalVersion = "MinimalVersionToRead";
  if (const std::size_t name = text.find(kMinimalVersion); name != std::string_view::npos) {
    CheckedCursor property(*bytes, record.order);
    // The 4 passes the 32-bit type of the property, which stands between its name and the length
    // of its text.
    property.Seek(name + kMinimalVersion.size() + 4);
    const std::string_view value = property.TakeText(property.Read<std::uint32_t>());
    // "CATIAV5R21" or "CATIAV5R9"
    const Release release{value.size() == 10 || value.size() == 9 ? LeadingNumber(value.substr(8)) : 0};
    // "CATIAV5R21" has its number from character 8 on, which gives 21. A text of another length
    // gives 0, which fails this test and leaves the hint unchanged.
    if (release >= kR8 && release <= kLatestRelease) hints.minimumRelease = release;
  }
  constexpr std::string_view kServicePack = "ServicePack>";
  // Looked for in a summary set alone. The first match is the opening tag, so the number stands
  // right behind it.
  if (const std::size_t tag = text.find(kServicePack); isSummary && tag != std::string_view::npos) {
    hints.servicePack = LeadingNumber(text.substr(tag + kServicePack.size()));
  }
}

// Throws a CKvException when a field that must be there is cut.
void ProbeContainers(const V5ContainerStruct& record, DocumentProbe& probe) {
  const Survey survey = SurveyContainers(record);
  const DocumentKind kind = survey.Kind();
  VersionHints hints;
  bool hasNewestProject = false;
  // A pass of its own, because the release below depends on the size of "Project", which may come
  // after the release stream.
  for (std::int32_t stream = 0; stream < GetContainerStreamCount(record); ++stream) {
    const std::string name = GetContainerStreamName(stream, record);
    if (name == "Project" && GetContainerStreamSize(stream, record) >= kNewestProject)
      hasNewestProject = true;
    if (name == "_CATPropertySets") ReadVersionHints(stream, record, hints);
  }
  for (std::int32_t stream = 0; stream < GetContainerStreamCount(record); ++stream) {
    if (GetContainerStreamName(stream, record) != survey.ReleaseContainer()) continue;
    const Release told = ReadRelease(stream, survey, record);
    // An unknown release counts as too new only for a document with a part and a "Project" stream
    // of at least 355 bytes.
    const bool isTooNew = told == kUnknownRelease && survey.hasPart && hasNewestProject;
    probe.release = Number(isTooNew ? kTooNew : told);
  }
  probe.servicePack = hints.servicePack;
  // A wrong extension is only noted; the kind in the result still comes from the containers.
  if (GetDocumentKindByExtension(record.path) != kind) probe.extensionStatus = -1;
  // Taken before the next line replaces an undetermined release, so the tests below see the value
  // as it was read.
  const Release release{probe.release};
  if (release == kUndetermined) probe.release = Number(kUnknownRelease);
  if (release < kOldestRelease) {
    probe.result = DocumentProbe::kReleaseNotRead;
    return;
  }
  // The property sets can raise the release but not lower it: R10 beside a minimum of R19 becomes
  // R19.
  if (release >= kR8) probe.release = Number(std::max(release, hints.minimumRelease));
  probe.result = static_cast<std::int32_t>(kind);
}

// A CGR that a container file holds. Throws a CKvException when its description is cut.
void ProbeContainedCgr(const V5ContainerStruct& record, DocumentProbe& probe) {
  // Stands unless a description says otherwise, so a file without a usable "Describe" stream is
  // still reported as a CGR.
  probe.result = static_cast<std::int32_t>(DocumentKind::kCgr);
  for (std::int32_t stream = 0; stream < GetContainerStreamCount(record); ++stream) {
    if (GetContainerStreamName(stream, record) != "Describe") continue;
    const auto bytes = ReadContainerStream(stream, record).value_or(std::vector<std::uint8_t>{});
    // Nine bytes are just enough for the second place of the version, four bytes from offset 5.
    if (bytes.size() != 9 && bytes.size() != 24) continue;
    if (bytes[0] < 2) probe.byteOrder = bytes[0];
    CheckedCursor description(bytes, probe.byteOrder == 0 ? ByteOrder::kBig : ByteOrder::kLittle);
    auto version = description.Peek<std::uint32_t>(1);
    if (version == 0) version = description.Peek<std::uint32_t>(5);
    // The two digits above the last two are the release: 1101905 / 100 is 11019, and its remainder
    // by 100 is 19.
    const Release release{static_cast<int>(version / 100 % 100)};
    if (release <= kLastFlatCgr) {
      probe.result = DocumentProbe::kOtherFormat;
      return;
    }
    if (release <= kLastContainedCgr) {
      probe.release = Number(release);
      break;
    }
    // The loop goes on from here, so a later description with a release up to R19 still replaces
    // this value.
    probe.release = Number(kTooNew);
  }
  if (Release{probe.release} == kTooNew) probe.result = DocumentProbe::kReleaseNotRead;
}

// The first byte tells the order, 0 for big-endian and 1 for little-endian, and the version fills
// bytes 101 to 104. It must lie from 1000000 to 1199999, which keeps most other files out; 1101005
// passes and gives release 10.
std::optional<CgrProbe> ProbeFlatCgr(const RecordFile& file) {
  std::array<std::uint8_t, 105> head;
  if (!file.ReadAt(0, head) || head[0] > 1) return std::nullopt;
  const auto version = norvlumo::LoadNumber<std::uint32_t>(
      head.data() + 101, head[0] == 0 ? ByteOrder::kBig : ByteOrder::kLittle);
  if (version / 100000 != 10 && version / 100000 != 11) return std::nullopt;
  return CgrProbe{static_cast<std::int32_t>(version / 100 % 100), head[0]};
}

}  // namespace

DocumentProbe ProbeDocument(std::string_view path) {
  return ReaderCall::Try([&] {
    V5ContainerStruct record;
    const auto keptOpen = OpenContainerFile(path, {}, record);
    // The result of the opening is not tested here, since this call opens the record's file itself
    // and reports kNotOpened when that fails.
    return ProbeDocument(record);
  });
}

DocumentProbe ProbeDocument(V5ContainerStruct& record) {
  return ReaderCall::Try([&] {
    DocumentProbe probe;
    const auto file = OpenRecordFile(record);
    if (!file) {
      probe.result = DocumentProbe::kNotOpened;
      return probe;
    }
    // A version outside R6 to R11 is not taken as a flat CGR, and the file goes on to the
    // container tests.
    if (const auto cgr = ProbeFlatCgr(*file);
        cgr && Release{cgr->release} >= kFirstFlatCgr && Release{cgr->release} <= kLastFlatCgr) {
      probe.release = cgr->release;
      probe.byteOrder = cgr->byteOrder;
      probe.result = Release{cgr->release} < kFirstFlatCgrRead
                         ? DocumentProbe::kReleaseNotRead
                         : static_cast<std::int32_t>(DocumentKind::kCgr);
      return probe;
    }
    if (ReadContainerFileVersion(*file) == 0) return probe;
    try {
      switch (ReadDocumentTables(record)) {
        case OpenResult::kOpened:
          ProbeContainers(record, probe);
          break;
        case OpenResult::kCgr:
          ProbeContainedCgr(record, probe);
          break;
        case OpenResult::kFailed:
          break;
      }
    } catch (const CKvException&) {
      probe.result = DocumentProbe::kOtherFormat;
    }
    return probe;
  });
}

// Unlike ProbeDocument this gives the release as it stands, without a check of its range. Nullopt
// means that the file could not be opened or is not a flat CGR.
std::optional<CgrProbe> ProbeCgrFile(std::string_view path) {
  return ReaderCall::Try([&] {
    V5ContainerStruct record;
    const auto file = OpenContainerFile(path, {}, record);
    return file ? ProbeFlatCgr(*file) : std::nullopt;
  });
}

DocumentKind GetDocumentKindByExtension(std::string_view path) {
  constexpr std::pair<std::string_view, DocumentKind> kKinds[] = {
      {".CATPart", DocumentKind::kPart},   {".CATProduct", DocumentKind::kProduct},
      {".model", DocumentKind::kCgr},      {".CATDrawing", DocumentKind::kDrawing},
      {".CATShape", DocumentKind::kShape}, {".CATMaterial", DocumentKind::kMaterial}};
  // The last dot may belong to a folder: "v1.2/part" gives ".2/part", which matches no extension
  // and so ends as unknown.
  const std::size_t dot = path.rfind('.');
  if (dot == std::string_view::npos) return DocumentKind::kUnknown;
  for (const auto& [extension, kind] : kKinds) {
    if (EqualIgnoringCase(path.substr(dot), extension)) return kind;
  }
  return DocumentKind::kUnknown;
}
