// Solids and sheets.
#pragma once

#include <norvlumo/norvlumo.h>

#include <memory>

#include "../body_faces.h"

// Adds a body to the work document. Throws a std::runtime_error that tells what it cannot hold. A solid in a
// geometrical set is a volume.
std::unique_ptr<norvlumo::BodyHandle> CopySolid(const BodyFaces& solid, const char* name,
                                                bool isVolume = false);
std::unique_ptr<norvlumo::BodyHandle> CopySheet(const BodyFaces& sheet, const char* name);
