/*
 * Checks the entries about components of a product: where they are placed, the looks set on them
 * and on their sub-components, the list of sub-components, and the properties of a file. Each test
 * calls CLogFile with plain values and compares the entry right after the call. Refused calls are
 * logged too, with the error number in place of the result and whatever could still be told of the
 * arguments.
 */
#include "norvlumo/journal/log_file.h"
#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

using ComponentEntries = JournalTest;

TEST_F(ComponentEntries, TellWhereComponentsStand) {
  KvWTransform transform;
  // Steps of five hit the elements 0, 5, 10 and 15, the diagonal of the matrix.
  for (int i = 0; i < 16; i += 5) transform.elements[i] = 1;
  const std::string identity =
      "<Transform>1.000000 , 0.000000 , 0.000000 , 0.000000 , 0.000000 , 1.000000 , 0.000000 , 0.000000 , "
      "0.000000 , 0.000000 , 1.000000 , 0.000000 , 0.000000 , 0.000000 , 0.000000 , 1.000000</Transform>";
  CLogFile::AddedExistingCompDetails("a.CATPart", &transform, 2, 3, document);
  ExpectEntry("AddExistingComponent", 3,
              "<AddedExistingCompDetails><FileName>a.CATPart</FileName>" + identity +
                  "<ParentCompID>2</ParentCompID></AddedExistingCompDetails>");
  // The two nulls are treated differently: the file name loses its whole element, while the
  // transform is told as "No Transform".
  CLogFile::AddedExistingCompDetails(nullptr, nullptr, 0, -5002, document);
  ExpectEntry("AddExistingComponent", -5002,
              "<AddedExistingCompDetails><Transform>No Transform</Transform><ParentCompID>0</ParentCompID>"
              "</AddedExistingCompDetails>");
  CLogFile::TransformationMatrix(&transform, 0, document);
  ExpectEntry("KvWTransform", 0, identity);
}

TEST_F(ComponentEntries, TellWhatIsSetOnComponents) {
  const KvWColor red{255, 0, 0};
  CLogFile::ComponentColor(3, &red, 0, document);
  ExpectEntry("KvWColor", 0, "<ComponentID>3</ComponentID><Color>255,0,0</Color>");
  // Without a colour even the component is left out, whereas the entry for a sub-component keeps
  // both ids.
  CLogFile::ComponentColor(3, nullptr, -1, document);
  ExpectEntry("KvWColor", -1, "");
  CLogFile::ComponentLineThickness(3, 4, 0, document);
  ExpectEntry("SetComponentLineThickness", 0, "<ComponentID>3</ComponentID><LineThickness>4</LineThickness>");
  CLogFile::ComponentLineType(3, 5, 0, document);
  ExpectEntry("SetComponentLineType", 0, "<ComponentID>3</ComponentID><LineType>5</LineType>");
  CLogFile::ComponentTransparency(3, 6, 0, document);
  ExpectEntry("Transparency", 0, "<ComponentID>3</ComponentID><Value>6</Value>");
  // The value 2 is written by its name, KvW_SHOW.
  CLogFile::ComponentVisibility(3, KvWVisibility{2}, 0, document);
  ExpectEntry("KvWVisibility", 0, "<ComponentID>3</ComponentID><Visibility>KvW_SHOW</Visibility>");
}

