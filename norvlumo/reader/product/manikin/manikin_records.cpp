/*
 * Turns a big-endian byte stream into a tree of manikin records, and keeps the trees of a
 * container under their 16-byte keys. ReadSWKRecord reads a header, looks its kind up in a table
 * and lets SwkFields fill the matching class, whose Read overload calls back into ReadSWKRecord
 * for nested records. One cursor is shared by the whole descent, so an overload has to consume its
 * fields exactly or what follows is read from the wrong place. A read failure travels as a
 * CKvException up to the container or to ReadSWKPrefAngle, which turn it into an empty or null
 * result.
 */
#include "norvlumo/reader/product/manikin/manikin_records.h"

#include <algorithm>
#include <cstdlib>
#include <numbers>

#include "norvlumo/reader/core/base/text_helpers.h"

namespace {

constexpr std::int64_t kMarkLength = 5;  // of header and trailer

// The fields of one record, after its version and length.
class SwkFields {
public:
  SwkFields(norvlumo::CheckedCursor& bytes, std::int32_t childCount, int depth)
      : bytes_(bytes),
        version_(bytes.Read<double>()),
        length_(Int()),
        childCount_(childCount),
        depth_(depth) {}

  // Passes length_ bytes in one step, without the separate trailer skip that Make does.
  void SkipAll() { bytes_.Take(static_cast<std::uint64_t>(length_)); }

  template <typename Record>
  std::unique_ptr<Record> Make() {
    // The static type of the record picks the Read overload. length_ is not consulted here, so
    // only that overload decides where the trailer is expected.
    auto record = std::make_unique<Record>();
    Read(*record);
    bytes_.Skip(kMarkLength);
    return record;
  }

private:
  std::int32_t Int() { return bytes_.Read<std::int32_t>(); }
  double Real() { return bytes_.Read<double>(); }
  double Degrees() { return Real() / std::numbers::pi * 180; }
  void Skip(std::int64_t integers, std::int64_t reals = 0) { bytes_.Skip(4 * integers + 8 * reals); }
  // A negative count is treated as zero.
  std::int64_t Count() { return std::max(Int(), 0); }

  std::optional<std::string> Text() {
    // The units are split off as a part of their own, so the main cursor passes the whole text
    // even if it is cut at a NUL below.
    norvlumo::CheckedCursor units = bytes_.Part(2 * static_cast<std::uint64_t>(Count()));
    if (units.AtEnd()) return std::nullopt;
    std::u16string text;
    while (!units.AtEnd()) text += static_cast<char16_t>(units.Read<std::uint16_t>());
    // Units from the first NUL on are dropped: A, B, NUL, C gives "AB". A text of only a NUL gives
    // an empty string, while a count of zero gives nullopt.
    return Utf16ToUtf8(std::u16string_view(text).substr(0, text.find(u'\0')));
  }
  void Children(CKvSWKPart& parent, std::int64_t count, std::int32_t theirCount = 0) {
    for (; count > 0; --count) {
      // A null child is left out but still uses up one of the count, so a parent can end with
      // fewer children than were announced.
      if (auto child = ReadSWKRecord(bytes_, theirCount, depth_ + 1))
        parent.children.push_back(std::move(child));
    }
  }
  void List(CKvSWKPart& list) {
    Skip(2);
    Children(list, childCount_);
  }

  // Each child stands after the count of its own children, up to the trailer.
  void Read(CKvSWKManikin& manikin) {
    constexpr std::int32_t kTrailer = 0x30303031;  // "0001"
    Skip(2);
    // The trailer is only peeked at, because Make skips it. A count of 3 is followed by one record
    // that gets 3 as its child count, while a count of 0 has no record after it.
    while (bytes_.Peek<std::int32_t>() != kTrailer) {
      if (const std::int32_t count = Int(); count != 0) Children(manikin, 1, count);
    }
  }
  void Read(CKvSWKPosture& posture) { List(posture); }
  void Read(CKvSWKPrefAngles& angles) { List(angles); }
  void Read(CKvSWKJointLimits& limits) { List(limits); }
  void Read(CKvSWKJointLimitsDBReference& reference) { Children(reference, 1); }
  void Read(CKvSWKIKSpecs&) { Skip(4, 1); }

