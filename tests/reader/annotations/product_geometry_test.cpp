// From the annotations of a product into its parts. The writer has no such links: they are added to a product
// once it is open.
#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/part/publications/published_target.h"
#include "norvlumo/reader/product/assembly/assembly_node.h"
#include "norvlumo/reader/product/assembly/product_loader.h"
#include "norvlumo/reader/product/product_inside.h"
#include "tests/product/written_product.h"
#include "tests/reader/annotations/made_set.h"
#include "tests/support/made_annotations.h"
#include "tests/support/part_of_product.h"
#include "tests/support/samples.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

// Checks that annotations of an assembled product lead to the right instance and to the right
// geometry inside its part. WriteBox and Assemble write and open the files; then helpers add
// connectors, publications and connections to the blocks of the root product. The objects asked
// about are constructed from these nodes with the context, and Finish has to come before the first
// question. An answer is a linked entity, which names its instance and finds its entities in a
// part that the test opened separately. The release comes from the test parameter.
class ProductGeometry : public WrittenProduct, protected ObjectMaker {
protected:
  // A box with a datum on a face, and a published set with a point.
  std::string WriteBox() {
    const std::string path = folder_.File("Box.CATPart");
    CCatV5Module& module = session_.Module();
    KvWBodyProp body;
    body.bodyType = 0;
    module.InitializeCATPart(&body, KvWV5Rx(IndexOf(GetParam())), false);
    const int id = module.CreateV5File(path.c_str(), false);
    const ShapeHost host;
    // Called for each face of the box, but the face at position 1 alone gets the datum, so the
    // part has a single datum to look for.
    const CellHooks hooks{.onFace = [&](CKvWFace& face, int position) {
      KvWDrwDatumElement datum = MakeDatum();
      if (position == 1) face.SetAnnotation(&datum);
    }};
    host.Solid(host.Shell(host.Faces(Box(), hooks)));
    KvWDrwText text = MakeText();
    module.SetAnnotation(&text);
    CKvWPoint3D point;
    // Gives the published set something to hold. The publication tests expect one entity, a point
    // group, behind the name "Rest".
    point.CreateEntity({1, 2, 3}, nullptr);
    EXPECT_GE(module.PublishBody(ShapeHost::kSet, "Rest"), 0);
    EXPECT_GE(module.CloseV5File(id), 0);
    return path;
  }

  // Two instances of a part, the second named "Second"; then a component with a third, "Inner".
  void Assemble(const std::string& part) {
    product_ = OpenWithEverything(WriteProduct("Top", [&](CKvWCATProduct& product) {
      KvWDrwText text = MakeText();
      product.SetAnnotationText(&text);
      Add(product, part, 1);
      product.SetComponentInstanceName(Add(product, part, 2), "Second");
      // The component is made from a neutral file, and the fourth part is placed below it. "Inner"
      // is therefore not a child of the root and can be reached through the component alone.
      const int component = Add(product, WriteNeutralFile("Frame.cgr"), 3);
      product.SetComponentInstanceName(Add(product, part, 4, component), "Inner");
    }));
    // A cast to a reference throws if the product is of another class, so a wrong file stops the
    // test here.
    root_ = dynamic_cast<CKvProductInside&>(*product_).GetRootNode();
    context_ = tps::Context::Of(*root_);
    // Opened apart from the product, so that tests can resolve a link in a part of their own and
    // compare what comes out.
    part_ = OpenAnnotated(part);
    while (link_ < 100 && !context_->ResolveLink(link_).IsPart()) ++link_;
  }
  using WrittenProduct::Add;

