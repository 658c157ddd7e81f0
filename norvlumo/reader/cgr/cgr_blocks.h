// A CGR from V5R12 is a container file of its own. Stream 0 lists the containers, and each container's
// stream lists its children: "SceneGraph" holds "MainDataStream", and so on.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/reader/core/container/container_record.h"

namespace norvlumo {

inline constexpr const char* kUnreadableCgr = "Error while reading CGR data";
inline constexpr std::string_view kMainDataStream = "MainDataStream";

struct CKvCGRContainer {
  std::string name;
  std::uint32_t id = 0;  // of its stream
  std::vector<CKvCGRContainer> children;

  // The first of that name, or null.
  const CKvCGRContainer* FindChild(std::string_view childName) const;
};

// What cannot be read throws a CKvException.
class CgrBlocks {
public:
  // Borrows the bytes. Nothing when the directory is damaged.
  static std::optional<CgrBlocks> ParseBlockDirectory(std::span<const std::uint8_t> data);
  void ParseContainerTree();

  // A child of the root, or with a second name its child.
  const BlockStream* FindBlock(std::string_view name, std::string_view childName = {}) const;
  // The main stream of the first container of that name, at any depth.
  const BlockStream* FindContainerStream(std::string_view containerName) const;
  // The last stream, but never stream 0, whose name holds the text.
  const BlockStream* FindStreamFromEnd(std::string_view text) const;

  // With a zero after the bytes, which the grammars look at. A null stream cannot be read; the failure tells
  // the container.
  std::vector<std::uint8_t> ReadStreamData(const BlockStream* stream, std::string_view container) const;

private:
  void ParseChildren(CKvCGRContainer& container, std::vector<bool>& visited, int depth) const;
  const BlockStream* StreamOf(const CKvCGRContainer* container) const;

  std::span<const std::uint8_t> data_;
  std::vector<BlockStream> streams_;
  CKvCGRContainer root_{"MAIN", 0, {}};
};

}  // namespace norvlumo
