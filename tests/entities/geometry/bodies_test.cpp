// Where bodies stand in the part, and what becomes of their attributes and of those of their cells.
#include <limits>

#include "norvlumo/entities/bodies/body.h"
#include "norvlumo/entities/bodies/cell_references.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/reader/part/part_inside.h"
#include "tests/entities/geometry/geometry_fixture.h"
#include "tests/support/host_mesh.h"
#include "tests/support/made_annotations.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

// Looks the feature up in the member lists of the bodies and also expects its stored data to end
// with that body's feature number, so both records of ownership must agree. Returns 0 when no body
// lists it.
int OwnerOf(const HostPart& part, int id) {
  const int feature = static_cast<int>(part.inside->GetEntity(id)->SpecId());
  for (const auto& [number, body] : part.inside->bodies.All()) {
    if (std::ranges::count(body.members, feature) == 0) continue;
    EXPECT_THAT(part.FeatureOf(id).data.firstHex, ::testing::EndsWith(EncodeInteger(body.featureId) + "83"));
    return number;
  }
  return 0;
}

TEST(Bodies, InSessionModeEachSolidHasAPartBody) {
  HostPart part(kR32, Mode::kSession);
  const auto solid = [&](bool isVolume = false) {
    return part.Solid(part.Shell(part.Faces(Box())), "Same", isVolume);
  };
  // The expected numbers depend on the calls before them. Once body 1 is made current, a solid
  // goes into it; the next finds it taken and gets 4, and the volume after that gets 5, which then
  // is the current body.
  EXPECT_EQ(OwnerOf(part, solid()), 3);
  EXPECT_EQ(OwnerOf(part, solid(true)), 2);
  part.inside->SetCurrentBody(1);
  EXPECT_EQ(OwnerOf(part, solid()), 1);
  EXPECT_EQ(OwnerOf(part, solid()), 4);
  EXPECT_EQ(OwnerOf(part, solid(true)), 5);
  EXPECT_EQ(part.inside->currentBody, 5);
  part.Read();
  // All five solids were given the same name, and it has to come back unchanged five times.
  EXPECT_THAT(part.Names(), Contains("Same").Times(5));
}

// What is drawn first doesn't take the part body away from the solid, whose name and looks its host gave.
TEST(Bodies, ASolidFindsTheEmptyPartBodyBehindASetOfTheLibrary) {
  HostPart part(kR32, Mode::kSession);
  CCatV5Part& inside = *part.inside;
  const auto solid = [&](bool isVolume = false) {
    return OwnerOf(part, part.Solid(part.Shell(part.Faces(Box())), nullptr, isVolume));
  };
  const auto point = [&] { return OwnerOf(part, CKvWPoint3D().CreateEntity({}, nullptr)); };
  EXPECT_EQ(solid(), 3) << "its host chose a set";
  EXPECT_EQ(inside.SetCurrentBody(1), 0);
  // The point doesn't enter the part body that was made current but gets a set of its own, 4. That
  // leaves 1 empty for the solid that follows.
  EXPECT_EQ(point(), 4);
  EXPECT_EQ(solid(), 1);
  EXPECT_EQ(point(), 4) << "still current";
  EXPECT_EQ(solid(), 5) << "it is full";

  KvWBodyProp wheel;  // a part body
  KvWBodyProp hybrid;
  hybrid.bodyType = 1;
  // The new part body is 6, since five exist already. The point again gets a set, 7, in front of
  // it.
  EXPECT_EQ(inside.SetCurrentBody(inside.CreateCurrentBody(&wheel, 0)), 0);
  EXPECT_EQ(point(), 7);
  EXPECT_EQ(inside.SetCurrentBody(inside.CreateCurrentBody(&hybrid, 0)), 0);
  // A hybrid body takes the point itself, so no further set appears and a solid can join it in 8,
  // while a volume is put into 9.
  EXPECT_EQ(point(), 8);
  EXPECT_EQ(solid(true), 9);
  EXPECT_EQ(solid(), 8);
  // Returning to set 7 leads the solid to 6, the empty part body that was current when that set
  // was made. The link from a set to its part body thus outlives later changes of the current
  // body.
  EXPECT_EQ(inside.SetCurrentBody(7), 0);
  EXPECT_EQ(solid(), 6) << "each set has its own";
  part.Read();
}

