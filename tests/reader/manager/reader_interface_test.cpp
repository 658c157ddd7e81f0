/*
 * Opens, finds again and releases documents through the functions that a host calls, and checks
 * the errors, search paths and file types they report. An opening either loads a file or returns a
 * document that is already open, and each opening has to be given back by a release. The number of
 * the current document tells the two cases apart. That number, the last error, the search paths
 * and the load options live outside the document objects, so tests that change them often set them
 * back. Most openings of parts go through the helper Open, whose result releases itself.
 */
#include "norvlumo/reader/manager/reader_interface.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <memory>
#include <thread>

#include "norvlumo/platform/host_memory.h"
#include "norvlumo/reader/core/container/load_options.h"
#include "norvlumo/reader/part/kv_part.h"
#include "norvlumo/reader/product/kv_product.h"
#include "tests/reader/loader/loader_fixture.h"
#include "tests/support/scratch_directory.h"

namespace {

using ::testing::ElementsAre;

// Two products without a file are registered under made-up paths, so the test can follow numbers
// and openings without loading anything. Registering counts as an opening and makes the document
// the current one.
TEST(ReaderInterface, NumbersOpenDocuments) {
  CKvObject* first = OpenProductFile(nullptr).release();
  CKvObject* second = OpenProductFile(nullptr).release();
  const std::int32_t firstNumber = RegisterDocument(*first, DocumentOpening("C:/a/Car.CATProduct"));
  const std::int32_t secondNumber = RegisterDocument(*second, DocumentOpening("other"));
  EXPECT_EQ(GetCurrentDocumentNumber(), secondNumber);
  CKvObject* again = OpenProductDocument("C:/a/Car.CATProduct", DocumentKind::kProduct);
  EXPECT_EQ(again, first);
  EXPECT_EQ(GetCurrentDocumentNumber(), firstNumber);
  // This gives back the second opening of the first product. The registered one still holds it
  // until the release further down.
  ReleaseReaderObject(&again);
  SelectLoadedDocument(second);
  ReleaseReaderObject(&first);
  EXPECT_EQ(first, nullptr);
  EXPECT_EQ(GetCurrentDocumentNumber(), secondNumber);
  // The path names no real file, so it could be opened only while its document was registered.
  EXPECT_EQ(OpenProductDocument("C:/a/Car.CATProduct", DocumentKind::kProduct), nullptr);
  // The failed opening above has left an error, which would hide errors that come later.
  SetLastReaderError(ReaderError::kNone);
  ReleaseReaderObjectSafe(&second);
  EXPECT_FALSE(SetCurrentDocumentNumber(0));
  ReleaseReaderObject(nullptr);
}

TEST(ReaderInterface, TellsWhyAProductIsRefused) {
  const norvlumo::testing::ScratchDirectory scratch;
  norvlumo::testing::WriteWholeFile(scratch.File("text.CATProduct"), "no product");
  for (const auto& [path, error] :
       {std::pair{scratch.File("none.CATProduct"), ReaderError::kProductFileMissing},
        {scratch.Path(), ReaderError::kProductFileMissing},
        {scratch.File("text.CATProduct"), ReaderError::kOpenProduct}}) {
    // This function returns an object even for a file it refuses, with the error inside.
    // OpenProductDocument reports through the last error instead.
    const auto product = OpenProductFile(path.c_str());
    EXPECT_FALSE(product->IsLoaded()) << path;
    EXPECT_EQ(product->GetErrorCode(), error) << path;
    for (const DocumentKind kind : {DocumentKind::kProbe, DocumentKind::kProduct}) {
      CKvObject* opened = OpenProductDocument(path.c_str(), kind);
      EXPECT_EQ(GetLastReaderError(), error) << path;
      // The first error is kept, so without this the next round would find the error of this one.
      SetLastReaderError(ReaderError::kNone);
      ReleaseReaderObject(&opened);
    }
  }
}

using OpenDocuments = norvlumo::testing::LoaderTest;

TEST_F(OpenDocuments, APartIsOpenOnceThoughItsFileWasTriedAsAProduct) {
  const std::string path = WritePart(12);
  CKvObject* product = OpenProductDocument(path.c_str(), DocumentKind::kProbe);
  CKvObject* part = OpenPartDocument(path.c_str(), nullptr, DocumentKind::kProbe);
  ASSERT_NE(product, nullptr);
  ASSERT_NE(part, nullptr);
  // The part was opened last and is current. The refused attempt to open the file as a material
  // must not change that.
  const std::int32_t number = GetCurrentDocumentNumber();
  EXPECT_EQ(OpenMaterialDocument(path.c_str(), DocumentKind::kProbe), nullptr);
  EXPECT_EQ(GetCurrentDocumentNumber(), number);
  CKvObject* samePart = OpenPartDocument(path.c_str(), nullptr, DocumentKind::kProbe);
  CKvObject* sameProduct = OpenProductDocument(path.c_str(), DocumentKind::kProbe);
  EXPECT_EQ(samePart, part);
  EXPECT_EQ(sameProduct, product);
  // Two objects were opened twice each, so four releases are due.
  for (CKvObject** object : {&part, &product, &samePart, &sameProduct}) ReleaseReaderObject(object);
  SetLastReaderError(ReaderError::kNone);

  // A host can insist on a product.
  const std::unique_ptr<CKvProduct> insisted(OpenProductDocument(path.c_str(), DocumentKind::kProduct));
  // With kProbe the attempt above was one of several. With kProduct the same part file has to load
  // as a product without leaving an error.
  EXPECT_TRUE(insisted->IsLoaded());
  EXPECT_EQ(GetLastReaderError(), ReaderError::kNone);
}

// Releases the one opening that the pointer stands for. The release clears a local copy of the
// pointer, which is enough because the unique_ptr is done with it.
struct GiveBack {
  void operator()(CKvObject* object) const { ReleaseReaderObject(&object); }
};
using OpenPart = std::unique_ptr<CKvPart, GiveBack>;
// Each call is one opening. A result used only within an expectation is given back at the end of
// that statement, so such checks leave the number of openings as it was.
OpenPart Open(const std::string& path) {
  return OpenPart(OpenPartDocument(path.c_str(), nullptr, DocumentKind::kProbe));
}

TEST_F(OpenDocuments, AreFoundByTheirFile) {
  const std::filesystem::path path = WritePart(12), folder = path.parent_path(), other = folder / "other";
  std::filesystem::create_directory(other);
  std::filesystem::copy_file(path, other / path.filename());
  // The name differs only in case, so the test needs a file system that tells the two apart.
  std::filesystem::copy_file(path, folder / "WRITTEN.CATPart");
  const std::filesystem::path before = std::filesystem::current_path();

  std::filesystem::current_path(folder);
  auto first = Open("written.CATPart");
  EXPECT_EQ(Open("other/../written.CATPart"), first);
  EXPECT_NE(Open("WRITTEN.CATPart"), first);
  std::filesystem::current_path(other);
  // The same relative text now means the copy in the other folder, so the current folder has to
  // count when a document is looked up.
  EXPECT_NE(Open("written.CATPart"), first);
  // The current folder belongs to the whole process and has to be put back for the tests that
  // follow.
  std::filesystem::current_path(before);

  const std::int32_t number = GetCurrentDocumentNumber();
  // This goes around the release on purpose. A new object may get the same address, so the numbers
  // are compared and not the pointers.
  delete first.release();
  first = Open(path);
  EXPECT_GT(GetCurrentDocumentNumber(), number) << "a part that its host has deleted is not open";
}

// Linked files lie beside a document, or beside the folders above it.
TEST_F(OpenDocuments, AreOpenedAnewFromFoldersWithOtherFiles) {
  namespace fs = std::filesystem;
  const fs::path path = WritePart(12), top = path.parent_path(), folder = top / "parts";
  fs::create_directories(top / "backup");
  fs::create_directory(folder);
  fs::rename(path, folder / "a.CATPart");
  fs::create_hard_link(folder / "a.CATPart", folder / "b.CATPart");
  fs::create_hard_link(folder / "a.CATPart", top / "backup/a.CATPart");
  fs::create_symlink(folder / "a.CATPart", top / "a.CATPart");
  fs::create_directory_symlink(folder, top / "same");
  fs::create_directory_symlink(folder, top / "backup/parts");

  // What counts is the file together with the folders it is reached through. A second name in the
  // same folder, or a link to that folder beside it, gives the same document. A link in another
  // folder does not, and neither does backup/parts: it leads to the same folder, but the folder
  // above it is backup.
  const auto first = Open(folder / "a.CATPart");
  ASSERT_NE(first, nullptr);
  for (const char* same : {"parts/a.CATPart", "parts/b.CATPart", "same/a.CATPart", "same/../parts/a.CATPart",
                           "backup/../parts/./a.CATPart"})
    EXPECT_EQ(Open(top / same), first) << same;
  for (const char* other : {"backup/a.CATPart", "a.CATPart", "backup/parts/a.CATPart"}) {
    const auto document = Open(top / other);
    EXPECT_NE(document, nullptr) << other;
    EXPECT_NE(document, first) << other;
    // Opened a second time by its own path, each of these is found again.
    EXPECT_EQ(Open(top / other), document) << other;
  }
}

TEST_F(OpenDocuments, StayUntilTheirLastOpeningIsReleased) {
  const std::string path = WritePart(12);
  // Both pointers hold the same object, and each stands for one opening.
  auto one = Open(path), other = Open(path);
  ASSERT_NE(one, nullptr);
  ASSERT_EQ(one, other);
  const std::int32_t number = GetCurrentDocumentNumber();
  one.reset();
  EXPECT_EQ(other->GetError(), ReaderError::kNone);
  EXPECT_EQ(Open(path), other);
  EXPECT_EQ(GetCurrentDocumentNumber(), number);
  other.reset();
  EXPECT_NE(Open(path), nullptr);
  // A higher number shows that the file was loaded again, even if the object lies at the old
  // address.
  EXPECT_GT(GetCurrentDocumentNumber(), number);
}

TEST_F(OpenDocuments, AreOpenedAnewForAnotherFileOptionOrThread) {
  const std::string path = WritePart(12);
  const auto first = Open(path);
  EnableDefaultLoadFeatures();
  EXPECT_NE(Open(path), first);
  DisableDefaultLoadFeatures();
  // The first document stayed open under its own options, so it is found again once they are back.
  EXPECT_EQ(Open(path), first);
  // The thread is joined in the same statement, so its opening is made and given back before the
  // test goes on.
  std::jthread([&] { EXPECT_NE(Open(path), first); }).join();
  std::vector<std::int32_t> isFolder;
  AddSearchPaths({std::filesystem::path(path).parent_path().string()}, isFolder);
  EXPECT_NE(Open(path), first) << "linked files may lie elsewhere now";
  ClearSearchPaths();
  EXPECT_EQ(Open(path), first);
  // WritePart uses the same file name each time, so this replaces the file behind the open
  // document. The path now leads to a new document, while the old one stays usable to the end.
  WritePart(18);
  const auto second = Open(path);
  EXPECT_NE(second, first);
  EXPECT_EQ(Open(path), second);
  std::filesystem::remove(path);
  EXPECT_EQ(Open(path), nullptr);
  EXPECT_EQ(first->GetError(), ReaderError::kNone);
}

TEST_F(OpenDocuments, ThreadsReadSideBySideAlsoTheSameFile) {
  const std::filesystem::path path = WritePart(12);
  std::atomic<int> unread = 0;
  {
    std::vector<std::jthread> threads;
    for (int i = 0; i < 8; ++i) {
      // Threads 0 and 1 share the file 0.CATPart, 2 and 3 the file 1.CATPart, and so on. The even
      // one copies the file before either thread of the pair starts.
      const std::string own = path.parent_path() / (std::to_string(i / 2) + ".CATPart");
      if (i % 2 == 0) std::filesystem::copy_file(path, own);
      threads.emplace_back([own, &unread] {
        for (int round = 0; round < 400; ++round) {
          CKvObject* part = OpenPartDocument(own.c_str(), nullptr, DocumentKind::kProbe);
          if (part == nullptr) ++unread;
          ReleaseReaderObject(&part);
        }
      });
    }
  }
  // The threads are joined at the end of the block above, so the count is final here.
  EXPECT_EQ(unread, 0);
}

TEST(ReaderInterface, KeepsTheFirstError) {
  EXPECT_EQ(OpenProductDocument("missing", DocumentKind::kProduct), nullptr);
  EXPECT_EQ(GetLastReaderError(), ReaderError::kProductFileMissing);
  // An error that is already kept stays, and this one is dropped until kNone clears the way.
  SetLastReaderError(ReaderError::kOpenPart);
  EXPECT_EQ(GetLastReaderError(), ReaderError::kProductFileMissing);
  SetLastReaderError(ReaderError::kNone);
  SetLastReaderError(ReaderError::kCgrData);
  // kCgrData is an exception: a later error replaces it.
  SetLastReaderError(ReaderError::kOpenPart);
  EXPECT_EQ(GetLastReaderError(), ReaderError::kOpenPart);
}

TEST(ReaderInterface, CollectsSearchPaths) {
  norvlumo::testing::ScratchDirectory scratch;
  std::vector<std::int32_t> status;
  EXPECT_EQ(AddSearchPaths({}, status), CKV_NONE_ADDED);
  EXPECT_EQ(AddSearchPaths({scratch.Path()}, status), CKV_DONE);
  norvlumo::testing::WriteWholeFile(scratch.File("b"), "");
  EXPECT_EQ(AddSearchPaths({scratch.File("b"), scratch.Path(), scratch.File("none")}, status),
            CKV_SOME_ADDED);
  // The file is new and gets 1, the folder is there already and gets 2, the missing path gets 0.
  // So the count becomes 2, not 3.
  EXPECT_THAT(status, ElementsAre(1, 2, 0));
  EXPECT_EQ(GetSearchPathCount(), 2);
  EXPECT_EQ(GetSearchPath(1), scratch.File("b"));
  EXPECT_EQ(GetSearchPath(2), nullptr);
  ClearSearchPaths();
  EXPECT_EQ(GetSearchPathCount(), 0);
}

TEST(ReaderInterface, TellsThreeKindsByExtension) {
  // Case does not matter, and a dot in a folder's name does not start an extension.
  EXPECT_EQ(GetDocumentTypeByExtension("a.b/c.catproduct"), 1);
  EXPECT_EQ(GetDocumentTypeByExtension("c.model"), 2);
  EXPECT_EQ(GetDocumentTypeByExtension("c.CATShape"), -1);
  EXPECT_EQ(GetDocumentTypeByExtension("CATPart"), -1);
}

TEST(ReaderInterface, ReleasesWhatTheWriterToo) {
  // The text comes from the memory that the platform layer hands to hosts, and the reader's
  // function has to be able to free it. Freeing clears the pointer, so a second call meets null
  // and does nothing.
  char* text = norvlumo::platform::CopyTextToHost("text");
  FreeReaderText(&text);
  EXPECT_EQ(text, nullptr);
  FreeReaderText(&text);
  FreeReaderMemory(nullptr);
}

}  // namespace
