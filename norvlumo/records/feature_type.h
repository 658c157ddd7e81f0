// Types of spec objects. A feature catalog defines them: the first object of a type in a stream carries the
// definition, later ones the type's number in the stream.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "norvlumo/records/catalogs.h"
#include "norvlumo/records/spec_dictionary.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

struct FeatureType {
  std::string_view name;
  int link = 0;  // the document's to the catalog
  Catalog catalog = {};
  std::uint32_t index = 0;  // in the catalog
  std::string_view mark = kNoMark;
};

// The definition with the date that the type has in the catalog of that release, where it is known.
std::string DatedDefinition(std::string_view definition, Release release);
// V5R23 and later define a type not by its index in the catalog, but by its identifier. None for a type whose
// identifier no document tells.
std::optional<std::string> DefinitionByIdentifier(std::string_view definition, Release release);

// Gives an object its type, which it defines when it is the first of its type in the stream.
void SetType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary, Release release);
// Defines it in any case. A type that is known keeps its number.
void DefineType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary,
                Release release);

// The definition of a literal's type depends on what it measures.
void SetLiteralType(SpecObjectRecord& object, std::string_view name, int link, std::string_view definition,
                    SpecDictionary& dictionary, Release release);

// Adds "Identifier" and "OwnerName", which every object has below V5R17, and "CreationDate" below V5R14.
void AddStandardValues(SpecEntry& entry, Release release);

}  // namespace norvlumo
