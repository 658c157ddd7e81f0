#include "norvlumo/records/document_identity.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <random>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/identifier_text.h"
#include "norvlumo/records/object_link.h"

namespace norvlumo {
namespace {

// No catalog counts its attributes' changes higher.
constexpr std::uint32_t kFirstChange = 27'000;

std::uint32_t Now() { return static_cast<std::uint32_t>(std::time(nullptr)); }

std::uint32_t RandomNumber() {
  static std::random_device device;
  return device();
}

// A computer without a clock battery starts in 1970, and records that hold a time of its first hour cannot be
// read.
std::uint32_t ReadableTime() {
  constexpr std::uint32_t kFirst = 0x1000'0000;  // in 1978
  return std::max(identitySource.time(), kFirst);
}

}  // namespace

IdentitySource identitySource{Now, RandomNumber};

std::string Identifier::Hex() const {
  std::string digits;
  digits.reserve(32);
  for (const std::uint32_t word : {machine, process, time, number}) {
    AppendHexNumber(digits, word, ByteOrder::kBig);
  }
  return digits;
}

std::string Identifier::StorageName() const {
  std::string name = ".";
  for (const std::uint32_t word : {machine, process, time, number}) {
    std::uint8_t bytes[sizeof word];
    StoreNumber(bytes, word, ByteOrder::kLittle);
    char digits[9];
    std::snprintf(digits, sizeof digits, "%x", LoadNumber<std::uint32_t>(bytes, ByteOrder::kBig));
    name += digits;
  }
  return name;
}

ContainerIdentifier::ContainerIdentifier(std::string_view hexDigits) : hex(hexDigits.substr(0, 32)) {
  hex.resize(32, '0');
  const std::vector<std::uint8_t> bytes = HexToBytes(hex);
  text = IdentifierText(std::span(bytes).first<16>());
}

// Machines have eight digits and processes four, so that the names of containers have one length.
DocumentIdentity::DocumentIdentity()
    : machine_(identitySource.random() | 0x1000'0000),
      process_(0x1000 + identitySource.random() % 0x3C00 * 4),
      madeAt_(ReadableTime()),
      savedAt_(madeAt_),
      change_(kFirstChange) {}

void DocumentIdentity::BeginSave() { savedAt_ = ReadableTime(); }

const ContainerIdentifier& DocumentIdentity::Of(const ContainerClass& container) const {
  ContainerIdentifier& identifier = containers_[&container];
  if (identifier.hex.empty()) {
    // One that is kept takes a number, too, so that the other containers have theirs again.
    const Identifier next{machine_, process_, madeAt_, ++number_};
    identifier = ContainerIdentifier(&container == keptContainer_ ? keptIdentifier_ : next.Hex());
  }
  return identifier;
}

std::string DocumentIdentity::LinkTo(const ContainerClass& container, int object) const {
  const std::uint32_t older = &container == keptContainer_ ? KeptDate(object) : 0;
  return ObjectLink(Of(container).hex, static_cast<std::uint32_t>(object), older != 0 ? older : madeAt_);
}

void DocumentIdentity::Keep(const ContainerClass& container, std::string_view hexDigits) {
  keptContainer_ = &container;
  keptIdentifier_ = hexDigits;
}

std::uint32_t DocumentIdentity::KeptDate(int object) const {
  const KeptObjects::Object* older = kept.Find(object);
  return older == nullptr ? 0 : older->date;
}

}  // namespace norvlumo
