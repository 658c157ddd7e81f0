// CCatV5Part, a CATPart under construction. It is created with its output file, initialised once with the
// host's options, which builds the default feature tree, and filled by the entities that the host creates.
// Closing it runs the write steps, which read everything collected here.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/materials/material_look.h"
#include "norvlumo/part/body_graphic_record.h"
#include "norvlumo/part/geometry/cell_names.h"
#include "norvlumo/part/geometry/geometry_stream.h"
#include "norvlumo/part/geometry/graphic_attributes.h"
#include "norvlumo/part/part_bodies.h"
#include "norvlumo/part/part_counters.h"
#include "norvlumo/records/feature_record.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/layers.h"

namespace norvlumo {

struct ShellBuild;
class AnnotationWriter;

// What a part shows of its annotations in one view. A member that stands twice counts once.
struct CaptureMembers {
  int featureId = 0;             // object number of the capture
  std::vector<int> bodies;       // feature ids
  std::vector<int> annotations;  // annotation ids
};

// A datum of the part's annotations, and the datum targets that establish it.
struct Datum {
  int featureId = 0;         // object number of the datum; 0 while it waits for its body
  bool hasGeometry = true;   // a datum set on the part itself has none, and no targets
  std::vector<int> targets;  // object numbers
};

// The plane of a named view: origin, side vector, zenith.
struct NamedView {
  KvWVector origin, side, zenith;
  int camera = 0;  // the number of its object
};

}  // namespace norvlumo

class CCatV5Part : public CCatiaV5File {
public:
  // Opens the output file and a temporary one; setUpStatus tells whether that worked: -1 without the first,
  // -2 without the second. An existing document's identifier is kept, so that links to it hold.
  CCatV5Part(std::string_view outputPath, std::string_view existingIdentifier);
  ~CCatV5Part() override;

  // Takes release and first body from the options and builds the default content. A part of session mode also
  // takes over the journal and the visualisation switch of the session's own object.
  int InitializePart(const KvWPartOpt& options, bool fromSession);

  // Where features are built, a part stands for its main stream.
  operator norvlumo::FeatureStream() { return FeaturesIn(specStreams.main); }

  // ---- Bodies ----

  norvlumo::PartBodies bodies;
  int currentBody = 0;          // receives new geometry
  int currentSolidFeature = 0;  // feature of the last hybrid or part body made current
  bool colorFromParent = false;

  // The part's first body, as the host asked for it.
  norvlumo::BodyKind mainBodyKind = norvlumo::BodyKind::kGeometricalSet;
  KvWBodyProp mainBodyProperties;
  // The part begins with a hybrid body in place of a part body.
  bool HasHybridDesign() const {
    return mainBodyKind == norvlumo::BodyKind::kHybridBody ||
           mainBodyKind == norvlumo::BodyKind::kOrderedGeometricalSet;
  }

  int GetBodyCount() const { return bodies.Count(); }
  // The kind of a body; that of a part body for an unknown number.
  norvlumo::BodyKind LookupBodyType(int number) const;
  // -1 for an unknown number.
  int GetBodyFeatureId(int number) const;
  bool GetBodyVisibility(int number) const;
  void AddBodyHandle(int number);
  bool HasBodyHandle(int number) const;
  // The first body with that feature; -1 when none has it.
  int FindBodyByRecordId(int featureId) const { return bodies.FindByFeature(featureId); }

  // Each adds a body and gives its object number. Part bodies are made around the solid that they hold, if
  // any; the others go into a parent, told by its feature and body number, or into the part itself.
  int CreateMechanicalBody(int solidFeature, const KvWBodyProp& properties);
  int CreateHybridBody(const KvWBodyProp& properties, int parentFeature, int parentNumber);
  int CreateGeometricalSet(const KvWBodyProp& properties, int parentFeature, int parentNumber, bool ordered);

  // How bodies and entities look in the part's tessellation, by object number; kept while that is built.
  std::map<int, norvlumo::BodyGraphicRecord> graphicRecords;
  // The entity created last, which the visual data of curves refer to; and the cells of curves, by geometry
  // id.
  struct {
    std::uint32_t feature = 0;
    std::uint32_t geometry = 0;
    std::size_t firstVisualRecord = 0;  // none of its own stands in front of this one
  } lastCreated;
  std::map<std::uint32_t, norvlumo::CurveCells> curveCells;

  // ---- Parameters, materials, display ----

  // 0; -13001 when the owner has a parameter of that name already; -1 when the release doesn't know its type.
  int AddBodyParameters(const KvWParameter& parameter, int body);
  int AddEntityParameters(const KvWParameter& parameter, int featureId);
  int RegisterParameter(int owner, const KvWParameter& parameter);
  // Gives the literal's object number, 0 when the release doesn't know the parameter's type.
  int WriteParameterLiteral(const KvWParameter& parameter, int owner);

