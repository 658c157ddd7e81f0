/*
 * Builds the node tree of one record by reading it depth first from the stream. A node is made
 * before its children, since they take their global matrix from it, and its record goes on being
 * filled while they are read. Nodes shared under an id are remembered by plain pointer from record
 * to record, and a later copy node rebuilds the subtree from them without reading it again.
 * Reading and copying draw on the same budget and pass on the same depth.
 */
#include "norvlumo/reader/cgr/annotations/annotation_records.h"

#include <utility>

#include "norvlumo/format/lasting.h"

namespace norvlumo {
namespace {

constexpr std::uint8_t kCopyNode = 1;
constexpr std::uint8_t kBackStepNode = 100;

bool IsSpatial(std::uint8_t type) { return type == CKvCGRReps::k3DBag || type == CKvCGRReps::k2DTo3D; }
bool IsPlanar(std::uint8_t type) { return type == CKvCGRReps::k2DBag || type == CKvCGRReps::k2DCustom; }

}  // namespace

}  // namespace norvlumo

CKvCGRReps::CKvCGRReps() {
  static const norvlumo::Lasting nothing = std::make_shared<const Record>();
  record_ = *nothing;
}

namespace norvlumo {

// Positions of back steps count for one record only, while shared nodes and the budget carry over
// to the next.
AnnotationRecordReader::Node AnnotationRecordReader::ReadRecord(CKvCgrStream& stream) {
  backSteps_.clear();
  return ParseAnnotationNode(stream, nullptr, 0);
}

// Every node but the first of a record says whether it is shared.
AnnotationRecordReader::Node AnnotationRecordReader::ParseAnnotationNode(CKvCgrStream& stream,
                                                                         const CKvCGRReps* parent,
                                                                         int depth) {
  const bool isShared = parent != nullptr && stream.ReadByte() != 0;
  const std::int32_t id = isShared ? stream.ReadCompactInt() : 0;
  const std::uint8_t type = stream.ReadByte();
  // The step only moves the stream. The caller gets null, and a 3D bag then reads its next child
  // from the earlier position.
  if (type == kBackStepNode) StepBack(stream);
  if (const auto source = sharedNodes_.find(id);
      type == kCopyNode && isShared && source != sharedNodes_.end()) {
    return CloneAnnotationNode(*source->second, parent, depth);
  }
  if (!IsSpatial(type) && !IsPlanar(type)) return nullptr;
  Node node = ReadNode(stream, type, parent, Deeper(depth));
  // The first node under an id stays. It is entered only after its subtree is read, so it cannot
  // be copied into itself.
  if (isShared) sharedNodes_.try_emplace(id, node.get());
  return node;
}

void AnnotationRecordReader::StepBack(CKvCgrStream& stream) {
  const std::size_t position = stream.Position();
  // Meeting the same step twice within a record would mean reading in a circle without end.
  if (!backSteps_.insert(position).second) throw CKvException("CGR data leads backwards");
  // The distance counts from the type byte, one before the position. With position 120 and
  // distance 40 the stream goes to 79, which is 40 bytes before the type byte at 119.
  stream.JumpTo(static_cast<std::int64_t>(position) - stream.ReadCompactInt() - 1);
  hasSteppedBack_ = true;
}

AnnotationRecordReader::Node AnnotationRecordReader::ReadNode(CKvCgrStream& stream, std::uint8_t type,
                                                              const CKvCGRReps* parent, int depth) {
  constexpr std::uint64_t kNodeInCopies = 4;  // by their memory
  budget_.Spend(kNodeInCopies);
  const auto record = std::make_shared<Record>();
  record->type = type;
  ReadNodeHead(stream, *record);
  // The matrix must be read by now, as NewNode works out the global matrix from it. Primitives and
  // the bag's end still reach the node later through the shared record.
  Node node = NewNode(record, parent);
  // Only a 3D bag goes on after a child that gives nothing.
  for (std::uint32_t count = stream.ReadCount(); count > 0; --count) {
    if (type == CKvCGRReps::k2DCustom) {
      auto primitive = ParseAnnotationPrimitive(stream, release_);
      if (primitive == nullptr) break;
      budget_.Spend();
      record->primitives.push_back(std::move(primitive));
    } else if (Node child = ParseAnnotationNode(stream, node.get(), depth)) {
      node->children_.push_back(std::move(child));
    } else if (type != CKvCGRReps::k3DBag) {
      break;
    }
  }
  if (type == CKvCGRReps::k2DBag) ReadBagEnd(stream, *record);
  return node;
}

void AnnotationRecordReader::ReadNodeHead(CKvCgrStream& stream, Record& record) {
  if (record.type == CKvCGRReps::k3DBag || record.type == CKvCGRReps::k2DCustom) stream.ReadCompactInt();
  if (record.type != CKvCGRReps::k3DBag) stream.Skip(1);
  record.attribute = stream.ReadAttribute();
  stream.Skip(2);
  if (IsSpatial(record.type)) {
    record.sphere = stream.ReadBoundingSphere();
    record.id = stream.Read<std::int32_t>();
    record.layer = stream.Read<std::int16_t>();
    stream.Skip(2);
  } else {
    const auto [xMin, xMax, yMin, yMax, fifthValue] = stream.ReadFloats<5>();
    record.box = {xMin, xMax, yMin, yMax, fifthValue};
  }
  if (record.type != CKvCGRReps::k2DCustom && stream.ReadByte() != 0) record.matrix = stream.ReadFloats<16>();
}

void AnnotationRecordReader::ReadBagEnd(CKvCgrStream& stream, Record& record) {
  constexpr std::size_t kTail = 3;
  const bool isMarked = stream.ReadByte() != 0;
  // The exchange stands first so that the flag is cleared even where the byte marks the bag by
  // itself. Otherwise it would pass to the next bag.
  record.marker = std::exchange(hasSteppedBack_, false) || isMarked;
  record.vector = stream.ReadFloats<3>();
  // From V5R17 a record may end before its last tail does.
  if (release_ >= kR15) stream.Take(release_ >= kR17 ? std::min(kTail, stream.Remaining()) : kTail);
}

AnnotationRecordReader::Node AnnotationRecordReader::NewNode(std::shared_ptr<const Record> record,
                                                             const CKvCGRReps* parent) {
  Node node = std::make_unique<CKvCGRReps>();
  node->parent_ = parent;
  if (parent != nullptr) node->globalMatrix_ = parent->globalMatrix_;
  if (record->matrix) node->globalMatrix_ = MultiplyFlatMatrix(*record->matrix, node->globalMatrix_);
  node->record_ = std::move(record);
  return node;
}

// The copy shares the record of its source, but its global matrix is worked out anew from the new
// parent. Each copied node is paid for, because copies of nodes that hold copies multiply: two per
// level make 1024 after ten levels.
AnnotationRecordReader::Node AnnotationRecordReader::CloneAnnotationNode(const CKvCGRReps& source,
                                                                         const CKvCGRReps* parent,
                                                                         int depth) {
  budget_.Spend();
  depth = Deeper(depth);
  Node copy = NewNode(source.record_, parent);
  for (const Node& child : source.children_)
    copy->children_.push_back(CloneAnnotationNode(*child, copy.get(), depth));
  return copy;
}

}  // namespace norvlumo
