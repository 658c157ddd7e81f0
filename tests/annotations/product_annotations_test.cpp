// Annotated products. Their structure is that of a part.
#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "tests/annotations/annotated_file.h"
#include "tests/containers/product_file.h"
#include "tests/part/part_fixture.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

// Takes the annotation by value, so that a temporary can be passed although SetAnnotation wants an
// address. Products and parts both fit as the document.
template <typename Document, typename Kind>
int Give(Document& document, Kind annotation) {
  return document.SetAnnotation(&annotation);
}

// Seven annotations of six kinds, as the flag note comes twice. The same calls fill a product and
// a part, which makes their drafting records comparable one by one.
template <typename Document>
void GiveSixKinds(Document& document) {
  KvWDrwFlagNote note = MakeFlagNote();
  SetLeaders(note.viewSet, LeaderTree());
  // Adds a second address behind the one that the note already has, and raises the count with it.
  note.links[note.linkCount++] = CopyText("other.pdf");
  EXPECT_EQ(Give(document, MakeText()), 0);
  EXPECT_EQ(Give(document, note), 0);
  EXPECT_EQ(Give(document, MakeFlagNote()), 0);
  EXPECT_EQ(Give(document, MakeTolerance()), 0);
  EXPECT_EQ(Give(document, MakeRoughness()), 0);
  EXPECT_EQ(Give(document, MakeDatum()), 0);
  EXPECT_EQ(Give(document, MakeTarget()), 0);
}

void WriteProduct(ProductFile& file) {
  CCatV5Product& product = file.product;
  // The product needs an inner stream, which is composed from the product structure of a small
  // part of the same release.
  PartMaker maker;
  const auto part = maker.Part(product.release);
  part->AddCatalogManagerRecord();
  part->BuildProductStructure();
  file.innerStream = ComposeOsmxForm(part->specStreams.partProduct, product.release,
                                     spec_profiles::kPartProduct, part->identity)
                         .Take();
  // Rounded up to a multiple of eight: 1001 bytes count as 1008, and 1008 stay 1008.
  product.innerStreamSize = static_cast<std::uint32_t>(file.innerStream.size() + 7) / 8 * 8;

  // The calls so far only stored the annotations. They must be turned into records before the file
  // is written.
  product.WriteStoredAnnotations();
  file.Write();
}

// All that the reader tells of each drafting record, but for links to other containers.
std::vector<std::string> Told(const CKvSpecBlock* block) {
  std::vector<std::string> lines;
  for (Object record : AllOf(block)) {
    std::string line =
        NameOf(record) + "<" + std::to_string(CKvSpecObject::GetSignedId(CKvSpecObject::GetFather(record)));
    // The catalog manager is told by name and owner only; its attributes are left out of the
    // comparison.
    for (int i = 0; i < CKvSpecObject::GetAttributeCount(record) && NameOf(record) != "catalogManager"; ++i) {
      const std::string name = CKvSpecAttribute::GetName(CKvSpecObject::GetAttribute(record, i));
      line += " " + name + ":";
      // The name of this link is told, but not the number it leads to, which depends on the other
      // containers of the file.
      if (name == "PositionnalReference") continue;
      for (const double real : RealsOf(record, name.c_str())) line += std::to_string(real);
      for (const std::string& text : TextsOf(record, name.c_str())) line += text;
      for (Object linked : Linked(record, name.c_str()))
        line += std::to_string(CKvSpecObject::GetSignedId(linked));
      line += std::to_string(IntOf(record, name.c_str()));
    }
    lines.push_back(line);
  }
  return lines;
}

// What the hyperlinks of all notes lead to. The reader passes over their numbers, so they come from the
// bytes.
std::vector<std::string> Addresses(const AnnotatedFile& file, const std::string& path) {
  constexpr std::string_view kList = "\x81\x81\x81\x81\x81\xB3", kBehindNumber = "\xE8\x01\x6F\x81";
  const std::string bytes = ReadWholeFile(path);
  std::vector<std::string> addresses;
  for (std::size_t at = bytes.find(kList); at != std::string::npos; at = bytes.find(kList, at)) {
    // Behind the head of a list each entry takes five bytes: its number and four fixed ones. The
    // first entry that lacks these ends the list, and the search goes on from there.
    for (at += kList.size(); bytes.substr(at + 1, 4) == kBehindNumber; at += 5) {
      // Small numbers are written with 0x81 added, so 0x83 means 2. The cast keeps bytes above
      // 0x7F from turning negative.
      const int number = static_cast<std::uint8_t>(bytes[at]) - 0x81;
      addresses.push_back(OrEmpty(CKvDocProp::GetLinkName(file.document.GetDocProp(), number)));
    }
  }
  return addresses;
}

