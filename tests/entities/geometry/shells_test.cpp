// Shells that work out, that are split, and that fail.
#include "examples/solid_volume.h"
#include "norvlumo/entities/topology/edge_curve.h"
#include "norvlumo/entities/topology/pcurves.h"
#include "norvlumo/part/geometry/shell_build.h"
#include "norvlumo/reader/brep/records/topology_records.h"
#include "tests/entities/geometry/geometry_fixture.h"
#include "tests/support/host_mesh.h"

namespace norvlumo::testing {
namespace {

// Asks a new shell object for the details, so they are kept with the part and not with the object
// that failed. An empty result means that there are no details or that they name no face.
std::vector<int> IsolatedFaces(const HostPart& part) {
  KvWShellErrDetails* details = nullptr;
  if (part.New<CKvWShell>()->GetLastErrDetails(details) != 0) return {};
  return {details->ids, details->ids + details->count};
}

std::vector<int> BodiesOfType(const HostPart& part, EntityType type) {
  std::vector<int> ids;
  part.inside->entities.ForEach([&](int id, const CCatV5Entity& entity) {
    if (entity.Type() == type) ids.push_back(id);
  });
  return ids;
}

TEST(Shells, AFailedOneLeavesAWholeFileWithAllThatCameBefore) {
  using Faces = std::vector<int>;
  // Makes a face whose one edge runs from 0 to 1 and does not come back to its start. Without
  // hasPoints the edge curve is created directly and gets no CKvWPOEC for its ends, which leads to
  // another code.
  const auto withHole = [](const HostPart& part, bool hasPoints) {
    const int line = part.Line(part.Plane(), {0, 0}, {1, 0});
    if (hasPoints) part.EdgeCurve({line});
    if (!hasPoints) part.New<CKvWEdgeCurve>()->CreateEntity(1, &line, {0, 1}, {}, 0, 0);
    return part.Face({part.Loop({line})});
  };
  // Each entry spoils the list of faces of a sound box: no faces, the number 0, one face twice,
  // and the two faces from withHole.
  const std::pair<int, std::function<void(const HostPart&, Faces&)>> failures[] = {
      {-5074, [](const HostPart&, Faces& faces) { faces.clear(); }},
      {-5049, [](const HostPart&, Faces& faces) { faces.back() = 0; }},
      {-5049, [](const HostPart&, Faces& faces) { faces.push_back(faces.front()); }},
      {-5050, [&](const HostPart& part, Faces& faces) { faces.push_back(withHole(part, false)); }},
      {-5072, [&](const HostPart& part, Faces& faces) { faces.push_back(withHole(part, true)); }}};
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    for (const auto& [code, spoil] : failures) {
      SCOPED_TRACE(code);
      HostPart part(mode == Mode::kSession ? kR15 : kR32, mode);
      const int solid = part.Solid(part.Shell(part.Faces(Box())));
      // This lump gets its body only after the failure, which must not take away what is still
      // waiting for its owner.
      const int waiting = part.Lump({part.Shell(part.Faces(Box(20)))});
      // The box that is made after the failure gives its faces the same names, from "0" to "5",
      // and must get 0 as well. Names of the failed shell may not stand in its way.
      const CellHooks publish{.onFace = [](CKvWFace& face, int position) {
        EXPECT_EQ(face.SetPublication(std::to_string(position).c_str()), 0);
      }};
      Faces faces = part.Faces(Box(40), publish);
      const int point = part.New<CKvWPoint3D>()->CreateEntity({1, 2, 3}, nullptr);
      const int skin = part.New<CKvWPlanarSurface>()->CreateEntity({}, kX, kY, true, nullptr);
      spoil(part, faces);
      EXPECT_EQ(part.Shell(faces), code);
      // These failures are about the list or a single loop, and none of them names a face.
      EXPECT_THAT(IsolatedFaces(part), ElementsAre());

      const int second = part.New<CKvWSolidBody>(1)->CreateEntity(1, &waiting, nullptr, nullptr, false);
      const int again = part.Solid(part.Shell(part.Faces(Box(40), publish)));
      part.Read();
      // HasCells takes faces, edges and vertices in this order, here those of a box.
      for (const int body : {solid, second, again}) EXPECT_THAT(part.Cells(body), HasCells(6, 12, 8));
      EXPECT_THAT(part.Cells(point), HasCells(0, 0, 1));
      EXPECT_THAT(part.Cells(skin), HasCells(1, 4, 4));
    }
  }
}

TEST(Shells, TheLibrarysOwnLeaveThatOfTheHostAlone) {
  HostPart part;
  const std::vector<int> faces = part.Faces(Box());
  // The faces of the box wait for their shell while the sphere and the axis system are made.
  // Setting a colour must still succeed after these, and the box must come out whole.
  EXPECT_GT(part.New<CKvWSphericalSurface>()->CreateEntity({}, kX, kY, kZ, 1, 0, 1, 0, 1, true, nullptr), 0);
  EXPECT_GT(part.New<CKvWAxisSystem>()->CreateEntity({}, kX, kY, kZ, nullptr, true), 0);
  EXPECT_EQ(part.New<CKvWFace>()->SetColor({1, 2, 3}), 0);
  const int solid = part.Solid(part.Shell(faces));
  part.Read();
  EXPECT_THAT(part.Cells(solid), HasCells(6, 12, 8));
}

TEST(Shells, OneWithASeamIsSplitAndKeepsItsGeometry) {
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    HostPart part(kR32, mode);
    // A whole turn of a cylinder, whose seam has other limits on its two sides, and a box beside it.
    const int cylinder =
        part.New<CKvWCylindricalSurface>()->CreateEntity(kXY, 1, 0, 2 * pi, 0, 5, false, nullptr);
    const int bottom = part.Line(cylinder, {0, 0}, {2 * pi, 0}),
              top = part.Line(cylinder, {0, 5}, {2 * pi, 5});
    const int left = part.Line(cylinder, {0, 0}, {0, 5});
    // This line starts one below the bottom and goes half a unit for each step of its parameter.
    // The limits 2 and 12 of the edge curve give the heights -1 + 0.5 * 2 = 0 and -1 + 0.5 * 12 =
    // 5, which are those of the left side at 0 and 1.
    const int right = part.New<CKvWEdgeLine>()->CreateEntity(cylinder, {2 * pi, -1}, {0, 1}, {0, 9}, 0.5);
    part.EdgeCurve({bottom});
    part.EdgeCurve({top});
    part.EdgeCurve({left, right}, {0, 1}, {2, 12});
    std::vector<int> faces = part.Faces(Box(20));
    const CellHooks paint{.onFace = [](CKvWFace& face, int) { face.SetColor({9, 9, 9}); }};
    // Both sides of the seam stand in this one loop, upwards on the right and downwards on the
    // left.
    faces.push_back(part.Faces({{bottom, right, -top, -left}}, paint).front());

    EXPECT_EQ(part.Shell(faces), -5043);
    EXPECT_THAT(IsolatedFaces(part), ElementsAre(faces.back()));
    const std::vector<int> sheets = BodiesOfType(part, EntityType::kSheetBody);
    ASSERT_EQ(sheets.size(), 2U);
    // The painted face has become the second sheet, so what was said of the face has to be found
    // under the number of that sheet.
    EXPECT_EQ(
        part.inside->entityLiterals.count(static_cast<int>(part.inside->GetEntity(sheets[1])->SpecId())), 1U);
    part.allowsSpareRecords = true;
    part.Read();
    EXPECT_THAT(part.Names(), IsSupersetOf({"MajorShell_Solid1", "IsolatedFace_Solid1.1"}));
    EXPECT_THAT(part.Cells(sheets[0]), HasCells(6, 12, 8));
    EXPECT_THAT(part.Cells(sheets[1]), HasCells(1, 4, 4));
    // The seam is now two edges. The circle at the top starts and ends at this point and each side
    // of the seam ends there, which makes four ends.
    EXPECT_THAT(part.Ends(sheets[1]), Contains(IsAt({1, 0, 5})).Times(4));
  }
}

