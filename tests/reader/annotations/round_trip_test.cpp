// What the writer puts into a part or product comes back, in every release.
#include "norvlumo/format/by_release.h"
#include "norvlumo/reader/drafting/feature_values.h"
#include "norvlumo/reader/product/assembly/assembly_node.h"
#include "norvlumo/reader/product/assembly/product_loader.h"
#include "norvlumo/reader/product/product_inside.h"
#include "tests/product/written_product.h"
#include "tests/reader/annotations/face_axes.h"
#include "tests/reader/annotations/made_set.h"
#include "tests/support/made_annotations.h"
#include "tests/support/no_float_errors.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

// Two directions followed by the origin. The annotations made here, and the views that hold them,
// must report exactly this plane.
constexpr KvTPSPlane kPlane{0, 1, 0, 0, 0, 1, 10, 20, 30};
// Before the first of these a product refuses annotations and gets no set. Before the second the
// tests do not ask a capture for its text or bodies.
constexpr Release kFirstWithProductAnnotations = kR19, kFirstWithWholeCaptures = kR16;

// One of each kind that both parts and products take. The function gives each to the document.
void GiveEachKind(auto give) {
  KvWDrwText text = MakeText();
  text.textProperties.bold = true;
  text.textProperties.textColor = {200, 100, 50};
  // The reader counts these two from one: 11 here is expected back as 12, and the anchor 4 below
  // as 5.
  text.textProperties.frameType = 11;
  text.viewSet.anchorPos = 4;
  text.viewSet.shiftDist = 1.5;
  text.viewSet.isParallelToScreen = true;
  SetLeaders(text.viewSet, LeaderTree());
  give(text);

  KvWDrwFlagNote note = MakeFlagNote();
  note.hiddenText = CopyText("Page 4");
  // These follow the link that the made note already holds, so the reader must return three in
  // this order.
  for (const char* link : {"other.pdf", "https://host/page?a=1"})
    note.links[note.linkCount++] = CopyText(link);
  give(note);

  KvWDrwGeometricalTolerance tolerance = MakeTolerance();
  SetTexts(tolerance.upperTexts, tolerance.upperTextCount, {"4x"});
  give(tolerance);

  KvWDrwRoughness roughness = MakeRoughness();
  roughness.surfaceLay = 8;
  roughness.roughnessType = 3;
  roughness.roughnessContact = 2;
  give(roughness);

  KvWDrwDatumElement datum = MakeDatum();
  datum.viewSet.shiftDist = 2;
  give(datum);
  KvWDrwDatumTarget target = MakeTarget();
  give(target);
}

// Each leader as its points, its gaps in square brackets and its children in round ones.
std::string Told(const CKvTPSLeader& leader) {
  // The start is told apart from the points, since GetPoint begins with the one after it. The text
  // 1,-1 2,-2[0.25,0.5](1,-1)(1,-1 2,-2 3,-3) is a leader with one further point, one gap and two
  // children, the first of which has only a start.
  const LeaderStartStruct start = Ask(leader, &CKvTPSLeader::GetStartPoint);
  std::ostringstream told;
  told << start.x << ',' << start.y;
  CKvTPSLeader::Pair pair{};
  for (int i = 0; leader.GetPoint(pair, i) == CKV_DONE; ++i) told << ' ' << pair[0] << ',' << pair[1];
  for (int i = 0; leader.GetGap(pair, i) == CKV_DONE; ++i) told << '[' << pair[0] << ',' << pair[1] << ']';
  std::unique_ptr<CKvTPSLeaderGeneric> child;
  for (int i = 0; leader.GetChildLeader(child, pair, i) == CKV_DONE; ++i)
    told << '(' << Told(dynamic_cast<CKvTPSLeader&>(*child)) << ')';
  return told.str();
}

void ExpectText(const CKvTPSText& text) {
  EXPECT_EQ(Ask(text, &CKvTPSShape::GetName), "Text.1");
  TextDataStruct data;
  TextStyleStruct style;
  ASSERT_EQ(text.GetTextData(data, style), CKV_DONE);
  EXPECT_EQ(std::tuple(data.text, data.x, data.y, data.shift, data.parallelToScreen),
            std::tuple("Break all edges", 5, 7.5, 1.5, 1));
  EXPECT_EQ(std::tuple(style.height, style.bold, style.italic, style.color),
            std::tuple(3.5, 1, 0, KvRgb{200, 100, 50}));
  EXPECT_EQ(Ask(*data.formatted, &CKvTPSFormattedText::GetText), data.text);
  const auto runs = Ask(*data.formatted, &CKvTPSFormattedText::GetRuns);
  ASSERT_EQ(runs.size(), 1U);
  // The last index is inclusive: "Break all edges" has 15 characters, so a single run over the
  // whole text goes from 0 to 14.
  EXPECT_EQ(std::tuple(runs[0].first, runs[0].last, runs[0].style), std::tuple(0, 14, style));
  TextFrameStruct frame;
  text.GetFrame(frame);
  EXPECT_EQ(std::pair(frame.anchor, frame.frameType), std::pair(5, 12));

  std::vector<std::string> leaders;
  std::unique_ptr<CKvTPSLeaderGeneric> leader;
  for (int i = 0; text.GetLeader(leader, i) == CKV_DONE; ++i)
    leaders.push_back(Told(dynamic_cast<CKvTPSLeader&>(*leader)));
  EXPECT_THAT(leaders, ElementsAre("1,-1 2,-2[0.25,0.5](1,-1)(1,-1 2,-2 3,-3)", "1,-1 2,-2 3,-3"));
}

