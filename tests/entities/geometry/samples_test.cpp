// What the writer makes, held against real parts.
#include <algorithm>

#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/reader/brep/records/topology_records.h"
#include "tests/entities/geometry/geometry_fixture.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// Tag, flags and bytes of the first 99 records; of bodies only the references.
using PlaneRecords = std::vector<std::tuple<std::uint32_t, int, std::vector<std::uint8_t>>>;
// Makes tables of two files comparable: at most 99 records, cut to the table's length if it is
// shorter. The bytes are copied out of the table, so that the result outlives the document it came
// from.
PlaneRecords ReferencePlanesOf(const V5ContainerStruct& table) {
  PlaneRecords records;
  for (const EntityRecord& record :
       std::span(table.entities).first(std::min<std::size_t>(99, table.entities.size()))) {
    const auto bytes = record.type == record_type::kBody ? record.raw.first(record.headerLength) : record.raw;
    // Parts of one release differ in this flag of their planes.
    const int flags = record.type == record_type::kPlane ? record.flags & ~0x10 : record.flags;
    records.emplace_back(record.tag, flags, std::vector(bytes.begin(), bytes.end()));
  }
  return records;
}

TEST(GeometrySamples, TheReferencePlanesAreTheirs) {
  NORVLUMO_NEED_SAMPLES();
  std::map<Release, PlaneRecords> ours;
  int count = 0;
  for (const std::string& path : Samples(".CATPart")) {
    const WholeDocument document(path);
    const Release release = document.GetRecord().release;
    if (!IsWritten(release)) continue;
    // One part of ours serves all samples of a release. It is gone after this line, and only its
    // copied records stay.
    if (!ours.contains(release)) ours[release] = ReferencePlanesOf(HostPart(release).Read().GetRecord());
    const PlaneRecords theirs = ReferencePlanesOf(document.GetRecord());
    const auto tagOf = [](const auto& record) { return std::get<0>(record); };
    // Compares the tags alone, in their order and number. A part that numbers its planes otherwise
    // is passed over and is no failure; one that agrees must then match in flags and bytes too.
    if (!std::ranges::equal(theirs, ours[release], {}, tagOf, tagOf)) continue;
    ++count;
    EXPECT_TRUE(theirs == ours[release]) << path;
  }
  std::printf("%d parts number them as we do\n", count);
  // Without this the test would pass when no sample was compared at all.
  EXPECT_GT(count, 0);
}

TEST(GeometrySamples, AxisSystemsAreOrthonormal) {
  NORVLUMO_NEED_SAMPLES();
  int count = 0;
  for (const std::string& path : Samples(".CATPart")) {
    WholeDocument document(path);
    for (std::int32_t i = 0; i < GetAxisCount(document); ++i, ++count) {
      const auto axis = NewAxis(i, document);
      std::array<Coordinates, 3> axes;
      axis->GetXDirection(axes[0]);
      axis->GetYDirection(axes[1]);
      axis->GetZDirection(axes[2]);
      for (const Coordinates& a : axes) {
        // The comparison of addresses gives 1 for an axis with itself and 0 for two different
        // ones, so that one formula checks both length and right angles.
        for (const Coordinates& b : axes)
          EXPECT_NEAR(a[0] * b[0] + a[1] * b[1] + a[2] * b[2], &a == &b, 1e-6) << path;
      }
    }
  }
  std::printf("%d axis systems\n", count);
  EXPECT_GT(count, 0);
}

// A shell of a real part, given to the new method as loops of edges in one plane.
class ShellCopy {
public:
  // Keeps references to both, so part and table must outlive the copy.
  ShellCopy(const HostPart& part, const V5ContainerStruct& table)
      : part_(part), table_(table), plane_(part.Plane()) {}

  // Whether each vertex of the copy has the ends of edges that one of the original has.
  bool HasTheSameVertices(std::int32_t shell, bool isSolid) {
    std::vector<int> faces;
    const auto& signs = GetEntityData<ShellRecordStruct>(shell, table_)->signs;
    for (const std::int32_t face : GetEntityChildren(shell, table_)) {
      std::vector<int> loops;
      // The first child of a face is no loop and is skipped. One face is pushed in each round, so
      // faces.size() is still the position of the current face and picks its sign in the shell.
      for (const std::int32_t loop : GetEntityChildren(face, table_).subspan(1)) {
        loops.push_back(
            CopyLoop(loop, GetEntityData<FaceRecordStruct>(face, table_)->sense, signs.at(faces.size())));
      }
      faces.push_back(part_.Face(loops));
    }
    // Several copies share one part. What was queued before this shell belongs to others and is
    // not compared.
    const std::size_t firstQueued = part_.inside->geometryQueue.size();
    isRefused = part_.Shell(faces, isSolid) < 0;
    if (isRefused) return false;

    // The vertices match one to one just when there are as many pairs as vertices on either side.
    // If vertex 7 became our 20 and 21, there are two pairs for one of theirs; if 7 and 8 both
    // became 20, two pairs for one of ours.
    std::set<std::pair<std::int32_t, std::uint32_t>> pairs;
    std::set<std::uint32_t> theirs, ours;
    for (const int id : std::span(part_.inside->geometryQueue).subspan(firstQueued)) {
      const CEdge* edge = Find<CEdge>(*part_.inside, id);
      for (std::size_t end = 0; edge != nullptr && end < 2; ++end) {
        const std::int32_t vertex = vertices_.at(static_cast<int>(edge->Record().curve))[end];
        pairs.emplace(vertex, edge->Record().vertices[end]);
        theirs.insert(static_cast<std::uint32_t>(vertex));
        ours.insert(edge->Record().vertices[end]);
      }
    }
    return pairs.size() == theirs.size() && pairs.size() == ours.size();
  }

