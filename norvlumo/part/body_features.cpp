// Part bodies, hybrid bodies and geometrical sets. A body's feature is built when the host creates it; the
// list of what the body holds follows when the part is closed.
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "norvlumo/format/texts.h"
#include "norvlumo/materials/material_records.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/display_ranges.h"

using norvlumo::Body;
using norvlumo::BodyKind;
using norvlumo::ChangeGraphicStyle;
using norvlumo::FeatureKind;
using norvlumo::FeatureRecord;
using norvlumo::GraphicStyle;
using norvlumo::IntegerValue;
using norvlumo::IsColor;
using norvlumo::kPartRoot;
using norvlumo::SetMembers;
using norvlumo::TakeDisplayName;
using namespace norvlumo::attribute_forms;

namespace {

constexpr FeatureKind kPartBody{.name = "MechanicalTool",
                                .className = "MechanicalTool",
                                .classFlags = norvlumo::kNumbered,
                                .objectClass = 17,
                                .type = {norvlumo::catalogs::kMechanicalModeler, "MechanicalTool"}};

constexpr FeatureKind kHybridBody{.name = "HybridBody",
                                  .className = "HybridBody",
                                  .classFlags = norvlumo::kNumbered,
                                  .objectClass = 17,
                                  .type = {norvlumo::catalogs::kMechanicalModeler, "HybridBody"}};

constexpr FeatureKind kGeometricalSet{.name = "Open_body",
                                      .className = "GSMTool",
                                      .classFlags = norvlumo::kNumbered,
                                      .objectClass = 1,
                                      .type = {norvlumo::catalogs::kMechanicalModeler, "GSMTool"}};

// A material that the release can hold, or a link that leads to one.
std::unique_ptr<KvWMaterialGeneric> TakeMaterial(CCatV5Part& part, const KvWBodyProp& properties) {
  std::unique_ptr<KvWMaterialGeneric> material =
      norvlumo::AcceptMaterial(properties.GetMaterial(), part.release);
  if (material == nullptr || norvlumo::NameOfMaterial(part, *material) == nullptr) return nullptr;
  part.content.materials = true;
  return material;
}

// The name of a body without one tells the part's first solid body from the others.
std::string DefaultName(const KvWBodyProp& properties, int count, bool isFirstSolid) {
  if (!norvlumo::HasText(properties.name) && isFirstSolid) return "PartBody";
  return "Body." + std::to_string(count);
}

void AddLineStyle(SpecEntry& entry, std::string_view name, int type, int thickness, int lastType = 7) {
  GraphicStyle style;
  if (norvlumo::IsInRange(type, 1, lastType)) style.lineType = type;
  if (norvlumo::IsLineThickness(thickness)) style.lineThickness = thickness;
  if (style.lineType || style.lineThickness) ChangeGraphicStyle(entry, name, style);
}

bool IsShown(const KvWBodyProp& properties) { return properties.visibility != KvW_HIDE; }

void AddVisibility(CCatV5Part& part, SpecEntry& entry, const KvWBodyProp& properties) {
  int layer = norvlumo::kNoLayer;
  if (norvlumo::IsLayer(properties.layer)) {
    layer = properties.layer;
    part.AddLayer(layer, properties.layerName);
  }
  entry.AddValue("VPGlobal", norvlumo::EncodeVisibility(IsShown(properties), layer));
}

void AddGraphicRecord(CCatV5Part& part, const KvWBodyProp& properties, int feature, int parent) {
  norvlumo::BodyGraphicRecord& record = part.graphicRecords[feature];
  record.featureId = feature;
  record.parent = parent;
  record.shown = IsShown(properties);
  if (IsColor(properties.color)) record.style.color = properties.color;
  if (norvlumo::IsLayer(properties.layer)) record.layer = properties.layer;
}

void PutIntoTree(CCatV5Part& part, int feature, int parentNumber) {
  if (Body* parent = part.bodies.Find(parentNumber)) {
    parent->members.push_back(feature);
  } else {
    part.AppendRootFeature(feature);
  }
}

}  // namespace

