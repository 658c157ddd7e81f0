// A part made by hand as far as names need it: features, cells without geometry, and a naming stream.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "norvlumo/reader/brep/records/record_types.h"
#include "norvlumo/reader/naming/part_naming.h"
#include "norvlumo/reader/naming/persistent_name_resolver.h"
#include "norvlumo/reader/topology/kv_point.h"
#include "tests/reader/core/spec/spec_graph.h"
#include "tests/reader/naming/made_stream.h"

namespace norvlumo::testing {

class MadePart final : public EntityContext, public NamedPart {
public:
  using Tags = std::vector<std::int32_t>;
  static constexpr std::int32_t kBodyTag = 9'000'000;

  // The scope of a feature has the feature's id as its tag. That of the result is the one of the body.
  SpecGraph graph;
  SpecNode& root = graph.Part();
  SpecNode& body = graph.Add(root, spec_type::kMechanicalTool);
  SpecNode& pad = Feature(SpecGraph::kPad);
  MadeStream stream;
  std::map<std::int32_t, std::int32_t> bodyTags{{pad.Id(), kBodyTag}};     // of features
  std::map<const CKvSpecObject*, std::int32_t> results{{body, pad.Id()}};  // of bodies
  Tags volumes;  // of the result, beside that of all faces

  SpecNode& Feature(const SpecType& type) { return graph.Add(body, type); }
  // The solid that an operation of the part design makes.
  SpecNode& Solid(SpecNode& operation) { return graph.Loose(spec_type::kSolid, operation); }

  // Each gives a tag, which is the entity index plus 1.
  std::int32_t Record(std::int32_t type, const Tags& children = {}) {
    V5ContainerStruct& record = graph.record;
    EntityRecord& entity = record.entities.emplace_back();
    entity.type = type;
    entity.tag = static_cast<std::uint32_t>(record.entities.size());
    entity.children = {static_cast<std::uint32_t>(record.children.size()),
                       static_cast<std::uint32_t>(children.size())};
    for (const std::int32_t child : children) record.children.push_back(child - 1);
    return static_cast<std::int32_t>(entity.tag);
  }
  std::int32_t Vertex() {
    return Record(record_type::kVertex,
                  {Record(record_type::kPointsOfVertex, {Record(record_type::kPoint)})});
  }
  std::int32_t Edge(std::int32_t start, std::int32_t end) {
    return Record(record_type::kEdge, {start, start, end});
  }
  std::int32_t Edge() { return Record(record_type::kEdge); }
  std::int32_t Face(const Tags& edges) {
    return faces_.emplace_back(Record(record_type::kFace, {Record(record_type::kLoop, edges)}));
  }

  // Each gives the tag of a node.
  std::int32_t Cell(const SpecNode& feature, const std::string& digits, const Tags& from = {}) {
    const std::string count = digits.empty() ? "" : std::string{static_cast<char>(digits.size()), 0, 0, 0};
    return Node(feature, CKvMfBrpNode::kCell, from, count + digits);
  }
  std::int32_t Group(const SpecNode& feature, const Tags& from) {
    return Node(feature, CKvMfBrpNode::kGroup, from);
  }
  std::int32_t Node(const SpecNode& feature, std::uint8_t kind, const Tags& from,
                    const std::string& flags = {}) {
    scopes_[feature.Id()];
    stream.nodes.push_back({NextNode(), feature.Id(), kind, from, flags});
    return stream.nodes.back().tag;
  }
  std::int32_t NextNode() const { return static_cast<std::int32_t>(stream.nodes.size()) + 1; }
  // The node stands for that cell of the result.
  std::int32_t Names(std::int32_t node, std::int32_t cell) { return Names(node, cell, pad); }
  std::int32_t Names(std::int32_t node, std::int32_t cell, const SpecNode& feature) {
    stream.nodes[static_cast<std::size_t>(node - 1)].cells = {cell};
    scopes_[feature.Id()].push_back(node);
    return node;
  }

  // A "ShortBrpLocation" of a name such as "2(E(E,1))", whose features are listed apart.
  SpecNode& Location(std::string_view text, const std::vector<CKvSpecObject*>& features) {
    SpecNode& location =
        graph.Loose({catalogs::kBrepAccess, "ShortBrpLocation"}).Links("_SpecList", features);
    location.Attribute("_Label").EnsureDetails().dataBytes.emplace(text.begin(), text.end());
    return location;
  }
  // A "FeatureRSUR" for a face.
  SpecNode& Labelled(CKvSpecObject* support, const char* strategy = "None",
                     const std::vector<CKvSpecObject*>& limits = {}) {
    SpecNode& label =
        graph.Loose({catalogs::kBrepAccess, "BrpRsur"}).Links("_Support", {support}).Links("_Limits", limits);
    return graph.Loose({catalogs::kMechanicalModeler, "FeatureRSUR"})
        .Links("Label", {label.Texts("_Strategy", {strategy})});
  }

  PartNaming& Finish() {
    volume_ = Record(record_type::kVolume, {Record(record_type::kShell, faces_)}) - 1;
    volumes.push_back(volume_ + 1);
    Record(record_type::kBody, {Record(record_type::kLump, volumes)});
    graph.record.entities.back().tag = kBodyTag;
    for (const auto& [id, nodes] : scopes_)
      stream.scopes.push_back({id, id, nodes, {FindBodyTagOfFeature(id)}});
    stream.ReadInto(block.emplace([features = graph.Finish()] { return features; }));
    Forget();
    return *naming_;
  }
  // All that was made on first use.
  void Forget() { naming_.emplace(*block, *this); }
  AskedCell Asked(std::int32_t face) const {
    const CKvMfBrpScope* scope = block->FindScope(kBodyTag);
    return {scope, scope->FindNodeByGuidTag(face), face, volume_};
  }
  // Of a stored name of the result.
  std::string Header() const { return {static_cast<char>(pad.Id()), 0, 0, 0}; }

  const V5ContainerStruct& GetRecord() const override { return graph.record; }
  PartNaming& GetPartNaming() override { return *naming_; }
  std::int32_t FindBodyTagOfFeature(std::int32_t id) override {
    return bodyTags.contains(id) ? bodyTags[id] : 0;
  }
  std::int32_t FindResultFeatureId(const CKvSpecObject* of) override {
    return results.contains(of) ? results[of] : -1;
  }
  CKvEntity* FindCellByFirstMap(std::int32_t) override { return nullptr; }
  CKvEntity* FindCellBySecondMap(std::int32_t) override { return nullptr; }
  CKvEntity* FindCompositeSegmentByTag(std::int32_t) override { return nullptr; }
  CKvEntity* FindPointOnCurveByTag(std::int32_t) override { return nullptr; }
  std::unique_ptr<CKvEntity> NewPointOfRecord(std::int32_t entity) override {
    return NewPoint(entity, this, nullptr);
  }

  std::optional<CKvMfBrpBlock> block;

private:
  std::map<std::int32_t, Tags> scopes_;
  Tags faces_;
  std::int32_t volume_ = -1;
  std::optional<PartNaming> naming_;
};

// As a stored name holds it: after its length.
inline std::string Counted(const std::string& text) { return std::to_string(text.size()) + '.' + text; }

}  // namespace norvlumo::testing
