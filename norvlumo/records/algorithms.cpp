#include "norvlumo/records/algorithms.h"

#include <string_view>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/release_tags.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

// Version 0: not named.
struct Algorithm {
  std::string_view identifier;
  ByRelease<std::uint32_t> version;
};
constexpr Algorithm kOfAll{"29422759F4CB1B4FBE76AF2C10DF9084", {{kR10, 0}, {kR14, 3}, {kR15, 4}}};
constexpr Algorithm kOfNewer{"E6D657EE0666D5119F1900D0B7512311", {{kR10, 0}, {kR18, 10}}};
constexpr Algorithm kOfEarlyAxisSystem{kOfNewer.identifier, {{kR10, 0}, {kR15, 8}, {kR18, 0}}};
constexpr Algorithm kOfAxisSystem{"15F4BEB8B60EF540884C9E60A7DF7A82",
                                  {{kR10, 0}, {kR18, 1}, {kR19, 3}, {kR23, 4}, {kR28, 5}}};
constexpr Algorithm kOfCell{"6C7F7ABA6ADED511804A001083FF913C", {{kR10, 2}, {kR14, 5}, {kR18, 6}, {kR29, 7}}};
constexpr std::string_view kModeller = "0B26E6DD5DE5D311A7870004AC5BFA4C";

}  // namespace

std::string AlgorithmConfiguration(ComputedFeature feature, Release release) {
  ByteBuffer configuration;
  configuration.Text("N");
  const auto add = [&](const Algorithm& algorithm) {
    const std::uint32_t version = algorithm.version[release];
    if (version != 0) configuration.Hex(algorithm.identifier).U32(version);
  };
  const bool isCell = feature == ComputedFeature::kCell;
  const bool isAxisSystem = feature == ComputedFeature::kAxisSystem;
  add(kOfAll);
  if (isCell && release < kR18) add(kOfCell);
  if (isAxisSystem) add(kOfEarlyAxisSystem);
  add(kOfNewer);
  configuration.Hex(kModeller).U32(kModellerLevel[release]);
  if (isCell && release >= kR18) add(kOfCell);
  if (isAxisSystem) add(kOfAxisSystem);
  return EncodeInteger(static_cast<std::int32_t>(configuration.Size())) + "81" +
         BytesToHex(configuration.Bytes()) + "FE";
}

}  // namespace norvlumo
