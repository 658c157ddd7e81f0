/*
 * Builds the objects of the standard straight from the stream: each constructor reads its fields
 * in stored order and leaves the cursor behind them for the next object. Data that is not kept
 * must still be read or skipped, or everything after it would be read from the wrong place. Values
 * pass through ReadStdValue, which for a table builds a CKvStdVALtable, whose fields come back to
 * ReadStdValue one level deeper. Items of enumerations are looked up in the block while a value is
 * read, so the block must know an enumeration before the values that refer to it.
 */
#include "norvlumo/reader/core/standard/std_objects.h"

#include <algorithm>
#include <iterator>

#include "norvlumo/reader/core/base/lists.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/standard/std_block.h"

namespace {

// Cuts at the first point: "A.B.C" gives "B.C", while "A" and "A." both give an empty text. The
// result is a view into the name and lives no longer than it.
std::string_view Suffix(std::string_view name) {
  const std::size_t point = name.find('.');
  return point == std::string_view::npos ? "" : name.substr(point + 1);
}

using Fields = std::map<std::string, StdValueRecord, std::less<>>;

// Values of fields stand after some numbers. A field without name is read and dropped.
void ReadFields(StdStream& stream, const CKvStdBlock& block, int depth, Fields& fields) {
  for (auto count = stream.ReadU32(); count > 0; --count) {
    StdString name;
    if (stream.ReadU8() == 1) name = stream.ReadString();
    stream.Skip(5);
    // The value is read even when the name is absent, since this moves the cursor to the next
    // field.
    StdValueRecord value = ReadStdValue(stream, block, depth);
    // try_emplace keeps the first value when a name occurs twice.
    if (name) fields.try_emplace(*std::move(name), std::move(value));
  }
}

// The first two attributes of a layer or filter, by what they hold.
struct Attributes {
  // With fewer than two attributes the places left over keep -1 and an absent text. An attribute
  // that holds neither an integer nor a text leaves its place that way too.
  std::int32_t numbers[2] = {-1, -1};
  StdString texts[2];

  explicit Attributes(StdStream& stream) {
    const auto count = stream.ReadU32();
    for (std::uint32_t i = 0; i < count; ++i) {
      stream.Skip(1);
      stream.ReadString();
      stream.Skip(5);
      const auto tag = stream.ReadU8();
      stream.Skip(4);
      std::int32_t number = -1;
      StdString text;
      // The tag decides how many bytes the attribute still has: 4 for an integer, 4 + 9 for a
      // measured one, 8 for a real, and fixed blocks of 12 and 56 for the lists. A tag that is not
      // listed takes no further bytes.
      switch (tag) {
        case StdValueRecord::kInteger:
          number = static_cast<std::int32_t>(stream.ReadU32());
          break;
        case StdValueRecord::kMeasuredIntegers:
          number = static_cast<std::int32_t>(stream.ReadU32());
          stream.Skip(9);
          break;
        case StdValueRecord::kReal:
          stream.Skip(8);
          break;
        case StdValueRecord::kString:
          text = stream.ReadString();
          break;
        case StdValueRecord::kIntegers:
          stream.Skip(12);
          break;
        case StdValueRecord::kReals:
          stream.Skip(56);
          break;
        default:
          break;
      }
      // Later attributes are dropped here, after reading, so that the cursor ends behind the whole
      // list.
      if (i >= std::size(texts)) continue;
      numbers[i] = number;
      texts[i] = std::move(text);
    }
  }
};

}  // namespace

StdString StdStream::ReadString() {
  // The length is taken as signed: 0 gives an absent text, and a negative one such as 0xFFFFFFFF
  // gives an empty text without taking further bytes.
  const auto length = static_cast<std::int32_t>(ReadU32());
  if (length == 0) return std::nullopt;
  if (length < 0) return "";
  const std::string_view text = bytes_.TakeText(static_cast<std::uint64_t>(length));
  return foldLatin1_ ? FoldUtf8ToLatin1(text) : std::string(text);
}

