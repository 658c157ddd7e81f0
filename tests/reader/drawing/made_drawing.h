// The features and records of a drawing, linked by hand. A test adds them, and then opens the drawing.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/reader.h"
#include "norvlumo/reader/drawing/drawing_features.h"
#include "tests/reader/core/spec/spec_graph.h"

namespace norvlumo::testing {

// An absolute tolerance for each coordinate. NaN fails, since its comparison is false.
MATCHER_P2(IsAt, x, y, "") { return std::abs(arg[0] - x) < 1e-7 && std::abs(arg[1] - y) < 1e-7; }
// The expected sides go x first, then y: left, right, bottom, top. The four deviations are added
// and share one tolerance, and the actual box is printed on a mismatch.
MATCHER_P4(Spans, xMin, xMax, yMin, yMax, "") {
  *result_listener << arg.xMin << ' ' << arg.xMax << ' ' << arg.yMin << ' ' << arg.yMax;
  return std::abs(arg.xMin - xMin) + std::abs(arg.xMax - xMax) + std::abs(arg.yMin - yMin) +
             std::abs(arg.yMax - yMax) <
         1e-6;
}

// What a getter of one output writes, when it answers with that status.
template <typename Object, typename Class, typename Value>
Value Get(const Object& object, CKv_ERROR (Class::*getter)(Value&) const, CKv_ERROR status = CKV_DONE) {
  // Starts from the default value, so a caller that expects a refusal gets something defined to
  // compare. The check is an EXPECT, as an ASSERT cannot stand in a function that returns a value.
  Value value{};
  EXPECT_EQ((object.*getter)(value), status);
  return value;
}

// A quarter turn to the left, then 10 to the right, then halved.
inline constexpr DrwViewTransform kTurned{{0, 1}, {-1, 0}, {10, 0}, 2};

// Features go into graph_ and records into table_, in any order, before Open() hands both to the
// document. Ids can be read from the nodes before that, which is how DimensionOf links its parts.
class MadeDrawing : public ::testing::Test {
protected:
  SpecNode& Feature(const SpecType& type, CKvSpecObject* father = nullptr) {
    return graph_.Loose(type, father);
  }
  SpecNode& Plain(CKvSpecObject* father = nullptr) { return Feature({catalogs::kDrafting, 1}, father); }
  SpecNode& Sketched(const SpecType& type, const std::vector<double>& dataBloc = {}) {
    return graph_.Loose(type).Reals("DataBloc", dataBloc);
  }
  SpecNode& Real(double value) { return graph_.Literal(1).Reals(nullptr, {value}); }
  SpecNode& Text(const char* text) { return graph_.Literal(1).Texts(nullptr, {text}); }

  // Of fewer than 80 entries in each list.
  CKvSpecDataBlock& AddBlock(CKvSpecObject* owner, std::string_view name,
                             const std::vector<std::int32_t>& ints, const std::vector<double>& reals = {},
                             const std::vector<std::string_view>& texts = {}) {
    // Writes the block as the reader would find it in a file. A count is one byte, 129 plus the
    // number, so three integers start with 132; a text starts with its length plus 1.
    ByteBuffer bytes;
    const auto count = [&](std::size_t number) { bytes.U8(static_cast<std::uint8_t>(129 + number)); };
    const auto text = [&](std::string_view one) {
      bytes.U8(static_cast<std::uint8_t>(one.size() + 1)).Text(one);
    };
    text(name), text("BasicEasy"), count(ints.size());
    for (const std::int32_t value : ints) bytes.U8(128).I32(value);
    count(reals.size());
    for (const double value : reals) bytes.U8(230).F64(value);
    count(texts.size());
    for (const std::string_view value : texts) text(value);
    bytes.Hex("8181818100");

    CKvSpecStream& stream = streams_.emplace_back();
    stream.Attach(bytes.Bytes(), CKvSpecStream::kDrawing);
    stream.SetSpecVersion(kSpecR17Beta);
    CKvSpecDataBlock& block = owner->EnsureDetails().dataBlocks.emplace_back();
    // The reader's own parser fills the block, so bytes that do not fit its format fail here and
    // not later in a test.
    EXPECT_TRUE(block.ReadValues(stream));
    return block;
  }

  SpecNode& Early(const char* lateType) {
    SpecNode& object = graph_.Loose({}, nullptr, CKvSpecObject::kReference);
    object->SetLateType(lateType);
    return object;
  }
  // The dimension itself only links to an early object, whose first block names the lines and the
  // value by their ids.
  SpecNode& DimensionOf(SpecNode& lines, SpecNode& value, std::int32_t code = 7) {
    SpecNode& early = Early("CATDrwDimensionEarly");
    CKvSpecDataBlock& instance = AddBlock(early, "DimInst", {code, 0});
    instance.AddObjectId(lines.Id()), instance.AddObjectId(value.Id());
    AddBlock(early, "DimStyle", {0, 0, 0, 0, 0, 0, 2, 1});
    return Feature(drafting_type::kDimension).Links("DimensionEarly", {early});
  }

  // The tag of a record is its index plus 1.
  template <typename Data>
  Data& AddRecord(std::int32_t type) {
    EntityRecord& record = table_.entities.emplace_back();
    record.type = type;
    record.tag = static_cast<std::uint32_t>(table_.entities.size());
    // The data has its own allocation, so the returned reference outlives a growing table; a
    // reference to the record itself need not.
    record.data = std::make_unique<Data>();
    return static_cast<Data&>(*record.data);
  }

  // Call it once, after the last feature: it finishes the graph and moves contents_ away, which
  // leaves that pointer null.
  CKvDrwDocument& Open() {
    table_.drawing = true;
    contents_->GetContainers().Lend(ContainerSlot::kDrawing, graph_.Finish());
    return document_.emplace(std::move(contents_));
  }

  SpecGraph graph_{{.drawing = true}};
  // A deque, because adding a stream must not move the earlier ones.
  std::deque<CKvSpecStream> streams_;  // keep the texts of the blocks
  std::unique_ptr<DocumentContents> contents_ = std::make_unique<DocumentContents>();
  // Refers to the contents, not to the pointer, so it stays usable after Open() has moved the
  // pointer into the document.
  V5ContainerStruct& table_ = contents_->GetRecord();
  // Declared last and therefore destroyed first, while the graph that it borrows still exists.
  std::optional<CKvDrwDocument> document_;
};

}  // namespace norvlumo::testing
