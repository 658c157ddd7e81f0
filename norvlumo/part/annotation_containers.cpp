// The containers of a part's 3D annotations. The drafting container holds the annotations and the data of
// five more: standards, 3D geometry, default settings, and the geometry and attributes of drawings, all but
// the first two empty.
#include "norvlumo/containers/assembly.h"
#include "norvlumo/containers/container_classes.h"
#include "norvlumo/containers/part_containers.h"
#include "norvlumo/part/geometry_stream.h"
#include "norvlumo/part/part_document.h"

using norvlumo::ByRelease;
using norvlumo::DataStreamName;
using norvlumo::part_containers::kInDrafting;

namespace {

constexpr ByRelease<std::uint16_t> kEmptyGeometrySize{{0, 110},  {1, 115},  {2, 124},  {7, 129},  {8, 130},
                                                      {10, 155}, {11, 156}, {12, 155}, {13, 157}, {14, 155},
                                                      {15, 179}, {16, 183}, {17, 190}};

struct EmptyAttributes {
  std::uint8_t version;
  std::uint8_t size;
};
constexpr ByRelease<EmptyAttributes> kEmptyAttributes{{0, {0x0A, 25}},  {10, {0x0C, 25}}, {11, {0x0D, 29}},
                                                      {13, {0x0E, 33}}, {14, {0x0F, 33}}, {19, {0x10, 41}}};

}  // namespace

void CCatV5Part::WriteAnnotationGroup() {
  WriteAnnotationStream();
  norvlumo::WriteContainer<CDrwSPEC>(*this);
  WriteAnnotationStdStream();
  WriteAnnotationCatalogStream();
  WriteAnnotationReleaseBlock();
  WriteAnnotationClosingBlock();
  WriteAnnotationStorage();
}

void CCatV5Part::WriteAnnotationReleaseBlock() {
  constexpr std::uint32_t kLastRecordId = 128;
  auto [block, end] = norvlumo::GeometryStream{.releaseIndex = releaseIndex,
                                               .lastRecordId = kLastRecordId,
                                               .identifier = kInDrafting[3].identifier}
                          .Around(0);
  block.insert(block.end(), end.begin(), end.end());
  block.resize(kEmptyGeometrySize[releaseIndex]);
  output.AppendStream(DataStreamName(kInDrafting[3].identifier), block);
}

void CCatV5Part::WriteAnnotationClosingBlock() {
  const EmptyAttributes& empty = kEmptyAttributes[releaseIndex];
  std::vector<std::uint8_t> block{empty.version, 0, 1};
  block.resize(empty.size);
  output.AppendStream(DataStreamName(kInDrafting[4].identifier), block);
}
