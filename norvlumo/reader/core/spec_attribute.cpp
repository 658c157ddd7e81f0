/*
 * Creates an attribute's details, and the offsets inside them, on first use, and answers queries
 * so that a null attribute gives null or 255.
 */
#include "norvlumo/reader/core/spec_attribute.h"

CKvSpecAttribute::Details& CKvSpecAttribute::EnsureDetails() {
  if (!details_) details_ = std::make_unique<Details>();
  return *details_;
}

CKvSpecAttribute::Offsets& CKvSpecAttribute::EnsureOffsets() {
  std::optional<Offsets>& offsets = EnsureDetails().offsets;
  if (!offsets) offsets.emplace();
  return *offsets;
}

const char* CKvSpecAttribute::GetName(const CKvSpecAttribute* attribute) {
  return attribute == nullptr ? nullptr : attribute->name_;
}

CKvSpecVal* CKvSpecAttribute::GetValue(const CKvSpecAttribute* attribute) {
  return attribute == nullptr ? nullptr : attribute->value_.get();
}

std::uint8_t CKvSpecAttribute::GetTypeCodeByte(const CKvSpecAttribute* attribute) {
  return attribute == nullptr ? 255 : attribute->type_;
}

// Gives the new count rather than an index: the first four bytes added return 1 and lie at
// rawIntegers[0].
std::int32_t CKvSpecAttribute::AddRawInteger(const std::array<std::uint8_t, 4>& bytes) {
  auto& integers = EnsureDetails().rawIntegers;
  integers.push_back(bytes);
  return static_cast<std::int32_t>(integers.size());
}
