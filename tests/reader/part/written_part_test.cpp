// What the library writes comes back through the part, in every release.
#include <map>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader/part/publications/published_target.h"
#include "tests/reader/damaged/filled_part.h"
#include "tests/reader/part/part_fixture.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/shape_host.h"
#include "tests/support/v5_file_builder.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

class FilledPartFile : public ::testing::Test {
protected:
  std::unique_ptr<CKvPart> Open(int release, std::int32_t showFilter = -1) {
    WriteFilledPart(path_, release);
    return OpenWholePart(path_, showFilter);
  }

  ScratchDirectory scratch_;
  std::string path_ = scratch_.File("filled.CATPart");
};

class WrittenPart : public FilledPartFile, public ::testing::WithParamInterface<int> {
protected:
  // With a part body.
  int BeginPart(CCatV5Module& module) {
    KvWBodyProp mainBody;
    mainBody.bodyType = 2;
    module.InitializeCATPart(&mainBody, KvWV5Rx(GetParam()), false);
    return module.CreateV5File(path_.c_str(), false);
  }
};
INSTANTIATE_TEST_SUITE_P(Releases, WrittenPart, ::testing::Range(0, 23));

void AppendParameters(const CKvGroup& group, Texts& lines) {
  std::unique_ptr<CKvObjectCollection> parameters;
  group.GetFeatureList(parameters);
  CKvObject* item = nullptr;
  for (int i = 0; parameters && parameters->GetItem(i, item); ++i) {
    const auto& parameter = dynamic_cast<const CKvUserParameter&>(*item);
    std::string name;
    KvParameterValues value;
    parameter.GetAliasName(name);
    parameter.GetValue(value);
    const auto* texts = std::get_if<std::vector<const char*>>(&value);
    const auto* reals = std::get_if<std::vector<double>>(&value);
    const auto* integers = std::get_if<std::vector<std::int32_t>>(&value);
    lines.push_back(
        name + '=' +
        (texts ? texts->at(0) : ::testing::PrintToString(reals ? reals->at(0) : integers->at(0))));
  }
}

TEST_P(WrittenPart, ComesBackWithNamesValuesAndVisibility) {
  const auto part = Open(GetParam());
  ASSERT_NE(part, nullptr);
  EXPECT_EQ(part->GetError(), ReaderError::kNone);
  EXPECT_THAT(TreeOf(*part), ElementsAre("xy plane", "yz plane", "zx plane", "PartBody", "Construction",
                                         " Corner", " [Point.2]", " Axes", "  Edge", "  Axis"));
  Texts parameters;
  for (const CKvGroup* group : part->GetBodyGroups()) AppendParameters(*group, parameters);
  EXPECT_THAT(parameters, ElementsAre("Weight=12.5", "Holes=70000", "Drilled=0", "Material=brass"));

  std::string name;
  CKvNamedView::Triple target{};
  ASSERT_EQ(part->CollectNamedViews(), 1);
  part->GetNamedView(0)->GetName(name);
  part->GetNamedView(0)->GetTarget(target);
  EXPECT_EQ(name, "From the left");
  EXPECT_THAT(target, ElementsAre(-200, 0, 0));
  EXPECT_EQ(part->GetPartProductInfo()->GetPartNumber(), "B-1042");

  const auto corner = part->GetNode(4)->GetChild(0);
  KvRgb color;
  part->GetFeatureColor(corner->GetFeatureId(), color);
  EXPECT_EQ(color, (KvRgb{255, 0, 0}));
  EXPECT_EQ(corner->GetLayer(), 7);
}