// A pit in the top of a block, whose mouth reaches a corner of it.
TEST(Shells, LoopsOfAFaceThatTouchEachOtherShareTheVertex) {
  // The new points get the numbers 8, 9 and 10. Face 6 is the mouth, which starts at the corner
  // and is a hole in face 1, the top; the three faces after it are the walls of the pit.
  constexpr int kCorner = 4;
  Polyhedron block = Box();
  block.points.insert(block.points.end(), {{6, 2, 10}, {2, 6, 10}, {3, 3, 5}});
  block.faces.insert(block.faces.end(), {{kCorner, 9, 8}, {9, kCorner, 10}, {8, 9, 10}, {kCorner, 8, 10}});
  block.holes = {{6, 1}};

  HostPart part;
  std::vector<std::vector<int>> loops = part.Boundaries(block);
  const int mouth = part.Loop(loops[6], false), top = part.Face({part.Loop(loops[1]), mouth});
  // The greater index goes first, as erasing 1 would move the mouth from 6 to 5. Both loops have
  // been used by then, in the face of the top.
  loops.erase(loops.begin() + 6);
  loops.erase(loops.begin() + 1);
  std::vector<int> faces = part.Faces(loops);
  faces.push_back(top);
  const int solid = part.Solid(part.Shell(faces));
  part.Read();
  // The six faces of the block and three walls make 9, and 12 edges get three at the mouth and
  // three in the pit. The 11 vertices are 8 and 3: if the mouth had a corner of its own, there
  // would be 12.
  EXPECT_THAT(part.Cells(solid), HasCells(9, 18, 11));
}

TEST(Shells, ALoopThatIsListedBackwardsMakesNoSolid) {
  for (std::size_t face = 0; face < 6; ++face) {
    HostPart part;
    std::vector<std::vector<int>> loops = part.Boundaries(Box());
    // Order and signs are both turned, so the loop is still closed in itself. It is wrong only
    // beside its neighbours, whose common edges it now runs in the same direction as they do.
    std::ranges::reverse(loops[face]);
    for (int& pcurve : loops[face]) pcurve = -pcurve;
    EXPECT_EQ(part.Shell(part.Faces(loops)), -5043);
    const std::vector<int> sheets = BodiesOfType(part, EntityType::kSheetBody);
    part.allowsSpareRecords = true;
    part.Read();
    // How many sheets there are is left open, but together they must hold all six faces.
    std::size_t faces = 0;
    for (const int sheet : sheets) faces += part.Cells(sheet)[0];
    EXPECT_EQ(faces, 6U);
  }
}

TEST(Shells, MistakesOnABoxMakeNoSolid) {
  using Loops = std::vector<std::vector<int>>;
  // The index of the face that the first three mistakes concern. It must be the one face that is
  // dropped and named, while the other five are kept.
  constexpr std::size_t kSpoilt = 2;
  const struct {
    const char* name;
    std::function<void(Loops&)> spoil;
    CellHooks hooks;
    std::vector<std::size_t> named;  // the faces in the details
    std::size_t kept;                // that become sheets
    bool isSheet;                    // it is sound as one
  } mistakes[] = {
      {"an edge is missing in a loop",
       [](Loops& loops) { loops[kSpoilt].pop_back(); },
       {},
       {kSpoilt},
       5,
       false},
      {"a loop is listed backwards, with its flags kept",
       [](Loops& loops) { std::ranges::reverse(loops[kSpoilt]); },
       {},
       {kSpoilt},
       5,
       false},
      {"an edge curve has wrong limits on its second face",
       {},
       {.onLimits =
            [](int from, int to, KvWLimit&, KvWLimit& second) {
              // The second pcurve of this edge ends at 0.9 of its length, short of the corner. It
              // belongs to the spoilt face, although the loops themselves are left as they were.
              if (from == 0 && to == 1) second = {0, 0.9};
            }},
       {kSpoilt},
       5,
       false},
      {"a face is missing", [](Loops& loops) { loops.pop_back(); }, {}, {0, 1, 2, 4}, 5, true},
  };
  for (const auto& [name, spoil, hooks, named, kept, isSheet] : mistakes) {
    for (const bool isSolid : {true, false}) {
      SCOPED_TRACE(name);
      HostPart part;
      Loops loops = part.Boundaries(Box(), hooks);
      // The mistake in the limits is made by the hooks and has no function here; calling an empty
      // one would throw.
      if (spoil) spoil(loops);
      const std::vector<int> faces = part.Faces(loops);
      const int shell = part.Shell(faces, isSolid);
      part.allowsSpareRecords = true;
      // Without its last face the box is open, which a solid may not be but a sheet may. As a
      // solid it keeps all five faces, and the details name the four that had an edge in common
      // with the lost one; face 3 lay opposite.
      if (isSheet && !isSolid) {
        EXPECT_GT(part.Sheet(shell), 0);
        part.Read();
        continue;
      }
      EXPECT_EQ(shell, -5043);
      // The table holds positions, but the details hold the numbers that the faces got in this
      // part.
      std::vector<int> numbers;
      for (const std::size_t face : named) numbers.push_back(faces[face]);
      EXPECT_EQ(IsolatedFaces(part), numbers);
      const std::vector<int> sheets = BodiesOfType(part, EntityType::kSheetBody);
      part.Read();
      std::size_t found = 0;
      for (const int sheet : sheets) found += part.Cells(sheet)[0];
      EXPECT_EQ(found, kept);
    }
  }
}

// A drum of two halves between planes, which may be mirrored. Its side is a cylinder or a cone.
struct Drum {
  static constexpr double kRadius = 20, kHeight = 60, kSlant = 0.25;

