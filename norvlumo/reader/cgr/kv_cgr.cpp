/*
 * Opens the data of a CGR, parses its scene graph and answers queries for bodies, pipes, colours,
 * attributes and annotations. Open finds the bytes of the scene, below V5R12 behind a fixed header
 * and from then on through a directory of blocks; ParseSceneGraph then hands them to the grammar
 * of the release. All results live in Contents, whose flags let a step run once and keep its
 * outcome. Steps that can fail run through Attempt, which turns a CKvException into a recorded
 * failure. Bodies are placed on the first query, so parsing has to come before.
 */
#include "norvlumo/reader/cgr/kv_cgr.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "norvlumo/reader/cgr/annotations/annotation_reader.h"
#include "norvlumo/reader/cgr/cgr_blocks.h"
#include "norvlumo/reader/cgr/color_scan.h"
#include "norvlumo/reader/cgr/grammar/cgr_scene.h"
#include "norvlumo/reader/cgr/model/placed_body.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/container/container_streams.h"

using norvlumo::ByteOrder;
using norvlumo::CgrByteOrder;
using norvlumo::CgrColorScan;
using norvlumo::CgrLayout;
using norvlumo::CKvCgrStream;
using namespace norvlumo::releases;

namespace {

constexpr Release kListRelease = kR7;  // has a grammar of its own
constexpr Release kFirstTreeRelease = kR9;
constexpr Release kFirstBlockRelease = kR12;
// Below this release a part gets its face tags from a scan for colours, from it on from the stream
// of surfacic reps.
constexpr Release kFirstIdentifierRelease = kR14;
// The switch of ParseSceneGraph.
constexpr std::uint8_t kSceneOfPart = 0, kSceneOfFile = 1;

// Below V5R12 the scene graph follows a fixed header, whose two words at offset 101 tell its variant.
// False for a release that has no grammar.
bool ReadFlatHeader(CKvCgrStream header, CgrLayout& layout) {
  constexpr std::size_t kShort = 120;
  constexpr std::size_t kLong = 170;
  if (layout.release < kFirstTreeRelease && layout.release != kListRelease) return false;
  // The stream is a copy, so seeking here moves no other reader.
  header.Seek(101);
  const std::uint32_t version = header.ReadWord();
  const std::uint32_t variant = version & 0xFF;
  layout.headerFlagX = layout.release == kR9 && variant == 'x';
  layout.headerFlag8 = layout.release == kR10 && variant == '8';
  layout.headerFlagZero = layout.release == kR10 && (header.ReadWord() & 0xFF) == 0;
  // Only versions from 1000000 to 1099999 pass, since 1050000 / 100000 is 10. For others the
  // release is cleared, which makes the function return false.
  if (layout.release == kListRelease && version / 100000 != 10) layout.release = {};

  // The two flags are asked before the release, because a V5R9 with headerFlagX would otherwise
  // get 169 in place of 120. A V5R10 with none of the variants named here keeps the start it had.
  if (layout.release == kListRelease || layout.headerFlagX || layout.headerFlag8) {
    layout.sceneStart = kShort;
  } else if (layout.release == kR9) {
    layout.sceneStart = kLong - 1;
  } else if (layout.release == kR11 || variant == 250 || variant == 230) {
    layout.sceneStart = kLong;
  }
  return layout.release != Release{};
}

// Puts a zero into a byte for a while.
class BorrowedZero {
public:
  explicit BorrowedZero(std::uint8_t& byte) : byte_(byte), kept_(std::exchange(byte, std::uint8_t{0})) {}
  // Runs on an exception too, so the borrowed byte gets its value back even when the grammar
  // throws.
  ~BorrowedZero() { byte_ = kept_; }
  // A copy would put the byte back a second time.
  BorrowedZero(const BorrowedZero&) = delete;

private:
  std::uint8_t& byte_;
  std::uint8_t kept_;
};

}  // namespace

struct CKvCgr::Contents {
  CgrLayout layout;
  std::optional<norvlumo::CgrBlocks> blocks;
  // In the data, unless it had to be assembled from segments. From V5R12 with one byte more.
  std::span<std::uint8_t> sceneBytes;
  // Owns the bytes that sceneBytes views when the scene did not lie in one piece, so it must not
  // change while the view is in use.
  std::vector<std::uint8_t> assembledScene;
  norvlumo::CgrScene scene;
  norvlumo::PlacedBodies placed;
  std::optional<CgrColorScan> colors;
  std::optional<CKvCGRAnnotationSet> annotations;

