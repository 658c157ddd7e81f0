/*
 * Settles the mode once, in the constructor, and lets each question answer by it. The second
 * integer of "DefAnnotBloc" decides: 0 is by value, another number to surfaces, and a block with
 * fewer than two integers leaves kNoMode. Surfaces are collected at once, but the value and its
 * parameter are read from the block at each call.
 */
#include "norvlumo/reader/annotations/kinds/application_mode.h"

#include "norvlumo/reader/annotations/context.h"

using namespace norvlumo::tps;

namespace {
constexpr std::int32_t kValueOfParameter = 8;
}

CKvTPSAnnotApplicationMode::CKvTPSAnnotApplicationMode(const CKvSpecObject* annotation, SharedContext context)
    : CKvTPSObject(annotation, std::move(context)) {
  const Data stored(annotation, "DefAnnotBloc");
  if (stored.Ints() >= 2) mode_ = stored.Int(1) == 0 ? kByValue : kToSurfaces;
  if (mode_ == kToSurfaces) surfaces_ = SurfacesOf(annotation, *context_);
}

CKv_ERROR CKvTPSAnnotApplicationMode::GetMode(std::int32_t& mode) const {
  mode = mode_;
  return DoneIf(mode_ != kNoMode);
}

CKv_ERROR CKvTPSAnnotApplicationMode::GetValue(std::int32_t& value) const {
  const std::int32_t stored = Data(object_, "DefAnnotBloc").Int(0);
  // The bound is one past the last value: 8 is handed out, 9 becomes -1, still with CKV_DONE.
  value = mode_ == kByValue && IsInside(stored, kValueOfParameter + 1) ? stored : -1;
  return DoneIf(mode_ == kByValue, CKV_NOTHING_TO_RESOLVE);
}

CKv_ERROR CKvTPSAnnotApplicationMode::GetParameter(Parameter& parameter) const {
  const Data stored(object_, "DefAnnotBloc");
  parameter.reset();
  if (mode_ != kByValue || stored.Int(0) != kValueOfParameter) return CKV_NOTHING_TO_RESOLVE;
  parameter = context_->CreateParameter(context_->Literal(stored.Id(0)));
  return DoneIf(parameter != nullptr);
}

CKv_ERROR CKvTPSAnnotApplicationMode::GetSurfaceCount(std::int32_t& count) const {
  count = CountOf(surfaces_);
  if (mode_ != kToSurfaces) return CKV_NOTHING_TO_RESOLVE;
  // The count of -1 tells an annotation without a "TTRSBloc" from one whose list is empty.
  if (!Data(object_, "TTRSBloc")) count = -1;
  return DoneIf(count != -1);
}

CKv_ERROR CKvTPSAnnotApplicationMode::GetSurface(std::int32_t index, Surface& surface) const {
  const CKv_ERROR status = context_->Build(ItemOr(surfaces_, index), surface);
  return mode_ == kToSurfaces ? status : CKV_NOTHING_TO_RESOLVE;
}
