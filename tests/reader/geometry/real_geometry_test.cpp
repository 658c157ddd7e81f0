// The rules of every curve and surface, on some records of each type in each real part.
#include <map>

#include "norvlumo/reader/geometry/geometry_factory.h"
#include "tests/reader/geometry/geometry_checks.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// Checks records that are spread evenly over those of their type.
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
        check(object.get());
        ++checked[type];
      }
    }
  }
  EXPECT_FALSE(checked.empty());
  for (const auto& [type, count] : checked) std::printf("type %d: %d records\n", type, count);
}

TEST(RealGeometry, CurvesKeepTheRules) {
  NORVLUMO_NEED_SAMPLES();
  ForSomeRecords(NewCurve, [](const CKvCurve* curve) {
    const ParameterRange bounds = curve->GetBounds();
    const InsideSpan at = PlaceInsideSpan(bounds, curve->Spans());
    EXPECT_LT(DerivativeError(*curve, at), 1e-6);
    EXPECT_LT(ConversionError(*curve, at.t), 1e-9);
    EXPECT_LE(Sag(*curve, bounds, 0.1), 0.1);
    EXPECT_LE(ProjectionError(*curve, bounds, 0.37, 0.001), 0.001);
    if (const auto* edge = dynamic_cast<const CKvEdge*>(curve)) {
      EXPECT_LT(UVBoxError(*edge, bounds).outside, 1e-8);
      EXPECT_LT(UVBoxError(*edge, bounds).loose, 0.1);
    }
  });
}

TEST(RealGeometry, SurfacesKeepTheRules) {
  NORVLUMO_NEED_SAMPLES();
  ForSomeRecords(NewSurface, [](const CKvSurface* surface) {
    const InsideSpan u = PlaceInsideSpan(surface->GetUBounds(), surface->SpansU());
    const InsideSpan v = PlaceInsideSpan(surface->GetVBounds(), surface->SpansV());
    EXPECT_LT(DerivativeError(*surface, u, v), 1e-6);
    EXPECT_LT(ConversionError(*surface, u.t, v.t), 1e-9);
  });
}

}  // namespace
}  // namespace norvlumo::testing