  // Of the bottom, the top and both sides. The gap is told for all edges.
  std::vector<std::vector<int>> Loops(const HostPart& part) const {
    // A cone is measured along its slope, so its side is longer than the drum is high. The radius
    // at the top is 20 + 60 * tan(0.25), about 35.3; that of a cylinder stays 20.
    const double length = isCone ? kHeight / std::cos(kSlant) : kHeight;
    const double top = kRadius + (isCone ? length * std::sin(kSlant) : 0);
    const KvWVector z = isMirrored ? KvWVector{0, 0, -1} : kZ;
    const auto arcOn = [&](int plane, double radius, int half) {
      return part.New<CKvWEdgeArc>()->CreateEntity(plane, {}, {1, 1}, radius, {half * pi, (half + 1) * pi},
                                                   1);
    };
    const auto edge = [&](std::array<int, 2> pcurves, const KvWLimit& second) {
      const int curve =
          part.New<CKvWEdgeCurve>()->CreateEntity(2, pcurves.data(), {0, 1}, second, toldGap, 0);
      // Both ends of the curve get their point here, as the edge curve is created directly.
      for (const int end : {0, 1}) part.New<CKvWPOEC>()->CreateEntity(curve, KvWParamType(end));
    };
    // The bottom is at 0 and the top at 60, or at -60 if mirrored.
    const auto cap = [&](int end) { return part.Plane({{0, 0, end * z.z * kHeight}, kX, kY}); };
    const int caps[] = {cap(0), cap(1)};
    std::vector<std::vector<int>> loops(4);
    int side = 0, seams[2][2];
    for (const int half : {0, 1}) {
      // Along a cylinder the first parameter is a length, the angle times the radius, and along a
      // cone it is the angle. With radius 20 the first half ends at 20 * pi or at pi.
      const double from = half * pi, to = from + pi, scale = isCone ? 1 : kRadius;
      const KvWLimit sweep = sides == kHalves ? KvWLimit{from, to} : KvWLimit{0, 2 * pi};
      // With kOne the second half finds the surface of the first still in side, and its lines go
      // from pi to 2 * pi on it.
      if (sides != kOne || half == 0) {
        side = isCone
                   ? part.New<CKvWConicalSurface>()->CreateEntity({}, kX, kY, z, kSlant, kRadius, sweep.first,
                                                                  sweep.second, 0, length, false, nullptr)
                   : part.New<CKvWCylindricalSurface>()->CreateEntity(kXY, kRadius, sweep.first, sweep.second,
                                                                      0, length, false, nullptr);
      }
      const KvWLimit corners[] = {
          {from * scale, 0}, {to * scale, 0}, {to * scale, length}, {from * scale, length}};
      const int below = part.Line(side, corners[0], corners[1]),
                above = part.Line(side, corners[3], corners[2]);
      seams[half][0] = part.Line(side, corners[0], corners[3]);
      seams[half][1] = part.Line(side, corners[1], corners[2]);
      const int arcs[] = {arcOn(hasPlaneForEachArc ? cap(0) : caps[0], kRadius, half),
                          arcOn(hasPlaneForEachArc ? cap(1) : caps[1], top, half)};
      // The limits of an arc are lengths from angle 0: at radius 20 the first half has 0 to 20 *
      // pi and the second 20 * pi to 40 * pi.
      edge({below, arcs[0]}, {half * pi * kRadius, (half + 1) * pi * kRadius});
      edge({above, arcs[1]}, {half * pi * top, (half + 1) * pi * top});
      // Seen from outside, the bottom runs against the angles. Its loop becomes the negated second
      // arc and then the negated first, while the top takes both as they are.
      loops[0].insert(loops[0].begin(), -arcs[0]);
      loops[1].push_back(arcs[1]);
      // Along the bottom, up at the greater angle, back along the top and down at the lesser one.
      // KernelsShareSurfacesInTheirOwnWays counts on the seams being at 1 and 3.
      loops[2 + half] = {below, seams[half][1], -above, -seams[half][0]};
    }
    // The end of each half meets the start of the other, for the second half 2 * pi with 0. This
    // needs the lines of both halves and so comes after the loop above.
    for (const int half : {0, 1}) edge({seams[half][1], seams[1 - half][0]}, {0, 1});
    for (std::vector<int>& loop : loops) {
      // Mirroring turns all loops, and turnedLoop makes one of them an exception. The default of
      // -1 is no index and so turns none. The position is taken from the address, which works
      // because loop is a reference.
      if (isMirrored == (&loop - loops.data() == turnedLoop)) continue;
      std::ranges::reverse(loop);
      for (int& pcurve : loop) pcurve = -pcurve;
    }
    return loops;
  }

  std::vector<int> Faces(const HostPart& part) const {
    std::vector<int> faces;
    // Faces come in the order of the loops. The bottom, the first, gets false and the others true,
    // since its plane looks up into the drum; mirroring swaps this.
    for (const std::vector<int>& loop : Loops(part))
      faces.push_back(part.Face({part.Loop(loop)}, !faces.empty() != isMirrored));
    return faces;
  }

  bool isCone, isMirrored;
  double toldGap = 0;
  int turnedLoop = -1;
  // Each half of the side has a surface of its own, which may be as wide as both, or they have one.
  enum Sides { kHalves, kWhole, kOne } sides = kHalves;
  bool hasPlaneForEachArc = false;
};

// A cylinder takes no third axis and is always right-handed, so that it leaves the cap of a mirrored drum.
TEST(Shells, TwoFacesDoNotMeetWhereTheirCurvesLieApart) {
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    for (const bool isSolid : {true, false}) {
      // The side of the mirrored cylinder still rises to 60 while its top cap lies at -60. They
      // are 120 apart, so a told gap of 130 lets them meet.
      for (const Drum& drum : {Drum{false, false}, {true, false}, {true, true}, {false, true, 130}}) {
        HostPart part(kR22, mode);
        const int shell = part.Shell(drum.Faces(part), isSolid);
        ASSERT_GT(shell, 0) << drum.isCone << drum.isMirrored;
        const int body = isSolid ? part.Solid(shell) : part.Sheet(shell);
        part.Read();
        EXPECT_THAT(part.Cells(body), HasCells(4, 6, 4));
      }
      // Neither gap reaches 120. The bottom at 0 does meet the side and is not named, and yet
      // there are as many sheets as faces.
      for (const double toldGap : {0.0, 50.0}) {
        HostPart part(kR22, mode);
        const std::vector<int> faces = Drum{false, true, toldGap}.Faces(part);
        EXPECT_EQ(part.Shell(faces, isSolid), -5043);
        EXPECT_THAT(IsolatedFaces(part), ElementsAre(faces[1], faces[2], faces[3]));
        EXPECT_THAT(BodiesOfType(part, EntityType::kSheetBody), ::testing::SizeIs(4));
        part.allowsSpareRecords = true;
        part.Read();
      }
    }
  }
}

// Both edges of its circles share both vertices, so that these don't tell.
TEST(Shells, ACircleThatRunsTheWrongWayRoundMakesNoSolidInAnyOrderOfFaces) {
  for (const bool isCone : {false, true}) {
    for (const int turnedLoop : {-1, 0, 1}) {
      // Starts in rising order, so that the permutations pass through all 24 orders before found
      // becomes false.
      std::vector<std::size_t> order{0, 1, 2, 3};
      do {
        HostPart part(isCone ? kR15 : kR32, isCone ? Mode::kSession : Mode::kInterface);
        const std::vector<int> inOrder = Drum{isCone, false, 0, turnedLoop}.Faces(part);
        std::vector<int> faces;
        for (const std::size_t face : order) faces.push_back(inOrder[face]);
        const int shell = part.Shell(faces);
        if (turnedLoop >= 0) {
          EXPECT_EQ(shell, -5043);
          // In a do loop this goes on to the condition, so the next order still follows.
          continue;
        }
        const int solid = part.Solid(shell);
        WholeDocument& document = part.Read();
        // A volume above 0 also tells that the solid is not inside out.
        EXPECT_GT(VolumeOf(BodyFaces(*NewGroup(part.Index(solid), document))), 0);
      } while (std::ranges::next_permutation(order).found);
    }
  }
}

// Gives the pcurve on the other side of the same edge, without a sign: of 12 and 15 it makes 15
// for 12 or -12. The pcurve must already have an edge curve with two sides.
int OtherPcurve(const HostPart& part, int pcurve) {
  const int edge = Find<PcurveEntity>(*part.inside, std::abs(pcurve))->edgeCurve;
  const auto& both = Find<CEdgeCurve>(*part.inside, edge)->Curve().curves;
  return static_cast<int>(both[0] + both[1]) - std::abs(pcurve);
}

// In space both pcurves of an edge are in one place.
TEST(Shells, ALoopTakesThePcurvesOfItsOwnFace) {
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    HostPart part(kR19, mode);
    const std::vector<std::vector<int>> loops = part.Boundaries(Box());
    // Takes one edge at a time from the neighbouring face and leaves the others right. After all
    // these refusals the unspoilt loops must still make a solid.
    for (const std::vector<int>& loop : loops) {
      for (std::size_t i = 0; i < loop.size(); ++i) {
        std::vector<int> spoilt = loop;
        spoilt[i] = OtherPcurve(part, loop[i]);
        EXPECT_EQ(part.Loop(spoilt), -5044);
      }
    }
    const int solid = part.Solid(part.Shell(part.Faces(loops)));

    // A host may make a surface for each pcurve.
    const KvWLimit corners[] = {{0, 0}, {9, 0}, {0, 9}};
    std::vector<int> sides;
    for (int i = 0; i < 3; ++i) {
      // Each call makes a plane of its own. The three sides of the loop thus lie on three equal
      // planes, and so do their partners.
      const auto side = [&] { return part.Line(part.Plane(), corners[i], corners[(i + 1) % 3]); };
      sides.push_back(side());
      part.EdgeCurve({side(), sides.back()});
    }
    EXPECT_GT(part.Loop(sides), 0);
    // The triangle gets no face, so its records belong to no body.
    part.allowsSpareRecords = true;
    part.Read();
    EXPECT_THAT(part.Cells(solid), HasCells(6, 12, 8));
  }
}

