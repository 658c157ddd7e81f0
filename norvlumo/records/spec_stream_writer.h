// Turns a filled spec stream into its bytes. There are two forms, both least significant byte first.
//
// V5R10 to V5R16, "SPEC" or, from V5R15 on, "OSMB":
//
//   head, number of objects, object parts, data parts, named values, end
//
// A text stands in full the first time and takes the next number, by which it is referred to afterwards. The
// object parts end where the first data part begins: its size is 222.
//
// From V5R17 on, "OSMX", in sections of two tag bytes, a length and their content:
//
//   head, types, number of objects, object parts, data parts, named values, FE, names
//
// All texts are written by their numbers in the names at the end.
#pragma once

#include <cstdint>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/document_identity.h"
#include "norvlumo/records/spec_stream.h"

namespace norvlumo {

// What tells the streams of a document apart.
struct SpecProfile {
  // Older form. Names get their numbers when they are written; in other streams writers of records look them
  // up and keep the index of a name that was used before.
  bool numbersNames = false;
  // Older form. The first object is a catalog manager.
  bool hasManager = true;
  // A value name ends with FE, which the attributes' values leave out.
  bool endsValueNames = false;
  // An object names the last changes of what it is made from.
  bool countsInputs = true;
};

namespace spec_profiles {
inline constexpr SpecProfile kFeatures{.numbersNames = true};
inline constexpr SpecProfile kPartProduct{.numbersNames = true, .endsValueNames = true};
inline constexpr SpecProfile kMaterials{.numbersNames = true};
inline constexpr SpecProfile kAnnotations{};
// Cameras, scenes and sections.
inline constexpr SpecProfile kViews{.numbersNames = true, .countsInputs = false};
inline constexpr SpecProfile kOlderSections{.numbersNames = true, .hasManager = false, .countsInputs = false};
}  // namespace spec_profiles

// Each composes the stream and empties it: every part of a record is released as soon as it is written, so
// that large documents are not held twice. Names written for the first time stay in the dictionary.
ByteBuffer ComposeOlderForm(SpecStream& stream, Release release, const SpecProfile& profile,
                            DocumentIdentity& identity);
ByteBuffer ComposeOsmxForm(SpecStream& stream, Release release, const SpecProfile& profile,
                           DocumentIdentity& identity);

// Each turns the entries from that number on into bytes ahead of time. They must be complete and not the
// stream's first, and all names in their object and data parts must have their numbers.
void PackOlderForm(SpecStream& stream, std::uint32_t first, Release release, const SpecProfile& profile,
                   DocumentIdentity& identity);
// This form also passes over entries that stay records, as the first must. Their object parts may get other
// values later, but no other names. Names of object parts need no numbers yet, provided that all entries
// before were packed or passed over and that no new name takes one in another way afterwards.
void PackOsmxForm(SpecStream& stream, std::uint32_t first, Release release, const SpecProfile& profile,
                  DocumentIdentity& identity);

inline void PackSpecEntries(SpecStream& stream, std::uint32_t first, Release release,
                            const SpecProfile& profile, DocumentIdentity& identity) {
  (release < kR17 ? PackOlderForm : PackOsmxForm)(stream, first, release, profile, identity);
}

inline ByteBuffer ComposeSpecStream(SpecStream& stream, Release release, const SpecProfile& profile,
                                    DocumentIdentity& identity) {
  return release < kR17 ? ComposeOlderForm(stream, release, profile, identity)
                        : ComposeOsmxForm(stream, release, profile, identity);
}

}  // namespace norvlumo
