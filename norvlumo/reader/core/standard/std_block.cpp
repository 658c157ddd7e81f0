/*
 * Reads layers, filters and drafting standards from the bytes of a standard container.
 * LoadStdContainer marks the block as loaded and has ReadLayersAndFilters work at once: it jumps
 * to known setting names, takes the current layer and filter through ReadAttribute and the lists
 * through ReadObjects. The standards wait as raw bytes until GetStandards, behind the Find
 * queries, parses them once with a copy of the stream. Both readers stop quietly at a
 * CKvException; layers read by then stay, while the standards count as not loaded.
 */
#include "norvlumo/reader/core/standard/std_block.h"

#include <algorithm>
#include <array>

#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/lists.h"

namespace {

// The sections begin with their names: "_ENM", "_TYP", "_VAL".
constexpr std::uint8_t kSection = '_';
constexpr std::string_view kValueSection = "_VAL";
constexpr std::size_t kLengthWord = 4;  // before a stored text

// Parts and drawings of different ages spell the settings and classes in their own way.
using Spellings = std::array<std::string_view, 3>;
// The first spelling is the one searched for; a setting read under any of the three is accepted.
constexpr Spellings kCurrentLayer = {"CATStdLayersAndFilters.Current.Layer",
                                     "CATDftStdLayersAndFilters.Current.Layer",
                                     "CATLayersAndFilters.Current.Layer"};
constexpr Spellings kCurrentFilter = {"CATLayersAndFilters.Current.Filter",
                                      "CATStdLayersAndFilters.Current.Filter",
                                      "CATDftStdLayersAndFilters.Current.Filter"};
constexpr Spellings kLayerClass = {"CATStdLayersAndFilters.CATLayer", "CATDftStdLayersAndFilters.CATLayer",
                                   "CATLayer"};
constexpr Spellings kFilterClass = {"CATStdLayersAndFilters.CATLayersFilter",
                                    "CATDftStdLayersAndFilters.CATLayersFilter", "CATLayersFilter"};

bool IsOneOf(const StdString& name, const Spellings& spellings) {
  return name && std::ranges::find(spellings, *name) != spellings.end();
}

std::string_view TextOf(const StdString& text) { return text ? std::string_view(*text) : std::string_view(); }

template <typename Map>
auto Find(const Map& map, std::string_view name) {
  const auto found = map.find(name);
  return found == map.end() ? nullptr : &found->second;
}

}  // namespace

CKvStdBlock::CKvStdBlock(const V5ContainerStruct& record)
    : stream_(!record.drawing && record.options.foldLatin1 != 0) {}

void CKvStdBlock::ReadLayersAndFilters(std::span<const std::uint8_t> bytes) try {
  stream_.SetBuffer(bytes);
  stream_.Skip(8);
  if (stream_.ReadU32() == 0) return;
  StdString name = stream_.ReadString();
  // Goes on only if one of these names is listed. A missing name or the '_' of the next section
  // ends the search without one.
  while (name != "CATStdLayersAndFilters" && name != "CATDftStdLayersAndFilters") {
    if (!name || stream_.PeekU8() == kSection) return;
    name = stream_.ReadString();
  }

  stream_.SetPosition(0);
  const auto values = FindStringInStream(kValueSection);
  if (!values) return;
  // The offset counts from the value section and points at the text; stepping back four bytes lets
  // ReadString begin at the length. With the section at 200 and an offset of 60 the stream goes to
  // 256.
  const auto goTo = [&](std::string_view setting) {
    stream_.SetPosition(*values);
    const auto offset = FindStringInStream(setting);
    if (offset) stream_.SetPosition(*values + *offset - kLengthWord);
    return offset.has_value();
  };
  // The current layer is looked for under one of its names only.
  for (const std::string_view setting :
       {kCurrentFilter[0], kCurrentFilter[1], kCurrentFilter[2], kCurrentLayer[0]}) {
    if (goTo(setting)) ReadAttribute();
  }
  for (const std::string_view list :
       {"CATStdLayersAndFilters.Layers", "CATStdLayersAndFilters.LayersFilters"}) {
    if (goTo(list)) ReadObjects();
  }
} catch (const CKvException&) {
  // A document can do without the rest of its layers.
}

