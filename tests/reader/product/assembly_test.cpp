#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/product/product_inside.h"
#include "tests/reader/product/product_fixture.h"
#include "tests/support/part_of_product.h"

#ifndef _WIN32
#include <sys/stat.h>
#endif

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::EndsWith;

TEST_F(MadeProducts, PairObjectsWithInstancesByTheirIds) {
  MadeProduct sub("sub");
  WriteWholeFile(File("notes.txt"), "left out");
  sub.Instance(sub.root, "notes", "C:\\notes.txt");
  const MadeObject& a = sub.Instance(sub.root, "a", "p.CATPart", 1).Property("VPGlobal", "840507");
  const MadeObject& b = sub.Instance(sub.root, "b", "p.CATPart", 2).Property("VPAsm", "84210000FF01");
  sub.Save(File("sub.CATProduct"));
  MadeObject& first = top_.Instance(top_.root, "sub", "sub.CATProduct", 10);
  top_.Place(top_.Inner(first, "b", b).Property("VPAsm", "8423FF00008003").Property("VPGlobal", "840900"), 5);
  top_.Inner(first, "a", a);
  top_.Instance(top_.root, "x", "sub.CATProduct").Text("_InstanceName", "second");

  const auto product = OpenMade();
  ASSERT_EQ(TreeOf(*product), "sub.1:1@10(a.1:3@1 b.1:3@5) second:1(a.1:3@1 b.1:3@2)");
  const auto inner = product->GetChild(0);
  const auto moved = inner->GetChild(1);
  EXPECT_STREQ(inner->GetPartNumber(), "sub");
  EXPECT_EQ(inner->GetReleaseText(), "Version 5 Release 18");
  EXPECT_EQ(inner->GetChild(0)->GetLayer(), 7);
  EXPECT_THAT(moved->GetInstancePath(), ElementsAre(first.id, b.id));
  KvRgb color;
  std::int32_t transparency = 0;
  KvPlacement own, outer;
  bool flag = false;
  EXPECT_TRUE(moved->GetColor(color) && color == (KvRgb{255, 0, 0}));
  EXPECT_TRUE(moved->GetTransparency(transparency) && transparency == 127);
  EXPECT_FALSE(moved->IsShown());
  EXPECT_TRUE(moved->GetPositions(own, flag, outer) && flag && own[9] == 2 && outer[9] == 5);
  EXPECT_TRUE(moved->GetColorInContext(color, inner.get()) == CKV_DONE && color == (KvRgb{0, 0, 255}));
  EXPECT_EQ(moved->GetTransparencyInContext(transparency, inner.get()), CKV_NOT_OVERRIDDEN);
  EXPECT_EQ(moved->GetPositionInContext(own, moved.get()), CKV_NOT_OVERRIDDEN);

  const auto overrides = product->GetOverrideManager();
  CKvObject* item = nullptr;
  ASSERT_TRUE(overrides->GetOverrides(CKvOverrideProp::kTransparency)->GetCount(transparency));
  EXPECT_EQ(transparency, 1);
  const auto matrices = overrides->GetOverrides(CKvOverrideProp::kMatrix);
  ASSERT_TRUE(matrices->GetItem(0, item));
  EXPECT_EQ(dynamic_cast<CKvOverrideTransMatrix&>(*item).GetMatrix()[9], 5);
  EXPECT_FALSE(overrides->GetOverrides(7));
  EXPECT_FALSE(inner->GetOverrideManager());
}

TEST_F(MadeProducts, LiveAsLongAsTheLastOfTheirNodes) {
  MadeProduct sub("sub");
  sub.Instance(sub.root, "bolt", "bolt.CATPart");
  sub.Save(File("sub.CATProduct"));
  top_.Instance(top_.root, "sub", "sub.CATProduct");
  auto node = OpenMade();
  while (node->GetChildCount() > 0) node = node->GetChild(0);
  EXPECT_STREQ(node->GetInstanceName(), "bolt.1");
  EXPECT_EQ(node->GetErrorCode(), ReaderError::kNone);
}

TEST_F(MadeProducts, TellWhatAPartSaysOfItself) {
  top_.Instance(top_.root, "p", "p.CATPart");
  top_.Instance(top_.root, "gone", "gone.CATPart");
  const auto product = OpenMade();
  const auto info = product->GetChild(0)->GetPartProductInfo();
  ASSERT_TRUE(info);
  EXPECT_EQ(info->GetPartNumber(), "part");
  EXPECT_FALSE(product->GetChild(1)->GetPartProductInfo());
}