  void Read(CKvSWKAnthropometry& anthropometry) {
    Skip(2, 1);
    anthropometry.category = Int();
    Skip(1, 2);
    Children(anthropometry, Count());
  }
  void Read(CKvSWKAnthroVariable& variable) {
    Skip(3, 1);
    variable.value = Real();
    variable.number = Int();
  }
  void Read(CKvSWKPrefAngle& angle) {
    Skip(2);
    if (const std::int32_t count = Int(); count != 0) Children(angle, 1, count);
    angle.segment = Int();
    angle.subIndex = Int();
    Skip(1);
    angle.firstAngle = Degrees();
    angle.secondAngle = Degrees();
    angle.value = Real();
    // Four bytes are stored, of which the first three are kept.
    const auto color = bytes_.Take(4);
    angle.color = {color[0], color[1], color[2]};
    angle.name = Text();
  }
  void Read(CKvSWKJointLimitsVariable& limits) {
    Skip(3);
    // The lower limit is stored with its sign turned: a stored pi/2 becomes -90 degrees.
    limits.negativeLimit = -Degrees();
    limits.positiveLimit = Degrees();
    limits.segment = Int();
    limits.subIndex = Int();
    // This version has one more real, which must be consumed to reach the trailer. The comparison
    // is exact, so only the double nearest to 2.04 matches.
    if (version_ == 2.04) Real();
  }
  void Read(CKvSWKAnthroDBReference& reference) {
    if (version_ == 2.02) Skip(2);
    Children(reference, 1);
  }
  void Read(CKvSWKMemo& memo) {
    Skip(2);
    memo.text = Text();
    // A second counted run of two-byte units follows the text and is passed unread.
    bytes_.Skip(2 * Count());
  }
  void Read(CKvSWKVision& vision) {
    Skip(4);
    const double first = Real();
    Skip(0, 6);
    vision.type = Int();
    std::array<double, 8> s{};
    for (double& value : s) value = Real();
    // With s[2] = 40 and s[3] = 60 the first two values are 50 and 60. s[5] and s[7] are read only
    // to move the cursor.
    vision.values = {(s[2] + s[3]) / 2, s[3], s[4], s[4], s[6], s[0] * 10, first * 10, s[1] * 10};
  }
  void Read(CKvSWKPostureVariable& variable) {
    Skip(3);
    const double angle = Degrees();
    const std::int32_t sign = Int();
    // The angle is stored apart from its sign: pi/6 with -1 gives -30 degrees. A sign other than 1
    // or -1 gives 0.
    variable.angle = sign == 1 ? angle : sign == -1 ? -angle : 0;
    Skip(1);
    variable.segment = Int();
    variable.dof = Int();
    Skip(4);
  }
  // Records follow until the trailer. A byte that begins neither is passed.
  void Read(CKvSWKUserDBAnthro& database) {
    Skip(1);
    Children(database, 1);
    Text();
    Real();
    while (bytes_.Peek<std::uint8_t>() == '0') {
      // The fifth byte tells a trailer from a header, as both begin with digits. Returning before
      // it is consumed leaves the trailer to Make.
      if (bytes_.Peek<std::uint8_t>(4) == 'E') return;
      Children(database, 1);
    }
    bytes_.Skip(1);
  }
  void Read(CKvSWKUserDBAnthroVariable&) {
    Skip(1, 4);
    Text();
    const std::int64_t count = Count();
    // Each counted entry takes one integer and two reals, 20 bytes, so a count of 3 passes 60.
    Skip(count, 2 * count);
  }

