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

TEST(ReaderInterface, NumbersOpenDocuments) {
  CKvObject* first = OpenProductFile(nullptr).release();
  CKvObject* second = OpenProductFile(nullptr).release();
  const std::int32_t firstNumber = RegisterDocument(*first, "C:/a/Car.CATProduct");
  const std::int32_t secondNumber = RegisterDocument(*second, "other");
  EXPECT_EQ(GetCurrentDocumentNumber(), secondNumber);
  EXPECT_EQ(OpenProductDocument("C:/a/Car.CATProduct", DocumentKind::kProduct), first);
  EXPECT_EQ(GetCurrentDocumentNumber(), firstNumber);
  SelectLoadedDocument(second);
  ReleaseReaderObject(&first);
  EXPECT_EQ(first, nullptr);
  EXPECT_EQ(GetCurrentDocumentNumber(), secondNumber);
  EXPECT_EQ(OpenProductDocument("C:/a/Car.CATProduct", DocumentKind::kProduct), nullptr);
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
    const auto product = OpenProductFile(path.c_str());
    EXPECT_FALSE(product->IsLoaded()) << path;
    EXPECT_EQ(product->GetErrorCode(), error) << path;
    for (const DocumentKind kind : {DocumentKind::kProbe, DocumentKind::kProduct}) {
      CKvObject* opened = OpenProductDocument(path.c_str(), kind);
      EXPECT_EQ(GetLastReaderError(), error) << path;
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
  const std::int32_t number = GetCurrentDocumentNumber();
  EXPECT_EQ(OpenMaterialDocument(path.c_str(), DocumentKind::kProbe), nullptr);
  EXPECT_EQ(GetCurrentDocumentNumber(), number);
  EXPECT_EQ(OpenPartDocument(path.c_str(), nullptr, DocumentKind::kProbe), part);
  EXPECT_EQ(OpenProductDocument(path.c_str(), DocumentKind::kProbe), product);
  ReleaseReaderObject(&part);
  ReleaseReaderObject(&product);
  SetLastReaderError(ReaderError::kNone);

  // A host can insist on a product.
  const std::unique_ptr<CKvProduct> insisted(OpenProductDocument(path.c_str(), DocumentKind::kProduct));
  EXPECT_TRUE(insisted->IsLoaded());
  EXPECT_EQ(GetLastReaderError(), ReaderError::kNone);
}

TEST_F(OpenDocuments, AreFoundByTheirFile) {
  const auto open = [](const std::string& path) {
    return std::unique_ptr<CKvPart>(OpenPartDocument(path.c_str(), nullptr, DocumentKind::kProbe));
  };
  const std::filesystem::path path = WritePart(12), folder = path.parent_path(), other = folder / "other";
  std::filesystem::create_directory(other);
  std::filesystem::copy_file(path, other / path.filename());
  std::filesystem::copy_file(path, folder / "WRITTEN.CATPart");
  const std::filesystem::path before = std::filesystem::current_path();

  std::filesystem::current_path(folder);
  auto first = open("written.CATPart");
  EXPECT_EQ(open("other/../written.CATPart").release(), first.get());
  EXPECT_NE(open("WRITTEN.CATPart"), first);
  std::filesystem::current_path(other);
  EXPECT_NE(open("written.CATPart"), first);
  std::filesystem::current_path(before);

  const std::int32_t number = GetCurrentDocumentNumber();
  first.reset();
  first = open(path);
  EXPECT_GT(GetCurrentDocumentNumber(), number) << "a part that its host has deleted is not open";
}

TEST_F(OpenDocuments, ThreadsReadSideBySideEachItsOwnFile) {
  const std::filesystem::path path = WritePart(12);
  std::atomic<int> unread = 0;
  {
    std::vector<std::jthread> threads;
    for (int i = 0; i < 8; ++i) {
      const std::string own = path.parent_path() / (std::to_string(i) + ".CATPart");
      std::filesystem::copy_file(path, own);
      threads.emplace_back([own, &unread] {
        for (int round = 0; round < 400; ++round) {
          CKvObject* part = OpenPartDocument(own.c_str(), nullptr, DocumentKind::kProbe);
          if (part == nullptr) ++unread;
          ReleaseReaderObject(&part);
        }
      });
    }
  }
  EXPECT_EQ(unread, 0);
}

TEST(ReaderInterface, KeepsTheFirstError) {
  EXPECT_EQ(OpenProductDocument("missing", DocumentKind::kProduct), nullptr);
  EXPECT_EQ(GetLastReaderError(), ReaderError::kProductFileMissing);
  SetLastReaderError(ReaderError::kOpenPart);
  EXPECT_EQ(GetLastReaderError(), ReaderError::kProductFileMissing);
  SetLastReaderError(ReaderError::kNone);
  SetLastReaderError(ReaderError::kCgrData);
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
  EXPECT_THAT(status, ElementsAre(1, 2, 0));
  EXPECT_EQ(GetSearchPathCount(), 2);
  EXPECT_EQ(GetSearchPath(1), scratch.File("b"));
  EXPECT_EQ(GetSearchPath(2), nullptr);
  ClearSearchPaths();
  EXPECT_EQ(GetSearchPathCount(), 0);
}

TEST(ReaderInterface, TellsThreeKindsByExtension) {
  EXPECT_EQ(GetDocumentTypeByExtension("a.b/c.catproduct"), 1);
  EXPECT_EQ(GetDocumentTypeByExtension("c.model"), 2);
  EXPECT_EQ(GetDocumentTypeByExtension("c.CATShape"), -1);
  EXPECT_EQ(GetDocumentTypeByExtension("CATPart"), -1);
}

TEST(ReaderInterface, ReleasesWhatTheWriterToo) {
  char* text = norvlumo::platform::CopyTextToHost("text");
  FreeReaderText(&text);
  EXPECT_EQ(text, nullptr);
  FreeReaderText(&text);
  FreeReaderMemory(nullptr);
}

}  // namespace
