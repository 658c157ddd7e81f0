// What a host gives to a part, the reader finds in its file: in every release, in both modes, with every
// type of main body.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <tuple>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/norvlumo.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "norvlumo/records/parameter_literal.h"
#include "tests/support/made_camera.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

using Block = CKvSpecBlock;
using Object = CKvSpecObject;
using ::testing::ElementsAre;
using ::testing::ElementsAreArray;
using Texts = std::vector<std::string>;

// The values are the numbers that a host passes as the type of a body, so their order matters.
enum BodyType { kGeometricalSet, kHybridBody, kPartBody, kOrderedSet };
// Parts of earlier releases are tested without kHybridBody and kOrderedSet.
constexpr Release kFirstHybridRelease = kR14;

// ---- Asking the reader ----

std::string Text(const char* text) { return text == nullptr ? "(none)" : text; }

// Lists the objects in the order of the block. The index starts at 0 while the numbers of the
// objects start at 1, so object #10 is at index 9.
std::vector<const Object*> ObjectsOf(const Block* block) {
  std::vector<const Object*> objects;
  for (int i = 0; i < Block::GetObjectCount(block); ++i) objects.push_back(Block::GetObject(block, i));
  return objects;
}

// The elements of a value as texts; objects by their numbers.
Texts Elements(const CKvSpecVal* value) {
  Texts elements;
  for (int i = 0; i < CKvSpecVal::GetValueCount(value); ++i) {
    switch (CKvSpecVal::GetValueKind(value)) {
      case SpecValueKind::kString:
        // A text that is absent and one that is empty both become "".
        elements.push_back(CKvSpecVal::GetString(value, i).value_or(""));
        break;
      case SpecValueKind::kObject:
        elements.push_back("#" + std::to_string(Object::GetId(CKvSpecVal::GetObject(value, i))));
        break;
      default:
        // All other kinds are read as doubles, so an integer 6000 gives "6000" and a boolean gives
        // "0" or "1".
        elements.push_back(::testing::PrintToString(CKvSpecVal::GetDouble(value, i)));
    }
  }
  return elements;
}
// Describe relies on an empty list for an attribute that the object does not have.
Texts Elements(const Object* object, const char* attribute) {
  return Elements(CKvSpecAttribute::GetValue(Object::FindAttribute(object, attribute)));
}

// Keeps the order of the references in the attribute, whereas Children gives the order of the
// block.
std::vector<const Object*> Referenced(const Object* object, const char* attribute) {
  const auto objects = Object::GetReferencedObjects(object, attribute);
  return {objects.begin(), objects.end()};
}

// "GSMPoint Corner" for a feature, "LENGTH Width = 2.5" for a literal.
std::string Describe(const Object* object) {
  // The alias goes first, then the attribute "name", and the object's own name is the last resort.
  // Features and literals can thus be compared in the same form.
  Texts names = Elements(object, "MMAlias");
  if (names.empty()) names = Elements(object, "name");
  std::string text = Text(Object::GetLateTypeName(object)) + " " +
                     (names.empty() ? Text(Object::GetName(object)) : names[0]);
  for (const std::string& element : Elements(Object::GetLiteralValue(object))) text += " = " + element;
  return text;
}
Texts Describe(const std::vector<const Object*>& objects) {
  Texts texts;
  for (const Object* object : objects) texts.push_back(Describe(object));
  return texts;
}

// Finds direct children only, by asking each object of the block for its father. What lies deeper
// has another father and drops out.
std::vector<const Object*> Children(const Object* father) {
  std::vector<const Object*> children = ObjectsOf(Object::GetBlock(father));
  std::erase_if(children, [&](const Object* object) { return Object::GetFather(object) != father; });
  return children;
}

// Returns the first object with that description, so a test should look only for descriptions that
// are unique. A miss is recorded as a failure but does not end the test.
const Object* Find(const Block* block, const std::string& description) {
  for (const Object* object : ObjectsOf(block)) {
    if (Describe(object) == description) return object;
  }
  ADD_FAILURE() << "no " << description;
  return nullptr;
}