  SpecNode& Feature(ContainerSlot slot, const SpecType& type) {
    return ObjectMaker::Add(*root_->GetLoader()->GetBlock(slot), CKvSpecObject::kFeature, type);
  }
  SpecNode& Reference(const char* lateType) {
    return AddReference(*root_->GetLoader()->GetBlock(ContainerSlot::kTtrs), lateType);
  }
  static void Refer(CKvSpecAttribute& attribute, std::int32_t id) { attribute.AddRawData(ReferenceTo(id)); }
  // Asked from the tree and not assumed; the second instance is child 1, as children count from 0.
  std::int32_t SecondInstance() const { return root_->GetChild(1)->GetInstanceId(); }

  // To the second instance.
  SpecNode& Element(const std::vector<std::int32_t>& tags, std::int32_t surfaceClass) {
    // The path is element, connector, instance: the element links to the connector in the drawing
    // block, and the connector holds one reference to the instance and one to the geometry.
    SpecNode& connector = Feature(ContainerSlot::kDrawing, {catalogs::kDrafting, "DrwConnector"});
    Refer(connector.Attribute("_ConnectorToProduct"), SecondInstance());
    // Any number will do, as long as the test for the body expects the same one back.
    Refer(connector.Attribute("_ConnectorToGeometry"), 77);
    SpecNode& element = Reference("CATMmrRGE");
    Give(element, "ReferencedGeom", {.links = {connector.Id()}});
    Give(element, "TTRSCGMId", {tags});
    Give(element, "TTRSClass", {{surfaceClass}});
    return element;
  }

  // Each name stands for what is published at the path. The product's object keeps nothing else.
  void Publish(const CKvProdAsm& product, const std::vector<std::array<const char*, 2>>& labels) {
    std::vector<CKvSpecObject*> publications;
    for (const auto& [name, path] : labels) {
      publications.push_back(
          Feature(ContainerSlot::kProduct, {}).Texts("_PubName", {name}).Texts("_Etiquette", {path}));
    }
    // The product's own object was not made by this maker, so ObjectMaker::Finish would not reach
    // it. It is wrapped here and finished at once, while the publications wait for the common
    // Finish.
    SpecNode(const_cast<CKvSpecObject&>(*product.GetProductObject()))
        .Links("_PubConnectors", publications)
        .Finish();
  }
  SpecNode& Connection(const char* publicName) {
    // The public name is not on the connection itself but on a family that it links to.
    SpecNode& family = Feature(ContainerSlot::kProduct, {}).Texts("_ToPublicNames", {publicName});
    return Feature(ContainerSlot::kProduct, {catalogs::kProductModel, "CONNECTION"})
        .Links("_ToConnectorsFamily", {family});
  }

  // A template because linked entities and geometric components both tell their product. A null
  // one gives "none", which no instance here is called.
  template <typename Class>
  static std::string InstanceOf(const Class& object) {
    const auto instance = Ask(object, &Class::GetProduct);
    return instance ? instance->GetInstanceName() : "none";
  }

  // Declared before the context and the root pointer that are taken from it, so it is destroyed
  // after them.
  std::unique_ptr<CKvProduct> product_;
  std::unique_ptr<CKvPartInside> part_;
  const CKvProdAsm* root_ = nullptr;
  tps::SharedContext context_;
  // Assemble counts it up until a link resolves to a part, and gives up at 100. It goes on from
  // the value it has, so a test that assembles again has to set it back to 1.
  std::int32_t link_ = 1;  // to the part
};

