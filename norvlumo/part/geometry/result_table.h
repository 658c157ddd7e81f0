// "CATBRepModeContainer" tells whose results are up to date: which solid is the result of which body, which
// features have geometry and what holds them, and the last change of each of these. Without history there is
// nothing to compute a result from again, so a change that is not told here makes a body look empty.
//
//   version, from V5R14 on an empty list, from V5R18 on the part's current feature
//   the part and its bodies; the result of each; -1 for each; the body that each stands in
//   last changes of all of the first list, then of all features
//   features; what holds each
//   from V5R15 on seven more lists, which only sketches fill
//
// V5R10 leaves out features that stand in no set, the last changes of features, and the part, which is there
// only as what its sets stand in.
//
// Numbers are i32, -1 for none, and a list follows its length.
#pragma once

#include <cstdint>
#include <vector>

#include "norvlumo/format/release.h"
#include "norvlumo/records/spec_stream.h"

namespace norvlumo {

class ResultTable {
public:
  explicit ResultTable(Release release) : release_(release) {}

  // With the solid that is its result, 0 for none.
  void AddBody(int feature, int father, int solid);
  // A feature that stands in no body, or in a set.
  void Add(int feature, int holder);
  // One in a body that was added before. The last is the result of a body without a solid.
  void AddToBody(int feature, int body, bool isSolid, bool isHybrid);

  std::vector<std::uint8_t> Compose(const SpecStream& features, int current) const;

private:
  struct Scope {
    int feature;
    int result;
    bool hasSolid;
    int father;
  };
  void AddGroup(std::initializer_list<int> features, int body);

  const Release release_;
  std::vector<Scope> scopes_;
  std::vector<int> features_, holders_;
};

}  // namespace norvlumo
