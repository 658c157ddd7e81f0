// What a file is, which release wrote it, and the little that hosts ask of it without loading it.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/container/container_record.h"

struct DocumentProbe {
  static constexpr std::int32_t kOtherFormat = -1;
  static constexpr std::int32_t kNotOpened = -2;
  static constexpr std::int32_t kReleaseNotRead = -4;

  std::int32_t result = kOtherFormat;  // a DocumentKind, or one of the above
  std::int32_t release = -1;           // the V5 release; -1 undetermined, -2 unknown, -3 too new
  std::int32_t servicePack = -1;
  std::int32_t extensionStatus = 1;  // -1 when the extension names another kind
  std::int32_t byteOrder = -1;       // of a CGR: 0 big-endian, 1 little-endian
};

// What a document says about its last save. Texts are absent when it does not say.
struct LastSaveVersion {
  std::optional<std::string> version;
  std::optional<std::string> buildDate;  // of the V5 that saved it
  std::int32_t number = 0;               // when it was saved, in seconds since 1970; 0 before V5R12
  std::optional<std::string> minimalVersion;
};

// The identifier by which other documents link to a part or product.
struct MainContainerIdentifier {
  static constexpr std::int32_t kNotOpened = -1;
  static constexpr std::int32_t kOtherKind = -2;
  static constexpr std::int32_t kReleaseNotRead = -3;

  std::int32_t result = 0;  // or one of the above
  std::optional<std::array<std::uint8_t, 16>> identifier;
};

NORVLUMO_API DocumentProbe ProbeDocument(std::string_view path);
// The same of a record's file. The tables stay in the record, for whoever loads it.
NORVLUMO_API DocumentProbe ProbeDocument(V5ContainerStruct& record);
// Release and byte order of a flat CGR file; nothing for any other.
struct CgrProbe {
  std::int32_t release = 0;
  std::int32_t byteOrder = 0;
};
NORVLUMO_API std::optional<CgrProbe> ProbeCgrFile(std::string_view path);
NORVLUMO_API DocumentKind GetDocumentKindByExtension(std::string_view path);
NORVLUMO_API std::optional<LastSaveVersion> ReadLastSaveVersion(std::string_view path);
// The same of an open document.
NORVLUMO_API std::optional<LastSaveVersion> ReadVersionProperty(const V5ContainerStruct& record);
NORVLUMO_API std::optional<std::vector<std::uint8_t>> ReadPreviewStream(std::string_view path);
NORVLUMO_API MainContainerIdentifier ReadDocumentProperties(std::string_view path);
