// The tree of an open product, with all documents that it is made of.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <unordered_map>
#include <vector>

#include "norvlumo/reader/product/assembly/assembly_node.h"

namespace norvlumo::assembly {

// Shared by the products that stand for its nodes.
class Assembly : public std::enable_shared_from_this<Assembly> {
public:
  // A few small files that list each other twice make any number of nodes.
  static constexpr std::size_t kMostNodes = 1'000'000;
  static constexpr std::int32_t kMostLevels = 100;
  // Entries of "_Component" lists that are looked at. Each product above a node may have one for it.
  static constexpr std::size_t kMostEntries = 16 * kMostNodes;

  // Throws a CKvException beyond the limits. A file that cannot be read gives a root that is not loaded.
  Assembly(const char* path, const OpenSettings& settings);

  const CKvProdAsm& GetRootNode() const { return nodes_.front(); }
  ReaderError GetError() const { return documents_.GetError(); }
  bool AreLinksUpToDate() const { return documents_.GetFinder().IsUpToDate(); }

private:
  CKvProdAsm& AddNode(const Source& source, CKvProdAsm* parent);
  void BuildProductTree(CKvProdAsm& node);
  const Source* SourceOf(const InstanceAttributes& instance);
  const Source* FindSource(CKvProdApp& document, const Object* instance);
  std::vector<const InstanceAttributes*> ComponentsOf(const InstanceAttributes& attributes);
  std::vector<const InstanceAttributes*> ReadComponentAttributes(CKvProdAsm& node, const CKvProdAsm& scope,
                                                                 const InstanceAttributes& attributes);
  void Spend(std::size_t entries);

  LinkedDocuments documents_;
  std::deque<CKvProdAsm> nodes_;
  std::unordered_map<const InstanceAttributes*, const Source*> sources_;
  std::size_t entries_ = 0;
};

}  // namespace norvlumo::assembly
