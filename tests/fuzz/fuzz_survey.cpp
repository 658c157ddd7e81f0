// The survey of a document, as a target for libFuzzer. Most changes to a file as a whole would only break its
// directory, so they go into one of its streams, and keep the length.
//
// The documents in the folder that NORVLUMO_NEIGHBOURS names lie beside it, for its links to find.
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <string>

#include "norvlumo/reader/core/container/container_streams.h"
#include "tests/fuzz/damage.h"
#include "tests/support/scratch_directory.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

const ScratchDirectory& Folder() {
  static const ScratchDirectory folder;
  return folder;
}

std::string AsFile(const std::uint8_t* bytes, std::size_t size) {
  const std::string path = Folder().File("Input of the fuzzer");
  WriteWholeFile(path, {reinterpret_cast<const char*>(bytes), size});
  return path;
}

// A long stream is chosen more often, but not so much that the short ones are never met.
std::vector<StreamSegment> SegmentsToChooseFrom(const std::uint8_t* bytes, std::size_t size) {
  V5ContainerStruct record;
  OpenDocumentContainer(AsFile(bytes, size), record);
  std::vector<StreamSegment> segments;
  for (const BlockStream& stream : record.streams) {
    for (const StreamSegment& segment : stream.segments) {
      if (segment.length <= kDamageWindow || segment.offset + segment.length > size) continue;
      for (std::uint64_t share = 0; share * share * 256 < segment.length; ++share)
        segments.push_back(segment);
    }
  }
  return segments;
}

}  // namespace
}  // namespace norvlumo::testing

using namespace norvlumo::testing;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  const char* neighbours = std::getenv("NORVLUMO_NEIGHBOURS");
  if (neighbours == nullptr) return 0;
  for (const std::filesystem::path document : FindDocuments(neighbours)) {
    std::error_code isThere;
    create_symlink(absolute(document), Folder().File(document.filename().string()), isThere);
  }
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size) {
  SurveyDocument(AsFile(bytes, size));
  return 0;
}

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* bytes, std::size_t size, std::size_t mostSize,
                                               unsigned seed) {
  const std::vector<StreamSegment> segments = SegmentsToChooseFrom(bytes, size);
  std::minstd_rand random(seed);
  if (segments.empty() || random() % 32 == 0) return LLVMFuzzerMutate(bytes, size, mostSize);
  const StreamSegment& segment = segments[random() % segments.size()];
  Damage({bytes + segment.offset, segment.length}, random);
  return size;
}
