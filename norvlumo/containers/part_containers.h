// The containers of a part. Each writes the frame that stands behind its data; see part_frames.h.
#pragma once

#include "norvlumo/containers/container_object.h"
#include "norvlumo/containers/part_frames.h"

namespace norvlumo {

template <ContainerKind kind, const PartFrame& frame>
class PartContainer : public CContainerObject {
public:
  static constexpr ContainerKind kKind = kind;

  int Write(CCatiaV5File& part) {
    AddStreams(frame.Of(part).Streams());
    part.AddContainer(kKind, *this);
    return 0;
  }
};

}  // namespace norvlumo

// The features of the part. Its selection sets have no frame, and are listed in this one.
class CPartSPEC : public CContainerObject {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kPartSpecContainer;
  int Write(CCatiaV5File& part);
};

// Geometry, and what ties it to the features.
class CGeometryCont
    : public norvlumo::PartContainer<norvlumo::kGeometryContainer, norvlumo::part_frames::kGeometry> {};
class CMFBRP : public norvlumo::PartContainer<norvlumo::kGraphicAttributeContainer,
                                              norvlumo::part_frames::kGraphicAttributes> {};

// The entities that are shown, and the features that made entities.
class CSeeBody
    : public norvlumo::PartContainer<norvlumo::kSeeBodyContainer, norvlumo::part_frames::kSeeBody> {};
class CBRepMode
    : public norvlumo::PartContainer<norvlumo::kBRepModeContainer, norvlumo::part_frames::kBRepMode> {};

// The tessellated copy of the part.
class CCGRCont : public norvlumo::PartContainer<norvlumo::kVisualisationContainer,
                                                norvlumo::part_frames::kVisualisation> {};

// Named views, and the document default camera.
class CCameraCont
    : public norvlumo::PartContainer<norvlumo::kCameraContainer, norvlumo::part_frames::kNamedViews> {};
class CCameraStUpCont
    : public norvlumo::PartContainer<norvlumo::kCameraStartupContainer, norvlumo::part_frames::kDefaultView> {
};

// 3D annotations of a part or product. A part writes the list of the container's streams last, behind their
// data.
class CDrwSPEC : public CContainerObject {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kDraftingContainer;
  int Write(CCatiaV5File& document);
  static norvlumo::ContainerStream StreamList(const CCatiaV5File& document);
};
