// The outline of a break or a clipping: pieces of sketched geometry, and points.
#pragma once

#include <memory>
#include <vector>

#include "norvlumo/reader/drawing/drw_entity.h"

class CKvSpecBlock;

class NORVLUMO_API CKvDrwBreakElement : public CKvObject {
public:
  enum Type : std::int32_t { kGeomElement = 1, kTessPoint = 2 };

  CKv_ERROR GetType(Type& type) const { return type = type_, CKV_DONE; }

protected:
  CKvDrwBreakElement(const CKvSpecObject& object, Type type) : object_(&object), type_(type) {}

  const CKvSpecObject* object_;

private:
  Type type_;
};

class NORVLUMO_API CKvDrwGeomElement final : public CKvDrwBreakElement {
public:
  explicit CKvDrwGeomElement(const CKvSpecObject& object) : CKvDrwBreakElement(object, kGeomElement) {}

  // CKV_NOTHING for a sketch element that has no class.
  CKv_ERROR GetCurve(std::unique_ptr<CKvDrwGeomEntity>& curve) const;
};

class NORVLUMO_API CKvDrwTessPoint final : public CKvDrwBreakElement {
public:
  explicit CKvDrwTessPoint(const CKvSpecObject& object) : CKvDrwBreakElement(object, kTessPoint) {}

  // A coordinate that is not stored is -1.
  CKv_ERROR GetVector(DrwPoint& vector) const;
};

// Its maker names the elements, by their ids among the features of the object's block, and how many count.
class NORVLUMO_API CKvDrwContour final : public CKvObject {
public:
  explicit CKvDrwContour(const CKvSpecObject& object) : block_(CKvSpecObject::GetBlock(&object)) {}

  CKv_ERROR AddElementId(std::int32_t id);
  CKv_ERROR SetElementCount(std::int32_t count) { return count_ = count, CKV_DONE; }
  // -1 until it is set.
  CKv_ERROR GetElementCount(std::int32_t& count) const { return count = count_, CKV_DONE; }
  // CKV_NOTHING for a feature that is neither kind of element.
  CKv_ERROR GetElement(std::int32_t index, std::unique_ptr<CKvDrwBreakElement>& element) const;

private:
  const CKvSpecBlock* block_;
  std::int32_t count_ = -1;
  std::vector<std::int32_t> ids_;
};
