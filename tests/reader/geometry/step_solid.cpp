#include "tests/reader/geometry/step_solid.h"

#include <cstdlib>
#include <fstream>

namespace norvlumo::testing {
namespace {

struct StepEntity {
  std::string name;
  std::string arguments;  // after the label
  std::vector<int> references;
};
using StepEntities = std::map<int, StepEntity>;

StepEntities ReadStepEntities(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  StepEntities entities;
  for (std::string text; std::getline(file, text, ';');) {
    std::erase_if(text, [](char c) { return c == ' ' || c == '\r' || c == '\n'; });
    const std::size_t equals = text.find('='), open = text.find('(');
    if (!text.starts_with('#') || equals == text.npos || open == text.npos) continue;
    StepEntity& entity = entities[std::atoi(&text[1])];
    entity.name = text.substr(equals + 1, open - equals - 1);
    entity.arguments = text.substr(text.rfind('\'') == text.npos ? open : text.rfind('\''));
    for (std::size_t at = 0; (at = entity.arguments.find('#', at)) != text.npos;) {
      entity.references.push_back(std::atoi(&entity.arguments[++at]));
    }
  }
  return entities;
}

numerics::Vec3 StepPoint(const StepEntity& point, double unit) {
  const char* text = point.arguments.c_str() + point.arguments.find('(');
  double coordinates[3];
  for (double& coordinate : coordinates) {
    char* end = nullptr;
    coordinate = unit * std::strtod(text + 1, &end);
    text = end;
  }
  return numerics::ToVec3(coordinates);
}

void CollectCorners(const StepEntities& entities, int id, const std::map<int, std::size_t>& numbers,
                    std::set<std::size_t>& corners) {
  if (numbers.contains(id)) {
    corners.insert(numbers.at(id));
    return;
  }
  for (const int next : entities.at(id).references) CollectCorners(entities, next, numbers, corners);
}

double StepLengthUnit(const StepEntities& entities) {
  for (const auto& [id, entity] : entities) {
    const std::string kFactor = "(LENGTH_MEASURE(";
    if (entity.name == "LENGTH_MEASURE_WITH_UNIT" && entity.arguments.starts_with(kFactor)) {
      return std::atof(&entity.arguments[kFactor.size()]);
    }
  }
  return 1;
}

}  // namespace

std::size_t StepSolid::NearestVertex(const numerics::Vec3& point) const {
  std::size_t nearest = 0;
  for (std::size_t i = 1; i < vertices.size(); ++i) {
    if (PointDistance(vertices[i], point) < PointDistance(vertices[nearest], point) - 2e-9) nearest = i;
  }
  return nearest;
}

StepSolid ReadStepSolid(const std::string& path) {
  const StepEntities entities = ReadStepEntities(path);
  const double unit = StepLengthUnit(entities);
  StepSolid solid;
  std::map<int, std::size_t> numbers;
  for (const auto& [id, entity] : entities) {
    solid.edgeCount += entity.name == "EDGE_CURVE";
    if (entity.name != "VERTEX_POINT") continue;
    solid.vertices.push_back(StepPoint(entities.at(entity.references.at(0)), unit));
    numbers[id] = solid.NearestVertex(solid.vertices.back());
  }
  for (const auto& [id, entity] : entities) {
    if (entity.name != "ADVANCED_FACE") continue;
    std::set<std::size_t> corners;
    CollectCorners(entities, id, numbers, corners);
    solid.faces.emplace(corners, entities.at(entity.references.back()).name);
  }
  return solid;
}

}  // namespace norvlumo::testing