// The parser skips the lengths of sections, so each is a witness that it has kept in step.
void ExpectParsedToLastByte(const std::vector<std::uint8_t>& bytes, const Block& loaded) {
  // The stream is parsed a second time into a block of its own, which takes the record, the
  // document and the kind from the loaded one. Both have to end up with the same number of
  // objects.
  Block block(loaded.GetRecord(), loaded.GetDocument(), true);
  block.AttachStream(bytes, loaded.GetStream().GetKind());
  ASSERT_EQ(block.Parse(), Block::ParseResult::kParsed);
  const std::vector<const Object*> objects = ObjectsOf(&block);
  const auto& sections = block.GetSectionOffsets()->places;
  // Slot 14 holds the number of objects, whereas the other slots used below are positions in the
  // stream.
  ASSERT_EQ(objects.size(), sections[14]);
  ASSERT_EQ(Block::GetObjectCount(&loaded), std::ssize(objects));
  ASSERT_FALSE(objects.empty());
  // Other checks turn a number into an index by subtracting 1, which holds only if the numbers run
  // from 1 without gaps.
  for (std::size_t i = 0; i < objects.size(); ++i) ASSERT_EQ(Object::GetId(objects[i]), i + 1);

  const auto offset = [&](std::size_t object, std::size_t slot) {
    return (*objects[object]->GetDetails()->offsets)[slot];
  };
  // This is the position that the parser noted last for the last object. What follows it is all
  // that remains to be explained.
  const std::uint32_t end = offset(objects.size() - 1, 3);
  // For these versions no lengths are compared. The bytes left after the last object have to be
  // exactly the short end that belongs to the version.
  if (block.GetSpecVersion() < kSpecR17Beta) {
    EXPECT_EQ(BytesToHex(std::span(bytes).subspan(end)), block.GetSpecVersion() < kSpecR13 ? "81FE" : "FE");
    return;
  }
  const auto endOfSection = [&](std::uint32_t begin) {
    // The length stands in bytes 2 to 5 of a section and counts from its beginning. The access to
    // byte 5 checks that the whole number lies in the stream: for a section at 100 it checks 105
    // and then reads from 102.
    return begin + LoadNumber<std::uint32_t>(&bytes.at(begin + 5) - 3, ByteOrder::kLittle);
  };
  // Each object has a section in two runs. In both, the length has to lead to the section of the
  // next object. The last one leads to what follows the run, in the first case with one byte in
  // between.
  for (std::size_t i = 0; i < objects.size(); ++i) {
    const bool isLast = i + 1 == objects.size();
    EXPECT_EQ(endOfSection(offset(i, 0)), isLast ? sections[9] - 1 : offset(i + 1, 0)) << "object " << i + 1;
    EXPECT_EQ(endOfSection(offset(i, 1)), isLast ? sections[11] : offset(i + 1, 1)) << "object " << i + 1;
  }
  // The sections are chained in the same way: the end computed from a length must be the place the
  // parser noted for the next one. After the last object there is one byte before slot 1, and slot
  // 13 has to be the end of the stream.
  EXPECT_EQ(endOfSection(sections[4]), sections[15]);
  EXPECT_EQ(endOfSection(sections[7]), sections[9]);
  EXPECT_EQ(endOfSection(sections[9]), sections[11]);
  EXPECT_EQ(endOfSection(sections[11]), end);
  EXPECT_EQ(sections[1], end + 1);
  EXPECT_EQ(sections[13], bytes.size());
}

// ---- Being the host ----

// For a release, and for a host that works on the session or through the interface of its part.
class RoundTrip : public ::testing::TestWithParam<std::tuple<Release, bool>> {
protected:
  void Begin(int bodyType, const std::string& name = "Bracket") {
    // The file name matters beyond the path: a part without a part number of its own gets this
    // name as its number.
    path_ = folder_.File(name + ".CATPart");
    KvWPartOpt options;
    options.filePath = path_.c_str();
    options.release = KvWV5Rx(IndexOf(release));
    options.bodyProperties = new KvWBodyProp;
    options.bodyProperties->bodyType = bodyType;
    if (hasInterface_) {
      // With the interface the part knows its file from the options. In the other mode the session
      // itself holds the part, and the file is a second step with an id that Load needs for
      // closing. The tests call Begin several times on one session, so each part has to be closed
      // by Load before the next begins.
      ASSERT_GE(session_.Module().CreateV5CATPart(&options, part_), 0);
    } else {
      ASSERT_GE(session_.Module().InitializeCATPart(options.bodyProperties, options.release, false), 0);
      id_ = session_.Module().CreateV5File(path_.c_str(), false);
      ASSERT_GT(id_, 0);
    }
  }

