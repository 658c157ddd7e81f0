// A spec stream while it is filled: its dictionaries, and its entries in writing order.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/records/spec_dictionary.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

inline constexpr int kRootNumber = 2;  // of the tree's root, after the catalog manager

// Entries that follow each other and are bytes already. As records they take some fifteen times the room.
struct PackedEntries {
  std::size_t first;  // its place among the entries
  std::vector<std::uint8_t> objects, data;
  // Of each entry. They stay records, since their names take numbers when all else is written.
  std::vector<const std::vector<SpecAttrValueRecord>*> values;
};

// An entry of the type list, which streams have from V5R21 on.
struct ListedType {
  int catalog = 0;         // the document's link to it
  std::string definition;  // hex; empty where an object of the stream defines the type
  int object = 0;          // that object
};

struct SpecStream {
  using Run = std::span<std::unique_ptr<SpecEntry>>;

  SpecDictionary dictionary;
  std::map<std::string, int> instances;  // how many features of the tree have each name
  // By object number less 1. Null where they are packed, and where a number has no object: a product that is
  // written anew gives none to another one.
  std::vector<std::unique_ptr<SpecEntry>> entries;
  std::vector<PackedEntries> packed;
  std::set<std::vector<SpecAttrValueRecord>> packedValues;  // few of them differ

  // What is known when the entries are bytes; see SpecStamps.
  std::vector<std::uint32_t> changes;  // the last change of each object, by its number less 1
  std::map<int, int> catalogUses;      // how often objects name a catalog, by the document's link to it
  std::vector<int> listedCatalogs;     // the links that its catalog manager lists
  std::map<int, ListedType> types;     // by their numbers
  std::uint32_t firstLiteral = 0;      // the number of the first value, which spells out the zeros

  // The object number of the entry appended next. The stream tells the highest that it ever gave.
  std::uint32_t NextObjectNumber() const { return static_cast<std::uint32_t>(entries.size()) + 1; }
  // The entry stays where it is; references to it hold until it is packed or written.
  SpecEntry& Append(SpecEntry entry) {
    return *entries.emplace_back(std::make_unique<SpecEntry>(std::move(entry)));
  }
  // For an entry that is placed later.
  int TakeNumber() {
    entries.emplace_back();
    return static_cast<int>(entries.size());
  }
  // Puts an entry where its number belongs.
  void Place(SpecEntry entry) {
    const std::size_t number = entry.object.objectNumber;
    if (number > entries.size()) entries.resize(number);
    entries[number - 1] = std::make_unique<SpecEntry>(std::move(entry));
  }
  // The entry with that object number, or null.
  SpecEntry* Find(std::uint32_t objectNumber) {
    return objectNumber == 0 || objectNumber > entries.size() ? nullptr : entries[objectNumber - 1].get();
  }
  // Throws std::out_of_range where there is none.
  SpecEntry& At(int objectNumber) {
    SpecEntry* const entry = Find(static_cast<std::uint32_t>(objectNumber));
    if (entry == nullptr) throw std::out_of_range("no entry has that number");
    return *entry;
  }

  // Visits entries and runs of packed ones in writing order.
  void ForEach(auto visitEntry, auto visitPacked) {
    auto run = packed.begin();
    for (std::size_t i = 0; i < entries.size();) {
      if (run != packed.end() && run->first == i) {
        i += run->values.size();
        visitPacked(*run++);
      } else if (const auto& entry = entries[i++]) {
        visitEntry(*entry);
      }
    }
  }
  // Visits the named values of every entry.
  void ForEachValues(auto visit) {
    ForEach([&](const SpecEntry& entry) { visit(entry.attributeValues); },
            [&](const PackedEntries& run) {
              for (const auto* values : run.values) visit(*values);
            });
  }
  // The number of an object's last change; 0 while it has none.
  std::uint32_t ChangeOf(int objectNumber) const {
    const auto place = static_cast<std::size_t>(objectNumber) - 1;
    return place < changes.size() ? changes[place] : 0;
  }
  // The entries from that number on.
  Run From(std::uint32_t first) { return Run(entries).subspan(first - 1); }
  // Puts the bytes of their parts in the place of entries that stand after all packed ones.
  void Pack(Run run, std::span<const std::uint8_t> objects, std::span<const std::uint8_t> data);
  // The number after that of the last packed entry.
  std::uint32_t FirstAfterPacked() const;
  // Room that is enough for most streams, so that they are not moved while they are composed.
  std::size_t LikelySize() const;
  // The dictionary stays.
  void ClearEntries();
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
  SpecStream sectionLists;
  SpecStream partViews;
  SpecStream defaultView;  // the document default camera

  void ForEach(auto visit) const {
    for (const SpecStream* stream :
         {&main, &selectionSets, &annotations, &annotationStandard, &annotationCatalog, &partProduct,
          &materials, &productMaterials, &annotationExtension, &productViews, &scenes, &sceneComponents,
          &newScenes, &sections, &sectionLists, &partViews, &defaultView}) {
      visit(*stream);
    }
  }
};

}  // namespace norvlumo
