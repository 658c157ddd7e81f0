// What a part makes known by name: selection sets, published bodies, datum elements.
#include <string>

#include "norvlumo/api/codes.h"
#include "norvlumo/journal/entry_text.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/host_text.h"

namespace norvlumo {

// Adds selection sets and published bodies to a part under names, and finds a datum element by its
// label. Each operation first makes sure that the call's document is a part. The two that add
// something write to the journal only after the part has taken the change, while the lookup
// changes nothing. The CCatiaV5File members at the end run them on the session's work document.
int CreateSelectionSet(const Call& call, const char* name) {
  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr) return codes::kNotAPart;
  // A null name and one already in use give the same code.
  if (name == nullptr || part->selectionSetNames.contains(name)) return codes::kBadSetName;

  part->selectionSetNames.emplace(name);
  part->content.selectionSets = true;
  part->CreateSelectionSet(name);
  part->WriteJournalEntity("SelectionSet", -1, "", EntryText().Element("SSN", name));
  // The id is the count of sets, so it must be read after the new set was created.
  return part->GetSelectionSetCount();
}

int PublishBody(const Call& call, int number, const char* name) {
  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr) return codes::kNotAPart;
  if (number < 0) return codes::kBadBodyNumber;
  if (!IsShortName(name)) return codes::kBadPublicationName;
  // The number is resolved first because Publish wants the body's featureId, while the journal
  // keeps the number.
  const Body* body = part->bodies.Find(number);
  if (body == nullptr) return codes::kBadBodyNumber;

  // One cleaned copy serves both the publication and the journal, so the two agree on the name.
  const std::string stored = DuplicateTextBlankControls(name);
  const int refusal = part->Publish({.featureId = body->featureId, .name = stored});
  if (refusal != 0) return refusal;
  part->WriteJournalEntity("PublishBody", -1, "",
                           EntryText().Element("BodyID", number).Element("PubName", stored));
  return 0;
}

int GetDatumElementID(const Call& call, const char* label) {
  const auto* part = dynamic_cast<const CCatV5Part*>(&call.document);
  if (part == nullptr) return -1;
  if (label == nullptr) return codes::kNoSuchDatum;
  const auto found = part->datumLabels.find(label);
  // An unknown label gives the same code as a null one.
  return found == part->datumLabels.end() ? codes::kNoSuchDatum : found->second;
}

}  // namespace norvlumo

int CCatiaV5File::CreateSelectionSet(const char* name) {
  return norvlumo::OnWorkDocument(norvlumo::CreateSelectionSet, name);
}
int CCatiaV5File::PublishBody(int body, const char* name) {
  return norvlumo::OnWorkDocument(norvlumo::PublishBody, body, name);
}
int CCatiaV5File::GetDatumElementID(const char* label) {
  return norvlumo::OnWorkDocument(norvlumo::GetDatumElementID, label);
}
