// What hosts keep of a part, while the objects that made it go.
#include <algorithm>
#include <functional>

#include "norvlumo/norvlumo.h"
#include "tests/reader/part/part_fixture.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

using Kept = std::unique_ptr<CKvEntity>;

// A box, and a mesh in a set.
std::unique_ptr<CKvPart> OpenBoxAndMesh() {
  // Locals go in reverse order, so the folder outlives the session. The returned part outlives
  // both, since it is opened before either is destroyed.
  const ScratchDirectory folder;
  const std::string path = folder.File("kept.CATPart");
  const RunningSession session;
  KvWBodyProp set;
  set.bodyType = 0;
  session.Module().InitializeCATPart(&set, KvWV5Rx(12), false);
  const int document = session.Module().CreateV5File(path.c_str(), false);
  const ShapeHost host;
  host.Solid(host.Shell(host.Faces(Box())));
  KvWCloudPolygon triangle = Triangle();
  const int mesh = CKvWCloudMesh().CreateEntity(&triangle, nullptr);
  const KvWVector corners[] = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}};
  // The point set is created inside the call, and the one mesh made above goes in as an array of
  // length 1.
  CKvWCloudGeomBody().CreateEntity(CKvWCloudPointSet().CreateEntity(3, corners, false), 1, &mesh, {},
                                   nullptr);
  // The document is closed before the same path is opened again for reading.
  session.Module().CloseV5File(document);
  return OpenWholePart(path);
}

// The part must have a solid group, as the search result is dereferenced at once: one star for the
// iterator, one for the pointer it holds.
CKvGroup& SolidGroupOf(CKvPart& part) {
  const auto groups = part.GetBodyGroups();
  return **std::ranges::find(groups, entity_type::kSolidGroup, &CKvGroup::GetType);
}

// Takes the first member, body and skin. The solid and the body are temporaries that die when the
// return ends, so the caller holds a skin whose makers are gone.
std::unique_ptr<CKvSkin> SkinOf(CKvPart& part) {
  return dynamic_cast<const CKvSolid&>(*SolidGroupOf(part).GetMember(0)).GetBody(0)->GetSkin(0);
}

// The types of the entity and its owners.
std::string OwnersOf(const CKvEntity& entity) {
  std::string types;
  // Starts at the entity itself and climbs until there is no parent. Each type is followed by a
  // space, so a face of the box gives "1200 1300 1310 1320 4 ", trailing space included.
  for (const CKvEntity* owner = &entity; owner != nullptr; owner = owner->GetParent())
    types += std::to_string(owner->GetType()) + ' ';
  return types;
}

TEST(KeptMembers, OutliveTheirMakersAndThePart) {
  const struct {
    std::string owners;
    std::function<Kept(CKvPart&)> make;
  } cases[] = {
      {"4 4000 ", [](CKvPart& part) { return part.GetNode(part.GetNodeCount() - 1)->GetChild(0); }},
      {"1300 1310 1320 4 ", SkinOf},
      {"1200 1300 1310 1320 4 ", [](CKvPart& part) { return SkinOf(part)->GetFace(1); }},
      {"1190 1200 1300 1310 1320 4 ", [](CKvPart& part) { return SkinOf(part)->GetFace(2)->GetLoop(0); }},
      {"1150 1190 1200 1300 1310 1320 4 ",
       [](CKvPart& part) { return SkinOf(part)->GetFace(3)->GetLoop(0)->GetSegment(3); }},
      {"200 1200 1300 1310 1320 4 ", [](CKvPart& part) { return SkinOf(part)->GetFace(4)->CreateSurface(); }},
      {"1190 1200 ",
       [](CKvPart& part) {
         // Made from an id and the context with a null third argument, so the chain stops at the
         // face: "1190 1200 ".
         return NewFace(SkinOf(part)->GetFace(5)->GetId(), part.GetContext(), nullptr)->GetLoop(0);
       }},
      {"1320 4 ",
       [](CKvPart& part) {
         return NewGroup(SkinOf(part)->GetRootOwner().GetId(), *part.GetContext())->GetMember(0);
       }},
      {"404 400 ", [](CKvPart& part) { return part.GetCloudBody(0)->GetMember(0); }},
  };
  // Declared before the part, so the kept members are still released after it.
  std::vector<Kept> kept;
  auto part = OpenBoxAndMesh();
  for (const auto& [owners, make] : cases) kept.push_back(make(*part));
  for (std::size_t i = 0; i < kept.size(); ++i) EXPECT_EQ(OwnersOf(*kept[i]), cases[i].owners);
  // Index 4 is the segment row of the table; moving rows means changing it, or the cast throws.
  const auto& edge = dynamic_cast<const CKvCurveSegment&>(*kept[4]);
  EXPECT_EQ(edge.GetOrientation(), SkinOf(*part)->GetFace(3)->GetLoop(0)->GetSegment(3)->GetOrientation());
  part.reset();
}

