// The choices of a random host. They follow from the seed and the place where they are made, and from nothing
// else: when the host leaves something out, it says all the rest as before.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "norvlumo/api/values/geometry.h"
#include "tests/memory/story.h"

namespace norvlumo::memory {

class Choices {
public:
  Choices(std::uint64_t seed, StoryTeller& story, std::string place = "")
      : story_(&story), seed_(seed), place_(std::move(place)), state_(seed) {
    for (const char c : place_) state_ = Mix(state_ ^ static_cast<unsigned char>(c));
  }

  int Number(int from, int to) {
    return from + static_cast<int>(Next() % (static_cast<std::uint64_t>(to) - from + 1));
  }
  bool Once(int inSoMany) { return Number(1, inSoMany) == 1; }
  // A multiple of 1/8, which every precision holds.
  double Real(int from, int to) { return Number(8 * from, 8 * to) / 8.0; }
  template <typename Item, std::size_t count>
  const Item& Of(const Item (&items)[count]) {
    return items[Next() % count];
  }
  template <typename Item>
  const Item& Of(const std::vector<Item>& items) {
    return items[Next() % items.size()];
  }
  KvWColor Color() {
    static constexpr KvWColor kSpecial[] = {{0, 0, 0}, {255, 255, 255}, {210, 210, 255}, {255, 0, 255}};
    return Once(6) ? Of(kSpecial) : KvWColor{Number(0, 255), Number(0, 255), Number(0, 255)};
  }
  // A text as users type it.
  std::string Word() {
    static constexpr const char* kWords[] = {"Name", "Körper", "Größe ß", "Кран", "名前", "\xF0\x9F\x98\x80",
                                             "a b",  " lead",  "trail ",  "x.1",  "a/b",  "a\\b",
                                             "a:b",  "<&>\"'", "%s%d",    "`x`",  "!",    "_",
                                             "0",    "[1]",    "a{b}"};
    return Of(kWords) + std::to_string(Number(0, 999));
  }

  // One of the things that the host has made; null when there is none. It depends on their ids, not on their
  // number: another one may be missing.
  template <typename Things>
  auto* Among(Things& things) {
    const std::uint64_t draw = Next();
    const auto weight = [&](const auto& thing) { return Mix(draw ^ static_cast<std::uint64_t>(thing.id)); };
    decltype(&*std::begin(things)) best = nullptr;
    for (auto& thing : things) {
      if (best == nullptr || weight(thing) > weight(*best)) best = &thing;
    }
    return best;
  }

  // What a host may say, and leave out: once in so many times it makes it, with choices of its own.
  template <typename Make>
  auto Perhaps(std::string_view name, int onceIn, Make make) {
    Choices part(seed_, *story_, place_.empty() ? std::string(name) : place_ + '.' + std::string(name));
    using Made = std::invoke_result_t<Make, Choices&>;
    const bool says = part.Once(onceIn) && story_->Says(part.place_);
    if constexpr (std::is_void_v<Made>) {
      if (says) make(part);
    } else {
      return says ? std::optional<Made>(make(part)) : std::nullopt;
    }
  }

private:
  static std::uint64_t Mix(std::uint64_t x) {  // SplitMix64
    x += 0x9E3779B97F4A7C15;
    x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9;
    x = (x ^ x >> 27) * 0x94D049BB133111EB;
    return x ^ x >> 31;
  }
  std::uint64_t Next() { return state_ = Mix(state_); }

  StoryTeller* story_;
  std::uint64_t seed_;
  std::string place_;
  std::uint64_t state_;
};

}  // namespace norvlumo::memory
