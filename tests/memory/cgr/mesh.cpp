/*
 * Makes random meshes, polylines and materials for a host, and compares them with what the reader
 * finds in the file. Whatever is made goes two ways: into the structures the library takes, and
 * into a record of what was said. AnyMesh has a Patch lay its vertices into the shared HostMesh,
 * then adds the face, its colour and its transparency. Coordinates are rounded to float before
 * they are recorded, so they can be compared exactly. Where the order in the file is free, as with
 * triangles and edges, both sides are sorted first.
 */
#include "tests/memory/cgr/mesh.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "norvlumo/reader/cgr/model/tessellation.h"
#include "tests/memory/frame.h"

namespace norvlumo::memory {
namespace {

// Copies the three floats, so that points can be compared and sorted by value instead of by
// address.
Point PointOf(const float* at) { return {at[0], at[1], at[2]}; }

// The forms in which a row of squares can be given.
enum Form { kTriangles, kStrip, kFans };

// Long lists have other forms than short ones.
class Patch {
public:
  // The patch shares the vertex list with those before it. Its first index is taken before it adds
  // its own: after 36 floats, that is 12 vertices, it begins at 12.
  Patch(Choices& choices, testing::HostMesh& mesh)
      : mesh_(mesh),
        first_(static_cast<int>(mesh.vertices.size()) / 3),
        columns_(choices.Number(1, choices.Once(6) ? 60 : 5)),
        rows_(choices.Number(1, choices.Once(6) ? 30 : 4)) {
    const Frame frame = Frame::Turned({choices.Real(-99, 99), choices.Real(-99, 99), choices.Real(-99, 99)},
                                      choices.Real(0, 6), choices.Real(0, 6));
    said.isFlat = choices.Once(2);
    // One more row and column of vertices than of squares: 3 columns and 2 rows take 4 times 3,
    // that is 12 vertices.
    for (int row = 0; row <= rows_; ++row) {
      for (int column = 0; column <= columns_; ++column) {
        // A patch that is not flat bends away from its first corner: at column 2 and row 1 it lies
        // at -0.1 * (1 + 4) = -0.5.
        const double height = said.isFlat ? 0 : -0.1 * (row * row + column * column);
        const KvWVector at = frame.At(column, row, height);
        for (const double value : {at.x, at.y, at.z}) mesh.vertices.push_back(static_cast<float>(value));
      }
    }
    // Comes after the vertices, since AddRow reads them back for the expected triangles. The form
    // is drawn for each row, so one face can mix all three.
    for (int row = 0; row < rows_; ++row) AddRow(row, static_cast<Form>(choices.Number(kTriangles, kFans)));
  }

  // The reference is into the mesh, for the caller to fill in colour and transparency before
  // another face is added.
  KvWFaceTess& AddTo(testing::HostMesh& mesh) {
    KvWFaceTess& face = mesh.AddFace(triangles_, strips_, fans_);
    face.IsPlanar = said.isFlat;
    return face;
  }

  SaidPatch said;

private:
  // Rows lie one after another: with 3 columns and a first index of 12, column 1 of row 2 is 12 +
  // 2 * 4 + 1 = 21.
  int At(int column, int row) const { return first_ + row * (columns_ + 1) + column; }
  // Takes the corners from the list given to the library, already rounded to float, so the
  // expected points equal those it was given.
  void Expect(int a, int b, int c) {
    const auto point = [&](int index) {
      return PointOf(&mesh_.vertices[3 * static_cast<std::size_t>(index)]);
    };
    said.triangles.push_back({point(a), point(b), point(c)});
  }
  // Counter-clockwise seen from above.
  void AddRow(int row, Form form) {
    // A strip starts with the left side of the row, upper corner first, and every square adds its
    // right side. A row of n squares thus has 2n + 2 indices.
    std::vector<int> strip{At(0, row + 1), At(0, row)};
    for (int column = 0; column < columns_; ++column) {
      // Lower left, lower right, upper right, upper left. Whatever the form, the square is cut
      // from a to c, so the same two triangles are expected.
      const int a = At(column, row), b = At(column + 1, row), c = At(column + 1, row + 1),
                d = At(column, row + 1);
      if (form == kStrip) {
        // For one square the strip is d, a, c, b. Every second triangle of a strip is turned
        // round, so a, c, b counts as a, b, c.
        strip.insert(strip.end(), {c, b});
        Expect(d, a, c);
        Expect(a, b, c);
        continue;
      }
      if (form == kFans) fans_.push_back({a, b, c, d});
      if (form == kTriangles) triangles_.insert(triangles_.end(), {a, b, c, a, c, d});
      Expect(a, b, c);
      Expect(a, c, d);
    }
    if (form == kStrip) strips_.push_back(strip);
  }

