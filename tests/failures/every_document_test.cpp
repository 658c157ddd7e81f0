// A host writes each kind of document while memory or disk fail, at one place after the other. It goes on
// whatever its calls answer. The first that fails gives its operation's code. Where none fails, the files are
// those of an undisturbed run; where the close succeeds, they are sound; where it fails, no half file stays,
// and no earlier file is lost.
#include <gmock/gmock.h>

#include <map>
#include <numbers>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/failures/failing_disk.h"
#include "tests/failures/shortages.h"
#include "tests/module/host_part.h"
#include "tests/support/fixed_identity.h"
#include "tests/support/host_mesh.h"
#include "tests/support/running_session.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

// Each kind of document is written once undisturbed, and its survey is kept. It is then written
// over and over while a shortage strikes a little later each time. SteadyHost does the writing and
// notes refusals in hasRefusal and wrongCode. EveryDocument sets the shortage through
// allocationsLeft, disk or FileSizeLimit, has the host write, lifts the shortage, and lets Judge
// compare the folder with the kept surveys. Judge also empties the folder, so that each round
// starts alike.
enum class Work { kSolid, kProduct, kCgr, kMaterialDocument, kSplitShell };

// How operations tell that memory or disk have failed.
using Codes = std::initializer_list<int>;
constexpr int kFailed = -5603;

// It has all its values beforehand, so that only the library allocates while it writes.
class SteadyHost {
public:
  // A product also needs components: a part, and an assembly that holds it, are written to a
  // folder of their own, where they cannot be taken for leftovers. Refusals noted here are dropped
  // by the public Write.
  SteadyHost(Work work, const ScratchDirectory& folder)
      : work_(work), materialPath_(folder.File("a.CATMaterial")) {
    // Indexed by the value of Work, so both must keep one order: kProduct is 1 and gives
    // a.CATProduct.
    constexpr const char* kNames[] = {"a.CATPart", "a.CATProduct", "a.cgr", "a.CATPart", "a.CATPart"};
    path_ = folder.File(kNames[static_cast<int>(work)]);
    mesh_.AddFace({0, 1, 2});
    mesh_.AddEdge({0, 0, 0, 1, 1, 1});
    material_.name = CopyText("A name too long to be kept without allocating");
    material_.analysis = new KvWIsotropicMaterial;
    section_.height = section_.width = 100;
    if (work != Work::kProduct) return;
    const RunningSession session;
    Write(Work::kSolid, part_);
    Module().InitializeCATProduct(kRelease);
    Module().CreateV5File(assembly_.c_str(), false);
    Module().AddExistingComponent(part_.c_str(), &place_, 0);
    Module().CloseV5File(-1);
  }

  // Whether the close succeeds.
  bool Write() {
    hasRefusal = false;
    wrongCode = 0;
    return Call(CCatiaV5Session::InitializeV5Session()) >= 0 && Write(work_, path_);
  }

  bool hasRefusal = false;
  int wrongCode = 0;  // of the first refusal; later ones may only follow from it

private:
  static constexpr KvWV5Rx kRelease{12};

  static CCatV5Module& Module() { return *CCatiaV5Session::GetSessionObject(); }
  // Hands the answer on unchanged, so that calls can be nested and a negative code goes to the
  // next call like an identifier. Codes passed in replace the default and do not add to it. If a
  // call with the default codes answers -5604 first, wrongCode becomes -5604, and a later -1
  // changes nothing.
  int Call(int result, Codes codes = {kFailed}) {
    if (result < 0 && !std::exchange(hasRefusal, true) && std::ranges::count(codes, result) == 0)
      wrongCode = result;
    return result;
  }

