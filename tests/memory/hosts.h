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

void RememberCgr(Host& host);
void RememberPart(Host& host);
void RememberProduct(Host& host);

}  // namespace norvlumo::memory