void ExpectFlagNote(const CKvTPSFlagNote& note, Release release) {
  EXPECT_EQ(Ask(note, &CKvTPSShape::GetName), "Flag Note.1");
  // Releases before kR11 must give back an empty hidden text, though the writer was handed one.
  EXPECT_EQ(Ask(note, &CKvTPSFlagNote::GetTextBlocString), release >= kR11 ? "Page 4" : "");
  std::vector<std::string> links;
  const char* path = nullptr;
  for (int i = 0; note.GetLink(path, i) == CKV_DONE; ++i) links.push_back(path);
  EXPECT_THAT(links, ElementsAre("manual.pdf", "other.pdf", "https://host/page?a=1"));
}

void ExpectTolerance(const CKvTPSGeometricTolerance& tolerance) {
  EXPECT_EQ(Ask(tolerance, &CKvTPSShape::GetName), "Geometrical Tolerance.1");
  EXPECT_EQ(Ask(tolerance, &CKvTPSAnnotation::GetLayer), -1);
  EXPECT_EQ(Ask(tolerance, &CKvTPSGeometricTolerance::GetPosition).y, 7.5);
  EXPECT_EQ(Ask(tolerance, &CKvTPSGeometricTolerance::GetRowCount), 1);
  std::int32_t type = 0;
  // Rows are counted from 1 and boxes from 0, so the only row is 1 and its first box is 0.
  tolerance.GetToleranceType(1, type);
  EXPECT_EQ(type, 10);
  std::vector<std::string> boxes;
  std::string text, flags;
  for (int i = 0; tolerance.GetBoxText(1, i, text, flags) == CKV_DONE; ++i) boxes.push_back(text);
  EXPECT_THAT(boxes, ElementsAre("0.1", "A", "B"));
  tolerance.GetUpperText(text, flags);
  EXPECT_EQ(text, "4x");
}

void ExpectRoughness(const CKvTPSRoughness& roughness, Release release) {
  // The name given to a roughness changes with kR31; its contents are expected to stay the same.
  EXPECT_EQ(Ask(roughness, &CKvTPSShape::GetName), release < kR31 ? "Roughness.1" : "Surface texture.1");
  EXPECT_EQ(Ask(roughness, &CKvTPSRoughness::GetRoughMode), 8);
  EXPECT_EQ(Ask(roughness, &CKvTPSRoughness::GetTextStyle).height, 3.5);
  std::int32_t type = 0, contact = 0;
  roughness.GetRoughTypes(type, contact);
  EXPECT_EQ(std::pair(type, contact), std::pair(3, 2));
  std::string text, flags;
  CKvTPSAnnotation::FormattedText formatted;
  roughness.GetFieldText(1, text, flags);
  EXPECT_EQ(text, "Ra 3.2");
  ASSERT_EQ(roughness.GetFieldFormattedText(1, formatted), CKV_DONE);
  EXPECT_EQ(Ask(*formatted, &CKvTPSFormattedText::GetText), text);
}

void ExpectDatumAndTarget(const CKvTPSSimpleDatum& datum, const CKvTPSDatumTarget& target) {
  EXPECT_EQ(Ask(datum, &CKvTPSSimpleDatum::GetLabel), "A");
  EXPECT_FALSE(Ask(datum, &CKvTPSSimpleDatum::IsSemantic));
  EXPECT_EQ(Ask(datum, &CKvTPSDatum::GetTextStyle).height, 3.5);
  double shift = 0;
  std::array<double, 3> axis;
  EXPECT_EQ(datum.GetRotation(shift, axis), CKV_DONE);
  EXPECT_EQ(shift, 2);
  EXPECT_THAT(axis, ElementsAre(1, 0, 0));
  std::int32_t anchor = 0;
  CKvTPSAnnotation::Position position;
  datum.GetPosition(anchor, position);
  EXPECT_EQ(std::tuple(anchor, position[0], position[1]), std::tuple(5, 5, 7.5));

  std::string upper;
  // Starts at a value other than the expected 0, so that the check proves the call wrote it.
  std::int32_t symbol = -1;
  EXPECT_EQ(target.GetUpperText(upper, symbol), CKV_DONE);
  EXPECT_EQ(std::pair(upper, symbol), std::pair(std::string("12"), 0));
  EXPECT_EQ(Ask(target, &CKvTPSDatumTarget::GetLowerText), "A1");
  EXPECT_EQ(Ask(target, &CKvTPSDatum::GetTextStyle).height, 3.5);
}

