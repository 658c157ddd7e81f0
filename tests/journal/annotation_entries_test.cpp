/*
 * Checks what the journal says about datums, notes, tolerances, roughness and texts of a part.
 * Each test fills a structure, logs it through a static call of CLogFile or a method of the part,
 * and compares the entry's name, number and text. The blocks that the entries share are put
 * together from ViewSet and the constants below, so a change to one of them reaches all tests that
 * use it. The fixture gives the part the journal of the base class, which has to happen before the
 * first entry is logged.
 */
#include "norvlumo/journal/log_file.h"
#include "norvlumo/part/part_document.h"
#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

// A view set of default values; datums leave out the last line, and texts break the line in the tag of the
// shift distance.
std::string ViewSet(int anchor, int leader,
                    const char* screen = "<IsParallelToScreen>0</IsParallelToScreen>\n",
                    const char* shiftDistEnd = "</ShiftDist>\n") {
  return std::string("<ViewSet><ViewPlane>0~,0~,0~,0~,0~,0~,0~,0~,0~</ViewPlane>\n<ShiftDist>0~") +
         shiftDistEnd + "<LeaderPos>0~,0~</LeaderPos>\n<AnnotPos>0~,0~</AnnotPos>\n<AnchorPos>" +
         std::to_string(anchor) + "</AnchorPos>\n<IsLeader>" + std::to_string(leader) + "</IsLeader>\n" +
         screen + "</ViewSet>";
}

// The element is left open here: an entry closes it with kPlainEnd, or with a frame type and a
// closing tag of its own.
constexpr char kTextProperties[] =
    "<TextProperties><Font>0.2000000000000000,0,0,0</Font>\n<Font_Type></Font_Type>\n"
    "<TextColor>255,255,255</TextColor>\n<FrameColor>255,255,255</FrameColor>\n";
// It starts with a line break although kTextProperties ends with one, so entries without a frame
// type have an empty line at that place.
constexpr char kPlainEnd[] = "\n</TextProperties>\n";

// The flag of each text turns up as Symbol = "NO" or "YES" in the entry. The array comes from
// new[] and nothing here deletes it, so the structure it is assigned to has to take it over. A
// null text is allowed and gives an empty element.
KvWText* Texts(const char* plain, const char* symbol) {
  return new KvWText[2]{{false, CopyText(plain)}, {true, CopyText(symbol)}};
}

// Parts and products write the same texts, products with the id 0.
class AnnotationEntries : public JournalTest {
protected:
  // The part logs into its own journal member, so it trades with the document that the base class
  // prepared. Without the swap its entries would not go to the journal that the tests set up.
  AnnotationEntries() : part(folder.File("part.CATPart"), "") { std::swap(part.journal, document.journal); }

  CCatV5Part part;
};

TEST_F(AnnotationEntries, TellDatums) {
  KvWDrwDatumElement element;
  // An empty third argument leaves out the line about the screen. The anchor is 4 for a datum
  // element but 0 for a target.
  const std::string blocks = ViewSet(4, 1, "") + kTextProperties + kPlainEnd;
  // The static call takes no number and the entry has 0; the method of the part below passes its
  // own, here 7.
  CLogFile::SetKvWDrwDatumElementLogFile(&element, part);
  ExpectEntry("KvWDrwDatumElement", 0, "<DatumLabel></DatumLabel>" + blocks);
  element.label = CopyText("A");
  part.LogDatumElement(element, 7);
  ExpectEntry("KvWDrwDatumElement", 7, "<DatumLabel>A</DatumLabel>" + blocks);

  KvWDrwDatumTarget target;
  // The id is set before the first entry, which still tells -1. The 7 shows up only in the second
  // entry, after the target type went from 2 to 1 and a symbol was set.
  target.semantic.datumId = 7;
  const std::string head = "<DatumLabel></DatumLabel>" + ViewSet(0, 1, "") + kTextProperties + kPlainEnd;
  CLogFile::SetKvWDrwDatumTargetLogFile(&target, part);
  ExpectEntry("KvWDrwDatumTarget", 0,
              head +
                  "<TargetType>2</TargetType>\n<Semantic><DatumID>-1</DatumID>\n<TargetForm>1</TargetForm>\n"
                  "<Dimensions>0~,0~</Dimensions>\n</Semantic>\n<NonSemantic><UpperText></UpperText>\n"
                  "<Has_Diameter>0</Has_Diameter>\n<SymbolType>-1</SymbolType>\n</NonSemantic>\n");
  target.targetType = 1;
  // Nothing else here touches the diameter, yet Has_Diameter goes from 0 to 1 along with the
  // symbol type.
  target.nonSemantic.SetSymbolType(KvWDrwDatumTargetSymbolType{1});
  part.LogDatumTarget(target, 8);
  ExpectEntry("KvWDrwDatumTarget", 8,
              head +
                  "<TargetType>1</TargetType>\n<Semantic><DatumID>7</DatumID>\n<TargetForm>1</TargetForm>\n"
                  "<Dimensions>0~,0~</Dimensions>\n</Semantic>\n<NonSemantic><UpperText></UpperText>\n"
                  "<Has_Diameter>1</Has_Diameter>\n<SymbolType>1</SymbolType>\n</NonSemantic>\n");
}

