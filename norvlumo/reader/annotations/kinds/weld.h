// A welding symbol: a reference line with a symbol on either side, and texts around it. The meaning of codes
// and flags is the drafting standard's.
#pragma once

#include "norvlumo/reader/annotations/kinds/texts.h"

// Its text data are those of its first string.
class NORVLUMO_API CKvTPSWeld final : public CKvTPSFramedText {
public:
  using CKvTPSFramedText::CKvTPSFramedText;

  CKv_ERROR GetIdentificationLineFlag1(bool& flag) const;
  CKv_ERROR GetIdentificationLineFlag2(bool& flag) const;
  CKv_ERROR GetIdentificationLineFlag3(bool& flag) const;
  CKv_ERROR GetAnchorLeaderSymbolFlag1(bool& flag) const;
  CKv_ERROR GetAnchorLeaderSymbolFlag2(bool& flag) const;

  // Of the strings 0 to 14; null for an empty one.
  CKv_ERROR GetFormattedText(std::int32_t index, FormattedText& text) const;
  // The strings 0 to 4 in the form of KvSimpleText. CKV_HAS_SYMBOLS says that the flags are needed.
  CKv_ERROR GetEncodedText(std::int32_t index, std::string& text) const;
  CKv_ERROR GetEncodedTextFlags(std::int32_t index, std::string& symbolFlags) const;

  // Of side 0 or 1; in a staggered layout the first two have four sides.
  // KvWeldingSymbol, up to 33, else -1; KvWeldingSurface; KvWeldingFinish.
  CKv_ERROR GetWeldingSymbolCode(std::int32_t& code, std::int32_t side) const;
  CKv_ERROR GetWeldingSymbolFirstModifier(std::int32_t& code, std::int32_t side) const;
  CKv_ERROR GetWeldingSymbolSecondModifier(std::int32_t& code, std::int32_t side) const;

  CKv_ERROR GetStaggered(std::int32_t& value) const;
  CKv_ERROR HasStaggeredLayout(bool& flag) const;
  // Of a staggered layout, from the standard: 1 usual, 2 alternative, else -1. The offset stays where the
  // standard gives no number.
  CKv_ERROR GetStaggeredDisplay(std::int32_t& code) const;
  CKv_ERROR GetStaggeredDisplayOffset(double& offset) const;

private:
  bool IsStaggered() const;
  CKv_ERROR IfStored(const char* name) const;
  CKv_ERROR ReadString(std::int32_t index, KvSimpleText& text) const;
};
