// The attributes of an object: their definitions with the values that stand alone, in the first pass, and the
// values that refer to other objects, in the second.
#include <algorithm>
#include <array>
#include <map>
#include <span>
#include <string_view>

#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_parser.h"

using namespace norvlumo::releases;
using norvlumo::kSpecR10;
using norvlumo::kSpecR16;
using norvlumo::kSpecR17Alpha;
using norvlumo::kSpecR18Beta;

namespace {

// The value of an attribute that takes its elements one by one.
template <typename Value>
Value& ValueOf(CKvSpecAttribute& attribute, norvlumo::Arena& arena) {
  // A value of the wanted type is extended, so repeated calls for the items of one list gather in
  // one value. Otherwise a new value takes the place of what was there.
  auto* value = SpecValueAs<Value>(CKvSpecAttribute::GetValue(&attribute));
  return value != nullptr ? *value : attribute.SetValue(arena.Make<Value>());
}

// An object's attributes by name. The first of a name counts.
class AttributeFinder {
public:
  explicit AttributeFinder(const CKvSpecObject& object) : object_(object) {}

  CKvSpecAttribute* Find(const char* name) {
    constexpr std::int32_t kFew = 64;
    if (name == nullptr) return nullptr;
    // Few attributes and a short name are searched directly. A long name, or an object with more
    // than 64 attributes, goes through the map, which is built on first need. The map holds
    // pointers, so the object's attributes must stay in place while the finder is in use.
    if (CKvSpecObject::GetAttributeCount(&object_) <= kFew && !CKvSpecStream::IsLong(name)) {
      return CKvSpecObject::FindAttribute(&object_, name);
    }
    if (byName_.empty()) ListNames();
    const auto found = byName_.find(CKvSpecStream::KeyOf(name));
    return found == byName_.end() ? nullptr : found->second;
  }

private:
  void ListNames() {
    for (std::int32_t i = 0; i < CKvSpecObject::GetAttributeCount(&object_); ++i) {
      CKvSpecAttribute* attribute = CKvSpecObject::GetAttribute(&object_, i);
      const char* name = CKvSpecAttribute::GetName(attribute);
      if (name != nullptr) byName_.try_emplace(CKvSpecStream::KeyOf(name), attribute);
    }
  }

  const CKvSpecObject& object_;
  std::map<CKvSpecStream::StringKey, CKvSpecAttribute*> byName_;
};

}  // namespace

// Gathers definitions until an end mark, the cap of 10001, a missing name or the name
// "catalogLinks". In each case what was gathered goes to the object, a nameless last attribute
// included. After the two breaks no end mark has been consumed here.
void SpecParser::ReadAttributeDefinitions(CKvSpecObject& object) {
  constexpr std::size_t kMost = 10001;

  while (attributes_.size() < kMost && !SkipEnd()) {
    const std::uint32_t begin = in_.Tell();
    CKvSpecAttribute& attribute = attributes_.emplace_back();
    ReadAttributeDefinition(attribute);
    if (block_.offsets_) {
      attribute.EnsureOffsets().definition = begin;
      // The end is taken before the trailing string is skipped, so that string lies outside the
      // recorded range.
      attribute.EnsureOffsets().definitionEnd = in_.Tell();
    }
    SkipStrings(1);
    const char* name = CKvSpecAttribute::GetName(&attribute);
    if (name == nullptr) isDamaged_ = true;
    if (name == nullptr || EqualTexts(name, "catalogLinks")) break;
  }
  object.SetAttributes(arena_.Take(attributes_));
}

