/*
 * Forks a child for one host, reads through a pipe the story that it tells, and adds a crash to
 * the differences when the child ends badly. Reduce repeats such runs with the same seed and ever
 * fewer sayings, and keeps a shorter story only if the first question still differs in it.
 */
#include "tests/memory/host_process.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <exception>
#include <functional>
#include <system_error>

#include "tests/support/scratch_directory.h"

namespace norvlumo::memory {
namespace {

// Of the processor, so that a busy machine stops no host. The slowest take some seconds under the sanitizers.
constexpr rlim_t kSecondsOfAHost = 60;
// A story that takes longer to reduce is told as long as it is then.
constexpr std::chrono::seconds kLongestReduction{60};

[[noreturn]] void BeHost(const Seed& seed, const std::string& folder, StoryTeller story) {
  // The child alone is limited. One that uses up its time is ended by a signal, which RunHost then
  // tells as a crash.
  const rlimit limit{kSecondsOfAHost, kSecondsOfAHost};
  setrlimit(RLIMIT_CPU, &limit);
  try {
    Host host{Choices(seed.number, story), story, folder};
    seed.host(host);
  } catch (const std::exception& exception) {
    // Told as a difference of its own, so the child still ends with status 0 and no crash is added
    // to it.
    story.Differ("exception", exception.what());
  }
  // Skips exit handlers and the flushing of stdio buffers, which are copies of the parent's and
  // would otherwise be written twice.
  _exit(0);
}

}  // namespace

Story RunHost(const Seed& seed, const std::string& folder, const std::optional<std::set<Saying>>& only) {
  std::array<int, 2> ends;
  if (pipe(ends.data()) != 0) throw std::system_error(errno, std::generic_category(), "pipe");
  const pid_t process = fork();
  if (process < 0) throw std::system_error(errno, std::generic_category(), "fork");
  if (process == 0) {
    close(ends[0]);
    if (only) dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
    BeHost(seed, folder, StoryTeller(ends[1], only));
  }
  // While the parent holds a writing end, its reading end never meets the end of the pipe, even
  // after the child is gone.
  close(ends[1]);
  Story story = StoryTeller::Listen(ends[0]);
  close(ends[0]);
  int status = 0;
  // Waits only after reading: a child with more to tell than the pipe holds would block, and
  // neither process would go on.
  waitpid(process, &status, 0);
  if (status != 0) {
    const std::string how =
        WIFSIGNALED(status) ? Text("signal ", WTERMSIG(status)) : Text("status ", WEXITSTATUS(status));
    story.differences.push_back({"crash", "the host ended with " + how});
  }
  return story;
}

// The story must have a difference, since the first one gives the question.
Story Reduce(const Seed& seed, Story story) {
  const std::string question = story.differences.front().question;
  const auto end = std::chrono::steady_clock::now() + kLongestReduction;
  const auto hasTime = [&] { return std::chrono::steady_clock::now() < end; };
  const auto isIt = [&](const Difference& difference) { return difference.question == question; };
  // Without a longer run of sayings first, then without each alone, until none can go.
  for (std::size_t length = story.sayings.size(); length > 0 && hasTime();) {
    // With 8 sayings the runs leave out 8, then 4, 2 and 1 at a time. The first of them tries an
    // empty list, which silences all that can be left out.
    const std::size_t before = story.sayings.size();
    for (std::size_t at = 0; at < story.sayings.size() && hasTime();) {
      const auto first = story.sayings.begin() + static_cast<std::ptrdiff_t>(at);
      const auto last = first + static_cast<std::ptrdiff_t>(std::min(length, story.sayings.size() - at));
      std::set<Saying> rest(story.sayings.begin(), first);
      rest.insert(last, story.sayings.end());
      Story shorter = RunHost(seed, testing::ScratchDirectory().Path(), rest);
      std::erase_if(shorter.differences, std::not_fn(isIt));
      if (shorter.differences.empty()) {
        at += length;
      } else {
        // The position stays, because other sayings have now moved up to it.
        story = std::move(shorter);
      }
    }
    // Passes that leave out single sayings repeat while they still shorten the story, as one that
    // was needed before may have become needless.
    if (length > 1 || story.sayings.size() == before) length /= 2;
  }
  std::erase_if(story.differences, std::not_fn(isIt));
  return story;
}

}  // namespace norvlumo::memory
