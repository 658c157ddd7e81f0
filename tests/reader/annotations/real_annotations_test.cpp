// The sets of real documents agree with themselves.
#include <set>

#include "norvlumo/reader/annotations/stored_data.h"
#include "norvlumo/reader/product/assembly/assembly_node.h"
#include "norvlumo/reader/product/assembly/product_loader.h"
#include "norvlumo/reader/product/product_inside.h"
#include "tests/reader/annotations/face_axes.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

// Walks each document from its annotation set to the annotations, then to their surfaces and
// faces, through overloads of Check that hand over to one another. What the reader reports is held
// against the ids and values stored in the file's own blocks.
class RealAnnotations : public ::testing::Test {
protected:
  // Must run before the other overloads, since it sets the block and part they read. The part is
  // null for a product, and that null later decides how linked entities are looked up.
  void Check(const CKvTPSSet& set, const CKvSpecBlock* block, CKvPart* part) {
    block_ = block;
    part_ = part;
    ++seen_["sets"];
    EXPECT_FALSE(Ask(set, &CKvTPSSet::GetStandardName).empty());
    std::set<std::int32_t> listed, stored;
    for (std::int32_t kind = KvTPSKind::kText; kind < KvTPSKind::kCount; ++kind) {
      if (kind == KvTPSKind::kCapture) continue;  // it lies in no view, and the set lists it apart
      for (int i = 0; i < CountOfKind(set, kind); ++i) {
        const auto annotation = Listed<CKvTPSAnnotation>(set, kind, i);
        listed.insert(IdOf(annotation));
        ++seen_["kind" + std::to_string(kind)];
        Check(*annotation);
      }
    }
    const drafting::Data members(drafting::ObjectIn(block, IdOf(&set)), "SetBloc");
    for (int i = 0; i < members.Ids(); ++i) stored.insert(members.Id(i));
    EXPECT_EQ(listed, stored);
  }

  void Check(const CKvTPSAnnotation& annotation) {
    SCOPED_TRACE(NameOfShape(&annotation));
    const auto view = Ask(annotation, &CKvTPSAnnotation::GetView);
    ASSERT_TRUE(view);
    std::set<std::int32_t> members;
    Shape member;
    for (int i = 0; view->GetMember(i, member) == CKV_DONE; ++i) members.insert(IdOf(member));
    EXPECT_TRUE(members.contains(IdOf(&annotation)));
    // Elements 0 to 2 and 3 to 5 are directions, which is why the loop below starts at 0 and 3;
    // the origin in 6 to 8 needs no unit length.
    const KvTPSPlane plane = Ask(annotation, &CKvTPSAnnotation::GetAxis);
    EXPECT_EQ(plane, Ask(*view, &CKvTPSProjectedView::GetAxis));
    for (const std::size_t at : {0U, 3U})
      EXPECT_NEAR(std::hypot(plane[at], plane[at + 1], plane[at + 2]), 1, 1e-9);
    const bool followsItsGeometry = dynamic_cast<const CKvTPSDimension*>(&annotation) != nullptr;
    // For a dimension the left side is already true, so its position is not asked for.
    EXPECT_TRUE(followsItsGeometry || !Ask(annotation, &CKvTPSShape::GetAssociatedPosition));

    std::unique_ptr<CKvTPSLeaderGeneric> leader;
    for (int i = 0; annotation.GetLeader(leader, i) == CKV_DONE; ++i) ++seen_["leaders"];
    CKvTPSShape::Surface surface;
    ASSERT_EQ(annotation.GetGeometry(0, surface), CKV_DONE);
    const drafting::Data surfaces(drafting::ObjectIn(block_, IdOf(&annotation)), "TTRSBloc");
    Check(*surface, drafting::ObjectIn(block_, surfaces.Id(0)));
  }