  // Most operations have one name in both modes.
  void Call(auto operation) {
    // The operation has to compile for the part and for the session's module, which is why callers
    // pass lambdas with an auto parameter.
    EXPECT_GE(hasInterface_ ? operation(*part_) : operation(session_.Module()), 0);
  }

  // With 0 as the parent the body hangs directly under the root of the part. The number returned
  // serves as the parent of further bodies and as the target of entities.
  int AddBody(int type, const char* name, int parent = 0) {
    KvWBodyProp properties;
    properties.bodyType = type;
    properties.name = CopyText(name);
    properties.color = {10, 20, 30};
    const int body = hasInterface_ ? part_->CreateBody(&properties, parent)
                                   : session_.Module().CreateCurrentBody(&properties, parent);
    EXPECT_GT(body, 0);
    return body;
  }

  // Gives the work a handle that writes into the given body. A session has a current body, which
  // is set first, and the handle is a local object. A part makes the handle for the body and has
  // to take it back afterwards.
  template <typename Handle>
  void WithHandle(int body, auto work) {
    if (!hasInterface_) {
      ASSERT_GE(session_.Module().SetCurrentBody(body), 0);
      Handle handle;
      return work(handle);
    }
    CKvWEntity* handle = nullptr;
    // The number tells the part what to make: 0 for a point, 1 for a line. The cast below relies
    // on it, so a third type of handle needs a number of its own here.
    ASSERT_GE(part_->CreateKvWEntity(std::is_same_v<Handle, CKvWPoint3D> ? 0 : 1, handle, body), 0);
    work(static_cast<Handle&>(*handle));
    part_->RemoveEntity(handle);
  }

  // A null name is allowed. Fill uses that to see which name the point gets by itself.
  void AddPoint(int body, const char* name) {
    WithHandle<CKvWPoint3D>(body, [&](CKvWPoint3D& point) {
      EXPECT_GT(point.CreateEntity({1, 2, 3}, name), 0);
    });
  }

  // Closes the part and loads its file, in which those containers hold spec objects.
  void Load(Texts containers) {
    // The file is complete only after closing, so this has to come before the document is loaded.
    ASSERT_GE(hasInterface_ ? session_.Module().CloseV5CATPart(part_) : session_.Module().CloseV5File(id_),
              0);
    document_ = std::make_unique<WholeDocument>(path_);
    ASSERT_EQ(document_->GetFailure(), "");
    const V5ContainerStruct& record = document_->GetRecord();
    Texts parsed;
    for (std::size_t i = 0; i < record.containers.size(); ++i) {
      const Block* block = document_->GetBlock(i);
      // Containers that do not hold spec objects have no block and are not part of the comparison
      // below.
      if (block == nullptr) continue;
      // The name is added to the list and at the same time shown with any failure in this
      // container.
      SCOPED_TRACE(parsed.emplace_back(record.containers[i].name));
      ExpectParsedToLastByte(ReadContainerData(record.containers[i], record).value(), *block);
    }
    // These two are in every part, so callers name only the additional ones. The comparison is
    // exact: a container that appears unasked fails the test too.
    containers.insert(containers.end(), {"CATPrtCont", "CATProdCont"});
    EXPECT_THAT(parsed, ::testing::UnorderedElementsAreArray(containers));
    // Both pointers lead into the loaded document and hold until the next Load replaces it.
    features = document_->FindBlock("CATPrtCont");
    // The first object of this container is the catalog manager, so the product is at index 1.
    product = Block::GetObject(document_->FindBlock("CATProdCont"), 1);
  }

  const Block* Container(const char* name) const { return document_->FindBlock(name); }

  // The types that can be the main body in the tested release. Both tests of whole parts run
  // through all of them.
  std::vector<int> MainBodyTypes() const {
    if (release < kFirstHybridRelease) return {kPartBody, kGeometricalSet};
    return {kPartBody, kGeometricalSet, kHybridBody, kOrderedSet};
  }

  void Fill();
  void ExpectFilledFeatures();
  void ExpectFilledProduct();
  void ExpectFilledSelectionSets();
  void ExpectFilledCameras();

  const Release release = std::get<0>(GetParam());
  const Block* features = nullptr;
  const Object* product = nullptr;

private:
  const bool hasInterface_ = std::get<1>(GetParam());
  RunningSession session_;
  ScratchDirectory folder_;
  std::string path_;
  CKvWCATPart* part_ = nullptr;
  int id_ = 0;
  std::unique_ptr<WholeDocument> document_;
};

