// Entities with a feature in the part's tree: points, curves, axis systems, datum planes, sheets and solids.
// They are created in the same steps and have the same attributes; a row of data tells their kinds apart. The
// library makes them without a handle, too:
//
//   std::make_shared<CPoint3D>(part, body)->Create(point, nullptr);
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/annotations/annotated_geometry.h"
#include "norvlumo/api/codes.h"
#include "norvlumo/format/release.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/entity.h"
#include "norvlumo/session/visual_record.h"

namespace norvlumo {

struct EntityAttribute;

// A named value of a feature. Releases for which the text is empty have none.
struct FeatureValue {
  std::string_view name;
  ByRelease<std::string_view> text;
};

// Rows that many kinds have.
inline constexpr FeatureAttribute kTypeObject{"TypeObject", {0, kSource | kComponent}};
inline constexpr FeatureAttribute kVisuGraph{"VisuGraph", {2, kInteger}, "8001000020FE"};
inline constexpr FeatureAttribute kActivity{"Activity", {1643, kSource | kReference | kUnset}};
inline constexpr FeatureAttribute kNewActivity{"NewActivity", {1645, kSource | kBoolean | kUnset}};
inline constexpr FeatureAttribute kAlgorithm{"_AlgorithmConfiguration", {1, kList | kByte}};
inline constexpr FeatureAttribute kFromExternal[] = {
    {"FromExternalSpecification", {970, kSource | kComponent | kUnset}}};
inline constexpr FeatureValue kArtToShape{"FromArtToShape", {{kR10, "8382"}}};
inline constexpr FeatureValue kEarlyArtToShape{"FromArtToShape", {{kR10, "8382"}, {kR17, ""}}};
inline constexpr FeatureValue kShownOnNoLayer{"VPGlobal", {{kR10, "8EE9842200"}, {kR11, "8EEA84C4FF00"}}};

// Those of points, lines and circles.
inline constexpr FeatureAttribute kTypedAttributes[] = {
    {"Type", {1, kSource | kInteger}, "9FFE"}, kTypeObject, kVisuGraph, kActivity, kNewActivity};
inline constexpr FeatureValue kTypedValues[] = {kEarlyArtToShape, kShownOnNoLayer};

struct FeatureEntityKind {
  EntityType type;
  const char* handleClass;
  FeatureKind feature;
  std::string_view nameStem = {};                    // default names are this and a number
  std::uint32_t PartCounters::*count = nullptr;      // the entity's number among its kind
  std::uint32_t PartCounters::*nameCount = nullptr;  // for default names that have numbers of their own
  bool isSolid = false;                              // whose names may repeat

  // The attributes in front of the display name, and after it. With "TypeObject" among them the feature has
  // an internal geometrical set.
  std::span<const FeatureAttribute> attributes = kTypedAttributes;
  AttributeHead alias = {969, kString};
  std::span<const FeatureAttribute> lastAttributes = kFromExternal;
  std::span<const FeatureValue> values = kTypedValues;
  // The values that tell colour and transparency, and line style.
  std::string_view colorName = "VPLine";
  std::string_view lineStyleName = "VPLine";

  // Clouds have a name of their own in the journal's entries of attributes, and spell the transparency
  // differently.
  const char* cloudJournalClass = nullptr;

  // In the part's tessellation: the visual data of curves refer to it; it shows its layer.
  bool takesCurveData = true;
  bool showsLayer = true;

  // Materials: the first releases that know every kind of analysis, and links; the code of a link that leads
  // nowhere.
  Release firstAnalysisRelease = kR14;
  Release firstLinkRelease = kR19;
  int badReference = codes::kBadMaterialLink;
};

// Adds a geometrical set to the part and makes it current. Gives its number.
int BeginGeometricalSet(CCatV5Part& part);
// Through the module where the part is its work document, so that log and journal tell of it.
void MakeBodyCurrent(CCatV5Part& part, int body);

class FeatureEntity : public CCatV5Entity {
public:
  // Without a body the entity goes into the part's current one.
  FeatureEntity(CCatV5Part& part, std::optional<int> body, const FeatureEntityKind& kind)
      : CCatV5Entity(part, kind.type), kind_(&kind), body_(body) {}

