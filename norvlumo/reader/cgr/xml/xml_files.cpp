// XML from and to files, in UTF-8, UTF-16 or the system's own text.
#include <cstdio>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/platform/code_pages.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/platform/process.h"
#include "norvlumo/reader/cgr/xml/xml_node.h"
#include "norvlumo/reader/core/base/text_conversion.h"

namespace norvlumo {
namespace {

std::optional<std::string> ReadTextFile(std::string_view path) {
  const auto bytes = platform::ReadFile(path);
  if (!bytes) return std::nullopt;
  return std::string(bytes->begin(), bytes->end());
}

// In the encoding of the settings, without a signature.
std::optional<std::string> DecodeFile(std::string_view bytes) {
  if (!CurrentXmlOptions().guessesUnicode || !platform::LooksLikeUtf16(bytes)) {
    return std::string(bytes.substr(bytes.starts_with(kUtf8Signature) ? kUtf8Signature.size() : 0));
  }
  if (bytes.starts_with("\xFF\xFE") || bytes.starts_with("\xEF\xFF")) bytes.remove_prefix(2);
  std::u16string units(bytes.size() / 2, u'\0');
  for (std::size_t i = 0; i < units.size(); ++i)
    units[i] = LoadNumber<char16_t>(&bytes[2 * i], ByteOrder::kLittle);
  return CurrentXmlOptions().isUtf8 ? WideToUtf8(units) : platform::Utf16ToSystemText(units);
}

}  // namespace

CKvXmlNode CKvXmlNode::ParseFile(std::string_view path, std::string_view tag, KvXmlResult* result) {
  const auto bytes = ReadTextFile(path);
  const auto text = bytes && !bytes->empty() ? DecodeFile(*bytes) : std::nullopt;
  if (text) return ParseText(text->c_str(), tag, result);
  if (result != nullptr)
    *result = {!bytes ? XmlError::kFileNotFound : bytes->empty() ? XmlError::kEmpty : XmlError::kConversion};
  return {};
}

CKvXmlNode CKvXmlNode::OpenFileChecked(std::string_view path, std::string_view tag) {
  if (const auto bytes = ReadTextFile(path)) {
    CurrentXmlOptions().isUtf8 = GuessUtf8(std::string_view(*bytes).substr(0, 200), true);
  }
  KvXmlResult result;
  const CKvXmlNode top = ParseFile(path, tag, &result);
  if (result.error == XmlError::kNone) return top;
  std::string message = "XML Parsing error inside file '" + std::string(path) + "'.\n" +
                        GetErrorText(result.error) + "\nAt line " + std::to_string(result.line) +
                        ", column " + std::to_string(result.column) + ".\n";
  if (result.error == XmlError::kFirstTagNotFound)
    message += "First Tag should be '" + std::string(tag) + "'.\n";
  platform::ShowErrorMessage("XML Parsing error", message);
  return {};
}

XmlError CKvXmlNode::WriteFile(std::string_view path, const char* encoding, bool isFormatted) const {
  platform::FileHandle file = platform::OpenFile(path, "wb");
  if (!file) return XmlError::kCannotOpen;
  const bool isUtf8 = CurrentXmlOptions().isUtf8 || (encoding == nullptr && !IsDeclaration());
  std::string text(isUtf8 ? kUtf8Signature : "");
  if (!IsDeclaration())
    text += std::string("<?xml version=\"1.0\" encoding=\"") + (isUtf8 ? "utf-8" : encoding) + "\"?>\n";
  text += CreateText(isFormatted);
  const bool isWritten = std::fwrite(text.data(), 1, text.size(), file.get()) == text.size();
  return platform::CloseFile(std::move(file)) && isWritten ? XmlError::kNone : XmlError::kCannotWrite;
}

}  // namespace norvlumo