TEST_P(ProductGeometry, IsNamedByDraftingConnectors) {
  Assemble(WriteBox());
  std::unique_ptr<CKvEntity> face;
  const auto set = part_->GetAnnotationSet();
  ASSERT_EQ(Listed<CKvTPSDatum>(*set, KvTPSKind::kDatum)->GetGeometricComponent(0, face), CKV_DONE);
  // The tag comes from the datum's face in the separately opened part, so finding the same tag
  // through the product proves that the right face was reached.
  const CKvGeometricComponent ofFace(Element({face->GetTag()}, 2), context_);
  // Both have the tag 1 and differ in the surface class alone: with 5 the component stands for
  // geometry 77, with 4 it stands for nothing.
  const CKvGeometricComponent ofBody(Element({1}, 5), context_), ofNothing(Element({1}, 4), context_);
  SpecNode& whole = Reference("CATMmrRGE");
  // Links straight to the instance with no connector between, which makes the component a whole
  // product.
  Give(whole, "ReferencedGeom", {.links = {SecondInstance()}});
  const CKvGeometricComponent ofInstance(whole, context_);
  // The components above keep their nodes' objects, not the nodes, so they can be asked after
  // this.
  Finish();

  const auto link = Ask(ofFace, &CKvGeometricComponent::GetLinkedEntity);
  ASSERT_TRUE(link);
  EXPECT_EQ(InstanceOf(*link), "Second");
  CKvTPSShape::Collection entities;
  ASSERT_EQ(link->GetEntities(part_.get(), entities), CKV_DONE);
  ASSERT_EQ(ItemsOf<CKvFace>(entities).size(), 1U);
  EXPECT_EQ(ItemsOf<CKvFace>(entities)[0]->GetTag(), face->GetTag());

  EXPECT_EQ(Ask(ofBody, &CKvGeometricComponent::GetGeometryId), 77);
  EXPECT_EQ(InstanceOf(ofBody), "Second");
  EXPECT_EQ(Ask(ofInstance, &CKvGeometricComponent::GetType), CKvGeometricComponent::kProduct);
  EXPECT_EQ(InstanceOf(ofInstance), "Second");
  Ask(ofNothing, &CKvGeometricComponent::GetType, CKV_NOTHING);
}

TEST_P(ProductGeometry, IsNamedByPublications) {
  Assemble(WriteBox());
  const CKvProdAsm& component = *root_->GetChild(2);
  const std::string frame = component.GetInstanceName();
  // Two ways to the same point: one walks through the component to the part, the other stops at a
  // name that the component itself publishes.
  const std::string throughFrame = frame + "!Inner!Rest", ofFrame = frame + "!Own";
  Publish(component, {{"Own", "Inner!Rest"}});
  // D is the longest way. The root's D leads to the component's "Own", that leads to "Inner!Rest",
  // and "Rest" is then looked up in the part. B finds an instance but no such publication in its
  // part, and C names an instance that does not exist.
  Publish(*root_, {{"A", "Second!Rest"}, {"B", "Second!Other"}, {"C", "Third!Rest"}, {"D", ofFrame.c_str()}});
  struct Case {
    const char* publicName;
    const char* instance;  // null for a name that leads nowhere
    // False where the instance is found but its part publishes nothing by that name. The link then
    // exists and its entities are empty.
    bool isPublished = true;
  };
  // The names with an exclamation mark are not published by the root; they are paths and have to
  // resolve as they stand. E is neither a publication nor a path.
  const Case cases[] = {{"A", "Second"},
                        {"B", "Second", false},
                        {"C", nullptr},
                        {"D", "Inner"},
                        {"E", nullptr},
                        {"Second!Rest", "Second"},
                        {"Second!Other", "Second", false},
                        {"Third!Rest", nullptr},
                        {throughFrame.c_str(), "Inner"},
                        {ofFrame.c_str(), "Inner"}};
  std::vector<CKvConnection> connections;
  for (const Case& one : cases) connections.emplace_back(Connection(one.publicName), context_);
  Finish();

  // The index moves on inside the call below, before the loop can continue early, so cases and
  // connections stay in step.
  for (std::size_t i = 0; const auto& [publicName, instance, isPublished] : cases) {
    SCOPED_TRACE(publicName);
    const auto link =
        Ask(connections[i++], &CKvConnection::GetLinkedEntity, instance == nullptr ? CKV_NOTHING : CKV_DONE);
    ASSERT_EQ(link != nullptr, instance != nullptr);
    if (!link) continue;
    EXPECT_EQ(InstanceOf(*link), instance);
    CKvTPSShape::Collection entities;
    EXPECT_EQ(link->GetEntities(part_.get(), entities), isPublished ? CKV_DONE : CKV_NOTHING);
    const auto found = ItemsOf<CKvEntity>(entities);
    EXPECT_EQ(found.size(), isPublished ? 1U : 0U);
    for (const CKvEntity* entity : found) EXPECT_EQ(entity->GetType(), entity_type::kPointGroup);
  }
}

