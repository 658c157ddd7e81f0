// One stream and the questions about it, as a target for libFuzzer. It runs far more often than a whole
// document could, and its length may change.
#include <cstdint>
#include <string>

#include "norvlumo/reader.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/cgr/xml/xml_node.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/drafting/rtf_text.h"
#include "norvlumo/reader/loader/document_cgr.h"
#include "norvlumo/reader/part/part_inside.h"
#include "tests/fuzz/damage.h"
#include "tests/fuzz/stream_input.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// Loads one container stream into an empty document and puts the survey's questions to it. A
// stream that fails to load, or whose headers or cloud attributes throw CKvException, ends the run
// without a finding.
void AskContainerStream(std::string_view name, std::int32_t release, std::string_view stream) {
  CKvPartInside document;
  V5ContainerStruct& record = document.GetRecord();
  record.release = Release{release};
  record.options = {
      .loadAnnotations = 1, .loadMaterials = 1, .loadCgr = 1, .loadGeometry = 1, .loadFeatures = 1};
  if (!LoadContainerByName(name, {stream.begin(), stream.end()}, record, document, LoadMode::kFull)) return;
  try {
    ResolveEntityHeaders(record);
    DecodeCloudAttributes(record);  // the other records are asked one by one
  } catch (const CKvException&) {
    return;
  }
  document.FinishLoad();
  document.Cells().GetCellMark(0);
  DocumentCgr(document).GetFaceTags();
  Report report;
  AskPart(document, report);
  AskBodies(document, report);
  AskGeometry(document, report);
  AskCgr(document, report);
  const std::optional<ContainerSlot> slot = FindContainerSlot(name);
  // Not every name has a slot, and a slot may hold no block.
  if (CKvSpecBlock* block = slot ? document.GetContainers().Get(*slot) : nullptr) AskEverything(*block);
}

// For the two text kinds the release serves only as a switch: its parity picks the flag.
void AskStream(std::string_view kind, std::int32_t release, std::string_view stream) {
  if (kind == kRtfKind) {
    ParseRTF(stream, release % 2 == 0);
    ParseFormattedText(stream);
  } else if (kind == kXmlKind) {
    // The copy adds the closing zero that a view does not promise.
    CKvXmlNode::ParseText(std::string(stream).c_str()).CreateText(release % 2 == 0);
  } else {
    AskContainerStream(kind, release, stream);
  }
}

}  // namespace
}  // namespace norvlumo::testing

using namespace norvlumo::testing;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size) {
  // The size is checked first, so that bytes[0] is read only when the head is there. Byte 0 picks
  // the kind and byte 1 is the release, from 0 to 255.
  if (size < kStreamInputHead || bytes[0] >= std::size(kStreamKinds)) return 0;
  AskStream(kStreamKinds[bytes[0]], bytes[1],
            std::string_view(reinterpret_cast<const char*>(bytes), size).substr(kStreamInputHead));
  return 0;
}

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* bytes, std::size_t size, std::size_t mostSize,
                                               unsigned seed) {
  std::minstd_rand random(seed);
  // Damage takes a remainder by the stream's length less the window, so the stream must be longer
  // than that. Shorter inputs, and about half of the others, go to the general mutator, which may
  // change the length.
  if (size <= kStreamInputHead + kDamageWindow || random() % 2 == 0)
    return LLVMFuzzerMutate(bytes, size, mostSize);
  // The head is left out, so the kind and the release survive.
  Damage(std::span(bytes, size).subspan(kStreamInputHead), random);
  return size;
}