  bool isOpened = false;
  bool isPlaced = false;
  bool areAnnotationsAsked = false;
  // Empty until the step is tried, then its outcome. A failed step is thus told from one not yet
  // taken, and is not repeated.
  std::optional<bool> isParsed;
  std::optional<bool> areIdentifiersRead;
};

CKvCgr::CKvCgr(std::vector<std::uint8_t> data, Release release, std::uint8_t byteOrder, CgrOwner& owner)
    : owner_(owner), data_(std::move(data)), contents_(std::make_unique<Contents>()) {
  // One that is not told, below 0, becomes later than all others.
  contents_->layout.release = Release{static_cast<std::uint8_t>(Number(release))};
  contents_->layout.byteOrder = byteOrder;
}

CKvCgr::~CKvCgr() = default;

// A lack of memory is no damage, and gets out.
template <typename Step>
bool CKvCgr::Attempt(Step step) try {
  ReaderCall::LetThrow(step);
  return true;
} catch (const CKvException& failure) {
  // The first failure stays, as later ones may only follow from it; the owner is told of each.
  if (!failure_) failure_ = failure;
  owner_.NoteFailure(failure);
  return false;
}

std::unique_ptr<CKvCgr> CKvCgr::CreateFromFile(std::vector<std::uint8_t> data, Release release,
                                               std::int32_t byteOrder, CgrOwner& owner) {
  auto cgr = std::make_unique<CKvCgr>(std::move(data), release, static_cast<std::uint8_t>(byteOrder), owner);
  cgr->Open();
  // The surfacic reps are read into the same scene, so they wait for a parse that succeeded. The
  // object is returned even after a failure, with its status saying so.
  if (cgr->GetErrorMessage() == nullptr && cgr->ParseSceneGraph(kSceneOfFile) != kFailed)
    cgr->ReadSurfacicReps();
  cgr->SetStatus(!cgr->failure_ ? 1 : kFailed);
  return cgr;
}

std::unique_ptr<CKvCgr> CKvCgr::CreateFromContainer(std::vector<std::uint8_t> data, Release release,
                                                    std::int32_t byteOrder, CgrOwner& owner) {
  // Data of zeros alone gives no object, and neither does empty data, for which all_of is true.
  if (std::ranges::all_of(data, [](std::uint8_t byte) { return byte == 0; })) return nullptr;
  auto cgr = std::make_unique<CKvCgr>(std::move(data), release, static_cast<std::uint8_t>(byteOrder), owner);
  cgr->Open();
  if (cgr->GetErrorMessage() != nullptr) return cgr;
  cgr->ParseSceneGraph(kSceneOfPart);
  // The scan works on the raw data and not on the scene, so it runs even if the parse above
  // failed.
  if (release < kFirstIdentifierRelease) {
    cgr->Attempt([&] { cgr->contents_->colors.emplace(cgr->data_, CgrByteOrder(cgr->GetByteOrder())); });
  }
  return cgr;
}

bool CKvCgr::CollectPartFaceTags() {
  std::optional<CgrColorScan>& colors = contents_->colors;
  bool isDone = true;
  if (colors) isDone = Attempt([&] { colors->ExtractFaceColors(owner_.GetFaceTags()); });
  if (contents_->layout.release >= kFirstIdentifierRelease && !ReadSurfacicReps()) {
    // ReadSurfacicReps returns false both for a stream that is absent and for one that failed.
    // Only the second leaves a value in areIdentifiersRead, so an absent stream counts as done.
    isDone = !contents_->areIdentifiersRead.has_value();
  }
  if (!isDone) SetContainerError(ReaderError::kCgrData, owner_.GetRecord());
  return isDone;
}

void CKvCgr::Open() {
  if (std::exchange(contents_->isOpened, true)) return;
  isOpen_ = Attempt([&] {
    if (contents_->layout.release >= kFirstBlockRelease) return OpenBlocks();
    // A header without a grammar is no failure here: sceneBytes just stays empty.
    if (ReadFlatHeader({data_, CgrByteOrder(GetByteOrder())}, contents_->layout))
      contents_->sceneBytes = data_;
  });
  if (!isOpen_ && errorText_ == nullptr) errorText_ = norvlumo::kUnreadableCgr;
}

