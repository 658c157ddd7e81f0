// What a part says beside its features, and beside what products say, too.
#include <algorithm>
#include <memory>
#include <set>

#include "norvlumo/reader.h"
#include "tests/memory/part/part_host.h"

namespace norvlumo::memory {

void PartHost::MakeSelectionSet(int id, Choices& /*choices*/) {
  said_.selectionSets.push_back({id, Text("Selection", id)});
  // Points into the entry just added, so it is good only until the next set is added. Features
  // refer to a set by its position counted from 1, not by this id.
  const char* name = said_.selectionSets.back().name.c_str();
  Call(Text("selection set ", name), [&](auto& part) { return part.CreateSelectionSet(name); });
}

void PartHost::PublishBody(int id, Choices& choices) {
  SaidBody& body = *choices.Among(said_.bodies);
  // A body is published once at most; a second pick of the same one does nothing.
  if (body.publication) return;
  body.publication = Text("Body", id);
  Call(Text("publish ", body.Label()),
       [&](auto& part) { return part.PublishBody(body.number, body.publication->c_str()); });
}

void PartHost::AddBodyParameter(int id, Choices& choices) {
  SaidBody& body = *choices.Among(said_.bodies);
  const SaidParameter& parameter = body.parameters.emplace_back(choices, Text("BodyParameter", id));
  Call(Text("parameter of ", body.Label()),
       [&](auto& part) { return part.SetBodyLevelParameter(parameter.ForHost(), body.number); });
}

void PartHost::MakeLayers(int id, Choices& choices) {
  // The two numbers may be equal. For 5 and 5 there is one entry in said_.layers.
  const int layers[] = {choices.Number(0, 999), choices.Number(0, 999)};
  const std::string name = Text("Ebene", id);
  // Only the first layer gets a name; the null stands for the second.
  const char* const names[] = {name.c_str(), nullptr};
  Call(Text("layers ", layers), [&](auto& part) { return part.CreateLayers(2, layers, names); });
  // Leaves a layer that is already known as it is, with its name. The next line then sets the name
  // only where there is none, so the first name said for a layer is the one expected.
  for (const int layer : layers) said_.layers.try_emplace(layer);
  if (std::string& first = said_.layers.at(layers[0]); first.empty()) first = name;
  said_.filters.push_back(Text("Filter", id));
  Call(said_.filters.back(),
       [&](auto& part) { return part.CreateFilter(2, layers, said_.filters.back().c_str(), KvW_SHOW); });
}

void PartHost::HidePlanes(int /*id*/, Choices& /*choices*/) {
  said_.showsPlanes = false;
  Call("no planes", [](auto& part) { return part.SetDefaultPlanesOff(); });
}

std::vector<std::string> PartHost::Files() const {
  std::vector<std::string> files{path_};
  // Cuts off the extension: "a/part.x" gives "a/part". Without a dot the whole path is the stem.
  const std::string stem = path_.substr(0, path_.rfind('.'));
  if (hasJournal_) files.insert(files.end(), {stem + ".xml", stem + ".CLD", stem + ".PREVIEW"});
  if (!materialDocument_.empty()) files.push_back(materialDocument_);
  return files;
}

void PartHost::CompareLayers(CKvPart& part) {
  // Layers that features were put on must be found as well. They have no said name, so only their
  // presence is compared.
  for (const Feature& feature : said_.features) {
    if (feature.looks.layer) said_.layers.try_emplace(*feature.looks.layer);
  }
  // With null nothing is seen, and each said layer and filter is reported as missing.
  const CKvLayer* layers = part.GetLayers();
  std::map<int, std::string> seen;
  std::vector<std::string> filters;
  if (layers != nullptr) {
    for (const auto& layer : layers->GetBlock()->GetLayers())
      seen.emplace(layer.number, layer.name.value_or(""));
    for (const auto& filter : layers->GetBlock()->GetFilters())
      filters.push_back(filter.shownName.value_or(""));
  }
  for (const auto& [layer, name] : said_.layers) {
    const std::string where = Text("layer ", layer);
    // Has to come before seen[layer] below, which would itself add a missing layer.
    story_.Compare("layers: one", where, true, seen.contains(layer));
    // The first has a name of its own.
    if (layer > 0 && !name.empty()) story_.Compare("layers: name", where, name, seen[layer]);
  }
  for (const std::string& filter : said_.filters) {
    // Exactly one must bear the name, so a filter that is read twice fails like one that is
    // missing.
    story_.Compare("filters: one", filter, true, std::ranges::count(filters, filter) == 1);
  }
}

SeenContents PartHost::ContentsOf(CKvPart& part) {
  SeenContents seen;
  // Views and parameters are collected first and then fetched by index. The labelOf of the result
  // is left for the caller to set, as it needs the targets.
  part.CollectNamedViews();
  for (int i = 0; const CKvNamedView* view = part.GetNamedView(i); ++i) {
    // A copy, so that the result owns its views itself.
    seen.views.push_back(std::make_unique<CKvNamedView>(*view));
  }
  part.GetStartupView(seen.firstView);
  seen.properties = part.GetPartProductInfo();
  seen.annotations = part.GetAnnotationSet();
  std::int32_t count = 0;
  part.CollectParameters(count);
  // Adds an empty slot and lets the call fill it, so a parameter that cannot be had still keeps
  // its place in the list.
  for (int i = 0; i < count; ++i) part.GetParameterObject(i, seen.parameters.emplace_back());
  return seen;
}

}  // namespace norvlumo::memory