  bool hasLoopOfTwoEdges = false;
  bool isRefused = false;  // or split

private:
  int CopyLoop(std::int32_t loop, int faceSense, int signInShell) {
    const LoopRecordStruct& data = *GetEntityData<LoopRecordStruct>(loop, table_);
    const auto children = GetEntityChildren(loop, table_);
    // The loop's own sign stands in direction as well and so cancels out of the products below,
    // but it still decides about the reversal.
    const int direction = data.sign * signInShell;
    std::vector<int> pcurves;
    for (std::size_t use = 0; use < children.size() / 2; ++use) {
      pcurves.push_back(PcurveOf(children[2 * use + 1]) * data.signs.at(3 * use) * faceSense * data.sign *
                        direction);
    }
    // A loop a, b, c that runs the other way is -c, -b, -a: the signs are turned above, the order
    // here.
    if (direction < 0) std::ranges::reverse(pcurves);
    // The copies of edges are straight lines between the places of their vertices, so two edges
    // between the same two vertices coincide.
    hasLoopOfTwoEdges |= pcurves.size() <= 2;
    return part_.Loop(pcurves);
  }

  int PcurveOf(std::int32_t edge) {
    // A new entry is 0, which stands for not yet made. Both faces at an edge thus get the same
    // pcurve, which is why it is given twice to its edge curve.
    int& pcurve = pcurves_[edge];
    if (pcurve != 0) return pcurve;
    std::vector<std::int32_t> ends;
    for (const std::int32_t child : GetEntityChildren(edge, table_)) {
      if (GetEntityTypeCode(child, table_) == record_type::kVertex) ends.push_back(child);
    }
    // Each vertex has a place of its own.
    const auto placeOf = [](std::int32_t vertex) { return KvWLimit{static_cast<double>(vertex), 0}; };
    pcurve = part_.Line(plane_, placeOf(ends.front()), placeOf(ends.back()));
    vertices_[part_.EdgeCurve({pcurve, pcurve})] = std::move(ends);
    return pcurve;
  }

  const HostPart& part_;
  const V5ContainerStruct& table_;
  int plane_;
  std::map<std::int32_t, int> pcurves_;                // by their edge
  std::map<int, std::vector<std::int32_t>> vertices_;  // by our edge curve
};

TEST(GeometrySamples, ShellsGetTheirVertices) {
  NORVLUMO_NEED_SAMPLES();
  constexpr std::size_t kMostFaces = 300, kShellsOfAPart = 6;
  int all = 0, same = 0, withTwoEdges = 0, refused = 0;
  for (const std::string& path : Samples(".CATPart")) {
    const WholeDocument document(path);
    const V5ContainerStruct& table = document.GetRecord();
    std::optional<HostPart> part;
    std::size_t taken = 0;
    // Goes from the last record before firstAppended down to 0, since the test comes before the
    // decrement.
    for (std::int32_t shell = table.firstAppended; shell-- > 0 && taken < kShellsOfAPart;) {
      const std::size_t faces = GetEntityChildren(shell, table).size();
      if (GetEntityTypeCode(shell, table) != record_type::kShell || faces < 2 || faces > kMostFaces) continue;
      // A host part is made only for a document that has a shell to copy.
      if (taken++ == 0) part.emplace();
      const auto owners = GetEntityReferences(shell, table);
      ShellCopy copy(*part, table);
      const bool isSame = copy.HasTheSameVertices(
          shell, !owners.empty() && GetEntityTypeCode(owners[0], table) == record_type::kVolume);
      ++all;
      refused += copy.isRefused;
      same += isSame;
      withTwoEdges += !isSame && copy.hasLoopOfTwoEdges;
    }
  }
  std::printf("%d of %d shells; of the others %d have loops of two edges, %d are split\n", same, all,
              withTwoEdges, refused);
  EXPECT_GT(all, 0);
  // A mismatch counts in withTwoEdges only if its shell has a loop of at most two edges, so a
  // mismatch without one breaks this sum.
  EXPECT_EQ(same + withTwoEdges, all);
  // The division drops the rest: of 250 shells 248 must match, and below 100 all of them.
  EXPECT_GE(same, all - all / 100);
}

}  // namespace
}  // namespace norvlumo::testing
