#include "norvlumo/entities/knots.h"

#include <algorithm>
#include <limits>
#include <numeric>
#include <string_view>

#include "norvlumo/api/codes.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

constexpr int kMostSpans = 32767;

constexpr ByRelease<std::string_view> kAfterDegree{{kR10, "0000000000000000"}, {kR20, "0101"}, {kR21, ""}};
constexpr ByRelease<std::string_view> kAfterKnotCount{{kR10, "00000000"}, {kR20, "01"}, {kR21, "04"}};

// Those of a curve with smooth joints, which later releases leave out.
bool HasUsualMultiplicities(const HostKnots& knots) {
  for (int i = 0; i < knots.count; ++i) {
    const bool isEnd = i == 0 || i == knots.count - 1;
    if (knots.multiplicities[i] != knots.degree + (isEnd ? 1 : -2)) return false;
  }
  return knots.count > 1;
}

}  // namespace

std::int64_t HostKnots::ControlPointCount() const {
  return std::accumulate(multiplicities, multiplicities + count, std::int64_t{0}) - degree - 1;
}

bool HostKnots::HaveSoundMultiplicities() const {
  return std::all_of(multiplicities, multiplicities + count,
                     [&](int times) { return times >= 1 && times - 1 <= degree; });
}

bool HostKnots::LeaveRoomForSpline() const {
  int start = 0, end = count - 1;
  for (std::int64_t before = multiplicities[start]; before <= degree && start < end;)
    before += multiplicities[++start];
  for (std::int64_t after = multiplicities[end]; after <= degree && start < end;)
    after += multiplicities[--end];
  return start < end;
}

JoinedKnots::JoinedKnots(const HostKnots& given) : knots_(given) {
  if (given.count < 2 || !given.HasArrays()) return;
  const std::span all = given.Values();
  if (std::ranges::adjacent_find(all) == all.end()) return;
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (i == 0 || all[i] != all[i - 1]) {
      values_.push_back(all[i]);
      multiplicities_.push_back(given.multiplicities[i]);
      continue;
    }
    int& times = multiplicities_.back();
    times = static_cast<int>(std::clamp<std::int64_t>(std::int64_t{times} + given.multiplicities[i],
                                                      std::numeric_limits<int>::min(),
                                                      std::numeric_limits<int>::max()));
  }
  knots_ = {given.degree, static_cast<int>(values_.size()), values_.data(), multiplicities_.data()};
}

int CheckKnots(std::initializer_list<HostKnots> directions, int leastCount) {
  for (const HostKnots& knots : directions) {
    if (knots.degree < 1) return codes::kBadDegree;
  }
  for (const HostKnots& knots : directions) {
    if (knots.count < leastCount || knots.count > kMostSpans + 1) return codes::kBadKnotCount;
  }
  return 0;
}

void AppendKnots(ByteBuffer& data, Release release, const HostKnots& knots) {
  AppendLong(data, release, knots.degree);
  AppendLong(data.Hex(kAfterDegree[release]), release, knots.count);
  const bool isUsual = release >= kR21 && HasUsualMultiplicities(knots);
  if (release >= kR23 && isUsual) {
    data.U8(0x0C);
  } else {
    data.Hex(kAfterKnotCount[release]);
  }
  AppendReals(data, knots.Values());
  if (release == kR21 || release == kR22) data.U8(isUsual);
  if (isUsual) return;
  for (int i = 0; i < knots.count; ++i) AppendLong(data, release, knots.multiplicities[i]);
}

void AppendSplineLimits(ByteBuffer& data, Release release, const CurveParameter& start,
                        const CurveParameter& end) {
  AppendShort(data, release, start.span.value_or(1));
  AppendShort(data, release, end.span.value_or(1));
  AppendReals(data, {start.value, end.value, 1.0, 0.0});
}

void AppendSplineEnd(ByteBuffer& data, Release release) {
  if (release >= kR20) AppendShort(data, release, -2);
}

}  // namespace norvlumo
