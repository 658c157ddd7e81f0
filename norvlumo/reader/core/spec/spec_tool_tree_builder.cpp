// Walks the feature lists of a part, depth first, from each body and geometrical set into those that it holds
// or that its operations use up.
//
// One that is met again moves to the end of the body list, takes the new path and is walked again, so that
// all within it follow. A document decides how deep and how often that happens. So the walk keeps its own
// stack, never enters what it is already within, and stops repeating itself when its allowance is spent.
#include <algorithm>
#include <optional>
#include <span>

#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_tool_tree.h"

namespace {

using Object = CKvSpecObject;
using PathStep = SpecToolTree::PathStep;

// The body that an operation uses up; null for any other feature.
Object* FindOperand(const Object* operation) {
  const bool hasTools = !Object::GetReferencedObjects(operation, "ToolList").empty();
  const CKvSpecAttribute* list = Object::FindAttribute(operation, hasTools ? "ToolList" : "SecondOperand");
  for (const SpecType& type : {spec_type::kMechanicalTool, spec_type::kHybridBody}) {
    if (Object* body = CKvSpecAttribute::FindObjectOfType(list, type)) return body;
  }
  return nullptr;
}

// Whether a hybrid body has become part of an operation, or is merely referred to.
enum class Absorption { kAbsorbed, kReferred, kUnknown };

Absorption JudgeAbsorption(const Object* operation, const Object* body) {
  const CKvSpecVal* own = Object::FindValue(operation, "_FtrList");
  if (CKvSpecVal::GetValueKind(own) != SpecValueKind::kObject) return Absorption::kUnknown;
  const CKvSpecAttribute* visibility = Object::FindAttribute(body, "VisuOnOff");
  const CKvSpecVal* state = CKvSpecAttribute::GetValue(visibility);
  const bool isOn =
      CKvSpecVal::CountOfKind(state, SpecValueKind::kInt) == 1 && CKvSpecVal::GetInt(state, 0) != 0;
  const bool isAbsorbed = std::ranges::count(CKvSpecVal::GetObjects(own), body) > 0 ||
                          Object::GetTypeIndex(Object::GetFather(body)) == spec_type::kMechanicalTool.index ||
                          (visibility != nullptr && !isOn);
  return isAbsorbed ? Absorption::kAbsorbed : Absorption::kReferred;
}

class ToolTreeBuilder {
public:
  ToolTreeBuilder(const CKvSpecBlock& block, SpecToolTree& tree)
      : block_(block),
        tree_(tree),
        allowance_(kLeastAllowance + static_cast<std::size_t>(CKvSpecBlock::GetObjectCount(&block)) * 4) {}

  void Build(const Object& part) {
    for (Object* listed : Object::GetReferencedObjects(&part, "_FtrList")) {
      if (!(Object::IsBody(listed) || IsSet(listed)) || IsListed(listed)) continue;
      Enter(listed, Place::kLast);
      while (!stack_.empty()) Advance();
    }
    for (const Member* member : order_) {
      if (member != nullptr) tree_.bodyList.push_back(member->id);
    }
  }

private:
  static constexpr std::size_t kLeastAllowance = 4096;

  // A body or set of the body list.
  struct Member {
    std::int32_t id = 0;
    const Object* feature = nullptr;
    std::span<Object* const> features;
    bool canShow = false;
    bool isOpen = false;  // the walk is within it
    std::size_t position = 0;
  };
  struct Frame {
    Member* member;
    bool isSet;
    std::span<Object* const> rest;
    const PathStep* path;  // of what it holds
  };
  struct Operation {
    Object* operand;
    Absorption absorption;
  };
  // In the body list, for one that stands there already.
  enum class Place { kLast, kKept };

  static bool IsSet(const Object* object) { return Object::IsOfType(object, spec_type::kOpenBody); }
  bool IsListed(const Object* object) const { return members_.contains(Object::GetSignedId(object)); }

  void Advance() {
    Frame& frame = stack_.back();
    if (frame.rest.empty()) {
      frame.member->isOpen = false;
      stack_.pop_back();
      return;
    }
    Object* listed = frame.rest.front();
    frame.rest = frame.rest.subspan(1);
    if (IsSet(listed)) {
      Enter(listed, Place::kLast);
    } else if (frame.isSet) {
      ProcessGeometricalSet(listed);
    } else {
      ProcessBody(frame, listed);
    }
  }

