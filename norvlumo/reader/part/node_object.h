// A node of a part's tree: a body, a geometrical set, or a feature with its result. Its id is that of the
// feature, and of no record: tag and line types, and the names that CKvEntity tells, are asked of its
// GetResultEntity. Nodes are made on request, and may outlive the one that made them.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/brep/kv_entity.h"

class CKvPart;
class CKvPartInside;

class NORVLUMO_API CKvNodeObject final : public CKvEntity {
public:
  // The types of nodes without a result. Any other such node has the type 0.
  enum Type : std::int32_t {
    kReferenceGeometry = norvlumo::entity_type::kNode,  // a sketch, inactive or without visible elements
    kBody = 4000,
    kGeometricalSet = 4001,
    kMultipleOutput = 4002,
    kRepetition = 4003,
  };
  // The id of the node that holds the geometry which lies in no body or set.
  static constexpr std::int32_t kReferenceElements = -1;

  CKvNodeObject(std::int32_t featureId, const CKvPart& part, const CKvNodeObject* owner);
  ~CKvNodeObject() override;

  // That of its result, if it has one.
  std::int32_t GetType() const override;
  // Visits its result as the option showFilter selects, then its children. Only a node without a result has
  // a visitor of its own, whose Enter cannot keep the walk from the children.
  std::int32_t Traverse() override;

  // It stays from one saving to the next. Of a solid it is that of its last operation, and
  // CKvGroup::GetFeatureId that of its body.
  std::int32_t GetFeatureId() const { return GetId(); }
  std::int32_t GetIndex() const { return -1; }
  // None on the 256th level: hosts walk the tree by recursion, and a file can nest sets by thousands.
  std::int32_t GetChildCount() const;
  std::unique_ptr<CKvNodeObject> GetChild(std::int32_t index) const;  // null outside the count
  // A CKvGroup or a cloud body, which stays with the part; null without one.
  CKvEntity* GetResultEntity() const { return result_; }

  // As the tree shows it. The solid of a body has the body's name.
  std::optional<std::string> GetName() const;
  std::optional<std::string> GetOwningBodyName() const;
  // The alias, else the internal name and the number.
  std::optional<std::string> GetFeatureDisplayName() const;
  bool IsOrderedSet() const;
  // The id of the operation that has used the feature up, on request also in a set that is not ordered.
  bool GetLinkedValue(std::int32_t& operationId, bool alsoInPlainSet) const;

  // 1 when V5 shows it, whatever was asked before, else 0; -1 for an unknown feature. Below a node whose
  // result is hidden others may be shown.
  std::int32_t IsShown() const override;
  std::int32_t GetColor(KvRgb& color, bool& isSet) const override;
  bool GetTransparency(std::int32_t& transparency) const override;
  std::int32_t GetLayer() const override;

private:
  bool GetLineValue(LineValue, bool, std::int32_t& value) const override {
    value = -1;
    return true;
  }
  const CKvSpecObject* Feature() const;
  // Its own share of a traversal, before its children.
  void Enter();
  std::int32_t Leave();

  CKvPartInside& part_;
  std::weak_ptr<const void> partLife_;  // the result goes with the part
  CKvEntity* result_ = nullptr;
  std::int32_t level_;
};
