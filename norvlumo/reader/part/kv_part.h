// An open part, or a CGR file that is read as one. It is the root of all its entities.
//
//   EnableDefaultLoadFeatures();
//   CKvPart* part = OpenPartDocument("wheel.CATPart", nullptr, DocumentKind::kProbe);
//   for (int i = 0; i < part->GetNodeCount(); ++i) Show(*part->GetNode(i));
//
// What a plain pointer hands out stays with the part. What a unique_ptr does is the caller's, and is asked
// only while the part is open. Indexes count from 0, and give null outside their count. Tree, names,
// links, layers, parameters, views and measures need the load option loadFeatures; materials, selection
// sets, 3D annotations and the tessellation with the colours their own option besides. Without loadCgr all
// colours of entities are preset ones.
//
// Threads may ask for its faces side by side, each by faces, loops and edges of its own: geometry, colours,
// transparency, identifiers. All else, the lists of groups among it, is for one thread, while no other asks.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/brep/clouds/kv_cloud_body.h"
#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/spec/part_product_info.h"
#include "norvlumo/reader/parameters/kv_parameter.h"

class CKvAxis;
class CKvCgr;
class CKvDesignTable;
class CKvDocProp;
class CKvFilter;
class CKvGroup;
class CKvLayer;
class CKvNamedView;
class CKvNodeObject;
class CKvPartInside;
class CKvPublicationManager;
class CKvSelectionSetFactory;
class CKvTPSSet;

class NORVLUMO_API CKvPart : public CKvEntity {
public:
  struct Parameter {
    std::string name;  // after those of its sets, but for the outermost
    std::int32_t type = KvParameterType::kNone;
    KvParameterValues values;  // the present one, then those that it may take
    std::array<double, 2> tolerance{};
  };

  // The reals of the document's header. Only the second to fourth have a known meaning.
  struct HeaderValues {
    double first = 0;
    double modelExtent = 0;      // half the width of the model's space, in millimetres
    double modelResolution = 0;  // in millimetres
    double tolerance = 0;        // that of the tessellation, where it is loaded
    double last = 0;
  };

  // What a constraint of a product takes an element for.
  enum GeometryKind : std::int32_t {
    kPointGeometry = 0,
    kLineGeometry = 1,
    kCircleGeometry = 2,
    kPlaneGeometry = 3,
    kSphereGeometry = 4,
    kCylinderGeometry = 5,
    kConeGeometry = 6,
    kCurveGeometry = 7,
    kExtrusionGeometry = 8,
    kSurfaceGeometry = 9,  // any other
    kAxisSystemGeometry = 10,
    kAxisGeometry = 11,     // of a surface, which may carry the round one: see its GetSupportSurface
    kCentreGeometry = 12,   // of a sphere
    kUnknownGeometry = 13,  // also any other curve, such as a circle in space
  };

  std::int32_t GetType() const override { return norvlumo::entity_type::kPart; }
  // The first container that could not be read; the others can be asked. ReaderError::kOpenPart for a record
  // of the geometry that was cut, when somebody asked for it.
  ReaderError GetError() const;

  // Visits the axes, then the tree if the factory makes a visitor for geometrical sets, else the groups and
  // clouds. The option showFilter selects among them. A callback serves one traversal; 0 when it asks to
  // stop.
  std::int32_t Traverse() override;
  // Both stay the host's; without its own the part takes the default one. The setters give the one before.
  CKvVisitorFactory* GetVisitorFactory() const;
  CKvVisitorFactory* SetVisitorFactory(CKvVisitorFactory* factory);
  CKvCallback* GetCallback() const;
  CKvCallback* SetCallback(CKvCallback* callback);

  // The top of the tree: reference planes, axis systems, bodies and geometrical sets.
  std::int32_t GetNodeCount();
  std::unique_ptr<CKvNodeObject> GetNode(std::int32_t index);
  // One for each body record, shown or not; null for an empty one.
  std::int32_t GetBodyGroupCount();
  CKvGroup* GetBodyGroup(std::int32_t index);
  std::vector<CKvGroup*> GetBodyGroups();
  std::int32_t GetAxisCount();
  std::unique_ptr<CKvAxis> GetAxis(std::int32_t index);
  std::vector<std::unique_ptr<CKvAxis>> GetAxes();
  std::int32_t GetCloudBodyCount();
  std::unique_ptr<CKvCloudBody> GetCloudBody(std::int32_t index);
  // The surface, curve, point or axis system of a feature or, for the id -1, of a persistent name; of several
  // faces or edges that of the first. Where it ends is told by that face or edge, its GetParent. CKV_NOTHING
  // without one, CKV_NOTHING_TO_RESOLVE without a name.
  CKv_ERROR GetElementGeometry(std::int32_t featureId, std::string_view name, CKvEntity*& geometry,
                               std::int32_t& kind);
  // 1, or -1 without the option loadCgr or a tessellation that could be read.
  std::int32_t GetCgr(CKvCgr*& reader);