TEST_F(MadeProducts, SayTheSameOfAPartWhoseFileIsReplacedOrRemoved) {
  const auto product = Open(WriteProductOfBox(scratch_));
  const std::string before = TellOfBox(*product);
  std::filesystem::rename(File("p.CATPart"), File("box.CATPart"));
  EXPECT_EQ(TellOfBox(*product), before);
  std::filesystem::remove(File("box.CATPart"));
  EXPECT_EQ(TellOfBox(*product), before);
}

// Its own links lead nowhere where a product was moved.
TEST_F(MadeProducts, FindTheDocumentsThatAnyOfTheirProductsFinds) {
  const std::string moved = File("moved/moved.CATProduct");
  std::filesystem::create_directory(File("moved"));
  std::filesystem::rename(WriteProductOfBox(scratch_), moved);
  // It was stored as "box.CATPart".
  const std::string box = File("Box.CATPart"), axle = File("axle.CATProduct");
  MadeProduct made("axle");
  made.Instance(made.root, "wheel", "p.CATPart");
  made.Save(axle);
  std::filesystem::rename(File("box.CATPart"), box);
  const auto identifier = Open(moved)->GetChild(0)->GetDocumentIdentifier().value();
  MadeProduct lost("lost");
  lost.Instance(lost.root, "axle", "D:\\axle.CATProduct");
  lost.Save(File("moved/lost.CATProduct"));

  std::string told[2];
  for (const bool isFirst : {false, true}) {
    MadeProduct top("top");
    const auto add = [&] {
      top.Link(box, {identifier.begin(), identifier.end()});
      top.Instance(top.root, "box", box);
      top.Instance(top.root, "axle", axle);
    };
    if (isFirst) add();
    top.Instance(top.root, "moved", moved);
    top.Instance(top.root, "lost", File("moved/lost.CATProduct"));
    if (!isFirst) add();
    const auto product = Open(top.Save(File("top.CATProduct")));
    const std::string inner = "moved.1:1(box.1:3) lost.1:1(axle.1:1(wheel.1:3))";
    const std::string own = "box.1:3 axle.1:1(wheel.1:3)";
    EXPECT_EQ(TreeOf(*product), isFirst ? own + ' ' + inner : inner + ' ' + own);

    const auto outer = product->GetChild(isFirst ? 2 : 0);
    const auto part = outer->GetChild(0);
    std::int32_t status = 0, kind = 0, access = 0;
    EXPECT_EQ(part->GetDocumentPath(status), box);
    EXPECT_EQ(part->GetActiveRepresentation(kind, access), box);
    told[isFirst] = TellOfBox(*outer);
    // Captures lead there, too.
    const CKvProdAsm* node = dynamic_cast<const CKvProductInside&>(*outer).GetRootNode();
    for (const std::string& path : {box, axle}) {
      const tps::SharedContext context = tps::Context::Of(*node);
      const std::int32_t id = node->GetChild(0)->GetSource().linkIndex;
      EXPECT_TRUE(context->ResolveLink(id).isFound);
      EXPECT_EQ(context->ResolveLink(id).path, path);
      EXPECT_TRUE(context->OpenLinkedDocument(id)) << path;
      node = node->GetParent()->GetChild(isFirst ? 3 : 1);
    }
  }
  std::filesystem::rename(moved, File("moved.CATProduct"));
  EXPECT_EQ(told[0], TellOfBox(*Open(File("moved.CATProduct"))));
  EXPECT_EQ(told[1], told[0]);
}

