// A part that a host fills in one of the two modes, and what the reader finds in its file.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <numbers>
#include <optional>
#include <set>

#include "norvlumo/format/release.h"
#include "norvlumo/module/handles/handle_frame.h"
#include "norvlumo/reader.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/records/record_decoding.h"
#include "tests/module/host_part.h"
#include "tests/support/running_session.h"
#include "tests/support/shape_host.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {

using std::numbers::pi;
using ::testing::Contains;
using ::testing::DoubleNear;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsSupersetOf;
using ::testing::Pointwise;

inline constexpr KvWVector kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};
inline constexpr KvWPlane kXY{{}, kX, kY};

// Each coordinate may be off by 1e-6, and the number of coordinates must match too.
inline auto IsAt(const Coordinates& point) { return Pointwise(DoubleNear(1e-6), point); }

// The first works through an interface object that the module hands out, the second through the
// module's own functions and its current document.
enum class Mode { kInterface, kSession };

// The part begins with a part body and a geometrical set, which is current.
class HostPart : public ShapeHost {
public:
  explicit HostPart(Release release = kR32, Mode mode = Mode::kInterface, bool visualization = false) {
    KvWPartOpt options = PartOptions(path, release);
    options.visualisation = visualization;
    if (mode == Mode::kSession) {
      session_.Module().InitializeCATPart(options.bodyProperties, options.release, visualization);
      id_ = session_.Module().CreateV5File(path.c_str(), false);
      inside = &dynamic_cast<CCatV5Part&>(WorkDocument());
    } else {
      session_.Module().CreateV5CATPart(&options, interface);
      // The base must get the interface before New is called below, since the new point is what
      // leads to the document inside.
      ShapeHost::operator=(ShapeHost(interface));
      inside = static_cast<CCatV5Part*>(HandleAccess::Entity(*New<CKvWPoint3D>())->Document());
    }
  }
  // Closes a part that was never read. After Read nothing is left to do here, as the pointer is
  // null.
  ~HostPart() {
    if (inside != nullptr) CloseFile();
  }

  int SelectionSet() {
    return interface ? interface->CreateSelectionSet("Set") : session_.Module().CreateSelectionSet("Set");
  }
  // The reference leads into the open part, so it must not be used after Read.
  SpecEntry& FeatureOf(int id) const {
    return inside->specStreams.main.At(static_cast<int>(inside->GetEntity(id)->SpecId()));
  }
  // A feature without that value gives "none", so a test can expect its absence as well.
  std::string Value(int id, std::string_view name) const {
    const SpecAttrValueRecord* value = FeatureOf(id).FindValue(name);
    return value == nullptr ? "none" : value->value;
  }
  const std::string& Path() const { return path; }
  void StartJournal() const { inside->OpenJournal(*inside, folder_.File("j.xml").c_str(), nullptr); }
  std::string Journal() const {
    // The journal is closed first, so that the text read back is complete.
    inside->CloseJournal();
    return ReadWholeFile(folder_.File("j.xml"));
  }

  // Closes the part. Its file must be whole, with as many records as its head says, each once, in use and
  // decoded.
  WholeDocument& Read() {
    // Pending geometry adds records, so it is written before they are counted. The count in turn
    // is taken before the file closes, as the pointer to the part is lost then.
    inside->WritePendingGeometry();
    const std::uint32_t count = inside->counters.recordCount;
    EXPECT_GE(CloseFile(), 0);
    ExpectSoundPart(path);
    EXPECT_EQ(SurveyDocument(path)["problems"].Elements().size(), 0U) << SurveyDocument(path).Print();
    const V5ContainerStruct& table = document_.emplace(path).GetRecord();
    EXPECT_EQ(static_cast<std::uint32_t>(table.firstAppended), count);
    for (std::int32_t i = 0; i < table.firstAppended; ++i) {
      const EntityRecord& record = table.entities[static_cast<std::size_t>(i)];
      // Maps the id that the host got to the place in the table, and fails where two records share
      // a tag.
      EXPECT_TRUE(ids_.emplace(static_cast<int>(record.tag), i).second) << "twice: " << record.tag;
      // Data may be missing only for types that have no decoder.
      EXPECT_TRUE(record.data != nullptr || FindEntityRecordDecoder(record.type) == nullptr)
          << record.type << " " << record.tag;
      // A body stands at the top and needs no reference. Others do, unless the test has made loose
      // geometry and allowed it beforehand.
      EXPECT_TRUE(record.references.count > 0 || record.type == record_type::kBody || allowsSpareRecords)
          << record.type << " " << record.tag;
    }
    return *document_;
  }

  // ---- Of the part that was read, by the ids that the host got ----