// Holds for a part and a product alike. First comes what the kinds have in common, then what each
// kind stores for itself; only the hidden text and the name of the roughness depend on the
// release.
void ExpectEachKind(const CKvTPSSet& set, Release release) {
  using namespace KvTPSKind;
  EXPECT_EQ(Ask(set, &CKvTPSShape::GetName), "Annotation Set.1");
  // Six annotations give six views: each lies in a view of its own, although all share one plane.
  EXPECT_EQ(CountOfKind(set, kView), 6);
  for (const int kind : {kText, kFlagNote, kTolerance, kRoughness, kDatum, kDatumTarget}) {
    ASSERT_EQ(CountOfKind(set, kind), 1) << kind;
    const auto annotation = Listed<CKvTPSAnnotation>(set, kind);
    EXPECT_EQ(Ask(*annotation, &CKvTPSAnnotation::GetAxis), kPlane);
    EXPECT_TRUE(Ask(*annotation, &CKvTPSAnnotation::GetVisibility));
    const auto view = Ask(*annotation, &CKvTPSAnnotation::GetView);
    ASSERT_TRUE(view) << kind;
    EXPECT_EQ(Ask(*view, &CKvTPSProjectedView::GetAxis), kPlane);
    Shape member;
    view->GetMember(0, member);
    EXPECT_EQ(IdOf(member), IdOf(annotation));
  }
  ExpectText(*Listed<CKvTPSText>(set, kText));
  ExpectFlagNote(*Listed<CKvTPSFlagNote>(set, kFlagNote), release);
  ExpectTolerance(*Listed<CKvTPSGeometricTolerance>(set, kTolerance));
  ExpectRoughness(*Listed<CKvTPSRoughness>(set, kRoughness), release);
  ExpectDatumAndTarget(*Listed<CKvTPSSimpleDatum>(set, kDatum),
                       *Listed<CKvTPSDatumTarget>(set, kDatumTarget));
}

// Of the one edge of a collection.
std::array<double, 3> MiddleOf(const CKvTPSShape::Collection& entities) {
  const auto segments = ItemsOf<CKvCurveSegment>(entities);
  Coordinates start{}, end{};
  // Anything but exactly one edge yields a point that no test expects, so that the comparison
  // fails instead of the access. Ends at 0,0,0 and 10,0,0 would give 5,0,0.
  if (segments.size() != 1 || segments[0] == nullptr) return {-1, -1, -1};
  segments[0]->GetStartPoint(start);
  segments[0]->GetEndPoint(end);
  return {(start[0] + end[0]) / 2, (start[1] + end[1]) / 2, (start[2] + end[2]) / 2};
}

// Writes a document in the release under test, reads it back and leaves the comparison to the
// tests. SetOfPart keeps the part and its set alive in the fixture, and EntitiesOf resolves links
// against that same part, so it has a meaning only after SetOfPart.
class AnnotationsComeBack : public WrittenProduct {
protected:
  CCatV5Module& Module() { return session_.Module(); }
  template <typename Annotation>
  static int Give(auto& receiver, Annotation annotation) {
    // The annotation comes by value, which gives a temporary an address to pass on. The receiver
    // may be the module, a face, an edge or a point. A negative number means refusal.
    const int number = receiver.SetAnnotation(&annotation);
    EXPECT_GE(number, 0);
    return number;
  }
  std::string Write(const std::string& name, auto fill) {
    const std::string path = folder_.File(name);
    KvWBodyProp body;
    body.bodyType = 0;
    // The kind of document is chosen by the extension alone: whatever does not end in .CATPart is
    // set up as a product.
    if (name.ends_with(".CATPart"))
      Module().InitializeCATPart(&body, KvWV5Rx(IndexOf(GetParam())), false);
    else
      Module().InitializeCATProduct(KvWV5Rx(IndexOf(GetParam())));
    const int id = Module().CreateV5File(path.c_str(), false);
    fill();
    EXPECT_GE(Module().CloseV5File(id), 0);
    // Each file written through here is also surveyed and expected to show no problems, whatever
    // the test itself looks at.
    EXPECT_EQ(SurveyDocument(path)["problems"].Print(), "[]");
    return path;
  }
  const CKvTPSSet& SetOfPart(auto fill) {
    // The set is returned as a reference into the fixture, so it holds until the next call, which
    // replaces both part and set.
    part_ = OpenAnnotated(Write("a.CATPart", fill));
    set_ = part_->GetAnnotationSet();
    return *set_;
  }

  // Of the first component of its first surface.
  CKvTPSShape::Collection EntitiesOf(const CKvTPSAnnotation& annotation) {
    CKvTPSShape::Surface surface;
    std::unique_ptr<CKvGeometricComponent> component;
    CKvTPSShape::Collection entities;
    if (annotation.GetGeometry(0, surface) != CKV_DONE || surface->GetComponent(0, component) != CKV_DONE)
      return nullptr;
    const auto link = Ask(*component, &CKvGeometricComponent::GetLinkedEntity);
    // The second question starts afresh.
    for (int i = 0; link && i < 2; ++i) EXPECT_EQ(link->GetEntities(part_.get(), entities), CKV_DONE);
    return entities;
  }

  // Declared before the set, so it is destroyed after it.
  std::unique_ptr<CKvPartInside> part_;
  std::unique_ptr<CKvTPSSet> set_;
};

