// Parts with many of everything that has a name or stands in a list. The time is to grow in proportion.
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

#include "bench/heap_meter.h"
#include "bench/point_parts.h"
#include "norvlumo/format/release.h"
#include "norvlumo/norvlumo.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::bench {
namespace {

// For each item a published set with a parameter, a point in it with the same, a selection set, a parameter
// of the part and an added property. All points are members of the first selection set, too.
void Fill(CKvWCATPart& part, int items) {
  std::vector<KvWParameter> parameters(static_cast<std::size_t>(items));
  KvWFileProperties properties;
  properties.addedProperties = new KvWAddedProperty[parameters.size()];
  properties.addedPropertyCount = items;
  KvWBodyProp set;
  set.name = CopyText("Set");
  set.bodyType = 0;
  const int all = Check(part.CreateSelectionSet("All"));
  for (int i = 0; i < items; ++i) {
    const std::string name = std::to_string(i);
    KvWParameter& parameter = parameters[static_cast<std::size_t>(i)];
    parameter.name = CopyText(name.c_str());
    properties.addedProperties[i].name = CopyText(name.c_str());

    const int body = Check(part.CreateBody(&set, 0));
    Check(part.SetBodyLevelParameter(parameter, body));
    Check(part.PublishBody(body, ("Set" + name).c_str()));
    CKvWEntity* handle = nullptr;
    Check(part.CreateKvWEntity(0, handle, body));
    auto* point = static_cast<CKvWPoint3D*>(handle);
    Check(point->CreateEntity({1.0 * i, 0, 0}, "Point"));
    Check(point->SetParameter(parameter));
    Check(point->SetPublication(name.c_str()));
    Check(point->AddToSelectionSet(all));
    Check(point->AddToSelectionSet(Check(part.CreateSelectionSet(name.c_str()))));
    part.RemoveEntity(handle);
  }
  Check(part.SetParameterDetails({parameters.data(), items}));
  Check(part.SetFileProperties(properties));
}

void WriteFilledPart(benchmark::State& state) {
  const int items = static_cast<int>(state.range(0));
  const testing::ScratchDirectory directory;
  const std::string path = directory.File("filled.CATPart");
  Check(CCatiaV5Session::InitializeV5Session());
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  for (auto _ : state) {
    ForgetFreeMemory(state);
    KvWPartOpt options;
    options.filePath = path.c_str();
    options.release = KvWV5Rx(IndexOf(Release(state.range(1))));
    CKvWCATPart* part = nullptr;
    Check(module.CreateV5CATPart(&options, part));
    Fill(*part, items);
    Check(module.CloseV5CATPart(part));
  }
  Check(CCatiaV5Session::TerminateV5Session());

  using benchmark::Counter;
  state.counters["time/item"] = Counter(items, Counter::kIsIterationInvariantRate | Counter::kInvert);
}
BENCHMARK(WriteFilledPart)
    ->ArgNames({"items", "release"})
    ->ArgsProduct({{500, 5'000, 50'000}, {10, 32}})
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace norvlumo::bench