// The first two copies are sound. Each holds the next, so that the one that is taken holds itself.
TEST_F(MadeProducts, TakeTheLastCopyOfADocumentThatCanBeRead) {
  const char* const folders[] = {"a", "b", "c"};
  for (const std::string folder : folders) {
    std::filesystem::create_directory(File(folder));
    MadeProduct sub("sub"), part("part");
    sub.Instance(sub.root, "of " + folder, File("p.CATPart"));
    sub.Instance(sub.root, "next", File(folder == "a" ? "b/sub.CATProduct" : "c/sub.CATProduct"));
    for (const std::string& path :
         {sub.Save(File(folder + "/sub.CATProduct")), part.Save(File(folder + "/part.CATPart"))}) {
      std::string bytes = ReadWholeFile(path);
      if (folder == "c") bytes.replace(bytes.find("OSMX"), 4, "none");
      WriteWholeFile(path, bytes);
      top_.Instance(top_.root, folder, path);
    }
  }
  const auto product = OpenMade();
  const std::string copy = ":1(of b.1:3 next.1:1!) ";
  EXPECT_EQ(TreeOf(*product), "a.1" + copy + "a.1:3 b.1" + copy + "b.1:3 c.1" + copy + "c.1:3");
  EXPECT_EQ(product->GetErrorCode(), ReaderError::kProductContainer);
  for (std::int32_t i = 0; i < product->GetChildCount(); ++i) {
    std::int32_t status = 0;
    EXPECT_EQ(product->GetChild(i)->GetDocumentPath(status),
              File(i % 2 == 0 ? "b/sub.CATProduct" : "b/part.CATPart"));
  }
}

// The product below was changed since: what it has no longer is no node.
TEST_F(MadeProducts, KeepPlaceholdersOnlyBelowProductsThatAreMissing) {
  MadeProduct sub("sub");
  const MadeObject& bolt = sub.Instance(sub.root, "bolt", "p.CATPart", 1);
  sub.Save(File("sub.CATProduct"));
  MadeObject& instance = top_.Instance(top_.root, "sub", "sub.CATProduct");
  top_.Place(top_.Inner(instance, "gone", sub.Add("", {catalogs::kProductModel, "ASMPRODUCT"})), 7);
  top_.Inner(instance, "bolt", bolt);
  top_.Inner(instance, "bolt", sub.Add("", {catalogs::kProductModel, "ASMPRODUCT"})).number = 2;
  // They have the numbers of the instances that they stand for.
  MadeObject& lost = top_.Instance(top_.root, "lost", "lost.CATProduct");
  for (const std::int32_t number : {1, 2, 3})
    top_.Inner(lost, "nut", sub.Add("", {catalogs::kProductModel, "ASMPRODUCT"})).numberThere = number;
  // One that is damaged is there, also for a product that looks for it in its own folder.
  std::filesystem::create_directory(File("inner"));
  MadeProduct inner("inner"), damaged("damaged");
  inner.Inner(inner.Instance(inner.root, "damaged", "damaged.CATProduct"), "nut", damaged.root);
  top_.Instance(top_.root, "inner", inner.Save(File("inner/inner.CATProduct")));
  top_.Instance(top_.root, "damaged", damaged.Save(File("damaged.CATProduct")));
  std::string bytes = ReadWholeFile(File("damaged.CATProduct"));
  WriteWholeFile(File("damaged.CATProduct"), bytes.replace(bytes.find("OSMX"), 4, "none"));
  EXPECT_EQ(TreeOf(*OpenMade()),
            "sub.1:1(bolt.1:3@1) lost.1:1?(nut.1:0? nut.2:0? nut.3:0?) inner.1:1(damaged.1:1!) damaged.1:1!");
}

// The product below can have been changed later.
TEST_F(MadeProducts, TakeFromAboveOnlyTheFieldsOfALookThatStandThere) {
  MadeProduct sub("sub");
  const MadeObject& bolt =
      sub.Instance(sub.root, "bolt", "p.CATPart").Property("VPAsm", "843BC801028003051B");
  sub.Save(File("sub.CATProduct"));
  struct Case {
    const char* above;
    const char* look;  // red, transparency, line type and thickness
  };
  constexpr Case kCases[] = {{"842107000001", "7 127 3 5 "}, {"84220002", "200 255 3 5 "},
                             {"84280408", "200 127 4 5 "},   {"84300910", "200 127 3 9 "},
                             {"842107000000", "- 127 3 5 "}, {"84280400", "200 127 - 5 "},
                             {"84300900", "200 127 3 - "},   {"84220000", "200 - 3 5 "}};
  for (const Case& one : kCases)
    top_.Inner(top_.Instance(top_.root, "sub", "sub.CATProduct"), "bolt", bolt).Property("VPAsm", one.above);
  const auto product = OpenMade();
  for (std::int32_t i = 0; const Case& one : kCases) {
    const auto node = product->GetChild(i++)->GetChild(0);
    std::string look;
    const auto add = [&](bool isSet, int value) { look += (isSet ? std::to_string(value) : "-") + " "; };
    KvRgb color;
    std::int32_t value = 0;
    const bool hasColor = node->GetColor(color);
    add(hasColor, color.red);
    for (const auto ask :
         {&CKvProduct::GetTransparency, &CKvProduct::GetLineType, &CKvProduct::GetLineThickness}) {
      const bool isSet = ((*node).*ask)(value);
      add(isSet, value);
    }
    EXPECT_EQ(look, one.look) << one.above;
  }
}

