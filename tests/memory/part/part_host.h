// A random host that writes one part.
#pragma once

#include <algorithm>
#include <array>
#include <memory>
#include <set>
#include <string>

#include "tests/memory/contents.h"
#include "tests/memory/hosts.h"
#include "tests/memory/part/links.h"
#include "tests/memory/part/model.h"
#include "tests/support/host_mesh.h"

namespace norvlumo::memory {

// Each step both calls the library and records in said_ what it told it, so that Compare has
// something to hold the written document against. A step that changes one without the other makes
// the two disagree. The base is private, as nothing else is said for a class, so other code
// reaches its members only through what is public here.
class PartHost : DocumentHost<CKvWCATPart, KvWPartNamedView> {
public:
  PartHost(Host& host, const std::string& name, bool byInterface, Choices& choices);

  // Says something at random.
  void Step(int id, Choices& choices);
  void Close();
  void Compare();
  // What it has written.
  std::vector<std::string> Files() const;

private:
  KvWBodyProp AnyBody(SaidBody& body, Choices& choices);
  // TryShell reads the new body's number from the back of said_.bodies straight after this call,
  // so the new body has to be appended last.
  void AddBodyOfTheLibrary(int kind, int parent);
  // DrawSolid takes a result of 0 as having no body to draw in, and then stops before it makes any
  // geometry.
  int BodyFor(const std::string& kind, int body);

  // The steps. The id is their own.
  void MakeBody(int id, Choices& choices);
  void ChooseBody(int id, Choices& choices);
  void Draw(int id, Choices& choices);
  void SayMore(int id, Choices& choices);
  void MakeSelectionSet(int id, Choices& choices);
  void PublishBody(int id, Choices& choices);
  void AddBodyParameter(int id, Choices& choices);
  void MakeCapture(int id, Choices& choices);
  void FillCapture(int id, Choices& choices);
  void MakeLayers(int id, Choices& choices);
  void HidePlanes(int id, Choices& choices);
  void RemoveHandle(int id, Choices& choices);

  void DrawShape(Feature& feature, Choices& choices);
  void DrawSolid(Feature& feature, Choices& choices);
  // DrawSolid calls this with its own feature's id. The sheet recorded here gets that id negated,
  // so that the two stay apart.
  void TryShell(int id, Choices& choices);
  void DrawAxes(Feature& feature, Choices& choices);
  void DrawAxisLine(Feature& circle, Choices& choices);
  void DrawCloud(Feature& feature, Choices& choices);
  // Attributes that it has not yet, each once in so many times.
  void SayMore(Feature& feature, Choices& choices, int onceIn);
  // Publication, selection set and annotation of a feature or cell. The place goes before the names of the
  // choices.
  void SayLinks(const Attributes& attributes, Named& named, const std::string& text, const std::string& place,
                Choices& choices, int onceIn);
  void Annotate(const Attributes::Setter<const SaidAnnotation&>& give, const std::string& target,
                Choices& choices);
  void CompareCaptures(const CKvTPSSet* annotations, const Targets& targets);
  void CompareCapture(const SaidCapture& capture, const CKvTPSCapture& read, const Targets& targets);
  void CompareBodies(const SaidCapture& capture, const CKvTPSCapture& read, const Targets& targets);
  void CompareLayers(CKvPart& part);
  static SeenContents ContentsOf(CKvPart& part);

  void SayOfCell(const Attributes& attributes, Cell& cell, const std::string& text, const std::string& place,
                 Choices& choices);
  // The numbers in faces run parallel to box.faces, and feature.faces must already hold a cell for
  // each of them, since a colour in the picture is written there by position.
  template <typename Handle>
  void GivePicture(Handle& handle, Feature& feature, const testing::Polyhedron& box,
                   const std::vector<int>& faces, Choices& choices);
  static KvWVector PlaceFor(const Feature& feature, Choices& choices);
  static const char* NameOf(const Feature& feature) { return feature.name ? feature.name->c_str() : nullptr; }

  SaidPart said_;
  // The number that said_.Find takes, not a position in a list. TryShell draws in this body.
  int currentBody_ = 0;
  std::vector<std::string> datums_;  // the labels of those on geometry
  // Goes into the names expected of the sheets that refused shells leave. Shells given up for want
  // of faces are not counted.
  int refusedShells_ = 0;
  std::set<int> bodiesWithHandles_;  // for their one solid
};

template <typename Handle>
void PartHost::GivePicture(Handle& handle, Feature& feature, const testing::Polyhedron& box,
                           const std::vector<int>& faces, Choices& choices) {
  testing::HostMesh mesh;
  for (std::size_t i = 0; i < box.faces.size(); ++i) {
    std::vector<int> corners;
    for (const int corner : box.faces[i]) {
      // The vertices are a flat list with three floats each, so the next vertex has the number
      // size / 3, read before its coordinates go in. Faces share no vertices: after a first face
      // with four corners the list holds 12 floats, and the second face starts at vertex 4.
      corners.push_back(static_cast<int>(mesh.vertices.size()) / 3);
      const KvWVector& point = box.points[static_cast<std::size_t>(corner)];
      for (const double at : {point.x, point.y, point.z}) mesh.vertices.push_back(static_cast<float>(at));
    }
    KvWFaceTess& face = mesh.AddFace({}, {}, {corners});
    face.IsPlanar = true;
    // Ties this piece of the picture to the face that the library made, so the order of faces must
    // be that of the outline.
    face.FaceID = faces[i];
    choices.Perhaps(Text("face", i, "-picture"), 5, [&](Choices& part) {
      feature.faces[i].meshColor = KvWColor{part.Number(0, 200), part.Number(0, 200), part.Number(0, 200)};
      const auto& [r, g, b] = *feature.faces[i].meshColor;
      std::ranges::copy(std::array{r, g, b}, face.Color);
      story_.Note(
          Text("in the picture, face ", i, " of ", feature.Label(), " is ", *feature.faces[i].meshColor));
    });
  }
  // The mesh is local, so its body is handed over here, after the last face has been added.
  story_.Call("picture of " + feature.Label(), handle.SetVisualData(mesh.Body()));
}

}  // namespace norvlumo::memory
