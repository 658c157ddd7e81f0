#include "norvlumo/reader/core/container/doc_prop.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/container/linked_files.h"
#include "norvlumo/reader/manager/reader_interface.h"
#include "tests/support/document_property_stream.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/v5_file_builder.h"

namespace {

using norvlumo::testing::Bytes;
using norvlumo::testing::DocumentPropertyStream;
using norvlumo::testing::TestLink;

// The identifier of the first container that V5FileBuilder makes.
const std::string kFirstContainer("\0\0\0\1\0\0\0\2\0\0\0\3\0\0\0\1", 16);
constexpr auto kProperties = CKvDocProp::Mode::kProperties;

const std::vector<TestLink> kLinks = {{"car.CATProduct", "", "CATProduct"},
                                      {"Literals.feat", "0123456789ABCDEF", "feat", "File", 1},
                                      {"part.CATPart%A%3", "", "CATPart", "TeamPDM", 315},
                                      {"", "", "CATUnloadable", "File", 7}};

TEST(DocProp, NamesLinksById) {
  const CKvDocProp properties(DocumentPropertyStream(kLinks), kProperties);
  EXPECT_EQ(CKvDocProp::GetRecordCount(&properties), 4);
  EXPECT_STREQ(CKvDocProp::GetLinkName(&properties, 0), "car.CATProduct");
  EXPECT_STREQ(CKvDocProp::GetLinkName(&properties, 1), "Literals.feat");
  EXPECT_STREQ(CKvDocProp::GetLinkName(&properties, 315), "part.CATPart%A");
  EXPECT_STREQ(CKvDocProp::GetLinkName(&properties, 7), "CATUnloadable");
  EXPECT_EQ(CKvDocProp::GetLinkName(&properties, -1), nullptr);
  EXPECT_EQ(CKvDocProp::GetLinkName(&properties, 2), nullptr);
  EXPECT_EQ(CKvDocProp::GetLinkName(nullptr, 0), nullptr);
  const DocumPropStruct::Identifier* identifier = CKvDocProp::GetLinkIdentifier(&properties, 1);
  ASSERT_NE(identifier, nullptr);
  EXPECT_EQ(std::string(identifier->begin(), identifier->end()),
            "\3"
            "0123456789ABCDEF");
  EXPECT_EQ(CKvDocProp::GetLinkIdentifier(&properties, 315), nullptr);
}

TEST(DocProp, RefusesIdsThatDoNotMatchTheLinks) {
  Bytes stream = DocumentPropertyStream(kLinks);
  const std::size_t ids = stream.size() - 1 - 3 * 5;
  EXPECT_EQ(CKvDocProp::GetLinkSearchMode(nullptr), -1);
  for (std::size_t length = 0; length < stream.size(); ++length) {
    const CKvDocProp cut({stream.data(), length}, kProperties);
    EXPECT_EQ(CKvDocProp::GetLinkSearchMode(&cut), -1) << length;
  }
  stream.erase(stream.begin() + static_cast<std::ptrdiff_t>(ids), stream.begin() + ids + 5);
  EXPECT_THROW(CKvDocProp(stream, kProperties), CKvException);
  // Kept links take what is there.
  const CKvDocProp kept(stream, CKvDocProp::Mode::kKeptLinks);
  EXPECT_STREQ(CKvDocProp::GetLinkName(&kept, 315), "Literals.feat");
  EXPECT_TRUE(kept.HasLiteralCatalogue());
}

TEST(DocProp, KeptLinksAreTheStreamInPieces) {
  const Bytes stream = DocumentPropertyStream(kLinks);
  EXPECT_TRUE(CKvDocProp(stream, kProperties).GetKeptLinks().records.empty());
  const auto whole = CKvDocProp(stream, CKvDocProp::Mode::kKeptLinks).GetKeptLinks();
  ASSERT_EQ(whole.records.size(), kLinks.size());
  for (const Bytes& record : whole.records) EXPECT_TRUE(record.at(0) == 0xE0 && record.at(1) == 3);
  EXPECT_EQ(whole.idTable.size(), 3 * 5 + 1U);

  for (std::size_t length = whole.header.size(); length <= stream.size(); ++length) {
    const std::span cut(stream.data(), length);
    const auto kept = CKvDocProp(cut, CKvDocProp::Mode::kKeptLinks).GetKeptLinks();
    norvlumo::ByteBuffer joined;
    joined.Raw(kept.header);
    for (const Bytes& record : kept.records) joined.Raw(record);
    EXPECT_TRUE(std::ranges::equal(joined.Raw(kept.idTable).Bytes(), cut)) << length;
  }
}

class LinkedFiles : public ::testing::Test {
protected:
  LinkedFiles() { std::filesystem::create_directories(folder_ + "/new/proj"); }
  ~LinkedFiles() override { ClearSearchPaths(); }

