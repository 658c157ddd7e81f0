#include <gmock/gmock.h>

#include <bit>
#include <cmath>

#include "norvlumo/reader/brep/records/bspline_surface_record.h"
#include "norvlumo/reader/brep/records/compressed_net.h"
#include "norvlumo/reader/brep/records/curve_link_records.h"
#include "norvlumo/reader/brep/records/derived_surface_records.h"
#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/brep/records/point_records.h"
#include "norvlumo/reader/brep/records/rail_surface_records.h"
#include "norvlumo/reader/brep/shown_elements.h"
#include "norvlumo/reader/topology/kv_loop.h"
#include "tests/support/made_table.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::FieldsAre;
using Reals = std::vector<double>;

constexpr double kX = MadeTable::kExtent;

// Each form of the numbers, in both byte orders.
class EveryForm : public ::testing::TestWithParam<std::tuple<Release, ByteOrder>> {
protected:
  // Also: the payload is needed to its last byte, unless a tail is optional.
  template <typename Data>
  const Data& Decoded(std::int32_t type, const Payload& payload, std::size_t optional = 0) {
    for (std::size_t size = 0; size + optional < payload.Stored().size(); ++size) {
      MadeTable cut(release_, std::get<1>(GetParam()));
      cut.Add(type, payload);
      cut.record.entities[0].raw = cut.record.entities[0].raw.first(size);
      EXPECT_FALSE(cut.Decode()) << "type " << type << " cut at " << size;
    }
    const std::int32_t entity = table_.Add(type, payload);
    if (!table_.Decode() || table_.Get<Data>(entity) == nullptr) throw std::runtime_error("not decoded");
    return *table_.Get<Data>(entity);
  }
  Payload Bytes() const { return table_.Bytes(); }

  const Release release_ = std::get<0>(GetParam());
  MadeTable table_{release_, std::get<1>(GetParam())};
};
INSTANTIATE_TEST_SUITE_P(Releases, EveryForm,
                         ::testing::Combine(::testing::Values(kR19, kR20, kR21, kR22, kR23, kR29),
                                            ::testing::Values(ByteOrder::kLittle, ByteOrder::kBig)));

TEST_P(EveryForm, HermiteCurves) {
  const auto& curve = Decoded<PolynomialCurveData>(120, Bytes()
                                                            .Knots(1, {0, 1, 3}, {4, 2, 4}, 700)
                                                            .Shorts({3})
                                                            .Run(0, 18)
                                                            .Shorts({1})
                                                            .Run(18, 9)
                                                            .Reals({0.5, 2}));
  EXPECT_EQ(curve.knots.degree, 3);
  EXPECT_EQ(curve.knots.SpanToKnotIndex(2), 702);
  EXPECT_EQ(curve.table.At(0, 2, 1), 5);
  EXPECT_EQ(curve.table.At(1, 0, 2), 15);
  EXPECT_EQ(curve.table.At(2, 1, 0), 19);
  EXPECT_THAT(curve.range, FieldsAre(0.5, 2));

  const auto& edge = Decoded<EdgePolynomialCurveData>(
      160, Bytes().Knots(5, {0, 1}, {6, 6}).Shorts({2, 9}).Run(0, 8).Shorts({0}).Reals({0, 1}));
  EXPECT_FALSE(edge.table.HasSecondDerivatives());
  EXPECT_EQ(edge.table.At(1, 1, 1), 7);
}

TEST_P(EveryForm, BSplineCurves) {
  const std::vector<std::int32_t> stored =
      release_ >= kR21 ? std::vector<std::int32_t>{} : std::vector{4, 1, 4};
  const auto& curve = Decoded<BSplineCurveData>(
      130, Bytes().Knots(3, {0, 1, 2}, stored).Shorts({1}).Run(0, 15).Run(1, 5).Shorts({1, 2}).Run(0, 4));
  EXPECT_THAT(curve.fullKnots, ElementsAre(0, 0, 0, 0, 1, 2, 2, 2, 2));
  EXPECT_THAT(curve.weights, ElementsAre(1, 2, 3, 4, 5));

  Payload edge = release_ >= kR23 ? Bytes().Bytes({0x8B}).Shorts({7}).Reals({3, 4}) : Bytes().Shorts({1});
  edge.Knots(1, {0, 1}, {2, 2}).Run(0, 4).Reals({1, 2});
  if (release_ < kR23) edge.Shorts({1, 7}).Reals({0, 0, 3, 4});
  const auto& onSurface = Decoded<EdgeBSplineCurveData>(170, edge);
  EXPECT_THAT(onSurface.weights, ElementsAre(1, 2));
  EXPECT_THAT(onSurface.closingNumbers, ElementsAre(1, 7));
  EXPECT_THAT(onSurface.closingValues, ElementsAre(0, 0, 3, 4));
}

