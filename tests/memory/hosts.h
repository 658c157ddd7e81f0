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
class Speaker {
public:
  Speaker(Document& document, Choices& choices, int fewest, int most)
      : document_(document), choices_(choices), steps_(choices.Number(fewest, most)) {}

  // False when it has said all.
  bool Step() {
    if (id_ == steps_) return false;
    ++id_;
    choices_.Perhaps(std::to_string(id_), 1, [&](Choices& step) { document_.Step(id_, step); });
    return true;
  }

private:
  Document& document_;
  Choices choices_;
  int steps_, id_ = 0;
};

template <typename Document>
void Speak(Document& document, Choices& choices, int fewest, int most) {
  for (Speaker speaker(document, choices, fewest, most); speaker.Step();) continue;
}

void RememberCgr(Host& host);
void RememberPart(Host& host);
void RememberProduct(Host& host);

}  // namespace norvlumo::memory
