// Knowledge parameters, of documents, bodies and features.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/memory/choices.h"

namespace norvlumo::memory {

struct SaidParameter {
  std::string name;
  int type = KvW_INTEGER;
  std::variant<bool, std::vector<int>, std::vector<double>, std::vector<std::string>> values;
  int current = 0;  // from 1; 0 is the first, too
  std::optional<std::array<double, 2>> range;

  SaidParameter(Choices& choices, std::string name);
  KvWParameter ForHost() const;
};

// "none" for none.
Value ValueOf(const KvParameterValues& values);
// Queries answer in the order in which the host said them.
void Compare(StoryTeller& story, std::string_view where, const std::vector<SaidParameter>& said,
             const std::vector<const CKvUserParameter*>& read);

}  // namespace norvlumo::memory
