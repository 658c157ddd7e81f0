// The names that real documents store, held against those generated from their naming streams.
#include <gmock/gmock.h>

#include <functional>

#include "norvlumo/reader/brep/records/record_types.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "norvlumo/reader/naming/names/name_codes.h"
#include "norvlumo/reader/naming/part_naming.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/part/publications/published_target.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

using Object = CKvSpecObject;

// The text that a "ShortBrpLocation" stores, with its features; empty for any other object.
std::string StoredTextOf(const Object* support) {
  const auto label = CKvSpecAttribute::GetRawBytes(Object::FindAttribute(support, "_Label"));
  // The stored text leaves out the feature numbers. After each "(E" the next entry of _SpecList is
  // put in as hexadecimal, so 2(E,1) with feature 4 becomes 2(E,4,1).
  std::string text;
  std::int32_t feature = 0;
  // An object without a label gives an empty span, so the loop does not run and the text stays
  // empty.
  for (const std::uint8_t byte : label.value_or(std::span<const std::uint8_t>())) {
    if (byte != 0) text += static_cast<char>(byte);
    if (!text.ends_with("(E")) continue;
    text += ',' + HexText(Object::GetId(Object::GetReferencedObject(support, "_SpecList", feature++)));
  }
  return text;
}

// False for a name of a feature that was deleted, or has left no cells.
bool AreFeaturesThere(NameId name, const NameTree& tree, const CKvMfBrpBlock& block) {
  // Walks down the whole name. A cell needs at least one scope of its feature, other groups depend
  // on their members alone, and one missing feature anywhere makes the result false.
  if (!IsGroup(name)) return false;
  const NameTree::GroupView group = tree[name];
  return (group.kind != NameTree::kCell ||
          block.CountScopesOfFeature(static_cast<std::int32_t>(group.feature)) > 0) &&
         std::ranges::all_of(group.members,
                             [&](NameId member) { return AreFeaturesThere(member, tree, block); });
}

TEST(SampleNames, SupportsAreNamesOfNodes) {
  NORVLUMO_NEED_SAMPLES();
  std::size_t supports = 0, named = 0, withReferences = 0, spelledAlike = 0;
  std::size_t alive = 0, matched = 0;
  for (const std::string& path : Samples(".CATPart")) {
    WholeDocument document(path);
    CellNames& names = document.GetPartNaming().GetNames();
    // Several nodes can have the same name, so a name maps to all of them. The ids can be compared
    // because both sides come from the tree of this document.
    std::multimap<NameId, const CKvMfBrpNode*> generated;
    for (const CKvMfBrpNode& node : document.GetMfBrpBlock().GetNodes())
      generated.emplace(names.NameOf(&node), &node);
    EXPECT_FALSE(generated.contains(NameId::kBad)) << path;

    for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(document.GetPartBlock()); ++i) {
      const Object* label = CKvSpecBlock::GetObject(document.GetPartBlock(), i);
      if (!Object::IsOfType(label, {catalogs::kBrepAccess, "BrpRsur"})) continue;
      for (const Object* support : Object::GetReferencedObjects(label, "_Support")) {
        // A support without a name is treated as bad. No node is expected to have that id, so it
        // counts as a support but not as named.
        const NameId name = names.NameOfSupport(support).value_or(NameId::kBad);
        const std::string stored = StoredTextOf(support);
        ++supports;
        named += generated.contains(name);
        // A support that matches a node exactly is taken as alive without looking at its features;
        // the others must have them all.
        if (generated.contains(name) || AreFeaturesThere(name, names.Tree(), document.GetMfBrpBlock())) {
          ++alive;
          // This is the looser comparison by groups, so it has to go through the names one by one
          // instead of looking up an id.
          matched += std::ranges::any_of(
              generated, [&](const auto& node) { return names.Tree().MatchNameGroups(node.first, name); });
        }
        if (!generated.contains(name) || stored.find('#') == stored.npos) continue;
        ++withReferences;
        const auto [first, last] = generated.equal_range(name);
        // Nodes of one name may be spelled differently, because references follow shared nodes and
        // not equal names. One that reproduces the stored text is enough.
        spelledAlike += std::any_of(first, last, [&](const auto& node) {
          return names.GenerateNodeText(node.second, true) == stored;
        });
      }
    }
  }
  std::printf("%zu supports, %zu named; %zu with references, %zu spelled alike\n", supports, named,
              withReferences, spelledAlike);
  std::printf("%zu of features that are there, %zu matched\n", alive, matched);
  // A support is not written anew when an edit removes its face, or merges it with others. The latter still
  // matches, by a member of its set.
  EXPECT_GT(matched * 100, alive * 99);
  // Whole numbers avoid rounding: with 1000 supports 970 would fail and 971 pass. With no supports
  // at all the comparison is 0 > 0 and fails too.
  EXPECT_GT(named * 100, supports * 97);
  EXPECT_EQ(spelledAlike, withReferences);
}