TEST(Bodies, ThoseOfAPartThatWasNotAnnouncedAreASetAndAnEmptyPartBody) {
  const RunningSession session;
  const ScratchDirectory folder;
  ASSERT_EQ(session.Module().CreateV5File(folder.File("a.CATPart").c_str(), false), 1);
  // The cast to a reference throws if the work document is not a part, which ends the test at
  // once.
  const auto& part = dynamic_cast<CCatV5Part&>(WorkDocument());
  const ShapeHost host;
  const auto solid = [&](bool isVolume) {
    EXPECT_GT(host.Solid(host.Shell(host.Faces(Box())), nullptr, isVolume), 0);
  };
  // The volume comes first, then two solids, and each has to end up alone in one of the three
  // bodies.
  for (const bool isVolume : {true, false, false}) solid(isVolume);
  ASSERT_EQ(part.GetBodyCount(), 3);
  for (const int body : {1, 2, 3}) EXPECT_EQ(part.bodies.Find(body)->members.size(), 1U) << body;
}

// "CATBRepModeContainer", number by number.
std::vector<std::int32_t> ResultTableOf(WholeDocument& document) {
  const auto& containers = document.GetRecord().containers;
  const auto table = std::ranges::find(containers, "CATBRepModeContainer", &ContainerEntry::name);
  const std::vector<std::uint8_t> bytes = ReadContainerData(*table, document.GetRecord()).value();
  std::vector<std::int32_t> numbers;
  // Bytes at the end that don't fill a whole number of four are left out.
  for (std::size_t place = 0; place + 4 <= bytes.size(); place += 4)
    numbers.push_back(LoadNumber<std::int32_t>(&bytes[place], ByteOrder::kLittle));
  return numbers;
}

TEST(Bodies, TheResultOfAPartBodyIsItsLastSolid) {
  for (const Release release : kWrittenReleases) {
    HostPart part(release);
    part.Solid(part.Shell(part.Faces(Box(20))));
    // Two solids of different size go into the same body; only the number of the second is kept,
    // as that is the expected result.
    const std::uint32_t last = part.inside->GetEntity(part.Solid(part.Shell(part.Faces(Box(40)))))->SpecId();
    const int body = part.inside->GetBodyFeatureId(HostPart::kPartBody);

    WholeDocument& document = part.Read();
    const auto results = CKvSpecObject::GetReferencedObjects(
        CKvSpecBlock::FindObject(document.FindBlock("CATPrtCont"), static_cast<std::uint32_t>(body)),
        "ResultOUT");
    ASSERT_EQ(results.size(), 1U);
    EXPECT_EQ(CKvSpecObject::GetId(results[0]), last);

    // The part, which V5R10 leaves out, and its bodies; then the result of each.
    const std::vector<std::int32_t> table = ResultTableOf(document);
    // Where the first list begins depends on the release: at 3 before V5R14, at 4 before V5R18, at
    // 5 from then on. The body is the first entry in V5R10 and the second later, since the part
    // comes before it.
    const std::size_t first = release < kR14 ? 3 : release < kR18 ? 4 : 5, place = release < kR11 ? 1 : 2;
    EXPECT_EQ(table.at(first + place), body);
    // Each list starts with its length, so adding 1 and that length leads to the next list. With
    // first = 3 and three entries the next length is at 7, and for V5R10 the result is at 8.
    EXPECT_EQ(table.at(first + 1 + static_cast<std::size_t>(table[first]) + place),
              static_cast<std::int32_t>(last))
        << release;
  }
}

TEST(Bodies, V5R10ListsThemWithoutThePartAndOnlyWhatStandsInSets) {
  HostPart part(kR10, Mode::kSession);
  const CCatV5Part& inside = *part.inside;
  const auto feature = [&](int id) { return static_cast<int>(inside.GetEntity(id)->SpecId()); };
  // The point is made before the solid, and the lists expected below place it in the second body
  // and the solid in the third.
  const int point = feature(CKvWPoint3D().CreateEntity({}, nullptr)),
            solid = feature(part.Solid(part.Shell(part.Faces(Box()))));
  using List = std::vector<std::int32_t>;
  const List bodies = {inside.GetBodyFeatureId(1), inside.GetBodyFeatureId(2), inside.GetBodyFeatureId(3)};

  WholeDocument& document = part.Read();
  List changes;
  // The stamps are read back from the written document rather than predicted, and in the same
  // order as the bodies, because the table lists them so.
  for (const int body : bodies) {
    changes.push_back(static_cast<int>(
        CKvSpecBlock::FindObject(document.FindBlock("CATPrtCont"), static_cast<std::uint32_t>(body))
            ->GetUpdateStamp()));
  }
  const int set = bodies[1];
  List expected = {2, 0, 2};
  // Each list is preceded by its length, so one of three takes four numbers. A body without an
  // entry holds its place with -1. With the three numbers at the front the table has 3 + 5 * 4 + 2
  // * 2 = 27 numbers, and the whole of it is compared.
  for (const List& list :
       {bodies, {-1, -1, solid}, {-1, -1, -1}, {-1, kPartRoot, -1}, changes, {point}, {set}}) {
    expected.push_back(static_cast<int>(list.size()));
    expected.insert(expected.end(), list.begin(), list.end());
  }
  EXPECT_EQ(ResultTableOf(document), expected);
}

