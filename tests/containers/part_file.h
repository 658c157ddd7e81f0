// A part with fixed identifiers and the containers of any kind of content, which stay without records.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "norvlumo/format/release.h"
#include "norvlumo/part/part_document.h"
#include "tests/support/fixed_identity.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {

class PartFile {
public:
  explicit PartFile(Release release, const ContentFlags& content = {}) : part(path, "") {
    part.release = release;
    part.content = content;
    part.LinkStandardCatalogs();
  }

  void Write() {
    part.BeginWrite();
    EXPECT_EQ(part.WriteAndCloseDocument(), 1);
  }

  FixedIdentity identity;
  ScratchDirectory directory;
  std::string path = directory.File("Part1.CATPart");
  CCatV5Part part;
};

}  // namespace norvlumo::testing
