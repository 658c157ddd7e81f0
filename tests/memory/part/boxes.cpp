// Solids, volumes and sheets: boxes of six faces, or fewer in a sheet.
#include <algorithm>

#include "tests/memory/part/part_host.h"
#include "tests/support/host_mesh.h"

namespace norvlumo::memory {
namespace {

// The corners are moved by the frame, so points and the centres taken from them are positions in
// space. FromBox on the other hand measures along the axes of the frame, from 0 to size.
struct BoxAt : testing::Polyhedron {
  double size;

  BoxAt(const Frame& frame, double itsSize, int faceCount)
      : Polyhedron(testing::Box(0, itsSize)), size(itsSize) {
    for (KvWVector& point : points) point = frame.At(point.x, point.y, point.z);
    // Takes faces off the end only: with a count of 2, faces 0 and 1 stay. All points are kept, so
    // the corner numbers in the faces that remain still fit.
    faces.resize(static_cast<std::size_t>(faceCount));
  }
  KvWVector Centre(const std::vector<int>& corners) const {
    KvWVector centre;
    for (const int corner : corners) {
      const KvWVector& point = points[static_cast<std::size_t>(corner)];
      // Each corner adds its share, so an edge from x = 0 to x = 4 gives 0 / 2 + 4 / 2 = 2. An
      // empty list adds nothing.
      const auto count = static_cast<double>(corners.size());
      centre = {centre.x + point.x / count, centre.y + point.y / count, centre.z + point.z / count};
    }
    return centre;
  }
};

// 0 on the surface of a box.
double FromBox(const KvWVector& point, double size) {
  // For a size of 10, (5, 5, 5) gives 5 and (12, 5, 5) gives 2. The point (12, 5, 0) lies in the
  // plane of a face but outside of it: nearest is 0 there, and only beyond makes the answer 2. Off
  // an edge or a corner this is the largest overhang along one axis, which is less than the
  // straight distance.
  double nearest = size, beyond = 0;
  for (const double at : {point.x, point.y, point.z}) {
    nearest = std::min({nearest, std::abs(at), std::abs(at - size)});
    beyond = std::max({beyond, -at, at - size});
  }
  return std::max(nearest, beyond);
}

// Of a handle that outlives them.
template <typename Handle>
Attributes Of(Handle& handle) {
  // The empty deleter keeps the shared pointer from destroying a handle that it does not own.
  return Attributes(std::shared_ptr<Handle>(&handle, [](Handle*) {}));
}

}  // namespace

void PartHost::DrawBox(Feature& feature, Choices& choices) {
  static constexpr const char* kKinds[] = {"solid", "solid", "volume", "sheet"};
  feature.kind = choices.Of(kKinds);
  const bool isSheet = feature.kind == "sheet", isVolume = feature.kind == "volume";
  // A body of 0 means that there is none to draw in, and the feature is left before any cell is
  // made.
  feature.body = BodyFor(feature.kind, feature.body);
  if (feature.body == 0) return;
  feature.givesToBody = feature.IsSolid() && !said_.Find(feature.body)->IsSet();
  const Frame frame = Frame::Turned(PlaceFor(feature, choices), choices.Real(0, 6), choices.Real(0, 6));
  // Only a sheet may lack faces; a solid or a volume needs all six to enclose its space.
  const BoxAt box(frame, choices.Real(1, 20), isSheet ? choices.Number(2, 6) : 6);
  const testing::ShapeHost host(interface_, feature.body);

  testing::CellHooks hooks;
  hooks.onEdge = [&](CKvWEdgeCurve& edge, int from, int to) {
    // The cell is added first, as SayOfCell writes into the last one. That reference holds only
    // for the call, since the next cell may move the vector.
    feature.edges.emplace_back().centre = box.Centre({from, to});
    const std::size_t number = feature.edges.size() - 1;
    // Cells of a volume keep their centre but get no colour, transparency or links.
    if (!isVolume)
      SayOfCell(Of(edge), feature.edges.back(), Text("edge ", number, " of ", feature.Label()),
                Text("edge", number), choices);
  };
  hooks.onFace = [&](CKvWFace& face, int position) {
    feature.faces.emplace_back().centre = box.Centre(box.faces[static_cast<std::size_t>(position)]);
    if (!isVolume)
      SayOfCell(Of(face), feature.faces.back(), Text("face ", position, " of ", feature.Label()),
                Text("face", position), choices);
  };
  const std::vector<int> faces = host.Faces(box, hooks);
  const int shell = host.Shell(faces, !isSheet);
  Shape& shape = feature.shape;
  const auto picture = [&](auto& handle) {
    // Without an interface, the first feature for which this chance comes up turns pictures on,
    // and is in the picture itself. Once isVisualised is set, the call is not repeated here.
    if (!said_.isVisualised && interface_ == nullptr) {
      choices.Perhaps("first-picture", 5, [&](Choices&) {
        story_.Call("pictures from here on", Host::Module().EnableVisualization());
        said_.isVisualised = feature.isInPicture = true;
      });
    }
    if (feature.isInPicture) GivePicture(handle, feature, box, faces, choices);
  };
  const std::string what =
      Text("draw ", feature.Label(), " of ", box.faces.size(), " faces in body ", feature.body);
  if (isSheet) {
    const std::shared_ptr sheet = host.New<CKvWSheetBody>();
    shape.result = story_.Call(what, sheet->CreateEntity(1, &shell, nullptr, NameOf(feature)));
    shape.attributes = Attributes(sheet);
    picture(*sheet);
  } else {
    const int lump = host.Lump({shell});
    const std::shared_ptr solid = host.New<CKvWSolidBody>();
    shape.result = story_.Call(what, solid->CreateEntity(1, &lump, nullptr, NameOf(feature), isVolume));
    shape.attributes = Attributes(solid);
    // Emptied, so that a test for it fails, as the tests for colour and transparency do in
    // SayOfCell.
    if (isVolume) shape.attributes.parameter = nullptr;
    picture(*solid);
  }
  // Frame and size are captured by value, because the shape keeps this function after the locals
  // here are gone.
  shape.distance = [=, size = box.size](const KvWVector& point) { return FromBox(frame.Of(point), size); };
}

// The cell that was made last takes them, by whatever handle.
void PartHost::SayOfCell(const Attributes& attributes, Cell& cell, const std::string& text,
                         const std::string& place, Choices& choices) {
  // A handle that has no such setter is passed over. What the setter was given is also kept in the
  // cell. The place, such as "edge3", gives each cell a choice of its own name.
  if (attributes.color) {
    cell.color = choices.Perhaps(place + "-colour", 5, [&](Choices& part) {
      const KvWColor color = part.Color();
      story_.Call(Text("colour of ", text, ": ", color), attributes.color(color));
      return color;
    });
  }
  if (attributes.transparency) {
    cell.transparency = choices.Perhaps(place + "-transparency", 8, [&](Choices& part) {
      const int transparency = part.Number(0, 255);
      story_.Call(Text("transparency of ", text, ": ", transparency), attributes.transparency(transparency));
      return transparency;
    });
  }
  SayLinks(attributes, cell, text, place + '-', choices, 20);
}

}  // namespace norvlumo::memory
