/*
 * Writes a small CATPart through the library's own writing interface, with something of each kind
 * for a reader to find. WriteFilledPart starts a session, sets up the part and its file, then lets
 * AddGeometry and Describe fill it before it closes the file. The order of calls matters: AddSet
 * changes the current body, and setters follow the entity they are meant for. Results pass through
 * Check, so the first refusal ends the work with an exception.
 */
#include "tests/reader/damaged/filled_part.h"

#include <source_location>
#include <stdexcept>

#include "norvlumo/norvlumo.h"
#include "tests/support/running_session.h"

namespace norvlumo::testing {
namespace {

// Results from 0 up may be handles that the caller needs, so they pass through. The default
// argument is evaluated at the call, so the message gives the line of the call that failed.
int Check(int result, std::source_location place = std::source_location::current()) {
  if (result >= 0) return result;
  throw std::runtime_error(std::to_string(result) + " in line " + std::to_string(place.line()));
}

enum ParameterType { kInteger, kReal, kBoolean, kString };

// Fills only the array that goes with the type, with two values to match valueCount; kBoolean sets
// none of the three.
KvWParameter Parameter(const char* name, ParameterType type) {
  KvWParameter parameter;
  parameter.name = CopyText(name);
  parameter.type = type;
  parameter.currentValue = 2;
  parameter.values.valueCount = 2;
  if (type == kInteger) parameter.values.integerValues = new int[]{3, 70000};
  if (type == kReal) parameter.values.realValues = new double[]{1.0, 12.5};
  if (type == kString) parameter.values.textValues = new char* [] { CopyText("steel"), CopyText("brass") };
  return parameter;
}

// The new body is made current, and its number is returned so that another set can name it as
// parent, as Axes does with Construction.
int AddSet(CCatV5Module& module, const char* name, int parent) {
  KvWBodyProp set;
  set.bodyType = 0;
  set.name = CopyText(name);
  set.color = {255, 128, 0};
  set.layer = 8;
  const int body = Check(module.CreateCurrentBody(&set, parent));
  Check(module.SetCurrentBody(body));
  return body;
}

void AddGeometry(CCatV5Module& module) {
  const int selection = Check(module.CreateSelectionSet("Marks"));
  const int outer = AddSet(module, "Construction", 0);
  CKvWPoint3D point;
  Check(point.CreateEntity({1, 2, 3}, "Corner"));
  Check(point.SetColor({255, 0, 0}));
  Check(point.SetLayer(7, "Faces"));
  Check(point.SetPublication("The corner"));
  Check(point.AddToSelectionSet(selection));
  Check(point.SetParameter(Parameter("Weight", kReal)));
  Check(point.CreateEntity({0, -1, 1}, nullptr));
  Check(point.SetVisibility(KvW_HIDE));
  Check(module.PublishBody(outer, "Construction geometry"));

  AddSet(module, "Axes", outer);
  CKvWLine3D line;
  Check(line.CreateEntity({0, 0, 1}, {3, 4, 1}, "Edge"));
  Check(line.SetColor({0, 0, 255}));
  Check(line.SetCurveLineType(3));
  Check(line.SetCurveLineThickness(4));
  Check(line.AddToSelectionSet(selection));
  Check(line.SetPublication("The edge"));
  Check(line.SetParameter(Parameter("Holes", kInteger)));
  Check(line.SetParameter(Parameter("Drilled", kBoolean)));
  Check(line.SetParameter(Parameter("Material", kString)));
  Check(line.CreateEntity({0, 0, 0}, {0, 0, 1}, KvW_INFINITELINE_BOTHDIRECTION, "Axis"));
}

void Describe(CCatV5Module& module) {
  KvWFileProperties properties;
  properties.partNumber = CopyText("B-1042");
  properties.revision = CopyText("C");
  properties.addedPropertyCount = 1;
  properties.addedProperties = new KvWAddedProperty[1];
  properties.addedProperties[0].name = CopyText("Batch");
  Check(module.SetFileProperties(properties));
  // The length is passed separately, and the tests of damaged parts expect these 4 bytes back as
  // previewBytes.
  Check(module.SetPreview("\xFF\xD8\xFF\xD9", 4));

  KvWPartNamedView view;
  view.name = CopyText("From the left");
  // The camera stands at x = -500 and looks along +x with z upwards; sight and zenith are unit
  // vectors at right angles.
  view.camera = {.focus = 300.0,
                 .param = 0.01,
                 .type = KvW_PARALLEL,
                 .origin = {-500.0, 0.0, 0.0},
                 .sight = {1.0, 0.0, 0.0},
                 .zenith = {0.0, 0.0, 1.0}};
  Check(module.CreateNamedView(&view));
}

}  // namespace

void WriteFilledPart(const std::string& path, int release) {
  const RunningSession session;
  CCatV5Module& module = session.Module();
  KvWBodyProp mainBody;
  mainBody.bodyType = 2;
  Check(module.InitializeCATPart(&mainBody, KvWV5Rx(release), false));
  const int document = Check(module.CreateV5File(path.c_str(), false));

  // Corner is put on layer 7 and both body sets on layer 8, so the filter covers layers that are
  // in use.
  const int layers[] = {7, 8};
  const char* const layerNames[] = {"Faces", "Sketches"};
  Check(module.CreateLayers(2, layers, layerNames));
  Check(module.CreateFilter(2, layers, "Faces and sketches", KvW_SHOW));
  AddGeometry(module);
  Describe(module);
  Check(module.CloseV5File(document));
}

}  // namespace norvlumo::testing
