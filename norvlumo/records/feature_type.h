// Types of spec objects. A feature catalog defines them: the first object of a type in a stream carries the
// definition, later ones the type's number in the stream.
#pragma once

#include <cstdint>
#include <string_view>

#include "norvlumo/format/catalogs.h"
#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/spec_dictionary.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

struct FeatureType {
  std::string_view name;
  int link = 0;  // the document's to the catalog
  Catalog catalog = {};
  std::uint32_t index = 0;  // in the catalog
};

// Gives an object its type, which it defines when it is the first of its type in the stream.
void SetType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary, Release release);
// Defines it in any case. A type that is known keeps its number.
void DefineType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary,
                Release release);

// That of a literal, by what it measures.
void SetLiteralType(SpecObjectRecord& object, const Magnitude& magnitude, int link,
                    SpecDictionary& dictionary, Release release);

// Adds "Identifier" and "OwnerName", which every object has below V5R17, and "CreationDate" below V5R14.
void AddStandardValues(SpecEntry& entry, Release release);

}  // namespace norvlumo
