// What the objects of a spec stream say about who made them and when. The document's identity gives it when
// they are written:
//
//   number of the last change, date of the last change, date of the making
//   identifier: FE F6 and its four words, most significant byte first; or, where earlier ones spelled out the
//   first three, a compact integer, seconds of the hour x 1,000,000 + running number, and a byte that tells
//   where the stream has machine, process and hour
//
// All objects of a document have the same three words, so that the first of a stream spells them out. From
// V5R21 on the identifier of the last change follows, which values have not: the first of these spells the
// zeros out.
//
// An object is newer than those that it is made from, and names their last change in front of the attribute.
// Who opens the document sees by this that nothing has to be computed again.
#pragma once

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/spec_versions.h"
#include "norvlumo/records/document_identity.h"
#include "norvlumo/records/spec_stream.h"

namespace norvlumo {

inline constexpr std::uint8_t kEndOfAttributes = 0xFE;
inline constexpr std::uint8_t kAttributeLink = 0xFD;  // to an object, and one of its attributes

class SpecStamps {
public:
  SpecStamps(SpecStream& stream, SpecVersion version, DocumentIdentity& identity, bool countsInputs)
      : stream_(stream), version_(version), identity_(identity), countsInputs_(countsInputs) {}

  // Numbers the changes of these entries from the leaves up, the root last, and counts their types' catalogs.
  // It is called once for each entry, before anything of it is written.
  void Settle(SpecStream::Run run);

  void AppendChange(ByteBuffer& out, const SpecObjectRecord& object) const;
  // Of a list, after a mark that tells whether it has none.
  void AppendListChange(ByteBuffer& out, const SpecObjectRecord& object) const;
  void AppendDates(ByteBuffer& out, const SpecObjectRecord& object) const;
  void AppendIdentifier(ByteBuffer& out, const SpecObjectRecord& object) const;
  void AppendLastChange(ByteBuffer& out, const SpecObjectRecord& object) const;
  void AppendHead(ByteBuffer& out, const SpecEntry& entry, const SpecAttributeRecord& attribute) const;
  void AppendLink(ByteBuffer& out, const SpecLinkRecord& link) const;
  // Of the value that stands there; nothing where it is no input.
  void AppendNewestInput(ByteBuffer& out, const SpecList& list, std::size_t value) const;

private:
  void Number(std::uint32_t object);
  std::vector<int> InputsOf(std::uint32_t object) const;
  void AppendIdentifier(ByteBuffer& out, const Identifier& identifier, bool isSpelledOut,
                        std::uint8_t place) const;

  SpecStream& stream_;
  const SpecVersion version_;
  DocumentIdentity& identity_;
  const bool countsInputs_;  // see SpecProfile
};

}  // namespace norvlumo
