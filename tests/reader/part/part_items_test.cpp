// Views, measures, materials, graphics and publications, on objects that are made by hand.
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/reader/product/product_inside.h"
#include "tests/reader/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

using PartItems = MadePart;
using ::testing::ElementsAre;

// The record by which one container names an object of another.
std::vector<std::uint8_t> ReferenceTo(std::int32_t id) {
  ByteBuffer record(ByteOrder::kLittle);
  record.U8(17).Text(std::string(24, '\1')).I32(id);
  return record.Text(std::string(22, '\0')).Take();
}

CKvSpecObject* RealLiteral(SpecGraph& graph, double value) {
  return graph.Literal(3).Reals(nullptr, {value});
}

TEST(NamedView, ParametersTakePrecedenceOverTheMatrix) {
  SpecGraph graph;
  SpecNode& camera = graph.Loose({catalogs::kCameras, "CATCameraFeat"})
                         .Reals("matrix", {1, 0, 0, 0, 0, 1, 0, -1, 0, 5, 6, 7})
                         .Reals("focus", {10});
  camera.Links("KweOriginX", {RealLiteral(graph, 50)}).Links("KweTargetZ", {RealLiteral(graph, 99)});
  SpecNode& cut = graph.Loose({catalogs::kCameras, "CATCameraFeat"}).Reals("matrix", std::vector<double>(11));
  ASSERT_EQ(NamedViewsOf(graph.Finish()).size(), 2u);

  CKvNamedView::Triple triple{};
  EXPECT_EQ(CKvNamedView(camera).GetTarget(triple), CKV_DONE);
  EXPECT_THAT(triple, ElementsAre(50, 16, 7));
  EXPECT_EQ(CKvNamedView(cut).GetSight(triple), CKV_WRONG_VALUE);
  EXPECT_EQ(CKvNamedView(cut).GetOrigin(triple), CKV_NOTHING);
  EXPECT_EQ(CKvNamedView(nullptr).GetOrigin(triple), CKV_OBJECT_MISSING);
}

TEST_F(PartItems, AStraightEdgeOfASketchIsALine) {
  const auto line =
      table_.Add(150, table_.Bytes().Plain<std::int16_t>({0}).Reals({0, 0, 1, 0, 0, 1}), {table_.AddPlane()});
  const auto wire = table_.Add(record_type::kWire, table_.Bytes().Count(0).Shorts({0, 0}),
                               {table_.Add(record_type::kEdge, table_.Bytes(), {line})});
  SpecNode& sketch = Add(main_, spec_type::kSketch, "Sketch", 1);
  GiveBody(sketch, {wire});
  Finish();
  CKvEntity* geometry = nullptr;
  std::int32_t kind = 0;
  ASSERT_EQ(part_.GetElementGeometry(sketch.Id(), {}, geometry, kind), CKV_DONE);
  EXPECT_EQ(kind, CKvPart::kLineGeometry);
}

TEST_F(PartItems, ANameCanMeanTheAxisOfAnySurface) {
  const auto torus = table_.Add(record_type::kTorus, table_.Bytes().Run(1, 25));
  const auto offset = table_.Add(record_type::kOffsetSurface, table_.Bytes().Reals({2}).Shorts({0}).Run(0, 4),
                                 {torus, torus});
  std::vector<std::int32_t> ids;
  for (const std::int32_t surface : {torus, offset}) {
    SpecNode& feature = Add(main_, spec_type::kSketch, "Surface", 1);
    GiveBody(feature, {table_.AddSkin({table_.AddTriangle(surface, 0)})});
    ids.push_back(feature.Id());
  }
  Finish();
  CKvEntity* geometry = nullptr;
  for (const std::int32_t id : ids) {
    for (const auto& [name, meant] : {std::pair{"headA9.S.9.2(E,41,1)0.", CKvPart::kAxisGeometry},
                                      {"headB9.S.9.2(E,41,1)0.", CKvPart::kSurfaceGeometry}}) {
      std::int32_t kind = -1;
      ASSERT_EQ(part_.GetElementGeometry(id, name, geometry, kind), CKV_DONE);
      EXPECT_EQ(kind, meant) << geometry->GetType();
    }
  }
}

