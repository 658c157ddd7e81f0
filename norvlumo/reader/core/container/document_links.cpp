/*
 * Parses the document-property stream into links, ids and record bounds, and tells from the same
 * format whether a document is a shape. ReadDocumentLinks moves one cursor through the header, the
 * records and the id table; the first record becomes the document itself. For each record the
 * octets of the locator are first collected into a buffer of their own and decoded from there, so
 * a locator with cut fields does not stop the walk through the stream. A cut elsewhere ends the
 * walk and leaves what was read until then.
 */
#include "norvlumo/reader/core/container/document_links.h"

#include <algorithm>

#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/base/text_helpers.h"

using norvlumo::ByteOrder;
using norvlumo::CheckedCursor;

namespace {

constexpr std::uint8_t kBegin = 0xE0;
constexpr std::uint8_t kEnd = 0x9F;
constexpr std::uint8_t kShortTag = 0x21;
constexpr std::uint8_t kLongTag = 0x23;
constexpr std::uint8_t kIdTag = 0x22;
constexpr std::uint8_t kLateIdTag = 0x24;
constexpr std::uint8_t kIdentifierLength = 17;
// Of the stream's header as every document has it.
constexpr std::size_t kHeaderLength = 210;

void SkipHeader(CheckedCursor& stream) {
  stream.Skip(1);
  for (int text = 0; text < 4; ++text) stream.Skip(stream.Read<std::uint32_t>());
  // Three class names, the first two followed by fixed fields.
  for (const int fields : {16, 11, 0}) {
    stream.Skip(2);
    stream.Skip(stream.Read<std::uint8_t>());
    stream.Skip(fields);
  }
}

// The octets of a locator stand one by one after 3B 01. Those pairs mean nothing elsewhere in the stream,
// where the id 315 looks the same.
std::vector<std::uint8_t> TakeOctets(CheckedCursor& stream, std::uint64_t count) {
  std::vector<std::uint8_t> octets;
  // The count comes from the file, so the bytes left limit the reservation. A count that is too
  // large then fails in the read.
  octets.reserve(static_cast<std::size_t>(std::min<std::uint64_t>(count, stream.Remaining())));
  while (octets.size() < count) {
    // The octet after a pair is taken unchecked, so a 3B that is data itself survives: 3B 01 3B 3B
    // 01 07 gives 3B 07. The count is of octets without their pairs.
    if (stream.Remaining() > 1 && stream.Peek<std::uint8_t>() == 0x3B && stream.Peek<std::uint8_t>(1) == 1) {
      stream.Skip(2);
    }
    octets.push_back(stream.Read<std::uint8_t>());
  }
  return octets;
}

void Append(std::vector<std::uint8_t>& octets, const std::vector<std::uint8_t>& more) {
  octets.insert(octets.end(), more.begin(), more.end());
}

// A locator without a length before it tells the length of its end itself.
std::vector<std::uint8_t> TakeUnmeasuredLocator(CheckedCursor& stream) {
  // Works on a copy, so that the stream stays where it is when no identifier length follows.
  CheckedCursor rest = stream;
  std::vector<std::uint8_t> octets = TakeOctets(rest, 1);
  if (octets[0] != kIdentifierLength) return {};
  // The identifier, four more octets and the length of the application text, which is then the
  // last octet. With "CATIA" (5) and an end of 30 octets the locator has 1 + 22 + 5 + 4 + 30 = 62.
  Append(octets, TakeOctets(rest, kIdentifierLength + 4 + 1));
  Append(octets, TakeOctets(rest, octets.back()));
  const std::vector<std::uint8_t> length = TakeOctets(rest, 4);
  Append(octets, length);
  Append(octets, TakeOctets(rest, norvlumo::LoadNumber<std::uint32_t>(length.data(), stream.Order())));
  stream = rest;
  return octets;
}

std::vector<std::uint8_t> TakeLocator(CheckedCursor& stream) {
  // A usual little-endian length such as 60 begins 3C 00, so a leading zero pair marks a special
  // case: two pairs for no locator, one for a locator without length. Big-endian streams are left
  // out because their small lengths begin with zeros anyway.
  if (stream.Order() == ByteOrder::kLittle && stream.Peek<std::uint16_t>() == 0) {
    const bool isAbsent = stream.Peek<std::uint16_t>(2) == 0;
    stream.Skip(isAbsent ? 4 : 2);
    return isAbsent ? std::vector<std::uint8_t>{} : TakeUnmeasuredLocator(stream);
  }
  return TakeOctets(stream, stream.Read<std::uint32_t>());
}

std::string ReadShortText(CheckedCursor& locator) {
  return std::string(locator.TakeText(locator.Read<std::uint8_t>()));
}

// 16-bit numbers are little-endian in every locator.
std::uint16_t ReadShortNumber(CheckedCursor& locator) {
  const auto bytes = locator.Take(2);
  return static_cast<std::uint16_t>(bytes[0] | bytes[1] << 8);
}

// Each field is stored as soon as it is read, so when a cut locator throws, the link keeps the
// fields before the cut. ReadLink and CheckShape both rely on this.
void ReadLocator(CheckedCursor locator, DocumPropStruct& link) {
  constexpr std::uint8_t kNoIdentifier = 0x6F;
  const auto identifierLength = locator.Read<std::uint8_t>();
  if (identifierLength == kIdentifierLength) {
    std::ranges::copy(locator.Take(kIdentifierLength), link.identifier.emplace().begin());
  } else if (identifierLength != kNoIdentifier) {
    locator.Skip(identifierLength);
  }
  locator.Skip(4);
  link.application = ReadShortText(locator);
  locator.Skip(4);
  ReadShortText(locator);
  std::uint16_t nameLength = ReadShortNumber(locator);
  std::string kind;
  // Without this byte the number just read is the length of the name. With it, a kind and an
  // extension come first, and a new length after them takes its place.
  if (locator.Peek<std::uint8_t>() == 1) {
    locator.Skip(1);
    kind = ReadShortText(locator);
    link.extension = ReadShortText(locator);
    if (locator.AtEnd()) {
      link.name = link.extension;
      link.resolved = true;
      return;
    }
    nameLength = ReadShortNumber(locator);
  }
  std::string name(locator.TakeText(nameLength));
  // A data manager adds its own number.
  if (EqualIgnoringCase(kind, "TEAMPDM")) name.resize(std::min(name.rfind('%'), name.size()));
  link.name = std::move(name);
}

void SkipTrailer(CheckedCursor& stream) {
  if (stream.AtEnd() || stream.Peek<std::uint8_t>() != kEnd) return;
  stream.Skip(1);
  // Ends at the closing 9F or after five items. Tag 21 has two bytes of data, 22 and 23 have four,
  // and any other tag none.
  for (int item = 0; item < 5 && stream.Peek<std::uint8_t>() != kEnd; ++item) {
    const auto tag = stream.Read<std::uint8_t>();
    stream.Skip(tag == kShortTag ? 2 : tag == kIdTag || tag == kLongTag ? 4 : 0);
  }
  stream.Skip(1);
  constexpr std::size_t kPrefixLength = 11;  // of the next record
  if (stream.Remaining() >= kPrefixLength && stream.Peek<std::uint8_t>() == kBegin &&
      stream.Peek<std::uint8_t>(1) == 2) {
    // E0 02, a u32, 22 and a u32 make 2 + 4 + 1 + 4 = 11 bytes. Skipping them puts the cursor, and
    // so the next record bound, on the E0 03 of the record.
    stream.Skip(kPrefixLength);
  }
}

DocumPropStruct ReadLink(CheckedCursor& stream) {
  stream.Skip(1);
  if (stream.Read<std::uint8_t>() != 3) throw CKvException("Unknown record");
  stream.Skip(5);
  const std::vector<std::uint8_t> octets = TakeLocator(stream);
  DocumPropStruct link;
  try {
    ReadLocator(CheckedCursor(octets, stream.Order()), link);
  } catch (const CKvException&) {
    // What a cut locator holds is still of use.
  }
  SkipTrailer(stream);
  return link;
}

}  // namespace

