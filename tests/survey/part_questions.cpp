// A part as hosts open it: its tree, parameters and design tables, and all else that it can be asked.
#include <memory>
#include <set>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// Lists are asked one element too far on either side.
void ForIndexes(std::int32_t count, auto ask) {
  // A count of 2 asks for -1, 0, 1 and 2, and a count of 0 still asks for -1 and 0, so each
  // callback has to cope with an index that yields nothing. The count is taken by value, which
  // lets a callback overwrite the variable it came from without moving the bound.
  for (std::int32_t i = -1; i <= count; ++i) ask(i);
}

void AskFeatureGraphics(const CKvPart& part, std::int32_t id) {
  KvRgb color;
  std::int32_t value = 0;
  // The queries in one braced list must share a signature, as the loop variable has a single type.
  // Those that hand out a color and those that hand out a number therefore run in separate loops.
  for (const auto query : {&CKvPart::GetFeatureColor, &CKvPart::GetFeaturePropertyColor,
                           &CKvPart::GetEntityColor, &CKvPart::GetBodyColor}) {
    (part.*query)(id, color);
  }
  for (const auto query : {&CKvPart::GetFeaturePropertyTransparency, &CKvPart::GetFeatureListTransparency,
                           &CKvPart::GetEntityTransparency, &CKvPart::GetBodyTransparency}) {
    (part.*query)(id, value);
  }
  part.GetFeatureLayer(id);
  part.GetFeatureGlobalLayer(id);
  part.GetBodyLayer(id);
  for (const bool isEdge : {false, true}) {
    part.GetFeatureLineThickness(isEdge, 1, id, value);
    part.GetFeatureLineType(isEdge, 2, id, value);
    part.GetEntityLineThickness(isEdge, id, value);
    part.GetEntityLineType(isEdge, id, value);
  }
}

// Called by AskTree once for every node it reaches. The node's feature id is also the way into the
// part's own graphics and geometry queries, so both routes to a feature are taken.
void AskNode(CKvPart& part, const CKvNodeObject& node) {
  KvRgb color;
  bool isSet = false;
  std::int32_t number = 0;
  CKvEntity* geometry = nullptr;
  node.GetType();
  node.IsShown();
  node.IsOrderedSet();
  node.GetOwningBodyName();
  node.GetFeatureDisplayName();
  node.GetLinkedValue(number, true);
  node.GetColor(color, isSet);
  node.GetLayer();
  AskFeatureGraphics(part, node.GetFeatureId());
  part.GetElementGeometry(node.GetFeatureId(), {}, geometry, number);
}

// Gives the results in it.
std::set<const CKvEntity*> AskTree(CKvPart& part, Report& report) {
  // One step of the path from the part down to the node being visited: the node, and the index of
  // the child to fetch from it next. It owns its node, which stays alive while its children are
  // walked.
  struct Level {
    std::unique_ptr<CKvNodeObject> node;
    std::int32_t next = 0;
  };
  Json::Array names;
  std::set<const CKvEntity*> results;
  // The first level has no node and stands for the part itself, whose top nodes come from GetNode
  // instead of GetChild.
  std::vector<Level> levels(1);
  while (!levels.empty()) {
    // This reference points into the vector, so it must not be used after the pop_back or
    // push_back below.
    Level& level = levels.back();
    // The index moves on before the walk goes down, so that on return the next sibling is fetched.
    // A null node ends the list of siblings. With top nodes A and B, and C under A, the names come
    // out as A, C, B.
    auto node = level.node ? level.node->GetChild(level.next++) : part.GetNode(level.next++);
    if (!node) {
      levels.pop_back();
      continue;
    }
    // A node without a name still adds an empty text, so the array has one entry for each node.
    names.emplace_back(node->GetName().value_or(""));
    // Results may repeat or be null. The set drops repeats, and AskPart looks up only groups that
    // are not null.
    results.insert(node->GetResultEntity());
    AskNode(part, *node);
    // The node is moved away here, so everything that reads it has to come before.
    levels.push_back({std::move(node)});
  }
  report.Set("tree", std::move(names));
  return results;
}

void AskUserParameter(const CKvUserParameter& parameter) {
  std::string name;
  std::int32_t count = 0;
  KvParameterValues values;
  KvParameterRange range;
  KvParameterInfo info;
  parameter.GetName(name);
  parameter.GetFullName(name);
  parameter.GetValue(values);
  parameter.GetListOfValues(count, values);
  parameter.GetRange(range);
  parameter.GetUserInfo(info);
}

