/*
 * Works out the colour of a cell from the history of names below its node. Each node becomes an
 * Effect, which says what it makes of the colour found so far, and Walk chains these from the
 * children up, so nodes nearer the root have the later word. GetCellColor walks once for
 * attributes, feature rules and colouring features, and a second time for the colours of bodies if
 * the first walk gave only a default or a spaced attribute. GetNodeColor does without a walk and
 * asks the cell's own node, its feature and the body that shows it.
 */
#include "norvlumo/reader/naming/colors/ent_spec_color.h"

#include <unordered_map>

#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/core/spec/graphics/spec_graphics.h"

namespace {

using Object = CKvSpecObject;
using Found = CKvEntSpecColor::CKvCellColorResult;
using Source = KvColorSource;
using namespace spec_type;

constexpr std::uint8_t kVersionWithCompactColors = 15;
constexpr std::uint8_t kSpacedForm = 1;
constexpr std::uint8_t kCompactForm = 2;

// Null for a feature that is no solid.
const Object* OperationOf(const Object* feature) {
  return Object::IsOfType(feature, kSolid) ? Object::GetFather(feature) : nullptr;
}

std::optional<Found> GetObjectMeshColor(const Object* object, Source source = Source::kFeature) {
  KvRgb color;
  return Object::FindMeshColor(object, color, false) ? std::optional(Found{color, source}) : std::nullopt;
}

std::optional<Found> GetHoleResultColor(const Object* hole) {
  const Object* input = Object::GetReferencedObject(hole, "ResultIN", 0);
  const Object* made =
      Object::GetReferencedObject(Object::GetReferencedObject(input, "GenerTool", 0), "_FtrList", 0);
  // The input's colour counts only if the first feature that its GenerTool lists is this same
  // hole; otherwise the colour belongs to the result of something else.
  return made == hole ? GetObjectMeshColor(input) : std::nullopt;
}

// Its own, or that of the nearest body that uses it up.
std::optional<Found> GetBodyMeshColor(const Object* body) {
  // If body A is used up by B and B by C, and only C has a colour, A gets that of C. The walk ends
  // without a colour at the first object that is no tool.
  for (SpecWalk at(body); spec_graphics::IsTool(at);) {
    if (auto found = GetObjectMeshColor(at, Source::kBody)) return found;
    const CKvSpecBlock* block = Object::GetBlock(at);
    const std::int32_t id = CKvSpecBlock::GetEnclosingToolId(block, Object::GetSignedId(at));
    at.MoveTo(CKvSpecBlock::FindObject(block, static_cast<std::uint32_t>(id)));
  }
  return std::nullopt;
}

// The cells of a boolean operation are those of its operand.
const Object* FindOwningBody(const Object* feature) {
  const auto operandOf = [](const Object* operation) -> const Object* {
    if (!Object::IsBooleanOperation(operation)) return nullptr;
    // The second operand is asked only if the tool list refers to nothing. In either list a
    // mechanical tool is preferred to a hybrid body.
    const bool hasTools = !Object::GetReferencedObjects(operation, "ToolList").empty();
    const CKvSpecAttribute* list = Object::FindAttribute(operation, hasTools ? "ToolList" : "SecondOperand");
    for (const SpecType& type : {kMechanicalTool, kHybridBody}) {
      if (const Object* body = CKvSpecAttribute::FindObjectOfType(list, type)) return body;
    }
    return nullptr;
  };
  // The search stops at the nearest tool, or at a boolean operation with an operand if that comes
  // first. It returns the object where it stopped, so the operand has to be asked for again below.
  const Object* found = FindUpwards(
      feature, [&](const Object* at) { return spec_graphics::IsTool(at) || operandOf(at) != nullptr; });
  return spec_graphics::IsTool(found) ? found : operandOf(found);
}

// The features of an ordered set are shown as the outermost set or body around it.
const Object* FindShowingBody(const Object* feature) {
  const Object* father = Object::GetFather(feature);
  if (Object::GetCatalogIndex(feature) != kHybridShape || !spec_graphics::HasIndexOf(father, kOpenBody) ||
      Object::FindInt(father, "_Type") != 1) {
    return father;
  }
  const CKvSpecBlock* block = Object::GetBlock(father);
  // Place 0 of the tool path is the outermost one. With an empty path the father itself is the
  // answer.
  if (CKvSpecBlock::GetToolPathLength(block, Object::GetSignedId(father)) < 1) return father;
  const std::int32_t id = CKvSpecBlock::GetToolPathId(block, Object::GetSignedId(father), 0);
  const Object* outermost = CKvSpecBlock::FindObject(block, static_cast<std::uint32_t>(id));
  return spec_graphics::IsOpenBody(outermost) ? outermost : nullptr;
}

}  // namespace