TEST_F(AnnotationEntries, TellNotes) {
  // A note that was not changed has frame type 7, where a KvWDrwText has 0.
  const std::string blocks =
      ViewSet(0, 1) + kTextProperties + "<Frame_Type>7</Frame_Type>\n</TextProperties>\n";
  const std::string noLinks = "<NLinks>0</NLinks>\n<Links></Links>\n<Hidden_Text></Hidden_Text>\n";
  KvWDrwFlagNote note;
  CLogFile::SetKvWDrwFlagNoteLogFile(&note, part);
  ExpectEntry("KvWDrwFlagNote", 0, "<Name Size = \"0\">\n</Name>\n" + blocks + noLinks);

  note.nameCount = 2;
  // The plain text keeps its byte B0 as it is. In the symbol text the bytes 04 and B0 are spelled
  // out as \x04 and \xB0, while the letter b stays.
  note.nameTexts = Texts("a\xB0", "b\x04\xB0");
  // The second of the three links stays unset, and must still keep its place between the commas:
  // "<x>,,z". The angle brackets of the first go into the entry unescaped.
  note.linkCount = 3;
  note.links[0] = CopyText("<x>");
  note.links[2] = CopyText("z");
  note.hiddenText = CopyText("h");
  part.LogFlagNote(note, 9);
  ExpectEntry("KvWDrwFlagNote", 9,
              "<Name Size = \"2\">\n<Text1 Symbol = \"NO\">a\xB0</Text1>\n<Text2 Symbol = "
              "\"YES\">b\\x04\\xB0</Text2>\n"
              "</Name>\n" +
                  blocks + "<NLinks>3</NLinks>\n<Links><x>,,z</Links>\n<Hidden_Text>h</Hidden_Text>\n");

  // There is room for 49 links, whatever a host says.
  KvWDrwNoteObjectAttribute attribute;
  part.LogNoteObjectAttribute(attribute, 9);
  ExpectEntry("KvWDrwNoteObjectAttribute", 9, "<Name Size = \"0\">\n</Name>\n" + blocks + noLinks);
  // The name is a single text here and not an array: null counts as size 0, and "N" as one plain
  // text.
  attribute.name = CopyText("N");
  // The count is cut to 49 in the entry, and 49 empty links are parted by 48 commas.
  attribute.linkCount = 1000;
  part.LogNoteObjectAttribute(attribute, 9);
  ExpectEntry("KvWDrwNoteObjectAttribute", 9,
              "<Name Size = \"1\">\n<Text1 Symbol = \"NO\">N</Text1>\n</Name>\n" + blocks +
                  "<NLinks>49</NLinks>\n<Links>" + std::string(48, ',') +
                  "</Links>\n<Hidden_Text></Hidden_Text>\n");
}

