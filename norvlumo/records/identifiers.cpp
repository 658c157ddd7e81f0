/*
 * Makes time stamps, object identifiers and random ids. Assign remembers by stream kind which
 * hours have a full identifier, and the number of such an hour links later short codes to it.
 */
#include "norvlumo/records/identifiers.h"

#include <algorithm>
#include <ctime>
#include <random>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {
namespace {

constexpr std::uint32_t kSecondsPerHour = 3600;
// A short identifier has three bits for the full one that it extends.
constexpr int kLastExtendable = 8;

}  // namespace

std::uint32_t CurrentTimeStamp() { return static_cast<std::uint32_t>(std::time(nullptr)); }

void ObjectIdentifiers::Assign(SpecObjectRecord& object, const ObjectIdentity& identity,
                               SequenceNumbers& sequence) {
  const std::uint32_t hour = identity.timeStamp / kSecondsPerHour;
  std::map<int, std::uint32_t>& hours = hours_[identity.streamKind];
  const auto known =
      std::find_if(hours.begin(), hours.end(), [&](const auto& entry) { return entry.second == hour; });
  if (known != hours.end() && known->first <= kLastExtendable) {
    // Seconds within the hour times a million reach at most 3,599,000,000, which still fits 32
    // bits.
    const std::uint32_t code = identity.timeStamp % kSecondsPerHour * 1'000'000 + SwapInt32(identity.code);
    object.objectId = EncodeInteger(static_cast<std::int32_t>(code));
    // Hours 1 to 8 become 0 to 7, which three bits hold.
    object.idFlag = static_cast<std::uint8_t>(known->first - 1);
    object.identifier.clear();
    return;
  }
  // An hour numbered above 8 is known but can't be extended: its objects all get full identifiers,
  // and it takes no second number.
  if (known == hours.end()) hours.emplace(sequence.Next(identity.streamKind), hour);
  object.SetFullIdentifier(identity.prefix);
  AppendHexNumber(object.identifier, identity.timeStamp, ByteOrder::kBig);
  AppendHexNumber(object.identifier, identity.code, ByteOrder::kBig);
}

}  // namespace norvlumo

std::string MakeRandomId() {
  constexpr char kDigits[] = "0123456789abcdef";
  static std::mt19937_64 generator{std::random_device{}()};
  std::string id(32, '0');
  // The top four bits of each draw choose a digit.
  for (char& digit : id) digit = kDigits[generator() >> 60];
  const std::uint32_t time = norvlumo::CurrentTimeStamp();
  // Digits 16 to 23 are overwritten with the time, highest digit first.
  for (int i = 0; i < 8; ++i) id[16 + i] = kDigits[time >> (28 - 4 * i) & 15];
  return id;
}