TEST_F(MadeProducts, TakeFromAboveOnlyTheStatesThatAreToldThere) {
  MadeProduct sub("sub");
  // Hidden, not pickable, and on layer 7.
  const MadeObject& bolt = sub.Instance(sub.root, "bolt", "p.CATPart").Property("VPGlobal", "840F0700");
  sub.Save(File("sub.CATProduct"));
  struct Case {
    const char* above;
    bool shown, pickable;
    int layer;
  };
  constexpr Case kCases[] = {{"840100", true, false, 7},     {"840900", false, false, 7},
                             {"842200", false, true, 7},     {"84040900", false, false, 9},
                             {"84C4FF00", false, false, -1}, {"84E7FF00", true, true, -1}};
  for (const Case& one : kCases) {
    MadeObject& instance = top_.Instance(top_.root, "sub", "sub.CATProduct");
    top_.Inner(instance, "bolt", bolt).Property("VPGlobal", one.above);
  }
  const auto product = OpenMade();
  for (std::int32_t i = 0; const Case& one : kCases) {
    const auto node = product->GetChild(i++)->GetChild(0);
    EXPECT_EQ(std::tuple(node->IsShown(), node->IsPickable(), node->GetLayer()),
              std::tuple(one.shown, one.pickable, one.layer))
        << one.above;
  }
}

TEST_F(MadeProducts, EndAtWhatContainsItself) {
  MadeProduct other("other");
  other.Instance(other.root, "back", "./TOP.catproduct");
  other.Save(File("other.CATProduct"));
  MadeObject& local = top_.Define("local");
  top_.Instance(local, "again", local);
  top_.Instance(top_.root, "self", "top.CATProduct");
  top_.Instance(top_.root, "other", "other.CATProduct");
  top_.Instance(top_.root, "local", local);
  EXPECT_EQ(TreeOf(*OpenMade()), "self.1:1! other.1:1(back.1:1!) local.1:2(again.1:2!)");
}

TEST_F(MadeProducts, FailBeyondTheLimits) {
  struct Case {
    int levels, instances;
    bool opens;
  };
  for (const Case& one : {Case{100, 1, true}, Case{101, 1, false}, Case{30, 2, false}}) {
    const auto name = [](int level) { return std::to_string(level) + ".CATProduct"; };
    for (int level = 0; level <= one.levels; ++level) {
      MadeProduct product(name(level));
      for (int i = 0; i < one.instances && level < one.levels; ++i)
        product.Instance(product.root, "next", name(level + 1));
      product.Save(File(name(level)));
    }
    const auto product = Open(File(name(0)));
    EXPECT_EQ(product->IsLoaded(), one.opens) << one.levels;
    EXPECT_EQ(product->GetErrorCode(), one.opens ? ReaderError::kNone : ReaderError::kOpenProduct);
  }
}

TEST_F(MadeProducts, LoadNothingOfFilesThatAreNotTheLinkedOnes) {
  MadeProduct stranger("stranger");
  stranger.Instance(stranger.root, "p", "p.CATPart");
  stranger.Save(File("stranger.CATProduct"), 9);
#ifndef _WIN32
  ASSERT_EQ(mkfifo(File("pipe.CATPart").c_str(), 0600), 0);
#endif
  top_.Instance(top_.root, "pipe", File("pipe.CATPart"));
  top_.Instance(top_.root, "stranger", "stranger.CATProduct");
  top_.Place(top_.Add(top_.root, "_Component", "unknown", spec_type::kProduct), 0).link = 99;
  EXPECT_EQ(TreeOf(*OpenMade()), "pipe.1:3? stranger.1:1? unknown.1:0!");
  EXPECT_EQ(Open(File("pipe.CATPart"))->GetDocumentKind(), CKvProduct::kNothing);
}

