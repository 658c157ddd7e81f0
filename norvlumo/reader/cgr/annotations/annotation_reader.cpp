#include "norvlumo/reader/cgr/annotations/annotation_reader.h"

#define ZLIB_CONST
#include <zlib.h>

#include <algorithm>
#include <charconv>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/reader/cgr/annotations/annotation_records.h"
#include "norvlumo/reader/cgr/xml/xml_base64.h"
#include "norvlumo/reader/cgr/xml/xml_node.h"

namespace norvlumo {
namespace {

using StreamBytes = std::vector<std::uint8_t>;

constexpr std::string_view kAnnotationContainer = "CATTPSTPSCont";
constexpr std::string_view kViewContainer = "CATTPSViewCont";
constexpr std::string_view kModelContainer = "CATTPSModelCont";
constexpr std::string_view kPackedContainer = "V4V5_FDT";

[[noreturn]] void RefuseAnnotations(std::optional<std::uint64_t> byte = {}) {
  throw CKvException("Error while reading CGR annotations", {.byte = byte});
}

std::optional<std::string> Copied(const char* text) {
  return text == nullptr ? std::nullopt : std::optional<std::string>(text);
}

// Blanks may stand before it, and anything after. 0 where there is none.
std::int32_t LeadingInteger(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n+"), text.size()));
  std::int32_t number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

// Views count their annotations from 1.
void AddAnnotationNumber(CKvCGRViewPlane& plane, std::string_view text) {
  if (const std::int32_t number = LeadingInteger(text); number > 0)
    plane.annotationIndices.push_back(number - 1);
}

// Each is followed by the separator.
void AddAnnotationNumbers(CKvCGRViewPlane& plane, std::string_view text, char separator) {
  for (std::size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1)) {
    AddAnnotationNumber(plane, text.substr(0, end));
  }
}

template <typename Visit>
void ForEachChild(const CKvXmlNode& list, std::string_view name, Visit visit) {
  std::int32_t cursor = 0;
  for (CKvXmlNode child; !(child = list.GetChild(name, &cursor)).IsEmpty();) visit(child);
}

// V5R14 to V5R16.

template <typename Item>
std::vector<Item> ReadRecords(std::string_view container, const StreamBytes& bytes, ByteOrder order,
                              AnnotationRecordReader& reader) {
  CKvCgrStream stream(bytes, order);
  return ReadInContainer(container, stream, [&] {
    std::vector<Item> items;
    for (auto count = stream.ReadCount(1); count > 0; --count)
      items.emplace_back().SetRoot(reader.ReadRecord(stream));
    return items;
  });
}

// A length and the text, which V5R14 stores as hexadecimal digits.
std::string ExtractTolerancingText(const StreamBytes& bytes, Release release, ByteOrder order) {
  if (bytes[0] == 255 && bytes.size() < 5) return {};
  CKvCgrStream stream(bytes, order);
  const std::size_t length = stream.ReadCount();
  const std::string_view stored = stream.TakeText(std::min(length, stream.Remaining()));
  if (release >= kR15) return std::string(length > 255 ? stored : "");
  return std::string(TextOf(HexToBytes(stored)));
}

void ReadTolerancingData(const std::string& text, Release release, CKvCGRAnnotationSet& set) {
  const CKvXmlNode root = CKvXmlNode::ParseText(text.c_str(), "TolerancingData");
  // V5R14 has a list of "A" elements where later ones name each.
  const bool isListed = release == kR14;
  const auto value = [&](const CKvXmlNode& element, std::int32_t place, std::string_view name) {
    return (isListed ? element.GetNthChild("A", place) : element.GetChild(name)).GetAttributeValue("V");
  };
  set.version = Copied(value(root.GetChild("AnnotationSet"), 0, "Na"));

  auto annotation = set.annotations.begin();
  ForEachChild(root.GetChild(isListed ? "Annotation" : "Annotations"), "TPS", [&](const CKvXmlNode& element) {
    if (annotation == set.annotations.end()) return;
    annotation->type = static_cast<std::uint32_t>(LeadingInteger(TextOrEmpty(value(element, 0, "Ty"))));
    annotation++->name = Copied(value(element, 2, "Na"));
  });
  auto next = set.viewPlanes.begin();
  const CKvXmlNode views = root.GetChild(isListed ? "View" : "ViewRoot");
  ForEachChild(views, isListed ? "TPSView" : "View", [&](const CKvXmlNode& element) {
    if (next == set.viewPlanes.end()) return;
    CKvCGRViewPlane& plane = *next++;
    plane.name = Copied(value(element, 1, "Na"));
    if (!isListed) return AddAnnotationNumbers(plane, TextOrEmpty(value(element, 0, "Id")), ';');
    ForEachChild(element.GetChild("TPSId"), "A", [&](const CKvXmlNode& number) {
      AddAnnotationNumber(plane, TextOrEmpty(number.GetAttributeValue("V")));
    });
  });
}

std::optional<CKvCGRAnnotationSet> ReadSeparateContainers(const CgrBlocks& blocks, Release release,
                                                          ByteOrder order) {
  const BlockStream* annotations = blocks.FindContainerStream(kAnnotationContainer);
  const BlockStream* views = blocks.FindContainerStream(kViewContainer);
  const BlockStream* model = blocks.FindContainerStream(kModelContainer);
  if (annotations == nullptr || views == nullptr || model == nullptr || model->length < 1)
    return std::nullopt;
  const StreamBytes annotationBytes = blocks.ReadStreamData(annotations, kAnnotationContainer);
  const StreamBytes viewBytes = blocks.ReadStreamData(views, kViewContainer);
  AnnotationRecordReader reader(release, annotationBytes.size() + viewBytes.size());
  CKvCGRAnnotationSet set;
  set.annotations = ReadRecords<CKvCGRAnnotation>(kAnnotationContainer, annotationBytes, order, reader);
  // Views are little-endian also in a big-endian document.
  set.viewPlanes = ReadRecords<CKvCGRViewPlane>(kViewContainer, viewBytes, ByteOrder::kLittle, reader);
  const StreamBytes modelBytes = blocks.ReadStreamData(model, kModelContainer);
  ReadInContainer(kModelContainer, {modelBytes, order}, [&] {
    ReadTolerancingData(ExtractTolerancingText(modelBytes, release, order), release, set);
  });
  return set;
}

// V5R17 to V5R19.

// The two sizes and the zlib data. The stated size is believed no further than the output reaches.
std::string Unpack(CKvCgrStream& stream) {
  constexpr std::uint64_t kBestRatio = 1032;
  constexpr std::uint64_t kLargest = 256 << 20;
  const std::size_t start = stream.Position();
  const std::size_t size = stream.ReadCount();
  const std::span<const std::uint8_t> packed = stream.Take(stream.ReadCount());
  if (size > std::min(kBestRatio * packed.size(), kLargest)) RefuseAnnotations(start);

  z_stream state{};
  if (inflateInit(&state) != Z_OK) RefuseAnnotations();
  const std::unique_ptr<z_stream, int (*)(z_stream*)> ending(&state, inflateEnd);
  state.next_in = packed.data();
  state.avail_in = static_cast<uInt>(packed.size());
  std::string text;
  int result = Z_OK;
  while (result == Z_OK && state.total_out <= size) {
    text.resize(std::min(2 * text.size() + 4 * packed.size(), size + 1));
    state.next_out = reinterpret_cast<Bytef*>(text.data()) + state.total_out;
    state.avail_out = static_cast<uInt>(text.size() - state.total_out);
    result = inflate(&state, Z_NO_FLUSH);
  }
  if (result != Z_STREAM_END || state.total_out > size) RefuseAnnotations(start);
  text.resize(state.total_out);
  return text;
}

// From V5R23 the first text only tells older readers that they cannot read the second.
CKvXmlNode ParsePackedDocument(CKvCgrStream stream) {
  // The tree can take sixty times its text, and the text a thousand times the stream. So the stream's size
  // bounds the tree, which then takes no more than the text may.
  constexpr std::uint64_t kItemsPerByte = 4;
  constexpr std::uint64_t kItemsOfAnyStream = 1 << 17;
  const std::uint64_t mostItems = std::max(kItemsPerByte * stream.Remaining(), kItemsOfAnyStream);
  const auto parse = [&] {
    return CKvXmlNode::ParseText(Unpack(stream).c_str(), "Functional_Tolerancing_Annotation", nullptr,
                                 mostItems);
  };
  const CKvXmlNode first = parse();
  const auto version =
      static_cast<std::uint32_t>(LeadingInteger(TextOrEmpty(first.GetAttributeValue("Version"))));
  if (ReleaseOfVersion(version) < kR23 || stream.Remaining() <= 2) return first;
  stream.Skip(1);
  return parse();
}

// From the numbers of the packed text to those of the earlier releases, which hosts get. 0 for an unknown
// one.
std::uint32_t AnnotationType(std::int32_t storedType) {
  constexpr std::pair<std::int32_t, std::uint32_t> kTypes[] = {
      {1, 1},   {2, 2},   {4, 3},   {5, 4},   {6, 24},  {7, 5},   {8, 6},   {9, 7},   {10, 8},  {11, 9},
      {12, 10}, {16, 11}, {17, 12}, {18, 13}, {19, 14}, {20, 15}, {21, 16}, {22, 17}, {23, 18}, {24, 19},
      {25, 20}, {26, 8},  {27, 9},  {29, 21}, {31, 22}, {34, 23}, {35, 24}, {36, 25}};
  const auto* row = std::ranges::find(kTypes, storedType, &std::pair<std::int32_t, std::uint32_t>::first);
  return row == std::end(kTypes) ? 0 : row->second;
}

AnnotationRecordReader::Node ReadBuffer(const CKvXmlNode& element, Release release,
                                        AnnotationRecordReader& reader) {
  constexpr std::string_view kMark = "V5SceneGraph";
  const auto bytes = DecodeBuffer(TextOrEmpty(element.GetChild("Rep").GetChild("Buf").GetTextAt(0)));
  if (!bytes) RefuseAnnotations();
  CKvCgrStream stream(*bytes, ByteOrder::kLittle);
  if (stream.TakeText(kMark.size()) != kMark) RefuseAnnotations();
  stream.SetOrder(CgrByteOrder(stream.ReadByte()));
  if (ReleaseOfVersion(stream.ReadCount()) != release) RefuseAnnotations();
  return reader.ReadRecord(stream);
}

CKvCGRAnnotationSet ReadPackedAnnotations(const CKvCgrStream& stream, Release release) {
  const CKvXmlNode root = ParsePackedDocument(stream);
  if (root.IsEmpty()) RefuseAnnotations();
  const CKvXmlNode head = root.GetChild("AnnotationSet");
  const auto nameOf = [](const CKvXmlNode& element) {
    return Copied(element.GetChild("TPSId").GetAttributeValue("Name"));
  };
  // Inside the set or beside it.
  const auto list = [&](std::string_view name) {
    return (head.GetChild(name).IsEmpty() ? root : head).GetChild(name);
  };

  AnnotationRecordReader reader(release, stream.Size());
  CKvCGRAnnotationSet set;
  set.version = nameOf(head);
  ForEachChild(list("RootTPSs"), "TPS", [&](const CKvXmlNode& element) {
    const std::int32_t type =
        LeadingInteger(TextOrEmpty(element.GetChild("TPSLoc").GetAttributeValue("Type")));
    CKvCGRAnnotation& annotation = set.annotations.emplace_back();
    annotation.type = AnnotationType(type);
    annotation.name = nameOf(element);
    annotation.SetRoot(ReadBuffer(element, release, reader));
  });
  ForEachChild(list("RootViews"), "TPSView", [&](const CKvXmlNode& element) {
    set.viewPlanes.push_back({nameOf(element), {}, ReadBuffer(element, release, reader)});
    AddAnnotationNumbers(set.viewPlanes.back(),
                         std::string(TextOrEmpty(element.GetChild("TPSs").GetTextAt(0))) + ' ', ' ');
  });
  return set;
}

std::optional<CKvCGRAnnotationSet> ReadFunctionalTolerancing(const CgrBlocks& blocks, Release release) {
  const BlockStream* block = blocks.FindContainerStream(kPackedContainer);
  if (block == nullptr || block->length < 1) return std::nullopt;
  const StreamBytes bytes = blocks.ReadStreamData(block, kPackedContainer);
  const CKvCgrStream stream(bytes, ByteOrder::kLittle);
  return ReadInContainer(kPackedContainer, stream, [&] { return ReadPackedAnnotations(stream, release); });
}

bool HasAnnotationContainers(const CgrBlocks& blocks) {
  constexpr std::string_view kNames[] = {"CATTPSCont", kViewContainer, "CATTPSTTRSCont", kPackedContainer};
  return std::ranges::any_of(
      kNames, [&](std::string_view name) { return blocks.FindStreamFromEnd(name) != nullptr; });
}

}  // namespace

std::optional<CKvCGRAnnotationSet> BuildAnnotationSet(const CgrBlocks& blocks, Release release,
                                                      ByteOrder order) {
  if (release < kR14 || release >= kR20 || !HasAnnotationContainers(blocks)) return std::nullopt;
  auto set = release < kR17 ? ReadSeparateContainers(blocks, release, order)
                            : ReadFunctionalTolerancing(blocks, release);
  if (set) set->RemoveUntypedAnnotations();
  return set;
}

std::optional<std::vector<std::uint8_t>> DecodeBuffer(std::string_view text) {
  std::size_t group = text.size() % 4;
  if (group == 1) return std::nullopt;
  StreamBytes bytes;
  bytes.reserve(text.size() / 4 * 3 + 3);
  for (; !text.empty(); text.remove_prefix(group), group = 4) {
    std::uint32_t bits = 0;
    for (const char character : text.substr(0, group)) {
      bits = (bits << 6) + (character == ':' ? 62 : CKvXmlBase64::DecodeBase64Char(character));
    }
    for (std::size_t left = group; left > 1; --left)
      bytes.push_back(static_cast<std::uint8_t>(bits >> 8 * (left - 2)));
  }
  bytes.push_back(0);
  return bytes;
}

}  // namespace norvlumo
