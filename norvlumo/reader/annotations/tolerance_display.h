// How the drafting standard writes the tolerances of a dimension. The meaning of the values is the
// standard's.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"
#include "norvlumo/reader/core/container/data_block.h"

class NORVLUMO_API CKvTolDisplayInfo : public CKvObject {
public:
  enum Type : std::int32_t { kSimple = 1, kCombination = 2 };
  explicit CKvTolDisplayInfo(const DataBlockEntry& entry) : entry_(entry) {}

  CKv_ERROR GetType(std::int32_t& type) const { return type = entry_.kind, CKV_DONE; }
  CKv_ERROR GetName(std::string& name) const { return name = entry_.name, CKV_DONE; }

protected:
  std::int32_t Flag(std::size_t i) const { return static_cast<std::int8_t>(entry_.flags[i]); }
  std::int32_t Index(std::size_t i) const { return static_cast<std::int32_t>(entry_.indexes[i]); }

  const DataBlockEntry& entry_;
};

class NORVLUMO_API CKvSimpleTolInfo final : public CKvTolDisplayInfo {
public:
  struct Values {
    std::array<std::int32_t, 4> flags{};
    std::array<double, 8> reals{};  // the stored ones 4, 3, 2, 1, 6, 5, 8 and 7
    std::array<std::int32_t, 5> integers{};
    std::array<std::int32_t, 4> codes{};
  };
  using CKvTolDisplayInfo::CKvTolDisplayInfo;

  CKv_ERROR GetSimpleValues(Values& values) const {
    const auto byte = [&](std::size_t i) -> std::int32_t {
      return static_cast<std::int8_t>(entry_.bytes[i]);
    };
    const auto choice = [](std::int32_t stored, std::int32_t first) {
      return stored == first ? 1 : stored == ' ' ? -1 : 2;
    };
    const auto& reals = entry_.reals;
    values = {
        {Flag(0), Flag(1), Flag(2), Flag(3)},
        {reals[3], reals[2], reals[1], reals[0], reals[5], reals[4], reals[7], reals[6]},
        {Index(0), Index(1), Index(2), Index(3), Index(4)},
        {byte(2) == 1 ? 0 : choice(byte(3), 2), choice(byte(1), 1), byte(0), byte(4) == 0 ? 1 : byte(4)}};
    return CKV_DONE;
  }
};

class NORVLUMO_API CKvComboTolInfo final : public CKvTolDisplayInfo {
public:
  struct Values {
    std::array<std::int32_t, 2> flags{};     // the stored ones 2 and 1
    std::array<std::int32_t, 3> integers{};  // 1, 3 and 2
    std::array<double, 3> reals{};
  };
  using CKvTolDisplayInfo::CKvTolDisplayInfo;

  CKv_ERROR GetComboValues(Values& values) const {
    values = {{Flag(1), Flag(0)},
              {Index(0), Index(2), Index(1)},
              {entry_.reals[0], entry_.reals[1], entry_.reals[2]}};
    return CKV_DONE;
  }
};
