#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/brep/records/record_types.h"
#include "tests/reader/drawing/made_drawing.h"
#include "tests/reader/naming/made_stream.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

using namespace drawing;

class DrawingSheets : public MadeDrawing {
protected:
  SpecNode& MakeUp(SpecNode& view, double degrees, double scale) {
    return Plain()
        .Links("View", {view})
        .Links("X", {Real(100)})
        .Links("Y", {Real(200)})
        .Links("Angle", {Real(degrees)})
        .Links("Scale", {Real(scale)});
  }
  SpecNode& Generated(std::int32_t tag, std::int32_t kind = 1) {
    SpecNode& item = Plain();
    AddBlock(item, "EarlyGenItem", {kind, 0, 0, 0, tag});
    return item;
  }
  std::unique_ptr<CKvDrwSheet> Sheet(std::int32_t position = 0) {
    std::unique_ptr<CKvDrwSheet> sheet;
    EXPECT_EQ((document_ ? *document_ : Open()).GetSheet(position, sheet), CKV_DONE);
    return sheet;
  }
  std::unique_ptr<CKvDrwView> View(std::int32_t position = 0) {
    std::unique_ptr<CKvDrwView> view;
    EXPECT_EQ(Sheet()->GetView(position, view), CKV_DONE);
    return view;
  }

  SpecNode& root_ = Feature(drafting_type::kDrawing);
  SpecNode &sheet_ = Plain(root_), &second_ = Plain(root_);
  SpecNode& listed_ = root_.Links("SheetList", {sheet_, second_, nullptr});
};

TEST_F(DrawingSheets, AreListedWithTheirFormats) {
  root_.Ints("Current_Sheet", {2});
  SpecNode& format = Plain().Texts("FormatName", {"A4"}).Ints("Standard", {1});
  format.Links("FormatWidth", {Real(210000)}).Links("FormatHeight", {Real(297000)}).Ints("Orientation", {0});
  sheet_.Links("FormatSheet", {format}).Ints("ProjectionMethod", {1}).Texts("Alias", {"Front"});
  second_.Ints("Detail", {1});
  const CKvDrwDocument& document = Open();

  std::unique_ptr<CKvDrwSheet> none;
  EXPECT_EQ(Get(document, &CKvDrwDocument::GetSheetCount), 3);
  EXPECT_EQ(Get(document, &CKvDrwDocument::GetCurrentSheetId), second_.Id());
  EXPECT_EQ(document.GetSheet(2, none), CKV_OBJECT_MISSING);
  EXPECT_EQ(document.GetSheet(3, none), CKV_NOTHING);
  Get(document, &CKvDrwDocument::GetStandardParentName, CKV_OBJECT_MISSING);

  DrwPoint size;
  EXPECT_EQ(Sheet()->GetFormatSize(size[0], size[1]), CKV_DONE);
  EXPECT_THAT(size, IsAt(210, 297));
  EXPECT_EQ(Get(*Sheet(), &CKvDrwSheet::GetName), "Front");
  EXPECT_EQ(Get(*Sheet(), &CKvDrwSheet::GetFormatName), "A4");
  Get(*Sheet(), &CKvDrwSheet::GetStandard, CKV_WRONG_VALUE);
  EXPECT_EQ(Get(*Sheet(1), &CKvDrwSheet::GetOrientation, CKV_OBJECT_MISSING), -1);
  Get(*Sheet(1), &CKvDrwSheet::GetFormatName, CKV_OBJECT_MISSING);
  EXPECT_EQ(Get(*Sheet(1), &CKvDrwSheet::GetProjectionMethod), 1);
  EXPECT_EQ(Get(*Sheet(1), &CKvDrwSheet::GetScale), 1);
  EXPECT_FALSE(Get(*Sheet(), &CKvDrwSheet::IsDetail));
  EXPECT_TRUE(Get(*Sheet(1), &CKvDrwSheet::IsDetail));
}

