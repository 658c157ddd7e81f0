// A knowledge parameter as the literal that holds it in a spec stream: its type, its value, and attributes
// for its name, its range and the values that it can take.
#pragma once

#include <string>
#include <string_view>

#include "norvlumo/api/values/parameters.h"
#include "norvlumo/api/values/properties.h"
#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/spec_dictionary.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

// Tells whether documents of a release can hold parameters of that type.
bool HasParameterType(int type, Release release);

// The definition of a parameter's type in the catalog of literals, hex.
std::string DefineParameterType(const ParamTypeInfo& type, Release release);

// Fills literal and attributes of an object. The display name is what the user reads.
void SetParameter(SpecObjectRecord& object, const KvWParameter& parameter, std::string_view displayName,
                  Release release, NameTable& names);

// Makes an object the literal of a property that a host added to a document, with the text as it is stored.
void SetProperty(SpecObjectRecord& object, const KvWAddedProperty& property, std::string_view text,
                 Release release);

}  // namespace norvlumo
