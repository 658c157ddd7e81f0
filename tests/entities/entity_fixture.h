// A part with a geometrical set, and points and lines in it.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "norvlumo/entities/curves/line.h"
#include "norvlumo/entities/curves/point.h"
#include "norvlumo/format/release.h"
#include "tests/part/part_fixture.h"

namespace norvlumo::testing {

// Each test calls Begin first, because the other helpers dereference part, which is null until
// then.
class EntityTest : public ::testing::Test {
protected:
  static constexpr int kSet = 2;  // body 1 is a part body
  static constexpr KvWVector kOrigin{0, 0, 0};
  // A distance of 5 from kOrigin, so the line between them has a direction.
  static constexpr KvWVector kEnd{3, 4, 0};

  // A further call replaces the part, so a test that loops over releases starts each round with a
  // fresh one and has to make its entities anew.
  void Begin(Release release) { part = maker_.Part(release, BodyKind::kGeometricalSet); }

  std::shared_ptr<CPoint3D> Point(const char* name = nullptr) {
    const auto point = std::make_shared<CPoint3D>(*part, kSet);
    EXPECT_GT(point->Create(kEnd, name), 0);
    return point;
  }
  std::shared_ptr<CLine3D> Line(const char* name = nullptr) {
    const auto line = std::make_shared<CLine3D>(*part, kSet);
    EXPECT_GT(line->Create(kOrigin, kEnd, name), 0);
    return line;
  }

  SpecEntry& FeatureOf(const CCatV5Entity& entity) {
    return Feature(*part, static_cast<int>(entity.SpecId()));
  }
  // A null from FindValue becomes the text "none", so a missing attribute can be expected like any
  // stored value.
  std::string Value(const CCatV5Entity& entity, std::string_view name) {
    const SpecAttrValueRecord* value = FeatureOf(entity).FindValue(name);
    return value == nullptr ? "none" : value->value;
  }

  std::unique_ptr<CCatV5Part> part;

private:
  PartMaker maker_;
};

}  // namespace norvlumo::testing