// The values are a variant of lists, and the first element of the list found is taken as the
// value, so that list must not be empty. When the variant holds none of the three kinds of list
// the result is empty, and AskParameters leaves the parameter out of the report.
std::optional<Json> PresentValueOf(const CKvPart::Parameter& parameter) {
  if (const auto* reals = std::get_if<std::vector<double>>(&parameter.values)) return reals->front();
  if (const auto* integers = std::get_if<std::vector<std::int32_t>>(&parameter.values))
    return integers->front();
  const auto* texts = std::get_if<std::vector<const char*>>(&parameter.values);
  if (texts == nullptr) return std::nullopt;
  // A null text is reported as an empty one, since the parameter does have a text value.
  return texts->front() == nullptr ? "" : texts->front();
}

void AskParameters(CKvPart& part, Report& report) {
  Json::Array parameters;
  std::int32_t count = 0;
  // Supplies the count that bounds the indexes below, so it has to run first.
  part.CollectParameters(count);
  ForIndexes(count, [&](std::int32_t i) {
    CKvPart::Parameter parameter;
    part.GetParameter(i, parameter);
    if (auto value = PresentValueOf(parameter)) {
      parameters.emplace_back(Json::Object{{"name", parameter.name}, {"value", *std::move(value)}});
    }
    // The object is dereferenced only after the query reports success. This is asked apart from
    // the value above, so a parameter without a reportable value still has its object questioned.
    if (std::unique_ptr<CKvUserParameter> object; part.GetParameterObject(i, object) == CKV_DONE)
      AskUserParameter(*object);
  });
  report.Set("parameters", std::move(parameters));
}

void AskDesignTable(const CKvDesignTable& table) {
  std::vector<const char*> texts;
  std::int32_t number = 0;
  const char* text = nullptr;
  bool isActive = false;
  Touch(table.GetName());
  table.IsActive(isActive);
  table.GetComment(text);
  table.GetConfigurationRow(number);
  // The call that fills the texts also returns the number of associations, which becomes the
  // bound.
  ForIndexes(table.GetAssociationCount(texts), [&](std::int32_t i) {
    std::string path;
    CKvDTValueType type{};
    CKvDTOwnerKind owner{};
    table.GetAssociation(i, CKvDTLanguage::kEnglish, path, type, owner);
  });
  const CKvDTTextSheet* sheet = nullptr;
  table.GetSheet(sheet);
  // The remaining questions are member calls on the sheet, so a table that hands out none ends
  // here.
  if (sheet == nullptr) return;
  sheet->GetRowCount(number);
  sheet->GetColumnCount(number);
  sheet->GetFilePath(text);
  sheet->GetSheetCopy(texts);
  std::ranges::for_each(texts, Touch);
}

void AskMassProperty(const CKvMassProperty& property) {
  std::string name;
  std::int32_t number = 0;
  std::unique_ptr<CKvMeasure> measure;
  property.GetName(name);
  property.IsUpToDate(number);
  property.GetMeasure(measure);
  if (!measure) return;
  double value = 0;
  std::array<double, 3> point{};
  bool flag = false;
  measure->GetValue0(value);
  measure->GetValue1(value);
  measure->GetPoint(point);
  measure->GetVisibility(flag);
  measure->GetLayer(number);
  // Only a volume measure has an axis system, so the kind of measure is found at run time.
  if (const auto* volume = dynamic_cast<const CKvMeasureVolume*>(measure.get()))
    volume->GetAxisSystem(flag, name);
}

// The set is shared by all callers within a part. Two bodies labelled "Steel" leave one entry in
// it.
void AskAppliedMaterial(const CKvMaterialFeature& material, std::set<std::string>& labels) {
  std::string text;
  std::int32_t number = 0;
  if (material.GetLabel(text) == CKV_DONE) labels.insert(text);
  material.GetInheritance(number);
  material.GetAsLink(number);
  material.GetMaterialLink(text, number);
}

