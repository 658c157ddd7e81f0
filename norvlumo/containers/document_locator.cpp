#include "norvlumo/containers/document_locator.h"

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/errors.h"

namespace norvlumo {
namespace {

// A text behind its length in one or two bytes.
template <typename Length>
void AppendText(ByteBuffer& buffer, std::string_view text) {
  if (text.size() > static_cast<Length>(-1))
    throw FormatLimitError("the name of a linked document is too long");
  buffer.Number(static_cast<Length>(text.size())).Hex(TextToHex(text));
}

std::string LinkBody(const DocumentLocator& locator, LinkType type) {
  const std::vector<std::uint8_t> bytes = Compose(locator);
  std::string text = "E0020000000022";
  AppendHexNumber(text, static_cast<std::uint32_t>(type));
  text += "E0030000000022";
  AppendHexNumber(text, static_cast<std::uint32_t>(bytes.size()));
  return text + EncodeCharArray(BytesToHex(bytes));
}

std::string LinkEnd(std::uint32_t uses) {
  std::string text = "9F2200000000220000000023";
  AppendHexNumber(text, uses);
  return text + "2100002100009F";
}

}  // namespace

std::vector<std::uint8_t> Compose(const DocumentLocator& locator) {
  ByteBuffer file;
  file.U8(1);
  AppendText<std::uint8_t>(file, "File");
  AppendText<std::uint8_t>(file, locator.type);
  if (!locator.name.empty()) AppendText<std::uint16_t>(file, locator.name);
  if (file.Size() > 0xFFFF) throw FormatLimitError("the name of a linked document is too long");

  ByteBuffer bytes;
  if (locator.identifier.empty()) {
    bytes.Hex("016F").U32(0);
    AppendText<std::uint8_t>(bytes, "GenericLocate");
  } else {
    bytes.Hex("1103").Hex(locator.identifier).U32(0);
    AppendText<std::uint8_t>(bytes, "CATIA");
  }
  bytes.U32(static_cast<std::uint32_t>(8 + file.Size()));
  AppendText<std::uint8_t>(bytes, "DocId");
  bytes.U16(static_cast<std::uint16_t>(file.Size())).Raw(file.Bytes());
  return bytes.Take();
}

std::string PartLinkText(const DocumentLocator& locator, std::uint32_t usesOfLinkBefore, LinkType type) {
  return LinkEnd(usesOfLinkBefore) + LinkBody(locator, type);
}

std::string ProductLinkText(const DocumentLocator& locator, std::uint32_t uses, LinkType type) {
  return LinkBody(locator, type) + LinkEnd(uses);
}

}  // namespace norvlumo