// Each document lives only for its own round, so a visitor must not keep references to what it is
// given. A failed ASSERT inside a visitor ends that one visit, and the loop goes on.
void ForEachScope(const std::function<void(PartNaming&, const CKvMfBrpScope&)>& visit) {
  for (const std::string& path : Samples(".CATPart")) {
    SCOPED_TRACE(path);
    WholeDocument document(path);
    for (const CKvMfBrpScope& scope : document.GetMfBrpBlock().GetScopes())
      visit(document.GetPartNaming(), scope);
  }
}

TEST(SampleNames, LeadBackToTheirFacesAndSurviveTheirCodes) {
  NORVLUMO_NEED_SAMPLES();
  std::size_t faces = 0;
  ForEachScope([&](PartNaming& naming, const CKvMfBrpScope& scope) {
    CellNames& names = naming.GetNames();
    // Scopes whose GUID tag is not a body are left out, so this test covers solids only.
    if (!naming.GetTopology().IsOfType(scope.GetGuidTag(), record_type::kBody)) return;
    const CellFinder finder(names.NamesOf(scope), naming.GetTopology());
    for (const CKvMfBrpNode* node : scope.GetNodes()) {
      const NameId name = names.NameOf(node);
      if (!IsGroup(name) || !naming.GetTopology().IsOfType(node->GetGuidTag(), record_type::kFace)) continue;
      ++faces;
      // The spelling with references is wrapped as a stored name, its length in front, and read
      // back into the same tree, so the way from text to face is covered and not just the lookup.
      const std::string text = names.Tree().Text(name, true);
      const StoredName stored =
          ReadStoredName("headB11.S." + std::to_string(text.size()) + '.' + text + "0.", names.Tree());
      // Faces may share a name, so the result has to contain this face but may hold others.
      ASSERT_THAT(finder.Find(stored.tokens, scope.GetFeature(), false).tags,
                  ::testing::Contains(node->GetGuidTag()))
          << text;
      const CKvCompressedPersistentID identifier = naming.BuildCompressedPersistentID(*node);
      // The codes are a view, so the identifier has to stay alive until they have been compared.
      std::span<const std::int32_t> codes;
      ASSERT_EQ(identifier.GetAllCodes(codes), 1) << text;
      ASSERT_TRUE(identifier.CompareDecodedText(codes)) << text << ' ' << DecodeNameCodes(codes);
      ASSERT_TRUE(naming.BuildPersistentID(*node)) << text;
    }
  });
  std::printf("%zu faces\n", faces);
  EXPECT_GT(faces, 0u);
}

TEST(SampleNames, OfTwoFacesLeadToTheEdgeBetweenThem) {
  NORVLUMO_NEED_SAMPLES();
  std::size_t edges = 0, ofSurfaces = 0;
  ForEachScope([&](PartNaming& naming, const CKvMfBrpScope& scope) {
    CellNames& names = naming.GetNames();
    std::map<std::int32_t, std::vector<NameToken>> sides;  // by edge
    for (const CKvMfBrpNode* node : scope.GetNodes()) {
      const NameId name = names.NameOf(node);
      if (!IsGroup(name) || !naming.GetTopology().IsOfType(node->GetGuidTag(), record_type::kFace)) continue;
      // Each face adds two tokens, an S and its name, to every one of its edges.
      for (const std::int32_t edge : naming.GetTopology().GetFaceEdges(node->GetGuidTag()))
        sides[edge].insert(sides[edge].end(), {{'S'}, {0, name}});
    }
    const CellFinder finder(names.NamesOf(scope), naming.GetTopology());
    for (const auto& [edge, tokens] : sides) {
      // Four tokens mean two faces. An edge with one face has two tokens and one with three has
      // six; neither is tried.
      if (tokens.size() != 4) continue;
      // This is the token sequence of an inner edge, B I S name S name, put together directly
      // without any text.
      std::vector<NameToken> stored{{'B'}, {'I'}};
      stored.insert(stored.end(), tokens.begin(), tokens.end());
      ASSERT_THAT(finder.Find(stored, scope.GetFeature(), false).tags, ::testing::Contains(edge));
      ++edges;
      ofSurfaces += Object::GetCatalogIndex(scope.GetFeature()) == norvlumo::catalogs::kHybridShape;
    }
  });
  std::printf("%zu edges, %zu of surfaces\n", edges, ofSurfaces);
  // Scopes are not limited to bodies here, and this makes sure that edges of surfaces were really
  // among those tried.
  EXPECT_GT(ofSurfaces, 0u);
}

