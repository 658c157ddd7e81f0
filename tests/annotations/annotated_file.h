// A written document with annotations as the reader sees it, and what must hold for each.
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/by_release.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_lookups.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/module/host_part.h"
#include "tests/support/made_annotations.h"
#include "tests/support/running_session.h"

namespace norvlumo::testing {

using Object = const CKvSpecObject*;
using Objects = std::vector<Object>;

// A std::string must not be made from a null pointer, so a missing name reads as empty and fails a
// comparison instead of crashing it.
inline std::string OrEmpty(const char* text) { return text == nullptr ? "" : text; }
inline std::string NameOf(Object object) { return OrEmpty(CKvSpecObject::GetName(object)); }
inline std::string ClassOf(Object feature) { return OrEmpty(CKvSpecObject::GetLateType(feature)); }
// A missing value gives -99, so that an expectation fails with a number to show. A stored -99
// would look the same.
inline int IntOf(Object object, const char* name) {
  return CKvSpecObject::FindInt(object, name).value_or(-99);
}
// The result can have null entries, which ExpectSoundRecords passes over.
inline Objects Linked(Object object, const char* name) {
  const auto linked = CKvSpecObject::GetReferencedObjects(object, name);
  return {linked.begin(), linked.end()};
}
inline std::vector<double> RealsOf(Object object, const char* name) {
  const CKvSpecVal* value = CKvSpecObject::FindValue(object, name);
  std::vector<double> reals;
  for (int i = 0; i < CKvSpecVal::GetValueCount(value); ++i) reals.push_back(CKvSpecVal::GetDouble(value, i));
  return reals;
}
// A null text becomes an empty one and keeps its place, so an index into the result is also the
// index in the value.
inline std::vector<std::string> TextsOf(const CKvSpecVal* value) {
  std::vector<std::string> texts;
  for (int i = 0; i < CKvSpecVal::GetValueCount(value); ++i)
    texts.push_back(OrEmpty(CKvSpecVal::GetText(value, i)));
  return texts;
}
inline std::vector<std::string> TextsOf(Object object, const char* name) {
  return TextsOf(CKvSpecObject::FindValue(object, name));
}
// The order is that of the block. Where keeps it, and tests rely on it when they take the first or
// third record of a name.
inline Objects AllOf(const CKvSpecBlock* block) {
  Objects objects;
  for (int i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i)
    objects.push_back(CKvSpecBlock::GetObject(block, i));
  return objects;
}

// Features and drafting records are in separate blocks, each with its own lookup by id. The
// objects handed out are plain pointers that the caller does not own.
class AnnotatedFile {
public:
  explicit AnnotatedFile(const std::string& path, const char* featureContainer = "CATPrtCont")
      : document(path),
        features(document.FindBlock(featureContainer)),
        drafting(document.FindBlock("CATDrwCont")) {
    // A constructor can't use the ASSERT macros, since they return a value-less result, so a
    // document that failed to load is reported here and construction goes on.
    EXPECT_EQ(document.GetFailure(), "");
  }

  Objects Records(std::string_view name) const { return Where(drafting, NameOf, name); }
  Objects Features(std::string_view className) const { return Where(features, ClassOf, className); }
  Objects Literals(std::string_view name) const { return Where(features, NameOf, name); }

  // The features that a block of a feature refers to or holds.
  Objects Listed(Object feature, const char* blockName) const {
    // Ids are looked up among the features only. One that isn't found there is dropped, so the
    // list can be shorter than the block.
    const CKvSpecDataBlock* block = CKvSpecObject::FindDataBlock(feature, blockName);
    Objects listed;
    for (int i = 0; i < CKvSpecDataBlock::GetObjectIdCount(block); ++i) {
      const auto id = static_cast<std::uint32_t>(CKvSpecDataBlock::GetObjectId(block, i));
      if (Object object = CKvSpecBlock::FindObject(features, id)) listed.push_back(object);
    }
    return listed;
  }
  // The drafting record of an annotation or a view.
  Object RecordOf(Object feature, const char* blockName = "AnnotBloc") const {
    // Only the first link is followed, and its id is one of the drafting block, not of the
    // features as in Listed.
    const int id = CKvSpecDataBlock::GetLinkId(CKvSpecObject::FindDataBlock(feature, blockName), 0);
    return CKvSpecBlock::FindObject(drafting, static_cast<std::uint32_t>(id));
  }

  void ExpectSoundRecords() const;
  void ExpectSoundFeatures() const;

  // Must stay ahead of the two blocks: members are initialised in the order of their declaration,
  // and both blocks are looked up in the document.
  WholeDocument document;
  const CKvSpecBlock* features;
  const CKvSpecBlock* drafting;

private:
  // The key is NameOf or ClassOf. The whole string must match, including case.
  static Objects Where(const CKvSpecBlock* block, std::string (*key)(Object), std::string_view wanted) {
    Objects found = AllOf(block);
    std::erase_if(found, [&](Object object) { return key(object) != wanted; });
    return found;
  }
};

// A part of session mode.
class AnnotatedPartTest : public ::testing::Test {
protected:
  CCatV5Module& Module() { return session_.Module(); }
  // Comes before any Set. The assertion leaves only this method, so a test goes on even if no file
  // was created.
  void Begin(Release release) {
    KvWBodyProp body;
    body.bodyType = 0;
    Module().InitializeCATPart(&body, KvWV5Rx(IndexOf(release)), false);
    id_ = Module().CreateV5File(path_.c_str(), false);
    ASSERT_GT(id_, 0);
  }
  // The annotation is a copy, so changes that the call makes to its fields are lost.
  // WhatHostsSeeChanged calls SetAnnotation directly for this reason.
  template <typename Annotation>
  int Set(Annotation annotation) {
    return Module().SetAnnotation(&annotation);
  }
  template <typename Handle, typename Annotation>
  static int Set(Handle& entity, Annotation annotation) {
    return entity.SetAnnotation(&annotation);
  }
  // The file is read only after it was closed. Both sets of checks run here, so every test that
  // closes through this method gets them besides its own.
  std::unique_ptr<AnnotatedFile> Close(const char* featureContainer = "CATPrtCont") {
    EXPECT_EQ(Module().CloseV5File(id_), 1);
    auto file = std::make_unique<AnnotatedFile>(path_, featureContainer);
    file->ExpectSoundRecords();
    file->ExpectSoundFeatures();
    return file;
  }

  RunningSession session_;
  ScratchDirectory folder_;
  // Made from folder_, which must therefore be declared before it.
  std::string path_ = folder_.File("a.CATPart");
  int id_ = 0;
};

}  // namespace norvlumo::testing