// Of equal surfaces only planes are one to a loop: the seams of round ones may lie apart.
TEST(Shells, KernelsShareSurfacesInTheirOwnWays) {
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    for (const Drum::Sides sides : {Drum::kHalves, Drum::kWhole, Drum::kOne}) {
      for (const bool isCone : {false, true}) {
        for (const bool hasPlaneForEachArc : {false, true}) {
          HostPart part(kR22, mode);
          const Drum drum{.isCone = isCone,
                          .isMirrored = false,
                          .sides = sides,
                          .hasPlaneForEachArc = hasPlaneForEachArc};
          const int solid = part.Solid(part.Shell(drum.Faces(part)));
          // Makes a second set of pcurves, as those of the solid already have their loops.
          const std::vector<std::vector<int>> loops = drum.Loops(part);
          // Positions 2 and 3 are the halves of the side. With one surface for both, the other
          // pcurve of a seam lies on the right surface too, so there is nothing to refuse.
          for (std::size_t half = 2; half < 4 && sides != Drum::kOne; ++half) {
            for (const std::size_t seam : {1, 3}) {
              std::vector<int> mixedUp = loops[half];
              // The sign is carried over, so that only the surface of the pcurve is wrong and not
              // its direction.
              mixedUp[seam] = OtherPcurve(part, mixedUp[seam]) * (mixedUp[seam] < 0 ? -1 : 1);
              EXPECT_EQ(part.Loop(mixedUp), -5044) << sides << half << seam;
            }
          }
          part.allowsSpareRecords = true;
          part.Read();
          EXPECT_THAT(part.Cells(solid), HasCells(4, 6, 4)) << sides << isCone << hasPlaneForEachArc;
        }
      }
    }
  }
}

TEST(Shells, AVolumeIsClosed) {
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    HostPart part(kR22, mode);
    Polyhedron open = Box(20);
    open.faces.pop_back();
    const int closed = part.Shell(part.Faces(Box()), false), tray = part.Shell(part.Faces(open), false);
    const int shells[] = {closed, tray};
    // The open shell is refused alone and beside a closed one. Neither attempt uses up the shells:
    // both get a body afterwards.
    EXPECT_EQ(part.New<CKvWVolume>()->CreateEntity(1, &tray), -5040);
    EXPECT_EQ(part.New<CKvWVolume>()->CreateEntity(2, shells), -5040);
    const int sheet = part.Sheet(tray), solid = part.Solid(closed);
    WholeDocument& document = part.Read();
    // Each edge of the lost face has another face as well, so all 12 edges remain with five faces.
    EXPECT_THAT(part.Cells(sheet), HasCells(5, 12, 8));
    EXPECT_NEAR(VolumeOf(BodyFaces(*NewGroup(part.Index(solid), document))), 1000, 1e-9);
  }
}

// The loops of a ball in slices, each with two edges.
std::vector<std::vector<int>> BallLoops(const HostPart& part, int slices) {
  std::vector<std::vector<int>> loops;
  for (int slice = 0; slice < slices; ++slice) {
    const double from = 2 * pi * slice / slices, to = from + 2 * pi / slices;
    const int sphere = part.New<CKvWSphericalSurface>()->CreateEntity({}, kX, kY, kZ, 1, from, to, -pi / 2,
                                                                      pi / 2, false, nullptr);
    // Up at the greater angle and down at the lesser one. In parameters the two lines do not meet,
    // but at the poles all angles are one point.
    loops.push_back({part.Line(sphere, {to, -pi / 2}, {to, pi / 2}),
                     -part.Line(sphere, {from, -pi / 2}, {from, pi / 2})});
  }
  // The greater angle of a slice meets the lesser one of the next, and the last slice meets the
  // first. The second pcurve stands negated in its loop and needs its own number here.
  for (int slice = 0; slice < slices; ++slice)
    part.EdgeCurve({loops[slice][0], -loops[(slice + 1) % slices][1]});
  return loops;
}

TEST(Shells, ABallHasAVertexAtEachPole) {
  for (const std::size_t slices : {2, 3, 4, 7}) {
    HostPart part;
    const int ball = part.Solid(part.Shell(part.Faces(BallLoops(part, static_cast<int>(slices)))));
    part.Read();
    // Between neighbouring slices there is one edge from pole to pole, so there are as many edges
    // as slices. This holds for two slices as well, which share both of their edges.
    EXPECT_THAT(part.Cells(ball), HasCells(slices, slices, 2));
  }
}

TEST(Shells, WhatIsLeftOfABallInSlicesMeetsAtItsPoles) {
  HostPart part;
  std::vector<std::vector<int>> loops = BallLoops(part, 6);
  loops.pop_back();
  EXPECT_EQ(part.Shell(part.Faces(loops)), -5043);
  const std::vector<int> sheets = BodiesOfType(part, EntityType::kSheetBody);
  // Slices 0 and 4 have lost a neighbour and become sheets of their own. The three between them
  // stay together, with two edges inside and two at their borders, and have both poles in common.
  ASSERT_EQ(sheets.size(), 3U);
  part.allowsSpareRecords = true;
  part.Read();
  EXPECT_THAT(part.Cells(sheets[0]), HasCells(3, 4, 2));
}

// The shell's orientations are all false, as if all normals pointed outwards.
TEST(Shells, TheFacesOfASolidTellWhereItsMatterIs) {
  Polyhedron box = Box();
  box.turned = {2, 3};
  HostPart part;
  const std::vector<std::vector<int>> loops = part.Boundaries(box);
  std::vector<int> faces;
  // The turned faces get false and the others true. The volume comes out as 1000 only if the two
  // turns cancel each other.
  for (std::size_t i = 0; i < loops.size(); ++i)
    faces.push_back(part.Face({part.Loop(loops[i])}, !box.turned.contains(i)));
  const int solid = part.Solid(part.Shell(faces));
  WholeDocument& document = part.Read();
  EXPECT_NEAR(VolumeOf(BodyFaces(*NewGroup(part.Index(solid), document))), 1000, 1e-9);
}

TEST(Shells, ASolidWhoseFacesAreAllTurnedIsInsideOut) {
  HostPart part;
  std::vector<int> faces;
  for (const std::vector<int>& loop : part.Boundaries(Box()))
    faces.push_back(part.Face({part.Loop(loop)}, false));
  // Such a shell is accepted, since its faces agree with each other. Only the sign of the volume
  // tells it from the right one.
  const int solid = part.Solid(part.Shell(faces));
  WholeDocument& document = part.Read();
  EXPECT_NEAR(VolumeOf(BodyFaces(*NewGroup(part.Index(solid), document))), -1000, 1e-9);
}

