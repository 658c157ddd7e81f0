// A spec stream while it is filled: its dictionaries, and its entries in writing order.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "norvlumo/records/spec_dictionary.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

struct SpecStream {
  SpecDictionary dictionary;
  std::vector<std::unique_ptr<SpecEntry>> entries;

  // The object number of the entry appended next: its position, counted from 1.
  std::uint32_t NextObjectNumber() const { return static_cast<std::uint32_t>(entries.size()) + 1; }
  // The entry stays where it is; references to it hold until the stream is written.
  SpecEntry& Append(SpecEntry entry) {
    return *entries.emplace_back(std::make_unique<SpecEntry>(std::move(entry)));
  }
  // The entry with that object number, or null.
  SpecEntry* Find(std::uint32_t objectNumber) {
    return objectNumber == 0 || objectNumber > entries.size() ? nullptr : entries[objectNumber - 1].get();
  }
  // Throws std::out_of_range for a number that no entry has.
  SpecEntry& At(int objectNumber) { return *entries.at(static_cast<std::size_t>(objectNumber) - 1); }
};

// Every spec stream that a document can hold. A document fills those of its kind.
struct SpecStreams {
  SpecStream main;           // features of a part, structure of a product
  SpecStream selectionSets;  // part
  SpecStream annotations;    // 3D annotations
  SpecStream annotationStandard;
  SpecStream annotationCatalog;
  SpecStream partProduct;  // the product structure inside a part
  SpecStream materials;    // part or material document
  SpecStream productMaterials;
  SpecStream annotationExtension;  // product
  SpecStream productViews;
  SpecStream scenes;
  SpecStream sceneComponents;
  SpecStream newScenes;
  SpecStream sections;
  SpecStream partViews;
  SpecStream defaultView;  // the document default camera
};

}  // namespace norvlumo
