// Trees, names, places and looks come back, in each form of the structure stream.
#include <filesystem>

#include "norvlumo/reader/core/base/text_helpers.h"
#include "tests/product/written_product.h"

namespace norvlumo::testing {
namespace {

using Assemblies = WrittenProduct;

// Add returns the number of the new component, counted from 1 in the order of the calls, and that
// number serves as the parent of later ones. Without a parent, or with 0, a component lies
// directly in the product. Neutral files such as the frame and the arm can hold further
// components.
TEST_P(Assemblies, AllKindsOfFileAtAllLevels) {
  const std::string pair = WritePair();
  const std::string nut = WritePart("Nut");
  const auto product = OpenWithEverything(WriteProduct("All", [&](CKvWCATProduct& all) {
    // A name of more than 255 characters must come back uncut.
    EXPECT_EQ(all.SetComponentInstanceName(Add(all, nut, 10), std::string(300, 'n').c_str()), 0);
    const int frame = Add(all, WriteNeutralFile("Frame.cgr"), 20);
    const int arm = Add(all, WriteNeutralFile("Arm.IGS"), 30, frame);
    EXPECT_EQ(all.SetComponentColor(Add(all, nut, 40, arm), {200, 0, 0}), 0);
    EXPECT_EQ(all.SetComponentVisibility(Add(all, WriteNeutralFile("Hand.stp"), 50, arm), KvW_HIDE), 0);
    Add(all, pair, 60, arm);
    Add(all, pair, 70);
    Add(all, WriteNeutralFile("Old.model"), 80, frame);
  }));
  ASSERT_NE(product, nullptr);
  // An outline gives name@place, then - for hidden, #red, ~transparency, /line type and
  // |thickness, and the children in parentheses. Default names count the placements of a file in
  // the whole product, not among siblings: the nut in the arm is Nut.2, although the first nut has
  // another name and lies elsewhere.
  EXPECT_EQ(Outline(*product),
            std::string(300, 'n') +
                "@10 Frame_cgr.1@20(Arm_igs.1@30(Nut.2@40#200 Hand_stp.1@50- Pair.1@60(Bolt.1@1 Bolt.2@2)) "
                "Old_mdl.1@80) Pair.2@70(Bolt.1@1 Bolt.2@2)");
  EXPECT_EQ(product->GetChild(0)->GetPosition(), TurnedPlacement(10));
  EXPECT_EQ(product->GetChild(0)->GetDocumentKind(), CKvProduct::kPartDocument);
  // The frame comes back as a component rather than a part document, and its file hangs on it as a
  // representation.
  EXPECT_EQ(product->GetChild(1)->GetDocumentKind(), CKvProduct::kComponent);
  bool isDefault = false;
  const char* name = nullptr;
  EXPECT_THAT(product->GetChild(1)->GetRepresentation(0, isDefault, name), ::testing::EndsWith("Frame.cgr"));
  EXPECT_STREQ(name, "Shape 1");
}

// Some standard parts are made so.
TEST_P(Assemblies, APartWithoutAShapeHasABagWithoutOne) {
  const std::string bare = WritePart("Bare"), nut = WritePart("Nut");
  std::string bytes = ReadWholeFile(bare);
  // The new word is as long as the old one, so nothing in the file moves. The search needn't step
  // forward, because the replaced text no longer matches.
  for (std::size_t at = 0; (at = bytes.find("_Reps", at)) != std::string::npos;)
    bytes.replace(at, 5, "_None");
  WriteWholeFile(bare, bytes);
  const std::string path = WriteProduct("Top", [&](CKvWCATProduct& top) {
    const int frame = Add(top, WriteNeutralFile("Frame.cgr"), 1);
    for (const std::string& part : {bare, nut, bare}) Add(top, part, 2, frame);
    AddScene(top, Add(top, bare, 3));
  });
  EXPECT_EQ(Outline(*OpenWithEverything(path)), "Frame_cgr.1@1(Bare.1@2 Nut.1@2 Bare.2@2) Bare.3@3");
  const WholeDocument document(path);
  const CKvSpecBlock* block = document.FindBlock("CATProdCont");
  // The three bare placements and the scene must add nothing to this count; more than 3 would mean
  // that a shape had been made up for a part without one.
  int shapes = 0;
  for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i)
    shapes += EqualTexts(CKvSpecObject::GetName(CKvSpecBlock::GetObject(block, i)), "Shape 1");
  EXPECT_EQ(shapes, 3) << "those of the frame, its instance and the nut";
}

TEST_P(Assemblies, SiblingsHaveNamesOfTheirOwn) {
  const std::string nut = WritePart("Nut");
  const auto product = OpenWithEverything(WriteProduct("Names", [&](CKvWCATProduct& names) {
    const int frame = Add(names, WriteNeutralFile("Frame.cgr"), 0);
    Add(names, nut, 0);
    for (const char* name : {"Nut.1", "Rib", "Rib_2", "Rib"})
      EXPECT_EQ(names.SetComponentInstanceName(Add(names, nut, 0), name), 0);
    EXPECT_EQ(names.SetComponentInstanceName(Add(names, nut, 0, frame), "Rib"), 0);
  }));
  // A name from the host wins over a default one, even if it is set later: the plain nut would be
  // Nut.1, but the next one is given that name, so the plain one becomes Nut.1_2. The second Rib
  // finds Rib_2 taken and becomes Rib_3. Within the frame Rib is still free and stays.
  EXPECT_EQ(Outline(*product), "Frame_cgr.1@0(Rib@0) Nut.1_2@0 Nut.1@0 Rib@0 Rib_2@0 Rib_3@0");
}

// Programs tell products by their part numbers. A file that is placed again is the same product, unless its
// host or its children set it apart.
TEST_P(Assemblies, NeutralFilesHaveOnePartNumberForEachProduct) {
  const std::string nut = WritePart("Nut"), frame = WriteNeutralFile("Frame.cgr");
  std::filesystem::create_directory(folder_.File("other"));
  KvWFileProperties revised, numbered;
  revised.revision = CopyText("B");
  numbered.partNumber = CopyText("Frame_cgr.2");
  const std::string path = WriteProduct("Frames", [&](CKvWCATProduct& frames) {
    // The inner call runs first, so the frame is component 1 and the nut is 2. The frames at 3 and
    // 4 then have the same numbers as their places, and the scene at the end takes the latter.
    Add(frames, nut, 2, Add(frames, frame, 1));
    for (const int x : {3, 4}) Add(frames, frame, x);
    for (const int x : {5, 6}) EXPECT_EQ(frames.SetComponentProductProp(Add(frames, frame, x), &revised), 0);
    EXPECT_EQ(frames.SetComponentProductProp(Add(frames, frame, 7), &numbered), 0);
    Add(frames, WriteNeutralFile("other/Frame.cgr"), 8);
    const NORVLUMOExtension::SPECAttributeType attribute{.name = "_VKL_PDM_A", .integer = 1};
    EXPECT_EQ(NORVLUMOExtension::AddInstanceSpecAttribute(Add(frames, frame, 9), &attribute, &frames), 0);
    AddScene(frames, 4);
  });
  const auto product = OpenWithEverything(path);
  EXPECT_EQ(Outline(*product),
            "Frame_cgr.1@1(Nut.1@2) Frame_cgr.2@3 Frame_cgr.3@4 Frame_cgr.4@5 Frame_cgr.5@6 Frame_cgr.6@7 "
            "Frame_cgr.7@8 Frame_cgr.8@9");
  std::string numbers;
  for (std::int32_t i = 0; i < product->GetChildCount(); ++i) {
    const auto child = product->GetChild(i);
    numbers +=
        child->GetPartNumber() + std::string(child->GetPartProductInfo()->GetRevision().value_or("")) + " ";
    bool isDefault = false;
    const char* name = nullptr;
    EXPECT_THAT(child->GetRepresentation(0, isDefault, name),
                ::testing::EndsWith(i == 6 ? "other/Frame.cgr" : "Frame.cgr"));
  }
  // The placements at 3 and 4 share Frame_cgr.3, and the two with revision B share Frame_cgr.4.
  // The one with a child, the file from the other folder and the one with an attribute each have a
  // number of their own. Frame_cgr.2 was chosen by the host, so no other product gets it.
  EXPECT_EQ(
      numbers,
      "Frame_cgr Frame_cgr.3 Frame_cgr.3 Frame_cgr.4B Frame_cgr.4B Frame_cgr.2 Frame_cgr.1 Frame_cgr.5 ");

  const WholeDocument document(path);
  const CKvSpecBlock* block = document.FindBlock("CATProdCont");
  for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i) {
    const CKvSpecObject* object = CKvSpecBlock::GetObject(block, i);
    // The number expected here is that of the last placement alone, so the attribute can't have
    // landed on a product that other placements share.
    if (CKvSpecObject::FindAttribute(object, "_VKL_PDM_A") == nullptr) continue;
    EXPECT_EQ(CKvSpecObject::FindString(object, "_PartNumber"), "Frame_cgr.5");
  }
}

