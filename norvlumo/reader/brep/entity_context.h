// How an entity reaches its document. The entity table is all that it cannot do without; features, names of
// cells and tessellation each have an interface whose own answers are those of a document without them.
// Tags are those of records, features are ids in the part's spec block.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_export_entity.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/spec/graphics/preset_colors.h"
#include "norvlumo/reader/core/spec/spec_property.h"
#include "norvlumo/reader/naming/persistent_id.h"

class CKvEntity;
class CKvMassProperty;
class CKvMaterialFeature;
class CKvObjectCollection;
class CKvSpecBlock;
class CKvSpecObject;
class CKvSpecVal;
class CKvCallback;

using CKvEntityVisitor = CKvExportEntity;

class NORVLUMO_API CKvVisitorFactory {
public:
  virtual ~CKvVisitorFactory() = default;
  // For an entity of that type; null to walk it without a visitor.
  virtual std::unique_ptr<CKvEntityVisitor> CreateVisitor(std::int32_t type) = 0;
};

// For parts that have none of their own. Both stay the host's; the setters give the one before.
NORVLUMO_API CKvVisitorFactory* GetDefaultVisitorFactory();
NORVLUMO_API CKvVisitorFactory* SetDefaultVisitorFactory(CKvVisitorFactory* factory);
NORVLUMO_API CKvCallback* GetDefaultCallback();
NORVLUMO_API CKvCallback* SetDefaultCallback(CKvCallback* callback);

struct FeatureLevel {
  std::string name;
  std::int32_t id = -1;
};

enum class LineValue { kType, kThickness };
// What a colour or a transparency is asked of.
enum class GraphicOwner { kFeature, kBody, kSolidGroup, kSurfaceGroup };
// The visual property of a feature: "VPPoint", "VPLine" or "VPMesh".
enum class VisualKind : std::int32_t { kPoint = 0, kLine = 1, kMesh = 2 };

// Those of a part from V5R30 on.
struct DefaultColors {
  KvRgb point = norvlumo::kPresetWhite;
  KvRgb curve = norvlumo::kPresetWhite;
  KvRgb surface = norvlumo::kPresetSurfaceColor;
  KvRgb solid = norvlumo::kPresetSolidColor;
  KvRgb surfaceEdge;
  KvRgb solidEdge;
};

// The feature model of a part. A status is 1 for an answer, 0 for none and negative for an error.
class NORVLUMO_API EntityFeatures {
public:
  using Name = std::optional<std::string>;

  virtual ~EntityFeatures() = default;

  // The mode is 1 for a solid group, 2 for a surface group, else 0.
  virtual Name GetFeatureDisplayName(std::int32_t /*feature*/, std::int32_t /*mode*/, bool /*isBodyName*/,
                                     std::int32_t /*kind*/) {
    return {};
  }
  virtual Name GetFeaturePathName(std::int32_t /*feature*/) { return {}; }  // in mode 0, with the flag
  virtual Name GetOwningBodyName(std::int32_t /*feature*/) { return {}; }
  virtual std::vector<FeatureLevel> GetFeatureAncestors(std::int32_t /*feature*/) { return {}; }

  virtual std::int32_t GetColor(GraphicOwner, std::int32_t /*feature*/, KvRgb&) { return 0; }
  virtual std::int32_t GetTransparency(GraphicOwner, std::int32_t /*feature*/, std::int32_t&) { return 0; }
  // The kind is 1 for a surface group, 2 for a curve group, 3 for a point group, 4 for a compound one, else
  // 0.
  virtual std::int32_t GetFeatureLineValue(LineValue, bool /*isEdge*/, std::int32_t /*kind*/,
                                           std::int32_t /*feature*/, std::int32_t&) {
    return 0;
  }
  virtual std::int32_t GetSolidGroupLineValue(LineValue, bool /*isEdge*/, std::int32_t /*feature*/,
                                              std::int32_t&) {
    return 0;
  }
  virtual std::int32_t GetFeatureLayer(std::int32_t /*feature*/) { return -1; }
  virtual std::int32_t GetFeatureGlobalLayer(std::int32_t /*feature*/) { return -1; }
  virtual std::int32_t GetSolidGroupLayer(std::int32_t /*feature*/) { return -1; }
  // Of the named property, if any, following links.
  virtual void FindColorOfFeature(std::int32_t /*feature*/, const char* /*property*/, KvRgb&) {}
  virtual DefaultColors GetDefaultColors() { return {}; }

