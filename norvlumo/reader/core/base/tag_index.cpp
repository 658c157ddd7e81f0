#include "norvlumo/reader/core/base/tag_index.h"

#include <cassert>
#include <numeric>

namespace norvlumo {

void TagIndex::Sort() {
  assert(buckets_.empty());  // only once
  constexpr std::size_t kFew = 16;
  if (entries_.size() <= kFew) {
    std::ranges::sort(entries_);
    return;
  }
  const auto [least, greatest] = std::ranges::minmax(entries_, {}, &Entry::tag);
  leastTag_ = least.tag;
  while (BucketOf(greatest.tag) > entries_.size() / 2) ++bucketBits_;

  buckets_.resize(BucketOf(greatest.tag) + 2);
  for (const Entry& entry : entries_) ++buckets_[BucketOf(entry.tag)];
  if (std::ranges::is_sorted(entries_)) {
    std::exclusive_scan(buckets_.begin(), buckets_.end(), buckets_.begin(), std::uint32_t{0});
    return;
  }
  // The ends of the buckets, which move to their beginnings as they are filled from the end.
  std::partial_sum(buckets_.begin(), buckets_.end(), buckets_.begin());
  std::vector<Entry> sorted(entries_.size());
  for (auto entry = entries_.rbegin(); entry != entries_.rend(); ++entry)
    sorted[--buckets_[BucketOf(entry->tag)]] = *entry;
  entries_ = std::move(sorted);
  for (std::size_t bucket = 0; bucket + 1 < buckets_.size(); ++bucket) {
    const std::span entries(entries_.data() + buckets_[bucket], entries_.data() + buckets_[bucket + 1]);
    if (!std::ranges::is_sorted(entries)) std::ranges::sort(entries);
  }
}

}  // namespace norvlumo
