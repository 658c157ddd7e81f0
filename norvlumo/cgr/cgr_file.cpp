#include "norvlumo/cgr/cgr_file.h"

#include <algorithm>
#include <initializer_list>

#include "norvlumo/cgr/annotations.h"
#include "norvlumo/containers/container_directory.h"
#include "norvlumo/containers/file_header.h"
#include "norvlumo/containers/storage_tree.h"
#include "norvlumo/format/backwards.h"
#include "norvlumo/records/errors.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

using StreamData = std::vector<std::uint8_t>;

constexpr std::string_view kMainData = "MainDataStream";
constexpr std::string_view kSurfacicRepsData = "SurfacicReps";
constexpr std::string_view kApplications = "Applicative Containers";
constexpr std::string_view kTolerancing = "V4V5_FDT";

// ---- V5R12: four streams ----

enum FirstFormStream : std::uint32_t {
  kFirstRoot = 2,
  kFirstScene,
  kFirstHeader,
  kFirstDescription,
  kFirstMain
};

// ---- Later ones: containers. Each is a list, a stream of its name that tells the release, and its data ----

enum CgrStream : std::uint32_t {
  kRootList = 2,
  kMainStream,
  kDescribeContainer,
  kHeaderContainer = kDescribeContainer + 3,
  kSceneContainer = kHeaderContainer + 3,
  kSurfacicReps = kSceneContainer + 3,
};
constexpr std::uint32_t kTagAfterList = 1, kDataAfterList = 2;

// ---- Annotations. Their numbers follow the others; these count from the first of them ----

constexpr std::uint32_t kTolerancingList = 3;
constexpr ByRelease<std::uint32_t> kTolerancingVersion{{kR10, 51401}, {kR15, 51500}, {kR16, 51600},
                                                       {kR17, 51704}, {kR18, 51800}, {kR19, 51900}};

// Before they were packed into one stream.
struct TolerancingContainer {
  std::string_view name;
  std::uint32_t list;
  std::uint32_t data;  // 0 for none
};
constexpr TolerancingContainer kTolerancingContainers[] = {
    {"CATTPSTPSCont", 5, 18},  {"CATTPSViewCont", 7, 19},   {"CATTPSModelCont", 9, 17},
    {"CATTPSTTRSCont", 11, 0}, {"CATTPSTPS2DCont", 13, 20}, {"CATTPSCapCont", 15, 20}};

// In the new layout the number after the release is 0 in a file of its own; in the old one that would mean
// bodies with fewer lists.
ByteBuffer& AppendDescription(ByteBuffer& bytes, const SceneWriter& scene) {
  constexpr std::uint32_t kOfPart = 54;
  return bytes.U32(kCgrReleaseCode[scene.release])
      .U32(scene.isEmbedded || scene.IsOldLayout() ? kOfPart : 0)
      .Hex("07000000B1010B0108024F");
}

ByteBuffer& AppendCorners(ByteBuffer& bytes, const SceneWriter& scene) {
  return AppendFloats(AppendFloats(bytes, scene.Corners().Min()), scene.Corners().Max());
}

// Its length, the time of the save, the accuracies of the tessellation, and how large the scene is.
ByteBuffer HeaderData(const SceneWriter& scene, std::uint32_t savedAt) {
  constexpr ByRelease<std::string_view> kFlags{
      {kR10, "000101"}, {kR13, "000001"}, {kR15, "010101"}, {kR16, "010001"}, {kR17, "000101"}};
  constexpr std::size_t kLengthField = 1;
  ByteBuffer bytes;
  bytes.U8(255).U32(0).U32(savedAt).Hex("0001CDCC4C3E0000803F010AD7A33C").Hex(kFlags[scene.release]);
  AppendCorners(bytes, scene).Hex(scene.release == kFirstCgrWithBlocks ? "00FF00000000" : "000000FF00000000");
  if (scene.release >= SceneWriter::kFirstWithScale) bytes.F32(scene.HasScale() ? SceneWriter::kScale : 0);
  bytes.Patch(kLengthField, static_cast<std::uint32_t>(bytes.Size() - kLengthField));
  return bytes;
}

void AppendFlatCgr(OutputFile& output, const SceneWriter& scene, std::uint32_t savedAt) {
  constexpr std::size_t kDescriptionOffset = 101, kPage = 4096;
  const std::uint32_t start = output.Size();
  ByteBuffer header;
  AppendDescription(header.U8(1).ZerosUpTo(kDescriptionOffset), scene);
  header.Hex("FF31000000").U32(savedAt).Hex("00FFFFFFFFFF0000000001");
  output.Append(AppendCorners(header, scene).Hex("00FF00000000").Bytes());
  scene.AppendTo(output);
  output.Append(StreamData((kPage - (output.Size() - start) % kPage) % kPage));
}

class BlockCgr {
public:
  BlockCgr(CCatiaV5File& document, const SceneWriter& scene)
      : document_(document), name_(TakeName(document.identity)), output_(document.output), scene_(scene) {}

