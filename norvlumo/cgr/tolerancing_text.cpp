// The description of annotations and view planes: XML in one of three forms. The forms are patterns, in which
// a name in braces stands for a value.
#include <zlib.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <initializer_list>
#include <string>

#include "norvlumo/cgr/annotations.h"
#include "norvlumo/format/base64.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/records/errors.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

// Fill expands head, annotation, between, view and member. The end is appended as it stands, so a
// name in braces there would reach the output unreplaced. One copy of member per annotation
// gathers in the list of its view.
struct XmlForm {
  std::string_view head, annotation, between, view, end;
  std::string_view member, noMembers;  // the annotations of a view
  std::string_view withoutText;        // in a name
  char separator;                      // of coordinates
};

constexpr XmlForm kAttributeLists{
    R"(<TolerancingData Ver = "{version}"><AnnotationSet><A T = "S" V = "Annotation Set.1"/><A T = "S" V = "ISO"/>)"
    R"(<A T = "I" V = "0"/><A T = "I" V = "1"/><A T = "S" V = " "/></AnnotationSet><Annotation>)",
    R"(<TPS><A T = "I" V = "{type}"/><A T = "D" V = "1e-005"/><A T = "S" V = "{name}"/>)"
    R"(<A T = "I" V = "{ordinal}"/><A T = "I" V = "0"/><A T = "I" V = "0"/><A T = "I" V = "1"/>)"
    R"(<A T = "S" V = " "/><A T = "S" V = "{text}"/><TId><A T = "I" V = "{view}"/></TId><Gr/></TPS>)",
    R"(</Annotation><View>)",
    R"(<TPSView><A T = "I" V = "1"/><A T = "S" V = "Front View.{view}"/><A T = "I" V = "{view}"/>)"
    R"(<A T = "S" V = " "/><TPSId>{members}</TPSId><Mt><A T = "S" V = "{x};{y}"/><A T = "S" V = "{origin}"/>)"
    R"(</Mt></TPSView>)",
    R"(</View><TTRSRoot><TTRS><A T = "S" V = "User Surface.1"/><A T = "I" V = "1"/><GId>)"
    R"(<A T = "S" V = ";2;15;16;148;135"/></GId></TTRS></TTRSRoot><ReferenceFrame/><CaptureRoot/>)"
    R"(</TolerancingData>)",
    R"(<A T = "I" V = "{number}"/>)",
    R"(<A T = "I" V = ""/>)",
    " ",
    ';'};

// The members of a view are plain text inside one attribute: annotations 1 and 3 give Id V="
// 1;3;", and a view without any gives a single space.
constexpr XmlForm kElements{
    R"(<TolerancingData version="{version}"><AnnotationSet><Na V="Annotation Set.1"/><Sd V="ISO"/><Ty V="0"/>)"
    R"(<St V="1"/><Ui V="22"/></AnnotationSet><Annotations>)",
    R"(<TPS><Ty V="{type}"/><Va V="0"/><Na V="{name}"/><In V="{ordinal}"/><De V="0"/><Re V="0"/><St V="1"/>)"
    R"(<Ui V="23"/><At V="{text}"/><Tr V=" {view};"/><Gr V=" "/></TPS>)",
    R"(</Annotations><ViewRoot>)",
    R"(<View><Ty V="1"/><Na V="Front View.{view}"/><In V="{view}"/><Ui V="24"/><Id V=" {members}"/>)"
    R"(<Mt><Ma V="{x};{y}"/><Ma V="{origin}"/></Mt></View>)",
    R"(</ViewRoot><TTRSRoot><TTRS><Na V="User Surface.1"/><In V="1"/><Ui V="21"/><Gd>)"
    R"(<Ge V=";2;16;15;115;135"/></Gd></TTRS></TTRSRoot><ReferenceFrame/><CaptureRoot/><CGRoot/>)"
    R"(</TolerancingData>)",
    "{number};",
    "",
    "",
    ';'};

