// An example host that evaluates: prints name, colour and box of each solid that a part shows, and writes the
// edges as polylines into a Wavefront OBJ file, in millimetres.
#include <norvlumo/reader.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>
#include <vector>

#include "output.h"

namespace {

constexpr double kSag = 0.01;
constexpr double kLongestChord = 1e6;

// The edges of one solid, each once, although two faces use it.
struct Wireframe {
  std::vector<KvPolyline> edges;
  std::set<std::int32_t> seen;
  int failures = 0;

  void Add(const CKvGroup& group) {
    for (const auto& member : group.GetMembers()) {
      const auto* solid = dynamic_cast<const CKvSolid*>(member.get());
      if (!IsNew(solid)) continue;
      for (const auto& volume : solid->GetBodies()) {
        if (!IsNew(volume.get())) continue;
        for (const auto& skin : volume->GetSkins()) {
          if (IsNew(skin.get())) Add(*skin);
        }
      }
    }
  }

  void Add(const CKvSkin& skin) {
    for (const auto& face : skin.GetFaces()) {
      if (!IsNew(face.get())) continue;
      for (const auto& loop : face->GetLoops()) {
        if (!IsNew(loop.get())) continue;
        for (const auto& segment : loop->GetSegments()) {
          if (IsNew(segment.get())) Add(*segment);
        }
      }
    }
  }

  void Add(const CKvCurveSegment& segment) {
    const auto curve = segment.CreateCurve();
    const double start = segment.GetStartParameter();
    const double end = segment.GetEndParameter();
    KvPolyline polyline;
    if (curve && start != norvlumo::kMissingReal && end != norvlumo::kMissingReal &&
        curve->Discretize(start, end, polyline, kLongestChord, kSag) == 0) {
      edges.push_back(std::move(polyline));
    } else {
      ++failures;
    }
  }

  bool IsNew(const CKvEntity* entity) { return entity && seen.insert(entity->GetId()).second; }
};

// Red, green and blue, from 0 to 255. An image with alpha is a reflection, and leaves the colour.
std::array<double, 3> MeanOf(const CKvTexturePixelImage& image) {
  const std::span<const std::uint8_t> pixels = image.GetPixels();
  const auto components = static_cast<std::size_t>(image.GetComponentCount());
  const bool hasAlpha = components % 2 == 0;
  if (hasAlpha || pixels.size() < components) return {255, 255, 255};
  std::array<double, 3> mean{};
  for (std::size_t i = 0; i < pixels.size(); ++i) mean[i % components] += pixels[i];
  for (double& sum : mean) sum /= static_cast<double>(pixels.size() / components);
  if (components == 1) mean[2] = mean[1] = mean[0];
  return mean;
}

// What a user sees of a solid: its material, else its colour. The tessellation knows which material prevails;
// a solid without one is told by its colour alone.
class SeenColors {
public:
  explicit SeenColors(CKvPart& part) {
    CKvCgr* picture = nullptr;
    if (part.GetCgr(picture) != 1) return;
    for (std::int32_t i = 0; i < picture->GetBodyCount(); ++i) {
      const CKvBodyTess& body = *picture->GetBody(i);
      if (body.GetMaterial() != nullptr) materials_.emplace(body.GetId(), body.GetMaterial());
    }
  }