void CKvCgr::OpenBlocks() {
  // Sets the text before it throws, so that Open keeps it and does not put the general one in its
  // place.
  const auto refuse = [&](const char* text) { throw CKvException(errorText_ = text); };
  CgrLayout& layout = contents_->layout;
  std::optional<norvlumo::CgrBlocks>& blocks = contents_->blocks;
  blocks = norvlumo::CgrBlocks::ParseBlockDirectory(data_);
  if (!blocks) refuse("Corrupted cgr block");
  // Without the tree, no scene graph is found.
  if (owner_.GetRecord().options.cgrDirectoryMode == 1) blocks->ParseContainerTree();
  const bool isFirstForm = layout.release == kFirstBlockRelease;
  const auto find = [&](std::string_view name, std::string_view child) {
    return blocks->FindBlock(name, isFirstForm ? std::string_view() : child);
  };

  const std::vector<std::uint8_t> description =
      blocks->ReadStreamData(find("Describe", "Describe"), "Describe");
  // The first byte of the description replaces the byte order given by the caller. It has to be
  // read before any number, since the streams below are built with it.
  layout.byteOrder = description[0];
  const ByteOrder order = CgrByteOrder(layout.byteOrder);
  layout.describeVersion = CKvCgrStream(description, order).Peek<std::uint32_t>(1);
  // In V5R12 the scene starts at 9 if the order is 1 and the second byte is not zero, else at 5.
  // Later releases keep the default start.
  if (isFirstForm) layout.sceneStart = layout.byteOrder == 1 && description[1] != 0 ? 9 : 5;

  const BlockStream* scene = find("SceneGraph", norvlumo::kMainDataStream);
  if (scene != nullptr && scene->length < 1) refuse("Error while processing colors");
  const StreamSegment* only = scene != nullptr && scene->segments.size() == 1 ? &scene->segments[0] : nullptr;
  // A scene in one segment is viewed in place, without a copy. The comparison is strict because
  // the view takes one byte more: in 1000 bytes, offset 900 and length 99 give a view of 100
  // bytes, while length 100 goes the other way.
  if (only != nullptr && std::cmp_equal(only->length, scene->length) &&
      only->offset + only->length < data_.size()) {
    contents_->sceneBytes =
        std::span(data_).subspan(static_cast<std::size_t>(only->offset), only->length + 1);
  } else {
    // The vector is assigned first and the span taken from it, so the view is not one of a
    // temporary.
    contents_->sceneBytes = contents_->assembledScene = blocks->ReadStreamData(scene, "SceneGraph");
  }

  if (const BlockStream* header = find("Header", norvlumo::kMainDataStream)) {
    const std::vector<std::uint8_t> bytes = blocks->ReadStreamData(header, "Header");
    // A header too short for the float gives 0.
    headerValue_ = norvlumo::ByteCursor(bytes, order).Peek<float>(isFirstForm ? 16 : 11).value_or(0.0f);
  }
}

std::int32_t CKvCgr::ParseSceneGraph(std::uint8_t attributeSwitch) {
  const bool isOfPart = attributeSwitch == kSceneOfPart;
  // A release without a grammar returns 1 with nothing parsed, and so does V5R7 when the scene is
  // that of a part.
  if (contents_->layout.release < kFirstTreeRelease &&
      (contents_->layout.release != kListRelease || isOfPart))
    return 1;
  std::optional<bool>& isParsed = contents_->isParsed;
  // The switch counts only on the first call; later ones return the outcome of that parse.
  if (!isParsed) isParsed = Attempt([&] { DispatchParse(isOfPart); });
  if (*isParsed) return 1;
  const std::string& reason = failure_->GetMessage();
  // Only these two reasons change the status. Others, such as an index out of range, still make
  // this call return kFailed.
  if (reason == CKvCgrStream::kOverrun || reason == CKvCgrStream::kEmptyArray) status_ = kFailed;
  SetContainerError(ReaderError::kCgrData, owner_.GetRecord());
  return kFailed;
}

