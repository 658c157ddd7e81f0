// Works out a rule that asks itself about other features, however deep a document nests them, and keeps the
// answers. The rule asks through Ask. Where that has no answer yet it gives the provisional one; the missing
// answers are then worked out, and the rule is run again. In a circle the provisional answer stands.
#pragma once

#include <unordered_map>
#include <vector>

class CKvSpecObject;

namespace norvlumo {

template <typename Answer>
class RecursiveRule {
public:
  explicit RecursiveRule(Answer provisional) : provisional_(provisional) {}

  // The rule is run for this feature even if its answer is known.
  template <typename Rule>
  Answer Solve(const CKvSpecObject* feature, Rule rule) {
    wanted_.clear();
    const Answer atOnce = rule(feature);
    if (!Waits()) return atOnce;

    known_.erase(feature);
    std::vector<const CKvSpecObject*> stack{feature};
    try {
      while (!stack.empty()) {
        Entry& entry = known_.try_emplace(stack.back(), Entry{provisional_, false}).first->second;
        wanted_.clear();
        const Answer answer = entry.isFinal ? entry.answer : rule(stack.back());
        if (Waits()) {
          stack.insert(stack.end(), wanted_.rbegin(), wanted_.rend());
        } else {
          entry = {answer, true};
          stack.pop_back();
        }
      }
    } catch (...) {
      std::erase_if(known_, [](const auto& entry) { return !entry.second.isFinal; });
      throw;
    }
    return known_.at(feature).answer;
  }

  Answer Ask(const CKvSpecObject* feature) {
    if (const auto known = known_.find(feature); known != known_.end()) return known->second.answer;
    wanted_.push_back(feature);
    return provisional_;
  }
  // This run of the rule has got a provisional answer, and its own will be dropped.
  bool Waits() const { return !wanted_.empty(); }

private:
  struct Entry {
    Answer answer;
    bool isFinal;
  };

  Answer provisional_;
  std::unordered_map<const CKvSpecObject*, Entry> known_;
  std::vector<const CKvSpecObject*> wanted_;
};

}  // namespace norvlumo