TEST(Bodies, AVolumeInAPartBodyGetsASetAndDropsTheAttributesOfItsFaces) {
  HostPart part;
  const CellHooks hooks{.onFace = [](CKvWFace& face, int position) {
    face.SetColor({1, 2, 3});
    EXPECT_EQ(face.SetPublication(std::to_string(position).c_str()), 0);
  }};
  // The volume was meant for the part body but lands in 3. The hooks gave each face a colour and a
  // name from "0" to "5", and all of these must be gone afterwards.
  EXPECT_EQ(OwnerOf(part, part.Solid(part.Shell(part.Faces(Box(), hooks)), nullptr, true)), 3);
  part.Solid(part.Shell(part.Faces(Box())));
  EXPECT_TRUE(part.inside->entityLiterals.empty());
  EXPECT_TRUE(part.inside->publications.empty());
  // The hook itself expects 0 for each name, so this call fails if one of them is still reserved.
  part.Faces(Box(), hooks);  // the names are free again
}

// Each shows how the faces look. All else that was said of them goes to the first that is no volume.
TEST(Bodies, ShareTheirShells) {
  std::array<char, 3> order{'s', 't', 'v'};  // a solid, its skin as a sheet, a volume
  // The letters start out sorted, so next_permutation goes through all six orders before it
  // reports the wrap to the first one. Starting from another order would skip some.
  do {
    for (const bool isNameTaken : {false, true}) {
      HostPart part;
      const int set = part.SelectionSet();
      const auto say = [&](auto& cell, const std::string& name) {
        EXPECT_EQ(cell.SetPublication(name.c_str()), 0);
        EXPECT_EQ(cell.AddToSelectionSet(set), 0);
        KvWDrwText text = MakeText();
        EXPECT_GT(cell.SetAnnotation(&text), 0);
      };
      // Face 0 gets a colour, a name, a set and a note, face 1 only a transparency, and one edge
      // all but a colour. This separates looks, which several bodies may show, from what may
      // belong to one body only.
      const CellHooks hooks{.onFace =
                                [&](CKvWFace& face, int position) {
                                  EXPECT_EQ(position == 1 ? face.SetTransparency(9) : 0, 0);
                                  if (position != 0) return;
                                  EXPECT_EQ(face.SetColor({1, 2, 3}), 0);
                                  say(face, "Face");
                                },
                            .onEdge =
                                [&](CKvWEdgeCurve& edge, int from, int to) {
                                  if (from == 0 && to == 1) say(edge, "Edge");
                                }};
      // The shell and its lump are made once, before the loop, so all three bodies are built on
      // the same cells.
      const int shell = part.Shell(part.Faces(Box(), hooks)), lump = part.Lump({shell});
      std::map<char, int> bodies;
      for (const char kind : order) {
        bodies[kind] = kind == 't' ? part.Sheet(shell)
                                   : part.New<CKvWSolidBody>(HostPart::kPartBody)
                                         ->CreateEntity(1, &lump, nullptr, nullptr, kind == 'v');
        if (kind != 'v') continue;
        // Once the volume exists, neither name is merely reserved: either a body before it has
        // published them, or they were given up and can be taken.
        EXPECT_FALSE(part.inside->IsReservedName("Face") || part.inside->IsReservedName("Edge"));
        const auto point = part.New<CKvWPoint3D>();
        point->CreateEntity({}, nullptr);
        if (isNameTaken) {
          // If the volume came first, no body has published "Edge" yet and the point gets it. In
          // the other orders it already belongs to a body, and the point is refused.
          EXPECT_EQ(point->SetPublication("Edge"), order[0] == 'v' ? 0 : -8201);
        }
      }
      // The comparison serves as an index: 1 if a volume leads, otherwise 0. For "vst" this gives
      // s, for "tvs" it gives t.
      const int first = order[order[0] == 'v'];
      const auto feature = [&](int body) { return static_cast<int>(part.inside->GetEntity(body)->SpecId()); };
      std::map<std::string, int> published;
      for (const ElementReference& cell : part.inside->publications) published[cell.name] = cell.featureId;
      EXPECT_EQ(published.size(), 2U);
      EXPECT_EQ(published["Face"], feature(bodies[first]));
      // The first body goes without "Edge" in one case only, when a volume led and the point took
      // the name meanwhile. The number of publications stays 2 even then.
      EXPECT_EQ(published["Edge"] == feature(bodies[first]), !isNameTaken || order[0] != 'v');
      for (const auto& [kind, body] : bodies) {
        EXPECT_EQ(part.inside->entityLiterals.count(feature(body)), kind == 'v' ? 0U : 2U) << order.data();
        // The face and the edge make two members, both of the first body that is no volume. The
        // point's taking the name doesn't change this, since membership needs no name.
        EXPECT_EQ(std::ranges::count(part.inside->selectionSetMembers, feature(body),
                                     [](const auto& member) { return member.second.featureId; }),
                  kind == first ? 2 : 0);
      }
      part.Read();
      for (const auto& [kind, body] : bodies) EXPECT_THAT(part.Cells(body), HasCells(6, 12, 8));
    }
  } while (std::ranges::next_permutation(order).found);
}

