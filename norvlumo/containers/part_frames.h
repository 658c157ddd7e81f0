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

// A row holds what is the same for all parts; Of adds what depends on one: identity, number and
// release. Rows are constants with static storage, which lets PartContainer take one as a template
// argument by reference.
struct PartFrame {
  // Refers to the class without owning it, so that has to outlive the row.
  const ContainerClass& container;
  // Says which number to take, not its value: the numbers are worked out from a part's content, so
  // the same row can give different ones for two parts.
  std::uint32_t PartStreamNumbers::*number;
  // Null leaves the property sets of the frame empty.
  const ProjectFlags* propertySets = nullptr;
  bool ContentFlags::*content = nullptr;  // where not every part has the container

  // A row without a flag is in every part. With one, the answer follows the part's content at the
  // time of the call, so asking before the views or materials are added can give another result
  // than asking after.
  bool IsIn(const CCatiaV5File& part) const { return content == nullptr || part.content.*content; }
  ContainerFrame Of(const CCatiaV5File& part) const;
};

namespace part_frames {
inline constexpr PartFrame kProduct{.container = part_containers::kProduct,
                                    .number = &PartStreamNumbers::product,
                                    .propertySets = &property_sets::kProductStructure};
// The selection sets are not part of this row; CPartSPEC::Write adds them to the frame.
inline constexpr PartFrame kSpec{.container = part_containers::kSpec,
                                 .number = &PartStreamNumbers::spec,
                                 .propertySets = &property_sets::kPartSpec};
inline constexpr PartFrame kGeometry{.container = part_containers::kGeometry,
                                     .number = &PartStreamNumbers::geometry};
inline constexpr PartFrame kGraphicAttributes{.container = part_containers::kGraphicAttributes,
                                              .number = &PartStreamNumbers::graphicAttributes};
inline constexpr PartFrame kSeeBody{.container = part_containers::kSeeBody,
                                    .number = &PartStreamNumbers::seeBody,
                                    .propertySets = &property_sets::kSeeBody};
inline constexpr PartFrame kBRepMode{.container = part_containers::kBRepMode,
                                     .number = &PartStreamNumbers::bRepMode};
inline constexpr PartFrame kStandard{.container = part_containers::kStandard,
                                     .number = &PartStreamNumbers::standard};
inline constexpr PartFrame kVisualisation{.container = part_containers::kVisualisation,
                                          .number = &PartStreamNumbers::visualisation};
// This row and the three below it have a content flag; the eight above have none and so count as
// present in every part.
inline constexpr PartFrame kMaterials{.container = part_containers::kMaterials,
                                      .number = &PartStreamNumbers::materials,
                                      .propertySets = &property_sets::kMaterials,
                                      .content = &ContentFlags::materials};
// CNamedView::Create sets the flag with the first view.
inline constexpr PartFrame kNamedViews{.container = part_containers::kNamedViews,
                                       .number = &PartStreamNumbers::namedViews,
                                       .propertySets = &property_sets::kCameras,
                                       .content = &ContentFlags::partNamedViews};
// CDefaultNamedView::Create sets the flag. The property sets are those of the named views, but the
// number is its own.
inline constexpr PartFrame kDefaultView{.container = part_containers::kDefaultView,
                                        .number = &PartStreamNumbers::defaultView,
                                        .propertySets = &property_sets::kCameras,
                                        .content = &ContentFlags::defaultCamera};
// The containers inside the annotations have no rows; DraftingFrame in part_containers.cpp adds
// them.
inline constexpr PartFrame kDrafting{.container = part_containers::kDrafting,
                                     .number = &PartStreamNumbers::drafting,
                                     .propertySets = &property_sets::kDrafting,
                                     .content = &ContentFlags::annotations};

// A new row has to be entered here as well, at its place in the file, or code that walks this
// table will pass it by.
inline constexpr const PartFrame* kAll[] = {&kProduct,   &kSpec,       &kGeometry,    &kGraphicAttributes,
                                            &kSeeBody,   &kBRepMode,   &kStandard,    &kVisualisation,
                                            &kMaterials, &kNamedViews, &kDefaultView, &kDrafting};
}  // namespace part_frames

}  // namespace norvlumo