int CCatV5Part::CreateMainBody() {
  switch (mainBodyKind) {
    case BodyKind::kHybridBody:
      return CreateHybridBody(mainBodyProperties, 0, 0);
    case BodyKind::kOrderedGeometricalSet:
      return CreateHybridBody({}, 0, 0);
    case BodyKind::kPartBody:
      return CreateMechanicalBody(0, mainBodyProperties);
    default:
      return CreateMechanicalBody(0, {});
  }
}

int CCatV5Part::CreateMechanicalBody(int solidFeature, const KvWBodyProp& properties) {
  std::unique_ptr<KvWMaterialGeneric> material = TakeMaterial(*this, properties);
  const int count = bodies.Count(BodyKind::kPartBody) + 1;
  const bool isFirst = count == 1 && bodies.Count(BodyKind::kHybridBody) == 0;

  FeatureRecord body(*this, kPartBody);
  body.Attributes(
      {{"_FtrList", {1, kList | kSource | kComponent}}, {"ResultOUT", {0, kResult | kReference | kUnset}}});
  body.Alias({969, kString},
             TakeDisplayName(*this, properties.name, DefaultName(properties, count, isFirst)));
  if (material != nullptr) norvlumo::AddMaterialLiteralLink(body.entry.object);
  body.SetOwner(kPartRoot);
  AddVisibility(*this, body.entry, properties);
  if (IsColor(properties.color)) ChangeGraphicStyle(body.entry, "VPMesh", {.color = properties.color});
  AddLineStyle(body.entry, "VPEdge", properties.edgeLineType, properties.edgeLineThickness);

  const int feature = body.Append();
  AppendRootFeature(feature);
  Body added{.kind = BodyKind::kPartBody, .featureId = feature, .shown = IsShown(properties)};
  if (solidFeature > 0) {
    added.solids.push_back(solidFeature);
    added.members.push_back(solidFeature);
  }
  bodies.Add(std::move(added));
  if (material != nullptr) pendingMaterials[feature] = std::move(material);
  AddGraphicRecord(*this, properties, feature, kPartRoot);
  return feature;
}

int CCatV5Part::CreateHybridBody(const KvWBodyProp& properties, int parentFeature, int parentNumber) {
  std::unique_ptr<KvWMaterialGeneric> material = TakeMaterial(*this, properties);
  const int count = bodies.Count(BodyKind::kHybridBody) + 1;
  const bool isFirst = count == 1 && bodies.Count(BodyKind::kPartBody) == 0;

  FeatureRecord body(*this, kHybridBody);
  body.Attributes({{"_FtrList", {1, kList | kSource | kComponent}}});
  body.Alias({969, kString},
             TakeDisplayName(*this, properties.name, DefaultName(properties, count, isFirst)));
  if (material != nullptr) norvlumo::AddMaterialLiteralLink(body.entry.object);
  body.SetOwner(parentNumber == 0 ? kPartRoot : parentFeature);
  for (const std::string_view name : {"Identifier", "OwnerName"}) {
    if (SpecAttrValueRecord* value = body.entry.FindValue(name)) value->value = "8F";
  }
  AddVisibility(*this, body.entry, properties);
  if (IsColor(properties.color)) ChangeGraphicStyle(body.entry, "VPMesh", {.color = properties.color});
  AddLineStyle(body.entry, "VPLine", properties.curveLineType, properties.curveLineThickness);
  AddLineStyle(body.entry, "VPEdge", properties.edgeLineType, properties.edgeLineThickness);

  const int feature = body.Append();
  PutIntoTree(*this, feature, parentNumber);
  bodies.Add({.kind = BodyKind::kHybridBody,
              .featureId = feature,
              .shown = IsShown(properties) && GetBodyVisibility(parentNumber)});
  if (material != nullptr) pendingMaterials[feature] = std::move(material);
  AddGraphicRecord(*this, properties, feature, parentFeature == 0 ? kPartRoot : parentFeature);
  return feature;
}

