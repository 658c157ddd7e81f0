// Real assemblies, whose parts and products are written anew in their places. They have their trees, places
// and looks as before.
#include <map>

#include "norvlumo/product/existing_file.h"
#include "tests/product/written_product.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// Where a file was found and how deep. The level decides the order of writing: whatever lies
// deeper is written before the products that hold it.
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
      // The key is the bare file name, because the copies go into one folder. A file that is used
      // twice has one entry.
      LinkedFile& file = files[std::filesystem::path(path).filename().string()];
      // A new entry begins with level 0, so the larger one wins: a part found at level 1 and again
      // at level 3 is kept with 3.
      file = {path, std::max(file.level, level)};
    }
    // Goes below children that are missing or have no file too, since files that are there may be
    // found under them.
    CollectFiles(*child, level + 1, files);
  }
}

// Adds nothing to the part, but has it opened as an existing document and closed again. The close
// runs only after a create that gave 0, and counts as done with any result that is not negative.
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
  // The path has to be asked for before the status is looked at. The order of the two sides sees
  // to that.
  return node.GetDocumentPath(status) == nullptr || status != 0;
}

KvWTransform MatrixOf(const CKvProduct& node) {
  KvWTransform matrix;
  // Three numbers of the position fill the first three of each row of four: numbers 9, 10 and 11
  // go to elements 12, 13 and 14.
  for (int i = 0; i < 12; ++i) matrix.elements[i / 3 * 4 + i % 3] = node.GetPosition()[i];
  return matrix;
}

// All nodes below, each before its own.
void CollectNodes(const CKvProduct& node, std::vector<std::unique_ptr<CKvProduct>>& nodes) {
  for (std::int32_t i = 0; i < node.GetChildCount(); ++i) {
    auto child = node.GetChild(i);
    // Taken before the pointer is moved. The node itself stays where it is, even when the vector
    // grows during the recursion.
    const CKvProduct& known = *child;
    nodes.push_back(std::move(child));
    CollectNodes(known, nodes);
  }
}

// A product that is a component, as its own file has it and as the one above does.
struct Inside {
  // The same nodes twice, in the same order: own as the file of the component tells them, said as
  // the product above does. An index means the same node in both only if IsListed has said so.
  std::vector<std::unique_ptr<CKvProduct>> own, said;

  explicit Inside(const CKvProduct& component) {
    std::int32_t status = 0;
    // For a part both lists stay empty, and Say has nothing to do.
    if (component.GetDocumentKind() != CKvProduct::kProductDocument) return;
    CollectNodes(*OpenKept(component.GetDocumentPath(status)), own);
    CollectNodes(component, said);
  }
  // Kept as a member, so that the document stays open beside the nodes taken from it.
  const CKvProduct* OpenKept(const char* path) { return (document = OpenWithEverything(path)).get(); }
  std::unique_ptr<CKvProduct> document;

  // The writer lists the instances that the component's file stores.
  bool IsListed(const CKvProduct& component) const {
    std::int32_t status = 0;
    if (component.GetDocumentKind() != CKvProduct::kProductDocument) return true;
    ExistingFiles files;
    const ExistingFile* file = files.Find(component.GetDocumentPath(status), ComponentKind::kProduct);
    // Three counts have to agree, because Say makes its numbers from the index. If the file stored
    // 5 instances and the reader showed 4 nodes, number 3 could be another instance.
    return file != nullptr && own.size() == said.size() && file->instances.size() == own.size();
  }