  // The constructor reads from the stream while initializing, in the order of these declarations:
  // version_ has to stay before length_.
  norvlumo::CheckedCursor& bytes_;
  double version_;
  std::int32_t length_;
  std::int32_t childCount_;
  int depth_;
};

template <typename Record>
std::unique_ptr<CKvSWKPart> MakeRecord(SwkFields& fields) {
  return fields.Make<Record>();
}

struct SwkKind {
  std::int32_t kind;
  std::unique_ptr<CKvSWKPart> (*make)(SwkFields&);
};
// clang-format off
constexpr SwkKind kSwkKinds[] = {
    { 1, MakeRecord<CKvSWKManikin>},
    { 3, MakeRecord<CKvSWKAnthropometry>},
    { 4, MakeRecord<CKvSWKAnthroVariable>},
    { 5, MakeRecord<CKvSWKPosture>},
    { 6, MakeRecord<CKvSWKPrefAngles>},
    { 7, MakeRecord<CKvSWKPrefAngle>},
    { 8, MakeRecord<CKvSWKJointLimits>},
    { 9, MakeRecord<CKvSWKJointLimitsVariable>},
    {11, MakeRecord<CKvSWKJointLimitsDBReference>},
    {12, MakeRecord<CKvSWKAnthroDBReference>},
    {13, MakeRecord<CKvSWKMemo>},
    {14, MakeRecord<CKvSWKIKSpecs>},
    {15, MakeRecord<CKvSWKVision>},
    {17, MakeRecord<CKvSWKPostureVariable>},
    {21, MakeRecord<CKvSWKUserDBAnthro>},
    {22, MakeRecord<CKvSWKUserDBAnthroVariable>},
};
// clang-format on

norvlumo::CheckedCursor SwkCursor(std::span<const std::uint8_t> bytes) {
  return norvlumo::CheckedCursor(bytes, norvlumo::ByteOrder::kBig, "reading failed");
}

}  // namespace

std::unique_ptr<CKvSWKPart> ReadSWKRecord(norvlumo::CheckedCursor& bytes, std::int32_t childCount,
                                          int depth) {
  constexpr int kDeepest = 100;
  // Checked before anything is read, so nested input cannot exhaust the stack. Depths 0 to 99
  // pass.
  if (depth >= kDeepest) throw CKvException("Manikin records are nested too deep");
  // The copy gives atoi its terminating zero. "0017" becomes 17, and text without leading digits
  // becomes 0, which has no row in the table.
  const std::int32_t kind = std::atoi(std::string(bytes.TakeText(4)).c_str());
  if (bytes.Read<std::uint8_t>() != 'B') return nullptr;
  SwkFields fields(bytes, childCount, depth);
  const SwkKind* row = std::ranges::find(kSwkKinds, kind, &SwkKind::kind);
  if (row == std::end(kSwkKinds)) {
    fields.SkipAll();
    return nullptr;
  }
  std::unique_ptr<CKvSWKPart> record = row->make(fields);
  record->kind = kind;
  return record;
}

std::unique_ptr<CKvSWKPrefAngle> ReadSWKPrefAngle(std::span<const std::uint8_t> bytes) {
  try {
    norvlumo::CheckedCursor cursor = SwkCursor(bytes);
    // The bytes start at the version, as the constructor of SwkFields reads that first. kind stays
    // 0, since only ReadSWKRecord sets it.
    return SwkFields(cursor, 0, 0).Make<CKvSWKPrefAngle>();
  } catch (const CKvException&) {
    return nullptr;
  }
}

CKvSWKCont::CKvSWKCont(std::span<const std::uint8_t> stream) {
  try {
    norvlumo::CheckedCursor bytes = SwkCursor(stream);
    const auto count = static_cast<std::uint64_t>(std::max(bytes.Read<std::int32_t>(), 0));
    KvIdentifier key;
    // Keys, integers and records lie in three runs, not interleaved: a count of 2 means 32 bytes
    // of keys, then 8 bytes, then two records.
    norvlumo::CheckedCursor keys = bytes.Part(count * key.size());
    bytes.Take(count * sizeof(std::int32_t));
    while (!keys.AtEnd()) {
      std::ranges::copy(keys.Take(key.size()), key.begin());
      // The record is read before the key is tried, so a duplicate key still moves the cursor on
      // while the first entry stays. A null record is kept under its key too.
      records_.try_emplace(key, ReadSWKRecord(bytes, 0));
    }
  } catch (const CKvException&) {
    records_.clear();
  }
}

const CKvSWKManikin* CKvSWKCont::FindManikin(std::span<const std::uint8_t, 16> key) const {
  KvIdentifier sought;
  std::ranges::copy(key, sought.begin());
  const auto found = records_.find(sought);
  // The cast also gives null for a null entry and for a record of another class.
  return found == records_.end() ? nullptr : dynamic_cast<const CKvSWKManikin*>(found->second.get());
}