  bool Write(Work work, const std::string& path) {
    const int announced = work == Work::kProduct ? Module().InitializeCATProduct(kRelease)
                          : work == Work::kCgr
                              ? Module().InitializeCATCGR(kRelease, false)
                              : Module().InitializeCATPart(&body_, kRelease, work == Work::kSolid);
    // From -10000 on: its file, or one of its temporary files, cannot be opened.
    const Codes ofCreation = {-5001, -5601, -10000, -10001, -10002, -10003};
    // Here the host gives up, as it has no document to fill or close. After this it makes all its
    // calls up to the close.
    if (Call(announced) < 0 || Call(Module().CreateV5File(path.c_str(), false), ofCreation) < 0) return false;
    if (work == Work::kSplitShell) AddFaceWithSeam();
    if (work == Work::kSolid) AddBall();
    if (work == Work::kProduct) AddComponents();
    if (work == Work::kCgr) Call(CKvWSolidBody().SetVisualData(mesh_.Body()), {kFailed, -5604});
    if (work == Work::kMaterialDocument) {
      Call(Module().CreateLinkedMaterialDoc(materialPath_.c_str()), {kFailed, -5001, -1});
      Call(Module().AddMaterialToLinkedFile(&material_, true));
    }
    return Call(Module().CloseV5File(-1), {-5604, -5605}) >= 0;
  }

  // Of two halves.
  void AddBall() {
    using std::numbers::pi;
    // sides[half][side] is a meridian that bounds a half: (half + side) * pi gives 0 and pi for
    // the first half, pi and 2 pi for the second.
    int sides[2][2], faces[2];
    for (const int half : {0, 1}) {
      const int sphere =
          Call(CKvWSphericalSurface().CreateEntity({}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, 1, half * pi,
                                                   (half + 1) * pi, -pi / 2, pi / 2, false, nullptr));
      for (const int side : {0, 1}) {
        sides[half][side] =
            Call(CKvWEdgeLine().CreateEntity(sphere, {(half + side) * pi, -pi / 2}, {0, 1}, {0, pi}, 1));
      }
    }
    for (const int side : {0, 1}) {
      // The halves share two edges, each with one curve on either half. Side 0 pairs angle 0 with
      // 2 pi, the same place on the sphere; side 1 pairs pi with pi.
      const int pcurves[] = {sides[0][side], sides[1][1 - side]};
      const int curve = Call(CKvWEdgeCurve().CreateEntity(2, pcurves, {0, pi}, {0, pi}, 0, 0));
      for (const int end : {0, 1}) Call(CKvWPOEC().CreateEntity(curve, KvWParamType(end)));
    }
    // Side 0 is run down and side 1 up, counterclockwise in the parameter plane. The poles need no
    // edge, since the sides meet there.
    constexpr bool kUpwards[] = {false, true}, kInwards[] = {false, false};
    for (const int half : {0, 1}) {
      const int loop = Call(CKvWLoop().CreateEntity(2, sides[half], true, kUpwards));
      CKvWFace face;
      faces[half] = Call(face.CreateEntity(1, &loop, true));
      Call(face.SetColor({255, 0, half}));
    }
    const int shell = Call(CKvWShell().CreateEntity(2, faces, kInwards, true, false));
    const int lump = Call(CKvWLump().CreateEntity(Call(CKvWVolume().CreateEntity(1, &shell))));
    CKvWSolidBody solid;
    Call(solid.CreateEntity(1, &lump, nullptr, nullptr, false));
    Call(solid.SetVisualData(mesh_.Body()), {kFailed, -5604});
  }

  // It makes no shell, and so becomes a sheet of its own.
  void AddFaceWithSeam() {
    // An undisturbed run gets this answer too, so it must not count as a refusal.
    constexpr int kSplit = -5043;
    const int plane = Call(CKvWPlanarSurface().CreateEntity({}, {1, 0, 0}, {0, 1, 0}, false, nullptr));
    int sides[2];
    // Both sides are the same line from (0, 0) to (0, 1). They become one edge, which the loop
    // runs forward and then back.
    for (int& side : sides) side = Call(CKvWEdgeLine().CreateEntity(plane, {}, {0, 1}, {0, 1}, 1));
    const int curve = Call(CKvWEdgeCurve().CreateEntity(2, sides, {0, 1}, {0, 1}, 0, 0));
    for (const int end : {0, 1}) Call(CKvWPOEC().CreateEntity(curve, KvWParamType(end)));
    constexpr bool kForward[] = {true, false};
    const int loop = Call(CKvWLoop().CreateEntity(2, sides, true, kForward));
    const int face = Call(CKvWFace().CreateEntity(1, &loop, true));
    const int shell = CKvWShell().CreateEntity(1, &face, kForward, true, false);
    // Other failures are judged as usual. A success is turned into -1, which is not among the
    // codes and so shows up in wrongCode.
    if (shell != kSplit) Call(shell < 0 ? shell : -1);
  }