TEST_P(Assemblies, APlacedSubComponentMovesAlone) {
  const std::string pair = WritePair();
  const std::string pairs = WriteProduct("Pairs", [&](CKvWCATProduct& product) {
    Add(product, pair, 10);
    Add(product, pair, 20);
  });
  for (const bool isNested : {false, true}) {
    const std::string path = WriteProduct("Top", [&](CKvWCATProduct& top) {
      const int parent = isNested ? Add(top, WriteNeutralFile("Frame.cgr"), 0) : 0;
      // The numbers of sub-components count through the tree of the placed product, parents before
      // their children: 1 is the first pair, 2 and 3 are its bolts, 4 is the second pair, 5 and 6
      // are its bolts. Both placements use the same numbers, yet a change applies to one of them
      // only.
      const int first = Add(top, pairs, 100, parent);
      const int second = Add(top, pairs, 200, parent);
      const KvWTransform moved = Turned(7), before = Turned(8);
      // The place is set twice and the later call counts, so 8 doesn't appear in the outline.
      EXPECT_EQ(top.SetSubCompTransformationMatrix(first, 3, &before), 0);
      EXPECT_EQ(top.SetSubCompTransformationMatrix(first, 3, &moved), 0);
      EXPECT_EQ(top.SetSubCompTransformationMatrix(first, 5, &moved), 0);
      EXPECT_EQ(top.SetSubCompTransformationMatrix(second, 4, &moved), 0);
      EXPECT_EQ(top.SetSubCompColor(second, 2, {9, 9, 9}), 0);
      EXPECT_EQ(top.SetSubCompVisibility(second, 6, KvW_HIDE), 0);
    });
    const auto product = OpenWithEverything(path);
    ASSERT_NE(product, nullptr);
    EXPECT_EQ(Outline(isNested ? *product->GetChild(0) : *product),
              "Pairs.1@100(Pair.1@10(Bolt.1@1 Bolt.2@7) Pair.2@20(Bolt.1@7 Bolt.2@2)) "
              "Pairs.2@200(Pair.1@10(Bolt.1@1#9 Bolt.2@2) Pair.2@7(Bolt.1@1 Bolt.2@2-))");

    const WholeDocument document(path);
    const CKvSpecBlock* block = document.FindBlock("CATProdCont");
    for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i) {
      // This is asked of every object in the block, not just of the moved ones: before kR14 each
      // must have the property, from then on none.
      EXPECT_EQ(CKvSpecObject::HasProperty(CKvSpecBlock::GetObject(block, i), "CreationDate"),
                GetParam() < kR14);
    }
  }
}

