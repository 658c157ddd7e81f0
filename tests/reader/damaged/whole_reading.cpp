/*
 * Reads a file in two passes: the queries of the entity table are put to every record, then the
 * survey gives the counts and the first problem as Findings.
 */
#include "tests/reader/damaged/whole_reading.h"

#include <gtest/gtest.h>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

void AskEveryEntity(const V5ContainerStruct& record) {
  for (std::int32_t entity = 0; GetEntityRecord(entity, record) != nullptr; ++entity) {
    for (const auto others : {GetEntityChildren(entity, record), GetEntityReferences(entity, record)}) {
      // Damaged or not, the table may only hand out children and references that name a record it
      // has.
      for (const std::int32_t other : others) EXPECT_NE(GetEntityRecord(other, record), nullptr);
    }
    // The answers are dropped; these calls are made to see that they get through damaged records.
    ClassifyEntityChildren(entity, record);
    HasCurveLinkChild(entity, record);
    GetEntityChildTagOfType500(entity, record);
    GetAxisSystemOrigin(entity, record);
    GetBodyPoints(entity, record);
  }
}

}  // namespace

Findings ReadEverything(const std::string& path) {
  // The temporary document lives until the end of this statement, so the record stays valid for
  // the whole walk.
  AskEveryEntity(WholeDocument(path).GetRecord());
  const Json survey = SurveyDocument(path);
  const auto count = [&](std::string_view key) { return static_cast<std::size_t>(survey[key].Integer()); };
  const Json::Array& problems = survey["problems"].Elements();
  return {.failure = problems.empty() ? "" : std::string(problems.front().Text()),
          .objects = count("specObjects"),
          .entities = count("entities"),
          .layers = count("layers"),
          .filters = count("filters"),
          .links = count("links"),
          .previewBytes = count("previewBytes")};
}

}  // namespace norvlumo::testing
