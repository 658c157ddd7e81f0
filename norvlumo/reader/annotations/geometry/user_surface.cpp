/*
 * Sorts the members of a user surface into nested surfaces and components when it is constructed,
 * and hands them out by index, building the wrappers on request. The remaining methods read stored
 * blocks of the same object anew at each call and check their sizes before they report done. The
 * respec status decides what else can be asked: status 1 opens the class parameters, status 2 the
 * surface that represents this one. What is handed out shares the context, through which ids are
 * resolved.
 */
#include "norvlumo/reader/annotations/geometry/user_surface.h"

#include "norvlumo/reader/annotations/context.h"

using namespace norvlumo::tps;

namespace {
constexpr SpecType kConnectionType{norvlumo::catalogs::kProductModel, "CONNECTION"};
// Of GetRespecStatus.
constexpr std::int32_t kByOwnParameters = 1, kByAnotherSurface = 2;
}  // namespace

CKvUserSurface::CKvUserSurface(const CKvSpecObject* object, SharedContext context)
    : CKvTPSObject(object, std::move(context)) {
  // Links are read before ids, which puts connections at the front of components_; the indices of
  // GetComponent depend on that order. Members that match none of the tests are dropped, so an
  // index here need not be the stored one.
  const Data listed(object, "Components");
  for (std::int32_t i = 0; i < listed.Links(); ++i) {
    // The parameter context has been moved into the base by now, so the member has to be used.
    const Object* feature = FeatureIn(context_->product, listed.Link(i));
    if (Object::IsOfType(feature, kConnectionType)) components_.push_back(feature);
  }
  for (std::int32_t i = 0; i < listed.Ids(); ++i) {
    const Object* member = context_->Reference(listed.Id(i));
    if (IsTtrs(member)) surfaces_.push_back(member);
    if (IsA(member, "CATMmrRGE")) components_.push_back(member);
  }
}

CKv_ERROR CKvUserSurface::GetSubSurfaceCount(std::int32_t& count) const {
  // A surface with the attribute but no nested surfaces gives 0 and done, whereas
  // GetComponentCount does not report done for 0.
  count = Data(object_, "Components") ? CountOf(surfaces_) : -1;
  return DoneIf(count >= 0);
}

CKv_ERROR CKvUserSurface::GetSubSurface(std::int32_t index, Surface& surface) const {
  return context_->Build(ItemOr(surfaces_, index), surface);
}

CKv_ERROR CKvUserSurface::GetComponentCount(std::int32_t& count) const {
  count = CountOf(components_);
  return DoneIf(count > 0);
}

CKv_ERROR CKvUserSurface::GetComponent(std::int32_t index,
                                       std::unique_ptr<CKvGeometricComponent>& component) const {
  component.reset();
  const Object* member = ItemOr(components_, index);
  if (member == nullptr) return CKV_NOTHING;
  // Connections need their own class because it overrides how the type, product, id and entity are
  // found.
  if (Object::IsOfType(member, kConnectionType))
    component = New<CKvConnection>(member, context_);
  else
    component = New<CKvGeometricComponent>(member, context_);
  return DoneIf(component != nullptr, CKV_NOT_BUILT);
}

CKv_ERROR CKvUserSurface::GetRepresentedSurface(Surface& surface, std::int32_t& nature) const {
  surface.reset();
  nature = 0;
  const Data stored(object_, "Nature");
  if (stored.Ints() < 2) return CKV_NOTHING;
  // The second number is the nature, and 0 to 2 are accepted. A stored 3 gives CKV_OUT_OF_RANGE,
  // with nature still 0.
  if (!IsInside(stored.Int(1), 3)) return CKV_OUT_OF_RANGE;
  nature = stored.Int(1);
  const Data represented(object_, "RepresentedTTRS");
  // Nature 0 is complete without a surface. With 1 or 2 there must be exactly one id; otherwise
  // nature is set, the surface stays null and the result is not done.
  if (nature == 0 || represented.Ids() != 1) return DoneIf(nature == 0);
  return context_->Build(context_->Reference(represented.Id(0)), surface);
}

CKv_ERROR CKvUserSurface::GetRepresentingSurface(Surface& surface) const {
  surface.reset();
  std::int32_t status = 0;
  // The result can be ignored, because a missing block gives status 0, which is refused next.
  GetRespecStatus(status);
  if (status != kByAnotherSurface) return CKV_NOTHING_TO_RESOLVE;
  // The reference is stored on the other side, so the index is asked which surface represents this
  // object's id.
  return context_->Build(context_->index->RepresentingTtrs(Object::GetSignedId(object_)), surface,
                         CKV_OBJECT_MISSING);
}

