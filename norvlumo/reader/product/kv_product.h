// An open product document, or one node of its assembly.
//
//   std::unique_ptr<CKvProduct> product = OpenProductFile("car.CATProduct");
//   for (std::int32_t i = 0; i < product->GetChildCount(); ++i) Show(*product->GetChild(i));
//
// Opening reads all linked products. The products of an assembly share it, and it goes with the last of them:
// managers, all else that they hand out, and texts that come as pointers live no longer. A product that could
// not be opened answers as for absent data. One thread at a time uses an assembly and its objects.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/object_collection.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/container/load_options.h"
#include "norvlumo/reader/core/spec/part_product_info.h"
#include "norvlumo/reader/designtable/kv_design_table.h"
#include "norvlumo/reader/materials/material_feature.h"
#include "norvlumo/reader/parameters/kv_parameter.h"
#include "norvlumo/reader/part/named_view.h"
#include "norvlumo/reader/product/constraints/constraints.h"
#include "norvlumo/reader/product/joints/joints.h"
#include "norvlumo/reader/product/manikin/manikin.h"
#include "norvlumo/reader/product/overrides.h"
#include "norvlumo/reader/product/product_values.h"
#include "norvlumo/reader/product/scenes/scenes.h"
#include "norvlumo/reader/product/section_planes.h"

class CKvPart;
class CKvPublicationManager;
class CKvTPSSet;

class NORVLUMO_API CKvProduct : public CKvObject {
public:
  enum Kind : std::int32_t {
    kNothing = -1,
    kOtherDocument = 0,  // also what stands inside a missing product, and an instance whose link is unknown
    kProductDocument = 1,
    kComponent = 2,  // defined inside a product document, whose path it has: it has no file of its own
    kPartDocument = 3,
  };
  enum RepresentationKind : std::int32_t { kNoExtension, kCgr, kModel, kIgs, kIges, kOtherExtension };

  virtual bool IsLoaded() const = 0;
  // kProductFileMissing for a path without a file, and kOpenProduct for a file that is no product or of a
  // release that is not read. Else the first failure in any document of the assembly. Only kProductContainer
  // and kPropertyStream keep a document from loading; kOpenProduct also tells an assembly of more than
  // 1,000,000 nodes or 100 levels.
  virtual ReaderError GetErrorCode() const = 0;

  // The tree.
  virtual std::int32_t GetChildCount() const = 0;
  virtual std::unique_ptr<CKvProduct> GetChild(std::int32_t index) const = 0;
  virtual std::int32_t GetDocumentKind() const = 0;
  // The link status is 0, or -1 when the linked file is missing, cut short or another document, and for all
  // that stands below such a product. For a missing file the path is the place that was searched last;
  // GetLinkNames has the stored one. Below a missing product it is no path, but "Unretrieved Document".
  virtual const char* GetDocumentPath(std::int32_t& linkStatus) const = 0;
  // False for an unknown link, and for a product that is damaged or would contain itself. A missing file is
  // told by the link status alone.
  virtual bool IsDocumentLoaded() const = 0;
  virtual std::optional<KvIdentifier> GetDocumentIdentifier() const = 0;
  virtual std::optional<KvLinkNames> GetLinkNames() const = 0;
  // "Version 5 Release 21" for a product document that was read, else "Unknown Version".
  virtual std::string GetReleaseText() const = 0;
  // The id by which the outermost document that mentions the node knows it; -1 without one.
  virtual std::int32_t GetProductObjectId() const = 0;
  // The ids of the instances from the root's child down to this one; of the root its own id.
  virtual std::vector<std::int32_t> GetInstancePath() const = 0;
  std::int32_t GetReservedValue() const { return -1; }

  // Texts are null where there is none. The part number of a part is in the part.
  virtual const char* GetPartNumber() const = 0;
  virtual const char* GetInstanceName() const = 0;
  virtual const char* GetDescription() const = 0;
  // What the node's part or product says; null where its file is missing, and for other documents.
  virtual std::unique_ptr<CKvPartProductInfo> GetPartProductInfo() const = 0;
  virtual std::vector<ExtensionAttributeStruct> GetExtensionAttributes() const = 0;  // by name
  // The number of bytes of the image; -2 for a product document without one, -1 for any other kind.
  virtual std::int32_t GetPreview(const std::uint8_t*& bytes) const = 0;

  // The paths of the files that hold the node's shapes.
  virtual std::int32_t GetRepresentationCount() const = 0;
  virtual const char* GetRepresentation(std::int32_t index, bool& isDefault, const char*& name) const = 0;
  // The default one, with its RepresentationKind. The access is 0 when the file is there, else -1.
  virtual const char* GetActiveRepresentation(std::int32_t& kind, std::int32_t& access) const = 0;

