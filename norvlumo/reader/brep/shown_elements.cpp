#include "norvlumo/reader/brep/shown_elements.h"

#include <algorithm>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/core/base/checked_cursor.h"

using namespace norvlumo::releases;

void LoadSeeBodyLists(std::span<const std::uint8_t> bytes, V5ContainerStruct& record) {
  if (bytes.empty()) return;
  auto lists = std::make_unique<ShownElementLists>();
  norvlumo::CheckedCursor stream(bytes);
  for (std::size_t i = 0; !stream.AtEnd(); ++i) {
    norvlumo::CheckedCursor tags = stream.Part(std::uint64_t{4} * stream.Read<std::uint32_t>());
    if (i >= lists->size()) continue;
    while (!tags.AtEnd()) (*lists)[i].push_back(tags.Read<std::uint32_t>());
    std::ranges::sort((*lists)[i]);
  }
  record.shownElements = std::move(lists);
}

bool IsTagInShownLists(std::int32_t tag, EntityContext& document) {
  const V5ContainerStruct& record = document.GetRecord();
  if (!record.shownElements) return false;
  const auto isIn = [&](std::size_t list) {
    return std::ranges::binary_search((*record.shownElements)[list], static_cast<std::uint32_t>(tag));
  };
  if (isIn(0) || isIn(1) || isIn(2)) return true;
  return record.release == kR10 && isIn(3) && document.GetEntityFeatures().GetTagShownState(tag) == 1;
}

bool IsTagInNumberList(std::int32_t tag, const V5ContainerStruct& record) {
  return std::ranges::binary_search(record.numberList, static_cast<std::uint32_t>(tag));
}

bool GetEntityVisibility(std::int32_t entity, EntityContext& document) {
  const EntityRecord* body = GetEntityRecord(entity, document.GetRecord());
  return body != nullptr && !body->appendedBody &&
         IsTagInShownLists(static_cast<std::int32_t>(body->tag), document);
}
