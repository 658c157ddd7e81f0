// A conic, in space or on a surface: its record knows its bounds and its natural parameter.
#pragma once

#include "norvlumo/reader/brep/records/record_types.h"
#include "norvlumo/reader/geometry/with_record.h"

namespace norvlumo {

template <typename Base, typename Data, std::int32_t kType>
class Conic : public WithRecord<Base, Data, kType> {
public:
  using WithRecord<Base, Data, kType>::WithRecord;

  ParameterRange GetBounds() const override {
    const Data* data = this->data_;
    return data ? ParameterRange{data->StartParameter(), data->EndParameter()} : kMissingRange;
  }
  double ToNaturalParameter(double t, bool = false) const override {
    return this->data_ ? this->data_->ToNaturalParameter(t) : kMissingConversion;
  }
  double FromNaturalParameter(double natural, bool = false) const override {
    return this->data_ ? this->data_->FromNaturalParameter(natural) : kMissingConversion;
  }

private:
  static constexpr double kMissingConversion =
      kType == record_type::kArc || kType == record_type::kEdgeArc ? kMissingReal : 0;
};

}  // namespace norvlumo
