/*
 * Builds the joint tree of a node: the manager holds the groups found under the node's
 * disciplines, a group its joints and links, a joint its elements. Each level lists its children
 * once, when it is constructed, and makes a new wrapper for every request, so an index is a place
 * in the filtered list. The number of a group's links travels down through the joint to the weld,
 * which derives its part count from it. The wrappers keep a reference to the node, which must
 * outlive them. The readers of links and element kinds serve the weld code too.
 */
#include "norvlumo/reader/product/joints/joints.h"

#include <algorithm>
#include <iterator>

#include "norvlumo/reader/product/joints/weld.h"
#include "norvlumo/reader/product/product_managers.h"

namespace norvlumo::assembly {
namespace {

// Each once.
Objects ListedOfType(const Object* owner, const char* list, const SpecType& type) {
  Objects objects = ListedOnce(owner, list);
  // Entries of another type are dropped and the later ones move up: in a list of connection, other
  // object, connection, the second connection gets index 1.
  std::erase_if(objects, [&](const Object* object) { return !Object::IsOfType(object, type); });
  return objects;
}

class CKvAssemblyJointInside final : public ConnectionOf<CKvAssemblyJoint> {
public:
  CKvAssemblyJointInside(const Object* joint, const CKvProdAsm& root, std::int32_t linkCount)
      : ConnectionOf(joint, root),
        elements_(ListedOfType(joint, "_Connections", spec_type::kProductConnection)),
        linkCount_(linkCount) {}

  std::int32_t GetElementCount() const override { return CountOf(elements_); }
  std::unique_ptr<CKvWeld> GetWeld(std::int32_t index) const override {
    const Object* element = ObjectAt(elements_, index);
    std::int32_t kind = CKvWeld::kOtherElement;
    // The error can be ignored, because kind stays kOtherElement whenever the read fails. A null
    // element therefore ends in a null weld.
    ReadElementKind(element, kind);
    return kind == CKvWeld::kWeld ? std::make_unique<CKvWeldInside>(*element, root_, linkCount_) : nullptr;
  }

private:
  Objects elements_;
  std::int32_t linkCount_;  // of its group
};

class CKvAssemblyJointGroupInside final : public ConnectionOf<CKvAssemblyJointGroup> {
public:
  CKvAssemblyJointGroupInside(const Object* group, const CKvProdAsm& root)
      : ConnectionOf(group, root),
        joints_(ListedOfType(group, "_Connections", spec_type::kProductConnection)),
        links_(LinksOf(group, "Link#")) {}

  std::int32_t GetJointCount() const override { return CountOf(joints_); }
  std::unique_ptr<CKvAssemblyJoint> GetJoint(std::int32_t index) const override {
    const Object* joint = ObjectAt(joints_, index);
    return joint == nullptr ? nullptr : std::make_unique<CKvAssemblyJointInside>(joint, root_, LoadLinks());
  }

  std::int32_t LoadLinks() const override { return CountOf(links_); }
  CKv_ERROR GetLinkPath(std::int32_t index, std::string& path) const override {
    const Object* link = ObjectAt(links_, index);
    std::string_view instances;
    // Any failure leaves instances empty, and path with it. On success "A.1!B.2!" becomes
    // "A.1\B.2"; the final '!' has to go before the replacement, or the path would end in a
    // separator.
    const CKv_ERROR result = link == nullptr ? CKV_NOTHING : ReadLinkedInstances(link, instances);
    if (instances.ends_with('!')) instances.remove_suffix(1);
    path = instances;
    std::ranges::replace(path, '!', '\\');
    return result;
  }

private:
  Objects joints_;
  Objects links_;
};

class CKvAssemblyJointManagerInside final : public CKvAssemblyJointManager {
public:
  CKvAssemblyJointManagerInside(Objects groups, const CKvProdAsm& root)
      : groups_(std::move(groups)), root_(root) {}

  std::int32_t GetGroupCount() const override { return CountOf(groups_); }
  std::unique_ptr<CKvAssemblyJointGroup> GetGroup(std::int32_t index) const override {
    const Object* group = ObjectAt(groups_, index);
    return group == nullptr ? nullptr : std::make_unique<CKvAssemblyJointGroupInside>(group, root_);
  }

private:
  Objects groups_;
  const CKvProdAsm& root_;
};

}  // namespace

Objects LinksOf(const Object* connection, std::string_view mark) {
  Objects links = ListedOfType(connection, "_Links", spec_type::kProductLink);
  std::erase_if(links, [&](const Object* link) { return NameOf(link).find(mark) == std::string_view::npos; });
  return links;
}

CKv_ERROR ReadLinkedInstances(const Object* link, std::string_view& instances) {
  instances = {};
  if (!Has(link, "_TechnoPath")) return CKV_ATTRIBUTE_MISSING;
  const char* stored = LinkTextOf(link, "_TechnoPath");
  if (stored == nullptr) return CKV_VALUE_MISSING;
  const std::string_view text = stored;
  // Only what follows the last colon counts: "x:y:A!B!" gives "A!B!". The view borrows the stored
  // text and copies nothing.
  const std::size_t colon = text.rfind(':');
  if (colon == std::string_view::npos) return CKV_NOTHING;
  instances = text.substr(colon + 1);
  return CKV_DONE;
}

CKv_ERROR ReadElementKind(const Object* element, std::int32_t& kind) {
  // Set before the first return, so that a caller who ignores the error still has a usable kind.
  kind = CKvWeld::kOtherElement;
  if (element == nullptr) return CKV_NOTHING;
  const char* container = element->GetHeaderString();
  if (container == nullptr) return CKV_VALUE_MISSING;
  if (std::string_view(container) == "CATAsdWeldCont") kind = CKvWeld::kWeld;
  return CKV_DONE;
}

std::unique_ptr<CKvAssemblyJointManager> MakeAssemblyJointManager(const CKvProdAsm& node) {
  if (node.GetLoader()->GetRecord().options.loadConnections == 0) return nullptr;
  Objects groups;
  for (const Object* discipline :
       ListedOfType(node.GetProductObject(), "_RepresentedBy", spec_type::kAsmDiscipline)) {
    const Objects listed = ListedOfType(discipline, "_hasConnections", spec_type::kProductConnection);
    groups.insert(groups.end(), listed.begin(), listed.end());
  }
  // A manager that exists has at least one group; null stands for a load without connections as
  // well as for a node without groups.
  return groups.empty() ? nullptr : std::make_unique<CKvAssemblyJointManagerInside>(std::move(groups), node);
}

}  // namespace norvlumo::assembly
