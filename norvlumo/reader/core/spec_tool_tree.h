// The bodies of a part with their feature lists, as the spec block derives them from the features.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "norvlumo/reader/core/kv_object.h"

class CKvSpecObject;

// One entry of a body's feature list: a feature, the solid it starts from and the solid it makes.
class CKvSpecFtrList : public CKvObject {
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
class CKvSpecMechanicalTool : public CKvObject {
public:
  explicit CKvSpecMechanicalTool(CKvSpecObject* body = nullptr) : body_(body) {}

  static CKvSpecObject* GetBodyObject(const CKvSpecMechanicalTool* tool);

  std::int32_t GetFtrListCount() const { return static_cast<std::int32_t>(entries_.size()); }
  // In ascending order of their keys; an index below 1 gives the first.
  CKvSpecFtrList* GetFtrListAt(std::int32_t index) const;
  // In this body, else in its sub-tools.
  CKvSpecFtrList* FindFtrList(std::int32_t featureId) const;
  CKvSpecFtrList* FindFtrListOfInput(const CKvSpecFtrList* entry) const;
  bool HasSubToolBody(std::uint32_t id) const;
  bool IsVisited() const { return isVisited_; }

  void SetVisited() { isVisited_ = true; }
  void AddSubTool(CKvSpecMechanicalTool* tool);
  // Under the id of the entry's object, or another key.
  void AddFtrList(CKvSpecFtrList* entry);
  void AddFtrList(std::int32_t key, CKvSpecFtrList* entry);
  // Makes an entry for the object unless its block has one.
  void AddFeature(CKvSpecObject* object);

private:
  CKvSpecObject* body_;
  std::vector<CKvSpecFtrList*> entries_;
  std::map<std::int32_t, CKvSpecFtrList*> entriesByKey_;
  std::vector<CKvSpecMechanicalTool*> subTools_;
  bool isVisited_ = false;
};
