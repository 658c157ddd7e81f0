// The visible text of a 3D annotation as its drafting records hold it: a small RTF document. Its font 1 and
// its only colour are those of the annotation; every line of text is a group of its own:
//
//   {{\fonttbl{\f1 Monospac821 BT;}}{\colortbl\red0\green0\blue0;}{\ql\fs200\f1\cf1 AB}}
//
// Of the characters of a text only the backslash is escaped.
#pragma once

#include <string>

#include "norvlumo/api/values/annotations.h"

namespace norvlumo {

// Texts, flag notes, captures, tolerance values and the fields of roughness symbols.
std::string BuildAnnotationTextRtf(const KvWTextProperties& properties, int count, const KvWText* texts);
// The lay symbol of a roughness annotation, which knows one symbol font only.
std::string BuildRoughnessRtf(const KvWTextProperties& properties, const KvWText& laySymbol);
// A datum target: its symbol, then the upper text above the dimension. Either text may be null.
std::string BuildDatumTargetRtf(const KvWTextProperties& properties, const char* upperText,
                                const char* dimensionText, KvWDrwDatumTargetSymbolType symbol);

}  // namespace norvlumo
