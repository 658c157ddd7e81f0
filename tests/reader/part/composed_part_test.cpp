// Parts with containers that the writer does not make, and products that point into a written part.
#include <map>

#include "norvlumo/reader/part/publications/published_target.h"
#include "tests/reader/damaged/filled_part.h"
#include "tests/reader/loader/loader_fixture.h"
#include "tests/reader/part/part_fixture.h"
#include "tests/support/made_product.h"

namespace norvlumo::testing {
namespace {

// Writes a filled part and copies three of its containers into file_. Their bytes also stay in
// streams_, so that a test can add them a second time under other names. Open writes a builder to
// disk and loads it with both tessellation and features.
class ComposedPart : public LoaderTest {
protected:
  // The containers of a written part, in a file to which a test adds.
  ComposedPart() {
    V5ContainerStruct record;
    WriteFilledPart(scratch_.File("filled.CATPart"), 8);
    // record has to be filled before the loop, which looks up the containers and reads their data
    // through it.
    OpenDocumentContainer(scratch_.File("filled.CATPart"), record);
    // The filled part must have all three, because the result of the search is used directly.
    for (const char* name : {"CATPrtCont", "CGMGeom", "CATMFBRP"}) {
      const auto container = std::ranges::find(record.containers, name, &ContainerEntry::name);
      file_.AddContainer(name, streams_[name] = ReadContainerData(*container, record).value());
    }
  }
  std::unique_ptr<CKvPartInside> Open(const V5FileBuilder& file) {
    return CKvPartInside::Open(Write(file), {}, ::DocumentKind::kPart, {.loadCgr = 1, .loadFeatures = 1});
  }