StdValueRecord ReadStdValue(StdStream& stream, const CKvStdBlock& block, int depth) {
  constexpr int kDeepest = 32;
  // Every table adds one level, and the limit keeps nested tables from using up the call stack.
  // Depth 32 is still read, 33 throws.
  if (depth > kDeepest) throw CKvException("Values are nested too deep");
  StdValueRecord value;
  value.tag = stream.ReadU8();
  // As a signed number, a count from 0x80000000 up is negative, so the loop does not run and the
  // value stays without items.
  const auto count = static_cast<std::int32_t>(stream.ReadU32());
  for (std::int32_t i = 0; i < count; ++i) {
    switch (value.tag) {
      case StdValueRecord::kInteger:
      case StdValueRecord::kIntegers:
        value.integers.push_back(stream.ReadU32());
        break;
      case StdValueRecord::kMeasuredIntegers:
        value.integers.push_back(stream.ReadU32());
        stream.Skip(9);
        break;
      case StdValueRecord::kReal:
      case StdValueRecord::kReals:
        value.reals.push_back(stream.ReadDouble());
        break;
      case StdValueRecord::kString:
      case StdValueRecord::kStrings:
        value.strings.push_back(stream.ReadString());
        break;
      case StdValueRecord::kEnumItem: {
        const StdString name = stream.ReadString();
        const auto item = static_cast<std::int32_t>(stream.ReadU32());
        // The value stores a pointer to an item it does not own, so the enumerations must outlive
        // it. An item without a name or a match is dropped, which can leave fewer items than the
        // count says.
        const StdString* found = name ? block.GetEnumItem(*name, item) : nullptr;
        if (found != nullptr) value.enumItems.push_back(found);
        break;
      }
      case StdValueRecord::kTable:
      case StdValueRecord::kTables:
        value.tables.push_back(std::make_shared<CKvStdVALtable>(stream, block, depth + 1));
        break;
      case StdValueRecord::kUnknown:
        stream.Skip(7);
        break;
      default:
        // The size of an item with another tag is not known here, so reading stops right behind
        // the count. The caller gets the tag without items.
        return value;
    }
  }
  return value;
}

// The stored name comes first in the stream, and the member initializer reads it before the body
// reads the attributes.
CKvStdLayersFilter::CKvStdLayersFilter(StdStream& stream) : storedName(stream.ReadString()) {
  Attributes attributes(stream);
  shownName = std::move(attributes.texts[0]);
  definition = std::move(attributes.texts[1]);
}

CKvStdLayer::CKvStdLayer(StdStream& stream) {
  stream.ReadString();
  Attributes attributes(stream);
  // The number comes from the first attribute and the name from the second; a first attribute that
  // is no integer leaves -1.
  number = attributes.numbers[0];
  name = std::move(attributes.texts[1]);
}

CKvStdENM::CKvStdENM(StdStream& stream) : name(stream.ReadString()) {
  stream.Skip(4);
  // Absent items are added as well, so that each item keeps the index by which values refer to it.
  for (auto count = stream.ReadU32(); count > 0; --count) items.push_back(stream.ReadString());
}

const StdString* CKvStdENM::GetItem(std::int32_t index) const { return norvlumo::ElementAt(items, index); }

bool CKvStdENM::IsKeptEnum(std::string_view name) {
  return name == "YesNo" || name == "WeldingStaggeredMode";
}

CKvStdTYP::CKvStdTYP(StdStream& stream, const CKvStdBlock& block) : name(stream.ReadString()) {
  stream.Skip(4);
  ReadFields(stream, block, 0, fields);
}

bool CKvStdTYP::IsKeptType(std::string_view name, std::string_view& suffix) {
  // The suffix is set even when the result is false. "X.EngineeringSymbol" is kept, but
  // "EngineeringSymbol" is not, because its suffix is empty.
  suffix = Suffix(name);
  return suffix == "EngineeringSymbol";
}

CKvStdVALtable::CKvStdVALtable(StdStream& stream, const CKvStdBlock& block, int depth)
    : name(stream.ReadString()) {
  // Suffix would empty a name without a point, hence the test. The view points into the name
  // itself, so it is copied to a new string before the name is replaced.
  if (name && name->find('.') != std::string::npos) name = std::string(Suffix(*name));
  ReadFields(stream, block, depth, fields);
}

CKvStdVAL::CKvStdVAL(StdStream& stream, const CKvStdBlock& block) : name(stream.ReadString()) {
  if (stream.ReadU8() == 1) typeName = stream.ReadString();
  stream.Skip(5);
  value = ReadStdValue(stream, block);
}

bool CKvStdVAL::IsKeptOption(std::string_view name, std::string_view& suffix) {
  constexpr std::string_view kOptions[] = {"Annotation.Roughness.LeaderGap",
                                           "Annotation.Roughness.LeaderAnchorAccordingToStandard",
                                           "Annotation.Roughness.ExtensionLine.LengthSymbol",
                                           "Annotation.Roughness.ExtensionLine.GapToSurf",
                                           "Annotation.Roughness.ExtensionLine.Overrun",
                                           "EngineeringSymbols",
                                           "Annotation.Welding.WeldingStaggeredDisplay",
                                           "Annotation.Welding.WeldingStaggeredDisplayOffset"};
  suffix = Suffix(name);
  // The whole suffix must match: "X.EngineeringSymbols" is kept, "X.Y.EngineeringSymbols" is not.
  return std::ranges::find(kOptions, suffix) != std::end(kOptions);
}
