// The classes of the containers that documents hold. Most have the same identifier in every document.
#pragma once

#include <string>
#include <string_view>

namespace norvlumo {

struct ContainerClass {
  std::string_view type;
  std::string_view parent;      // the class that it derives from
  std::string_view identifier;  // 32 hex digits; empty where each document makes its own
  std::string_view name = {};   // where it differs from the class

  std::string_view Name() const { return name.empty() ? type : name; }
};

namespace part_containers {
inline constexpr ContainerClass kApplication{"AppliCont", "CATContainer", ""};
inline constexpr ContainerClass kCompound{"CATCompoundCont", "CATContainer",
                                          "F04075B50000052C4163D93100000007"};
inline constexpr ContainerClass kProduct{"CATProdCont", "CATFeatCont", ""};
inline constexpr ContainerClass kSpec{"CATPrtCont", "CATProdCont", ""};
inline constexpr ContainerClass kGeometry{"CGMGeom", "CATContainer", "F04075B50000052C4163D93300000286"};
inline constexpr ContainerClass kGraphicAttributes{"CATMFBRP", "CATContainer",
                                                   "F04075B50000052C4163D93400000288"};
inline constexpr ContainerClass kSeeBody{"CATSeeBodyCont", "CATContainer",
                                         "F04075B50000052C4163D9340000028A"};
inline constexpr ContainerClass kBRepMode{"CATBRepModeContainer", "CATContainer",
                                          "F04075B50000052C4163D9340000028C"};
inline constexpr ContainerClass kStandard{"CATStdCont", "CATContainer", "F04075B50000052C4163D93500000310"};
inline constexpr ContainerClass kVisualisation{"CATCGRCont", "CATContainer", ""};
inline constexpr ContainerClass kSelectionSets{"CATSelSetsCont", "CATFeatCont",
                                               "7274EC3A00000EE04AADDBC80000040C"};
inline constexpr ContainerClass kMaterials{"CATMaterialCont", "CATFeatCont",
                                           "0000000000001220460124670000138E", "MaterialDataCont"};
inline constexpr ContainerClass kNamedViews{"CATCameraContainer", "CATFeatCont",
                                            "225861540000096C46D255EC000005FF", "Camera"};
inline constexpr ContainerClass kDefaultView{"CameraStartupContainer", "CATFeatCont",
                                             "225861540000096C46D255EC000005EE"};
inline constexpr ContainerClass kDrafting{"CATDrwCont", "CATFeatCont", "AD82FA52000005504435E9A900000949"};
// Those inside that of the annotations, in their order.
inline constexpr ContainerClass kInDrafting[] = {
    {"V4AnndCont", "CATFeatCont", "AD82FA52000005504435E9A90000094C"},
    {"CATGEO3D", "CATContainer", "AD82FA52000005504435E9A90000094F"},
    {"CATDrwDefaultCont", "CATDrwCont", "AD82FA52000005504435E9A900000951"},
    {"CGMGeom", "CATContainer", "AD82FA52000005504435E9A900000953"},
    {"CATMFBRP", "CATContainer", "AD82FA52000005504435E9A900000955"},
};
}  // namespace part_containers

namespace product_containers {
inline constexpr ContainerClass kProduct{"CATProdCont", "CATFeatCont", ""};
inline constexpr ContainerClass kCompound{"CATCompoundCont", "CATContainer",
                                          "BA8D9A49000005B041AAE2CB00000250"};
inline constexpr ContainerClass kNamedViews{"CATCameraContainer", "CATFeatCont",
                                            "225861540000027846E675AF0000143D", "Camera"};
inline constexpr ContainerClass kMaterials{"CATMaterialCont", "CATFeatCont",
                                           "000000000000111846E91C3500000A53", "MaterialDataCont"};
inline constexpr ContainerClass kSections{"contsectionplane", "CATSiMuGenCont",
                                          "225861540000093C472035BE000004E1"};
inline constexpr ContainerClass kDefaultView{"CameraStartupContainer", "CATFeatCont",
                                             "7274EC3A000005044A4072AE00000346"};
inline constexpr ContainerClass kScenes{"CATWorkSceneContainer", "CATFeatCont",
                                        "7274EC3A0000046C4A40767A00000353", "Scenes"};
inline constexpr ContainerClass kSceneComponents{"CATWorkSceneProdContainer", "CATProdCont",
                                                 "7274EC3A0000046C4A40767A0000035B", "prodScenes"};
inline constexpr ContainerClass kNewScenes{"CATNewSceneContainer", "CATFeatCont",
                                           "7274EC3A000003F84A4DEF3A00000402"};
inline constexpr ContainerClass kTolerancing{"CATTTRSCont", "CATFeatCont",
                                             "6A678A5B00001E8C5A1000FA00000C51"};
inline constexpr ContainerClass kDrafting{"CATDrwCont", "CATFeatCont", "6A678A5B00001E8C5A1000FA00000C5A"};
inline constexpr ContainerClass kInDrafting[] = {
    {"V4AnndCont", "CATFeatCont", "6A678A5B00001E8C5A1000FA00000C5D"},
    {"CATGEO3D", "CATContainer", "6A678A5B00001E8C5A1000FA00000C60"},
    {"CGMGeom", "CATContainer", "6A678A5B00001E8C5A1000FA00000C61"},
    {"CATMFBRP", "CATContainer", "6A678A5B00001E8C5A1000FA00000C62"},
    {"CATDrwDefaultCont", "CATDrwCont", "6A678A5B00001E8C5A1000FA00000C63"},
};
inline constexpr ContainerClass kStandard{"CATStdCont", "CATContainer", "6A678A5B00001E8C5A1000FA00000C6A"};
}  // namespace product_containers

namespace material_containers {
inline constexpr ContainerClass kCompound{"CATCompoundCont", "CATContainer",
                                          "25BCC536000001A44AE8592F000003D3"};
inline constexpr ContainerClass kMaterials{"CATMaterialCont", "CATFeatCont", ""};
}  // namespace material_containers

// The names of a container's own stream, such as "f04075b5_52c_4163d934_28c", and of that with its data.
std::string StreamName(std::string_view identifier);
inline std::string DataStreamName(std::string_view identifier) { return "Cont_" + StreamName(identifier); }

}  // namespace norvlumo
