// The joints of a product: groups of joints between the same components, joints, and the welds among their
// elements. Those of mechanisms, which let parts move, are not among them. Lengths are millimetres; angles
// are degrees where they are defaults, else as stored.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/product/product_values.h"

class CKvBodyTess;
class CKvEntity;
class CKvMaterialFeature;

// With what a connection takes from those above it; -1 where nothing is set.
struct AsmGraphicPropertiesStruct {
  KvRgb color = kUnsetColor;
  std::int32_t isColorFound = -1;
  std::int32_t isPickable = -1;
  std::int32_t lineThickness = -1;
  std::int32_t lineType = -1;
  std::int32_t layer = -1;
  std::int32_t transparency = -1;
};

struct WeldParametersStruct {
  double width = -1;
  double angle = -1;
  double length = -1;
  std::int32_t surfaceState = 3;  // 0 to 4
  double surfaceStateValue = -1;  // of the states 1 and 2
  double firstLimit = 0;
  double secondLimit = 0;
  // Early documents keep the length of three types apart.
  double lengthOfTypes4And5 = -1;
  double lengthOfType1 = -1;
};

struct WeldDashStruct {
  bool isDashed = false;
  std::int32_t number = 1;
  double length = 0;
};

// What groups, joints and welds have in common.
class NORVLUMO_API CKvAssemblyConnection : public CKvObject {
public:
  virtual CKv_ERROR GetName(std::string& name) const = 0;
  virtual CKv_ERROR GetGraphicProperties(AsmGraphicPropertiesStruct& graphics) const = 0;
  // Its own colour, white when it has none.
  virtual CKv_ERROR GetColor(KvRgb& color, bool& found) const = 0;
  virtual CKv_ERROR GetShowState(bool& shown) const = 0;
};

class NORVLUMO_API CKvAssemblyJointElement : public CKvAssemblyConnection {
public:
  enum Kind : std::int32_t { kWeld = 0, kOtherElement = 1 };

  virtual CKv_ERROR GetElementKind(std::int32_t& kind) const = 0;
  virtual std::int32_t GetId() const = 0;
};

// One of an unknown type answers CKV_NOTHING to most questions.
class NORVLUMO_API CKvWeld : public CKvAssemblyJointElement {
public:
  static constexpr std::int32_t kUnknownType = 16;

  // 0 to 7, and 8 to 14 for a second series.
  virtual CKv_ERROR GetWeldType(std::int32_t& type) const = 0;
  // 1 when the parts are prepared for it, else 0; -1 without its data.
  virtual std::int32_t GetPreparationMode() const = 0;
  virtual CKv_ERROR GetParameters(WeldParametersStruct& parameters) const = 0;
  virtual CKv_ERROR GetDash(WeldDashStruct& dash) const = 0;
  // Needs the load option loadAnnotations.
  virtual CKv_ERROR GetAnnotationName(std::string& name) const = 0;
  virtual bool IsActive() const = 0;

  // These open parts, each once for the whole assembly; what they hand out is the part's. A part or link of
  // -1 is the one that was loaded last.

  // The cells that prepare each of the welded parts.
  virtual std::int32_t GetPartCount() const = 0;
  virtual CKv_ERROR LoadPart(std::int32_t part, std::int32_t& cellCount) = 0;
  virtual CKv_ERROR GetPartCell(std::int32_t index, CKvEntity*& cell, std::int32_t part) = 0;
  // The geometry that each of its links names.
  virtual std::int32_t GetLinkCount() const = 0;
  virtual CKv_ERROR LoadLink(std::int32_t link, std::int32_t& resultCount) = 0;
  virtual CKv_ERROR GetLinkResult(std::int32_t index, CKvEntity*& result, std::int32_t link) = 0;
  // Its own body, in a part of its own. The material is the weld's. Each can be null.
  virtual CKv_ERROR GetResultShape(CKvEntity*& body, CKvMaterialFeature*& material) = 0;
  virtual CKv_ERROR GetResultTessellation(const CKvBodyTess*& body) = 0;

  // Its documents have no numbers: the first only tells whether there is such a part.
  bool GetPartDocumentNumber(std::int32_t part) const { return part >= 0 && part < GetPartCount(); }
  std::int32_t GetLinkDocumentNumber() const { return 0; }
  std::int32_t GetResultDocumentNumber() const { return 0; }
};

class NORVLUMO_API CKvAssemblyJoint : public CKvAssemblyConnection {
public:
  virtual std::int32_t GetElementCount() const = 0;
  // Null for an element that is no weld.
  virtual std::unique_ptr<CKvWeld> GetWeld(std::int32_t index) const = 0;
};

class NORVLUMO_API CKvAssemblyJointGroup : public CKvAssemblyConnection {
public:
  virtual std::int32_t GetJointCount() const = 0;
  virtual std::unique_ptr<CKvAssemblyJoint> GetJoint(std::int32_t index) const = 0;
  // The number of the joined components, and the instance names that lead to one, with '\' between them.
  virtual std::int32_t LoadLinks() const = 0;
  virtual CKv_ERROR GetLinkPath(std::int32_t index, std::string& path) const = 0;
};

class NORVLUMO_API CKvAssemblyJointManager : public CKvObject {
public:
  virtual std::int32_t GetGroupCount() const = 0;
  virtual std::unique_ptr<CKvAssemblyJointGroup> GetGroup(std::int32_t index) const = 0;
};