  // Goes down two trees in step: the sub-surface at index i belongs to the stored object whose id
  // is at index i of Components.
  void Check(const CKvUserSurface& surface, const CKvSpecObject* object) {
    CKvTPSShape::Surface below;
    for (int i = 0; surface.GetSubSurface(i, below) == CKV_DONE; ++i)
      Check(*below, drafting::ObjectIn(block_, drafting::Data(object, "Components").Id(i)));
    std::array<double, 3> point;
    std::array<double, 6> line, plane;
    surface.GetMRGE(point, line, plane);
    const bool isPlane = plane != decltype(plane){} && drafting::Data(object, "Validity").Int(0, -1) == 0;
    const StoredAxes axes = AxesOf(object);
    std::unique_ptr<CKvGeometricComponent> component;
    for (int i = 0; surface.GetComponent(i, component) == CKV_DONE; ++i) {
      const auto link = Ask(*component, &CKvGeometricComponent::GetLinkedEntity);
      ASSERT_TRUE(link);
      // Declared ahead of the entities, so that the part is destroyed after the collection taken
      // from it.
      std::unique_ptr<CKvPart> opened;
      if (std::unique_ptr<CKvProduct> instance; part_ == nullptr) {
        std::int32_t status = 0;
        if (link->GetProduct(instance) == CKV_DONE) opened = OpenAnnotated(instance->GetDocumentPath(status));
        ++seen_[opened ? "connections" : "connectionsWithoutPart"];
        if (!opened) continue;
      }
      CKvTPSShape::Collection entities;
      link->GetEntities(opened ? opened.get() : part_, entities);
      // A part can have changed since its product was saved, so that the name of a connection is stale.
      const bool isFound = !ItemsOf<CKvEntity>(entities).empty();
      // A link inside a part has to resolve. A link from a product to another part may fail here,
      // and the ratio at the end of the test bounds how often.
      EXPECT_TRUE(isFound || opened);
      seen_["connectionsFound"] += isFound && opened;
      std::vector<StoredAxes> axesOfFaces;
      // A null item counts as an entity but takes no part in the geometric checks.
      for (const CKvFace* face : ItemsOf<CKvFace>(entities)) {
        ++seen_["entities"];
        if (face != nullptr && isPlane && !opened) ExpectInPlane(*face, plane);
        if (face != nullptr && !opened) axesOfFaces.push_back(AxesByRule(*face).value_or(StoredAxes()));
      }
      if (axes.empty() || axesOfFaces.empty()) continue;
      EXPECT_THAT(axesOfFaces, ::testing::Contains(IsNear(axes))) << "a face can have been split since";
      ++seen_["facesWithTheirAxes"];
    }
  }

  // Projects three corners of the face's UV box onto the plane's normal. With point 0,0,10 and
  // normal 0,0,1, a corner at 5,5,10 gives height 0, while one at z 10.5 gives 0.5 and fails.
  void ExpectInPlane(const CKvFace& face, const std::array<double, 6>& plane) {
    const auto surface = face.CreateSurface();
    UvBox box;
    ASSERT_EQ(face.GetUVBox(box), 1);
    for (const auto& [u, v] : {std::pair(box.uMin, box.vMin), {box.uMax, box.vMin}, {box.uMin, box.vMax}}) {
      std::array<double, 3> point{};
      surface->Eval(u, v, point.data());
      double height = 0;
      for (std::size_t i = 0; i < 3; ++i) height += (point[i] - plane[i]) * plane[3 + i];
      EXPECT_NEAR(height, 0, 1e-3) << surface->GetType();
    }
    ++seen_["facesInTheirPlanes"];
  }

  // Neither pointer is owned; both belong to the document under test and are replaced for the next
  // one.
  const CKvSpecBlock* block_ = nullptr;
  CKvPart* part_ = nullptr;
  std::map<std::string, int> seen_;
};

TEST_F(RealAnnotations, LieInTheirViewsAndOnTheirFaces) {
  NORVLUMO_NEED_SAMPLES();
  for (const char* extension : {".CATPart", ".CATProduct"}) {
    for (const std::string& path : Samples(extension)) {
      if (ReadWholeFile(path).find("CATTPSSet") == std::string::npos) continue;
      SCOPED_TRACE(path);
      const auto part = OpenAnnotated(path);
      const auto product = part ? nullptr : OpenProductFile(path.c_str(), kWithAnnotations);
      const auto set = part ? part->GetAnnotationSet() : product->GetTPSSet();
      ASSERT_TRUE(set);
      // A part keeps the stored objects in its own container, a product in one of its root node's
      // loader.
      Check(*set,
            part ? part->Block(ContainerSlot::kPart)
                 : dynamic_cast<CKvProductInside&>(*product).GetRootNode()->GetLoader()->GetBlock(
                       ContainerSlot::kTtrs),
            part.get());
    }
  }
  for (const auto& [what, count] : seen_) RecordProperty(what, count);
  // The geometric checks are conditional, so zero here would mean that they had not run at all.
  EXPECT_GT(seen_["facesInTheirPlanes"], 0);
  EXPECT_GT(seen_["facesWithTheirAxes"], 0);
  // At least half of the opened connections must be found: 3 of 6 passes, 2 of 6 fails.
  EXPECT_GE(2 * seen_["connectionsFound"], seen_["connections"]);
}

}  // namespace
}  // namespace norvlumo::testing