// What a node, or all below one, makes of the colour found so far. Rules ask of that colour only whether
// there is one and whether a colouring feature gave it, so a shared node is worked out once for all its uses.
class CKvEntSpecColor::Effect {
public:
  // There is one result for each case of the colour before: 0 for a body default, which counts as
  // none yet, 1 for a colouring feature, 2 for all other sources. An empty result leaves that
  // colour as it is, so a default Effect changes nothing.
  Effect() = default;
  // Without a colour it changes nothing.
  Effect(const std::optional<Found>& found) : results_{found, found, found} {}
  static Effect Reset() { return {Found{}}; }
  // Only the colour of a colouring feature survives this one.
  static Effect ResetUnlessColoured() { return Effect({Found{}, std::nullopt, Found{}}); }
  static Effect IfNoneYet(const std::optional<Found>& found) {
    return Effect({found, std::nullopt, std::nullopt});
  }

  // Chains two effects into one. Where this one has a result, its source picks the case of the
  // later one; where it has none, the case stays. Take IfNoneYet of an attribute, then
  // ResetUnlessColoured: case 0 turns into the attribute, which is case 2 for the later effect and
  // is reset; case 1 stays empty; case 2 is reset. The sum is {reset, empty, reset}.
  Effect& Then(const Effect& later) {
    for (std::size_t before = 0; before < results_.size(); ++before) {
      std::optional<Found>& result = results_[before];
      if (const auto& next = later.results_[result ? CaseOf(*result) : before]) result = next;
    }
    return *this;
  }
  Found On(const Found& found) const { return results_[CaseOf(found)].value_or(found); }

private:
  using Results = std::array<std::optional<Found>, 3>;

  explicit Effect(const Results& results) : results_(results) {}
  static std::size_t CaseOf(const Found& found) {
    return found.source == Source::kBodyDefault ? 0 : found.source == Source::kColouringFeature ? 1 : 2;
  }

  Results results_;
};

template <typename EffectOfNode>
CKvEntSpecColor::Effect CKvEntSpecColor::Walk(const CKvMfBrpNode& root, EffectOfNode effectOf) {
  std::unordered_map<const CKvMfBrpNode*, Effect> effects;
  // The entry made on the first visit keeps a node with several parents from being walked again.
  norvlumo::WalkChildrenFirst(
      root, [&](const CKvMfBrpNode& node) { return effects.try_emplace(&node).second; },
      [&](const CKvMfBrpNode& node) {
        Effect effect;
        // Children are finished before their parent, so their effects can be read here. They apply
        // in order, a later child over an earlier one, and the node's own effect comes last.
        for (const CKvMfBrpNode* child : node.GetChildren()) {
          if (child != nullptr) effect.Then(effects.at(child));
        }
        effects.at(&node) = effect.Then(effectOf(node));
      });
  return effects.at(&root);
}

// The first payload is the type, 6. The second holds two bytes, then red, green and blue: as words, or in the
// compact form as bytes of one word.
std::optional<Found> CKvEntSpecColor::DecodeColorAttribute(std::uint32_t key) const {
  constexpr std::uint32_t kColorType = 6;
  constexpr std::size_t kColorSize = 18;
  const CKvBrpAttribute* attribute = block_.GetGraph()->FindAttribute(key);
  if (attribute == nullptr || attribute->firstPayload.size() != sizeof kColorType ||
      attribute->secondPayload.size() != kColorSize) {
    return std::nullopt;
  }
  const auto order = block_.IsLittleEndian() ? norvlumo::ByteOrder::kLittle : norvlumo::ByteOrder::kBig;
  if (norvlumo::LoadNumber<std::uint32_t>(attribute->firstPayload.data(), order) != kColorType)
    return std::nullopt;

  // The version alone does not decide: a payload of version 15 whose first byte is not 2 is read
  // in the spaced form.
  const bool isCompact =
      block_.GetStreamVersion() == kVersionWithCompactColors && attribute->secondPayload[0] == kCompactForm;
  // In the spaced form each colour is the low byte of a word of four. Little-endian data has them
  // at 2, 6 and 10, big-endian data at 5, 9 and 13, all within the 18 bytes checked above.
  // Little-endian compact data has them at 2, 3 and 4.
  const auto bytes = attribute->secondPayload.subspan(block_.IsLittleEndian() ? 2 : 5);
  const std::size_t step = isCompact ? 1 : 4;
  return Found{
      {bytes[0], bytes[step], bytes[2 * step]}, Source::kAttribute, isCompact ? kCompactForm : kSpacedForm};
}

