// Random hosts that remember what they said, and compare it with what they read back.
//   remember part SECONDS            one after the other, for so long
//   remember part SEED SAYING...     one of them again, with these sayings alone, or "all"; it leaves its
//   documents
// The status is 1 when anything differs.
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <map>
#include <random>
#include <set>
#include <span>
#include <string>

#include "tests/memory/host_process.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::memory {
namespace {

// The kinds that the command line knows. The transparent comparison lets find take the plain
// argument, and the sorted keys give the order in the usage text.
const std::map<std::string, void (*)(Host&), std::less<>> kHosts = {
    {"cgr", RememberCgr},
    {"part", RememberPart},
    {"product", RememberProduct},
};

void Print(const Story& story) {
  for (const std::string& call : story.calls) std::cout << "  " << call << '\n';
  for (const auto& [question, answer] : story.differences) std::cout << question << ": " << answer << '\n';
  std::cout << std::flush;
}

int RunAgain(const Seed& seed, std::span<char*> sayings) {
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("norvlumo_memory_" + std::to_string(seed.number));
  // Documents from an earlier run with the same seed would mix with the new ones, so the folder is
  // emptied first. It is kept afterwards for a look at the documents.
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  // An empty list would silence the host, while no list lets it say everything. That is why "all"
  // drops the list instead of filling it.
  std::optional<std::set<Saying>> only(std::in_place, sayings.begin(), sayings.end());
  if (only->contains("all")) only.reset();
  const Story story = RunHost(seed, folder.string(), only);
  Print(story);
  std::cout << "Its documents are in " << folder.string() << '\n';
  return story.differences.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

// Each kind of difference is told once.
int RunFor(std::chrono::seconds time, const std::string& kind, const char* program) {
  // The questions reported so far, across all seeds of this run.
  std::set<std::string> told;
  Seed seed{kHosts.at(kind), std::random_device()()};
  std::cout << "Hosts from seed " << seed.number << " on" << std::endl;
  int count = 0;
  // The clock is looked at between hosts only, so the last one may overrun the time. Seed and
  // count also advance when the body continues early.
  for (const auto end = std::chrono::steady_clock::now() + time; std::chrono::steady_clock::now() < end;
       ++seed.number, ++count) {
    // The temporary scratch directory lives until the end of this statement, so it is there for as
    // long as the host runs.
    Story story = RunHost(seed, testing::ScratchDirectory().Path());
    std::erase_if(story.differences, [&](const Difference& found) { return told.contains(found.question); });
    if (story.differences.empty()) continue;
    // Only the first new question is marked as told. Others in the same story can still be
    // reported from a later seed.
    told.insert(story.differences.front().question);
    // The reduced story supplies the sayings for the command printed below, which RunAgain
    // understands.
    story = Reduce(seed, std::move(story));
    std::cout << "\nSeed " << seed.number << ":\n";
    Print(story);
    std::cout << "Again: " << program << ' ' << kind << ' ' << seed.number;
    for (const Saying& saying : story.sayings) std::cout << ' ' << saying;
    std::cout << std::endl;
  }
  std::cout << count << " hosts, " << told.size() << " kinds of differences\n";
  return told.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace
}  // namespace norvlumo::memory

int main(int count, char** arguments) {
  using namespace norvlumo::memory;
  // With too few arguments the kind counts as unknown, so arguments[2] is read only when it
  // exists.
  const auto host = count < 3 ? kHosts.end() : kHosts.find(arguments[1]);
  if (host == kHosts.end()) {
    std::cerr << "usage: remember KIND SECONDS | KIND SEED SAYING...\nKINDs:";
    for (const auto& kind : kHosts) std::cerr << ' ' << kind.first;
    std::cerr << '\n';
    return 2;
  }
  // Seconds or seed, depending on whether sayings follow. Text that does not start with a number
  // gives 0.
  const auto number = std::strtoull(arguments[2], nullptr, 10);
  if (count == 3) return RunFor(std::chrono::seconds(number), host->first, arguments[0]);
  // The first three arguments are program, kind and seed; the sayings begin behind them.
  return RunAgain({host->second, number}, std::span(arguments, static_cast<std::size_t>(count)).subspan(3));
}