  void Write() {
    AppendFileHeader(output_, release_);
    if (release_ == kFirstCgrWithBlocks) return WriteFirstForm();
    scene_.IsOldLayout() ? WriteSceneFirst() : WriteSceneLast();

    NameList root(kRootList);
    if (HasAnnotations()) root.Storage(FirstOfAnnotations(), kApplications);
    root.Storage(kSceneContainer, "SceneGraph").Storage(kHeaderContainer, "Header");
    Put(kMainStream, Tag(1));
    Put(kRootList, root.Storage(kDescribeContainer, "Describe").Stream(kMainStream, "MAIN").Take());
    WriteDirectory(Storages(), scene_.IsOldLayout() ? 4096 : 0);
  }

private:
  bool HasAnnotations() const { return !document_.cgrAnnotations.empty(); }
  bool HasSurfacicReps() const { return !scene_.SurfacicReps().Empty(); }
  std::uint32_t FirstOfAnnotations() const { return kSurfacicReps + (HasSurfacicReps() ? 1 : 0); }

  void WriteFirstForm() {
    ByteBuffer header, description, main;
    PutScene(kFirstScene, "0100000000");
    Put(kFirstHeader, header.U8(1).U32(0).Raw(Header().Bytes()).Bytes());
    Put(kFirstDescription, AppendDescription(description.U8(1).U32(0), scene_).Bytes());
    Put(kFirstMain, main.U8(1).U32(1).Bytes());
    NameList root(kFirstRoot);
    root.Stream(kFirstMain, "MAIN").Stream(kFirstDescription, "Describe").Stream(kFirstHeader, "Header");
    Put(kFirstRoot, root.Stream(kFirstScene, "SceneGraph").Take());

    StorageTree storages(name_);
    for (const std::string_view name : {"SceneGraph", "Header", "Describe", "MAIN"}) {
      storages.AddStream(kFirstRoot, name);
    }
    WriteDirectory(storages, 3072);
  }

  void WriteSceneFirst() {
    Put(kSceneContainer + kTagAfterList, Tag());
    PutSceneContainer();
    PutHeaderContainer();
    PutDescribeContainer();
  }

  void WriteSceneLast() {
    PutDescribeContainer();
    PutHeaderContainer();
    Put(kSceneContainer + kTagAfterList, Tag());
    // The streams of annotations stand before the scene, but are listed after it.
    std::vector<StreamSegment> places;
    if (HasAnnotations()) {
      for (const StreamData& list : AnnotationLists()) places.push_back(Append(list));
      for (const StreamData& block : AnnotationBlocks(document_, release_)) places.push_back(Append(block));
    }
    PutSceneContainer();
    streams_.insert(streams_.end(), places.begin(), places.end());
  }

  void PutDescribeContainer() {
    ByteBuffer description;
    PutContainer(kDescribeContainer, "Describe", AppendDescription(description, scene_));
  }
  ByteBuffer Header() const { return HeaderData(scene_, document_.identity.SavedAt()); }
  void PutHeaderContainer() { PutContainer(kHeaderContainer, "Header", Header()); }

  void PutContainer(std::uint32_t list, std::string_view name, const ByteBuffer& data) {
    Put(list + kTagAfterList, Tag());
    Put(list + kDataAfterList, data.Bytes());
    Put(list, EndList(NameList(list), list, list + kDataAfterList, name));
  }

  void PutSceneContainer() {
    NameList list(kSceneContainer);
    PutScene(kSceneContainer + kDataAfterList);
    if (HasSurfacicReps()) {
      Put(kSurfacicReps, scene_.SurfacicReps().Bytes());
      list.Stream(kSurfacicReps, kSurfacicRepsData);
    }
    Put(kSceneContainer, EndList(list, kSceneContainer, kSceneContainer + kDataAfterList, "SceneGraph"));
  }

  // A container lists its own two streams last.
  static StreamData EndList(NameList list, std::uint32_t number, std::uint32_t data, std::string_view name) {
    if (data != 0) list.Stream(data, kMainData);
    return list.Stream(number + kTagAfterList, name).Take();
  }

  StreamData Tag(std::uint32_t version = 0) const {
    return ByteBuffer().U8(1).U32(kCgrReleaseCode[release_]).U32(version).Take();
  }

  std::span<const TolerancingContainer> TolerancingContainers() const {
    return std::span(kTolerancingContainers)
        .first(release_ < kFirstPackedAnnotations ? std::size(kTolerancingContainers) : 0);
  }

