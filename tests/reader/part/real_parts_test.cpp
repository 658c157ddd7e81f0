// What must hold in real parts, beyond what the survey judges.
#include <algorithm>
#include <array>
#include <cmath>
#include <filesystem>
#include <functional>
#include <iterator>
#include <latch>
#include <map>
#include <thread>
#include <utility>

#include "tests/reader/part/part_fixture.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// True when the camera states its target, and that lies where it looks.
bool CheckStartupView(CKvPart& part) {
  std::unique_ptr<CKvNamedView> view;
  CKvNamedView::Triple origin{}, sight{}, target{};
  double focus = 0;
  if (part.GetStartupView(view) != CKV_DONE) return false;
  EXPECT_EQ(view->GetOrigin(origin), CKV_DONE);
  EXPECT_EQ(view->GetSight(sight), CKV_DONE);
  EXPECT_EQ(view->GetFocus(focus), CKV_DONE);
  EXPECT_EQ(view->GetTarget(target), CKV_DONE);
  for (std::size_t i = 0; i < 3; ++i) {
    EXPECT_NEAR(target[i], origin[i] + focus * sight[i], 1e-4 * (1 + focus + std::abs(origin[i])));
  }
  return true;
}

TEST(RealParts, TheyLoadWithoutErrorAndTheirCamerasLookAtTheirTargets) {
  NORVLUMO_NEED_SAMPLES();
  int views = 0;
  int tables = 0;
  for (const std::string& path : Samples(".CATPart")) {
    SCOPED_TRACE(path);
    if (ProbeDocument(path).result < 0) continue;
    const auto part = OpenWholePart(path);
    ASSERT_NE(part, nullptr);
    EXPECT_EQ(part->GetError(), ReaderError::kNone);
    views += CheckStartupView(*part);
    tables += part->GetDesignTable(0) != nullptr;
  }
  EXPECT_GT(views, 0);
  EXPECT_GT(tables, 0);
}

TEST(RealParts, TheirFacesHaveTheColorsOfTheirTessellation) {
  NORVLUMO_NEED_SAMPLES();
  constexpr std::uintmax_t kSmallFile = 200'000;
  int faces = 0;
  int agreeing = 0;
  for (const std::string& path : Samples(".CATPart")) {
    if (std::filesystem::file_size(path) > kSmallFile) continue;
    const auto part =
        CKvPartInside::Open(path, {}, ::DocumentKind::kProbe, {.loadCgr = 1, .loadFeatures = 1});
    CKvCgr* cgr = nullptr;
    if (part == nullptr || part->GetCgr(cgr) != 1) continue;
    for (int body = 0; body < cgr->GetBodyCount(); ++body) {
      for (int i = 0; const auto* mesh = cgr->GetBody(body)->GetFace(i); ++i) {
        const CKvFace* face = part->Cells().FindCellByFirstMap(static_cast<std::int32_t>(mesh->GetId()));
        if (face == nullptr) continue;
        KvRgb color;
        bool isSet = false;
        face->GetColor(color, isSet);
        ++faces;
        agreeing += std::ranges::equal(std::array{color.red, color.green, color.blue}, mesh->GetColor(),
                                       [](auto own, auto meshed) { return std::cmp_equal(own, meshed); });
      }
    }
  }
  EXPECT_GT(faces, 0);
  EXPECT_GE(agreeing * 100, faces * 99);
}

TEST(RealParts, TheirPublishedCellsAreShownAsTheBodyIsThatShowsThem) {
  NORVLUMO_NEED_SAMPLES();
  std::map<std::int32_t, int> cells;  // by their state
  for (const std::string& path : Samples(".CATPart")) {
    SCOPED_TRACE(path);
    const auto part = OpenWholePart(path);
    std::unique_ptr<CKvPublicationManager> manager;
    std::unique_ptr<CKvPublication> publication;
    if (part == nullptr || !part->GetPublicationManager(manager)) continue;
    for (int i = 0; manager->GetPublication(i, publication) == CKV_DONE; ++i) {
      CKvEntity* cell = nullptr;
      for (int k = 0; publication && publication->GetElement(k, cell) == CKV_DONE; ++k) {
        std::int32_t record = 0, bodyTag = 0, shownTag = 0;
        publication->GetElementIds(k, record, bodyTag, shownTag);
        const CKvGroup* body = CKvPartInside::Of(*part).Cells().FindBodyGroupByTag(shownTag);
        if (body == nullptr) continue;
        EXPECT_EQ(cell->IsShown(), body->IsShown()) << i;
        ++cells[cell->IsShown()];
      }
    }
  }
  EXPECT_GT(cells[0], 0);
  EXPECT_GT(cells[1], 0);
}

using Faces = std::vector<std::unique_ptr<CKvFace>>;
using Edges = std::vector<std::unique_ptr<CKvCurveSegment>>;

template <typename... Values>
void Note(std::vector<double>& answers, const Values&... values) {
  (answers.push_back(static_cast<double>(values)), ...);
}

