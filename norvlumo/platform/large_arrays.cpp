#include "norvlumo/platform/large_arrays.h"

#include <memory>

#ifdef __linux__
#include <sys/mman.h>
#endif

namespace norvlumo::platform {

void PreferLargePages([[maybe_unused]] void* block, [[maybe_unused]] std::size_t size) noexcept {
#ifdef MADV_HUGEPAGE
  constexpr std::size_t kLargePage = 2 << 20;
  // Only those that lie wholly inside: the rest of the heap is the host's.
  if (std::align(kLargePage, kLargePage, block, size))
    madvise(block, size - size % kLargePage, MADV_HUGEPAGE);
#endif
}

void PreparePages([[maybe_unused]] void* block, [[maybe_unused]] std::size_t size) noexcept {
#ifdef MADV_POPULATE_WRITE
  constexpr std::size_t kPiece = 64 << 10;  // whole pages, whatever their size
  if (size >= 4 * kPiece && std::align(kPiece, kPiece, block, size))
    madvise(block, size - size % kPiece, MADV_POPULATE_WRITE);
#endif
}

}  // namespace norvlumo::platform
