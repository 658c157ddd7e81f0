/*
 * AddInstanceSpecAttribute is checked for its refusals: without a product a well-named attribute
 * gets -6204, and with one an empty name, a null name or a null attribute gets -11001.
 */
#include "norvlumo/api/extension.h"

#include <gtest/gtest.h>

#include "norvlumo/module/product_interface.h"
#include "tests/support/running_session.h"

namespace norvlumo::testing {
namespace {

TEST(InstanceAttributes, NeedAProductAndAName) {
  const RunningSession session;
  NORVLUMOExtension::SPECAttributeType attribute;
  attribute.name = "_VKL_PDM_Weight";
  EXPECT_EQ(NORVLUMOExtension::AddInstanceSpecAttribute(0, &attribute), -6204);

  CKvWCATProductInside product(std::make_unique<CCatV5Product>("a.CATProduct", kR19, false, ""));
  // The cast gives both elements the type const char*; a bare nullptr would leave the list without
  // a common element type.
  for (const char* name : {"", static_cast<const char*>(nullptr)}) {
    attribute.name = name;
    EXPECT_EQ(NORVLUMOExtension::AddInstanceSpecAttribute(0, &attribute, &product), -11001);
  }
  EXPECT_EQ(NORVLUMOExtension::AddInstanceSpecAttribute(0, nullptr, &product), -11001);
}

}  // namespace
}  // namespace norvlumo::testing
