// A document of a few bytes: a header whose field at offset 8 takes the directory's place, a body, a
// directory. It can be told to fail.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/session/document.h"

namespace norvlumo::testing {

class SmallDocument : public CCatiaV5File {
public:
  enum class Failure { kNone, kMain, kOptional, kDirectory, kFullDisk };

  explicit SmallDocument(std::string_view outputPath, Failure failure = Failure::kNone) : failure_(failure) {
    kind = DocumentKind::kPart;
    path = outputPath;
    output.Open(path);
  }
  ~SmallDocument() override {
    if (ended != nullptr) ended->push_back(path);
  }

  int WriteMainContainers() override {
    if (failure_ == Failure::kFullDisk) WriteMuch();
    return Write("V5_CFV2\0....body", Failure::kMain);
  }
  int WriteOptionalContainers() override { return Write("properties", Failure::kOptional); }
  int WriteContainerDirectory() override { return Write("directory", Failure::kDirectory); }

  std::vector<std::string>* ended = nullptr;  // takes the path when the document ends

private:
  template <std::size_t Size>
  int Write(const char (&text)[Size], Failure failure) {
    if (failure_ == failure) throw std::runtime_error("told to fail");
    output.Append({reinterpret_cast<const std::uint8_t*>(text), Size - 1});
    return 1;
  }
  void WriteMuch() {
    const std::vector<std::uint8_t> block(1 << 20);
    output.Append(block);
  }

  Failure failure_;
};

}  // namespace norvlumo::testing
