// A host that includes <windows.h>: it does so first, and then has both the system's GetObject and GetMessage
// and the members of these names. That it compiles and links is what it shows.
#include <windows.h>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"

int main() {
  LOGBRUSH brush{};
  const bool asksSystem = GetObject(GetStockObject(WHITE_BRUSH), sizeof brush, &brush) != 0;
  const bool asksLibrary =
      CKvSpecBlock::GetObject(nullptr, 0) == nullptr && CKvSpecVal::GetObject(nullptr, 0) == nullptr;
  return asksSystem && asksLibrary ? 0 : 1;
}

#if defined(GetObject) || defined(GetMessage)
#error "A macro of the system hides a member of the library."
#endif
