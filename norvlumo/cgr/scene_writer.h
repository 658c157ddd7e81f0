// The scene graph of a CGR: a tree of nodes, depth first. Its decoder is reader/cgr/grammar/scene_parser.h.
//
//   scene.Collection({.sphere = sphere, .id = 15}, 1);
//   scene.Leaf(NodeType::kWire, SizeRule::kWithNext, header, [&](ByteBuffer& bytes) {…});
//
//   node:    prefix, type, [255 and a size,] header, material, content
//   prefix:  0; or 1 and an id for a node that is shown elsewhere, too. The root has none
//   header:  properties, attribute, colour, two flags, sphere, id, layer, role
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "norvlumo/api/values/tessellation.h"
#include "norvlumo/cgr/cgr_format.h"
#include "norvlumo/format/release.h"
#include "norvlumo/session/output_file.h"
#include "norvlumo/session/temporary_stream.h"
#include "norvlumo/session/visual_record.h"

namespace norvlumo {

enum class NodeType : std::uint8_t {
  kCollection = 0x62,
  kCustom = 0x64,
  kOldBody = 0x67,
  kAxisLine = 0x68,
  kOldPlane = 0x74,
  kWire = 0x78,
  kBody = 0x95,
};

// What the size of a leaf tells. It counts itself and all that follows in the node.
enum class SizeRule {
  kPlain,
  kComplement,  // with its bits inverted
  kWithNext,    // the same, and counting the first byte of the next node
};

// The four bytes before a colour: what is drawn, and in which line.
inline constexpr std::string_view kGroupAttribute = "000404FD";
inline constexpr std::string_view kRootAttribute = "000504FD";
inline constexpr std::string_view kSurfaceAttribute = "200404FD";
inline constexpr std::string_view kWireAttribute = "300404FD";
inline constexpr std::string_view kPlainLineAttribute = "001404FF";

inline constexpr std::uint16_t kNodeOnNoLayer = 1023;
inline constexpr std::uint16_t kLayerOfParent = 0xFFFF;

enum class NodeRole : std::uint8_t { kNone = 0, kFeature = 1, kGeometry = 2 };

struct NodeHeader {
  std::uint32_t properties = 0;  // what a collection hands down
  std::string_view attribute = kGroupAttribute;
  VisualColor color{255, 0, 0, 0};
  std::array<std::uint8_t, 2> flags{1, 0};
  KvWBoundingSphere sphere{.radius = 0};
  float screenRadius = 0;  // of what is drawn in a fixed size
  std::uint32_t id = 0;
  std::uint16_t layer = kLayerOfParent;
  NodeRole role = NodeRole::kGeometry;
  const KvWCGRMaterial* material = nullptr;
};

class SceneWriter {
public:
  using Matrix = std::array<float, 16>;

  SceneWriter(OutputFile& output, TemporaryStream& meshes, Release ofDocument, bool isOfPart)
      : release(ofDocument), isEmbedded(isOfPart), output_(output), meshes_(meshes) {}

  const Release release;
  const bool isEmbedded;
  bool IsOldLayout() const { return release < kFirstNewCgrLayout; }
  // The rule of bodies and wires.
  SizeRule LayoutSizeRule() const { return IsOldLayout() ? SizeRule::kWithNext : SizeRule::kComplement; }

  // Its children follow.
  void Collection(const NodeHeader& header, std::size_t childCount, const std::optional<Matrix>& matrix = {});

  template <typename Content>
  void Leaf(NodeType type, SizeRule rule, const NodeHeader& header, Content content) {
    const std::size_t sizeField = BeginLeaf(type, header);
    content(bytes_);
    EndLeaf(sizeField, rule);
  }
  // Within the content of a leaf: bytes of the mesh stream.
  void Encoded(std::uint32_t offset, std::uint32_t size);

  // Gives the next node an id, by which references show it again.
  std::uint32_t Share() { return *(sharedId_ = nextId_++); }
  void Reference(std::uint32_t id) { AppendLongCount(bytes_.U8(1), id); }

  // Within the content of a body: adds its entry to "SurfacicReps", and appends where that stands.
  void Identify(const ByteBuffer& cells);
  const ByteBuffer& SurfacicReps() const { return surfacicReps_; }

  // Some scenes end with the prefix of a node that doesn't follow.
  void Finish(bool withLastPrefix);

private:
  struct EncodedPiece {
    std::size_t position;  // among the bytes
    std::uint32_t offset;
    std::uint32_t size;
  };

  void BeginNode(NodeType type, const NodeHeader& header);
  void AppendHeader(const NodeHeader& header, bool isOfHostCollection);
  void AppendMaterial(const KvWCGRMaterial& material, bool isOfHostCollection);
  void AppendTexture(const KvWCGRTexture& texture, bool isOfHostCollection);
  std::size_t BeginLeaf(NodeType type, const NodeHeader& header);
  void EndLeaf(std::size_t sizeField, SizeRule rule);
  void Flush();

  OutputFile& output_;
  TemporaryStream& meshes_;
  ByteBuffer bytes_;  // since the last leaf
  std::vector<EncodedPiece> pieces_;
  ByteBuffer surfacicReps_;
  bool isAtRoot_ = true;
  std::optional<std::uint32_t> sharedId_;
  std::uint32_t nextId_ = 0;  // of shared nodes, materials and textures
};

}  // namespace norvlumo