  // Place and look, as the root of the assembly has them. False where nothing is set. Colours and the
  // transparency are from 0 to 255. Each node answers for itself alone: V5 hides all below one that is hidden
  // or not active, and draws all below one with a colour in the outermost such colour, but for parts with a
  // material.
  virtual KvPlacement GetPosition() const = 0;  // relative to the node's parent
  // The placement that the node's own parent document gives it, and that of GetPosition, which a document
  // above may have changed. They differ from 1e-8 on.
  virtual bool GetPositions(KvPlacement& own, bool& differ, KvPlacement& position) const = 0;
  // Whether the instance gives its first child a position of its own.
  virtual bool HasPositionedComponents() const = 0;
  virtual bool GetColor(KvRgb& color) const = 0;
  virtual bool GetTransparency(std::int32_t& transparency) const = 0;
  virtual bool GetLineType(std::int32_t& type) const = 0;
  virtual bool GetLineThickness(std::int32_t& thickness) const = 0;
  virtual std::int32_t GetLayer() const = 0;  // -1 without one
  virtual bool IsShown() const = 0;
  virtual bool IsPickable() const = 0;
  virtual bool IsActive() const = 0;  // V5 draws nothing of a component that is not

  // The same as a product document above the node has them. CKV_NOT_OVERRIDDEN when that is not above
  // it, or sets no colour, transparency or line; CKV_NOTHING without a context.
  virtual CKv_ERROR GetPositionInContext(KvPlacement& position, const CKvProduct* context) const = 0;
  virtual CKv_ERROR GetColorInContext(KvRgb& color, const CKvProduct* context) const = 0;
  virtual CKv_ERROR GetTransparencyInContext(std::int32_t& transparency, const CKvProduct* context) const = 0;
  virtual CKv_ERROR GetLineTypeInContext(std::int32_t& type, const CKvProduct* context) const = 0;
  virtual CKv_ERROR GetLineThicknessInContext(std::int32_t& thickness, const CKvProduct* context) const = 0;
  virtual CKv_ERROR GetVisibilityInContext(bool& shown, const CKvProduct* context) const = 0;

  // Managers are null where there is nothing to manage. Scenes need the load option loadScenes, constraints
  // loadConstraints, joints loadConnections, materials loadMaterials, 3D annotations loadAnnotations. Scenes,
  // sections and named views are those of the file that was opened.
  virtual std::unique_ptr<CKvOverrideManager> GetOverrideManager() const = 0;
  virtual std::unique_ptr<CKvScenesManager> GetScenesManager() const = 0;
  virtual std::unique_ptr<CKvSectionPlaneFactory> GetSectionPlaneFactory() const = 0;
  virtual std::unique_ptr<CKvConstraintManager> GetConstraintManager() const = 0;
  virtual std::unique_ptr<CKvAssemblyJointManager> GetAssemblyJointManager() const = 0;
  // CKV_DONE comes with null, and with the flag -1, for a node that is no manikin. CKV_NOT_APPLICABLE in
  // documents after V5R30.
  virtual CKv_ERROR GetManikin(std::unique_ptr<CKvManikin>& manikin) const = 0;
  virtual CKv_ERROR IsManikin(std::int32_t& flag) const = 0;

  // What a product has given the node. For a part's own, ask the part.
  virtual std::unique_ptr<CKvMaterialFeature> GetMaterial() const = 0;
  virtual std::int32_t GetNamedViewCount() const = 0;
  virtual std::unique_ptr<CKvNamedView> GetNamedView(std::int32_t index) const = 0;
  virtual std::unique_ptr<CKvNamedView> GetDefaultNamedView() const = 0;

  // Those of the node's own product, sets of relations among them. The node of a part has none: ask the part.
  virtual std::int32_t GetParameterCount() const = 0;
  virtual std::unique_ptr<CKvUserParameter> GetParameter(std::int32_t index) const = 0;
  // Of the part that this node links, without its sets of relations. CKV_NOTHING_TO_RESOLVE for a part of
  // another file.
  virtual CKv_ERROR GetPartParameters(CKvPart* part,
                                      std::unique_ptr<CKvObjectCollection>& parameters) const = 0;
  virtual std::int32_t GetDesignTableCount() const = 0;
  virtual std::unique_ptr<CKvDesignTable> GetDesignTable(std::int32_t index) const = 0;
  virtual std::unique_ptr<CKvPublicationManager> GetPublicationManager() const = 0;
  virtual std::unique_ptr<CKvTPSSet> GetTPSSet() const = 0;
};

// Null only without memory; IsLoaded tells whether the file is a product that could be read. The product is
// the caller's alone: it is not among the reader's open documents.
NORVLUMO_API std::unique_ptr<CKvProduct> OpenProductFile(
    const char* path, const LoadOptionsStruct& options = DefaultLoadOptions());
