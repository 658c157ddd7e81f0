// Place, text and style of a drafting feature, in a drawing or behind a 3D annotation. A null feature gives
// the defaults and, where there is a status, CKV_OBJECT_MISSING. Nothing here throws.
#pragma once

#include "norvlumo/reader/drafting/drafting_standard.h"

namespace norvlumo::drafting {

struct AnchoredPosition {
  std::int32_t anchor = 1;  // 1 to 9
  std::int32_t anchorKind = -1;
  double x = 0, y = 0;
};
// From V5R23 on no document tells the type of a coordinate dimension, so its annotation has to.
AnchoredPosition ReadAnchoredPosition(const Object* feature, bool isCoordinateDimension = false);

// 0 to 2.
std::int32_t DisplayModeOf(const Object* feature);

// Empty for null.
CKv_ERROR ParseText(const char* rtf, KvSimpleText& text);
CKv_ERROR ParseText(const char* rtf, std::string& text, std::string& symbolFlags);
CKv_ERROR ParseStyle(const char* rtf, TextStyleStruct& style);

// Of the feature's "TextStyle" object; CKV_OBJECT_MISSING without one. Before V5R11 the scale is 0.
CKv_ERROR ReadTextStyle(const Object* feature, Release release, bool withScoring, TextStyleStruct& style);

// Notes report attributes that lack their value; the text of a weld is the first of its strings.
enum class TextForm { kText, kNote, kWeld, kCapture };

// All but parallelToScreen and shift, which only 3D annotations have.
CKv_ERROR ReadTextData(const Object* feature, const Standard& standard, TextDataStruct& data,
                       TextStyleStruct& style, TextForm form = TextForm::kText);

CKv_ERROR ReadTextFrame(const Object* feature, TextFrameStruct& frame, TextForm form = TextForm::kText);
// Of a geometric tolerance or a roughness symbol. The anchor given holds where none is stored.
CKv_ERROR ReadSymbolFrame(const Object* feature, std::int32_t anchor, TextFrameStruct& frame);

}  // namespace norvlumo::drafting