TEST_F(PartItems, MeasuresBelongToWhatTheyName) {
  SpecGraph measures;
  const auto components = [&](int count) {
    std::vector<CKvSpecObject*> literals;
    for (int i = 0; i < count; ++i) literals.push_back(RealLiteral(measures, i + 0.5));
    return literals;
  };
  SpecNode& inertia = measures.Loose({catalogs::kSections, "MEASURE_INERTIA"})
                          .Links("Components", components(7))
                          .Ints("_UpDateStamp", {4});
  inertia.Attribute("_SpecObject").AddRawData(ReferenceTo(root_.Id()));
  inertia.Attribute("_Selection").AddRawData(ReferenceTo(root_.Id()));
  root_->SetUpdateStamp(5);
  const Operation pad = AddPad(main_, 1);
  for (const auto& [dimension, measured] :
       {std::pair{"Volume", &pad.feature}, {"Area", &main_}, {"Volume", &main_}}) {
    SpecNode& kind = measures.Loose({});
    kind->SetName(dimension);
    SpecNode& measure = measures.Loose({catalogs::kSections, "MEASURE"})
                            .Links("Dims", {kind})
                            .Links("Components", components(4))
                            .Ints("UpdateStampList1", {4});
    measure.Attribute("SpecObjList1").AddRawData(ReferenceTo(measured->Id()));
    CKvSpecAttribute& selection = measure.Attribute("Selection1");
    for (const SpecNode* step : {&root_, &main_, &pad.feature}) {
      selection.AddRawData(ReferenceTo(step->Id()));
      if (step == measured) break;
    }
  }
  main_->SetUpdateStamp(5);
  pad.feature->SetUpdateStamp(3);
  part_.GetContainers().Lend(ContainerSlot::kMeasure, measures.Finish());
  Finish();

  std::unique_ptr<CKvMassProperty> property;
  std::unique_ptr<CKvMeasure> measure;
  std::array<double, 3> point{};
  std::int32_t number = 0;
  ASSERT_EQ(part_.GetMassPropertyCount(), 1);
  EXPECT_EQ(part_.GetMassProperty(1, property), CKV_NOTHING);
  ASSERT_EQ(part_.GetMassProperty(0, property), CKV_DONE);
  EXPECT_EQ(property->IsUpToDate(number), CKV_DONE);
  EXPECT_EQ(number, 0);
  property->GetMeasure(measure);
  EXPECT_EQ(measure->GetPoint(point), CKV_DONE);
  EXPECT_THAT(point, ElementsAre(4.5, 5.5, 6.5));

  ASSERT_EQ(part_.GetBodyGroup(0)->GetMassPropertyCount(), 2);
  part_.GetBodyGroup(0)->GetMassProperty(1, property);
  property->IsUpToDate(number);
  EXPECT_EQ(number, 1) << "it measures the pad alone";
  part_.GetBodyGroup(0)->GetMassProperty(0, property);
  property->IsUpToDate(number);
  EXPECT_EQ(number, 0);
  property->GetMeasure(measure);
  measure->GetKind(number);
  EXPECT_EQ(number, CKvMeasure::kVolume);
  EXPECT_EQ(measure->GetPoint(point), CKV_OBJECT_MISSING);
  EXPECT_EQ(point[0], CKvMeasure::kUnsetCoordinate);
}

TEST(Measures, OfASurfaceHaveNoVolume) {
  SpecGraph measures;
  std::vector<CKvSpecObject*> components;
  for (int i = 0; i < 6; ++i) components.push_back(RealLiteral(measures, i + 0.5));
  components[1]->SetName("Surfacic_Mass");
  const CKvMeasureInertia inertia(measures.Loose({}).Links("Components", components));
  measures.Finish();
  double value = 0;
  std::array<double, 3> point{};
  EXPECT_EQ(inertia.GetValue1(value), CKV_OBJECT_MISSING);
  EXPECT_EQ(inertia.GetValue3(value), CKV_DONE);
  EXPECT_EQ(value, 2.5);
  EXPECT_EQ(inertia.GetPoint(point), CKV_DONE);
  EXPECT_THAT(point, ElementsAre(3.5, 4.5, 5.5));
}

// Gives an object a material by a link into the document with that number; 0 is its own.
void Apply(SpecGraph& materials, const SpecNode& material, int document, const SpecNode& bearer) {
  SpecNode& link = materials.Loose(spec_type::kPositionedMaterial).Ints("AsLink", {0});
  CKvSpecAttribute& target = link.Attribute("MaterialLink");
  target.SetValue(link.New<CKvSpecValInt>()).AddInt(document);
  target.AddRawData(ReferenceTo(material.Id()));
  SpecNode& extension = materials.Loose({catalogs::kMaterialExtensions, "PositionedMaterialExtension"})
                            .Links("PositionedMaterialLink", {link});
  materials.Loose(spec_type::kExtension)
      .Links("ListOfExtensions", {extension})
      ->SetExternalLinkId(bearer.Id());
}

