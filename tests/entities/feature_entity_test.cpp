#include "norvlumo/entities/feature_entity.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/entities/line.h"
#include "norvlumo/entities/point.h"
#include "tests/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

constexpr int kSet = 2;

}  // namespace
}  // namespace norvlumo::testing