// As translators do it.
struct FaceVisitors : CKvVisitorFactory {
  struct Visitor : CKvEntityVisitor {
    explicit Visitor(FaceVisitors& owner) : factory(owner) { ++factory.alive; }
    ~Visitor() override { --factory.alive; }
    std::int32_t Enter() override {
      surface = dynamic_cast<const CKvFace&>(*GetEntity()).CreateSurface();
      // The comma counts the face, then returns 1.
      return ++factory.entered, 1;
    }
    FaceVisitors& factory;
    std::unique_ptr<CKvSurface> surface;
  };
  std::unique_ptr<CKvEntityVisitor> CreateVisitor(std::int32_t type) override {
    // Only faces, type 1200, get a visitor; Enter relies on this for its cast.
    return type == 1200 ? std::make_unique<Visitor>(*this) : nullptr;
  }
  int alive = 0, entered = 0;
};

TEST(KeptMembers, AVisitorGoesWithItsFaceThoughItKeepsTheSurface) {
  const auto part = OpenBoxAndMesh();
  FaceVisitors factory;
  part->SetVisitorFactory(&factory);
  EXPECT_EQ(part->Traverse(), 1);
  // Six faces of the box and three planes.
  EXPECT_EQ(factory.entered, 9);  // with the reference planes
  EXPECT_EQ(factory.alive, 0);
}

// The features go before it, which a whole group would ask.
TEST(KeptMembers, AVisitorLeftOnAGroupGoesWithThePart) {
  struct Factory : CKvVisitorFactory {
    struct Visitor : CKvEntityVisitor {
      explicit Visitor(std::vector<int>& seen) : shown(seen) {}
      // Asks the entity during destruction, so the group must still exist when its visitor goes.
      ~Visitor() override { shown.push_back(GetEntity()->IsShown()); }
      std::vector<int>& shown;
    };
    std::unique_ptr<CKvEntityVisitor> CreateVisitor(std::int32_t) override {
      return std::make_unique<Visitor>(shown);
    }
    std::vector<int> shown;
  } factory;
  auto part = OpenBoxAndMesh();
  part->SetVisitorFactory(&factory);
  // Called only so that the factory makes a visitor; no traversal runs here.
  SolidGroupOf(*part).GetVisitor();
  const Kept member = SolidGroupOf(*part).GetMember(0);
  part.reset();
  // One entry means one visitor, destroyed once, while the kept member is still held.
  EXPECT_EQ(factory.shown, std::vector{-1});
}

// The sanitizers watch how the memory goes back.
TEST(KeptMembers, AHostMayAlignItsOwnEntities) {
  struct alignas(64) Lanes : CKvEntity {
    std::int32_t GetType() const override { return 0; }
    float values[16] = {};
  };
  // Deleted through the base pointer, so the virtual destructor has to lead to the delete that
  // matches the 64-byte alignment.
  const Kept entity = std::make_unique<Lanes>();
  EXPECT_EQ(reinterpret_cast<std::uintptr_t>(entity.get()) % 64, 0);
}

}  // namespace
}  // namespace norvlumo::testing
