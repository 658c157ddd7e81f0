// CStdCont, the container of the layers and filters of a part, or of a product with 3D annotations. Its data
// is a text-tagged stream, least significant byte first:
//
//   standard sections, layer type, u32 count and layers, filter type, u32 count and filters, current layer
#pragma once

#include <vector>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release.h"
#include "norvlumo/session/layers.h"

class CCatiaV5File;

class CStdCont {
public:
  CStdCont(const std::vector<norvlumo::Layer>& layers, const std::vector<norvlumo::LayerFilter>& filters)
      : layers_(layers), filters_(filters) {}

  // Appends the container whole to the document's file.
  void Write(CCatiaV5File& document);

private:
  void WriteStdSections(norvlumo::Release release);
  void AddLayerType();
  void AddLayersFilterType();

  const std::vector<norvlumo::Layer>& layers_;
  const std::vector<norvlumo::LayerFilter>& filters_;
  norvlumo::ByteBuffer data_;
};
