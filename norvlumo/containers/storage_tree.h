// The storages and streams of a file: a tree, whose storages list what they hold. All are numbered from 2, in
// the order of the directory.
//
// "CATIA1" lists the streams and containers of a document, and the storage named after a container the
// streams of the container. Such a list, most significant byte first:
//
//   u32 length of the list, u32 number of the list's own stream, u32 count, entries, the highest number first
//   entry: u32 length, u32 number, u16 kind, u32 length of the name, name
//
// Names are 16-bit characters with a zero at the end.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/containers/container_object.h"
#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {

// The streams that every document and most containers have. Their names begin with a control character.
inline constexpr std::string_view kStorageProperty = "\003CATStorageProperty";
inline constexpr std::string_view kDocumentProperty = "\003CATDocumentProperty";
inline constexpr std::string_view kPropertySets = "\003CATPropertySets";
inline constexpr std::string_view kPreviewStream = "\005CATPreview";

enum class StorageKind : std::uint16_t { kStorage = 1, kStream = 2 };

class NameList {
public:
  explicit NameList(std::uint32_t ownNumber) { bytes_.U32(0).U32(ownNumber).U32(0); }

  NameList& Add(StorageKind kind, std::uint32_t number, std::string_view name);
  NameList& Stream(std::uint32_t number, std::string_view name) {
    return Add(StorageKind::kStream, number, name);
  }
  NameList& Storage(std::uint32_t number, std::string_view name) {
    return Add(StorageKind::kStorage, number, name);
  }
  std::vector<std::uint8_t> Take();

private:
  ByteBuffer bytes_{ByteOrder::kBig};
  std::uint32_t count_ = 0;
};

class StorageTree {
public:
  static constexpr std::uint32_t kOutermost = 2;

  struct Entry {
    StorageKind kind;
    std::uint32_t holder;  // the number of the storage that it stands in
    std::string name;
  };

  explicit StorageTree(std::string_view outermost) { AddStorage(kOutermost, outermost); }

  // The number of the storage, by which it is the holder of others.
  std::uint32_t AddStorage(std::uint32_t holder, std::string_view name);
  void AddStream(std::uint32_t holder, std::string_view name);

  const std::vector<Entry>& Entries() const { return entries_; }
  static constexpr std::uint32_t NumberAt(std::size_t place) {
    return static_cast<std::uint32_t>(place) + kOutermost;
  }

  // The stream of a storage. Throws std::logic_error when there is none of that name.
  ContainerStream ListOf(std::string_view storage) const;

private:
  std::vector<Entry> entries_;
};

}  // namespace norvlumo