TEST_P(EveryForm, SpiralsAndTheirLaws) {
  EXPECT_THAT(Decoded<SpiralData>(106, Bytes().Ints({5}).Run(0, 13).Ints({-1})).values,
              ElementsAre(9, 10, 11, 12));
  const auto& radius =
      Decoded<LinearLawData>(301, Bytes().Ints({1}).Run(0, 2).Ints({2, 1, 0, 0, 0}).Run(7, 3));
  EXPECT_EQ(radius.endValue, 8);
  EXPECT_THAT(Decoded<TwoValueLawData>(300, Bytes().Ints({1}).Run(3, 2).Ints({2, 0})).closingPair,
              ElementsAre(0, 0));

  Payload sum = Bytes().Run(0, 4).LawOfKind(4).Count(2).Reals({2, 3, 4}).LawOfKind(12).Run(0, 2).LawOfKind(9);
  const auto& curve = Decoded<EdgeEquCurveData>(155, sum.LawOfKind(1).Count(1).Run(5, 3));
  ASSERT_EQ(curve.uLaw.parts.size(), 2u);
  EXPECT_EQ(curve.uLaw.parts[0].kind, LawKind::kLinear);
  EXPECT_THAT(curve.vLaw.numbers, ElementsAre(5, 6, 7));
}

TEST_P(EveryForm, ConicsThatRealPartsLack) {
  const auto& parabola = Decoded<EdgeParabolaData>(153, Bytes().Run(0, 6).Reals({1, 0, 1}));
  EXPECT_DOUBLE_EQ(parabola.EndParameter(), std::sqrt(2) / std::pow(5, 0.25));
  EXPECT_DOUBLE_EQ(parabola.ToNaturalParameter(parabola.FromNaturalParameter(-30)), -30);
  EXPECT_DOUBLE_EQ(
      Decoded<EdgeHyperbolaData>(154, Bytes().Run(0, 7).Reals({2, 0, 2 * std::sinh(1)})).EndParameter(), 1);
}

TEST_P(EveryForm, Surfaces) {
  Payload bend = Bytes().Run(0, 4).Ints({1, 2, 3, 4}).Reals({9}).Shorts({1}).Ints({1}).Reals({0.25});
  bend.Shorts({0}).Run(10, 12).Shorts({0}).Run(30, 12).Run(0, 4);
  const auto& bent = Decoded<NonLinTrfRecordStruct>(245, release_ < kR27 ? bend.Ints({1, 2, 3, 4}) : bend);
  EXPECT_THAT(bent.uMax, FieldsAre(3, 2));
  EXPECT_EQ(bent.BendRate(), 0.25);
  EXPECT_THAT(bent.outputFrame.origin, ElementsAre(39, 40, 41));

  Payload arcs =
      Bytes().Ints({0}).Knots(5, {0, 1}, {6, 6}).Run(0, 60).Run(1, 5).Ints({0}).Run(0, 2).Shorts({1});
  arcs.Bytes({1}).Run(0, 6).Bytes(std::vector<std::uint8_t>(20)).Reals({8});
  const auto& fillet = Decoded<FilletCRRecordStruct>(216, arcs, 28);
  EXPECT_EQ(fillet.table.At(2, 1, FilletCRRecordStruct::kAngle), 59);
  EXPECT_EQ(fillet.sectionLength, release_ >= kR29 ? 8 : 5);

  const auto& swept = Decoded<ExtrudeData>(210, Bytes().Run(0, 5).Reals({-2, 1, 7, 8}).Ints({3, 4}));
  EXPECT_THAT(swept.UMinSpan(), FieldsAre(4, 8));
  EXPECT_EQ(swept.FromNaturalU(swept.ToNaturalU(5)), 5);
}

