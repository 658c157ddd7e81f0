// What the author of a part or product has exposed under a name, for other documents to point at. A
// publication finds its target when it is first asked for it, for which it needs the load option
// loadFeatures; that of a product opens the part that holds the target. Neither it nor its manager may
// outlive the document, with which the entities stay.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"

class CKvEntity;

// Queries give CKV_DONE, or CKV_NOTHING where the target is not found or has no such thing. GetElementType
// and GetElementIds give CKV_DONE without a target, too.
class NORVLUMO_API CKvPublication : public CKvObject {
public:
  enum Status : std::int32_t { kResolved = 0, kUnresolved = 1, kComponent = 2 };
  enum ElementType : std::int32_t {
    kFace = 0,
    kEdge = 1,
    kVertex = 2,
    kBorderEdge = 3,
    kBorderPoint = 4,
    kWire = 5,
    kVertexOfTwoFaces = 6,
    kAxisOfFace = 7,
    kBody = 8,  // or a geometrical set
    kFeature = 9,
    kParameter = 10,
    kUnclassified = 12,
  };

  virtual CKv_ERROR GetName(std::string& name) const = 0;
  virtual CKv_ERROR GetStatus(std::int32_t& status) = 0;
  virtual CKv_ERROR GetElementType(std::int32_t& type) = 0;
  // The cells of a name, the result of a feature, all results in a body; none for a parameter. A published
  // point is itself the element, not its group.
  virtual CKv_ERROR GetElementCount(std::int32_t& count) = 0;
  virtual CKv_ERROR GetElement(std::int32_t index, CKvEntity*& entity) = 0;
  // The record of an element, the tag of the body that its feature made, and that of the body that shows it
  // in the end. What is not known stays as it is.
  virtual CKv_ERROR GetElementIds(std::int32_t index, std::int32_t& entityIndex, std::int32_t& bodyTag,
                                  std::int32_t& resultBodyTag) = 0;
  // In a product, the object of the component that holds the target or is it.
  virtual CKv_ERROR GetComponentId(std::int32_t& id) = 0;
  // Publications tell none.
  CKv_ERROR GetDocumentNumber(std::int32_t& /*number*/) const { return CKV_NOTHING; }
};

class NORVLUMO_API CKvPublicationManager : public CKvObject {
public:
  virtual CKv_ERROR GetCount(std::int32_t& count) const = 0;
  // CKV_NOTHING outside the count. An empty entry gives null.
  virtual CKv_ERROR GetPublication(std::int32_t index,
                                   std::unique_ptr<CKvPublication>& publication) const = 0;
};
