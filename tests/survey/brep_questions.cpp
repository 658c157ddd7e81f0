// The bodies of a document down to their segments and points, and its axis systems.
#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <unordered_map>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// The answers are dropped: the calls are made so that each of these questions runs once on the
// entity. Bodies, their members, volumes, skin segments, faces and axis systems all come through
// here, so a question added here is put to all of them.
void AskEntity(const CKvEntity& entity) {
  KvRgb color;
  bool isSet = false;
  std::int32_t value = 0;
  Touch(entity.GetName());
  entity.GetFeatureName();
  entity.GetBodyName();
  entity.GetBodyLayer();
  entity.GetScopeNameTree();
  entity.GetColor(color, isSet);
  entity.GetVisuColor(color, isSet);
  entity.GetTransparency(value);
  entity.GetLineType(value);
  entity.GetEdgeLineThickness(value);
  entity.GetLayer();
  entity.IsShown();
  AskNamesOfCell(entity);
}

// What one face gives to each solid that has it.
struct FaceFindings {
  std::vector<std::pair<std::int32_t, std::int32_t>> uses;  // edge and direction
  std::vector<std::int32_t> vertices;
  std::vector<Coordinates> points;
  // Two for each use of an edge, counted even when the end has no point.
  std::int64_t ends = 0;
  // The ends where the curve, evaluated at the end's own parameter, comes within 0.001 of the
  // vertex point.
  std::int64_t nearEnds = 0;
  // One flag for all loops of the face: a single open loop clears it, and a face without loops
  // stays closed.
  bool isClosed = true;
};

struct SolidFindings {
  std::set<std::int32_t> faces, vertices;
  std::map<std::int32_t, std::int64_t> directions;  // the sum over the uses of each edge
  // Empty until the first point arrives, then the smallest x, y, z followed by the largest x, y,
  // z.
  std::vector<double> box;
};

// Ask runs once per body and Finish once after the last, since Finish moves the gathered solids
// out. The seen ids and the solid's findings belong to one body; the face cache, the end counts
// and the problems last over all bodies.
class BodyQuestions {
public:
  explicit BodyQuestions(Report& report) : report_(report) {}

  void Ask(CKvGroup& group) {
    std::int32_t id = 0;
    AskEntity(group);
    group.ComputeActivity();
    group.GetFeatureId(id);
    group.GetPoints();
    if (!group.GetMemberTypes().empty()) Complain("a point of no known kind");
    // A member shared by two bodies is therefore asked again in the second, while its faces come
    // from the cache.
    seen_.clear();
    solid_ = {};
    // AskSkin reads this flag, so it must be set before the members are visited, and NoteSolid
    // must wait until they have all added their faces.
    isSolid_ = group.GetType() == entity_type::kSolidGroup;
    for (const auto& member : group.GetMembers()) {
      if (IsNew(member.get())) AskMember(*member);
    }
    if (isSolid_) NoteSolid(group.GetTag());
  }

  void Finish() {
    if (!solids_.empty()) report_.Set("ends", Json::Object{{"all", ends_}, {"near", nearEnds_}});
    report_.Set("solids", std::move(solids_));
    // The problems are a set, so each kind is reported once however many bodies show it.
    for (const std::string& problem : problems_) report_.Problem("a body has " + problem);
  }

private:
  // Damaged records may share their members without end.
  bool IsNew(const CKvEntity* entity) { return entity != nullptr && seen_.insert(entity->GetId()).second; }
  void Complain(std::string problem) { problems_.insert(std::move(problem)); }

