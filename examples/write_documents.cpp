// An example host: writes documents for every release into a folder and says what each holds.
#include <norvlumo/norvlumo.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

namespace {

void Check(int result, const std::string& what) {
  if (result < 0) throw std::runtime_error(what + " gives " + std::to_string(result));
}

struct BodyKind {
  int type;
  const char* name;
  int firstRelease;
};
constexpr BodyKind kBodyKinds[] = {
    {2, "PartBody", 0}, {0, "GeometricalSet", 0}, {1, "HybridBody", 4}, {3, "OrderedGeometricalSet", 4}};

// Release index 0 is V5 release 10.
constexpr int kReleases = 23;

void WriteEmptyPart(CCatV5Module& module, const std::filesystem::path& folder, int release,
                    const BodyKind& body) {
  const std::string path =
      (folder / ("Empty_R" + std::to_string(release + 10) + "_" + body.name + ".CATPart")).string();
  KvWPartOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(release);
  options.bodyProperties = new KvWBodyProp;
  options.bodyProperties->bodyType = body.type;

  CKvWCATPart* part = nullptr;
  Check(module.CreateV5CATPart(&options, part), "creating " + path);
  Check(module.CloseV5CATPart(part), "closing " + path);
  std::printf("%s: %ju bytes, an empty %s\n", path.c_str(), std::uintmax_t(std::filesystem::file_size(path)),
              body.name);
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
    for (int release = 0; release < kReleases; ++release) {
      for (const BodyKind& body : kBodyKinds) {
        if (release >= body.firstRelease) WriteEmptyPart(module, arguments[1], release, body);
      }
    }
    Check(CCatiaV5Session::TerminateV5Session(), "ending the session");
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
  }
  return EXIT_SUCCESS;
}
