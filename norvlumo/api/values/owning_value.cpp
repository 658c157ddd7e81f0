#include "norvlumo/api/values/owning_value.h"

#include "norvlumo/platform/host_memory.h"

namespace norvlumo {

char* CopyText(const char* text) { return text != nullptr ? platform::CopyTextToHost(text) : nullptr; }

void ReleaseText(char* text) noexcept { platform::ReleaseHostMemory(text); }

}  // namespace norvlumo