  // The literal that names the material of a body or entity. Gives its object number.
  int CreateMaterialLiteral(int owner, std::string_view materialName, bool inTree);
  // The records of a material or link, in the material stream. A feature that has a material loses it.
  void WriteMaterialRecords(const KvWMaterialGeneric& material, int owner);
  // Gives a body or set that exists already a material, in place of any that it has.
  void SetBodyMaterial(int feature, std::unique_ptr<KvWMaterialGeneric> material);
  std::map<int, int> materialLiterals;                  // by the body or part that has the material
  std::map<int, int> positionedMaterials;               // records of the material stream, by their bearers
  std::map<int, norvlumo::MaterialLook> materialLooks;  // in the tessellation, by their bearers
  std::map<int, KvWLighting> linkedMaterialLights;      // by their ids in the material document
  norvlumo::MaterialLook LookOf(const KvWMaterialGeneric& material) const;

  // Materials that are written at close, by the feature that they are applied to; 2 is the part itself.
  std::map<int, std::unique_ptr<KvWMaterialGeneric>> pendingMaterials;
  std::optional<KvWDisplayProp> displayProperties;  // of the part itself: visibility and transparency
  bool linkedMaterialAdded = false;                 // to its material document
  // Applies a material of the linked material document to the first body. -1 for anything but a link.
  int LinkFirstBodyMaterial(const KvWMaterialGeneric& material);

  // ---- Types and counters ----

  norvlumo::PartCounters counters;

  // ---- Layers, views, selection sets, publications, captures ----

  std::vector<norvlumo::Layer> layers;  // numbers 0 and 1 exist in every part
  std::vector<norvlumo::LayerFilter> filters;
  std::vector<norvlumo::ElementReference> publications;
  // Names, as they are stored, and whole elements are published once. 0, or the code of what is in the way
  // first: -8201 the name, -8203 the element.
  int Publish(norvlumo::ElementReference element);
  bool IsPublishedName(const std::string& name) const { return publishedNames_.contains(name); }
  // Faces and edges are published when their body is made. Until then their name is taken for as long as the
  // text that this gives is held.
  std::shared_ptr<const std::string> ReserveName(const std::string& name);
  bool IsReservedName(const std::string& name) const;
  std::set<std::string, std::less<>> selectionSetNames;                // by which hosts created them
  std::multimap<int, norvlumo::ElementReference> selectionSetMembers;  // by set id
  std::set<std::pair<int, int>> selectedFeatures;                      // of entities, with the sets' ids
  std::vector<norvlumo::CaptureMembers> captures;
  std::vector<norvlumo::NamedView> namedViews;
  std::vector<norvlumo::Datum> datums;
  std::map<std::string, int, std::less<>> datumLabels;  // label to number, from 1

  // See norvlumo::AddLayer. Always 0.
  int AddLayer(int number, const char* name);
  // The layers and filters that every part starts with.
  int WriteLayerRecords();
  int WriteLayersFilterRecords();

  int CreateSelectionSet(std::string_view name);
  int GetSelectionSetCount() const { return selectionSetCount_; }
  bool AddSelectionSetMember(int set, norvlumo::ElementReference member) {
    selectionSetMembers.emplace(set, std::move(member));
    return true;
  }

  // ---- 3D annotations ----

  // On the part itself. 0, or the code that refuses the annotation.
  int SetAnnotation(KvWDrwDatumTarget* annotation) override;
  int SetAnnotation(KvWDrwDatumElement* annotation) override;
  int SetAnnotation(KvWDrwRoughness* annotation) override;
  int SetAnnotation(KvWDrwGeometricalTolerance* annotation) override;
  int SetAnnotation(KvWDrwNoteObjectAttribute* annotation) override;
  int SetAnnotation(KvWDrwFlagNote* annotation) override;
  int SetAnnotation(KvWDrwText* annotation) override;

  int annotationSet = 0;                  // object number of the feature that lists all annotations
  std::map<int, int> annotationFeatures;  // annotation id to object number
  std::shared_ptr<norvlumo::AnnotationWriter> annotationWriter;  // null until they are prepared
  // Sets up the annotation container for the part's first annotation or capture, and marks the part as
  // annotated. Later calls do nothing.
  void PrepareAnnotations();
  // The number of annotations so far, which is the id of the last one.
  int GetAnnotationCount() const { return annotationCount_; }
  int CountAnnotation() { return ++annotationCount_; }
  // Projects a capture or an annotation on a plane; gives the view's object number.
  int WriteTPSView(const KvWPlane& plane, bool textList);
  // Adds the capture, which shows nothing yet, to the captures.
  int WriteTPSCapture(const KvWCapture& capture, int view);

  // ---- Links ----

  // For the types of features that not every part has: also lists the catalog in the part's manager.
  void LinkFeatureCatalog(norvlumo::Catalog catalog);
  void LinkStandardCatalogs();

  // ---- Features that get a list of their parameters or materials when the part is closed ----

  // By body feature the object numbers of its parameters, which go in front of the features in its list.
  std::multimap<int, int> bodyParameterSets;
  std::multimap<int, int> entityLiterals;  // by entity feature its parameters, material and coloured faces

