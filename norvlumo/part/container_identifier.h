// Identifiers of the containers that a part makes for itself: 16 bytes of random digits and the time.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace norvlumo {

// The identifier of a container in the forms in which streams and the directory hold it.
struct ContainerIdentifier {
  std::string hex;   // 32 digits
  std::string text;  // the four words in lower-case hexadecimal, joined by "_"

  ContainerIdentifier() = default;
  explicit ContainerIdentifier(std::string_view hexDigits);
};

// The identifiers of one document: alike in their time, each with digits of its own.
struct PartIdentifiers {
  std::string document, product, spec, cgr;
};
PartIdentifiers MakePartIdentifiers(std::uint32_t timeStamp);

}  // namespace norvlumo
