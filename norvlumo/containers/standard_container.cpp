/*
 * Writes the container that holds the layers and layer filters of a document. The fixed sections
 * come first, then the layers, the filters and the current layer, all appended to data_ in the
 * order in which they are stored. The finished data goes to the output as a stream, followed by
 * the container's frame. Nothing here empties data_, so Write is meant for one call on an object.
 */
#include "norvlumo/containers/standard_container.h"

#include <string_view>

#include "norvlumo/containers/document_containers.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/session/document.h"

using norvlumo::ByteBuffer;

namespace {

// Names and values have their length before them. Section marks such as "_STD" have none and are
// written with data_.Text directly.
ByteBuffer& Text(ByteBuffer& data, std::string_view text) {
  return data.U32(static_cast<std::uint32_t>(text.size())).Text(text);
}

// An attribute of a layer or filter: its name and type.
ByteBuffer& Attribute(ByteBuffer& data, std::string_view name, std::uint8_t type) {
  // The leading 1 is appended while the arguments are evaluated, hence before the name. "Name"
  // with type 18 gives 01, 04000000, the name, 01000000, 00, 12, 01000000. The caller must append
  // the value right after it.
  return Text(data.U8(1), name).U32(1).U8(0).U8(type).U32(1);
}
// A number is followed by an i32, a text by its length and characters.
constexpr std::uint8_t kNumberAttribute = 3;
constexpr std::uint8_t kTextAttribute = 18;

}  // namespace

void CStdCont::Write(CCatiaV5File& document) {
  WriteStdSections(document.release);
  AddLayerType();
  // The count is written even when there are no layers, and the filters below do the same.
  data_.U32(static_cast<std::uint32_t>(layers_.size()));
  for (const norvlumo::Layer& layer : layers_) {
    // The 2 is the number of attributes that follow, here number and name, for a filter name and
    // value.
    Text(data_, "CATStdLayersAndFilters.CATLayer").U32(2);
    Attribute(data_, "Number", kNumberAttribute).I32(layer.number);
    Text(Attribute(data_, "Name", kTextAttribute), layer.name);
  }
  AddLayersFilterType();
  data_.U32(static_cast<std::uint32_t>(filters_.size()));
  for (const norvlumo::LayerFilter& filter : filters_) {
    Text(data_, "CATStdLayersAndFilters.CATLayersFilter").U32(2);
    Text(Attribute(data_, "Name", kTextAttribute), filter.name);
    Text(Attribute(data_, "Value", kTextAttribute), filter.expression);
  }
  Text(data_, "CATStdLayersAndFilters.Current.Layer").Hex("0001000000000301000000FFFFFFFF").Text("_END");

  // Documents that are not parts, those of materials included, use the standard container of
  // products.
  const norvlumo::ContainerClass& container =
      document.IsPart() ? norvlumo::part_containers::kStandard : norvlumo::product_containers::kStandard;
  document.output.AppendStream(document.identity.Of(container).DataStreamName(), data_.Bytes());
  norvlumo::AppendFrame(document, container);
}

void CStdCont::WriteStdSections(norvlumo::Release release) {
  // The default of a filter's "Value" attribute: "*" for V5R10, "Layer = 0" from V5R11 on.
  constexpr norvlumo::ByRelease<std::string_view> kDefaultFilter{{norvlumo::kR10, "*"},
                                                                 {norvlumo::kR11, "Layer = 0"}};
  data_.Text("_STD").Hex("0100000001000000");
  Text(data_, "CATStdLayersAndFilters");
  Text(data_, "CATLayersAndFilters");

  data_.Text("_ENM").Hex("00000000");

  data_.Text("_TYP").Hex("02000000");
  Text(data_, "CATStdLayersAndFilters.CATLayer").Hex("010000000300000001");
  Text(data_, "Number").Hex("01000000008301000000000000000300000000E703000001");
  Text(data_, "Name").Hex("01000000001201000000");
  Text(data_, "NoNameDefined").Hex("01");
  Text(data_, "Comment").Hex("01000000001201000000");
  Text(data_, "NoComment");
  Text(data_, "CATStdLayersAndFilters.CATLayersFilter").Hex("010000000200000001");
  Text(data_, "Name").Hex("01000000001201000000");
  Text(data_, "NoNameDefined").Hex("01");
  Text(data_, "Value").Hex("01000000001201000000");
  Text(data_, kDefaultFilter[release]);

  // This section stays open when the method returns. After the three entries here, Write adds the
  // layers, the filters and the current layer, which makes six, so nothing else may be appended
  // between them.
  data_.Text("_VAL").Hex("06000000");
  Text(data_, "CATStdLayersAndFilters.Current").Hex("0001000000000000000000");
  Text(data_, "CATStdLayersAndFilters.Current.Filter").Hex("0001000000001201000000");
  Text(data_, "All");
  Text(data_, "CATStdLayersAndFilters").Hex("0001000000000000000000");
}

// Opens the list of layers. Write must append their count and then the layers directly after it.
void CStdCont::AddLayerType() {
  Text(data_, "CATStdLayersAndFilters.Layers").Hex("01");
  Text(data_, "CATLayer").Hex("01000000004E");
}

void CStdCont::AddLayersFilterType() {
  Text(data_, "CATStdLayersAndFilters.LayersFilters").Hex("01");
  Text(data_, "CATLayersFilter").Hex("01000000004E");
}
