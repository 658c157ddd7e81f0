/*
 * Pins when AcceptMaterial gives back a material and when it gives null, which depends on the
 * analysis and the release for plain materials and on the reference for links.
 */
#include "norvlumo/session/accepted_material.h"
#include "tests/support/release_text.h"

#include <gtest/gtest.h>

namespace norvlumo {
namespace {

TEST(AcceptMaterial, DropsAnalysesThatTheReleaseDoesNotKnow) {
  struct {
    Release release;
    bool isotropic, orthotropic2D, anisotropic;
  } cases[] = {{kR10, true, false, false},
               {kR11, true, true, false},
               {kR13, true, true, false},
               {kR14, true, true, true}};
  for (const auto& release : cases) {
    SCOPED_TRACE(release.release);
    // A null result stands for the whole material being refused, not just its analysis. Having no
    // analysis at all is fine in each release.
    const auto accepts = [&](KvWAnalysis* analysis) {
      KvWMaterial material;
      material.analysis = analysis;
      return AcceptMaterial(&material, release.release) != nullptr;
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
  // A fresh link has no reference yet and is refused; with the id set it passes.
  EXPECT_EQ(AcceptMaterial(&link, kR19), nullptr);
  link.SetReferenceMaterialID(4);
  const auto copy = AcceptMaterial(&link, kR19);
  ASSERT_NE(copy, nullptr);
  // The cast to a reference throws if the result had lost its type as a link.
  EXPECT_EQ(dynamic_cast<KvWMaterialAsLink&>(*copy).GetReferenceMaterialID(), 4);
  EXPECT_EQ(AcceptMaterial(nullptr, kR19), nullptr);
}

}  // namespace
}  // namespace norvlumo
