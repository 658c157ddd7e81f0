// A human figure in a product: a tree of 99 segments with fixed numbers, grouped by segment nodes, and its
// properties. Angles are degrees, colours from 0 to 255.
//
// Objects are null, and so are collections, where the document has none. Each lives no longer than the
// product. A status is given where it tells more than that: CKV_NOTHING of an object that its list names and
// the document lacks, CKV_ATTRIBUTE_MISSING of an alias or list that is not stored, and CKV_DONE with nothing
// where what is stored is of another kind.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/object_collection.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/product/product_values.h"

// The bits of the stored word of flags.
struct ManikinDisplayStruct {
  bool bit0 = false, bit1 = false, bit2 = true, bit3 = false;
  bool bits4to6 = false, bits7to9 = false, bits10to12 = false;  // any of them
  std::int32_t mode = 1;                                        // 2 with bit 16, else 3 with bit 17
  bool bit18 = false, bit19 = false;
};

struct ManikinVisionStruct {
  std::array<double, 8> values{};  // five angles as they are stored, three distances in millimetres
  double scale = 1;
  std::int32_t peripheralContourVisible = 1;
  std::int32_t titleVisible = 0;
  std::int32_t centralSpotVisible = 0;
  std::int32_t blindSpotVisible = 0;
  std::array<bool, 8> viewModeBits{};  // 0, 1, 2, 3, 5, 6, 7 and 10
};

struct ManikinLineStyle {
  KvRgb color;
  std::int32_t lineType = 1;
  std::int32_t width = 2;
};

// -1 for a side that is not stored.
struct ManikinSides {
  double left = 0;
  double right = 0;
};

class CKvManikinSegmentNode;

class NORVLUMO_API CKvManikinDOF : public CKvObject {
public:
  virtual std::int32_t GetDofIndex() const = 0;
  virtual std::optional<double> GetAngle() const = 0;  // in the present posture
};

// One that the document lacks answers CKV_NOTHING.
class NORVLUMO_API CKvManikinSegment : public CKvObject {
public:
  virtual std::int32_t GetNumber() const = 0;  // -1 for one outside the skeleton
  virtual CKv_ERROR GetChildSegments(std::unique_ptr<CKvObjectCollection>& segments) const = 0;
  virtual std::unique_ptr<CKvManikinSegment> GetParentSegment() const = 0;
  virtual std::unique_ptr<CKvManikinSegmentNode> GetSegmentNode() const = 0;
  virtual std::unique_ptr<CKvObjectCollection> GetDofs() const = 0;
  // The components that it holds, as CKvProduct objects. CKV_NOTHING when one is not in the assembly.
  virtual CKv_ERROR GetAttaches(std::unique_ptr<CKvObjectCollection>& products) const = 0;
  virtual CKv_ERROR GetEllipseStyle(ManikinLineStyle& style) const = 0;
  virtual CKv_ERROR GetLineStyle(ManikinLineStyle& style) const = 0;
  virtual CKv_ERROR GetMeshStyle(KvRgb& color, std::int32_t& opacity) const = 0;
};

class NORVLUMO_API CKvManikinSegmentNode : public CKvObject {
public:
  virtual CKv_ERROR GetAlias(std::optional<std::string>& alias) const = 0;
  // Both give CKV_DONE without a list, and CKV_NOTHING for an empty one. No node is within itself.
  virtual CKv_ERROR GetChildNodes(std::unique_ptr<CKvObjectCollection>& nodes) const = 0;
  virtual CKv_ERROR GetSegments(std::unique_ptr<CKvObjectCollection>& segments) const = 0;
  // CKV_DONE with null for a node that nothing holds, CKV_NOTHING when what holds it is no node.
  virtual CKv_ERROR GetParentNode(std::unique_ptr<CKvManikinSegmentNode>& node) const = 0;
};

class NORVLUMO_API CKvManikinAnthroVariable : public CKvObject {
public:
  virtual std::int32_t GetNumber() const = 0;
  virtual double GetValue() const = 0;  // ten times what is stored
};

class NORVLUMO_API CKvManikinAnthro : public CKvObject {
public:
  virtual std::unique_ptr<CKvObjectCollection> GetVariables() const = 0;
  virtual std::int32_t GetCategory() const = 0;
  virtual const char* GetPopulation() const = 0;  // "American" unless it is known to be another
};

class NORVLUMO_API CKvManikinVision : public CKvObject {
public:
  virtual std::int32_t GetVisionType() const = 0;  // 0 to 4
  virtual ManikinVisionStruct GetVisionData() const = 0;
};

class NORVLUMO_API CKvManikinPrefAngle : public CKvObject {
public:
  virtual std::int32_t GetSubIndex() const = 0;
  virtual std::optional<std::string> GetName() const = 0;
  virtual KvRgb GetColor() const = 0;
  virtual double GetValue() const = 0;
  virtual double GetSecondAngle() const = 0;
  virtual double GetFirstAngle() const = 0;
  virtual std::optional<std::string> GetMemoText() const = 0;
  virtual std::unique_ptr<CKvManikinSegment> GetSegment() const = 0;
};

// How an analysis colours the figure.
class NORVLUMO_API CKvManikinColor : public CKvObject {
public:
  enum Analysis : std::int32_t { kPreferredAngles = 1, kRula = 2 };

