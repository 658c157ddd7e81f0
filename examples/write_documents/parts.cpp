// Parts of points and lines, with what describes a part as a whole.
#include <memory>
#include <utility>

#include "host.h"

namespace {

// A kind of body to write as an empty part: the value for bodyType, the word that goes into the
// file name and the report, and the release from which WriteWireParts writes it.
struct BodyKind {
  int type;
  const char* name;
  int firstRelease;
};
// Release 13 takes the first two rows, release 14 and later take all four.
constexpr BodyKind kBodyKinds[] = {{2, "PartBody", kFirstRelease},
                                   {kGeometricalSet, "GeometricalSet", kFirstRelease},
                                   {1, "HybridBody", 14},
                                   {3, "OrderedGeometricalSet", 14}};

// A pyramid: the corners of its base, and its tip.
constexpr KvWVector kBase[] = {{-50, -50, 0}, {50, -50, 0}, {50, 50, 0}, {-50, 50, 0}};
// Above the centre of the base, which is the origin, so a vertical line through the tip is the
// pyramid's axis.
constexpr KvWVector kTip{0, 0, 80};

// Creates a part, lets `fill` work on it, and closes it to its file. What the part holds is what `fill` says.
void WritePart(const std::string& path, int release, int bodyType, auto fill, bool journal = false) {
  KvWPartOpt options;
  // The options hold a pointer into the path, so the string must live until the part is created.
  options.filePath = path.c_str();
  options.release = V5R(release);
  options.bodyProperties = new KvWBodyProp;
  options.bodyProperties->bodyType = bodyType;
  options.journal = journal;  // every call, in an XML file beside the part

  CKvWCATPart* part = nullptr;
  Check(Module().CreateV5CATPart(&options, part), "creating " + path);
  // The filling must come between creating and closing. Its text is kept and reported after the
  // part has closed without failure.
  const std::string content = fill(*part);
  Check(Module().CloseV5CATPart(part), "closing " + path);
  Report(path, content);
}

// A handle for one entity in one of the part's bodies. The entity stays when its handle goes.
template <typename Handle>
auto NewHandle(CKvWCATPart& part, int kind, int body) {
  // The kind must be the one that belongs to the type Handle, because the cast below is not
  // checked at run time. NewPoint and NewLine keep the two together.
  CKvWEntity* handle = nullptr;
  Check(part.CreateKvWEntity(kind, handle, body), "asking for a handle");
  // A handle goes back through the part that made it, not through delete. The deleter holds a
  // reference to that part, so handles must end before WritePart closes it; those in AddPyramid
  // are locals and do.
  const auto remove = [&part](CKvWEntity* entity) { part.RemoveEntity(entity); };
  return std::unique_ptr<Handle, decltype(remove)>(static_cast<Handle*>(handle), remove);
}
enum HandleKind { kPointHandle = 0, kLineHandle = 1 };
auto NewPoint(CKvWCATPart& part, int body) { return NewHandle<CKvWPoint3D>(part, kPointHandle, body); }
auto NewLine(CKvWCATPart& part, int body) { return NewHandle<CKvWLine3D>(part, kLineHandle, body); }

// The same three numbers serve for any magnitude, so the type alone tells a length from a mass.
KvWParameter Measure(const char* name, int magnitude) {
  KvWParameter measure;
  measure.name = norvlumo::CopyText(name);
  measure.type = magnitude;
  // Must equal the length of the array in the next line, since a bare pointer does not carry it.
  measure.values.valueCount = 3;
  measure.values.realValues = new double[]{60.0, 80.0, 100.0};
  measure.currentValue = 2;
  return measure;
}
KvWParameter Length(const char* name) { return Measure(name, KvW_LENGTH); }

// Layers, selection set and body come first, because the points and lines below refer to them by
// number. Each entity is created through its handle before its properties are set.
void AddPyramid(CKvWCATPart& part) {
  constexpr int kEdgeLayer = 7, kAxisLayer = 8;
  // The filter takes the same two layers, so the array serves both calls; the count 2 in them must
  // follow its length.
  const int layers[] = {kEdgeLayer, kAxisLayer};
  const char* const layerNames[] = {"Edges", "Axes"};
  Check(part.CreateLayers(2, layers, layerNames), "creating layers");
  Check(part.CreateFilter(2, layers, "Edges and axes", KvW_SHOW), "creating a filter");
  const int corners = Check(part.CreateSelectionSet("Corners"), "creating a selection set");

  KvWBodyProp set;
  set.bodyType = kGeometricalSet;
  set.name = norvlumo::CopyText("Pyramid");
  set.color = {255, 128, 0};
  // The id of this body goes to all points and lines below, which places the whole pyramid in one
  // set.
  const int body = Check(part.CreateBody(&set, 0), "creating a body");
  Check(part.PublishBody(body, "Outline"), "publishing a body");
  Check(part.SetBodyLevelParameter(Length("Width"), body), "creating a parameter of a body");

  // Each round makes one corner, the edge to the next corner and the edge to the tip. Four rounds
  // give 4 points and 8 lines; the tip and the axis below bring them to the 5 and 9 that Fill
  // reports.
  for (std::size_t i = 0; i < std::size(kBase); ++i) {
    const auto corner = NewPoint(part, body);
    Check(corner->CreateEntity(kBase[i], "Corner"), "creating a point");
    Check(corner->AddToSelectionSet(corners), "selecting a point");
    // The remainder closes the base: for i = 3 the next corner is (3 + 1) % 4 = 0.
    for (const KvWVector& end : {kBase[(i + 1) % std::size(kBase)], kTip}) {
      const auto edge = NewLine(part, body);
      Check(edge->CreateEntity(kBase[i], end, nullptr), "creating a line");
      Check(edge->SetCurveLineThickness(3), "setting a thickness");
      Check(edge->SetLayer(kEdgeLayer, nullptr), "setting a layer");
    }
  }

  const auto tip = NewPoint(part, body);
  Check(tip->CreateEntity(kTip, "Tip"), "creating a point");
  Check(tip->SetColor({255, 0, 0}), "setting a colour");
  Check(tip->SetPublication("Tip"), "publishing a point");
  Check(tip->SetParameter(Length("Height")), "creating a parameter of a point");

  const auto axis = NewLine(part, body);
  // This overload takes a point and a direction, where the edges above took two end points: {0, 0,
  // 1} points straight up from the tip.
  Check(axis->CreateEntity(kTip, {0, 0, 1}, KvW_INFINITELINE_BOTHDIRECTION, "Axis"), "creating an axis");
  Check(axis->SetCurveLineType(4), "setting a line type");
  Check(axis->SetLayer(kAxisLayer, nullptr), "setting a layer");
  Check(axis->SetVisibility(KvW_HIDE), "hiding a line");
}

// The smallest JPEG image: all its tables hold one value.
std::string GreyPixel() {
  using namespace std::string_literals;
  // The suffix s keeps the zero bytes: as a plain literal, the text would end at the first of them
  // when made into a string. Each literal on its own side of a + needs the suffix.
  return "\xFF\xD8"s  //
         "\xFF\xDB\0\x43\0"s +
         std::string(64, '\1') +                                  // quantisation
         "\xFF\xC0\0\x11\x08\0\1\0\1\3\1\x11\0\2\x11\0\3\x11\0"s  // three components, 1 x 1
         "\xFF\xC4\0\x14\0\1\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0"s    // code 0: no difference
         "\xFF\xC4\0\x14\x10\1\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0"s  // code 0: end of the block
         "\xFF\xDA\0\x0C\3\1\0\2\0\3\0\0\x3F\0\3\xFF\xD9"s;
}

// Adds what belongs to the part and not to a body. Its one parameter joins Width and Height from
// AddPyramid to make the three that Fill reports.
void Describe(CKvWCATPart& part) {
  KvWParameter clearance = Length("Clearance");
  Check(part.SetParameterDetails({&clearance, 1}), "creating a parameter");

  KvWFileProperties properties;
  properties.partNumber = norvlumo::CopyText("B-1042");
  properties.revision = norvlumo::CopyText("C");
  properties.source = KvW_MADE;
  // Count and array go together: a second property needs both raised.
  properties.addedPropertyCount = 1;
  properties.addedProperties = new KvWAddedProperty[1];
  properties.addedProperties[0].name = norvlumo::CopyText("Batch");
  properties.addedProperties[0].value.integerValue = 7;
  Check(part.SetFileProperties(properties), "setting the file's properties");
  const std::string preview = GreyPixel();
  // The size is passed along because the image holds zero bytes, so its end cannot be found from
  // the data.
  Check(part.SetPreview(preview.data(), int(preview.size())), "setting the preview");

  KvWPartNamedView view;
  view.name = norvlumo::CopyText("From the left");
  // The eye stands at x = -500 and looks along +x, towards the pyramid around the origin. Sight
  // and zenith are unit vectors at right angles, with z upwards.
  view.camera = {.focus = 300.0,
                 .param = 0.01,
                 .type = KvW_PARALLEL,
                 .origin = {-500.0, 0.0, 0.0},
                 .sight = {1.0, 0.0, 0.0},
                 .zenith = {0.0, 0.0, 1.0}};
  Check(part.CreateNamedView(&view), "creating a view");
  // The same camera serves again, so the named view and the default one are the 2 cameras of the
  // report.
  Check(part.SetDefaultCameraView(&view.camera), "setting the default camera");
}

// The set holds nothing else.
std::string AddMeasures(CKvWCATPart& part) {
  KvWBodyProp set;
  set.bodyType = kGeometricalSet;
  set.name = norvlumo::CopyText("Measures");
  const int body = Check(part.CreateBody(&set, 0), "creating a body");
  // One parameter is made for each row, and the 5 in the returned text must follow the number of
  // rows.
  const std::pair<const char*, int> measures[] = {{"Weight", KvW_MASS},
                                                  {"Slope", KvW_ANGLE},
                                                  {"Delay", KvW_TIME},
                                                  {"Speed", KvW_VELOCITY},
                                                  {"Load", KvW_FORCE}};
  for (const auto& [name, magnitude] : measures)
    Check(part.SetBodyLevelParameter(Measure(name, magnitude), body), "creating a parameter");
  return "parameters of 5 magnitudes";
}

std::string Fill(CKvWCATPart& part) {
  // The text below is fixed, not counted, so a change in AddPyramid or Describe must be carried
  // over to it.
  AddPyramid(part);
  Describe(part);
  return "5 points, 9 lines, 2 layers, a filter, a selection set, 2 publications, 3 parameters, properties, "
         "a preview and 2 cameras";
}

}  // namespace

void WriteWireParts(const std::string& stem, int release) {
  for (const BodyKind& body : kBodyKinds) {
    // A kind that is too new for the release is passed over without a file or a report.
    if (release < body.firstRelease) continue;
    // The function ignores its part and just gives the text, so nothing is added beyond the body
    // named in the options.
    WritePart(stem + body.name + ".CATPart", release, body.type,
              [&](CKvWCATPart&) { return std::string("an empty ") + body.name; });
  }
  WritePart(stem + "Filled.CATPart", release, kGeometricalSet, Fill);
  WritePart(stem + "Measures.CATPart", release, kGeometricalSet, AddMeasures);
}

void WriteJournalledPart(const std::string& path) {
  // The same content as in the filled part, with a longer report. The last argument of WritePart
  // turns the journal on, which is off for the other parts.
  const auto fill = [](CKvWCATPart& part) {
    return Fill(part) + "; its calls stand in an XML file beside it";
  };
  WritePart(path, kLatestRelease, kGeometricalSet, fill, true);
}