TEST_P(AnnotationsComeBack, FromAPart) {
  const CKvTPSSet& set =
      SetOfPart([&] { GiveEachKind([&](auto& annotation) { Give(Module(), annotation); }); });
  part_->GetAnnotationSet().reset();  // which takes nothing from the first
  ExpectEachKind(set, GetParam());
  // The view itself is hidden, while the annotations are visible.
  EXPECT_FALSE(Ask(*Listed<CKvTPSProjectedView>(set, KvTPSKind::kView), &CKvTPSProjectedView::GetVisibility));
}

TEST_P(AnnotationsComeBack, FromAProduct) {
  // Decides everything below: in earlier releases SetAnnotation must return a negative number, the
  // file must still be written without problems, and the product must have no set.
  const bool takesThem = GetParam() >= kFirstWithProductAnnotations;
  const std::string path = Write("a.CATProduct", [&] {
    GiveEachKind([&](auto& annotation) { EXPECT_EQ(Module().SetAnnotation(&annotation) >= 0, takesThem); });
  });
  const auto product = OpenWithEverything(path);
  const auto set = product->GetTPSSet();
  ASSERT_EQ(set != nullptr, takesThem);
  if (!set) return;
  ExpectEachKind(*set, GetParam());
  std::unique_ptr<CKvEntity> entity;
  // These annotations were given to the document itself and to no face or edge, so there is no
  // geometry to find.
  EXPECT_EQ(Listed<CKvTPSText>(*set, KvTPSKind::kText)->GetGeometricComponent(0, entity), CKV_NOTHING);
  EXPECT_EQ(SurveyDocument(path)["annotations"].Elements().size(), 6U);
}

// A product looks for its components in many places. That must not invent paths for what is no component.
TEST_P(AnnotationsComeBack, WithTheAddressesOfTheirLinks) {
  const std::vector<std::string> addresses{R"(C:\docs\spec.doc)", "/gone/notes.txt", "mailto:someone",
                                           R"(C:\docs\there.doc)"};
  // The fourth address names a Windows folder, but a file of that name lies beside the written
  // document. The reader must return the path of that file, and the other three addresses
  // unchanged.
  const std::string there = folder_.File("there.doc");
  WriteWholeFile(there, "here now");
  const auto annotate = [&] {
    KvWDrwFlagNote note = MakeFlagNote();
    // Counting restarts at 0, so the link of the made note is replaced too. The exchange stores
    // the new copy and hands the old text to ReleaseText.
    for (note.linkCount = 0; const std::string& address : addresses)
      ReleaseText(std::exchange(note.links[note.linkCount++], CopyText(address.c_str())));
    Give(Module(), note);
  };
  const auto expectLinks = [&](const CKvTPSSet& set) {
    const auto note = Listed<CKvTPSFlagNote>(set, KvTPSKind::kFlagNote);
    std::vector<std::string> links;
    const char* link = nullptr;
    for (int i = 0; note->GetLink(link, i) == CKV_DONE; ++i) links.push_back(link);
    EXPECT_THAT(links, ElementsAre(addresses[0], addresses[1], addresses[2], there));
  };
  expectLinks(SetOfPart(annotate));
  if (GetParam() < kFirstWithProductAnnotations) return;
  const auto product = OpenWithEverything(Write("a.CATProduct", annotate));
  expectLinks(*product->GetTPSSet());
}

TEST_P(AnnotationsComeBack, AsNotes) {
  const CKvTPSSet& set = SetOfPart([&] {
    KvWDrwNoteObjectAttribute note = MakeNoa("M8 here");
    // The second name and the hidden text come back as the first and second strings of the note.
    note.featureName2 = CopyText("Second");
    note.hiddenText = CopyText("Hidden");
    note.links[note.linkCount++] = CopyText("manual.pdf");
    Give(Module(), note);
  });
  const auto note = Listed<CKvTPSNOA>(set, KvTPSKind::kNote);
  TextDataStruct data;
  TextStyleStruct style;
  note->GetTextData(data, style);
  EXPECT_EQ(std::pair(data.text, Ask(*data.formatted, &CKvTPSFormattedText::GetText)),
            std::pair(std::string("M8 here"), data.text));
  EXPECT_EQ(NameOfShape(note), "Weld");
  EXPECT_EQ(Ask(*note, &CKvTPSNOA::GetNoaFirstString), "Second");
  EXPECT_EQ(Ask(*note, &CKvTPSNOA::GetNoaSecondString), "Hidden");
  EXPECT_EQ(Ask(*note, &CKvTPSNOA::GetNoaType), 0);
  EXPECT_EQ(Ask(*note, &CKvTPSNOA::GetNoaEditText), "M8 here");
  EXPECT_TRUE(Ask(*note, &CKvTPSNOA::GetNoaEnhancedFlag));
  EXPECT_EQ(Ask(*note, &CKvTPSNOA::GetLinkedDocumentCount), 1);
  // The note has a view but is not counted among its members, whereas the other kinds are the
  // first member of theirs.
  EXPECT_EQ(Ask(*Ask(*note, &CKvTPSAnnotation::GetView), &CKvTPSProjectedView::GetMemberCount), 0);
}