KvWParameter Parameter(const char* name, int type, const std::vector<double>& numbers,
                       const Texts& texts = {}) {
  KvWParameter parameter;
  parameter.name = CopyText(name);
  parameter.type = type;
  KvWParamVal& values = parameter.values;
  // One of the two lists has to be empty. The array made below has room for both but is filled
  // from the one that fits the type.
  const std::size_t count = numbers.size() + texts.size();
  // The current value is counted from 1, so the last value given is the current one. For {4, 6000}
  // that is number 2, and the literal reads 6000.
  parameter.currentValue = values.valueCount = static_cast<int>(count);
  values.booleanValue = true;
  if (type == KvW_STRING) {
    values.textValues = new char*[count];
    std::ranges::transform(texts, values.textValues,
                           [](const std::string& text) { return CopyText(text.c_str()); });
  } else if (type == KvW_INTEGER) {
    values.integerValues = new int[count];
    std::ranges::transform(numbers, values.integerValues,
                           [](double number) { return static_cast<int>(number); });
  } else {
    values.realValues = new double[count];
    std::ranges::copy(numbers, values.realValues);
  }
  return parameter;
}

// As the type of a parameter this number gives a literal of the type LENGTH.
constexpr int kLength = 5;
// Serves as the name of a line and as the description of the product, to show that a long text
// comes back whole.
const std::string kLongName(60, 'n');

void RoundTrip::Fill() {
  // The sets are numbered from 1 in the order of creation. Everything below goes into set 2, so
  // the first has to come back without members.
  Call([](auto& part) { return part.CreateSelectionSet("Empty"); });
  Call([](auto& part) { return part.CreateSelectionSet("Picked"); });
  // Outer lies under the root and Inner in Outer, so that the reader can be asked about both
  // levels.
  const int outer = AddBody(kGeometricalSet, "Outer");
  const int inner = AddBody(kGeometricalSet, "Inner", outer);
  // The entity is created first, and the calls after it apply to that entity.
  WithHandle<CKvWPoint3D>(outer, [](CKvWPoint3D& point) {
    EXPECT_GT(point.CreateEntity({1, 2, 3}, "Corner"), 0);
    EXPECT_GE(point.SetColor({255, 128, 0}), 0);
    EXPECT_GE(point.SetVisibility(KvW_HIDE), 0);
    EXPECT_GE(point.AddToSelectionSet(2), 0);
    EXPECT_GE(point.SetPublication("Pin"), 0);
  });
  WithHandle<CKvWLine3D>(inner, [](CKvWLine3D& line) {
    EXPECT_GT(line.CreateEntity({0, 0, 0}, KvWVector{3, 4, 0}, kLongName.c_str()), 0);
    EXPECT_GE(line.SetColor({1, 2, 3}), 0);
    EXPECT_GE(line.SetCurveLineType(3), 0);
    EXPECT_GE(line.SetCurveLineThickness(7), 0);
    EXPECT_GE(line.SetLayer(300, "Axes"), 0);
    EXPECT_GE(line.AddToSelectionSet(2), 0);
    EXPECT_GE(line.SetParameter(Parameter("Span", kLength, {5})), 0);
  });
  // The second point of the part, given without a name, comes back as "Point.2".
  AddPoint(inner, nullptr);
  Call([&](auto& part) { return part.PublishBody(inner, "Frame"); });
  Call([&](auto& part) {
    return part.SetBodyLevelParameter(Parameter("Note", KvW_STRING, {}, {"thin"}), outer);
  });

  // Some texts occur on purpose in several places: "Corner" is also the name of the point, and an
  // empty text stands in the middle of a list as well as alone.
  KvWParameter parameters[] = {
      Parameter("Holes", KvW_INTEGER, {4, 6000}), Parameter("Ratio", KvW_REAL, {1, -0.25}),
      Parameter("Painted", KvW_BOOL, {0}),        Parameter("Finish", KvW_STRING, {}, {"matt", "", "Corner"}),
      Parameter("Blank", KvW_STRING, {}, {""}),   Parameter("Width", kLength, {2.5})};
  // Only the last parameter, Width, gets a range, and its value 2.5 lies within it.
  parameters[5].hasRange = true;
  parameters[5].rangeLowerBound = 2;
  parameters[5].rangeUpperBound = 8;
  Call([&](auto& part) { return part.SetParameterDetails({parameters, 6}); });

  KvWFileProperties properties;
  // The revision and the definition are the same text, and "Holder" is both the nomenclature and
  // an added property. Each place has to come back with its own value.
  properties.partNumber = CopyText("B-1042");
  properties.revision = CopyText("C");
  properties.definition = CopyText("C");
  properties.nomenclature = CopyText("Holder");
  properties.description = CopyText(kLongName.c_str());
  properties.source = KvW_BOUGHT;
  // The count has to match the array below, as nothing else tells its length.
  properties.addedPropertyCount = 4;
  properties.addedProperties =
      new KvWAddedProperty[4]{{CopyText("Stock"), {.integerValue = -7}, KvW_INTEGER},
                              {CopyText("Maker"), {.textValue = CopyText("Holder")}, KvW_STRING},
                              {CopyText("Spare"), {.booleanValue = false}, KvW_BOOL},
                              {CopyText("Reach"), {.realValue = 0.5}, kLength}};
  Call([&](auto& part) { return part.SetFileProperties(properties); });

  KvWPartNamedView view;
  view.name = CopyText("Left");
  view.camera = {.focus = 300,
                 .param = 0.5,
                 .type = KvW_PARALLEL,
                 .origin = {-500, 6, 7},
                 .sight = {1, 0, 0},
                 .zenith = {0, 0, 1}};
  // The same view is created twice, and the second has to come back under a name of its own,
  // "Left_2".
  for (int i = 0; i < 2; ++i) Call([&](auto& part) { return part.CreateNamedView(&view); });
  // Another focus tells the default camera from the named views, whose origin and direction it
  // shares.
  view.camera.focus = 40;
  Call([&](auto& part) { return part.SetDefaultCameraView(&view.camera); });
}

