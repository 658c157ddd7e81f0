/*
 * Carries a host's story through a pipe as lines of text and puts it together again at the other
 * end. Each line starts with a letter for its kind: S for a saying, C for a call, D for a
 * difference. Tell writes this form and Listen parses it, so the two must change together.
 */
#include "tests/memory/story.h"

#include <unistd.h>

#include <algorithm>
#include <array>
#include <sstream>
#include <stdexcept>

namespace norvlumo::memory {

void StoryTeller::Differ(const std::string& question, const std::string& answer) {
  Tell('D', question + '\t' + answer);
}

void StoryTeller::CompareName(std::string_view question, std::string_view where, const std::string& said,
                              const char* read) {
  // A null name is compared as an empty one.
  const std::string_view name = read != nullptr ? read : "";
  // For the said name "Box", "Box_2" is accepted and "Box_a" is not.
  const bool hasNumber =
      name.starts_with(said + '_') && name.find_first_not_of("0123456789", said.size() + 1) == name.npos;
  if (!hasNumber) Compare(question, where, said, name);
}

// One line each, its kind first.
void StoryTeller::Tell(char kind, std::string text) {
  // A newline within the text would look like the end of the message to Listen.
  std::ranges::replace(text, '\n', ' ');
  text = kind + text + '\n';
  for (std::string_view rest = text; !rest.empty();) {
    // A write may take only a part, so the rest is sent until nothing is left.
    const ssize_t written = write(pipe_, rest.data(), rest.size());
    if (written <= 0) throw std::runtime_error("nobody listens");
    rest.remove_prefix(static_cast<std::size_t>(written));
  }
}

Story StoryTeller::Listen(int pipe) {
  std::string told;
  std::array<char, 65536> block;
  // Reads until the pipe ends or fails. Lines are split only afterwards, as one may span two
  // blocks.
  for (ssize_t size; (size = read(pipe, block.data(), block.size())) > 0;) {
    told.append(block.data(), static_cast<std::size_t>(size));
  }
  Story story;
  std::istringstream lines(told);
  for (std::string line; std::getline(lines, line);) {
    const std::string text = line.substr(1);
    if (line[0] == 'S') story.sayings.push_back(text);
    if (line[0] == 'C') story.calls.push_back(text);
    if (line[0] == 'D') {
      // The first tab ends the question, so a question must not contain one itself.
      const std::size_t end = text.find('\t');
      const Difference difference{text.substr(0, end), text.substr(end + 1)};
      // A repeated difference is kept once, at its first place.
      if (std::ranges::find(story.differences, difference) == story.differences.end()) {
        story.differences.push_back(difference);
      }
    }
  }
  return story;
}

}  // namespace norvlumo::memory