CKv_ERROR CKvUserSurface::GetMRGE(std::array<double, 3>& point, std::array<double, 6>& line,
                                  std::array<double, 6>& plane) const {
  bool hasAny = false;
  const auto read = [&](const char* name, std::span<double> reals) {
    const Data element(object_, name);
    // A block counts with one flag and six reals. A flag of 0 gives zeros but still makes the
    // result done. The point takes the first three of its six reals.
    const bool isSound = element.Ints() == 1 && element.Reals() == 6;
    std::int32_t i = 0;
    for (double& real : reals) real = isSound && element.Int(0) != 0 ? element.Real(i++) : 0;
    hasAny = hasAny || isSound;
  };
  read("MRGEPoint", point);
  read("MRGELine", line);
  read("MRGEPlane", plane);
  return DoneIf(hasAny);
}

CKv_ERROR CKvUserSurface::GetCanonicalSurfaceCode(std::int32_t& code) const {
  const Data stored(object_, "SurfCan");
  code = stored.Int(0);
  return DoneIf(stored.Ints() > 0);
}

CKv_ERROR CKvUserSurface::GetTTRSClass(std::int32_t& code) const {
  constexpr std::int32_t kLastClass = 6;
  const Data stored(object_, "TTRSClass");
  // A missing class reads as 6, so GetClassParameters, which is asked for 0, 1 or 2, refuses it
  // without checking the result.
  code = stored.Int(0, kLastClass);
  return stored.Ints() == 0 ? CKV_NOTHING : DoneIf(code <= kLastClass, CKV_OUT_OF_RANGE);
}

CKv_ERROR CKvUserSurface::GetPair(const char* blockName, std::array<std::int32_t, 2>& codes) const {
  const Data stored(object_, blockName);
  if (stored.Ints() < 2) {
    codes = {-1, -1};
    return CKV_NOTHING;
  }
  codes = {stored.Int(0), stored.Int(1)};
  return CKV_DONE;
}

CKv_ERROR CKvUserSurface::GetRespecStatus(std::int32_t& status) const {
  const Data stored(object_, "TTRSRespec");
  // The status is the low byte of the first number, and 3 is folded into 1: a stored 0x0103 gives
  // 3 and then 1, while 0x0102 gives 2.
  status = stored.Ints() < 2 ? 0 : stored.Int(0) & 0xFF;
  if (status == 3) status = kByOwnParameters;
  return DoneIf(stored.Ints() >= 2);
}

CKv_ERROR CKvUserSurface::GetRespecParameter(std::int32_t& sizeCode, Parameter& parameter) const {
  // Id 6 follows the ids 0 to 5 that GetClassParameters reads from the same block. The size code
  // is given only together with a parameter.
  parameter = context_->CreateParameter(context_->Literal(Data(object_, "TTRSRespec").Id(6)));
  sizeCode = parameter ? Data(object_, "FoS").Int(0, -1) : -1;
  return DoneIf(parameter != nullptr);
}

CKv_ERROR CKvUserSurface::GetClassParameters(std::int32_t wanted, Parameters& first,
                                             Parameters* second) const {
  first = {};
  if (second != nullptr) *second = {};
  std::int32_t status = 0;
  std::int32_t code = 0;
  GetRespecStatus(status);
  GetTTRSClass(code);
  if (status != kByOwnParameters || code != wanted) return CKV_NOTHING_TO_RESOLVE;
  const Data stored(object_, "TTRSRespec");
  // Class 0 has one triple, the other classes two.
  const std::int32_t count = second == nullptr ? 3 : 6;
  if (stored.Ids() < count) return CKV_NOTHING;
  for (std::int32_t i = 0; i < count; ++i) {
    // Ids 0 to 2 fill first and 3 to 5 fill second, so id 4 goes to second[1]. A parameter that
    // cannot be created ends the loop, and those before it stay filled.
    Parameter& parameter = (i < 3 ? first : *second)[static_cast<std::size_t>(i % 3)];
    parameter = context_->CreateParameter(context_->Literal(stored.Id(i)));
    if (!parameter) return CKV_NOTHING;
  }
  return CKV_DONE;
}