  std::int32_t Index(int id) const { return ids_.at(id); }
  // Throws for an id that is not in the file and for a record of another type, which ends the test
  // instead of giving wrong data. The reference is good as long as the part.
  template <typename Data>
  const Data& DataOf(int id) const {
    return dynamic_cast<const Data&>(*GetEntityRecord(Index(id), document_->GetRecord())->data);
  }
  // The tags of all records below one, by their types.
  std::map<int, std::set<int>> Below(int id) const {
    std::map<int, std::set<int>> found;
    const V5ContainerStruct& table = document_->GetRecord();
    for (std::vector<std::int32_t> open{Index(id)}; !open.empty();) {
      const std::int32_t next = open.back();
      open.pop_back();
      // A record met before is not followed again. Edges that two faces share are thus counted
      // once, and a cycle of references would end.
      if (!found[GetEntityTypeCode(next, table)].insert(GetEntityTag(next, table)).second) continue;
      for (const std::int32_t child : GetEntityChildren(next, table)) open.push_back(child);
    }
    return found;
  }
  // Faces, edges, vertices.
  std::array<std::size_t, 3> Cells(int body) const {
    // Not const, since asking for a type that is not there adds an empty set. A body of curves
    // alone gives 0 faces that way.
    auto below = Below(body);
    return {below[record_type::kFace].size(), below[record_type::kEdge].size(),
            below[record_type::kVertex].size()};
  }
  // The ends of a body's edges, on the curve of each use. Those at one vertex must be one point.
  std::vector<Coordinates> Ends(int body) {
    std::vector<Coordinates> ends;
    std::map<std::int32_t, Coordinates> vertices;
    const auto add = [&](const CKvCurveSegment& segment) {
      for (const bool isEnd : {false, true}) {
        ends.push_back(segment.CreateCurve()
                           ->PointAt(isEnd ? segment.GetEndParameter() : segment.GetStartParameter())
                           .value());
        // The first use of a vertex sets its point. Later ones leave that in place and are
        // compared with it, within 1e-6.
        const auto vertex =
            vertices.emplace(isEnd ? segment.GetEndVertexId() : segment.GetStartVertexId(), ends.back());
        EXPECT_THAT(ends.back(), IsAt(vertex.first->second)) << "edge " << segment.GetTag();
      }
    };
    auto below = Below(body);
    for (const int id : below[record_type::kFace]) {
      const auto face = NewFace(Index(id), &*document_, nullptr);
      for (const auto& loop : face->GetLoops()) {
        for (const auto& segment : loop->GetSegments()) add(*segment);
      }
    }
    // Only bodies without edges in faces, such as curves, get further. Their edges are then taken
    // directly, with no face given.
    if (!ends.empty()) return ends;
    for (const int edge : below[record_type::kEdge])
      add(*NewCurveSegment(Index(edge), kNotFound, &*document_, nullptr));
    return ends;
  }
  std::vector<std::string> Names() const {
    std::vector<std::string> names;
    const CKvSpecBlock* block = document_->GetPartBlock();
    for (int i = 0; i < CKvSpecBlock::GetFeatureCount(block); ++i) {
      if (const auto name = CKvSpecObject::GetDisplayName(CKvSpecBlock::GetFeature(block, i)))
        names.emplace_back(name->c_str());
    }
    return names;
  }

  // Stays null in the session mode, which is how the other methods tell the two modes apart.
  CKvWCATPart* interface = nullptr;
  CCatV5Part* inside = nullptr;  // until it is closed
  bool allowsSpareRecords = false;

private:
  int CloseFile() {
    // Cleared before closing, so that the destructor does not close the file a second time.
    inside = nullptr;
    return interface != nullptr ? session_.Module().CloseV5CATPart(interface)
                                : session_.Module().CloseV5File(id_);
  }

  // Declared before the path that is made from it. Members are destroyed in reverse, so the
  // document goes first, then the session, and the folder outlives both.
  ScratchDirectory folder_;
  RunningSession session_;
  const std::string path = folder_.File("a.CATPart");
  int id_ = 0;
  std::optional<WholeDocument> document_;
  std::map<int, std::int32_t> ids_;
};

inline auto HasCells(std::size_t faces, std::size_t edges, std::size_t vertices) {
  return ElementsAre(faces, edges, vertices);
}

// A quadratic B-spline of two spans from (0, 0, 0) to (9, 0, 1), which does not start at parameter 0.
inline constexpr double kKnots[] = {1, 2, 4};
// The sum of 7 is 4 poles plus the degree of 2 plus 1. Three at each end make the curve begin and
// end in its outer poles.
inline constexpr int kMultiplicities[] = {3, 1, 3};
inline constexpr KvWVector kPoles[] = {{0, 0, 0}, {2, 5, 0}, {7, 5, 0}, {9, 0, 1}};
// Unequal, so that a curve read without them would pass through other points; its ends would stay
// the same.
inline constexpr double kWeights[] = {1, 2, 0.5, 1};

}  // namespace norvlumo::testing