CKvEntSpecColor::Effect CKvEntSpecColor::GetBrepAttributeColor(const CKvMfBrpNode& node) const {
  if (node.GetAttributeKeyCount() == 0 || block_.GetGraph() == nullptr ||
      block_.GetFeatureOf(node) == nullptr) {
    return {};
  }
  // In other versions only the first key counts, 0 means none, and a colour found replaces any
  // from the children. In version 15 the first key that can be decoded gives the colour, but only
  // where there is none yet.
  if (block_.GetStreamVersion() != kVersionWithCompactColors) {
    return node.GetFirstAttributeKey() == 0 ? std::nullopt
                                            : DecodeColorAttribute(node.GetFirstAttributeKey());
  }
  std::optional<Found> found;
  for (std::int32_t i = 0; i < node.GetAttributeKeyCount() && !found; ++i) {
    found = DecodeColorAttribute(node.GetAttributeKey(i));
  }
  return Effect::IfNoneYet(found);
}

CKvEntSpecColor::Effect CKvEntSpecColor::ApplyFeatureRules(const CKvMfBrpNode& node) {
  const Object* feature = block_.GetFeatureOf(node);
  const Object* operation = OperationOf(feature);
  if (node.GetKind() != CKvMfBrpNode::kCell) {
    // These work on faces without making new ones.
    constexpr std::pair<SpecType, std::string_view> kFaceLists[] = {
        {kDraft, "SupportToDraft"}, {kThickness, "FaceList"}, {kThread, "FaceSupport"}};
    for (const auto& [type, list] : kFaceLists) {
      // The operation needs a colour of its own, and its list must hold this face; faces that it
      // did not work on keep what they have.
      const auto found = Object::IsOfType(operation, type) ? GetObjectMeshColor(operation) : std::nullopt;
      if (found && colouring_.MatchSupportList(node, operation, list)) return found;
    }
    return Object::IsOfType(operation, kIntersect) ? Effect::ResetUnlessColoured() : Effect();
  }

  Effect effect = Object::IsOfType(feature, kCloseSurface) ? Effect::Reset() : Effect();
  // The order is the precedence: the feature's own colour, then that of a hole's result, then at
  // the end that of the operation, each replacing the one before.
  effect.Then(GetObjectMeshColor(feature));
  if (Object::IsOfType(feature, kHole)) effect.Then(GetHoleResultColor(feature));
  // A body's colour must not count as that of an operation here; GetBodyDefaultColor deals with it
  // in the second walk.
  if (spec_graphics::IsTool(operation)) return effect;
  if (Object::IsOfAnyType(operation, {kChamfer, kEdgeFillet, kShell, kSplit, kCloseSurface}))
    effect = Effect::Reset();
  if (Object::IsOfAnyType(operation, {kCircPattern, kMirror, kRectPattern, kUserPattern})) {
    // The last item with a colour wins, unless the pattern has one itself.
    for (const Object* item : Object::GetReferencedObjects(operation, "Item"))
      effect.Then(GetObjectMeshColor(item));
  }
  return effect.Then(GetObjectMeshColor(operation));
}

CKvEntSpecColor::Effect CKvEntSpecColor::FindColouringFeatureOfNode(const CKvMfBrpNode& node,
                                                                    const norvlumo::AskedCell& cell) {
  const Object* feature = block_.GetFeatureOf(node);
  const Object* operation = OperationOf(feature);
  if (node.GetKind() != CKvMfBrpNode::kCell) {
    if (!Object::IsOfAnyType(operation,
                             {kDraft, kPadFeature, kPocketFeature, kThickness, kRemove, kIntersect, kThread}))
      return {};
    // For such a node only the operation is asked, not the feature below it.
    feature = nullptr;
  }
  // The operation goes first, and the first hit ends the search, so its list wins over that of the
  // feature.
  for (const Object* lister : {operation, feature}) {
    if (const auto color =
            lister == nullptr ? std::nullopt : colouring_.FindColouringFeature(node, lister, cell)) {
      return {Found{*color, Source::kColouringFeature}};
    }
  }
  return {};
}