// Ties annotations to a solid, an open sheet and a free point, then follows each one back to its
// cell. The hooks are handed the cells as the host makes the faces, and pick theirs by position or
// vertex numbers.
TEST_P(AnnotationsComeBack, WithTheirFacesAndEdges) {
  const CKvTPSSet& set = SetOfPart([&] {
    const ShapeHost host;
    const CellHooks hooks{.onFace =
                              [&](CKvWFace& face, int position) {
                                if (position != 1) return;
                                Give(face, MakeDatum("A"));
                                // The datum has to come first, since the target looks up its id by
                                // the label A.
                                Give(face, MakeSemanticTarget(Module().GetDatumElementID("A")));
                              },
                          .onEdge =
                              [&](CKvWEdgeCurve& edge, int from, int to) {
                                if (from == 0 && to == 1) Give(edge, MakeText());
                              }};
    host.Solid(host.Shell(host.Faces(Box(), hooks)));
    // Shifted by 20, so its edges cannot be mistaken for the solid's: the same edge has its middle
    // at 25,0,0 here and at 5,0,0 there.
    Polyhedron open = Box(20);
    // Without this face the edge from 0 to 1 borders one face only, while the edge between 1 and 5
    // stays shared by two.
    open.faces.erase(open.faces.begin());
    const CellHooks onSheet{.onEdge = [&](CKvWEdgeCurve& edge, int from, int to) {
      if (from == 0 && to == 1) Give(edge, MakeFlagNote());  // at the border
      // The smaller and larger number are compared, so the edge is found whichever way it runs.
      if (std::min(from, to) == 1 && std::max(from, to) == 5) Give(edge, MakeRoughness());
    }};
    host.Sheet(host.Shell(host.Faces(open, onSheet), false));
    CKvWPoint3D point;
    point.CreateEntity({1, 2, 3}, nullptr);
    Give(point, MakeTolerance());
  });

  const auto datum = Listed<CKvTPSSimpleDatum>(set, KvTPSKind::kDatum);
  EXPECT_FALSE(Ask(*datum, &CKvTPSShape::GetAssociatedPosition));
  const auto ofDatum = EntitiesOf(*datum);
  const auto faces = ItemsOf<CKvFace>(ofDatum);
  ASSERT_THAT(faces, ElementsAre(::testing::NotNull()));
  std::array<double, 3> point{};
  dynamic_cast<CKvPlane&>(*faces[0]->CreateSurface()).GetOrigin(point.data());
  EXPECT_THAT(point, ElementsAre(0, 0, 10));
  const auto ofText = EntitiesOf(*Listed<CKvTPSText>(set, KvTPSKind::kText));
  EXPECT_EQ(MiddleOf(ofText), (std::array<double, 3>{5, 0, 0}));
  std::unique_ptr<CKvEntity> cell;
  // The direct way to a cell must end at the same one as the way through surface, component and
  // link. Tags identify it; for the face the orientation in its skin must agree too.
  ASSERT_EQ(datum->GetGeometricComponent(0, cell), CKV_DONE);
  EXPECT_EQ(std::pair(cell->GetTag(), dynamic_cast<CKvFace&>(*cell).IsReversedInSkin()),
            std::pair(faces[0]->GetTag(), faces[0]->IsReversedInSkin()));
  ASSERT_EQ(Listed<CKvTPSText>(set, KvTPSKind::kText)->GetGeometricComponent(0, cell), CKV_DONE);
  EXPECT_EQ(dynamic_cast<CKvCurveSegment&>(*cell).GetTag(), ItemsOf<CKvEntity>(ofText).at(0)->GetTag());
  const auto ofSheet = EntitiesOf(*Listed<CKvTPSAnnotation>(set, KvTPSKind::kFlagNote));
  EXPECT_EQ(MiddleOf(ofSheet), (std::array<double, 3>{25, 0, 0}));
  const auto inSheet = EntitiesOf(*Listed<CKvTPSAnnotation>(set, KvTPSKind::kRoughness));
  EXPECT_EQ(MiddleOf(inSheet), (std::array<double, 3>{30, 0, 5}));
  const auto ofTolerance = EntitiesOf(*Listed<CKvTPSAnnotation>(set, KvTPSKind::kTolerance));
  EXPECT_THAT(ItemsOf<CKvEntity>(ofTolerance), ElementsAre(::testing::NotNull()));

  EXPECT_TRUE(
      Ask(*Ask(*datum, &CKvTPSSimpleDatum::GetSemantic), &CKvTPSSimpleDatumSemantic::GetLabelParameter));
  ASSERT_EQ(Ask(*datum, &CKvTPSSimpleDatum::GetTargetCount), 1);
  Shape target;
  datum->GetTarget(0, target);
  const auto semantic = Ask(*As<CKvTPSDatumTarget>(std::move(target)), &CKvTPSDatumTarget::GetSemantic);
  std::int32_t kind = 0;
  Parameter first, second;
  semantic->GetTargetArea(kind, first, second);
  EXPECT_EQ(std::tuple(kind, RealOf(first), RealOf(second)), std::tuple(2, 12.5, 4));
  bool flag = false;
  std::string label;
  semantic->GetLabel(flag, label);
  EXPECT_EQ(label, "A1");
}

