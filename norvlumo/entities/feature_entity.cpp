#include "norvlumo/entities/feature_entity.h"

#include <utility>

#include "norvlumo/format/hex_text.h"

namespace norvlumo {
namespace {

std::string IdText(std::uint32_t id) {
  std::string text;
  AppendHexNumber(text, id);
  return text;
}

// Part bodies hold solids only: where one is current, a new geometrical set takes its place.
int CurrentWireBody(CCatV5Part& part) {
  if (part.GetCurrentBodyType() == static_cast<int>(BodyKind::kPartBody)) {
    KvWBodyProp properties;
    properties.bodyType = static_cast<int>(BodyKind::kGeometricalSet);
    part.SetCurrentBody(part.CreateCurrentBody(&properties, 0));
  }
  return part.currentBody;
}

}  // namespace

std::string FeatureEntity::GetGeometryIdText() const { return IdText(geometryId_); }
std::string FeatureEntity::GetSpecIdText() const { return IdText(specId_); }

int FeatureEntity::CreateInPart(const char* name) {
  CCatV5Part& part = Part();
  if (!body_) body_ = CurrentWireBody(part);
  if (part.bodies.Find(*body_) == nullptr) return -1;

  name_ = name;
  const int id = static_cast<int>(CreateRecords());
  if (part.IsVisualizationEnabled()) AddVisualRecords();
  part.RegisterEntity(id, shared_from_this());
  WriteGeometry();
  WriteGraphicAttributes();
  return id;
}

std::uint32_t FeatureEntity::CreateRecords() {
  specId_ = CreateFeatureRecord();
  geometry_ = std::make_unique<GeometryRecords>(Part().releaseIndex);
  geometryId_ = CreateGeometryObjects(*geometry_);
  return geometryId_;
}

std::uint32_t FeatureEntity::CreateFeatureRecord() {
  CCatV5Part& part = Part();
  const char* name = std::exchange(name_, nullptr);
  const std::uint32_t instance = ++(part.counters.*kind_.count);

  FeatureRecord feature(part, kind_.feature);
  feature.Identify();
  feature.entry.object.rootMark = instance;
  feature.Attributes({{"Type", "801C180000E8D41C", "9FFE"},
                      {"TypeObject", "808A2A0000E8D41A", "FEFE"},
                      {"VisuGraph", "8020180000E8C01C", "8001000020FE"},
                      {"Activity", "D76BE9D41704", "FEFE"},
                      {"NewActivity", "D76DE9D40804", "FEFE"}});
  feature.Alias("8025180000E8C012",
                TakeDisplayName(part, name, std::string(kind_.nameStem) + std::to_string(instance)));
  feature.Attributes({{"FromExternalSpecification", "D4CAE9D41A04", "FEFEFE"}});
  feature.SetOwner(part.UseBodyFeatureId(*body_), kind_.typeId);
  feature.DataAttributes({{"TypeObject", EncodeInteger(feature.number + 1), "FE"}});
  if (part.releaseIndex < 7) feature.entry.AddValue("FromArtToShape", "8382");
  feature.entry.AddValue("VPGlobal", part.releaseIndex == 0 ? "8EE9842200" : EncodeVisibility(true));

  const int number = feature.Append();
  part.bodies.Find(*body_)->members.push_back(number);
  part.CreateInternalGeometricalSet(number,
                                    {"808A2A0000", "80E96A4749", "802FD479A6", "8019180000", "801B180000"});
  shown_ = part.GetBodyVisibility(*body_);
  return static_cast<std::uint32_t>(number);
}

void FeatureEntity::AddVisualRecords() {
  CCatV5Part& part = Part();
  const int feature = static_cast<int>(specId_);
  const int bodyFeature = part.GetBodyFeatureId(*body_);
  part.lastCreated = {specId_, geometryId_};
  part.graphicRecords[feature] = {.featureId = feature, .parent = bodyFeature};

  CgrVisualRecord record{.feature = feature, .bodyFeature = bodyFeature};
  if (BuildVisualData(record)) part.visualRecords.push_back(std::move(record));
}

GraphicAttributes FeatureEntity::CreateVisuRecord() {
  std::vector<AttributeCell> cells = Cells();
  const std::uint32_t id = Part().counters.TakeAttributeIds(static_cast<std::uint32_t>(cells.size()));
  return {.id = id,
          .type = kind_.attributeType,
          .feature = specId_,
          .body = geometryId_,
          .cells = std::move(cells)};
}

int FeatureEntity::WriteGraphicAttributes() {
  Part().WriteAttributes(CreateVisuRecord());
  return 0;
}

}  // namespace norvlumo