// Reads name, header and, for some forms, the value. The order of the branches matters: a spelled
// text goes before a list, and a list before the single forms, whatever the type is.
void SpecParser::ReadAttributeDefinition(CKvSpecAttribute& attribute) {
  using namespace norvlumo::attribute_forms;
  constexpr std::uint8_t kStoredReference = 31;
  constexpr std::uint8_t kUntyped = 27;

  attribute.SetName(in_.ReadString());
  SkipIntegers(1);
  const auto header = in_.ReadByteBuffer();
  // Header bytes that are not there count as zero, so a short header still gives a form.
  const auto headerByte = [&](std::size_t i) { return i < header.size() ? header[i] : std::uint8_t{0}; };
  const norvlumo::AttributeForm form(headerByte(0), headerByte(1), headerByte(2));
  // Code 31 becomes a reference here and does not pass through MapStreamTypeCode like the others.
  const std::uint8_t type = form.Type() == kStoredReference ? std::uint8_t{CKvSpecAttribute::kReference}
                                                            : MapStreamTypeCode(form.Type());
  const bool isRestricted = form.Has(kRestricted);
  attribute.SetTypeCode(type);
  attribute.SetList(form.Has(kList));
  attribute.SetHasText(form.Has(kSpelled));
  SkipStrings(form.Has(kSecondName) ? 2 : 1);

  // With fewer than two header bytes the definition ends here: type and flags are set, but no
  // value is read.
  if (header.size() < 2) return;
  if (attribute.HasText()) {
    attribute.EnsureDetails().text = in_.ReadString();
  } else if (attribute.IsList()) {
    ReadListValue(attribute);
  } else if (type == CKvSpecAttribute::kLink) {
    ReadReferenceValue(attribute);
  } else if (type == CKvSpecAttribute::kReference || type == CKvSpecAttribute::kComponent) {
    in_.Skip(1);  // the reference follows with the values
  } else if (in_.PeekByte() != kEnd) {
    ReadSingleValue(attribute, isRestricted);
  } else if (type != kUntyped || !isRestricted) {
    // The end byte stands for the absent value and has to be consumed. The exception is a
    // restricted attribute of type 27, for which the condition above leaves the byte in the
    // stream.
    in_.Skip(1);
    if (isRestricted) ReadRestrictionsWithoutValue(attribute);
  }
}

// Reads the value first and its restrictions after it, as they stand in the stream. A type without
// a case here consumes nothing.
void SpecParser::ReadSingleValue(CKvSpecAttribute& attribute, bool isRestricted) {
  switch (CKvSpecAttribute::GetTypeCodeByte(&attribute)) {
    case CKvSpecAttribute::kReal:
      attribute.SetValue(arena_.Make<CKvSpecValDouble>()).AddDouble(in_.ReadTaggedDouble());
      if (isRestricted) ReadRestrictions({.texts = 0xFF, .reals = 0xFF});
      break;
    case CKvSpecAttribute::kBoolean:
    case CKvSpecAttribute::kByte:
    case CKvSpecAttribute::kInteger: {
      auto& value = attribute.SetValue(arena_.Make<CKvSpecValInt>());
      if (!isRestricted) {
        value.AddInt(ReadInteger(attribute));
        break;
      }
      // A restricted boolean keeps its first number and drops those of the restrictions. Bytes and
      // integers do the reverse. If 7 comes first and the restrictions hold the numbers 4 and 0, a
      // boolean has the value 7 and an integer the values 4 and 0.
      const bool isPlain = attribute.GetTypeCode() == CKvSpecAttribute::kBoolean;
      const std::int32_t first = in_.ReadCompactInt();
      if (isPlain) value.AddInt(first);
      ReadRestrictions({.texts = 0b1010000, .reals = 0b0100101}, isPlain ? nullptr : &value);
      break;
    }
    case CKvSpecAttribute::kString: {
      const std::uint32_t begin = in_.Tell();
      attribute.SetValue(arena_.Make<CKvSpecValString>()).AddString(in_.ReadString());
      if (block_.offsets_) {
        // Offset and length are measured in the stream, so they cover all that ReadString consumed
        // and not just the characters of the text.
        attribute.EnsureOffsets().text = begin;
        attribute.EnsureOffsets().textLength = in_.Tell() - begin;
      }
      if (isRestricted) ReadRestrictions({.texts = 0b1011100, .reals = 0b0100001});
      break;
    }
    default:
      break;
  }
}