  virtual std::int32_t IsFeatureVisible(CKvSpecObject* feature);  // without a model, by its own properties
  virtual std::int32_t IsFeatureActive(CKvSpecObject*) { return 1; }
  virtual bool IsFeatureUsedUp(CKvSpecObject*) { return false; }  // also in a plain set
  virtual std::int32_t GetFeatureListIndex(CKvSpecObject* /*body*/, CKvSpecObject*) { return -1; }
  // Such as "5.28.4".
  virtual std::string GetLastSaveVersion() { return {}; }
  // For a tag of the fourth list of shown elements: 0 also where that list does not apply to the part.
  virtual std::int32_t GetTagShownState(std::int32_t /*tag*/) { return 0; }

  virtual std::int32_t FindFeatureIdOfTag(std::int32_t /*tag*/) { return -1; }
  virtual std::int32_t IsStandaloneResult(std::int32_t /*tag*/, std::int32_t /*mode*/) { return 0; }
  virtual bool IsSketchCell(std::int32_t /*tag*/) { return false; }
  virtual std::int32_t IsUsedSketchCell(std::int32_t /*tag*/) { return -1; }
  virtual std::unique_ptr<CKvPersistentID> BuildPersistentId(std::int32_t /*tag*/) { return nullptr; }
  // False when nobody looked at the lists.
  virtual bool CollectListParameters(std::span<const CKvSpecVal* const> /*lists*/,
                                     std::unique_ptr<CKvObjectCollection>&) {
    return false;
  }

  // The feature of a body's material, 0 without one or without the block of materials.
  virtual std::int32_t GetMaterialOfBody(std::int32_t /*tag*/) { return 0; }
  // Without the block of measures there are none.
  virtual std::int32_t CountMeasuresOfTag(std::int32_t /*tag*/) { return 0; }
  // The classes of these two belong to floors above, which alone can fill such a pointer, or empty it: for
  // the id 0, and for an index outside the measures.
  virtual void MakeMaterial(std::int32_t id, std::unique_ptr<CKvMaterialFeature>& material);
  virtual void MakeMassProperty(std::int32_t index, std::int32_t tag,
                                std::unique_ptr<CKvMassProperty>& property);
};

// Where the colour of a face comes from.
enum class KvColorSource : std::uint8_t {
  kBodyDefault = 0,       // nobody has set one
  kColouringFeature = 1,  // it was set for this face
  kFeature = 2,           // for a feature that made it
  kBody = 3,              // for its body or geometrical set
  kAttribute = 4,         // the naming stream holds it
  kSetDefault = 5,        // nobody has set one, and a geometrical set made the face
  kAttributeOfHistory = 11,
};

// What the naming stream knows of cells. A cell's node is the one of its tag in the scope of its root owner.
class NORVLUMO_API CellNaming {
public:
  struct ColorRecord {
    KvRgb color;
    KvColorSource source = KvColorSource::kBodyDefault;
    std::uint8_t form = 0;  // of an attribute: 1 spaced, 2 compact
  };
  struct ReportNode {
    std::optional<std::string> flagText;
    std::optional<std::int32_t> firstChildFeature;
  };

  virtual ~CellNaming() = default;

  virtual std::int32_t FindCreatingFeatureId(std::int32_t /*tag*/) { return -1; }
  virtual std::int32_t GetStreamVersion() { return 0; }

