// What is searched for in the annotations of a document, found in one pass over its objects.
#pragma once

#include <map>
#include <span>
#include <unordered_map>
#include <unordered_set>

#include "norvlumo/reader/annotations/stored_data.h"
#include "norvlumo/reader/core/base/compact_list.h"
#include "norvlumo/reader/drafting/drafting_standard.h"

namespace norvlumo::tps {

// In the order in which they were added, and the same by kind.
class AnnotationList {
public:
  void Add(const Object* annotation, std::int32_t kind);
  std::span<const Object* const> All() const { return {all_.begin(), all_.end()}; }
  std::span<const Object* const> OfKind(std::int32_t kind) const;

private:
  // Many views have a single annotation, which then needs no memory of its own.
  CompactList<const Object*> all_;
  std::int32_t firstKind_ = 0;
  std::map<std::int32_t, Objects> byKind_;  // empty while all are of the first kind
};

class Index {
public:
  // A part has one set, which lists all that its block holds. The set of a product hangs on the product's
  // object, and lists its own.
  Index(const Block* annotations, const Block* drafting, Standard standard, const Object* product = nullptr);

  const Object* GetSet() const { return set_; }
  const AnnotationList& GetListed() const { return listed_; }
  const Standard& GetStandard() const { return standard_; }
  // The annotation view in which a drafting feature lies.
  const Object* ViewHolding(const Object* feature) const;
  const AnnotationList& MembersOf(const Object* draftingView) const;
  const Object* RepresentingTtrs(std::int32_t id) const;

private:
  // What the steps after the pass need of an object, so that they need not fetch it again.
  struct Met {
    const Object* object;
    const Object* draftingView;  // in which it is displayed
    std::int32_t kind;
    bool hasDisplay;
  };

  void NoteRelations(const Object* object, std::int32_t kind);
  void ListMembers(std::span<const Met> objects);
  void ListPart(std::span<const Met> objects);
  void ListProduct(const Object* product);
  void List(const Object* object, std::int32_t kind);
  bool IsDisplayedByAnother(const Object* dimension) const;

  const Block* annotations_;
  Standard standard_;
  const Object* set_ = nullptr;
  AnnotationList listed_;
  bool areViewsSound_ = true;  // none is found after one that names no drafting view
  std::unordered_set<std::int32_t> displayedDimensions_;
  std::unordered_map<std::int32_t, const Object*> views_;      // by the id of their drafting view
  std::unordered_map<const Object*, AnnotationList> members_;  // by drafting view
  std::unordered_map<std::int32_t, const Object*> representing_;
};

}  // namespace norvlumo::tps