// One stands for another where its component is gathered with others.
TEST_P(ProductGeometry, IsNamedByConnectorsThatStandForOthers) {
  Assemble(WriteBox());
  const std::string name = "Geometry:" + StoredNameOfFace(*part_);
  std::vector<std::unique_ptr<CKvConnection>> connections;
  // Three connectors in a chain: the first holds the name of the face, the second refers to the
  // first and the third to the second. The variable above is 0 in the first step alone, as ids
  // start at 1.
  for (std::int32_t above = 0, step = 0; step < 3; ++step) {
    SpecNode& connector = Feature(ContainerSlot::kProduct, {catalogs::kProductModel, "CONNECTOR"});
    // Each connector is placed under the second instance, and this is where the expected instance
    // name comes from.
    connector->SetFather(const_cast<CKvSpecObject*>(root_->GetChild(1)->GetInstance()->object));
    if (above == 0) connector.Attribute("_TechnoLinkAttr").EnsureDetails().text = name.c_str();
    if (above != 0) connector->SetReferenceId(above);
    above = connector.Id();
    SpecNode& family = Feature(ContainerSlot::kProduct, {}).Links("_ToConnectors", {connector});
    connections.push_back(std::make_unique<CKvConnection>(
        Feature(ContainerSlot::kProduct, {catalogs::kProductModel, "CONNECTION"})
            .Links("_ToConnectorsFamily", {family}),
        context_));
  }
  Finish();

  // The length of the chain must not matter: no step in between, one or two all end at the same
  // single face.
  for (const auto& connection : connections) {
    const auto link = Ask(*connection, &CKvConnection::GetLinkedEntity);
    ASSERT_TRUE(link);
    EXPECT_EQ(InstanceOf(*link), "Second");
    CKvTPSShape::Collection entities;
    ASSERT_EQ(link->GetEntities(part_.get(), entities), CKV_DONE);
    EXPECT_EQ(ItemsOf<CKvFace>(entities).size(), 1U);
  }
}

TEST_P(ProductGeometry, OfACapturedAnnotationIsFoundFromItsComponent) {
  Assemble(WriteBox());
  // Published by the component and not by the root, so "A" means something only when it is read
  // from the component.
  Publish(*root_->GetChild(2), {{"A", "Inner!Rest"}});
  SpecNode& holder = Feature(ContainerSlot::kProduct, {});
  // The chain of fathers, from the connection over the holder to the component's product, tells
  // where the public name belongs.
  holder->SetFather(const_cast<CKvSpecObject*>(root_->GetChild(2)->GetProductObject()));
  SpecNode& connection = Connection("A");
  connection->SetFather(holder);
  SpecNode &surface = Reference("CATMmrTTRS"), &text = Reference("CATTPSText"),
           &capture = Reference("CATTPSCapture");
  // The connection is in the product container and is named by a link. The surface, text and
  // capture share a block and name each other by id.
  Give(surface, "Components", {.links = {connection.Id()}});
  Give(text, "TTRSBloc", {.ids = {surface.Id()}});
  Give(capture, "CaptureBloc", {.ids = {text.Id()}});
  Shape shown;
  const CKvTPSCapture asked(capture, context_);
  Finish();

  // Follows the whole way back: capture, text, surface, component and then the linked instance.
  ASSERT_EQ(asked.GetCapturedAnnotation(0, shown), CKV_DONE);
  CKvTPSShape::Surface found;
  std::unique_ptr<CKvGeometricComponent> component;
  ASSERT_EQ(As<CKvTPSText>(std::move(shown))->GetGeometry(0, found), CKV_DONE);
  ASSERT_EQ(found->GetComponent(0, component), CKV_DONE);
  const auto link = Ask(*component, &CKvGeometricComponent::GetLinkedEntity);
  ASSERT_TRUE(link);
  EXPECT_EQ(InstanceOf(*link), "Inner");
}