TEST_F(MadeProducts, DifferWhenDamagedFromWhatIsNoProduct) {
  std::string bytes = ReadWholeFile(top_.Save(File("top.CATProduct")));
  bytes.replace(bytes.find("OSMX"), 4, "none");
  WriteWholeFile(File("damaged.CATProduct"), bytes);
  WriteWholeFile(File("text.CATProduct"), "no product");
  for (const DocumentKind kind : {DocumentKind::kProbe, DocumentKind::kProduct}) {
    for (const auto& [name, error] : {std::pair{"damaged.CATProduct", ReaderError::kProductContainer},
                                      {"text.CATProduct", ReaderError::kOpenProduct}}) {
      const std::unique_ptr<CKvProduct> product(OpenProductDocument(File(name).c_str(), kind));
      EXPECT_FALSE(product->IsLoaded()) << name;
      EXPECT_EQ(product->GetErrorCode(), error) << name;
    }
    SetLastReaderError(ReaderError::kNone);
  }
}

TEST_F(MadeProducts, AreOpenedAnewWhenAFileOfTheirTreeHasChanged) {
  MadeProduct sub("sub");
  sub.Instance(sub.root, "bolt", File("bolt.CATPart"));
  sub.Instance(sub.root, "late", File("elsewhere/late.CATPart"));
  sub.Save(File("sub.CATProduct"));
  MadeProduct("bolt").Save(File("bolt.CATPart"));
  top_.Instance(top_.root, "sub", "sub.CATProduct");
  const std::string path = top_.Save(File("top.CATProduct"));
  const auto open = [&] { return OpenProductDocument(path.c_str(), DocumentKind::kProduct); };
  std::vector<CKvObject*> opened{open()};
  const std::function<void()> changes[] = {
      [&] { MadeProduct("longer number").Save(File("bolt.CATPart")); },
      [&] { std::filesystem::remove(File("bolt.CATPart")); },
      [&] { MadeProduct("late").Save(File("late.CATPart")); },  // beside the product
      [&] {
        sub.Instance(sub.root, "nut", "nut.CATPart");
        sub.Save(File("sub.CATProduct"));
      }};
  for (const auto& change : changes) {
    CKvObject* same = open();
    EXPECT_EQ(same, opened.back());
    ReleaseReaderObject(&same);
    change();
    opened.push_back(open());
    EXPECT_NE(opened.back(), opened[opened.size() - 2]) << opened.size();
  }
  for (CKvObject* product : opened) ReleaseReaderObject(&product);
  SetLastReaderError(ReaderError::kNone);
}

TEST_F(MadeProducts, FindFilesByRelativePathsInAnyCaseAndUnfolded) {
  std::filesystem::create_directories(File("top"));
  std::filesystem::create_directories(File("Lib"));
  MadeProduct("part").Save(File("Lib/\xC3\xA9.catpart"));
  top_.Instance(top_.root, "moved", "C:\\old\\lib\\\xC3\xA9.CATPart");
  top_.Instance(top_.root, "beside", "D:\\B.CATPart");
  MadeProduct("part").Save(File("top/b.catpart"));
  top_.Instance(top_.root, "below", ".\\Sub\\c.CATPart");
  std::filesystem::create_directories(File("top/sub"));
  MadeProduct("part").Save(File("top/sub/c.CATPart"));
  top_.Save(File("top/top.CATProduct"));
  const auto home = std::filesystem::current_path();
  for (const auto& [folder, path] : {std::pair{"", "top/top.CATProduct"}, {"top", "top.CATProduct"}}) {
    std::filesystem::current_path(File(folder));
    const auto product = OpenProductFile(path, {.foldLatin1 = 1});
    std::filesystem::current_path(home);
    ASSERT_EQ(TreeOf(*product), "moved.1:3 beside.1:3 below.1:3") << path;
    std::int32_t status = 0;
    EXPECT_THAT(product->GetChild(0)->GetDocumentPath(status), ::testing::HasSubstr("\xE9."));
  }
}

