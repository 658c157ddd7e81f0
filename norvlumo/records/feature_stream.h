// Where features go, and what differs from stream to stream. A document makes one for each stream that it
// fills.
#pragma once

#include "norvlumo/format/release.h"
#include "norvlumo/records/document_identity.h"
#include "norvlumo/records/document_links.h"
#include "norvlumo/records/spec_stream.h"

namespace norvlumo {

struct FeatureStream {
  SpecStream& stream;
  Release release;
  DocumentIdentity& identity;
  DocumentLinks& links;
};

}  // namespace norvlumo
