// Display names of a part's named views. A name given a second time gets the number of its repetition.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace norvlumo {

class ViewNames {
public:
  void Add(std::string_view name) { indexes_.emplace(name, next_++); }
  // -1 for a name never added.
  int Find(std::string_view name) const {
    const auto found = indexes_.find(name);
    return found == indexes_.end() ? -1 : found->second;
  }

  // The number of the name's next repetition; -1 when none is stored.
  void SetRepeat(int index, int next) { repeats_[index] = next; }
  int GetRepeat(int index) const {
    const auto found = repeats_.find(index);
    return found == repeats_.end() ? -1 : found->second;
  }

private:
  std::map<std::string, int, std::less<>> indexes_;
  std::map<int, int> repeats_;
  int next_ = 0;
};

}  // namespace norvlumo
