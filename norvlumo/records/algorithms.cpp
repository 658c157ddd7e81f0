#include "norvlumo/records/algorithms.h"

#include <algorithm>
#include <string_view>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/release_tags.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

constexpr int kNotNamed = -1;
struct Algorithm {
  std::string_view identifier;
  ByRelease<int> version;
};
constexpr Algorithm kOfAll{"29422759F4CB1B4FBE76AF2C10DF9084", {{kR10, kNotNamed}, {kR14, 3}, {kR15, 4}}};
constexpr Algorithm kOfNewer{"E6D657EE0666D5119F1900D0B7512311", {{kR10, kNotNamed}, {kR18, 10}}};
constexpr Algorithm kOfEarlyAxisSystem{kOfNewer.identifier,
                                       {{kR10, kNotNamed}, {kR15, 8}, {kR18, kNotNamed}}};
constexpr Algorithm kOfAxisSystem{"15F4BEB8B60EF540884C9E60A7DF7A82",
                                  {{kR10, kNotNamed}, {kR18, 1}, {kR19, 3}, {kR23, 4}, {kR28, 5}}};
constexpr Algorithm kOfCell{"6C7F7ABA6ADED511804A001083FF913C",
                            {{kR10, 1}, {kR11, 2}, {kR13, 4}, {kR14, 5}, {kR18, 6}, {kR29, 7}}};
constexpr Algorithm kOfSketch[] = {
    {"8872885C4BEF024D8F9D8D130155D585",
     {{kR10, kNotNamed}, {kR21, 12}, {kR23, 62}, {kR26, 741}, {kR28, 762}, {kR29, 797}, {kR31, 807}}},
    {"60D6DA5CFCC2A144A4C338E2C5212FAD", {{kR10, kNotNamed}, {kR26, 1}, {kR28, 0}, {kR29, 4}, {kR30, 0}}},
    {"639D37DEBB9FA64EBE14BAF7508834C0",
     {{kR10, kNotNamed}, {kR26, 741}, {kR28, 762}, {kR29, 797}, {kR31, 807}}}};
constexpr std::string_view kModeller = "0B26E6DD5DE5D311A7870004AC5BFA4C";

}  // namespace

std::string AlgorithmConfiguration(ComputedFeature feature, Release release) {
  ByteBuffer configuration;
  configuration.Text("N");
  const auto add = [&](const Algorithm& algorithm) {
    const int version = algorithm.version[release];
    if (version != kNotNamed) configuration.Hex(algorithm.identifier).I32(version);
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
  if (feature == ComputedFeature::kSketch) std::ranges::for_each(kOfSketch, add);
  return EncodeInteger(static_cast<std::int32_t>(configuration.Size())) + "81" +
         BytesToHex(configuration.Bytes()) + "FE";
}

}  // namespace norvlumo
