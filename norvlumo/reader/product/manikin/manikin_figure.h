// What a manikin and all objects that it hands out share: its objects, its record, and its segments by
// number.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/reader/product/assembly/assembly_node.h"
#include "norvlumo/reader/product/manikin/manikin_records.h"
#include "norvlumo/reader/product/manikin/skeleton.h"

namespace norvlumo::assembly {

struct Figure {
  // Null where the document's tree has another shape than the skeleton.
  using SegmentTable = std::array<const Object*, skeleton::kSegmentCount>;

  Figure(const Object& itsObject, const Object* itsReference, const CKvSWKManikin& itsRecord,
         const CKvProdAsm* itsRoot);

  std::int32_t IndexOfSegment(const Object* segment) const;  // -1 for any other object
  // Of the manikin, else of its reference.
  std::optional<std::int32_t> ReadInt(const char* name) const;

  const Object* object;
  const Object* reference;  // can be null
  const CKvSWKManikin& record;
  const CKvProdAsm* root;
  SegmentTable segments{};
  SegmentTable referenceSegments{};
  SegmentTable segmentNodes{};  // the node that lists each segment
  ObjectTree nodes;
};
using SharedFigure = std::shared_ptr<const Figure>;

// Red, green and blue from the highest byte on.
std::optional<KvRgb> ReadColor(const Object* object, const char* name);
// An "_Alias" of one string.
CKv_ERROR ReadAlias(const Object* object, std::optional<std::string>& alias);
// Whether the attribute is a list of objects, be it empty.
bool ListsObjects(const Object* object, const char* name);

// Null for an empty list.
template <typename List, typename Make>
std::unique_ptr<CKvObjectCollection> CollectionOf(const List& list, Make make) {
  std::vector<std::unique_ptr<CKvObject>> objects;
  for (const auto& element : list) objects.push_back(make(element));
  return objects.empty() ? nullptr : std::make_unique<CKvObjectCollectionInside>(std::move(objects));
}

// Null for a number outside the skeleton, and for a manikin without segments.
std::unique_ptr<CKvManikinSegment> MakeSegment(const SharedFigure& figure, std::int32_t number);
// The same, and why there is none.
CKv_ERROR MakeSegment(const SharedFigure& figure, std::int32_t number,
                      std::unique_ptr<CKvManikinSegment>& segment);
std::unique_ptr<CKvManikinSegmentNode> MakeSegmentNode(const SharedFigure& figure, const Object* node);

std::unique_ptr<CKvManikinAnthro> MakeAnthro(const Figure& figure);
std::unique_ptr<CKvManikinVision> MakeVision(const Figure& figure);
std::unique_ptr<CKvManikinColor> MakeColoring(const SharedFigure& figure);
CKv_ERROR MakeSegmentOffsets(const SharedFigure& figure, std::unique_ptr<CKvObjectCollection>& offsets);
std::unique_ptr<CKvObjectCollection> MakeLoads(const SharedFigure& figure);
std::unique_ptr<CKvObjectCollection> MakeAngularLimits(const SharedFigure& figure);
// Of all segments, or of one.
std::unique_ptr<CKvObjectCollection> MakePrefAngles(const SharedFigure& figure,
                                                    std::optional<std::int32_t> segment);
std::unique_ptr<CKvObjectCollection> MakeCustomizedJoints(const SharedFigure& figure);

}  // namespace norvlumo::assembly
