// The containers of a document as two of its streams list them. "Data" has an entry for every container, with
// its classes and identifier; "Indexe" tells where each entry stands and which containers belong to it. Both
// count in words of eight bytes, from 1. Least significant byte first:
//
//   entry of "Indexe"
//     u16 length in words  u16 191  u16 type  6 zero bytes  u32 E7000200
//     u16 number  u16 256  u32 word in "Data"  u32 word of the previous, u32 of the next in its ring
//     u16 count of links  u16 0 for the outermost  u32 0  links: u32 word and a tag in the highest byte
//   entry of "Data"
//     u32 its word in "Indexe"  u32 length in words  u16 1  u16 count of items  u32 place in its container
//     items: u16 place  u16 type  u32 length in words  content
//       108    u32 number of containers in it  u32 0
//       8321   its class and the one that it derives from
//       247    its identifier
//       8384   "V5USERID" and its class once more, from V5R15 on in the outermost container
//       16380  the spec stream of a product or material document
//
// Annotations bring older drafting elements and their standard, which hang in a ring on their container.
#pragma once

#include <cstdint>
#include <vector>

class CCatiaV5File;

namespace norvlumo {

struct ContainerTable {
  std::vector<std::uint8_t> index;
  std::uint32_t indexWords;

  // Products and material documents keep their spec stream inside "Data", in the entry of its container.
  std::vector<std::uint8_t> dataBeforeStream;
  std::vector<std::uint8_t> dataAfterStream;
  std::uint32_t dataWords;  // with the spec stream
};

ContainerTable MakeContainerTable(const CCatiaV5File& document);

}  // namespace norvlumo