  // With their tags, in the order of their numbers.
  std::vector<StreamData> AnnotationLists() const {
    const std::uint32_t first = FirstOfAnnotations(), tolerancing = first + kTolerancingList;
    const auto containers = TolerancingContainers();
    NameList applications(first), inner(tolerancing);
    for (const TolerancingContainer& container : Backwards(containers))
      inner.Storage(first + container.list, container.name);

    std::vector<StreamData> lists{
        EndList(applications.Storage(tolerancing, kTolerancing), first, first + kDataAfterList,
                kApplications),
        Tag(), ByteBuffer().Hex("FF0100000008").Text(kTolerancing).Take(),
        EndList(inner, tolerancing, containers.empty() ? tolerancing + kDataAfterList : 0, kTolerancing),
        Tag(kTolerancingVersion[release_])};
    for (const TolerancingContainer& container : containers) {
      const std::uint32_t list = first + container.list;
      lists.push_back(
          EndList(NameList(list), list, container.data == 0 ? 0 : first + container.data, container.name));
      lists.push_back(Tag());
    }
    return lists;
  }

  // The storage of a container, and its streams.
  static std::uint32_t AddContainer(StorageTree& tree, std::uint32_t holder, std::string_view name,
                                    bool hasData = true) {
    const std::uint32_t storage = tree.AddStorage(holder, name);
    tree.AddStream(storage, name);
    if (hasData) tree.AddStream(storage, kMainData);
    return storage;
  }

  StorageTree Storages() const {
    StorageTree tree(name_);
    tree.AddStream(kRootList, "MAIN");
    for (const std::string_view name : {"Describe", "Header", "SceneGraph"}) {
      AddContainer(tree, kRootList, name);
    }
    if (HasSurfacicReps()) tree.AddStream(kSceneContainer, kSurfacicRepsData);
    if (!HasAnnotations()) return tree;

    const auto containers = TolerancingContainers();
    const std::uint32_t first = AddContainer(tree, kRootList, kApplications);
    const std::uint32_t tolerancing = AddContainer(tree, first, kTolerancing, containers.empty());
    for (const TolerancingContainer& container : containers) {
      AddContainer(tree, tolerancing, container.name, false);
    }
    // Two containers share the last of their data, which stands in the first of them.
    while (tree.Entries().size() < streams_.size()) {
      const std::uint32_t data = StorageTree::NumberAt(tree.Entries().size()) - first;
      const auto holder = std::ranges::find(containers, data, &TolerancingContainer::data);
      tree.AddStream(first + holder->list, kMainData);
    }
    return tree;
  }

  void WriteDirectory(const StorageTree& storages, std::uint32_t paddedLength) {
    const std::vector<StorageTree::Entry>& entries = storages.Entries();
    for (std::size_t i = 0; i < entries.size(); ++i) streams_[i].name = entries[i].name;
    constexpr std::uint32_t kCode = 17, kEmbeddedCode = 18, kOutermost = 0x80000000;
    const std::uint32_t code = document_.IsPart() ? kEmbeddedCode : kCode;
    AppendDirectory(output_, streams_, storages,
                    {.savedAt = document_.identity.SavedAt(),
                     .release = release_,
                     .code = kCode,
                     .codeOfOutermost = release_ < kR15 ? kCode : kOutermost | code,
                     .start = start_,
                     .paddedLength = paddedLength});
  }

  StreamSegment SegmentFrom(std::uint32_t begin) const {
    return {{}, begin - start_, output_.Size() - begin};
  }

  StreamSegment Append(std::span<const std::uint8_t> bytes) {
    const std::uint32_t begin = output_.Size();
    output_.Append(bytes);
    return SegmentFrom(begin);
  }

  void Note(std::uint32_t number, const StreamSegment& segment) {
    const std::size_t row = number - kRootList;
    if (row >= streams_.size()) streams_.resize(row + 1);
    streams_[row] = segment;
  }
  void Put(std::uint32_t number, std::span<const std::uint8_t> bytes) { Note(number, Append(bytes)); }

  void PutScene(std::uint32_t number, std::string_view prefix = {}) {
    const std::uint32_t begin = output_.Size();
    output_.Append(ByteBuffer().Hex(prefix).Bytes());
    scene_.AppendTo(output_);
    Note(number, SegmentFrom(begin));
  }

  static std::string TakeName(DocumentIdentity& identity) {
    Identifier identifier = identity.Take();
    identifier.time = identity.SavedAt();
    return identifier.StorageName();
  }

  const CCatiaV5File& document_;
  const std::string name_;  // of the outermost storage
  OutputFile& output_;
  const SceneWriter& scene_;
  const Release release_ = scene_.release;
  const std::uint32_t start_ = output_.Size();
  std::vector<StreamSegment> streams_;  // in the order of the directory
};

}  // namespace

void AppendCgr(CCatiaV5File& document, const std::function<void(SceneWriter&)>& writeScene) {
  if (document.meshStream.IsLost()) throw WriteError("a mesh could not be kept");
  SceneWriter scene(document.meshStream, document.release, document.IsPart());
  writeScene(scene);
  if (scene.release < kFirstCgrWithBlocks) {
    AppendFlatCgr(document.output, scene, document.identity.SavedAt());
  } else {
    BlockCgr(document, scene).Write();
  }
  document.meshStream.Discard();
}

}  // namespace norvlumo