  V5FileBuilder file_;
  std::map<std::string, Bytes> streams_;
};

TEST_F(ComposedPart, AMirrorHasStreamsOfItsOwnAndADamagedOneCostsOnlyTheMirrors) {
  // A mirror is a feature container with a geometry and a naming stream of its own. The builder
  // that is passed in is itself changed, and it is returned so that Open can take it at once.
  const auto addMirror = [&](V5FileBuilder& file, const Bytes& geometry) -> V5FileBuilder& {
    return file.AddKeptContainer("CATDrwMirrorCont", streams_["CATPrtCont"])
        .AddKeptContainer("MirrorGeometry", geometry)
        .AddKeptContainer("MirrorNaming", streams_["CATMFBRP"]);
  };
  // This adds the good mirror to file_ itself, so the copies made further down have it as well.
  const auto part = Open(addMirror(file_, streams_["CGMGeom"]));
  ASSERT_NE(part, nullptr);
  ASSERT_EQ(part->GetMirrorContainers().size(), 1u);
  const MirrorContainer& mirror = *part->GetMirrorContainers().front();
  // The mirror was made from the streams of the part, so it must have as many objects, and below
  // as many bodies, as the part.
  EXPECT_EQ(CKvSpecBlock::GetObjectCount(mirror.features.get()),
            CKvSpecBlock::GetObjectCount(part->GetPartBlock()));
  EXPECT_EQ(mirror.geometry.bodies.size(), part->GetRecord().bodies.size());

  V5FileBuilder withoutGeometry = file_;
  V5FileBuilder withoutStreams = file_;
  // The mirror added here has text in place of geometry, and the one on the next line comes
  // without streams. Both files also have the good mirror, yet the list must come back empty while
  // the tree stays as it was.
  addMirror(withoutGeometry, ToBytes("no geometry"));
  withoutStreams.AddKeptContainer("CATDrwMirrorCont", streams_["CATPrtCont"]);
  for (const V5FileBuilder& file : {withoutGeometry, withoutStreams}) {
    const auto damaged = Open(file);
    ASSERT_NE(damaged, nullptr);
    EXPECT_TRUE(damaged->GetMirrorContainers().empty());
    EXPECT_EQ(TreeOf(*damaged), TreeOf(*part));
  }
}

TEST_F(ComposedPart, FeaturesStandInOnlyForATessellationThatIsMissing) {
  EXPECT_TRUE(Open(file_)->ShouldUseCgrGeometry());
  // The bytes are just text. It is enough that the container is there to change the answer.
  EXPECT_FALSE(Open(file_.AddContainer("CATCGRCont", ToBytes("a tessellation")))->ShouldUseCgrGeometry());
}

TEST_F(ComposedPart, AProductPublishesByLabelsAndConnectors) {
  std::array<std::uint8_t, 16> identifier;
  // The links of both products carry the id that the part has in its own file.
  ASSERT_EQ(OpenWholePart(scratch_.File("filled.CATPart"))->GetDocumentId(identifier), CKV_DONE);
  // Adds a publication to the root of a product. The caller adds what it leads to, a label or a
  // connector.
  const auto publish = [](MadeProduct& product, const char* name) -> MadeObject& {
    return product.Add(product.root, "_PubConnectors", "Publication", {catalogs::kProductModel, 30})
        .Text("_PubName", name);
  };
  MadeProduct door("door");
  door.Link("filled.CATPart", {identifier.begin(), identifier.end()});
  door.Instance(door.root, "Pin", "filled.CATPart");
  // A label is a path of instances and then the name of a publication, with exclamation marks
  // between them. Tip leads on to The corner in the part, so Door.1!Tip in the car goes through
  // two labels before it reaches Corner.
  publish(door, "Tip").Text("_Etiquette", "Pin.1!The corner");
  door.Save(scratch_.File("door.CATProduct"));

  MadeProduct car("car");
  car.Instance(car.root, "Door", "door.CATProduct");
  car.Instance(car.root, "Lost", "lost.CATPart");
  // What each leads to: the name of its element, or its status.
  Texts expected;
  // Instances are found whatever their letter case, as door.1!PIN.1 shows. Labels that lead to no
  // element have status 1, whether the publication, the file or the instance is missing.
  for (const auto& [label, target] : {std::pair{"Door.1!Tip", "Corner"},
                                      {"door.1!PIN.1!The edge", "Edge"},
                                      {"Door.1!Pin.1!Nothing", "1"},
                                      {"Lost.1!The edge", "1"},
                                      {"Tip", "1"},
                                      {"!Tip", "1"},
                                      {"Door.1!", "1"}}) {
    publish(car, label).Text("_Etiquette", label);
    expected.push_back(target);
  }
  // This connector has no link to a document, and its publication gets status 2 instead of 1.
  publish(car, "Itself")
      .Lists("_Pointage",
             car.Add(car.root, "_Connectors", "Connector", {catalogs::kProductModel, "PRDCONNECTION"}));
  expected.push_back("2");

  // Opened with its features alone, to read the ids of its connectors.
  const auto part =
      CKvPartInside::Open(scratch_.File("filled.CATPart"), {}, ::DocumentKind::kPart, {.loadFeatures = 1});
  const CKvSpecObject* partRoot = CKvSpecBlock::GetProductRoot(part->Block(ContainerSlot::kProduct));
  car.Link("filled.CATPart", {identifier.begin(), identifier.end()});
  MadeObject& pin = car.Instance(car.root, "Pin", "filled.CATPart");
  for (const auto& [name, target] : {std::pair{"The edge", "Edge"}, {"The corner", "Corner"}}) {
    // All instance numbers are 1, and none of the places is that of the connector in the part.
    MadeObject& connector =
        car.Add(pin, "_Connectors", "Connector", {catalogs::kProductModel, "PRDCONNECTION"});
    // The connector in the car names the part by the link of the instance and the connector there
    // by its id. The loop finds that id through the publication of the same name in the part.
    connector.link = pin.link;
    for (const CKvSpecObject* entry : features::All(partRoot, "_PubConnectors")) {
      if (CKvSpecObject::FindString(entry, "_PubName") == name)
        connector.linkedId = CKvSpecObject::GetSignedId(FindConnector(*entry, partRoot, 1));
    }
    publish(car, name).Lists("_Pointage", connector);
    expected.push_back(target);
  }

  const auto product = OpenProductFile(car.Save(scratch_.File("car.CATProduct")).c_str(), {});
  ASSERT_NE(product, nullptr);
  const auto manager = product->GetPublicationManager();
  ASSERT_NE(manager, nullptr);
  Texts found;
  std::unique_ptr<CKvPublication> publication;
  // expected was filled in the order of publishing, so the index has to follow that order. The
  // first index without CKV_DONE ends the loop.
  for (int i = 0; manager->GetPublication(i, publication) == CKV_DONE; ++i) {
    std::int32_t status = 0;
    CKvEntity* element = nullptr;
    publication->GetStatus(status);
    publication->GetElement(0, element);
    found.push_back(element != nullptr ? element->GetRootOwner().GetName() : std::to_string(status));
  }
  EXPECT_EQ(found, expected);
}

TEST_F(ComposedPart, AConstraintTakesAnAxisSystemForOne) {
  const std::string path = scratch_.File("axes.CATPart");
  {
    // The session ends at the closing brace, so the writer is done before the file is read.
    const RunningSession session;
    KvWBodyProp mainBody;
    mainBody.bodyType = 2;
    session.Module().InitializeCATPart(&mainBody, KvWV5Rx(12), false);
    const int document = session.Module().CreateV5File(path.c_str(), false);
    ASSERT_GE(CKvWAxisSystem().CreateEntity({1, 2, 3}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, "Shelf", true), 0);
    ASSERT_GE(session.Module().CloseV5File(document), 0);
  }
  const auto part = OpenWholePart(path);
  std::int32_t id = 0, kind = 0;
  CKvEntity* geometry = nullptr;
  ASSERT_EQ(part->GetAxis(0)->GetFeatureId(id), 1);
  // Asks by the id of the feature alone, without a name. The type of the entity and the kind must
  // both tell of an axis system.
  ASSERT_EQ(part->GetElementGeometry(id, {}, geometry, kind), CKV_DONE);
  EXPECT_EQ(geometry->GetType(), entity_type::kAxis);
  EXPECT_EQ(kind, CKvPart::kAxisSystemGeometry);
}

}  // namespace
}  // namespace norvlumo::testing
