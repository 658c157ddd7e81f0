// Files for the tests that load documents.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/v5_file_builder.h"

namespace norvlumo::testing {

class LoaderTest : public ::testing::Test {
protected:
  // An empty part, by the library's writer.
  std::string WritePart(int release) {
    const RunningSession session;
    const std::string path = scratch_.File("written.CATPart");
    KvWPartOpt options;
    options.filePath = path.c_str();
    options.release = static_cast<KvWV5Rx>(release);
    options.bodyProperties = new KvWBodyProp;
    CKvWCATPart* part = nullptr;
    EXPECT_EQ(session.Module().CreateV5CATPart(&options, part), 0);
    EXPECT_EQ(session.Module().CloseV5CATPart(part), 1);
    return path;
  }

  std::string Write(const Bytes& bytes) {
    const std::string path = scratch_.File("composed");
    WriteWholeFile(path, std::string(bytes.begin(), bytes.end()));
    return path;
  }
  std::string Write(const V5FileBuilder& file) { return Write(file.Build()); }

  // Spec streams: a sound one, one that ends in its objects, and one of a version that is not parsed.
  const Bytes& Features() {
    if (features_.empty()) {
      V5ContainerStruct record;
      OpenDocumentContainer(WritePart(4), record);
      const auto product = std::ranges::find(record.containers, "CATProdCont", &ContainerEntry::name);
      features_ = ReadContainerData(*product, record).value();
    }
    return features_;
  }
  Bytes CutFeatures() { return Bytes(Features().begin(), Features().begin() + std::ssize(Features()) / 2); }
  static Bytes OldFeatures() { return ToBytes("SPEC\x8B\x81"); }

  // Lets the segment of the stream with those bytes begin after the file's end.
  static Bytes WithStreamOutside(Bytes file, std::string_view stream) {
    const auto offset = std::ranges::search(file, stream).begin() - file.begin();
    ByteBuffer segment(ByteOrder::kBig);
    segment.U32(static_cast<std::uint32_t>(offset)).U32(static_cast<std::uint32_t>(stream.size()));
    std::ranges::search(file, segment.Bytes())[0] = 0x7F;
    return file;
  }

  ScratchDirectory scratch_;

private:
  Bytes features_;
};

}  // namespace norvlumo::testing
