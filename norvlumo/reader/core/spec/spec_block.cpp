/*
 * Owns the objects of one section in stream order and sorts them by kind into four lists, each
 * with access by index and by id. AttachStream has to come before Parse, which runs the parser
 * once and lets go of the bytes at the end. Ids mostly need no index, since an object is first
 * sought at the position its id suggests; a hash index holds the exceptions, and each list holds
 * its objects whose id was already taken.
 */
#include "norvlumo/reader/core/spec/spec_block.h"

#include "norvlumo/reader/core/spec/spec_parser.h"

namespace {

// Adding and finding share this function, as both must get the same hash for an id.
std::uint64_t HashOfId(std::uint32_t id) { return norvlumo::MixHash(norvlumo::HashIndex::Seed(), id); }

}  // namespace

// Record and document are kept as pointers and must outlive their use here. A null offsets_ is
// what tells the parser not to record offsets.
CKvSpecBlock::CKvSpecBlock(const V5ContainerStruct& record, SpecDocument* document, bool recordOffsets)
    : record_(&record),
      document_(document),
      stream_(record.options.foldLatin1 != 0),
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
    // Runs when Parse returns or throws, so the stream is still attached while
    // BuildDerivedStructures works.
    ~Detacher() { stream.Detach(); }
  } const detacher{stream_};
  const ParseResult result = SpecParser(*this).Parse();
  if (result == ParseResult::kParsed) BuildDerivedStructures();
  return result;
}

// Gives a pointer to member, so that AddObject can pick a list and Find can compare two. Kinds
// without a list of their own count as features.
CKvSpecBlock::ObjectList CKvSpecBlock::*CKvSpecBlock::ListOf(const CKvSpecObject* object) {
  switch (CKvSpecObject::GetKind(object)) {
    case CKvSpecObject::kLiteral:
      return &CKvSpecBlock::literals_;
    case CKvSpecObject::kReference:
      return &CKvSpecBlock::references_;
    case CKvSpecObject::kStartup:
      return &CKvSpecBlock::startupObjects_;
    default:
      return &CKvSpecBlock::features_;
  }
}

CKvSpecObject& CKvSpecBlock::AddObject(norvlumo::ArenaPtr<CKvSpecObject> object) {
  const std::uint32_t id = CKvSpecObject::GetId(object.get());
  // Asked before the object is added, or it could find itself.
  const bool isNamesake = FindObject(this, id) != nullptr;
  object->SetPosition(static_cast<std::uint32_t>(objects_.size()));
  CKvSpecObject* added = objects_.emplace_back(std::move(object)).get();
  ObjectList& list = this->*ListOf(added);
  list.objects.push_back(added);
  if (isNamesake) {
    list.namesakes.emplace(id, added);
  } else if (id != objects_.size()) {
    displaced_.Add(HashOfId(id), added->GetPosition());
  }
  return *added;
}

std::int32_t CKvSpecBlock::CountOf(const CKvSpecBlock* block, ObjectList CKvSpecBlock::*list) {
  return block == nullptr ? 0 : static_cast<std::int32_t>((block->*list).objects.size());
}

CKvSpecObject* CKvSpecBlock::At(const CKvSpecBlock* block, ObjectList CKvSpecBlock::*list,
                                std::int32_t index) {
  if (block == nullptr || index < 0 || index >= CountOf(block, list)) return nullptr;
  return (block->*list).objects[static_cast<std::size_t>(index)];
}

CKvSpecObject* CKvSpecBlock::Find(const CKvSpecBlock* block, ObjectList CKvSpecBlock::*list,
                                  std::uint32_t id) {
  // The id may belong to an object of another kind first. If feature 12 came before literal 12, a
  // search for the literal gets the feature here and then finds the literal among the namesakes of
  // its own list. An id with no first object has no namesakes either.
  CKvSpecObject* first = FindObject(block, id);
  if (first == nullptr || ListOf(first) == list) return first;
  const auto& namesakes = (block->*list).namesakes;
  const auto found = namesakes.find(id);
  return found == namesakes.end() ? nullptr : found->second;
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
  if (block == nullptr) return nullptr;
  const auto& objects = block->objects_;
  const auto hasId = [&](std::uint32_t position) {
    return CKvSpecObject::GetId(objects[position].get()) == id;
  };
  // The index has to be asked first. If the first object has id 5 and so does the fifth, the index
  // leads to the first, while the position alone would give the fifth, which is only a namesake.
  if (const auto position = block->displaced_.Find(HashOfId(id), hasId)) return objects[*position].get();
  return id >= 1 && id <= objects.size() && hasId(id - 1) ? objects[id - 1].get() : nullptr;
}

std::int32_t CKvSpecBlock::FindObjectIndex(const CKvSpecBlock* block, std::uint32_t id) {
  const CKvSpecObject* object = FindObject(block, id);
  // Zero stands both for the first object and for an id that is not found.
  return object == nullptr ? 0 : static_cast<std::int32_t>(object->GetPosition());
}

std::int32_t CKvSpecBlock::GetFeatureCount(const CKvSpecBlock* block) {
  return CountOf(block, &CKvSpecBlock::features_);
}
// The index counts features alone, in stream order, and differs from the position in the block.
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
// Also finds a startup object whose id an earlier object of another kind has taken.
CKvSpecObject* CKvSpecBlock::FindStartupObject(const CKvSpecBlock* block, std::uint32_t id) {
  return Find(block, &CKvSpecBlock::startupObjects_, id);
}
