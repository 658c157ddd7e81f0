// On our parts with 1,000 and 10,000 texts, each in a view of its own: making the set and asking each text
// for its data, leaders and view is to grow by a factor of 12 at most, and to take no longer than twice the
// load of the file. RTF of 1 MB is to take at most 12 times as long as 100 KB, in both forms.
#include <benchmark/benchmark.h>

#include "bench/heap_meter.h"
#include "norvlumo/reader.h"
#include "norvlumo/reader/drafting/rtf_text.h"
#include "norvlumo/reader/part/part_inside.h"
#include "tests/support/made_annotations.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::bench {
namespace {

class PartOfTexts {
public:
  explicit PartOfTexts(std::int64_t count) {
    const testing::RunningSession session;
    KvWBodyProp body;
    session.Module().InitializeCATPart(&body, KvWV5Rx(20), false);
    const int document = session.Module().CreateV5File(path_.c_str(), false);
    for (std::int64_t i = 0; i < count; ++i) {
      KvWDrwText text = testing::MakeText("Text " + std::to_string(i));
      session.Module().SetAnnotation(&text);
    }
    session.Module().CloseV5File(document);
  }

  std::unique_ptr<CKvPartInside> Open() const {
    return CKvPartInside::Open(path_, {}, ::DocumentKind::kPart, {.loadAnnotations = 1, .loadFeatures = 1});
  }

private:
  testing::ScratchDirectory folder_;
  std::string path_ = folder_.File("Texts.CATPart");
};

void Load(benchmark::State& state) {
  const PartOfTexts file(state.range(0));
  std::unique_ptr<CKvPartInside> part;
  for (auto _ : state) {
    part = file.Open();
    state.PauseTiming();
    part.reset();
    state.ResumeTiming();
  }
}

bool AskText(const CKvTPSText& text) {
  TextDataStruct data;
  TextStyleStruct style;
  std::vector<TPSTextRun> runs;
  std::unique_ptr<CKvTPSLeaderGeneric> leader;
  std::unique_ptr<CKvTPSProjectedView> view;
  LeaderStartStruct start;
  std::int32_t members = 0;
  return text.GetTextData(data, style) == CKV_DONE && data.formatted->GetRuns(runs) == CKV_DONE &&
         text.GetLeader(leader, 0) == CKV_DONE &&
         static_cast<CKvTPSLeader&>(*leader).GetStartPoint(start) == CKV_DONE &&
         text.GetView(view) == CKV_DONE && view->GetMemberCount(members) == CKV_DONE && members == 1;
}

void AskTexts(benchmark::State& state) {
  const PartOfTexts file(state.range(0));
  const auto part = file.Open();
  for (auto _ : state) {
    part->AnnotationIndex().reset();
    ForgetCaches(state);
    const auto set = part->GetAnnotationSet();
    CKvTPSShape::Shape shape;
    for (std::int32_t i = 0; i < state.range(0); ++i) {
      if (set->GetAnnotation(KvTPSKind::kText, i, shape) != CKV_DONE ||
          !AskText(static_cast<CKvTPSText&>(*shape)))
        return state.SkipWithError("a text does not answer");
    }
  }
}

// Runs, symbols and frames in turn.
std::string RtfOf(std::int64_t size) {
  std::string rtf = R"({\rtf1{\fonttbl{\f1 SSS1;}{\f2 SYM1;}}{\colortbl\red0\green0\blue0;})";
  while (std::ssize(rtf) < size)
    rtf +=
        R"({\ql\f1\fs3500 Break all edges\par}{\qc\b\chbrdr\brdrst\dsbcir 12{\symb <DEGREE>}}{\dsindex-2\qr M8})";
  return rtf + "}";
}

void SimpleRtf(benchmark::State& state) {
  const std::string rtf = RtfOf(state.range(0));
  for (auto _ : state) benchmark::DoNotOptimize(ParseRTF(rtf));
}

void FormattedRtf(benchmark::State& state) {
  const std::string rtf = RtfOf(state.range(0));
  for (auto _ : state) benchmark::DoNotOptimize(ParseFormattedText(rtf));
}

BENCHMARK(Load)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);
BENCHMARK(AskTexts)->Iterations(15)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);
BENCHMARK(SimpleRtf)->Arg(100'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);
BENCHMARK(FormattedRtf)->Arg(100'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace norvlumo::bench