TEST_F(PartItems, TheMaterialIsReachedThroughItsLink) {
  SpecGraph materials;
  SpecNode& fibre = materials.Loose({catalogs::kAnalysis, "SAMFiberMaterial"});
  SpecNode& steel = materials.Loose({catalogs::kMaterial, "MaterialFeature"}).Texts("Label", {"Steel"});
  steel.Links("ApplicativeSpecList", {materials.Loose({catalogs::kAnalysis, 9}), fibre});
  Apply(materials, steel, 0, root_);
  part_.GetContainers().Lend(ContainerSlot::kMaterial, materials.Finish());
  Finish();

  std::unique_ptr<CKvMaterialFeature> material;
  ASSERT_EQ(part_.GetMaterial(material), 0);
  std::string label;
  std::int32_t number = 0;
  const CKvSpecObject* side = nullptr;
  EXPECT_EQ(material->GetLabel(label), CKV_DONE);
  EXPECT_EQ(label, "Steel");
  EXPECT_EQ(material->GetInheritance(number), CKV_ATTRIBUTE_MISSING);
  EXPECT_EQ(material->GetMaterialLink(label, number), CKV_NOTHING);
  material->FindSide(CKvMaterial::kAnalysis, side);
  EXPECT_EQ(side, fibre);
  EXPECT_EQ(material->FindSide(CKvMaterial::kDrawing, side), CKV_DONE);
  EXPECT_EQ(side, nullptr);
}

// Its id can be that of another material here.
TEST_F(PartItems, AMaterialOfAnotherDocumentIsNotLookedForInThisOne) {
  SpecGraph materials;
  Apply(materials, materials.Loose({catalogs::kMaterial, "MaterialFeature"}).Texts("Label", {"Steel"}), 3,
        root_);
  part_.GetContainers().Lend(ContainerSlot::kMaterial, materials.Finish());
  Finish();

  std::unique_ptr<CKvMaterialFeature> material;
  ASSERT_EQ(part_.GetMaterial(material), 0);
  std::string label;
  EXPECT_EQ(material->GetLabel(label), CKV_OBJECT_MISSING);
  EXPECT_EQ(label, "");
}

TEST_F(PartItems, OnlyTheTablesInASetOfRelationsAreListed) {
  Add(main_, spec_type::kDesignTable, "Threads");
  SpecNode& relations = Add(root_, literal_type::kRelationSet, "Relations");
  relations.Links("Components", {graph_.Loose({catalogs::kLiterals, "RelationExpFct"}),
                                 Add(relations, spec_type::kDesignTable, "Sizes")});
  Finish();
  ASSERT_NE(part_.GetDesignTable(0), nullptr);
  EXPECT_STREQ(part_.GetDesignTable(0)->GetName(), "Sizes");
  EXPECT_EQ(part_.RegisterMeasureComponents(), 1);
  CKvPart::Parameter parameter;
  EXPECT_EQ(part_.GetParameter(0, parameter), CKV_NOTHING);
  EXPECT_EQ(parameter.name, "Relations");
}

TEST_F(PartItems, ParametersLieInTwoContainers) {
  Add(root_, literal_type::kRelationSet, "Relations");
  Add(root_, literal_type::kLength, "Width");
  SpecGraph product({.streamKind = CKvSpecStream::kProduct});
  SpecNode& spacing = product.Loose(literal_type::kLength);
  spacing->SetName("Spacing");
  product.Loose(spec_type::kProduct).Record("IsRoot", "01").Links("_AttrForLiterals", {spacing});
  part_.GetContainers().Lend(ContainerSlot::kProduct, product.Finish());
  Finish();
  std::int32_t count = 0;
  EXPECT_EQ(part_.CollectParameters(count), CKV_DONE);
  EXPECT_EQ(count, 3);

  // A product hands out the same, without the relations.
  part_.GetRecord().path = "part.CATPart";
  const assembly::Source source{.path = {"part.CATPart", "part.CATPart"}}, other{.path = {"p", "p"}};
  const auto none = std::make_shared<assembly::Assembly>("", assembly::OpenSettings{});
  const CKvProdAsm node(*none, source, nullptr), otherNode(*none, other, nullptr);
  std::unique_ptr<CKvObjectCollection> parameters;
  EXPECT_EQ(CKvProductInside(otherNode).GetPartParameters(&part_, parameters), CKV_NOTHING_TO_RESOLVE);
  const auto namesIn = [&](CKvPart& part) {
    Texts names;
    EXPECT_EQ(CKvProductInside(node).GetPartParameters(&part, parameters), CKV_DONE);
    CKvObject* item = nullptr;
    for (std::int32_t i = 0; parameters && parameters->GetItem(i, item); ++i)
      names.emplace_back(CKvSpecObject::GetName(dynamic_cast<CKvUserParameter&>(*item).GetObject()));
    return names;
  };
  EXPECT_THAT(namesIn(part_), ElementsAre("Width", "Spacing"));

  CKvPartInside withoutFeatures;
  withoutFeatures.GetRecord().path = "part.CATPart";
  withoutFeatures.GetContainers().Lend(ContainerSlot::kProduct, part_.Block(ContainerSlot::kProduct));
  withoutFeatures.FinishLoad();
  EXPECT_THAT(namesIn(withoutFeatures), ElementsAre("Spacing"));
}