  void AskMember(const CKvEntity& member) {
    AskEntity(member);
    Coordinates point;
    if (const auto* asPoint = dynamic_cast<const CKvPointEntity*>(&member)) asPoint->GetCoordinates(point);
    if (const auto* skin = dynamic_cast<const CKvSkin*>(&member)) AskSkin(*skin);
    if (const auto* wire = dynamic_cast<const CKvCompositeCurve*>(&member)) {
      if (!wire->GetUnsupportedSegments().empty()) Complain("an edge without a known curve");
      for (const auto& segment : wire->GetSegments()) {
        if (segment) AskSegment(*segment);
      }
    }
    // Anything that is not a solid leaves here, so a question for another kind of member has to
    // stand above this line.
    const auto* solid = dynamic_cast<const CKvSolid*>(&member);
    if (solid == nullptr) return;
    for (const auto& volume : solid->GetBodies()) {
      // IsNew also records the id, so it may be called just once per visit; a second call would
      // refuse the volume.
      if (!IsNew(volume.get())) continue;
      AskEntity(*volume);
      for (const auto& skin : volume->GetSkins()) {
        if (skin) AskSkin(*skin);
      }
    }
  }

  void AskSkin(const CKvSkin& skin) {
    if (!skin.GetUnsupportedFaces().empty()) Complain("a face without a known surface");
    skin.GetReferenceFrame();
    skin.IsSkinCodeUnset();
    for (const auto& face : skin.GetFaces()) {
      if (!face) continue;
      // An empty entry goes in first and is filled only on the first meeting. AskFace must not add
      // to the cache, as a rehash would invalidate this iterator. What is stored leaves out the
      // face's reversal in its skin, so that any solid can reuse it.
      const auto [known, isFirst] = faces_.try_emplace(face->GetId());
      if (isFirst) known->second = AskFace(*face);
      if (isSolid_) AddToSolid(*face, known->second);
    }
  }

  static void AskSegment(const CKvCurveSegment& segment) {
    Coordinates point;
    AskEntity(segment);
    segment.GetName();
    segment.GetMidPoint(point);
    segment.GetTolerance();
    segment.IsReversed(CKvCurveSegment::kCurveInWire);
    segment.IsFreeEdge();
  }

  FaceFindings AskFace(CKvFace& face) {
    FaceFindings found;
    AskEntity(face);
    face.GetUMin();
    face.Traverse();
    for (const auto& loop : face.GetLoops()) {
      // A copy, because the erasing and reversing below must not touch the loop's own list. Null
      // segments go first, since the walk dereferences each one.
      auto segments = loop->GetSegments();
      if (std::erase(segments, nullptr) > 0) Complain("an edge without a known curve");
      if (loop->IsReversed()) std::ranges::reverse(segments);
      for (std::size_t i = 0; i < segments.size(); ++i) {
        const CKvCurveSegment& segment = *segments[i];
        // The last segment is followed by the first. A lone segment follows itself, so its loop
        // closes only if it starts and ends at the same vertex.
        const CKvCurveSegment& next = *segments[(i + 1) % segments.size()];
        // The vertex where one segment is left must be the one where the next is entered. A
        // segment from 5 to 6 with orientation 1 is left at 6; a next one stored from 7 to 6 with
        // another orientation is entered at its end, 6, so the two join.
        found.isClosed &=
            (segment.GetOrientation() == 1 ? segment.GetEndVertexId() : segment.GetStartVertexId()) ==
            (next.GetOrientation() == 1 ? next.GetStartVertexId() : next.GetEndVertexId());
        found.uses.emplace_back(segment.GetId(), segment.GetOrientation());
        // Only the first segment of a loop gets the full questions; the others are asked just for
        // their ends.
        if (i == 0) AskSegment(segment);
        AskEnds(segment, found);
      }
    }
    return found;
  }

