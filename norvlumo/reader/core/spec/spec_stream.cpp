#include "norvlumo/reader/core/spec/spec_stream.h"

#include <cstring>

#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/text_helpers.h"

namespace {

// Longer than the names that programs give.
constexpr std::size_t kLongestShort = 128;

}  // namespace

void CKvSpecStream::Attach(std::span<const std::uint8_t> bytes, std::int32_t kind) {
  bytes_ = norvlumo::ByteCursor(bytes, bytes_.Order());
  kind_ = kind;
}

void CKvSpecStream::ThrowPastEnd() {
  bytes_.Seek(bytes_.Size());
  throw CKvException("Out of buffer range @ Spec Stream");
}

void CKvSpecStream::Seek(std::uint32_t position) {
  if (!bytes_.Seek(position)) ThrowPastEnd();
}

std::uint32_t CKvSpecStream::Remaining() {
  if (bytes_.AtEnd()) ThrowPastEnd();
  return static_cast<std::uint32_t>(bytes_.Remaining());
}

std::size_t CKvSpecStream::ReadShortIntegers(std::span<std::int32_t> integers) {
  const auto rest = bytes_.Bytes().subspan(bytes_.Position());
  std::size_t at = 0;
  std::size_t count = 0;
  for (; count < integers.size() && at + 1 < rest.size(); ++count) {
    const int code = rest[at] - kPlainBase;
    if (code > 0 && code < kPlainSpan1) {
      integers[count] = code - 1;
      at += 1;
    } else if (code >= kPlainSpan1 && code < kPlainSpan1 + kPlainSpan2) {
      integers[count] = (code - kPlainSpan1) * 256 + rest[at + 1];
      at += 2;
    } else {
      break;
    }
  }
  bytes_.Skip(static_cast<std::int64_t>(at));
  return count;
}

std::optional<std::array<std::uint8_t, 4>> CKvSpecStream::PeekLongInteger() {
  constexpr std::uint8_t kLongInteger = 128;
  const std::uint32_t begin = Tell();
  if (!SkipIf(kLongInteger)) return std::nullopt;
  const auto stored = ReadBytes(4);
  Seek(begin);
  return std::array{stored[0], stored[1], stored[2], stored[3]};
}

std::int32_t CKvSpecStream::ReadCount() {
  const std::int32_t count = ReadCompactInt();
  ExpectItems(count, 1);
  return count;
}

void CKvSpecStream::ExpectItems(std::int32_t count, std::size_t itemSize) {
  if (count > 0 && !bytes_.Has(static_cast<std::uint64_t>(count) * itemSize)) ThrowPastEnd();
}

double CKvSpecStream::ReadTaggedDouble() {
  switch (ReadByte()) {
    case 230:
      return ReadDouble();
    case 231:
      return 1.0;
    case 233:
      return -1.0;
    default:
      return 0.0;
  }
}

const char* CKvSpecStream::ReadString() {
  constexpr std::uint8_t kFirstReference = 50;

  if (PeekByte() < kFirstReference) return ReadNewString();
  // The bytes of an absent string lie after all numbers, and read as 0.
  const std::int32_t number = ReadCompactInt(kFirstReference, 204, 0);
  if (number < 1 || static_cast<std::size_t>(number) > strings_.size()) return nullptr;
  return strings_[static_cast<std::size_t>(number) - 1];
}

const char* CKvSpecStream::ReadNewString() {
  const std::int32_t length = ReadCompactInt(0, 50, 0);
  if (length < 1) {
    if (specVersion_ >= norvlumo::kSpecR17) strings_.push_back("");
    return "";
  }
  const auto bytes = ReadBytes(length);
  const std::string_view text = norvlumo::TextOf(bytes);
  const char* string = foldLatin1_ ? KeepText(FoldUtf8ToLatin1(text)) : KeepText(text);
  if (text.size() > kLongestShort && IsLong(string)) string = longStrings_.insert(string).first->data();
  strings_.push_back(string);
  return string;
}

bool CKvSpecStream::IsLong(const char* string) {
  return std::memchr(string, '\0', kLongestShort + 1) == nullptr;
}

CKvSpecStream::StringKey CKvSpecStream::KeyOf(const char* string) {
  return IsLong(string) ? StringKey{reinterpret_cast<std::uintptr_t>(string), {}} : StringKey{0, string};
}

const char* CKvSpecStream::KeepText(std::string_view text) {
  char* string = texts_.MakeValues<char>(text.size() + 1).data();
  string[text.copy(string, text.size())] = '\0';
  return string;
}

std::span<const std::uint8_t> CKvSpecStream::ReadByteBuffer() {
  return ReadBytes(ReadCompactInt(229, 24, 0));
}

std::span<const std::uint8_t> CKvSpecStream::ReadBytes(std::int64_t count) {
  // A negative count is past the end of any stream.
  if (const auto bytes = bytes_.Take(static_cast<std::uint64_t>(count))) return *bytes;
  ThrowPastEnd();
}

std::string CKvSpecStream::ReadCountedChars() { return ReadChars(ReadByte()); }

std::string CKvSpecStream::ReadChars(std::int32_t count) {
  const auto bytes = ReadBytes(count);
  return std::string(bytes.begin(), bytes.end());
}

std::string CKvSpecStream::SkipAndReadChars(std::int32_t count) {
  Skip(1);
  return ReadChars(count);
}

bool CKvSpecStream::EndsAt(std::uint32_t end, const std::function<void()>& reading) {
  if (end < Tell() || end > bytes_.Size()) return false;
  const norvlumo::ByteCursor whole = bytes_;
  const std::size_t strings = strings_.size();
  const IdentifierWords identifierWords = identifierWords_;
  bytes_ = norvlumo::ByteCursor(whole.Bytes().first(end), whole.Order());
  bytes_.Seek(whole.Position());
  bool isAtEnd = false;
  try {
    reading();
    isAtEnd = bytes_.AtEnd();
  } catch (const CKvException&) {
    // The reading does not fit.
  }
  bytes_ = whole;
  strings_.resize(strings);
  identifierWords_ = identifierWords;
  return isAtEnd;
}
