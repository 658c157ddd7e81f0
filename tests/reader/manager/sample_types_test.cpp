// The table of types beside the names that real documents store.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>
#include <string>

#include "norvlumo/format/type_table.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// Gathers, over the documents added to it, which type indexes occur under each pair of catalog and
// stored name, so that a name read from files of several releases shows at once whether its index
// ever differs. The test fills one instance with the sample files and then compares each name with
// the row of the type table that has the same index.
struct SeenTypes {
  std::map<std::pair<int, std::string>, std::set<int>> indexes;  // by catalog and stored name
  int numbered = 0;  // objects of releases that number their types
  int untyped = 0;

  void Add(const CKvSpecObject* object, int release) {
    const int catalog = CKvSpecObject::GetCatalogIndex(object);
    const int index = CKvSpecObject::GetTypeIndex(object);
    // Objects left out here count neither as numbered nor as untyped, so the share checked at the
    // end covers only the other catalogs.
    if (catalog >= SpecType::kUnknownCatalog || catalog == catalogs::kStyling) return;
    numbered += release >= 23;
    // Raised only together with the count above, so it never exceeds it.
    untyped += release >= 23 && index < 0;
    const char* stored = CKvSpecObject::GetTypeName(CKvSpecObject::GetStartup(object));
    if (stored != nullptr && *stored != '\0') indexes[{catalog, stored}].insert(index);
  }

  void Add(const WholeDocument& document) {
    for (std::size_t container = 0; container < document.GetRecord().containers.size(); ++container) {
      const CKvSpecBlock* block = document.GetBlock(container);
      for (int i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i) {
        Add(CKvSpecBlock::GetObject(block, i), document.GetProbe().release);
      }
    }
  }
};

TEST(SampleTypes, AStoredNameHasOneIndexInAllReleasesAndItIsThatOfItsRow) {
  NORVLUMO_NEED_SAMPLES();
  SeenTypes seen;
  for (const char* extension : {".CATPart", ".CATProduct", ".CATDrawing", ".CATMaterial"}) {
    for (const std::string& path : Samples(extension)) seen.Add(WholeDocument(path));
  }
  for (const auto& [type, indexes] : seen.indexes) {
    const auto& [catalog, stored] = type;
    // A set exists only once an index was inserted, so it is never empty. It is sorted, so the
    // last element is the highest: {-1, 40} fails and prints 40.
    EXPECT_EQ(indexes.size(), 1U) << stored << " has the index " << *indexes.rbegin();
    const auto rows = CatalogTypes(catalog);
    const auto row = std::ranges::find(rows, *indexes.rbegin(), &CatalogType::index);
    // An index without a row in the table is passed over, not failed.
    if (row == rows.end()) continue;
    EXPECT_EQ(row->StoredName(), stored);
  }
  EXPECT_GT(seen.numbered, 0);
  // At most one in twenty may lack a type: 1000 numbered objects allow 50. With no objects 0 <= 0
  // would hold, hence the check before.
  EXPECT_LE(20 * seen.untyped, seen.numbered);
  RecordProperty("untyped", std::to_string(seen.untyped) + " of " + std::to_string(seen.numbered));
}

}  // namespace
}  // namespace norvlumo::testing