TEST_F(DrawingSheets, StandUprightInPortrait) {
  const struct {
    double width, height;
    std::int32_t orientation;
    DrwPoint size;
  } cases[] = {{210, 297, CKvDrwSheet::kPortrait, {210, 297}},
               {297, 210, CKvDrwSheet::kPortrait, {210, 297}},
               {210, 297, CKvDrwSheet::kLandscape, {210, 297}},
               {297, 210, CKvDrwSheet::kLandscape, {297, 210}}};
  std::vector<CKvSpecObject*> sheets;
  for (const auto& stored : cases) {
    SpecNode& format = Plain().Ints("Orientation", {stored.orientation});
    format.Links("FormatWidth", {Real(1000 * stored.width)})
        .Links("FormatHeight", {Real(1000 * stored.height)});
    sheets.push_back(Plain().Links("FormatSheet", {format}));
  }
  const CKvDrwDocument& document = Open();
  for (std::size_t i = 0; i < sheets.size(); ++i) {
    DrwPoint size;
    EXPECT_EQ(CKvDrwSheet(*sheets[i], document).GetFormatSize(size[0], size[1]), CKV_DONE);
    EXPECT_THAT(size, IsAt(cases[i].size[0], cases[i].size[1])) << i;
  }
}

TEST_F(DrawingSheets, PlaceAViewByItsMakeUpAlone) {
  SpecNode& axis = Plain().Reals("DataBloc", {0, 1, 0, 0, 0, 1, 0, 0, 0});
  SpecNode& box = Plain();
  AddBlock(box, "DrwBox2DData", {}, {0, 0, 10, 20});
  SpecNode& turned = Plain().Reals("vector2Dx", {2});
  SpecNode& inSystem =
      Plain().Links("AbsoluteAxis", {axis}).Links("AxisSysteme", {Plain().Reals("Y_Origin", {86})});
  SpecNode& detail =
      Plain().Reals("vector2Dx", {2}).Links("Operator", {nullptr, Feature(drafting_type::kDetail)});
  detail.Links("HlrViewattr", {Plain().Links("DrwBox2D", {box})});
  SpecNode &flat = Plain(), &loose = Plain(), &quickly = Plain();
  quickly->SetName("QuickDetail");
  SpecNode& quick =
      Plain().Links("Operator", {quickly}).Links("HlrViewattr", {Plain().Links("DrwBox2D", {box})});
  sheet_.Reals("Scale", {0.025}).Links("ViewList", {turned, inSystem, detail, flat, loose, quick});
  sheet_.Links("ViewMU", {nullptr, MakeUp(detail, 0, 2), MakeUp(turned, 90, 2), MakeUp(inSystem, 0, 1),
                          MakeUp(flat, 0, 0), MakeUp(quick, 0, 2)});

  const auto onPaper = [&](std::int32_t view, CKv_ERROR status = CKV_DONE) {
    return DrwViewTransform::Of(Get(*View(view), &CKvDrwView::GetMatrix, status)).MapPoint({1, 0});
  };
  EXPECT_THAT(onPaper(0), IsAt(100, 206));
  EXPECT_THAT(onPaper(1), IsAt(187, 200));
  EXPECT_THAT(onPaper(2), IsAt(92, 180));
  EXPECT_THAT(onPaper(3, CKV_NOTHING), IsAt(1, 0));
  EXPECT_THAT(onPaper(4), IsAt(1, 0));
  EXPECT_THAT(onPaper(5), IsAt(92, 180));
  Get(*Get(*View(4), &CKvDrwView::GetMakeUp), &CKvDrwViewMakeUp::GetAngle, CKV_OBJECT_MISSING);
}

