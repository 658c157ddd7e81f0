#include "norvlumo/module/closing_order.h"

#include <algorithm>
#include <list>
#include <set>
#include <string>

#include "norvlumo/platform/files.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/session/session_state.h"

namespace norvlumo {
namespace {

struct OpenProduct {
  int id;
  CCatV5Product& document;
  std::string file;  // these are known by their identities
  std::set<std::string> contents = {};
};

// The open products in a product. What these hold is told by themselves, not by their files, which will be
// others.
std::set<std::string> FindContents(const OpenProduct& product, const std::list<OpenProduct>& open) {
  std::set<std::string> contents, known;
  std::vector<const ExistingFile*> pending;
  const auto meet = [&](const std::string& path) {
    if (FindComponentKind(path) != ComponentKind::kProduct || !known.insert(path).second) return;
    std::string file = platform::FileIdentity(path);
    if (std::ranges::count(open, file, &OpenProduct::file) != 0) {
      contents.insert(std::move(file));
    } else if (const auto* closed = product.document.existingFiles.Find(path, ComponentKind::kProduct)) {
      pending.push_back(closed);
    }
  };
  for (const Component& component : product.document.components) {
    if (component.file != nullptr) meet(component.file->path);
  }
  while (!pending.empty()) {
    const ExistingFile& file = *pending.back();
    pending.pop_back();
    for (const ExistingInstance& instance : file.instances) meet(instance.linkedPath);
  }
  return contents;
}

}  // namespace

std::vector<int> OrderProducts() {
  const auto productOf = [](const auto& entry) {
    return dynamic_cast<CCatV5Product*>(entry.second.owned.get());
  };
  std::vector<int> order;
  if (std::ranges::count_if(g_mapDocuments, productOf) < 2) return order;

  std::list<OpenProduct> open;
  for (const auto& entry : g_mapDocuments) {
    if (CCatV5Product* product = productOf(entry))
      open.push_front({entry.first, *product, platform::FileIdentity(product->output.Path())});
  }
  for (OpenProduct& product : open) product.contents = FindContents(product, open);
  while (!open.empty()) {
    auto next = std::ranges::find_if(open, [&](const OpenProduct& one) {
      return std::ranges::none_of(open, [&](const OpenProduct& other) {
        return &other != &one && one.contents.contains(other.file);
      });
    });
    if (next == open.end()) next = open.begin();  // they contain each other
    order.push_back(next->id);
    open.erase(next);
  }
  return order;
}

}  // namespace norvlumo