  void CompleteBodyParameterLists();
  void CompleteCurveMaterialLists();

  // The features of annotated cells, which name the scope of their body when the part is closed.
  std::vector<int> annotatedCells;
  void CompleteCellScopes();

  // ---- Geometry and its attributes ----

  // Writes the geometry of all entities that wait for it.
  void WritePendingGeometry();
  std::vector<norvlumo::AxisSystemAttribute> axisSystems;
  int currentAxisSystem = 0;                  // object number of the newest
  bool hasCurrentAxisLineTypeOfHost = false;  // its host chose the type of its lines
  const std::unique_ptr<norvlumo::ShellBuild> shellBuild;

  // Of each feature with a body, first of the reference planes.
  std::vector<norvlumo::GraphicAttributes> graphicAttributes;
  // The bodies that are not hidden, by rising id.
  std::vector<std::uint32_t> ShownBodies() const;

  // ---- Default content, built when the part is initialised ----

  // Builds the features below, in this order. They refer to each other by fixed object numbers.
  void BuildDefaultSpecTree();
  int CreateMainBody();
  void CreatePartRoot();
  void CreateDefaultValuesBag();
  void CreateMechanicalPartProperties();
  // The set in which planes, points and curves keep what they are made of. It follows its feature at once.
  void CreateInternalGeometricalSet(int feature);
  void CreateStandardLayersAndFilters();

  // ---- What features learn when the part is closed ----

  // Runs the steps below, in the order in which they build on each other. To be called once, before the main
  // spec stream is written. Without extras it leaves out the root's looks, captures, materials and
  // parameters.
  void CompleteSpecRecords(bool withExtras = true);
  void FinishBodyRecords();
  // Drops links that lead nowhere, which settles whether the part has materials.
  void SettleMaterials();
  void WriteBodyMaterial(int owner, const KvWMaterialGeneric& material, int body);
  void UpdateCatalogLinks();
  // Adds a feature to the list of the part's root.
  void AppendRootFeature(int feature);
  void AddPartRootProperties();
  void CompleteAnnotationSet();
  void CompleteDatumTargetLinks();
  void CompleteCaptureLinks();
  void WriteParameterSet();

  // ---- Write steps ----

  int BeginWrite() override;
  int WriteContent() override;
  int WriteMainContainers() override;
  int WriteOptionalContainers() override;

  // Spec streams, in the form of the part's release.
  void WritePartSpecStream();
  void WriteProductStructureStream();
  // In the plain form, which ends with V5R20. Closing a part uses it for the selection sets only.
  enum class SpecKind { kFeatures = 1, kSelectionSets = 2 };
  void WriteSpecStreamOfKind(SpecKind specKind);
  void WriteMaterialStream();
  void WriteCameraStream();
  void WriteAnnotationStream();
  void WriteAnnotationStdStream();
  void WriteAnnotationCatalogStream();

  // The product structure that a part carries. The catalog manager comes first; BuildProductStructure adds
  // all that follows.
  void BuildProductStructure();
  int AddCatalogManagerRecord();
  int AddRootProductRecord(const KvWFileProperties& properties);
  int AddBagRepRecord();
  int AddShapeRepRecord();
  int AddConnectorRecord(const norvlumo::ElementReference& publication);
  int AddPublicationRecord(const norvlumo::ElementReference& publication);
  int CompleteConnectorList();
  int CompletePubConnectorList();

  int CompleteSelectionSetMembers();
  int CreateSelectionSetMemberRecord(const norvlumo::ElementReference& member);

  void WriteGeometryGroup();
  void WriteGraphicAttributeGroup();
  // The entities that are shown, and the features that made them.
  std::vector<std::uint8_t> BuildSeeBodyStream() const;
  std::vector<std::uint8_t> BuildBRepModeStream() const;
  void WriteStandardStream();
  void WriteVisualisationGroup();
  // The containers of 3D annotations, which lie inside that of the drafting.
  void WriteAnnotationGroup();
  void WriteAnnotationReleaseBlock();
  void WriteAnnotationClosingBlock();

private:
  void ListMembers(const norvlumo::Body& body);
  void HideSolids(const norvlumo::Body& body);
  void SetSelectionSetMembers(SpecEntry& set, const std::string& members, std::int32_t count) const;

  std::set<std::pair<int, std::string>> parameterNames_;  // by owner
  std::string existingIdentifier_;
  std::vector<norvlumo::Catalog> featureCatalogs_{norvlumo::catalogs::kLiterals,
                                                  norvlumo::catalogs::kMechanicalModeler,
                                                  norvlumo::catalogs::kHybridShape};
  int selectionSetCount_ = 0;
  // Positions among the publications, by name and by the feature of a whole element.
  std::map<std::string, std::size_t> publishedNames_;
  std::map<int, std::size_t> publishedFeatures_;
  std::map<std::string, std::weak_ptr<const std::string>> reservedNames_;
  std::vector<int> connectors_;  // object numbers in the product structure, one for each publication
  int annotationCount_ = 0;
};
