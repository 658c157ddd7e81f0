// Makes the first inputs of fuzz_stream: the small streams of documents, and the formatted texts in them.
//
//   split_streams TARGET_FOLDER PATH...
#include <algorithm>
#include <cstdio>
#include <functional>

#include "norvlumo/format/texts.h"
#include "norvlumo/reader.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "tests/fuzz/stream_input.h"
#include "tests/support/scratch_directory.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

// A stream above the first limit is dropped whole, while a formatted text is cut down to the
// second. Both count bytes.
constexpr std::size_t kLongestStream = 32'000, kLongestText = 600;
// These cover XML syntax: both kinds of quotes, a value without quotes, entities, a byte order
// mark, and closing tags whose case differs from the opening ones.
constexpr std::string_view kXmlTexts[] = {
    R"(<?xml version="1.0" encoding="UTF-8"?><!DOCTYPE a><a V='1' W="&lt;&#x41;">)"
    R"(<!-- b --><![CDATA[<]]><Na V="c"/>d &amp; &#66;<Buf>QQ==</Buf></a>)",
    R"(<TolerancingData><AnnotationSet><Na V="a"/></AnnotationSet><Annotations><TPS><Ty V="1"/></TPS>)"
    R"(</Annotations><ViewRoot><View><Id V="1;2;"/></View></ViewRoot></TolerancingData>)",
    "\xEF\xBB\xBF<a b c=d e = 'f'>\r\n\t<PRE> <g </PRE><h><i>\xC3\xA4\xE2\x82\xAC&quot;&apos;&gt;</H></a>",
};

// Its name tells its content, so that each is there once.
void WriteInput(const std::string& folder, std::string_view kind, Release release, std::string_view stream) {
  // The position in kStreamKinds becomes the first byte of the input, so reordering that table
  // changes what existing inputs mean. A container whose name is not in it writes nothing.
  const auto* row = std::ranges::find(kStreamKinds, kind);
  if (row == std::end(kStreamKinds) || stream.size() > kLongestStream) return;
  // These two bytes are the head that kStreamInputHead counts; "CGMGeom", for one, starts with 2.
  std::string input{static_cast<char>(row - kStreamKinds), static_cast<char>(Number(release))};
  input += stream;
  // The hash covers the head too, so the same stream under another release gets a file of its own.
  WriteWholeFile(folder + "/" + std::string(kind) + "_" + std::to_string(std::hash<std::string>()(input)),
                 input);
}

void SplitDocument(const std::string& path, const std::string& folder) {
  const WholeDocument document(path);
  const V5ContainerStruct& record = document.GetRecord();
  for (const ContainerEntry& container : record.containers) {
    const auto bytes = ReadContainerData(container, record);
    if (!bytes) continue;
    // The view needs bytes to stay alive until both inputs are written.
    const std::string_view stream = TextOf(*bytes);
    WriteInput(folder, container.name, record.release, stream);
    // The last font table counts. Its text is tried even if the stream around it was too long or
    // of an unlisted kind, and substr stops early where fewer than 600 bytes remain.
    if (const std::size_t text = stream.rfind("{{\\fonttbl"); text != stream.npos) {
      WriteInput(folder, kRtfKind, record.release, stream.substr(text, kLongestText));
    }
  }
}

}  // namespace
}  // namespace norvlumo::testing

int main(int argumentCount, char** arguments) {
  using namespace norvlumo::testing;
  using norvlumo::kR10;
  if (argumentCount < 2) return std::fputs("usage: split_streams TARGET_FOLDER PATH...\n", stderr), 2;
  // These texts come from no document, so they get a fixed release.
  for (const std::string_view text : kXmlTexts) WriteInput(arguments[1], kXmlKind, kR10, text);
  for (int i = 2; i < argumentCount; ++i) {
    for (const std::string& path : FindDocuments(arguments[i])) SplitDocument(path, arguments[1]);
  }
}