// Links end with the date of the object that they lead to. The set has none.
void ExpectUndatedLink(const ProductFile& written) {
  constexpr std::size_t kDate = 47;
  const std::string bytes = ReadWholeFile(written.path);
  // The first bytes of a link to the tolerancing container, made from the identity of this
  // product. A link of another file would not match.
  const std::vector<std::uint8_t> start =
      HexToBytes("1103" + written.product.identity.Of(product_containers::kTolerancing).hex + "07");
  const std::string link(start.begin(), start.end());
  int count = 0;
  // The date takes four bytes, 47 behind the start of the link, and must be zero.
  for (std::size_t at = bytes.find(link); at != std::string::npos; at = bytes.find(link, at + 1), ++count)
    EXPECT_EQ(bytes.substr(at + kDate, 4), std::string(4, '\0'));
  EXPECT_EQ(count, 1) << "annotations without geometry are tied to nothing";
}

class ProductAnnotations : public AnnotatedPartTest, public ::testing::WithParamInterface<Release> {};

TEST_P(ProductAnnotations, AreDrawnAsThoseOfAPart) {
  ProductFile written(GetParam());
  GiveSixKinds(written.product);
  WriteProduct(written);
  const AnnotatedFile product(written.path, "CATTTRSCont");
  product.ExpectSoundRecords();
  product.ExpectSoundFeatures();
  ExpectNumbersToAgree(WrittenFile(written.path));
  Object set = product.Features("CATTPSSet").at(0);
  EXPECT_EQ(CKvSpecObject::GetId(set), 5U);
  EXPECT_EQ(product.Listed(set, "SetBloc").size(), 7U);
  // The reader passes over the owners of features with blocks. The set's is the extension, object 2; its four
  // or six blocks follow.
  std::string ownedSet = GetParam() < kR21 ? "\x10\xFE\x83" : "\x10\x83";
  ownedSet += GetParam() < kR29 ? '\x85' : '\x87';
  // The two zero bytes are made by count, since a zero inside a plain literal would end the
  // string.
  EXPECT_NE(ReadWholeFile(written.path).find(std::string(2, '\0') + ownedSet), std::string::npos);
  EXPECT_EQ(NameOf(Linked(product.Literals("CATSpecXMan").at(0), "ListOfExtensions").at(0)),
            "CATTPSExtension");

  ExpectUndatedLink(written);

  Begin(GetParam());
  GiveSixKinds(Module());
  const auto part = Close();
  // The drafting records must agree in names, owners, values and links, not merely in their
  // number.
  EXPECT_EQ(Told(product.drafting), Told(part->drafting));

  // An address has one link, however many notes name it.
  const std::vector<std::string> addresses{"manual.pdf", "other.pdf", "manual.pdf"};
  // Three entries: two of the first flag note and one of the second. The file below has two links
  // only, as the first and the last share theirs.
  EXPECT_EQ(Addresses(product, written.path), addresses);
  EXPECT_EQ(Addresses(*part, path_), addresses);
  const auto& links = written.product.links.All();
  const auto isOfAddress = [](const DocumentLink& link) {
    return std::string(link.locator.begin(), link.locator.end()).ends_with(".pdf");
  };
  EXPECT_EQ(std::ranges::count_if(links, isOfAddress), 2);
}

// Earlier releases are left out, because a product of R18 refuses annotations.
INSTANTIATE_TEST_SUITE_P(FromV5R19, ProductAnnotations,
                         ::testing::ValuesIn(std::ranges::find(kWrittenReleases, kR19),
                                             kWrittenReleases.end()));

TEST(ProductAnnotationCalls, WhatDiffersFromParts) {
  ProductFile early(kR18);
  EXPECT_EQ(Give(early.product, MakeText()), -6220);
  // A refused call must leave no trace, or the product would be written with an empty set.
  EXPECT_FALSE(early.product.content.annotations);

  ProductFile written(kR19);
  // A semantic target is refused, as a product has no geometry here that could carry it.
  EXPECT_EQ(Give(written.product, MakeSemanticTarget(1)), -1);
  EXPECT_FALSE(written.product.content.annotations);
  EXPECT_EQ(Give(written.product, MakeDatum()), 0);
  // On a face of a part the same label twice gives -5099.
  EXPECT_EQ(Give(written.product, MakeDatum()), 0) << "a label may repeat";
  KvWDrwDatumTarget target = MakeTarget();
  target.targetType = 0;
  EXPECT_EQ(Give(written.product, target), 0);
  WriteProduct(written);
  const AnnotatedFile product(written.path, "CATTTRSCont");
  EXPECT_EQ(product.Features("CATTPSNonSemanticDatum").size(), 2U);
  // A target of type 0 is still written as a feature, with three blocks of data.
  EXPECT_EQ(CKvSpecObject::GetDataBlockCount(product.Features("CATTPSNonSemanticTarget").at(0)), 3);
}

}  // namespace
}  // namespace norvlumo::testing
