// Products: a row of parts and trees, and one of two such rows.
#include "host.h"

namespace {

constexpr int kFirstReleaseWithAnnotations = 19;

// Three axes and the origin, a row each.
KvWTransform Shifted(double x, double y) { return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, 0, 1}}; }

// The id it gives is what the calls for name, colour, material and scene take. A failure throws,
// so those calls do not get a negative id.
int AddComponent(const std::string& path, const KvWTransform& placement) {
  return Check(Module().AddExistingComponent(path.c_str(), &placement, 0), "adding " + path);
}

// The component pulled away from the others.
void AddScene(int component) {
  KvWScene scene;
  scene.name = norvlumo::CopyText("Exploded");
  // Image and component list are bare arrays, so each size must match its allocation: 4 bytes here
  // and 1 component below.
  scene.imageSize = 4;
  scene.imageBytes = new unsigned char[4]{0xFF, 0xD8, 0xFF, 0xD9};
  scene.camera = new KvWCamera{
      .focus = 500, .param = 15, .origin = {500, 0, 0}, .sight = {-1, 0, 0}, .zenith = {0, 0, 1}};
  scene.componentCount = 1;
  scene.components = new KvWSceneComp[1];
  scene.components[0].componentId = component;
  scene.components[0].targetComponent = true;
  // AddRows places this component at y = 300; the scene gives it 900 along y instead, with x and z
  // left at 0.
  scene.components[0].transformation = new KvWTransform(Shifted(0, 900));
  Check(Module().CreateScene(&scene), "making the scene");
}

// What a system for product data knows of it.
void AddOrders(int component) {
  // The attribute points to the list, and the list to this array. All three are locals here, so
  // they stay valid until the call returns.
  const int orders[] = {1042, 1057};
  const NORVLUMOExtension::SPECAttributeList<int> list{2, orders};
  NORVLUMOExtension::SPECAttributeType attribute;
  attribute.name = "_VKL_PDM_Orders";
  attribute.type = 10;
  attribute.integers = &list;
  Check(NORVLUMOExtension::AddInstanceSpecAttribute(component, &attribute), "telling its orders");
}

// The row's document must be complete on disk, as it is placed twice. The first copy stays plain;
// name, orders, moved and coloured parts and the scene all go to the second one, through its id.
void AddRows(const std::string& row, int release) {
  AddComponent(row, Shifted(0, 0));
  const int back = AddComponent(row, Shifted(0, 300));
  Check(Module().SetComponentInstanceName(back, "Back row"), "naming the row");
  AddOrders(back);
  const KvWTransform aside = Shifted(900, 0);
  Check(Module().SetSubCompTransformationMatrix(back, 2, &aside), "moving a part");
  Check(Module().SetSubCompColor(back, 1, {0, 160, 0}), "colouring a part");
  AddScene(back);
  KvWSectionPlane plane;
  plane.height = plane.width = 1000;
  Check(Module().CreateSection(&plane), "making the section");
  // The same function that annotates the whole part; here the product is the work document.
  if (release >= kFirstReleaseWithAnnotations) AddAnnotations();
}

}  // namespace

// Writes two products in turn, each announced before it is created. The second places the file of
// the first, so the first must be closed before the second is filled.
void WriteProducts(const std::string& stem, int release, const std::string& part) {
  Check(Module().InitializeCATProduct(V5R(release)), "announcing a product");
  WriteWorkDocument(stem + "Row.CATProduct", "three parts, one of them red and one of copper, and two trees",
                    [&] {
                      AddComponent(part, Shifted(0, 0));
                      Check(Module().SetComponentColor(AddComponent(part, Shifted(300, 0)), {255, 0, 0}),
                            "colouring a part");
                      // Lives until the filling ends, so its address is good for the call that
                      // takes it.
                      KvWMaterial copper = Copper(release);
                      Check(Module().SetComponentMaterial(AddComponent(part, Shifted(600, 0)), &copper),
                            "giving a part copper");
                      // Carries on the spacing of 300: parts at x = 0, 300 and 600, trees at 900
                      // and 1200.
                      for (const double x : {900, 1200}) AddComponent(stem + "Tree.cgr", Shifted(x, 0));
                    });

  Check(Module().InitializeCATProduct(V5R(release)), "announcing a product");
  // Stands between announcing and creating, and just for this product, since AddRows makes a scene
  // and the first product has none.
  Check(Module().ProcessScenes(), "asking for scenes");
  WriteWorkDocument(stem + "Rows.CATProduct", "two rows with a part moved and one green, a scene, a section",
                    [&] { AddRows(stem + "Row.CATProduct", release); });
}
