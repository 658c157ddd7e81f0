// Whatever a host hands in, a call takes it or refuses it there and then: the part is still closed to a sound
// file, and with it all that the host has put into it before.
#include <climits>
#include <cmath>
#include <functional>
#include <optional>
#include <vector>

#include "tests/module/host_part.h"
#include "tests/module/module_fixture.h"
#include "tests/support/made_camera.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

// Two tables pair a name with a function that feeds one text or one number into related calls on a
// part, and the tests run every row with every odd value in their lists. ExpectPartToSurvive makes
// a new part for each run, lets the row make its calls, closes the part and checks the file and
// its journal. The rows ignore what the calls return, since taking and refusing are both allowed.
// MissingObjects alone checks the results of null arguments.
template <typename Value>
struct Use {
  const char* what;
  // The value of a text row may be null, and its characters belong to the test, which keeps them
  // alive during the call.
  std::function<void(CKvWCATPart& part, Value value)> call;
};

// Runs an operation on a new line in the part's geometrical set.
void OnLine(CKvWCATPart& part, const char* name, const std::function<void(CKvWLine3D&)>& operation) {
  CKvWEntity* entity = nullptr;
  // The assertion leaves this helper before a null entity could be used. The cast that follows
  // relies on kind 1 being a line.
  ASSERT_EQ(part.CreateKvWEntity(1, entity, 2), 0);
  auto& line = static_cast<CKvWLine3D&>(*entity);
  line.CreateEntity({0, 0, 0}, {1, 0, 0}, name);
  // The operation runs whatever CreateEntity has returned, so its calls also meet a line whose
  // name was refused. The entity is removed only afterwards, so the reference stays valid.
  operation(line);
  part.RemoveEntity(entity);
}

// To the part, to a body and to an entity.
void SetParameters(CKvWCATPart& part, KvWParameter parameter) {
  // A list of one that points at the local parameter. The same parameter then goes to body 1 and
  // to a new line, so one value reaches all three ways of setting it.
  part.SetParameterDetails({&parameter, 1});
  part.SetBodyLevelParameter(parameter, 1);
  OnLine(part, "Line", [&](CKvWLine3D& line) { line.SetParameter(parameter); });
}

// The value is always passed as text, whatever the type says. The row that varies the type
// therefore also pairs numeric types with an empty text.
void SetAddedProperty(CKvWCATPart& part, const char* name, int type, const char* value) {
  KvWFileProperties properties;
  properties.addedProperties =
      new KvWAddedProperty[1]{{CopyText(name), {.textValue = CopyText(value)}, type}};
  properties.addedPropertyCount = 1;
  part.SetFileProperties(properties);
}

const Use<const char*> kTextUses[] = {
    {"bodies",
     [](CKvWCATPart& part, const char* text) {
       // All four types of body get the same text as their name and their layer's name. The layers
       // 10 to 13 differ, so one layer name is shared by several numbers.
       for (int type = 0; type < 4; ++type) {
         KvWBodyProp body;
         body.bodyType = type;
         body.name = CopyText(text);
         body.layer = 10 + type;
         body.layerName = CopyText(text);
         part.CreateBody(&body, 0);
       }
     }},
    {"layers and filters",
     [](CKvWCATPart& part, const char* text) {
       const int layers[] = {1, 5};
       // The same text names two layers and the filter over them, which tests duplicates along
       // with the text itself.
       const char* names[] = {text, text};
       part.CreateLayers(2, layers, names);
       part.CreateFilter(2, layers, text, KvW_SHOW);
     }},
    {"selection sets", [](CKvWCATPart& part, const char* text) { part.CreateSelectionSet(text); }},
    {"publications", [](CKvWCATPart& part, const char* text) { part.PublishBody(1, text); }},
    {"labels", [](CKvWCATPart& part, const char* text) { part.GetDatumElementID(text); }},
    {"material documents", [](CKvWCATPart& part, const char* text) { part.CreateLinkedMaterialDoc(text); }},
    {"views",
     [](CKvWCATPart& part, const char* text) {
       KvWPartNamedView view;
       view.name = CopyText(text);
       view.camera = kPlainCamera;
       part.CreateNamedView(&view);
       // The second call repeats the view, so its name is already taken if the first was accepted.
       part.CreateNamedView(&view);
     }},
    {"file properties",
     [](CKvWCATPart& part, const char* text) {
       KvWFileProperties properties;
       // Each field gets its own copy of the text, so no two of them share memory.
       for (char** field : {&properties.partNumber, &properties.revision, &properties.definition,
                            &properties.nomenclature, &properties.description}) {
         *field = CopyText(text);
       }
       part.SetFileProperties(properties);
     }},
    {"names of added properties",
     [](CKvWCATPart& part, const char* text) { SetAddedProperty(part, text, 0, ""); }},
    {"values of added properties",
     [](CKvWCATPart& part, const char* text) { SetAddedProperty(part, "Supplier", 3, text); }},
    {"names of parameters",
     [](CKvWCATPart& part, const char* text) { SetParameters(part, IntegerParameter(text)); }},
    {"values of parameters",
     [](CKvWCATPart& part, const char* text) {
       KvWParameter parameter;
       parameter.name = CopyText("Finish");
       parameter.type = 3;
       parameter.values.textValues = new char* [2] { CopyText(text), CopyText(text) };
       // There are two values and the second is the current one, which takes the index past the
       // first entry.
       parameter.values.valueCount = parameter.currentValue = 2;
       SetParameters(part, parameter);
     }},
    {"entities",
     [](CKvWCATPart& part, const char* text) {
       OnLine(part, text, [&](CKvWLine3D& line) {
         line.SetLayer(9, text);
         line.SetPublication(text);
       });
     }},
};