  testing::HostMesh& mesh_;
  int first_, columns_, rows_;
  std::vector<int> triangles_;
  std::vector<std::vector<int>> strips_, fans_;
};

// Their order and their first corners don't matter, their sense does.
std::vector<Triangle> InOrder(std::vector<Triangle> triangles) {
  // Turning a triangle until its smallest corner is first keeps its sense: 3, 1, 2 becomes 1, 2,
  // 3, while 3, 2, 1 becomes 1, 3, 2 and still differs.
  for (Triangle& triangle : triangles) std::ranges::rotate(triangle, std::ranges::min_element(triangle));
  std::ranges::sort(triangles);
  return triangles;
}

// Resolves the indices to points, so the comparison doesn't depend on how the file numbers its
// vertices.
std::vector<Triangle> TrianglesOf(const CKvBodyTess& body, const CKvFaceTess& face) {
  std::vector<Triangle> triangles;
  ForEachTriangle(face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    const auto point = [&](std::uint32_t index) { return PointOf(VertexOf(body, face, index)); };
    triangles.push_back({point(a), point(b), point(c)});
  });
  return triangles;
}

}  // namespace

// The caller passes the colour that stands for none, as it is another one in collections. The
// result may have no patches, since each face can be left out.
SaidMesh AnyMesh(Choices& choices, const KvWColor& noColor, testing::HostMesh& mesh) {
  SaidMesh said;
  for (int i = choices.Number(1, 5); i > 0; --i) {
    choices.Perhaps("face" + std::to_string(i), 1, [&](Choices& part) {
      Patch patch(part, mesh);
      KvWFaceTess& face = patch.AddTo(mesh);
      patch.said.color = part.Perhaps("colour", 2, [](Choices& more) { return more.Color(); });
      const KvWColor& color = patch.said.color ? *patch.said.color : noColor;
      std::ranges::copy(std::array{color.r, color.g, color.b}, face.Color);
      // A drawn colour that happens to equal the one for none can't be told from it, so none is
      // expected. The reference may point into this optional and must not be used afterwards.
      if (color.r == noColor.r && color.g == noColor.g && color.b == noColor.b) patch.said.color.reset();
      face.Transparency =
          static_cast<unsigned char>(patch.said.transparency = part.Once(3) ? part.Number(0, 255) : 0);
      said.patches.push_back(std::move(patch.said));
    });
  }
  for (int i = choices.Number(0, 3); i > 0; --i) {
    choices.Perhaps("edge" + std::to_string(i), 1, [&](Choices& part) {
      said.edges.push_back(AnyPolyline(part, mesh));
      // AnyPolyline gives every line a colour, but none is expected of an edge beside faces.
      said.edges.back().color.reset();
    });
  }
  said.material = choices.Perhaps("material", 4, AnyCgrMaterial);
  if (said.material) {
    mesh.body.IsMaterial = true;
    mesh.body.material = *said.material;
  }
  return said;
}

SaidPolyline AnyPolyline(Choices& choices, testing::HostMesh& mesh) {
  SaidPolyline line;
  std::vector<float> coordinates;
  // The first coordinate counts down, as in 3, 2, 1, so no two points of a line coincide.
  for (int i = choices.Number(2, choices.Once(6) ? 400 : 7); i > 0; --i) {
    line.points.push_back({static_cast<float>(i), static_cast<float>(choices.Real(-99, 99)),
                           static_cast<float>(choices.Real(-99, 99))});
    coordinates.insert(coordinates.end(), line.points.back().begin(), line.points.back().end());
  }
  // Without a drawn colour the line is given white, and white is then expected, not the lack of a
  // colour.
  const KvWColor color = choices.Once(2) ? choices.Color() : kWhite;
  line.color = color;
  std::ranges::copy(std::array{color.r, color.g, color.b}, mesh.AddEdge(std::move(coordinates)).Color);
  return line;
}

