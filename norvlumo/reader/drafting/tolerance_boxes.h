// The boxes of a geometric tolerance's frame. Here rows and boxes count from 0.
#pragma once

#include "norvlumo/reader/drafting/feature_values.h"

namespace norvlumo::drafting {

class ToleranceBoxes {
public:
  explicit ToleranceBoxes(const Object* feature) : feature_(feature) {}

  std::int32_t RowCount() const { return CountIn(feature_, "BoxNumber", SpecValueKind::kInt); }
  bool HasRow(std::int64_t row) const { return IsInside(row, RowCount()); }
  std::int32_t BoxCount(std::int32_t row) const { return std::max(IntAt(feature_, "BoxNumber", row), 0); }
  // -1 where the list of types ends before the row; nothing without such a list.
  std::optional<std::int32_t> ToleranceType(std::int32_t row) const {
    if (CKvSpecVal::GetValueKind(Object::FindValue(feature_, "ToleranceType")) != SpecValueKind::kInt)
      return {};
    return IntAt(feature_, "ToleranceType", row, -1);
  }
  // The RTF of a box; done with null for one without a text.
  CKv_ERROR FindBoxText(std::int32_t row, std::int32_t box, const char*& rtf) const {
    rtf = nullptr;
    if (!IsInside(box, BoxCount(row))) return CKV_OUT_OF_RANGE;
    const CKvSpecVal* counts = Object::FindValue(feature_, "BoxNumber");
    std::int64_t index = box;
    for (std::int32_t i = 0; i < row; ++i) index += CKvSpecVal::GetInt(counts, i);
    if (IsInside(index, INT32_MAX)) rtf = TextAt(feature_, "StringList", static_cast<std::int32_t>(index));
    return DoneIf(Has(feature_, "StringList"));
  }

private:
  const Object* feature_;
};

}  // namespace norvlumo::drafting
