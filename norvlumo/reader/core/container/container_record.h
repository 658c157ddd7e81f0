// The reader's record of one open V5 document file: its tables, its load options, its entities and its
// first error. Streams are numbered from 0: the block streams in directory order, then one stream for each
// container that is kept inside the segment directory.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/format/release.h"
#include "norvlumo/reader/core/base/missing_values.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/container/entity_record.h"
#include "norvlumo/reader/core/container/load_options.h"

namespace norvlumo {

// Of a document that names none, or one that is later than all known.
inline constexpr Release kUnknownRelease{-2};

}  // namespace norvlumo

enum class DocumentKind : std::int32_t {
  kProbe = -3,  // asks the opener to find out
  kUnknown = -1,
  kPart = 0,
  kProduct = 1,
  kCgr = 2,
  kDrawing = 3,
  kShape = 4,  // a part that its document properties name a shape
  kMaterial = 5,
};

// A stretch of a stream's bytes, at an offset from the beginning of the file.
struct StreamSegment {
  std::uint64_t offset = 0;
  std::uint32_t length = 0;
};

// A stream of the block directory.
struct BlockStream {
  std::string name;  // the low bytes of the stored units, a leading control character included
  std::int32_t length = 0;
  bool reversed = false;  // assembled from the last segment to the first
  std::vector<StreamSegment> segments;
};

// An entry of the "Indexe" stream. Its counterpart in the "Data" stream has the same position.
struct IndexEntry {
  static constexpr std::uint16_t kContainerDescriptor = 46;

  std::uint32_t start = 0;  // in words, from the beginning of the table
  std::uint16_t type = 0;
  std::uint32_t directoryWord = 0;   // where the directory entry begins in "Data", counted from 1
  std::vector<std::uint32_t> links;  // low 24 bits: the start of another entry, counted from 1
};

// An item of a directory entry in the "Data" stream.
struct DirectoryItem {
  enum Type : std::uint16_t {
    kDataBlockName = 168,
    kStandardBlock = 169,
    kIdentifier = 247,  // 16 bytes
    kNamedBlocks = 281,
    kBlockEntries = 282,
    kContainerName = 8321,
    kContents = 16380,
  };

  std::uint16_t type = 0;
  std::span<const std::uint8_t> data;  // in V5ContainerStruct::directory
};
using DirectoryEntry = std::vector<DirectoryItem>;

// A container: a logical part of the document, such as "CATPrtCont" or "CGMGeom".
struct ContainerEntry {
  std::string identifier;  // the four words of its identifier, as in "9dc6411_119_35dc_1"
  std::string name;
  std::string dataStreamName;  // as its own stream names it
  std::int32_t ownStream = norvlumo::kNotFound;
  std::int32_t dataStream = norvlumo::kNotFound;
  std::int32_t descriptor = -1;            // its position in the index table
  std::span<const std::uint8_t> contents;  // kept in the directory, for a container without a data stream
};

// An attribute of the geometry stream that applies to cells of a cloud.
struct CellAttributeRecord {
  enum Class : std::int32_t { kOfOtherDomain = 0, kDisplayModes = 1, kCellAttributes = 2 };

  std::int32_t domain = 0;                       // position in CellAttributeTable::domains
  std::int32_t attributeClass = kOfOtherDomain;  // as the names of its domain tell
  EntityRecord record;
  std::vector<std::uint32_t> tags;  // the cells that have the attribute
  std::vector<std::uint32_t> members;
};

struct CellAttributeTable {
  struct Domain {
    std::string firstName;
    std::string secondName;
  };
  std::vector<Domain> domains;
  std::vector<CellAttributeRecord> attributes;
  // Tags in ascending order, each with the positions of its first attribute of every class. FindCellAttribute
  // makes it; who changes the attributes resets it.
  using Use = std::pair<std::uint32_t, std::uint32_t>;
  mutable std::optional<std::vector<Use>> uses;
};

// Tags of shown elements; the fourth list exists in documents of V5R10.
using ShownElementLists = std::array<std::vector<std::uint32_t>, 4>;

class RecordFile;

struct V5ContainerStruct {
  // Options stay when the record is closed, so that it opens again in the same way.
  LoadOptionsStruct options;
  bool drawing = false;      // read for a drawing
  bool skipPreview = false;  // a product's structure only

  std::string path;
  std::string documentName;
  DocumentKind kind = DocumentKind::kUnknown;
  norvlumo::Release release = norvlumo::kUnknownRelease;
  ReaderError error = ReaderError::kNone;
  mutable norvlumo::SharedFlag hasCutEntity;  // somebody has asked in vain for a record of the geometry

  // The container file.
  mutable std::weak_ptr<RecordFile> openFile;  // while a caller of OpenRecordFile holds it
  std::uint8_t baseOffset = 0;                 // 0 or 4: where the file header begins
  bool hasTables = false;                      // all that follow were read
  std::vector<BlockStream> streams;
  std::int32_t headerStream = -1;     // "GesToler"
  std::int32_t indexStream = -1;      // "Indexe"
  std::int32_t directoryStream = -1;  // "Data"
  std::int32_t previewStream = -1;
  std::int32_t propertySetStream = -1;
  std::optional<norvlumo::ByteOrder> headerOrder;  // of the three header streams
  std::vector<std::uint8_t> header;                // the document header record, 1568 bytes as stored
  std::vector<IndexEntry> indexEntries;
  std::vector<std::uint8_t> directory;  // the "Data" stream
  std::vector<DirectoryEntry> directoryEntries;
  std::vector<ContainerEntry> containers;
  std::vector<std::int32_t> streamContainers;  // per stream the container whose data it is, or -1
  std::int32_t mirrorContainers = 0;  // containers named "CATDrwMirrorCont" kept inside the directory

  // The geometry container.
  norvlumo::ByteOrder order = norvlumo::ByteOrder::kLittle;  // of the stream being read
  std::int32_t geometryOrder = -1;                           // 0 big-endian, 1 little-endian
  std::uint16_t formatFlags = 0;
  double modelResolution = -1.0;         // 0.001 as a rule
  double modelExtent = -1.0;             // half the width of the model's space, and of what is unbounded
  std::vector<std::uint8_t> geometry;    // the stream
  std::vector<EntityRecord> entities;    // in ascending order of their tags, then those appended likewise
  std::int32_t firstAppended = 0;        // entity index; as many records were in the stream
  std::vector<std::int32_t> children;    // entity indexes, for all records
  std::vector<std::int32_t> references;  // and the reverse
  std::vector<std::int32_t> bodies;      // entity indexes of the records of bodies
  std::vector<std::int32_t> clouds;      // and of clouds
  std::vector<std::uint32_t> numberList;
  std::unique_ptr<CellAttributeTable> cellAttributes;
  std::unique_ptr<ShownElementLists> shownElements;

  // Data in CGR form.
  std::int32_t cgrContainerLength = 0;
};
