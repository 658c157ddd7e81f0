// Draws a sheet of a drawing as SVG.
//
//   draw_sheet FILE.CATDrawing [SHEET] > sheet.svg
#include <cstdio>
#include <cstdlib>

#include "../output.h"
#include "sheet_drawing.h"

int main(int count, char** arguments) {
  if (count < 2 || count > 3) {
    std::fputs("usage: draw_sheet FILE.CATDrawing [SHEET] > sheet.svg\n", stderr);
    return 2;
  }
  const char* path = arguments[1];
  const int number = count == 3 ? std::atoi(arguments[2]) : 1;
  const std::unique_ptr<CKvDrwDocument> drawing(OpenDrawingDocument(path, DocumentKind::kProbe));
  std::unique_ptr<CKvDrwSheet> sheet;
  if (!drawing || drawing->GetSheet(number - 1, sheet) != CKV_DONE) {
    const std::string failure = FailureOf(path, drawing ? "no such sheet" : "no drawing");
    std::fprintf(stderr, "%s: %s\n", path, failure.c_str());
    return EXIT_FAILURE;
  }
  DrawSheet(*drawing, *sheet);
  return Finish(EXIT_SUCCESS);
}