TEST_P(WrittenPart, SelectionsAndPublicationsLeadToWhatWasWritten) {
  const auto part = Open(GetParam());
  std::string name;
  std::int32_t count = 0, tag = 0;
  CKvEntity* entity = nullptr;

  std::unique_ptr<CKvSelectionSetFactory> sets;
  std::unique_ptr<CKvSelectionSet> set;
  ASSERT_TRUE(part->GetSelectionSetFactory(sets));
  ASSERT_EQ(sets->GetSelectionSet(0, set), CKV_DONE);
  set->GetName(name);
  Texts selected{name};
  std::unique_ptr<CKvSelectionSetElement> element;
  for (int i = 0; set->GetElement(i, element) == CKV_DONE; ++i) {
    element->GetItem(0, tag, entity);
    selected.push_back(entity == nullptr ? "?" : entity->GetRootOwner().GetName());
  }
  EXPECT_THAT(selected, ElementsAre("Marks", "Corner", "Edge"));

  std::unique_ptr<CKvPublicationManager> publications;
  std::unique_ptr<CKvPublication> publication;
  ASSERT_TRUE(part->GetPublicationManager(publications));
  std::map<std::string, Texts> published;
  for (int i = 0; publications->GetPublication(i, publication) == CKV_DONE; ++i) {
    publication->GetName(name);
    publication->GetElementCount(count);
    for (int k = 0; k < count; ++k) {
      published[name].push_back(
          publication->GetElement(k, entity) == CKV_DONE ? entity->GetRootOwner().GetName() : "?");
    }
  }
  EXPECT_EQ(published,
            (std::map<std::string, Texts>{{"The corner", {"Corner"}},
                                          {"The edge", {"Edge"}},
                                          {"Construction geometry", {"Corner", "Point.2", "Edge", "Axis"}}}));
}

TEST_P(WrittenPart, ItsOwnParametersHaveTheReadersTypeCodes) {
  {
    const RunningSession session;
    const int document = BeginPart(session.Module());
    KvWParameter width;
    width.name = CopyText("Width");
    width.type = KvW_LENGTH;
    width.currentValue = 2;
    width.values.valueCount = 2;
    width.values.realValues = new double[]{1.0, 2.5};
    std::vector<KvWParameter> parameters{width};
    for (int type = KvW_REAL; type <= KvW_ENERGY; ++type) {
      if (type == KvW_BOOL || type == KvW_STRING) continue;
      parameters.push_back(width);
      parameters.back().type = type;
    }
    const int count = static_cast<int>(parameters.size());
    ASSERT_GE(session.Module().SetParameterDetails({parameters.data(), count}), 0);
    ASSERT_GE(session.Module().CloseV5File(document), 0);
  }
  const auto part = OpenWholePart(path_);
  CKvPart::Parameter parameter;
  EXPECT_EQ(part->GetParameter(0, parameter), CKV_DONE);
  EXPECT_EQ(parameter.name, "Width");
  EXPECT_EQ(parameter.type, KvParameterType::kLength);
  EXPECT_EQ(parameter.values, KvParameterValues(std::vector{2.5, 1.0, 2.5}));
  std::vector<std::int32_t> types;
  for (int i = 1; part->GetParameter(i, parameter) == CKV_DONE; ++i)
    types.push_back(KvParameterType::ToWriter(parameter.type));
  EXPECT_THAT(types, ElementsAre(KvW_REAL, KvW_MASS, KvW_LENGTH, KvW_ANGLE, KvW_TIME, KvW_VOL, KvW_AREA,
                                 KvW_DENSITY, KvW_INERTIAPRODUCT, KvW_ENERGY));
}

KvWParameter TextParameter(const char* name) {
  KvWParameter parameter;
  parameter.name = CopyText(name);
  parameter.type = KvW_STRING;
  parameter.values.valueCount = 1;
  parameter.values.textValues = new char* [] { CopyText("yes") };
  return parameter;
}

TEST_P(WrittenPart, ASolidListsItsOwnParametersAndThoseOfItsBody) {
  {
    const RunningSession session;
    CCatV5Module& module = session.Module();
    const int document = BeginPart(module);
    const ShapeHost host;
    const int lump = host.Lump({host.Shell(host.Faces(Box()))});
    CKvWSolidBody solid;
    ASSERT_GT(solid.CreateEntity(1, &lump, nullptr, nullptr, false), 0);
    EXPECT_GE(solid.SetParameter(TextParameter("Own")), 0);
    EXPECT_GE(module.SetBodyLevelParameter(TextParameter("OfBody"), 1), 0);
    ASSERT_GE(module.CloseV5File(document), 0);
  }
  const auto part = OpenWholePart(path_);
  Texts parameters;
  for (const CKvGroup* group : part->GetBodyGroups()) AppendParameters(*group, parameters);
  EXPECT_THAT(parameters, ElementsAre("Own=yes", "OfBody=yes"));
}