  static void AskEnds(const CKvCurveSegment& segment, FaceFindings& found) {
    const auto curve = segment.CreateCurve();
    for (const bool isEnd : {false, true}) {
      ++found.ends;
      found.vertices.push_back(isEnd ? segment.GetEndVertexId() : segment.GetStartVertexId());
      Coordinates vertex;
      if ((isEnd ? segment.GetEndPoint(vertex) : segment.GetStartPoint(vertex)) != 1) continue;
      found.points.push_back(vertex);
      const double parameter = isEnd ? segment.GetEndParameter() : segment.GetStartParameter();
      // Without a curve or a parameter there is no point to compare, and the end counts as not
      // near.
      const auto end = curve && parameter != kMissingReal ? curve->PointAt(parameter) : std::nullopt;
      found.nearEnds +=
          end && std::hypot((*end)[0] - vertex[0], (*end)[1] - vertex[1], (*end)[2] - vertex[2]) <= 0.001;
    }
  }

  void AddToSolid(const CKvFace& face, const FaceFindings& found) {
    if (!found.isClosed) Complain("a loop that does not close");
    const int sign = face.IsReversedInSkin() == 1 ? -1 : 1;
    // A reversed face turns the direction of its edges. If one face uses edge 7 with 1 and a
    // reversed one also uses it with 1, the sum is 1 - 1 = 0. This comes before the test for a
    // repeated face, so a face met twice adds its uses twice but its vertices, ends and points
    // once.
    for (const auto& [edge, direction] : found.uses) solid_.directions[edge] += sign * direction;
    if (!solid_.faces.insert(face.GetId()).second) return;
    solid_.vertices.insert(found.vertices.begin(), found.vertices.end());
    ends_ += found.ends;
    nearEnds_ += found.nearEnds;
    std::vector<double>& box = solid_.box;
    for (const auto& [x, y, z] : found.points) {
      // The first point serves as both corners. After (1, 2, 3) and (0, 5, 3) the box is 0, 2, 3,
      // 1, 5, 3.
      if (box.empty()) box = {x, y, z, x, y, z};
      box = {std::min(box[0], x), std::min(box[1], y), std::min(box[2], z),
             std::max(box[3], x), std::max(box[4], y), std::max(box[5], z)};
    }
  }

  void NoteSolid(std::int32_t tag) {
    if (std::ranges::any_of(solid_.directions, [](const auto& edge) { return edge.second != 0; })) {
      Complain("an edge whose uses do not cancel");
    }
    Json::Object solid{{"tag", tag},
                       {"faces", solid_.faces.size()},
                       {"edges", solid_.directions.size()},
                       {"vertices", solid_.vertices.size()}};
    // A solid without any point gets no box key.
    if (!solid_.box.empty()) solid.emplace_back("box", Json::Array(solid_.box.begin(), solid_.box.end()));
    solids_.emplace_back(std::move(solid));
  }

  Report& report_;
  std::unordered_map<std::int32_t, FaceFindings> faces_;  // the steps of a history share most of theirs
  std::set<std::int32_t> seen_;
  SolidFindings solid_;
  bool isSolid_ = false;
  Json::Array solids_;
  std::int64_t ends_ = 0;
  std::int64_t nearEnds_ = 0;
  std::set<std::string> problems_;
};

}  // namespace

void AskBodies(EntityContext& document, Report& report) {
  BodyQuestions questions(report);
  for (const std::int32_t body : document.GetRecord().bodies) {
    // A body for which no group can be made is passed over without a problem.
    if (const auto group = NewGroup(body, document)) questions.Ask(*group);
  }
  questions.Finish();
  for (std::int32_t i = 0; i < GetAxisCount(document); ++i) {
    const auto axis = NewAxis(i, document);
    Coordinates vector;
    std::int32_t id = 0;
    AskEntity(*axis);
    axis->GetFeatureId(id);
    // The direction is asked only once the origin has been given.
    if (axis->GetOrigin(vector) != 1 || axis->GetZDirection(vector) != 1)
      report.Problem("an axis system has no frame");
  }
}

void AskLayerFilter(WholeDocument& document) {
  const CKvFilter filter(document.GetStdBlock().get());
  Touch(filter.GetFilterDefinition(filter.GetCurrentFilterIndex()));
}

}  // namespace norvlumo::testing
