#include "norvlumo/reader/naming/persistent_id.h"

#include "norvlumo/reader/naming/names/name_codes.h"

CKvPersistentID::CKvPersistentID(std::vector<std::vector<std::int32_t>> parts) : parts_(std::move(parts)) {
  if (parts_.empty()) parts_.emplace_back();
}

bool CKvPersistentID::GetCodes(std::int32_t part, std::span<const std::int32_t>& codes) const {
  if (part < 0 || part >= GetCount()) return false;
  codes = parts_[static_cast<std::size_t>(part)];
  return !codes.empty();
}

CKvCompressedPersistentID::CKvCompressedPersistentID(std::string name, std::span<const std::string> members)
    : name_(std::move(name)) {
  if (name_.empty()) return;
  whole_ = norvlumo::EncodeNameCodes(std::string_view(name_).substr(1));
  for (const std::string& member : members) parts_.push_back(norvlumo::EncodeNameCodes(member));
  if (parts_.empty()) parts_.push_back(whole_);
}

std::int32_t CKvCompressedPersistentID::GetCodes(std::int32_t part,
                                                 std::span<const std::int32_t>& codes) const {
  if (part < 0 || part >= Decode()) return -1;
  codes = parts_[static_cast<std::size_t>(part)];
  return 1;
}

std::int32_t CKvCompressedPersistentID::GetAllCodes(std::span<const std::int32_t>& codes) const {
  codes = whole_;
  return !codes.empty();
}

bool CKvCompressedPersistentID::CompareDecodedText(std::span<const std::int32_t> codes) const {
  return '2' + norvlumo::DecodeNameCodes(codes) == name_;
}
