// The scene graph of a CGR: a tree of nodes, depth first. Its decoder is reader/cgr/grammar/scene_parser.h.
//
//   scene.Collection({.id = 15}, 1);
//   scene.Leaf(NodeType::kWire, {.sphere = bounds.Sphere(), .extent = bounds}, [&](ByteBuffer& bytes) {…});
//
//   node:    prefix, type, [255 and a size,] header, material, content
//   prefix:  0; or 1 and an id for a node that is shown elsewhere, too. The root has none
//   header:  properties, attribute, colour, two flags, sphere, id, layer, role
//
// The sphere of a collection is settled by what it shows, so that the scene is composed first and written as
// a whole.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "norvlumo/api/values/tessellation.h"
#include "norvlumo/cgr/cgr_format.h"
#include "norvlumo/format/release.h"
#include "norvlumo/materials/material_look.h"
#include "norvlumo/session/bounds.h"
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
  kScaledCollection = 0xA3,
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

// The first flag tells whether a node shows anything of some size, or without end.
inline constexpr std::uint8_t kBounded = 1, kUnbounded = 2;

struct NodeHeader {
  std::uint32_t properties = 0;  // what a collection hands down
  std::string_view attribute = kGroupAttribute;
  VisualColor color{255, 0, 0, 0};
  std::array<std::uint8_t, 2> flags{kBounded, 0};
  // Of a leaf; a collection can have its host's, which counts if it holds all that is shown.
  KvWBoundingSphere sphere = {};
  float screenRadius = 0;   // of a leaf that is drawn in a fixed size
  PointBounds extent = {};  // of a leaf; planes and axis systems have none
  std::uint32_t id = 0;
  std::uint16_t layer = kLayerOfParent;
  NodeRole role = NodeRole::kGeometry;
  const KvWCGRMaterial* material = nullptr;
  MaterialInheritance inheritance = MaterialInheritance::kGivesWay;
};

// What a node shows, and all below it.
struct ShownExtent {
  KvWBoundingSphere sphere = {};  // none while nothing is shown
  float screenRadius = 0;
  PointBounds corners = {};
  bool hasUnbounded = false;  // lines without end, which have no part in the rest
  // The first of the attribute. In a part collections have that of what they show, unless it differs.
  char attributeDigit = '0';

  bool IsEmpty() const { return sphere.radius < 0 && !hasUnbounded; }
  ShownExtent& Add(const ShownExtent& other);
};

class SceneWriter {
public:
  using Matrix = std::array<float, 16>;

  SceneWriter(TemporaryStream& meshes, Release ofDocument, bool isOfPart)
      : release(ofDocument), isEmbedded(isOfPart), meshes_(meshes) {}

  const Release release;
  const bool isEmbedded;
  bool IsOldLayout() const { return release < kFirstNewCgrLayout; }
  // From this release on the scene of a part has a scale, after all else.
  static constexpr Release kFirstWithScale = kR18;
  bool HasScale() const { return isEmbedded && release >= kFirstWithScale; }
  static constexpr float kScale = 1;

  // So many children follow.
  void Collection(const NodeHeader& header, std::size_t childCount, const std::optional<Matrix>& matrix = {});

  template <typename Content>
  void Leaf(NodeType type, const NodeHeader& header, Content content) {
    const std::size_t start = BeginLeaf(type, header);
    content(bytes_);
    EndLeaf(type, header, start);
  }
  // Within the content of a leaf: bytes of the mesh stream.
  void Encoded(std::uint32_t offset, std::uint32_t size);

  // Gives the next node an id, by which references show it again.
  std::uint32_t Share() { return *(sharedId_ = nextId_++); }
  void Reference(std::uint32_t id);

  // Ends the content of a body: adds its entry to "SurfacicReps", and appends where that stands.
  void Identify(const ByteBuffer& cells);
  const ByteBuffer& SurfacicReps() const { return surfacicReps_; }

  // Once the root is complete.
  const PointBounds& Corners() const { return root_.corners; }
  void AppendTo(OutputFile& output) const;

private:
  struct EncodedPiece {
    std::size_t position;  // among the bytes
    std::uint32_t offset;
    std::uint32_t size;
  };
  struct OpenCollection {
    std::size_t fields;  // of its header, from the attribute on
    std::size_t childrenLeft;
    KvWBoundingSphere sphereOfHost;
    std::optional<Matrix> matrix;
    std::optional<std::uint32_t> sharedId;
    ShownExtent shown = {};
  };

  // The root has no prefix.
  void BeginNode(NodeType type);
  // Gives the place of the attribute.
  std::size_t AppendHeader(const NodeHeader& header, bool isOfHostCollection);
  void AppendMaterial(const KvWCGRMaterial& material, MaterialInheritance inheritance,
                      bool isOfHostCollection);
  void AppendTexture(const KvWCGRTexture& texture, bool isOfHostCollection);
  std::size_t BeginLeaf(NodeType type, const NodeHeader& header);
  void EndLeaf(NodeType type, const NodeHeader& header, std::size_t start);
  // Counts a child that is complete; the last one ends its collection.
  void EndNode(const ShownExtent& shown, const std::optional<std::uint32_t>& sharedId);
  void EndCollection();
  ShownExtent Settle(const OpenCollection& collection);
  // With the meshes in front of it.
  std::size_t Size() const { return bytes_.Size() + encodedSize_; }

  TemporaryStream& meshes_;
  ByteBuffer bytes_;
  std::vector<EncodedPiece> pieces_;
  std::size_t encodedSize_ = 0;
  std::size_t encodedBeforeLeaf_ = 0;
  std::size_t identifiedAt_ = 0;  // where the last body tells its entry of "SurfacicReps"
  ByteBuffer surfacicReps_;
  std::vector<OpenCollection> open_;
  ShownExtent root_;
  std::optional<std::uint32_t> sharedId_;     // of the next node
  std::optional<std::uint32_t> ofLastBegun_;  // the same, of the node at hand
  std::map<std::uint32_t, ShownExtent> shared_;
  std::uint32_t nextId_ = 0;  // of shared nodes, materials and textures
};

}  // namespace norvlumo
