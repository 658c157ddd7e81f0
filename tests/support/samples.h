// For tests on real documents, which are skipped without them.
//
//   TEST(Samples, ...) {
//     NORVLUMO_NEED_SAMPLES();
//     for (const std::string& path : Samples(".CATPart")) ...
#pragma once

#include <gtest/gtest.h>

#include "tests/support/sample_files.h"

#define NORVLUMO_NEED_SAMPLES()                                      \
  if (norvlumo::testing::SampleFolder().empty())                     \
    GTEST_SKIP() << "NORVLUMO_SAMPLES names no folder of documents"; \
  ASSERT_TRUE(norvlumo::testing::HasSamples()) << "The folder of NORVLUMO_SAMPLES has no documents"
