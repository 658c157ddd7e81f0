// The symbol of a surface's finish, with up to eight fields of text around it.
#pragma once

#include "norvlumo/reader/annotations/kinds/annotation.h"

class NORVLUMO_API CKvTPSRoughness final : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetFrame;
  CKv_ERROR GetPosition(Placement& placement) const { return CKvTPSAnnotation::GetPosition(placement); }
  // GetAssociatedOrientation, and the numbers that go with it.
  CKv_ERROR GetOrientation(Shape& shape, std::array<double, 4>& values) const;
  CKv_ERROR GetTextStyle(TextStyleStruct& style) const;

  // One of KvRoughnessType and of KvRoughnessContact.
  CKv_ERROR GetRoughTypes(std::int32_t& symbolType, std::int32_t& contactArea) const;
  CKv_ERROR IsInverted(bool& flag) const;
  // One of KvSurfaceLay.
  CKv_ERROR GetRoughMode(std::int32_t& lay) const;
  // Fields count from 1. The symbol flags are as in KvSimpleText.
  CKv_ERROR GetFieldText(std::int32_t field, std::string& text, std::string& symbolFlags) const;
  CKv_ERROR GetFieldFormattedText(std::int32_t field, FormattedText& text) const;

  // From the drafting standard; the second under ANSI and ASME only.
  CKv_ERROR GetExtensionLineSettings(double& overrun, double& gap, bool& hasSymbolLength) const;
  CKv_ERROR GetLeaderAnchorSettings(bool& hasOwnGap, double& gap) const;
};