int CCatV5Part::CreateGeometricalSet(const KvWBodyProp& properties, int parentFeature, int parentNumber,
                                     bool ordered) {
  const std::unique_ptr<KvWMaterialGeneric> material = TakeMaterial(*this, properties);
  const int count =
      bodies.Count(BodyKind::kGeometricalSet) + bodies.Count(BodyKind::kOrderedGeometricalSet) + 1;

  FeatureRecord set(*this, kGeometricalSet);
  if (count == 1) set.entry.object.objectClass = 33;
  set.Attributes({{"_FtrList", {1, kList | kSource | kComponent | kUnset}}});
  if (ordered) set.Attributes({{"_Type", {451, kInteger}, IntegerValue(1)}});
  if (norvlumo::HasText(properties.name)) {
    set.Alias({969, kString}, TakeDisplayName(*this, properties.name, DefaultName(properties, count, false)));
  }
  if (material != nullptr) norvlumo::AddMaterialLiteralLink(set.entry.object);
  set.SetOwner(parentFeature == 0 ? kPartRoot : parentFeature);
  AddVisibility(*this, set.entry, properties);
  if (IsColor(properties.color) && !colorFromParent) {
    ChangeGraphicStyle(set.entry, "VPMesh", {.color = properties.color});
  }
  AddLineStyle(set.entry, "VPLine", properties.curveLineType, properties.curveLineThickness);
  AddLineStyle(set.entry, "VPEdge", properties.edgeLineType, properties.edgeLineThickness, 127);

  const int feature = set.Append();
  // An ordered set without a body number for its parent belongs to the main body.
  PutIntoTree(*this, feature, ordered && parentNumber == 0 && parentFeature != 0 ? 1 : parentNumber);
  bodies.Add({.kind = ordered ? BodyKind::kOrderedGeometricalSet : BodyKind::kGeometricalSet,
              .featureId = feature,
              .shown = IsShown(properties) && GetBodyVisibility(parentNumber)});
  if (material != nullptr) WriteBodyMaterial(feature, *material, GetBodyCount());
  AddGraphicRecord(*this, properties, feature, parentFeature == 0 ? kPartRoot : parentFeature);
  return feature;
}

// Adds to a body's data part what the body holds, the solid that it shows, and its material.
void CCatV5Part::ListMembers(const Body& body) {
  if (body.members.empty()) return;
  SpecEntry& entry = specStreams.main.At(body.featureId);
  SetMembers(entry, body.members);

  if (body.kind == BodyKind::kPartBody && body.Result() != 0) {
    entry.data.Link("ResultOUT", body.Result());
    entry.object.FindAttribute("ResultOUT")->head.form = kResult | kReference;
  }
  if (const auto material = materialLiterals.find(body.featureId); material != materialLiterals.end())
    entry.data.Link("MaterialLiteral", material->second);
}

// A part body hides with all its solids. Else each hides alone, but for the first of a part body: readers
// take its state for that of all, so that only the lists of what is shown and the tessellation leave it out.
void CCatV5Part::HideSolids(const Body& body) {
  const bool isPartBody = body.kind == BodyKind::kPartBody;
  if (isPartBody && !body.solids.empty() && body.hiddenSolids.size() == body.solids.size()) {
    norvlumo::Hide(specStreams.main.At(body.featureId));
    graphicRecords.at(body.featureId).shown = false;
    return;
  }
  for (const int solid : body.hiddenSolids) {
    if (!isPartBody || solid != body.solids.front()) norvlumo::Hide(specStreams.main.At(solid));
  }
}

void CCatV5Part::FinishBodyRecords() {
  const auto writeMaterialOf = [this](int owner, int body) {
    const auto pending = pendingMaterials.extract(owner);
    if (!pending.empty()) WriteBodyMaterial(owner, *pending.mapped(), body);
  };
  writeMaterialOf(kPartRoot, 0);
  for (int number = 1; number <= GetBodyCount(); ++number) writeMaterialOf(GetBodyFeatureId(number), number);
  pendingMaterials.clear();
  for (const auto& [number, body] : bodies.All()) {
    ListMembers(body);
    HideSolids(body);
  }
}
