/*
 * Writes the stream of document properties and reads it back with CKvDocProp, to check which links
 * it lists and in what order. The fixture's Write does the round trip and keeps the bytes as
 * hexadecimal text, because some details, such as the end of a link, are compared there and not
 * through the reader. Links and content have to be in place before that call. The last test needs
 * no file and checks the limits on lengths in Compose.
 */
#include "norvlumo/containers/properties/document_property.h"

#include <gmock/gmock.h>

#include "norvlumo/containers/document_locator.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/named_view.h"
#include "norvlumo/reader/core/container/doc_prop.h"
#include "norvlumo/records/errors.h"
#include "tests/containers/part_file.h"
#include "tests/containers/product_file.h"

namespace norvlumo::testing {
namespace {

using ::testing::HasSubstr;

// The end of a link: how often the document uses it.
std::string End(std::uint32_t uses, std::uint16_t products) {
  std::string text = "9F2200000000220000000023";
  AppendHexNumber(text, uses);
  text += "21";
  AppendHexNumber(text, products);
  return text + "2100009F";
}

class DocumentPropertyTest : public ::testing::Test {
protected:
  // What a reader finds in the stream that the property writes.
  CKvDocProp Write(CCatDocProperty& property, CCatiaV5File& document) {
    const std::uint32_t size = property.Write(document);
    // The output must be closed before the file is read, or bytes could still be waiting in a
    // buffer.
    EXPECT_TRUE(document.output.Close());
    const std::string file = ReadWholeFile(document.path);
    EXPECT_EQ(file.size(), size);
    hex = BytesToHex(file);
    return CKvDocProp(std::vector<std::uint8_t>(file.begin(), file.end()), CKvDocProp::Mode::kProperties);
  }

  std::string hex;
};

TEST_F(DocumentPropertyTest, OfAPartListsItsCatalogs) {
  for (const Release release : {kR16, kR17}) {
    PartFile file(release);
    // Creating a view is what brings the catalog of cameras into the list, so it has to come
    // before the write.
    CNamedView(file.part).Create({});
    CCatDocProperty property("C:\\parts\\Wheel.CATPart");
    const CKvDocProp links = Write(property, file.part);
    EXPECT_EQ(CKvDocProp::GetRecordCount(&links), 13);
    // Link 0 is the document itself, under the name given to the property; the catalogs follow.
    EXPECT_STREQ(CKvDocProp::GetLinkName(&links, 0), "C:\\parts\\Wheel.CATPart");
    EXPECT_STREQ(CKvDocProp::GetLinkName(&links, 1), "Literals.feat");
    EXPECT_STREQ(CKvDocProp::GetLinkName(&links, 10), "MaterialExt.feat");
    EXPECT_STREQ(CKvDocProp::GetLinkName(&links, file.part.cameraCatalogLink), "CATCamCatalog.feat");
    // The end of the list belongs to the last link, whoever added it; numbers follow.
    EXPECT_THAT(hex, HasSubstr(End(2, 0) + (release < kR17 ? "2201000000" : "2401000000")));
  }
}

TEST_F(DocumentPropertyTest, OfAProductListsItsComponents) {
  ProductFile file(kR15);
  file.product.content.sections = true;
  CCatDocProperty property("car.CATProduct");
  const std::string identifier(32, '5');
  EXPECT_EQ(property.AddLink("wheel.catpart", identifier), 1);
  // Adding the same name and identifier again gives the place of the first link and makes no
  // second one.
  EXPECT_EQ(property.AddLink("wheel.catpart", identifier), 1);
  EXPECT_EQ(property.AddLink("seat.CATPART", std::string(32, 'F')), 2);
  ASSERT_NE(property.FindLinkIdentifier("wheel.catpart"), nullptr);
  EXPECT_EQ(*property.FindLinkIdentifier("wheel.catpart"), identifier);
  EXPECT_EQ(property.FindLinkIdentifier("other"), nullptr);

  const CKvDocProp links = Write(property, file.product);
  EXPECT_EQ(CKvDocProp::GetRecordCount(&links), 10);
  // The places from AddLink count components alone. In the stream other links come first, so
  // components 1 and 2 are links 6 and 7.
  EXPECT_STREQ(CKvDocProp::GetLinkName(&links, 6), "wheel.catpart");
  ASSERT_NE(CKvDocProp::GetLinkIdentifier(&links, 6), nullptr);
  // The identifier is stored with the byte 03 in front, 17 bytes in all.
  EXPECT_EQ(BytesToHex(*CKvDocProp::GetLinkIdentifier(&links, 6)), "03" + identifier);
  EXPECT_STREQ(CKvDocProp::GetLinkName(&links, 7), "seat.CATPART");
  // An identifier of nothing but F counts as none, and the reader returns null for it.
  EXPECT_EQ(CKvDocProp::GetLinkIdentifier(&links, 7), nullptr);
  EXPECT_STREQ(CKvDocProp::GetLinkName(&links, 9), "CATSiMuStUpDocument.feat");
  EXPECT_THAT(hex, HasSubstr(End(4 + 3 * 2, 1)));
  EXPECT_THAT(hex, HasSubstr(End(3 * 2, 2)));
  // The extension in its own spelling, and in small letters without an identifier.
  EXPECT_THAT(hex, HasSubstr(EncodeCharArray(BytesToHex("CATPart\x0D"))));
  // This is the type of seat.CATPART; the link's name keeps its capitals, as the reader showed
  // above.
  EXPECT_THAT(hex, HasSubstr(EncodeCharArray(BytesToHex("catpart\x0C"))));
}

TEST(DocumentLocator, RefusesNamesThatTheFormatCannotHold) {
  // Longer than 65'535, the most that a length of two bytes can tell. The 256 characters below are
  // one more than a single byte can tell. It must outlive both calls, which take views of it.
  const std::string longName(70000, 'a');
  EXPECT_THROW(Compose(DocumentLocator{.name = longName}), FormatLimitError);
  EXPECT_THROW(Compose(DocumentLocator{.name = "a", .type = std::string_view(longName).substr(0, 256)}),
               FormatLimitError);
}

}  // namespace
}  // namespace norvlumo::testing
