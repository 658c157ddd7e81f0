// Gives a class of curves or surfaces its type and its decoded record, which is looked up once:
//
//   class CKvLine : public norvlumo::WithRecord<CKvCurve, norvlumo::LineData, record_type::kLine>
//
// Without a usable record, accessors of vectors answer false and write nothing, those of numbers -1e38.
#pragma once

#include <algorithm>
#include <cstdint>

#include "norvlumo/numerics/vector.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/brep/records/record_values.h"

namespace norvlumo {

template <typename Base, typename Data, std::int32_t kType>
class WithRecord : public Base {
public:
  using Base::Base;

  std::int32_t GetType() const override { return kType; }

protected:
  template <typename Member>
  bool CopyField(Member member, double* out) const {
    if (data_) std::ranges::copy(data_->*member, out);
    return data_ != nullptr;
  }
  template <typename Member>
  double Field(Member member) const {
    return data_ ? data_->*member : kMissingReal;
  }

  const Data* const data_ = GetEntityData<Data>(this->GetId(), this->Table());
};

inline constexpr ParameterRange kMissingRange{kMissingReal, kMissingReal};

inline numerics::Frame ToFrame(const Coordinates& x, const Coordinates& y, const Coordinates& z,
                               const Coordinates& origin) {
  return {numerics::ToVec3(x), numerics::ToVec3(y), numerics::ToVec3(z), numerics::ToVec3(origin)};
}
inline numerics::Frame ToFrame(const RecordFrame& frame) {
  return ToFrame(frame.columns[0], frame.columns[1], frame.columns[2], frame.origin);
}

}  // namespace norvlumo
