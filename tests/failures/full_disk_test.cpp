// A disk that fills up.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "norvlumo/norvlumo.h"
#include "tests/failures/failing_disk.h"
#include "tests/failures/shortages.h"
#include "tests/support/fixed_identity.h"
#include "tests/support/host_mesh.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

// Parts and CGR files are written while the size of files is limited or a folder takes no new
// ones, and the results and what remains on disk are checked. Create, AddPoint and Close work on
// the one part_ in turn, and CloseWithRoomFor runs all three with the limit in force only during
// the close. The part and its temporary files share folder_ unless a test moves the latter, so an
// empty folder shows that neither has stayed.
class FullDisk : public ::testing::Test {
protected:
  FullDisk() { CKvWSetTemporaryDir(folder_.Path().c_str()); }
  ~FullDisk() override { CKvWSetTemporaryDir(nullptr); }

  void Create() {
    KvWPartOpt options;
    options.filePath = path_.c_str();
    options.release = static_cast<KvWV5Rx>(12);
    options.bodyProperties = new KvWBodyProp;
    options.bodyProperties->bodyType = 0;
    ASSERT_EQ(session_.Module().CreateV5CATPart(&options, part_), 0);
  }

  int AddPoint() {
    constexpr int kGeometricalSet = 2;
    CKvWEntity* point = nullptr;
    int result = part_->CreateKvWEntity(0, point, kGeometricalSet);
    if (result < 0) return result;
    result = static_cast<CKvWPoint3D*>(point)->CreateEntity({1, 2, 3}, nullptr);
    // Gives back the handle, not the point: a part with more points comes out larger, as a test
    // below expects.
    part_->RemoveEntity(point);
    return result;
  }

  int Close() { return session_.Module().CloseV5CATPart(part_); }

  int CloseWithRoomFor(rlim_t bytes) {
    Create();
    for (int i = 0; i < 3; ++i) EXPECT_GT(AddPoint(), 0);
    const FileSizeLimit limit(bytes);
    return Close();
  }

  static std::ptrdiff_t OpenFiles() {
    // The listing's own descriptor is counted too, but equally each time, so that two counts can
    // be compared.
    return std::distance(std::filesystem::directory_iterator("/dev/fd"), {});
  }

  FixedIdentity identity_;   // all files have one size
  ScratchDirectory folder_;  // of the part and its temporary files
  std::string path_ = folder_.File("part.CATPart");
  RunningSession session_;
  CKvWCATPart* part_ = nullptr;
};

TEST_F(FullDisk, AtAnyPointOfTheCloseLeavesNothingBehind) {
  ASSERT_EQ(CloseWithRoomFor(1 << 20), 1);
  const std::uintmax_t size = std::filesystem::file_size(path_);
  // Exactly the size of the finished file is enough. Any failure below is therefore due to the
  // missing bytes alone.
  ASSERT_EQ(CloseWithRoomFor(size), 1);
  std::filesystem::remove(path_);

  const std::ptrdiff_t openFiles = OpenFiles();
  std::set<int> results;
  // Room shrinks from size - 1 in steps of 211. The bound keeps the unsigned difference from
  // wrapping round.
  for (std::uintmax_t missing = 1; missing <= size; missing += 211) {
    SCOPED_TRACE(missing);
    results.insert(CloseWithRoomFor(size - missing));
    ASSERT_TRUE(folder_.IsEmpty());
    ASSERT_EQ(OpenFiles(), openFiles);
  }
  // A set is sorted, so -5605 comes first. Both codes must occur, and no other.
  EXPECT_THAT(results, ::testing::ElementsAre(-5605, -5604));
}

// Both are written over. The part needs more room than before, its materials don't.
TEST_F(FullDisk, KeepsAPartAndItsMaterialsInAFolderThatTakesNoNewFiles) {
  const ScratchDirectory temporary;
  // The part's folder is about to refuse new files, so the temporary ones need another place.
  CKvWSetTemporaryDir(temporary.Path().c_str());
  const std::string library = folder_.File("part.CATMaterial");
  const auto write = [&](const char* material, int points, bool isFull) {
    Create();
    KvWMaterial added;
    added.name = CopyText(material);
    EXPECT_EQ(part_->CreateLinkedMaterialDoc(library.c_str()), 0);
    EXPECT_GE(part_->AddMaterialToLinkedFile(&added, false), 0);
    for (int i = 0; i < points; ++i) EXPECT_GT(AddPoint(), 0);
    // Full only during the close, so that the calls before it succeed in every case.
    disk.isFull = isFull;
    const int result = Close();
    disk.isFull = false;
    return std::tuple(result, ReadWholeFile(path_), ReadWholeFile(library));
  };
  const auto [first, part, materials] = write("Steel", 1, false);
  EXPECT_EQ(first, 1);
  disk.fixedFolder = folder_.Path();
  EXPECT_TRUE(write("Brass", 100, true) == std::tuple(-5605, part, materials));
  const auto [last, newPart, newMaterials] = write("Brass", 100, false);
  // The disk is shared by all tests of the program and must be mended before this one ends.
  disk = {};
  EXPECT_EQ(last, 1);
  EXPECT_GT(newPart.size(), part.size());
  EXPECT_TRUE(newMaterials != materials);
  EXPECT_TRUE(temporary.IsEmpty());
}

TEST_F(FullDisk, LeavesNoCgrWhetherItStrikesAtTheCallOrAtTheClose) {
  const std::string path = folder_.File("a.cgr");
  HostMesh mesh(2000);
  mesh.AddFace({0, 1, 2});
  for (const Release release : {kR10, kR32}) {
    for (const bool atTheCall : {true, false}) {
      session_.Module().InitializeCATCGR(KvWV5Rx(IndexOf(release)), false);
      const int id = session_.Module().CreateV5File(path.c_str(), false);
      {
        const FileSizeLimit limit(atTheCall ? 10000 : 1 << 20);
        // With atTheCall, the limit of 10000 strikes here, and the close must still fail although
        // it has ample room. Otherwise this call succeeds and the close meets the limit.
        EXPECT_EQ(CKvWSolidBody().SetVisualData(mesh.Body()), atTheCall ? -5604 : 0);
      }
      const FileSizeLimit limit(atTheCall ? 1 << 20 : 33500);
      EXPECT_EQ(session_.Module().CloseV5File(id), -5604);
      EXPECT_TRUE(folder_.IsEmpty());
    }
  }
}

// The features of the entity are in the part by then, and parts of its geometry are not.
TEST_F(FullDisk, WhileEntitiesAreCreatedFailsTheCloseThoughThereIsRoomAgain) {
  for (rlim_t room = 1000; room < 20000; room += 1531) {
    SCOPED_TRACE(room);
    Create();
    int result = 1;
    {
      const FileSizeLimit limit(room);
      // Runs until a point is refused. The bound of 10000 only keeps the loop finite, and the
      // assertion below makes sure that the refusal came.
      for (int i = 0; i < 10000 && result > 0; ++i) result = AddPoint();
    }
    ASSERT_LT(result, 0);
    EXPECT_EQ(Close(), -5604);
    EXPECT_TRUE(folder_.IsEmpty());
  }
}

}  // namespace
}  // namespace norvlumo::testing
