// The label of a datum and the two texts of a datum target. Old features keep them as literals of their
// "SubtextList", newer ones as the lines of one "RTFString". Nothing here throws.
#pragma once

#include "norvlumo/reader/drafting/drafting_types.h"
#include "norvlumo/reader/drafting/feature_values.h"

namespace norvlumo::drafting {

inline const Object* SubtextLiteral(const Object* feature, std::int32_t index) {
  return Referenced(Referenced(feature, "SubtextList", index), "TextString");
}

// A 3D annotation tells the two forms apart by what it holds, a drawing by the feature's type; and they
// answer differently for what is missing.
enum class DatumPlace { kModel, kDrawing };

CKv_ERROR ReadDatumLabel(const Object* feature, DatumPlace place, std::string& label);
// The symbol before the text: 1 a diameter, 2 a square, else 0.
CKv_ERROR ReadUpperText(const Object* feature, std::string& text, std::int32_t& symbol);
CKv_ERROR ReadLowerText(const Object* feature, DatumPlace place, std::string& text);

}  // namespace norvlumo::drafting
