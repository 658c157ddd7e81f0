// The row of datums that a tolerance refers to: up to three compartments of cells, one datum in each cell.
// Under ISO and JIS cells can form groups, also nested ones. No document has shown yet what the codes mean.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

class NORVLUMO_API CKvTPSDatumModifier final : public CKvTPSObject {
public:
  CKvTPSDatumModifier(const CKvTPSObject& frame, std::int32_t code, std::int32_t cell, std::int32_t group)
      : CKvTPSObject(frame), code_(code), cell_(cell), group_(group) {}

  CKv_ERROR GetModifierType(std::int32_t& type) const;           // 15 to 27, or 0
  CKv_ERROR GetSurface(Surface& surface) const;                  // of the types 20 to 22
  CKv_ERROR GetValue(std::int32_t& count, double& value) const;  // of the types 24 and 25

private:
  std::int32_t code_, cell_, group_;
};

namespace norvlumo::tps {
struct CellRange {
  std::int32_t index = 0;   // of the compartment, or among the groups
  std::int32_t offset = 0;  // the groups that ended before it
  std::int32_t first = 0;
  std::int32_t last = 0;
  std::vector<std::int32_t> nesting = {};  // for each cell: -n opens n groups, n closes them
};
}  // namespace norvlumo::tps

class NORVLUMO_API CKvTPSDRFDatum : public CKvTPSObject {
public:
  enum Type : std::int32_t { kGroup = 1, kSingle = 2 };

  // It tells the class.
  CKv_ERROR GetDatumType(std::int32_t& type) const;
  // Of CKvTPSDatumModifier; null for none.
  CKv_ERROR GetModifiers(Collection& modifiers) const;

protected:
  CKvTPSDRFDatum(const CKvTPSObject& frame, Type type, norvlumo::tps::CellRange cells)
      : CKvTPSObject(frame), type_(type), cells_(std::move(cells)) {}

  Type type_;
  norvlumo::tps::CellRange cells_;
};

class NORVLUMO_API CKvTPSDRFSingleDatum final : public CKvTPSDRFDatum {
public:
  CKvTPSDRFSingleDatum(const CKvTPSObject& frame, std::int32_t cell, std::int32_t offset)
      : CKvTPSDRFDatum(frame, kSingle, {0, offset, cell, cell}) {}

  // As a rule a CKvTPSSimpleDatum.
  CKv_ERROR GetDatum(Shape& datum) const;
};

// A common datum, such as A-B.
class NORVLUMO_API CKvTPSDRFDatumGroup final : public CKvTPSDRFDatum {
public:
  CKvTPSDRFDatumGroup(const CKvTPSObject& frame, norvlumo::tps::CellRange cells)
      : CKvTPSDRFDatum(frame, kGroup, std::move(cells)) {}

  // Of CKvTPSDRFDatum.
  CKv_ERROR GetElements(Collection& datums) const;
};

// One compartment.
class NORVLUMO_API CKvTPSDRFElements final : public CKvTPSObject {
public:
  CKvTPSDRFElements(const CKvTPSObject& frame, norvlumo::tps::CellRange cells)
      : CKvTPSObject(frame), cells_(std::move(cells)) {}

  CKv_ERROR GetDatums(Collection& datums) const;  // of CKvTPSDRFDatum
  // Not under ISO and JIS.
  CKv_ERROR GetDegreesOfFreedom(std::array<bool, 6>& flags) const;
  CKv_ERROR GetCompartmentFlag(bool& flag) const;

private:
  norvlumo::tps::CellRange cells_;
};

class NORVLUMO_API CKvTPSDRFSemantic final : public CKvTPSObject {
public:
  using Compartment = std::unique_ptr<CKvTPSDRFElements>;
  using CKvTPSObject::CKvTPSObject;

  // Null for an empty one.
  CKv_ERROR GetPrimary(Compartment& compartment) const { return GetCompartment(0, compartment); }
  CKv_ERROR GetSecondary(Compartment& compartment) const { return GetCompartment(1, compartment); }
  CKv_ERROR GetTertiary(Compartment& compartment) const { return GetCompartment(2, compartment); }
  CKv_ERROR GetReferenceSurface(Surface& surface) const;
  CKv_ERROR GetBasicDimensions(Collection& dimensions) const;

private:
  CKv_ERROR GetCompartment(std::size_t index, Compartment& compartment) const;
};

class NORVLUMO_API CKvTPSReferenceFrame final : public CKvTPSShape {
public:
  using CKvTPSShape::CKvTPSShape;
  // One for each compartment.
  CKv_ERROR GetFrameBoxTexts(std::array<std::string, 3>& texts) const;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSDRFSemantic>& semantic) const;
};