TEST_F(ComponentEntries, TellWhatIsSetOnSubComponents) {
  const KvWColor red{255, 0, 0};
  CLogFile::SubComponentColor(3, 1, &red, 0, document);
  ExpectEntry("KvWColor", 0,
              "<CompID>3</CompID><SubCompID>1</SubCompID><SubCompColor>255,0,0</SubCompColor>");
  CLogFile::SubComponentColor(3, 1, nullptr, -1, document);
  ExpectEntry("KvWColor", -1, "<CompID>3</CompID><SubCompID>1</SubCompID>");
  CLogFile::SubComponentLineThickness(3, 1, 4, 0, document);
  ExpectEntry("SetComponentLineThickness", 0,
              "<CompID>3</CompID><SubCompID>1</SubCompID><LineThickness>4</LineThickness>");
  CLogFile::SubComponentLineType(3, 1, 5, 0, document);
  ExpectEntry("SetComponentLineType", 0, "<CompID>3</CompID><SubCompID>1</SubCompID><LineType>5</LineType>");
  // This name differs from the "Transparency" of a component. Colour, thickness, line type and
  // visibility share their names with the component's entries, and only the tags tell them apart.
  CLogFile::SubComponentTransparency(3, 1, 6, 0, document);
  ExpectEntry("SetSubCompTransparency", 0, "<CompID>3</CompID><SubCompID>1</SubCompID><Value>6</Value>");
  CLogFile::SubComponentVisibility(3, 1, KvW_HIDE, 0, document);
  ExpectEntry("KvWVisibility", 0,
              "<CompID>3</CompID><SubCompID>1</SubCompID><SubCompVisibility>KvW_HIDE</SubCompVisibility>");
}

TEST_F(ComponentEntries, ListSubComponentsWithoutWhatIsZero) {
  // The second sub-component has no name, level 0 and id 0, so nothing of it is listed, though the
  // count stays 3. The first lacks only its level, because that is 0.
  const char* const names[] = {"a", nullptr, "c"};
  const int levels[] = {0, 0, 2};
  const int ids[] = {1, 0, 3};
  CLogFile::GetSubCompData(5, 3, names, levels, ids, 0, document);
  ExpectEntry("GetSubCompData", 0,
              "<ComponentID>5</ComponentID><nSubComp>3</nSubComp><SubCompData><ID>1</ID><Name>a</Name>"
              "<ID>3</ID><Level>2</Level><Name>c</Name></SubCompData>");
  // The arrays may be null after a refusal. The count is still told, and the list is empty.
  CLogFile::GetSubCompData(5, 2, nullptr, nullptr, nullptr, -6204, document);
  ExpectEntry("GetSubCompData", -6204,
              "<ComponentID>5</ComponentID><nSubComp>2</nSubComp><SubCompData></SubCompData>");
}

TEST_F(ComponentEntries, TellFilePropertiesByTheFieldThatIsSet) {
  KvWFileProperties properties;
  properties.partNumber = CopyText("P-1");
  properties.source = KvW_MADE;
  // No array goes with this count at first, so the first entry must end after the number.
  properties.addedPropertyCount = 5;
  const std::string head =
      "<PartNumber>P-1</PartNumber><Revision></Revision><Definition></Definition>"
      "<Nomenclature></Nomenclature><KvSource>KvW_MADE</KvSource><Description></Description>"
      "<NumberofAddedProp>5</NumberofAddedProp>";
  CLogFile::SetFilePropLogFile(properties, -5018, document);
  ExpectEntry("FileProperties", -5018, head);

  // The first property has all four values set, and the real number 2.5 wins over the integer, the
  // text and the boolean. With the real number at 0, the integer 7 wins over the boolean. The
  // third has only a text and the fourth only a true boolean. The last is untouched and ends up as
  // FALSE.
  auto* added = properties.addedProperties = new KvWAddedProperty[5];
  added[0] = {CopyText("A"), {true, 7, 2.5, CopyText("t")}, 1};
  added[1] = {nullptr, {true, 7, 0, nullptr}, 2};
  // The text "0" has to be told as a text; the type stays 0 for this and the next two, so the type
  // does not pick the value.
  added[2].value.textValue = CopyText("0");
  added[3].value.booleanValue = true;
  CLogFile::SetFilePropLogFile(properties, 1, document);
  ExpectEntry("FileProperties", 1,
              head +
                  "<AddedPropName>A</AddedPropName><Type>1</Type><Value>2.5000000000000000</Value>"
                  "<AddedPropName></AddedPropName><Type>2</Type><Value>7</Value>"
                  "<AddedPropName></AddedPropName><Type>0</Type><Value>0</Value>"
                  "<AddedPropName></AddedPropName><Type>0</Type><Value>TRUE</Value>"
                  "<AddedPropName></AddedPropName><Type>0</Type><Value>FALSE</Value>");
}

}  // namespace
}  // namespace norvlumo::testing