  // Tells the new product only what differs from the component's own file. Call it once the
  // component has its number, and only if IsListed holds.
  void Say(CKvWCATProduct& product, int component) const {
    for (std::size_t i = 0; i < said.size(); ++i) {
      const CKvProduct &before = *own[i], &now = *said[i];
      // The nodes stand each before its own, and the writer counts them from 1: the node at index
      // 0 has number 1.
      const int id = static_cast<int>(i) + 1;
      const KvWTransform matrix = MatrixOf(now);
      if (now.GetPosition() != before.GetPosition()) {
        EXPECT_EQ(product.SetSubCompTransformationMatrix(component, id, &matrix), 0);
      }
      if (now.IsShown() != before.IsShown()) {
        EXPECT_EQ(product.SetSubCompVisibility(component, id, now.IsShown() ? KvW_SHOW : KvW_HIDE), 0);
      }
      KvRgb color, colorBefore;
      const bool hasColor = now.GetColor(color), hadColor = before.GetColor(colorBefore);
      // A color that is new, gone or changed is told. If neither side has one, the two values mean
      // nothing and are not compared.
      if (hasColor != hadColor || (hasColor && color != colorBefore)) {
        // Three times -1 takes away the color that the component's file gives.
        const KvWColor value = hasColor ? KvWColor{color.red, color.green, color.blue} : KvWColor{-1, -1, -1};
        EXPECT_EQ(product.SetSubCompColor(component, id, value), 0);
      }
      // One rule for three properties, each with its getter and setter. If the file has a value
      // and the product above has none, -1 is set; if both have the same or both have none,
      // nothing is.
      const auto set = [&](auto get, auto change) {
        std::int32_t value = 0, valueBefore = 0;
        const bool isSet = (now.*get)(value), wasSet = (before.*get)(valueBefore);
        if (isSet != wasSet || (isSet && value != valueBefore)) {
          EXPECT_EQ((product.*change)(component, id, isSet ? value : -1), 0);
        }
      };
      set(&CKvProduct::GetTransparency, &CKvWCATProduct::SetSubCompTransparency);
      set(&CKvProduct::GetLineType, &CKvWCATProduct::SetSubCompLineType);
      set(&CKvProduct::GetLineThickness, &CKvWCATProduct::SetSubCompLineThickness);
    }
  }
};

// Leaves out what is missing. False for a product that only a CAD user can make, with components that have no
// file.
bool WriteProductAnew(const RunningSession& session, const std::string& path) {
  const auto known = OpenWithEverything(path);
  if (known == nullptr || !known->IsLoaded()) return false;
  std::vector<std::unique_ptr<CKvProduct>> children;
  for (std::int32_t i = 0; i < known->GetChildCount(); ++i) {
    auto child = known->GetChild(i);
    // Each reason to give up is checked before the product is created, so the file stays as it was
    // when this returns false.
    if (child->GetDocumentKind() == CKvProduct::kComponent) return false;
    // Comes before Inside, which opens the file of the child.
    if (IsMissing(*child)) continue;
    if (!Inside(*child).IsListed(*child)) return false;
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
    const KvWTransform matrix = MatrixOf(**child);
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
    // Has to follow the other calls for this child only in that it needs the id. It speaks of the
    // nodes below, while those above speak of the child itself.
    Inside(**child).Say(*product, id);
  }
  // The document in known has to be open until here, as the children are read while the new
  // product is filled.
  return session.Module().CloseV5CATProduct(product) >= 0;
}

// The outlines of the children that are there, whatever their order.
std::vector<std::string> Tree(const CKvProduct& node) {
  std::vector<std::string> tree;
  for (std::int32_t i = 0; i < node.GetChildCount(); ++i) {
    const auto child = node.GetChild(i);
    if (IsMissing(*child)) continue;
    std::string text = child->GetInstanceName() == nullptr ? "?" : child->GetInstanceName();
    // Rounded to thousandths, so that tiny differences do not count: 1.0004 and 1 both give 1000.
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
  // Each call sorts its own level, and the texts of the children are made of sorted ones already.
  // So the order is the same at any depth.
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
    // The children of the top begin with level 1, which leaves 0 for the top itself.
    CollectFiles(*original, 1, files);
    if (files.empty()) continue;

    const ScratchDirectory folder;
    const std::string top = folder.File(std::filesystem::path(path).filename().string());
    std::vector<std::pair<int, std::string>> copies;  // the innermost first
    for (const auto& [name, file] : files) {
      // The top is copied by itself further down. Copying onto a file that is there would throw.
      if (folder.File(name) == top) continue;
      std::filesystem::copy_file(file.path, folder.File(name));
      // A copy can be read-only like its sample, and it has to be written again.
      std::filesystem::permissions(folder.File(name), std::filesystem::perms::owner_write,
                                   std::filesystem::perm_options::add);
      // Negative, so that plain sorting puts the deepest first: -3 before -1, and the top with 0
      // at the end.
      copies.emplace_back(-file.level, folder.File(name));
    }
    std::filesystem::copy_file(path, top);
    copies.emplace_back(0, top);
    std::ranges::sort(copies);
    // Read from the copies, before any is written, so that both trees come from the same folder
    // with the same files in it.
    const std::vector<std::string> before = Tree(*OpenWithEverything(top));

    const RunningSession session;
    int written = 0;
    for (const auto& [level, copy] : copies) {
      const bool isProduct = copy.ends_with("roduct") || copy.ends_with("RODUCT");
      // A file that is not written keeps its copy, and the tree is compared all the same.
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
