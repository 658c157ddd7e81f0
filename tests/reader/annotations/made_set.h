// Annotations of the kinds that neither the writer nor the samples have, put together by hand.
#pragma once

#include <deque>

#include "norvlumo/format/byte_buffer.h"
#include "tests/reader/annotations/asking.h"
#include "tests/reader/core/spec/spec_graph.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {

// Puts spec objects and their data blocks together in memory, so that tests can ask about
// annotations without a file. BlockData lists the values of one block, ObjectMaker adds objects
// and blocks to any spec block, and MadeSet uses both on a part with a feature block, a drafting
// block, an annotation set and a view. Nodes collect in the maker until Finish completes them;
// MadeSet does this once, on the first call of Set, and then loads the part. The order of the
// BlockData members matters, as many callers fill them by position: integers first, then ids.
struct BlockData {
  std::vector<std::int32_t> ints = {};
  // Ids name objects of the same block in these tests, while links lead to objects of another
  // container.
  std::vector<std::int32_t> ids = {};
  std::vector<double> reals = {};
  std::vector<std::string> texts = {};
  std::vector<std::int32_t> links = {};
  std::vector<std::vector<std::uint8_t>> buffers = {};  // each after an integer of its own, which is 0
};

// Adds objects to blocks.
class ObjectMaker {
public:
  // The id is one more than the number of objects in the block, so the first object of an empty
  // block gets 1. The block owns the object. The node returned is valid until Finish, however many
  // are added after it.
  SpecNode& Add(CKvSpecBlock& block, CKvSpecObject::Kind kind, const SpecType& type = {},
                CKvSpecObject* father = nullptr) {
    auto made = block.NewObject(kind);
    made->SetId(static_cast<std::uint32_t>(CKvSpecBlock::GetObjectCount(&block) + 1));
    CKvSpecObject& object = block.AddObject(std::move(made));
    // Being its own startup, the object carries its type itself and needs no catalog object.
    object.SetStartup(&object);
    object.SetStartupType(type);
    object.SetFather(father);
    return nodes_.emplace_back(object);
  }
  SpecNode& AddReference(CKvSpecBlock& block, const char* lateType, const char* name = "Made.1") {
    SpecNode& node = Add(block, CKvSpecObject::kReference);
    node->SetLateType(lateType);
    node->SetName(name);
    node->SetBrpLocationFlag(true);
    return node;
  }

  // Blocks get their values from streams only.
  CKvSpecDataBlock& Give(CKvSpecObject* object, std::string_view name, const BlockData& data) {
    ByteBuffer bytes;
    // A tag byte, then four bytes of value. Sizes pass through here too, and -1 is written as
    // 0xFFFFFFFF.
    const auto integer = [&](auto value) { bytes.U8(128).U32(static_cast<std::uint32_t>(value)); };
    const auto text = [&](std::string_view value) {
      bytes.U8(0).U32(static_cast<std::uint32_t>(value.size())).Text(value);
    };
    text(name);
    text("CATTPSCaptureDataUpgrade01");
    // Each list is preceded by its count, also when it is empty, so the order of these steps is
    // the layout that ReadValues expects.
    integer(data.ints.size());
    std::ranges::for_each(data.ints, integer);
    integer(data.reals.size());
    for (const double real : data.reals) bytes.U8(230).F64(real);
    integer(data.texts.size());
    std::ranges::for_each(data.texts, text);
    bytes.U8(129).U8(129);
    integer(data.buffers.size());
    for (const auto& buffer : data.buffers)
      bytes.U8(129).U8(229).U32(static_cast<std::uint32_t>(buffer.size())).Raw(buffer).U8(129);
    bytes.U8(129).U8(129).U8(129);

    const std::vector<std::uint8_t> stored = bytes.Take();
    CKvSpecStream& stream = streams_.emplace_back();
    stream.Attach(stored, CKvSpecStream::kPart);
    stream.SetSpecVersion(kSpecR18);
    CKvSpecDataBlock& block = object->EnsureDetails().dataBlocks.emplace_back();
    // Fails the test at once in its report if the bytes above no longer match what the reader
    // takes.
    EXPECT_TRUE(block.ReadValues(stream));
    // Ids and links are not in the stream; they are added to the block after its values are read.
    for (const std::int32_t id : data.ids) block.AddObjectId(id);
    for (const std::int32_t link : data.links) block.AddLinkId(link);
    return block;
  }

  // Clearing the list ends all references to nodes but not the objects, which belong to their
  // blocks. More can be added and finished in a further round.
  void Finish() {
    for (SpecNode& node : nodes_) node.Finish();
    nodes_.clear();
  }

private:
  // A deque, because adding at its end leaves references to earlier nodes valid.
  std::deque<SpecNode> nodes_;
  std::deque<CKvSpecStream> streams_;
};