// Here no first number precedes the restrictions, and booleans keep the restriction numbers as
// bytes and integers do. Reals and strings are left without a value.
void SpecParser::ReadRestrictionsWithoutValue(CKvSpecAttribute& attribute) {
  switch (CKvSpecAttribute::GetTypeCodeByte(&attribute)) {
    case CKvSpecAttribute::kReal:
    case CKvSpecAttribute::kString:
      ReadRestrictions({.texts = 0b1010000, .reals = 0b0100001});
      break;
    case CKvSpecAttribute::kBoolean:
    case CKvSpecAttribute::kByte:
    case CKvSpecAttribute::kInteger:
      ReadRestrictions({.texts = 0b1010000, .reals = 0b0100000},
                       &attribute.SetValue(arena_.Make<CKvSpecValInt>()));
      break;
    default:
      break;
  }
}

// Reads a count and then that many numbers, each of which may be followed by texts or reals. Bit i
// of a mask tells whether the number at place i can have them: a negative number counts texts, a
// positive one reals. With texts 0b1010000 and reals 0b0100101, a 3 at place 0 is followed by
// three reals and a -2 at place 4 by two texts.
void SpecParser::ReadRestrictions(const RestrictionForm& form, CKvSpecValInt* numbers) {
  const std::int32_t count = in_.ReadCompactInt();
  for (std::int32_t i = 0; i < count; ++i) {
    // In 64 bits the smallest 32-bit number can be negated without overflow.
    const std::int64_t number = in_.ReadCompactInt();
    if (numbers != nullptr) numbers->AddInt(static_cast<std::int32_t>(number));
    // Places from 7 on share bit 7, which among the masks used here only 0xFF has set.
    const int place = 1 << std::min(i, 7);
    if ((form.texts & place) != 0) SkipStrings(-number);
    if ((form.reals & place) == 0) continue;
    for (std::int64_t real = 0; real < number; ++real) in_.ReadTaggedDouble();
  }
}

// The bytes of a number in long form are kept, since some are not numbers.
std::int32_t SpecParser::ReadInteger(CKvSpecAttribute& attribute) {
  // Peeking does not move the stream, so the read below takes the same number again.
  if (const auto stored = in_.PeekLongInteger()) attribute.AddRawInteger(*stored);
  return in_.ReadCompactInt();
}

void SpecParser::ReadIntegers(CKvSpecAttribute& attribute, std::int32_t count) {
  auto& value = attribute.SetValue(arena_.Make<CKvSpecValInt>());
  value.Reserve(in_.MostItems(count, 1));
  std::array<std::int32_t, 256> next;
  // Takes up to 256 numbers in one go and falls back to ReadInteger where a batch stops early.
  // With 300 numbers and a stop after 10, ReadInteger takes the 11th and the next batch starts
  // with 289 to go. That single read also lets the loop advance when a batch yields nothing.
  while (count > 0) {
    const auto room = std::span(next).first(std::min(next.size(), static_cast<std::size_t>(count)));
    const auto read = room.first(in_.ReadShortIntegers(room));
    value.AddInts(read);
    count -= static_cast<std::int32_t>(read.size());
    if (read.size() == room.size()) continue;
    value.AddInt(ReadInteger(attribute));
    --count;
  }
}

// Serves both passes, for lists within a definition and for those that follow with the values. An
// end mark leaves the attribute as it was, while a count of zero gives most types an empty value.
void SpecParser::ReadListValue(CKvSpecAttribute& attribute) {
  if (SkipEnd()) return;
  const std::int32_t count = in_.ReadCompactInt();
  // The integer after the count is there only when the list has items.
  if (count != 0) SkipIntegers(1);
  switch (CKvSpecAttribute::GetTypeCodeByte(&attribute)) {
    case CKvSpecAttribute::kReal: {
      auto& value = attribute.SetValue(arena_.Make<CKvSpecValDouble>());
      for (std::int32_t i = 0; i < count; ++i) value.AddDouble(in_.ReadTaggedDouble());
      break;
    }
    case CKvSpecAttribute::kBoolean:
    case CKvSpecAttribute::kInteger:
      ReadIntegers(attribute, count);
      break;
    case CKvSpecAttribute::kString: {
      auto& value = attribute.SetValue(arena_.Make<CKvSpecValString>());
      for (std::int32_t i = 0; i < count; ++i) value.AddString(in_.ReadString());
      break;
    }
    case CKvSpecAttribute::kByte:
      if (count > 0) ReadDataBytes(attribute, static_cast<std::uint32_t>(count));
      break;
    case CKvSpecAttribute::kObjectOrText:
      // Between these two releases a text of digits tells the types of the items; before and after
      // them it does not exist, so the wrong reader would lose its place in the stream.
      if (version_ < kSpecR10 || version_ >= kSpecR17Alpha) {
        ReadObjectList(attribute, count);
      } else {
        ReadTypedObjectList(attribute, count);
      }
      break;
    case CKvSpecAttribute::kReference:
    case CKvSpecAttribute::kLink:
    case CKvSpecAttribute::kComponent:
      ReadReferenceList(attribute, count);
      break;
    default:
      break;
  }
}