  // Parameter sets are opened; a set of relations counts as a parameter, and answers CKV_NOTHING.
  CKv_ERROR CollectParameters(std::int32_t& count);
  CKv_ERROR GetParameter(std::int32_t index, Parameter& parameter);
  CKv_ERROR GetParameterObject(std::int32_t index, std::unique_ptr<CKvUserParameter>& parameter);
  // The number of design tables in the part's sets of relations.
  std::int32_t RegisterMeasureComponents();
  std::int32_t GetDesignTableCount() { return RegisterMeasureComponents(); }
  std::unique_ptr<CKvDesignTable> GetDesignTable(std::int32_t index);

  // Their number.
  std::int32_t CollectNamedViews();
  const CKvNamedView* GetNamedView(std::int32_t index);
  CKv_ERROR GetStartupView(std::unique_ptr<CKvNamedView>& view);
  // The measures of the whole part; those of a body are its group's.
  std::int32_t GetMassPropertyCount();
  CKv_ERROR GetMassProperty(std::int32_t index, std::unique_ptr<CKvMassProperty>& property);
  // Likewise the material. 0 with one and without the features, else -1.
  bool HasPositionedMaterial();
  std::int32_t GetMaterial(std::unique_ptr<CKvMaterialFeature>& material);
  // False, with null, for a part without their container, and without publications.
  bool GetSelectionSetFactory(std::unique_ptr<CKvSelectionSetFactory>& factory);
  bool GetPublicationManager(std::unique_ptr<CKvPublicationManager>& manager);
  // Null without 3D annotations, and when a container that they need is damaged.
  std::unique_ptr<CKvTPSSet> GetAnnotationSet();

  // Empty for a CGR file, and null when the container that has it is damaged.
  std::unique_ptr<CKvPartProductInfo> GetPartProductInfo();
  // Null where the document has none.
  CKvDocProp* GetDocProp();
  CKvLayer* GetLayers();
  CKvFilter* GetFilters();
  // The one that it was opened with; false for none.
  bool GetDocumentName(std::string& name) const;
  // That of its main container, by which other documents know it. It is no key: changed copies under other
  // names share it.
  CKv_ERROR GetDocumentId(std::array<std::uint8_t, 16>& identifier) const;
  CKv_ERROR GetHeaderValues(HeaderValues& values);
  // It holds sheet metal.
  bool HasShePartObject() const;

  // Of the whole part.
  bool GetTransparency(std::int32_t& transparency) const override;
  // Graphic properties by the id of a feature. Each presets its output. The status is 1 with an answer, 0 or
  // -1 without one, and for a damaged document its ReaderError negated; layers are given in place of it.
  // "Feature" asks the feature, "Entity" the bodies above it, "Body" a body and what it inherits from.
  std::int32_t GetFeatureColor(std::int32_t id, KvRgb& color) const;
  std::int32_t GetFeaturePropertyColor(std::int32_t id, KvRgb& color) const;
  std::int32_t GetEntityColor(std::int32_t id, KvRgb& color) const;
  std::int32_t GetBodyColor(std::int32_t id, KvRgb& color) const;
  std::int32_t GetFeatureLayer(std::int32_t id) const;
  std::int32_t GetFeatureGlobalLayer(std::int32_t id) const;
  std::int32_t GetBodyLayer(std::int32_t id) const;
  using CKvEntity::GetBodyLayer;
  // The kind is 1 for a group of surfaces, 2 of curves, 3 of points, 4 for a compound one, else 0.
  std::int32_t GetFeatureLineThickness(bool isEdge, std::int32_t kind, std::int32_t id,
                                       std::int32_t& thickness) const;
  std::int32_t GetFeatureLineType(bool isEdge, std::int32_t kind, std::int32_t id, std::int32_t& type) const;
  std::int32_t GetEntityLineThickness(bool isEdge, std::int32_t id, std::int32_t& thickness) const;
  std::int32_t GetEntityLineType(bool isEdge, std::int32_t id, std::int32_t& type) const;
  std::int32_t GetFeaturePropertyTransparency(std::int32_t id, std::int32_t& transparency) const;
  std::int32_t GetFeatureListTransparency(std::int32_t id, std::int32_t& transparency) const;
  std::int32_t GetEntityTransparency(std::int32_t id, std::int32_t& transparency) const;
  std::int32_t GetBodyTransparency(std::int32_t id, std::int32_t& transparency) const;
  // How the part shows surfaces, geometrical sets, bodies, curves and points that have no properties: a
  // colour as red, green and blue, for the first three a second one, then flags.
  std::array<std::uint8_t, 9> GetDefaultDisplay1() const { return GetSurfaceDisplay(0); }
  std::array<std::uint8_t, 9> GetDefaultDisplay2() const { return GetSurfaceDisplay(1); }
  std::array<std::uint8_t, 9> GetDefaultDisplay3() const { return GetSurfaceDisplay(2); }
  std::array<std::uint8_t, 5> GetDefaultDisplay4() const;
  std::array<std::uint8_t, 4> GetDefaultDisplay5() const;

private:
  // Every part is one of these.
  friend class CKvPartInside;
  CKvPart() = default;
  CKvPartInside& Inside() const;

  std::array<std::uint8_t, 9> GetSurfaceDisplay(std::size_t record) const;
};
