// Prints the tree of a product, the linked documents that were not read, and its constraints.
//
//   list_product FILE [SEARCH_FOLDER...]
#include <cstdio>
#include <cstdlib>
#include <set>
#include <string>
#include <vector>

#include "norvlumo/reader.h"
#include "output.h"
#include "printable.h"

namespace {

// An assembly has at most 100 levels. What stands below a missing product has no file to be looked for.
void PrintTree(const CKvProduct& node, int level, std::set<std::string>& missing,
               bool isBelowMissing = false) {
  constexpr const char* kKinds[] = {"other", "product", "component", "part"};
  std::int32_t linkStatus = 0;
  const char* path = node.GetDocumentPath(linkStatus);
  if (linkStatus != 0 && !isBelowMissing) missing.insert(path);
  const char* name = level == 0 ? node.GetPartNumber() : node.GetInstanceName();
  const KvPlacement position = node.GetPosition();
  std::printf("%*s%s (%s) at %g %g %g", 2 * level, "", Printable(name == nullptr ? "" : name).c_str(),
              kKinds[node.GetDocumentKind()], position[9], position[10], position[11]);
  if (KvRgb color; node.GetColor(color)) std::printf(", colour %d %d %d", color.red, color.green, color.blue);
  if (!node.IsShown()) std::printf(", hidden");
  if (linkStatus != 0) std::printf(", not read");
  std::printf("\n");
  for (std::int32_t i = 0; i < node.GetChildCount(); ++i)
    PrintTree(*node.GetChild(i), level + 1, missing, linkStatus != 0);
}

void PrintConstraints(const CKvConstraintManager& manager) {
  std::vector<std::unique_ptr<CKvConstraintObject>> members;
  for (std::int32_t i = 0; i < manager.GetCount(); ++i) members.push_back(manager.GetConstraint(i));
  for (std::size_t next = 0; next < members.size(); ++next) {
    if (const auto* set = dynamic_cast<const CKvConstraintSet*>(members[next].get())) {
      for (std::int32_t i = 0; i < set->GetCount(); ++i) members.push_back(set->GetConstraint(i));
    } else if (const auto* constraint = dynamic_cast<const CKvConstraint*>(members[next].get())) {
      std::printf("constraint %s, type %d", Printable(constraint->GetName().value_or("")).c_str(),
                  constraint->GetType());
      std::vector<double> values;
      constraint->GetPosition(values);
      for (const double value : values) std::printf(" %g", value);
      std::printf("\n");
    }
  }
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 2) {
    std::fprintf(stderr, "usage: list_product FILE [SEARCH_FOLDER...]\n");
    return 2;
  }
  std::vector<std::int32_t> isThere;
  AddSearchPaths({argv + 2, argv + argc}, isThere);
  for (std::size_t i = 0; i < isThere.size(); ++i)
    if (isThere[i] == 0) std::fprintf(stderr, "%s: no such folder\n", argv[i + 2]);
  const std::unique_ptr<CKvProduct> product = OpenProductFile(argv[1], {.loadConstraints = 1});
  if (!product || !product->IsLoaded()) {
    std::fprintf(stderr, "%s: %s\n", argv[1], FailureOf(argv[1], "no product").c_str());
    return EXIT_FAILURE;
  }
  std::set<std::string> missing;
  PrintTree(*product, 0, missing);
  for (const std::string& path : missing)
    std::printf("%s: %s\n", Printable(path).c_str(), FailureOf(path, "another document").c_str());
  if (const auto constraints = product->GetConstraintManager()) PrintConstraints(*constraints);
  return Finish(EXIT_SUCCESS);
}
