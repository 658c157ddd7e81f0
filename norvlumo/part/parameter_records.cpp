// Knowledge parameters. Those of bodies and entities are literals that belong to their owner, written when
// the host sets them; the part's own are written when it is closed, in a parameter set.
#include <map>
#include <string>
#include <string_view>

#include "norvlumo/api/result_codes.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/records/product_types.h"

using norvlumo::FeatureKind;
using norvlumo::FeatureRecord;
using norvlumo::FeatureType;
using norvlumo::kLiteralCatalog;
using norvlumo::kPartRoot;
using namespace norvlumo::releases;

namespace {

constexpr int kParameterSetId = 49;    // among the types of the stream; see TypeIds
constexpr int kFirstParameterId = 50;  // and as many more as the magnitude has

constexpr FeatureType kParameterSetType{"Parameter Set", kLiteralCatalog,
                                        norvlumo::product_types::kParameterSet};
constexpr FeatureKind kParameterSet{.name = "ParameterSet",
                                    .className = "ParameterSet",
                                    .classFlags = 8,
                                    .objectClass = 17,
                                    .type = kParameterSetType};

// Where a parameter stands.
struct Place {
  int owner;
  std::uint8_t classFlags;
  int instance;
  std::string displayName;
};

int WriteLiteral(CCatV5Part& part, const KvWParameter& parameter, const Place& place) {
  const Release release = part.release;
  const bool isGeneral = parameter.type >= norvlumo::kFirstGeneralMagnitude;
  const norvlumo::ParamTypeInfo type = norvlumo::GetParamTypeInfo(parameter.type, release);
  const std::string definition = norvlumo::DefineParameterType(type, release);
  const std::string generalName = "nls://LiteralsNLS/" + std::string(type.magnitudeName);

  FeatureRecord literal(part,
                        {.kind = norvlumo::ObjectKind::kLiteral,
                         .name = isGeneral ? std::string_view(generalName) : parameter.name,
                         .className = isGeneral ? "Magnitude" : type.magnitudeName,
                         .classFlags = place.classFlags,
                         .objectClass = static_cast<std::uint8_t>(release < kR19 ? 1 : 0),
                         .type = {type.enumerator, kLiteralCatalog, {{kR10, definition}}}},
                        type.magnitudeName);
  literal.entry.object.rootMark = static_cast<std::uint32_t>(place.instance);
  SetParameter(literal.entry.object, parameter, place.displayName, release,
               part.specStreams.main.dictionary.names);
  literal.SetLiteralOwner(place.owner, kFirstParameterId + parameter.type);
  if (isGeneral) literal.entry.AddValue("CkeType", "8F").valueName = type.magnitudeName;
  return literal.Append();
}

}  // namespace

int CCatV5Part::RegisterParameterName(int owner, const char* name) {
  return name != nullptr && parameterNames_.emplace(owner, name).second ? 0 : codes::kParameterNameTaken;
}

int CCatV5Part::AddBodyParameters(const KvWParameter& parameter, int body) {
  const int owner = GetBodyFeatureId(body);
  if (RegisterParameterName(owner, parameter.name) != 0) return codes::kParameterNameTaken;
  const int literal = WriteParameterLiteral(parameter, owner, true);
  if (literal == 0) return -1;
  bodyParameterSets.emplace(owner, literal);
  return 0;
}

int CCatV5Part::AddEntityParameters(const KvWParameter& parameter, int featureId) {
  if (RegisterParameterName(featureId, parameter.name) != 0) return codes::kParameterNameTaken;
  const int literal = WriteParameterLiteral(parameter, featureId, false);
  if (literal == 0) return -1;
  entityLiterals.emplace(featureId, literal);
  return 0;
}

int CCatV5Part::WriteParameterLiteral(const KvWParameter& parameter, int owner, bool ofBody) {
  content.entityParameters = true;
  if (!norvlumo::HasParameterType(parameter.type, release)) return 0;
  return WriteLiteral(*this, parameter,
                      {.owner = owner,
                       .classFlags = static_cast<std::uint8_t>(ofBody ? 8 : 4),
                       .instance = 1,
                       .displayName = parameter.name});
}

void CCatV5Part::WriteParameterSet() {
  FeatureRecord set(*this, kParameterSet);
  set.entry.object.rootMark = 1;
  set.Attributes({{"Components", {6, "E11A"}, "FEFE"}});
  if (release < kR18 || release >= kR21) {
    set.SetOwner(kPartRoot, kParameterSetId);
  } else {
    set.SetLiteralOwner(kPartRoot, kParameterSetId);
  }

  // The members follow the set.
  std::vector<int> members;
  int member = set.number;
  for (const KvWParameter& parameter : parameters) {
    if (norvlumo::HasParameterType(parameter.type, release)) members.push_back(++member);
  }
  set.entry.data.Link("Components", std::move(members));
  AppendRootFeature(set.Append());
  WriteParameterSetMembers(set.number);
}

void CCatV5Part::WriteParameterSetMembers(int set) {
  std::map<std::string_view, int> uses;
  for (const KvWParameter& parameter : parameters) {
    if (!norvlumo::HasParameterType(parameter.type, release)) continue;
    const int instance = ++uses[parameter.name];
    WriteLiteral(*this, parameter,
                 {.owner = set,
                  .classFlags = static_cast<std::uint8_t>(release < kR21 ? 4 : 8),
                  .instance = instance,
                  .displayName = std::string(parameter.name) + "." + std::to_string(instance)});
  }
}