// The host works in another folder than those who open the product.
TEST_P(Assemblies, AComponentIsFoundFromEveryFolder) {
  std::filesystem::create_directory(folder_.File("parts"));
  WritePart("parts/Bolt");
  const std::string pair = WriteProduct("Pair", [&](CKvWCATProduct& product) {
    // The bare file name leads to the bolt only from within this folder. The stored link must not
    // depend on that, as the survey runs with the product's own path.
    const WorkingDirectory parts(folder_.File("parts"));
    Add(product, "Bolt.CATPart", 1);
  });
  EXPECT_EQ(SurveyDocument(pair)["missingLinks"].Print(), "0");
}

// The places of the bolts are told by the innermost product alone, which is no longer where it was linked.
TEST_P(Assemblies, ASceneKeepsThePlacesInProductsThatWereMoved) {
  const std::string pair = WritePair();
  WriteProduct("Pairs", [&](CKvWCATProduct& product) { Add(product, pair, 10); });
  std::filesystem::create_directory(folder_.File("moved"));
  // All three files move together after the links were written, so the paths that the pairs were
  // linked with lead nowhere. The files now lie side by side instead.
  for (const std::string name : {"Bolt.CATPart", "Pair.CATProduct", "Pairs.CATProduct"}) {
    std::filesystem::rename(folder_.File(name), folder_.File("moved/" + name));
  }
  const auto product = OpenWithEverything(WriteProduct("Top", [&](CKvWCATProduct& top) {
    AddScene(top, Add(top, folder_.File("moved/Pairs.CATProduct"), 0));
  }));
  // Each entry is a level and a place: the pair at 10 on level 1, and on level 2 its bolts at 1
  // and 2, which only the pair's own file tells.
  EXPECT_EQ(PlacesInScene(*product),
            (Places{{1, TurnedPlacement(10)}, {2, TurnedPlacement(1)}, {2, TurnedPlacement(2)}}));
}

