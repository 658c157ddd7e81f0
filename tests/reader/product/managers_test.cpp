/*
 * Builds small product documents from made objects, opens them through the reader and checks what
 * the managers hand out for constraints, sections, scenes, welds and manikins. Each test first
 * fills top_ and its containers, linking objects by id, and then calls OpenMade, so whatever has
 * to be in the document must be added before that call. Other products that the top one links to
 * are written to the same folder by file name. Several fixtures hold cycles, missing files or
 * absurd counts on purpose, because the reader has to end, stay within its data and answer with
 * the right status. The references that Add returns are kept while further objects are added, so
 * the tests rely on made objects staying in place in memory.
 */
#include <numbers>

#include "norvlumo/reader/product/manikin/manikin_records.h"
#include "norvlumo/reader/product/product_inside.h"
#include "norvlumo/reader/product/product_neighbours.h"
#include "tests/reader/product/product_fixture.h"
#include "tests/support/part_of_product.h"

namespace norvlumo::testing {
namespace {

// A constraint without elements: its connection.
MadeObject& AddCoincidence(MadeProduct& product) {
  // The connection belongs to the discipline in the product's own container, while the feature
  // that tells the constraint's type lies in CATMechProdCont. Only the id in _ShapeConnector ties
  // the two together. Callers add one _ToConnectorsFamily per element to the returned connection,
  // and the order of these families is the index for GetElement.
  MadeObject& discipline =
      product.Add(product.root, "_RepresentedBy", "geometry", {catalogs::kProductModel, "ASMGEOMETRY"});
  const MadeObject& feature = product.containers["CATMechProdCont"]
                                  .Add("c", {catalogs::kMechanicalModeler, 1})
                                  .References("ftype", {4});
  MadeObject& connection =
      product.Add(discipline, "_hasConnections", "Cx_Coincidence.1", {catalogs::kProductModel, "CONNECTION"});
  return connection.References("_ShapeConnector", {feature.id});
}

// A fix constraint sits in a set whose children include itself and its own parent. A walk that did
// not remember the sets it has been through would never return, or would count sets twice.
TEST_F(MadeProducts, HandOutConstraintsInSetsThatEnd) {
  MadeContainer& features = top_.containers["CATMechProdCont"];
  MadeObject& part = top_.Instance(top_.root, "p", "p.CATPart");
  MadeObject& discipline =
      top_.Add(top_.root, "_RepresentedBy", "geometry", {catalogs::kProductModel, "ASMGEOMETRY"});
  MadeObject& rootSet =
      features.Add("ASMCSTSET", {catalogs::kAssemblyConstraints, "ASMCSTSET"}).Text("_Alias", "Cst_Set_Root");
  rootSet.References("_AssocDiscipline", {discipline.id});
  // This set gets an _Index but no _Alias, so its expected name, Set.120, has to be formed from
  // the 120.
  MadeObject& set =
      features.Add(rootSet, "_SetChildren", "ASMCSTSET", {catalogs::kAssemblyConstraints, "ASMCSTSET"})
          .Ints("_Index", {120});
  // These two entries close the cycles: the set is its own child, and the root set is a child of
  // its child. Neither may show up as a member, which is why the inner count below is 1, the fix
  // alone.
  set.Lists("_SetChildren", set).Lists("_SetChildren", rootSet);
  // Only pos_z is given. The position must still come out with six values, the absent ones as 0,
  // hence 0, 0, 5, 0, 0, 0.
  const MadeObject& fix = features.Add(set, "_Constraints", "c", {catalogs::kMechanicalModeler, 1})
                              .References("ftype", {16})
                              .Reals("pos_z", {5});
  MadeObject& connection =
      top_.Add(discipline, "_hasConnections", "Cx_Fix.1", {catalogs::kProductModel, "CONNECTION"});
  connection.References("_ShapeConnector", {fix.id});
  // Both connectors stand in the same part, but only the first text leads to a cell tag. The
  // second must give -1 and still report its component.
  for (const char* text : {"Geometry:AJANABAAAA!", "Geometry:AJZZAAAAAA!"}) {
    const MadeObject& connector = top_.Add(part, "_Connectors", "c", {catalogs::kProductModel, "CONNECTOR"})
                                      .LinkText("_TechnoLinkAttr", text);
    top_.Add(connection, "_ToConnectorsFamily", "f", {catalogs::kProductModel, "CONNECTORSFAMILY"})
        .Lists("_ToConnectors", connector);
  }

  const auto product = OpenMade();
  const auto manager = product->GetConstraintManager();
  ASSERT_TRUE(manager && manager->GetCount() == 1);
  const auto member = manager->GetConstraint(0);
  const auto& inner = dynamic_cast<CKvConstraintSet&>(*member);
  EXPECT_EQ(inner.GetName(), "Set.120");
  ASSERT_EQ(inner.GetCount(), 1);
  const auto first = inner.GetConstraint(0);
  const auto& constraint = dynamic_cast<CKvConstraint&>(*first);
  std::vector<double> values;
  std::vector<std::int32_t> ids;
  std::unique_ptr<CKvConstraintElement> element;
  constraint.GetPosition(values);
  constraint.GetFixedElement(ids);
  EXPECT_EQ(constraint.GetName(), "Fix.1");
  EXPECT_THAT(values, ::testing::ElementsAre(0, 0, 5, 0, 0, 0));
  // Two connectors lead to this part, yet its id is expected once: duplicates are dropped.
  EXPECT_THAT(ids, ::testing::ElementsAre(part.id));
  // Index 2 has no connector behind it. GetElement is still expected to succeed there, with -1 for
  // both the tag and the component, so callers must look at the values and not only at the status.
  for (const auto& [index, tag] : {std::pair{0, 0x10D}, {1, -1}, {2, -1}}) {
    ASSERT_EQ(constraint.GetElement(index, element), CKV_DONE);
    EXPECT_EQ(element->GetCellTag(), tag);
    EXPECT_EQ(element->GetComponentNodeId(), index < 2 ? part.id : -1);
  }
  EXPECT_FALSE(OpenProductFile(File("top.CATProduct").c_str(), {})->GetConstraintManager());
}

// Both groups hold each other. One has a connection, and the other only names what it fixes.
TEST_F(MadeProducts, FixTogetherWhatAGroupAndThoseWithinItHold) {
  const MadeObject& a = top_.Instance(top_.root, "a", "p.CATPart");
  MadeObject& b = top_.Instance(top_.root, "b", "p.CATPart");
  MadeObject& c = top_.Instance(top_.root, "c", "p.CATPart");
  MadeObject& discipline =
      top_.Add(top_.root, "_RepresentedBy", "geometry", {catalogs::kProductModel, "ASMGEOMETRY"});
  MadeContainer& features = top_.containers["CATMechProdCont"];
  MadeObject& set =
      features.Add("ASMCSTSET", {catalogs::kAssemblyConstraints, "ASMCSTSET"}).Text("_Alias", "Cst_Set_Root");
  set.References("_AssocDiscipline", {discipline.id});
  MadeObject& outer =
      features.Add(set, "_Constraints", "FixTogether.1", {catalogs::kAssemblyConstraints, "AsmBloc"});
  MadeObject& inner =
      features.Add(set, "_Constraints", "FixTogether", {catalogs::kAssemblyConstraints, "AsmBloc"});
  outer.Lists("bloc_children", inner);
  // The order matters: a, then the other group, then c, which the other group also holds.
  // ListsOutside is for a and c because they are objects of the product and not of this features
  // container.
  inner.ListsOutside("bloc_children", a).Lists("bloc_children", outer).ListsOutside("bloc_children", c);
  MadeObject& connection =
      top_.Add(discipline, "_hasConnections", "Cx_FixTogether.1", {catalogs::kProductModel, "CONNECTION"});
  connection.References("_ShapeConnector", {outer.id});
  MadeObject& family =
      top_.Add(connection, "_ToConnectorsFamily", "f", {catalogs::kProductModel, "CONNECTORSFAMILY"});
  // The connectors are added as c, b, against the order of the instances, so that the result shows
  // whether the order of the connection is kept.
  for (MadeObject* component : {&c, &b})
    family.Lists("_ToConnectors",
                 top_.Add(*component, "_Connectors", "c", {catalogs::kProductModel, "CONNECTOR"}));

  const auto product = OpenMade();
  const auto manager = product->GetConstraintManager();
  ASSERT_TRUE(manager && manager->GetCount() == 2);
  // The outer group gives c and b from its connection, then goes into the inner one, which adds a;
  // the way back to the outer group and the second c add nothing. The inner group starts with a,
  // goes into the outer one for c and b, and skips its own c. Hence {c, b, a} and {a, c, b}, three
  // elements for both.
  const std::vector<std::int32_t> expected[] = {{c.id, b.id, a.id}, {a.id, c.id, b.id}};
  for (const std::int32_t i : {0, 1}) {
    const auto member = manager->GetConstraint(i);
    const auto& group = dynamic_cast<CKvConstraint&>(*member);
    std::vector<std::int32_t> ids;
    EXPECT_EQ(group.GetType(), CKvConstraint::kFixTogether);
    EXPECT_EQ(group.GetFixedElement(ids), CKV_DONE);
    EXPECT_EQ(ids, expected[i]);
    EXPECT_EQ(group.GetElementCount(), 3);
  }
}

// The constraint is made in the top product, but the connector that carries the geometry text is
// in inner.CATProduct, three levels down. The test checks that references between connectors are
// followed, across the file border too, and that the search ends when they lead nowhere.
TEST_F(MadeProducts, FollowAConstraintIntoTheComponent) {
  constexpr SpecType kConnector{catalogs::kProductModel, "CONNECTOR"};
  MadeProduct inner("inner");
  const MadeObject& part = inner.Instance(inner.root, "p", "p.CATPart");
  const MadeObject& named = inner.Add(inner.root, "_Connectors", "c", kConnector)
                                .LinkText("_TechnoLinkAttr", "Geometry:AJANABAAAA!");
  // This connector has no text of its own and only refers to the named one, so the reader needs
  // one more step inside the inner file to find the tag.
  MadeObject& instanceOfNamed = inner.Add(inner.root, "_Connectors", "c", kConnector);
  instanceOfNamed.reference = named.id;
  // The inner product must be on disk before the top one is opened, since the top one reaches it
  // by this file name. Its ids stay valid for the links made below.
  inner.Save(File("inner.CATProduct"));

  // The part stands in a component, which stands in another.
  MadeObject& group = top_.Define("group");
  MadeObject& outerGroup = top_.Define("outerGroup");
  MadeObject& instance = top_.Instance(group, "inner", "inner.CATProduct");
  MadeObject& partInGroup = top_.Inner(instance, "p", part);
  MadeObject& groupInOuter = top_.Instance(outerGroup, "group", group);
  MadeObject& top = top_.Instance(top_.root, "outer", outerGroup);
  // Makes an object under holder that represents, at this level, one already present in the
  // definition of the holder's reference. Nested calls build the path outer, group, inner, p, so
  // outerPart is the part as seen from the root. The tree checked below stays a single chain:
  // these objects add no further children.
  const auto standFor = [&](MadeObject& holder, const char* name, const MadeObject& partner) -> MadeObject& {
    MadeObject& object = top_.Add(holder, "_Component", name, spec_type::kProduct);
    object.reference = partner.id;
    return object;
  };
  MadeObject& outerPart =
      standFor(standFor(standFor(top, "group", groupInOuter), "inner", instance), "p", partInGroup);

  MadeObject& connection = AddCoincidence(top_);
  const auto connect = [&](std::int32_t reference) -> MadeObject& {
    MadeObject& connector = top_.Add(outerPart, "_Connectors", "c", kConnector);
    connector.reference = reference;
    return connector;
  };
  std::vector<std::int32_t> tags;
  const auto constrain = [&](const MadeObject& connector, std::int32_t tag) {
    top_.Add(connection, "_ToConnectorsFamily", "f", {catalogs::kProductModel, "CONNECTORSFAMILY"})
        .Lists("_ToConnectors", connector);
    tags.push_back(tag);
  };
  // Four targets in the inner file: the named connector, one that refers to it, a part, which is
  // no connector, and 99, an id not taken from a made object. Only the first two may give a tag.
  for (const auto& [id, tag] :
       {std::pair{named.id, 0x10D}, {instanceOfNamed.id, 0x10D}, {part.id, -1}, {99, -1}}) {
    MadeObject& across = connect(0);
    across.link = top_.Link("inner.CATProduct");
    across.linkedId = id;
    // Each target is reached in three ways: by the link itself, by a connector that refers to the
    // link, and by one that refers to that connector. Four targets thus make twelve elements, and
    // the two added afterwards bring tags to fourteen.
    MadeObject& once = connect(across.id);
    for (const MadeObject* one : {&across, &once, &connect(once.id)}) constrain(*one, tag);
  }
  MadeObject& circle = connect(0);
  // Two connectors that refer to each other. Following them must stop and give -1, just as for the
  // connector below that refers to nothing.
  circle.reference = connect(circle.id).id;
  constrain(circle, -1);
  constrain(connect(0), -1);

  const auto product = OpenMade();
  ASSERT_EQ(TreeOf(*product), "outer.1:2(group.1:2(inner.1:1(p.1:3)))");
  const auto manager = product->GetConstraintManager();
  ASSERT_TRUE(manager && manager->GetCount() == 1);
  const auto member = manager->GetConstraint(0);
  std::unique_ptr<CKvConstraintElement> element;
  for (std::int32_t index = 0; const std::int32_t tag : tags) {
    ASSERT_EQ(dynamic_cast<CKvConstraint&>(*member).GetElement(index++, element), CKV_DONE);
    EXPECT_EQ(element->GetCellTag(), tag) << index;
    // The component is known from where the connector stands, so it is expected even for the
    // elements whose tag is -1.
    EXPECT_EQ(element->GetComponentNodeId(), outerPart.id) << index;
  }
}

// Here the elements name their geometry by a path of public names, such as inner.1!Corner, and not
// by connectors. The test separates three outcomes: geometry found, component found without such a
// publication, and component not reachable.
TEST_F(MadeProducts, HoldConstraintsOnToWhatIsPublished) {
  constexpr SpecType kPublication{catalogs::kProductModel, 30};
  // The inner product publishes a corner of its box, as that does itself.
  std::filesystem::rename(WriteProductOfBox(scratch_), File("inner.CATProduct"));
  const auto inner = Open(File("inner.CATProduct"));
  const auto identifier = inner->GetChild(0)->GetDocumentIdentifier().value();
  // The identifier is read from the box as the inner product knows it and is stored with the top
  // product's own link to box.CATPart, so that both links carry the same one.
  top_.Link("box.CATPart", {identifier.begin(), identifier.end()});
  const std::int32_t box = top_.Instance(top_.root, "box", "box.CATPart").id;
  const std::int32_t gone = top_.Instance(top_.root, "gone", "gone.CATPart").id;
  const std::int32_t off =
      top_.Instance(top_.root, "off", "box.CATPart").Ints("_ComponentActivationState", {0}).id;
  top_.Instance(top_.root, "inner", "inner.CATProduct");
  // lost.CATProduct is never written. The nut below it exists only as an object in the top
  // product, which must not be enough to find it.
  top_.Inner(top_.Instance(top_.root, "lost", "lost.CATProduct"), "nut", top_.root);
  // Tip is published by the top product and leads on to a publication of the inner one. Loop has
  // itself as its label, so resolving it must end without a result.
  for (const auto& [name, label] : {std::pair{"Tip", "inner.1!Corner"}, {"Loop", "Loop"}}) {
    top_.Add(top_.root, "_PubConnectors", "Publication", kPublication)
        .Text("_PubName", name)
        .Text("_Etiquette", label);
  }
  MadeObject& connection = AddCoincidence(top_);

  struct Case {
    const char* publicName;
    std::int32_t component;
    CKv_ERROR status;
  };
  // inner.1!Corner and Tip must end at the box inside the inner product, so they share its id with
  // the full path. For gone.1 the id is still known although the file is not there, while the
  // paths through lost.1 give -1. nut.1 fails because it is no child of the root, and a bare
  // Corner because the top product publishes nothing by that name.
  const Case cases[] = {{"box.1!Corner", box, CKV_DONE},
                        {"inner.1!box.1!Corner", inner->GetChild(0)->GetProductObjectId(), CKV_DONE},
                        {"inner.1!Corner", inner->GetChild(0)->GetProductObjectId(), CKV_DONE},
                        {"Tip", inner->GetChild(0)->GetProductObjectId(), CKV_DONE},
                        {"off.1!Corner", off, CKV_DONE},
                        {"box.1!Edge", box, CKV_NOTHING},
                        {"gone.1!Corner", gone, CKV_FILE_MISSING},
                        {"lost.1!nut.1!Corner", -1, CKV_FILE_MISSING},
                        {"lost.1!Corner", -1, CKV_FILE_MISSING},
                        {"nut.1!Corner", -1, CKV_FILE_MISSING},
                        {"Corner", -1, CKV_FILE_MISSING},
                        {"Loop", -1, CKV_FILE_MISSING},
                        {"!", -1, CKV_FILE_MISSING}};
  for (const Case& one : cases)
    top_.Add(connection, "_ToConnectorsFamily", "f", {catalogs::kProductModel, "CONNECTORSFAMILY"})
        .Text("_ToPublicNames", one.publicName);

  const auto product = OpenMade();
  const auto member = product->GetConstraintManager()->GetConstraint(0);
  std::unique_ptr<CKvConstraintElement> element;
  for (std::int32_t i = 0; const Case& one : cases) {
    SCOPED_TRACE(one.publicName);
    ASSERT_EQ(dynamic_cast<CKvConstraint&>(*member).GetElement(i++, element), CKV_DONE);
    EXPECT_EQ(element->GetComponentNodeId(), one.component);
    // A component path is expected whenever the file was reached, so box.1!Edge has one even
    // though it has no geometry. gone.1 has an id but no path.
    EXPECT_EQ(element->GetComponentPath() != nullptr, one.status != CKV_FILE_MISSING);
    // Set to null for each case, so that a pointer left from the case before cannot pass for a
    // result.
    CKvEntity* geometry = nullptr;
    std::int32_t kind = 0;
    EXPECT_EQ(element->GetGeometry(geometry, kind), one.status);
    EXPECT_EQ(dynamic_cast<CKvPointEntity*>(geometry) != nullptr, one.status == CKV_DONE);
    EXPECT_EQ(element->GetCellTag() != -1, one.status == CKV_DONE);
  }
}

// The proxy container is added to sub only. A block that is not null therefore shows that the
// owner was looked up from the instance's node into the inner product, not in the top one.
TEST_F(MadeProducts, KnowWhatTheTablesOfInnerProductsDrive) {
  MadeProduct sub("sub");
  sub.containers["CATKweProxyCont"].Add("proxy", {catalogs::kLiterals, "LENGTH"});
  sub.Save(File("sub.CATProduct"));
  top_.Instance(top_.root, "sub", "sub.CATProduct");
  const auto product = OpenMade();
  const auto child = product->GetChild(0);
  const CKvProdAsm& node = *dynamic_cast<const CKvProductInside&>(*child).GetRootNode();
  EXPECT_NE(assembly::ParameterOwnerOf(node).proxyBlock, nullptr);
}

TEST_F(MadeProducts, HandOutSectionsBoundedByTheirData) {
  MadeContainer& lists = top_.containers["CATSimListCont"];
  MadeObject& group = lists.Add("Group", {catalogs::kSections, "List"}).References("explicit_in", {4});
  // The inner list points back to the group that holds it. The selection must gather 4 from the
  // group and 6 and 8 from the inner list, then stop.
  lists.Add(group, "links_list", "Inner", {catalogs::kSections, "List"})
      .References("explicit_in", {6, 8})
      .Lists("links_list", group);
  MadeContainer& sections = top_.containers["contsectionplane"];
  // The two planes differ only in the container number inside the reference to the group. With 2
  // the list is found; with 7 the selection must come back empty, but still as CKV_DONE.
  for (const std::uint32_t container : {2u, 7u}) {
    MadeObject& plane = sections.Add("Section.1", {catalogs::kSections, "SECTIONPLANE"})
                            .Ints("SectionPlaneModes", {1, 1, 2, 1});
    // An integer with a reference stands in here for the plain reference.
    plane.References("SectionPlaneList", {group.id}, MadeIdentifier(1, container));
    MadeObject& result =
        sections.Add(plane, "SectionResult", "SECTION_RESULT", {catalogs::kSections, "SECTION_RESULT"});
    // Negative and huge numbers stand where sizes could be taken from the data. They must not lead
    // to reads past the end or to large allocations.
    sections.Add(result, "SectionResultList", "entry", {catalogs::kSections, "INTERFERENCE"})
        .Reals("InterfCoord", {-1, -1, 2e9, 1, 2, 3, 4, 5, 6, 7, 8, 9})
        .Ints("InterfNbPt", {-1, std::numeric_limits<std::int32_t>::min(), -1, 0});
  }

  const auto product = OpenMade();
  const auto factory = product->GetSectionPlaneFactory();
  ASSERT_TRUE(factory && factory->GetCount() == 2);
  const auto plane = factory->GetSectionPlane(0);
  std::string text;
  std::vector<std::int32_t> ids;
  std::vector<double> values;
  std::int32_t mode = 0;
  plane->GetSelection(text, ids);
  EXPECT_EQ(text, "Group.1");
  EXPECT_THAT(ids, ::testing::ElementsAre(4, 6, 8));
  EXPECT_TRUE(factory->GetSectionPlane(1)->GetSelection(text, ids) == CKV_DONE && ids.empty());
  EXPECT_TRUE(plane->GetCutMode(mode) == CKV_DONE && mode == 2) << "without FreezeMode";
  plane->GetResultCoordinates(0, values);
  // The three leading numbers are not handed out as coordinates. Nine remain, which is three
  // points of three values, and the line sizes expected below, 1 and 2, add up to exactly these
  // three points.
  EXPECT_THAT(values, ::testing::ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9));
  EXPECT_EQ(plane->GetResultLineSizes(0, ids), CKV_DONE);
  EXPECT_THAT(ids, ::testing::ElementsAre(1, 2)) << "no more than there are";
  // Index 1 is within range but has no object, which is a different answer from the one for -1 and
  // 2, the nearest indexes outside.
  EXPECT_EQ(plane->GetResultProductId(1, mode), CKV_OBJECT_MISSING);
  for (const std::int32_t index : {-1, 2}) {
    EXPECT_EQ(plane->GetResultProductId(index, mode), CKV_OUT_OF_RANGE);
    EXPECT_EQ(plane->GetResultCoordinates(index, values), CKV_OUT_OF_RANGE);
    EXPECT_EQ(plane->GetResultLineSizes(index, ids), CKV_OUT_OF_RANGE);
  }
}

// One scene of each kind over the same two instances. The newer scene is expected first, and its
// tree follows the product, so a appears although the scene stores nothing about it.
TEST_F(MadeProducts, HandOutScenesOfBothGenerations) {
  top_.Instance(top_.root, "a", "p.CATPart", 1);
  const MadeObject& b = top_.Instance(top_.root, "b", "p.CATPart", 2);
  MadeContainer& scenes = top_.containers["CATNewSceneContainer"];
  MadeObject& entry =
      scenes.Add(scenes.Add("scene", {catalogs::kNewScenes, "CATNewSceneFeat"}).Ints("SceneMode", {0}),
                 "ScenePrdData", "root", {catalogs::kNewScenes, "CATScenePrdDataFeat"});
  entry.References("AssociatedProduct", {top_.root.id}).Ints("RootNode", {1});
  // Data is stored for b alone. Its override mask must be exactly kColor although a Position is
  // stored too, while the mask of a must be 0.
  MadeObject& changed = scenes.Add(entry, "ChildPrdData", "b", {catalogs::kNewScenes, "CATScenePrdDataFeat"})
                            .References("AssociatedProduct", {b.id});
  changed.Ints("OverloadedVisProp", {17}).Property("VPAsm", "842100FF0001").Reals("Position", {1, 2, 3});
  MadeContainer& products = top_.containers["CATWorkSceneProdContainer"];
  MadeObject& early = products.Add("root", spec_type::kProduct);
  // The early scene keeps its own product objects, and standsFor ties this one to the real
  // instance, which is how GetProduct can answer b.1. It also lists its own parent as a component;
  // that cycle must be cut, hence the child count of 0.
  products.Add(early, "_Component", "b", spec_type::kProduct)
      .Lists("_Component", early)
      .Property("VPGlobal", "840900")
      .standsFor = b.id;
  top_.containers["CATWorkSceneContainer"]
      .Add("Early", {catalogs::kScenes, "CATWorkSceneFeat"})
      .References("SceneRoot", {early.id});

  const auto product = OpenMade();
  const auto manager = product->GetScenesManager();
  ASSERT_TRUE(manager && manager->GetSceneCount() == 2);
  EXPECT_EQ(manager->GetScene(0)->GetName(), "Scene.1");
  const auto root = manager->GetScene(0)->GetRootProduct();
  ASSERT_EQ(root->GetChildCount(), 2);
  KvRgb color;
  KvPlacement position;
  bool shown = true;
  EXPECT_EQ(root->GetChild(0)->GetOverrideMask(), 0);
  EXPECT_EQ(root->GetChild(1)->GetOverrideMask(), CKvSceneProduct::kColor);
  EXPECT_TRUE(root->GetChild(1)->GetColor(color) && color == (KvRgb{0, 255, 0}));
  EXPECT_TRUE(root->GetChild(1)->GetPosition(position) && position[9] == 2);
  const auto hidden = manager->GetScene(1)->GetRootProduct()->GetChild(0);
  EXPECT_STREQ(hidden->GetProduct()->GetInstanceName(), "b.1");
  EXPECT_TRUE(hidden->GetShowState(shown) && !shown);
  EXPECT_EQ(hidden->GetChildCount(), 0);
}

TEST_F(MadeProducts, AreKeptByThoseOfTheirScenes) {
  top_.Instance(top_.root, "a", "p.CATPart");
  MadeContainer& scenes = top_.containers["CATNewSceneContainer"];
  scenes
      .Add(scenes.Add("scene", {catalogs::kNewScenes, "CATNewSceneFeat"}).Ints("SceneMode", {0}),
           "ScenePrdData", "root", {catalogs::kNewScenes, "CATScenePrdDataFeat"})
      .References("AssociatedProduct", {top_.root.id})
      .Ints("RootNode", {1});
  // Neither the product nor the manager is stored, and the pointers returned along the chain are
  // temporaries that end with this statement. The node must itself keep alive what its name is
  // read from in the next line.
  const auto node = OpenMade()->GetScenesManager()->GetScene(0)->GetRootProduct()->GetProduct()->GetChild(0);
  EXPECT_STREQ(node->GetInstanceName(), "a.1");
}

TEST_F(MadeProducts, HandOutWeldsWithTheirDefaults) {
  const SpecType connection = spec_type::kProductConnection;
  MadeObject& group =
      top_.Add(top_.Add(top_.root, "_RepresentedBy", "d", {catalogs::kProductModel, "ASMDISCIPLINE"}),
               "_hasConnections", "group", connection);
  // Of the two links only this one has a path, so LoadLinks must return 1. In the path the text up
  // to the colon and the last separator fall away, and the inner separator becomes a backslash:
  // a.1!b.1! is read as a.1\b.1.
  top_.Add(group, "_Links", "Link#1", {catalogs::kProductModel, "PRDLINK"})
      .LinkText("_TechnoPath", "Product!Components:a.1!b.1!");
  top_.Add(group, "_Links", "PrtR#", {catalogs::kProductModel, "PRDLINK"});
  MadeObject& joint = top_.Add(group, "_Connections", "joint", connection);
  MadeContainer& welds = top_.containers["CATAsdWeldCont"];
  for (const std::int32_t type : {12, 2}) {
    MadeObject& element = top_.Add(joint, "_Connections", "weld", connection).Text("_UserAlias", "Weld.1");
    // A weld is spread over two containers. The connection names the container of its extension,
    // the bearer there points back by id, and the weld data hangs below the bearer. Without either
    // end the connection would be an ordinary one, like the one named other below.
    element.extendedIn = "CATAsdWeldCont";
    MadeObject& bearer = welds.Add("CATSpecXMan", spec_type::kExtension);
    bearer.extends = element.id;
    welds.Add(bearer, "ListOfExtensions", "w", {catalogs::kWelds, "CATAsdWeld"})
        .Ints("AwmType", {type})
        .Reals("AwmLengthValue", {9});
  }
  top_.Add(joint, "_Connections", "other", connection);

  const auto product = OpenMade();
  const auto found = product->GetAssemblyJointManager()->GetGroup(0);
  std::string text;
  EXPECT_EQ(found->LoadLinks(), 1);
  EXPECT_TRUE(found->GetLinkPath(0, text) == CKV_DONE && text == "a.1\\b.1");
  WeldParametersStruct weld;
  ASSERT_EQ(found->GetJoint(0)->GetWeld(0)->GetParameters(weld), CKV_DONE);
  // Only the length, 9, is in the data. The width of 2 and the angle of 50 are the defaults that
  // must fill the gaps.
  EXPECT_EQ(std::tuple(weld.width, weld.angle, weld.length), std::tuple(2., 50., 9.));
  EXPECT_EQ(found->GetJoint(0)->GetWeld(1)->GetName(text), CKV_NOTHING);
  // The joint has three connections, but the third has no weld data and so must not be counted as
  // a weld.
  EXPECT_FALSE(found->GetJoint(0)->GetWeld(2));
}

// Big-endian, to agree with the cursor that reads these records at the end of the last test.
ByteBuffer SwkFields() { return ByteBuffer(ByteOrder::kBig); }
// A record is framed by its kind, written before B at the start and again before E at the end.
// Since the result is plain bytes, it can be put into the fields of another record to nest them.
Bytes SwkRecord(std::string_view kind, const ByteBuffer& fields) {
  return SwkFields().Text(kind).U8('B').F64(2).I32(0).Raw(fields.Bytes()).Text(kind).U8('E').Take();
}

// The manikin itself opens, but its body and root segment are absent and its record ends after
// eight bytes. The test fixes which status tells which lack, so that callers can tell a missing
// object from a missing table, attribute or value.
TEST_F(MadeProducts, ManikinsTellWhyTheyHandOutNothing) {
  MadeObject& reference = top_.Define("reference");
  MadeObject& figure = top_.Instance(top_.root, "Manikin", reference, 0, {catalogs::kManikins, "SWKManikin"});
  // The joint is added to the reference and not to the instance, so finding it requires looking
  // through to the definition.
  top_.Add(reference, "_CustomizedJoint", "joint", {catalogs::kManikins, "SWKAnthro"})
      .Ints("_FirstShortName", {5001})
      .Ints("_SecondShortName", {4});
  top_.Add(top_.Add(figure, "_LoadNode", "loads", {catalogs::kManikins, "SWKAnthro"}), "_Loads", "load",
           {catalogs::kManikins, "SWKAnthro"});
  MadeObject& settings =
      top_.Add(figure, "_ManikinSettingsNode", "settings", {catalogs::kManikins, "SWKAnthro"});
  top_.Add(settings, "_PropSegmentsOffsetsNode", "offsets", {catalogs::kManikins, "SWKAnthro"})
      .Ints("_SegmentOffsets", {1});
  const Bytes record = SwkRecord("0001", SwkFields().Raw(Bytes(8)));
  // The entry is matched to the manikin by an identifier that starts with the figure's id. The id
  // is narrowed to one byte here, so the fixture works only while ids stay below 256.
  top_.rawContainers["SWKHmiAppCont"] =
      SwkFields().I32(1).U8(static_cast<std::uint8_t>(figure.id)).Raw(Bytes(19)).Raw(record).Take();

  const auto product = OpenMade();
  std::unique_ptr<CKvManikin> manikin;
  ASSERT_TRUE(product->GetChild(0)->GetManikin(manikin) == CKV_DONE && manikin);
  std::unique_ptr<CKvManikinSegmentNode> node;
  std::unique_ptr<CKvManikinSegment> segment;
  std::unique_ptr<CKvObjectCollection> list;
  EXPECT_EQ(manikin->GetBodyNode(node), CKV_OBJECT_MISSING);
  EXPECT_EQ(manikin->GetRootSegment(segment), CKV_OBJECT_MISSING);
  EXPECT_EQ(manikin->GetSegmentOffsets(list), CKV_NOTHING);

  CKvObject* item = nullptr;
  ASSERT_TRUE(manikin->GetCustomizedJoints(list) == CKV_DONE && list && list->GetItem(0, item));
  const auto& joint = dynamic_cast<CKvManikinCustomizedJoint&>(*item);
  // Success with a null segment is a valid answer here, so the status alone does not allow the
  // segment to be used.
  EXPECT_TRUE(joint.GetFirstSegment(segment) == CKV_DONE && !segment);
  EXPECT_EQ(joint.GetSecondSegment(segment), CKV_TABLE_MISSING);

  // This replaces the collection from which joint was taken by plain pointer, so joint must not be
  // used from here on.
  list = manikin->GetLoads();
  ASSERT_TRUE(list && list->GetItem(0, item));
  const auto& load = dynamic_cast<CKvManikinLoad&>(*item);
  std::optional<std::string> alias;
  ManikinSides sides;
  EXPECT_EQ(load.GetAlias(alias), CKV_ATTRIBUTE_MISSING);
  // Magnitudes that are not stored are reported as -1 on both sides with CKV_DONE, unlike the
  // alias, whose absence is an error status.
  EXPECT_TRUE(load.GetMagnitudes(sides) == CKV_DONE && sides.left == -1 && sides.right == -1);
}

TEST_F(MadeProducts, HandOutManikins) {
  MadeObject& figure =
      top_.Instance(top_.root, "Manikin", top_.Define("reference").Ints("_DisplayFlag", {1 << 17}), 0,
                    {catalogs::kManikins, "SWKManikin"});
  MadeObject& body = top_.Add(figure, "_RootSegment", "root", {catalogs::kManikins, "SWKSegment"});
  MadeObject& hip = top_.Add("hip", {catalogs::kManikins, "SWKSegment"});
  top_.Add(body, "_ChildrenSegments", "1", {catalogs::kManikins, "SWKSegment"});
  // The hip hangs below the second of three children and is also listed by the body node further
  // down. The checks on its colour and on the alias Body show that segment 35 is this object and
  // that both ways to it work.
  top_.Add(body, "_ChildrenSegments", "2", {catalogs::kManikins, "SWKSegment"})
      .Lists("_ChildrenSegments", hip.Ints("_LineColor", {0x11223344}));
  top_.Add(body, "_ChildrenSegments", "3", {catalogs::kManikins, "SWKSegment"});
  MadeObject& node = top_.Add(figure, "_BodyNode", "body", {catalogs::kManikins, "SWKSegmentNode"})
                         .Lists("_ChildrenSegments", hip);
  // The node is its own child. It must then be reported neither as its child nor as its parent,
  // which is why both calls below expect CKV_NOTHING.
  node.Lists("_ChildrenSegmentNodes", node).Text("_Alias", "Body");
  // Holds a quarter turn in radians followed by -1, and the segment number 35. The angle expected
  // below is -90, so the value is turned into degrees and its sign reversed.
  const Bytes angle = SwkRecord(
      "0017",
      SwkFields().Raw(Bytes(12)).F64(std::numbers::pi / 2).I32(-1).I32(0).I32(35).I32(1).Raw(Bytes(16)));
  // The angle goes into a posture and the posture into the manikin's record, so the reader has to
  // pass through three levels to reach it.
  const Bytes posture = SwkRecord("0005", SwkFields().Raw(Bytes(8)).Raw(angle));
  const Bytes record = SwkRecord("0001", SwkFields().Raw(Bytes(8)).I32(0).I32(1).Raw(posture));
  const Bytes stream =
      SwkFields().I32(1).U8(static_cast<std::uint8_t>(figure.id)).Raw(Bytes(19)).Raw(record).Take();
  top_.rawContainers["SWKHmiAppCont"] = stream;

  const auto product = OpenMade();
  std::unique_ptr<CKvManikin> manikin;
  std::unique_ptr<CKvManikinSegment> segment;
  ASSERT_TRUE(product->GetChild(0)->GetManikin(manikin) == CKV_DONE && manikin);
  ManikinDisplayStruct display;
  ManikinLineStyle style;
  EXPECT_TRUE(manikin->GetDisplayFlags(display) == CKV_DONE && display.mode == 3);
  EXPECT_EQ(manikin->GetSegment(99, segment), CKV_NOTHING);
  ASSERT_EQ(manikin->GetSegment(35, segment), CKV_DONE);
  // The colour is the upper three bytes of 0x11223344; the lowest byte, 0x44, is no part of it.
  EXPECT_TRUE(segment->GetLineStyle(style) == CKV_DONE && style.color == (KvRgb{0x11, 0x22, 0x33}));
  std::optional<std::string> alias;
  EXPECT_TRUE(segment->GetSegmentNode()->GetAlias(alias) == CKV_DONE && alias == "Body");
  std::unique_ptr<CKvManikinSegmentNode> bodyNode, parent;
  std::unique_ptr<CKvObjectCollection> nodes;
  ASSERT_EQ(manikin->GetBodyNode(bodyNode), CKV_DONE);
  EXPECT_TRUE(bodyNode->GetChildNodes(nodes) == CKV_NOTHING && !nodes);
  EXPECT_TRUE(bodyNode->GetParentNode(parent) == CKV_NOTHING && !parent);
  const auto dofs = segment->GetDofs();
  CKvObject* dof = nullptr;
  ASSERT_TRUE(dofs->GetItem(1, dof));
  EXPECT_EQ(dynamic_cast<CKvManikinDOF&>(*dof).GetAngle(), -90);
  ASSERT_EQ(manikin->GetSegment(36, segment), CKV_DONE);
  const auto dofsOfLowerLeg = segment->GetDofs();
  ASSERT_TRUE(dofsOfLowerLeg->GetItem(1, dof));
  // Item 1 has the index 2, so the place in the collection is not the index of the degree of
  // freedom. Code that needs the latter must ask GetDofIndex.
  EXPECT_EQ(dynamic_cast<CKvManikinDOF&>(*dof).GetDofIndex(), 2) << "a knee does not spread";

  // The key is the 16 bytes after the leading 32-bit number, the first of them being the figure's
  // id.
  const std::span<const std::uint8_t, 16> key(stream.data() + 4, 16);
  // Cuts the stream at each length from 0 to one byte short of the whole. A cut at any place must
  // give no manikin, and must neither throw nor read beyond the end.
  for (std::size_t size = 0; size < stream.size(); ++size) {
    EXPECT_FALSE(CKvSWKCont(std::span(stream).first(size)).FindManikin(key)) << size;
  }
  Bytes deep = angle;
  // Wraps the record in a hundred others. Reading must give up with an exception, since recursion
  // as deep as the data asks for could exhaust the stack.
  for (int level = 0; level < 100; ++level) deep = SwkRecord("0011", SwkFields().Raw(deep));
  CheckedCursor cursor(deep, ByteOrder::kBig);
  EXPECT_THROW(ReadSWKRecord(cursor, 0), CKvException);
}

}  // namespace
}  // namespace norvlumo::testing
