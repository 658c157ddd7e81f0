// Identifiers of a face, an edge or a solid that outlast most changes: its persistent name as lists of
// numbers. A cell that several cells have merged into has a part for each of them, but merged groups of one
// feature can be missing: the compressed form has them all. Identifiers need their document no more, and the
// lists live as long as they do.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"

// A part lists, depth first, the features that made the cell, each followed by what tells the cell from the
// others of that feature. Nothing marks where one ends. The pieces into which a face was cut share an
// identifier, and so do the two halves of a cylinder.
class NORVLUMO_API CKvPersistentID : public CKvObject {
public:
  explicit CKvPersistentID(std::vector<std::vector<std::int32_t>> parts);

  // At least 1.
  std::int32_t GetCount() const { return static_cast<std::int32_t>(parts_.size()); }
  // False for a part without codes, and for an index outside the parts, which leaves the output.
  bool GetCodes(std::int32_t part, std::span<const std::int32_t>& codes) const;

private:
  std::vector<std::vector<std::int32_t>> parts_;
};

// It keeps the structure of the name, and refers back to what the name repeats. A list is
//
//   a  b  a words of bits  b words of bits  codes
//
// Bits count from the lowest of the first word. The first sequence has a bit for each code: 1 where it opens
// a group, as a feature or "S". The second has a 0 for each opening parenthesis and each code, and a 1 for
// each closing one. A code is a number, or the negated character "S", "#", "*", "+" or "-".
class NORVLUMO_API CKvCompressedPersistentID : public CKvObject {
public:
  // The whole name, such as "2(S(E,1A,3)(E,2B,1))", and its members where it has several. An empty name is
  // one that could not be generated.
  CKvCompressedPersistentID(std::string name, std::span<const std::string> members);

  // The number of parts; 0 without a name.
  std::int32_t Decode() const { return static_cast<std::int32_t>(parts_.size()); }
  // 1, or -1 for an index outside the parts.
  std::int32_t GetCodes(std::int32_t part, std::span<const std::int32_t>& codes) const;
  // Of the whole name. 1, or 0 without one.
  std::int32_t GetAllCodes(std::span<const std::int32_t>& codes) const;
  // Whether the codes spell the whole name.
  bool CompareDecodedText(std::span<const std::int32_t> codes) const;

private:
  std::string name_;
  std::vector<std::int32_t> whole_;
  std::vector<std::vector<std::int32_t>> parts_;
};