// As the part itself resolves them.
TEST_P(ProductGeometry, OfRealPublicationsIsFound) {
  NORVLUMO_NEED_SAMPLES();
  Assemble(WriteBox());
  int found = 0;
  for (const std::string& path : Samples(".CATPart")) {
    // A cheap search in the raw bytes, which spares opening parts that cannot have publications.
    if (ReadWholeFile(path).find("_PubName") == std::string::npos) continue;
    const auto part = OpenAnnotated(path);
    const CKvSpecObject* root = CKvSpecBlock::GetProductRoot(part->Block(ContainerSlot::kProduct));
    for (const CKvSpecObject* entry : CKvSpecObject::GetReferencedObjects(root, "_PubConnectors")) {
      const char* name = drafting::TextAt(entry, "_PubName");
      CKvTPSShape::Collection entities;
      // A link with no object and no instance, just a name, so the part has to be found by its
      // publication alone.
      CKvLinkedEntity(nullptr, context_, nullptr, name).GetEntities(part.get(), entities);
      std::vector<CKvEntity*> own = FindElements(ResolveInPart(*entry, *part));
      // Parts that did not resolve come as null and have no counterpart in the collection.
      std::erase(own, nullptr);
      // Compares pointers and their order. This works because both sides are resolved in the same
      // open part.
      EXPECT_EQ(ItemsOf<CKvEntity>(entities), own) << path << ' ' << name;
      found += entities != nullptr;
    }
  }
  RecordProperty("found", found);
  // Without this the test would pass on samples in which no publication was compared.
  EXPECT_GT(found, 0);
}

TEST_P(ProductGeometry, IsShownByCapturesAsBodies) {
  Assemble(WriteBox());
  // The same instance given in two ways, as a link and as a reference record of 51 bytes in a
  // buffer. Both have to count as one product body.
  for (const BlockData& bodies :
       {BlockData{.links = {SecondInstance()}}, BlockData{.buffers = {ReferenceTo(SecondInstance(), 51)}}}) {
    CKvSpecProperty manages;
    manages.SetName("TPSManageHideShowBody");
    manages.SetNumber(1);
    SpecNode& made = Reference("CATTPSCapture").Property(std::move(manages));
    Give(made, "PartBodyBloc", bodies);
    const CKvTPSCapture capture(made, context_);
    // Finishes the capture of this round alone, as those before were cleared.
    Finish();
    std::int32_t id = 0;
    capture.GetProductBody(0, id);
    EXPECT_EQ(std::pair(Ask(capture, &CKvTPSCapture::GetProductBodyCount), id),
              std::pair(1, SecondInstance()));
    // An instance counts as a product body and must not appear among the part bodies too.
    EXPECT_EQ(Ask(capture, &CKvTPSCapture::GetPartBodyCount), 0);
  }
}

