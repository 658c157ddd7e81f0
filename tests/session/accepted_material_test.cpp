#include "norvlumo/session/accepted_material.h"

#include <gtest/gtest.h>

namespace norvlumo {
namespace {

TEST(AcceptMaterial, DropsAnalysesThatTheReleaseDoesNotKnow) {
  struct {
    int releaseIndex;
    bool isotropic, orthotropic2D, anisotropic;
  } cases[] = {
      {0, true, false, false}, {1, true, true, false}, {3, true, true, false}, {4, true, true, true}};
  for (const auto& release : cases) {
    SCOPED_TRACE(release.releaseIndex);
    const auto accepts = [&](KvWAnalysis* analysis) {
      KvWMaterial material;
      material.analysis = analysis;
      return AcceptMaterial(&material, release.releaseIndex) != nullptr;
    };
    EXPECT_TRUE(accepts(nullptr));
    EXPECT_EQ(accepts(new KvWIsotropicMaterial), release.isotropic);
    EXPECT_EQ(accepts(new KvWOrthotropicMaterial2D), release.orthotropic2D);
    EXPECT_EQ(accepts(new KvWAnIsotropicMaterial), release.anisotropic);
    EXPECT_FALSE(accepts(new KvWAnalysis(6)));
  }
}

TEST(AcceptMaterial, DropsLinksThatLeadNowhere) {
  KvWMaterialAsLink link;
  EXPECT_EQ(AcceptMaterial(&link, 9), nullptr);
  link.SetReferenceMaterialID(4);
  const auto copy = AcceptMaterial(&link, 9);
  ASSERT_NE(copy, nullptr);
  EXPECT_EQ(dynamic_cast<KvWMaterialAsLink&>(*copy).GetReferenceMaterialID(), 4);
  EXPECT_EQ(AcceptMaterial(nullptr, 9), nullptr);
}

}  // namespace
}  // namespace norvlumo
