// One node of an assembly. It holds no values of its own, only the objects that speak of it, from the inside
// out: the root of its own document, if it has one; its instance in the product above it; and each object
// that stands for that instance in the products further up.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "norvlumo/reader/product/assembly/linked_documents.h"
#include "norvlumo/reader/product/assembly/override_record.h"

namespace norvlumo::assembly {
class Assembly;
}

class CKvProdAsm final : public CKvObject {
public:
  using Assembly = norvlumo::assembly::Assembly;
  using Source = norvlumo::assembly::Source;
  using InstanceAttributes = norvlumo::assembly::InstanceAttributes;

  struct Layer {
    const CKvProdAsm* scope;  // the node whose product holds the object
    const InstanceAttributes* attributes;
  };

  CKvProdAsm(const Assembly& assembly, const Source& source, const CKvProdAsm* parent);

  const Assembly& GetAssembly() const { return assembly_; }
  const Source& GetSource() const { return source_; }
  CKvProduct::Kind GetKind() const { return source_.kind; }
  // The document that defines the node's product, else the one that links to it. Null for a placeholder.
  CKvProdApp* GetLoader() const {
    return source_.product ? source_.product->document : source_.linkingLoader;
  }
  // Of a product document or a component that is loaded, else null.
  const CKvSpecObject* GetProductObject() const {
    return source_.product ? source_.product->object : nullptr;
  }
  // A product document that is loaded: it has a record for each node below.
  bool IsOwner() const { return GetKind() == CKvProduct::kProductDocument && source_.product != nullptr; }

  const CKvProdAsm* GetParent() const { return parent_; }
  std::int32_t GetLevel() const { return level_; }
  std::span<CKvProdAsm* const> GetChildren() const { return children_; }
  const CKvProdAsm* GetChild(std::int32_t index) const;
  const CKvProdAsm* FindChildByInstanceName(std::string_view name) const;  // in any case of letters
  // The node below that an object of this one's product stands for.
  const CKvProdAsm* FindNodeByObjectId(std::int32_t id) const;
  // Depth first.
  template <typename Visit>
  void VisitDescendants(const Visit& visit) const {
    for (const CKvProdAsm* child : children_) {
      visit(*child);
      child->VisitDescendants(visit);
    }
  }

  std::span<const Layer> GetLayers() const { return layers_; }
  // The object by which the product above lists the node, and the outermost one. Either can be null.
  const InstanceAttributes* GetInstance() const;
  const InstanceAttributes* GetOutermost() const {
    return layers_.empty() ? nullptr : layers_.back().attributes;
  }
  std::int32_t GetInstanceId() const { return layers_.empty() ? -1 : GetOutermost()->id; }
  std::vector<std::int32_t> GetInstancePath() const;
  const char* GetInstanceName() const;
  const char* GetPartNumber() const;
  const char* GetDescription() const;
  bool IsActive() const;

  // As the root of the assembly has it.
  OverrideRecordStruct GetRecord() const;
  // One for each owner from the node up.
  std::vector<OverrideRecordStruct> BuildOverrideRecords() const;
  KvPlacement GetAbsolutePosition() const;

  void AddChild(CKvProdAsm& child) { children_.push_back(&child); }
  void AddLayer(const CKvProdAsm& scope, const InstanceAttributes& attributes) {
    layers_.push_back({&scope, &attributes});
  }

private:
  void BuildIdMap() const;
  const char* FirstText(const char* InstanceAttributes::*text) const;

  const Assembly& assembly_;
  const Source& source_;
  const CKvProdAsm* parent_;
  std::vector<CKvProdAsm*> children_;
  std::vector<Layer> layers_;
  mutable std::unique_ptr<std::map<std::int32_t, const CKvProdAsm*>> idMap_;
  std::int32_t level_;
};
