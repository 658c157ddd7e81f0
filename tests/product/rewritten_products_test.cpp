// Products that are written anew below others. What those say of the parts stays with the instance names.
#include <map>
#include <set>

#include "norvlumo/product/existing_file.h"
#include "tests/failures/shortages.h"
#include "tests/product/written_product.h"
#include "tests/support/fixed_identity.h"

namespace norvlumo::testing {
namespace {

using RewrittenProducts = WrittenProduct;
using Names = std::vector<std::string>;

// By their numbers.
std::map<std::uint32_t, std::string> ObjectsOf(const std::string& path) {
  const WholeDocument document(path);
  const CKvSpecBlock* block = document.FindBlock("CATProdCont");
  std::map<std::uint32_t, std::string> objects;
  std::uint32_t last = 0;
  for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i) {
    const CKvSpecObject* object = CKvSpecBlock::GetObject(block, i);
    // The numbers have to rise strictly from 1 or more, so none is used twice. Some tests call
    // this function for these checks alone and drop the result.
    EXPECT_GT(CKvSpecObject::GetId(object), last) << "objects stand in the order of their numbers";
    last = CKvSpecObject::GetId(object);
    // Joins the name, the instance number and the instance name, with an empty text for objects
    // that have none. Two maps are equal only if each number has kept its object.
    objects[last] = CKvSpecObject::GetName(object) + std::string(":") +
                    std::to_string(object->GetInstanceNumber()) + ":" +
                    CKvSpecObject::FindString(object, "_InstanceName").value_or("");
  }
  // The next write goes on from the highest number, so it must not lie below one that is in use.
  EXPECT_GE(block->GetHighestId(), static_cast<std::int32_t>(last));
  return objects;
}

TEST_P(RewrittenProducts, KeepWhatProductsAboveSayOfTheirParts) {
  const std::string nut = WritePart("Nut"), bolt = WritePart("Bolt");
  const auto writeSub = [&](const Names& names) {
    return WriteProduct("Sub", [&](CKvWCATProduct& sub) {
      for (const std::string& name : names) {
        // The place is the code of the letter, so A stands at 65 and D at 68. A and B are nuts,
        // the others bolts.
        const int id = Add(sub, name < "C" ? nut : bolt, name[0]);
        EXPECT_EQ(sub.SetComponentInstanceName(id, name.c_str()), 0);
      }
    });
  };
  const std::string sub = writeSub({"A", "B", "C", "D"});
  // Hides, colors and moves three neighbors. With first as the number of A, these are B, C and D.
  const auto say = [](CKvWCATProduct& product, int component, int first) {
    const KvWTransform moved = Turned(7);
    EXPECT_EQ(product.SetSubCompVisibility(component, first + 1, KvW_HIDE), 0);
    EXPECT_EQ(product.SetSubCompColor(component, first + 2, {200, 0, 0}), 0);
    EXPECT_EQ(product.SetSubCompTransformationMatrix(component, first + 3, &moved), 0);
  };
  const std::string root = WriteProduct("Root", [&](CKvWCATProduct& product) {
    // The component has number 1, so A to D have 2 to 5, but first is 1 here only if the numbers
    // below a component are counted within it. The second Sub is left alone for Outer to speak of.
    say(product, Add(product, sub, 1), 1);
    Add(product, sub, 2);
  });
  // Two levels above, and through a product that says nothing.
  const std::string outer =
      WriteProduct("Outer", [&](CKvWCATProduct& product) { say(product, Add(product, root, 3), 7); });

  // The names that have been in Sub without a break. What is said of a part lasts only as long as
  // that.
  std::set<std::string> known{"A", "B", "C", "D"};
  const auto outline = [&](const Names& names, bool isSaid) {
    std::string text;
    for (const std::string& name : names) {
      const bool isKnown = isSaid && known.contains(name);
      // For the first list this gives A@65 B@66- C@67#200 D@7 when it is said, and plain places
      // when it is not.
      text += (text.empty() ? "" : " ") + name + "@" +
              (isKnown && name == "D" ? "7" : std::to_string(int(name[0]))) +
              (isKnown && name == "B" ? "-" : "") + (isKnown && name == "C" ? "#200" : "");
    }
    return "(" + text + ")";
  };
  // Parts go, come, change places and return. B is missing from the fourth list, so in the fifth
  // it is a new part and is no longer hidden.
  for (const Names& names : {Names{"A", "B", "C", "D"}, Names{"B", "C", "D"}, Names{"D", "E", "C", "F", "B"},
                             Names{"C", "A", "D"}, Names{"B", "D", "C"}, Names{"D"}, Names{"X", "D", "Y"}}) {
    writeSub(names);
    std::erase_if(known, [&](const std::string& name) { return std::ranges::count(names, name) == 0; });
    // Root and Outer are not written again. They have to find the parts in the new Sub with what
    // they stored at the beginning.
    EXPECT_EQ(Outline(*OpenWithEverything(root)),
              "Sub.1@1" + outline(names, true) + " Sub.2@2" + outline(names, false));
    EXPECT_EQ(Outline(*OpenWithEverything(outer)),
              "Root.1@3(Sub.1@1" + outline(names, true) + " Sub.2@2" + outline(names, true) + ")");
    ObjectsOf(sub);
  }
}

// With scenes, attributes, parts of parts, literals: all that has a number.
TEST_P(RewrittenProducts, ChangeNothingWhenTheyAreTheSame) {
  // Has to last for the whole test, since files from two writes are compared byte by byte.
  const FixedIdentity fixed;
  const std::string pair = WritePair(), nut = WritePart("Nut"), frame = WriteNeutralFile("Frame.cgr");
  const auto write = [&](bool hasMore) {
    return WriteProduct("All", [&](CKvWCATProduct& all) {
      // Added before the others, so it would shift each of their numbers if these came from the
      // order alone.
      if (hasMore) Add(all, WriteNeutralFile("Arm.igs"), 9);
      const int first = Add(all, frame, 1);
      EXPECT_EQ(all.SetComponentInstanceName(Add(all, nut, 2, first), "Left"), 0);
      const int moved = Add(all, pair, 3, first);
      const KvWTransform matrix = Turned(7);
      EXPECT_EQ(all.SetSubCompTransformationMatrix(moved, 2, &matrix), 0);
      Add(all, frame, 4);
      KvWFileProperties properties;
      properties.addedPropertyCount = 2;
      properties.addedProperties = new KvWAddedProperty[2];
      for (int i : {0, 1}) properties.addedProperties[i].name = CopyText(i == 0 ? "one" : "two");
      EXPECT_EQ(all.SetComponentProductProp(Add(all, frame, 5), &properties), 0);
      EXPECT_EQ(all.SetFileProperties(properties), 0);
      KvWParameter parameters[2];
      parameters[0].name = CopyText("height");
      parameters[1].name = CopyText("width");
      EXPECT_EQ(all.SetParameterDetails({parameters, 2}), 0);
      const NORVLUMOExtension::SPECAttributeType attribute{.name = "_VKL_PDM_A", .integer = 1};
      EXPECT_EQ(NORVLUMOExtension::AddInstanceSpecAttribute(moved, &attribute, &all), 0);
      AddScene(all, moved);
    });
  };
  const std::string path = write(false);
  const auto objects = ObjectsOf(path);
  // Taken from the second write, which is the first to find an earlier file. The third one has to
  // give the same bytes.
  const std::string bytes = ReadWholeFile(write(false));
  EXPECT_EQ(ObjectsOf(path), objects);
  EXPECT_EQ(ReadWholeFile(write(false)), bytes);

  // A component in front of all takes new numbers, and nobody loses one.
  const std::string outline = Outline(*OpenWithEverything(path));
  write(true);
  const auto more = ObjectsOf(path);
  // New objects may be there, but each old number has to lead to the same object as before.
  for (const auto& [number, object] : objects) {
    ASSERT_TRUE(more.contains(number)) << number;
    EXPECT_EQ(more.at(number), object);
  }
  EXPECT_EQ(Outline(*OpenWithEverything(path)), "Arm_igs.1@9 " + outline);
  // From kR13 on the scene tells the place of the pair besides those of its two parts.
  EXPECT_EQ(PlacesInScene(*OpenWithEverything(path)).size(), GetParam() < kR13 ? 2u : 3u);
  write(false);
  // The numbers of the arm are gone again, and the rest is as it was at first.
  EXPECT_EQ(ObjectsOf(path), objects);
}

// The old file stays, with the numbers that the next one goes on from.
TEST_P(RewrittenProducts, KeepTheirNumbersWhenACloseFails) {
  const std::string nut = WritePart("Nut");
  const auto fill = [&](const Names& names) {
    // The names are copied into the lambda, because it runs after fill has returned and its
    // argument is gone.
    return [&nut, names](CKvWCATProduct& sub) {
      for (const std::string& name : names)
        EXPECT_EQ(sub.SetComponentInstanceName(Add(sub, nut, name[0]), name.c_str()), 0);
    };
  };
  const std::string sub = WriteProduct("Sub", fill({"A", "B"}));
  const std::string root = WriteProduct("Root", [&](CKvWCATProduct& product) {
    // Number 2 is B. The red color shows in what follows whether Root still finds it.
    EXPECT_EQ(product.SetSubCompColor(Add(product, sub, 1), 2, {200, 0, 0}), 0);
  });
  const std::string bytes = ReadWholeFile(sub);
  KvWProdOpt options;
  options.filePath = sub.c_str();
  options.release = KvWV5Rx(IndexOf(GetParam()));
  options.existingDocument = true;
  CKvWCATProduct* product = nullptr;
  // Created by hand rather than through WriteProduct, because here the close has to fail.
  ASSERT_EQ(session_.Module().CreateV5CATProduct(&options, product), 0);
  fill({"C", "B", "A"})(*product);
  {
    // Holds only within these braces. The write after them has to work again.
    const FileSizeLimit limit(1000);
    EXPECT_LT(session_.Module().CloseV5CATProduct(product), 0);
  }
  EXPECT_TRUE(ReadWholeFile(sub) == bytes);
  // Neither C nor the other order of the failed write has come through.
  EXPECT_EQ(Outline(*OpenWithEverything(root)), "Sub.1@1(A@65 B@66#200)");
  WriteProduct("Sub", fill({"D", "B"}));
  // B has its color still, and D, which is new, has not taken over anything from A.
  EXPECT_EQ(Outline(*OpenWithEverything(root)), "Sub.1@1(D@68 B@66#200)");
}

// A damaged file can tell any number.
TEST_P(RewrittenProducts, BeginAnewBeyondTheHighestNumber) {
  const std::string nut = WritePart("Nut");
  const auto write = [&] {
    return WriteProduct("Damaged", [&](CKvWCATProduct& product) { Add(product, nut, 1); });
  };
  const std::string path = write();
  const auto objects = ObjectsOf(path);
  // The length is given because the bytes contain zeros, at which a plain literal would end.
  const std::string known("\xEA\x05\0\0\0", 5);
  std::string bytes = ReadWholeFile(path);
  ASSERT_NE(bytes.find(known), std::string::npos);
  // Five bytes for five, so that nothing behind them moves in the file.
  bytes.replace(bytes.find(known), 5, "\xEA\x01\x09\x3D\x7F");
  WriteWholeFile(path, bytes);
  write();
  // The write over the damaged file gives the same numbers as the first one, with no use of what
  // the damage tells.
  EXPECT_EQ(ObjectsOf(path), objects);
}

// The objects in the components of the first one, whose links to another document lead to these.
std::vector<std::pair<std::uint32_t, std::uint32_t>> LinksOfInstances(const std::string& path) {
  const WholeDocument document(path);
  const CKvSpecBlock* block = document.FindBlock("CATProdCont");
  // The number of the object in the other document that this one is linked to.
  const auto linkOf = [](const CKvSpecObject* object) {
    return static_cast<std::uint32_t>(CKvRawData::GetReferencedId(CKvSpecObject::GetReferenceRecord(object)));
  };
  std::vector<std::pair<std::uint32_t, std::uint32_t>> links;
  // The first component of the root. Each of its instances gives a pair: its own link and that of
  // its bag.
  const CKvSpecObject* component =
      CKvSpecObject::GetReferencedObject(CKvSpecBlock::GetProductRoot(block), "_Component", 0);
  for (const CKvSpecObject* instance : CKvSpecObject::GetReferencedObjects(component, "_Component"))
    links.emplace_back(linkOf(instance),
                       linkOf(CKvSpecObject::GetReferencedObject(instance, "_BagRepsList", 0)));
  return links;
}

// The last object is the geometry of the root. Wherever a byte tells its number, it tells the first one's.
TEST_P(RewrittenProducts, HaveTheirFirstObjectsWhateverADamagedFileTells) {
  const std::string pair = WritePair();
  const auto write = [&] {
    return WriteProduct("Damaged", [&](CKvWCATProduct& product) {
      const KvWTransform moved = Turned(7);
      EXPECT_EQ(product.SetSubCompTransformationMatrix(Add(product, pair, 1), 2, &moved), 0);
    });
  };
  const std::string path = write(), bytes = ReadWholeFile(path), outline = Outline(*OpenWithEverything(path));
  // A number is looked for as the byte 0x81 plus the number: 1 is 0x82, and 20 would be 0x95. This
  // fits into one byte only up to 126, so the product has to stay small.
  const char last = static_cast<char>(0x81 + ObjectsOf(path).rbegin()->first), first = '\x82';
  for (std::size_t i = bytes.find(last); i != std::string::npos; i = bytes.find(last, i + 1)) {
    // Begins with the good bytes each time, so just one place is damaged in each round.
    std::string damaged = bytes;
    damaged[i] = first;
    WriteWholeFile(path, damaged);
    write();
    // The write has to come out right over each damaged file, and i tells which byte was changed.
    EXPECT_EQ(Outline(*OpenWithEverything(path)), outline) << i;
  }
}

// The host has placed one: then all have bags, which lead to those of the same instances.
TEST_P(RewrittenProducts, HaveTheirNewObjectsInAProductThatWasOpen) {
  const std::string bolt = WritePart("Bolt");
  const auto writeSub = [&](const Names& names) {
    return WriteProduct("Sub", [&](CKvWCATProduct& sub) {
      for (const std::string& name : names)
        EXPECT_EQ(sub.SetComponentInstanceName(Add(sub, bolt, name[0]), name.c_str()), 0);
    });
  };
  // Sub is written over the old file in one round. In the other the old file is removed first, so
  // nothing is left to go on from.
  for (const bool isSameDocument : {true, false}) {
    SCOPED_TRACE(isSameDocument);
    const std::string sub = writeSub({"A", "B", "C"});
    const std::string root = WriteProduct("Root", [&](CKvWCATProduct& product) {
      const int component = Add(product, sub, 1);
      const KvWTransform moved = Turned(7);
      // Numbers 1 and 2 are A and B in the order that Root sees when it adds Sub.
      EXPECT_EQ(product.SetSubCompColor(component, 1, {200, 0, 0}), 0);
      EXPECT_EQ(product.SetSubCompTransformationMatrix(component, 2, &moved), 0);
      if (!isSameDocument) std::filesystem::remove(sub);
      // While Root is still open, so what it knows of Sub is out of date by the time it is closed.
      writeSub({"D", "C", "B", "A"});
    });
    // Color and place have gone with the names, not with the positions: D is now first and has
    // neither.
    EXPECT_EQ(Outline(*OpenWithEverything(root)), "Sub.1@1(D@68 C@67 B@7 A@65#200)");

    // For each instance in the new Sub, the number of its bag, to hold against the links that Root
    // has stored.
    std::map<std::uint32_t, std::uint32_t> bags;
    const WholeDocument document(sub);
    const CKvSpecBlock* block = document.FindBlock("CATProdCont");
    for (const CKvSpecObject* instance :
         CKvSpecObject::GetReferencedObjects(CKvSpecBlock::GetProductRoot(block), "_Component"))
      bags[CKvSpecObject::GetId(instance)] =
          CKvSpecObject::GetId(CKvSpecObject::GetReferencedObject(instance, "_BagRepsList", 0));
    const auto links = LinksOfInstances(root);
    // A, B and C, which were there when Root added Sub. D came later and has no instance in Root.
    EXPECT_EQ(links.size(), 3u);
    for (const auto& [instance, bag] : links) EXPECT_EQ(bag, bags[instance]) << instance;
  }
}

// Parts and products that are written again while a product is open that has them.
TEST_P(RewrittenProducts, AreFoundByAProductThatIsOpen) {
  const std::string bolt = WritePart("Bolt"), sub = WritePair();
  const std::string root = WriteProduct("Root", [&](CKvWCATProduct& product) {
    Add(product, bolt, 1);
    const int seen = Add(product, sub, 2);
    EXPECT_EQ(product.SetSubCompColor(seen, 2, {200, 0, 0}), 0);
    // Without their identifiers: they are other documents now.
    for (const std::string& path : {bolt, sub}) std::filesystem::remove(path);
    WritePart("Bolt");
    Add(product, bolt, 3);
    WriteProduct("Pair", [&](CKvWCATProduct& pair) {
      for (const int x : {4, 5, 6}) Add(pair, bolt, x);
    });
    int count = 0, *levels = nullptr, *ids = nullptr;
    char** names = nullptr;
    EXPECT_EQ(product.GetSubCompData(Add(product, sub, 7), count, names, levels, ids), 0);
    // The new component is read from the new file, with its three bolts.
    EXPECT_EQ(count, 3);
    // Has to come before the next call, which puts other arrays into the same variables.
    product.FreeSubCompData(count, &names, &levels, &ids);
    EXPECT_EQ(product.GetSubCompData(seen, count, names, levels, ids), 0);
    EXPECT_EQ(count, 2) << "as its host has seen it";
    product.FreeSubCompData(count, &names, &levels, &ids);
  });
  // Both pairs show three bolts, since the reader takes them from the file as it is now. The color
  // was given to number 2 and is found again at the instance named Bolt.2, in the first pair only.
  EXPECT_EQ(
      Outline(*OpenWithEverything(root)),
      "Bolt.1@1 Pair.1@2(Bolt.1@4 Bolt.2@5#200 Bolt.3@6) Bolt.2@3 Pair.2@7(Bolt.1@4 Bolt.2@5 Bolt.3@6)");
  // The components added before the files were replaced have to find their documents too.
  EXPECT_EQ(SurveyDocument(root)["missingLinks"].Print(), "0");
}

INSTANTIATE_TEST_SUITE_P(Releases, RewrittenProducts,
                         ::testing::Values(kR10, kR11, kR13, kR15, kR17, kR18, kR19, kR21, kR23, kR32));

}  // namespace
}  // namespace norvlumo::testing
