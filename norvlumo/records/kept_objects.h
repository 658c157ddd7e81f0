// What a document that is written anew keeps of the older one, so that the links of others hold: the numbers
// of the objects in its product structure, and when they were made.
//
// An object is known by the one that holds it, by the attribute that lists it there, and by its name among
// the others in that list.
#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace norvlumo {

struct ObjectPlace {
  int owner = 0;               // its number; 0 for one that the older document did not have
  std::string_view attribute;  // a constant
  std::string name = {};       // may be empty where an attribute lists one object

  auto operator<=>(const ObjectPlace&) const = default;
};

// In "_Component" the instances of a reference have names. What an instance lists there has none, and is
// known by the object that it stands for: in the document with that identifier or, without one, in its own.
inline constexpr std::string_view kStandIns = "_Component of an instance";
std::string NameOfStandIn(std::string_view document, std::uint32_t object);
// The object that an instance is made from, in its own document.
inline constexpr std::string_view kReferencePlace = "reference";

class KeptObjects {
public:
  // Whoever tells a higher one is damaged.
  static constexpr std::uint32_t kHighestNumber = 4'000'000;

  struct Object {
    std::uint32_t date = 0;
    std::string name = {};
    int instanceNumber = 0;  // among the objects of that name
    bool isKept = false;
  };

  // ---- The older document ----

  void Add(std::uint32_t number, Object object);
  // Of several objects in one place, the first stands first.
  void AddPlace(ObjectPlace place, std::uint32_t number);
  // That it ever gave to an object.
  void SetHighest(std::uint32_t number) { highest_ = number; }

  // ---- The new one ----

  // One whose number does not depend on its place.
  void Keep(int number);
  // The number that the object in that place had. 0 for a new one, and for one that is kept already.
  int Keep(const ObjectPlace& place);
  // Null for an object that is not kept.
  const Object* Find(int number) const;
  // New objects have higher ones.
  std::uint32_t GetHighest() const { return highest_; }
  bool HasPlaces() const { return !places_.empty(); }

private:
  std::map<std::uint32_t, Object> objects_;
  std::multimap<ObjectPlace, std::uint32_t> places_;
  std::uint32_t highest_ = 0;
};

}  // namespace norvlumo