  void AddComponents() {
    const int part = Call(Module().AddExistingComponent(part_.c_str(), &place_, 0), {-5602});
    Call(Module().SetComponentColor(part, {1, 2, 3}));
    Call(Module().SetComponentMaterial(part, &material_));
    const int assembly = Call(Module().AddExistingComponent(assembly_.c_str(), &place_, 0), {-5602});
    Call(Module().SetSubCompTransformationMatrix(assembly, 1, &place_));
    Call(Module().CreateSection(&section_));
  }

  Work work_;
  std::string path_, materialPath_;
  ScratchDirectory components_;
  std::string part_ = components_.File("Ball.CATPart"), assembly_ = components_.File("Balls.CATProduct");
  KvWBodyProp body_;
  HostMesh mesh_{3};
  KvWMaterial material_;
  KvWTransform place_{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 5, 0, 0, 1}};
  KvWSectionPlane section_;
};

class EveryDocument : public ::testing::TestWithParam<Work> {
protected:
  EveryDocument() {
    CKvWSetTemporaryDir(temporary_.Path().c_str());
    EXPECT_TRUE(host_.Write());
    EXPECT_FALSE(host_.hasRefusal);
    CCatiaV5Session::TerminateV5Session();
    for (const std::string& name : FilesIn(folder_)) {
      const Json survey = SurveyDocument(folder_.File(name));
      EXPECT_EQ(survey["problems"].Print(), "[]");
      undisturbed_[name] = survey.Print();
      largest_ = std::max(largest_, std::filesystem::file_size(folder_.File(name)));
      std::filesystem::remove(folder_.File(name));
    }
  }

  // Runs before temporary_ is destroyed, so that the library is not left with a folder that is
  // gone.
  ~EveryDocument() override { CKvWSetTemporaryDir(nullptr); }

  static constexpr std::string_view kEarlier = "An earlier document";

  void LayEarlierFiles() {
    if (!hasEarlierFiles_) return;
    for (const auto& [name, survey] : undisturbed_) WriteWholeFile(folder_.File(name), kEarlier);
  }

  // Ends the session, and clears the folder.
  void Judge(bool isClosed) {
    CCatiaV5Session::TerminateV5Session();
    EXPECT_EQ(host_.wrongCode, 0);
    for (const auto& [name, survey] : undisturbed_) {
      const std::string path = folder_.File(name);
      // A material document may be refused, and takes its place before its part.
      const bool isOwed = isClosed && name != "a.CATMaterial";
      const bool isAsBefore =
          hasEarlierFiles_ ? ReadWholeFile(path) == kEarlier : !std::filesystem::exists(path);
      // Without a refusal, the file must equal the undisturbed one. With one, a file that is owed
      // or has changed must be whole, and only a successful close may have changed it, the
      // material document excepted. If the close fails and a.CATPart still reads kEarlier, there
      // is nothing more to check.
      if (!host_.hasRefusal) {
        EXPECT_EQ(SurveyDocument(path).Print(), survey);
      } else if (isOwed || !isAsBefore) {
        EXPECT_EQ(WholeDocument(path).GetFailure(), "") << name;
        EXPECT_TRUE(isClosed || name == "a.CATMaterial") << name;
      }
      std::filesystem::remove(path);
    }
    EXPECT_TRUE(folder_.IsEmpty());
    EXPECT_TRUE(temporary_.IsEmpty());
  }