// The result may be null, in which case the callers go on to the next sample.
std::unique_ptr<CKvPartInside> OpenWithFeatures(const std::string& path) {
  const LoadOptionsStruct options{.loadCgr = 1, .loadFeatures = 1};
  return CKvPartInside::Open(path, {}, DocumentKind::kPart, options);
}

TEST(SampleNames, PublishedFacesHaveTheStoredName) {
  NORVLUMO_NEED_SAMPLES();
  std::map<std::string, int> outcomes;
  for (const std::string& path : Samples(".CATPart")) {
    SCOPED_TRACE(path);
    const auto part = OpenWithFeatures(path);
    if (!part) continue;
    CellNames& names = part->GetPartNaming().GetNames();
    const Object* root = CKvSpecBlock::GetProductRoot(part->GetContainers().Get(ContainerSlot::kProduct));
    for (const Object* entry : Object::GetReferencedObjects(root, "_PubConnectors")) {
      const PublishedTarget target = entry == nullptr ? PublishedTarget() : ResolveInPart(*entry, *part);
      if (target.kind != PublishedTarget::Kind::kCells) continue;
      const std::vector<CKvEntity*>& cells = part->Cells().ResolveName(target.name, true);
      // Counted before the check for faces, so the printed outcomes show the other types as well,
      // found or lost.
      ++outcomes["type " + std::to_string(target.type) + (cells.empty() ? " lost" : " found")];
      // Read into the tree of this part, because the name is compared below with ids from that
      // tree.
      const StoredName stored = ReadStoredName(target.name, names.Tree());
      if (target.type != CKvPublication::kFace) continue;
      for (const CKvEntity* cell : cells) {
        ASSERT_NE(cell, nullptr);
        const auto nodes = part->GetMfBrpBlock().FindNodesOfCell(cell->GetTag());
        EXPECT_TRUE(std::ranges::any_of(nodes, [&](const CKvMfBrpNode* node) {
          // The tokens of a face begin with B, S and its name, so index 2 is the name. With fewer
          // tokens, at() throws instead of reading past the end.
          return names.Tree().MatchNameGroups(names.NameOf(node), stored.tokens.at(2).name);
        }));
      }
    }
  }
  std::printf("%s\n", ::testing::PrintToString(outcomes).c_str());
  EXPECT_GT(outcomes["type 0 found"], 0);
}

TEST(SampleColors, EveryShownFaceOfASolidHasOne) {
  NORVLUMO_NEED_SAMPLES();
  std::map<std::string, int> outcomes;
  for (const std::string& path : Samples(".CATPart")) {
    const auto part = OpenWithFeatures(path);
    if (!part) continue;
    for (const EntityRecord& entity : part->GetRecord().entities) {
      const auto tag = static_cast<std::int32_t>(entity.tag);
      // Only faces whose cell mark is 1 are asked for a colour.
      if (entity.type != record_type::kFace || part->Cells().GetCellMark(tag) != 1) continue;
      const CKvFace& face = *part->Cells().FindCellByFirstMap(tag);
      KvRgb color;
      bool isSet = false;
      KvColorSource source{};
      face.GetVisuColor(color, isSet, source);
      // Each face is counted once, under the source of its colour or as unset, so a failure can be
      // followed up in the printed totals.
      ++outcomes[isSet ? "source " + std::to_string(static_cast<int>(source)) : "unset"];
    }
  }
  std::printf("%s\n", ::testing::PrintToString(outcomes).c_str());
  // If no face was unset, the lookup inserts a zero and the check passes. The next one fails if no
  // colour of source 1 was found, as when no part could be opened.
  EXPECT_EQ(outcomes["unset"], 0);
  EXPECT_GT(outcomes["source 1"], 0);
}

}  // namespace
}  // namespace norvlumo::testing