void AskGroupFeatures(const CKvGroup& group, std::set<std::string>& materials) {
  std::int32_t id = 0;
  Touch(group.GetName());
  group.GetFeatureName();
  group.GetBodyName();
  group.GetScopeNameTree();
  group.GetFeatureId(id);
  group.ComputeActivity();
  group.IsResultElementInMode(2);
  group.GetCurrentFeatureIndex();

  std::unique_ptr<CKvObjectCollection> parameters;
  group.GetFeatureList(parameters);
  CKvObject* parameter = nullptr;
  // The collection is walked without a count: the first index for which GetItem fails ends the
  // loop.
  for (std::int32_t i = 0; parameters && parameters->GetItem(i, parameter); ++i) {
    // The cast is not checked at run time; it relies on this list holding user parameters and
    // nothing else.
    AskUserParameter(static_cast<const CKvUserParameter&>(*parameter));
  }
  std::unique_ptr<CKvMaterialFeature> material;
  // The material is dereferenced only on a result of 0.
  if (group.GetMaterial(material) == 0) AskAppliedMaterial(*material, materials);
  ForIndexes(group.GetMassPropertyCount(), [&](std::int32_t i) {
    std::unique_ptr<CKvMassProperty> property;
    group.GetMassProperty(i, property);
    if (property) AskMassProperty(*property);
  });
  // Members are asked for their persistent identifiers in solid groups only; for other types the
  // questions end here.
  if (group.GetType() != entity_type::kSolidGroup) return;
  std::unique_ptr<CKvPersistentID> identifier;
  for (const auto& solid : group.GetMembers()) {
    if (solid) solid->GetPersistentID(identifier);
  }
}

void AskSelectionSets(CKvPart& part, Report& report) {
  std::unique_ptr<CKvSelectionSetFactory> sets;
  std::int32_t count = 0;
  // The order matters: the factory is dereferenced only once it has been handed out. If either
  // call fails, the report gets no key.
  if (!part.GetSelectionSetFactory(sets) || sets->GetCount(count) != CKV_DONE) return;
  report.Set("selectionSets", count);
  ForIndexes(count, [&](std::int32_t i) {
    std::unique_ptr<CKvSelectionSet> set;
    if (sets->GetSelectionSet(i, set) != CKV_DONE) return;
    std::string name;
    set->GetName(name);
    // This reuses the count of the sets for the elements of one set. The total has been reported
    // by then, and the outer ForIndexes runs on its own copy, so its bound does not change.
    set->GetCount(count);
    ForIndexes(count, [&](std::int32_t k) {
      std::unique_ptr<CKvSelectionSetElement> element;
      std::int32_t tag = 0;
      CKvEntity* entity = nullptr;
      if (set->GetElement(k, element) == CKV_DONE) element->GetItem(0, tag, entity);
    });
  });
}

void AskTheDocument(CKvPart& part) {
  std::string name;
  std::array<std::uint8_t, 16> identifier{};
  CKvPart::HeaderValues header;
  std::int32_t transparency = 0;
  part.GetDocumentName(name);
  part.GetDocumentId(identifier);
  part.GetHeaderValues(header);
  part.GetTransparency(transparency);
  part.HasShePartObject();
  part.GetLayers();
  part.GetFilters();
  if (const auto info = part.GetPartProductInfo()) info->GetProperties();
  // A missing axis is passed on as a null text, which Touch therefore has to accept.
  for (const auto& axis : part.GetAxes()) Touch(axis ? axis->GetName() : nullptr);
}

}  // namespace

void AskNamedView(const CKvNamedView* view) {
  if (view == nullptr) return;
  std::string name;
  CKvNamedView::Triple triple{};
  double real = 0;
  std::int32_t number = 0;
  bool isShown = false;
  KvRgb color;
  view->GetName(name);
  view->GetTarget(triple);
  view->GetZenith(triple);
  view->GetViewAngle(real);
  view->GetZoom(real);
  view->GetType(number);
  view->GetDisplay(isShown, number, color);
}

