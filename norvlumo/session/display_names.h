// The names that a document shows of its features, or of its views.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "norvlumo/records/spec_dictionary.h"

namespace norvlumo {

class DisplayNames {
public:
  void Add(std::string_view name) { names_.Add(name); }
  bool Contains(std::string_view name) const { return names_.Find(name) >= 0; }

  // Adds a host's name and gives it back; from its second use on with a number: "Rib", "Rib_2", "Rib_3".
  std::string Take(std::string name) {
    const int known = names_.Find(name);
    if (known >= 0) {
      int& uses = uses_.try_emplace(known, 1).first->second;
      const std::string first = name + "_";
      do name = first + std::to_string(++uses);
      while (Contains(name));
    }
    Add(name);
    return name;
  }

private:
  NumberTable names_{0};
  std::map<int, int> uses_;  // of those that were repeated, by their numbers
};

}  // namespace norvlumo