TEST_F(AnnotationEntries, TellTolerances) {
  KvWDrwGeometricalTolerance tolerance;
  const std::string head = ViewSet(1, 1) + kTextProperties + kPlainEnd + "<ToleranceDetails>";
  CLogFile::SetKvWDrwGDTLogFile(&tolerance, part);
  // One line break ends the number of rows and another stands before the closing tag. Without rows
  // the two meet and leave an empty line.
  ExpectEntry("KvWDrwGeometricalTolerance", 0,
              head +
                  "<UpperText Size = \"0\">\n</UpperText>\n<LowerText Size = \"0\">\n</LowerText>\n"
                  "<NRows>0</NRows>\n\n</ToleranceDetails>");

  tolerance.upperTextCount = 2;
  tolerance.upperTexts = Texts("u", "v");
  tolerance.rowCount = 2;
  tolerance.rows = new KvWToleranceDetails[2];
  // The two rows fill different lists, the first its references and the second its values. Lists
  // left alone must still appear with size 0, and the numbering of texts starts again at Text1 in
  // each list.
  tolerance.rows[0].toleranceType = 4;
  // Index 1 is written as Reference2, since the tags count from 1.
  tolerance.rows[0].referenceCounts[1] = 2;
  tolerance.rows[0].referenceTexts[1] = Texts("B", "C");
  tolerance.rows[1].valueCount = 2;
  tolerance.rows[1].valueTexts = Texts("0.1", "M");
  part.LogGeomTolerance(tolerance, 5);
  ExpectEntry(
      "KvWDrwGeometricalTolerance", 5,
      head +
          "<UpperText Size = \"2\">\n<Text1 Symbol = \"NO\">u</Text1>\n<Text2 Symbol = \"YES\">v</Text2>\n"
          "</UpperText>\n<LowerText Size = \"0\">\n</LowerText>\n<NRows>2</NRows>\n"
          "<Row1><ToleranceType>4</ToleranceType>\n<ToleranceValve Size = \"0\">\n</ToleranceValve>\n"
          "<Reference1 Size = \"0\">\n</Reference1>\n<Reference2 Size = \"2\">\n"
          "<Text1 Symbol = \"NO\">B</Text1>\n<Text2 Symbol = \"YES\">C</Text2>\n</Reference2>\n"
          "<Reference3 Size = \"0\">\n</Reference3>\n</Row1>"
          "<Row2><ToleranceType>0</ToleranceType>\n<ToleranceValve Size = \"2\">\n"
          "<Text1 Symbol = \"NO\">0.1</Text1>\n<Text2 Symbol = \"YES\">M</Text2>\n</ToleranceValve>\n"
          "<Reference1 Size = \"0\">\n</Reference1>\n<Reference2 Size = \"0\">\n</Reference2>\n"
          "<Reference3 Size = \"0\">\n</Reference3>\n</Row2>\n</ToleranceDetails>");
}

TEST_F(AnnotationEntries, TellRoughnessAndTexts) {
  KvWDrwRoughness roughness;
  // The last of the eight fields claims two texts but has no array. The entry repeats the claimed
  // size and lists no texts, so Field8 reads "2" with nothing inside.
  roughness.fieldCounts[7] = 2;  // without texts
  std::string fields;
  for (int i = 1; i <= 8; ++i) {
    const std::string field = "Field" + std::to_string(i);
    fields.append("<" + field + " Size = \"").append(i == 8 ? "2" : "0").append("\">\n</" + field + ">");
  }
  // The expected text has anchor 5 and no leader, unlike the other annotations here, and the same
  // text must come from both ways of logging.
  const std::string text = ViewSet(5, 0) + kTextProperties + kPlainEnd +
                           "<Roughness_Details>\n<SurfaceLay>1</SurfaceLay>\n"
                           "<RoughnessContact>1</RoughnessContact>\n<RoughnessType>1</RoughnessType>\n" +
                           fields + "</Roughness_Details>\n";
  CLogFile::SetKvWDrwRoughnessLogFile(&roughness, part);
  ExpectEntry("KvWDrwRoughness", 0, text);
  part.LogRoughness(roughness, 3);
  ExpectEntry("KvWDrwRoughness", 3, text);

  KvWDrwText annotation;
  annotation.textCount = 2;
  // The null symbol text must come out as an empty element that still counts towards the size of
  // 2.
  annotation.texts = Texts("a", nullptr);
  // Here the texts stand before the view set, and no line break follows the last closing tag.
  const std::string lines =
      "<Text Size = \"2\">\n<Text1 Symbol = \"NO\">a</Text1>\n<Text2 Symbol = \"YES\"></Text2>\n</Text>\n" +
      ViewSet(0, 1, "<IsParallelToScreen>0</IsParallelToScreen>\n", "</ShiftDist\n>") + kTextProperties +
      "<Frame_Type>0</Frame_Type>\n</TextProperties>";
  CLogFile::SetKvWDrwTextLogFile(&annotation, part);
  ExpectEntry("KvWDrwText", 0, lines);
  part.LogText(annotation, 3);
  ExpectEntry("KvWDrwText", 3, lines);
}

}  // namespace
}  // namespace norvlumo::testing
