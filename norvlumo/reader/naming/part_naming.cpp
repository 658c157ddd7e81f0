#include "norvlumo/reader/naming/part_naming.h"

#include "norvlumo/reader/brep/kv_entity.h"

namespace norvlumo {
namespace {

CellNaming::ReportNode ReportOf(const CKvMfBrpNode& node) {
  CellNaming::ReportNode report;
  if (node.GetFlagByteCount() > 0) report.flagText = node.GetFlagBytesText();
  if (const CKvMfBrpNode* child = node.GetChild(0)) report.firstChildFeature = child->GetFeatureIndex();
  return report;
}

}  // namespace

AskedCell PartNaming::FindBrpScopeAndNode(std::int32_t scopeTag, const CKvEntity& cell) const {
  AskedCell asked{.scope = block_.FindScope(scopeTag), .tag = cell.GetTag()};
  if (asked.scope != nullptr && asked.tag != 0) asked.node = asked.scope->FindNodeByGuidTag(asked.tag);
  if (const CKvEntity* body = cell.GetOwnerAbove(2)) asked.body = body->GetId();
  return asked;
}

const CKvMfBrpNode* PartNaming::NodeOf(const CKvEntity& cell) const {
  return FindBrpScopeAndNode(cell.GetRootOwner().GetTag(), cell).node;
}

const CKvMfBrpNode* PartNaming::IdentifiedNodeOf(const CKvEntity& cell, Spelling spelling) {
  const CKvMfBrpNode* node = NodeOf(cell);
  const NameTree& tree = names_.Tree();
  const NameId name = names_.NameOf(node, spelling);
  const bool isEmpty = name == NameId::kNothing || (tree.IsSet(name) && tree[name].members.empty());
  return isEmpty ? nullptr : node;
}

std::optional<CKvPersistentID> PartNaming::BuildPersistentID(const CKvMfBrpNode& node) {
  const NameTree& tree = names_.Tree();
  const NameId name = names_.NameOf(&node, Spelling::kPlain);
  std::optional<std::vector<std::int32_t>> whole = tree.Codes(name);
  if (!whole) return std::nullopt;
  if (!tree.IsSet(name)) return CKvPersistentID({*std::move(whole)});
  std::vector<std::vector<std::int32_t>> parts;
  auto next = whole->begin();
  for (const NameId member : tree[name].members) {
    parts.emplace_back(next, next + tree.CountCodes(member));
    next += tree.CountCodes(member);
  }
  return CKvPersistentID(std::move(parts));
}

// A member refers to no other. The first one counts the parenthesis of the set with its own.
CKvCompressedPersistentID PartNaming::BuildCompressedPersistentID(const CKvMfBrpNode& node) {
  const NameTree& tree = names_.Tree();
  const NameId name = names_.NameOf(&node, Spelling::kCompressed);
  std::vector<std::string> members;
  if (tree.IsSet(name) && tree[name].members.size() > 1) {
    std::uint64_t length = 0;
    for (const NameId member : tree[name].members) {
      std::optional<std::string> text = tree.GroupText(member, members.empty() ? 2 : 1);
      if (!text || (length += text->size()) > kLongestName) return {"", {}};
      members.push_back(*std::move(text));
    }
  }
  return {tree.Text(name, true), members};
}

std::unique_ptr<CKvPersistentID> PartNaming::NewPersistentID(const CKvEntity& cell) {
  const std::lock_guard lock(lock_);
  const CKvMfBrpNode* node = IdentifiedNodeOf(cell, Spelling::kPlain);
  std::optional<CKvPersistentID> identifier = node == nullptr ? std::nullopt : BuildPersistentID(*node);
  return identifier ? std::make_unique<CKvPersistentID>(*std::move(identifier)) : nullptr;
}

std::unique_ptr<CKvCompressedPersistentID> PartNaming::NewCompressedPersistentID(const CKvEntity& cell) {
  const std::lock_guard lock(lock_);
  const CKvMfBrpNode* node = IdentifiedNodeOf(cell, Spelling::kCompressed);
  if (node == nullptr) return nullptr;
  return std::make_unique<CKvCompressedPersistentID>(BuildCompressedPersistentID(*node));
}

std::int32_t PartNaming::ResolveToCell(const CKvEntity& cell) {
  const std::lock_guard lock(lock_);
  return names_.Tree().CountCodes(names_.NameOf(NodeOf(cell), Spelling::kPlain));
}

std::vector<std::int32_t> PartNaming::ResolveToCells(const CKvEntity& cell) {
  const std::lock_guard lock(lock_);
  return names_.Tree()
      .Codes(names_.NameOf(NodeOf(cell), Spelling::kPlain))
      .value_or(std::vector<std::int32_t>());
}

std::optional<CellNaming::ReportNode> PartNaming::FindReportNode(std::int32_t tag) {
  const CKvMfBrpNode* node = block_.FindNodeByKey(tag);
  return node == nullptr ? std::nullopt : std::optional(ReportOf(*node));
}

std::vector<CellNaming::ReportNode> PartNaming::FindDuplicateReportNodes(std::int32_t tag,
                                                                         std::int32_t scopeTag) {
  std::vector<ReportNode> reports;
  for (const CKvMfBrpNode* node : block_.GetDuplicateGuidNodes(tag)) {
    const bool isOfScope = node->GetScope() != nullptr && node->GetScope()->GetGuidTag() == scopeTag;
    if (isOfScope && node->GetTag() != block_.FindNodeByKey(tag)->GetTag())
      reports.push_back(ReportOf(*node));
  }
  return reports;
}

CellNaming::ColorRecord PartNaming::GetCellColorRecord(std::int32_t scopeTag, const CKvEntity& face) {
  const std::lock_guard lock(lock_);
  const AskedCell cell = FindBrpScopeAndNode(scopeTag, face);
  return cell.node == nullptr ? ColorRecord() : historyColors_.GetNodeColor(cell);
}

std::optional<CellNaming::ColorRecord> PartNaming::GetCellColorWord(std::int32_t scopeTag,
                                                                    const CKvEntity& face) {
  const std::lock_guard lock(lock_);
  const AskedCell cell = FindBrpScopeAndNode(scopeTag, face);
  return cell.node == nullptr ? std::nullopt : std::optional(historyColors_.GetCellColor(cell));
}

std::optional<std::int32_t> PartNaming::FindTransparency(std::int32_t scopeTag, const CKvEntity& face) {
  const std::lock_guard lock(lock_);
  const AskedCell cell = FindBrpScopeAndNode(scopeTag, face);
  return cell.node == nullptr ? std::nullopt : historyColors_.GetTransparency(cell);
}

}  // namespace norvlumo