void SpecParser::ReadDataBytes(CKvSpecAttribute& attribute, std::uint32_t count) {
  constexpr std::string_view kScene = "V5SceneGraph";

  const std::uint8_t first = in_.PeekByte();
  attribute.SetFlagNibble(first);
  // In these older streams such a first byte means that the items are stored as integers. They are
  // skipped, and only the flag nibble is kept: a first byte of 200 leaves 8.
  if (version_ < kSpecR18Beta && first > 128 && first != 255) {
    SkipIntegers(count);
    return;
  }
  const std::uint32_t begin = in_.Tell();
  // The bytes are consumed for every kind of stream, so that reading goes on behind them even
  // where they are not kept.
  const auto bytes = in_.ReadBytes(count);
  switch (in_.GetKind()) {
    case CKvSpecStream::kPart:
    case CKvSpecStream::kScenes:
    case CKvSpecStream::kWorkScenes:
      attribute.EnsureDetails().dataBytes.emplace(bytes.begin(), bytes.end());
      break;
    case CKvSpecStream::kDrawing:
      if (bytes.size() >= kScene.size() && std::equal(kScene.begin(), kScene.end(), bytes.begin())) {
        // Goes back to just behind the twelve characters of the mark, to read the same bytes again
        // as entries.
        in_.Seek(begin + static_cast<std::uint32_t>(kScene.size()));
        ReadSceneEntries(attribute, begin + count);
      }
      break;
    default:
      break;
  }
}

void SpecParser::ReadSceneEntries(CKvSpecAttribute& attribute, std::uint32_t end) {
  constexpr std::uint8_t kEntriesFollow = 113;
  constexpr std::uint8_t kLongCount = 255;

  in_.Skip(6);
  if (in_.ReadByte() != kEntriesFollow) {
    in_.Seek(end);
    return;
  }
  in_.Skip(36);  // a byte, three integers, a byte, a short integer and five floats
  // A count below 255 fits in the byte; 255 says that the real count follows in 32 bits.
  std::int32_t count = in_.ReadByte();
  if (count == kLongCount) count = in_.ReadInt32();
  for (; count > 0; --count) {
    // An entry that starts with zero is that one byte. It uses up one of the count but is not
    // kept, so places in sceneEntries can differ from those in the stream.
    if (in_.ReadByte() == 0) continue;
    CKvSpecAttribute::SceneEntry entry;
    entry.number = in_.ReadInt32();
    in_.Skip(2);
    const int pairs = in_.ReadByte();
    in_.Skip(1);
    // The byte counts pairs, so 3 means six floats.
    for (int i = 0; i < 2 * pairs; ++i) entry.values.push_back(in_.ReadFloat());
    const auto name = in_.ReadBytes(static_cast<std::int64_t>(entry.name.size()));
    // Copies as many bytes as were read; the rest of the name stays zero. Nothing terminates a
    // name that fills all nine.
    std::copy(name.begin(), name.end(), entry.name.begin());
    attribute.EnsureDetails().sceneEntries.push_back(std::move(entry));
  }
}