CKvEntSpecColor::Effect CKvEntSpecColor::GetBodyDefaultColor(const CKvMfBrpNode& node) {
  if (node.GetKind() != CKvMfBrpNode::kCell) return {};
  const Object* feature = block_.GetFeatureOf(node);
  // The result depends on the feature alone, so it is kept by feature for all cells. That no body
  // was found is kept too.
  return norvlumo::MadeOnce(bodyColors_, feature, [&]() -> std::optional<Found> {
    const Object* body = FindOwningBody(feature);
    if (body == nullptr) return std::nullopt;
    const auto display = record_.release < norvlumo::kFirstWithDefaultColors ? norvlumo::DefaultDisplay()
                                                                             : block_.GetDefaultDisplay();
    const auto of = [](const auto& color, Source source) {
      return Found{{color[0], color[1], color[2]}, source};
    };
    // An open body gets the default for sets without being asked for a colour of its own. Other
    // bodies get theirs, or that of a body that uses them up, before the default.
    return spec_graphics::IsOpenBody(body)
               ? of(display.GeometricalSetColor(), Source::kSetDefault)
               : GetBodyMeshColor(body).value_or(of(display.BodyColor(), Source::kBodyDefault));
  });
}

Found CKvEntSpecColor::GetCellColor(const norvlumo::AskedCell& cell) {
  const auto ofFeatures = [&](const CKvMfBrpNode& node) {
    // Within one node the later step wins, so a colouring feature beats the feature rules. Across
    // nodes, one nearer the root can still replace what a colouring feature gave further down.
    return GetBrepAttributeColor(node)
        .Then(ApplyFeatureRules(node))
        .Then(FindColouringFeatureOfNode(node, cell));
  };
  const Found found = Walk(*cell.node, ofFeatures).On({});
  // An attribute in the spaced form only stands in for a body.
  if (found.source != Source::kBodyDefault && found.form != kSpacedForm) return found;
  // The second walk starts from the first result, so a spaced attribute remains if no node leads
  // to a body.
  return Walk(*cell.node, [&](const CKvMfBrpNode& node) { return GetBodyDefaultColor(node); }).On(found);
}

Found CKvEntSpecColor::GetNodeColor(const norvlumo::AskedCell& cell) {
  const Object* feature = cell.scope->GetFeature();
  if (feature == nullptr) return {};
  if (const auto color = colouring_.FindColouringFeature(*cell.node, feature, cell)) {
    return {*color, Source::kColouringFeature};
  }
  const Found attribute = GetBrepAttributeColor(*cell.node).On({});
  // A compact attribute beats the feature's own colour and that of the body. A spaced one is used
  // only if neither of these exists.
  if (attribute.form == kCompactForm) return attribute;
  if (const auto own = GetObjectMeshColor(feature)) return *own;
  return GetBodyMeshColor(FindShowingBody(feature)).value_or(attribute);
}

std::optional<std::int32_t> CKvEntSpecColor::GetTransparency(const norvlumo::AskedCell& cell) {
  const Object* feature = cell.scope->GetFeature();
  for (const Object* lister : {OperationOf(feature), feature}) {
    if (lister == nullptr) continue;
    if (const auto found = colouring_.FindTransparency(*cell.node, lister, cell)) return found;
  }
  return std::nullopt;
}

Found CKvEntSpecColor::WalkFeatureMeshColors(const CKvMfBrpNode& root) const {
  const auto ofFeature = [&](const CKvMfBrpNode& node) -> Effect {
    const Object* feature = block_.GetFeatureOf(node);
    // A node with flag bytes takes the colour of its feature, a cell without them that of the
    // operation, and other nodes add nothing. As no rule resets here, the coloured node nearest
    // the root wins.
    if (node.GetFlagByteCount() > 0) return GetObjectMeshColor(feature);
    return GetObjectMeshColor(node.GetKind() == CKvMfBrpNode::kCell ? OperationOf(feature) : nullptr);
  };
  return Walk(root, ofFeature).On({});
}

Found CKvEntSpecColor::GetAttributeColorTree(const CKvMfBrpNode& root) const {
  Found found = Walk(root, [&](const CKvMfBrpNode& node) { return GetBrepAttributeColor(node); }).On({});
  // The new source lets callers tell a colour found by this walk from an attribute decoded for a
  // single node. Colour and form stay the same.
  if (found.source == Source::kAttribute) found.source = Source::kAttributeOfHistory;
  return found;
}
