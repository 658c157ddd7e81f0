/*
 * Makes random nets of points and members that pick from them, and checks what is read back. Each
 * member is turned into a text when it is made, and again from the reader's objects, so that a
 * comparison of two strings covers its kind, points, flags and box. MakeCloudMembers keeps the
 * first texts in the cloud, in the order of their creation, and Compare relies on that order. Both
 * sides share the functions that word a text, and the names of the kinds must agree too. The maker
 * takes picks of points from 0, while texts count them from 1.
 */
#include "tests/memory/part/cloud_members.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <memory>
#include <numeric>

#include "tests/memory/host_array.h"

namespace norvlumo::memory {
namespace {

// The lower corner is at most 0 and the upper at least 0, so the box is never inside out. It has
// nothing to do with where the points are.
KvWBoundingBox AnyBox(Choices& choices) {
  KvWBoundingBox box;
  for (double& value : box.min) value = choices.Real(-99, 0);
  for (double& value : box.max) value = choices.Real(0, 99);
  return box;
}

std::string TextOf(const KvWBoundingBox& box) { return Text(" within ", box.min, " and ", box.max); }
// Three lowest values come first, then three highest. Bringing them into the maker's form gives
// both sides the same wording.
std::string TextOf(const KvCloudBox& box) {
  return TextOf({{box[0], box[1], box[2]}, {box[3], box[4], box[5]}});
}

// Makes one member for each call of Make. It holds references, so the choices and the maker must
// outlive it.
class MemberMaker {
public:
  MemberMaker(Choices& choices, CKvWCloudGeomEntity& maker, int pointSet, int pointCount)
      : choices_(choices), maker_(maker), pointSet_(pointSet), pointCount_(pointCount) {}

  struct Member {
    int id;
    std::string text;
  };
  Member Make() {
    using Maker = CKvWCloudGeomEntity;
    switch (choices_.Number(1, 6)) {
      case 1:
        return MakeEntries("points", &Maker::CreateCloudOfPoints);
      case 2:
        return MakeEntries("scan", &Maker::CreateCloudScan);
      case 3:
        return MakeEntries("grid", &Maker::CreateCloudGrid);
      case 4:
        return MakeSet("scan", &Maker::CreateCloudScan, &Maker::CreateCloudSetOfScan);
      case 5:
        return MakeSet("grid", &Maker::CreateCloudGrid, &Maker::CreateCloudSetOfGrid);
      default:
        return MakeMesh();
    }
  }

private:
  // The type of the data follows from the create function that is passed, so scans, grids and
  // points share this code.
  template <typename Data>
  Member MakeEntries(const char* kind, int (CKvWCloudGeomEntity::*create)(int, Data*)) {
    Data data;
    int count = choices_.Number(1, 9);
    std::string text = kind;
    // Decided at compile time: data with nU is a grid, and its count becomes columns times rows,
    // so 4 by 5 needs 20 entries. The fields of the other branch need not exist in it.
    if constexpr (requires { data.nU; }) {
      data.nU = choices_.Number(1, 20);
      data.nV = choices_.Number(1, 20);
      count = data.nU * data.nV;
      text += Text(" of ", data.nU, " columns");
    } else {
      data.count = count;
      data.protection = choices_.Once(2);
    }
    std::vector<KvWCloudPointIndex> entries(static_cast<std::size_t>(count));
    std::vector<int> points, shown;
    for (KvWCloudPointIndex& entry : entries) {
      // The cloud needs at least one point, or the range is empty. A point may be picked more than
      // once.
      entry = {choices_.Number(0, pointCount_ - 1), choices_.Number(0, 1)};
      points.push_back(entry.index + 1);
      shown.push_back(entry.activation);
    }
    data.pointIndexes = CopyOf(entries);
    data.box = AnyBox(choices_);
    return {(maker_.*create)(pointSet_, &data), TextOfCloudEntries(text, points, shown, data.box)};
  }

