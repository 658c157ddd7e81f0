// The product that opened a file, or one that stands for a node of its assembly.
#pragma once

#include <memory>

#include "norvlumo/reader/product/assembly/assembly.h"
#include "norvlumo/reader/product/kv_product.h"

// Presents one node of a loaded assembly through the CKvProduct interface. A product comes either
// from a path, which opens a file and may end in refusal_ instead of an assembly, or from a node
// that is already loaded. The constructor from a node takes a share in the node's assembly, since
// node_ itself owns nothing. A product may also have no node at all, so GetLoader and GetRecord
// test for that before they reach into it. The queries in context name another product as the
// frame in which a value is to be seen.
class CKvProductInside final : public CKvProduct {
public:
  // kProbe lets the file tell its kind; nothing is loaded of any but a product. Throws nothing.
  CKvProductInside(const char* path, DocumentKind kind, const norvlumo::assembly::OpenSettings& settings);
  // The node's assembly must already be held by a shared_ptr, or shared_from_this throws
  // std::bad_weak_ptr. assembly_ stays null here and refusal_ stays kNone, so AreLinksUpToDate
  // answers true for such a product without looking at any link; only the product that opened the
  // file can tell.
  explicit CKvProductInside(const CKvProdAsm& node)
      : shared_(node.GetAssembly().shared_from_this()), node_(&node) {}
  ~CKvProductInside() override;

  // Null when nothing is loaded.
  const CKvProdAsm* GetRootNode() const { return node_; }
  // Whether all links still lead to the files that were read, and none to one that was missing.
  bool AreLinksUpToDate() const { return !assembly_ || assembly_->AreLinksUpToDate(); }

  bool IsLoaded() const override;
  ReaderError GetErrorCode() const override;
  std::int32_t GetChildCount() const override;
  std::unique_ptr<CKvProduct> GetChild(std::int32_t index) const override;
  std::int32_t GetDocumentKind() const override;
  const char* GetDocumentPath(std::int32_t& linkStatus) const override;
  bool IsDocumentLoaded() const override;
  std::optional<KvIdentifier> GetDocumentIdentifier() const override;
  std::optional<KvLinkNames> GetLinkNames() const override;
  std::string GetReleaseText() const override;
  std::int32_t GetProductObjectId() const override;
  std::vector<std::int32_t> GetInstancePath() const override;
  const char* GetPartNumber() const override;
  const char* GetInstanceName() const override;
  const char* GetDescription() const override;
  std::unique_ptr<CKvPartProductInfo> GetPartProductInfo() const override;
  std::vector<ExtensionAttributeStruct> GetExtensionAttributes() const override;
  std::int32_t GetPreview(const std::uint8_t*& bytes) const override;
  std::int32_t GetRepresentationCount() const override;
  const char* GetRepresentation(std::int32_t index, bool& isDefault, const char*& name) const override;
  const char* GetActiveRepresentation(std::int32_t& kind, std::int32_t& access) const override;
  KvPlacement GetPosition() const override;
  bool GetPositions(KvPlacement& own, bool& differ, KvPlacement& position) const override;
  bool HasPositionedComponents() const override;
  bool GetColor(KvRgb& color) const override;
  bool GetTransparency(std::int32_t& transparency) const override;
  bool GetLineType(std::int32_t& type) const override;
  bool GetLineThickness(std::int32_t& thickness) const override;
  std::int32_t GetLayer() const override;
  bool IsShown() const override;
  bool IsPickable() const override;
  bool IsActive() const override;
  CKv_ERROR GetPositionInContext(KvPlacement& position, const CKvProduct* context) const override;
  CKv_ERROR GetColorInContext(KvRgb& color, const CKvProduct* context) const override;
  CKv_ERROR GetTransparencyInContext(std::int32_t& transparency, const CKvProduct* context) const override;
  CKv_ERROR GetLineTypeInContext(std::int32_t& type, const CKvProduct* context) const override;
  CKv_ERROR GetLineThicknessInContext(std::int32_t& thickness, const CKvProduct* context) const override;
  CKv_ERROR GetVisibilityInContext(bool& shown, const CKvProduct* context) const override;
  std::unique_ptr<CKvOverrideManager> GetOverrideManager() const override;
  std::unique_ptr<CKvScenesManager> GetScenesManager() const override;
  std::unique_ptr<CKvSectionPlaneFactory> GetSectionPlaneFactory() const override;
  std::unique_ptr<CKvConstraintManager> GetConstraintManager() const override;
  std::unique_ptr<CKvAssemblyJointManager> GetAssemblyJointManager() const override;
  CKv_ERROR GetManikin(std::unique_ptr<CKvManikin>& manikin) const override;
  CKv_ERROR IsManikin(std::int32_t& flag) const override;
  std::unique_ptr<CKvMaterialFeature> GetMaterial() const override;
  std::int32_t GetNamedViewCount() const override;
  std::unique_ptr<CKvNamedView> GetNamedView(std::int32_t index) const override;
  std::unique_ptr<CKvNamedView> GetDefaultNamedView() const override;
  std::int32_t GetParameterCount() const override;
  std::unique_ptr<CKvUserParameter> GetParameter(std::int32_t index) const override;
  CKv_ERROR GetPartParameters(CKvPart* part, std::unique_ptr<CKvObjectCollection>& parameters) const override;
  std::int32_t GetDesignTableCount() const override;
  std::unique_ptr<CKvDesignTable> GetDesignTable(std::int32_t index) const override;
  std::unique_ptr<CKvPublicationManager> GetPublicationManager() const override;
  std::unique_ptr<CKvTPSSet> GetTPSSet() const override;

private:
  // Null when nothing is loaded, so a caller has to test the result before it asks for a block or
  // a document.
  CKvProdApp* GetLoader() const { return node_ == nullptr ? nullptr : node_->GetLoader(); }
  const CKvSpecBlock* GetBlock(ContainerSlot slot) const;
  const norvlumo::assembly::Representations& GetRepresentations() const;
  // Returned by value. Without a node it is a default record, so that a reader of single fields
  // needs no test of its own.
  OverrideRecordStruct GetRecord() const {
    return node_ == nullptr ? OverrideRecordStruct{} : node_->GetRecord();
  }
  CKv_ERROR FindRecordInContext(const CKvProduct* context, OverrideRecordStruct& record) const;
  // The two member pointers pick the value and the flag that tells whether it is set, so one
  // search serves several integer attributes. Transparency with isTransparencySet is such a pair;
  // a pair that does not belong together would still compile.
  CKv_ERROR GetValueInContext(const CKvProduct* context, std::int32_t OverrideRecordStruct::*field,
                              bool OverrideRecordStruct::*isSet, std::int32_t& value) const;
  CKv_ERROR FindManikinObject(const CKvSpecObject*& object) const;

  // Kept apart from shared_ because AreLinksUpToDate takes a null here to mean that this product
  // did not open the file. Putting a node's assembly here would change that answer.
  std::shared_ptr<const norvlumo::assembly::Assembly> assembly_;  // of the product that opened the file
  // Only holds the assembly alive: a product made from a node can outlast the one from which it
  // was reached, and node_ would dangle without this share.
  std::shared_ptr<const norvlumo::assembly::Assembly> shared_;    // of all others
  // Borrowed, not owned. It is valid as long as the assembly is held, so a pointer got from
  // GetRootNode must not be kept beyond the products that hold that assembly.
  const CKvProdAsm* node_ = nullptr;
  // Stays kNone in a product made from a node, whose constructor never sets it.
  ReaderError refusal_ = ReaderError::kNone;  // of a file that gave no assembly
};
