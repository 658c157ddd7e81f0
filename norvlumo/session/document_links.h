// The documents that a document refers to: feature catalogs, its material document, linked files. Each link
// is a hex text of the document property stream, and records name it by its number.
#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace norvlumo {

// Catalogs that define the types of features which not every document holds.
enum class FeatureCatalog { kDrafting, kAxisSystem, kCloudEditor, kBrepAccess, kMaterial, kShaders };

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

  // Links a catalog by its texts, unless it is linked already, and gives the number of the last one.
  int AddCatalog(FeatureCatalog catalog, std::initializer_list<std::string_view> hexTexts) {
    if (const int known = FindCatalog(catalog); known >= 0) return known;
    for (const std::string_view hexText : hexTexts) Add(std::string(hexText));
    catalogs_.emplace_back(catalog, Count() + kFixedLinks);
    return catalogs_.back().second;
  }
  // -1 for a catalog that is not linked.
  int FindCatalog(FeatureCatalog catalog) const {
    for (const auto& [linked, number] : catalogs_) {
      if (linked == catalog) return number;
    }
    return -1;
  }
  // With their numbers, in the order in which they were linked.
  const std::vector<std::pair<FeatureCatalog, int>>& Catalogs() const { return catalogs_; }

  // Numbers of links by the path that they lead to; -1 when unknown.
  void NotePath(std::string path, int number) { numbersByPath_.emplace(std::move(path), number); }
  int FindPath(std::string_view path) const {
    const auto found = numbersByPath_.find(path);
    return found == numbersByPath_.end() ? -1 : found->second;
  }

private:
  std::vector<std::string> texts_;
  std::vector<std::pair<FeatureCatalog, int>> catalogs_;
  std::map<std::string, int, std::less<>> numbersByPath_;
};

}  // namespace norvlumo
