// The random hosts. Each writes documents into an empty folder, in a process of its own, reads them back and
// tells what differs from what it said.
#pragma once

#include <string>

#include "norvlumo/norvlumo.h"
#include "tests/memory/choices.h"
#include "tests/memory/story.h"

namespace norvlumo::memory {

struct Host {
  Choices choices;
  StoryTeller& story;
  std::string folder;

  static CCatV5Module& Module() { return *CCatiaV5Session::GetSessionObject(); }
};

// Lets a document say something in some steps, each of which can be left out.
template <typename Document>
void Speak(Document& document, Choices& choices, int fewest, int most) {
  const int steps = choices.Number(fewest, most);
  for (int id = 1; id <= steps; ++id)
    choices.Perhaps(std::to_string(id), 1, [&](Choices& step) { document.Step(id, step); });
}

void RememberCgr(Host& host);
void RememberPart(Host& host);
void RememberProduct(Host& host);

}  // namespace norvlumo::memory