TEST_F(MadeProducts, ListTheirLinkedFilesOnceAndOpenThroughTheManager) {
  MadeObject& axle = top_.Define("axle");
  MadeObject& bag = top_.Add("3DIC", {catalogs::kProductModel, "PRDBAGREP"});
  top_.Add(bag, "_Reps", "shape", {catalogs::kProductModel, "PRDREP"})
      .Ints("_Shapes", {top_.Link("C:\\axle.CGR")});
  top_.Instance(axle, "wheel", "p.CATPart");
  top_.Instance(axle, "engine", "engine.CATProduct");
  top_.Instance(top_.root, "wheel", "p.CATPart");
  top_.Instance(top_.root, "axle", axle);
  MadeObject& hull = top_.Add("hull", spec_type::kProduct).Lists("_BagRepsList", bag);
  bag.father = hull.id;
  top_.Place(top_.Add(top_.root, "_Component", "hull", spec_type::kProduct), 0).reference = bag.id;
  const std::string path = top_.Save(File("top.CATProduct"));
  EXPECT_THAT(GetProductLinkedFiles(path.c_str()).value(),
              ElementsAre(EndsWith("p.CATPart"), EndsWith("engine.CATProduct"), EndsWith("axle.CGR")));

  CKvManager* manager = nullptr;
  CKvProduct* opened = nullptr;
  GetReaderManager(manager);
  ASSERT_EQ(manager->OpenProduct(path.c_str(), opened, DocumentKind::kProbe, nullptr), CKV_DONE);
  std::int32_t kind = 0, access = 0;
  std::unique_ptr<CKvProduct>(opened)->GetChild(2)->GetActiveRepresentation(kind, access);
  EXPECT_EQ(std::pair(kind, access), std::pair(+CKvProduct::kCgr, -1));
}

// The links of parameters and design tables lead to files of any kind.
TEST_F(MadeProducts, GiveTheStoredAddressesOfFilesThatAreMissing) {
  const std::vector<std::string> stored{"C:\\docs\\gone.txt", "C:\\docs\\there.txt", File("docs/p.CATPart"),
                                        "C:\\docs\\gone.CATPart", "https://host/a"};
  const std::vector<std::string> found{stored[0], File("there.txt"), stored[2], stored[3], stored[4]};
  std::filesystem::create_directory(File("docs"));
  WriteWholeFile(File("there.txt"), "");
  WriteWholeFile(stored[2], "");
  // A component may share the link.
  top_.Instance(top_.root, "gone", stored[3]);
  std::vector<std::int32_t> links;
  for (const std::string& one : stored) links.push_back(top_.Link(one));
  top_.Add(top_.root, "_AttrForLiterals", "length", {catalogs::kLiterals, "LENGTH"})
      .Ints("UserInfoURL", links);
  MadeObject& relations =
      top_.Add(top_.root, "_AttrForLiterals", "relations", {catalogs::kLiterals, "RelationSet"});
  for (const std::int32_t link : links) {
    MadeObject& table = top_.Add(relations, "Components", "table", {catalogs::kLiterals, "DesignTable"});
    top_.Add(table, "sheet", "sheet", {catalogs::kLiterals, "DTSheet"}).Ints("filepath", {link});
  }

  const auto product = OpenMade();
  KvParameterInfo info;
  ASSERT_GE(product->GetParameterCount(), 1);
  EXPECT_EQ(product->GetParameter(0)->GetUserInfo(info), CKV_DONE);
  EXPECT_EQ(info.linkPaths, found);
  for (std::int32_t i = 0; const std::string& path : found) {
    const auto table = product->GetDesignTable(i++);
    const CKvDTTextSheet* sheet = nullptr;
    const char* file = nullptr;
    ASSERT_TRUE(table && table->GetSheet(sheet) == CKV_DONE && sheet != nullptr);
    EXPECT_EQ(sheet->GetFilePath(file), CKV_DONE);
    EXPECT_EQ(file, path);
  }
}