// A reference record of any size.
inline std::vector<std::uint8_t> ReferenceTo(std::int32_t id, std::size_t size = 46) {
  std::vector<std::uint8_t> record(size);
  record[0] = 17;
  // Lowest byte first: an id of 0x0102 is stored as 2, 1, 0, 0. The record needs at least 29 bytes
  // for this.
  for (std::size_t i = 0; i < 4; ++i) record[25 + i] = static_cast<std::uint8_t>(id >> 8 * i);
  return record;
}

// A part with a set and one view.
class MadeSet : public ::testing::Test, protected ObjectMaker {
protected:
  MadeSet() {
    part_.GetRecord().release = kR30;
    for (const auto& [slot, block] :
         {std::pair(ContainerSlot::kPart, &features_), {ContainerSlot::kDrawing, &drafting_}}) {
      auto made = std::make_unique<CKvSpecBlock>(part_.GetRecord(), &part_, false);
      *block = made.get();
      part_.GetContainers().Set(slot, std::move(made));
      Add(**block, CKvSpecObject::kFeature);
    }
    setObject_ = &Reference("CATTPSSet");
    SpecNode& view = Drafted({catalogs::kDrafting, "View"}).Ints("Type", {9});
    // Father of the features that Annotation draws, which places them in the view.
    dressUp_ = Drafted({catalogs::kDrafting, "DrwDressUp"}, view);
    view_ = &Reference("CATTPSView", "83ac740f150011d4949b0004ac96129fSectView.1");
    Give(*view_, "ViewBloc", {.links = {view.Id()}});
  }

  // Whatever was made, every question comes to an end.
  void TearDown() override {
    Report report;
    // The answers are not looked at. A test that never asked for the set has nothing loaded and is
    // left out.
    if (set_) AskAnnotations(part_, report);
  }

  SpecNode& Reference(const char* lateType, const char* name = "Made.1") {
    return AddReference(*features_, lateType, name);
  }
  SpecNode& Feature(const SpecType& type) { return Add(*features_, CKvSpecObject::kFeature, type); }
  SpecNode& Drafted(const SpecType& type = {catalogs::kDrafting, "DrwText"},
                    CKvSpecObject* father = nullptr) {
    return Add(*drafting_, CKvSpecObject::kFeature, type, father);
  }
  SpecNode& Length(double value) {
    return Add(*features_, CKvSpecObject::kLiteral, {catalogs::kLiterals, "Magnitude"})
        .Reals(nullptr, {value});
  }
  SpecNode& Text(const char* text) {
    return Add(*features_, CKvSpecObject::kLiteral, {catalogs::kLiterals, "Integer"}).Texts(nullptr, {text});
  }
  SpecNode& Ttrs(std::int32_t canonicalCode, const std::vector<std::int32_t>& components = {}) {
    SpecNode& surface = Reference("CATMmrTTRS");
    Give(surface, "SurfCan", {{canonicalCode}});
    Give(surface, "Components", {.ids = components});
    return surface;
  }

  // References to nodes, so both end when the set is first asked for.
  struct Drawn {
    SpecNode& object;
    SpecNode& feature;
  };
  Drawn Annotation(const char* lateType, const char* name = "Made.1",
                   const SpecType& type = {catalogs::kDrafting, "DrwText"},
                   const std::vector<double>& shifts = {}) {
    // The reference goes to the feature block and what is drawn to the drafting block; AnnotBloc
    // ties them together.
    const Drawn drawn{Reference(lateType, name), Drafted(type, dressUp_)};
    Give(drawn.object, "AnnotBloc", {.reals = shifts, .links = {drawn.feature.Id()}});
    return drawn;
  }

  void UseStandard(const char* name, std::int32_t version = 4) {
    Drafted({catalogs::kDrafting, "DrwStandard"})
        .Texts("StandardName", {name})
        .Texts("ParentName", {name})
        ->SetName("DrwStandard");
    Give(*setObject_, "StandardVersion", {{version}});
  }

  // Nothing can be made afterwards.
  const CKvTPSSet& Set() {
    // Nodes are finished before the part is loaded, and the set is taken last. Later calls return
    // the same set.
    if (!set_) {
      Finish();
      part_.FinishLoad();
      set_ = part_.GetAnnotationSet();
    }
    return *set_;
  }
  template <typename Class>
  std::unique_ptr<Class> Get(std::int32_t kind, std::int32_t index = 0) {
    return Listed<Class>(Set(), kind, index);
  }

  // Declared before set_, so that it is destroyed after it.
  CKvPartInside part_;
  CKvSpecBlock* features_ = nullptr;
  CKvSpecBlock* drafting_ = nullptr;
  SpecNode* setObject_ = nullptr;
  SpecNode* view_ = nullptr;
  CKvSpecObject* dressUp_ = nullptr;
  std::unique_ptr<CKvTPSSet> set_;
};

// -1 stands for no surface, so a comparison fails cleanly where a call on null would not.
inline std::int32_t CodeOf(const CKvTPSShape::Surface& surface) {
  return surface ? Ask(*surface, &CKvUserSurface::GetCanonicalSurfaceCode) : -1;
}

}  // namespace norvlumo::testing
