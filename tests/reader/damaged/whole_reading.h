// Everything that the reader can be asked about a file.
#pragma once

#include <cstddef>
#include <string>

class CKvSpecBlock;
struct V5ContainerStruct;

namespace norvlumo::testing {

struct Findings {
  std::string failure;  // empty for a whole document
  std::size_t objects = 0;
  std::size_t entities = 0;
  std::size_t layers = 0;
  std::size_t filters = 0;
  std::size_t links = 0;
  std::size_t previewBytes = 0;

  friend bool operator==(const Findings&, const Findings&) = default;
};

// Probe, preview, properties, links, the full load, and every query of what it gave.
Findings ReadEverything(const std::string& path);

// The answers are dropped: what counts is that each comes, and from memory that is the reader's to read.
void AskEverything(CKvSpecBlock& block);
void AskEveryEntity(const V5ContainerStruct& record);
// Reads a text to its end.
void Touch(const char* text);

}  // namespace norvlumo::testing