void RoundTrip::ExpectFilledFeatures() {
  const Object* outer = Find(features, "Open_body Outer");
  const Object* inner = Find(features, "Open_body Inner");
  const Object* corner = Find(features, "GSMPoint Corner");
  const Object* line = Find(features, "GSMLine " + kLongName);
  EXPECT_EQ(Object::GetFather(outer), Block::GetRootObject(features));
  // The parameter set on the body is a child of the body, after its features.
  EXPECT_THAT(Describe(Children(outer)),
              ElementsAre("Open_body Inner", "GSMPoint Corner", "String Note = thin"));
  EXPECT_THAT(Describe(Referenced(inner, "_FtrList")),
              ElementsAre("GSMLine " + kLongName, "GSMPoint Point.2"));
  EXPECT_THAT(Describe(Children(line)), ElementsAre("GSMInternal GSMInternal", "LENGTH Span = 5"));
  // The objects themselves are compared here, not their descriptions: the attribute has to list
  // exactly the children.
  EXPECT_THAT(Referenced(corner, "TypeObject"), ElementsAreArray(Children(corner)));

  KvRgb color;
  CKvSpecProperty::ReadColor(Object::FindProperty(corner, "VPPoint"), color);
  EXPECT_EQ(color, (KvRgb{255, 128, 0}));
  // The point was hidden with KvW_HIDE, which the reader reports as code 2.
  EXPECT_EQ(CKvSpecProperty::GetShowPickCode(Object::FindProperty(corner, "VPGlobal")), 2);
  int lineType = 0, thickness = 0, layer = 0;
  // The variable still holds the colour of the point, which differs from that of the line, so a
  // colour that is not read would be noticed.
  CKvSpecProperty::DecodeLineAttributes(Object::FindProperty(line, "VPLine"), color, lineType, thickness);
  CKvSpecProperty::ReadLayer(Object::FindProperty(line, "VPGlobal"), layer);
  EXPECT_EQ(std::tuple(color, lineType, thickness, layer), std::tuple(KvRgb{1, 2, 3}, 3, 7, 300));

  const auto parameters = Referenced(Find(features, "ParameterSet ParameterSet"), "Components");
  // The elements are used by index below, so a wrong number of them has to end the check here.
  ASSERT_THAT(Describe(parameters),
              ElementsAre("Integer Holes = 6000", "Real Ratio = -0.25", "Boolean Painted = 0",
                          "String Finish = Corner", "String Blank = ", "LENGTH Width = 2.5"));
  // The literal shows the current value alone, while this attribute keeps all values in the order
  // given.
  EXPECT_THAT(Elements(parameters[0], "ListOfValues"), ElementsAre("4", "6000"));
  EXPECT_THAT(Elements(parameters[3], "ListOfValues"), ElementsAre("matt", "", "Corner"));
  // Each bound, 2 and 8, is followed by a 1.
  EXPECT_THAT(Elements(parameters[5], "Range"), ElementsAre("2", "1", "8", "1"));
}