  virtual bool HasNode(const CKvEntity&) { return false; }
  // Null without a node.
  virtual std::unique_ptr<CKvPersistentID> NewPersistentID(const CKvEntity&) { return nullptr; }
  virtual std::unique_ptr<CKvCompressedPersistentID> NewCompressedPersistentID(const CKvEntity&) {
    return nullptr;
  }
  virtual std::int32_t ResolveToCell(const CKvEntity&) { return 0; }
  virtual std::vector<std::int32_t> ResolveToCells(const CKvEntity&) { return {}; }
  // The first node of a tag, and the further ones of that tag in a scope.
  virtual std::optional<ReportNode> FindReportNode(std::int32_t /*tag*/) { return {}; }
  virtual std::vector<ReportNode> FindDuplicateReportNodes(std::int32_t /*tag*/, std::int32_t /*scopeTag*/) {
    return {};
  }

  // From the attributes of a cell, and from the feature of a scope; -1 where unset.
  virtual KvRgb GetCellColor(std::int32_t /*scopeTag*/, std::int32_t /*tag*/) {
    return norvlumo::kMissingColor;
  }
  virtual std::int32_t GetCellTransparency(std::int32_t /*scopeTag*/, std::int32_t /*tag*/) { return -1; }
  virtual KvRgb GetFeatureColor(std::int32_t /*scopeTag*/, VisualKind) { return norvlumo::kMissingColor; }
  virtual std::int32_t GetFeatureTransparency(std::int32_t /*scopeTag*/, VisualKind) { return -1; }
  // From the feature that made a cell of a body.
  virtual bool GetCellFeatureColor(std::int32_t /*tag*/, std::int32_t /*bodyTag*/, KvRgb&) { return false; }
  virtual bool GetCellFeatureTransparency(std::int32_t /*tag*/, std::int32_t /*bodyTag*/, std::int32_t&) {
    return false;
  }
  // From the features that colour a face by its name.
  virtual ColorRecord GetCellColorRecord(std::int32_t /*scopeTag*/, const CKvEntity& /*face*/) { return {}; }
  virtual std::optional<ColorRecord> GetCellColorWord(std::int32_t /*scopeTag*/, const CKvEntity& /*face*/) {
    return {};
  }
  // Likewise; nothing where none makes the face transparent.
  virtual std::optional<std::int32_t> FindTransparency(std::int32_t /*scopeTag*/, const CKvEntity& /*face*/) {
    return {};
  }
};

// The graphic attributes that the tessellation of a part keeps for its cells.
class NORVLUMO_API CellGraphics {
public:
  virtual ~CellGraphics() = default;

  // Colour words: red, green, blue and opacity from the highest byte down.
  virtual std::optional<std::uint32_t> FindCellColorWord(std::int32_t tag, std::int32_t ownerTag) = 0;
  virtual std::optional<std::uint32_t> FindEntityColorWord(std::int32_t key) = 0;
  virtual bool GetCellColor(std::int32_t tag, KvRgb& color, std::int32_t mode) = 0;
  virtual bool GetCellTransparency(std::int32_t tag, std::int32_t& transparency, std::int32_t mode) = 0;
  // Its error is "Error while reading the header".
  virtual bool HasUnreadableHeader() = 0;
};

class NORVLUMO_API EntityContext {
public:
  // A document without records.
  static EntityContext& None();

  virtual ~EntityContext() = default;

  virtual const V5ContainerStruct& GetRecord() const = 0;
  virtual CKvSpecBlock* GetPartBlock() const { return nullptr; }
  virtual EntityFeatures& GetEntityFeatures();
  virtual CellNaming& GetCellNaming();
  virtual CellGraphics* GetCellGraphics() { return nullptr; }
  // The tessellation was asked for, and the document has none that could be read.
  virtual bool ShouldUseCgrGeometry() { return false; }

  // Both stay the host's. The setters give the one before.
  CKvVisitorFactory* GetVisitorFactory() const {
    return visitorFactory_ != nullptr ? visitorFactory_ : GetDefaultVisitorFactory();
  }
  CKvVisitorFactory* SetVisitorFactory(CKvVisitorFactory* factory) {
    return std::exchange(visitorFactory_, factory);
  }
  CKvCallback* GetCallback() const { return callback_; }
  CKvCallback* SetCallback(CKvCallback* callback) { return std::exchange(callback_, callback); }

private:
  CKvVisitorFactory* visitorFactory_ = nullptr;
  CKvCallback* callback_ = nullptr;
};
