// What stands in front of an attribute's value: how often the attribute was changed, counted from the number
// of its catalog on, and how the value is stored, as the catalog has it. That form has two or three bytes:
//   flags  |  type  |  further flags, where there are any
// Tables say what they mean: {0, kInput | kReal} are the bytes C4 07.
#pragma once

#include <cstdint>

namespace norvlumo {

class AttributeForm {
public:
  constexpr AttributeForm() = default;
  constexpr explicit AttributeForm(std::uint32_t flags, std::uint32_t type = 0,
                                   std::uint32_t furtherFlags = 0)
      : bits_(flags | type << 8 | furtherFlags << 16) {}

  constexpr std::uint8_t Flags() const { return static_cast<std::uint8_t>(bits_); }
  constexpr std::uint8_t Type() const { return static_cast<std::uint8_t>(bits_ >> 8); }
  constexpr std::uint8_t FurtherFlags() const { return static_cast<std::uint8_t>(bits_ >> 16); }
  constexpr bool Has(AttributeForm flags) const { return (bits_ & flags.bits_) == flags.bits_; }

  constexpr bool operator==(const AttributeForm&) const = default;
  friend constexpr AttributeForm operator|(AttributeForm a, AttributeForm b) {
    AttributeForm both;
    both.bits_ = a.bits_ | b.bits_;
    return both;
  }

private:
  std::uint32_t bits_ = 0;
};

// Sources outside this namespace take all names at once: using namespace norvlumo::attribute_forms.
inline namespace attribute_forms {

// ---- Flags. Without one an attribute is a single value, neither input nor output, and public ----

inline constexpr AttributeForm kPrivate{0x01}, kMandatory{0x02}, kInput{0x04}, kOutput{0x08}, kList{0x20};
// The input from which the object is made, and the output that is made from it.
inline constexpr AttributeForm kSource{0x14}, kResult{0x18};
// All have C0 from V5R17 on, and most before. This says that a form lacks it up to V5R16.
inline constexpr AttributeForm kWithoutC0{0, 0, 0x100};

// ---- Types ----

inline constexpr AttributeForm kReal{0, 0x07}, kBoolean{0, 0x08}, kByte{0, 0x0A}, kString{0, 0x12},
    kInteger{0, 0x1C};
inline constexpr AttributeForm kReference{0, 0x17}, kComponent{0, 0x1A};  // objects of the same container
inline constexpr AttributeForm kLink{0, 0x18};                            // to another container or document
inline constexpr AttributeForm kObjectOrText{0, 0x0B}, kPath{0, 0x1D};
// Of the values of literals.
inline constexpr AttributeForm kTruth{0, 0x11}, kMeasure{0, 0x15};

// ---- Further flags ----

inline constexpr AttributeForm kRestricted{0, 0, 0x01};  // what the value may be follows it
inline constexpr AttributeForm kSpelled{0, 0, 0x02};     // a text stands in place of the value
inline constexpr AttributeForm kUnset{0, 0, 0x04};       // the value of the catalog was never changed
inline constexpr AttributeForm kSecondName{0, 0, 0x10};  // the value has one more name
inline constexpr AttributeForm kFlag08{0, 0, 0x08}, kFlag20{0, 0, 0x20}, kFlag40{0, 0, 0x40};

}  // namespace attribute_forms

struct AttributeHead {
  std::uint32_t changes = 0;
  AttributeForm form;

  // An object is newer than what it is made from.
  constexpr bool IsMadeFrom() const {
    return (form.Has(kSource) || form.Has(kResult)) &&
           (form.Type() == kReference.Type() || form.Type() == kComponent.Type());
  }
};

}  // namespace norvlumo
