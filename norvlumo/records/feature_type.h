// Types of spec objects. A feature catalog defines them: the first object of a type in a stream carries the
// definition, later ones the type's number in the stream.
#pragma once

#include "norvlumo/format/release.h"
#include "norvlumo/records/feature_stream.h"
#include "norvlumo/records/spec_records.h"
#include "norvlumo/records/type_definition.h"

namespace norvlumo {

// Gives an object its type, which it defines when it is the first of its type in the stream.
void SetType(SpecObjectRecord& object, const CatalogObject& type, const FeatureStream& target);
// Defines it in any case. A type that is known keeps its number.
void DefineType(SpecObjectRecord& object, const CatalogObject& type, const FeatureStream& target);

// Adds "Identifier" and "OwnerName", which every object has up to V5R17, and "CreationDate" below V5R14.
void AddStandardValues(SpecEntry& entry, Release release);

}  // namespace norvlumo
