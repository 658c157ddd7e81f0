/*
 * Holds the objects parsed from one spec stream and finds them by index or id. AttachStream comes
 * first; Parse then lets SpecParser read the stream, builds the derived structures on success and
 * detaches the bytes. AddObject gives ownership to objects_ and puts a plain pointer into the list
 * of the object's kind, so an object has two indices, one in the block and one in its list. The
 * queries by kind accept a null block and go through CountOf, At and Find, which take the list as
 * a pointer to member.
 */
#include "norvlumo/reader/core/spec_block.h"

#include <algorithm>

#include "norvlumo/reader/core/spec_parser.h"

// The block keeps the address of the record, so the record has to outlive it. offsets_ stays null
// unless offsets are asked for.
CKvSpecBlock::CKvSpecBlock(const V5ContainerStruct& record, SpecDocument* document, bool recordOffsets)
    : record_(&record),
      document_(document),
      stream_(record.options.option11 != 0),
      offsets_(recordOffsets ? std::make_unique<SectionOffsets>() : nullptr),
      isDrawing_(record.drawing) {}

CKvSpecBlock::~CKvSpecBlock() = default;

void CKvSpecBlock::AttachStream(std::span<const std::uint8_t> bytes, std::int32_t kind) {
  stream_.Attach(bytes, kind);
}

CKvSpecBlock::ParseResult CKvSpecBlock::Parse() {
  // Whatever happens, nobody reads the bytes afterwards.
  struct Detacher {
    CKvSpecStream& stream;
    ~Detacher() { stream.Detach(); }
  } const detacher{stream_};
  const ParseResult result = SpecParser(*this).Parse();
  // The stream is still attached here, since the detacher runs only when Parse returns or throws.
  // Any other result leaves the derived structures unbuilt.
  if (result == ParseResult::kParsed) BuildDerivedStructures();
  return result;
}

void CKvSpecBlock::ObjectList::Add(CKvSpecObject* object) {
  // Taken before the push, so the size is the index that the object is about to get.
  positions.emplace(CKvSpecObject::GetId(object), static_cast<std::uint32_t>(objects.size()));
  objects.push_back(object);
}

CKvSpecBlock::ObjectList& CKvSpecBlock::ListOf(std::int32_t kind) {
  switch (kind) {
    case CKvSpecObject::kLiteral:
      return literals_;
    case CKvSpecObject::kReference:
      return references_;
    case CKvSpecObject::kStartup:
      return startupObjects_;
    // A kind without a list of its own counts as a feature, so no object stays outside the four
    // lists.
    default:
      return features_;
  }
}

CKvSpecObject& CKvSpecBlock::AddObject(std::unique_ptr<CKvSpecObject> object) {
  // The position and the list entry come before the move, which leaves object null. The plain
  // pointers in the lists stay good, as moving the unique_ptr does not move the object.
  object->SetPosition(static_cast<std::uint32_t>(objects_.size()));
  ListOf(CKvSpecObject::GetKind(object.get())).Add(object.get());
  return *objects_.emplace_back(std::move(object));
}

std::int32_t CKvSpecBlock::CountOf(const CKvSpecBlock* block, ObjectList CKvSpecBlock::*list) {
  return block == nullptr ? 0 : static_cast<std::int32_t>((block->*list).objects.size());
}

CKvSpecObject* CKvSpecBlock::At(const CKvSpecBlock* block, ObjectList CKvSpecBlock::*list,
                                std::int32_t index) {
  // The sign is tested before the cast, which would turn -1 into a huge index.
  if (block == nullptr || index < 0 || index >= CountOf(block, list)) return nullptr;
  return (block->*list).objects[static_cast<std::size_t>(index)];
}

CKvSpecObject* CKvSpecBlock::Find(const CKvSpecBlock* block, ObjectList CKvSpecBlock::*list,
                                  std::uint32_t id) {
  if (block == nullptr) return nullptr;
  const ObjectList& objects = block->*list;
  const auto found = objects.positions.find(id);
  return found == objects.positions.end() ? nullptr : objects.objects[found->second];
}

