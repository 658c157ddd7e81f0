// The parameters, surfaces and annotations that the data blocks of semantic annotations list.
#pragma once

#include "norvlumo/reader/annotations/context.h"

namespace norvlumo::tps {

inline constexpr std::int32_t kThreadSurface = 12;

// Which diameter of a thread is meant: the major or the minor one.
inline std::int32_t ThreadDiameterCode(std::string_view letters, std::int32_t otherwise) {
  return letters == "MD" ? 2 : letters == "LD" ? 3 : otherwise;
}

// A value of kind 0 or 1 stands at that place from the first id given on; one of kind 2 has no literal.
inline CKv_ERROR ValueOfKind(const Context& context, const Data& data, std::int32_t first, std::int32_t kind,
                             Parameter& value) {
  value = IsInside(kind, 2) && first >= 0 ? context.CreateParameter(context.Literal(data.Id(first + kind)))
                                          : nullptr;
  return DoneIf(value != nullptr);
}

inline Surface TtrsOf(const Context& context, std::int32_t id) {
  return IsTtrs(context.Any(id)) ? context.CreateSurface(context.Any(id)) : nullptr;
}

// Done without the id.
inline CKv_ERROR BuildListed(const Context& context, const Data& data, std::int32_t index, Shape& shape) {
  shape.reset();
  return index >= data.Ids() ? CKV_DONE : context.Build(context.Any(data.Id(index)), shape);
}

// Whether the first surface of an annotation, if it has one, is of a canonical form.
inline CKv_ERROR RequireSurface(const Context& context, const Object* annotation, std::int32_t code) {
  const Data surfaces(annotation, "TTRSBloc");
  if (surfaces.Ids() == 0) return CKV_DONE;
  const Object* surface = context.Any(surfaces.Id(0));
  return surface == nullptr ? CKV_NOTHING
                            : DoneIf(Data(surface, "SurfCan").Int(0) == code, CKV_NOTHING_TO_RESOLVE);
}

}  // namespace norvlumo::tps
