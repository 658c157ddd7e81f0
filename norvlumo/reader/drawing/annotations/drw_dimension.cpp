/*
 * Looks up the objects behind a dimension once, in the constructor, and builds each part from them
 * on request. A part copies the stored pointers and reads its data later, so the status of these
 * getters says nothing about that data. Every call makes a new part, which the caller owns.
 */
#include "norvlumo/reader/drawing/annotations/drw_dimension.h"

#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/drw_document.h"

using namespace norvlumo::drawing;

// The base class is built first, so object_ and document_ are set when stored_ is made from them.
CKvDrwDimension::CKvDrwDimension(const Source& source)
    : CKvDrwAnnotationEntity(source, kDimension),
      stored_{object_, FindDimensionObjects(object_, document_.GetBlock())} {}

CKv_ERROR CKvDrwDimension::GetDimensionValue(std::unique_ptr<CKvDrwDimensionValue>& value) const {
  return stored_.MakePart(value);
}
CKv_ERROR CKvDrwDimension::GetDimensionLine(std::unique_ptr<CKvDrwDimensionLine>& line) const {
  return stored_.MakePart(line);
}
CKv_ERROR CKvDrwDimension::GetExtensionLine(std::unique_ptr<CKvDrwDimExtLine>& lines) const {
  return stored_.MakePart(lines);
}
CKv_ERROR CKvDrwDimension::GetDressUp(std::unique_ptr<CKvDrwDimDressUp>& dressUp) const {
  return stored_.MakePart(dressUp);
}

CKv_ERROR CKvDrwDimension::GetStyleMode(std::int32_t& mode) const {
  using namespace dim_style;
  const Data style(stored_.early.dimension, "DimStyle");
  const std::int32_t place = style.Int(kValuePlace);
  // A stored place counts only with the choice kByAuthor: kBeyondEnd with any other choice gives
  // 0, as does an unknown place.
  mode = style.Int(kPlaceChoice) == kByAuthor && IsOneOf(place, kWithinLine, kBeyondEnd) ? place : 0;
  return DoneIf(stored_.early.dimension != nullptr, CKV_OBJECT_MISSING);
}

const CKvSpecObject* CKvDrwDimension::GetEarlyObject(std::int32_t which) const {
  const std::array objects{stored_.early.dimension, stored_.early.lines, stored_.early.value};
  // Widened before the subtraction, because the smallest 32-bit number minus 1 would overflow. The
  // array keeps the order of EarlyObject: kLinesEarly is 2, and 2 - 1 gives entry 1, the lines.
  return ItemOr(objects, std::int64_t{which} - kDimensionEarly);
}