// Kernels begin with one that holds nothing, and widen it.
TEST(Bodies, FindTheirBoxWhereTheirHostsIsVoid) {
  HostPart part;
  // Each call builds a new shell, so a sheet refused earlier has no bearing on the next one.
  const auto sheet = [&](const KvWBoundingBox* box) {
    const int shell = part.Shell(part.Faces(Box()), false);
    return part.New<CKvWSheetBody>()->CreateEntity(1, &shell, box, nullptr);
  };
  const auto boxOf = [&](int body) {
    return dynamic_cast<const BodyEntity*>(part.inside->GetEntity(body))->Box();
  };
  const auto known = boxOf(sheet(nullptr));
  for (const double greatest : {double{std::numeric_limits<float>::max()}, std::numeric_limits<double>::max(),
                                std::numeric_limits<double>::infinity()}) {
    // The lower corner lies above the upper one on all three axes, which marks the box as void.
    // The sheet then has to find the same box as when none was given.
    KvWBoundingBox box{{greatest, greatest, greatest}, {-greatest, -greatest, -greatest}};
    const int found = sheet(&box);
    ASSERT_GT(found, 0) << greatest;
    EXPECT_EQ(boxOf(found), known) << greatest;
  }
  constexpr double kEndless = std::numeric_limits<double>::infinity();
  // A box reversed on the z axis alone, or endless in all directions, doesn't count as void, and
  // the sheet is refused.
  for (KvWBoundingBox box : {KvWBoundingBox{{0, 0, kEndless}, {1, 1, -kEndless}},
                             {{-kEndless, -kEndless, -kEndless}, {kEndless, kEndless, kEndless}}})
    EXPECT_EQ(sheet(&box), -1);
  // The two refused sheets leave shells that belong to no body. The allowance has to be set before
  // Read.
  part.allowsSpareRecords = true;
  part.Read();
}

