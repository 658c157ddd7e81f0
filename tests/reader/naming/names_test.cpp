// Names as texts, as trees and as codes. In a MadePart the pad is feature 4.
#include <gmock/gmock.h>

#include "norvlumo/part/geometry/cell_names.h"
#include "norvlumo/reader/naming/names/name_codes.h"
#include "norvlumo/reader/topology/kv_solid.h"
#include "tests/reader/naming/made_part.h"

namespace norvlumo::testing {
namespace {

using Codes = std::vector<std::int32_t>;

std::string InLetters(std::span<const std::uint8_t> bytes) { return DigitsToLetters(BytesToHex(bytes)); }

// The feature, then each token; "?" for a bad name.
std::string TokensOf(const std::string& stored) {
  // The tokens hold ids into this tree, so it has to live until their texts are made.
  NameTree tree;
  const StoredName name = ReadStoredName(stored, tree);
  std::string text = std::to_string(name.featureId);
  for (const NameToken& token : name.tokens) {
    text += ' ';
    text += token.letter != 0     ? std::string(1, token.letter)
            : IsGroup(token.name) ? tree.Text(token.name, false)
                                  : "?";
  }
  return text;
}

// "2(S(E,1A(E,2))(E,3,*B))" as the tagged form has it.
std::vector<std::uint8_t> RecordsOfSet() {
  ByteBuffer set;
  // The 5 is the set's own length field and letter; 34 and 21 are its two members. A length counts
  // its own four bytes.
  set.Text("EbrP").U32(1).U32(5 + 34 + 21).U8('S');
  // The first member takes 17 bytes itself and spans 34, so the next record, also of 17, lies
  // inside it and becomes its child.
  set.U32(34).U8('E').U32(4).U32(0x1A).U32(0).U32(17).U8('E').U32(4).U32(2).U32(0);
  // Starting after those 34 bytes, this record is a sibling. Its last two fields are a length of 4
  // and the flags 0xB, where the other records have a length of 0.
  return set.U32(21).U8('E').U32(4).U32(3).U32(4).U32(0xB).Take();
}

std::vector<Codes> PartsOf(const auto& identifier, std::int32_t count) {
  std::vector<Codes> parts;
  // The step runs after the body, so the number of parts stored so far is the index of the one
  // being fetched. Each span is copied before the next call reuses the variable.
  for (std::span<const std::int32_t> codes; std::ssize(parts) < count;
       parts.emplace_back(codes.begin(), codes.end())) {
    identifier.GetCodes(static_cast<std::int32_t>(parts.size()), codes);
  }
  return parts;
}

TEST(FlagText, HasAFormForEachLength) {
  // Three bytes are too few for a flag word and give nothing. A word is read lowest byte first, so
  // 000000F0 is F0000000, which the plain form caps at 7FFFFFFF, the largest 32-bit signed value.
  // In the last row 5 counts the characters that follow: 0x3A, the one after '9', becomes the
  // digit A, the blank is dropped, and the plain form leaves out the dash as well.
  const std::array<const char*, 4> cases[] = {{"", "", "", ""},
                                              {"010203", "", "", ""},
                                              {"00000000", ",*", ",*0", ""},
                                              {"1A000000", ",*1A", ",*1A", ",1A"},
                                              {"000000F0", ",*F0000000", ",*F0000000", ",7FFFFFFF"},
                                              {"020000000100000002000000", ",+1-2", ",+1-2", ""},
                                              {"05000000302D333A20", ",0-3A", ",0-,3,A", ",0,3,A"}};
  for (const auto& [flags, name, compressed, plain] : cases) {
    EXPECT_EQ(FlagText(HexToBytes(flags), Spelling::kName), name);
    EXPECT_EQ(FlagText(HexToBytes(flags), Spelling::kCompressed), compressed);
    EXPECT_EQ(FlagText(HexToBytes(flags), Spelling::kPlain), plain);
  }
}

TEST(NameTree, ExpandsReferencesAndRefusesBadOnes) {
  NameTree tree;
  // Groups are numbered from 1 in the order they open, so #2 repeats (E,1A), the group after S.
  // Small letters are accepted, and text behind the closing bracket is ignored.
  EXPECT_EQ(tree.Text(tree.AddText("2(s(e,1a)#2)rest"), false), "2(S(E,1A)(E,1A))");
  EXPECT_EQ(tree.Text(tree.AddText("2(T,1(E,1A(T(E,2))#3))"), false), "2(T,1(E,1A(T(E,2))(T(E,2))))");
  // A reference must lead to a group that is already closed: #1 is still open here, #2 and #0 do
  // not exist, and nine F digits exceed 32 bits.
  for (const char* bad : {"", "2", "2(", "2(E,1", "2(E,1#1)", "2(E,1#2)", "2(E,1#0)", "2(E,1#)",
                          "2(E,1(E,2)#", "2(E,1(U(E,2)))", "2(E,1(E,2)x)", "2(E,1#FFFFFFFFF)"}) {
    EXPECT_EQ(tree.AddText(bad), NameId::kBad) << bad;
  }
  std::string deep = "2";
  // A reader or writer that called itself for each level could exhaust the stack at 100,000
  // levels.
  for (int level = 0; level < 100'000; ++level) deep += "(E,1";
  deep.append(100'000, ')');
  // Comparing inside EXPECT_TRUE keeps a failure from printing two texts of 500,001 characters.
  EXPECT_TRUE(tree.Text(tree.AddText(deep), true) == deep);
}

TEST(NameTree, MatchesByTwoRules) {
  // The last two columns are the rule for cells and the looser one for colours. Sharing (E,2) is
  // enough when one set is larger, but not between two sets of two. In these rows the colour rule
  // also lets (E,2) match a set that holds it as a direct child, though not one level deeper.
  const std::tuple<const char*, const char*, bool, bool> cases[] = {
      {"2(E,1)", "2(E,1)", true, true},
      {"2(E,1)", "2(E,1,2)", false, false},
      {"2(E,2)", "2(S(E,1)(E,2))", true, true},
      {"2(S(E,2)(E,3))", "2(S(E,1)(E,2)(E,4))", true, true},
      {"2(S(E,2)(E,3))", "2(S(E,1)(E,2))", false, false},
      {"2(E,1A(E,2))", "2(E,1A(S(E,2)(E,3)))", false, true},
      {"2(E,1A(E,4))", "2(E,1A(S(E,2)(E,3)))", false, false},
      {"2(E,1A(E,5)(E,3))", "2(E,1A(E,5)(S(E,2)(E,3))(E,6))", false, true},
      {"2(E,1A(E,5(E,3)))", "2(E,1A(E,5(S(E,2)(E,3))))", false, false},
      {"2(T,1(E,2))", "2(S(E,1)(T,1(E,2)))", true, true},
      {"2(T,1(E,2))", "2(T,1(S(E,2)(E,3)))", false, true},
      {"2(T,1(E,2))", "2(E,0,1(S(E,2)(E,3)))", false, false}};
  for (const auto& [first, second, ofCells, ofColors] : cases) {
    NameTree tree;
    std::array names{tree.AddText(first), tree.AddText(second)};
    // The names are swapped after the first turn, since both rules must give the same answer in
    // either order.
    for (int turn = 0; turn < 2; ++turn, std::swap(names[0], names[1])) {
      EXPECT_EQ(tree.MatchNameGroups(names[0], names[1]), ofCells) << first << second;
      EXPECT_EQ(tree.MatchPersistentNames(names[0], names[1]), ofColors) << first << second;
      // The index may return more candidates than really match, but must not miss one that the
      // colour rule accepts.
      EXPECT_GE(NameIndex(std::span(names).first(1), tree).FindRelated(names[1], tree).size(),
                ofColors ? 1u : 0u);
    }
  }
}

TEST(StoredName, GivesTheSameTokensInEveryForm) {
  // The length is given because the text contains zero bytes. Read lowest byte first, the four
  // bytes are feature 256.
  const std::string header("\0\1\0\0", 4);
  // The number before a name is its length in characters. The 13 covers the 11 of 2(S(E,1)#2) and
  // the xx after it, which is passed over.
  const std::string face = header + "MZ10G4750B11.S.9.2(E,39,3)1.13.2(S(E,1)#2)xx0.";
  EXPECT_EQ(TokensOf(face), "256 Z S 2(E,39,3) 2(S(E,1)(E,1))");
  // The letter form ends at the first character that cannot belong to it, so the tail changes
  // nothing.
  EXPECT_EQ(TokensOf(InLetters(ByteBuffer().Text(face).Bytes()) + "A!more"), TokensOf(face));
  // Each 17 covers a whole element: six characters up to the name, nine of the name and the
  // closing 0. with its dot.
  EXPECT_EQ(TokensOf(header + "B9.I.17.9.S.9.2(E,41,1)0.17.9.S.9.2(E,41,2)0.0."),
            "256 B I S 2(E,41,1) S 2(E,41,2)");

  // The feature is spelled in hexadecimal and the label in decimal: 0x41 gives 41, while 12 stays
  // 12.
  const auto element = [](std::uint32_t label) { return "S." + Counted(CellName(kR11, label, 0x41)) + "0."; };
  EXPECT_EQ(TokensOf(header + "B9." + element(12)), "256 B S 2(E,41,12)");
  for (const char* version : {"A7.", "A8."}) {
    EXPECT_EQ(
        TokensOf(header + version + "I." + Counted("9." + element(1)) + Counted("9." + element(2)) + "0."),
        "256 A I S 2(E,41,1) S 2(E,41,2)");
  }
  // An unknown step ends the reading but keeps the tokens found before it.
  EXPECT_EQ(TokensOf(header + "B9.X." + element(1)), "256 B");
  const auto edge = [](std::uint32_t first, std::uint32_t second) {
    return ElementReference{
        .kind = ElementReference::kInnerEdge, .featureId = 0x41, .firstLabel = first, .secondLabel = second};
  };
  EXPECT_EQ(TokensOf(header + CellSteps(kR11, edge(12, 345))), "256 B I S 2(E,41,12) S 2(E,41,345)");
  // Label 0 means that there is none, so the second name has just its feature.
  EXPECT_EQ(TokensOf(header + CellSteps(kR29, edge(12, 0))), "256 Z I S 2(E,41,12) S 2(E,41)");
  const auto faceOf = [](std::uint32_t label) {
    return ElementReference{.kind = ElementReference::kFace, .featureId = 0x45, .firstLabel = label};
  };
  EXPECT_EQ(CellSteps(kR14, faceOf(1)), "B9.S.9.2(E,45,1)0.");
  EXPECT_EQ(CellSteps(kR16, faceOf(1)), "Z10G41611B11.S.9.2(E,45,1)0.");
  EXPECT_EQ(CellSteps(kR21, faceOf(0)), "MZ10G44074B11.S.7.2(E,45)0.");
  EXPECT_EQ(CellSteps(kR30, faceOf(2)), "MZ10G48782B12.S.9.2(E,45,2)0.");
  // The lengths are 18 rather than 17 because each element now begins with "12." instead of "9.".
  EXPECT_EQ(CellSteps(kR31, edge(2, 3)), "MZ10G49219B12.I.18.12.S.9.2(E,41,2)0.18.12.S.9.2(E,41,3)0.0.");
  // Two characters are too short for the four-byte feature, which is then 0, with no tokens.
  EXPECT_EQ(TokensOf("AB"), "0");
}

TEST(StoredName, IsKnownAmongOtherTexts) {
  // The word "head" fills the four bytes of the feature id that come before the steps.
  for (const char* name :
       {"headB9.S.60.EFGCHCFAA", "headB11.S.9.2(E,5C)0.", "headB11.S.12.2(T,2(E,5C))0.", "head2(S"})
    EXPECT_TRUE(IsNameOfCell(name)) << name;
  for (const char* text : {"", "2(T", "2(T,1", "CATIA(T)"}) EXPECT_FALSE(IsNameOfCell(text)) << text;
}

TEST(StoredName, SaysWhatOfACellIsMeant) {
  const std::pair<std::string, char> cases[] = {
      {"A9.", 'A'}, {"Z10G00123B11.", 'B'}, {"MZ10G00123X11.", 'X'}, {"MOZ10G00123A11.", 'A'}};
  for (const auto& [kind, letter] : cases) {
    // The kind is the letter after any prefix, and it is handed back even if it is unknown, such
    // as X.
    const std::string name = "head" + kind + "S.9.2(E,41,1)0.";
    EXPECT_EQ(ReadNameKind(name), letter) << name;
    EXPECT_EQ(ReadNameKind(InLetters(AsBytes(name))), letter) << name;
  }
  EXPECT_EQ(ReadNameKind(""), 0);
}

TEST(StoredName, NestsRecordsByTheirEndsAndMatchesNothingWhenOneIsCut) {
  const std::vector<std::uint8_t> set = RecordsOfSet();
  const auto tokensOf = [&](std::size_t size) {
    // Read as a number, "head" is 1684104552; its ten digits and the blank are the 11 characters
    // cut off.
    return TokensOf("headB9.S." + Counted(InLetters(std::span(set).first(size))) + "0.").substr(11);
  };
  EXPECT_EQ(tokensOf(set.size()), "B S 2(S(E,1A(E,2))(E,3,*B))");
  // The first 13 bytes are the mark, two numbers and the letter S, so each of these cuts falls
  // among the members. One incomplete member spoils the whole set.
  for (std::size_t size = 13; size < set.size(); ++size) EXPECT_EQ(tokensOf(size), "B S ?");
}

TEST(StoredName, ReadsTheNeighboursOfAFaceToItsEndInTheTaggedForm) {
  const auto name = [](std::uint32_t label) { return Counted(CellName(kR11, label, 0x41)); };
  const std::string set = Counted(InLetters(RecordsOfSet()));
  // Three names follow the number, which is none of these three values, so the neighbours are read
  // up to the end and not by count.
  for (const char* number : {"1.", "2.", "12."}) {
    const std::string face = "9.S." + name(2) + number + name(3) + set + name(5);
    const std::string tokens = "S 2(E,41,2) 2(E,41,3) 2(S(E,1A(E,2))(E,3,*B)) 2(E,41,5)";
    EXPECT_EQ(TokensOf("headB" + face).substr(11), "B " + tokens);
    EXPECT_EQ(TokensOf("headB9.I." + Counted(face) + Counted("9.S." + name(7) + "0.") + "0.").substr(11),
              "B I " + tokens + " S 2(E,41,7)");
  }
}

TEST(NodeNames, FlattenGroupsAndReferBackToTheSameNodeOnly) {
  MadePart part;
  SpecNode& other = part.Feature(SpecGraph::kPad);
  const auto line = part.Cell(other, "3");
  const auto side = part.Cell(part.pad, "0", {line});
  // The twin has the same name as side but is another node, so it must be spelled out and not
  // referred to.
  const auto twin = part.Cell(part.pad, "0", {line});
  const auto inner = part.Group(part.pad, {part.Cell(other, "7")});
  const auto wall = part.Node(other, CKvMfBrpNode::kSheetMetalCell, {line}, std::string{1, 0, 0, 0, '1'});
  const std::pair<std::int32_t, const char*> cases[] = {
      {part.Group(other, {side}), "2(E,4,0(E,5,3))"},
      {part.Group(other, {side, twin, side}), "2(S(E,4,0(E,5,3))(E,4,0#3)#2)"},
      {part.Group(other, {side, inner}), "2(S(E,4,0(E,5,3)))"},
      {part.Group(other, {inner, side}), "2(S(E,5,7)(E,4,0(E,5,3)))"},
      {part.Cell(part.pad, "", {wall, 999}), "2(E,4(T,1(E,5,3)))"},
      {part.Group(other, {wall}), "2(T,1(E,5,3))"},
      {part.Group(other, {wall, inner, part.Node(part.pad, 2, {}), wall}), "2(S(T,1(E,5,3))(E,5,7)(T)#2)"},
      {part.Node(other, 3, {line}), "2"},
      {part.Node(other, 0, {}, "ab"), "2(E,5)"},
      {part.Group(other, {}), "2"},
      {part.Cell(other, "1", {part.NextNode()}), ""},
      {part.Group(other, {part.NextNode(), line}), ""}};
  CellNames& names = part.Finish().GetNames();
  for (const auto& [node, text] : cases)
    EXPECT_EQ(names.GenerateNodeText(part.block->FindNode(node), true), text);
}

TEST(NodeNames, AreThoseOfLocationObjects) {
  MadePart part;
  const auto location = [&](const MadePart::Tags& ids, const MadePart::Tags& integers) -> SpecNode& {
    SpecNode& object = part.graph.Loose({}, nullptr, CKvSpecObject::kReference);
    object->EnsureDetails().listedIds = ids;
    object->EnsureDetails().locationInts = integers;
    return object;
  };
  // The integers are bytes with the lowest first: 0xA and 1 make 0x10A, written as *10A.
  SpecNode& line = location({0x1F}, {0xA, 1, 0, 0});
  // A leading id of 0 makes a set. Its second member is the object already nested in the first, so
  // it turns into a reference, #3.
  SpecNode& set = location({0, location({4, line.Id()}, {2, 0, 0, 0, '1', '2'}).Id(), line.Id()}, {});
  // Ids are handed out in sequence, so the one after set is this object's own.
  SpecNode& circle = location({4, set.Id() + 1}, {});
  // The text has two E groups but only one object is listed. In wall the numbers match: the first
  // E takes the pad, 4, and the second the body, 3, while T takes none.
  SpecNode& fewer = part.Location("2(E,1(E,2))", {part.pad});
  SpecNode& wall = part.Location("2(T,0(E(E,9)))", {part.pad, part.body});
  CellNames& names = part.Finish().GetNames();
  EXPECT_EQ(names.NameOfSupport(set), names.Tree().AddText("2(S(E,4,12(E,1F,*10A))#3)"));
  EXPECT_EQ(names.NameOfSupport(circle), NameId::kBad);
  EXPECT_EQ(names.NameOfSupport(fewer), std::nullopt);
  EXPECT_EQ(names.NameOfSupport(wall), names.Tree().AddText("2(T,0(E,4(E,3,9)))"));
  EXPECT_EQ(names.NameOfSupport(part.pad), std::nullopt);
}

TEST(NodeNames, LeadToTheFacesOfSheetMetal) {
  MadePart part;
  const auto skin = part.Cell(part.pad, "");
  std::vector<std::int32_t> faces;
  for (const char side : {'1', '2'}) {
    // The side, after a count of 1, is all that tells the two nodes apart, as both have the same
    // child. The name below asks for T,2 and must give the second face alone.
    const std::string flags{1, 0, 0, 0, side};
    faces.push_back(part.Face({}));
    part.Names(part.Node(part.pad, CKvMfBrpNode::kSheetMetalCell, {skin}, flags), faces.back());
  }
  part.Finish();
  const std::string name = part.Header() + "B11.S." + Counted("2(T,2(E,4))") + "0.";
  const CKvPersistentNameResolver resolver(name, part, true, true);
  ASSERT_EQ(resolver.GetResultCount(), 1);
  EXPECT_EQ(resolver.GetResultTag(0), faces[1]);
}

TEST(Identifiers, HaveAPartForEachMemberOfASet) {
  EXPECT_EQ(EncodeNameCodes("(E,1A,3,1)"), (Codes{1, 1, 1, 16, 26, 3, 1}));
  for (const char* text : {"(E,E,E-,E(E,EF,+E-2)(S(E,FFFFFFFF,*0)#2)#3)", "(S)", "(E,1,-2)"}) {
    EXPECT_EQ(DecodeNameCodes(EncodeNameCodes(text)), text);
  }
  // Codes that do not form a name give an empty text.
  EXPECT_EQ(DecodeNameCodes(Codes{5, INT32_MAX, 1}), "");

  MadePart part;
  const auto line = part.Cell(part.pad, "3");
  const auto side = part.Cell(part.pad, "0-12", {line, line});
  const auto set = part.Group(part.pad, {side, side});
  const auto nameless = part.Node(part.pad, CKvMfBrpNode::kSheetMetalCell, {line});
  PartNaming& naming = part.Finish();
  const auto plain = naming.BuildPersistentID(*part.block->FindNode(set)).value();
  // Both members are the same node, yet each has its own part: feature 4, the flags 0, 1, 2
  // without the dash, then the child 4, 3 twice.
  EXPECT_EQ(PartsOf(plain, plain.GetCount()), std::vector(2, Codes{4, 0, 1, 2, 4, 3, 4, 3}));
  const auto compressed = naming.BuildCompressedPersistentID(*part.block->FindNode(set));
  // The first part counts the enclosing S as group 1, so its repeated child is #3. The second
  // counts from its own first group, which makes it #2.
  EXPECT_THAT(PartsOf(compressed, compressed.Decode()),
              ::testing::ElementsAre(EncodeNameCodes("(E,4,0-,1,2(E,4,3)#3)"),
                                     EncodeNameCodes("(E,4,0-,1,2(E,4,3)#2)")));
  std::span<const std::int32_t> codes;
  EXPECT_EQ(compressed.GetCodes(2, codes), -1);
  EXPECT_FALSE(plain.GetCodes(2, codes));
  EXPECT_EQ(compressed.GetAllCodes(codes), 1);
  EXPECT_EQ(DecodeNameCodes(codes), "(S(E,4,0-,1,2(E,4,3)#3)#2)");
  EXPECT_EQ(PartsOf(naming.BuildCompressedPersistentID(*part.block->FindNode(nameless)), 1)[0],
            (Codes{0, 0}));
}

TEST(Identifiers, AreMissingWhereTheyWouldBeEmpty) {
  MadePart part;
  const auto side = part.Cell(part.pad, "3");
  const auto wall = [&] { return part.Node(part.pad, CKvMfBrpNode::kSheetMetalCell, {side}); };
  // A sheet metal cell without flags adds nothing to an identifier. One exists as soon as a named
  // cell stands above it or beside it.
  const std::pair<std::int32_t, bool> cases[] = {{part.Cell(part.pad, "0", {wall()}), true},
                                                 {part.Group(part.pad, {wall(), side}), true},
                                                 {wall(), false},
                                                 {part.Group(part.pad, {wall()}), false},
                                                 {part.Group(part.pad, {wall(), wall()}), false},
                                                 {part.Group(part.pad, {}), false}};
  std::vector<std::int32_t> faces;
  for (const auto& [node, hasOne] : cases) part.Names(node, faces.emplace_back(part.Face({})));
  PartNaming& naming = part.Finish();
  const CKvSolid body(static_cast<std::int32_t>(part.GetRecord().entities.size()) - 1, &part, nullptr);
  for (std::size_t i = 0; i < faces.size(); ++i) {
    // Tags start at 1 and these constructors take an index, hence the subtraction.
    const CKvFace face(faces[i] - 1, &part, &body);
    EXPECT_EQ(naming.NewPersistentID(face) != nullptr, cases[i].second) << i;
    EXPECT_EQ(naming.NewCompressedPersistentID(face) != nullptr, cases[i].second) << i;
  }
}

TEST(Identifiers, OfNodesThatDoubleWithEachLevelCostNoMoreThanTheNodes) {
  MadePart part;
  auto node = part.Cell(part.pad, "1");
  // Each level names the one below twice, so 100 levels written out in full would need about 2 to
  // the power of 100 groups. With references the text grows only with the number of levels.
  for (int level = 0; level < 100; ++level) node = part.Cell(part.pad, "1", {node, node});
  const auto face = part.Face({});
  part.pad.Lists(part.Labelled(part.Location("2(E,1)", {part.pad})).Record("VPMesh", "0001010203"));
  // The commas fix the order: the node is tied to its face, the part is finished, and then the
  // node is looked up.
  const CKvMfBrpNode* top = (part.Names(node, face), part.Finish(), part.block->FindNode(node));
  PartNaming& naming = part.GetPartNaming();
  // Without references the text is given up and left empty, and the plain identifier is likewise
  // missing; the forms with references still work.
  EXPECT_EQ(naming.GetNames().GenerateNodeText(top, false), "");
  EXPECT_EQ(naming.BuildPersistentID(*top).has_value(), false);
  EXPECT_EQ(naming.BuildCompressedPersistentID(*top).Decode(), 1);
  EXPECT_EQ(naming.GetHistoryColors().GetCellColor(part.Asked(face)).color, (KvRgb{1, 2, 3}));
  const std::string name = part.Header() + "B11.S." + Counted(naming.GetNames().GenerateNodeText(top, true));
  EXPECT_EQ(CKvPersistentNameResolver(name, part, true, true).GetResultTag(0), face);
}

}  // namespace
}  // namespace norvlumo::testing
