// The values of attributes as hex text, each with the FE that ends it.
#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>

#include "norvlumo/format/release.h"
#include "norvlumo/records/spec_dictionary.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

std::string IntegerValue(int value);
std::string RealValue(double value);
// An empty list is no value.
std::string IntegersValue(std::span<const int> values);
std::string RealsValue(std::span<const double> values);
// That of a list of as many texts, which are still to be put before its end.
std::string TextsValue(std::size_t count);
// Other files, such as catalogs, by the numbers of the document's links to them.
std::string FileLinkValue(int link);
std::string FileLinksValue(std::span<const int> links, Release release);

// ---- Pieces of values, without an end ----

std::string FileLink(int link);
// A text as it stands in a stream of the older form, with its length.
std::string SpellOut(std::string_view text);
// A text among the values of an attribute: spelled out in the older form, else by its number.
std::string EncodeTextValue(SpecAttributeRecord& attribute, std::string_view text, Release release,
                            NameTable& names);

}  // namespace norvlumo