// Of each sheet and solid the colour and the transparency of its faces, each once.
std::map<std::string, Texts> LooksOfFaces(CKvPart& part) {
  std::map<std::string, Texts> looks;
  const auto add = [&](const CKvSkin& skin) {
    for (const auto& face : skin.GetFaces()) {
      KvRgb color;
      bool isSet = false;
      std::int32_t transparency = -1;
      face->GetColor(color, isSet);
      face->GetTransparency(transparency);
      const std::string look = (isSet ? "" : "unset ") + std::to_string(color.red) + '/' +
                               std::to_string(color.green) + '/' + std::to_string(color.blue) + ' ' +
                               std::to_string(transparency);
      Texts& known = looks[face->GetRootOwner().GetFeatureName().value_or("?")];
      if (std::ranges::count(known, look) == 0) known.push_back(look);
    }
  };
  for (const CKvGroup* group : part.GetBodyGroups()) {
    if (group == nullptr || group->GetFeatureName().value_or("?").ends_with("plane")) continue;
    const auto member = group->GetMember(0);
    if (const auto* skin = dynamic_cast<const CKvSkin*>(member.get())) add(*skin);
    if (const auto* solid = dynamic_cast<const CKvSolid*>(member.get())) add(*solid->GetBody(0)->GetSkin(0));
  }
  return looks;
}

TEST_P(WrittenPart, WithoutATessellationFacesHaveTheLooksOfWhatHoldsThem) {
  const bool hasOrderedSets = GetParam() >= 4;  // from V5R14 on
  {
    const RunningSession session;
    CCatV5Module& module = session.Module();
    const int document = BeginPart(module);
    KvWBodyProp set;
    set.bodyType = 0;
    set.color = {7, 8, 9};
    ASSERT_GE(module.SetCurrentBody(module.CreateCurrentBody(&set, 0)), 0);
    const ShapeHost host;
    const CellHooks oneColored{.onFace = [](CKvWFace& face, int position) {
      if (position == 2) face.SetColor({1, 2, 3});
    }};
    const auto addSheet = [&](const char* name, const CellHooks& hooks, auto look) {
      const int shell = host.Shell(host.Faces(Box(), hooks), false);
      CKvWSheetBody sheet;
      ASSERT_GT(sheet.CreateEntity(1, &shell, nullptr, name), 0);
      look(sheet);
    };
    addSheet("Plain", {}, [](CKvWSheetBody&) {});
    addSheet("Mixed", oneColored, [](CKvWSheetBody& sheet) {
      sheet.SetColor({4, 5, 6});
      sheet.SetTransparency(100);
    });
    if (hasOrderedSets) {
      set.bodyType = 3;
      const int outer = module.CreateCurrentBody(&set, 0);
      set.color = {13, 14, 15};
      ASSERT_GE(module.SetCurrentBody(module.CreateCurrentBody(&set, outer)), 0);
      addSheet("Nested", {}, [](CKvWSheetBody&) {});
    }
    const int lump = host.Lump({host.Shell(host.Faces(Box(), oneColored))});
    CKvWSolidBody solid;
    ASSERT_GT(solid.CreateEntity(1, &lump, nullptr, "Solid", false), 0);
    solid.SetColor({10, 11, 12});
    solid.SetTransparency(50);
    ASSERT_GE(module.CloseV5File(document), 0);
  }
  const auto part = CKvPartInside::Open(path_, {}, ::DocumentKind::kProbe, {.loadCgr = 1, .loadFeatures = 1});
  CKvCgr* cgr = nullptr;
  ASSERT_EQ(part->GetCgr(cgr), -1);
  std::map<std::string, Texts> expected{
      {"Plain", {"7/8/9 0"}}, {"Mixed", {"4/5/6 100", "1/2/3 100"}}, {"Solid", {"10/11/12 50", "1/2/3 50"}}};
  if (hasOrderedSets) expected["Nested"] = {"13/14/15 0"};
  EXPECT_EQ(LooksOfFaces(*part), expected);
}

