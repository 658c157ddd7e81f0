// Knowledge parameters. Those of bodies and entities are literals that belong to their owner, written when
// the host sets them; the part's own are written when it is closed, in a parameter set.
#include <string>
#include <string_view>

#include "norvlumo/api/codes.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/records/plain_text.h"
#include "norvlumo/records/product_types.h"

using norvlumo::FeatureKind;
using norvlumo::FeatureRecord;
using norvlumo::kPartRoot;
using namespace norvlumo::attribute_forms;

namespace {

constexpr FeatureKind kParameterSet{.name = "ParameterSet",
                                    .className = "ParameterSet",
                                    .classFlags = norvlumo::kNumbered,
                                    .objectClass = 17,
                                    .type = norvlumo::product_types::kParameterSet};

// A parameter is called as what it measures; its attributes have the name that the host gave it.
int WriteLiteral(CCatV5Part& part, const KvWParameter& parameter, int owner) {
  // General magnitudes differ in two ways: their name gets a prefix, and the literal an additional
  // "CkeType" value that names the magnitude. That value must be added before Append() writes the
  // record.
  const bool isGeneral = parameter.type >= norvlumo::kFirstGeneralMagnitude;
  const std::string_view magnitude = norvlumo::MagnitudeOfCode(parameter.type).name;
  const std::string name = (isGeneral ? "nls://LiteralsNLS/" : "") + std::string(magnitude);
  FeatureRecord literal = norvlumo::LiteralRecord(
      part, parameter.type, {.name = name, .classFlags = norvlumo::kNumbered, .objectClass = 1});
  SetParameter(literal.entry.object, parameter, part.release);
  literal.SetOwner(owner);
  if (isGeneral) literal.entry.AddValue("CkeType", "8F").valueName = magnitude;
  return literal.Append();
}

}  // namespace

// Returns 0 if the parameter may be written. The name is entered only after all checks, so a
// parameter that is refused here does not use it up.
int CCatV5Part::RegisterParameter(int owner, const KvWParameter& parameter) {
  // Tested first, as the text is read next. A missing name gets the same code as one that is
  // taken.
  if (parameter.name == nullptr) return codes::kParameterNameTaken;
  // Names are kept together with their owner: two bodies may both have a "Length", one body may
  // not have it twice.
  std::pair name(owner, HostText(parameter.name));
  if (parameterNames_.contains(name)) return codes::kParameterNameTaken;
  if (!norvlumo::HasSoundValues(parameter)) return codes::kBadParameter;
  parameterNames_.insert(std::move(name));
  return 0;
}

// Returns 0 on success, a code if the parameter is refused, and -1 if the release has no such
// type.
int CCatV5Part::AddBodyParameters(const KvWParameter& parameter, int body) {
  const int owner = GetBodyFeatureId(body);
  if (const int refusal = RegisterParameter(owner, parameter)) return refusal;
  const int literal = WriteParameterLiteral(parameter, owner);
  if (literal == 0) return -1;
  bodyParameterSets.emplace(owner, literal);
  return 0;
}

// Works as for bodies, but the caller already gives the number of the feature.
int CCatV5Part::AddEntityParameters(const KvWParameter& parameter, int featureId) {
  if (const int refusal = RegisterParameter(featureId, parameter)) return refusal;
  const int literal = WriteParameterLiteral(parameter, featureId);
  if (literal == 0) return -1;
  entityLiterals.emplace(featureId, literal);
  return 0;
}

// Returns the literal's number, or 0 if the release does not know the type and nothing was
// written; the callers turn that 0 into -1.
int CCatV5Part::WriteParameterLiteral(const KvWParameter& parameter, int owner) {
  content.entityParameters = true;
  return norvlumo::HasParameterType(parameter.type, release) ? WriteLiteral(*this, parameter, owner) : 0;
}

void CCatV5Part::WriteParameterSet() {
  FeatureRecord set(*this, kParameterSet);
  set.Attributes({{"Components", {6, kList | kPrivate | kComponent}}});
  set.SetOwner(kPartRoot);

  // The members follow the set.
  std::vector<int> members;
  // The set links to its members before they exist, so their numbers are foretold. If the set is
  // 50 and the second of three parameters has a type that the release lacks, the members are 51
  // and 52. Nothing else may take a number until the last literal is written.
  int member = set.number;
  for (const KvWParameter& parameter : parameters) {
    if (norvlumo::HasParameterType(parameter.type, release)) members.push_back(++member);
  }
  set.entry.data.Link("Components", std::move(members));
  AppendRootFeature(set.Append());
  // Must pass over the same parameters in the same order as the loop above, or the links would
  // point to the wrong literals.
  for (const KvWParameter& parameter : parameters) {
    if (norvlumo::HasParameterType(parameter.type, release)) WriteLiteral(*this, parameter, set.number);
  }
}