// One of 3 by 3 poles, a hill above a square; where its first row is a single point, but for rounding, v has
// a pole at its start.
int HillOf(const std::vector<double>& uKnots, const std::vector<double>& vKnots, bool hasPole = false) {
  std::vector<KvWVector> poles;
  for (int u = 0; u < 3; ++u) {
    for (int v = 0; v < 3; ++v) {
      // The poles run through v first. Without a pole, u 2 and v 2 give 68, 64, 66; with one, the
      // three at v 0 lie no more than about 2e-14 apart.
      poles.push_back(hasPole && v == 0 ? KvWVector{50 + 1e-14 * u, 50, 50}
                                        : KvWVector{50.0 + 9 * u, 50.0 + 7 * v, 50.0 + 4 * u * v});
    }
  }
  const double weights[] = {1, 2, 1, 1, 3, 1, 1, 1, 2};
  const auto counts = [](const std::vector<double>& knots) {
    // Degree 2 and 3 poles need 3 + 2 + 1 = 6 knots in each direction: two distinct knots count
    // three times each, six distinct ones count once. The knots passed in must therefore number
    // two or six.
    return std::vector<int>(knots.size(), knots.size() == 2 ? 3 : 1);
  };
  return CKvWBSplineSurface().CreateEntity(2, static_cast<int>(uKnots.size()), uKnots.data(),
                                           counts(uKnots).data(), 2, static_cast<int>(vKnots.size()),
                                           vKnots.data(), counts(vKnots).data(), 9, poles.data(), weights);
}

// V5 moves an annotation along with the axes that it finds on the surface, and finds them by one rule.
TEST_P(AnnotationsComeBack, WithTheAxesOfTheirFaces) {
  const NoFloatErrors check;
  // X cross Y is 1,0,0, which is kZ; passing kDown instead makes the system left-handed.
  constexpr KvWVector kCenter{1000, 2, 3}, kX{0, 0.6, 0.8}, kY{0, -0.8, 0.6}, kZ{1, 0, 0}, kDown{-1, 0, 0};
  struct Case {
    const char* name;
    int surface;
    KvWLimit from, to;  // corners of the face
    // False where the rule finds no axes, as at an apex or a pole; the file then holds those of
    // the view.
    bool hasAxes = true;
  };
  std::vector<Case> cases;
  const CKvTPSSet& set = SetOfPart([&] {
    const auto cone = [&](const KvWVector& z, double slant, double radius) {
      return CKvWConicalSurface().CreateEntity(kCenter, kX, kY, z, slant, radius, 0.5, 2, 1, 9, false,
                                               nullptr);
    };
    const auto torus = [&](double radius, bool isCore) {
      // A radius of 9 exceeds the 4 of the tube and gives a plain ring. With 3 the surface crosses
      // itself and so has an inner core.
      return CKvWToroidalSurface().CreateEntity(kCenter, kX, kY, kZ, radius, 4, 0.5, 2, 1, 2, false, nullptr,
                                                isCore);
    };
    // Filled in here since the surfaces are entities of the file being written; the vector lives
    // outside because the checks walk it again after reading.
    cases = {
        {"plane", ShapeHost().Plane({kCenter, {0, 3, 0}, {0, 0, 2}}), {1, 1}, {4, 5}},
        {"cylinder",
         CKvWCylindricalSurface().CreateEntity({kCenter, kX, kY}, 2, 1, 3, 5, 8, false, nullptr),
         {2, 5},
         {5, 8}},
        {"cone", cone(kZ, 0.4, 3), {0.5, 1}, {1, 9}},
        {"narrowing cone", cone(kZ, 2.5, 30), {0.5, 1}, {1, 9}},
        {"left-handed cone", cone(kDown, 0.4, 3), {0.5, 1}, {1, 9}},
        {"cone from its apex", cone(kZ, 0.4, 0), {0.5, 1}, {1, 9}, false},
        {"sphere beside its equator",
         CKvWSphericalSurface().CreateEntity(kCenter, kX, kY, kZ, 5, 0.5, 2, 0.2, 1, false, nullptr),
         {3, 2},
         {6, 4}},
        {"torus", torus(9, false), {5, 4}, {15, 7}},
        {"core of a torus", torus(3, true), {2, 11}, {5, 14}},
        {"B-spline", HillOf({0, 1}, {0, 1}), {0, 0}, {1, 1}},
        {"B-spline around 0", HillOf({2, 7}, {-1, 4}), {3, 0}, {5, 3}},
        {"B-spline above 0", HillOf({-2, 7}, {3, 7}), {0, 4}, {5, 5}},
        {"B-spline below 0", HillOf({0, 1}, {-7, -3}), {0, -6}, {1, -4}},
        {"uniform B-spline", HillOf({0, 1, 2, 3, 4, 5}, {0, 1, 2, 3, 4, 5}), {2, 2}, {3, 3}},
        {"B-spline from its pole", HillOf({0, 1}, {0, 1}, true), {0, 0.5}, {1, 1}, false},
    };
    // The exchange hands over the old value and flips it, so the faces alternate in orientation,
    // beginning with false.
    for (bool facesOutwards = false; const auto& [name, surface, from, to, hasAxes] : cases) {
      ASSERT_GT(surface, 0) << name;
      const ShapeHost host;
      // Corners 1,1 and 4,5 give the rectangle 1,1 to 4,1 to 4,5 to 1,5, and the remainder by 4
      // leads the last line back to the first corner.
      const KvWLimit corners[] = {from, {to.first, from.second}, to, {from.first, to.second}};
      std::vector<int> lines;
      for (int i = 0; i < 4; ++i) {
        lines.push_back(host.Line(surface, corners[i], corners[(i + 1) % 4]));
        host.EdgeCurve({lines.back()});
      }
      const int loop = host.Loop(lines);
      CKvWFace face;
      const int number = face.CreateEntity(1, &loop, std::exchange(facesOutwards, !facesOutwards));
      Give(face, MakeText(name));
      ASSERT_GT(host.Sheet(host.Shell({number}, false)), 0) << name;
    }
  });
  const StoredAxes ofView{10, 20, 30, 0, 1, 0, 0, 0, 1};
  const CKvSpecBlock* features = part_->Block(ContainerSlot::kPart);
  for (int i = 0; const auto& [name, surface, from, to, hasAxes] : cases) {
    SCOPED_TRACE(name);
    // The texts are expected in the order in which they were given, so index i matches the case.
    const auto text = Listed<CKvTPSText>(set, KvTPSKind::kText, i++);
    const auto entities = EntitiesOf(*text);
    const auto faces = ItemsOf<CKvFace>(entities);
    ASSERT_THAT(faces, ElementsAre(::testing::NotNull()));
    const std::optional<StoredAxes> expected = AxesByRule(*faces[0]);
    EXPECT_EQ(expected.has_value(), hasAxes);
    if (GetParam() < kR14) continue;  // it has no place for them
    const drafting::Data surfaces(drafting::ObjectIn(features, IdOf(text)), "TTRSBloc");
    EXPECT_THAT(AxesOf(drafting::ObjectIn(features, surfaces.Id(0))), IsNear(expected.value_or(ofView)));
  }
}

