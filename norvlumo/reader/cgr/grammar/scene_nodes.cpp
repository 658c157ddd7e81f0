// The dispatcher, collections, instances, and the nodes that are passed over.
#include "norvlumo/reader/cgr/cgr_limits.h"
#include "norvlumo/reader/cgr/grammar/scene_parser.h"

namespace norvlumo {
namespace {

// A type byte that is not listed ends in the default of ReadNodeContent, which reads nothing more.
enum NodeType : std::uint8_t {
  kPadding = 0,
  kReference = 1,
  kSkippedByLength = 97,
  kCollection = 98,
  kCurvedPipe = 99,
  kCustom = 100,
  kSkippedByComplement = 101,
  kUnplacedCollection = 102,
  kPartBody = 103,
  kMaterial = 104,
  kBag = 112,
  kSkippedByComplement2 = 113,
  kSkippedByCompact = 114,
  kSkippedByCompact2 = 115,
  kCellAttribute = 116,
  kWire = 120,
  kSizedCollection = 147,
  kPrimitives = 149,
  kSizedCollection2 = 154,
  kSizedCollection3 = 163,
};

}  // namespace

void ParseDefaultGrammar(CKvCgrStream& stream, const CgrLayout& layout, CgrOwner& owner, CgrScene& scene) {
  SceneParser(stream, layout, owner, scene).ReadSceneNode({});
}

template <typename Rep>
bool SceneParser::Attach(std::unique_ptr<Rep>& rep, const Place& place) {
  const bool joins = rep != nullptr && (scene_.root == nullptr || place.parent != nullptr);
  // The id of a node that joined nothing is recorded too, as null. Otherwise a later reference to
  // it would pass for a definition, and the bytes after it for a node. The first entry of an id
  // stays.
  if (place.instanceId) instances_.try_emplace(*place.instanceId, joins ? rep.get() : nullptr);
  if (!joins) return false;
  rep->parent_ = place.parent;
  if (place.parent == nullptr) {
    scene_.root = std::move(rep);
  } else {
    place.parent->children_.push_back(std::move(rep));
  }
  return true;
}

// An id that is not known yet is followed by the node that defines it.
void SceneParser::ReadSceneNode(Place place) {
  for (int definitions = 0; !stream_.AtEnd(); definitions = Deeper(definitions)) {
    stream_.SkipIf(kPadding);
    const std::uint8_t type = stream_.ReadByte();
    if (type != kReference) return ReadNode(type, place);
    const std::int32_t id = stream_.ReadCompactInt();
    // Meeting the id that is just being defined ends the call, as does -1 when none is.
    if (id == place.instanceId.value_or(-1)) return;
    if (const auto known = instances_.find(id); known != instances_.end()) {
      return ReadReference(known->second, place.parent);
    }
    // The next round reads the defining node under this id. If 7 is unknown and a collection
    // follows, Attach files the collection as 7, and the next reference to 7 becomes an instance
    // of it.
    place.instanceId = id;
  }
}

void SceneParser::ReadNode(std::uint8_t type, const Place& place) {
  const std::size_t begin = stream_.Position() - 1;
  try {
    ReadNodeContent(type, place);
  } catch (CKvException& failure) {
    // Each enclosing node adds its own place as the exception passes, from the innermost outwards.
    failure.AddPlace({.record = "a node of type " + std::to_string(type), .byte = begin});
    throw;
  }
}

void SceneParser::ReadNodeContent(std::uint8_t type, const Place& place) {
  const auto attach = [&](auto rep) { return Attach(rep, place); };
  const auto isMarked = [&] { return stream_.SkipIf(kSizeMarker); };
  switch (type) {
    case kCollection:
    case kUnplacedCollection:
    case kSizedCollection:
    case kSizedCollection2:
    case kSizedCollection3:
      return ReadRepCollectionNode(type, place);
    case kCurvedPipe:
      attach(ReadCurvedPipeNode());
      return;
    case kCustom:
      attach(isMarked() ? ReadCustomRepNode(place.parent) : nullptr);
      return;
    case kPartBody:
      attach(isMarked() ? ReadPartBodyNode() : nullptr);
      return;
    case kWire:
      attach(isMarked() ? ReadWireRepNode() : nullptr);
      return;
    case kPrimitives: {
      IdentifierRecord record;
      // The record of a body that was dropped is not kept.
      if (attach(isMarked() ? ReadPrimitiveRepNode(record) : nullptr)) scene_.identifiers.push_back(record);
      return;
    }
    case kSkippedByLength:
      // The length counts from its own field, whose four bytes are read by now, so this ends one
      // byte past the extent: a length of 20 skips 17.
      if (isMarked()) stream_.Skip(ReadExtent().length - 3);
      return;
    case kSkippedByComplement:
    case kSkippedByComplement2:
      // The length is stored as its complement: 0xFFFFFFE7 gives 24, of which 20 are still to
      // skip. An unmarked node gives 0 and skips nothing.
      if (const std::int64_t length = isMarked() ? ~stream_.ReadWord() : 0) stream_.Skip(length - 4);
      return;
    case kSkippedByCompact:
    case kSkippedByCompact2:
      if (const std::int64_t length = stream_.ReadCompactInt()) stream_.Skip(length - 4);
      return;
    case kMaterial:
      if (isMarked()) SkipMaterialNode();
      return;
    case kBag:
      return SkipBagNode(place);
    case kCellAttribute:
      if (isMarked()) ReadCellAttributeNode();
      return;
    default:
      return;
  }
}

void SceneParser::ReadReference(const CKvRep* referenced, CKvRepCollection* parent) {
  if (!stream_.AtEnd()) stream_.SkipIf(kPadding);
  if (referenced == nullptr || parent == nullptr) return;
  // A collection is filed under its id before its children are read, so a child can name a
  // collection around it. An instance of that one would make the tree endless, and is left out.
  for (const CKvRep* above = parent; above != nullptr; above = above->GetParent()) {
    if (above == referenced) return;
  }
  auto instance = std::make_unique<CKvRepInstance>(*referenced);
  Attach(instance, {.parent = parent, .instanceId = {}});
}

void SceneParser::ReadRepCollectionNode(std::uint8_t type, const Place& place) {
  const int depth = Deeper(place.depth);
  std::optional<Extent> extent;
  if (type >= kSizedCollection) {
    stream_.SkipIf(kSizeMarker);
    extent = ReadExtent();
  }
  const auto properties = layout_.release < kR14 ? stream_.Read<std::int32_t>() : stream_.ReadCompactInt();
  const RepHeader header = ReadRepHeader();
  if (static_cast<std::int32_t>(header.id) > 0) currentEntityId_ = header.id;
  // An unplaced collection has no flag for a matrix, so no byte may be read for it.
  const bool hasMatrix = type != kUnplacedCollection && stream_.ReadByte() == 1;
  auto owned = std::make_unique<CKvRepCollection>(owner_, header, static_cast<std::uint32_t>(properties),
                                                  hasMatrix ? stream_.ReadTransposedMatrix() : kCgrIdentity);
  const std::uint32_t count = stream_.ReadCount();
  CKvRepCollection* collection = owned.get();
  // Attach moves the collection, hence the pointer taken before. Children of a dropped collection
  // are still read, to bring the stream to its end; without a parent they are dropped as well.
  ReadChildren(Attach(owned, place) ? collection : nullptr, depth, count);
  if (!extent) return;
  EndNode(*extent);
  if (!stream_.AtEnd()) stream_.SkipIf(kPadding);
}

void SceneParser::ReadChildren(CKvRepCollection* parent, int depth, std::uint32_t count) {
  // The count is an upper bound, as the end of the stream also ends the list.
  for (; count > 0 && !stream_.AtEnd(); --count) ReadSceneNode({parent, depth, {}});
}

void SceneParser::SkipMaterialNode() {
  stream_.Skip(4);
  SkipPropertyWord();
  // This makes 37 bytes as a rule, 30 with headerFlag8 and 36 with headerFlagX.
  stream_.Skip(30 + (layout_.headerFlag8 ? 0 : 7) - (layout_.headerFlagX ? 1 : 0));
  if (stream_.ReadByte() != 0) {
    if (stream_.ReadByte() != 0) stream_.ReadCompactInt();
    stream_.Skip(1);
    scene_.materials.ReadMaterial(stream_, layout_.release);
  }
  stream_.Skip(6);
  // A negative count is taken as none; a count of 3 skips 36 bytes.
  stream_.Skip(12 * std::max<int>(stream_.Read<std::int16_t>(), 0));
}

// Two-dimensional content, which is not shown.
void SceneParser::SkipBagNode(const Place& place) {
  stream_.Skip(4 + 8 + 2 + 16);
  if (stream_.ReadByte() == 1) stream_.Skip(sizeof(CgrPlacement));
  if (layout_.release != kR11) return stream_.Skip(6);
  const std::uint32_t count = stream_.ReadCount();
  stream_.SkipIf(kPadding);
  // The nested nodes are read to keep the stream in step. Without a parent, one can join only as
  // the root, while there is none.
  ReadChildren(nullptr, Deeper(place.depth), count);
}

// Recorded in files, too.
void SceneParser::ReadCellAttributeNode() {
  const Extent extent = ReadExtent();
  if (extent.length < 4) return;
  stream_.Skip(4);
  const CKvGraphicAttributeSet attribute = stream_.ReadAttribute();
  stream_.Skip(22);
  // The entity is that of the last collection with a positive id, even if that collection has
  // ended.
  scene_.attributes.AddCellAttributeRecord(stream_.ReadWord(), currentEntityId_, attribute);
  if (currentEntityId_ != 0) scene_.attributes.SetEntityGraphicAttribute(currentEntityId_, attribute);
  EndNode(extent);
}

RepHeader SceneParser::ReadRepHeader() {
  RepHeader header;
  header.attribute = stream_.ReadAttribute();
  stream_.Skip(2);
  header.sphere = stream_.ReadBoundingSphere();
  // With headerFlag8 the header has neither id nor layer, and both keep their defaults.
  if (!layout_.headerFlag8) {
    header.id = stream_.ReadWord();
    header.layer = stream_.Read<std::int16_t>();
    if (!layout_.headerFlagX) stream_.Skip(1);
  }
  if (stream_.ReadByte() != 0)
    header.material = scene_.materials.ReadMaterialReference(stream_, layout_.release);
  return header;
}

SceneParser::Body SceneParser::NewBody(CKvRep::Type type) {
  return std::make_unique<CKvBodyRep>(owner_, ReadRepHeader(), type);
}

// The braces fix the order of evaluation: the position is taken before the size is read, so the
// start is that of the size field.
SceneParser::Extent SceneParser::ReadExtent() { return {stream_.Position(), stream_.Read<std::int32_t>()}; }

// The stored size counts the zero before the next node, which is left for it.
SceneParser::Extent SceneParser::ReadComplementExtent() {
  // Widened before the subtraction, so that a length of 0 becomes -1, which EndNode refuses, and
  // does not wrap to a huge one.
  return {stream_.Position(), std::int64_t{~stream_.ReadWord()} - 1};
}

void SceneParser::EndNode(const Extent& extent) {
  if (extent.length < 4) throw CKvException("CGR node ends before it begins");
  // Goes to the stated end however much of the node was read: a start of 100 and a length of 40
  // lead to 140.
  stream_.JumpTo(static_cast<std::int64_t>(extent.start) + extent.length);
}

}  // namespace norvlumo
