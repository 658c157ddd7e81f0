// Hosts call the operations on files and streams, and so does the reader. No exception may reach a host, but
// the reader must not take a lack of memory for a stream that is missing and go on without it. So only the
// outermost call turns an exception into its failure:
//
//   bool Operation() {
//     return ReaderCall::Try([&] { ... });
//   }
#pragma once

#include <type_traits>

class ReaderCall {
public:
  ReaderCall(const ReaderCall&) = delete;
  ReaderCall& operator=(const ReaderCall&) = delete;

  // What the work gives. When it throws, the outermost call gives the failure, and each inside another hands
  // the exception on to that one.
  template <typename Result, typename Work>
  static Result Try(Result failure, Work&& work) {
    try {
      const ReaderCall call;
      return work();
    } catch (...) {
      if (depth_ > 0) throw;
      return failure;
    }
  }
  // The failure is the empty result.
  template <typename Work>
  static auto Try(Work&& work) {
    return Try(std::invoke_result_t<Work&>(), work);
  }

  // For work that has no failure to give, or a handler of its own around it: the calls inside hand on what
  // they throw, and it gets out of this one, too.
  template <typename Work>
  static auto LetThrow(Work&& work) {
    const ReaderCall call;
    return work();
  }

  // For a failure that says itself that something went wrong, so that nobody takes it for "nothing there":
  // whatever the work throws gives it, also inside another call, and nothing gets out.
  template <typename Result, typename Work>
  static Result Guarded(Result failure, Work&& work) noexcept {
    try {
      return LetThrow(work);
    } catch (...) {
      return failure;
    }
  }

private:
  ReaderCall() { ++depth_; }
  ~ReaderCall() { --depth_; }

  static inline thread_local int depth_ = 0;
};