// Real documents without exception: first and third sign of a use tell the edge and the pcurve, the middle
// one and the last byte of the edge how they run along the edge's own curve, whose limits rise.
TEST(Shells, PcurvesRunEitherWayAlongTheirEdge) {
  for (const Release release : {kR15, kR20, kR21, kR32}) {
    for (const std::array<bool, 2> falls :
         {std::array{false, false}, {true, false}, {false, true}, {true, true}}) {
      HostPart part(release);
      const int solid = part.Solid(part.Shell(part.Faces(Box(), {.falls = falls})));
      WholeDocument& document = part.Read();
      EXPECT_NEAR(VolumeOf(BodyFaces(*NewGroup(part.Index(solid), document))), 1000, 1e-9);

      const V5ContainerStruct& table = document.GetRecord();
      auto below = part.Below(solid);
      for (const int id : below[record_type::kLoop]) {
        // The children of a loop are pairs of a pcurve and its edge, and its signs come three to a
        // use.
        const auto children = GetEntityChildren(part.Index(id), table);
        const auto& loop = part.DataOf<LoopRecordStruct>(id);
        // A loop is referred to by its face, whose sense is part of the product below.
        const int faceSense =
            GetEntityData<FaceRecordStruct>(GetEntityReferences(part.Index(id), table)[0], table)->sense;
        for (std::size_t use = 0; use < 4; ++use) {
          const std::int32_t pcurve = children[2 * use], edge = children[2 * use + 1];
          const std::int32_t curve = GetEntityChildren(edge, table)[0];
          // The first two children of the curve are the pcurves of both sides, which tells whose
          // entry of falls applies.
          const bool isSecond = GetEntityChildren(curve, table)[1] == pcurve;
          // The edge is compared with the first pcurve. If only the second falls, its use has
          // rises -1 and along 1 and so a middle sign of -1, while that of the first has 1.
          const int rises = falls[isSecond] ? -1 : 1, along = falls[0] ? -1 : 1;
          EXPECT_EQ(loop.signs[3 * use] * loop.signs[3 * use + 2], rises * loop.sign * faceSense);
          EXPECT_EQ(loop.signs[3 * use + 1], rises * along);
          EXPECT_EQ(GetEntityRecord(edge, table)->raw.back() & 3, along == 1 ? 1 : 2);
          const auto [start, end] = GetEntityData<CurveLinkData>(curve, table)->range;
          EXPECT_LT(start, end);
        }
      }
    }
  }
}

TEST(Shells, EdgesTellHowFarTheirPcurvesAreApart) {
  constexpr double kGap = 0.25, kStep = 0.01, kSmallStep = 0.0001;
  for (const Release release : kWrittenReleases) {
    HostPart part(release);
    // Parallel planes at heights 0, 0.01 and 0.0001, so that lines with the same parameters lie
    // exactly that far apart.
    const int planes[] = {part.Plane(), part.Plane({{0, 0, kStep}, kX, kY}),
                          part.Plane({{0, 0, kSmallStep}, kX, kY})};
    const double range[] = {0, 9};
    const int ends[] = {2, 2};
    const KvWVector net[] = {{0, 0, kStep}, {0, 9, kStep}, {9, 0, kStep}, {9, 9, kStep}};
    // A flat surface at height 0.01 like the second plane, but its edge is expected to have a
    // table where the plane has an affine piece.
    const int spline =
        part.New<CKvWBSplineSurface>()->CreateEntity(1, 2, range, ends, 1, 2, range, ends, 4, net, nullptr);
    // The first pcurve lies on the plane at 0 in each case; only the second surface, the told gap
    // and the second limits change.
    const auto edgeOf = [&](int second, double gap, const KvWLimit& limits) {
      const int pcurves[] = {part.Line(planes[0], {0, 0}, {9, 0}), part.Line(second, {0, 0}, {9, 0})};
      return part.New<CKvWEdgeCurve>()->CreateEntity(2, pcurves, {0, 1}, limits, gap, 0);
    };
    const int exact = edgeOf(planes[0], 0, {0, 1}), turned = edgeOf(planes[0], 0, {1, 0});
    const int told = edgeOf(planes[0], kGap, {0, 1}), apart = edgeOf(planes[1], 0, {0, 1});
    const int close = edgeOf(planes[2], 0, {0, 1}), uneven = edgeOf(spline, kStep, {0, 1});
    part.Solid(part.Shell(part.Faces(Box())));
    part.allowsSpareRecords = true;
    WholeDocument& document = part.Read();
    // What the file says of an edge curve: the type of its record, the kind of its first piece and
    // the tolerance. Gaps of 0.25 and 0.01 give type 193; 0 and 0.0001 give 192.
    const auto linkOf = [&](int id) {
      return std::tuple(GetEntityTypeCode(part.Index(id), document.GetRecord()),
                        part.DataOf<CurveLinkData>(id).pieces.at(0).kind,
                        part.DataOf<CurveLinkData>(id).tolerance);
    };
    // From V5R21 on readers take 0.001 where no gap is told.
    EXPECT_EQ(linkOf(exact), std::tuple(192, CurveLinkPiece::kIdentity, release <= kR20 ? 0 : 0.001))
        << release;
    // The told gap is kept although both lines are in the same place.
    EXPECT_EQ(linkOf(told), std::tuple(193, CurveLinkPiece::kAffine, kGap)) << release;
    EXPECT_EQ(linkOf(apart), std::tuple(193, CurveLinkPiece::kAffine, kStep)) << release;
    EXPECT_EQ(linkOf(close), std::tuple(192, CurveLinkPiece::kAffine, kSmallStep)) << release;
    EXPECT_EQ(linkOf(uneven), std::tuple(193, CurveLinkPiece::kTable, kStep)) << release;
    EXPECT_EQ(std::get<2>(linkOf(turned)), 9.0) << release;  // the limits are wrong
  }
}

// A cone of two halves that stands on its tip. Its host may keep edges without length there, as other kernels
// do: one of each half, or one for both.
struct Cone {
  enum Tip { kNone, kOfHalf, kOfBoth };
  // kSide is measured along the slope. The sine of the slant is a half, hence the radius.
  static constexpr double kSlant = pi / 6, kSide = 40, kRadius = kSide / 2;

  // Of the lid and both halves. The tip stands first.
  std::vector<std::vector<int>> Loops(const HostPart& part) const {
    const int lid = part.Plane({{0, 0, kSide * std::cos(kSlant)}, kX, kY});
    std::vector<std::vector<int>> loops(1);
    for (const double from : {0.0, pi}) {
      const double to = from + pi;
      const int side = part.New<CKvWConicalSurface>()->CreateEntity({}, kX, kY, kZ, kSlant, 0, from, to, 0,
                                                                    kSide, false, nullptr);
      const int above = part.Line(side, {from, kSide}, {to, kSide});
      loops[0].push_back(part.New<CKvWEdgeArc>()->CreateEntity(lid, {}, {1, 1}, kRadius, {from, to}, 1));
      part.EdgeCurve({above, loops[0].back()}, {0, 1}, {from * kRadius, to * kRadius});
      loops.push_back(
          {part.Line(side, {to, 0}, {to, kSide}), -above, -part.Line(side, {from, 0}, {from, kSide})});
      // Half a turn in parameters, but at the tip the radius is 0 and the line is one point in
      // space. It stands first, so that the tests find it at index 0.
      if (tip != kNone) loops.back().insert(loops.back().begin(), part.Line(side, {from, 0}, {to, 0}));
    }
    std::vector<int>&half = loops[1], &other = loops[2];
    // Counted from the back, the last three pcurves are the same with or without an edge in the
    // tip. The line up one half meets the line down the other, which stands negated.
    part.EdgeCurve({half.end()[-3], -other.back()});
    part.EdgeCurve({other.end()[-3], -half.back()});
    const auto publish = [](CKvWEdgeCurve& edge) { EXPECT_EQ(edge.SetPublication("Tip"), 0); };
    if (tip == kOfHalf) {
      part.EdgeCurve({half[0]}, {0, 1}, {}, publish);
      part.EdgeCurve({other[0]});
    } else if (tip == kOfBoth) {
      part.EdgeCurve({half[0], other[0]}, {0, 1}, {1, 0}, publish);
      // Both halves now use one edge, and the second runs it backwards, as a neighbour does with
      // any common edge.
      other[0] *= -1;
    }
    return loops;
  }