// Only this form has {node} and {count}. Its annotations ask for neither ordinal nor view, and
// Fill passes over values that a pattern does not name.
constexpr XmlForm kWithNodes{
    R"(<Functional_Tolerancing_Annotation version="{version}"><AnnotationSet Standard="ISO">)"
    R"(<TPSId Name="Annotation Set.1" Uuid="22"/><TPSLoc Type="0" Id="" Status="1"/></AnnotationSet>)"
    R"(<RootTPSs Size="{count}">)",
    R"(<TPS Val="0" Def="0" Ref="0" Att="{text}"><TPSId Name="{name}" Uuid="23"/>)"
    R"(<TPSLoc Type="{type}" Id="1" Status="1"/><TTRS>1 </TTRS><Grou/><Rep Type="3"><Buf>{node}</Buf></Rep></TPS>)",
    R"(</RootTPSs><RootViews Size="{count}">)",
    R"(<TPSView><TPSId Name="Front View.{view}" Uuid="24"/><TPSLoc Type="1" Id="1" Status=""/>)"
    R"(<TPSs>{members}</TPSs><Math><Or>{origin} </Or><No>{x}</No><Di>{y}</Di></Math>)"
    R"(<Rep Type="3"><Buf>{node}</Buf></Rep></TPSView>)",
    R"(</RootViews><RootTTRSs Size="1"><TTRS><TPSId Name="User Surface.1" Uuid="21"/>)"
    R"(<TPSLoc Type="" Id="1" Status=""/><GeoP>0 2 15 16 148 10000 </GeoP></TTRS></RootTTRSs>)"
    R"(<RootRefs Size="0"/><RootCGs Size="0"/><RootCaps Size="0"/></Functional_Tolerancing_Annotation>)",
    "{number} ",
    "",
    "",
    ' '};

// The form with nodes must begin at the same release at which Node starts to return text and
// Blocks to pack. Otherwise the nodes would be missing from the XML or have no place in it.
constexpr ByRelease<const XmlForm*> kXmlForm{
    {kR10, &kAttributeLists}, {kR15, &kElements}, {kFirstPackedAnnotations, &kWithNodes}};
constexpr ByRelease<std::string_view> kXmlVersion{{kR10, "51401"}, {kR15, "51500"}, {kR16, "51600"},
                                                  {kR17, "51704"}, {kR18, "51803"}, {kR19, "51900"}};

// A compressed description of its own, for readers that are too old for the one after it.
constexpr std::string_view kNoticeToOldReaders =
    "FF1C010000BA78DA858F4D0B82401086FFCAB0F7D28AA2831F0821085181D65506770D416765DD8DFAF78D9145A78E33"
    "F3BC1F13C4F7AE859B3243A329148BB92F4051A56543D750385BCFB602E228481D5596116CCB42B7CA20554C940991B6"
    "381EE03279AC971B9F5D726B14769FED4244C197CE95650049A291A1C8F263B9DA31509CF24CC2013B158A330DAEEFB5"
    "B14A4EFD40D790160948B428E0EC1A39FA7A2FDD5E57503C7A167276C687B1015A37BC11EF279CE7BF1F454F5AFD6035"
    "01";

struct AnnotationKindRow {
  std::string_view nameStem, type;
};
// Indexed by the annotation type of the host less one, so the order of the rows matters: type 3
// finds "Geometrical Tolerance." and is written as 4.
constexpr AnnotationKindRow kKindRows[kAnnotationKinds] = {
    {"Text.", "1"},         {"Flag Note.", "2"},     {"Geometrical Tolerance.", "4"},
    {"Simple Datum.", "5"}, {"Datum Target.", "35"}, {"Roughness.", "29"}};

using NamedText = std::pair<std::string_view, std::string_view>;

// Every name in the pattern has to be among the values, as the found entry is read at once. Values
// are copied and not scanned again, so braces in an annotation's text survive. Special characters
// have to be escaped by the caller.
void Fill(std::string& xml, std::string_view pattern, std::initializer_list<NamedText> values) {
  for (std::size_t open; (open = pattern.find('{')) != std::string_view::npos;) {
    const std::size_t close = pattern.find('}', open);
    xml += pattern.substr(0, open);
    xml += std::ranges::find(values, pattern.substr(open + 1, close - open - 1), &NamedText::first)->second;
    pattern.remove_prefix(close + 1);
  }
  xml += pattern;
}