TEST_F(PartItems, AStoredErrorLeavesOnlyThePreset) {
  Finish();
  KvRgb color;
  EXPECT_EQ(part_.GetBodyColor(main_.Id(), color), 1);
  EXPECT_EQ(part_.GetBodyColor(9999, color), -1);
  part_.GetRecord().error = ReaderError::kPartContainer;
  EXPECT_EQ(part_.GetFeatureColor(main_.Id(), color), -2002);
  EXPECT_EQ(color, (KvRgb{-1, -1, -1}));
  EXPECT_EQ(part_.GetPartProductInfo(), nullptr);
  CKvPart::Parameter parameter{"old", 2, std::vector<double>{1}, {1, 1}};
  EXPECT_EQ(part_.GetParameter(0, parameter), CKV_NOTHING);
  EXPECT_THAT(parameter, ::testing::FieldsAre("", -1, KvParameterValues(), ElementsAre(0, 0)));
}

TEST_F(PartItems, PublicationsNameTheirTargetsInManyWays) {
  // The set gets the id 256, its surface 257.
  while (graph_.Loose({}).Id() < 255) continue;
  SpecNode& surface = AddSurface(AddSet(root_, 1), {catalogs::kHybridShape, "GSMExtrude"}, "GSMExtrude", 1);
  while (graph_.Loose({}).Id() < 511) continue;
  ASSERT_EQ(AddSurface(main_, {catalogs::kHybridShape, "GSMExtrude"}, "GSMExtrude", 2).Id(), 512);

  SpecGraph product({.streamKind = CKvSpecStream::kProduct});
  std::vector<CKvSpecObject*> entries;
  const auto publish = [&](SpecNode& connector) {
    entries.push_back(product.Loose({}).Links("_Pointage", {connector}));
  };
  for (const char* text :
       {"x Geometry:AAAAABAAAA!", "x Geometry:ABABAAAAECCOFDCO", "x Geometry:ABABAAAAECCOF", "x"}) {
    SpecNode& connector = product.Loose({});
    connector.Attribute("_TechnoLinkAttr").EnsureDetails().text = text;
    publish(connector);
  }
  // The name of the second begins with a zero byte.
  const std::string name = std::string("\0\2\0\0", 4) + "B11.I.2(E,28F,2)";
  ByteBuffer named(ByteOrder::kLittle);
  named.Text(std::string(22, '\1')).U16(static_cast<std::uint16_t>(name.size())).Text(name).Text("\5CATIA");
  for (const auto& [attribute, record] : {std::pair{"_ShapeConnector", ReferenceTo(surface.Id())},
                                          {"_ShapeConnector", named.Take()},
                                          {"_ElecRepresentation", ReferenceTo(surface.Id())}}) {
    SpecNode& connector = product.Loose({});
    connector.Attribute(attribute).AddRawData(record);
    publish(connector);
  }
  for (const char* text : {"a CATPrtCont|125!x", "a CATPrtCont|0!"}) {
    SpecNode& entry = product.Loose({});
    entry.Attribute("_PointageTechno").EnsureDetails().text = text;
    entries.push_back(entry);
  }
  product.Loose(spec_type::kProduct).Record("IsRoot", "01").Links("_PubConnectors", entries);
  part_.GetContainers().Lend(ContainerSlot::kProduct, product.Finish());
  Finish();

  using P = CKvPublication;
  const std::pair<int, int> expected[] = {
      {P::kResolved, P::kBody},           {P::kResolved, P::kFace},      {P::kUnresolved, P::kUnclassified},
      {P::kUnresolved, P::kUnclassified}, {P::kResolved, P::kFeature},   {P::kResolved, P::kEdge},
      {P::kResolved, P::kFeature},        {P::kResolved, P::kParameter}, {P::kUnresolved, P::kParameter}};
  std::unique_ptr<CKvPublicationManager> manager;
  std::unique_ptr<CKvPublication> publication;
  ASSERT_TRUE(part_.GetPublicationManager(manager));
  for (int i = 0; i < std::ssize(expected); ++i) {
    std::pair<int, int> found;
    ASSERT_EQ(manager->GetPublication(i, publication), CKV_DONE);
    publication->GetStatus(found.first);
    publication->GetElementType(found.second);
    EXPECT_EQ(found, expected[i]) << i;
  }
  EXPECT_EQ(manager->GetPublication(std::ssize(expected), publication), CKV_NOTHING);
}

}  // namespace
}  // namespace norvlumo::testing
