// Curves and surfaces of the real parts.
#pragma once

#include <cstdio>
#include <map>

#include "norvlumo/reader.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {

// Checks records that are spread evenly over those of their type: three in each part, or as many as
// NORVLUMO_RECORDS_PER_TYPE says. check(object) tells whether it had something to judge.
template <typename Make, typename Check>
void ForSomeRecords(Make make, Check check) {
  std::map<std::int32_t, int> checked;
  const char* wanted = std::getenv("NORVLUMO_RECORDS_PER_TYPE");
  const std::size_t perType = wanted ? std::stoul(wanted) : 3;
  for (const std::string& path : Samples(".CATPart")) {
    WholeDocument document(path);
    std::map<std::int32_t, std::vector<std::int32_t>> ofType;
    for (std::int32_t id = 0; const EntityRecord& record : document.GetRecord().entities) {
      ofType[record.type].push_back(id++);
    }
    for (const auto& [type, ids] : ofType) {
      for (std::size_t i = 0; i < ids.size(); i += (ids.size() + perType - 1) / perType) {
        const auto object = make(ids[i], &document, nullptr);
        if (!object) break;
        SCOPED_TRACE(path + ": type " + std::to_string(type) + ", record " + std::to_string(ids[i]));
        checked[type] += check(*object);
      }
    }
  }
  EXPECT_FALSE(checked.empty());
  for (const auto& [type, count] : checked) std::printf("type %d: %d records\n", type, count);
}

}  // namespace norvlumo::testing
