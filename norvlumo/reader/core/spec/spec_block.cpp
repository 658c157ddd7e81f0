#include "norvlumo/reader/core/spec/spec_block.h"

#include "norvlumo/reader/core/spec/spec_parser.h"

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
  if (result == ParseResult::kParsed) BuildDerivedStructures();
  return result;
}

CKvSpecObject* CKvSpecBlock::ObjectList::FirstOf(CKvSpecObject* object, std::uint32_t id) const {
  const auto found = displaced.find(id);
  if (found == displaced.end()) return object;
  return object != nullptr && object->GetPosition() < found->second->GetPosition() ? object : found->second;
}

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

CKvSpecObject& CKvSpecBlock::AddObject(std::unique_ptr<CKvSpecObject> object) {
  object->SetPosition(static_cast<std::uint32_t>(objects_.size()));
  CKvSpecObject* added = objects_.emplace_back(std::move(object)).get();
  ObjectList& list = this->*ListOf(added);
  list.objects.push_back(added);
  const std::uint32_t id = CKvSpecObject::GetId(added);
  if (id != objects_.size()) list.displaced.emplace(id, added);
  return *added;
}

CKvSpecObject* CKvSpecBlock::FindInPlace(std::uint32_t id) const {
  if (id == 0 || id > objects_.size()) return nullptr;
  CKvSpecObject* object = objects_[id - 1].get();
  return CKvSpecObject::GetId(object) == id ? object : nullptr;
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
  if (block == nullptr) return nullptr;
  CKvSpecObject* inPlace = block->FindInPlace(id);
  return (block->*list).FirstOf(ListOf(inPlace) == list ? inPlace : nullptr, id);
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
  CKvSpecObject* first = block->FindInPlace(id);
  for (const ObjectList* list :
       {&block->features_, &block->literals_, &block->references_, &block->startupObjects_}) {
    first = list->FirstOf(first, id);
  }
  return first;
}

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