void AskPublications(const CKvPublicationManager* manager, Report& report) {
  std::int32_t count = 0;
  if (manager == nullptr || manager->GetCount(count) != CKV_DONE) return;
  Json::Array publications;
  ForIndexes(count, [&](std::int32_t i) {
    std::unique_ptr<CKvPublication> publication;
    manager->GetPublication(i, publication);
    // Indexes outside the list that yield no publication add no entry to the report.
    if (!publication) return;
    std::string name;
    std::int32_t status = 0, type = 0, elements = 0, found = 0, ids[3]{};
    publication->GetName(name);
    publication->GetStatus(status);
    publication->GetElementType(type);
    publication->GetComponentId(ids[0]);
    publication->GetElementCount(elements);
    ForIndexes(elements, [&](std::int32_t k) {
      CKvEntity* entity = nullptr;
      // Adds one for each element that hands out its entity. The reported "elements" is this sum
      // and not the count the publication states: if it states 3 and one cannot be resolved, 2 is
      // reported.
      found += publication->GetElement(k, entity) == CKV_DONE;
      publication->GetElementIds(k, ids[0], ids[1], ids[2]);
    });
    publications.emplace_back(
        Json::Object{{"name", name}, {"status", status}, {"type", type}, {"elements", found}});
  });
  report.Set("publications", std::move(publications));
}

void AskPart(const std::string& path, Report& report) {
  const LoadOptionsStruct everything{.loadAnnotations = 1,
                                     .loadMaterials = 1,
                                     .loadSelectionSets = 1,
                                     .loadCgrAnnotations = 1,
                                     .loadCgr = 1,
                                     .loadFeatures = 1};
  CKvManager* manager = nullptr;
  CKvPart* opened = nullptr;
  GetReaderManager(manager);
  manager->OpenPart(path.c_str(), nullptr, opened, ::DocumentKind::kProbe, &everything);
  // Ownership is taken at once, so every return below frees the part. The pointer starts as null,
  // and a failed opening that leaves it so is caught by the next line.
  const std::unique_ptr<CKvPart> part(opened);
  if (!part) return report.Problem("it does not open as a part");
  // An error is noted but does not stop the survey: a part that was handed out is still asked
  // everything.
  if (part->GetError() != ReaderError::kNone) {
    report.Problem("the part has the error " + std::to_string(static_cast<int>(part->GetError())));
  }
  AskPart(*part, report);
}

void AskPart(CKvPart& part, Report& report) {
  // The tree is walked first because the bodies below are checked against the results found in it.
  const std::set<const CKvEntity*> results = AskTree(part, report);
  AskAnnotations(part, report);
  std::set<std::string> materials;
  for (const CKvGroup* group : part.GetBodyGroups()) {
    if (group == nullptr) continue;
    AskGroupFeatures(*group, materials);
    // A body that is shown has to be the result entity of some node. If the one with tag 7 is not
    // among them, the problem reads "the shown body 7 is not in the tree". Bodies with any other
    // answer from IsShown are not checked.
    if (group->IsShown() == 1 && !results.contains(group)) {
      report.Problem("the shown body " + std::to_string(group->GetTag()) + " is not in the tree");
    }
  }
  std::unique_ptr<CKvMaterialFeature> material;
  part.GetMaterial(material);
  if (material) AskAppliedMaterial(*material, materials);
  // The labels of the bodies and of the part itself end up together. A set iterates in sorted
  // order, so the array does not depend on the order of the bodies.
  report.Set("appliedMaterials", Json::Array(materials.begin(), materials.end()));

  AskClouds(part, report);
  AskParameters(part, report);
  if (part.GetDesignTableCount() > 0) report.Set("designTables", part.GetDesignTableCount());
  ForIndexes(part.GetDesignTableCount(), [&](std::int32_t i) {
    if (const auto table = part.GetDesignTable(i)) AskDesignTable(*table);
  });
  ForIndexes(part.GetMassPropertyCount(), [&](std::int32_t i) {
    if (std::unique_ptr<CKvMassProperty> property; part.GetMassProperty(i, property) == CKV_DONE)
      AskMassProperty(*property);
  });
  // CollectNamedViews is evaluated before the first GetNamedView and gives the bound. AskNamedView
  // accepts null, which covers indexes without a view.
  ForIndexes(part.CollectNamedViews(), [&](std::int32_t i) { AskNamedView(part.GetNamedView(i)); });
  std::unique_ptr<CKvNamedView> view;
  part.GetStartupView(view);
  AskNamedView(view.get());
  AskSelectionSets(part, report);
  std::unique_ptr<CKvPublicationManager> publications;
  part.GetPublicationManager(publications);
  // The manager may be null here; AskPublications then returns without setting a key.
  AskPublications(publications.get(), report);
  AskTheDocument(part);
}

}  // namespace norvlumo::testing