ByteOrder DocumentPropertyOrder(std::span<const std::uint8_t> stream) {
  const bool isSwapped = !stream.empty() && (stream[0] == 'T' || stream[0] == 'U');
  return isSwapped ? ByteOrder::kBig : ByteOrder::kLittle;
}

DocumentLinks ReadDocumentLinks(std::span<const std::uint8_t> bytes) {
  CheckedCursor stream(bytes, DocumentPropertyOrder(bytes));
  DocumentLinks links;
  try {
    SkipHeader(stream);
    links.recordBounds.push_back(stream.Position());
    // Either id tag ends the records. Each bound is added only after its record was read whole, so
    // the last one never lies inside a cut record.
    for (auto tag = stream.Peek<std::uint8_t>(); tag != kIdTag && tag != kLateIdTag;
         tag = stream.Peek<std::uint8_t>()) {
      DocumPropStruct link = ReadLink(stream);
      links.recordBounds.push_back(stream.Position());
      if (links.own) {
        links.links.push_back(std::move(link));
      } else {
        links.own = std::move(link);
      }
    }
    while (stream.Read<std::uint8_t>() != kEnd) links.ids.push_back(stream.Read<std::int32_t>());
    links.complete = true;
  } catch (const CKvException&) {
  }
  return links;
}

ShapeCheck CheckShape(std::span<const std::uint8_t> bytes) {
  if (bytes.size() <= kHeaderLength) return ShapeCheck::kOther;
  CheckedCursor stream(bytes, DocumentPropertyOrder(bytes));
  stream.Seek(kHeaderLength);
  if (stream.Remaining() > 1 && stream.Peek<std::uint8_t>(1) != 3) return ShapeCheck::kOther;
  DocumPropStruct link;
  try {
    // Passes E0 03, a u32 and 22, which puts the cursor on the locator's length.
    stream.Skip(7);
    const std::vector<std::uint8_t> octets = TakeLocator(stream);
    if (octets.empty()) return ShapeCheck::kOther;
    ReadLocator(CheckedCursor(octets, stream.Order()), link);
  } catch (const CKvException&) {
    // The name after the extension is not needed.
    if (!link.extension) return ShapeCheck::kMalformed;
  }
  return link.extension == "CATShape" ? ShapeCheck::kShape : ShapeCheck::kOther;
}