// Hosts walk it by recursion, or by a pointer that goes down.
TEST_F(FilledPartFile, ItsTreeEndsAtThe256thLevel) {
  {
    const RunningSession session;
    CCatV5Module& module = session.Module();
    const int document = module.CreateV5File(path_.c_str(), false);
    KvWBodyProp set;
    set.bodyType = 0;
    for (int level = 1, outer = 0; level <= 300; ++level) {
      outer = module.CreateCurrentBody(&set, outer);
      ASSERT_GT(outer, 0);
    }
    ASSERT_EQ(module.CloseV5File(document), 1);
  }
  const auto part = OpenWholePart(path_);
  auto node = part->GetNode(part->GetNodeCount() - 1);
  int level = 1;
  for (; node->GetChildCount() > 0; ++level) node = node->GetChild(0);
  EXPECT_EQ(level, 256);
  EXPECT_EQ(node->GetChild(0), nullptr);
}

// Notes the groups and nodes that a traversal enters.
class NotingFactory : public CKvVisitorFactory {
public:
  std::unique_ptr<CKvEntityVisitor> CreateVisitor(std::int32_t type) override {
    const bool isWanted =
        type == CKvNodeObject::kGeometricalSet ? takesNodes : type <= entity_type::kCurveGroup;
    return isWanted ? std::make_unique<Visitor>(*this) : nullptr;
  }

  bool takesNodes = false;
  CKvCallback* toStop = nullptr;
  Texts entered;

private:
  struct Visitor : CKvEntityVisitor {
    explicit Visitor(NotingFactory& itsFactory) : factory(itsFactory) {}
    std::int32_t Enter() override {
      const auto* node = dynamic_cast<const CKvNodeObject*>(GetEntity());
      factory.entered.push_back(node != nullptr ? *node->GetName() : GetEntity()->GetName());
      if (node == nullptr && factory.toStop != nullptr) factory.toStop->RequestStop();
      return 1;
    }
    NotingFactory& factory;
  };
};

TEST_F(FilledPartFile, ATraversalVisitsWhatTheFilterSelects) {
  const std::pair<std::int32_t, Texts> cases[] = {
      {-1, {"Corner", "Edge", "Axis"}}, {0, {"Point.2"}}, {2, {"Corner", "Point.2", "Edge", "Axis"}}};
  for (const auto& [filter, expected] : cases) {
    const auto part = Open(12, filter);
    for (int round = 0; round < 2; ++round) {
      NotingFactory factory;
      part->SetVisitorFactory(&factory);
      EXPECT_EQ(part->Traverse(), 1);
      EXPECT_EQ(factory.entered, expected) << filter;
    }
  }
}

TEST_F(FilledPartFile, ATraversalOfTheTreeCanBeStopped) {
  const auto part = Open(12);
  NotingFactory factory;
  factory.takesNodes = true;
  SetDefaultVisitorFactory(&factory);
  EXPECT_EQ(part->Traverse(), 1);
  EXPECT_THAT(std::exchange(factory.entered, {}),
              ElementsAre("Construction", "Corner", "Axes", "Edge", "Axis"));

  CKvCallback callback(0);
  part->SetCallback(factory.toStop = &callback);
  EXPECT_EQ(part->Traverse(), 0);
  EXPECT_THAT(factory.entered, ElementsAre("Construction", "Corner"));
  EXPECT_EQ(part->GetCallback(), nullptr);
  SetDefaultVisitorFactory(nullptr);
}

TEST_F(FilledPartFile, AProductFindsTheSameTargetsInThePart) {
  const auto opened = Open(12);
  CKvPartInside& part = CKvPartInside::Of(*opened);
  const CKvSpecObject* root = CKvSpecBlock::GetProductRoot(part.Block(ContainerSlot::kProduct));
  ASSERT_EQ(features::All(root, "_PubConnectors").size(), 3u);
  for (const CKvSpecObject* entry : features::All(root, "_PubConnectors")) {
    const PublishedTarget nested = ResolveConnector(FindConnector(*entry, root, 1), part);
    EXPECT_EQ(nested.status, CKvPublication::kResolved);
    EXPECT_EQ(nested.featureId, ResolveInPart(*entry, part).featureId);
  }
}

