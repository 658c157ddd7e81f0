// An example host: assembles products of every release from the parts that write_documents has left in a
// folder.
#include <norvlumo/norvlumo.h>

#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>

namespace {

int Check(int result, const std::string& what) {
  if (result < 0) throw std::runtime_error(what + " gives " + std::to_string(result));
  return result;
}

// Three axes and the origin, a row each.
KvWTransform Shifted(double x, double y) { return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, 0, 1}}; }

int Add(CKvWCATProduct& product, const std::string& path, const KvWTransform& placement) {
  return Check(product.AddExistingComponent(path.c_str(), &placement, 0), "adding " + path);
}

void WriteProduct(const std::string& path, int release, const char* content, auto fill) {
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  KvWProdOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(release);
  options.scenes = true;
  CKvWCATProduct* product = nullptr;
  Check(module.CreateV5CATProduct(&options, product), "creating " + path);
  fill(*product);
  Check(module.CloseV5CATProduct(product), "closing " + path);
  std::printf("%s: %s\n", path.c_str(), content);
}

// The component pulled away from the others.
void AddScene(CKvWCATProduct& product, int component) {
  KvWScene scene;
  scene.name = norvlumo::CopyText("Exploded");
  scene.imageSize = 4;
  scene.imageBytes = new unsigned char[4]{0xFF, 0xD8, 0xFF, 0xD9};
  scene.camera = new KvWCamera{
      .focus = 500, .param = 15, .origin = {500, 0, 0}, .sight = {-1, 0, 0}, .zenith = {0, 0, 1}};
  scene.componentCount = 1;
  scene.components = new KvWSceneComp[1];
  scene.components[0].componentId = component;
  scene.components[0].targetComponent = true;
  scene.components[0].transformation = new KvWTransform(Shifted(0, 900));
  Check(product.CreateScene(&scene), "making the scene");
}

void WriteProducts(const std::string& folder, int release) {
  const std::string name = folder + "/R" + std::to_string(10 + release) + "_";
  WriteProduct(name + "Row.CATProduct", release, "two parts, one of them red", [&](CKvWCATProduct& row) {
    Add(row, name + "Filled.CATPart", Shifted(0, 0));
    const int second = Add(row, name + "Filled.CATPart", Shifted(200, 0));
    Check(row.SetComponentColor(second, {255, 0, 0}), "colouring the part");
  });
  WriteProduct(name + "Rows.CATProduct", release, "two rows with a part moved, a scene, a section",
               [&](CKvWCATProduct& rows) {
                 Add(rows, name + "Row.CATProduct", Shifted(0, 0));
                 const int back = Add(rows, name + "Row.CATProduct", Shifted(0, 300));
                 Check(rows.SetComponentInstanceName(back, "Back row"), "naming the row");
                 const KvWTransform aside = Shifted(400, 0);
                 Check(rows.SetSubCompTransformationMatrix(back, 2, &aside), "moving the part");
                 AddScene(rows, back);
                 KvWSectionPlane plane;
                 plane.height = plane.width = 1000;
                 Check(rows.CreateSection(&plane), "making the section");
               });
}

}  // namespace

int main(int argumentCount, char** arguments) {
  if (argumentCount != 2) {
    std::fprintf(stderr, "usage: %s FOLDER\n", arguments[0]);
    return EXIT_FAILURE;
  }
  try {
    Check(CCatiaV5Session::InitializeV5Session(), "starting the session");
    for (int release = 0; release <= 22; ++release) WriteProducts(arguments[1], release);
    Check(CCatiaV5Session::TerminateV5Session(), "ending the session");
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
  }
  return EXIT_SUCCESS;
}
