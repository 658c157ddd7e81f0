// How the values of a typed data block are stored: a layout for each type, put together from lists, single
// values and a trailer. From V5R17 on most types use one general layout of six sections.
#pragma once

#include <cstdint>

#include "norvlumo/reader/core/spec/spec_data_block.h"
#include "norvlumo/reader/core/spec/spec_stream.h"

class DataBlockLayoutReader {
public:
  DataBlockLayoutReader(CKvSpecDataBlock& block, CKvSpecStream& stream) : block_(block), stream_(stream) {}

  void ReadTyped();
  void ReadUntyped();

  // A piece of a layout. Lists begin with a compact integer, their count; what is dropped is read and not
  // kept.
  enum Piece : std::uint8_t {
    kIntList,
    kDoubleList,
    kStringList,
    kTaggedIntList,
    kTruncatedDoubleList,  // doubles kept as integers
    kIntListList,
    kDroppedIntList,
    kDroppedStringList,
    kDroppedByteList,
    kInt,
    kDroppedInt,
    kDroppedByte,
    kDroppedByteFromR21,
    kDroppedBuffer,  // if there is one
    kDroppedBufferOrInt,
    kDroppedBufferOrTwoInts,
    kSetBuffer,
    kSections,
    kShortTrailer,
    kExtendedTrailer,
    // Lists of one type only.
    kCaptureItems,
    kEvolItems,
    kExternalItems,
    kExternalItems2,
    kGenDimItems,
    kStableItems,
    kExternalDataItems,
    kFlagNotes,
    kSetPath,
  };

private:
  void Read(Piece piece);
  template <typename Item>
  void ReadList(Item item);

  CKvSpecDataBlock::Lists& Lists() { return block_.EnsureLists(); }
  CKvSpecDataBlock::Details& Details() { return block_.EnsureDetails(); }
  void AppendInt() { Lists().integers.Append(stream_.ReadCompactInt()); }
  void AppendTag();
  void AppendTaggedInt();
  void DropInt() { stream_.ReadCompactInt(); }
  void SkipValueBuffer();
  void DropBufferIfAny();
  void DropReferenceIfAny();
  void ReadSections();
  void ReadSectionBuffer();
  void ReadFlagNote();
  void ReadSetPath();
  bool ReadSetPathBuffer();
  bool IsFromR17() const { return stream_.GetSpecVersion() >= norvlumo::kSpecR17; }

  CKvSpecDataBlock& block_;
  CKvSpecStream& stream_;
};