  std::uint32_t CreateRecords() override;
  bool HasFeature() const override { return true; }
  const char* HandleClass() const override { return kind_->handleClass; }
  virtual AnnotationAnchors Anchors() const { return {}; }
  // Gives the entity its place in the part's tessellation, unless it has one.
  void ShowInBody() const { ShowUnder(Holder()); }

  int SetColor(const KvWColor& color) override;
  int SetTransparency(int transparency) override;
  int SetCurveLineType(int lineType) override;
  int SetCurveLineThickness(int thickness) override;
  int SetLayer(int layer, const char* name) override;
  int SetVisibility(KvWVisibility visibility) override;
  int AddToSelectionSet(int set) override;
  int SetPublication(const char* name) override;
  int SetParameter(const KvWParameter& parameter) override;
  int SetMaterial(const KvWMaterial& material) override;
  int SetMaterialLink(const KvWMaterialAsLink& material) override;
  int SetAnnotation(AnnotationPointer annotation) override;

protected:
  // What follows once a kind has checked and taken its data: the records are built, the entity is registered,
  // its geometry and attributes are written. Gives the geometry id; -1 when there is no such body.
  int CreateInPart(const char* name);

  CCatV5Part& Part() const { return static_cast<CCatV5Part&>(*Document()); }
  SpecEntry* Entry() const { return Part().specStreams.main.Find(specId_); }
  // The feature in which the entity stands, and whose looks it has where it has none. -1 for one that was
  // refused: handles of clouds can keep it, and take its picture.
  virtual int Holder() const { return Part().GetBodyFeatureId(body_.value_or(-1)); }
  // The feature that bears the entity's layer and material.
  virtual int Bearer() const { return static_cast<int>(specId_); }
  virtual void HideFeature(SpecEntry& entry) { Hide(entry); }
  // Takes the copy of a material or link that has passed all checks.
  virtual void ApplyMaterial(std::unique_ptr<KvWMaterialGeneric> material);

  // ---- The steps of the creation ----

  // Settles the body; false when there is none. Part bodies hold solids only: where one is current, a new
  // geometrical set takes its place.
  virtual bool ChooseBody();
  // Appends the feature, lists it in its body and gives its number.
  virtual int CreateFeatureRecord(const char* name);
  // Takes ids from the part's counters and gives that of the body, which stands for the entity.
  virtual std::uint32_t CreateGeometryObjects(GeometryRecords& records) = 0;
  // The faces, edges and vertices of that body that can be named. Asked once.
  virtual std::vector<AttributeCell> TakeCells() = 0;
  virtual void AddVisualRecords();
  // Shows the entity in the record. False for kinds that leave this to their hosts.
  virtual bool BuildVisualData(CgrVisualRecord&) const { return false; }

  // For kinds that build their feature themselves: all that their row tells of it.
  void Describe(FeatureRecord& feature, const char* name);
  void JoinBody(int feature);
  // Adds the graphic record, and the visual record if there is one, under that feature.
  void AddVisualRecordsUnder(int parent);

  const FeatureEntityKind* kind_;
  std::optional<int> body_;

private:
  void ShowUnder(int parent) const;
  std::string TakeName(const char* name, std::uint32_t instance);

  BodyGraphicRecord* GraphicRecord(int feature) const;
  int ChangeStyle(std::string_view name, const GraphicStyle& change);
  template <typename Value>
  void Journal(const EntityAttribute& attribute, const Value& value) const;

  GraphicStyle style_;
  std::optional<int> layer_;  // in the tessellation
  // Each can be set once.
  bool colorSet_ = false;
  bool transparencySet_ = false;
  bool lineTypeSet_ = false;
  bool lineThicknessSet_ = false;
  bool layerSet_ = false;
  bool materialSet_ = false;
  bool visibilitySet_ = false;
  const char* name_ = nullptr;  // the caller's, while the entity is created
};

}  // namespace norvlumo