KvWCGRMaterial AnyCgrMaterial(Choices& choices) {
  KvWCGRMaterial material;
  for (float* color :
       {material.AmbientColor, material.DiffuseColor, material.SpecularColor, material.BlendColor}) {
    for (int i = 0; i < 3; ++i) color[i] = static_cast<float>(choices.Real(0, 1));
  }
  for (float* value : {&material.SpecularExpt, &material.AmbientCoef, &material.DiffuseCoef,
                       &material.SpecularCoef, &material.TransparencyCoef, &material.ReflectivityCoef}) {
    *value = static_cast<float>(choices.Real(0, 1));
  }
  for (auto* plane : {&material.PlanarS, &material.PlanarT, &material.PlanarR, &material.PlanarQ}) {
    for (float& coefficient : *plane) coefficient = static_cast<float>(choices.Real(-9, 9));
  }
  for (int& value : material.furtherValues) value = choices.Number(0, 9);
  choices.Perhaps("texture", 2, [&](Choices& part) {
    material.IsTexture = true;
    KvWCGRTexture& texture = material.TextureData;
    const int components = part.Number(3, 4);
    texture.leadingValue = part.Once(2) ? components - 1 : 0;
    texture.xSize = part.Number(1, 12);
    texture.ySize = part.Number(1, 12);
    // Compare divides this by the two sizes to get the bytes of a pixel back: 5 by 2 pixels of 3
    // bytes are 30, and 30 / 10 is 3.
    texture.PixelLength = texture.xSize * texture.ySize * components;
    texture.pixels = new unsigned char[static_cast<std::size_t>(texture.PixelLength)];
    for (int i = 0; i < texture.PixelLength; ++i)
      texture.pixels[i] = static_cast<unsigned char>(part.Number(0, 255));
    texture.PathName = CopyText("Eiche hell.png");
  });
  return material;
}

void Compare(StoryTeller& story, const std::string& where, const SaidMesh& said, const CKvBodyTess& read) {
  story.Compare("mesh: number of faces", where, said.patches.size(), read.GetFaceCount());
  // Goes only as far as both sides have faces. A different number has been told just before.
  for (int i = 0; i < std::min(static_cast<int>(said.patches.size()), read.GetFaceCount()); ++i) {
    const SaidPatch& patch = said.patches[static_cast<std::size_t>(i)];
    const CKvFaceTess& face = *read.GetFace(i);
    const std::string at = Text("face ", i, " of ", where);
    const std::vector<Triangle> triangles = TrianglesOf(read, face);
    if (InOrder(patch.triangles) != InOrder(triangles)) {
      story.Differ("mesh: triangles",
                   Text(at, ": said ", InOrder(patch.triangles), ", reads ", InOrder(triangles)));
    }
    story.Compare("mesh: a colour", at, patch.color.has_value(), face.HasColor());
    if (patch.color) story.Compare("mesh: colour", at, patch.color, face.GetColor());
    story.Compare("mesh: transparency", at, patch.transparency, face.GetTransparency());
    story.Compare("mesh: planar", at, patch.isFlat, face.IsPlanar());
    if (patch.isFlat && face.HasNormal()) {
      const auto& [a, b, c] = triangles.front();
      const float* n = face.GetNormal();
      // A normal is perpendicular to the two sides that leave the first corner, so both products
      // should be near 0. For (0, 0, 1) and a triangle in the plane of x and y they are exactly 0.
      const double along = n[0] * (b[0] - a[0]) + n[1] * (b[1] - a[1]) + n[2] * (b[2] - a[2]);
      const double across = n[0] * (c[0] - a[0]) + n[1] * (c[1] - a[1]) + n[2] * (c[2] - a[2]);
      if (std::hypot(along, across) > 0.01)
        story.Compare("mesh: normal", at, "one that fits", std::span(n, 3));
    }
  }

  // Edges come in any order. Only those without faces have colours.
  const auto inOrder = [](std::vector<std::string> texts) {
    std::ranges::sort(texts);
    return texts;
  };
  // Edges are compared as texts of their points and colour, which gives them an order to be sorted
  // by.
  std::vector<std::string> saidEdges, readEdges;
  for (const SaidPolyline& edge : said.edges)
    saidEdges.push_back(Text(edge.points, " coloured ", edge.color));
  for (int i = 0; i < read.GetEdgeCount(); ++i) {
    const CKvEdgeTess& edge = *read.GetEdge(i);
    std::vector<Point> points;
    for (int k = 0; k < edge.GetPointCount(); ++k)
      points.push_back(PointOf(edge.GetPoint(k)->GetCoordinates()));
    readEdges.push_back(
        Text(points, " coloured ", said.patches.empty() ? std::optional(edge.GetColor()) : std::nullopt));
  }
  story.Compare(said.patches.empty() ? "wire: edges" : "mesh: edges", where, inOrder(saidEdges),
                inOrder(readEdges));

  // Unlike the edges, single points are expected in the order in which they were said.
  if (!said.points.empty()) {
    std::vector<Point> points;
    for (int i = 0; i < read.GetPointCount(); ++i)
      points.push_back(PointOf(read.GetPoint(i)->GetCoordinates()));
    story.Compare("wire: points", where, said.points, points);
  }
}

