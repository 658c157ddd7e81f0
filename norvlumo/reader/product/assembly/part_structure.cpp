/*
 * Opens a part's file in the constructor, reads its tables and property streams, then parses the
 * first product container with data; the root stays null if the file does not open or nothing is
 * parsed.
 */
#include "norvlumo/reader/product/assembly/part_structure.h"

#include <algorithm>

#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/container/container_streams.h"

namespace norvlumo::assembly {

PartStructure::PartStructure(const char* path) {
  ReaderCall::LetThrow([&] {
    const auto keptOpen = OpenContainerFile(path, {}, record_);
    if (!keptOpen || ReadDocumentTables(record_) != OpenResult::kOpened) return;
    record_.options.loadFeatures = 1;
    ReadDocumentPropertyStreams(record_, *this);
    // Early parts have no product container.
    for (const std::string_view name : {"CATProdCont", "CATPrtCont"}) {
      const auto container = std::ranges::find(record_.containers, name, &ContainerEntry::name);
      if (container == record_.containers.end()) continue;
      const auto bytes = ReadContainerData(*container, record_);
      // An empty or unreadable container gives way to the next name, but one with data ends the
      // search even if it fails to parse.
      if (!bytes || bytes->empty()) continue;
      if (ParseContainer(name, *bytes, block_, *this) == CKvSpecBlock::ParseResult::kParsed) {
        root_ = CKvSpecBlock::GetProductRoot(&block_);
      }
      return;
    }
  });
}

}  // namespace norvlumo::assembly
