// The classes of the containers that documents hold. Each document gives them identifiers of its own; see
// DocumentIdentity.
#pragma once

#include <string_view>

namespace norvlumo {

// DocumentIdentity::Of looks a container up by the address of its ContainerClass, not by its text.
// Pass the constants below by reference: a copy has another address and would get another
// identifier. Being inline constexpr, each has one address in the whole program, and constants
// with equal text, such as kCompound of parts and of products, still stand for different
// containers.
struct ContainerClass {
  std::string_view type;
  std::string_view parent;     // the class that it derives from
  std::string_view name = {};  // where it differs from the class

  // kNamedViews gives "Camera", while kCompound, which sets no name, gives "CATCompoundCont".
  std::string_view Name() const { return name.empty() ? type : name; }
  // Looks at the direct parent alone and follows no chain: kSpec derives from CATProdCont and
  // gives true, kGeometry derives from CATContainer and gives false. A new constant needs its
  // parent spelled exactly, or it counts as one with a spec stream.
  bool HasSpecStream() const { return parent != "CATContainer"; }
};

namespace part_containers {
inline constexpr ContainerClass kApplication{"AppliCont", "CATContainer"};
inline constexpr ContainerClass kCompound{"CATCompoundCont", "CATContainer"};
inline constexpr ContainerClass kProduct{"CATProdCont", "CATFeatCont"};
inline constexpr ContainerClass kSpec{"CATPrtCont", "CATProdCont"};
inline constexpr ContainerClass kGeometry{"CGMGeom", "CATContainer"};
inline constexpr ContainerClass kGraphicAttributes{"CATMFBRP", "CATContainer"};
inline constexpr ContainerClass kSeeBody{"CATSeeBodyCont", "CATContainer"};
inline constexpr ContainerClass kBRepMode{"CATBRepModeContainer", "CATContainer"};
inline constexpr ContainerClass kStandard{"CATStdCont", "CATContainer"};
inline constexpr ContainerClass kVisualisation{"CATCGRCont", "CATContainer"};
inline constexpr ContainerClass kSelectionSets{"CATSelSetsCont", "CATFeatCont"};
inline constexpr ContainerClass kMaterials{"CATMaterialCont", "CATFeatCont", "MaterialDataCont"};
inline constexpr ContainerClass kNamedViews{"CATCameraContainer", "CATFeatCont", "Camera"};
inline constexpr ContainerClass kDefaultView{"CameraStartupContainer", "CATFeatCont"};
inline constexpr ContainerClass kDrafting{"CATDrwCont", "CATFeatCont"};
// Those inside that of the annotations, in their order.
inline constexpr ContainerClass kInDrafting[] = {
    {"V4AnndCont", "CATFeatCont"}, {"CATGEO3D", "CATContainer"}, {"CATDrwDefaultCont", "CATDrwCont"},
    {"CGMGeom", "CATContainer"},   {"CATMFBRP", "CATContainer"},
};
}  // namespace part_containers

namespace product_containers {
inline constexpr ContainerClass kProduct{"CATProdCont", "CATFeatCont"};
inline constexpr ContainerClass kCompound{"CATCompoundCont", "CATContainer"};
inline constexpr ContainerClass kNamedViews{"CATCameraContainer", "CATFeatCont", "Camera"};
inline constexpr ContainerClass kMaterials{"CATMaterialCont", "CATFeatCont", "MaterialDataCont"};
inline constexpr ContainerClass kSections{"contsectionplane", "CATSiMuGenCont"};
inline constexpr ContainerClass kSectionLists{"CATSimListCont", "CATSiMuGenCont"};
inline constexpr ContainerClass kDefaultView{"CameraStartupContainer", "CATFeatCont"};
inline constexpr ContainerClass kScenes{"CATWorkSceneContainer", "CATFeatCont", "Scenes"};
inline constexpr ContainerClass kSceneComponents{"CATWorkSceneProdContainer", "CATProdCont", "prodScenes"};
inline constexpr ContainerClass kNewScenes{"CATNewSceneContainer", "CATFeatCont"};
inline constexpr ContainerClass kTolerancing{"CATTTRSCont", "CATFeatCont"};
inline constexpr ContainerClass kDrafting{"CATDrwCont", "CATFeatCont"};
// The same five classes as in part_containers, but CATDrwDefaultCont stands last here, not third,
// so the two lists cannot replace each other. Loop over them by reference, since a copied element
// has an address of its own.
inline constexpr ContainerClass kInDrafting[] = {
    {"V4AnndCont", "CATFeatCont"}, {"CATGEO3D", "CATContainer"},        {"CGMGeom", "CATContainer"},
    {"CATMFBRP", "CATContainer"},  {"CATDrwDefaultCont", "CATDrwCont"},
};
inline constexpr ContainerClass kStandard{"CATStdCont", "CATContainer"};
}  // namespace product_containers

namespace material_containers {
inline constexpr ContainerClass kCompound{"CATCompoundCont", "CATContainer"};
// Sets no name, unlike kMaterials of parts and products, so Name() gives "CATMaterialCont" here
// and "MaterialDataCont" there.
inline constexpr ContainerClass kMaterials{"CATMaterialCont", "CATFeatCont"};
}  // namespace material_containers

}  // namespace norvlumo
