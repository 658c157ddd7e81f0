/*
 * Writes view planes and annotations, reads the file back and compares the two, with and without
 * bodies and across releases. AddAnnotations and ExpectAnnotations are the two halves and have to
 * change together, since the second spells out names, indices and values that follow from the
 * first. Planes have to be created before annotations, which refer to them by the number that
 * creation returned. The remaining tests cover large counts and the codes for refused input.
 */
#include "tests/cgr/cgr_fixture.h"

namespace norvlumo::testing {
namespace {

template <typename Shape>
Shape WithPoints(const Floats& points) {
  Shape shape;
  // The floats are x and y in turn, so 600 of them make 300 points. The shape owns the array
  // allocated here.
  shape.pointCount = static_cast<int>(points.size() / 2);
  shape.points = new float[points.size()];
  std::ranges::copy(points, shape.points);
  return shape;
}

KvWCGR2DGeometricText* NewText(const char* text, const char* font = nullptr) {
  auto* primitive = new KvWCGR2DGeometricText;
  primitive->text = CopyText(text);
  primitive->fontFile = CopyText(font);
  // Sets single elements within larger arrays, so that a shift by one place shows when they come
  // back as valuePair[1] and valueOctet[7].
  primitive->position[1] = 6;
  primitive->geometry[7] = 8;
  primitive->finalValue = 2;
  primitive->color = {1, 2, 3};
  return primitive;
}

KvWCGRArrowSymbol ArrowOf(int type) {
  KvWCGRArrowSymbol arrow;
  arrow.symbolType = type;
  arrow.point[0] = 4;
  arrow.direction[1] = -1;
  return arrow;
}

// Takes over the primitives, which therefore must come from new and belong to no other annotation.
// Nothing is checked here: null entries and unknown kinds go through as they are, which the
// refusals below rely on.
KvWCGRAnnotation AnnotationOf(int kind, int plane,
                              std::initializer_list<KvWCGRGraphicPrimitive*> primitives) {
  KvWCGRAnnotation annotation;
  annotation.annotationType = kind;
  annotation.viewPlaneId = plane;
  annotation.primitiveCount = static_cast<int>(primitives.size());
  annotation.primitives = new KvWCGRGraphicPrimitive*[primitives.size()];
  std::ranges::copy(primitives, annotation.primitives);
  return annotation;
}

// With every kind of primitive, a frame and two leaders.
KvWCGRAnnotation RichAnnotation() {
  auto* circle = new KvWCGR2DArcCircle;
  circle->radius = 3;
  auto* ellipse = new KvWCGR2DArcEllipse;
  ellipse->secondRadius = 4;
  KvWCGRAnnotation annotation =
      AnnotationOf(1, 2,
                   {new KvWCGR2DPolyLine(WithPoints<KvWCGR2DPolyLine>({1, 2, 3, 4})), circle, ellipse,
                    new KvWCGR2DPolygon(WithPoints<KvWCGR2DPolygon>({0, 0, 1, 0, 0, 1})),
                    NewText("a<\"&b\xC3\xA4", "SYM1.font"), NewText(nullptr, "a.tt"),
                    new KvWCGRArrowSymbol(ArrowOf(32)), new KvWCGRArrowSymbol(ArrowOf(30))});
  annotation.transformation.elements[12] = 50;
  annotation.boundingSphere = {9, {}};
  auto* rectangle = new KvWCGR2DRectangle;
  rectangle->topRight[0] = 7;
  annotation.frame.shapeCount = 1;
  annotation.frame.shapes = new KvWCGRGraphicPrimitive* [1] { rectangle };
  // One line of two points and one of 300, so the reader has to go by the stored length and not by
  // a fixed one.
  annotation.leaderCount = 2;
  annotation.leaders = new KvWCGRLeader[2]{{WithPoints<KvWCGR2DPolyLine>({0, 0, 5, 5}), ArrowOf(14)},
                                           {WithPoints<KvWCGR2DPolyLine>(Floats(600, 1)), ArrowOf(1)}};
  return annotation;
}

template <typename Class>
const Class& PrimitiveAt(const CKvCGRAnnotation& annotation, int index) {
  const CKvCGRGraphicPrimitive* primitive = nullptr;
  // A missing index throws, and so does the cast below for another class, as it casts to a
  // reference. A test thus fails here instead of going on with a null pointer.
  if (!annotation.GetPrimitive(index, primitive)) throw std::out_of_range("primitive");
  return dynamic_cast<const Class&>(*primitive);
}

void ExpectRichAnnotation(const CKvCGRAnnotation& read) {
  // Frame and leaders are counted as primitives too: the eight given ones come first, then the
  // rectangle at 8, then line and arrow of each leader at 9 to 12, which makes 8 + 1 + 2 * 2 = 13.
  ASSERT_EQ(read.GetPrimitiveCount(), 13);
  const CKvCGRGraphicPrimitive* outside = nullptr;
  // 13 is the first index past the end, and the negative ones must not turn into valid positions.
  for (const int index : {INT32_MIN, -1, 13}) EXPECT_FALSE(read.GetPrimitive(index, outside));
  EXPECT_THAT(PrimitiveAt<CKvCGR2DPolyLine>(read, 0).points, ElementsAre(1, 2, 3, 4));
  // The host set just the radius here and just the second radius of the ellipse below; the other
  // values are defaults.
  EXPECT_THAT(PrimitiveAt<CKvCGR2DArcCircle>(read, 1).values, ElementsAre(3, 0, kFullTurn));
  EXPECT_THAT(PrimitiveAt<CKvCGR2DArcEllipse>(read, 2).values, ElementsAre(1, 4, 0, kFullTurn));
  EXPECT_THAT(PrimitiveAt<CKvCGR2DPolygon>(read, 3).points, ElementsAre(0, 0, 1, 0, 0, 1));
  const auto& text = PrimitiveAt<CKvCGR2DAnnotationText>(read, 4);
  // The two UTF-8 bytes C3 A4 come back as the single Latin-1 byte E4, while the characters that
  // are special in XML come back as they were.
  EXPECT_EQ(text.font + text.text, "SYM1.fonta<\"&b\xE4");
  EXPECT_THAT((Floats{text.valueA, text.valueB, text.valuePair[1], text.valueOctet[7], text.valueE}),
              ElementsAre(1, 3.5F, 6, 8, 2));
  EXPECT_THAT(text.attribute.GetColor(), ElementsAre(1, 2, 3));
  const auto& blank = PrimitiveAt<CKvCGR2DAnnotationText>(read, 5);
  // Font and text are compared joined. The host gave a null text and the font a.tt, so neither is
  // kept as given, unlike the font of the text before.
  EXPECT_EQ(blank.font + blank.text, "Monos.pfb ");
  EXPECT_EQ(PrimitiveAt<CKvCGR2DSymbol>(read, 6).symbolType, 32);
  EXPECT_THAT(PrimitiveAt<CKvCGR2DSymbol>(read, 7).secondPoint, ElementsAre(0, -1));
  EXPECT_THAT(PrimitiveAt<CKvCGR2DRectangle>(read, 8).firstPair, ElementsAre(7, 0));
  EXPECT_EQ(read.GetLeaderCount(), 2);
  EXPECT_EQ(PrimitiveAt<CKvCGR2DSymbol>(read, 10).secondValue, 22.5F);
  // Sits at 11 because the first leader takes 9 and 10.
  EXPECT_EQ(PrimitiveAt<CKvCGR2DPolyLine>(read, 11).points, Floats(600, 1));
  const CgrPlacement* matrix = nullptr;
  ASSERT_TRUE(read.GetMatrix(matrix));
  EXPECT_EQ((*matrix)[12], 50);
}

constexpr std::array kAxisArrows{16, 2, 32};  // the second has no direction

void AddAnnotations(CKvWSolidBody& solid) {
  KvWCGRViewPlane bare, full;
  // Has to be switched off, as a plane has its frame by default: the full one does not set it and
  // is still read with a frame.
  bare.isViewFrame = false;
  full.secondTransformation.elements[13] = 60;
  for (std::size_t axis = 0; axis < kAxisArrows.size(); ++axis) {
    // Ends at a height equal to its axis, so lines that changed places would be noticed.
    full.axisLines[axis] = WithPoints<KvWCGR2DPolyLine>({0, 0, 10, static_cast<float>(axis)});
    full.arrowSymbols[axis] = ArrowOf(kAxisArrows[axis]);
  }
  // Numbers start at 1. The bare plane is created a second time after the full one, so number 2 is
  // the only one with lines and arrows, and number 3 gets no annotations.
  for (int number = 1; KvWCGRViewPlane * plane : {&bare, &full, &bare})
    EXPECT_EQ(solid.CreateCGRAnnotViewPlane(plane), number++);
  // The loop variable is a copy because the elements of an initializer list are const, while the
  // call below is given a pointer to an annotation that can be changed.
  for (KvWCGRAnnotation annotation :
       {AnnotationOf(6, 2, {NewText("abcdef")}), RichAnnotation(), AnnotationOf(2, 1, {}),
        AnnotationOf(6, 1, {NewText(""), NewText("Hi")})}) {
    EXPECT_EQ(solid.SetCGRAnnotation(&annotation), 0);
  }
}

void ExpectAnnotations(CKvCgr& cgr, Release release) {
  // In this release the start of the description can be found as plain text among the bytes of the
  // file.
  if (release == kR15) {
    const std::string_view file(reinterpret_cast<const char*>(cgr.GetData().data()), cgr.GetData().size());
    EXPECT_NE(file.find(R"(<?xml version="1.0" encoding="utf-8" ?><TolerancingData version="51500">)"),
              file.npos);
  }
  const CKvCGRAnnotationSet* set = nullptr;
  ASSERT_TRUE(cgr.GetAnnotationSet(set)) << cgr.GetFailure();
  EXPECT_STREQ(set->GetVersion(), "Annotation Set.1");
  std::vector<std::string> names;
  for (const CKvCGRAnnotation& annotation : set->annotations)
    names.push_back(annotation.name.value_or("none"));
  // The number counts within a kind, so the two of kind 6 are Roughness.1 and Roughness.2 although
  // others lie between them. The brackets hold the beginning of a text, and Hi gets there although
  // it is the second primitive of its annotation. An annotation without primitives has nothing to
  // show, which R14 writes as a blank.
  ASSERT_THAT(names, ElementsAre("Roughness.1 (abcdef ...)", "Text.1 (a<\"&b ...)",
                                 release == kR14 ? "Flag Note.1 ( )" : "Flag Note.1 ()", "Roughness.2 (Hi)"));
  // The type in the file is not the host's kind, which was 6, and it depends on the release.
  EXPECT_EQ(set->annotations[0].type, release < kR17 ? 29U : 21U);
  ExpectRichAnnotation(set->annotations[1]);
  EXPECT_EQ(set->annotations[2].GetPrimitiveCount(), 0);
  EXPECT_EQ(PrimitiveAt<CKvCGR2DAnnotationText>(set->annotations[3], 0).text, "");
  EXPECT_EQ(PrimitiveAt<CKvCGR2DAnnotationText>(set->annotations[3], 1).text, "Hi");

  ASSERT_EQ(set->viewPlanes.size(), 3U);
  // Planes are numbered from 1 but these indices count from 0: the third and fourth annotations
  // named plane 1, the first two plane 2.
  EXPECT_THAT(set->viewPlanes[0].annotationIndices, ElementsAre(2, 3));
  EXPECT_THAT(set->viewPlanes[2].annotationIndices, ElementsAre());
  const CKvCGRViewPlane& plane = set->viewPlanes[1];
  EXPECT_EQ(plane.name, "Front View.2");
  const CgrPlacement *first = nullptr, *second = nullptr;
  ASSERT_TRUE(plane.GetMatrices(first, second));
  EXPECT_EQ((*second)[13], 60);
  const CKvCGRGraphicPrimitive* primitive = nullptr;
  EXPECT_TRUE(plane.GetViewFrame(primitive));
  EXPECT_FALSE(set->viewPlanes[2].GetViewFrame(primitive));
  EXPECT_EQ(set->viewPlanes[2].GetLine(primitive, 2), 0) << "its lines have no points";
  for (const std::uint32_t axis : {0U, 1U, 2U}) {
    ASSERT_EQ(plane.GetLine(primitive, axis), 1);
    EXPECT_THAT(dynamic_cast<const CKvCGR2DPolyLine&>(*primitive).points, ElementsAre(0, 0, 10, axis));
    ASSERT_EQ(plane.GetArrow(primitive, axis), 1);
    const auto& arrow = dynamic_cast<const CKvCGR2DArrowSymbol&>(*primitive);
    EXPECT_EQ(arrow.symbolType, kAxisArrows[axis]);
    // ArrowOf gives all three arrows the direction -1, but it is lost for the second, whose symbol
    // has none.
    EXPECT_EQ(arrow.secondPoint[1], axis == 1 ? 0 : -1);
  }
}

TEST(CgrAnnotations, ComeBackWithAndWithoutBodies) {
  for (const Setting setting : {Setting::kCollections, Setting::kEntities}) {
    InEachRelease(
        setting,
        [&](CgrHost& host, Release release) {
          // AddAnnotations expects the numbers of its planes to start at 1, so each run needs a
          // solid of its own.
          CKvWSolidBody solid;
          AddAnnotations(solid);
          ExpectAnnotations(setting == Setting::kEntities ? host.Read() : host.ReadAsItIs(), release);
        },
        kR14);
  }
}

// Their count takes the long form, and their description packs very well.
TEST(CgrAnnotations, ThousandsOfTheSame) {
  for (const auto& [release, count] : {std::pair{kR15, 300U}, {kR19, 8000U}}) {
    CgrHost host(Setting::kCollections, release);
    KvWCGRViewPlane plane;
    KvWCGRAnnotation annotation = AnnotationOf(1, host.root->CreateCGRViewPlane(&plane), {});
    // Adds the same object again and again, and equal annotations must not be merged. The answers
    // are not looked at; the count read back shows whether a call failed.
    for (unsigned i = 0; i < count; ++i) host.root->SetAnnotation(0, &annotation);
    const CKvCGRAnnotationSet* set = nullptr;
    ASSERT_TRUE(host.Read().GetAnnotationSet(set));
    EXPECT_EQ(set->GetAnnotationCount(), count);
  }
}

TEST(CgrAnnotations, OfAPart) {
  const auto test = [](CgrHost& host, Release release) {
    const ShapeHost shapes;
    const int lump = shapes.Lump({shapes.Shell(shapes.Faces(Box()))});
    CKvWSolidBody solid;
    // Puts the lump of a box into the solid first, so here the annotations have to come through
    // beside real geometry.
    solid.CreateEntity(1, &lump, nullptr, nullptr, false);
    AddAnnotations(solid);
    CKvCgr& cgr = host.Read();
    if (release <= kR19) return ExpectAnnotations(cgr, release);
    // Readers look for none in later parts, but find them in the same bytes as a file.
    const std::string copy = host.folder.File("b.cgr");
    WriteWholeFile(copy, std::string(cgr.GetData().begin(), cgr.GetData().end()));
    // The document is a temporary that lives until this statement ends, which is just long enough
    // for the checks.
    ExpectAnnotations(*WholeDocument(copy).GetCgr(), release);
  };
  InEachRelease(Setting::kPart, test, kR14);
}

TEST(CgrAnnotations, Refusals) {
  KvWCGRViewPlane plane;
  {
    // The collections are not handed this host, yet they answer by its release, so the block ends
    // it before the next host starts. Even a null annotation gets the code for the release, which
    // is thus checked before the argument.
    const CgrHost early(Setting::kEntities, kR13);
    EXPECT_EQ(KvWRepCollection().CreateCGRViewPlane(&plane), -6220);
    EXPECT_EQ(KvWRepCollection().SetAnnotation(0, nullptr), -6220);
  }
  CgrHost host(Setting::kEntities, kR19);
  host.Module().CreateV5LogFile(host.folder.File("a.xml").c_str());
  KvWRepCollection collection;
  EXPECT_EQ(collection.CreateCGRViewPlane(nullptr), -5302);
  // Still number 1, as the refused plane before it used up none.
  EXPECT_EQ(collection.CreateCGRViewPlane(&plane), 1);
  // Announces a point without an array to hold it.
  plane.axisLines[2].pointCount = 1;
  EXPECT_EQ(collection.CreateCGRViewPlane(&plane), -5006);

  // The temporary lives until the call is over and then releases its primitives, whether the
  // collection refused them or not.
  const auto set = [&](KvWCGRAnnotation&& annotation) { return collection.SetAnnotation(0, &annotation); };
  auto* pointless = new KvWCGR2DPolygon;
  pointless->pointCount = 3;
  EXPECT_EQ(collection.SetAnnotation(0, nullptr), -5303);
  // The second plane was refused above, so 1 is the only number that exists.
  EXPECT_EQ(set(AnnotationOf(1, 2, {})), -5304);
  EXPECT_EQ(set(AnnotationOf(7, 1, {})), -5303);
  EXPECT_EQ(set(AnnotationOf(1, 1, {nullptr})), -5303);
  EXPECT_EQ(set(AnnotationOf(1, 1, {new KvWCGRGraphicPrimitive(7)})), -5303);
  // 5 is the number of a text, but this object is not one, so a fitting number alone is not
  // enough.
  EXPECT_EQ(set(AnnotationOf(1, 1, {new KvWCGRGraphicPrimitive(5)})), -5303);
  // C3 opens a UTF-8 sequence of two bytes and the second is missing.
  EXPECT_EQ(set(AnnotationOf(1, 1, {NewText("\xC3")})), -5303);
  EXPECT_EQ(set(AnnotationOf(1, 1, {pointless})), -5006);
  const CKvCGRAnnotationSet* read = nullptr;
  // None of the refused annotations may have reached the file.
  EXPECT_FALSE(host.Read().GetAnnotationSet(read));
}

}  // namespace
}  // namespace norvlumo::testing
