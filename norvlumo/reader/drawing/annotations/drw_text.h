// A text or a balloon of a drawing.
#pragma once

#include "norvlumo/reader/drawing/annotations/drw_annotation.h"

using TPSTextData = TextDataStruct;
using TPSTextFrame = TextFrameStruct;

class NORVLUMO_API CKvDrwText final : public CKvDrwLeaderOwner {
public:
  explicit CKvDrwText(const Source& source);

  // Its alias, or such as "Text.3"; empty without either.
  CKv_ERROR GetName(std::string& name) const override;
  // The angle is that on the paper, in degrees, also in a view that is turned; V5 shows -90 as +90. The
  // formatted text has the characters in UTF-8.
  CKv_ERROR GetTextData(TPSTextData& data, DrwTextStyle& style) const;
  CKv_ERROR GetFrame(TPSTextFrame& frame) const;
  CKv_ERROR GetLeaderCount(std::int32_t& count) const override;

  // Estimates by fixed proportions of the characters, not by their font. Their sizes are those on the paper:
  // the box is true in views that are neither turned nor scaled, and for a text that is made with the view's
  // transform. That of a text in a circle has its true size, but KvTextFrame tells where it stands.
  // CKV_NOTHING for a text without width.
  static CKv_ERROR ComputeTextBox(const TPSTextData& data, const TPSTextFrame& frame, DrwBox& box);
  // The same with its leaders, and the points at which they leave it.
  CKv_ERROR GetBoundingBox(DrwBox& box) const;
};