void RoundTrip::ExpectFilledProduct() {
  // The part number that the host set takes the place of the file's name.
  EXPECT_EQ(Describe(product), "ASMPRODUCT B-1042");
  const std::pair<const char*, std::string> texts[] = {
      {"_PartNumber", "B-1042"},      {"_Revision", "C"},   {"_Definition", "C"}, {"_Nomenclature", "Holder"},
      {"_DescriptionRef", kLongName}, {"_Source", "bought"}};
  for (const auto& [name, text] : texts) EXPECT_THAT(Elements(product, name), ElementsAre(text)) << name;
  // Spare was given as false and comes back as 1.
  EXPECT_THAT(
      Describe(Referenced(Object::GetReferencedObject(product, "_BOMRefLiterals", 0), "Components")),
      ElementsAre("Integer Stock = -7", "String Maker = Holder", "Boolean Spare = 1", "LENGTH Reach = 0.5"));
  // One connector for the published point and one for the published body, in the order of
  // publishing. The numbers are those of objects in the same container.
  EXPECT_THAT(Elements(product, "_Connectors"), ElementsAre("#10", "#12"));
  const auto publications = Referenced(product, "_PubConnectors");
  ASSERT_THAT(Describe(publications), ElementsAre("PUBLISHING Pin", "PUBLISHING Frame"));
  EXPECT_THAT(Elements(publications[1], "_PubName"), ElementsAre("Frame"));
  // A publication's identifier extends that of its connector.
  const Object* connector = Object::GetReferencedObject(product, "_Connectors", 1);
  EXPECT_EQ(BytesToHex(publications[1]->GetIdentifierBytes().first(8)),
            BytesToHex(connector->GetIdentifierBytes().first(8)));
}

void RoundTrip::ExpectFilledSelectionSets() {
  const auto objects = ObjectsOf(Container("CATSelSetsCont"));
  // The other four are the two sets and one path object for each of the two members of "Picked".
  ASSERT_EQ(objects.size(), 5U);  // the first is the catalog manager
  EXPECT_STREQ(Object::GetName(objects[1]), "Empty");
  EXPECT_STREQ(Object::GetName(objects[2]), "Picked");
  EXPECT_EQ(CKvSpecDataBlock::GetObjectIdCount(Object::FindDataBlock(objects[1], "Set")), 0);
  const CKvSpecDataBlock* set = Object::FindDataBlock(objects[2], "Set");
  ASSERT_EQ(CKvSpecDataBlock::GetObjectIdCount(set), 2);
  const std::string members[] = {"GSMPoint Corner", "GSMLine " + kLongName};
  for (int i = 0; i < 2; ++i) {
    const Object* path =
        Block::GetObject(Container("CATSelSetsCont"), CKvSpecDataBlock::GetObjectId(set, i) - 1);
    const int feature = CKvSpecDataBlock::GetLinkId(Object::FindDataBlock(path, "SetObject"), 0);
    // The path leads into another container, so the feature is looked up by its number among the
    // features of the part. The members come in the order in which they were added.
    EXPECT_EQ(Describe(Block::FindObject(features, static_cast<std::uint32_t>(feature))), members[i]);
  }
}