  // These two take one object of a feature list.
  void ProcessGeometricalSet(Object* listed) {
    if (Object::IsBody(listed)) {
      if (!IsListed(listed)) Enter(listed, Place::kLast);
    } else if (const auto operation = NoteOperation(listed)) {
      Enter(operation->operand, Place::kKept);
    }
  }

  void ProcessBody(Frame& frame, const Object* listed) {
    constexpr norvlumo::Release kFirstWithoutMixing = norvlumo::kR23;

    const auto operation = NoteOperation(listed);
    if (!operation) return;
    const Object* body = frame.member->feature;
    const bool isPlainMainTool =
        body == CKvSpecBlock::GetMainTool(&block_) && !Object::IsOfType(body, spec_type::kHybridBody);
    if (Object::IsOfType(operation->operand, spec_type::kHybridBody) && !isPlainMainTool) {
      if (operation->absorption == Absorption::kUnknown) frame.rest = {};  // the body ends here; meant
      if (operation->absorption != Absorption::kAbsorbed) return;
    }
    const bool mixesKinds = Object::GetTypeIndex(operation->operand) != Object::GetTypeIndex(body);
    if (mixesKinds && block_.GetRecord().release >= kFirstWithoutMixing) return;
    Enter(operation->operand, Place::kLast);
  }

  // An operation's lists are searched once, however often it is met. So are the attributes of any feature
  // that has many.
  std::optional<Operation> NoteOperation(const Object* listed) {
    constexpr std::int32_t kFewAttributes = 64;

    auto known = operations_.find(listed);
    if (known == operations_.end()) {
      if (Object::GetAttributeCount(listed) <= kFewAttributes && !Object::FindAttribute(listed, "ToolList") &&
          !Object::FindAttribute(listed, "SecondOperand")) {
        return {};
      }
      Object* operand = FindOperand(listed);
      known = operations_.emplace(listed, Operation{operand, JudgeAbsorption(listed, operand)}).first;
    }
    const Operation& operation = known->second;
    if (operation.operand == nullptr) return {};
    tree_.operands.Insert(Object::GetSignedId(listed), Object::GetSignedId(operation.operand));
    tree_.consumers.Insert(Object::GetSignedId(operation.operand), Object::GetSignedId(listed));
    return operation;
  }

  void Enter(Object* object, Place place) {
    const auto [found, isNew] = members_.try_emplace(Object::GetSignedId(object));
    Member& member = found->second;
    if (member.isOpen) return;
    if (isNew) Admit(object, member);
    if (isNew || place == Place::kLast) {
      if (!isNew) order_[member.position] = nullptr;
      member.position = order_.size();
      order_.push_back(&member);
    }
    const PathStep* outer = stack_.empty() ? nullptr : stack_.back().path;
    if (outer != nullptr) tree_.paths[member.id] = outer;

    if (member.features.empty()) return;
    if (!isNew) {
      if (member.features.size() > allowance_) return;
      allowance_ -= member.features.size();
    }
    PathStep step{member.id, 1, member.canShow ? member.id : -1, outer};
    if (outer != nullptr) {
      step.length += outer->length;
      if (outer->visibleId != -1) step.visibleId = outer->visibleId;
    }
    member.isOpen = true;
    stack_.push_back({&member, IsSet(object), member.features, &tree_.steps.emplace_back(step)});
  }

  void Admit(Object* object, Member& member) {
    member.id = Object::GetSignedId(object);
    member.feature = CKvSpecBlock::FindFeature(&block_, Object::GetId(object));
    member.features = Object::GetReferencedObjects(member.feature, "_FtrList");
    // Any integer will do, 0 too.
    member.canShow = Object::FindAttribute(member.feature, "VisuOnOff") == nullptr ||
                     Object::FindInt(member.feature, "VisuOnOff").has_value();
    if (!IsSet(object)) tree_.toolsByBody[member.id] = &tree_.tools.emplace_back(object);
  }

  const CKvSpecBlock& block_;
  SpecToolTree& tree_;
  std::size_t allowance_;  // list items that may still be visited another time
  std::unordered_map<std::int32_t, Member> members_;
  std::vector<const Member*> order_;  // null where one has moved away
  std::vector<Frame> stack_;
  std::unordered_map<const Object*, Operation> operations_;
};

}  // namespace

void SpecToolTree::Build(const CKvSpecBlock& block, const CKvSpecObject& part) {
  ToolTreeBuilder(block, *this).Build(part);
}
