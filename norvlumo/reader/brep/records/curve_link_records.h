// A curve link says that its children, one to four curves or links, are the same curve.
// Its piece k maps the natural parameter of child 0 to that of child k + 1.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "norvlumo/reader/brep/records/record_values.h"

namespace norvlumo {

struct CurveLinkPiece {
  // Other kinds have no numbers and map nothing.
  enum Kind : std::int16_t {
    kIdentity = 1,  // t0, t1 and a third
    kLinear = 2,    // these, then the images s0, s1 of t0 and t1
    kAffine = 3,    // these five, then scale and offset
    kTable = 5,     // five, then n >= 2 ascending parameters and their n images
  };

  std::int16_t kind = 0;
  std::vector<double> numbers;

  std::optional<double> Map(double parameter) const;
  // Of the images; for a table those of the entries around the parameter.
  std::optional<ParameterRange> Range(double parameter) const;
  // -1 for a table of two entries.
  std::int32_t ReportedKind() const;
};

struct CurveLinkData final : EntityRecordData {
  static constexpr double kDefaultTolerance = 0.001;

  std::vector<CurveLinkPiece> pieces;
  ParameterRange range;
  double tolerance = kDefaultTolerance;
  std::int32_t number = 0;

  // The answers of the last piece. Nothing without pieces; the first two also when any piece maps nothing.
  std::optional<double> MapParameter(double parameter) const;
  std::optional<ParameterRange> MappedRange(double parameter) const;
  std::optional<std::int32_t> Kind() const;
};

DecodedRecord DecodeCurveLinkRecord(RecordCursor& bytes);

}  // namespace norvlumo
