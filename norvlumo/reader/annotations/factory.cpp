// The class of each kind.
#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/annotations/geometry/construction_geometry.h"
#include "norvlumo/reader/annotations/kinds/kinds.h"
#include "norvlumo/reader/annotations/semantics/reference_frame.h"
#include "norvlumo/reader/annotations/tps_set.h"

namespace norvlumo::tps {
namespace {

template <typename Class>
Shape Make(const Object* object, SharedContext context) {
  return std::make_unique<Class>(object, std::move(context));
}

// By kind. Sets are made by their documents, leaders by their annotations.
constexpr std::array<Shape (*)(const Object*, SharedContext), KvTPSKind::kCount> kMakers{
    nullptr,
    Make<CKvTPSProjectedView>,
    Make<CKvTPSText>,
    Make<CKvTPSFlagNote>,
    Make<CKvTPSSimpleDatum>,
    Make<CKvTPSDatumTarget>,
    Make<CKvTPSReferenceFrame>,
    Make<CKvTPSGeometricTolerance>,
    Make<CKvTPSRoughness>,
    Make<CKvTPSDimension>,
    Make<CKvTPSDimension>,
    nullptr,
    Make<CKvTPSWeld>,
    Make<CKvTPSCapture>,
    Make<CKvTPSCGExtendedCylinder>,
    Make<CKvTPSCGPlane>,
    Make<CKvTPSCGPoint>,
    Make<CKvTPSCGLine>,
    Make<CKvTPSCGCircle>,
    Make<CKvTPSCGCylinder>,
    Make<CKvTPSCGThread>,
    nullptr,
    Make<CKvTPSNOA>,
};

}  // namespace

Shape Context::CreateAnnotation(const Object* object) const {
  const auto make = ItemOr(kMakers, GetAnnotationKind(object));
  return make == nullptr || drafting == nullptr ? nullptr : make(object, shared_from_this());
}

}  // namespace norvlumo::tps
