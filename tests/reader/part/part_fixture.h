// Parts for tests: opened with all options, or made by hand.
#pragma once

#include <gmock/gmock.h>

#include <memory>
#include <string>
#include <vector>

#include "norvlumo/reader.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/part_inside.h"
#include "tests/reader/core/spec/spec_graph.h"
#include "tests/reader/naming/made_stream.h"
#include "tests/support/made_table.h"

namespace norvlumo::testing {

using Texts = std::vector<std::string>;

inline std::unique_ptr<CKvPart> OpenWholePart(const std::string& path, std::int32_t showFilter = -1) {
  return CKvPartInside::Open(
      path, {}, ::DocumentKind::kProbe,
      {.loadMaterials = 1, .loadSelectionSets = 1, .loadFeatures = 1, .showFilter = showFilter});
}

// A line for each node, after a blank for each level; a hidden one in brackets.
inline void AppendNode(const CKvNodeObject& node, const std::string& indent, Texts& lines) {
  const std::string name = node.GetName().value_or("?");
  lines.push_back(indent + (node.IsShown() == 1 ? name : '[' + name + ']'));
  for (int i = 0; i < node.GetChildCount(); ++i) AppendNode(*node.GetChild(i), indent + ' ', lines);
}
inline Texts TreeOf(CKvPart& part) {
  Texts lines;
  for (int i = 0; i < part.GetNodeCount(); ++i) AppendNode(*part.GetNode(i), "", lines);
  return lines;
}

// Features are added, then the part is finished and asked.
class MadePart : public ::testing::Test {
protected:
  static constexpr const char* kHiddenRecord = "840900";

  MadePart() { root_.Links("MainTool", {main_}); }

  SpecNode& Add(SpecNode& father, const SpecType& type, const char* name, int number = 0) {
    SpecNode& node = graph_.Add(father, type);
    node->SetName(name);
    node->SetInstanceNumber(number);
    return node;
  }
  SpecNode& AddSet(SpecNode& father, int number, bool isOrdered = false) {
    SpecNode& set = Add(father, spec_type::kOpenBody, "Open_body", number);
    return isOrdered ? set.Ints("_Type", {1}) : set;
  }
  static SpecNode& Hide(SpecNode& node) { return node.Record("VPGlobal", kHiddenRecord); }

  // These give the tag of the body.
  std::int32_t GiveBody(const SpecNode& feature, const std::vector<std::int32_t>& cells) {
    const std::int32_t tag = GetEntityTag(table_.AddBody(cells), table_.record);
    naming_.scopes.push_back({.tag = tag, .feature = feature.Id(), .bodies = {tag}});
    return tag;
  }
  SpecNode& AddSurface(SpecNode& set, const SpecType& type, const char* name, int number) {
    SpecNode& surface = Add(set, type, name, number);
    GiveBody(surface, {table_.AddSkin({})});
    return surface;
  }
  std::int32_t NewFace() { return table_.AddTriangle(table_.AddPlane(), 0); }
  std::int32_t NewSolid(const std::vector<std::int32_t>& faces) {
    return table_.AddSolid(table_.AddSkin(faces));
  }
  // An operation with its output, which holds the solids.
  struct Operation {
    SpecNode& feature;
    SpecNode& output;
    std::int32_t tag;
  };
  Operation AddPad(SpecNode& body, int number, std::vector<std::int32_t> solids = {}) {
    SpecNode& pad = Add(body, SpecGraph::kPad, "Pad", number);
    SpecNode& output = graph_.Loose(spec_type::kSolid, pad);
    output->SetName("Solid");
    pad.Links("ResultOUT", {output});
    if (solids.empty()) solids = {NewSolid({NewFace()})};
    return {pad, output, GiveBody(output, solids)};
  }

  CKvPartFeatureModel& Finish() {
    EXPECT_TRUE(table_.Decode());
    part_.GetRecord() = std::move(table_.record);
    part_.GetRecord().options.loadFeatures = 1;
    part_.GetContainers().Lend(ContainerSlot::kPart, graph_.Finish());
    naming_.ReadInto(part_.GetMfBrpBlock());
    part_.FinishLoad();
    return part_.Features();
  }

  SpecGraph graph_;
  SpecNode& root_ = graph_.Part();
  SpecNode& main_ = Add(root_, spec_type::kMechanicalTool, "MechanicalTool", 1);
  MadeTable table_{kR19};
  MadeStream naming_;
  CKvPartInside part_;
};

}  // namespace norvlumo::testing
