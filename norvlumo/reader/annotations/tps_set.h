// The 3D annotations of a part or product, and the views that they lie in. The document must be opened with
// the option loadAnnotations, a part with loadFeatures, too: else it answers as one that has none.
//
//   std::unique_ptr<CKvTPSSet> set = part->GetAnnotationSet();
//   CKvTPSShape::Shape shape;
//   for (int i = 0; set->GetAnnotation(KvTPSKind::kText, i, shape) == CKV_DONE; ++i)
//     Show(static_cast<CKvTPSText&>(*shape));
#pragma once

#include "norvlumo/reader/annotations/tolerance_display.h"
#include "norvlumo/reader/annotations/tps_shape.h"

class CKvPartInside;
class CKvProdAsm;

class NORVLUMO_API CKvTPSSet final : public CKvTPSShape {
public:
  struct DisplayValue {
    std::array<float, 2> values{};
    std::uint8_t flag = 0;
  };
  using CKvTPSShape::CKvTPSShape;

  // A hidden set hides all its annotations, though each of them answers that it is shown.
  CKv_ERROR GetVisibility(bool& isShown) const;
  // A dimension that a datum or tolerance displays is reached through that one only.
  CKv_ERROR GetAnnotationCount(std::int32_t kind, std::int32_t& count) const;
  // CKV_OBJECT_MISSING for the index that equals the count, CKV_OUT_OF_RANGE for others outside.
  CKv_ERROR GetAnnotation(std::int32_t kind, std::int32_t index, Shape& annotation) const;
  CKv_ERROR GetEditorVisu(bool& flag) const;
  // From V5R30 on: 0 or 1, 0 where none is stored, and -1 for any other value.
  CKv_ERROR GetSpecificationType(std::int32_t& type) const;

  // Of the drafting standard.
  CKv_ERROR GetStandardName(std::string& name) const;
  CKv_ERROR GetStandardParentName(std::string& name) const;
  CKv_ERROR GetDrwStandardVersion(std::int32_t& version) const;
  CKv_ERROR GetStandardVersion(std::int32_t& version) const;
  CKv_ERROR GetStandardDisplayValues(std::array<DisplayValue, 10>& values) const;
  CKv_ERROR GetToleranceInfoCount(std::int32_t& count) const;
  CKv_ERROR GetToleranceInfo(std::int32_t index, std::unique_ptr<CKvTolDisplayInfo>& info) const;
};

// Notes, reference frames and displayed dimensions are members of no view.
class NORVLUMO_API CKvTPSProjectedView final : public CKvTPSShape {
public:
  CKvTPSProjectedView(const CKvSpecObject* object, norvlumo::tps::SharedContext context);

  // CKV_NOT_BUILT for a view without its drafting feature.
  CKv_ERROR GetAxis(KvTPSPlane& plane) const;
  // A hidden view hides its frame alone.
  CKv_ERROR GetVisibility(bool& isShown) const;
  CKv_ERROR GetDisplayRatio(double& ratio) const;
  CKv_ERROR GetMemberCount(std::int32_t& count) const;
  CKv_ERROR GetMember(std::int32_t index, Shape& member) const;
  CKv_ERROR GetAnnotationCount(std::int32_t kind, std::int32_t& count) const;
  CKv_ERROR GetAnnotation(std::int32_t kind, std::int32_t index, Shape& annotation) const;

private:
  const CKvSpecObject* feature_;
};

namespace norvlumo::tps {
// Null for a document without a set. For want of memory they throw, and can be asked again.
std::unique_ptr<CKvTPSSet> NewSet(CKvPartInside& part);
std::unique_ptr<CKvTPSSet> NewSet(const CKvProdAsm& product);
}  // namespace norvlumo::tps
