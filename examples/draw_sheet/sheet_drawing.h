// Draws sheets as SVG: their curves, their texts with frames and leaders, their dimensions. Left out are
// arrow heads, tolerance frames, datums, fonts, and the wrapping of long lines.
#pragma once

#include <norvlumo/reader.h>

// Prints a document of its own.
void DrawSheet(CKvDrwDocument& drawing, const CKvDrwSheet& sheet);
