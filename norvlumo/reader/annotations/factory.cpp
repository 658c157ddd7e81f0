// The class of each kind.
#include "norvlumo/reader/annotations/annotations.h"
#include "norvlumo/reader/annotations/context.h"

namespace norvlumo::tps {
namespace {

// Gives the classes one common signature, so that a table indexed by kind can hold their makers.
template <typename Class>
Shape Make(const Object* object, SharedContext context) {
  return New<Class>(object, std::move(context));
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
    Make<CKvTPSLinearDimension>,
    Make<CKvTPSCoordDimension>,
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

// Kinds whose entry in the table is null have no class here, and without drafting data no kind has
// one.
bool Context::HasClass(const Object* object) const {
  return drafting != nullptr && ItemOr(kMakers, GetAnnotationKind(object)) != nullptr;
}

// HasClass comes first so that a null maker is not called. The annotation shares ownership of the
// context, which therefore has to be held by a shared pointer already.
Shape Context::CreateAnnotation(const Object* object) const {
  return HasClass(object) ? ItemOr(kMakers, GetAnnotationKind(object))(object, shared_from_this()) : nullptr;
}

}  // namespace norvlumo::tps
