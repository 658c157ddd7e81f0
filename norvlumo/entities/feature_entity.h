// Entities with a feature in the part's tree: points and curves. They are created in the same steps and have
// the same attributes; a row of data tells their kinds apart. The library makes them without a handle, too:
//
//   std::make_shared<CPoint3D>(part, body)->Create(point, nullptr);
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/result_codes.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/entity.h"
#include "norvlumo/session/visual_record.h"

namespace norvlumo {

struct EntityAttribute;

struct FeatureEntityKind {
  EntityType type;
  const char* handleClass;
  FeatureKind feature;
  int typeId;                             // among the types of the main stream; see TypeIds
  std::string_view nameStem;              // default names are this and the entity's number among its kind
  std::uint32_t PartCounters::*count;     // which the part counts here
  std::string_view styleName = "VPLine";  // the value that tells colour and line style
  std::string_view attributeType = "3FD9634160C00700";  // see GraphicAttributes

  // Materials: the first releases that know every kind of analysis, and links; the code of a link that leads
  // nowhere.
  int firstAnalysisRelease = 4;
  int firstLinkRelease = 9;
  int badReference = codes::kBadMaterialLink;
};

class FeatureEntity : public CCatV5Entity {
public:
  // Without a body the entity goes into the part's current one.
  FeatureEntity(CCatV5Part& part, std::optional<int> body, const FeatureEntityKind& kind)
      : CCatV5Entity(part, kind.type), kind_(kind), body_(body) {}

  std::uint32_t CreateRecords() override;
  int WriteGraphicAttributes() override;
  std::string GetGeometryIdText() const override;
  std::string GetSpecIdText() const override;
  const char* HandleClass() const override { return kind_.handleClass; }

  int SetColor(const KvWColor& color) override;
  int SetCurveLineType(int lineType) override;
  int SetCurveLineThickness(int thickness) override;
  int SetLayer(int layer, const char* name) override;
  int SetVisibility(KvWVisibility visibility) override;
  int AddToSelectionSet(int set) override;
  int SetPublication(const char* name) override;
  int SetParameter(const KvWParameter& parameter) override;
  int SetMaterial(const KvWMaterial& material) override;
  int SetMaterialLink(const KvWMaterialAsLink& material) override;

protected:
  // What follows once a kind has checked and taken its data: the records are built, the entity is registered,
  // its geometry and attributes are written. Gives the geometry id; -1 when there is no such body.
  int CreateInPart(const char* name);

  CCatV5Part& Part() const { return static_cast<CCatV5Part&>(*Document()); }

  // Takes ids from the part's counters and gives that of the body, which stands for the entity.
  virtual std::uint32_t CreateGeometryObjects(GeometryRecords& records) = 0;
  // The vertices and edges of that body.
  virtual std::vector<AttributeCell> Cells() const = 0;
  // Shows the entity in the record. False for kinds that leave this to their hosts.
  virtual bool BuildVisualData(CgrVisualRecord& record) const = 0;

private:
  std::uint32_t CreateFeatureRecord();
  GraphicAttributes CreateVisuRecord();
  void AddVisualRecords();

  SpecEntry* Entry() const { return Part().specStreams.main.Find(specId_); }
  BodyGraphicRecord* GraphicRecord() const;
  int ChangeStyle(const GraphicStyle& change);
  template <typename Value>
  void Journal(const EntityAttribute& attribute, const Value& value) const;
  void AddMaterialLiteral(const char* name);

  const FeatureEntityKind& kind_;
  std::optional<int> body_;
  const char* name_ = nullptr;  // the caller's, while the entity is created
  // Each can be set once.
  bool colorSet_ = false;
  bool lineTypeSet_ = false;
  bool lineThicknessSet_ = false;
  bool layerSet_ = false;
  bool visibilitySet_ = false;
  bool materialSet_ = false;
};

}  // namespace norvlumo
