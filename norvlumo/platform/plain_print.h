// Text for files in which numbers look the same in every locale.
#pragma once

#include <cstdarg>
#include <cstdio>

namespace norvlumo::platform {

// As std::vfprintf does it, but with a point in each real number, whatever locale the host has chosen.
void PrintPlain(std::FILE* file, const char* format, std::va_list arguments);

}  // namespace norvlumo::platform