void RoundTrip::ExpectFilledCameras() {
  auto views = ObjectsOf(Container("CATCameraContainer"));
  // The container also holds objects that are not views, and the matrix tells them apart.
  std::erase_if(views, [](const Object* object) { return !Object::FindAttribute(object, "matrix"); });
  ASSERT_EQ(views.size(), 2U);
  EXPECT_THAT(Elements(views[0], "Name"), ElementsAre("Left"));
  EXPECT_THAT(Elements(views[1], "Name"), ElementsAre("Left_2"));
  EXPECT_THAT(Elements(views[1], "focus"), ElementsAre("300"));
  EXPECT_THAT(Elements(views[1], "zoom"), ElementsAre("0.5"));
  const Texts matrix = Elements(views[1], "matrix");
  ASSERT_EQ(matrix.size(), 12U);
  // The last three of the twelve numbers are the origin of the camera.
  EXPECT_THAT(std::span(matrix).last(3), ElementsAre("-500", "6", "7"));

  const Object* opening = Block::GetObject(Container("CameraStartupContainer"), 1);
  EXPECT_THAT(Elements(opening, "focus"), ElementsAre("40"));
  // From R23 on the opening camera has no such text, and the comparison then expects null.
  EXPECT_STREQ(opening->GetHeaderString(), release < kR23 ? "CATCameraFeat" : nullptr);
  for (const Object* camera : {views[1], opening}) {
    EXPECT_EQ(Object::HasProperty(camera, "OwnerName"), release <= kR17);
    const Object* target = Object::GetReferencedObject(camera, "KweTargetX", 0);
    // The target exists from R11 on in named views, but only from R23 on in the opening camera.
    if (release < (camera == opening ? kR23 : kR11)) {
      EXPECT_EQ(target, nullptr);
    } else {
      // The target lies one focus away from the origin along the direction of sight. With x = -500
      // and the direction (1, 0, 0) this gives -500 + 40 = -460 for the opening camera and -500 +
      // 300 = -200 for the views.
      EXPECT_EQ(CKvSpecVal::GetDouble(Object::GetLiteralValue(target), 0), camera == opening ? -460 : -200);
    }
  }
}

TEST_P(RoundTrip, EmptyParts) {
  // One test object goes through all types, so each round writes, closes and loads its own part
  // under the same path.
  for (const int type : MainBodyTypes()) {
    SCOPED_TRACE(type);
    ASSERT_NO_FATAL_FAILURE(Begin(type));
    ASSERT_NO_FATAL_FAILURE(Load({}));

    const Object* root = Block::GetRootObject(features);
    EXPECT_EQ(Object::GetId(root), 2U);
    const bool isHybrid = type == kHybridBody || type == kOrderedSet;
    // The three planes come first, then the main body, whose type depends on whether it is a
    // hybrid one, then the properties.
    Texts tree = {"GSMPlane xy-plane", "GSMPlane yz-plane", "GSMPlane zx-plane",
                  isHybrid ? "HybridBody PartBody" : "MechanicalTool PartBody",
                  "MechanicalPartProperties MechanicalPartProperties"};
    // A geometrical set as the main body does not replace the PartBody but follows it in the tree.
    if (type == kGeometricalSet) tree.push_back("Open_body Open_body");
    EXPECT_THAT(Describe(Referenced(root, "_FtrList")), ElementsAreArray(tree));
    EXPECT_EQ(Object::GetId(Block::GetMainTool(features)), 9U);
    // An ordered set lies inside the main tool instead. The round brackets make a list of one or
    // no such text; braces would mean something else.
    EXPECT_EQ(Describe(Referenced(Block::GetMainTool(features), "_FtrList")),
              Texts(type == kOrderedSet ? 1 : 0, "Open_body Open_body"));

    // What stands before "catalogManager" is left open.
    EXPECT_THAT(Describe(ObjectsOf(Object::GetBlock(product))),
                ElementsAre(::testing::EndsWith(" catalogManager"), "ASMPRODUCT Bracket", "PRDBAGREP 3DIC",
                            "PRDREP Shape 1"));
    EXPECT_THAT(Elements(product, "_PartNumber"), ElementsAre("Bracket"));
    EXPECT_EQ(Block::GetProductRoot(Object::GetBlock(product)), product);
  }
}

TEST_P(RoundTrip, FilledParts) {
  for (const int type : MainBodyTypes()) {
    SCOPED_TRACE(type);
    ASSERT_NO_FATAL_FAILURE(Begin(type));
    Fill();
    // Fill has created the contents of these three, which are missing in an empty part.
    ASSERT_NO_FATAL_FAILURE(Load({"CATSelSetsCont", "CATCameraContainer", "CameraStartupContainer"}));
    ExpectFilledFeatures();
    ExpectFilledProduct();
    ExpectFilledSelectionSets();
    ExpectFilledCameras();
  }
}

