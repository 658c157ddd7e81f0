/*
 * Collects the drafting parameters of a document from items of its segment directory.
 * ReadDataBlocks picks the items by type, creates a DataBlock with the byte order of the header
 * streams and lets it parse the standard block, the entry list and the one named block that the
 * name item asks for. Fields are read from fixed places given in tables, whose order is also the
 * order of the resulting arrays. The getters accept a null or incomplete block and answer with
 * zeros, while a parse error discards the whole block.
 */
#include "norvlumo/reader/core/container/data_block.h"

#include "norvlumo/format/drafting_settings.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/base/checked_cursor.h"

using norvlumo::ByteOrder;
using norvlumo::CheckedCursor;
using norvlumo::drafting_settings::kDualValue;
using norvlumo::drafting_settings::kStandardLength;
using norvlumo::drafting_settings::PlaceOf;

namespace {

constexpr const char* kPastEnd = "Offset Exceeded Length @ DataBlock";
constexpr const char* kSkipPastEnd = "Offset Exceeded Length @DataBlock";  // without the blank
constexpr std::size_t kEntryLength = 312;

// Where the values stand in a parameter block. Some are known by their places alone.
constexpr std::array<std::uint16_t, 22> kValues = {
    1516,
    1520,
    PlaceOf("ASTBeforeXDist"),
    PlaceOf("ASTBeforeYDist"),
    PlaceOf("ASTAfterXDist"),
    PlaceOf("ASTAfterYDist"),
    PlaceOf("ASTUpperXDist"),
    PlaceOf("ASTUpperYDist"),
    PlaceOf("ASTLowerXDist"),
    PlaceOf("ASTLowerYDist"),
    PlaceOf("ASTBeforeXDist", kDualValue),
    PlaceOf("ASTBeforeYDist", kDualValue),
    PlaceOf("ASTAfterXDist", kDualValue),
    PlaceOf("ASTAfterYDist", kDualValue),
    PlaceOf("ASTUpperXDist", kDualValue),
    PlaceOf("ASTUpperYDist", kDualValue),
    PlaceOf("ASTLowerXDist", kDualValue),
    PlaceOf("ASTLowerYDist", kDualValue),
    3520,
    3524,
    3536,
    PlaceOf("TXTLeaderGap"),
};
constexpr std::array kFlags = {PlaceOf("ASTBeforePosReference"), PlaceOf("ASTAfterPosReference"),
                               PlaceOf("ASTUpperPosReference"), PlaceOf("ASTLowerPosReference")};
// Two pairs, interleaved: elements 0 and 2 form one, elements 1 and 3 the other. GetPairValues
// picks them in this way.
constexpr std::array<std::uint16_t, 4> kPairValues = {2360, PlaceOf("DIMLFlippedOverrun"), 2368, 2372};
constexpr std::uint16_t kKind = 56;
constexpr std::uint16_t kVariant = 4996;

// The fields of an entry of either kind by their places; 0 for those that the kind does not have.
struct EntryLayout {
  std::array<std::uint16_t, 2> words;
  std::array<std::uint16_t, 4> flags;
  std::array<std::uint16_t, 8> reals;
  std::array<std::uint16_t, 5> indexes;
};
constexpr EntryLayout kOrdinaryEntry = {
    {}, {22, 23, 69, 70}, {24, 32, 40, 48, 56, 152, 160, 184}, {84, 120, 200, 240, 280}};
// Places left out at the end of a list are 0 as well, so of the five indexes only the first is
// read, from byte 248.
constexpr EntryLayout kSecondKindEntry = {{244, 292}, {0, 0, 241, 242}, {216, 224, 0, 0, 280}, {248}};

// Copies the value at each place to the field of the same position; the type of the fields decides
// how it is read. A field with place 0 keeps the value it had.
template <typename T, std::size_t Count>
void ReadFields(const CheckedCursor& bytes, const std::array<std::uint16_t, Count>& places,
                std::array<T, Count>& fields) {
  for (std::size_t i = 0; i < Count; ++i) {
    if (places[i] != 0) fields[i] = bytes.Peek<T>(places[i]);
  }
}

DataBlockEntry ReadEntry(CheckedCursor bytes) {
  constexpr std::uint8_t kSecondKind = 2;
  DataBlockEntry entry;
  // The name is taken from a copy of the cursor. Taking it from the original would move that on by
  // 16 bytes and shift every place read below. All blanks are dropped, inner ones too, so "AB CD"
  // becomes "ABCD".
  for (const char character : CheckedCursor(bytes).TakeText(16)) {
    if (character != ' ') entry.name += character;
  }
  const bool isSecondKind = bytes.Peek<std::uint8_t>(17) == kSecondKind;
  entry.kind = isSecondKind ? 2 : 1;
  const EntryLayout& layout = isSecondKind ? kSecondKindEntry : kOrdinaryEntry;
  ReadFields(bytes, layout.words, entry.words);
  ReadFields(bytes, layout.flags, entry.flags);
  ReadFields(bytes, layout.reals, entry.reals);
  ReadFields(bytes, layout.indexes, entry.indexes);
  // The corrections below apply to ordinary entries only; their indexes and limits do not fit the
  // second layout.
  if (isSecondKind) return entry;

  // Two flags tell which fields count.
  constexpr std::uint8_t kNone = 255;
  constexpr std::uint32_t kHighestIndex = 18;
  const auto [shape, fill, unused1, unused2] = entry.flags;
  const bool hasReal = fill == 1;
  // Place 184 has two uses. With fill 1 it begins the real reals[7], and the last byte here is set
  // to 255; otherwise it is that byte, and reals[7] is replaced by -1.0 below. The first byte
  // likewise counts only with shape 1.
  entry.bytes = {shape == 1 ? bytes.Peek<std::uint8_t>(176) : kNone, bytes.Peek<std::uint8_t>(177),
                 bytes.Peek<std::uint8_t>(180), bytes.Peek<std::uint8_t>(181),
                 hasReal ? kNone : bytes.Peek<std::uint8_t>(184)};
  if (shape > 2) entry.reals[6] = 1.0;
  if (!hasReal) entry.reals[7] = -1.0;
  for (std::uint32_t& index : entry.indexes) {
    // Indexes from 0 to 18 are kept; 19 and above become 0 rather than fail the entry.
    if (index > kHighestIndex) index = 0;
  }
  return entry;
}

// The text of a field of 8 characters, which has an end only when it is shorter.
std::string_view FieldText(std::span<const std::uint8_t> bytes) {
  const std::string_view text = norvlumo::TextOf(bytes).substr(0, 8);
  return text.substr(0, text.find('\0'));
}

// Tests the count before taking it, so that running past the end while skipping raises its own
// message and not the one given to the cursor.
void Skip(CheckedCursor& bytes, std::uint64_t count) {
  if (count > bytes.Remaining()) throw CKvException(kSkipPastEnd);
  bytes.Take(count);
}

double StandardValue(const DataBlock* block, std::size_t value) {
  return block == nullptr || !block->standard ? 0.0 : block->standard->values[value];
}

}  // namespace

