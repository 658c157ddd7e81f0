// What is searched for in the annotations of a document, found in one pass over its objects.
#pragma once

#include <map>
#include <span>
#include <unordered_map>
#include <unordered_set>

#include "norvlumo/reader/annotations/stored_data.h"
#include "norvlumo/reader/drafting/drafting_standard.h"

namespace norvlumo::tps {

// In the order in which they were added, and the same by kind.
class AnnotationList {
public:
  void Add(const Object* annotation, std::int32_t kind);
  std::span<const Object* const> All() const { return all_; }
  std::span<const Object* const> OfKind(std::int32_t kind) const;

private:
  Objects all_;
  std::map<std::int32_t, Objects> byKind_;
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
  void NoteRelations();
  void ListMembers(const Block* drafting);
  void ListPart();
  void ListProduct(const Object* product);
  void List(const Object* object, std::int32_t kind);
  bool IsDisplayedByAnother(const Object* dimension) const;

  const Block* annotations_;
  Standard standard_;
  const Object* set_ = nullptr;
  AnnotationList listed_;
  std::vector<std::pair<const Object*, std::int32_t>> kinds_;  // of all that are no locations in the B-rep
  std::unordered_set<std::int32_t> displayedDimensions_;
  std::unordered_map<std::int32_t, const Object*> views_;      // by the id of their drafting view
  std::unordered_map<const Object*, AnnotationList> members_;  // by drafting view
  std::unordered_map<std::int32_t, const Object*> representing_;
};

}  // namespace norvlumo::tps