  template <typename Data>
  Member MakeSet(const char* kind, int (CKvWCloudGeomEntity::*createMember)(int, Data*),
                 int (CKvWCloudGeomEntity::*create)(int, int, const int*, KvWBoundingBox)) {
    const KvWBoundingBox box = AnyBox(choices_);
    std::string text = "set" + TextOf(box);
    std::vector<int> ids;
    // The members come first, because the set is made from their ids. Their texts are joined in
    // that order, which is how TextOf walks through a set that is read.
    for (int i = choices_.Number(1, 3); i > 0; --i) {
      const Member member = MakeEntries(kind, createMember);
      ids.push_back(member.id);
      text += ", " + member.text;
    }
    return {(maker_.*create)(pointSet_, static_cast<int>(ids.size()), ids.data(), box), text};
  }

  Member MakeMesh() {
    // Two steps lead to a point. With indexes 4, 0, 7 the points are 5, 1, 8, and a triangle
    // corner of 3 means the third in this list, point 8. The mesh is given the places in the list,
    // but the text has the point numbers.
    std::vector<int> indexes(static_cast<std::size_t>(choices_.Number(3, 9))), points, triangles, corners;
    for (int& index : indexes) points.push_back((index = choices_.Number(0, pointCount_ - 1)) + 1);
    // Drawn in threes, so the division for the triangle count below leaves no rest.
    for (int i = 3 * choices_.Number(1, 5); i > 0; --i) {
      triangles.push_back(choices_.Number(1, static_cast<int>(indexes.size())));
      corners.push_back(points[static_cast<std::size_t>(triangles.back()) - 1]);
    }
    KvWCloudMeshData mesh;
    mesh.pointCount = static_cast<int>(indexes.size());
    mesh.pointIndexes = CopyOf(indexes);
    mesh.triangleCount = static_cast<int>(triangles.size()) / 3;
    mesh.triangleIndexes = CopyOf(triangles);
    mesh.box = AnyBox(choices_);
    return {maker_.CreateCloudMesh(pointSet_, &mesh), TextOfCloudMesh(points, corners)};
  }