TEST(Bodies, EachTakesTheCellsOfItsOwnShellsAndNumbersThemThrough) {
  HostPart part;
  const int set = part.SelectionSet();
  const auto shell = [&](const std::string& name, bool isSolid) {
    const CellHooks hooks{.onFace =
                              [&](CKvWFace& face, int position) {
                                if (position == 1) face.SetPublication((name + " face").c_str());
                              },
                          .onEdge =
                              [&](CKvWEdgeCurve& edge, int from, int to) {
                                if (from != 0 || to != 1) return;
                                edge.SetPublication((name + " edge").c_str());
                                edge.AddToSelectionSet(set);
                              }};
    return part.Shell(part.Faces(Box(), hooks), isSolid);
  };
  // The skin is made first, but its sheet comes after the solid. The order of publications below
  // follows the bodies and not the shells.
  const int skin = shell("skin", false), first = shell("first", true), second = shell("second", true);
  const auto point = part.New<CKvWPoint3D>();
  point->CreateEntity({}, nullptr);
  // A name given to a cell is already reserved while no body holds that cell yet.
  EXPECT_EQ(point->SetPublication("skin edge"), -8201);

  const int lumps[] = {part.Lump({first}), part.Lump({second})};
  const int solid = part.New<CKvWSolidBody>(1)->CreateEntity(2, lumps, nullptr, nullptr, false);
  const int sheet = part.Sheet(skin);
  std::vector<std::tuple<std::string, bool, int, int>> published;
  for (const ElementReference& cell : part.inside->publications) {
    published.emplace_back(cell.name,
                           cell.featureId == static_cast<int>(part.inside->GetEntity(solid)->SpecId()),
                           cell.firstLabel, cell.secondLabel);
  }
  using ::testing::FieldsAre;
  // The second shell continues the numbers of the first, which has six faces: label 2 becomes 8,
  // and the edge between 1 and 3 becomes 7 and 9. The sheet is a body of its own and starts over
  // at 2.
  EXPECT_THAT(published,
              ElementsAre(FieldsAre("first face", true, 2, 0), FieldsAre("second face", true, 8, 0),
                          FieldsAre("first edge", true, 1, 3), FieldsAre("second edge", true, 7, 9),
                          FieldsAre("skin face", false, 2, 0), FieldsAre("skin edge", false, 1, 3)));
  // One edge from each of the three shells.
  EXPECT_EQ(part.inside->selectionSetMembers.size(), 3U);
  part.Read();
  EXPECT_THAT(part.Cells(solid), HasCells(12, 24, 16));
  EXPECT_THAT(part.Cells(sheet), HasCells(6, 12, 8));
}

TEST(Bodies, AttributesGoToTheElementMadeLast) {
  HostPart part;
  const int set = part.SelectionSet();
  const auto face = part.New<CKvWFace>();
  const auto edge = part.New<CKvWEdgeCurve>();
  const std::vector<int> loop = part.Boundaries(Box()).front();
  // No face has been made yet, so there is nothing the colour could go to. The edge handle is
  // refused likewise, with a code of its own.
  EXPECT_EQ(face->SetColor({1, 2, 3}), -5081);
  EXPECT_EQ(edge->AddToSelectionSet(set), -5082);
  const int number = part.Face({part.Loop(loop)});
  part.StartJournal();
  // Elements in braces are evaluated from left to right, so the results depend on the calls before
  // them. After set + 1 was refused, the face is refused for set as well, while the edge is
  // accepted. A taken name is noticed before the face's own publication, so a second "A" gives
  // -8201 and "B" gives -8203.
  EXPECT_THAT(
      (std::array{face->SetColor({256, 0, 0}), face->SetTransparency(-1), face->SetColor({1, 2, 3}),
                  face->SetColor({4, 5, 6}), face->AddToSelectionSet(set + 1), edge->AddToSelectionSet(set),
                  face->AddToSelectionSet(set), face->SetPublication(""), face->SetPublication("A"),
                  face->SetPublication("A"), face->SetPublication("B"), face->SetTransparency(55)}),
      ElementsAre(-5008, -8000, 0, 0, -8102, 0, -8102, -8201, 0, -8201, -8203, 0));
  EXPECT_THAT(part.Journal(), HasSubstr("\"CKvWFaceCOLOR\">\n<EID>" + std::to_string(number) + "</EID>"));
  const int sheet = part.Sheet(part.Shell({number}, false));
  // The looks are stored on the object after the sheet. Both colours were answered with 0, but the
  // first one, 010203, is what remains. The last byte, C8, is 200, which is 255 - 55.
  EXPECT_EQ(part.inside->specStreams.main.At(static_cast<int>(part.inside->GetEntity(sheet)->SpecId()) + 1)
                .FindValue("VPMesh")
                ->value,
            "8EEC8403010203C8");
}

TEST(Bodies, AColourThatMeetsAnEdgeCurveGivesNoListOfFeatures) {
  HostPart part;
  // A face handle made inside an edge hook sets a colour while the edges are still being built. It
  // is answered with 0, but must not lead to a "_FtrList" on the solid.
  const CellHooks hooks{.onEdge = [&](CKvWEdgeCurve&, int, int) {
    EXPECT_EQ(part.New<CKvWFace>()->SetColor({1, 2, 3}), 0);
  }};
  const int solid = part.Solid(part.Shell(part.Faces(Box(), hooks)));
  EXPECT_EQ(
      std::ranges::count(part.FeatureOf(solid).object.attributes, "_FtrList", &SpecAttributeRecord::name), 0);
}

