// The naming stream, and what it tells of each cell.
#include <memory>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {

void AskNaming(const WholeDocument& document, Report& report) {
  const auto [scopes, nodes] = document.CountNamingRecords();
  // Both counts are written as soon as either is above zero, so 0 scopes and 5 nodes still give a
  // "scopes" of 0.
  if (scopes > 0 || nodes > 0) report.Set("names", Json::Object{{"scopes", scopes}, {"nodes", nodes}});
}

void AskNamesOfCell(const CKvEntity& cell) {
  std::unique_ptr<CKvPersistentID> plain;
  std::unique_ptr<CKvCompressedPersistentID> compressed;
  cell.GetPersistentID(plain);
  cell.GetCompressedPersistentID(compressed);
  std::span<const std::int32_t> codes;
  // Runs from -1 to the count inclusive: a count of 2 asks for parts -1, 0, 1 and 2.
  for (std::int32_t part = -1; plain && part <= plain->GetCount(); ++part) plain->GetCodes(part, codes);
  for (std::int32_t part = -1; compressed && part <= compressed->Decode(); ++part)
    compressed->GetCodes(part, codes);
  // The codes that GetAllCodes hands out are compared only when it returns 1.
  if (compressed && compressed->GetAllCodes(codes) == 1) compressed->CompareDecodedText(codes);

  std::int32_t count = 0;
  std::vector<std::int32_t> all;
  cell.GetCreatingFeatureId();
  cell.ResolvePersistentNameCell(count);
  cell.ResolvePersistentNameCells(all);
}

}  // namespace norvlumo::testing