StandardParameterRecord DataBlock::ReadParameterBlock(std::span<const std::uint8_t> block) const {
  // Only a block of exactly this length is accepted, because all the places below are fixed for
  // it.
  if (block.size() != kStandardLength) throw CKvException("Buffer not as excepted @DataBlockReading");
  const CheckedCursor bytes(block, order_, kPastEnd);
  StandardParameterRecord record;
  ReadFields(bytes, kValues, record.values);
  ReadFields(bytes, kFlags, record.flags);
  ReadFields(bytes, kPairValues, record.pairValues);
  record.kind = bytes.Peek<std::uint8_t>(kKind);
  record.variant = bytes.Peek<std::uint8_t>(kVariant);
  return record;
}

// The list has a head of 16 bytes with the count at byte 8, then blocks of equal length that each
// begin with their name. The first match is read and ends the search. Without a match, or with a
// count of 0 or less, named stays as it was.
void DataBlock::ReadNamedParameterBlock(std::span<const std::uint8_t> blocks, std::string_view name) {
  CheckedCursor bytes(blocks, order_, kPastEnd);
  Skip(bytes, 8);
  const auto count = bytes.Read<std::int16_t>();
  Skip(bytes, 6);
  for (std::int16_t i = 0; i < count; ++i) {
    // Rest only looks ahead, so the Take below still starts at the name and yields the full block
    // that ReadParameterBlock demands.
    if (FieldText(bytes.Rest()) == name) {
      named = ReadParameterBlock(bytes.Take(kStandardLength));
      return;
    }
    Skip(bytes, kStandardLength);
  }
}