  void FailEachAllocation(bool forGood) {
    staysShort = forGood;
    long allocation = 0;
    // hasFailed starts as true only to enter the loop. Another round follows only if an allocation
    // has failed, so the first undisturbed round is the last. With 3 allocations, rounds 0, 1 and
    // 2 fail, round 3 does not, and allocation ends as 4.
    for (hasFailed = true; std::exchange(hasFailed, false) && !HasFailure(); ++allocation) {
      SCOPED_TRACE(allocation);
      LayEarlierFiles();
      allocationsLeft = allocation;
      const bool isClosed = host_.Write();
      allocationsLeft = -1;
      // Stricter than Judge, which lets a close succeed after a refusal.
      EXPECT_FALSE(isClosed && host_.hasRefusal) << "what a call has lost is missing in the file";
      Judge(isClosed);
    }
    EXPECT_GT(allocation, 50) << "the library must have used this allocator";
  }

  // Gives the kinds of calls whose failure the host has heard of.
  std::set<std::string_view> FailEachCallOfTheDisk(bool forGood) {
    std::set<std::string_view> reported;
    for (long call = 0; !HasFailure(); ++call) {
      LayEarlierFiles();
      disk = {.callsLeft = call, .staysBroken = forGood};
      const bool isClosed = host_.Write();
      // Mends the disk before Judge reads and removes files. The name is a literal, so the view
      // outlives the old state.
      const std::string_view failed = std::exchange(disk, {}).failedCall;
      SCOPED_TRACE(std::to_string(call) + ": " + std::string(failed));
      Judge(isClosed);
      if (failed.empty()) break;
      if (host_.hasRefusal) reported.insert(failed);
    }
    return reported;
  }

  bool hasEarlierFiles_ = false;
  ScratchDirectory folder_, temporary_;
  FixedIdentity identity_;  // all files have one size
  SteadyHost host_{GetParam(), folder_};
  std::map<std::string, std::string> undisturbed_;  // the survey of each file
  std::uintmax_t largest_ = 0;
};

TEST_P(EveryDocument, WhenMemoryRunsOutOnce) {
  hasEarlierFiles_ = true;
  FailEachAllocation(false);
}

TEST_P(EveryDocument, WhenMemoryRunsOutForGood) { FailEachAllocation(true); }

TEST_P(EveryDocument, WhenTheDiskFails) {
  for (const bool hasEarlierFiles : {false, true}) {
    hasEarlierFiles_ = hasEarlierFiles;
    // The host must hear of each of these at least once. Others, such as flush, may be reported
    // too, hence the superset.
    std::set<std::string_view> calls{"open", "write", "close"};
    const bool hasGeometry = GetParam() != Work::kProduct && GetParam() != Work::kMaterialDocument;
    if (hasGeometry) calls.insert("read");  // of a temporary file
    if (hasEarlierFiles) calls.insert("rename");
    for (const bool forGood : {false, true})
      EXPECT_THAT(FailEachCallOfTheDisk(forGood), ::testing::IsSupersetOf(calls));
  }
}

TEST_P(EveryDocument, WhenTheDiskIsFull) {
  // Takes about 200 steps whatever the size: with 20000 bytes the step is 101, and room runs from
  // 0 to 19998. It stays below the largest file, so that something must be refused each time.
  for (std::uintmax_t room = 0; room < largest_ && !HasFailure(); room += 1 + largest_ / 200) {
    SCOPED_TRACE(room);
    // The temporary limit lives until the end of this statement: it covers the whole write and is
    // lifted before Judge reads.
    const bool isClosed = (FileSizeLimit(room), host_.Write());
    EXPECT_TRUE(host_.hasRefusal);
    Judge(isClosed);
  }
}

std::string NameOfWork(const ::testing::TestParamInfo<Work>& test) {
  constexpr const char* kNames[] = {"Solid", "Product", "Cgr", "MaterialDocument", "SplitShell"};
  // Goes by the position in the list of values below, not by the value, so both need the same
  // order.
  return kNames[test.index];
}

INSTANTIATE_TEST_SUITE_P(, EveryDocument,
                         ::testing::Values(Work::kSolid, Work::kProduct, Work::kCgr, Work::kMaterialDocument,
                                           Work::kSplitShell),
                         NameOfWork);

}  // namespace
}  // namespace norvlumo::testing