  virtual std::int32_t IsColoringActive() const = 0;
  virtual std::int32_t GetAnalysisType() const = 0;
  virtual std::int32_t GetShowColor() const = 0;
  virtual std::int32_t GetDofColored() const = 0;
  virtual std::int32_t GetRulaTypeColored() const = 0;
  virtual std::int32_t GetObjectToColor() const = 0;
  // Of segment 24, 4 or 9, for the selectors 0 to 2. CKV_NOTHING_TO_RESOLVE in a RULA analysis.
  virtual CKv_ERROR GetColoredPrefAngles(std::int32_t selector,
                                         std::unique_ptr<CKvObjectCollection>& angles) const = 0;
};

// Flags are -1 where they are not stored.
class NORVLUMO_API CKvManikinLoad : public CKvObject {
public:
  virtual CKv_ERROR GetAlias(std::optional<std::string>& alias) const = 0;
  virtual CKv_ERROR GetMagnitudes(ManikinSides& sides) const = 0;
  virtual CKv_ERROR GetElevations(ManikinSides& sides) const = 0;
  virtual CKv_ERROR GetDeviations(ManikinSides& sides) const = 0;
  // CKV_NOTHING_TO_RESOLVE on the segments 1, 9 and 24, which have no sides.
  virtual CKv_ERROR IsSymmetric(std::int32_t& flag) const = 0;
  virtual CKv_ERROR IsActive(std::int32_t& flag) const = 0;
  virtual std::unique_ptr<CKvManikinSegment> GetSegment() const = 0;
};

class NORVLUMO_API CKvManikinCustomizedJoint : public CKvObject {
public:
  // As CKvManikin::GetSegment answers.
  virtual CKv_ERROR GetFirstSegment(std::unique_ptr<CKvManikinSegment>& segment) const = 0;
  virtual CKv_ERROR GetSecondSegment(std::unique_ptr<CKvManikinSegment>& segment) const = 0;
  // CKV_NOTHING when one of them is damaged.
  virtual CKv_ERROR GetPrefAngles(std::unique_ptr<CKvObjectCollection>& angles) const = 0;
};

class NORVLUMO_API CKvManikinAngularLimit : public CKvObject {
public:
  // As CKvManikin::GetSegment answers.
  virtual CKv_ERROR GetSegment(std::unique_ptr<CKvManikinSegment>& segment) const = 0;
  virtual std::int32_t GetSubIndex() const = 0;
  virtual double GetPositiveLimit() const = 0;
  virtual double GetNegativeLimit() const = 0;
};

class NORVLUMO_API CKvManikinSegOffset : public CKvObject {
public:
  virtual CKv_ERROR GetAlias(std::optional<std::string>& alias) const = 0;
  virtual std::unique_ptr<CKvManikinSegment> GetSegment() const = 0;
  virtual CKv_ERROR IsActive(std::int32_t& flag) const = 0;
  // Zeros for what is not stored.
  virtual CKv_ERROR GetOffsetAxis(KvPlacement& axis) const = 0;
};

class NORVLUMO_API CKvDomainRepresentation : public CKvObject {};

class NORVLUMO_API CKvManikin : public CKvDomainRepresentation {
public:
  // These two, the colouring and the customized joints need the product of which the manikin is an instance.
  virtual CKv_ERROR IsForearmModel(std::int32_t& flag) const = 0;
  virtual CKv_ERROR GetDisplayFlags(ManikinDisplayStruct& flags) const = 0;

  // CKV_OBJECT_MISSING without one.
  virtual CKv_ERROR GetBodyNode(std::unique_ptr<CKvManikinSegmentNode>& node) const = 0;
  virtual CKv_ERROR GetRootSegment(std::unique_ptr<CKvManikinSegment>& segment) const = 0;
  // 5000 to 5002 name no segment, and give CKV_DONE with null. CKV_TABLE_MISSING without a root segment.
  virtual CKv_ERROR GetSegment(std::int32_t number, std::unique_ptr<CKvManikinSegment>& segment) const = 0;

  virtual std::unique_ptr<CKvManikinAnthro> GetAnthro() const = 0;
  virtual std::unique_ptr<CKvManikinVision> GetVision() const = 0;
  virtual KvRgb GetEyesColor() const = 0;
  virtual void GetHairColors(KvRgb& hair, KvRgb& eyebrows, KvRgb& eyelids) const = 0;
  virtual KvRgb GetLipsColor() const = 0;
  virtual std::unique_ptr<CKvManikinColor> GetColoring() const = 0;

  // CKV_NOTHING when what is stored is no list of objects.
  virtual CKv_ERROR GetSegmentOffsets(std::unique_ptr<CKvObjectCollection>& offsets) const = 0;
  virtual std::unique_ptr<CKvObjectCollection> GetLoads() const = 0;
  virtual std::unique_ptr<CKvObjectCollection> GetAngularLimits() const = 0;
  virtual std::unique_ptr<CKvObjectCollection> GetPrefAngles() const = 0;
  virtual CKv_ERROR GetCustomizedJoints(std::unique_ptr<CKvObjectCollection>& joints) const = 0;
};
