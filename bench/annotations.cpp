// Writing parts with 1,000 and 10,000 different texts, all in one capture, is to grow by a factor of 12 at
// most; so is making and composing the records of a product with as many. A text is to take at most 25 times
// as long as a point.
#include <benchmark/benchmark.h>

#include <numeric>
#include <vector>

#include "bench/heap_meter.h"
#include "bench/point_parts.h"
#include "norvlumo/format/release.h"
#include "norvlumo/product/product_document.h"
#include "tests/support/made_annotations.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::bench {
namespace {

// Times the writing of annotated files and keeps the making of their input off the clock.
// PartOfPoints is the yardstick for PartOfTexts, which goes through the module of a session, while
// ProductOfTexts drives a product directly. Both text cases make their texts once before the loop,
// write to the same path in each round and end in TellHeap, which turns one meter over the whole
// loop into figures for one text.
constexpr Release kRelease = kR30;

std::vector<KvWDrwText> Texts(const benchmark::State& state) {
  std::vector<KvWDrwText> texts;
  for (int i = 0; i < state.range(0); ++i) texts.push_back(testing::MakeText("Text " + std::to_string(i)));
  return texts;
}

// The peak is a maximum, so it is divided by the texts alone. Allocations add up over all rounds
// and are divided by the iterations too: 100,000 of them for 1,000 texts in 5 iterations show as
// 20.
void TellHeap(benchmark::State& state, const HeapMeter& heap) {
  const auto texts = static_cast<double>(state.range(0));
  state.counters["heap/text"] = static_cast<double>(heap.PeakBytes()) / texts;
  state.counters["allocations/text"] = {static_cast<double>(heap.Allocations()) / texts,
                                        benchmark::Counter::kAvgIterations};
}

void PartOfPoints(benchmark::State& state) {
  const testing::ScratchDirectory folder;
  const std::string path = folder.File("Annotated.CATPart");
  for (auto _ : state) {
    ForgetFreeMemory(state);
    WritePointPart(path, kRelease, static_cast<int>(state.range(0)));
  }
}

void PartOfTexts(benchmark::State& state) {
  const testing::ScratchDirectory folder;
  const std::string path = folder.File("Annotated.CATPart");
  std::vector<KvWDrwText> texts = Texts(state);
  std::vector<int> numbers(texts.size());
  std::iota(numbers.begin(), numbers.end(), 1);
  CCatiaV5Session::InitializeV5Session();
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  // Made after the texts, the numbers and the session, so that their allocations come before it.
  const HeapMeter heap;
  for (auto _ : state) {
    ForgetFreeMemory(state);
    KvWPartOpt options;
    options.filePath = path.c_str();
    options.release = KvWV5Rx(IndexOf(kRelease));
    options.bodyProperties = new KvWBodyProp;
    CKvWCATPart* part = nullptr;
    if (module.CreateV5CATPart(&options, part) < 0) return state.SkipWithError("no part");
    for (KvWDrwText& text : texts) part->SetAnnotationText(&text);
    const KvWCapture capture;
    // The capture is made once the texts are set, and takes the numbers 1 to n, one for each text
    // of this round.
    part->UpdateCaptureWithAnnotations(part->CreateCapture(&capture), static_cast<int>(numbers.size()),
                                       numbers.data());
    if (module.CloseV5CATPart(part) < 0) return state.SkipWithError("the part does not close");
  }
  TellHeap(state, heap);
  CCatiaV5Session::TerminateV5Session();
}

void ProductOfTexts(benchmark::State& state) {
  const testing::ScratchDirectory folder;
  const std::string path = folder.File("Annotated.CATProduct");
  std::vector<KvWDrwText> texts = Texts(state);
  const HeapMeter heap;
  for (auto _ : state) {
    ForgetFreeMemory(state);
    CCatV5Product product(path, kRelease, false, "");
    product.output.Open(path);
    // The product takes all the texts before the two calls below write the annotations and then
    // their group.
    for (KvWDrwText& text : texts) product.SetAnnotation(&text);
    product.WriteStoredAnnotations();
    product.WriteAnnotationGroup();
  }
  TellHeap(state, heap);
}

BENCHMARK(PartOfPoints)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);
BENCHMARK(PartOfTexts)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);
BENCHMARK(ProductOfTexts)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace norvlumo::bench
