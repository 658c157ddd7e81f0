// Products of 1,000 to 100,000 nodes, flat and as sub-products. Time and memory of opening are to grow by a
// factor of 12 at most for each step of 10, and so is the time of listing as many constraints. Any number of
// instances of one part are to read its file as often as one does: "reads" counts the system's read calls.
#include <benchmark/benchmark.h>

#include <fstream>

#include "bench/heap_meter.h"
#include "norvlumo/reader.h"
#include "tests/support/made_product.h"

namespace norvlumo::bench {
namespace {

using testing::MadeProduct;

// 0 on systems that do not tell.
double ReadCalls() {
  std::ifstream counters("/proc/self/io");
  std::string name;
  double value = 0;
  while (counters >> name >> value && name != "syscr:") continue;
  return value;
}

// So many instances of a sub-product of so many parts; of the part itself for none.
void OpenProduct(benchmark::State& state) {
  const testing::ScratchDirectory folder;
  const std::int64_t inner = state.range(1);
  MadeProduct("part").Save(folder.File("p.CATPart"));
  const auto save = [&](const char* name, std::int64_t count, const char* linked) {
    MadeProduct product(name);
    for (std::int64_t i = 0; i < count; ++i) product.Instance(product.root, "instance", linked);
    return product.Save(folder.File(name));
  };
  save("sub.CATProduct", inner, "p.CATPart");
  const std::string path =
      save("top.CATProduct", state.range(0) / (inner + 1), inner > 0 ? "sub.CATProduct" : "p.CATPart");
  for (auto _ : state) {
    ForgetFreeMemory(state);
    const double reads = ReadCalls();
    const HeapMeter heap;
    if (OpenProductFile(path.c_str())->GetChildCount() == 0) state.SkipWithError("the product is not read");
    state.counters["heap"] = static_cast<double>(heap.PeakBytes());
    state.counters["reads"] = ReadCalls() - reads;
  }
}
BENCHMARK(OpenProduct)
    ->ArgNames({"nodes", "inner"})
    ->Args({1, 0})
    ->ArgsProduct({{1'000, 10'000, 100'000}, {0, 9}})
    ->Unit(benchmark::kMillisecond);

void ListConstraints(benchmark::State& state) {
  const testing::ScratchDirectory folder;
  MadeProduct made("top");
  testing::MadeContainer& features = made.containers["CATMechProdCont"];
  auto& discipline =
      made.Add(made.root, "_RepresentedBy", "geometry", {catalogs::kProductModel, "ASMGEOMETRY"});
  auto& set = features.Add("set", {catalogs::kAssemblyConstraints, "ASMCSTSET"})
                  .Text("_Alias", "Cst_Set_Root")
                  .References("_AssocDiscipline", {discipline.id});
  for (std::int64_t i = 0; i < state.range(0); ++i) {
    const std::int32_t id = features.Add(set, "_Constraints", "constraint", {catalogs::kMechanicalModeler, 1})
                                .References("ftype", {16})
                                .id;
    made.Add(discipline, "_hasConnections", "Fix.1", {catalogs::kProductModel, "CONNECTION"})
        .References("_ShapeConnector", {id});
  }
  const auto product =
      OpenProductFile(made.Save(folder.File("top.CATProduct")).c_str(), {.loadConstraints = 1});
  for (auto _ : state) {
    ForgetCaches(state);
    const auto manager = product->GetConstraintManager();
    for (std::int32_t i = 0; i < manager->GetCount(); ++i)
      benchmark::DoNotOptimize(manager->GetConstraint(i)->GetName());
  }
}
BENCHMARK(ListConstraints)
    ->Iterations(15)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace norvlumo::bench