TEST_F(DrawingSheets, GiveItemsThenEntriesThenSketchesAlsoAfterHoles) {
  AddRecord<EdgeLineData>(150);
  AddRecord<EdgeBSplineCurveData>(170);
  AddRecord<EdgeParabolaData>(153);
  SpecNode &scene = Plain(), &stable = Plain(), &view = Plain();
  scene->SetName("DrwGenRep");
  scene.Attribute("GenRep").EnsureDetails().sceneEntries = {
      {77, {1, 2, 3, 4}, {0, 8, 0xF0, 0x80, 0, 0, 50, 100, 200}}, {}};
  AddBlock(stable, "MyHRVStab", {}).AddObjectId(scene.Id());
  SpecNode& generation = Plain().Links("OtherGeneratedObjects", {nullptr, stable});
  SpecNode& drawn = Generated(1, 8).Record("VPLine", "00");
  generation.Links("GeneratedGeometry", {drawn, nullptr, Generated(9), Generated(1, 24), Generated(1, 8),
                                         Generated(2), Generated(3)});
  view.Links("HlrViewattr", {generation})
      .Lists(Sketched(spec_type::kSketchSupport))
      .Lists(Sketched(spec_type::kSketchPoint, {1, 2}));
  sheet_.Links("ViewList", {nullptr, nullptr, view}).Links("ViewMU", {MakeUp(view, 0, 1)});

  using enum CKvDrwGeomEntity::Type;
  constexpr auto kNone = static_cast<CKvDrwGeomEntity::Type>(-1);
  std::vector<CKvDrwGeomEntity::Type> types;
  CKvDrwView::Item item;
  for (std::int32_t i = 0; View(2)->GetGeometry(i, item) != CKV_OUT_OF_RANGE; ++i)
    types.push_back(item ? Get(*item, &CKvDrwGeomEntity::GetGeometryType) : kNone);
  EXPECT_THAT(types, ::testing::ElementsAre(kLine, kBSplineCurve, kNone, kPolyLine, kNone, kPoint));
  EXPECT_EQ(Get(*View(2), &CKvDrwView::GetGeometryCount), 6);
  EXPECT_EQ(Get(*View(2), &CKvDrwView::GetSecondaryGeneratedCount), 2);
  EXPECT_EQ(View(2)->GetGeometry(INT32_MIN, item), CKV_OUT_OF_RANGE);

  ASSERT_EQ(View(2)->GetGeometry(3, item), CKV_DONE);
  EXPECT_EQ(Get(*item, &CKvDrwEntity::GetId), 77);
  DrwPoint last{};
  EXPECT_EQ(dynamic_cast<CKvDrw2DPolyLine&>(*item).GetPoint(2, last), CKV_OUT_OF_RANGE);
  EXPECT_EQ(dynamic_cast<CKvDrw2DPolyLine&>(*item).GetPoint(1, last), CKV_DONE);
  EXPECT_THAT(last, IsAt(3, 4));
  EXPECT_FALSE(Get(*item, &CKvDrwEntity::IsShown));
  EXPECT_EQ(Get(*item, &CKvDrwEntity::GetGraphicAttributes), (DrwGraphicAttributes{{200, 100, 50}, 32, 15}));

  const auto sheet = Sheet();
  const CKvDrwGeomEntity* kept = nullptr;
  DrwMatrix matrix;
  EXPECT_FALSE(View(1));
  EXPECT_EQ(Get(*sheet, &CKvDrwSheet::GetViewCount), 1);
  EXPECT_EQ(sheet->GetGeometry(3, kept, matrix), CKV_OUT_OF_RANGE);
  ASSERT_EQ(sheet->GetGeometry(2, kept, matrix), CKV_DONE);
  EXPECT_THAT(DrwViewTransform::Of(matrix).MapPoint(
                  Get(dynamic_cast<const CKvDrw2DPoint&>(*kept), &CKvDrw2DPoint::GetPoint)),
              IsAt(101, 202));
}

TEST_F(DrawingSheets, FindTheRecordsOfSketchedCurvesByTheirNames) {
  constexpr SpecType kFrozenSpline{catalogs::kSketchElements, "2DFrozenSpline"};
  AddRecord<EdgeBSplineCurveData>(170);
  AddRecord<EdgePolynomialCurveData>(160);
  SpecNode& view = Plain();
  MadeStream names;
  for (const auto& [type, tag] : {std::pair<SpecType, std::int32_t>{spec_type::kSketchNurbs, 2},
                                  {kFrozenSpline, 1},
                                  {spec_type::kSketchSpline, 1},
                                  {kFrozenSpline, 9}}) {
    SpecNode& element = Sketched(type);
    view.Lists(element);
    names.scopes.push_back({.tag = element.Id(), .feature = element.Id(), .bodies = {tag}});
  }
  names.ReadInto(contents_->GetMfBrpBlock());
  sheet_.Links("ViewList", {view});

  using enum CKvDrwGeomEntity::Type;
  CKvDrwView::Item item;
  for (std::int32_t i = 0; const auto type : {kPolynomialCurve, kBSplineCurve, kSplineCurve}) {
    ASSERT_EQ(View()->GetSketchGeometry(i++, item), CKV_DONE);
    EXPECT_EQ(Get(*item, &CKvDrwGeomEntity::GetGeometryType), type);
  }
  EXPECT_EQ(View()->GetSketchGeometry(3, item), CKV_ITEM_NOT_BUILT);
}

