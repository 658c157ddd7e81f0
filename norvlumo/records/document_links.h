// The documents that a document refers to: feature catalogs, components, its material document, images. They
// stand in its stream "CATDocumentProperty", and records name them by their numbers.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "norvlumo/format/catalogs.h"
#include "norvlumo/records/spec_stream.h"

namespace norvlumo {

// How one document refers to another: by file name, and by identifier where it has one.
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

struct DocumentLink {
  std::vector<std::uint8_t> locator;
  std::uint32_t references = 0;  // of records, but for those of types, which spec streams count
  std::uint32_t products = 0;    // product objects that lead there
};

class DocumentLinks {
public:
  // Gives the number of a link, counted from 1. A new one takes the next; it reaches the file when something
  // refers to it.
  int To(const DocumentLocator& document);
  int ByName(Catalog catalog) {
    const CatalogFile& file = kCatalogFiles[catalog];
    return To({file.name, {}, file.Extension()});
  }
  int ByIdentifier(Catalog catalog) {
    const CatalogFile& file = kCatalogFiles[catalog];
    return To({file.name, file.identifier, file.Extension()});
  }

  // Counts a record's reference to a link, and gives its number.
  int Refer(int link);
  // One that held until its record changed.
  void Unrefer(int link) { --links_.at(static_cast<std::size_t>(link) - 1).references; }
  int ReferTo(const DocumentLocator& document) { return Refer(To(document)); }
  void CountProduct(int link) { ++links_.at(static_cast<std::size_t>(link) - 1).products; }

  // Links the catalogs that a stream's manager lists, and notes it. Some are listed up to V5R24 alone.
  std::vector<int> List(SpecStream& stream, const std::vector<Catalog>& catalogs, Release ofDocument);

  // By their numbers less 1.
  const std::vector<DocumentLink>& All() const { return links_; }

private:
  struct ByText {
    using is_transparent = void;
    using Views = std::tuple<std::string_view, std::string_view, std::string_view>;
    bool operator()(const Views& a, const Views& b) const { return a < b; }
  };

  std::vector<DocumentLink> links_;
  // By identifier, type and name.
  std::map<std::tuple<std::string, std::string, std::string>, int, ByText> numbers_;
};

}  // namespace norvlumo