const Use<int> kNumberUses[] = {
    {"bodies",
     [](CKvWCATPart& part, int number) {
       // The types 0 to 3 are followed by the number itself, so the other fields are tried on
       // these four types even when the number is no type at all.
       for (const int type : {0, 1, 2, 3, number}) {
         KvWBodyProp body;
         body.bodyType = type;
         body.color = {number, number, number};
         body.visibility = KvWVisibility(number);
         body.layer = body.curveLineType = body.curveLineThickness = number;
         body.edgeLineType = body.edgeLineThickness = number;
         part.CreateBody(&body, 0);
         // The first call varies just the properties. This one also passes the number as the
         // second argument, so a refusal for that argument does not hide how the properties are
         // handled.
         part.CreateBody(&body, number);
       }
       part.PublishBody(number, "Body");
       part.SetBodyLevelParameter(IntegerParameter("Count"), number);
     }},
    {"counts without arrays",
     [](CKvWCATPart& part, int number) {
       // A positive number here promises entries while the pointer is null. A call that went by
       // the count alone would read through it.
       part.CreateLayers(number, nullptr, nullptr);
       part.CreateFilter(number, nullptr, "Filter", KvW_SHOW);
       part.UpdateCaptureWithBodies(number, number, nullptr);
       part.UpdateCaptureWithAnnotations(number, number, nullptr);
       part.SetPreview(nullptr, number);
       part.SetParameterDetails({nullptr, number});
       KvWFileProperties properties;
       properties.addedPropertyCount = number;
       part.SetFileProperties(properties);
     }},
    {"layers",
     [](CKvWCATPart& part, int number) {
       part.CreateLayers(1, &number, nullptr);
       part.CreateFilter(1, &number, "Filter", KvWVisibility(number));
     }},
    {"types of parameters",
     [](CKvWCATPart& part, int number) {
       KvWParameter parameter = IntegerParameter("Count");
       parameter.type = number;
       SetParameters(part, parameter);
     }},
    {"lists of parameters",
     [](CKvWCATPart& part, int number) {
       KvWParameter parameter;
       parameter.name = CopyText("Count");
       // Only the counts are set and no array of values is supplied, so a count such as 256 has
       // nothing behind it.
       parameter.values.valueCount = parameter.currentValue = number;
       SetParameters(part, parameter);
     }},
    {"types of added properties",
     [](CKvWCATPart& part, int number) { SetAddedProperty(part, "Mass", number, ""); }},
    {"display of the part",
     [](CKvWCATPart& part, int number) {
       KvWFileProperties properties;
       properties.source = number;
       properties.displayProperties = new KvWDisplayProp;
       properties.displayProperties->visibility = properties.displayProperties->transparency = number;
       part.SetFileProperties(properties);
     }},
    {"cameras",
     [](CKvWCATPart& part, int number) {
       KvWPartNamedView view;
       view.camera = kPlainCamera;
       view.camera.type = decltype(view.camera.type)(number);
       // The root turns the negative numbers into NaN and the others into ordinary values, 256
       // into 16 for example, so this row tries numbers that are not finite as well.
       view.camera.focus = view.camera.origin.x = std::sqrt(double(number));
       part.CreateNamedView(&view);
       part.SetDefaultCameraView(&view.camera);
       KvWCapture capture;
       capture.namedViewId = number;
       part.CreateCapture(&capture);
     }},
    {"entities",
     [](CKvWCATPart& part, int number) {
       for (const int kind : {0, 24, number}) {
         // It starts as null so that RemoveEntity gets a defined pointer even if the call creates
         // nothing.
         CKvWEntity* entity = nullptr;
         part.CreateKvWEntity(kind, entity, number);
         part.RemoveEntity(entity);
       }
       // The set is made first, so that the line has at least one to join when the number happens
       // to fit.
       part.CreateSelectionSet("Set");
       OnLine(part, "Line", [&](CKvWLine3D& line) {
         line.SetColor({number, number, number});
         line.SetCurveLineType(number);
         line.SetCurveLineThickness(number);
         line.SetLayer(number, nullptr);
         line.SetVisibility(KvWVisibility(number));
         line.AddToSelectionSet(number);
       });
     }},
};

