// What a random host says, calls and finds. It tells each at once to the process that started it, so that a
// crash leaves all that went before.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "tests/memory/value.h"

namespace norvlumo::memory {

// A thing that a host says or leaves out, by its place in the host's program: "7", or "7.colour" within it.
using Saying = std::string;

struct Difference {
  std::string question;  // the same for all hosts that meet it
  std::string answer;

  friend bool operator==(const Difference&, const Difference&) = default;
};

struct Story {
  std::vector<Saying> sayings;
  std::vector<std::string> calls;
  std::vector<Difference> differences;
};

class StoryTeller {
public:
  // With a list, the host says nothing else.
  StoryTeller(int pipe, std::optional<std::set<Saying>> only) : pipe_(pipe), only_(std::move(only)) {}

  bool Says(const Saying& saying) {
    if (only_ && !only_->contains(saying)) return false;
    Tell('S', saying);
    return true;
  }
  // Gives the result. One that refuses what the model takes for right is a difference.
  int Call(const std::string& what, int result) {
    Tell('C', Text(what, " -> ", result));
    if (result < 0) Differ("call refused with " + std::to_string(result), what);
    return result;
  }
  // Of a call that the model takes for wrong. It leaves no trace in the document.
  void ExpectRefusal(const std::string& what, int result) {
    Tell('C', Text(what, " -> ", result));
    if (result >= 0) Differ("call taken that should be refused", what);
  }
  void Note(const std::string& what) { Tell('C', what); }

  // The question names the kind of thing, "where" the one that it is about.
  void Compare(std::string_view question, std::string_view where, const Value& said, const Value& read) {
    if (said == read) return;
    Differ(std::string(question), Text(where, ": said ", said.Text(), ", reads ", read.Text()));
  }
  // Siblings that share a name get numbers behind it.
  void CompareName(std::string_view question, std::string_view where, const std::string& said,
                   const char* read);
  void Differ(const std::string& question, const std::string& answer);

  // Reads what a host has told, to its end.
  static Story Listen(int pipe);

private:
  void Tell(char kind, std::string text);

  int pipe_;
  std::optional<std::set<Saying>> only_;
};

}  // namespace norvlumo::memory