TEST_P(AnnotationsComeBack, InCaptures) {
  const CKvTPSSet& set = SetOfPart([&] {
    CKvWPoint3D point;
    point.CreateEntity({1, 2, 3}, nullptr);
    Give(point, MakeText("One"));
    const int shown[] = {Give(point, MakeText("Two"))}, bodies[] = {ShapeHost::kSet};
    KvWPartNamedView view;
    view.name = CopyText("Right");
    view.camera = {.focus = 300,
                   .param = 0.01,
                   .type = KvW_PARALLEL,
                   .origin = {-500, 0, 0},
                   .sight = {1, 0, 0},
                   .zenith = {0, 0, 1}};
    KvWCapture capture;
    capture.name = CopyText("All");
    capture.hiddenText = CopyText("Hidden");
    capture.viewSet.viewPlane = kAnnotationPlane;
    Module().CreateCapture(&capture);
    // Changes the text that the writer was handed. The first capture must still be called All
    // afterwards, so the writer may not depend on the caller's text once the call returns.
    capture.name[0] = 'I';
    Module().CreateNamedView(&view);
    // Two named views exist, and the capture takes the id of the second, so finding Left shows
    // that the id is followed.
    ReleaseText(std::exchange(view.name, CopyText("Left")));
    capture.namedViewId = Module().CreateNamedView(&view);
    capture.activeViewState = capture.manageHideShowBody = true;
    const int id = Module().CreateCapture(&capture);
    Module().UpdateCaptureWithAnnotations(id, 1, shown);
    Module().UpdateCaptureWithBodies(id, 1, bodies);
  });
  const auto plain = Listed<CKvTPSCapture>(set, KvTPSKind::kCapture),
             full = Listed<CKvTPSCapture>(set, KvTPSKind::kCapture, 1);
  EXPECT_EQ(NameOfShape(plain), "All");
  Ask(*plain, &CKvTPSAnnotation::GetView, CKV_VALUE_MISSING);
  EXPECT_EQ(Ask(*plain, &CKvTPSCapture::GetCapturedViewCount), 1);
  EXPECT_EQ(Ask(*plain, &CKvTPSCapture::GetPartBodyCount), 0);

  EXPECT_EQ(Ask(*Ask(*full, &CKvTPSAnnotation::GetView), &CKvTPSProjectedView::GetAxis), kPlane);
  EXPECT_TRUE(Ask(*full, &CKvTPSCapture::GetViewFlag1));
  ASSERT_EQ(Ask(*full, &CKvTPSCapture::GetCapturedAnnotationCount), 1);
  Shape shown;
  full->GetCapturedAnnotation(0, shown);
  EXPECT_EQ(NameOfShape(shown), "Text.2");
  std::int32_t kind = 0;
  CKvTPSCapture::CachedCamera cached;
  std::unique_ptr<CKvNamedView> named;
  full->GetCamera(kind, cached, named);
  ASSERT_EQ(kind, CKvTPSCapture::kNamedView);
  EXPECT_EQ(Ask(*named, &CKvNamedView::GetName), "Left");

  if (GetParam() < kFirstWithWholeCaptures) return;
  EXPECT_EQ(Ask(*full, &CKvTPSCapture::GetText), "Hidden");
  ASSERT_EQ(Ask(*full, &CKvTPSCapture::GetPartBodyCount), 1);
  std::vector<CKvEntity*> entities;
  full->GetPartBody(0, entities);
  EXPECT_EQ(entities.size(), 1U);
}