// One pass over the characters, so the ampersand of an entity just written is not escaped again.
// The two tables run in parallel and must keep the same order.
std::string Escaped(std::string_view text) {
  constexpr std::string_view kSpecial = "&<>\"'";
  constexpr std::string_view kEntities[] = {"&amp;", "&lt;", "&gt;", "&quot;", "&apos;"};
  std::string escaped;
  for (const char& character : text) {
    const std::size_t special = kSpecial.find(character);
    escaped += special == std::string_view::npos ? std::string_view(&character, 1) : kEntities[special];
  }
  return escaped;
}

// Null without one.
const char* FirstTextOf(const KvWCGRAnnotation& annotation) {
  for (const KvWCGRGraphicPrimitive* primitive :
       HostItems(annotation.primitives, annotation.primitiveCount)) {
    // The tag has to be tested before the cast, because only text primitives have the derived type
    // read below.
    if (primitive->primitiveType != kCgrText) continue;
    const char* text = static_cast<const KvWCGR2DGeometricText*>(primitive)->text;
    if (HasText(text)) return text;
  }
  return nullptr;
}

// Its first bytes, cut between characters.
std::string ShortText(std::string_view text) {
  // Counted in bytes. The loop steps back while the first byte left out is a UTF-8 continuation
  // byte: five letters and a two-byte character are cut to the five letters, not through the
  // character.
  std::size_t length = 6;
  if (text.size() < length) return std::string(text);
  while (length < text.size() && (text[length] & 0xC0) == 0x80) --length;
  return std::string(text.substr(0, length)) + " ...";
}

// The matrix is held in rows of four, of which the first three are taken: row 3 reads elements 12
// to 14. With ';' a row of 1, 0, 0 becomes 1.00000000;0.00000000;0.00000000.
std::string RowText(const CgrMatrix& matrix, std::size_t row, char separator) {
  std::string text;
  for (const double value : std::span(matrix.elements).subspan(4 * row, 3)) {
    char digits[64];
    if (!text.empty()) text += separator;
    text.append(digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, 8).ptr);
  }
  return text;
}

// Serves one call of Blocks, since the text, the streams, the ordinals and the member lists only
// grow. It refers to the vectors of the document, which has to outlive it.
class TolerancingWriter {
public:
  TolerancingWriter(const CCatiaV5File& document, Release release)
      : annotations_(document.cgrAnnotations), planes_(document.cgrViewPlanes), release_(release) {}

  // Gives a single compressed block from the first packed release on, and before it four: the
  // description with its length, the annotation nodes, the plane nodes and a zero byte.
  // Annotations come before views because AddAnnotation fills the member lists that AddView reads.
  std::vector<std::vector<std::uint8_t>> Blocks() {
    AppendCount(annotationNodes_, annotations_.size());
    AppendCount(planeNodes_, planes_.size());
    Fill(xml_, form_.head,
         {{"version", kXmlVersion[release_]}, {"count", std::to_string(annotations_.size())}});
    for (std::size_t i = 0; i < annotations_.size(); ++i) AddAnnotation(annotations_[i], i + 1);
    Fill(xml_, form_.between, {{"count", std::to_string(planes_.size())}});
    for (std::size_t i = 0; i < planes_.size(); ++i) AddView(planes_[i], i + 1);
    xml_ += form_.end;

    if (release_ >= kFirstPackedAnnotations) return {Packed()};
    // One release stores the XML as hex digits, with a line break at its end. The length written
    // below is that of the stored form, so there it counts digits and not bytes of XML.
    const std::string stored = release_ == kFirstNewCgrLayout ? BytesToHex(xml_ + '\n') : xml_;
    ByteBuffer description;
    return {AppendLongCount(description, stored.size()).Text(stored).Take(),
            annotationNodes_.Take(),
            planeNodes_.Take(),
            {0}};
  }

private:
  void AddAnnotation(const KvWCGRAnnotation& annotation, std::size_t number) {
    // Hosts count kinds and planes from 1, the arrays from 0. The caller has to make sure that the
    // type is within 1 to kAnnotationKinds and that the plane id is in the list.
    const auto kind = static_cast<std::size_t>(annotation.annotationType - 1);
    const auto view = static_cast<std::size_t>(annotation.viewPlaneId - 1);
    const char* text = FirstTextOf(annotation);
    const std::string ordinal = std::to_string(++ordinals_[kind]);
    std::string name(kKindRows[kind].nameStem);
    // The second flag note with the text Surface is called Flag Note.2 (Surfac ...), as each kind
    // counts for itself. Without a text the parentheses hold a space in the first form and nothing
    // in the others.
    name.append(ordinal).append(" (").append(text == nullptr ? std::string(form_.withoutText)
                                                             : ShortText(text)) += ')';
    const std::string node = Node(annotationNodes_, [&](ByteBuffer& bytes) {
      AppendAnnotationNode(bytes, annotation, planes_[view], release_);
    });
    // Escaping comes after ShortText has cut the text; the other way round the cut could split an
    // entity.
    Fill(xml_, form_.annotation,
         {{"type", kKindRows[kind].type},
          {"name", Escaped(name)},
          {"ordinal", ordinal},
          {"text", Escaped(TextOrEmpty(text))},
          {"view", std::to_string(view + 1)},
          {"node", node}});
    Fill(members_[view], form_.member, {{"number", std::to_string(number)}});
  }

