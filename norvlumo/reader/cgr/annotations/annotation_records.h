// The record that draws an annotation or a view plane: a node with its subtree. A node may be shared under an
// id; later records of the document then get a copy of it.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>

#include "norvlumo/reader/cgr/annotations/annotation_nodes.h"
#include "norvlumo/reader/cgr/cgr_limits.h"
#include "norvlumo/reader/cgr/cgr_stream.h"

namespace norvlumo {

// Null for a kind that is not known.
std::unique_ptr<CKvCGRGraphicPrimitive> ParseAnnotationPrimitive(CKvCgrStream& stream, Release release);

// For the records of one document. Throws a CKvException, and is of no use afterwards.
class AnnotationRecordReader {
public:
  using Node = std::unique_ptr<CKvCGRReps>;

  // The size is that of the stored annotations, which bounds nodes, copies and primitives: packed
  // records may be a thousand times as long.
  AnnotationRecordReader(Release release, std::size_t storedSize) : release_(release), budget_(storedSize) {}

  // Null for a record without a node. The nodes must live as long as more records are read.
  Node ReadRecord(CKvCgrStream& stream);

private:
  using Record = CKvCGRReps::Record;

  Node ParseAnnotationNode(CKvCgrStream& stream, const CKvCGRReps* parent, int depth);
  Node ReadNode(CKvCgrStream& stream, std::uint8_t type, const CKvCGRReps* parent, int depth);
  Node CloneAnnotationNode(const CKvCGRReps& source, const CKvCGRReps* parent, int depth);
  void StepBack(CKvCgrStream& stream);
  void ReadBagEnd(CKvCgrStream& stream, Record& record);
  static void ReadNodeHead(CKvCgrStream& stream, Record& record);
  static Node NewNode(std::shared_ptr<const Record> record, const CKvCGRReps* parent);

  Release release_;
  VisitBudget budget_;
  std::map<std::int32_t, const CKvCGRReps*> sharedNodes_;
  bool hasSteppedBack_ = false;
  std::set<std::size_t> backSteps_;  // of the record at hand
};

}  // namespace norvlumo
