// How one document refers to another: by file name, and by identifier where it has one. Links stand in the
// stream "CATDocumentProperty"; what adds a link of its own to a document hands it over as hex text.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace norvlumo {

struct DocumentLocator {
  std::string_view name = {};        // none for a document that cannot be loaded
  std::string_view identifier = {};  // 32 hex digits, or none
  std::string_view type = "feat";    // the file's extension
};

// What a note links to: a file or an address that is not loaded.
inline DocumentLocator HyperlinkLocator(std::string_view address) {
  return {.name = address, .type = "CATUnloadable"};
}

// Throws FormatLimitError for names of more than 65535 and types of more than 255 bytes.
std::vector<std::uint8_t> Compose(const DocumentLocator& locator);

enum class LinkType : std::uint32_t { kCatalog = 2, kDocument = 10 };

// The hex text that appends a link to those of a part. It begins with the end of the link before it, whose
// number of uses it tells, and leaves its own end to the next one.
std::string PartLinkText(const DocumentLocator& locator, std::uint32_t usesOfLinkBefore,
                         LinkType type = LinkType::kCatalog);
// The same for a product, whose links are whole.
std::string ProductLinkText(const DocumentLocator& locator, std::uint32_t uses, LinkType type);

}  // namespace norvlumo