  // A document whose container has the identifier that the links carry, or another.
  void Write(const std::string& name, bool isLinked = true) {
    norvlumo::testing::V5FileBuilder builder(norvlumo::ByteOrder::kLittle, isLinked ? 1 : 9);
    const Bytes file = builder.AddContainer("CATPrtCont", {1}).Build();
    norvlumo::testing::WriteWholeFile(folder_ + name,
                                      {reinterpret_cast<const char*>(file.data()), file.size()});
  }
  // How the one link of a document is resolved that was stored under another name.
  std::string Resolve(const std::string& name, bool& found, bool& match,
                      const std::string& own = "C:\\old\\top\\car.CATProduct") {
    CKvDocProp properties(DocumentPropertyStream({{own}, {name, kFirstContainer, "", "File", 1}}),
                          kProperties);
    V5ContainerStruct record;
    record.path = folder_ + "/new/top/car.CATProduct";
    properties.SetContainerRecord(&record);
    properties.SetLinkSearchMode(0);
    const char* path = CKvDocProp::ResolveLinkPath(&properties, 1, found, match);
    // The answer is kept.
    bool foundAgain = false, matchAgain = false;
    EXPECT_EQ(CKvDocProp::ResolveLinkPath(&properties, 1, foundAgain, matchAgain), path);
    EXPECT_EQ(foundAgain, found);
    EXPECT_EQ(matchAgain, match);
    std::string text = path == nullptr ? "none" : path;
    if (text.starts_with(folder_)) text.replace(0, folder_.size(), "~");
    return text;
  }

