// A spec stream of a part as the reader sees it.
#pragma once

#include <gtest/gtest.h>

#include <cstdint>
#include <string>
#include <vector>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/records/spec_stream_writer.h"

namespace norvlumo::testing {

// Completes the records of one stream as closing does, writes them and parses the bytes.
class ParsedStream {
public:
  // Completing changes the part, so that everything to be tested has to be added before this call.
  static ParsedStream Features(CCatV5Part& part) {
    part.CompleteSpecRecords();
    return {ComposeSpecStream(part.specStreams.main, part.release, spec_profiles::kFeatures, part.identity),
            CKvSpecStream::kPart};
  }
  static ParsedStream Product(CCatV5Part& part) {
    part.AddCatalogManagerRecord();
    part.BuildProductStructure();
    return {ComposeSpecStream(part.specStreams.partProduct, part.release, spec_profiles::kPartProduct,
                              part.identity),
            CKvSpecStream::kProduct};
  }
  // Written with the profile of the features, but read as a stream of its own kind.
  static ParsedStream SelectionSets(CCatV5Part& part) {
    part.CompleteSelectionSetMembers();
    return {ComposeSpecStream(part.specStreams.selectionSets, part.release, spec_profiles::kFeatures,
                              part.identity),
            CKvSpecStream::kSelectionSets};
  }

  const std::string& Hex() const { return hex_; }
  int Count() const { return CKvSpecBlock::GetObjectCount(&block_); }
  // Objects are told by their numbers.
  const CKvSpecObject* operator[](int number) const { return CKvSpecBlock::GetObject(&block_, number - 1); }
  std::string Name(int number) const { return OrEmpty(CKvSpecObject::GetName((*this)[number])); }
  // 0 if there is no father, which cannot be mistaken for an object, since numbers start at 1.
  int Father(int number) const { return Number(CKvSpecObject::GetFather((*this)[number])); }
  const CKvSpecVal* Literal(int number) const { return CKvSpecObject::GetLiteralValue((*this)[number]); }

  const CKvSpecVal* Value(int number, const char* attribute) const {
    return CKvSpecAttribute::GetValue(CKvSpecObject::FindAttribute((*this)[number], attribute));
  }
  // The index counts from 0. A value that has no text there gives an empty string, which looks the
  // same as an empty text.
  std::string Text(int number, const char* attribute, int index = 0) const {
    return CKvSpecVal::GetString(Value(number, attribute), index).value_or("");
  }
  // The objects that an attribute refers to.
  std::vector<int> Members(int number, const char* attribute) const {
    const CKvSpecVal* value = Value(number, attribute);
    std::vector<int> members;
    for (int i = 0; i < CKvSpecVal::GetValueCount(value); ++i) {
      // A reference to no object stays in the list as 0, so that the positions and the count are
      // kept.
      members.push_back(Number(CKvSpecVal::GetObject(value, i)));
    }
    return members;
  }

private:
  // The factories pass a temporary buffer that lives until their return statement ends, so
  // attaching and parsing both happen here.
  ParsedStream(const ByteBuffer& bytes, int kind) : hex_(BytesToHex(bytes.Bytes())) {
    block_.AttachStream(bytes.Bytes(), kind);
    // ASSERT_EQ cannot be used in a constructor, as it returns from the function. A failure here
    // marks the test as failed and lets it go on.
    EXPECT_EQ(block_.Parse(), CKvSpecBlock::ParseResult::kParsed);
  }
  static std::string OrEmpty(const char* text) { return text == nullptr ? "" : text; }
  static int Number(const CKvSpecObject* object) {
    return object == nullptr ? 0 : static_cast<int>(CKvSpecObject::GetId(object));
  }

  std::string hex_;
  // Declared before block_, which is built from it, as members are initialized in the order of
  // their declaration.
  V5ContainerStruct record_;
  CKvSpecBlock block_{record_, nullptr, false};
};

}  // namespace norvlumo::testing
