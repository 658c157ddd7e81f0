// A document whose journal is on, and what its last entry holds.
#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <string>
#include <string_view>

#include "norvlumo/session/document.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {

inline constexpr KvWVector kOrigin{0, 0, 0};
inline constexpr KvWVector kX{1, 0, 0};
inline constexpr KvWVector kY{0, 1, 0};
inline constexpr KvWVector kZ{0, 0, 1};

// Shortens expected texts: 2~ is 2.0000000000000000.
inline std::string Reals(std::string_view text) {
  std::string whole;
  for (const char letter : text) {
    if (letter == '~') {
      whole += ".0000000000000000";
    } else {
      whole += letter;
    }
  }
  return whole;
}

class JournalTest : public ::testing::Test {
protected:
  JournalTest() {
    EXPECT_EQ(document.OpenJournal(document, folder.File("log.xml").c_str(), nullptr), 0);
    NewText();
  }

  // What was written since the last call is one entry: first text, line feed, second text.
  void ExpectEntry(std::string_view type, int id, std::string_view texts) {
    const std::string number = std::to_string(++entries_);
    EXPECT_EQ(NewText(), "<Entity" + number + " Type = \"" + std::string(type) + "\">\n<EID>" +
                             std::to_string(id) + "</EID>\n" + Reals(texts) + " \n</Entity" + number + ">");
  }

  std::string NewText() {
    std::fflush(nullptr);
    const std::string journal = ReadWholeFile(folder.File("log.xml"));
    const std::string text = journal.substr(read_);
    read_ = journal.size();
    return text;
  }

  ScratchDirectory folder;
  CCatiaV5File document;

private:
  std::size_t read_ = 0;
  int entries_ = 0;
};

}  // namespace norvlumo::testing