INSTANTIATE_TEST_SUITE_P(AllReleases, AnnotationsComeBack, ::testing::ValuesIn(kWrittenReleases));

// The writer has no captures for products: one is added to the product once it is open.
using CapturesOfProducts = AnnotationsComeBack;

// Builds an assembly of a part, an inner product and a part that is deleted again, then adds two
// captures straight to the stored blocks. One refers to annotations by object ids and links, the
// other by recorded references.
TEST_P(CapturesOfProducts, ReachIntoTheDocumentsOfTheAssembly) {
  const CKvTPSSet& partSet = SetOfPart([&] { Give(Module(), MakeText("In a part")); });
  const std::string part = folder_.File("a.CATPart");
  const std::string gone = Write("gone.CATPart", [] {});
  const auto withText = [&](const char* line, const std::vector<std::string>& components) {
    // The returned function outlives the call, so the line and the components are captured by
    // value.
    return [&, line, components](CKvWCATProduct& product) {
      KvWDrwText text = MakeText(line);
      product.SetAnnotationText(&text);
      for (const std::string& path : components) Add(product, path, 0);
    };
  };
  const std::string inner = WriteProduct("inner", withText("In a product", {}));
  const std::string top = WriteProduct("top", withText("Own", {part, inner, gone}));
  const int ofPart = IdOf(Listed<CKvTPSText>(partSet, KvTPSKind::kText));
  // Removed only now, since the assembly had to be written with a link to it.
  std::filesystem::remove(gone);

  ObjectMaker maker;
  const auto product = OpenWithEverything(top);
  CKvProdApp& loader = *dynamic_cast<CKvProductInside&>(*product).GetRootNode()->GetLoader();
  const auto linkTo = [&](std::string_view name) {
    int link = 1;
    // Links are counted from 1. The search ends at 100, which then stands for not found.
    while (link < 100 && !TextOrEmpty(CKvDocProp::GetLinkName(loader.GetDocProp(), link)).ends_with(name))
      ++link;
    return link;
  };
  auto set = product->GetTPSSet();
  const int own = IdOf(Listed<CKvTPSText>(*set, KvTPSKind::kText));
  CKvSpecBlock& block = *loader.GetBlock(ContainerSlot::kTtrs);
  SpecNode& made = maker.AddReference(block, "CATTPSCapture");
  // The first two ids are links to documents, and the links beside them name the object inside
  // each; the third id is an annotation of this product. The id of its own text also serves for
  // the inner product, which was written with a single text in the same way.
  CKvSpecDataBlock& listed =
      maker.Give(made, "CaptureBloc",
                 {.ids = {linkTo("a.CATPart"), linkTo("inner.CATProduct"), own}, .links = {ofPart, own}});
  for (const char* text : {"1_2_3_4", "5_6_7_8"}) listed.AddLinkText(text);
  SpecNode& recorded = maker.AddReference(block, "CATTPSCapture");
  // The numbers after the first pair up with the buffers: the first part is there, the next was
  // removed, and 999 lies far beyond the links of this product.
  maker.Give(recorded, "CaptureBloc",
             {.ints = {0, linkTo("a.CATPart"), linkTo("gone.CATPart"), 999},
              .buffers = {ReferenceTo(ofPart), ReferenceTo(ofPart), ReferenceTo(ofPart)}});
  CKvSpecDataBlock* members = CKvSpecObject::FindDataBlock(
      CKvSpecBlock::FindObject(&block, static_cast<std::uint32_t>(IdOf(set))), "SetBloc");
  members->AddObjectId(made.Id());
  members->AddObjectId(recorded.Id());
  maker.Finish();
  // Asked for again, as the earlier set was taken before the captures were added.
  set = product->GetTPSSet();

  // What is built outlives its capture, and keeps its part open.
  const auto textOf = [&](int capture, int index) {
    Shape shape;
    const CKv_ERROR status =
        Listed<CKvTPSCapture>(*set, KvTPSKind::kCapture, capture)->GetCapturedAnnotation(index, shape);
    TextDataStruct data;
    TextStyleStruct style;
    if (shape) dynamic_cast<CKvTPSText&>(*shape).GetTextData(data, style);
    // A status printed as a number takes the place of the text where no shape was built.
    return shape ? data.text : std::to_string(status);
  };
  EXPECT_THAT((std::array{textOf(0, 0), textOf(0, 1), textOf(0, 2), textOf(0, 3)}),
              ElementsAre("In a part", "In a product", "Own", "0"));
  // The deleted part gives status 4, and the number that leads nowhere gives 0, as an index past
  // the end does.
  EXPECT_THAT((std::array{textOf(1, 0), textOf(1, 1), textOf(1, 2)}), ElementsAre("In a part", "4", "0"));
}

// The alias gives this test a suite name of its own, so it runs for this one release and not for
// all of them.
INSTANTIATE_TEST_SUITE_P(OneRelease, CapturesOfProducts, ::testing::Values(kR28));

}  // namespace
}  // namespace norvlumo::testing
