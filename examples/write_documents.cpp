// An example host: writes documents for every release into a folder and says what each holds.
#include <norvlumo/norvlumo.h>

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

namespace {

// Writes, for every release index, one empty part per kind of body that the release knows and one
// filled part, and finally a filled part with a journal. WritePart is the common path: it creates
// the part, hands it to a callable, closes it, and prints the size of the file with the text that
// the callable returned. Fill is the callable for the filled parts, and a small lambda serves the
// empty ones. Check throws on a negative result, so the first failure leaves both loops and main
// reports it.
void Check(int result, const std::string& what) {
  if (result < 0) throw std::runtime_error(what + " gives " + std::to_string(result));
}

// The type goes into the body properties, the name into the file name and the printed line, and
// firstRelease is an index, not a release number: 4 means release 14.
struct BodyKind {
  int type;
  const char* name;
  int firstRelease;
};
constexpr BodyKind kBodyKinds[] = {
    {2, "PartBody", 0}, {0, "GeometricalSet", 0}, {1, "HybridBody", 4}, {3, "OrderedGeometricalSet", 4}};

// Release index 0 is V5 release 10.
constexpr int kReleases = 23;

// The smallest JPEG image: all its tables hold one value.
std::string GreyPixel() {
  using namespace std::string_literals;
  // The s suffix keeps the zero bytes inside the literals; as plain char pointers they would end
  // at the first one.
  return "\xFF\xD8"s  //
         "\xFF\xDB\0\x43\0"s +
         std::string(64, '\1') +                                  // quantisation
         "\xFF\xC0\0\x0B\x08\0\1\0\1\1\1\x11\0"s                  // one component, 1 x 1
         "\xFF\xC4\0\x14\0\1\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0"s    // code 0: no difference
         "\xFF\xC4\0\x14\x10\1\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0"s  // code 0: end of the block
         "\xFF\xDA\0\x08\1\1\0\0\x3F\0\x3F\xFF\xD9"s;
}

// Creates a part, lets `fill` work on it, and closes it to its file. What the part holds is what `fill` says.
void WritePart(CCatV5Module& module, const std::filesystem::path& path, int release, int bodyType, auto fill,
               bool journal = false) {
  const std::string file = path.string();
  KvWPartOpt options;
  // The option points into the string file, which therefore has to live until the part is created.
  options.filePath = file.c_str();
  options.release = KvWV5Rx(release);
  options.bodyProperties = new KvWBodyProp;
  options.bodyProperties->bodyType = bodyType;
  options.journal = journal;  // every call, in an XML file beside the part

  CKvWCATPart* part = nullptr;
  Check(module.CreateV5CATPart(&options, part), "creating " + file);
  // The callable has to run between creating and closing, while the pointer refers to an open
  // part.
  const std::string content = fill(*part);
  Check(module.CloseV5CATPart(part), "closing " + file);
  // The size is read after closing, when the part has been written to its path. file_size throws
  // if the file is absent, and main catches that too. The cast fits the argument to %ju.
  std::printf("%s: %ju bytes, %s\n", file.c_str(), std::uintmax_t(std::filesystem::file_size(path)),
              content.c_str());
}

std::string Fill(CKvWCATPart& part) {
  const int layers[] = {7, 8};
  const char* const layerNames[] = {"Faces", "Sketches"};
  Check(part.CreateLayers(2, layers, layerNames), "creating layers");
  Check(part.CreateFilter(2, layers, "Faces and sketches", KvW_SHOW), "creating a filter");

  KvWBodyProp set;
  set.bodyType = 0;
  set.name = norvlumo::CopyText("Construction");
  set.color = {255, 128, 0};
  // Layer 8, named "Sketches" above.
  set.layer = layers[1];
  // The number is kept, since publishing the body and giving it a parameter both need it; Check
  // here returns nothing and can't pass it on.
  const int body = part.CreateBody(&set, 0);
  Check(body, "creating a body");
  Check(part.PublishBody(body, "Construction geometry"), "publishing a body");
  Check(part.CreateSelectionSet("Functional faces"), "creating a selection set");

  KvWParameter length;
  length.name = norvlumo::CopyText("Length");
  length.type = 1;
  // The count has to match the array of three values below.
  length.values.valueCount = 3;
  length.values.realValues = new double[]{10.0, 12.5, 16.0};
  length.currentValue = 2;
  // One parameter is passed as a pointer with a count of 1; the same description then serves for
  // the body.
  Check(part.SetParameterDetails({&length, 1}), "creating a parameter");
  Check(part.SetBodyLevelParameter(length, body), "creating a parameter of a body");

  KvWFileProperties properties;
  properties.partNumber = norvlumo::CopyText("B-1042");
  properties.revision = norvlumo::CopyText("C");
  properties.source = KvW_MADE;
  Check(part.SetFileProperties(properties), "setting the file's properties");
  const std::string preview = GreyPixel();
  // The length is passed along because the image holds zero bytes.
  Check(part.SetPreview(preview.data(), int(preview.size())), "setting the preview");

  KvWPartNamedView view;
  view.name = norvlumo::CopyText("From the left");
  view.camera = {.focus = 300.0,
                 .param = 0.01,
                 .type = KvW_PARALLEL,
                 .origin = {-500.0, 0.0, 0.0},
                 .sight = {1.0, 0.0, 0.0},
                 .zenith = {0.0, 0.0, 1.0}};
  Check(part.CreateNamedView(&view), "creating a view");
  // The default camera repeats that of the named view: from x = -500 it looks along +x, with z up.
  Check(part.SetDefaultCameraView(&view.camera), "setting the default camera");
  // This text is written by hand, so it has to change with the calls above.
  return "2 layers, a filter, a published set, a selection set, parameters, a preview and 2 cameras";
}

}  // namespace

int main(int argumentCount, char** arguments) {
  if (argumentCount != 2) {
    std::fprintf(stderr, "usage: %s FOLDER\n", arguments[0]);
    return EXIT_FAILURE;
  }
  try {
    Check(CCatiaV5Session::InitializeV5Session(), "starting the session");
    CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
    const std::filesystem::path folder = arguments[1];
    // Indexes 0 to 3 give three files each and 4 to 22 five each, 12 + 95; with the journalled
    // part that makes 108.
    for (int release = 0; release < kReleases; ++release) {
      const std::string name = "R" + std::to_string(release + 10) + "_";
      for (const BodyKind& body : kBodyKinds) {
        if (release < body.firstRelease) continue;
        // The lambda refers to the loop's body, which is sound because WritePart calls it before
        // returning.
        WritePart(module, folder / (name + body.name + ".CATPart"), release, body.type,
                  [&](CKvWCATPart&) { return std::string("an empty ") + body.name; });
      }
      WritePart(module, folder / (name + "Filled.CATPart"), release, 0, Fill);
    }
    WritePart(
        module, folder / "Journalled.CATPart", kReleases - 1, 0,
        [](CKvWCATPart& part) { return Fill(part) + "; its calls stand in Journalled.xml"; }, true);
    Check(CCatiaV5Session::TerminateV5Session(), "ending the session");
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
  }
  return EXIT_SUCCESS;
}
