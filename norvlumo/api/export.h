// Marks what the shared library exports.
#pragma once

#if __cplusplus <= 201703L && (!defined(_MSVC_LANG) || _MSVC_LANG <= 201703L)
#error "NORVLUMO's headers need C++20: compile with -std=c++20 or /std:c++20."
#endif

#if defined(_WIN32)
#ifdef NORVLUMO_BUILDING
#define NORVLUMO_API __declspec(dllexport)
#else
#define NORVLUMO_API __declspec(dllimport)
#endif
#else
#define NORVLUMO_API __attribute__((visibility("default")))
#endif
