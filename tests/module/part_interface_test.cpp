/*
 * CKvWCATPartInside is tested on a part it holds itself, while another part is the session's work
 * document. Calls go to interface_, and results are read from held_, with part_ as proof that the
 * work document is untouched. Several calls share their names with those of the module but differ
 * in result, trace or order of checks, and the tests pin down these differences.
 */
#include "norvlumo/module/part_interface.h"

#include "norvlumo/api/entities/point.h"
#include "norvlumo/materials/material_document.h"
#include "tests/module/module_fixture.h"
#include "tests/support/made_camera.h"

namespace norvlumo::testing {
namespace {

// The interface works on its own part; the work document is another one.
class PartInterfaceTest : public PartTest {
protected:
  // Gives the held part bodies 1 to 4: a geometrical set, a hybrid body, the part body and an
  // ordered geometrical set.
  PartInterfaceTest() {
    held_.release = kR20;
    for (const BodyKind kind : {BodyKind::kGeometricalSet, BodyKind::kHybridBody, BodyKind::kPartBody,
                                BodyKind::kOrderedGeometricalSet}) {
      Body body;
      body.kind = kind;
      held_.bodies.Add(body);
    }
    held_.CreateStandardLayersAndFilters();
  }

  CKvWCATPartInside interface_{std::make_unique<CCatV5Part>(folder_.File("held.CATPart"), "")};
  // Has to stay below interface_, because members are initialized in the order of their
  // declaration and this one refers into it.
  CCatV5Part& held_ = interface_.Document();
};

TEST_F(PartInterfaceTest, BodiesThatCanReceiveAnEntity) {
  constexpr int kRefused = -12001;
  constexpr int kAccepted = 0;
  // Kind 2 is taken by every body but the part body. Kind 25 accepts -1 for the body but not 0,
  // and kinds 6 and 20 accept numbers of no body, 99 and -7. Kind 24 goes to bodies 2 and 3, and
  // to body 2 only once, so the order of its cases matters.
  struct {
    int kind;
    int body;
    int result;
  } cases[] = {
      {2, 1, kAccepted},   {2, 2, kAccepted},   {2, 3, kRefused},   {2, 4, kAccepted},  {2, 0, kRefused},
      {2, 5, kRefused},    {25, -1, kAccepted}, {25, 0, kRefused},  {23, -1, kRefused}, {6, 99, kAccepted},
      {20, -7, kAccepted}, {24, 1, kRefused},   {24, 4, kRefused},  {24, 2, kAccepted}, {24, 2, kRefused},
      {24, 3, kAccepted},  {28, 2, kAccepted},  {28, 1, kAccepted}, {28, 5, kRefused},
  };
  // Stands in the pointer before each call: a refusal for the body leaves it there, a success
  // replaces it.
  CKvWPoint3D other;
  for (const auto& request : cases) {
    CKvWEntity* entity = &other;
    EXPECT_EQ(interface_.CreateKvWEntity(request.kind, entity, request.body), request.result)
        << "kind " << request.kind << " in body " << request.body;
    EXPECT_EQ(entity == &other, request.result == kRefused);
    // Removing the entity does not free its place: the second request of kind 24 for body 2 is
    // still refused.
    if (entity != &other) interface_.RemoveEntity(entity);
  }
  for (const int kind : {-1, 32}) {
    CKvWEntity* entity = &other;
    EXPECT_EQ(interface_.CreateKvWEntity(kind, entity, 1), -12000);
    // An unknown kind clears the pointer, unlike a refusal for the body.
    EXPECT_EQ(entity, nullptr);
  }
}

TEST_F(PartInterfaceTest, RemovedEntitiesAreGone) {
  // Reports its own destruction through the reference, so the test can see that RemoveEntity
  // deletes the object.
  struct Entity : CKvWEntity {
    explicit Entity(bool& flag) : removed(flag) {}
    ~Entity() override { removed = true; }
    bool& removed;
  };
  bool removed = false;
  CKvWEntity* entity = new Entity(removed);
  EXPECT_EQ(interface_.RemoveEntity(entity), 0);
  EXPECT_TRUE(removed);
  EXPECT_EQ(entity, nullptr);
  // The pointer is null by now, and removing null counts as success.
  EXPECT_EQ(interface_.RemoveEntity(entity), 0);
}

TEST_F(PartInterfaceTest, TracesLessThanTheModule) {
  KvWBodyProp set;
  set.bodyType = 0;
  EXPECT_EQ(interface_.CreateBody(nullptr, 0), -6004);
  EXPECT_EQ(interface_.CreateBody(&set, 9), -6007);
  EXPECT_EQ(interface_.SetDefaultPlanesOff(), 0);
  EXPECT_EQ(interface_.SetFileProperties({}), 0);
  EXPECT_EQ(Log(), "");

  // The parent, body 4, exists but is refused for this type, and only the result is traced. The
  // missing parent 9 above left no trace.
  EXPECT_EQ(interface_.CreateBody(&set, 4), -6051);
  EXPECT_EQ(Log(), "Return: -6051\n");
  EXPECT_EQ(interface_.SetParameterDetails({}), 0);
  EXPECT_EQ(interface_.SetParameterDetails({}), -13000);
  EXPECT_EQ(Log(), "Return: 0\nReturn: -13000\n");
  const int layer = 1;
  // Layer 1 is a standard one, so nothing has to be created first. The trace is the full one of
  // the module.
  EXPECT_EQ(interface_.CreateFilter(1, &layer, "f", KvW_SHOW), 0);
  EXPECT_EQ(Log(),
            "CCatV5Module::CreateFilter\nNumberOfLayers: 1\n\t1\nFilterName: f\nVisibility: 1\nReturn: 0\n");

  held_.release = kR13;
  set.bodyType = 3;
  EXPECT_EQ(interface_.CreateBody(&set, 0), -6051);
  EXPECT_EQ(Log(), "") << "refused for the release, not for the parent";
}

TEST_F(PartInterfaceTest, WorksOnItsOwnPart) {
  const int layer = 5;
  EXPECT_EQ(interface_.CreateLayers(1, &layer, nullptr), 0);
  // Two standard layers and the new one. The work document never got standard layers, so its table
  // stays empty.
  EXPECT_EQ(held_.layers.size(), 3u);
  EXPECT_TRUE(part_.layers.empty());
}

TEST_F(PartInterfaceTest, GivesTheNumberOfTheDefaultCamera) {
  KvWCamera camera = kPlainCamera;
  // The module's call of the same name returns 0 on success; here the result is a number.
  EXPECT_EQ(interface_.SetDefaultCameraView(&camera), 2);
  EXPECT_TRUE(held_.content.defaultCamera);
  EXPECT_FALSE(part_.content.defaultCamera);
}

TEST_F(PartInterfaceTest, ParametersOfBodyZeroGoToTheCurrentBody) {
  KvWParameter parameter;
  parameter.name = CopyText("Length");
  for (const int body : {0, -1, 5}) {
    EXPECT_EQ(interface_.SetBodyLevelParameter(parameter, body), -8202);
    EXPECT_EQ(Log(), "Return: -8202\n");
  }
  // With a current body, 0 stands for it. The check is only that the body is found; the result may
  // still be another error.
  held_.currentBody = 2;
  EXPECT_NE(interface_.SetBodyLevelParameter(parameter, 0), -8202);
}

TEST_F(PartInterfaceTest, MaterialDocumentsAndTheirRefusals) {
  held_.release = kR15;
  EXPECT_EQ(interface_.CreateLinkedMaterialDoc(nullptr), -5002);
  EXPECT_EQ(interface_.CreateLinkedMaterialDoc("C:\\m\xC3\xA4.CATMaterial"), -5002);
  // Two refusals with the same code, but only one of them is traced.
  EXPECT_EQ(Log(), "Return: -5002\n");
  held_.content.linkedMaterial = true;
  // Here the existing document is reported before the null path; the module reports the path
  // first.
  EXPECT_EQ(interface_.CreateLinkedMaterialDoc(nullptr), -6105);

  KvWMaterial material;
  held_.linkedMaterial = std::make_unique<CCatV5Material>("m", kR19, false);
  held_.linkedMaterialAdded = true;
  // The module answers -6108 in this situation, the interface accepts the call.
  EXPECT_EQ(interface_.AddMaterialToLinkedFile(&material, true), 0) << "too late for the first body";
}

}  // namespace
}  // namespace norvlumo::testing