std::int32_t CKvSpecBlock::GetObjectCount(const CKvSpecBlock* block) {
  return block == nullptr ? 0 : static_cast<std::int32_t>(block->objects_.size());
}

CKvSpecObject* CKvSpecBlock::GetObject(const CKvSpecBlock* block, std::int32_t index) {
  if (index < 0 || index >= GetObjectCount(block)) return nullptr;
  return block->objects_[static_cast<std::size_t>(index)].get();
}

// Of objects of different kinds with the same id, the first in the stream.
CKvSpecObject* CKvSpecBlock::FindObject(const CKvSpecBlock* block, std::uint32_t id) {
  CKvSpecObject* first = nullptr;
  for (const auto list : {&CKvSpecBlock::features_, &CKvSpecBlock::literals_, &CKvSpecBlock::references_,
                          &CKvSpecBlock::startupObjects_}) {
    CKvSpecObject* object = Find(block, list, id);
    if (object == nullptr) continue;
    // Positions count through the whole block and can be compared across lists. A literal at 3
    // beats a feature at 7 with the same id, though features are searched first.
    if (first == nullptr || object->GetPosition() < first->GetPosition()) first = object;
  }
  return first;
}

// An unknown id gives 0, which is also the index of the first object; FindObject tells the two
// apart.
std::int32_t CKvSpecBlock::FindObjectIndex(const CKvSpecBlock* block, std::uint32_t id) {
  const CKvSpecObject* object = FindObject(block, id);
  return object == nullptr ? 0 : static_cast<std::int32_t>(object->GetPosition());
}

std::int32_t CKvSpecBlock::GetFeatureCount(const CKvSpecBlock* block) {
  return CountOf(block, &CKvSpecBlock::features_);
}
CKvSpecObject* CKvSpecBlock::GetFeature(const CKvSpecBlock* block, std::int32_t index) {
  return At(block, &CKvSpecBlock::features_, index);
}
CKvSpecObject* CKvSpecBlock::FindFeature(const CKvSpecBlock* block, std::uint32_t id) {
  return Find(block, &CKvSpecBlock::features_, id);
}

std::int32_t CKvSpecBlock::GetLiteralCount(const CKvSpecBlock* block) {
  return CountOf(block, &CKvSpecBlock::literals_);
}
CKvSpecObject* CKvSpecBlock::GetLiteral(const CKvSpecBlock* block, std::int32_t index) {
  return At(block, &CKvSpecBlock::literals_, index);
}
CKvSpecObject* CKvSpecBlock::FindLiteral(const CKvSpecBlock* block, std::uint32_t id) {
  return Find(block, &CKvSpecBlock::literals_, id);
}

std::int32_t CKvSpecBlock::GetReferenceCount(const CKvSpecBlock* block) {
  return CountOf(block, &CKvSpecBlock::references_);
}
CKvSpecObject* CKvSpecBlock::GetReference(const CKvSpecBlock* block, std::int32_t index) {
  return At(block, &CKvSpecBlock::references_, index);
}
CKvSpecObject* CKvSpecBlock::FindReference(const CKvSpecBlock* block, std::uint32_t id) {
  return Find(block, &CKvSpecBlock::references_, id);
}

std::int32_t CKvSpecBlock::GetStartupObjectCount(const CKvSpecBlock* block) {
  return CountOf(block, &CKvSpecBlock::startupObjects_);
}
CKvSpecObject* CKvSpecBlock::GetStartupObject(const CKvSpecBlock* block, std::int32_t index) {
  return At(block, &CKvSpecBlock::startupObjects_, index);
}
CKvSpecObject* CKvSpecBlock::FindStartupObject(const CKvSpecBlock* block, std::uint32_t id) {
  return Find(block, &CKvSpecBlock::startupObjects_, id);
}
