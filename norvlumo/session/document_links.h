// The documents that a document refers to: feature catalogs, its material document, linked files. Each link
// is a hex text of the document property stream, and records name it by its number.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace norvlumo {

class DocumentLinks {
public:
  // Every document starts with ten links that have fixed texts.
  static constexpr int kFixedLinks = 10;

  // Appends a link text and gives its number.
  int Add(std::string hexText) {
    texts_.push_back(std::move(hexText));
    return Count() + kFixedLinks;
  }
  int Count() const { return static_cast<int>(texts_.size()); }
  const std::vector<std::string>& Texts() const { return texts_; }

  // Numbers of links by the path that they lead to; -1 when unknown.
  void NotePath(std::string path, int number) { numbersByPath_.emplace(std::move(path), number); }
  int FindPath(std::string_view path) const {
    const auto found = numbersByPath_.find(path);
    return found == numbersByPath_.end() ? -1 : found->second;
  }

private:
  std::vector<std::string> texts_;
  std::map<std::string, int, std::less<>> numbersByPath_;
};

}  // namespace norvlumo
