// The frames of a part's containers, one row each, in the order of the file.
#pragma once

#include <cstdint>

#include "norvlumo/containers/container_frame.h"
#include "norvlumo/containers/project_marks.h"
#include "norvlumo/containers/stream_numbers.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/session/document.h"

namespace norvlumo {

struct PartFrame {
  static constexpr Release kNever{Number(kLastWritten) + 1};

  const ContainerClass& container;
  std::uint32_t PartStreamNumbers::*number;
  Release onePieceFrom;  // the first release that writes the identifier in one piece
  const ProjectFlags* propertySets = nullptr;
  Release olderFormatFrom = kNever;
  bool ContentFlags::*content = nullptr;  // where not every part has the container

  bool IsIn(const CCatiaV5File& part) const { return content == nullptr || part.content.*content; }
  ContainerFrame Of(const CCatiaV5File& part) const;
};

namespace part_frames {
inline constexpr PartFrame kProduct{.container = part_containers::kProduct,
                                    .number = &PartStreamNumbers::product,
                                    .onePieceFrom = kR17,
                                    .propertySets = &property_sets::kProductStructure};
inline constexpr PartFrame kSpec{.container = part_containers::kSpec,
                                 .number = &PartStreamNumbers::spec,
                                 .onePieceFrom = kR20,
                                 .propertySets = &property_sets::kPartSpec};
inline constexpr PartFrame kGeometry{
    .container = part_containers::kGeometry, .number = &PartStreamNumbers::geometry, .onePieceFrom = kR20};
inline constexpr PartFrame kGraphicAttributes{.container = part_containers::kGraphicAttributes,
                                              .number = &PartStreamNumbers::graphicAttributes,
                                              .onePieceFrom = kR20,
                                              .olderFormatFrom = kR24};
inline constexpr PartFrame kSeeBody{.container = part_containers::kSeeBody,
                                    .number = &PartStreamNumbers::seeBody,
                                    .onePieceFrom = kR20,
                                    .propertySets = &property_sets::kSeeBody};
inline constexpr PartFrame kBRepMode{
    .container = part_containers::kBRepMode, .number = &PartStreamNumbers::bRepMode, .onePieceFrom = kR20};
inline constexpr PartFrame kStandard{
    .container = part_containers::kStandard, .number = &PartStreamNumbers::standard, .onePieceFrom = kR20};
inline constexpr PartFrame kVisualisation{.container = part_containers::kVisualisation,
                                          .number = &PartStreamNumbers::visualisation,
                                          .onePieceFrom = kR20};
inline constexpr PartFrame kMaterials{.container = part_containers::kMaterials,
                                      .number = &PartStreamNumbers::materials,
                                      .onePieceFrom = kR20,
                                      .propertySets = &property_sets::kMaterials,
                                      .content = &ContentFlags::materials};
inline constexpr PartFrame kNamedViews{.container = part_containers::kNamedViews,
                                       .number = &PartStreamNumbers::namedViews,
                                       .onePieceFrom = PartFrame::kNever,
                                       .propertySets = &property_sets::kEarlyCameras,
                                       .content = &ContentFlags::partNamedViews};
inline constexpr PartFrame kDefaultView{.container = part_containers::kDefaultView,
                                        .number = &PartStreamNumbers::defaultView,
                                        .onePieceFrom = kR10,
                                        .propertySets = &property_sets::kCameras,
                                        .olderFormatFrom = kR10,
                                        .content = &ContentFlags::defaultCamera};
inline constexpr PartFrame kDrafting{.container = part_containers::kDrafting,
                                     .number = &PartStreamNumbers::drafting,
                                     .onePieceFrom = kR17,
                                     .propertySets = &property_sets::kPartDrafting,
                                     .content = &ContentFlags::annotations};

inline constexpr const PartFrame* kAll[] = {&kProduct,   &kSpec,       &kGeometry,    &kGraphicAttributes,
                                            &kSeeBody,   &kBRepMode,   &kStandard,    &kVisualisation,
                                            &kMaterials, &kNamedViews, &kDefaultView, &kDrafting};
}  // namespace part_frames

}  // namespace norvlumo
