// The bytes of the records of bodies. Readers take several forms of each, so that reading a part back does
// not show which one was written.
#include "norvlumo/part/geometry/brep_records.h"

#include <gtest/gtest.h>

#include <functional>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/geometry/plane_line.h"
#include "norvlumo/records/geometry_values.h"
#include "tests/support/release_text.h"

namespace norvlumo {
namespace {

using AppendRecords = std::function<void(GeometryRecords&)>;

// After a record of the given id.
std::string RecordsAsHex(Release release, const AppendRecords& append, std::uint32_t lastId) {
  // The records are composed relative to lastId, so callers pass the id just before the first one
  // they append.
  GeometryRecords records(release);
  append(records);
  return BytesToHex(records.Compose(lastId).Bytes());
}

TEST(BrepRecords, CellsAndBodiesByteForByte) {
  // Two records are written in a row: the vertex 141 refers to the points record 140, which has to
  // come first.
  const auto vertex = [](GeometryRecords& records) {
    AppendPointsOfVertex(records, 140, std::array{130U, 131U});
    AppendVertex(records, 141, 140);
  };
  const auto loop = [](GeometryRecords& records) {
    AppendLoop(records, 140, {.surface = 139, .uses = {{139, 139}, {139, 139}, {139, 139}}});
  };
  const auto cavity = [](GeometryRecords& records) {
    AppendShell(records, 140, {{1, 2, 3, 4}, {true, true, true, true}, ShellKind::kCavity});
  };
  // Each case gives just the closing bytes, which leaves the leading bytes of the record out of
  // the comparison. The ids are chosen to continue from lastId: 139 is followed by 140, and 149 by
  // 150.
  const struct {
    Release release;
    std::uint32_t lastId;
    AppendRecords append;
    std::string end;
  } cases[] = {
      {kR21, 139, vertex, "B203050305822925B2035D02050500"},
      {kR15, 139, vertex, "E50D030D00050000008C0000008208820883E50D03FE01040000008D00000081088C00"},
      {kR20, 149,
       [](GeometryRecords& records) {
         AppendFace(records, 150, {120, {149}});
       },
       "B5035F059600000082F8089505"},
      {kR21, 139, loop, "8341FF010000"},
      {kR22, 139, cavity, "F803"},
      {kR28, 139, cavity, "048800F803"},
      {kR19, 139,
       [](GeometryRecords& records) {
         AppendShell(records, 140, {{1}, {false}});
       },
       "8181810300FFFFFFFF"},
      {kR21, 139, [](GeometryRecords& records) { AppendLump(records, 140, 139); }, "8105010000000300"},
      {kR15, 300, [](GeometryRecords& records) { AppendVolume(records, 301, std::array{300U}); }, "81182C01"},
      {kR22, 299, [](GeometryRecords& records) { AppendBody(records, 300, std::array{250U}, std::nullopt); },
       "B2135B070581C90500088910"},
  };
  for (const auto& [release, lastId, append, end] : cases) {
    // The whole text is kept so that a failure shows the record next to the expected end.
    const std::string written = RecordsAsHex(release, append, lastId);
    EXPECT_TRUE(written.ends_with(end)) << "release " << release << ": " << written << " / " << end;
  }
}

TEST(BrepRecords, EdgeCurvesAndTheirPointsHaveTheLengthsOfTheirRelease) {
  const auto curve = [](CurveLink link, std::vector<std::uint32_t> curves) -> AppendRecords {
    // Everything is captured by value, because the returned function runs after the parameters of
    // this lambda are gone.
    return [=](GeometryRecords& records) { AppendEdgeCurve(records, 9, {curves, link, {{{1, 2}}}}); };
  };
  const auto point = [](GeometryRecords& records) {
    // The first curve carries a single number and the second one two, so both shapes of a curve
    // parameter count towards the length.
    const PointOnCurve onLineAndSpline[] = {{2, {0.5}}, {3, {0.5, 2}}};
    AppendPointOnEdgeCurve(records, 9, 1, {0.5}, onLineAndSpline);
  };
  // The references are counted apart from the rest: the ids used here are small and take one byte
  // each. A point has three, its edge curve 1 and the curves 2 and 3. Lengths do not simply shrink
  // with the release: the point's goes from 28 in R20 to 36 in R21 and then 27 in R22.
  const struct {
    AppendRecords append;
    std::size_t references;
    ByRelease<std::size_t> values;
  } cases[] = {
      {curve(CurveLink::kNone, {1}), 1, {{kR10, 34}, {kR11, 31}, {kR20, 27}, {kR21, 17}, {kR23, 18}}},
      {curve(CurveLink::kByPairs, {1, 2}),
       2,
       {{kR10, 110}, {kR11, 104}, {kR20, 100}, {kR21, 92}, {kR22, 91}, {kR23, 92}}},
      {curve(CurveLink::kShifted, {1, 2, 3}),
       3,
       {{kR10, 148}, {kR11, 145}, {kR20, 140}, {kR21, 134}, {kR22, 132}}},
      {point, 3, {{kR10, 40}, {kR11, 37}, {kR20, 28}, {kR21, 36}, {kR22, 27}, {kR23, 18}}},
  };
  constexpr ByRelease<std::size_t> kHead{{kR10, 13}, {kR20, 8}, {kR21, 5}};
  for (const auto& [append, references, values] : cases) {
    for (const Release release : kWrittenReleases) {
      // Two hex digits make one byte. For a single curve in R10 the sum is 13 + 1 + 1 + 34 = 49
      // bytes, and in R21 it is 5 + 1 + 1 + 17 = 24.
      EXPECT_EQ(RecordsAsHex(release, append, 8).size() / 2,
                kHead[release] + 1 + references + values[release])
          << "release " << release << ", first length " << values[kR10];
    }
  }
}

// Expected texts take their reals from AppendReals, so the tables below fix which reals are
// written and in what order, while the flag bytes around them are spelled out.
std::string RealsAsHex(std::initializer_list<double> values) {
  ByteBuffer reals;
  AppendReals(reals, values);
  return BytesToHex(reals.Bytes());
}

TEST(BrepRecords, LaterReleasesLeaveOutWhatOthersTell) {
  // A limit equal to the matching end is not written. With limits 1 to 2 and ends 1 to 3 just the
  // 2 remains; with the same ends no real is left, and with default ends both are written.
  const auto curve = [](const KvWLimit& limits, const KvWLimit& ends) -> AppendRecords {
    return [=](GeometryRecords& records) {
      AppendEdgeCurve(records, 9, {.curves = {8}, .limits = {limits}, .ends = ends});
    };
  };
  // A parameter is left out where a named end of a curve already gives it. A point at 5 on a curve
  // that starts at 1 keeps its own 5, since the start does not tell it. The last case names no
  // end, so the point's 1 and the curve's 1 are both written although they are equal.
  const auto point = [](double parameter, std::vector<PointOnCurve> curves) -> AppendRecords {
    return [=](GeometryRecords& records) { AppendPointOnEdgeCurve(records, 9, 8, {parameter}, curves); };
  };
  const struct {
    AppendRecords append;
    std::string end;
  } cases[] = {
      {curve({1, 2}, {1, 2}), "0F87"},
      {curve({1, 2}, {1, 3}), "0F85" + RealsAsHex({2})},
      {curve({1, 2}, {}), "0F84" + RealsAsHex({1, 2})},
      {point(1, {{7, {1}, CurveEnd::kStart}}), "88"},
      {point(1, {{7, {1}, CurveEnd::kEnd}, {6, {2, 1}}}), "84" + RealsAsHex({2}) + "05"},
      {point(5, {{7, {1}, CurveEnd::kStart}}), "08" + RealsAsHex({5}) + "05"},
      {point(1, {{7, {1, 2}}}), "00" + RealsAsHex({1}) + "05" + RealsAsHex({1}) + "09"},
  };
  for (const auto& [append, end] : cases) {
    const std::string written = RecordsAsHex(kR23, append, 8);
    EXPECT_TRUE(written.ends_with(end)) << written << " / " << end;
  }
}

TEST(BrepRecords, LinesOfSurfacesHaveTheShortestForm) {
  constexpr double kExtent = 1e7;
  // The limits matter to the result: a value of the line that equals a bound of the surface need
  // not be written in R23. A line at 1 in the first direction, running from -kExtent to 5 in the
  // second, leaves only the 5.
  constexpr SurfaceLimits kSurface{{{1, 9}, {-kExtent, kExtent}}};
  // Both lines run along an axis, which lets the later forms drop the direction and the zero
  // coordinate. kUp takes six reals in R19 but three in R20: 3, 1 and 2.
  constexpr PlaneLine kUp{{3, 0}, {0, 1}, {1, 2}}, kAlong{{0, 4}, {0.5, 0}, {1, 2}, 2};
  // The order of the reals changes too: a line that needs all six has point, direction and limits
  // in R22, but the limits first in R23. Reversed directions are told by the leading byte alone,
  // so {3, 4} going down writes its limits and its point and no direction. Where every value is a
  // bound or zero, that byte is all there is.
  const struct {
    Release release;
    PlaneLine line;
    std::string bytes;
  } cases[] = {
      {kR19, kUp, RealsAsHex({3, 0, 0, 1, 1, 2})},
      {kR20, kUp, "05" + RealsAsHex({3, 1, 2})},
      {kR21, kAlong, "0200" + RealsAsHex({4, 1, 2})},
      {kR22, {{3, 1}, {0, 1}, {1, 2}}, "01" + RealsAsHex({3, 1, 0, 1, 1, 2})},
      {kR23, kUp, "01" + RealsAsHex({3, 1, 2})},
      {kR23, kAlong, "06" + RealsAsHex({4, 2})},
      {kR23, {{1, 0}, {0, 1}, {-kExtent, 5}}, "15" + RealsAsHex({5})},
      {kR23, {{3, 1}, {0, 1}, {1, 2}}, "00" + RealsAsHex({1, 2, 3, 1, 0, 1})},
      {kR23, {{3, 4}, {0, -1}, {1, 2}}, "40" + RealsAsHex({1, 2, 3, 4})},
      {kR23, {{3, 4}, {-1, 0}, {-2, 2}}, "88" + RealsAsHex({-2, 3, 4})},
      {kR23, {{3, 4}, {1, 1}, {-kExtent, kExtent}}, "04" + RealsAsHex({3, 4, 1, 1})},
      {kR23, {{-kExtent, 0}, {0, -1}, {-kExtent, kExtent}}, "54"},
      {kR23, {{0, kExtent}, {-1, 0}, {-kExtent, kExtent}}, "A4"},
  };
  for (const auto& [release, line, bytes] : cases) {
    ByteBuffer written;
    AppendPlaneLine(written, release, line, kSurface);
    EXPECT_EQ(BytesToHex(written.Bytes()), bytes) << "release " << release;
  }
}

}  // namespace
}  // namespace norvlumo