TEST_F(DrawingSheets, HoldNoMoreItemsThanTheFileCan) {
  SpecNode& view =
      Plain().Links("_FtrList", std::vector<CKvSpecObject*>(3000, Sketched(spec_type::kSketchPoint)));
  sheet_.Links("ViewList", std::vector<CKvSpecObject*>(3000, view));
  EXPECT_EQ(Get(*Sheet(), &CKvDrwSheet::GetGeometryCount), 3000);
}

TEST_F(DrawingSheets, GiveAListThatViewsShareToOneOfThem) {
  AddRecord<EdgeLineData>(record_type::kEdgeLine);
  SpecNode& generation = Plain().Links("GeneratedGeometry", {Generated(1)});
  SpecNode& system =
      Feature(drafting_type::kDimensionSystem).Links("DimensionList", {Feature(drafting_type::kDimension)});
  const auto dressUp = [&]() -> SpecNode& {
    return Feature(drafting_type::kDressUp)
        .Links("DrwTextList", {Feature(drafting_type::kText)})
        .Links("DimSystemList", {system});
  };
  const auto view = [&](SpecNode& itsDressUp) -> SpecNode& {
    return Plain().Links("HlrViewattr", {generation}).Links("DrwDressUp", {itsDressUp});
  };
  SpecNode& shared = dressUp();
  sheet_.Links("ViewList", {view(shared), view(shared), view(dressUp())});

  for (const auto& [position, items, annotations] : {std::array{0, 1, 2}, {1, 0, 0}, {2, 0, 1}, {0, 1, 2}}) {
    EXPECT_EQ(Get(*View(position), &CKvDrwView::GetGeometryCount), items) << position;
    EXPECT_EQ(Get(*View(position), &CKvDrwView::GetAnnotationCount), annotations) << position;
  }
}

TEST_F(DrawingSheets, ReachEachDimensionOnceAndThoseOfSystemsLast) {
  SpecNode &dressUp = Feature(drafting_type::kDressUp),
           &system = Feature(drafting_type::kDimensionSystem, dressUp);
  SpecNode &own = Feature(drafting_type::kDimension, dressUp),
           &chained = Feature(drafting_type::kDimension, system);
  SpecNode &balloon = Feature(drafting_type::kBalloon), &sketched = Feature(drafting_type::kText);
  system->SetName("System"), system->SetInstanceNumber(4);
  system.Links("DimensionList", {chained, own});
  dressUp.Links("DimSystemList", {system, system})
      .Links("DimensionList", {own})
      .Links("DrwTextList", {Feature(drafting_type::kLeader), balloon});
  sheet_.Links("ViewList", {Plain().Links("DrwDressUp", {dressUp}).Lists(sketched)});

  std::vector<std::int32_t> ids;
  CKvDrwAnnotationEntity::Annotation annotation;
  for (std::int32_t i = 0; View()->GetAnnotation(i, annotation) == CKV_DONE; ++i)
    ids.push_back(Get(*annotation, &CKvDrwEntity::GetId));
  EXPECT_THAT(ids, ::testing::ElementsAre(balloon.Id(), own.Id(), sketched.Id(), chained.Id()));
  ASSERT_EQ(View()->GetAnnotation(3, annotation), CKV_DONE);
  EXPECT_EQ(Get(*annotation, &CKvDrwAnnotationEntity::GetName), "System.4");
}

TEST(DrawingFile, ThatIsNoDrawingHasNoRoot) {
  const ScratchDirectory folder;
  const std::string path = folder.File("a.CATDrawing");
  CKvManager* manager = nullptr;
  CKvDrwDocument* opened = nullptr;
  GetReaderManager(manager);
  EXPECT_EQ(manager->OpenDrawing(path.c_str(), opened, DocumentKind::kDrawing), CKV_FILE_MISSING);
  WriteWholeFile(path, "V5_CFV2 and nothing more");
  EXPECT_EQ(OpenDrawingDocument(path.c_str(), DocumentKind::kProbe), nullptr);
  ASSERT_EQ(manager->OpenDrawing(path.c_str(), opened, DocumentKind::kDrawing), CKV_DONE);
  const std::unique_ptr<CKvDrwDocument> document(opened);
  EXPECT_EQ(document->GetErrorCode(), CKvDrwDocument::kNotRead);
  Get(*document, &CKvDrwDocument::GetSheetCount, CKV_OBJECT_MISSING);
  Get(*document, &CKvDrwDocument::GetStandardName, CKV_NOTHING);
}

}  // namespace
}  // namespace norvlumo::testing