void SpecParser::ReadReferenceList(CKvSpecAttribute& attribute, std::int32_t count) {
  constexpr std::uint8_t kFirstReference = 121;

  const bool hasNumbers = attribute.GetTypeCode() == CKvSpecAttribute::kLink;
  // Streams with this version and this release can have an extra integer after an item, which
  // shows only by the byte that comes next.
  const bool isOfR17 = version_ == kSpecR16 && in_.GetRelease() == kR17;
  for (; count > 0; --count) {
    // Kept from before the item is read, because the test at the end of the loop still needs it.
    const std::uint8_t first = in_.PeekByte();
    // An item that takes no byte is followed by nothing but its like.
    if (!hasNumbers && first < kFirstReference) return;
    ReadReferenceValue(attribute);
    if (isOfR17) {
      const std::uint8_t next = in_.PeekByte();
      if (next == 129 || (next == 128 && !hasNumbers)) SkipIntegers(1);
    }
    // From this version on an integer follows each item, except for an end mark in a list without
    // numbers.
    if (version_ >= kSpecR17Alpha && (hasNumbers || first != kEnd)) SkipIntegers(1);
  }
}

// Each item begins with a code for its form.
void SpecParser::ReadObjectList(CKvSpecAttribute& attribute, std::int32_t count) {
  constexpr std::uint8_t kReferenceValue = 5;
  constexpr std::uint8_t kShortLink = 7;
  constexpr std::uint8_t kTextOnly = 10;

  // Called for its effect: a list that is empty or has nothing but texts still gets an object
  // value.
  ValueOf<CKvSpecValSpecObject>(attribute, arena_);
  for (; count > 0; --count) {
    if (version_ < kSpecR17Alpha) {
      // Read only to get past it; nothing of the link is kept.
      ReadLink();
      continue;
    }
    const std::uint8_t code = in_.ReadByte();
    if (code == kTextOnly) {
      SkipStrings(1);
      continue;
    }
    Link link;
    const char* text = nullptr;
    if (code == kReferenceValue) {
      // The end byte is peeked at and not consumed, so the SkipIntegers below starts with it.
      if (in_.PeekByte() != kEnd) link = ReadLink();
    } else if (code != kShortLink) {
      link = ReadLink();
      text = in_.ReadString();
    } else if (!SkipEnd()) {
      SkipIntegers(1);
      link = ReadShortLink();
    }
    SkipIntegers(1);
    // A "paramout" list needs each item at its place, even one that leads nowhere. Other lists
    // keep just what a link holds.
    if (attribute.IsParameterOut()) {
      KeepItem(attribute, link, text);
    } else {
      KeepLink(attribute, std::move(link));
    }
  }
}

// A text has a digit for each item, with a character between: 0 for a reference, else the item is a text.
void SpecParser::ReadTypedObjectList(CKvSpecAttribute& attribute, std::int32_t count) {
  constexpr std::uint8_t kNumber = 251;
  constexpr std::uint8_t kShortLink = 252;
  constexpr std::uint8_t kWithText = 253;

  const char* types = in_.ReadString();
  if (types == nullptr || *types == '\0') return;
  // Gives the current character and moves on by two, but not past the terminator. For "0 1 0" the
  // items are a reference, a text and a reference; items beyond the end of the text get '\0' and
  // are read as references.
  const auto nextDigit = [&] {
    const char digit = *types;
    for (int i = 0; i < 2 && *types != '\0'; ++i) ++types;
    return digit;
  };
  for (; count > 0; --count) {
    if (const char digit = nextDigit(); digit >= '1' && digit <= '9') {
      SkipStrings(1);
      continue;
    }
    const std::uint8_t code = in_.PeekByte();
    // Only 251 to 253 are codes of their own. Any other byte already belongs to the link and must
    // stay for ReadLink.
    if (code >= kNumber && code <= kWithText) in_.Skip(1);
    if (code == kShortLink) SkipIntegers(1);
    const Link link = code == kShortLink ? ReadShortLink() : ReadLink();
    // The text is read even if KeepItem drops it, since the next item begins behind it.
    KeepItem(attribute, link, code == kWithText ? in_.ReadString() : nullptr);
  }
}

