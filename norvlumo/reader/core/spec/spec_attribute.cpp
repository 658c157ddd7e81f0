/*
 * Stores and looks up the side data of an attribute, such as raw links, raw integers, bytes and
 * stream offsets. Writers go through EnsureDetails, which allocates the side block once, while the
 * readers report zero, null or nothing where it is absent. Raw links are kept sparsely under a
 * running count, so an index means the place in the stream and not the place in the vector.
 */
#include "norvlumo/reader/core/spec/spec_attribute.h"

#include <algorithm>

#include "norvlumo/reader/core/spec/spec_details.h"
#include "norvlumo/reader/core/spec/spec_object.h"

CKvSpecAttribute::Details& CKvSpecAttribute::EnsureDetails() {
  if (!details_) details_ = std::make_unique<Details>();
  return *details_;
}

CKvSpecAttribute::Offsets& CKvSpecAttribute::EnsureOffsets() {
  std::optional<Offsets>& offsets = EnsureDetails().offsets;
  if (!offsets) offsets = Offsets{};
  return *offsets;
}

CKvSpecVal* CKvSpecAttribute::GetValue(const CKvSpecAttribute* attribute) {
  return attribute == nullptr ? nullptr : attribute->value_.get();
}

std::uint8_t CKvSpecAttribute::GetTypeCodeByte(const CKvSpecAttribute* attribute) {
  return attribute == nullptr ? 255 : attribute->type_;
}

std::int32_t CKvSpecAttribute::AddRawInteger(const std::array<std::uint8_t, 4>& bytes) {
  // The first integer stays inside the attribute and needs no side block. After three calls one is
  // here, two are in the details, and the count returned is 3.
  if (hasRawInteger_) {
    EnsureDetails().rawIntegers.push_back(bytes);
  } else {
    rawInteger_ = bytes;
    hasRawInteger_ = true;
  }
  return GetRawIntegerCount(this);
}

void CKvSpecAttribute::AddRawData(std::span<const std::uint8_t> link) {
  Details& details = EnsureDetails();
  // An empty link takes up an index but no entry: a link, an empty one and another link leave
  // entries 0 and 2 and a count of 3.
  if (!link.empty()) details.rawLinks.push_back({details.rawLinkCount, CKvRawData(link)});
  ++details.rawLinkCount;
}

std::int32_t CKvSpecAttribute::GetRawDataCount(const CKvSpecAttribute* attribute) {
  const Details* details = DetailsOf(attribute);
  return details == nullptr ? 0 : details->rawLinkCount;
}

const CKvRawData* CKvSpecAttribute::GetRawData(const CKvSpecAttribute* attribute, std::int32_t index) {
  static const CKvRawData kEmpty;
  if (index < 0 || index >= GetRawDataCount(attribute)) return nullptr;
  // An index below the count implies that the details exist, so they are not tested again.
  const std::vector<RawLink>& links = attribute->details_->rawLinks;
  // The entries are sorted because the count only grows. In the example of AddRawData, index 1
  // lands on entry 2, does not match, and yields the shared empty link; null is left for an index
  // out of range.
  const auto found = std::ranges::lower_bound(links, index, {}, &RawLink::index);
  return found != links.end() && found->index == index ? &found->data : &kEmpty;
}

std::optional<std::span<const std::uint8_t>> CKvSpecAttribute::GetRawBytes(
    const CKvSpecAttribute* attribute) {
  const Details* details = DetailsOf(attribute);
  if (details == nullptr || !details->dataBytes) return std::nullopt;
  return *details->dataBytes;
}

std::int32_t CKvSpecAttribute::GetRawIntegerCount(const CKvSpecAttribute* attribute) {
  if (attribute == nullptr || !attribute->hasRawInteger_) return 0;
  return 1 + DetailCount(attribute, &Details::rawIntegers);
}

const std::array<std::uint8_t, 4>* CKvSpecAttribute::GetRawInteger(const CKvSpecAttribute* attribute,
                                                                   std::int32_t index) {
  if (index < 0 || index >= GetRawIntegerCount(attribute)) return nullptr;
  // Index 1 is element 0 of the details, since the first integer lives in the attribute.
  return index == 0 ? &attribute->rawInteger_ : DetailAt(attribute, &Details::rawIntegers, index - 1);
}

CKvSpecObject* CKvSpecAttribute::FindObjectOfType(const CKvSpecAttribute* attribute, const SpecType& type) {
  // Lists filled by SpecParser::KeepItem can hold null objects, so IsOfType meets them here.
  for (CKvSpecObject* object : CKvSpecVal::GetObjects(GetValue(attribute))) {
    if (CKvSpecObject::IsOfType(object, type)) return object;
  }
  return nullptr;
}