TEST(Planes, HaveFiveMaskedForms) {
  const struct {
    Release release;
    std::vector<std::uint8_t> masks;
    Reals stored, expected;  // origin, two directions, the scale and the lower limit of u
  } cases[] = {{kR20, {0x2E}, {4, 5, 2, 2, -3, 3, -3, 3}, {1, 2, 3, 4, 0, 0, 0, 5, 0, 2, -3}},
               {kR22, {0xEE}, {4, 5}, {1, 2, 3, 4, 0, 0, 0, 5, 0, 1, -1e7}},
               {kR23, {8, 0x6E, 0x0D}, {7, 5}, {7, 0, 0, 1, 0, 0, 0, 5, 0, 1, -kX}},
               {kR23, {0x2A}, {7, 4}, {0, 7, 0, 0, 0, 4, 0, 0, 0, 1, -kX}},
               {kR23, {0x9C}, {4, 5, 6, 7, 8, 2, 2, -3, 3, -3, 3}, {0, 0, 0, 4, 0, 5, 6, 7, 8, 2, -3}},
               {kR23, {0x30, 0xD3}, {7, 4, 2, 2, -3, 3, -3, 3}, {0, 0, 7, 0, 4, 0, 0, 0, 1, 2, -3}}};
  for (const auto& [release, masks, stored, expected] : cases) {
    MadeTable table(release);
    table.Add(200, table.Bytes().Run(1, release < kR23 ? 3 : 0).Bytes(masks).Reals(stored));
    ASSERT_TRUE(table.Decode()) << +masks[0];
    const PlaneData& plane = *table.Get<PlaneData>(0);
    Reals found;
    for (const Coordinates& vector : {plane.origin, plane.uDirection, plane.vDirection}) {
      found.insert(found.end(), vector.begin(), vector.end());
    }
    found.insert(found.end(), {plane.uScale, plane.uLimits.start});
    EXPECT_EQ(found, expected) << +masks[0];
  }
}

TEST(Cells, PackTheirSignsIntoBits) {
  MadeTable table(kR28);
  const auto skin = table.Add(520, table.Bytes().Bytes({0xFF, 0x90, 0x01}).Shorts({0}), {0, 0, 0, 0, 0, 0});
  const auto loop = table.Add(521, table.Bytes().Count(3).Bytes({0x80, 0x85, 0x00}).Shorts({3}).Run(1, 4));
  ASSERT_TRUE(table.Decode());
  EXPECT_EQ(table.Get<ShellRecordStruct>(skin)->code, -1);
  EXPECT_THAT(table.Get<ShellRecordStruct>(skin)->signs, ElementsAre(1, -1, -1, 1, 1, -1));
  EXPECT_THAT(table.Get<LoopRecordStruct>(loop)->signs, ElementsAre(1, -1, 1, -1, -1, -1, -1, 1, -1));
  const CKvLoop boundary(loop, &table, nullptr);
  EXPECT_TRUE(boundary.IsReversed());
  EXPECT_FALSE(boundary.IsSecondSignNegative());
  EXPECT_THAT(boundary.GetExtensionBox().value(), FieldsAre(1, 3, 2, 4));
}

TEST(EdgeLines, TakeWhatTheyOmitFromTheirSupport) {
  const struct {
    std::uint8_t form;
    Reals stored, originDirectionRange;
  } cases[] = {{0x01, {1, 2, 3}, {1, 0, 0, 1, 2, 3}},     {0x0D, {1}, {1, 0, 0, 1, -9, 9}},
               {0x16, {3}, {0, -9, 1, 0, -9, 3}},         {0x00, {1, 2, 3, 4, 5, 6}, {3, 4, 5, 6, 1, 2}},
               {0x0C, {1, 2, 3}, {1, 2, 3, -1, -kX, kX}}, {0xF8, {-4}, {-kX, kX, 0, 0, -4, 4}}};
  for (const auto& [form, stored, expected] : cases) {
    MadeTable table(kR23);
    table.Add(150, table.Bytes().Bytes({form}).Reals(stored), {1});
    table.AddPlane();
    ASSERT_TRUE(table.Decode());
    const EdgeLineData& line = *table.Get<EdgeLineData>(0);
    EXPECT_THAT(expected, ElementsAre(line.origin[0], line.origin[1], line.Direction()[0],
                                      line.Direction()[1], line.range.start, line.range.end))
        << +form;
  }
}

