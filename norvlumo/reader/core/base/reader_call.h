// Hosts call the operations on files and streams, and so does the reader. No exception may reach a host, but
// the reader must not take a lack of memory for a stream that is missing and go on without it. So only the
// outermost call turns an exception into its failure:
//
//   bool Operation() try {
//     const ReaderCall call;
//     ...
//   } catch (...) {
//     ReaderCall::RethrowInside();
//     return false;
//   }
#pragma once

// Who holds one catches what the operations below it throw.
class ReaderCall {
public:
  ReaderCall() { ++depth_; }
  ~ReaderCall() { --depth_; }
  ReaderCall(const ReaderCall&) = delete;
  ReaderCall& operator=(const ReaderCall&) = delete;

  // In a handler: hands the exception on to the call that this one is part of, if there is one.
  static void RethrowInside() {
    if (depth_ > 0) throw;
  }

  // Work that answers for itself wherever it is called: whatever it throws gives the failure.
  template <typename Result, typename Work>
  static Result Guarded(Result failure, Work&& work) noexcept {
    try {
      const ReaderCall call;
      return work();
    } catch (...) {
      return failure;
    }
  }

private:
  static inline thread_local int depth_ = 0;
};
