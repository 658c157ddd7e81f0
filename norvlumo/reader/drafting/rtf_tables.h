// The frames and the skipped groups of annotation texts.
#pragma once

#include <string_view>
#include <utility>

namespace norvlumo {

inline constexpr std::pair<std::string_view, int> kRtfFrameKinds[] = {
    {"brdrs", 1},   {"dsbcir", 3},  {"dsbsci", 4},  {"dsbdia", 5},  {"dsbtri", 6},  {"dsbrfl", 7},
    {"dsblfl", 8},  {"dsblos", 9},  {"dsbobl", 10}, {"dsbell", 11}, {"dsbrob", 12}, {"dsblob", 13},
    {"dsbset", 15}, {"dsbfxs", 16}, {"dsbsmp", 18}, {"dsbsms", 19}, {"dsbpar", 21}};

// Words for paragraphs, sections and pages. They are known, but mean nothing to an annotation.
inline constexpr std::string_view kRtfLayoutWords[] = {
    "li",     "ri",      "fi",     "cols",    "pgnx",     "pgny",     "sbknone",  "sbkcol", "sbkeven",
    "sbkodd", "sbkpage", "pgndec", "pgnucrm", "pgnlcrm",  "pgnucltr", "pgnlcltr", "paperw", "paperh",
    "margl",  "margr",   "margt",  "margb",   "pgnstart", "facingp",  "landscape"};

// Words that hide the rest of their group.
inline constexpr std::string_view kRtfDestinations[] = {
    "author",  "buptim",   "colortbl", "comment", "creatim", "doccomm",  "footer",  "footerf", "footerl",
    "footerr", "footnote", "ftncn",    "ftnsep",  "ftnsepc", "header",   "headerf", "headerl", "headerr",
    "info",    "keywords", "operator", "pict",    "printim", "private1", "revtim",  "rxe",     "stylesheet",
    "subject", "tc",       "title",    "txe",     "xe",      "red",      "green",   "blue"};

}  // namespace norvlumo
