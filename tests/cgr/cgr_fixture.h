// A host that writes a tessellation in one of the three settings, and what the reader finds in it.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>
#include <optional>

#include "norvlumo/format/release.h"
#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/module/host_part.h"
#include "tests/support/cgr_mesh.h"
#include "tests/support/host_mesh.h"
#include "tests/support/release_text.h"
#include "tests/support/running_session.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {

using ::testing::ElementsAre;
using ::testing::ElementsAreArray;
using ::testing::FloatNear;
using ::testing::HasSubstr;
using ::testing::Pointwise;

// Each has a form of its own, but the last.
inline constexpr Release kCgrReleases[] = {kR10, kR11, kR12, kR13, kR14, kR15, kR16, kR17, kR18, kR19, kR32};

// The settings differ in how a body gets in: through one root collection of a .cgr file, through a
// sheet entity in a .cgr file, or through a sheet with a shell in a .CATPart.
enum class Setting { kCollections, kEntities, kPart };
inline constexpr Setting kSettings[] = {Setting::kCollections, Setting::kEntities, Setting::kPart};

using Floats = std::vector<float>;
// Pointers do not convert to float, so the braces choose the iterator constructor and copy the
// range.
inline Floats FloatsAt(const float* values, std::size_t count = 3) { return {values, values + count}; }

inline Floats PointsOf(const CKvEdgeTess& edge) {
  Floats points;
  for (int i = 0; i < edge.GetPointCount(); ++i) {
    const Floats point = FloatsAt(edge.GetPoint(i)->GetCoordinates());
    points.insert(points.end(), point.begin(), point.end());
  }
  return points;
}

inline const CKvRep& ChildOf(const CKvRep& collection, int index) {
  const CKvRep* child = nullptr;
  // The reference cast throws std::bad_cast when the parent is not a collection, so a wrong
  // structure ends the test instead of being read.
  if (dynamic_cast<const CKvRepCollection&>(collection).GetChild(index, child) == 0)
    throw std::out_of_range("child");
  return *child;
}

// In session mode.
class CgrHost {
public:
  CgrHost(Setting setting, Release release)
      : path(folder.File(setting == Setting::kPart ? "a.CATPart" : "a.cgr")), setting_(setting) {
    // The kind of document and its release have to be set before CreateV5File is called.
    if (setting == Setting::kPart) {
      Module().InitializeCATPart(PartOptions(path, release).bodyProperties, KvWV5Rx(IndexOf(release)), true);
      Module().EnableVisualization();  // the only way before V5R19
    } else {
      Module().InitializeCATCGR(KvWV5Rx(IndexOf(release)), setting == Setting::kCollections);
    }
    id_ = Module().CreateV5File(path.c_str(), false);
    EXPECT_GT(id_, 0);
    if (setting == Setting::kCollections) root.emplace().SetAsRootRep();
  }

  CCatV5Module& Module() const { return session_.Module(); }