TEST_P(Assemblies, ASceneChangesASubComponentAlone) {
  const std::string pair = WritePair();
  const auto product = OpenWithEverything(WriteProduct("Top", [&](CKvWCATProduct& top) {
    KvWSceneComp change;
    change.componentId = Add(top, pair, 0);
    change.subComponentId = 2;
    change.color = {200, 0, 0};
    change.visibility = KvW_HIDE;
    // Looks can be changed in a scene of any release tested here, but a place only from kR13 on;
    // before that the second call is refused with -6262. The checks below use this first scene,
    // which exists in both cases.
    EXPECT_EQ(CreateScene(top, change), 0);
    change.transformation = new KvWTransform(Turned(7));
    EXPECT_EQ(CreateScene(top, change), GetParam() < kR13 ? -6262 : 0);
  }));
  auto entry = product->GetScenesManager()->GetScene(0)->GetRootProduct();
  // From kR13 on the scene's root has the placed component as its child; before that the root is
  // the component itself. After this step both forms can be walked in the same way.
  if (GetParam() >= kR13) entry = entry->GetChild(0);
  // The last child is the second bolt, the one that the change named. The pair itself is checked
  // as well, to show that the change didn't spread upwards.
  const auto bolt = entry->GetChild(entry->GetChildCount() - 1);
  for (const auto& [node, isChanged] : {std::pair(entry.get(), false), {bolt.get(), true}}) {
    bool isShown = false;
    KvRgb color;
    node->GetShowState(isShown);
    node->GetColor(color);
    EXPECT_EQ(isShown, !isChanged);
    EXPECT_EQ(color.red == 200, isChanged);
  }
}

