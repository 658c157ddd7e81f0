// Lists the sheets and views of a drawing, with their texts and the values of their dimensions.
#include <cstdio>

#include "norvlumo/reader.h"
#include "output.h"

namespace {

// The position is stored in the view's coordinates, and toPaper turns it into a place on the
// sheet.
void ListText(const CKvDrwText& text, const DrwViewTransform& toPaper) {
  TPSTextData data;
  DrwTextStyle style;
  std::string characters;
  text.GetTextData(data, style);
  // Without formatted text the characters stay empty, and the line still gives the position.
  if (data.formatted) data.formatted->GetText(characters);
  const auto [x, y] = toPaper.MapPoint({data.x, data.y});
  std::printf("    text at (%.1f, %.1f): %s\n", x, y, Printable(characters).c_str());
}

void ListDimension(const CKvDrwDimension& dimension) {
  std::unique_ptr<CKvDrwDimensionValue> part;
  std::string name;
  double value = 0;
  dimension.GetName(name);
  // The order matters: part is used only once the first call has succeeded. A dimension whose
  // value cannot be read gets no line.
  if (dimension.GetDimensionValue(part) == CKV_DONE && part->GetValue(value) == CKV_DONE)
    std::printf("    %s = %g\n", Printable(name).c_str(), value);
}

void ListView(const CKvDrwView& view) {
  std::string name;
  int items = 0;
  DrwMatrix matrix;
  view.GetName(name);
  view.GetGeometryCount(items);
  view.GetMatrix(matrix);
  const auto toPaper = DrwViewTransform::Of(matrix);
  // The length that 1 in the view takes on paper is the scale, so a view drawn at half size shows
  // 0.5.
  std::printf("  %s: %d items at the scale %g\n", Printable(name).c_str(), items, toPaper.MapLength(1));

  std::unique_ptr<CKvDrwAnnotationEntity> annotation;
  // Each call replaces the annotation, so the pointers cast from it hold for one turn only. Kinds
  // other than texts and dimensions are passed over.
  for (int i = 0; view.GetAnnotation(i, annotation) == CKV_DONE; ++i) {
    if (const auto* text = dynamic_cast<CKvDrwText*>(annotation.get())) ListText(*text, toPaper);
    if (const auto* dimension = dynamic_cast<CKvDrwDimension*>(annotation.get())) ListDimension(*dimension);
  }
}

void ListSheet(const CKvDrwSheet& sheet) {
  std::string name, format;
  double width = 0, height = 0;
  sheet.GetName(name);
  sheet.GetFormatName(format);
  sheet.GetFormatSize(width, height);
  std::printf("%s: %s, %g x %g mm\n", Printable(name).c_str(), Printable(format).c_str(), width, height);

  std::unique_ptr<CKvDrwView> view;
  // Ends only when the index is out of range, not at just any failure, so a view that cannot be
  // read does not hide the ones after it.
  for (int i = 0; sheet.GetView(i, view) != CKV_OUT_OF_RANGE; ++i)
    if (view) ListView(*view);
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) {
    std::fputs("usage: list_drawing FILE.CATDrawing\n", stderr);
    return 2;
  }
  const std::unique_ptr<CKvDrwDocument> drawing(OpenDrawingDocument(argv[1], DocumentKind::kProbe));
  int count = 0;
  // Also reads the count that the loop below runs to. A drawing that opens but cannot tell its
  // sheets is reported as a failure.
  if (!drawing || drawing->GetSheetCount(count) != CKV_DONE) {
    std::fprintf(stderr, "%s: %s\n", argv[1], FailureOf(argv[1], "no drawing").c_str());
    return EXIT_FAILURE;
  }

  std::unique_ptr<CKvDrwSheet> sheet;
  // A sheet that cannot be read is skipped without a message and does not change the status.
  for (int i = 0; i < count; ++i)
    if (drawing->GetSheet(i, sheet) == CKV_DONE) ListSheet(*sheet);
  return Finish(EXIT_SUCCESS);
}
