// The bodies of a part with their feature lists, as the spec block derives them from the features.
#pragma once

#include <cstdint>
#include <deque>
#include <unordered_map>
#include <utility>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/id_map.h"
#include "norvlumo/reader/core/base/kv_object.h"

class CKvSpecAttribLimits;
class CKvSpecBlock;
class CKvSpecObject;

// One entry of a body's feature list: a feature, the solid it starts from and the solid it makes.
class NORVLUMO_API CKvSpecFtrList : public CKvObject {
public:
  explicit CKvSpecFtrList(CKvSpecObject* object);

  // These answer on a null entry too.
  static std::int32_t GetObjectId(const CKvSpecFtrList* entry);
  static CKvSpecObject* GetFeature(const CKvSpecFtrList* entry);
  static std::int32_t GetFeatureId(const CKvSpecFtrList* entry);
  static CKvSpecObject* GetResultOut(const CKvSpecFtrList* entry);
  static std::int32_t GetResultOutId(const CKvSpecFtrList* entry);
  static CKvSpecObject* GetResultIn(const CKvSpecFtrList* entry);
  static std::int32_t GetResultInId(const CKvSpecFtrList* entry);
  static std::int32_t GetBodyId(const CKvSpecFtrList* entry);
  static CKvSpecObject* GetSecondOperand(const CKvSpecFtrList* entry);
  // Of the feature's list of limits, which no stream fills.
  static const CKvSpecAttribLimits* GetLimit(const CKvSpecFtrList*, std::int32_t) { return nullptr; }

  bool IsInactive() const { return isInactive_; }
  bool IsBooleanOperation() const { return isBooleanOperation_; }

private:
  CKvSpecObject* object_;
  CKvSpecObject* feature_ = nullptr;
  CKvSpecObject* resultOut_ = nullptr;
  CKvSpecObject* resultIn_ = nullptr;
  bool isInactive_ = false;
  bool isBooleanOperation_ = false;
};

// One body.
class NORVLUMO_API CKvSpecMechanicalTool : public CKvObject {
public:
  explicit CKvSpecMechanicalTool(CKvSpecObject* body = nullptr) : body_(body) {}

  static CKvSpecObject* GetBodyObject(const CKvSpecMechanicalTool* tool);

  std::int32_t GetFtrListCount() const { return entryCount_; }
  // In ascending order of their keys; an index below 1 gives the first.
  CKvSpecFtrList* GetFtrListAt(std::int32_t index) const;
  // In this body, else in its sub-tools.
  CKvSpecFtrList* FindFtrList(std::int32_t featureId) const;
  CKvSpecFtrList* FindFtrListOfInput(const CKvSpecFtrList* entry) const;
  bool HasSubToolBody(std::uint32_t id) const;
  // A mark for whoever links the tools, so that each is visited once.
  bool GetFlag() const { return flag_; }

  void SetFlag() { flag_ = true; }
  void AddSubTool(CKvSpecMechanicalTool* tool);
  // Under the id of the entry's object, or another key. The last entry of a key is found.
  void AddFtrList(CKvSpecFtrList* entry);
  void AddFtrList(std::int32_t key, CKvSpecFtrList* entry);
  // Makes an entry for the object unless its block has one.
  void AddFeature(CKvSpecObject* object);

private:
  using KeyedEntry = std::pair<std::int32_t, CKvSpecFtrList*>;

  const std::vector<KeyedEntry>& SortedEntries() const;

  CKvSpecObject* body_;
  // Sorted when asked for: entries come in any order, and a body can have a great many.
  mutable std::vector<KeyedEntry> entries_;
  mutable bool isSorted_ = true;
  std::int32_t entryCount_ = 0;
  std::vector<CKvSpecMechanicalTool*> subTools_;
  bool flag_ = false;
};

// Which bodies and geometrical sets a part has, and which of them uses which.
struct SpecToolTree {
  // The innermost step of a nesting path. Paths share their outer steps.
  struct PathStep {
    std::int32_t id;
    std::int32_t length;     // of the path that ends here
    std::int32_t visibleId;  // the outermost tool of that path that can be shown, or -1
    const PathStep* outer;
  };

  // From the feature list of the part's root. Defined in spec_tool_tree_builder.cpp.
  void Build(const CKvSpecBlock& block, const CKvSpecObject& part);
  // Null for an id at the top of the tree or outside it.
  const PathStep* FindPath(std::int32_t id) const;

  std::vector<std::int32_t> bodyList;
  std::deque<CKvSpecMechanicalTool> tools;
  std::unordered_map<std::int32_t, CKvSpecMechanicalTool*> toolsByBody;
  std::deque<PathStep> steps;
  std::unordered_map<std::int32_t, const PathStep*> paths;
  CKvIdMap operands;   // from an operation to the body that it uses up
  CKvIdMap consumers;  // and back
};
