// The frames of a product's optional containers. Each stands behind the container's data.
#pragma once

#include <cstdint>

#include "norvlumo/containers/container_object.h"
#include "norvlumo/containers/project_marks.h"
#include "norvlumo/containers/stream_numbers.h"
#include "norvlumo/records/container_classes.h"

class CCatiaV5File;

namespace norvlumo {

// The counterpart of PartContainer for products, with the row held by the object instead of a
// template argument. A derived class only passes its row to the constructor; Write is the same for
// all of them.
class ProductContainer : public CContainerObject {
public:
  // Does nothing for other documents than products.
  int Write(CCatiaV5File& product);

protected:
  // What is fixed for a kind of container. Identity, number and release are left to Write, which
  // takes them from the product.
  struct Frame {
    ContainerKind kind;
    // Only a reference, so the class has to outlive the container.
    const ContainerClass& container;
    // Names the member to read. The number itself depends on the product's content and release and
    // is looked up at each Write.
    std::uint32_t ProductStreamNumbers::*number;
    // Null for a container without property sets, as for the scenes below V5R13; Write then leaves
    // those of the frame empty.
    const ProjectFlags* propertySets;
  };
  explicit ProductContainer(const Frame& frame) : frame_(frame) {}

private:
  // A copy, because the derived classes pass a temporary that is gone after construction.
  Frame frame_;
};

}  // namespace norvlumo

// Named views.
class CProductCameraCont : public norvlumo::ProductContainer {
public:
  // Known from the class alone, without an object. The constructor passes the same constant, so
  // that the kind under which Write hands the container over cannot differ from it.
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kCameraContainer;
  CProductCameraCont()
      : ProductContainer({kKind, norvlumo::product_containers::kNamedViews,
                          &norvlumo::ProductStreamNumbers::namedViews, &norvlumo::property_sets::kCameras}) {}
};

// Materials of a product, with the same property sets as the materials row of a part.
class CMaterialCont : public norvlumo::ProductContainer {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kMaterialContainer;
  CMaterialCont()
      : ProductContainer({kKind, norvlumo::product_containers::kMaterials,
                          &norvlumo::ProductStreamNumbers::materials, &norvlumo::property_sets::kMaterials}) {
  }
};

// Sections, with a number and property sets of their own.
class CProductSectionCont : public norvlumo::ProductContainer {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kSectionContainer;
  CProductSectionCont()
      : ProductContainer({kKind, norvlumo::product_containers::kSections,
                          &norvlumo::ProductStreamNumbers::sections, &norvlumo::property_sets::kSections}) {}
};

// The document default camera, which scenes need, too.
class CProductCamStUp : public norvlumo::ProductContainer {
public:
  // Shares the property sets of the named views but has its own kind, class and number, so a
  // product can hold both.
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kCameraStartupContainer;
  CProductCamStUp()
      : ProductContainer({kKind, norvlumo::product_containers::kDefaultView,
                          &norvlumo::ProductStreamNumbers::defaultView, &norvlumo::property_sets::kCameras}) {
  }
};

// Scenes below V5R13, and their components.
class CProductWorkScene : public norvlumo::ProductContainer {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kWorkSceneContainer;
  CProductWorkScene()
      : ProductContainer({kKind, norvlumo::product_containers::kScenes,
                          &norvlumo::ProductStreamNumbers::scenes, nullptr}) {}
};
class CProductWorkSceneProd : public norvlumo::ProductContainer {
public:
  // The components use the property sets of the product structure, where the scenes themselves
  // have none.
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kWorkSceneProdContainer;
  CProductWorkSceneProd()
      : ProductContainer({kKind, norvlumo::product_containers::kSceneComponents,
                          &norvlumo::ProductStreamNumbers::sceneComponents,
                          &norvlumo::property_sets::kProductStructure}) {}
};

// Scenes from V5R13 on.
class CProductNewScene : public norvlumo::ProductContainer {
public:
  // Reads the same number member as CProductWorkScene, so the two stand for one place in the
  // numbering and a product should hold only one of them. Kind and class differ, and the newer
  // scenes do have property sets.
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kNewSceneContainer;
  CProductNewScene()
      : ProductContainer({kKind, norvlumo::product_containers::kNewScenes,
                          &norvlumo::ProductStreamNumbers::scenes, &norvlumo::property_sets::kNewScenes}) {}
};

// The tolerancing surfaces of 3D annotations.
class CTTRSCont : public norvlumo::ProductContainer {
public:
  // Kept apart from the annotations, which CDrwSPEC writes for parts and products alike.
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kTolerancingContainer;
  CTTRSCont()
      : ProductContainer({kKind, norvlumo::product_containers::kTolerancing,
                          &norvlumo::ProductStreamNumbers::tolerancing,
                          &norvlumo::property_sets::kTolerancing}) {}
};