TEST(Bodies, LooksOfASolid) {
  for (const Release release : {kR10, kR32}) {
    HostPart part(release);
    const int lump = part.Lump({part.Shell(part.Faces(Box()))});
    const auto handle = part.New<CKvWSolidBody>(1);
    const int solid = handle->CreateEntity(1, &lump, nullptr, nullptr, false);
    CKvWBody& body = *handle;
    // The refused 256 leaves the transparency open, so 55 is accepted; after that even a valid 1
    // is refused. The calls run in the order written.
    EXPECT_THAT(
        (std::array{handle->SetTransparency(256), handle->SetTransparency(55), handle->SetTransparency(1),
                    body.SetColor({10, 20, 30}), body.SetLayer(300, nullptr), body.SetVisualData(nullptr)}),
        ElementsAre(-8000, 0, -8001, 0, 0, -1));
    EXPECT_EQ(part.Value(solid, "VPMesh"), "8EEC84030A141EC8");
    // A solid in a part body doesn't bear the layer itself; the value is found on object 9.
    EXPECT_EQ(part.Value(solid, "VPGlobal"), "none");
    EXPECT_EQ(part.inside->specStreams.main.At(9).FindValue("VPGlobal")->value, "8EEA84442C00");
  }
}

TEST(Bodies, SolidsInASetBearTheirOwnLooks) {
  for (const Release release : {kR10, kR32}) {
    HostPart part(release);
    // All three solids go into one set, each with a layer of its own. The solid is hidden first,
    // and setting the layer afterwards must keep it hidden.
    for (const auto& [isVolume, layer, hidden, hiddenOnLayer] :
         {std::tuple{true, 5, release == kR10 ? "8EE9840900" : "8EEA84CDFF00", "8EEA840D0500"},
          {true, 6, release == kR10 ? "8EE9840900" : "8EEA84CDFF00", "8EEA840D0600"},
          {false, 300, "8EE9840900", "8EEA844D2C00"}}) {
      const int lump = part.Lump({part.Shell(part.Faces(Box()))});
      const auto handle = part.New<CKvWSolidBody>(HostPart::kSet);
      const int solid = handle->CreateEntity(1, &lump, nullptr, nullptr, isVolume);
      CKvWBody& body = *handle;
      EXPECT_EQ(body.SetVisibility(KvW_HIDE), 0);
      EXPECT_EQ(part.Value(solid, "VPGlobal"), hidden);
      EXPECT_EQ(body.SetLayer(layer, nullptr), 0);
      EXPECT_EQ(part.Value(solid, "VPGlobal"), hiddenOnLayer);
    }
    // Hiding the solids and moving them to other layers must leave the value of the set itself
    // alone.
    const int set = part.inside->GetBodyFeatureId(HostPart::kSet);
    EXPECT_EQ(part.inside->specStreams.main.At(set).FindValue("VPGlobal")->value, "8EEA84C4FF00");
  }
}