  KvRgb Of(const CKvGroup& solid) {
    KvRgb color;
    bool isSet = false;
    solid.GetColor(color, isSet);
    const auto found = materials_.find(static_cast<std::uint32_t>(solid.GetTag()));
    if (found == materials_.end()) return color;
    const CKvMaterialInheritance& material = *found->second;
    std::array<double, 3> light{255, 255, 255};
    if (const CKvTexturePixelImage* image = nullptr; material.GetTexture(image)) {
      const auto [entry, isNew] = means_.try_emplace(image);  // many solids may share it
      if (isNew) entry->second = MeanOf(*image);
      light = entry->second;
    }
    const auto shade = [&](std::size_t i) {
      return static_cast<int>(std::lround(material.GetColor2()[i] * material.GetCoefficient3() * light[i]));
    };
    return {shade(0), shade(1), shade(2)};
  }

private:
  std::map<std::uint32_t, const CKvMaterialInheritance*> materials_;
  std::map<const CKvTexturePixelImage*, std::array<double, 3>> means_;
};

// The box is that of the edges; a curved face may bulge beyond it.
void Print(const std::string& name, const KvRgb& color, const Wireframe& wireframe) {
  Coordinates low{HUGE_VAL, HUGE_VAL, HUGE_VAL};
  Coordinates high{-HUGE_VAL, -HUGE_VAL, -HUGE_VAL};
  for (const KvPolyline& edge : wireframe.edges) {
    for (const Coordinates& point : edge.points) {
      for (std::size_t i = 0; i < 3; ++i) {
        low[i] = std::min(low[i], point[i]);
        high[i] = std::max(high[i], point[i]);
      }
    }
  }
  std::printf("%s, colour %d %d %d: %d edges, from (%.3f, %.3f, %.3f) to (%.3f, %.3f, %.3f)\n", name.c_str(),
              color.red, color.green, color.blue, static_cast<int>(wireframe.edges.size()), low[0], low[1],
              low[2], high[0], high[1], high[2]);
}

void WritePolylines(const std::string& name, const Wireframe& wireframe, std::FILE* file) {
  std::fprintf(file, "o %s\n", name.c_str());
  for (const KvPolyline& edge : wireframe.edges) {
    for (const auto& [x, y, z] : edge.points) std::fprintf(file, "v %.9g %.9g %.9g\n", x, y, z);
    // Negative numbers count back from the last vertex.
    std::fputs("l", file);
    for (int i = -static_cast<int>(edge.points.size()); i < 0; ++i) std::fprintf(file, " %d", i);
    std::fputs("\n", file);
  }
}

int Fail(const char* message) {
  std::fprintf(stderr, "solid_edges: %s\n", message);
  return EXIT_FAILURE;
}

}  // namespace

int main(int argumentCount, char** arguments) {
  if (argumentCount != 3) {
    std::fputs("usage: solid_edges PART OBJ\n", stderr);
    return 2;
  }
  EnableDefaultLoadFeatures();
  SetDefaultLoadCgr(1);
  CKvPart* part = OpenPartDocument(arguments[1], nullptr, DocumentKind::kProbe);
  // A CGR file opens, too, but has a picture alone.
  if (part == nullptr || part->GetNodeCount() == 0) return Fail(FailureOf(arguments[1], "no part").c_str());
  // "*.CATPart" can stand for two parts.
  if (GetDocumentTypeByExtension(arguments[2]) >= 0) return Fail("the output would replace a document");
  std::FILE* file = std::fopen(arguments[2], "w");
  if (!file) return Fail("the output cannot be created");

  int failures = 0;
  bool showsSolid = false;
  SeenColors colors(*part);
  // A part keeps a solid for many steps of its history, and shows the last.
  for (const CKvGroup* group : part->GetBodyGroups()) {
    if (!group || group->GetType() != norvlumo::entity_type::kSolidGroup || group->IsShown() != 1) continue;
    showsSolid = true;
    Wireframe wireframe;
    wireframe.Add(*group);
    failures += wireframe.failures;
    if (wireframe.edges.empty()) continue;
    const std::string name = Printable(group->GetBodyName().value_or("solid"));
    Print(name, colors.Of(*group), wireframe);
    WritePolylines(name, wireframe, file);
  }
  // Records of the geometry are read when they are asked for.
  const bool isSound = part->GetError() == ReaderError::kNone;
  CKvObject* object = part;
  ReleaseReaderObject(&object);
  if (!CloseOutput(file)) return Fail("the output cannot be written");
  if (!isSound) return Fail("the part is damaged");
  if (failures != 0) return Fail("some edges cannot be evaluated");
  if (!showsSolid) std::fputs("solid_edges: the part shows no solid\n", stderr);
  return Finish(EXIT_SUCCESS);
}