std::optional<std::size_t> CKvStdBlock::FindStringInStream(std::string_view text) const {
  const norvlumo::ByteCursor rest(stream_.GetRest());
  const std::string_view stored = norvlumo::TextOf(rest.Bytes());
  for (std::size_t at = stored.find(text); at != std::string_view::npos; at = stored.find(text, at + 1)) {
    if (text.size() <= kValueSection.size()) return at;
    // A longer name can begin with the text sought. "CATStdLayersAndFilters.Layers" has 29
    // characters and also matches the start of "CATStdLayersAndFilters.LayersFilters", but there
    // the length says 36, so the search goes on. The test of at keeps the subtraction from
    // wrapping below zero.
    if (at >= kLengthWord && rest.Peek<std::uint32_t>(at - kLengthWord) == text.size()) return at;
  }
  return std::nullopt;
}

// Reads one setting and moves past it even when its value is not wanted, because the next read
// starts where this one stops. Only the current layer and the current filter are kept.
bool CKvStdBlock::ReadAttribute() {
  const StdString name = stream_.ReadString();
  switch (stream_.ReadU8()) {
    case 0:
      break;
    case 1: {
      stream_.ReadString();
      const auto kind = stream_.ReadU8();
      if (kind == 1) {
        stream_.Skip(4);
        return false;
      }
      if (kind != 2) return true;
      stream_.Skip(4);
      const auto tag = stream_.ReadU8();
      if (tag == StdValueRecord::kTable || tag == StdValueRecord::kTables) {
        // Puts the tag back, since ReadObjects reads it again before the count of objects.
        stream_.Skip(-1);
        return false;
      }
      stream_.Skip(4);
      stream_.ReadString();
      stream_.Skip(4);
      return true;
    }
    default:
      return true;
  }
  stream_.Skip(5);
  const auto tag = stream_.ReadU8();
  switch (tag) {
    case 0:
      stream_.Skip(4);
      break;
    case StdValueRecord::kInteger: {
      stream_.Skip(4);
      const auto number = static_cast<std::int32_t>(stream_.ReadU32());
      if (IsOneOf(name, kCurrentLayer)) currentLayer_ = number;
      break;
    }
    case StdValueRecord::kReal:
      stream_.Skip(12);
      break;
    case StdValueRecord::kString: {
      stream_.Skip(4);
      StdString text = stream_.ReadString();
      if (IsOneOf(name, kCurrentFilter)) currentFilter_ = std::move(text);
      break;
    }
    case StdValueRecord::kIntegers:
      stream_.Skip(16);
      break;
    case StdValueRecord::kReals:
      // Multiplied in 64 bits: a damaged count of 536870912 would wrap to 0 in 32 bits and skip
      // nothing.
      stream_.Skip(std::int64_t{stream_.ReadU32()} * 8);
      break;
    case StdValueRecord::kStrings:
      for (auto count = stream_.ReadU32(); count > 0; --count) stream_.ReadString();
      break;
    case StdValueRecord::kMeasuredIntegers:
      stream_.Skip(17);
      break;
    default:
      break;
  }
  return true;
}

void CKvStdBlock::ReadObjects() {
  // The objects stand after the settings of their list. A byte that ends these may also begin the length of
  // another setting's name.
  const auto isAtEnd = [&] {
    const auto next = stream_.PeekU8();
    if (next != StdValueRecord::kTable && next != StdValueRecord::kTables && next != kSection) return false;
    // The byte alone does not decide. The letters "_VAL" give a large number and end the settings,
    // while a length of 95 starts with the same byte as '_' and is followed by a name.
    const auto length = stream_.ReadU32();
    stream_.Skip(-4);
    return length != StdValueRecord::kTables && length != kSection;
  };
  while (ReadAttribute() && !isAtEnd()) {
  }
  if (stream_.ReadU8() == kSection) return;
  const auto count = stream_.ReadU32();
  if (count == 0) return;
  const std::size_t first = stream_.GetPosition();
  // The class name of the first object decides for the whole list. The stream then goes back, as
  // that object is built from the same position.
  const StdString className = stream_.ReadString();
  stream_.SetPosition(first);
  const bool isFilter = IsOneOf(className, kFilterClass);
  const bool isLayer = IsOneOf(className, kLayerClass);
  for (std::uint32_t i = 0; i < count; ++i) {
    if (isLayer) {
      layers_.emplace_back(stream_);
      continue;
    }
    // Built even when it will be dropped, because building it moves the stream to the next object.
    // A filter without a shown name is left out, so later filters get lower indices than in the
    // stream.
    CKvStdLayersFilter filter(stream_);
    if (isFilter && filter.shownName) filters_.push_back(std::move(filter));
  }
}