  void AddView(const KvWCGRViewPlane& plane, std::size_t number) {
    const std::string_view members = members_[number - 1];
    // The members go in unescaped, because in the first form they are markup themselves. Of the
    // matrix, row 2 is not written.
    Fill(xml_, form_.view,
         {{"view", std::to_string(number)},
          {"members", members.empty() ? form_.noMembers : members},
          {"x", RowText(plane.firstTransformation, 0, form_.separator)},
          {"y", RowText(plane.firstTransformation, 1, form_.separator)},
          {"origin", RowText(plane.firstTransformation, 3, form_.separator)},
          {"node",
           Node(planeNodes_, [&](ByteBuffer& bytes) { AppendViewPlaneNode(bytes, plane, release_); })}});
  }

  // A node goes to the stream of its kind, or becomes a scene of its own in the text that this gives.
  template <typename AppendNode>
  std::string Node(ByteBuffer& stream, AppendNode appendNode) const {
    // The forms of these releases have no {node}, so the empty text given here goes nowhere.
    if (release_ < kFirstPackedAnnotations) {
      appendNode(stream);
      return {};
    }
    ByteBuffer scene;
    appendNode(AppendLongCount(scene.Text("V5SceneGraph").U8(1), kCgrReleaseCode[release_]));
    scene.U8(255);
    return EncodeBase64(scene.PadTo(3).Bytes());
  }

  std::vector<std::uint8_t> Packed() const {
    constexpr int kLevel = 8;
    const auto size = static_cast<uLong>(xml_.size());
    // Both limit and result: compress2 reads the room in the buffer from it and puts the packed
    // length there, which is why only that many bytes are taken below.
    uLongf packedSize = compressBound(size);
    std::vector<std::uint8_t> packed(packedSize);
    if (compress2(packed.data(), &packedSize, reinterpret_cast<const Bytef*>(xml_.data()), size, kLevel) !=
        Z_OK)
      throw WriteError("the annotations cannot be compressed");
    ByteBuffer block;
    AppendLongCount(AppendLongCount(block.Hex(kNoticeToOldReaders), size), packedSize);
    return block.Raw(std::span(packed).first(packedSize)).Take();
  }

  const std::vector<KvWCGRAnnotation>& annotations_;
  const std::vector<KvWCGRViewPlane>& planes_;
  const Release release_;
  // Members are initialised in the order of declaration, so release_ has to stay above this one,
  // and planes_ above members_.
  const XmlForm& form_ = *kXmlForm[release_];
  std::string xml_ = R"(<?xml version="1.0" encoding="utf-8" ?>)";
  ByteBuffer annotationNodes_;
  ByteBuffer planeNodes_;
  std::array<int, kAnnotationKinds> ordinals_{};
  // A number is no string, so the braces call the constructor with a size and give one empty list
  // per view.
  std::vector<std::string> members_{planes_.size()};  // of each view
};

}  // namespace

std::vector<std::vector<std::uint8_t>> AnnotationBlocks(const CCatiaV5File& document, Release release) {
  return TolerancingWriter(document, release).Blocks();
}

}  // namespace norvlumo