void DataBlock::ReadEntries(std::span<const std::uint8_t> list) {
  CheckedCursor bytes(list, order_, kPastEnd);
  Skip(bytes, 8);
  bytes.Read<std::uint32_t>();
  // Three other lists stand before the entries.
  std::uint64_t before = 0;
  for (const std::uint64_t length : {80u, 328u, 64u}) {
    // The head gives the number of elements in each list, and only their total size matters.
    // Counts of 2, 1 and 0 give 2 * 80 + 328 = 488 bytes. The sum is kept in 64 bits, so large
    // counts cannot wrap it.
    before += length * bytes.Read<std::uint32_t>();
    Skip(bytes, 4);
  }
  const std::uint64_t count = bytes.Read<std::uint32_t>();
  Skip(bytes, 16 + before);
  CheckedCursor stored = bytes.Part(count * kEntryLength);
  entries.clear();
  while (!stored.AtEnd()) entries.push_back(ReadEntry(stored.Part(kEntryLength)));
}

double DataBlock::GetValue18(const DataBlock* block) { return StandardValue(block, 18); }
double DataBlock::GetValue19(const DataBlock* block) { return StandardValue(block, 19); }
double DataBlock::GetValue20(const DataBlock* block) { return StandardValue(block, 20); }
double DataBlock::GetValue21(const DataBlock* block) { return StandardValue(block, 21); }

// The outputs are set to zero before any test, so they are defined even when the result is false.
// The variant comes from the standard block, but the kind and the values from the named one.
bool DataBlock::GetPairValues(const DataBlock* block, std::int32_t& flag, double& first, double& second) {
  flag = 0;
  first = second = 0;
  if (block == nullptr || !block->standard || !block->named) return false;
  flag = block->named->kind == 2;
  const std::uint8_t variant = block->standard->variant;
  // A variant above 1 still succeeds, with both values 0. Variant 1 takes pairValues 0 and 2,
  // variant 0 takes 1 and 3.
  if (variant > 1) return true;
  const std::size_t pair = variant == 1 ? 0 : 1;
  first = block->named->pairValues[pair];
  second = block->named->pairValues[pair + 2];
  return true;
}

std::unique_ptr<DataBlock> ReadDataBlocks(const V5ContainerStruct& record, bool hasDrafting) {
  const bool isPart = record.kind == DocumentKind::kPart;
  // A part needs hasDrafting as well; for a product that argument has no effect.
  if (record.options.loadAnnotations == 0 || (!isPart && record.kind != DocumentKind::kProduct) ||
      (isPart && !hasDrafting)) {
    return nullptr;
  }
  const DirectoryItem* name = nullptr;
  const DirectoryItem* standard = nullptr;
  const DirectoryItem* named = nullptr;
  const DirectoryItem* entries = nullptr;
  for (const DirectoryEntry& entry : record.directoryEntries) {
    for (const DirectoryItem& item : entry) {
      // The search does not stop at a match, so the last item of each type in the directory is the
      // one used.
      if (item.type == DirectoryItem::kDataBlockName) name = &item;
      if (item.type == DirectoryItem::kStandardBlock) standard = &item;
      if (item.type == DirectoryItem::kNamedBlocks) named = &item;
      if (item.type == DirectoryItem::kBlockEntries) entries = &item;
    }
  }
  if (name == nullptr && standard == nullptr && named == nullptr && entries == nullptr) return nullptr;

  auto block = std::make_unique<DataBlock>(record.headerOrder.value_or(ByteOrder::kBig));
  try {
    if (standard != nullptr) block->standard = block->ReadParameterBlock(standard->data);
    if (entries != nullptr) block->ReadEntries(entries->data);
    // A name is followed by something else.
    if (name != nullptr && named != nullptr && name->data.size() > 8) {
      block->ReadNamedParameterBlock(named->data, FieldText(name->data));
    }
    return block;
  } catch (const CKvException&) {
    // One faulty item gives up the blocks already read too, so a caller gets either a complete
    // result or null.
    return nullptr;
  }
}
