// The cloud bodies of a part, with every point, entry and triangle.
#include <set>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

struct CloudFigures {
  std::int64_t points = 0, triangles = 0, strays = 0, shown = 0;
  // Ids met so far, kept over all clouds of the part, so a member shared by two bodies is asked
  // and counted once.
  std::set<std::int32_t> asked;
};

void AskCloudEntries(const CKvCloudEntries& list, CloudFigures& figures) {
  std::int32_t count = 0;
  KvCloudBox box;
  list.GetIndexCount(count);
  list.GetBoundingBox(box);
  // Runs one index past each side of the list: with a count of 3 it asks for -1, 0, 1, 2 and 3.
  for (std::int32_t i = -1; i <= count; ++i) {
    Coordinates point;
    std::array<std::uint8_t, 4> color;
    std::optional<std::string> name;
    figures.strays += list.GetPoint(i, point) == CKV_VALUE_MISSING;
    list.GetPointColor(i, color);
    list.GetPointSymbol(i, color[0]);
    list.GetPointName(i, name);
  }
  std::array<Coordinates, 3> ofScan;
  std::array<Coordinates, 4> ofGrid;
  if (const auto* scan = dynamic_cast<const CKvCloudScan*>(&list)) scan->GetFrame(ofScan);
  if (const auto* grid = dynamic_cast<const CKvCloudGrid*>(&list))
    grid->GetFrame(ofGrid), grid->GetGridSize(count, count);
}

void AskCloudMember(const CKvEntity* member, CloudFigures& figures) {
  // Null members end here, which lets callers pass on whatever an outlying index returns.
  // Recording the id before descending also stops a set that contains itself from recursing
  // forever.
  if (member == nullptr || !figures.asked.insert(member->GetId()).second) return;
  KvRgb color;
  bool isSet = false;
  std::int32_t number = 0;
  member->GetColor(color, isSet);
  member->GetVisuColor(color, isSet);
  member->GetTransparency(number);
  member->GetLayer();
  Touch(member->GetName());
  if (const auto* list = dynamic_cast<const CKvCloudEntries*>(member)) AskCloudEntries(*list, figures);
  if (const auto* set = dynamic_cast<const CKvCloudSet*>(member)) {
    set->GetMemberCount(number);
    // The bound is this call's own number, so the nested calls cannot change it.
    for (std::int32_t i = -1; i <= number; ++i) AskCloudMember(set->GetMember(i).get(), figures);
  }
  if (const auto* mesh = dynamic_cast<const CKvCloudMesh*>(member)) {
    figures.triangles += mesh->GetTriangleCount();
    for (std::int32_t i = 0; i < mesh->GetTriangleCount(); ++i) {
      std::array<float, 3> point;
      // Corner 0 is never looked up or counted; any other corner without a point in the mesh is a
      // stray.
      for (const std::int32_t corner : mesh->GetTriangle(i))
        figures.strays += corner != 0 && !mesh->GetPoint(corner, point);
    }
  }
}

}  // namespace

void AskClouds(CKvPart& part, Report& report) {
  CloudFigures figures;
  for (std::int32_t i = 0; i < part.GetCloudBodyCount(); ++i) {
    const auto body = part.GetCloudBody(i);
    std::vector<double> coordinates;
    KvCloudBox box{};
    figures.points += body->GetPoints(coordinates);
    // The answer has three cases: 1 is counted as shown, a negative one is a problem, and anything
    // else adds nothing.
    figures.shown += body->IsShown() == 1;
    if (body->IsShown() < 0) report.Problem("a cloud does not know whether it is shown");
    body->GetBoundingBox(box);
    AskCloudMember(body->GetPointSet().get(), figures);
    // The point set has already been asked above, so if it turns up again among the members its id
    // keeps it from being counted twice.
    for (std::int32_t member = -1; member <= body->GetMemberCount(); ++member)
      AskCloudMember(body->GetMember(member).get(), figures);
  }
  // Strays from entry lists and from triangle corners of all bodies are summed into one problem.
  if (figures.strays > 0)
    report.Problem(std::to_string(figures.strays) + " points of clouds lie outside their point sets");
  if (part.GetCloudBodyCount() > 0)
    report.Set(
        "clouds",
        Json::Object{{"points", figures.points}, {"triangles", figures.triangles}, {"shown", figures.shown}});
}

}  // namespace norvlumo::testing