const CKvStdBlock::Standards& CKvStdBlock::GetStandards() const {
  static const Standards kNone{};
  if (standards_) return *standards_;
  if (standardBytes_.empty()) return kNone;
  // Set before filling, because the CKvStdTYP and CKvStdVAL built there get this block and may
  // query it. Such a query then finds the part read so far instead of starting the filling anew.
  standards_ = std::make_unique<Standards>();
  try {
    FillStandards(*standards_);
  } catch (const CKvException&) {
    // Queries answer that the standards are not loaded.
  } catch (...) {
    standards_ = nullptr;  // the memory may hold them the next time
    throw;
  }
  // From here on the result is final, even after a cut stream: standards_ is set, so bytes that a
  // later ReadStandards brings are not parsed.
  standardBytes_ = {};
  return *standards_;
}

void CKvStdBlock::FillStandards(Standards& standards) const {
  constexpr std::int64_t kSectionName = 4;
  StdStream stream = stream_;
  stream.SetBuffer(standardBytes_);
  stream.Skip(8);
  if (stream.ReadU32() != 0) {
    do {
      stream.ReadString();
    } while (stream.PeekU8() != kSection);
  }

  stream.Skip(kSectionName);
  for (auto count = stream.ReadU32(); count > 0; --count) {
    CKvStdENM object(stream);
    if (!CKvStdENM::IsKeptEnum(TextOf(object.name))) continue;
    std::string key = *object.name;
    // The first object of a name stays; try_emplace ignores later ones.
    standards.enums.try_emplace(std::move(key), std::move(object));
  }
  std::string_view suffix;
  stream.Skip(kSectionName);
  for (auto count = stream.ReadU32(); count > 0; --count) {
    CKvStdTYP object(stream, *this);
    if (!CKvStdTYP::IsKeptType(TextOf(object.name), suffix)) continue;
    standards.types.try_emplace(std::string(suffix), std::move(object));
  }
  stream.Skip(kSectionName);
  for (auto count = stream.ReadU32(); count > 0; --count) {
    CKvStdVAL object(stream, *this);
    if (!CKvStdVAL::IsKeptOption(TextOf(object.name), suffix)) continue;
    standards.values.try_emplace(std::string(suffix), std::move(object));
  }
  // Reached only if nothing threw. Otherwise the maps may be partly filled, yet FindEnum, FindType
  // and FindValue answer null.
  standards.areLoaded = true;
}

// Tries the shown names first, then the three standard names. "All" thus becomes the index of "All
// visible" among the first three filters, or 1 when that text is not there.
std::int32_t CKvStdBlock::GetCurrentFilterIndex() const {
  if (!currentFilter_) return -1;
  const auto named = std::ranges::find(filters_, currentFilter_, &CKvStdLayersFilter::shownName);
  if (named != filters_.end()) return static_cast<std::int32_t>(named - filters_.begin());
  // The first three are there in every document, in the order of these names.
  constexpr std::array<std::pair<std::string_view, std::string_view>, 3> kStandardFilters{
      {{"None", "No filter applied"}, {"All", "All visible"}, {"Current", "Only Current layer visible"}}};
  for (std::size_t i = 0; i < kStandardFilters.size(); ++i) {
    if (currentFilter_ != kStandardFilters[i].first) continue;
    for (std::size_t filter = 0; filter < std::min(filters_.size(), kStandardFilters.size()); ++filter) {
      if (filters_[filter].shownName == kStandardFilters[i].second) return static_cast<std::int32_t>(filter);
    }
    // This may lie beyond filters_: with no filters read, "Current" still gives 2.
    return static_cast<std::int32_t>(i);
  }
  return -1;
}

