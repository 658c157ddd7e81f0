/*
 * Checks the journal, an XML file in which a document records numbered entries, and the side files
 * that lie next to it. Most tests go through the document, which opens, continues and replaces its
 * journal; others use JournalFile directly. Results are compared as whole text, so line breaks and
 * blanks count. Files have to be closed, by call or by destructor, before their end can be
 * checked.
 */
#include "norvlumo/session/journal_file.h"

#include <gtest/gtest.h>

#include "norvlumo/session/document.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

constexpr char kHead[] = "<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?>\n";
constexpr char kVersion[] = "<NORVLUMOVersion>35.0.0 20220330</NORVLUMOVersion>";

TEST(JournalFile, NamesItsRootAfterTheFile) {
  // The folder is cut off at either slash and blanks become underscores. An XML name cannot start
  // with a digit, so one is put in front of it.
  EXPECT_EQ(JournalRootName("/jobs/my part.CATPart"), "my_part.CATPart");
  EXPECT_EQ(JournalRootName("C:\\jobs\\3D model.CATProduct"), "_3D_model.CATProduct");
  EXPECT_EQ(JournalRootName("a.b\\log"), "log");
}

TEST(JournalFile, HoldsItsEntriesBackToBack) {
  const ScratchDirectory folder;
  const std::string path = folder.File("part 1.xml");
  CCatiaV5File document;
  document.path = folder.File("part 1.CATPart");
  // Without a path the journal takes the document's own, with the extension changed to xml.
  ASSERT_EQ(document.OpenJournal(document, nullptr, nullptr), 0);
  document.WriteJournalEntity("CreateLine", 115, "<A>1</A>", "<B>2</B>");
  document.WriteJournalEntity("SETPREVIEW", -1, "", "");
  // Opening the journal that is already on neither empties it nor starts a second head.
  EXPECT_EQ(document.OpenJournal(document, path.c_str(), nullptr), 0) << "the same file goes on";
  document.CloseJournal();

  // Numbers start at 1, and empty texts still leave their line with a blank.
  EXPECT_EQ(ReadWholeFile(path), std::string(kHead) + "<part_1.CATPart>" + kVersion +
                                     "<Entity1 Type = \"CreateLine\">\n<EID>115</EID>\n<A>1</A>\n<B>2</B> \n"
                                     "</Entity1><Entity2 Type = \"SETPREVIEW\">\n<EID>-1</EID>\n \n</Entity2>"
                                     "</part_1.xml>");
}

TEST(JournalFile, KeepsItsSideFilesBesideItWhenTheHostChangesItsFolder) {
  const ScratchDirectory first, second;
  // The current folder belongs to the whole process, so it is put back before the scratch folders
  // are removed.
  const std::string before = *platform::CurrentDirectory();
  JournalFile journal;
  ASSERT_TRUE(platform::ChangeDirectory(first.Path()));
  EXPECT_TRUE(journal.Open("doc.xml", "doc"));
  // The journal was opened by a relative name, so its side files would land in the second folder
  // if that name were resolved anew.
  EXPECT_TRUE(platform::ChangeDirectory(second.Path()));
  const std::uint8_t image[] = {1, 2};
  EXPECT_EQ(journal.WriteSideFile(".PREVIEW", image), "doc.PREVIEW");
  EXPECT_NE(journal.CloudFile(), nullptr);
  ASSERT_TRUE(platform::ChangeDirectory(before));

  EXPECT_TRUE(platform::FileExists(first.File("doc.PREVIEW")));
  EXPECT_TRUE(platform::FileExists(first.File("doc.CLD")));
  EXPECT_TRUE(platform::ListFolder(second.Path()).empty());
}

// A document has one journal: the old one ends before another begins, and the numbers go on.
TEST(JournalFile, EndsBeforeAnotherOpens) {
  const ScratchDirectory folder;
  CCatiaV5File document;
  ASSERT_EQ(document.OpenJournal(document, folder.File("a.xml").c_str(), nullptr), 0);
  document.WriteJournalEntity("A", 1, "", "");
  const std::string missing = folder.File("missing/b.xml");
  // The folder does not exist, so the open fails, and the old journal must not have been ended by
  // then.
  EXPECT_EQ(document.OpenJournal(document, missing.c_str(), nullptr), -5405);
  EXPECT_TRUE(document.IsJournalOn()) << "a refused journal leaves the old one on";
  ASSERT_EQ(document.OpenJournal(document, folder.File("b.xml").c_str(), nullptr), 0);
  // Opening b.xml has written the end of a.xml, without a call to CloseJournal.
  EXPECT_TRUE(ReadWholeFile(folder.File("a.xml")).ends_with("</Entity1></a.xml>"));
  document.WriteJournalEntity("B", 1, "", "");
  document.CloseJournal();
  EXPECT_TRUE(ReadWholeFile(folder.File("b.xml"))
                  .ends_with("<Entity2 Type = \"B\">\n<EID>1</EID>\n \n</Entity2></b.xml>"));
}

TEST(JournalFile, OpensNothingWithoutAName) {
  CCatiaV5File document;
  // No path at all, an empty one, and one derived from a document in a missing folder each have
  // their own code.
  EXPECT_EQ(document.OpenJournal(document, nullptr, nullptr), -5002);
  EXPECT_EQ(document.OpenJournal(document, "", nullptr), -5406);
  document.path = "/missing/part.CATPart";
  EXPECT_EQ(document.OpenJournal(document, "", nullptr), -5405);
  EXPECT_FALSE(document.IsJournalOn());
}

TEST(JournalFile, WritesSymbolsAsEscapes) {
  char symbol[] = "A\xB0";
  // Only the text marked as a symbol has its byte B0 spelled out as four characters; the other
  // keeps the byte. A text without a string gives an empty element.
  KvWText texts[] = {{true, symbol}, {false, symbol}, {}};
  EXPECT_EQ(CCatiaV5File::BuildAnnotationTextXml(3, texts),
            "3\">\n<Text1 Symbol = \"YES\">A\\xB0</Text1>\n<Text2 Symbol = \"NO\">A\xB0</Text2>\n"
            "<Text3 Symbol = \"NO\"></Text3>\n");
}

TEST(JournalFile, EndsItsSideFile) {
  const ScratchDirectory folder;
  {
    // The inner block destroys the journal, which writes the end of the side file.
    JournalFile journal;
    ASSERT_TRUE(journal.Open(folder.File("a.b.xml"), "root"));
    std::fputs("<Cloud_Data/>", journal.CloudFile());
    // Asking again gives the same open file, so the head is written once.
    EXPECT_EQ(journal.CloudFile(), journal.CloudFile());
  }
  // Only the last extension is replaced: a.b.xml leads to a.b.CLD.
  EXPECT_EQ(ReadWholeFile(folder.File("a.b.CLD")), "<cloudFile><Cloud_Data/></cloudFile>");
}

}  // namespace
}  // namespace norvlumo::testing