void CKvCgr::DispatchParse(bool isOfPart) {
  const std::span<std::uint8_t> bytes = contents_->sceneBytes;
  if (bytes.empty()) throw CKvException(norvlumo::kUnreadableCgr);
  // The grammar looks one byte past the stream, and must not find the next stream there.
  std::optional<BorrowedZero> terminator;
  // From V5R12 the last of the bytes lies beyond the scene, and may be the first of another stream
  // in the same data. It is zero just until this function is left.
  if (contents_->layout.release >= kFirstBlockRelease) terminator.emplace(bytes.back());

  CKvCgrStream stream(bytes, CgrByteOrder(GetByteOrder()));
  norvlumo::CgrScene& scene = contents_->scene;
  scene.isOfPart = isOfPart;
  const bool isFlat = contents_->layout.release < kFirstBlockRelease;
  ReadInContainer(isFlat ? "" : "SceneGraph", stream, [&] {
    stream.Seek(contents_->layout.sceneStart);
    if (contents_->layout.release == kListRelease) {
      ParseRelease7Grammar(stream, scene);
    } else {
      ParseDefaultGrammar(stream, contents_->layout, owner_, scene);
    }
  });
  errorText_ = stream.GetContext();
  isComplete_ = contents_->layout.release < kFirstIdentifierRelease && stream.AtEnd();
  // Zeros at the end do not count as unread: a rest of 5 0 7 0 0 gives 3.
  std::span<const std::uint8_t> rest = stream.Rest();
  while (!rest.empty() && rest.back() == 0) rest = rest.first(rest.size() - 1);
  scene.consistency.unreadBytes = rest.size();
}

bool CKvCgr::ReadSurfacicReps() {
  const auto& blocks = contents_->blocks;
  const BlockStream* block = blocks ? blocks->FindStreamFromEnd("SurfacicReps") : nullptr;
  // Leaves areIdentifiersRead empty, by which CollectPartFaceTags knows that there was nothing to
  // read.
  if (block == nullptr || block->length < 1) return false;
  std::optional<bool>& areRead = contents_->areIdentifiersRead;
  if (areRead) return *areRead;
  areRead = Attempt([&] {
    const std::vector<std::uint8_t> bytes = blocks->ReadStreamData(block, "SurfacicReps");
    CKvCgrStream stream(bytes, CgrByteOrder(GetByteOrder()));
    ReadInContainer("SurfacicReps", stream,
                    [&] { ReadSurfacicIdentifiers(stream, contents_->layout, contents_->scene); });
  });
  if (!*areRead) status_ = kFailed;
  return *areRead;
}

void CKvCgr::PlaceBodies() {
  const CKvRep* root = GetRootRep();
  if (root == nullptr || contents_->isPlaced) return;
  contents_->placed = {};  // an earlier try may have run out of memory
  if (!Attempt([&] { CollectBodies(*root, contents_->sceneBytes.size(), contents_->placed); }))
    SetContainerError(ReaderError::kCgrData, owner_.GetRecord());
  // Set after a failure as well, so what was collected by then stays and the attempt is not
  // repeated. A lack of memory gets out before this line, and the next call starts again.
  contents_->isPlaced = true;
}

std::int32_t CKvCgr::GetBodyCount() {
  PlaceBodies();
  return norvlumo::CountOf(contents_->placed.bodies) + norvlumo::CountOf(contents_->scene.cgrBodies);
}

const CKvBodyTess* CKvCgr::GetBody(std::int32_t index) {
  // The V5R7 grammar fills the flat list and sets no root, while the placed bodies come from the
  // root. The release decides which list the index is for.
  if (contents_->layout.release < kFirstTreeRelease)
    return norvlumo::PointeeAt(contents_->scene.cgrBodies, index);
  PlaceBodies();
  return norvlumo::ElementAt(contents_->placed.bodies, index);
}

void CKvCgr::DeleteBody(std::int32_t index) {
  // The slot stays and only its body goes, so the count and the other indices hold. Placed bodies
  // are not touched.
  if (auto* body = norvlumo::ElementAt(contents_->scene.cgrBodies, index)) body->reset();
}

std::int32_t CKvCgr::GetCurvedPipeRepCount() {
  PlaceBodies();
  return norvlumo::CountOf(contents_->placed.pipes);
}

bool CKvCgr::GetCurvedPipeRep(const CKv3DCurvedPipeRep*& rep, std::int32_t index) {
  PlaceBodies();
  const auto* pipe = norvlumo::ElementAt(contents_->placed.pipes, index);
  // For an index out of range the caller's pointer is left as it was.
  if (pipe != nullptr) rep = *pipe;
  return pipe != nullptr;
}

const CKvRep* CKvCgr::GetRootRep() const { return contents_->scene.root.get(); }

