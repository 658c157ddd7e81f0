// Solids, volumes and sheets, of one or more blocks.
#include <algorithm>
#include <utility>

#include "tests/memory/part/blocks.h"
#include "tests/memory/part/part_host.h"

namespace norvlumo::memory {
namespace {

// Of a handle that outlives them.
template <typename Handle>
Attributes Of(Handle& handle) {
  // The empty deleter lets Attributes hold a shared pointer without freeing a handle that belongs
  // to someone else.
  return Attributes(std::shared_ptr<Handle>(&handle, [](Handle*) {}));
}

// Of several blocks, as one.
struct Blocks {
  // Stays in step with outline.faces, as GivePicture pairs the two by position.
  std::vector<int> faces;
  testing::Polyhedron outline;
  std::vector<Distance> distances;
  double volume = 0;

  // Gives its faces.
  std::vector<int> Add(Block&& block) {
    // Must be read before the points are inserted. Corners count from the block's own first point,
    // so if the first block has 8 points, corner 3 of the second becomes 11.
    const int before = static_cast<int>(outline.points.size());
    outline.points.insert(outline.points.end(), block.outline.points.begin(), block.outline.points.end());
    for (std::vector<int>& corners : block.outline.faces) {
      for (int& corner : corners) corner += before;
      outline.faces.push_back(std::move(corners));
    }
    faces.insert(faces.end(), block.faces.begin(), block.faces.end());
    distances.push_back(std::move(block.distance));
    volume += block.volume;
    // The numbers were copied into faces above, so the block's own list can be moved out to the
    // caller, which makes a shell of just this block.
    return std::move(block.faces);
  }
};

}  // namespace

// A shell that a host tries in vain: a face alone, or a box with another face that is open. What has closed
// faces becomes a sheet of the current body. One that is given up leaves nothing.
void PartHost::TryShell(int id, Choices& choices) {
  Feature sheet;
  // The step's own feature bears the positive id.
  sheet.id = -id;
  sheet.kind = "sheet";
  sheet.body = currentBody_;
  const testing::ShapeHost host(interface_, currentBody_);
  const Frame frame = Frame::Turned(PlaceFor(sheet, choices), choices.Real(0, 6), choices.Real(0, 6));
  CellSayings sayings;
  // Edges are drawn but nothing is recorded of them. Faces get a cell with a colour, which has to
  // survive the refusal.
  sayings.onEdge = [](CKvWEdgeCurve&, const KvWVector&) {};
  sayings.onFace = [&](CKvWFace& face, const KvWVector& centre) {
    Cell& cell = sheet.faces.emplace_back();
    cell.centre = centre;
    cell.color = choices.Color();
    story_.Call(Text("colour of a face: ", *cell.color), face.SetColor(*cell.color));
  };
  const bool hasOpenFace = choices.Once(2), isGivenUp = choices.Once(3);
  // With an open face to come the box is whole, so that the added face is the one at fault.
  // Without it a single face is drawn, which is itself at fault.
  const Block block = DrawBox(host, frame, choices.Real(1, 20), sayings, hasOpenFace ? 6 : 1);
  std::vector<int> faces = block.faces, atFault = block.faces;
  if (hasOpenFace) {
    std::vector<std::vector<int>> loops =
        host.Boundaries({block.outline.points, {block.outline.faces.front()}});
    // Without its last edge the loop no longer returns to its start, which leaves the face open.
    loops.front().pop_back();
    atFault = host.Faces(loops);
    faces.push_back(atFault.front());
  }
  // The faces have been drawn by now, but the shell is asked for with none. This case expects a
  // code of its own, and ends before anything is recorded in said_.
  if (isGivenUp) faces.clear();
  const int result = host.Shell(faces);
  story_.Note(Text("a shell of ", faces.size(), " faces -> ", result));
  story_.Compare("refused shell: result", sheet.Label(), isGivenUp ? codes::kNoFaces : codes::kNotAVertex,
                 result);
  if (isGivenUp) return;

  KvWShellErrDetails* details = nullptr;
  // Asked of a new shell handle, as host.Shell gives back no more than a number. The ids are
  // copied into a vector for the comparison, and compared only if there are details.
  story_.Call("details of the refusal", host.New<CKvWShell>()->GetLastErrDetails(details));
  if (details != nullptr)
    story_.Compare("refused shell: its faces", sheet.Label(), atFault,
                   std::vector(details->ids, details->ids + details->count));
  // The part body does not take the sheet, so a new set is made for it. Its number comes from the
  // back of the list, where the call has just put it.
  if (said_.Find(currentBody_)->kind == kPartBody) {
    AddBodyOfTheLibrary(kSet, 0);
    sheet.body = said_.bodies.back().number;
  }
  ++refusedShells_;
  // Both kinds of name draw on one counter: an open face first and a lone face second give
  // MajorShell_Solid1 and IsolatedFace_Solid2.1.
  sheet.name = hasOpenFace ? Text("MajorShell_Solid", refusedShells_)
                           : Text("IsolatedFace_Solid", refusedShells_, ".1");
  sheet.shape.distance = block.distance;
  said_.features.push_back(std::move(sheet));
}

// Builds from the inside out: blocks give faces, faces give shells, shells give lumps unless it is
// a sheet, and CreateEntity joins the pieces. Cells are recorded by the callbacks while the blocks
// are drawn, so feature.faces is complete before a picture is given.
void PartHost::DrawSolid(Feature& feature, Choices& choices) {
  static constexpr const char* kKinds[] = {"solid", "solid", "volume", "sheet"};
  feature.kind = choices.Of(kKinds);
  const bool isSheet = feature.kind == "sheet", isVolume = feature.kind == "volume";
  // Comes before the solid has a body of its own, as the trial works in the current body.
  if (!isSheet) choices.Perhaps("try", 5, [&](Choices& part) { TryShell(feature.id, part); });
  feature.body = BodyFor(feature.kind, feature.body);
  if (feature.body == 0) return;
  feature.givesToBody = feature.IsSolid() && !said_.Find(feature.body)->IsSet();
  const Frame frame = Frame::Turned(PlaceFor(feature, choices), choices.Real(0, 6), choices.Real(0, 6));
  const testing::ShapeHost host(interface_, feature.body);

  CellSayings sayings;
  const auto say = [&](const char* kind, std::vector<Cell>& cells, auto& handle, const KvWVector& centre) {
    // Taken before the cell is added, so it is the cell's position, counted from 0 across all
    // blocks.
    const std::size_t number = cells.size();
    Cell& cell = cells.emplace_back();
    cell.centre = centre;
    // The cells of a volume are recorded with their centre alone and are given no attributes.
    if (isVolume) return;
    SayOfCell(Of(handle), cell, Text(kind, " ", number, " of ", feature.Label()), Text(kind, number),
              choices);
  };
  sayings.onEdge = [&](auto& edge, const KvWVector& centre) { say("edge", feature.edges, edge, centre); };
  sayings.onFace = [&](auto& face, const KvWVector& centre) { say("face", feature.faces, face, centre); };

  Blocks blocks;
  const auto shellOf = [&](Block block, bool isCavity) {
    const std::vector<int> faces = blocks.Add(std::move(block));
    return story_.Call(Text(isCavity ? "cavity" : "shell", " of ", faces.size(), " faces"),
                       host.Shell(faces, !isSheet, isCavity));
  };
  std::vector<int> pieces;  // shells of a sheet, else lumps
  // Whole division gives a room of 21, 10 or 7 for one, two or three blocks. With three, the
  // blocks start at 0, 7 and 14, and a size of at most 6 keeps one box short of the next.
  const int count = choices.Once(2) ? 1 : choices.Number(2, 3), room = 21 / count;
  for (int i = 0; i < count; ++i) {
    const Frame place{frame.At(i * room, 0), frame.x, frame.y, frame.z};
    const double size = choices.Real(1, room - 1);
    const bool isRound = choices.Once(3);
    // A sheet may stay open, with as few as two faces, while a solid or volume needs all six. A
    // cylinder takes no such count.
    const int faceCount = isSheet ? choices.Number(2, 6) : 6;
    std::vector<int> shells{shellOf(
        isRound ? DrawCylinder(host, place, size, sayings) : DrawBox(host, place, size, sayings, faceCount),
        false)};
    if (!isSheet && choices.Once(4)) {
      // The hollow is a box of half the size, moved in by a quarter: in a box of 8 it runs from 2
      // to 6 on each axis and leaves a wall of 2 all round. Its shell follows the outer one in the
      // lump.
      const double quarter = size / 4;
      const Frame inside{place.At(quarter, quarter, quarter), frame.x, frame.y, frame.z};
      shells.push_back(shellOf(DrawBox(host, inside, size / 2, sayings, 6, true), true));
    }
    pieces.push_back(isSheet ? shells.front() : host.Lump(shells));
  }

  Shape& shape = feature.shape;
  // The extra arguments are for solids, whose CreateEntity also asks whether it is a volume. A
  // sheet passes none.
  const auto draw = [&](auto handle, auto... more) {
    shape.result = story_.Call(Text("draw ", feature.Label(), " of ", count, " blocks with ",
                                    blocks.faces.size(), " faces in body ", feature.body),
                               handle->CreateEntity(count, pieces.data(), nullptr, NameOf(feature), more...));
    shape.attributes = Attributes(handle);
    // Switching pictures on is a call to the whole module, so it is made only without an
    // interface, and at most once for the part. This feature then needs a picture too.
    if (!said_.isVisualised && interface_ == nullptr) {
      choices.Perhaps("first-picture", 5, [&](Choices&) {
        story_.Call("pictures from here on", Host::Module().EnableVisualization());
        said_.isVisualised = feature.isInPicture = true;
      });
    }
    if (feature.isInPicture) GivePicture(*handle, feature, blocks.outline, blocks.faces, choices);
  };
  if (isSheet) {
    draw(std::shared_ptr(host.New<CKvWSheetBody>()));
  } else {
    draw(std::shared_ptr(host.New<CKvWSolidBody>()), isVolume);
  }
  // An empty setter means that the attribute cannot be given, the same test that SayOfCell makes
  // for colour and transparency.
  if (isVolume) shape.attributes.parameter = nullptr;
  if (!isSheet) shape.volume = blocks.volume;
  // NearestOf reads the first distance without a check, which holds as at least one block is
  // drawn.
  shape.distance = NearestOf(std::move(blocks.distances));
}

// The cell that was made last takes them, by whatever handle.
void PartHost::SayOfCell(const Attributes& attributes, Cell& cell, const std::string& text,
                         const std::string& place, Choices& choices) {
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
  // The place keeps the names of these choices apart from cell to cell, for example face0- and
  // face1-.
  SayLinks(attributes, cell, text, place + '-', choices, 20);
}

}  // namespace norvlumo::memory