// The looks of what is in a component are told by its own product, however deep, and stay when the host
// changes others. Up to V5R13 they are frozen, later they follow that product.
TEST_P(Assemblies, LooksComeThroughAllLevels) {
  const std::string nut = WritePart("Nut");
  // Writes the same file each time, so a second call replaces the product under those that already
  // link to it.
  const auto writeInner = [&](const KvWColor& color) {
    return WriteProduct("Inner", [&](CKvWCATProduct& inner) {
      const int styled = Add(inner, nut, 1), hidden = Add(inner, nut, 2);
      EXPECT_EQ(inner.SetComponentColor(styled, color), 0);
      EXPECT_EQ(inner.SetComponentTransparency(styled, 100), 0);
      EXPECT_EQ(inner.SetComponentLineType(styled, 3), 0);
      EXPECT_EQ(inner.SetComponentLineThickness(styled, 5), 0);
      EXPECT_EQ(inner.SetComponentVisibility(hidden, KvW_HIDE), 0);
    });
  };
  const std::string inner = writeInner({200, 0, 0});
  const std::string middle = WriteProduct("Middle", [&](CKvWCATProduct& product) { Add(product, inner, 3); });
  const std::string top = WriteProduct("Top", [&](CKvWCATProduct& product) {
    Add(product, middle, 4);
    const int changed = Add(product, middle, 5);
    // Within the middle product 1 is the inner one, 2 the first nut and 3 the second. The first
    // nut's transparency goes from 100 to 50, -1 takes its line type away, and the second nut is
    // shown again. The other placement keeps all of the inner product's looks.
    EXPECT_EQ(product.SetSubCompTransparency(changed, 2, 50), 0);
    EXPECT_EQ(product.SetSubCompLineType(changed, 2, -1), 0);
    EXPECT_EQ(product.SetSubCompVisibility(changed, 3, KvW_SHOW), 0);
    EXPECT_EQ(product.SetComponentVisibility(changed, KvW_HIDE), 0);
    AddScene(product, 1);
  });
  const auto outline = [](const std::string& red) {
    return "Middle.1@4(Inner.1@3(Nut.1@1#" + red + "~100/3|5 Nut.2@2-)) Middle.2@5-(Inner.1@3(Nut.1@1#" +
           red + "~50|5 Nut.2@2))";
  };
  const auto product = OpenWithEverything(top);
  EXPECT_EQ(Outline(*product), outline("200"));

  const auto scene = product->GetScenesManager()->GetScene(0);
  auto shown = scene->GetRootProduct();
  if (GetParam() >= kR13) shown = shown->GetChild(0);
  const auto nuts = shown->GetChild(0);
  bool isShown = true;
  // The scene was made of the first placement, in which nothing was changed, so the second nut
  // must still be hidden there, two levels down.
  EXPECT_TRUE(nuts->GetChild(1)->GetShowState(isShown));
  EXPECT_FALSE(isShown);

  // The middle and the top product are not written again. A red of 7 can therefore reach the
  // outline only if it is read from the inner product, and 200 only if the upper files hold a
  // copy.
  writeInner({7, 0, 0});
  EXPECT_EQ(Outline(*OpenWithEverything(top)), outline(GetParam() < kR14 ? "200" : "7"));
}

// A product holds what its host has said of a part, and follows the products below it in all else. What was
// taken away stays so, also where there was nothing yet.
TEST_P(Assemblies, AChangedLookFollowsAllThatNobodyAboveHasSaid) {
  const std::string nut = WritePart("Nut");
  const auto writeInner = [&](int red) {
    return WriteProduct("Inner", [&](CKvWCATProduct& inner) {
      KvWFileProperties properties;
      properties.displayProperties = new KvWDisplayProp;
      properties.displayProperties->color = {red, 0, 0};
      EXPECT_EQ(inner.SetFileProperties(properties), 0);
      for (const int x : {1, 2}) EXPECT_EQ(inner.SetComponentColor(Add(inner, nut, x), {red, 0, 0}), 0);
      // Only the second version gives the last nut a transparency. The top product had already
      // taken it away, so ~100 must not show up in the outline even where the new red does.
      if (red == 7) {
        EXPECT_EQ(inner.SetComponentTransparency(2, 100), 0);
      }
    });
  };
  const std::string inner = writeInner(200);
  const std::string middle = WriteProduct("Middle", [&](CKvWCATProduct& product) {
    const int id = Add(product, inner, 3);
    EXPECT_EQ(product.SetComponentLineType(id, 4), 0);
    EXPECT_EQ(product.SetSubCompTransparency(id, 1, 50), 0);
  });
  const std::string top = WriteProduct("Top", [&](CKvWCATProduct& product) {
    const int id = Add(product, middle, 4);
    // Three levels each add their share: the inner product gives the colours, the middle one line
    // type 4 and a transparency of 50 for the first nut, and this one a thickness of 5 for the
    // inner product and line type 6 for the first nut. None of them may wipe out what another has
    // said.
    EXPECT_EQ(product.SetSubCompLineThickness(id, 1, 5), 0);
    EXPECT_EQ(product.SetSubCompLineType(id, 2, 6), 0);
    // There is no transparency to take away yet, but the removal has to be kept for the time when
    // the inner product gets one.
    EXPECT_EQ(product.SetSubCompTransparency(id, 3, -1), 0);
  });
  const auto outline = [](const std::string& red) {
    return "Middle.1@4(Inner.1@3#" + red + "/4|5(Nut.1@1#" + red + "~50/6 Nut.2@2#" + red + "))";
  };
  EXPECT_EQ(Outline(*OpenWithEverything(top)), outline("200"));
  writeInner(7);
  EXPECT_EQ(Outline(*OpenWithEverything(top)), outline(GetParam() < kR14 ? "200" : "7"));
}

