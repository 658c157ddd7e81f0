// Points of curves and surfaces, at scattered parameters. The limits:
//  - no evaluation up to order 3 allocates;
//  - a curve of 10,000 spans costs at most 3 times one of 10, on every side;
//  - a point of an edge curve costs at most 3 times that of its surface alone, of an arc on a plane 5 times;
//  - a point with first partials on real B-spline surfaces takes no longer than in Open CASCADE.
// The cases on real parts need NORVLUMO_SAMPLES, the last one also the peer.
#include <benchmark/benchmark.h>

#include <random>

#include "bench/heap_meter.h"
#include "tests/reader/geometry/hand_made_geometry.h"
#include "tests/support/sample_files.h"
#ifdef NORVLUMO_HAS_PEER
#include "tests/support/peer_geometry.h"
#endif

namespace norvlumo::bench {
namespace {

// Compares the cost of evaluating geometry with a yardstick timed in the same run. The timed cases
// gather their parameters first; NanosecondsForEach then runs the work over them, and SetRatio
// reports both times and their quotient. ManySpans uses curves made by hand, while the others draw
// on RealGeometry, which is loaded once and shared, and stop with an error if it gives them
// nothing. Allocations counts on the heap instead of timing. One iteration is enough for each, as
// the repeating is done inside.
constexpr int kPointsOfEach = 64;

double Scattered(const ParameterRange& bounds) {
  // The fixed seed gives the same sequence in each run, but all cases draw from this one
  // generator, so the parameters of a case depend on which others ran before it.
  static std::mt19937 random(1);
  return std::lerp(bounds.start, bounds.end, std::uniform_real_distribution()(random));
}

// In processor time, the least of some rounds.
double NanosecondsForEach(const auto& cases, auto work) {
  // Makes at least 200,000 calls in a round however few the cases: 20,000 cases are passed 11
  // times, 300,000 once. The list must not be empty, because its size is the divisor.
  const std::size_t repeats = 200'000 / cases.size() + 1;
  double least = HUGE_VAL;
  for (int round = 0; round < 5; ++round) {
    const double seconds = ProcessorSecondsOf([&] {
      for (std::size_t i = 0; i < repeats; ++i) {
        for (const auto& each : cases) benchmark::DoNotOptimize(work(each));
      }
    });
    // Disturbances only add time, so the least of the rounds comes nearest to the cost of the work
    // itself.
    least = std::min(least, seconds);
  }
  // For example, 0.011 seconds for 11 passes over 20,000 cases are 50 ns a call.
  return least * 1e9 / static_cast<double>(repeats * cases.size());
}

void SetRatio(benchmark::State& state, double measured, double yardstick) {
  state.counters["ns"] = measured;
  state.counters["ns of yardstick"] = yardstick;
  state.counters["ratio"] = measured / yardstick;
}

void ManySpans(benchmark::State& state) {
  testing::HandMadeGeometry geometry;
  const auto timeOf = [&](int spans) {
    const CKvCurve& curve = geometry.Curve(state.range(0) != 0 ? geometry.BSpline(5, spans, false)
                                                               : geometry.Polynomial(5, spans));
    std::vector<double> parameters(20'000);
    // Drawn before the clock starts. Being scattered, successive parameters mostly fall into spans
    // far apart, so that finding the span is part of what is measured.
    for (double& t : parameters) t = Scattered(curve.GetBounds());
    double point[3];
    return NanosecondsForEach(parameters, [&](double t) {
      return curve.Eval(t, point, nullptr, nullptr, static_cast<CurveSide>(state.range(1)));
    });
  };
  for (auto _ : state) SetRatio(state, timeOf(10'000), timeOf(10));
}
BENCHMARK(ManySpans)->ArgNames({"spline", "side"})->ArgsProduct({{0, 1}, {0, 1, 2}})->Iterations(1);

// Some of each type from each real part.
struct RealGeometry {
  // Loads on the first call, so a run of ManySpans alone opens no part.
  static const RealGeometry& Get() {
    static const RealGeometry geometry;
    return geometry;
  }

  RealGeometry() {
    for (const std::string& path : testing::Samples(".CATPart")) {
      WholeDocument& document = *documents.emplace_back(std::make_unique<WholeDocument>(path));
      std::map<std::int32_t, int> met;
      for (std::int32_t id = 0; const EntityRecord& record : document.GetRecord().entities) {
        // Takes the first record of each type and every fiftieth after it, counted anew in each
        // part: of 120 records of a type, those at 0, 50 and 100.
        if (met[record.type]++ % 50 == 0) {
          // Each chosen record is tried as a curve and as a surface, and a null result is passed
          // over. The id is the place of the record in the table, so it has to advance for records
          // not chosen as well.
          if (auto curve = NewCurve(id, &document, nullptr)) curves.push_back(std::move(curve));
          if (auto surface = NewSurface(id, &document, nullptr)) surfaces.push_back(std::move(surface));
        }
        ++id;
      }
    }
  }

  // Declared before the curves and surfaces and so destroyed after them, as they are made with a
  // pointer to their document. Holding each document by pointer keeps its address when the vector
  // grows.
  std::vector<std::unique_ptr<WholeDocument>> documents;
  std::vector<std::unique_ptr<CKvCurve>> curves;
  std::vector<std::unique_ptr<CKvSurface>> surfaces;
};

void Allocations(benchmark::State& state) {
  const RealGeometry& real = RealGeometry::Get();
  if (real.curves.empty()) return state.SkipWithError("no samples");
  // Room for a surface with derivatives 0 to 3 in both directions: 4 * 4 vectors of 3 numbers. A
  // curve fills 4 * 3 of them.
  double out[48];
  for (auto _ : state) {
    const HeapMeter heap;
    for (const auto& curve : real.curves) curve->EvalDerivatives(Scattered(curve->GetBounds()), 3, out);
    for (const auto& surface : real.surfaces) {
      surface->EvalDerivatives(Scattered(surface->GetUBounds()), Scattered(surface->GetVBounds()), 3, 3, out);
    }
    // Read before the counters are set, since adding a counter allocates too.
    const std::size_t allocations = heap.Allocations();
    state.counters["allocations"] = static_cast<double>(allocations);
    state.counters["evaluations"] = static_cast<double>(real.curves.size() + real.surfaces.size());
  }
}
BENCHMARK(Allocations)->Iterations(1);

// Of one type, or with 0 of all. Arcs on planes stand apart.
void EdgeCurves(benchmark::State& state) {
  struct Case {
    const CKvEdge* edge;
    const CKvSurface* surface;
    double t, uv[2];
  };
  std::vector<Case> cases;
  for (const auto& curve : RealGeometry::Get().curves) {
    const auto* edge = dynamic_cast<const CKvEdge*>(curve.get());
    // Passes over curves that are not edges, edges without a support surface and, unless the type
    // asked for is 0, edges of other types.
    if (!edge || !edge->GetSupportSurface() || (state.range(0) != 0 && edge->GetType() != state.range(0)))
      continue;
    const bool isArcOnPlane = edge->GetType() == record_type::kEdgeArc &&
                              edge->GetSupportSurface()->GetType() == record_type::kPlane;
    // An edge on the wrong side of the arcsOnPlanes choice fails the condition at once and adds no
    // case.
    for (int i = 0; i < kPointsOfEach && isArcOnPlane == (state.range(1) != 0); ++i) {
      Case each{edge, edge->GetSupportSurface(), Scattered(edge->GetBounds()), {}};
      // The edge itself gives the place on its surface, so that both sides of the ratio evaluate
      // the same point. Parameters for which it gives none are left out.
      if (edge->Eval2D(each.t, each.uv) == kEvalDone) cases.push_back(each);
    }
  }
  if (cases.empty()) return state.SkipWithError("no samples");
  double point[3];
  for (auto _ : state) {
    SetRatio(
        state, NanosecondsForEach(cases, [&](const Case& c) { return c.edge->Eval(c.t, point); }),
        NanosecondsForEach(cases, [&](const Case& c) { return c.surface->Eval(c.uv[0], c.uv[1], point); }));
  }
}
BENCHMARK(EdgeCurves)
    ->ArgNames({"type", "arcsOnPlanes"})
    ->ArgsProduct({{0, 150, 152, 155, 160, 170}, {0}})
    ->Args({151, 1})
    ->Iterations(1);

#ifdef NORVLUMO_HAS_PEER
void BSplineSurfacesAgainstPeer(benchmark::State& state) {
  struct Case {
    const CKvSurface* ours;
    Handle(Geom_Surface) theirs;
    double u, v;
  };
  std::vector<Case> cases;
  for (const auto& surface : RealGeometry::Get().surfaces) {
    if (surface->GetType() != record_type::kBSplineSurface) continue;
    const auto peer = testing::PeerSurface(surface->GetId(), surface->Table());
    // A surface for which there is no peer adds no case, so both sides are timed over the same
    // list.
    for (int i = 0; i < kPointsOfEach && !peer.IsNull(); ++i) {
      cases.push_back(
          {surface.get(), peer, Scattered(surface->GetUBounds()), Scattered(surface->GetVBounds())});
    }
  }
  if (cases.empty()) return state.SkipWithError("no samples");
  const auto ours = [](const Case& c) {
    double out[9];
    // The point and the two first partials, three numbers each, which is what D1 computes on the
    // other side.
    return c.ours->Eval(c.u, c.v, out, out + 3, out + 6);
  };
  const auto theirs = [](const Case& c) {
    gp_Pnt point;
    gp_Vec su, sv;
    c.theirs->D1(c.u, c.v, point, su, sv);
    // Gives NanosecondsForEach a result to keep, so that the call is not optimized away.
    return point.X();
  };
  for (auto _ : state) SetRatio(state, NanosecondsForEach(cases, ours), NanosecondsForEach(cases, theirs));
}
BENCHMARK(BSplineSurfacesAgainstPeer)->Iterations(1);
#endif

}  // namespace
}  // namespace norvlumo::bench
