// The grammars of the scene graph, and what they make of it. Each throws a CKvException at the first thing
// that it cannot read; the node at hand is dropped, and all before it stays. The scene borrows from the
// stream's bytes.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "norvlumo/reader/cgr/cgr_stream.h"
#include "norvlumo/reader/cgr/grammar/cell_attributes.h"
#include "norvlumo/reader/cgr/grammar/material_registry.h"
#include "norvlumo/reader/cgr/kv_cgr.h"

namespace norvlumo {

// What the opening of a CGR tells the grammars.
struct CgrLayout {
  Release release{};
  std::uint8_t byteOrder = 1;
  std::uint32_t describeVersion = 0;  // its release is V5R19 at most, also in later parts
  std::size_t sceneStart = 0;
  bool headerFlagX = false;     // V5R9: headers are one byte shorter
  bool headerFlag8 = false;     // V5R10: no ids and layers, full normals, indices of floats
  bool headerFlagZero = false;  // V5R10: a body of a file ends with its first list of edges
};

// A body whose faces and edges get their ids from "SurfacicReps".
struct IdentifierRecord {
  CKvBodyRep* body = nullptr;
  std::int32_t offset = 0;
  std::uint32_t extraFaces = 0;
  std::string primitiveKinds;  // 'f', 'e' and 'p', in the order of their first groups
};

struct CgrScene {
  bool isOfPart = false;  // then the attributes of cells are recorded
  MaterialRegistry materials;
  std::unique_ptr<CKvRep> root;
  std::vector<IdentifierRecord> identifiers;
  CgrCellAttributes attributes;
  CgrConsistency consistency;
  // V5R7.
  std::deque<CKvCgrRep> cgrReps;
  std::vector<std::unique_ptr<CKvCgrBodyInside>> cgrBodies;

  void RecordCell(std::uint32_t cell, std::uint32_t owner, const CKvGraphicAttributeSet& attribute) {
    if (isOfPart) attributes.AddCellAttributeRecord(cell, owner, attribute);
  }
  void RecordEntity(std::uint32_t entity, const CKvGraphicAttributeSet& attribute) {
    if (isOfPart) attributes.SetEntityGraphicAttribute(entity, attribute);
  }
};

void ParseDefaultGrammar(CKvCgrStream& stream, const CgrLayout& layout, CgrOwner& owner, CgrScene& scene);
void ParseRelease7Grammar(CKvCgrStream& stream, CgrScene& scene);
void ReadSurfacicIdentifiers(CKvCgrStream& stream, const CgrLayout& layout, CgrScene& scene);

inline constexpr const char* kIndexOutside = "Index outside the vertices @ CGR";

}  // namespace norvlumo