  Choices& choices_;
  CKvWCloudGeomEntity& maker_;
  int pointSet_, pointCount_;
};

std::string TextOf(const CKvCloudMesh& mesh) {
  std::vector<int> points, corners;
  mesh.GetPointIndices(points);
  for (int i = 0; i < mesh.GetTriangleCount(); ++i) {
    for (const int corner : mesh.GetTriangle(i)) corners.push_back(corner);
  }
  return TextOfCloudMesh(points, corners);
}

std::string TextOf(const CKvCloudEntries& entries) {
  std::int32_t count = 0;
  entries.GetIndexCount(count);
  std::vector<int> points(static_cast<std::size_t>(count)), shown;
  for (int i = 0; int& point : points) {
    bool isShown = false;
    // Must stay ahead of the next call, which moves i on; otherwise the flag would be that of the
    // following point.
    entries.GetPointFlag0(i, isShown);
    entries.GetPointIndex(i++, point);
    shown.push_back(isShown);
  }
  KvCloudBox box{};
  entries.GetBoundingBox(box);
  std::string kind = dynamic_cast<const CKvCloudScan*>(&entries) ? "scan" : "points";
  if (const auto* grid = dynamic_cast<const CKvCloudGrid*>(&entries)) {
    std::int32_t columns = 0, rows = 0;
    grid->GetGridSize(columns, rows);
    kind = Text("grid of ", columns, " columns");
  }
  return TextOfCloudEntries(kind, points, shown, {{box[0], box[1], box[2]}, {box[3], box[4], box[5]}});
}

// A set calls this again for each of its members. A null member fits none of the casts and ends as
// "something else", so it shows up as a difference and not as a crash.
std::string TextOf(const CKvEntity* member) {
  if (const auto* mesh = dynamic_cast<const CKvCloudMesh*>(member)) return TextOf(*mesh);
  if (const auto* entries = dynamic_cast<const CKvCloudEntries*>(member)) return TextOf(*entries);
  const auto* set = dynamic_cast<const CKvCloudSet*>(member);
  if (set == nullptr) return "something else";
  KvCloudBox box{};
  std::int32_t count = 0;
  set->GetBoundingBox(box);
  set->GetMemberCount(count);
  std::string text = "set" + TextOf(box);
  for (int i = 0; i < count; ++i) text += ", " + TextOf(set->GetMember(i).get());
  return text;
}

}  // namespace

double SaidCloud::DistanceOf(const KvWVector& point) const {
  // With no points at all this remains the answer, the largest double.
  double nearest = std::numeric_limits<double>::max();
  for (const KvWVector& at : points)
    nearest = std::min(nearest, std::hypot(point.x - at.x, point.y - at.y, point.z - at.z));
  return nearest;
}

std::vector<int> SaidCloud::Numbers() const {
  std::vector<int> numbers(points.size());
  std::iota(numbers.begin(), numbers.end(), 1);
  return numbers;
}

KvWBoundingBox SaidCloud::Box() const {
  // There must be at least one point, as minmax needs a range that is not empty. Each side may
  // come from another point.
  const auto [left, right] = std::ranges::minmax(points, {}, &KvWVector::x);
  const auto [front, back] = std::ranges::minmax(points, {}, &KvWVector::y);
  const auto [low, high] = std::ranges::minmax(points, {}, &KvWVector::z);
  return {{left.x, front.y, low.z}, {right.x, back.y, high.z}};
}

// Of squares, each of two triangles. Long lists have other forms than short ones.
SaidCloud AnyNet(Choices& choices, const KvWVector& at) {
  const int most = choices.Once(5) ? 20 : 3;
  const int columns = choices.Number(1, most), rows = choices.Number(1, most);
  SaidCloud net;
  for (int row = 0; row <= rows; ++row) {
    for (int column = 0; column <= columns; ++column) {
      // Taken before the point is added, so numbers start at 1. With two columns the first corner
      // is 1 and the one above it 4, which gives the triangles 1, 2, 4 and 4, 2, 5. Both turn the
      // same way. DrawCloud builds squares from this order of six.
      const int corner = static_cast<int>(net.points.size()) + 1, above = corner + columns + 1;
      net.points.push_back({at.x + column, at.y + row, at.z + choices.Real(0, 1)});
      // Points of the last row or column begin no square, since its other corners would not exist.
      if (row < rows && column < columns)
        net.corners.insert(net.corners.end(), {corner, corner + 1, above, above, corner + 1, above + 1});
    }
  }
  return net;
}

std::string TextOfCloudEntries(const std::string& kind, const std::vector<int>& points,
                               const std::vector<int>& shown, const KvWBoundingBox& box) {
  return Text(kind, " ", points, ", shown ", shown) + TextOf(box);
}
std::string TextOfCloudMesh(const std::vector<int>& points, const std::vector<int>& corners) {
  return Text("mesh of ", points, " with the corners ", corners);
}

std::vector<int> MakeCloudMembers(StoryTeller& story, Choices& choices, CKvWCloudGeomEntity& maker,
                                  int pointSet, SaidCloud& cloud) {
  std::vector<int> ids;
  for (int i = choices.Number(1, 4); i > 0; --i) {
    choices.Perhaps("member" + std::to_string(i), 1, [&](Choices& part) {
      const auto [id, text] =
          MemberMaker(part, maker, pointSet, static_cast<int>(cloud.points.size())).Make();
      // The id and the text are added together, which keeps both lists in step. Both stay empty if
      // no choice comes up.
      ids.push_back(story.Call(text, id));
      cloud.members.push_back(text);
    });
  }
  return ids;
}

void Compare(StoryTeller& story, const std::string& where, const SaidCloud& said, const CKvCloudBody& read) {
  std::vector<double> coordinates;
  read.GetPoints(coordinates);
  story.Compare("cloud: points", where, said.points, coordinates);
  story.Compare("cloud: number of members", where, said.members.size(), read.GetMemberCount());
  for (int i = 0; const std::string& member : said.members)
    story.Compare("cloud: member", where, member, TextOf(read.GetMember(i++).get()));

  // Clouds of points have a box of their own, around those that they show.
  const auto isOfPoints = [](const std::string& member) { return member.starts_with("points"); };
  // One such member is enough to leave out the box of the whole cloud.
  if (std::ranges::any_of(said.members, isOfPoints)) return;
  KvCloudBox box{};
  read.GetBoundingBox(box);
  story.Compare("cloud: box", where, TextOf(said.Box()), TextOf(box));
}

}  // namespace norvlumo::memory
