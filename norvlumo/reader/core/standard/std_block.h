// The drafting standard of a document: its layers and layer filters and, for annotations, the few standard
// settings that their readers ask for.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/standard/std_objects.h"

class NORVLUMO_API CKvStdBlock : public CKvObject {
public:
  explicit CKvStdBlock(const V5ContainerStruct& record);

  // A stream that is cut leaves what was read before the end.
  void ReadLayersAndFilters(std::span<const std::uint8_t> bytes);
  // The bytes are kept for the first query for one of the standards, which few documents get. A stream that
  // is cut leaves the standards not loaded.
  void ReadStandards(std::span<const std::uint8_t> bytes) {
    standardBytes_.assign(bytes.begin(), bytes.end());
  }

  bool IsLoaded() const { return isLoaded_; }
  void SetLoaded() { isLoaded_ = true; }

  std::span<const CKvStdLayer> GetLayers() const { return layers_; }
  std::span<const CKvStdLayersFilter> GetFilters() const { return filters_; }
  std::int32_t GetCurrentLayer() const { return currentLayer_; }
  std::int32_t GetCurrentFilterIndex() const;
  const char* GetFilterDefinition(std::int32_t filter) const;

  const CKvStdENM* FindEnum(std::string_view name) const;
  const CKvStdTYP* FindType(std::string_view name) const;
  const CKvStdVAL* FindValue(std::string_view name) const;
  // Items are counted from 1.
  const StdString* GetEnumItem(std::string_view name, std::int32_t item) const;
  // A field of the row whose key field holds the key text, or the field's default. Where the two differ in
  // kind, the field's tag is 0.
  CKv_ERROR FindTableValue(std::string_view value, std::string_view keyField, std::string_view keyText,
                           std::string_view field, StdValueRecord& found) const;

  // What was kept of the standards as text, for diagnosis. Each closes its file; false when it was not
  // written.
  bool ListEnums(norvlumo::platform::FileHandle file) const;
  bool ListTypes(norvlumo::platform::FileHandle file) const;
  bool ListValues(norvlumo::platform::FileHandle file) const;

  // Owned by the block. The same at every call, once it is loaded.
  CKvLayer* NewLayerOfBlock();

private:
  struct Standards {
    std::map<std::string, CKvStdENM, std::less<>> enums;
    std::map<std::string, CKvStdTYP, std::less<>> types;
    std::map<std::string, CKvStdVAL, std::less<>> values;
    bool areLoaded = false;
  };
  // While they are read: those that have been.
  const Standards& GetStandards() const;
  void FillStandards(Standards& standards) const;

  // The offset of a text from the stream's position. One that is longer than the name of a section counts
  // only after its length.
  std::optional<std::size_t> FindStringInStream(std::string_view text) const;
  // False at the end of a list.
  bool ReadAttribute();
  void ReadObjects();

  StdStream stream_;
  std::vector<CKvStdLayer> layers_;
  std::vector<CKvStdLayersFilter> filters_;
  StdString currentFilter_;
  std::int32_t currentLayer_ = -1;
  mutable std::vector<std::uint8_t> standardBytes_;
  mutable std::unique_ptr<Standards> standards_;
  std::array<std::unique_ptr<CKvLayer>, 2> layerHandles_;  // the second of the loaded block
  bool isLoaded_ = false;
};

// The block, or null after deleting one that was never filled.
NORVLUMO_API CKvStdBlock* GetLoadedStdBlock(std::unique_ptr<CKvStdBlock>& block);

NORVLUMO_API void LoadStdContainer(std::span<const std::uint8_t> bytes, const V5ContainerStruct& record,
                                   std::unique_ptr<CKvStdBlock>& block);