void AskEdge(const CKvCurveSegment& edge, std::vector<double>& answers) {
  Coordinates point{};
  Note(answers, edge.GetTag(), edge.GetOrientation(), edge.GetStartPoint(point), point[0], point[1],
       point[2]);
  if (const auto curve = edge.CreateCurve()) {
    const auto start = curve->PointAt(edge.GetStartParameter()).value_or(Coordinates{});
    Note(answers, start[0], start[1], start[2]);
  }
}

// What a viewer asks to draw a face and to find it again.
void AskFace(const CKvFace& face, std::vector<double>& answers) {
  UvBox box{};
  KvRgb color;
  bool isSet = false;
  std::int32_t transparency = 0;
  Note(answers, face.GetTag(), face.IsShown(), face.IsReversedInSkin(), face.GetUVBox(box), face.GetUMax());
  Note(answers, box.uMin, box.uMax, box.vMin, box.vMax);
  Note(answers, face.GetColor(color, isSet), color.red, color.green, color.blue, isSet);
  Note(answers, face.GetTransparency(transparency), transparency);
  for (const auto& loop : face.GetLoops()) {
    for (const auto& edge : loop->GetSegments()) AskEdge(*edge, answers);
  }
  std::unique_ptr<CKvPersistentID> identifier;
  std::span<const std::int32_t> codes;
  if (face.GetPersistentID(identifier) == 1 && identifier->GetCodes(0, codes))
    answers.insert(answers.end(), codes.begin(), codes.end());
}

Faces FacesOf(std::span<CKvGroup* const> groups) {
  Faces faces;
  const auto add = [&](const CKvSkin& skin) {
    for (auto& face : skin.GetFaces()) {
      if (face) faces.push_back(std::move(face));
    }
  };
  for (const CKvGroup* group : groups) {
    if (group == nullptr) continue;
    for (const auto& member : group->GetMembers()) {
      if (const auto* skin = dynamic_cast<const CKvSkin*>(member.get())) add(*skin);
      const auto* solid = dynamic_cast<const CKvSolid*>(member.get());
      if (solid == nullptr) continue;
      for (const auto& volume : solid->GetBodies()) {
        for (const auto& shell : volume->GetSkins()) add(*shell);
      }
    }
  }
  return faces;
}

Edges EdgesOf(std::span<CKvGroup* const> groups) {
  Edges edges;
  for (const auto& face : FacesOf(groups)) {
    for (const auto& loop : face->GetLoops())
      std::ranges::move(loop->GetSegments(), std::back_inserter(edges));
  }
  return edges;
}

std::vector<double> AskFaces(std::span<CKvGroup* const> groups) {
  std::vector<double> answers;
  for (const auto& face : FacesOf(groups)) AskFace(*face, answers);
  return answers;
}

constexpr std::size_t kThreads = 4;

void AskSideBySide(const std::function<void(std::size_t)>& ask) {
  std::latch start(kThreads);
  std::vector<std::jthread> threads;
  for (std::size_t i = 0; i < kThreads; ++i) {
    threads.emplace_back([&, i] {
      start.arrive_and_wait();
      ask(i);
    });
  }
}

TEST(RealParts, ThreadsAreToldOfTheirFacesWhatASingleOneIs) {
  NORVLUMO_NEED_SAMPLES();
  constexpr std::uintmax_t kSmallFile = 200'000;
  constexpr LoadOptionsStruct kWithColors{.loadCgr = 1, .loadFeatures = 1};
  for (const std::string& path : Samples(".CATPart")) {
    if (std::filesystem::file_size(path) > kSmallFile) continue;
    SCOPED_TRACE(path);
    const auto single = CKvPartInside::Open(path, {}, ::DocumentKind::kProbe, kWithColors);
    const auto shared = CKvPartInside::Open(path, {}, ::DocumentKind::kProbe, kWithColors);
    if (single == nullptr) continue;
    const std::vector<double> expected = AskFaces(single->GetBodyGroups());
    const std::vector<CKvGroup*> groups = shared->GetBodyGroups();
    std::array<std::vector<double>, kThreads> told;
    AskSideBySide([&](std::size_t thread) { told[thread] = AskFaces(groups); });
    for (const auto& answers : told) EXPECT_TRUE(answers == expected);

    // They may also share out the edges that one of them has fetched.
    const Edges own = EdgesOf(single->GetBodyGroups());
    const Edges edges = EdgesOf(groups);
    std::vector<std::vector<double>> expectedOfEdges(own.size()), toldOfEdges(edges.size());
    for (std::size_t i = 0; i < own.size(); ++i) AskEdge(*own[i], expectedOfEdges[i]);
    AskSideBySide([&](std::size_t thread) {
      for (std::size_t i = thread; i < edges.size(); i += kThreads) AskEdge(*edges[i], toldOfEdges[i]);
    });
    EXPECT_TRUE(toldOfEdges == expectedOfEdges);
  }
}

}  // namespace
}  // namespace norvlumo::testing