TEST_F(MadeProducts, KeepParametersTablesAndExtensionsWithTheirNodes) {
  MadeObject& local = top_.Define("local");
  MadeObject& set = top_.Add(local, "_AttrForLiterals", "set", {catalogs::kLiterals, "ParameterSet"});
  top_.Add(set.Lists("Components", set), "Components", "length", {catalogs::kLiterals, "LENGTH"});
  top_.Add(top_.Add(top_.root, "_AttrForLiterals", "relations", {catalogs::kLiterals, "RelationSet"}),
           "Components", "table", {catalogs::kLiterals, "DesignTable"});
  MadeContainer& piping = top_.containers["CATPipingExtCont"];
  MadeObject& bearer = piping.Add("CATSpecXMan", spec_type::kExtension);
  bearer.extends = top_.Instance(top_.root, "local", local).id;
  piping.Add(bearer, "ListOfExtensions", "first", {catalogs::kObjectSpecs, "FeatExt"}).Ints("Size", {3});
  piping.Add(bearer, "ListOfExtensions", "second", {catalogs::kObjectSpecs, "FeatExt"}).Ints("Size", {4});
  top_.rawContainers["CATHVACExtCont"] = ToBytes("damaged");

  const auto product = OpenMade();
  const auto child = product->GetChild(0);
  EXPECT_EQ(product->GetErrorCode(), ReaderError::kProductSections);
  EXPECT_EQ(std::pair(product->GetDesignTableCount(), child->GetDesignTableCount()), std::pair(1, 0));
  EXPECT_EQ(child->GetParameterCount(), 1);
  EXPECT_TRUE(child->GetParameter(0) && product->GetDesignTable(0) && !child->GetParameter(1));
  ASSERT_EQ(child->GetExtensionAttributes().size(), 1u);
  EXPECT_EQ(std::get<std::int32_t>(child->GetExtensionAttributes()[0].value), 3);
}

// Where a made material lies, and how it is applied.
struct MadeMaterial {
  std::string label = {};  // none for one of another document
  std::int32_t link = 0;
  bool isOfCatalogue = false;
};

void Apply(MadeProduct& product, const MadeObject& bearer, const MadeMaterial& applied) {
  MadeContainer& container = product.containers["CATMaterialCont"];
  MadeObject& holder = container.Add("CATSpecXMan", spec_type::kExtension);
  holder.extends = bearer.id;
  MadeObject& extension = container.Add(holder, "ListOfExtensions", "PositionedMaterialExtension",
                                        {catalogs::kMaterialExtensions, "PositionedMaterialExtension"});
  MadeObject& positioned = container.Add(extension, "PositionedMaterialLink", "PositionedMaterial",
                                         spec_type::kPositionedMaterial);
  std::int32_t material = 5;  // in the other document
  if (!applied.label.empty())
    material = container.Add("MaterialFeature", {catalogs::kMaterial, 5}).Text("Label", applied.label).id;
  positioned.Ints("AsLink", {applied.isOfCatalogue})
      .References("MaterialLink", {material}, MadeIdentifier(1, applied.isOfCatalogue ? 9 : 2), applied.link);
}

TEST_F(MadeProducts, HaveTheOutermostMaterialThatADocumentTells) {
  MadeProduct sub("sub");
  std::map<std::string, const MadeObject*> parts;
  for (const char* name : {"passed", "nowhere", "painted", "linked"})
    parts[name] = &sub.Instance(sub.root, name, "p.CATPart");
  for (const char* name : {"passed", "painted", "linked"}) Apply(sub, *parts[name], {"Steel"});
  sub.Save(File("sub.CATProduct"));

  MadeObject& instance = top_.Instance(top_.root, "sub", "sub.CATProduct");
  const std::int32_t toSub = instance.link, toCatalogue = top_.Link("m.CATMaterial", MadeIdentifier(1, 9));
  const auto apply = [&](const char* name, const MadeMaterial& material) {
    Apply(top_, top_.Inner(instance, name, *parts[name]), material);
  };
  apply("passed", {.link = toSub});
  apply("nowhere", {.link = toSub});
  apply("painted", {"Paint"});
  apply("linked", {.link = toCatalogue, .isOfCatalogue = true});

  std::vector<std::string> materials;
  const auto product = OpenMade();
  for (std::int32_t i = 0; i < 4; ++i) {
    const auto material = product->GetChild(0)->GetChild(i)->GetMaterial();
    ASSERT_NE(material, nullptr) << i;
    std::string label, path;
    std::int32_t id = -1;
    const CKv_ERROR status = material->GetLabel(label);
    material->GetMaterialLink(path, id);
    materials.push_back(status == CKV_DONE ? label : "in " + std::filesystem::path(path).filename().string());
  }
  EXPECT_THAT(materials, ElementsAre("Steel", "in sub.CATProduct", "Paint", "in m.CATMaterial"));
}

}  // namespace
}  // namespace norvlumo::testing
