/*
 * Pins down the bytes of a document locator and the numbering of a document's links. Links of
 * different kinds share one row of numbers starting at 1, and asking again for a known link
 * returns its old number.
 */
#include "norvlumo/records/document_links.h"

#include <gmock/gmock.h>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/errors.h"

namespace norvlumo::testing {
namespace {

TEST(DocumentLocator, NamesADocumentByIdentifierAndPath) {
  const DocumentLocator locator{
      .name = "C:\\m.CATMa", .identifier = "000102030405060708090A0B0C0D0E0F", .type = "CATMaterial"};
  // Lengths stand before the texts: 0B for the 11 characters of the type, and 0A00, two bytes with
  // the low one first, for the 10 of the name. The literals are split because a hex escape would
  // otherwise swallow the C, D or F that follows it.
  EXPECT_EQ(BytesToHex(Compose(locator)), "1103000102030405060708090A0B0C0D0E0F00000000" +
                                              BytesToHex("\x05"
                                                         "CATIA") +
                                              "26000000" +
                                              BytesToHex("\x05"
                                                         "DocId") +
                                              "1E0001" +
                                              BytesToHex("\x04"
                                                         "File\x0B"
                                                         "CATMaterial") +
                                              "0A00" + BytesToHex("C:\\m.CATMa"));
}

TEST(DocumentLocator, RefusesNamesThatTheFormatCannotHold) {
  // A two-byte length ends at 65535 and a one-byte length at 255, so 70000 and 256 are too long.
  const std::string longName(70000, 'a');
  EXPECT_THROW(Compose({.name = longName}), FormatLimitError);
  EXPECT_THROW(Compose({.name = "a", .type = std::string_view(longName).substr(0, 256)}), FormatLimitError);
}

TEST(DocumentLinks, ADocumentHasOneByNameAndOneByIdentifier) {
  DocumentLinks links;
  EXPECT_EQ(links.ByName(catalogs::kSketchElements), 1);
  EXPECT_EQ(links.ByIdentifier(catalogs::kSketchElements), 2);
  EXPECT_EQ(links.ByName(catalogs::kSketchElements), 1);
  EXPECT_EQ(links.ReferTo(HyperlinkLocator("a.pdf")), 3);
  EXPECT_EQ(links.ReferTo(HyperlinkLocator("a.pdf")), 3);
  // Index 2 holds link number 3, which was referred to twice.
  EXPECT_EQ(links.All().at(2).references, 2U);
  EXPECT_EQ(links.All().at(1).references, 0U) << "the stream counts its types";
}

TEST(DocumentLinks, NoManagerListsTheLiteralsFromV5R25On) {
  SpecStream stream;
  for (const auto& [release, count] : {std::pair{kR24, 2U}, {kR25, 1U}}) {
    DocumentLinks links;
    EXPECT_EQ(links.List(stream, {catalogs::kLiterals, catalogs::kCameras}, release).size(), count);
    // The stream is shared by both rounds, so a list that was added to instead of replaced would
    // hold three catalogs after the second.
    EXPECT_EQ(stream.listedCatalogs.size(), count) << "those of before are forgotten";
  }
}

}  // namespace
}  // namespace norvlumo::testing