TEST_F(FilledPartFile, AGroupForgetsTheNodeThatIsGone) {
  const auto part = Open(12);
  const auto set = part->GetNode(4);
  auto corner = set->GetChild(0);
  auto& group = dynamic_cast<CKvGroup&>(*corner->GetResultEntity());
  EXPECT_EQ(group.GetLinkedObject(), set.get());
  CKvEntity* geometry = nullptr;
  std::int32_t kind = 0;
  EXPECT_EQ(part->GetElementGeometry(corner->GetFeatureId(), {}, geometry, kind), CKV_DONE);
  EXPECT_EQ(kind, CKvPart::kPointGeometry);
  EXPECT_EQ(part->GetElementGeometry(-1, {}, geometry, kind), CKV_NOTHING_TO_RESOLVE);
  corner.reset();
  EXPECT_EQ(group.GetLinkedObject(), nullptr);
}

TEST_F(FilledPartFile, APartIsOpenOnceUntilItIsReleased) {
  WriteFilledPart(path_, 12);
  CKvManager* manager = nullptr;
  GetReaderManager(manager);
  CKvPart* part = OpenPartDocument(path_.c_str(), "given", ::DocumentKind::kProbe);
  ASSERT_NE(part, nullptr);
  CKvObject* object = OpenPartDocument(path_.c_str(), nullptr, ::DocumentKind::kPart);
  EXPECT_EQ(object, part);
  manager->ReleaseObject(&object);
  EXPECT_EQ(part->GetNodeCount(), 0);
  EXPECT_EQ(part->GetBodyGroupCount(), 7);
  object = part;
  manager->ReleaseObject(&object);

  EnableDefaultLoadFeatures();
  object = part = OpenPartDocument(path_.c_str(), nullptr, ::DocumentKind::kPart);
  DisableDefaultLoadFeatures();
  {
    const auto set = part->GetNode(4);
    CKvEntity* corner = set->GetChild(0)->GetResultEntity();
    std::int32_t id = 0;
    EXPECT_EQ(manager->GetEntityFeatureId(corner, part, id), CKV_DONE);
    EXPECT_EQ(id, set->GetFeatureId());
    EXPECT_EQ(GetEntityFeatureIdOfCurrentDocument(corner), id);
  }
  ReleaseReaderObject(&object);
}

TEST_F(FilledPartFile, ARecordThatIsCutIsToldWhenItIsAskedFor) {
  WriteFilledPart(path_, 12);
  const auto part = CKvPartInside::Open(path_, {}, ::DocumentKind::kPart, {.loadFeatures = 1});
  for (EntityRecord& entity : part->GetRecord().entities) entity.raw = entity.raw.first(entity.headerLength);
  const Texts tree = TreeOf(*part);
  EXPECT_EQ(part->GetError(), ReaderError::kNone);
  const auto corner = dynamic_cast<CKvGroup&>(*part->GetNode(4)->GetChild(0)->GetResultEntity()).GetMembers();
  Coordinates point;
  EXPECT_NE(dynamic_cast<const CKvPoint&>(*corner.at(0)).GetCoordinates(point), 1);
  EXPECT_EQ(part->GetError(), ReaderError::kOpenPart);
  EXPECT_EQ(TreeOf(*part), tree);
}

TEST_F(FilledPartFile, WhatIsNoPartDoesNotOpenAsOne) {
  WriteFilledPart(path_, 12);
  CKvManager* manager = nullptr;
  GetReaderManager(manager);
  const std::string whole = ReadWholeFile(path_);
  const Bytes product = V5FileBuilder().AddContainer("CATProdCont", ToBytes("SPEC\x8B\x81")).Build();
  for (const std::string& bytes : {std::string("a text"), whole.substr(0, whole.size() / 2),
                                   std::string(product.begin(), product.end())}) {
    WriteWholeFile(path_, bytes);
    for (const auto kind : {::DocumentKind::kProbe, ::DocumentKind::kPart}) {
      SetLastReaderError(ReaderError::kNone);
      EXPECT_EQ(OpenPartDocument(path_.c_str(), nullptr, kind), nullptr);
      EXPECT_EQ(GetLastReaderError(), ReaderError::kOpenPart);
      CKvPart* part = nullptr;
      EXPECT_EQ(manager->OpenPart(path_.c_str(), nullptr, part, kind, nullptr), CKV_NOTHING);
    }
  }
}

}  // namespace
}  // namespace norvlumo::testing