// Hosts can use the texts that the streams have for themselves.
TEST_P(RoundTrip, NamesOfTheFormat) {
  for (const char* name : {"catalogManager", "CATCatalogManager", "CreationDate", "ASMPRODUCT", "Name"}) {
    SCOPED_TRACE(name);
    // The name is also that of the file and so becomes the part number, which is one more place
    // where it can collide.
    ASSERT_NO_FATAL_FAILURE(Begin(kGeometricalSet, name));
    // Body 2 is the geometrical set that Begin has asked for as the main body.
    AddPoint(2, name);
    KvWPartNamedView view;
    view.name = CopyText(name);
    view.camera = kPlainCamera;
    Call([&](auto& part) { return part.CreateNamedView(&view); });
    Call([&](auto& part) { return part.CreateSelectionSet(name); });
    Call([&](auto& part) { return part.PublishBody(2, name); });
    ASSERT_NO_FATAL_FAILURE(Load({"CATSelSetsCont", "CATCameraContainer"}));

    EXPECT_TRUE(Object::HasProperty(Find(features, std::string("GSMPoint ") + name), "VPGlobal"));
    EXPECT_THAT(Elements(product, "_PartNumber"), ElementsAre(name));
    EXPECT_THAT(Elements(Object::GetReferencedObject(product, "_PubConnectors", 0), "_PubName"),
                ElementsAre(name));
    // Index 0 is the manager of the container, so the first set and the first camera are at index
    // 1.
    EXPECT_STREQ(Object::GetName(Block::GetObject(Container("CATSelSetsCont"), 1)), name);
    const Object* camera = Block::GetObject(Container("CATCameraContainer"), 1);
    EXPECT_THAT(Elements(camera, "Name"), ElementsAre(name));
    if (release < kR14) {
      // The camera's own property has to keep this name in these releases, even when the host has
      // used the same text for the camera.
      EXPECT_STREQ(CKvSpecProperty::GetName(Object::GetProperty(camera, 0)), "CreationDate");
    }
  }
}

// More names, objects and types than their numbers of one byte can tell.
TEST_P(RoundTrip, ManyObjects) {
  constexpr int kPoints = 210;
  ASSERT_NO_FATAL_FAILURE(Begin(kGeometricalSet));
  Texts points;
  for (int i = 0; i < kPoints; ++i) {
    AddPoint(2, ("P" + std::to_string(i)).c_str());
    points.push_back("GSMPoint P" + std::to_string(i));
  }
  std::vector<KvWParameter> given;
  // Takes every type from 4 on that the release knows, so the number of parameters grows with the
  // release. The value is made from the type, 5.5 for type 5, so a mix-up of two parameters shows.
  for (int type = 4; HasParameterType(type, release); ++type) {
    given.push_back(Parameter(("M" + std::to_string(type)).c_str(), type, {type + 0.5}));
  }
  Call([&](auto& part) { return part.SetParameterDetails({given.data(), static_cast<int>(given.size())}); });
  ASSERT_NO_FATAL_FAILURE(Load({}));

  // The order counts too: the set has to list its points as they were added.
  EXPECT_EQ(Describe(Referenced(Find(features, "Open_body Open_body"), "_FtrList")), points);
  const Object* set = Find(features, "ParameterSet ParameterSet");
  const auto parameters = Referenced(set, "Components");
  ASSERT_EQ(parameters.size(), given.size());
  for (std::size_t i = 0; i < given.size(); ++i) {
    const int type = given[i].type;
    ASSERT_EQ(CKvSpecVal::GetDouble(Object::GetLiteralValue(parameters[i]), 0), type + 0.5);
    ASSERT_EQ(Object::GetFather(parameters[i]), set);
    // The magnitudes below this limit have a literal type of their own. The others share a type,
    // and the property tells which magnitude is meant.
    const char* magnitude = type < kFirstGeneralMagnitude
                                ? Object::GetLateTypeName(parameters[i])
                                : CKvSpecProperty::GetText(Object::FindProperty(parameters[i], "CkeType"));
    ASSERT_EQ(Text(magnitude), MagnitudeOfCode(type).name) << type;
  }
}

// Each written release is run in both modes. The name of a case ends in "Interface" where the
// second value is true and in "Session" otherwise, which keeps the names distinct as the framework
// demands.
INSTANTIATE_TEST_SUITE_P(, RoundTrip,
                         ::testing::Combine(::testing::ValuesIn(kWrittenReleases), ::testing::Bool()),
                         [](const auto& row) {
                           return "Release" + std::to_string(Number(std::get<0>(row.param))) +
                                  (std::get<1>(row.param) ? "Interface" : "Session");
                         });

}  // namespace
}  // namespace norvlumo::testing
