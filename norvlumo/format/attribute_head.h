// What stands in front of an attribute's value: how often the attribute was changed, counted from the number
// of its catalog on, and how the value is stored, as the catalog has it. The form is hex text, of flags (20 a
// list, 04 and 10 an input, from which the object is made), a type (07 real, 12 text, 17 and 1A objects, 18 a
// link, 1C integer) and further flags (04 never set). From V5R17 on streams add C0 to the first flags.
#pragma once

#include <cstdint>
#include <string_view>

namespace norvlumo {

struct AttributeHead {
  std::uint32_t changes = 0;
  std::string_view form;  // a constant

  // An object is newer than what it is made from.
  constexpr bool IsInput() const {
    constexpr std::string_view kFlagsWith10 = "13579BDF";
    return form.size() >= 4 && kFlagsWith10.find(form[0]) != std::string_view::npos &&
           (form[1] == '4' || form[1] == '8') && (form.substr(2, 2) == "17" || form.substr(2, 2) == "1A");
  }
};

}  // namespace norvlumo
