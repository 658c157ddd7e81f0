// The cursor over a spec container stream, the features of a document, with the encodings of that format:
// compact integers, tagged doubles, and strings that are stored once and named by number afterwards. A read
// past the end throws a CKvException and leaves the position at the end.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/format/byte_cursor.h"
#include "norvlumo/format/release.h"
#include "norvlumo/format/spec_versions.h"
#include "norvlumo/reader/core/base/arena.h"
#include "norvlumo/reader/core/base/kv_object.h"

class NORVLUMO_API CKvSpecStream : public CKvObject {
public:
  // Which container the stream belongs to.
  enum Kind : std::int32_t {
    kPart = 0,
    kProductOfWriter = 1,
    kProduct = 2,
    kDrawing = 3,
    kTtrs = 4,
    kMeasure = 5,
    kMaterial = 6,
    kTechnoResult = 7,
    kCamera = 8,
    kSections = 9,
    kSimulationLists = 10,
    kSelectionSets = 11,
    kWelds = 12,
    kScenes = 13,
    kWorkScenes = 14,
    kWorkSceneProducts = 15,
    kKnowledgeProxies = 16,
    kDocumentLinks = 17,
    kConstraints = 18,
    kPiping = 19,
    kHanger = 20,
    kMultiDiscipline = 21,
    kEquipment = 22,
    kElectrical = 23,
    kHvac = 24,
    kStartupCamera = 25,
    kNone = 26,
  };

  // Folds two-byte UTF-8 of the Latin-1 range on request.
  explicit CKvSpecStream(bool foldLatin1 = false) : foldLatin1_(foldLatin1) {}

  // Borrows the bytes. They must live until the last read; strings are the stream's own.
  void Attach(std::span<const std::uint8_t> bytes, std::int32_t kind);
  // Forgets the bytes. Strings stay.
  void Detach() { bytes_ = {}; }

  std::int32_t GetKind() const { return kind_; }
  norvlumo::SpecVersion GetSpecVersion() const { return specVersion_; }
  void SetSpecVersion(norvlumo::SpecVersion version) { specVersion_ = version; }
  norvlumo::Release GetRelease() const { return release_; }
  void SetRelease(norvlumo::Release release) { release_ = release; }
  norvlumo::ByteOrder GetByteOrder() const { return bytes_.Order(); }
  void SetByteOrderWord(std::uint32_t word) {
    bytes_.SetOrder(word == 1 ? norvlumo::ByteOrder::kLittle : norvlumo::ByteOrder::kBig);
  }

  std::uint32_t Tell() const { return static_cast<std::uint32_t>(bytes_.Position()); }
  void Seek(std::uint32_t position);
  void Skip(std::uint32_t count) {
    if (!bytes_.Skip(count)) ThrowPastEnd();
  }
  void Unread() { bytes_.Skip(-1); }
  // Throws when nothing is left.
  std::uint32_t Remaining();

  std::uint8_t ReadByte() { return Read<std::uint8_t>(); }
  std::uint8_t PeekByte() {
    if (const auto next = bytes_.Peek<std::uint8_t>()) return *next;
    ThrowPastEnd();
  }
  // Takes the next byte when it is that one.
  bool SkipIf(std::uint8_t mark) { return PeekByte() == mark && bytes_.Skip(1); }
  std::uint16_t ReadInt16() { return Read<std::uint16_t>(); }
  std::int32_t ReadInt32() { return Read<std::int32_t>(); }
  float ReadFloat() { return Read<float>(); }
  double ReadDouble() { return Read<double>(); }
  // The plain form holds every count, number and code of the format.
  std::int32_t ReadCompactInt() { return ReadCompactInt(kPlainBase, kPlainSpan1, kPlainSpan2); }
  std::int32_t ReadCompactInt(int base, int span1, int span2) {
    const int code = ReadByte() - base;
    if (code > 0 && code < span1) return code - 1;
    if (code == 0) return ReadInt32();
    return code >= span1 && code < span1 + span2 ? (code - span1) * 256 + ReadByte() : 0;
  }
  // Reads as many as there is room for, up to the first that takes more than two bytes, and gives their
  // count. It is for lists of thousands.
  std::size_t ReadShortIntegers(std::span<std::int32_t> integers);
  // The stored bytes of the next integer; nothing unless it is in long form.
  std::optional<std::array<std::uint8_t, 4>> PeekLongInteger();
  // A count of items that take at least one byte each. Throws when the stream cannot hold them.
  std::int32_t ReadCount();
  // For items of at least that size: throws when the stream cannot hold them; as many of them as it can.
  void ExpectItems(std::int32_t count, std::size_t itemSize);
  std::size_t MostItems(std::int32_t count, std::size_t itemSize) const {
    return (std::min)(static_cast<std::size_t>((std::max)(count, 0)), bytes_.Remaining() / itemSize);
  }
  double ReadTaggedDouble();
  // Owned by the stream; null when absent.
  const char* ReadString();
  // Borrowed bytes after their length.
  std::span<const std::uint8_t> ReadByteBuffer();
  std::span<const std::uint8_t> ReadBytes(std::int64_t count);
  std::string ReadCountedChars();
  std::string ReadChars(std::int32_t count);
  std::string SkipAndReadChars(std::int32_t count);

  // Whether a reading from here on takes exactly the bytes up to that position. It sees no others, and the
  // stream is as before afterwards.
  bool EndsAt(std::uint32_t end, const std::function<void()>& reading);

  // A copy that lives as long as the stream.
  const char* KeepText(std::string_view text);

  // A stream names a string of any length in one byte, again and again, so nothing may walk through a long
  // one for each mention. Equal long strings of a stream have one address, which stands for them.
  static bool IsLong(const char* string);
  // Equal for equal strings of one stream, and quick to compare.
  using StringKey = std::pair<std::uintptr_t, std::string_view>;
  static StringKey KeyOf(const char* string);

  // Forgets the numbers of the strings, not the strings.
  void ClearStringTable() { strings_.clear(); }

  // The distinct words of the identifiers that stand in full, to which short ones refer by their places:
  // machine, process and hour.
  using IdentifierWords = std::array<std::vector<std::uint32_t>, 3>;
  IdentifierWords& GetIdentifierWords() { return identifierWords_; }

private:
  static constexpr int kPlainBase = 128;
  static constexpr int kPlainSpan1 = 81;
  static constexpr int kPlainSpan2 = 20;

  template <typename T>
  T Read() {
    if (const auto value = bytes_.Read<T>()) return *value;
    ThrowPastEnd();
  }
  [[noreturn]] void ThrowPastEnd();
  const char* ReadNewString();

  norvlumo::ByteCursor bytes_;
  std::vector<const char*> strings_;  // by number, from 1
  std::set<std::string_view> longStrings_;
  norvlumo::Arena texts_;
  IdentifierWords identifierWords_;
  std::int32_t kind_ = kNone;
  norvlumo::SpecVersion specVersion_{8};
  norvlumo::Release release_{};
  bool foldLatin1_;
};
