/*
 * Checks that one running counter supplies both object and container identifiers, that a container
 * keeps its identifier once it has one, and that separate documents get different ones.
 */
#include "norvlumo/records/document_identity.h"

#include <gtest/gtest.h>

#include <set>

#include "tests/support/fixed_identity.h"

namespace norvlumo::testing {
namespace {

TEST(DocumentIdentity, OneRunningNumberServesObjectsAndContainers) {
  const FixedIdentity fixed;
  DocumentIdentity identity;
  const Identifier first = identity.Take();
  EXPECT_EQ(first.process % 4, 0U);
  EXPECT_EQ(first.time, FixedIdentity::kTime);
  std::set<std::string> all{first.Hex()};
  for (const ContainerClass* container : {&part_containers::kProduct, &part_containers::kSpec}) {
    all.insert(identity.Of(*container).hex);
    all.insert(identity.Take().Hex());
    EXPECT_EQ(identity.Of(*container).hex, identity.Of(*container).hex) << "it keeps the one it has";
  }
  // One identifier from the start plus two in each of the two rounds make five; a number handed
  // out twice would shrink the set.
  EXPECT_EQ(all.size(), 5U);
}

TEST(DocumentIdentity, DocumentsOfOneSecondDiffer) {
  EXPECT_NE(DocumentIdentity().Take().Hex(), DocumentIdentity().Take().Hex());
}

TEST(DocumentIdentity, AContainerCanKeepItsIdentifier) {
  DocumentIdentity identity;
  // Each group of eight digits loses its leading zeros and capitals in the stream name, so
  // 00000ABC becomes abc.
  identity.Keep(part_containers::kProduct, "0123456700000ABC4163D93200000008");
  EXPECT_EQ(identity.Of(part_containers::kProduct).StreamName(), "1234567_abc_4163d932_8");
}

}  // namespace
}  // namespace norvlumo::testing
