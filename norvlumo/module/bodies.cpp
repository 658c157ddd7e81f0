// The bodies and geometrical sets that hosts add to a part, and which may stand in which.
#include <algorithm>
#include <cstring>
#include <string>

#include "norvlumo/api/codes.h"
#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/materials/material_records.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/host_text.h"

namespace norvlumo {
namespace {

using codes::kMisplacedBody, codes::kOrderedSetMisplaced;

// 0 when a parent can hold a new body, else the code of the refusal. Rows are the kinds of the new body,
// columns those of the parent. The two kinds of geometrical set do not nest in each other.
constexpr int kNesting[][4] = {
    {0, kMisplacedBody, kMisplacedBody, kOrderedSetMisplaced},         // geometrical set
    {kMisplacedBody, kMisplacedBody, kMisplacedBody, 0},               // hybrid body
    {kMisplacedBody, kMisplacedBody, kMisplacedBody, kMisplacedBody},  // part body
    {kOrderedSetMisplaced, 0, kMisplacedBody, 0},                      // ordered geometrical set
    {0, kMisplacedBody, kMisplacedBody, 0},  // any other number, which is refused later
};

bool IsBodyKind(int bodyType) { return IsInRange(bodyType, 0, 3); }

int CheckNesting(int bodyType, BodyKind parent) {
  const std::size_t row = IsBodyKind(bodyType) ? static_cast<std::size_t>(bodyType) : 4;
  return kNesting[row][static_cast<std::size_t>(parent)];
}

// 0 for a kind that the release knows. Hybrid bodies and ordered geometrical sets came with V5R14.
int CheckRelease(int bodyType, Release release) {
  if (!IsBodyKind(bodyType)) return codes::kBadBodyProperties;
  if (release >= kR14) return 0;
  if (bodyType == static_cast<int>(BodyKind::kHybridBody)) return codes::kNoHybridBodies;
  return bodyType == static_cast<int>(BodyKind::kOrderedGeometricalSet) ? kOrderedSetMisplaced : 0;
}

void TraceProperties(const Call& call, const KvWBodyProp& properties, int parentBody) {
  call.Trace("EntityName: %s\n", OrNull(properties.name));
  call.Trace("Color: %d %d %d\n", properties.color.r, properties.color.g, properties.color.b);
  call.Trace("Layer: %d\n", properties.layer);
  call.Trace("Visibility: %d\n", properties.visibility);
  call.Trace("CurveLineType: %d\n", properties.curveLineType);
  call.Trace("CurveLineThickness: %d\n", properties.curveLineThickness);
  call.Trace("EdgeLineType: %d\n", properties.edgeLineType);
  call.Trace("EdgeLineThickness: %d\n", properties.edgeLineThickness);
  call.Trace("BodyType: %d\n", properties.bodyType);
  call.Trace("ParentID: %d\n", parentBody);
}

void BringIntoRange(KvWBodyProp& properties) {
  if (!IsColor(properties.color)) properties.color = kUnsetColor;
  if (!IsLayer(properties.layer)) properties.layer = -1;
  // No other byte is written: a name without any may lie in read-only memory.
  if (char* name = properties.name) std::replace_if(name, name + std::strlen(name), IsControlByte, ' ');
  if (properties.GetMaterial() == nullptr && properties.hostMaterial != nullptr) {
    properties.SetMaterial(properties.hostMaterial);
  }
}

// A link finds its material in the document that the part links to.
bool LeadsNowhere(const CCatV5Part& part, const KvWMaterialGeneric* material) {
  return dynamic_cast<const KvWMaterialAsLink*>(material) != nullptr &&
         NameOfMaterial(part, *material) == nullptr;
}

void CreateBody(CCatV5Part& part, const KvWBodyProp& properties, int parentFeature, int parentBody) {
  switch (static_cast<BodyKind>(properties.bodyType)) {
    case BodyKind::kGeometricalSet:
      part.CreateGeometricalSet(properties, parentFeature, parentBody, false);
      break;
    case BodyKind::kHybridBody:
      part.CreateHybridBody(properties, parentFeature, parentBody);
      break;
    case BodyKind::kPartBody:
      part.CreateMechanicalBody(0, properties);
      break;
    case BodyKind::kOrderedGeometricalSet:
      part.CreateGeometricalSet(properties, parentFeature, parentBody, true);
      break;
  }
}

}  // namespace

int CreateCurrentBody(const Call& call, KvWBodyProp* properties, int parentBody) {
  call.Trace("CCatV5Module::CreateCurrentBody\n");
  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr) return call.Return(codes::kNotAPart);
  if (properties == nullptr) return call.Return(codes::kBadBodyProperties);
  TraceProperties(call, *properties, parentBody);

  const Body* parent = part->bodies.Find(parentBody);
  if (parent == nullptr && parentBody != 0) return call.Return(codes::kNoSuchParent);
  if (parent != nullptr) {
    if (const int refusal = CheckNesting(properties->bodyType, parent->kind)) return call.Return(refusal);
  }

  part->colorFromParent = parent != nullptr && !IsColor(properties->color);
  BringIntoRange(*properties);
  if (const int refusal = CheckRelease(properties->bodyType, part->release)) return call.Return(refusal);
  if (IsAnalysisRefused(properties->GetMaterial(), part->release))
    return call.Return(codes::kAnalysisRefused);
  if (LeadsNowhere(*part, MaterialOf(*properties))) return call.Return(codes::kBadMaterialLink);
  CreateBody(*part, *properties, parent == nullptr ? 0 : parent->featureId, parentBody);

  if (part->IsJournalOn()) {
    std::string text;
    CLogFile::BodyProp_LogFile(properties, text, parentBody);
    part->WriteJournalEntity("CreateBody", -1, "", text);
  }
  return call.Return(part->GetBodyCount());
}

int SetCurrentBody(const Call& call, int number) {
  call.Trace("CCatV5Module::SetCurrentBody\n");
  call.Trace("CurrentBodyID: %d\n", number);
  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr) return call.Return(codes::kNotAPart);

  const Body* body = part->bodies.Find(number);
  if (body != nullptr) {
    part->currentBody = number;
    if (body->TakesSolids()) part->currentSolidFeature = body->featureId;
  }
  part->WriteJournalEntity("SetBody", body != nullptr ? -1 : codes::kNoSuchBody, "",
                           EntryText().Element("CurrBodyID", number));
  return call.Return(body != nullptr ? 0 : codes::kNoSuchBody);
}

}  // namespace norvlumo

int CCatiaV5File::CreateCurrentBody(KvWBodyProp* properties, int parentBody) {
  return norvlumo::OnWorkDocument(norvlumo::CreateCurrentBody, properties, parentBody);
}
int CCatiaV5File::SetCurrentBody(int body) {
  return norvlumo::OnWorkDocument(norvlumo::SetCurrentBody, body);
}