// With the session log and the journal on, for each form of the streams. A hostile text may well name a file.
class HostileArguments : public ModuleTest, public ::testing::WithParamInterface<Release> {
protected:
  void ExpectPartToSurvive(const std::function<void(CKvWCATPart&)>& calls, int mainBodyType = 0) {
    const std::string path = folder_.File("a.CATPart");
    // The options keep a pointer to the characters of path, which therefore has to stay alive
    // until the part is created.
    KvWPartOpt options = PartOptions(path, GetParam());
    options.bodyProperties->bodyType = mainBodyType;
    options.journal = true;
    CKvWCATPart* part = nullptr;
    ASSERT_EQ(Module().CreateV5CATPart(&options, part), 0);
    calls(*part);
    // The part must be closed before the checks, which read the finished files from disk.
    ASSERT_EQ(Module().CloseV5CATPart(part), 1);
    ExpectSoundPart(path);
    // The closing tag at the very end shows that the journal was completed too, whatever texts
    // went into it.
    EXPECT_TRUE(ReadWholeFile(folder_.File("a.xml")).ends_with("</a.CATPart>"));
  }

private:
  // The working directory is the test's own folder, so a text taken as a relative file name leads
  // there. The folder belongs to a base class and so outlives this member.
  const WorkingDirectory here_{folder_.Path()};
};

TEST_P(HostileArguments, Texts) {
  // Null and the empty text are separate cases. The others hold format directives, and bytes that
  // are not valid UTF-8 followed by control characters.
  std::vector<std::optional<std::string>> texts = {std::nullopt, "", "%s%n%s", "\xFE\xFF\x80\t\n"};
  // The lengths 255 and 256 lie on either side of what one byte can count, and 70000 is more than
  // two bytes can.
  for (const std::size_t length : {49, 255, 256, 70000}) texts.emplace_back(std::string(length, 'x'));
  for (const auto& [what, call] : kTextUses) {
    for (const std::optional<std::string>& text : texts) {
      SCOPED_TRACE(std::string(what) + ", " + (text ? std::to_string(text->size()) + " bytes" : "null"));
      ExpectPartToSurvive([&](CKvWCATPart& part) { call(part, text ? text->c_str() : nullptr); });
    }
  }
}

TEST_P(HostileArguments, Numbers) {
  for (const int number : {INT_MIN, -1, 0, 256, 418, 419, INT_MAX}) {
    for (const auto& [what, call] : kNumberUses) {
      SCOPED_TRACE(std::string(what) + ", " + std::to_string(number));
      ExpectPartToSurvive([&](CKvWCATPart& part) { call(part, number); });
    }
    SCOPED_TRACE("first body, " + std::to_string(number));
    // No calls are made here. The number is the type of the body the part begins with, which is
    // given at creation and so is out of reach of the table.
    ExpectPartToSurvive([](CKvWCATPart&) {}, number);
  }
}

TEST_P(HostileArguments, MissingObjects) {
  // Some of these calls must return an exact code, while the annotations need only return
  // something negative. The part must still close to a sound file after all the refusals.
  ExpectPartToSurvive([](CKvWCATPart& part) {
    EXPECT_EQ(part.CreateBody(nullptr, 0), -6004);
    EXPECT_EQ(part.CreateNamedView(nullptr), -1);
    EXPECT_EQ(part.SetDefaultCameraView(nullptr), -1);
    EXPECT_EQ(part.CreateCapture(nullptr), -1);
    EXPECT_EQ(part.AddMaterialToLinkedFile(nullptr, true), -1);
    EXPECT_LT(part.SetAnnotationDatumTarget(nullptr), 0);
    EXPECT_LT(part.SetAnnotationDatumElement(nullptr), 0);
    EXPECT_LT(part.SetAnnotationRoughness(nullptr), 0);
    EXPECT_LT(part.SetAnnotationGeometricalTolerance(nullptr), 0);
    EXPECT_LT(part.SetAnnotationNoteObjectAttribute(nullptr), 0);
    EXPECT_LT(part.SetAnnotationFlagNote(nullptr), 0);
    EXPECT_LT(part.SetAnnotationText(nullptr), 0);
    OnLine(part, nullptr, [](CKvWLine3D& line) { EXPECT_EQ(line.SetMaterial(nullptr), -1); });
  });
}

// Every test runs once for each of these releases, since the form of the streams depends on the
// release.
INSTANTIATE_TEST_SUITE_P(Releases, HostileArguments, ::testing::Values(kR10, kR16, kR17, kR21, kR32),
                         ::testing::PrintToStringParamName());

}  // namespace
}  // namespace norvlumo::testing
