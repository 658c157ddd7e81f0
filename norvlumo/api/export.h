// Marks what the shared library exports.
#pragma once

#if defined(_WIN32)
#ifdef NORVLUMO_BUILDING
#define NORVLUMO_API __declspec(dllexport)
#else
#define NORVLUMO_API __declspec(dllimport)
#endif
#else
#define NORVLUMO_API __attribute__((visibility("default")))
#endif
