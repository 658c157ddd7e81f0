#include "norvlumo/reader/core/base/arena.h"

#include <algorithm>

#include "norvlumo/platform/large_arrays.h"

namespace norvlumo {
namespace {

// The address sanitizer guards the ends of blocks only, so it gets a block for each thing.
#if defined(__SANITIZE_ADDRESS__)
constexpr bool kSharesBlocks = false;
#elif defined(__has_feature)
constexpr bool kSharesBlocks = !__has_feature(address_sanitizer);
#else
constexpr bool kSharesBlocks = true;
#endif

}  // namespace

// Blocks grow with the arena, of which a fifth at most lies idle.
void Arena::AddBlock(std::size_t leastSize) {
  constexpr std::size_t kSmallestBlock = 4096;
  const std::size_t size = kSharesBlocks ? std::max({leastSize, kSmallestBlock, totalSize_ / 4}) : leastSize;
  free_ = blocks_.emplace_back(std::make_unique_for_overwrite<std::byte[]>(size)).get();
  freeSize_ = size;
  totalSize_ += size;
  platform::PreferLargePages(free_, size);
  platform::PreparePages(free_, size);
}

}  // namespace norvlumo
