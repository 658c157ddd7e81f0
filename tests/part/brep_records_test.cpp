// The bytes of the records of bodies. Readers take several forms of each, so that reading a part back does
// not show which one was written.
#include "norvlumo/part/geometry/brep_records.h"

#include <gtest/gtest.h>

#include <functional>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/hex_text.h"
#include "tests/support/release_text.h"

namespace norvlumo {
namespace {

using AppendRecords = std::function<void(GeometryRecords&)>;

// Behind a record of the given id.
std::string RecordsAsHex(Release release, const AppendRecords& append, std::uint32_t lastId) {
  GeometryRecords records(release);
  append(records);
  return BytesToHex(records.Compose(lastId).Bytes());
}

TEST(BrepRecords, CellsAndBodiesByteForByte) {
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
    const std::string written = RecordsAsHex(release, append, lastId);
    EXPECT_TRUE(written.ends_with(end)) << "release " << release << ": " << written << " / " << end;
  }
}

TEST(BrepRecords, EdgeCurvesAndTheirPointsHaveTheLengthsOfTheirRelease) {
  const auto curve = [](CurveLink link, std::vector<std::uint32_t> curves) -> AppendRecords {
    return [=](GeometryRecords& records) { AppendMergedCurve(records, 9, {curves, link}); };
  };
  const auto point = [](GeometryRecords& records) {
    const PointOnPcurve onLineAndSpline[] = {{2, {0.5}}, {3, {0.5, 2}}};
    AppendPointOnMergedCurve(records, 9, 1, {0.5}, onLineAndSpline);
  };
  const struct {
    AppendRecords append;
    std::size_t references;
    ByRelease<std::size_t> values;
  } cases[] = {
      {curve(CurveLink::kNone, {1}), 1, {{kR10, 34}, {kR11, 31}, {kR20, 27}, {kR21, 17}, {kR23, 18}}},
      {curve(CurveLink::kByLimits, {1, 2}),
       2,
       {{kR10, 110}, {kR11, 104}, {kR20, 100}, {kR21, 92}, {kR22, 91}, {kR23, 92}}},
      {curve(CurveLink::kShifted, {1, 2, 3}),
       3,
       {{kR10, 148}, {kR11, 145}, {kR20, 140}, {kR21, 134}, {kR22, 132}}},
      {point, 3, {{kR10, 40}, {kR11, 37}, {kR20, 28}, {kR21, 36}, {kR22, 27}}},
  };
  constexpr ByRelease<std::size_t> kHead{{kR10, 13}, {kR20, 8}, {kR21, 5}};
  for (const auto& [append, references, values] : cases) {
    for (const Release release : kWrittenReleases) {
      EXPECT_EQ(RecordsAsHex(release, append, 8).size() / 2,
                kHead[release] + 1 + references + values[release])
          << "release " << release << ", first length " << values[kR10];
    }
  }
}

}  // namespace
}  // namespace norvlumo
