#include "norvlumo/entities/feature_entity.h"

#include <algorithm>
#include <utility>

#include "norvlumo/api/session.h"
#include "norvlumo/session/host_text.h"

namespace norvlumo {
namespace {

bool IsWorkDocument(const CCatV5Part& part) { return CCatiaV5Session::m_dsV5Write == &part; }

}  // namespace

int BeginGeometricalSet(CCatV5Part& part) {
  const int before = part.currentBody;
  KvWBodyProp properties;
  properties.bodyType = static_cast<int>(BodyKind::kGeometricalSet);
  if (IsWorkDocument(part)) {
    MakeBodyCurrent(part, part.CreateCurrentBody(&properties, 0));
  } else {
    part.CreateGeometricalSet(properties, 0, 0, false);
    MakeBodyCurrent(part, part.GetBodyCount());
  }
  part.bodies.Find(part.currentBody)->standsFor = before;
  return part.currentBody;
}

void MakeBodyCurrent(CCatV5Part& part, int body) {
  if (IsWorkDocument(part)) {
    part.SetCurrentBody(body);
  } else {
    part.currentBody = body;
  }
}

int FeatureEntity::CreateInPart(const char* name) {
  CCatV5Part& part = Part();
  if (!ChooseBody()) return -1;

  name_ = name;
  const int id = static_cast<int>(CreateRecords());
  if (part.IsVisualizationEnabled()) AddVisualRecords();
  part.RegisterEntity(id, shared_from_this());
  WriteGeometry();
  part.graphicAttributes.push_back({specId_, geometryId_, TakeCells()});
  return id;
}

bool FeatureEntity::ChooseBody() {
  CCatV5Part& part = Part();
  if (!body_) {
    const bool isPartBody = part.LookupBodyType(part.currentBody) == BodyKind::kPartBody;
    body_ = isPartBody ? BeginGeometricalSet(part) : part.currentBody;
  }
  return part.bodies.Find(*body_) != nullptr;
}

std::uint32_t FeatureEntity::CreateRecords() {
  specId_ = static_cast<std::uint32_t>(CreateFeatureRecord(std::exchange(name_, nullptr)));
  geometry_ = std::make_unique<GeometryRecords>(Part().release);
  geometryId_ = CreateGeometryObjects(*geometry_);
  Part().counters.recordCount += geometry_->Count();
  return geometryId_;
}

int FeatureEntity::CreateFeatureRecord(const char* name) {
  CCatV5Part& part = Part();
  const bool hasInternalSet = std::ranges::find(kind_->attributes, kTypeObject.name,
                                                &FeatureAttribute::name) != kind_->attributes.end();

  FeatureRecord feature(part, kind_->feature);
  Describe(feature, name);
  feature.SetOwner(Holder());
  if (hasInternalSet) {
    feature.entry.data.Link(kTypeObject.name, feature.number + 1);
  }

  const int number = feature.Append();
  JoinBody(number);
  if (hasInternalSet) {
    part.CreateInternalGeometricalSet(number);
  }
  return number;
}

void FeatureEntity::Describe(FeatureRecord& feature, const char* name) {
  CCatV5Part& part = Part();
  const std::uint32_t instance = ++(part.counters.*kind_->count);

  feature.entry.object.attributes.reserve(kind_->attributes.size() + 1 + kind_->lastAttributes.size());
  for (const FeatureAttribute& attribute : kind_->attributes) feature.Attributes({attribute});
  feature.Alias(kind_->alias, TakeName(name, instance));
  for (const FeatureAttribute& attribute : kind_->lastAttributes) feature.Attributes({attribute});

  for (const auto& [valueName, text] : kind_->values) {
    if (!text[part.release].empty()) feature.entry.AddValue(valueName, text[part.release]);
  }
}

std::string FeatureEntity::TakeName(const char* name, std::uint32_t instance) {
  CCatV5Part& part = Part();
  if (HasText(name)) {
    return kind_->isSolid && part.aliases.Contains(name) ? name : TakeDisplayName(part, name, {});
  }
  const std::uint32_t number = kind_->nameCount == nullptr ? instance : ++(part.counters.*kind_->nameCount);
  return TakeDisplayName(part, nullptr, std::string(kind_->nameStem) + std::to_string(number));
}

void FeatureEntity::JoinBody(int feature) {
  Body& body = *Part().bodies.Find(*body_);
  body.members.push_back(feature);
  if (kind_->isSolid && body.TakesSolids()) body.solids.push_back(feature);
  shown_ = body.shown;
}

void FeatureEntity::ShowUnder(int parent) const {
  const int feature = static_cast<int>(specId_);
  Part().graphicRecords.try_emplace(
      feature,
      BodyGraphicRecord{
          .featureId = feature, .parent = parent, .style = style_, .layer = layer_, .shown = shown_});
}

void FeatureEntity::AddVisualRecords() { AddVisualRecordsUnder(Holder()); }

void FeatureEntity::AddVisualRecordsUnder(int parent) {
  CCatV5Part& part = Part();
  const int feature = static_cast<int>(specId_);
  if (kind_->takesCurveData) part.lastCreated = {specId_, geometryId_, part.visualRecords.size()};
  ShowUnder(parent);

  CgrVisualRecord record{.feature = feature};
  if (BuildVisualData(record)) part.visualRecords.push_back(std::move(record));
}

}  // namespace norvlumo