TEST(VertexPoints, CodeTheEndsOfTheirCurves) {
  MadeTable table(kR23);
  const Payload items = table.Bytes().Bytes({0x80 | 1 << 2 | 0}).Reals({0.5}).Ints({3}).Bytes({1, 2, 3});
  table.Add(14, items, {1, 1, 1, 1, 1, 1});
  table.Add(100, table.Bytes().Run(0, 9));
  ASSERT_TRUE(table.Decode());
  EXPECT_THAT(table.Get<CurvePointData>(0)->items,
              ElementsAre(FieldsAre(1, 8), FieldsAre(1, 8), FieldsAre(3, 0.5), FieldsAre(1, 7),
                          FieldsAre(1, 8), FieldsAre(0, 0)));
}

TEST(VertexPoints, LieAtTheOutermostSpansOfACurve) {
  MadeTable table(kR23);
  table.Add(14, table.Bytes().Bytes({2 << 4 | 1 << 2}), {1, 1});
  // The first span lies before its own.
  table.Add(
      160,
      table.Bytes().Knots(5, {0, 1, 3}, {6, 3, 6}, 1).Shorts({3, 9}).Run(0, 12).Shorts({0}).Reals({1, 3}));
  ASSERT_TRUE(table.Decode());
  EXPECT_THAT(table.Get<CurvePointData>(0)->items, ElementsAre(FieldsAre(0, 0), FieldsAre(1, 2)));
}

TEST(CurveLinks, MapByTheirLastPiece) {
  MadeTable table(kR23);
  const auto line = table.Add(150, table.Bytes().Bytes({1}).Reals({0, 2, 3}));
  Payload pieces = table.Bytes().Bytes({0, 2 << 2 | 1}).Shorts({1}).Run(0, 3).Shorts({5}).Run(0, 5).Count(3);
  const auto two = table.Add(192, pieces.Reals({0, 1, 2, 0, 10, 30}).Reals({7}), {line});
  const auto none = table.Add(191, table.Bytes().Bytes({15, 3}).Reals({0}), {two});
  const auto cut = table.Add(193, table.Bytes().Bytes({13, 0}).Shorts({2}).Run(4, 3), {line});
  ASSERT_TRUE(table.Decode());
  const CurveLinkData& link = *table.Get<CurveLinkData>(two);
  EXPECT_EQ(link.MapParameter(1.5), 20);
  EXPECT_EQ(link.MapParameter(3), 50);
  EXPECT_THAT(*link.MappedRange(1), FieldsAre(0, 10));
  EXPECT_EQ(link.tolerance, 0.001);
  EXPECT_THAT(table.Get<CurveLinkData>(none)->range, FieldsAre(2, 7));
  EXPECT_EQ(table.Get<CurveLinkData>(none)->tolerance, 0);
  EXPECT_FALSE(table.Get<CurveLinkData>(none)->MapParameter(1));
  EXPECT_THAT(table.Get<CurveLinkData>(cut)->range, FieldsAre(4, 5));
}

