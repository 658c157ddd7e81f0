// Knowledge parameters of a document as a whole, and of the bodies of a part.
#include <algorithm>
#include <span>

#include "norvlumo/api/codes.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/session/host_arrays.h"
#include "norvlumo/session/host_text.h"

namespace norvlumo {
namespace {

// Takes parameters from the host, as a set for a whole document or one at a time for a body. A set
// is accepted whole or not at all: each parameter needs a name and sound values before anything is
// copied, and a document takes only one set. A body parameter needs a part, a name and an existing
// body, and its result is that of AddBodyParameters.
bool IsNamed(const KvWParameter& parameter) { return HasText(parameter.name); }
bool IsSound(const KvWParameter& parameter) { return IsNamed(parameter) && HasSoundValues(parameter); }

int TakeParameters(CCatiaV5File& document, const KvWParameterSet& set) {
  // A null array passes this test with a count of 0. Such a set also raises content.parameters
  // below, so a later one is refused.
  if (document.content.parameters || (set.parameters == nullptr && set.count > 0))
    return codes::kBadParameter;
  if (!std::ranges::all_of(HostItems(set.parameters, set.count), IsSound)) return codes::kBadParameter;
  document.CopyParameterSet(set);
  document.content.parameters = true;
  return 0;
}

}  // namespace

int SetParameterDetails(const Call& call, const KvWParameterSet& parameters) {
  call.Trace("CCatV5Module::SetParameterDetails\n");
  if (!call.document.IsPart() && !call.document.IsProduct()) return codes::kWrongDocumentKind;
  return call.Return(TakeParameters(call.document, parameters));
}

int SetBodyLevelParameter(const Call& call, const KvWParameter& parameter, int body) {
  call.Trace("CCatV5Module::SetBodyLevelParameter\n");
  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr) return codes::kTakesNoParameters;
  if (!IsNamed(parameter)) return call.Return(codes::kBadParameter);
  // The number is looked up as given; turning 0 into the current body is done by the part
  // interface before it calls.
  if (part->bodies.Find(body) == nullptr) return call.Return(codes::kBadBodyNumber);
  return call.Return(part->AddBodyParameters(parameter, body));
}

}  // namespace norvlumo

void CCatiaV5File::CopyParameterSet(const KvWParameterSet& set) {
  const std::span<const KvWParameter> given = norvlumo::HostItems(set.parameters, set.count);
  // assign replaces the former list and does not add to it.
  parameters.assign(given.begin(), given.end());
}

int CCatiaV5File::SetParameterDetails(const KvWParameterSet& set) {
  return norvlumo::OnWorkDocument(norvlumo::SetParameterDetails, set);
}
int CCatiaV5File::SetBodyLevelParameter(const KvWParameter& parameter, int body) {
  return norvlumo::OnWorkDocument(norvlumo::SetBodyLevelParameter, parameter, body);
}
