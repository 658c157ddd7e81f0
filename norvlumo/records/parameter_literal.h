// A knowledge parameter as the literal that holds it in a spec stream: its type, its value, and attributes
// for its name, its range and the values that it can take.
#pragma once

#include <memory>
#include <string_view>

#include "norvlumo/api/values/parameters.h"
#include "norvlumo/api/values/properties.h"
#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/feature_record.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

// Tells whether documents of a release can hold parameters of that type.
bool HasParameterType(int type, Release release);

// The type of a literal, by what it measures.
CatalogObject LiteralType(int magnitude);

// Who gave a literal its value.
enum LiteralState : int { kComputed = 1, kGiven = 3, kGivenByUser = 4 };

// A literal of that magnitude, up to its value. One that was changed differs from the type's own, which is 0.
std::unique_ptr<SpecLiteral> BeginLiteral(int magnitude, Release release, int state = kGiven,
                                          bool isChanged = true);

// The record of such a literal. The kind tells its name and flags.
FeatureRecord LiteralRecord(const FeatureStream& target, int magnitude, FeatureKind kind, int state = kGiven,
                            bool isChanged = true);

// Tells whether the values that its type uses are finite, and the current one is among them.
bool HasSoundValues(const KvWParameter& parameter);
// Tells whether a document can hold it: it has a name, and a finite number.
bool IsSound(const KvWAddedProperty& property);
// Fills literal and attributes of an object. Its name is that of the magnitude; an attribute holds the name
// that the user reads.
void SetParameter(SpecObjectRecord& object, const KvWParameter& parameter, Release release);

// Makes an object the literal of a property that a host added to a document, with the text as it is stored.
void SetProperty(SpecObjectRecord& object, const KvWAddedProperty& property, std::string_view text,
                 Release release);

}  // namespace norvlumo