  Tip tip;
};

TEST(Shells, EdgesWithoutLengthAreLeftOutWithWhatWasSaidOfThem) {
  constexpr double kVolume = pi * Cone::kRadius * Cone::kRadius * Cone::kSide / 3;
  std::size_t turn = 0;
  for (const Cone::Tip tip : {Cone::kNone, Cone::kOfHalf, Cone::kOfBoth}) {
    for (const bool isSolid : {true, false}) {
      std::vector<std::size_t> order{0, 1, 2};
      do {
        // The turn goes up with each of the 36 runs and chooses the release as well as the start
        // of the loops. All releases get their share without another level of loops.
        HostPart part(kWrittenReleases[++turn % std::size(kWrittenReleases)]);
        std::vector<std::vector<int>> loops = Cone{tip}.Loops(part);
        // Moves the start of each loop, so that the edge in the tip does not stand first in all of
        // them.
        for (std::vector<int>& loop : loops)
          std::ranges::rotate(loop, loop.begin() + static_cast<std::ptrdiff_t>(turn % loop.size()));
        const int shell =
            part.Shell(part.Faces({loops[order[0]], loops[order[1]], loops[order[2]]}), isSolid);
        // The name was given to an edge that is left out, so it has to be free again. With kNone
        // it was not given.
        EXPECT_FALSE(part.inside->IsReservedName("Tip"));
        const int body = isSolid ? part.Solid(shell) : part.Sheet(shell);
        WholeDocument& document = part.Read();
        // The lid and two halves, two arcs and two lines up the side, the tip and two points on
        // the rim.
        EXPECT_THAT(part.Cells(body), HasCells(3, 4, 3)) << tip << isSolid << turn;
        EXPECT_NEAR(VolumeOf(BodyFaces(*NewGroup(part.Index(body), document))),
                    kVolume * std::cos(Cone::kSlant), 1);
      } while (std::ranges::next_permutation(order).found);
    }
  }
}

TEST(Shells, PicturesShowNoEdgesThatWereLeftOut) {
  HostPart part(kR32, Mode::kInterface, true);
  const std::vector<std::vector<int>> loops = Cone{Cone::kOfHalf}.Loops(part);
  HostMesh mesh(3);
  mesh.AddFace({0, 1, 2});
  // One picture edge is for the edge in the tip and one for a line up the side. Each carries the
  // number of its edge curve, by which the one that was left out is found.
  for (const int pcurve : {loops[1][0], loops[1][1]})
    mesh.AddEdge({0, 0, 0, 1, 0, 0}).edgeIdentifier = Find<PcurveEntity>(*part.inside, pcurve)->edgeCurve;
  const int lump = part.Lump({part.Shell(part.Faces(loops))});
  const auto body = part.New<CKvWSolidBody>(HostPart::kPartBody);
  const int solid = body->CreateEntity(1, &lump, nullptr, nullptr, false);
  EXPECT_EQ(body->SetVisualData(mesh.Body()), 0);
  CKvCgr& picture = *part.Read().GetCgr();
  const CKvBodyTess& shown = *picture.GetBody(picture.GetBodyCount() - 1);
  // Of the two only the line up the side may be shown, and its number must be that of an edge of
  // the solid.
  ASSERT_EQ(shown.GetEdgeCount(), 1);
  EXPECT_TRUE(part.Below(solid)[record_type::kEdge].contains(static_cast<int>(shown.GetEdge(0)->GetId())));
}

TEST(Shells, MistakesOnAConeWithEdgesInItsTipMakeNoSolid) {
  using Loops = std::vector<std::vector<int>>;
  // Index 0 is the lid and 1 the first half, which starts with the edge in the tip. Leaving that
  // edge out must not hide a mistake in the rest of the loop.
  const std::pair<const char*, std::function<void(Loops&)>> mistakes[] = {
      {"a face is missing", [](Loops& loops) { loops.pop_back(); }},
      {"an edge is missing in a loop", [](Loops& loops) { loops[1].pop_back(); }},
      {"a loop runs the other way",
       [](Loops& loops) {
         std::ranges::reverse(loops[1]);
         for (int& pcurve : loops[1]) pcurve = -pcurve;
       }},
      {"the edge in the tip stands at the rim", [](Loops& loops) { std::swap(loops[1][0], loops[1][1]); }},
  };
  for (const auto& [name, spoil] : mistakes) {
    for (const Cone::Tip tip : {Cone::kOfHalf, Cone::kOfBoth}) {
      HostPart part;
      Loops loops = Cone{tip}.Loops(part);
      spoil(loops);
      EXPECT_EQ(part.Shell(part.Faces(loops)), -5043) << name;
      part.allowsSpareRecords = true;
      part.Read();
    }
  }
}

TEST(Shells, AnEdgeBetweenTwoPolesIsAMistake) {
  HostPart part;
  std::vector<std::vector<int>> loops = Cone{Cone::kNone}.Loops(part);
  const int cone = Find<PcurveEntity>(*part.inside, loops[1][0])->Surface();
  loops[1].insert(loops[1].begin(), part.Line(cone, {0, 0}, {pi, 0}));
  // On the cone the edge has no length, and on the plane it is 0.0005 long but lies 5 away from
  // the tip. It may not be dropped as one that stands in a single place.
  part.EdgeCurve({loops[1][0], part.Line(part.Plane(), {5, 0}, {5, 0.0005})});
  EXPECT_EQ(part.Shell(part.Faces(loops)), -5043);
}

TEST(Shells, ALoopOfShortEdgesKeepsThem) {
  constexpr double kShort = 0.0008;
  Polyhedron plate = Box(), cut = Box();
  // Flattens the box to a height of 0.0008. Its four upright edges then stand in loops that also
  // have long edges and are left out, which takes the cells from 12 edges and 8 vertices to 8 and
  // 4.
  for (KvWVector& point : plate.points) point.z = std::min(point.z, kShort);
  // Cuts corner 7 off with a triangle whose sides are about 0.00057 long. That loop has nothing
  // but short edges, and all three are kept.
  cut.points[7].x -= kShort / 2;
  cut.points.insert(cut.points.end(), {{10, 10 - kShort / 2, 10}, {10, 10, 10 - kShort / 2}});
  cut.faces = {{0, 2, 3, 1},    {4, 5, 8, 7, 6}, {0, 1, 5, 4}, {1, 3, 9, 8, 5},
               {3, 2, 6, 7, 9}, {2, 0, 4, 6},    {7, 8, 9}};
  // Four edges in a row are an arc.
  constexpr int kCorners = 7;
  // The five points from 0 to a quarter turn are about 0.0006 apart, so each of the four edges is
  // short. Together they are about 0.0025 long, and none may go.
  constexpr double kRadius = 2 * kShort;
  Polyhedron rounded{{}, {{6, 5, 4, 3, 2, 1, 0}, {7, 8, 9, 10, 11, 12, 13}}};
  for (const double z : {0, 10}) {
    rounded.points.push_back({0, 0, z});
    rounded.points.push_back({10, 0, z});
    for (int i = 0; i < kCorners - 2; ++i)
      rounded.points.push_back({10 + kRadius * std::cos(i * pi / 8), 10 + kRadius * std::sin(i * pi / 8), z});
  }
  for (int i = 0; i < kCorners; ++i) {
    const int next = (i + 1) % kCorners;
    rounded.faces.push_back({i, next, kCorners + next, kCorners + i});
  }
  const std::tuple<Polyhedron, std::array<std::size_t, 3>> shapes[] = {
      {Box(0, kShort), {6, 12, 8}}, {plate, {6, 8, 4}}, {cut, {7, 15, 10}}, {rounded, {9, 21, 14}}};
  for (const auto& [shape, cells] : shapes) {
    HostPart part;
    const int solid = part.Solid(part.Shell(part.Faces(shape)));
    part.Read();
    EXPECT_EQ(part.Cells(solid), cells);
  }
}

