// The survey of a document, as a target for libFuzzer. Most changes to a file as a whole would only break its
// directory, so they go into one of its streams, and keep the length.
#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <random>
#include <string>

#include "norvlumo/reader/core/container/container_streams.h"
#include "tests/support/scratch_directory.h"
#include "tests/survey/survey.h"

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* bytes, std::size_t size, std::size_t mostSize);

namespace {

std::string AsFile(const std::uint8_t* bytes, std::size_t size) {
  static const norvlumo::testing::ScratchDirectory folder;
  const std::string path = folder.File("Document.CATPart");
  norvlumo::testing::WriteWholeFile(path, {reinterpret_cast<const char*>(bytes), size});
  return path;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size) {
  norvlumo::testing::SurveyDocument(AsFile(bytes, size));
  return 0;
}

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* bytes, std::size_t size, std::size_t mostSize,
                                               unsigned seed) {
  constexpr std::size_t kLeastStream = 512;  // the smaller ones only describe their neighbours
  constexpr std::size_t kWindow = 32;

  V5ContainerStruct record;
  OpenDocumentContainer(AsFile(bytes, size), record);
  std::vector<StreamSegment> segments;
  for (const BlockStream& stream : record.streams) {
    for (const StreamSegment& segment : stream.segments) {
      if (segment.length >= kLeastStream && segment.offset + segment.length <= size)
        segments.push_back(segment);
    }
  }
  std::minstd_rand random(seed);
  if (segments.empty() || random() % 32 == 0) return LLVMFuzzerMutate(bytes, size, mostSize);

  // Several places at once: a run costs as much with one, and most bytes are numbers that nothing depends on.
  const StreamSegment& segment = segments[random() % segments.size()];
  for (std::size_t places = 1 + random() % 4; places > 0; --places) {
    LLVMFuzzerMutate(bytes + segment.offset + random() % (segment.length - kWindow), kWindow, kWindow);
  }
  return size;
}
