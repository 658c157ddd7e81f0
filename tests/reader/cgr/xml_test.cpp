/*
 * Parses short XML texts, checks the error code and the text written back from the tree, then
 * builds a tree by hand, saves it and reads it again. A failed parse may still give a tree: the
 * cases with code 1 write back what was read, the ones with higher codes an empty text.
 */
#include <gtest/gtest.h>

#include "norvlumo/reader/cgr/xml/xml_base64.h"
#include "norvlumo/reader/cgr/xml/xml_node.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

TEST(Xml, ParsesOrTellsWhyNot) {
  std::string deep;
  for (int i = 0; i < 257; ++i) deep += "<r>";
  const std::tuple<std::string, int, const char*> cases[] = {
      {"<?xml v='1' ?><R a=b c> x &amp;&#x141; <!--n--></r>", 0, "<R a=\"b\" c>x &amp;A<!--n--></R>"},
      {"<!DOCTYPE r [<!ENTITY e 'x'>]><r a=\"b/>", 0, "<r a=\"&quot;b\"/>"},
      {"<r><a>t</r>", 1, "<r><a>t</a></r>"},
      {"<r>\xF0", 1, "<r/>"},
      {"<r><<", 4, ""},
      {"<r></>", 5, ""},
      {"<r></b>", 7, ""},
      {"<r><!--", 8, ""},
      {"<r =>", 9, ""},
      {deep, 10, ""},
      {"<a/>", 13, ""},
      {"<r>&e;</r>", 14, ""}};
  for (const auto& [text, code, written] : cases) {
    KvXmlResult result;
    EXPECT_EQ(CKvXmlNode::ParseText(text.c_str(), "r", &result).CreateText(false), written);
    EXPECT_EQ(static_cast<int>(result.error), code) << text;
  }
}

TEST(Xml, CountsEveryKindOfItem) {
  // Each text holds exactly three items, the root among them, so a limit of 3 passes and a limit
  // of 2 gives an empty tree. The last one passes although its root is never closed.
  for (const char* three :
       {"<r><a/><a/></r>", "<r a b/>", "<r a=1 b='2'/>", "<r>t<a/></r>", "<r><!----><!---->"}) {
    KvXmlResult result;
    EXPECT_FALSE(CKvXmlNode::ParseText(three, "r", &result, 3).IsEmpty()) << three;
    EXPECT_TRUE(CKvXmlNode::ParseText(three, "r", &result, 2).IsEmpty()) << three;
    EXPECT_EQ(result.error, XmlError::kInvalidTag) << three;
  }
}

TEST(Xml, IsEditedWrittenAndReadAgain) {
  CKvXmlNode root = CKvXmlNode::CreateRoot("r");
  root.AddText("gone");
  root.AddChild("b").UpdateAttribute("v", {"v", "\n"});
  // Position 0 puts this child before the one added first.
  root.AddChild("a", false, 0);
  root.DeleteText(0);
  const ScratchDirectory directory;
  ASSERT_EQ(root.WriteFile(directory.File("x")), XmlError::kNone);
  EXPECT_EQ(CKvXmlNode::OpenFileChecked(directory.File("x"), "r").CreateText(false),
            "<r><a/><b v=\"&#xA;\"/></r>");
  std::uint8_t bytes[2];
  // The line break inside the text is skipped.
  EXPECT_EQ(CKvXmlBase64::Decode("QU\nI=", bytes), XmlError::kNone);
  EXPECT_EQ(CKvXmlBase64::Encode(bytes), "QUI=");
}

}  // namespace
}  // namespace norvlumo::testing