TEST_P(ProductGeometry, OfALinkedPartStaysOpenForItsTextsAndParameters) {
  Assemble(WriteBox());
  Parameter label;
  const auto open = [&](std::int32_t kind) {
    // This context ends when the lambda returns, so from then on the annotation itself has to keep
    // the linked part open.
    const tps::SharedContext linked = context_->OpenLinkedPart(link_);
    return linked->CreateAnnotation(linked->index->GetListed().OfKind(kind).front());
  };
  // Both the datum and its semantic are temporaries; the label parameter is all that remains.
  Ask(*As<CKvTPSSimpleDatum>(open(KvTPSKind::kDatum)), &CKvTPSSimpleDatum::GetSemantic)
      ->GetLabelParameter(label);
  ASSERT_TRUE(label);
  EXPECT_EQ(drafting::TextOfLiteral(label->GetObject()), "A");

  // A weak pointer watches without keeping. The label holds the part at this point, so opening the
  // link again meets the same index.
  std::weak_ptr<const tps::Index> index = context_->OpenLinkedPart(link_)->index;  // which the part holds
  TextDataStruct data;
  TextStyleStruct style;
  // Has to be read before the label is dropped, as the text data then becomes the one thing that
  // holds the part.
  As<CKvTPSText>(open(KvTPSKind::kText))->GetTextData(data, style);
  label.reset();
  EXPECT_FALSE(index.expired());
  // Emptying the text data lets go of the last holder, and the part closes.
  data = {};
  EXPECT_TRUE(index.expired());
}

// Real parts have no annotated threads, but they have threads.
TEST_P(ProductGeometry, OfRealThreadsIsFoundThroughALink) {
  NORVLUMO_NEED_SAMPLES();
  int standards = 0;
  for (const std::string& path : Samples(".CATPart")) {
    const std::string bytes = ReadWholeFile(path);
    if (bytes.find("FaceLimit") == bytes.npos && bytes.find("DiameterThread") == bytes.npos) continue;
    SCOPED_TRACE(path);
    // Assemble searches on from the last link it found, which belonged to the product before.
    link_ = 1;
    Assemble(path);
    const tps::SharedContext linked = context_->OpenLinkedPart(link_);
    ASSERT_TRUE(linked);
    for (std::int32_t i = 0; i < CKvSpecBlock::GetFeatureCount(linked->annotations); ++i) {
      const CKvSpecObject* feature = CKvSpecBlock::GetFeature(linked->annotations, i);
      if (!CKvSpecObject::IsOfType(feature, {catalogs::kPartDesign, "Hole"}) &&
          !CKvSpecObject::IsOfType(feature, {catalogs::kPartDesign, "Thread"}))
        continue;
      SpecNode& made = Feature(ContainerSlot::kTtrs, {catalogs::kTolerancing, "TPSCGThread"});
      CKvSpecAttribute& attribute = made.Attribute("ExtLinkPartThread");
      // The attribute holds two things: the number of the link to the part, and a record with the
      // id of the thread's feature in that part.
      attribute.SetValue(made.New<CKvSpecValInt>()).AddInt(link_);
      Refer(attribute, CKvSpecObject::GetSignedId(feature));
      const CKvTPSCGThread thread(made, context_);
      Finish();
      const auto [origin, frame, diameter, depth] = Ask(thread, &CKvTPSCGThread::GetThreadGeometry);
      double pitch = 0;
      bool isStandard = false;
      // The pitch of a standard thread is held to a range below. For a diameter of 10 it has to
      // lie between 0.5 and about 3.33.
      thread.GetThreadPitch(pitch, isStandard, true);
      // Two unit axes have lengths whose product is 1.
      EXPECT_NEAR(std::hypot(frame[0], frame[1], frame[2]) * std::hypot(frame[3], frame[4], frame[5]), 1,
                  1e-9);
      EXPECT_GT(depth, 0);
      EXPECT_GT(pitch, 0);
      // That of a standard is a small part of its diameter.
      EXPECT_TRUE(!isStandard || (pitch > diameter / 20 && pitch < diameter / 3)) << pitch << ' ' << diameter;
      // A bool counts as 0 or 1. The sum shows at the end that at least one standard pitch was
      // really met.
      standards += isStandard;
    }
  }
  EXPECT_GT(standards, 0);
}

INSTANTIATE_TEST_SUITE_P(OneRelease, ProductGeometry, ::testing::Values(kR32));

}  // namespace
}  // namespace norvlumo::testing