// A disc has one long edge and a short one, which the triangle beside it can do without. Whatever was written
// in the meantime, or failed, each record stands in the file once.
TEST(Shells, AnEdgeThatOneShellLeftOutServesAnother) {
  // An angle that leaves 0.0005 of the circle open. The arc starts at the point called to and ends
  // at from, and the short line closes the disc.
  constexpr double kRadius = 10, kGap = 0.0005 / kRadius;
  for (int turn = 0; turn < 16; ++turn) {
    // The four bits of turn go through all 16 combinations.
    const bool isDiscFirst = turn & 1, isWrittenBefore = turn & 2, isNeededInVain = turn & 4,
               isMadeAgain = turn & 8;
    HostPart part;
    const int plane = part.Plane(), beside = part.Plane();
    const KvWLimit from{kRadius * std::cos(kGap), -kRadius * std::sin(kGap)}, to{kRadius, 0}, tip{20, 0};
    const int arc = part.New<CKvWEdgeArc>()->CreateEntity(plane, {}, {1, 1}, kRadius, {0, 2 * pi - kGap}, 1);
    part.EdgeCurve({arc}, {0, (2 * pi - kGap) * kRadius});
    const std::vector<int> disc{arc, part.Line(plane, from, to)};
    const std::vector<int> triangle{-part.Line(beside, from, to), part.Line(beside, from, tip),
                                    part.Line(beside, tip, to)};
    // Disc and triangle run the short edge in opposite directions and lie on two equal planes.
    part.EdgeCurve({disc[1], -triangle[0]}, {0, 1}, {0, 1},
                   [](CKvWEdgeCurve& edge) { EXPECT_EQ(edge.SetPublication("Short"), 0); });
    if (isMadeAgain) {
      part.allowsSpareRecords = true;
      // Gives the pcurve of the disc another edge curve, without the triangle and under another
      // name.
      part.EdgeCurve({disc[1]}, {0, 1}, {},
                     [](CKvWEdgeCurve& edge) { EXPECT_EQ(edge.SetPublication("Of the disc"), 0); });
    }
    for (const int pcurve : {triangle[1], triangle[2]}) part.EdgeCurve({pcurve});
    const auto makeSheet = [&](const std::vector<int>& loop) {
      return part.Sheet(part.Shell(part.Faces({loop}), false));
    };
    if (isWrittenBefore) part.Solid(part.Shell(part.Faces(Box())));
    const int first = makeSheet(isDiscFirst ? disc : triangle);
    if (isNeededInVain) {
      // Asks for the short edge once more and then lets a shell fail, so that the second sheet
      // follows a failure.
      part.EdgeCurve({disc[1]});
      EXPECT_EQ(part.Shell({}), -5074);
    }
    const int second = makeSheet(isDiscFirst ? triangle : disc);
    EXPECT_EQ(part.inside->IsPublishedName("Of the disc"), isMadeAgain);
    part.Read();
    // The disc keeps the arc and the short line. The triangle is down to its two long edges, whose
    // ends at from and to have become one vertex.
    EXPECT_THAT(part.Cells(isDiscFirst ? first : second), HasCells(1, 2, 2));
    EXPECT_THAT(part.Cells(isDiscFirst ? second : first), HasCells(1, 2, 2));
  }
}

// At a pole of a sphere a pcurve has a length, but lies in one point.
TEST(Shells, AnEdgeWithoutLengthLeadsToOnePlace) {
  for (const Release release : kWrittenReleases) {
    HostPart part(release);
    // The centre lies 2 below the plane and the radius is 2, so the pole touches the plane at the
    // origin. The second parameter is a length, and a quarter turn is 2 * pi / 2 = pi.
    const int sphere = part.New<CKvWSphericalSurface>()->CreateEntity({0, 0, -2}, kX, kY, kZ, 2, 0, pi, 0,
                                                                      pi / 2, false, nullptr);
    // On the plane the limits 0 and 0 make the edge a point, while on the sphere the parameter
    // runs on in the pole. The next line has the same two sides in the other order.
    const int pcurves[] = {part.Line(part.Plane(), {0, 0}, {9, 0}), part.Line(sphere, {0, pi}, {9, pi})};
    const int turned[] = {part.Line(sphere, {0, pi}, {9, pi}), part.Line(part.Plane(), {0, 0}, {9, 0})};
    const int point = part.New<CKvWEdgeCurve>()->CreateEntity(2, pcurves, {0, 0}, {0, 1}, 0, 0);
    const int pole = part.New<CKvWEdgeCurve>()->CreateEntity(2, turned, {0, 1}, {0, 0}, 0, 0);
    part.Solid(part.Shell(part.Faces(Box())));
    part.allowsSpareRecords = true;
    part.Read();
    const auto isWithin = [](double least, double greatest) {
      return ::testing::Optional(::testing::AllOf(::testing::Ge(least), ::testing::Le(greatest)));
    };
    // Any parameter of the sphere is the same place, so any value within the limits will do. The
    // other way round each parameter has to lead to the one point on the plane, at 0.
    EXPECT_THAT(part.DataOf<CurveLinkData>(point).MapParameter(0), isWithin(0, 1)) << release;
    for (const double parameter : {0.0, 0.5, 1.0})
      EXPECT_THAT(part.DataOf<CurveLinkData>(pole).MapParameter(parameter), isWithin(0, 0)) << release;
  }
}

// Rounding makes angles of 0 a little less.
TEST(Shells, SweepsMayMissTheirStartBelowZero) {
  const HostPart part;
  for (const auto& [start, isTaken] : {std::pair{-1e-16, true}, {-1e-8, false}}) {
    EXPECT_EQ(part.New<CKvWCylindricalSurface>()->CreateEntity(kXY, 1, start, 1, 0, 5, false, nullptr) > 0,
              isTaken);
    EXPECT_EQ(part.New<CKvWConicalSurface>()->CreateEntity({}, kX, kY, kZ, 1, 1, start, 1, 0, 5, false,
                                                           nullptr) > 0,
              isTaken);
  }
}

TEST(Shells, TheWalkEndsWhereThreeFacesMeetInAnEdge) {
  HostPart part;
  // The edge between points 2 and 4 belongs to the first, the second and the last face.
  const Polyhedron fins{{{0, 0, 0}, {5, 1, 0}, {1, 6, 2}, {7, 7, 7}, {2, 1, 9}},
                        {{2, 4, 1}, {2, 3, 4}, {3, 1, 4}, {4, 2, 0}}};
  const int shell = part.Shell(part.Faces(fins), false);
  // Either outcome will do. What counts is that the walk around the vertices comes to an end and
  // that the file can be read.
  ASSERT_TRUE(shell > 0 || shell == -5043);
  if (shell > 0) part.Sheet(shell);
  part.allowsSpareRecords = true;
  part.Read();
}