TEST(Records, AreDecodedWhenTheyAreAskedFor) {
  MadeTable table(kR23);
  const auto line = table.Add(150, table.Bytes().Bytes({1}).Reals({0, 2, 3}));
  auto last = table.Add(193, table.Bytes().Bytes({13, 0}).Shorts({2}).Run(4, 3), {line});
  for (int i = 0; i < 10'000; ++i) last = table.Add(191, table.Bytes().Bytes({15, 3}).Reals({0}), {last});
  const auto cut = table.Add(100, table.Bytes().Run(0, 8));
  EXPECT_FALSE(table.record.entities[0].decoded);
  ASSERT_NE(table.Get<CurveLinkData>(last), nullptr);
  EXPECT_THAT(table.Get<CurveLinkData>(last)->range, FieldsAre(4, 5));
  EXPECT_FALSE(table.record.hasCutEntity);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(table.Get<LineData>(cut), nullptr);
  EXPECT_TRUE(table.record.hasCutEntity);
}

// A quadratic by linear net of 3 by 5 poles.
Payload NetHead(const MadeTable& table) {
  return table.Bytes().Knots(2, {0, 1}, {3, 3}).Knots(1, {0, 1, 2, 3, 4}, {2, 1, 1, 1, 2});
}

TEST(BSplineSurfaces, CodeTheirWeights) {
  for (const std::int16_t repeats : {std::int16_t{1}, std::int16_t{5}}) {
    MadeTable table(kR26);
    Payload net = NetHead(table).Shorts({1}).Run(0, 45);
    net.Bytes({1}).Plain<std::int16_t>({1}).Reals({2, 3, 4, 5}).Bytes({2});
    net.Bytes({5}).Plain<std::int16_t>({2, repeats}).Reals({6, 7, 8});
    table.Add(
        231,
        net.Shorts({1, 1, 2, 4}).Reals({0, 1, 0.5, 1, 1, 0, 1, 0}).Shorts({-1, 0}).Bytes({0}).Shorts({1}));
    ASSERT_TRUE(table.Decode());
    const auto* surface = table.Get<BSplineSurfaceRecordStruct>(0);
    ASSERT_EQ(surface != nullptr, repeats == 1);
    if (surface == nullptr) continue;
    EXPECT_THAT(surface->weights, ElementsAre(2, 3, 5, 4, 2, 2, 3, 5, 4, 2, 6, 6, 8, 6, 7));
    EXPECT_THAT(surface->v.Limits(), FieldsAre(1.5, 4));
    EXPECT_THAT(*surface->v.OwnRange(), FieldsAre(0, 3));
  }
}

TEST(BSplineSurfaces, PredictTheirCompressedPoles) {
  // Rounding would give the double above.
  EXPECT_EQ(PredictParallelogram(1, 0, 0x1.cp-53), 1);
  EXPECT_EQ(PredictParallelogram(5, 7, -1.5), -3.5);

  // x as predicted, y five patterns below, z whole across two words.
  const auto z = std::bit_cast<std::uint64_t>(0.1);
  const std::vector<std::uint64_t> words{std::uint64_t{0b000000'000011'1'01} << 49 | z >> 15, z << 49};
  for (const std::size_t count : {2u, 1u}) {
    MadeTable table(kR23, ByteOrder::kBig, 0xF508);
    Payload net = table.Bytes().Knots(1, {0, 1}, {}).Knots(1, {0, 1}, {});
    net.Plain<std::uint32_t>({static_cast<std::uint32_t>(72 + 8 * count)})
        .Reals({1, 1, 0, 2, 4, 0, 3, 5, 0.5});
    net.Plain(std::vector(words.begin(), words.begin() + static_cast<std::ptrdiff_t>(count)));
    table.Add(231, net.Shorts({static_cast<std::int16_t>(0xFEFF)}).Reals({0.75}).Reals({1, 1, 1, 1}));
    ASSERT_EQ(table.Decode(), count == 2);
    if (count == 1) continue;
    const auto& surface = *table.Get<BSplineSurfaceRecordStruct>(0);
    const double y = std::bit_cast<double>(std::bit_cast<std::uint64_t>(8.0) - 5);
    EXPECT_THAT(std::span(surface.controlPoints).last(3), ElementsAre(4, y, 0.1));
    EXPECT_EQ(surface.u.maximum.local, 0.75);
    EXPECT_EQ(surface.rationalFlag, BSplineSurfaceRecordStruct::kUnitWeights);
  }
}

TEST(Records, AreLeftWithoutDataThatCannotBeEvaluated) {
  const MadeTable form(kR22);
  Payload nested = form.Bytes().Run(0, 4);
  for (int i = 0; i < 100'000; ++i) nested.LawOfKind(11);
  const std::pair<std::int32_t, Payload> cases[] = {
      {120, form.Bytes().Knots(3, {0}, {4}).Shorts({1}).Run(0, 6).Shorts({0}).Run(0, 2)},
      {120, form.Bytes().Knots(3, {0, 1}, {4, 4}).Shorts({1}).Run(0, 6).Shorts({0}).Run(0, 2)},
      {130, form.Bytes().Knots(3, {0, 1}, {4, 3}).Shorts({0}).Run(0, 30)},
      {130, form.Bytes().Knots(2, {0, 1, 2}, {}).Shorts({0}).Run(0, 30)},
      {130, form.Bytes().Knots(INT32_MAX, {0, 1}, {}).Shorts({0}).Run(0, 30)},
      {243, form.Bytes().Ints({0}).Knots(5, {0, 1}, {INT32_MAX, 6}).Run(0, 42)},
      {191, form.Bytes().Bytes({8}).Shorts({5}).Run(0, 5).Count(1).Run(0, 4)},
      {245, form.Bytes()
                .Run(0, 4)
                .Ints({1, 1, 1, 1})
                .Run(0, 1)
                .Shorts({0})
                .Ints({0})
                .Shorts({0})
                .Run(0, 12)
                .Shorts({0})
                .Run(0, 16)
                .Ints({1, 1, 1, 1})},
      {155, nested}};
  for (const auto& [type, payload] : cases) {
    MadeTable table(kR22);
    table.Add(type, payload);
    EXPECT_TRUE(table.Decode()) << type;
    EXPECT_EQ(table.record.entities[0].data, nullptr) << type;
  }
}

TEST(Records, FailTheLoadWithACountBeyondTheirBytes) {
  const MadeTable form(kR20);
  const std::pair<std::int32_t, Payload> cases[] = {
      {14, form.Bytes().Count(UINT32_MAX).Run(0, 9)},
      {130, form.Bytes().Knots(1, {0, 1}, {INT32_MAX, INT32_MAX}).Shorts({0}).Run(0, 9)},
      {231, form.Bytes().Knots(1, {0, 1}, {2, 30}).Knots(1, {0, 1}, {2, 30}).Shorts({0}).Run(0, 99)},
      {155, form.Bytes().Run(0, 4).LawOfKind(5).Count(UINT32_MAX).Run(0, 9)},
      {304, form.Bytes().Ints({-1}).Run(0, 9)},
      {191, form.Bytes().Count(1 << 30).Run(0, 9)},
      {521, form.Bytes().Count(0x55555556).Run(0, 9)}};
  for (const auto& [type, payload] : cases) {
    MadeTable table(kR20);
    table.Add(type, payload);
    EXPECT_FALSE(table.Decode()) << type;
  }
}

TEST(Records, ThatNeedThemselvesHaveNoData) {
  for (const std::int32_t count : {1, 3, 100'000}) {
    MadeTable table(kR23);
    for (std::int32_t i = 0; i < count; ++i) table.Add(191, table.Bytes().Bytes({15, 3}), {(i + 1) % count});
    ASSERT_TRUE(table.Decode());
    EXPECT_TRUE(std::ranges::none_of(table.record.entities,
                                     [](const EntityRecord& link) { return link.data != nullptr; }));
  }
}

// The record of an axis system has its frame before the decoders run, and its type from the file.
TEST(Records, DoNotTakeOtherDataForThatOfTheirChild) {
  MadeTable table(kR23);
  const auto curve = table.Add(160, table.Bytes().Knots(3, {0}, {4}));
  table.record.entities[0].data = std::make_unique<PointData>();
  const auto end = table.Add(14, table.Bytes().Bytes({0x10}), {curve});
  ASSERT_TRUE(table.Decode());
  EXPECT_EQ(table.Get<CurvePointData>(end), nullptr);
}

TEST(ShownElements, AreListedInAnyOrder) {
  struct Document : MadeTable, EntityFeatures {
    using MadeTable::MadeTable;
    EntityFeatures& GetEntityFeatures() override { return *this; }
    std::int32_t GetTagShownState(std::int32_t tag) override { return tag == 5; }
  };
  for (const Release release : {kR10, kR11}) {
    Document table(release);
    const Payload lists = table.Bytes().Plain<std::uint32_t>({3, 9, 1, 100, 0, 1, 4, 2, 5, 6, 1, 7});
    table.Add(13, table.Bytes());
    EXPECT_THROW(LoadSeeBodyLists(lists.Stored().first(12), table.record), CKvException);
    EXPECT_THROW(LoadSeeBodyLists(lists.Stored().first(18), table.record), CKvException);
    EXPECT_FALSE(IsTagInShownLists(9, table));
    ASSERT_NO_THROW(LoadSeeBodyLists(lists.Stored(), table.record));
    for (std::int32_t tag = 0; tag < 10; ++tag) {
      EXPECT_EQ(IsTagInShownLists(tag, table),
                tag == 1 || tag == 4 || tag == 9 || (tag == 5 && release == kR10))
          << tag;
    }
    EXPECT_TRUE(GetEntityVisibility(0, table));
    table.record.entities[0].appendedBody = true;
    EXPECT_FALSE(GetEntityVisibility(0, table));
  }
}

}  // namespace
}  // namespace norvlumo::testing
