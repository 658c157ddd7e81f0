// Real assemblies, whose parts and inner products are written anew in their places. The product above has its
// tree, places and looks as before.
#include <map>

#include "tests/product/written_product.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

struct LinkedFile {
  std::string path;
  int level;
};

// Parts and inner products whose files are there, by their names.
void CollectFiles(const CKvProduct& node, int level, std::map<std::string, LinkedFile>& files) {
  for (std::int32_t i = 0, status = 0; i < node.GetChildCount(); ++i) {
    const auto child = node.GetChild(i);
    const char* path = child->GetDocumentPath(status);
    const auto kind = child->GetDocumentKind();
    if (status == 0 && path != nullptr &&
        (kind == CKvProduct::kPartDocument || kind == CKvProduct::kProductDocument)) {
      LinkedFile& file = files[std::filesystem::path(path).filename().string()];
      file = {path, std::max(file.level, level)};
    }
    CollectFiles(*child, level + 1, files);
  }
}

bool WritePartAnew(const RunningSession& session, const std::string& path) {
  KvWPartOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(22);
  options.existingDocument = true;
  CKvWCATPart* part = nullptr;
  return session.Module().CreateV5CATPart(&options, part) == 0 && session.Module().CloseV5CATPart(part) >= 0;
}

bool IsMissing(const CKvProduct& node) {
  std::int32_t status = 0;
  return node.GetDocumentPath(status) == nullptr || status != 0;
}

// Leaves out what is missing. False for a product that only a CAD user can make: with components that have no
// file, or other looks and places of what is inside its components.
bool WriteProductAnew(const RunningSession& session, const std::string& path) {
  const auto known = OpenWithEverything(path);
  if (known == nullptr || !known->IsLoaded() || known->GetOverrideManager() != nullptr) return false;
  std::vector<std::unique_ptr<CKvProduct>> children;
  for (std::int32_t i = 0; i < known->GetChildCount(); ++i) {
    auto child = known->GetChild(i);
    if (child->GetDocumentKind() == CKvProduct::kComponent) return false;
    if (IsMissing(*child)) continue;
    children.push_back(std::move(child));
  }
  KvWProdOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(22);
  options.existingDocument = true;
  CKvWCATProduct* product = nullptr;
  if (session.Module().CreateV5CATProduct(&options, product) != 0) return false;
  // In another order than before.
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    std::int32_t status = 0, value = 0;
    KvWTransform matrix;
    for (int i = 0; i < 12; ++i) matrix.elements[i / 3 * 4 + i % 3] = (*child)->GetPosition()[i];
    const int id = product->AddExistingComponent((*child)->GetDocumentPath(status), &matrix, 0);
    EXPECT_GT(id, 0) << (*child)->GetDocumentPath(status);
    EXPECT_EQ(product->SetComponentInstanceName(id, (*child)->GetInstanceName()), 0);
    if (KvRgb color; (*child)->GetColor(color)) {
      EXPECT_EQ(product->SetComponentColor(id, {color.red, color.green, color.blue}), 0);
    }
    if ((*child)->GetTransparency(value)) product->SetComponentTransparency(id, value);
    if ((*child)->GetLineType(value)) product->SetComponentLineType(id, value);
    if ((*child)->GetLineThickness(value)) product->SetComponentLineThickness(id, value);
    if (!(*child)->IsShown()) product->SetComponentVisibility(id, KvW_HIDE);
  }
  return session.Module().CloseV5CATProduct(product) >= 0;
}

// The outlines of the children that are there, whatever their order.
std::vector<std::string> Tree(const CKvProduct& node) {
  std::vector<std::string> tree;
  for (std::int32_t i = 0; i < node.GetChildCount(); ++i) {
    const auto child = node.GetChild(i);
    if (IsMissing(*child)) continue;
    std::string text = child->GetInstanceName() == nullptr ? "?" : child->GetInstanceName();
    for (const double value : child->GetPosition()) text += " " + std::to_string(std::lround(value * 1000));
    std::int32_t value = 0;
    text += child->IsShown() ? "" : " hidden";
    if (KvRgb color; child->GetColor(color))
      text += " #" + std::to_string(color.red) + "," + std::to_string(color.green) + "," +
              std::to_string(color.blue);
    if (child->GetTransparency(value)) text += " ~" + std::to_string(value);
    if (child->GetLineType(value)) text += " /" + std::to_string(value);
    if (child->GetLineThickness(value)) text += " |" + std::to_string(value);
    text += " (";
    for (const std::string& below : Tree(*child)) text += below + "; ";
    tree.push_back(text + ")");
  }
  std::ranges::sort(tree);
  return tree;
}

TEST(RewrittenAssemblies, KeepTheirTreesPlacesAndLooks) {
  NORVLUMO_NEED_SAMPLES();
  int assemblies = 0, products = 0, parts = 0;
  for (const std::string& path : Samples(".CATProduct")) {
    SCOPED_TRACE(path);
    const auto original = OpenWithEverything(path);
    if (original == nullptr || !original->IsLoaded()) continue;
    std::map<std::string, LinkedFile> files;
    CollectFiles(*original, 1, files);
    if (files.empty()) continue;

    const ScratchDirectory folder;
    const std::string top = folder.File(std::filesystem::path(path).filename().string());
    std::vector<std::pair<int, std::string>> copies;  // the innermost first
    for (const auto& [name, file] : files) {
      if (folder.File(name) == top) continue;
      std::filesystem::copy_file(file.path, folder.File(name));
      std::filesystem::permissions(folder.File(name), std::filesystem::perms::owner_write,
                                   std::filesystem::perm_options::add);
      copies.emplace_back(-file.level, folder.File(name));
    }
    std::filesystem::copy_file(path, top);
    std::ranges::sort(copies);
    const std::vector<std::string> before = Tree(*OpenWithEverything(top));

    const RunningSession session;
    int written = 0;
    for (const auto& [level, copy] : copies) {
      const bool isProduct = copy.ends_with("roduct") || copy.ends_with("RODUCT");
      if (!(isProduct ? WriteProductAnew : WritePartAnew)(session, copy)) continue;
      ++written;
      ++(isProduct ? products : parts);
    }
    if (written > 0) ++assemblies;
    EXPECT_EQ(Tree(*OpenWithEverything(top)), before);
  }
  std::printf("%d assemblies with %d products and %d parts written anew\n", assemblies, products, parts);
  EXPECT_GT(products, 0);
}

}  // namespace
}  // namespace norvlumo::testing
