// Chains of edges: lines, circles, sketches and all other curves in space.
#pragma once

#include <norvlumo/norvlumo.h>
#include <norvlumo/reader.h>

// Adds a curve to the work document. Throws a std::runtime_error that tells what that doesn't take.
void CopyWire(const CKvCompositeCurve& wire, const char* name, const KvWColor& color);
