// A knowledge parameter of a part or product: an integer, a real, a text, a boolean, or a real with a
// magnitude. It lives no longer than its document.
//
// Queries give CKV_DONE when they are answered, be it with an empty answer, and CKV_NOTHING when they cannot
// be, as on a parameter without an object.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/platform/windows_macros.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/parameters/parameter_owner.h"

// From kFirstMagnitude to 417 the code of a magnitude. The writer has other codes: see ToWriter.
namespace KvParameterType {
inline constexpr std::int32_t kNone = -1;
inline constexpr std::int32_t kInteger = 0;
inline constexpr std::int32_t kReal = 1;  // also a magnitude that is not known
inline constexpr std::int32_t kString = 2;
inline constexpr std::int32_t kBoolean = 3;
inline constexpr std::int32_t kFirstMagnitude = 4;
inline constexpr std::int32_t kLength = 4;
inline constexpr std::int32_t kAngle = 5;

// The code under which KvWParameter takes a type: KvW_LENGTH for kLength. Most have the same; kNone stays.
constexpr std::int32_t ToWriter(std::int32_t type) {
  constexpr std::array<std::int32_t, 12> kFirstCodes{0, 1, 3, 2, 5, 6, 7, 4, 8, 10, 9, 11};
  const auto place = static_cast<std::size_t>(type);
  return place < kFirstCodes.size() ? kFirstCodes[place] : type;
}
}  // namespace KvParameterType

// Integers, also for a boolean: 1 true, 0 false, -1 neither. Reals as they are stored: lengths in
// millimetres, angles in degrees, but areas, volumes, masses and densities in SI units. Texts belong to the
// document, and are null where they are empty.
using KvParameterValues =
    std::variant<std::monostate, std::vector<std::int32_t>, std::vector<double>, std::vector<const char*>>;

struct KvParameterInfo {
  std::string comment;
  std::vector<std::string> linkNames;  // as many as paths, or none
  std::vector<std::string> linkPaths;  // where the files were found, else as they are stored
};

struct KvParameterRange {
  bool hasRange = false;           // it has a lower or an upper bound, or both
  std::array<double, 2> bounds{};  // lower and upper
  std::array<bool, 2> flags{};     // which of them it has
};

class NORVLUMO_API CKvParameter : public CKvObject {
public:
  CKvParameter(const CKvSpecObject* literal, ParameterOwner owner)
      : object_(literal), owner_(std::move(owner)) {}

  const CKvSpecObject* GetObject() const { return object_; }

  // The name that it was made with, such as "Length.3", whatever the user has called it since.
  CKv_ERROR GetName(std::string& name) const;
  // Whether the user has.
  CKv_ERROR HasName(bool& hasName) const;
  // A KvParameterType.
  CKv_ERROR GetType(std::int32_t& type) const;
  // One value; the output stays when there is none. A text and a boolean that is neither are handed out with
  // CKV_NOTHING.
  CKv_ERROR GetValue(KvParameterValues& value) const;
  // The values that it may take. Those of a boolean, and those of the wrong kind, are only counted.
  CKv_ERROR GetListOfValues(std::int32_t& count, KvParameterValues& values) const;
  CKv_ERROR GetRange(KvParameterRange& range) const;
  CKv_ERROR GetUserInfo(KvParameterInfo& info) const;
  // Two marks of its state, whose meaning is not known. CKV_DONE only when the mark is set.
  CKv_ERROR HasFlag4(bool& flag) const;
  CKv_ERROR HasFlag8(bool& flag) const;

protected:
  // The display name of its stored name or of its magnitude.
  std::string GetDisplayName(bool byMagnitude) const;
  bool IsNamedByResource() const;

  const CKvSpecObject* object_;
  ParameterOwner owner_;
};

// A parameter that the author of the document has made, in a parameter set or on a feature. The steps of its
// names are parted by backslashes. They give CKV_OBJECT_MISSING in a part whose features are not loaded.
class NORVLUMO_API CKvUserParameter : public CKvParameter {
public:
  enum Kind : std::uint32_t { kOfSet = 0, kOfFeature = 1 };

  CKvUserParameter(const CKvSpecObject* literal, ParameterOwner owner, Kind kind = kOfSet)
      : CKvParameter(literal, std::move(owner)), kind_(kind) {}

  // The name that the user gave it, alone. Without one: the part number, its features or sets, its name.
  CKv_ERROR GetFullName(std::string& name) const;
  // Its sets, of which the outermost is left out unless one is that of external parameters, and its name.
  CKv_ERROR GetAliasName(std::string& name) const;
  // The value, then those that it may take. The outputs stay when it has no value. A real whose list holds no
  // reals gives the length of the list and no values.
  CKv_ERROR GetValueAndListOfValues(std::int32_t& count, KvParameterValues& values) const;

private:
  CKv_ERROR CheckOwner() const;
  std::string GetOwnName(bool byMagnitude) const;
  std::string InItsSets(std::string name) const;
  CKv_ERROR GetFeaturePathName(std::string& name) const;

  Kind kind_;
};
