#include "norvlumo/entities/knots.h"

#include <algorithm>
#include <numeric>
#include <string_view>

#include "norvlumo/format/by_release.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

constexpr int kMostSpans = 32767;

constexpr ByRelease<std::string_view> kAfterDegree{{0, "0000000000000000"}, {10, "0101"}, {11, ""}};
constexpr ByRelease<std::string_view> kAfterKnotCount{{0, "00000000"}, {10, "01"}, {11, "04"}};
constexpr ByRelease<std::string_view> kBeforeMultiplicities{{0, ""}, {11, "00"}, {13, ""}};

}  // namespace

std::int64_t HostKnots::ControlPointCount() const {
  return std::accumulate(multiplicities, multiplicities + count, std::int64_t{0}) - degree - 1;
}

bool HostKnots::HasProperEnds() const {
  return std::max(multiplicities[0], multiplicities[count - 1]) <= std::int64_t{degree} + 1;
}

int CheckKnots(std::initializer_list<HostKnots> directions, int leastCount) {
  for (const HostKnots& knots : directions) {
    if (knots.degree < 1) return kBadDegree;
  }
  for (const HostKnots& knots : directions) {
    if (knots.count < leastCount || knots.count > kMostSpans + 1) return kBadKnotCount;
  }
  return 0;
}

void AppendKnots(ByteBuffer& data, int releaseIndex, const HostKnots& knots) {
  AppendLong(data, releaseIndex, knots.degree);
  AppendLong(data.Hex(kAfterDegree[releaseIndex]), releaseIndex, knots.count);
  AppendReals(data.Hex(kAfterKnotCount[releaseIndex]), knots.Values());
  data.Hex(kBeforeMultiplicities[releaseIndex]);
  for (int i = 0; i < knots.count; ++i) AppendLong(data, releaseIndex, knots.multiplicities[i]);
}

void AppendSplineLimits(ByteBuffer& data, int releaseIndex, const CurveParameter& start,
                        const CurveParameter& end) {
  AppendShort(data, releaseIndex, start.span.value_or(1));
  AppendShort(data, releaseIndex, end.span.value_or(1));
  AppendReals(data, {start.value, end.value, 1.0, 0.0});
}

void AppendSplineEnd(ByteBuffer& data, int releaseIndex) {
  if (releaseIndex >= 10) AppendSmall(data, releaseIndex, -2);
}

}  // namespace norvlumo