void Compare(StoryTeller& story, const std::string& where, const std::optional<KvWCGRMaterial>& said,
             const CKvMaterialInheritance* read) {
  story.Compare("mesh: a material", where, said.has_value(), read != nullptr);
  // Whether there is a material has been compared by now. The rest needs both sides.
  if (!said || read == nullptr) return;
  story.Compare("mesh: colours of its material", where,
                std::array{PointOf(said->AmbientColor), PointOf(said->DiffuseColor),
                           PointOf(said->SpecularColor), PointOf(said->BlendColor)},
                std::array{PointOf(read->GetColor1()), PointOf(read->GetColor2()), PointOf(read->GetColor3()),
                           PointOf(read->GetColor4())});
  story.Compare("mesh: coefficients of its material", where,
                std::array{said->SpecularExpt, said->AmbientCoef, said->DiffuseCoef, said->SpecularCoef,
                           said->TransparencyCoef, said->ReflectivityCoef},
                std::array{read->GetCoefficient1(), read->GetCoefficient2(), read->GetCoefficient3(),
                           read->GetCoefficient4(), read->GetCoefficient5(), read->GetCoefficient6()});
  // The reader's sixteen values lie in a row from the first plane on, in the order S, T, R, Q, so
  // the fifth is the first of PlanarT.
  story.Compare("mesh: planes of its material", where,
                std::array{std::span(said->PlanarS), std::span(said->PlanarT), std::span(said->PlanarR),
                           std::span(said->PlanarQ)},
                std::span(read->GetPlaneS(), 16));
  // The five further values stand against options 1, 2, 4, 5 and 6, in this order. Option 3 has no
  // counterpart among them.
  story.Compare("mesh: options of its material", where, said->furtherValues,
                std::array{read->GetOption1(), read->GetOption2(), read->GetOption4(), read->GetOption5(),
                           read->GetOption6()});
  const CKvTexturePixelImage* texture = nullptr;
  read->GetTexture(texture);
  story.Compare("mesh: a texture", where, said->IsTexture, texture != nullptr);
  if (said->IsTexture && texture != nullptr) {
    const KvWCGRTexture& image = said->TextureData;
    story.Compare("mesh: pixels of its texture", where,
                  std::span(image.pixels, static_cast<std::size_t>(image.PixelLength)), texture->GetPixels());
    story.Compare("mesh: bytes of a pixel", where, image.PixelLength / (image.xSize * image.ySize),
                  texture->GetComponentCount());
    story.Compare("mesh: path of its texture", where, image.PathName, texture->GetPathName());
  }
}

}  // namespace norvlumo::memory