  // The result of the call, 0 for an id.
  int AddBody(KvWBodyTess* body) {
    // AddRep gives a positive id for success: 12 becomes 0, while an error such as -5006 passes
    // through.
    if (root) return std::min(root->AddRep(body), 0);
    CKvWSheetBody sheet;
    if (setting_ == Setting::kPart) {
      // In a part the sheet gets geometry before it takes a mesh. One triangle serves for any
      // body, and its shape has nothing to do with what the mesh shows.
      const ShapeHost host;
      const int shell = host.Shell(host.Faces({{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, {{0, 1, 2}}}), false);
      sheet.CreateEntity(1, &shell, nullptr, nullptr);
    }
    return sheet.SetVisualData(body);
  }

  int Close() { return Module().CloseV5File(id_); }

  // Closes the document. Most slips lose what follows them without an error: so a last body is added, which
  // must be found, and no byte may be left.
  CKvCgr& Read() {
    HostMesh last(3);
    last.vertices[0] = kMark;
    last.AddFace({0, 1, 2});
    EXPECT_EQ(AddBody(last.Body()), 0);
    CKvCgr& cgr = ReadAsItIs();
    // Exactly one body must carry the mark. It is taken out again, so that bodies holds what the
    // test itself added. GetVertex(0) can be null for a body without vertices, hence the first
    // check.
    EXPECT_EQ(std::erase_if(
                  bodies,
                  [](const CKvBodyTess* body) { return body->GetVertex(0) && *body->GetVertex(0) == kMark; }),
              1U);
    return cgr;
  }

  CKvCgr& ReadAsItIs() {
    // The file is closed before it is read. bodies is added to and not cleared, and its pointers
    // come from the document held here.
    EXPECT_EQ(Close(), 1);
    document.emplace(path);
    EXPECT_EQ(document->GetFailure(), "");
    CKvCgr* cgr = document->GetCgr();
    if (cgr == nullptr) throw std::runtime_error("no tessellation");
    EXPECT_EQ(cgr->GetFailure(), "");
    const CgrConsistency& numbers = cgr->GetConsistency();
    // Unread bytes or totals that disagree show a writing slip even where the meshes look right.
    EXPECT_THAT((std::array{numbers.unreadBytes, numbers.wrongIndexTotals, numbers.wrongIdentifierSizes}),
                ElementsAre(0, 0, 0));
    for (int i = 0; const CKvBodyTess* body = cgr->GetBody(i); ++i) {
      // Indices into bodies can differ from those of GetBody, as empty ones are left out.
      if (body->GetFaceCount() + body->GetEdgeCount() + body->GetPointCount() > 0) bodies.push_back(body);
    }
    return *cgr;
  }

  // path is built from folder, so folder stays declared first. At the end the session goes before
  // the document and the folder.
  ScratchDirectory folder;
  const std::string path;
  std::optional<KvWRepCollection> root;
  std::optional<WholeDocument> document;
  std::vector<const CKvBodyTess*> bodies;  // those that show anything

private:
  // A float holds this number exactly, so Read can look for it with ==.
  static constexpr float kMark = -4711;

  RunningSession session_;
  Setting setting_;
  int id_ = 0;
};

// Calls test(host, release).
inline void InEachRelease(Setting setting, const auto& test, Release first = kR10) {
  for (const Release release : kCgrReleases) {
    if (release < first) continue;
    SCOPED_TRACE("V5R" + std::to_string(Number(release)) + ", setting " +
                 std::to_string(static_cast<int>(setting)));
    // A failed ASSERT in the test leaves just the lambda, so the next release still runs, on a new
    // host.
    CgrHost host(setting, release);
    test(host, release);
  }
}

inline KvWCGRMaterial TexturedMaterial() {
  KvWCGRMaterial material{.DiffuseColor = {0.1F, 0.2F, 0.3F},
                          .BlendColor = {0.4F, 0.5F, 0.6F},
                          .PlanarQ = {1, 2, 3, 4},
                          .SpecularExpt = 7,
                          .ReflectivityCoef = 0.5F,
                          .furtherValues = {1, 2, 3, 4, 6},
                          .IsTexture = true,
                          .TextureData = {}};
  KvWCGRTexture& texture = material.TextureData;
  // 2 by 3 pixels of 3 bytes make 18; those not listed below are zero.
  texture.leadingValue = texture.xSize = 2;
  texture.ySize = 3;
  texture.PixelLength = 18;
  texture.pixels = new unsigned char[18]{1, 2, 3, 4, 5, 255};
  texture.yPixelSize = 0.25F;
  // The byte 0xFF is not valid UTF-8, which shows whether the name passes through unchanged.
  texture.PathName = CopyText("oak\xFF.png");
  return material;
}

inline void ExpectTexturedMaterial(const CKvMaterialInheritance* read, std::string_view path) {
  ASSERT_NE(read, nullptr);
  EXPECT_THAT(FloatsAt(read->GetColor2()), ElementsAre(0.1F, 0.2F, 0.3F));
  EXPECT_THAT(FloatsAt(read->GetColor4()), ElementsAre(0.4F, 0.5F, 0.6F));
  EXPECT_THAT(FloatsAt(read->GetPlaneQ(), 4), ElementsAre(1, 2, 3, 4));
  EXPECT_THAT((Floats{read->GetCoefficient1(), read->GetCoefficient6()}), ElementsAre(7, 0.5F));
  EXPECT_THAT((std::array{read->GetOption1(), read->GetOption2(), read->GetOption4(), read->GetOption5(),
                          read->GetOption6()}),
              ElementsAre(1, 2, 3, 4, 6));
  const CKvTexturePixelImage* image = nullptr;
  ASSERT_TRUE(read->GetTexture(image));
  std::array<std::uint32_t, 4> pixel{};
  // The second pixel of the first row is bytes 3 to 5, that is 4, 5, 255; the missing fourth
  // channel reads 0.
  EXPECT_TRUE(image->GetPixel(1, 0, pixel));
  EXPECT_THAT(pixel, ElementsAre(4, 5, 255, 0));
  EXPECT_EQ(image->GetYPixelSize(), 0.25F);
  EXPECT_EQ(image->GetPathName(), path);
}

}  // namespace norvlumo::testing
