// The row of datums that a tolerance refers to: up to three compartments of cells, one datum in each cell.
// Under ISO and JIS cells can form groups, also nested ones. Codes are handed out as they are stored.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

class NORVLUMO_API CKvTPSDatumModifier final : public CKvTPSObject {
public:
  CKvTPSDatumModifier(const CKvTPSObject& frame, std::int32_t code, std::int32_t cell, std::int32_t group)
      : CKvTPSObject(frame), code_(code), cell_(cell), group_(group) {}

  CKv_ERROR GetModifierType(std::int32_t& type) const;                   // 15 to 27, or 0
  CKv_ERROR GetSurface(std::unique_ptr<CKvUserSurface>& surface) const;  // of the types 20 to 22
  CKv_ERROR GetValue(std::int32_t& count, double& value) const;          // of the types 24 and 25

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

// A single datum or a group.
class NORVLUMO_API CKvTPSDRFDatum final : public CKvTPSObject {
public:
  enum Type : std::int32_t { kGroup = 1, kSingle = 2 };
  CKvTPSDRFDatum(const CKvTPSObject& frame, Type type, norvlumo::tps::CellRange cells)
      : CKvTPSObject(frame), type_(type), cells_(std::move(cells)) {}

  CKv_ERROR GetDatumType(std::int32_t& type) const { return type = type_, CKV_DONE; }
  CKv_ERROR GetModifiers(std::unique_ptr<CKvObjectCollection>& modifiers) const;
  CKv_ERROR GetDatum(CKvTPSShape::Shape& datum) const;                        // of a single one
  CKv_ERROR GetElements(std::unique_ptr<CKvObjectCollection>& datums) const;  // of a group

private:
  Type type_;
  norvlumo::tps::CellRange cells_;
};

class NORVLUMO_API CKvTPSDRFElements final : public CKvTPSObject {
public:
  CKvTPSDRFElements(const CKvTPSObject& frame, norvlumo::tps::CellRange cells)
      : CKvTPSObject(frame), cells_(std::move(cells)) {}

  CKv_ERROR GetDatums(std::unique_ptr<CKvObjectCollection>& datums) const;  // of CKvTPSDRFDatum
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
  CKv_ERROR GetReferenceSurface(std::unique_ptr<CKvUserSurface>& surface) const;
  CKv_ERROR GetBasicDimensions(std::unique_ptr<CKvObjectCollection>& dimensions) const;

private:
  CKv_ERROR GetCompartment(std::size_t index, Compartment& compartment) const;
};

class NORVLUMO_API CKvTPSReferenceFrame final : public CKvTPSShape {
public:
  using CKvTPSShape::CKvTPSShape;
  CKv_ERROR GetFrameBoxTexts(std::array<std::string, 3>& texts) const;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSDRFSemantic>& semantic) const {
    return semantic = std::make_unique<CKvTPSDRFSemantic>(object_, context_), CKV_DONE;
  }
};