// All of it but what its instances change, at each level anew.
TEST_P(Assemblies, AProductKeepsItsOwnLookAsAComponent) {
  const std::string red = WriteProduct("Red", [&](CKvWCATProduct& product) {
    KvWFileProperties properties;
    properties.displayProperties = new KvWDisplayProp;
    properties.displayProperties->color = {200, 0, 0};
    properties.displayProperties->transparency = 50;
    properties.displayProperties->visibility = KvW_HIDE;
    EXPECT_EQ(product.SetFileProperties(properties), 0);
  });
  const std::string path = WriteProduct("Top", [&](CKvWCATProduct& product) {
    Add(product, red, 1);
    EXPECT_EQ(product.SetComponentVisibility(Add(product, red, 2), KvW_SHOW), 0);
    EXPECT_EQ(product.SetComponentLineType(Add(product, red, 3), 4), 0);
    // An empty change makes a scene of the product as it is, so its children must look as they do
    // in the product: only the second, which its instance shows, is visible.
    EXPECT_EQ(CreateScene(product, {}), 0);
  });
  const auto top = OpenWithEverything(path);
  EXPECT_EQ(Outline(*top), "Red.1@1-#200~50 Red.2@2#200~50 Red.3@3-#200~50/4");
  const auto scene = top->GetScenesManager()->GetScene(0)->GetRootProduct();
  for (const int i : {0, 1, 2}) {
    bool isShown = false;
    KvRgb color;
    scene->GetChild(i)->GetShowState(isShown);
    scene->GetChild(i)->GetColor(color);
    EXPECT_EQ(std::pair(isShown, color.red), std::pair(i == 1, 200));
  }

  const std::string plain = WriteProduct("Plain", [&](CKvWCATProduct& product) {
    // Three times -1 takes the colour away, so the third red product loses #200 but keeps its
    // transparency, its line type and its being hidden.
    EXPECT_EQ(product.SetSubCompColor(Add(product, path, 0), 3, {-1, -1, -1}), 0);
  });
  const auto outer = OpenWithEverything(WriteProduct("Outer", [&](CKvWCATProduct& product) {
    // Seen from one level further out the same product has number 4, because the top product now
    // counts as 1. Its thickness is added to what the level below has changed.
    EXPECT_EQ(product.SetSubCompLineThickness(Add(product, plain, 0), 4, 5), 0);
  }));
  EXPECT_EQ(Outline(*outer), "Plain.1@0(Top.1@0(Red.1@1-#200~50 Red.2@2#200~50 Red.3@3-~50/4|5))");
}

// Object numbers take five bytes from 5120 on, and the file of a component is not needed at close.
TEST_P(Assemblies, ThousandsOfObjects) {
  const std::string nut = WritePart("Nut");
  const auto product = OpenWithEverything(WriteProduct("Many", [&](CKvWCATProduct& many) {
    for (int i = 0; i < 1800; ++i) Add(many, nut, i);
    // The product is still open here and is closed only after this function returns, so nothing
    // may be read from the nut's file by then.
    std::filesystem::remove(nut);
  }));
  ASSERT_EQ(product->GetChildCount(), 1800);
  EXPECT_STREQ(product->GetChild(1799)->GetInstanceName(), "Nut.1800");
  EXPECT_EQ(product->GetChild(1799)->GetPosition(), TurnedPlacement(1799));
}

// The releases lie on both sides of kR13 and kR14, where the tests above expect different results.
INSTANTIATE_TEST_SUITE_P(Releases, Assemblies,
                         ::testing::Values(kR10, kR11, kR13, kR15, kR17, kR18, kR19, kR21, kR23, kR32));

}  // namespace
}  // namespace norvlumo::testing
