// The containers of a part whose frames hold nothing but a few computed values.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "norvlumo/containers/container_object.h"

class CCatiaV5File;
class CCatV5Part;

// The features of the part, "CATPrtCont".
class CPartSPEC : public CContainerObject {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kPartSpecContainer;
  int Write(CCatV5Part& part);
};

// The entities that are shown, "CATSeeBodyCont". Eight zeros end its data.
class CSeeBody : public CContainerObject {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kSeeBodyContainer;

  explicit CSeeBody(std::vector<std::uint8_t> data) : data_(std::move(data)) {}
  int Write(CCatiaV5File& part);

private:
  std::vector<std::uint8_t> data_;
};

// "CATBRepModeContainer".
class CBRepMode : public CContainerObject {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kBRepModeContainer;

  explicit CBRepMode(std::vector<std::uint8_t> data) : data_(std::move(data)) {}
  int Write(CCatiaV5File& part);

private:
  std::vector<std::uint8_t> data_;
};

// Named views, "CATCameraContainer".
class CCameraCont : public CContainerObject {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kCameraContainer;
  int Write(CCatiaV5File& part);
};

// The document default camera, "CameraStartupContainer".
class CCameraStUpCont : public CContainerObject {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kCameraStartupContainer;
  int Write(CCatiaV5File& part);
};

// 3D annotations of a part or product, "CATDrwCont". A part writes the list of the container's streams last,
// behind their data.
class CDrwSPEC : public CContainerObject {
public:
  static constexpr norvlumo::ContainerKind kKind = norvlumo::kDraftingContainer;
  int Write(CCatiaV5File& document);
  static norvlumo::ContainerStream StreamList(CCatiaV5File& document);
};