  norvlumo::testing::ScratchDirectory scratch_;
  std::string folder_ = scratch_.Path();
};

TEST_F(LinkedFiles, AreFoundWhereTheyHaveMoved) {
  std::filesystem::create_directories(folder_ + "/new/top");
  std::filesystem::create_directories(folder_ + "/shelf");
  const std::string stored = "C:\\old\\proj\\wheel.CATPart";
  bool found = false, match = false;
  EXPECT_EQ(Resolve(stored, found, match), stored);
  EXPECT_FALSE(found || match);

  Write("/shelf/wheel.CATPart");
  std::vector<std::int32_t> status;
  AddSearchPaths({folder_ + "/shelf"}, status);
  EXPECT_EQ(Resolve(stored, found, match), "~/shelf/wheel.CATPart");
  EXPECT_TRUE(found && match);
  Write("/new/proj/wheel.CATPart");
  EXPECT_EQ(Resolve(stored, found, match), "~/new/proj/wheel.CATPart");
  EXPECT_TRUE(found && match);
  // Other documents of that name lie in the way, and in the end everywhere.
  struct Case {
    const char* replaced;
    const char* found;
    bool isLinked;
  };
  for (const Case& one : {Case{"/new/top/wheel.CATPart", "~/new/proj/wheel.CATPart", true},
                          Case{"/new/proj/wheel.CATPart", "~/shelf/wheel.CATPart", true},
                          Case{"/shelf/wheel.CATPart", "~/new/top/wheel.CATPart", false}}) {
    Write(one.replaced, false);
    EXPECT_EQ(Resolve(stored, found, match), one.found);
    EXPECT_TRUE(found);
    EXPECT_EQ(match, one.isLinked) << one.replaced;
  }
  Write("/wheel.CATPart");
  EXPECT_EQ(Resolve(folder_ + "/wheel.CATPart", found, match), "~/wheel.CATPart");
  EXPECT_TRUE(found && match);
  // Another drive can lead to the folder above the document at another depth.
  Write("/new/lid.CATPart");
  EXPECT_EQ(Resolve("P:\\jobs\\old\\lid.CATPart", found, match), "~/new/lid.CATPart");
  EXPECT_TRUE(found && match);
}

TEST_F(LinkedFiles, AreFoundAboveTheDocumentThroughAnotherDrive) {
  std::filesystem::create_directories(folder_ + "/new/top");
  const std::string own = "\\\\host\\jobs\\new\\top\\car.CATProduct";
  for (const std::string stored : {"P:\\lid.CATPart", "\\\\host\\parts\\lid.CATPart"}) {
    bool found = false, match = false;
    Write("/new/lid.CATPart", false);  // another document
    EXPECT_EQ(Resolve(stored, found, match, own), stored);
    EXPECT_FALSE(found || match);
    Write("/new/lid.CATPart");
    EXPECT_EQ(Resolve(stored, found, match, own), "~/new/lid.CATPart");
    EXPECT_TRUE(found && match);
  }
}

TEST_F(LinkedFiles, MatchInTheSecondFileVersionOnly) {
  const std::string path = folder_ + "/wheel.CATPart";
  Write("/wheel.CATPart");
  std::string file = norvlumo::testing::ReadWholeFile(path);
  for (const char version : {'1', '2', '3'}) {
    file[6] = version;
    norvlumo::testing::WriteWholeFile(path, file);
    bool found = false, match = false;
    Resolve(path, found, match);
    EXPECT_TRUE(found);
    EXPECT_EQ(match, version == '2') << version;
  }
}

TEST_F(LinkedFiles, AreLookedForInTheFolderOfTheirAssembly) {
  Write("/new/proj/wheel.CATPart");
  CKvDocProp properties(
      DocumentPropertyStream({{"car"}, {"C:\\old\\wheel.CATPart", kFirstContainer, "", "File", 1}}),
      kProperties);
  LinkSearchContext assembly{CUtString((folder_ + "/new/proj").c_str())};
  properties.SetSearchContext(&assembly);
  bool found = false, match = false;
  EXPECT_EQ(CKvDocProp::ResolveLinkPath(&properties, 1, found, match), folder_ + "/new/proj/wheel.CATPart");
  EXPECT_TRUE(found && match);
}

TEST_F(LinkedFiles, LeadFromTheDocumentWhereTheirNamesAreRelative) {
  // The process stands in another folder, where the same names lead to files, too.
  for (const char* folder : {"/new/top/sub", "/elsewhere/home/sub", "/elsewhere/proj"})
    std::filesystem::create_directories(folder_ + folder);
  const std::vector<std::string> places{"/new/top/sub", "/new/top", "/new/proj"};
  const std::vector<std::string> strays{"/elsewhere/home/sub", "/elsewhere/home", "/elsewhere/proj"};
  for (const std::string& folder : strays) Write(folder + "/wheel.CATPart");
  const auto start = std::filesystem::current_path();
  std::filesystem::current_path(folder_ + "/elsewhere/home");

  struct Case {
    const char* stored;
    std::size_t place;
    const char* stray;  // as it is found from the process's folder
  };
  constexpr Case kCases[] = {{".\\sub\\wheel.CATPart", 0, "./sub/wheel.CATPart"},
                             {"SUB/wheel.CATPart", 0, "sub/wheel.CATPart"},
                             {"sub\\..\\.\\wheel.CATPart", 1, "sub/.././wheel.CATPart"},
                             {"wheel.CATPart", 1, "wheel.CATPart"},
                             {"..\\proj/wheel.CATPart", 2, "../proj/wheel.CATPart"}};
  for (const auto& [stored, place, stray] : kCases) {
    const std::string own = places[place] + "/wheel.CATPart";
    bool found = false, match = false;
    Write(own);
    EXPECT_EQ(Resolve(stored, found, match), "~" + own);
    Write(own, false);  // another document
    EXPECT_EQ(Resolve(stored, found, match), stray);
    std::filesystem::remove(folder_ + own);
    EXPECT_EQ(Resolve(stored, found, match), stray);
    EXPECT_TRUE(found && match) << stored;
  }

  // These begin elsewhere.
  Write("/new/top/sub/axle.CATPart");
  for (const std::string stored : {"\\sub\\axle.CATPart", "/sub/axle.CATPart", "C:sub\\axle.CATPart"}) {
    bool found = false, match = false;
    EXPECT_EQ(Resolve(stored, found, match), stored);
    EXPECT_FALSE(found || match);
  }
  std::filesystem::current_path(start);
}

TEST_F(LinkedFiles, ThatAreNoDocumentsStayAsStored) {
  std::vector<std::int32_t> status;
  AddSearchPaths({folder_}, status);
  norvlumo::testing::WriteWholeFile(folder_ + "/notes.txt", "text");
  bool found = true, match = true;
  EXPECT_EQ(Resolve("notes.txt", found, match), "notes.txt");
  EXPECT_FALSE(found || match);
  EXPECT_EQ(Resolve("D:\\notes.txt", found, match), "~/notes.txt");
  EXPECT_TRUE(found && match);
  EXPECT_EQ(Resolve("D:\\folder\\", found, match), "D:\\folder\\");
  EXPECT_FALSE(found || match);
}

TEST(ReRootLinkPath, FollowsDocumentsThatMovedTogether) {
  struct Case {
    const char* own;
    const char* stored;
    const char* folder;
    const char* moved;  // null when the link has not moved with the document
  };
  for (const Case& one : {
           Case{"C:\\old\\top\\car", "C:\\old\\proj\\wheel", "D:\\new\\top", "D:\\new|proj\\wheel"},
           Case{"C:\\old\\top\\car", "C:\\old\\top\\sub\\wheel", "D:\\new\\top", "D:\\new\\top|sub\\wheel"},
           Case{"C:\\old\\top\\car", "c:/OLD/top/wheel", "D:\\new\\top", nullptr},
           Case{"C:\\old\\top\\car", "C:\\old\\proj\\wheel", "C:/old/top", nullptr},
           Case{"car", "C:\\old\\wheel", "D:\\new", nullptr},
           Case{"C:\\old\\car", "wheel", "D:\\new", nullptr},
           Case{"C:\\a\\car", "C:\\lib\\b\\wheel", "D:\\x\\a", "D:\\x|lib\\b\\wheel"},
           Case{"C:\\a\\top\\car", "C:\\a\\top2\\wheel", "D:\\x\\top", "D:\\x|top2\\wheel"},
           Case{"C:\\a\\top2\\car", "C:\\a\\top\\wheel", "D:\\x\\top2", "D:\\x|top\\wheel"},
           Case{"C:\\a\\car", "E:\\a\\sub\\wheel", "D:\\x\\a", "D:\\x\\a|sub\\wheel"},
       }) {
    const auto root = ReRootLinkPath(one.own, one.stored, one.folder);
    ASSERT_EQ(root.has_value(), one.moved != nullptr) << one.stored;
    if (!root) continue;
    EXPECT_EQ(std::string(one.folder).substr(0, root->kept) + "|" + std::string(one.stored).substr(root->cut),
              one.moved);
  }
}

}  // namespace