// What a link leads to, if anything.
void SpecParser::KeepLink(CKvSpecAttribute& attribute, Link link) {
  // The value is made even for a link that leads nowhere. Object and raw link are added
  // independently, so their indexes need not match, and in a list the last path that is not empty
  // remains.
  auto& value = ValueOf<CKvSpecValSpecObject>(attribute, arena_);
  if (!link.path.empty()) attribute.EnsureDetails().path = std::move(link.path);
  if (link.object != nullptr) value.AddObject(link.object);
  if (link.raw) attribute.AddRawData(*link.raw);
}

// An item of a list that keeps its place among the objects, the raw links and the texts.
void SpecParser::KeepItem(CKvSpecAttribute& attribute, const Link& link, const char* text) {
  // Each item adds one object, possibly null, and one raw link, possibly empty, so index i means
  // the same item in both. For "paramout" this holds for the texts too.
  ValueOf<CKvSpecValSpecObject>(attribute, arena_).AddObject(link.object);
  attribute.AddRawData(link.raw.value_or(std::span<const std::uint8_t>()));
  if (attribute.IsParameterOut()) attribute.EnsureDetails().itemTexts.push_back(text);
}

void SpecParser::ReadReferenceValue(CKvSpecAttribute& attribute) {
  switch (CKvSpecAttribute::GetTypeCodeByte(&attribute)) {
    case CKvSpecAttribute::kObjectOrText:
    case CKvSpecAttribute::kReference:
    case CKvSpecAttribute::kComponent:
      KeepLink(attribute, ReadLink());
      break;
    case CKvSpecAttribute::kLink: {
      // Made before the end mark is tested, so a link attribute has an integer value even with no
      // number in it. Each number comes with one raw link, which keeps the two indexes equal.
      auto& value = ValueOf<CKvSpecValInt>(attribute, arena_);
      if (SkipEnd()) break;
      value.AddInt(in_.ReadCompactInt());
      attribute.AddRawData(in_.ReadByteBuffer());
      break;
    }
    default:
      break;
  }
}

// The second pass: each entry names an attribute whose definition was read before, and the type
// and list flag found there decide how its value is read. The definitions must therefore be in the
// object already.
void SpecParser::ReadAttributeValues(CKvSpecObject& object) {
  constexpr int kMost = 100001;
  constexpr std::uint8_t kLinkWithText = 253;

  AttributeFinder finder(object);
  for (int i = 0; i < kMost && !SkipEnd(); ++i) {
    const std::uint32_t begin = in_.Tell();
    const char* name = in_.ReadString();
    CKvSpecAttribute* attribute = finder.Find(name);
    if (attribute == nullptr) {
      // Without a definition the form of the value is unknown, so there is no way to find the next
      // entry and reading stops.
      isDamaged_ = true;
      return;
    }
    if (EqualTexts(name, "paramout") && CKvSpecObject::IsOfType(&object, spec_type::kDesignTable)) {
      // Must be set before the list is read, because ReadObjectList and KeepItem ask for it.
      attribute->SetParameterOut(true);
    }
    if (Skip(kLinkWithText)) {
      const std::uint8_t type = CKvSpecAttribute::GetTypeCodeByte(attribute);
      // The link is read whatever the type is, to reach the text behind it; only references and
      // components keep it.
      Link link = ReadLink();
      if (type == CKvSpecAttribute::kReference || type == CKvSpecAttribute::kComponent) {
        KeepLink(*attribute, std::move(link));
      }
      SkipStrings(1);
    } else if (attribute->IsList()) {
      ReadListValue(*attribute);
    } else {
      ReadReferenceValue(*attribute);
    }
    if (block_.offsets_) {
      // The range starts at the name and ends on the last byte of the value, not behind it as
      // definitionEnd does. An entry that starts at 100 and leaves the stream at 120 gets 100 and
      // 119.
      attribute->EnsureOffsets().value = begin;
      attribute->EnsureOffsets().valueEnd = in_.Tell() - 1;
    }
  }
}