const char* CKvStdBlock::GetFilterDefinition(std::int32_t filter) const {
  const CKvStdLayersFilter* found = norvlumo::ElementAt(filters_, filter);
  return found == nullptr || !found->definition ? nullptr : found->definition->c_str();
}

const CKvStdENM* CKvStdBlock::FindEnum(std::string_view name) const {
  return GetStandards().areLoaded ? Find(GetStandards().enums, name) : nullptr;
}
const CKvStdTYP* CKvStdBlock::FindType(std::string_view name) const {
  return GetStandards().areLoaded ? Find(GetStandards().types, name) : nullptr;
}
const CKvStdVAL* CKvStdBlock::FindValue(std::string_view name) const {
  return GetStandards().areLoaded ? Find(GetStandards().values, name) : nullptr;
}

const StdString* CKvStdBlock::GetEnumItem(std::string_view name, std::int32_t item) const {
  // Values are read while the standards are not loaded yet.
  const CKvStdENM* found = Find(GetStandards().enums, name);
  return found == nullptr || item < 1 ? nullptr : found->GetItem(item - 1);
}

// CKV_NOTHING means that the standards are not loaded, CKV_OBJECT_MISSING that the type, its field
// or a row's key field is not there. No table or no matching row is CKV_DONE with an empty record,
// so a caller has to look at found as well.
CKv_ERROR CKvStdBlock::FindTableValue(std::string_view value, std::string_view keyField,
                                      std::string_view keyText, std::string_view field,
                                      StdValueRecord& found) const {
  found = {};
  if (!GetStandards().areLoaded) return CKV_NOTHING;
  const CKvStdVAL* table = FindValue(value);
  if (table == nullptr || !table->typeName || table->value.tables.empty()) return CKV_DONE;
  const CKvStdTYP* type = FindType(*table->typeName);
  const StdValueRecord* standard = type == nullptr ? nullptr : Find(type->fields, field);
  if (standard == nullptr) return CKV_OBJECT_MISSING;
  for (const auto& row : table->value.tables) {
    const StdValueRecord* key = Find(row->fields, keyField);
    if (key == nullptr) return CKV_OBJECT_MISSING;
    const bool isText = key->tag == StdValueRecord::kString || key->tag == StdValueRecord::kStrings;
    if (!isText || key->strings.size() != 1 || key->strings[0] != keyText) continue;
    const StdValueRecord* own = Find(row->fields, field);
    found = own == nullptr ? *standard : *own;
    // The row's own value goes before the default of the type, but one of another kind keeps its
    // contents and loses its tag.
    if (found.tag != standard->tag) found.tag = 0;
    break;
  }
  return CKV_DONE;
}

CKvLayer* CKvStdBlock::NewLayerOfBlock() {
  // isLoaded_ serves as the index: false picks the first handle, made without a block, true the
  // second, made with this one. A handle taken before loading stays valid beside the later one.
  std::unique_ptr<CKvLayer>& layers = layerHandles_[isLoaded_];
  if (layers == nullptr) layers = std::make_unique<CKvLayer>(isLoaded_ ? this : nullptr);
  return layers.get();
}

CKvStdBlock* GetLoadedStdBlock(std::unique_ptr<CKvStdBlock>& block) {
  if (block && !block->IsLoaded()) block.reset();
  return block.get();
}

void LoadStdContainer(std::span<const std::uint8_t> bytes, const V5ContainerStruct& record,
                      std::unique_ptr<CKvStdBlock>& block) {
  if (!block) block = std::make_unique<CKvStdBlock>(record);
  // Set before reading, so a cut stream still leaves a block that GetLoadedStdBlock keeps.
  block->SetLoaded();
  block->ReadLayersAndFilters(bytes);
  if (record.options.loadAnnotations != 0 || record.drawing) block->ReadStandards(bytes);
}
