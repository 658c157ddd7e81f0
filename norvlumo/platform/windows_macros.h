// <windows.h> makes macros of two names that members of the reader's classes have, and a host that includes
// it first would ask the library for members that it lacks. Here the macros become functions of the same use.
// A host that needs <windows.h> includes it before the library's headers.
// Its min and max are why headers that hosts see say (std::min)(a, b).
#pragma once

#if defined(_WIN32) && defined(GetObject)
#undef GetObject
inline int GetObject(HANDLE object, int size, void* description) {
#ifdef UNICODE
  return GetObjectW(object, size, description);
#else
  return GetObjectA(object, size, description);
#endif
}
#endif

#if defined(_WIN32) && defined(GetMessage)
#undef GetMessage
inline BOOL GetMessage(MSG* message, HWND window, UINT first, UINT last) {
#ifdef UNICODE
  return GetMessageW(message, window, first, last);
#else
  return GetMessageA(message, window, first, last);
#endif
}
#endif
