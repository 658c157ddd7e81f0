// Drafting parameters that a document keeps in its segment directory. The annotation reader falls back on
// them where the standard holds no setting.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/container/container_record.h"

// From a block of 6256 bytes.
struct StandardParameterRecord {
  std::array<float, 22> values{};
  std::array<std::uint8_t, 4> flags{};
  std::array<float, 4> pairValues{};
  std::uint8_t kind = 0;
  std::uint8_t variant = 0;
};

// From an entry of 312 bytes, the fields of a type in the order of their places.
struct DataBlockEntry {
  std::string name;
  std::int32_t kind = 1;
  std::array<std::uint32_t, 2> words{};
  std::array<std::uint8_t, 4> flags{};
  std::array<double, 8> reals{};
  std::array<std::uint32_t, 5> indexes{};
  std::array<std::uint8_t, 5> bytes{};
};

struct NORVLUMO_API DataBlock {
  // In the byte order of the document's header.
  explicit DataBlock(norvlumo::ByteOrder order) : order_(order) {}

  // These throw a CKvException for bytes that do not hold what they read.
  StandardParameterRecord ReadParameterBlock(std::span<const std::uint8_t> block) const;
  // Keeps the block with a name of at most 8 characters, if there is one.
  void ReadNamedParameterBlock(std::span<const std::uint8_t> blocks, std::string_view name);
  void ReadEntries(std::span<const std::uint8_t> list);

  // These answer 0 on a null block or one without a standard record.
  static double GetValue18(const DataBlock* block);
  static double GetValue19(const DataBlock* block);
  static double GetValue20(const DataBlock* block);
  static double GetValue21(const DataBlock* block);
  static bool GetPairValues(const DataBlock* block, std::int32_t& flag, double& first, double& second);

  std::vector<DataBlockEntry> entries;
  std::optional<StandardParameterRecord> standard;
  std::optional<StandardParameterRecord> named;

private:
  norvlumo::ByteOrder order_;
};

// Null for none, and for damaged ones. Parts have data blocks only when their "CATDrwCont" was read.
NORVLUMO_API std::unique_ptr<DataBlock> ReadDataBlocks(const V5ContainerStruct& record, bool hasDrafting);
