// The kit under every record: hex text is to become bytes at a tenth of memcpy's speed or better, integers
// are encoded without an allocation, and a stream's time grows in proportion to its records.
#include <benchmark/benchmark.h>

#include <cstring>
#include <string>
#include <vector>

#include "bench/heap_meter.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/spec_stream_writer.h"

namespace norvlumo::bench {
namespace {

// Both count the characters that they read.
template <typename Convert>
void OverHexText(benchmark::State& state, Convert convert) {
  std::vector<std::uint8_t> bytes(static_cast<std::size_t>(state.range(0)));
  for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<std::uint8_t>(i * 37);
  const std::string text = BytesToHex(std::span(bytes).first(bytes.size() / 2));
  for (auto _ : state) {
    convert(text, bytes.data());
    benchmark::ClobberMemory();
  }
  state.SetBytesProcessed(state.iterations() * state.range(0));
}

void CopyText(benchmark::State& state) {
  OverHexText(state,
              [](std::string_view text, void* target) { std::memcpy(target, text.data(), text.size()); });
}
BENCHMARK(CopyText)->Arg(1 << 12)->Arg(1 << 20)->Arg(1 << 26);

void ConvertHexText(benchmark::State& state) {
  OverHexText(state, [](std::string_view text, std::uint8_t* target) { HexToBytes(text, target); });
}
BENCHMARK(ConvertHexText)->Arg(1 << 12)->Arg(1 << 20)->Arg(1 << 26);

void EncodeShortIntegers(benchmark::State& state) {
  constexpr int kIntegers = 5120;
  const HeapMeter heap;
  for (auto _ : state) {
    for (int value = 0; value < kIntegers; ++value) benchmark::DoNotOptimize(EncodeInteger(value));
  }
  if (heap.Allocations() != 0) state.SkipWithError("an integer was encoded with an allocation");
  state.SetItemsProcessed(state.iterations() * kIntegers);
}
BENCHMARK(EncodeShortIntegers);

// Every record brings a name of its own, so that the dictionary grows with the stream.
void BuildAndComposeStream(benchmark::State& state) {
  for (auto _ : state) {
    ForgetFreeMemory(state);
    DocumentIdentity identity;
    SpecStream stream;
    for (int i = 0; i < state.range(0); ++i) {
      SpecEntry entry;
      entry.object.name = "Record";
      entry.object.objectNumber = stream.NextObjectNumber();
      entry.object.AddAttribute("MMAlias", {0, kString}, "FE").valueName = "Record." + std::to_string(i);
      entry.AddValue("VPGlobal", "8EE9842200");
      stream.Append(std::move(entry));
    }
    benchmark::DoNotOptimize(
        ComposeSpecStream(stream, Release(state.range(1)), spec_profiles::kFeatures, identity).Size());
  }
  using benchmark::Counter;
  state.counters["time/record"] =
      Counter(static_cast<double>(state.range(0)), Counter::kIsIterationInvariantRate | Counter::kInvert);
}
BENCHMARK(BuildAndComposeStream)
    ->ArgNames({"records", "release"})
    ->ArgsProduct({{10'000, 100'000, 1'000'000}, {10, 32}})
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace norvlumo::bench