TEST(Shells, EdgesTakeThePointsOfTheirCurveWhereverTheyStand) {
  HostPart part;
  const int plane = part.Plane();
  const KvWLimit corners[] = {{0, 0}, {9, 0}, {0, 9}, {1, 1}, {1, 3}, {3, 1}};
  std::vector<int> lines, curves;
  // Closes both triangles: 2 goes on to 0 and 5 to 3.
  for (int i = 0; i < 6; ++i) lines.push_back(part.Line(plane, corners[i], corners[i / 3 * 3 + (i + 1) % 3]));
  for (const int& line : lines)
    curves.push_back(part.New<CKvWEdgeCurve>()->CreateEntity(1, &line, {0, 1}, {}, 0, 0));
  // All curves come before any point, and the far ends before the near ones. No point stands next
  // to its curve, so it has to be found by the curve it names.
  for (const int end : {1, 0}) {
    for (const int curve : curves) part.New<CKvWPOEC>()->CreateEntity(curve, KvWParamType(end));
  }
  const int outer = part.Loop({lines[0], lines[1], lines[2]}),
            hole = part.Loop({lines[3], lines[4], lines[5]}, false);
  const int sheet = part.Sheet(part.Shell({part.Face({outer, hole})}, false));
  EXPECT_EQ(part.New<CKvWPOEC>()->CreateEntity(curves[0], KvWParamType(0)), -1);

  part.Read();
  // The line that ends in this corner of the hole and the one that starts there must both have it.
  EXPECT_THAT(part.Ends(sheet), Contains(IsAt({1, 3, 0})).Times(2));
  // The set is sorted by number. The outer loop was made before the hole and is therefore the
  // first.
  const std::set<int> loops = part.Below(sheet)[record_type::kLoop];
  EXPECT_EQ(part.DataOf<LoopRecordStruct>(*loops.begin()).secondSign, 1);
  EXPECT_EQ(part.DataOf<LoopRecordStruct>(*loops.rbegin()).secondSign, -1);
}

TEST(Shells, AnEdgeOfASolidHasTwoFaces) {
  // Two tetrahedra that touch each other in an edge.
  const Polyhedron pair{
      {{0, 0, 0}, {9, 0, 0}, {0, 9, 0}, {0, 0, 9}, {0, -9, 0}, {0, 0, -9}},
      {{0, 2, 1}, {0, 1, 3}, {1, 2, 3}, {0, 3, 2}, {0, 1, 4}, {0, 5, 1}, {1, 5, 4}, {0, 4, 5}}};
  HostPart part;
  EXPECT_EQ(part.Shell(part.Faces(pair)), -5043);
  // The edge between points 0 and 1 has two faces of each tetrahedron, and these four are named.
  EXPECT_THAT(IsolatedFaces(part), ::testing::SizeIs(4));
  part.allowsSpareRecords = true;
  part.Read();
}

TEST(Shells, EachPieceStandsInABodyOnce) {
  HostPart part;
  const auto volumeOf = [&](std::vector<int> shells) {
    return part.New<CKvWVolume>()->CreateEntity(static_cast<int>(shells.size()), shells.data());
  };
  const auto lumpOf = [&](int volume) { return part.New<CKvWLump>()->CreateEntity(volume); };
  const auto solidOf = [&](std::vector<int> lumps) {
    return part.New<CKvWSolidBody>(HostPart::kPartBody)
        ->CreateEntity(static_cast<int>(lumps.size()), lumps.data(), nullptr, nullptr, false);
  };
  const std::vector<std::vector<int>> loops = part.Boundaries(Box());
  const int loop = part.Loop(loops[0]);
  EXPECT_EQ(part.Face({loop, loop}), -5046);

  const int shell = part.Shell(part.Faces(loops)), other = part.Shell(part.Faces(Box(20)));
  EXPECT_EQ(volumeOf({shell, shell}), -5040);
  EXPECT_EQ(part.New<CKvWSheetBody>()->CreateEntity(2, std::array{shell, shell}.data(), nullptr, nullptr),
            -5040);
  const int volume = volumeOf({shell}), lump = lumpOf(volume);
  EXPECT_EQ(solidOf({lump, lump}), -5041);
  // The two lumps have different numbers but the same volume below them, so comparing the numbers
  // alone would not find the repetition. The next line hides the shell one level deeper.
  EXPECT_EQ(solidOf({lump, lumpOf(volume)}), -5041) << "by way of two lumps";
  EXPECT_EQ(solidOf({lump, lumpOf(volumeOf({other, shell}))}), -5041) << "by way of two volumes";
  // Within one body a piece may stand once, but several bodies may share it: one shell serves in
  // all five.
  const std::vector<int> bodies{part.Sheet(shell), solidOf({lump}),
                                solidOf({lump, lumpOf(volumeOf({other}))}), part.Sheet(shell),
                                part.Solid(shell, nullptr, true)};
  part.allowsSpareRecords = true;
  part.Read();
  for (const int body : bodies) {
    const std::size_t count = body == bodies[2] ? 2 : 1;
    EXPECT_THAT(part.Cells(body), HasCells(6 * count, 12 * count, 8 * count));
  }
}

TEST(Shells, NumbersOnlyRise) {
  HostPart part;
  const std::vector<int> loop = part.Boundaries(Box()).front();
  int last = 0;
  // None of these faces goes into a shell. Their numbers are still used up, and a later loop must
  // get a greater one.
  for (int i = 0; i < 20; ++i) last = part.Face({part.Loop(loop)});
  part.EdgeCurve({part.Line(part.Plane(), {0, 0}, {1, 1})});
  EXPECT_GT(part.Loop(loop), last);
}

// Six of its pcurves have an edge curve with a line in space.
TEST(Shells, NoLoopTakesTheAxesOfAnAxisSystem) {
  HostPart part;
  part.New<CKvWAxisSystem>()->CreateEntity({}, kX, kY, kZ, nullptr, false);
  std::vector<int> pcurves;
  // The lines are collected first, because Loop may add entities and should not do so while
  // ForEach goes through them.
  part.inside->entities.ForEach([&](int id, const CCatV5Entity& entity) {
    if (entity.Type() == EntityType::kEdgeLine) pcurves.push_back(id);
  });
  EXPECT_EQ(pcurves.size(), 12U);
  EXPECT_EQ(std::ranges::count(pcurves, -1, [&](int pcurve) { return part.Loop({pcurve}); }), 6);
}

// Squares that touch nowhere: each has a face and four borders.
Polyhedron Tiles(int count) {
  Polyhedron tiles;
  for (int first = 0; first < 4 * count; first += 4) {
    // Each square starts 20 after the one before and is 10 wide, which leaves a gap of 10.
    const double x = 5 * first;
    tiles.points.insert(tiles.points.end(), {{x, 0, 0}, {x + 10, 0, 0}, {x + 10, 10, 0}, {x, 10, 0}});
    tiles.faces.push_back({first, first + 1, first + 2, first + 3});
  }
  return tiles;
}

TEST(Shells, EarlyReleasesCountTheFacesAndBordersOfASheetWithSixteenBits) {
  HostPart part(kR19);
  // Each square counts five times, with its face and four borders: 13,108 * 5 = 65,540, just above
  // the greatest 16-bit number of 65,535. Half of them make 32,770 and fit alone, but not twice in
  // one body.
  EXPECT_EQ(part.Shell(part.Faces(Tiles(13'108)), false), -11000);
  const int halves[] = {part.Shell(part.Faces(Tiles(6'554)), false),
                        part.Shell(part.Faces(Tiles(6'554)), false)};
  EXPECT_EQ(part.New<CKvWSheetBody>()->CreateEntity(2, halves, nullptr, nullptr), -11000);
  EXPECT_GT(part.Sheet(halves[0]), 0);
  EXPECT_GT(part.Sheet(halves[1]), 0);
  // Its 21,850 faces and 43,700 edges would make 65,550 and be refused if edges between two faces
  // were counted as well.
  EXPECT_GT(part.Sheet(part.Shell(part.Faces(Ring(437, 50)), false)), 0) << "its 43,700 edges are no borders";
}

}  // namespace
}  // namespace norvlumo::testing