// Each body and solid, as it is stored: shown or hidden. Solids follow after others were hidden.
TEST(Bodies, ABodyHidesWhenAllItsSolidsDo) {
  struct Case {
    BodyKind kind;
    std::string_view solids, stored;  // the body first
  };
  // In a part body the body hides only if all its solids do; otherwise a hidden first solid is
  // stored as shown, so "hhs" becomes "sshs". A hybrid body stays shown, and each of its solids
  // keeps its own state.
  for (const auto& [kind, solids, stored] : {
           Case{BodyKind::kPartBody, "h", "hs"},
           Case{BodyKind::kPartBody, "hh", "hss"},
           Case{BodyKind::kPartBody, "sh", "ssh"},
           Case{BodyKind::kPartBody, "hs", "sss"},  // readers take the state of the first for that of all
           Case{BodyKind::kPartBody, "hhs", "sshs"},
           Case{BodyKind::kHybridBody, "hs", "shs"},
           Case{BodyKind::kHybridBody, "hh", "shh"},
       }) {
    for (const Release release : {kR19, kR32}) {
      SCOPED_TRACE(std::string(solids) + " " + std::to_string(Number(release)));
      HostPart part(release, Mode::kInterface, true);
      if (kind == BodyKind::kHybridBody) part.inside->CreateHybridBody({}, 0, 0);
      // The hybrid body was created last, so the number of bodies is also its number.
      const int body = kind == BodyKind::kHybridBody ? part.inside->GetBodyCount() : HostPart::kPartBody;
      std::vector<int> features{part.inside->GetBodyFeatureId(body)};
      // Holds what was asked for, not what is stored: for "hs" in a part body the first solid is
      // stored as shown but still must not appear in the picture.
      std::set<std::uint32_t> shown;
      for (const char state : solids) {
        const std::vector<int> faces = part.Faces(Box());
        const int lump = part.Lump({part.Shell(faces)});
        const auto handle = part.New<CKvWSolidBody>(body);
        const int id = handle->CreateEntity(1, &lump, nullptr, nullptr, false);
        features.push_back(static_cast<int>(part.inside->GetEntity(id)->SpecId()));
        HostMesh mesh(8);
        // One mesh face for each face of the box, tied to it by FaceID.
        for (std::size_t i = 0; i < faces.size(); ++i)
          mesh.AddFace({}, {}, {Box().faces[i]}).FaceID = faces[i];
        EXPECT_EQ(handle->SetVisualData(mesh.Body()), 0);
        const bool isHidden = state == 'h';
        EXPECT_EQ(static_cast<CKvWBody&>(*handle).SetVisibility(isHidden ? KvW_HIDE : KvW_SHOW), 0);
        if (!isHidden) shown.insert(static_cast<std::uint32_t>(id));
      }

      WholeDocument& document = part.Read();
      std::string found;
      for (const int feature : features) {
        const auto* object =
            CKvSpecBlock::FindObject(document.GetPartBlock(), static_cast<std::uint32_t>(feature));
        found += CKvSpecObject::IsShown(object) ? 's' : 'h';
      }
      EXPECT_EQ(found, stored);

      const auto& containers = document.GetRecord().containers;
      const auto list =
          std::ranges::find(containers, part_containers::kSeeBody.Name(), &ContainerEntry::name);
      const std::vector<std::uint8_t> bytes = ReadContainerData(*list, document.GetRecord()).value();
      // Three planes are counted along with the visible solids, so "hhs" gives 3 + 1 = 4.
      EXPECT_EQ(LoadNumber<std::uint32_t>(bytes.data(), ByteOrder::kLittle), 3 + shown.size()) << "planes";
      std::set<std::uint32_t> inPicture;
      // GetBody returns null past the last body, which ends the loop. Bodies with a single face
      // are passed over, while a box has six.
      for (int i = 0; const CKvBodyTess* solid = document.GetCgr()->GetBody(i); ++i) {
        if (solid->GetFaceCount() > 1) inPicture.insert(solid->GetId());
      }
      EXPECT_EQ(inPicture, shown);
    }
  }
}

TEST(Bodies, ReferencesToCellsAreWhatTheReaderParses) {
  for (const Release release : {kR10, kR13, kR14, kR17, kR18, kR19, kR21, kR23, kR32}) {
    SCOPED_TRACE(release);
    HostPart part(release);
    const int body =
        static_cast<int>(part.inside->GetEntity(part.Solid(part.Shell(part.Faces(Box()))))->SpecId());
    const int face = AddAnnotatedFace(*part.inside, body, true, 12);
    // The location stands two objects after the face. Before V5R14 it is a list, later the text of
    // its first attribute.
    const SpecObjectRecord& location = part.inside->specStreams.main.At(face + 2).object;
    if (release < kR14) {
      EXPECT_EQ(location.list->location, "8783818181B2B3DD0081838B87848484848484988284818881");
    } else {
      EXPECT_EQ(location.attributes[0].value, "8881" + BytesToHex("2(E,12)") + "FE");
    }
    // The numbers show how many objects each reference takes: three for the face, then six for the
    // inner edge, so the border starts at face + 9.
    EXPECT_EQ(AddAnnotatedInnerEdge(*part.inside, body, {1, 3}), face + 3);
    EXPECT_EQ(AddAnnotatedBorder(*part.inside, body, 7), face + 9);
    // A point made after the references has to be found again, which shows that the reader gets
    // past them.
    part.New<CKvWPoint3D>()->CreateEntity({}, "After");
    part.Read();
    EXPECT_THAT(part.Names(), Contains("After"));
  }
}

}  // namespace
}  // namespace norvlumo::testing