const CKvBoundingSphere* CKvCgr::GetBoundingSphere() const {
  // The first bag rep goes before the root. A root that is a curved pipe has to be told apart,
  // since the cast below holds only for a CKvRep3D.
  if (const CKvCgrRep* first = GetCgrRep(0)) return first->GetBoundingSphere();
  const CKvRep* root = GetRootRep();
  if (root == nullptr) return nullptr;
  if (root->GetType() == CKvRep::kCurvedPipe)
    return static_cast<const CKv3DCurvedPipeRep*>(root)->GetBoundingSphere();
  const CKvBoundingSphere* sphere = nullptr;
  static_cast<const CKvRep3D*>(root)->GetBoundingSphere(sphere);
  return sphere;
}

bool CKvCgr::GetAnnotationSet(const CKvCGRAnnotationSet*& set) {
  set = nullptr;
  // Blocks exist only from V5R12 on, so older releases have no set.
  if (owner_.GetRecord().options.loadCgrAnnotations == 0 || !contents_->blocks) return false;
  if (!contents_->areAnnotationsAsked) {
    Attempt([&] {
      contents_->annotations =
          BuildAnnotationSet(*contents_->blocks, contents_->layout.release, CgrByteOrder(GetByteOrder()));
    });
    // Set even if building failed, so that it is tried once. The set handed out belongs to this
    // object.
    contents_->areAnnotationsAsked = true;
  }
  if (contents_->annotations) set = &*contents_->annotations;
  return set != nullptr;
}

std::uint8_t CKvCgr::GetRelease() const { return static_cast<std::uint8_t>(contents_->layout.release); }
std::uint8_t CKvCgr::GetByteOrder() const { return contents_->layout.byteOrder; }
const CgrConsistency& CKvCgr::GetConsistency() const { return contents_->scene.consistency; }
std::int32_t CKvCgr::GetCgrRepCount() const { return norvlumo::CountOf(contents_->scene.cgrReps); }

const CKvCgrRep* CKvCgr::GetCgrRep(std::int32_t index) const {
  return norvlumo::ElementAt(contents_->scene.cgrReps, index);
}

bool CKvCgr::FindCellGraphicAttribute(CKvGraphicAttributeSet& set, std::uint32_t cell,
                                      std::uint32_t owner) const {
  return contents_->scene.attributes.FindCell(set, cell, owner);
}

bool CKvCgr::FindEntityGraphicAttribute(CKvGraphicAttributeSet& set, std::uint32_t entity) const {
  return contents_->scene.attributes.FindEntity(set, entity);
}

bool CKvCgr::GetCellColor(std::uint32_t cell, std::array<std::uint32_t, 3>& rgb, std::int32_t mode) const {
  constexpr std::array<std::uint32_t, 3> kColorOfSurfaces{243, 254, 177};
  std::optional<CgrColorScan>& scan = contents_->colors;
  // Faces, and all cells when there is no scan, start from this default, so rgb is filled even
  // when the result is false. For an edge or point that is not found in a scan, rgb stays
  // unchanged.
  if (!scan || mode == kFace) rgb = kColorOfSurfaces;
  if (!scan) return false;
  // A colour tagged as solid goes before the one of the cell's own kind, whatever the mode.
  std::optional<CgrColorScan::Color> color = scan->FindTagColor(cell, CgrColorScan::kSolid);
  if (!color && mode == kFace) color = scan->FindTagColor(cell, CgrColorScan::kSurface);
  if (!color && mode == kEdge) color = scan->FindRecordColor(cell, CgrColorScan::kEdge);
  if (!color && mode == kPoint) color = scan->FindRecordColor(cell, CgrColorScan::kPoint);
  if (color) std::copy_n(color->begin(), rgb.size(), rgb.begin());
  return color.has_value();
}

bool CKvCgr::GetCellTransparency(std::uint32_t cell, std::uint32_t& transparency, std::int32_t mode) const {
  transparency = 0;
  // Mode 0 asks for solids and 1 for surfaces; any other returns false with a transparency of 0.
  if (!contents_->colors || mode < 0 || mode > 1) return false;
  const auto color =
      contents_->colors->FindTagColor(cell, mode == 0 ? CgrColorScan::kSolid : CgrColorScan::kSurface);
  // The transparency is the last component of a colour, which GetCellColor does not read as one of
  // its three.
  if (color) transparency = color->back();
  return color.has_value();
}
