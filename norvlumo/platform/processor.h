// What the processor can do beyond the least of its family.
#pragma once

#include <cstdint>  // tells the C library

// Marks a function that is also compiled for wider vector registers; the loader takes the one that fits. That
// is before the thread sanitizer is ready.
#if defined(__x86_64__) && defined(__GLIBC__) && !defined(__SANITIZE_THREAD__)
#define NORVLUMO_WIDE_VECTORS __attribute__((target_clones("avx2", "default")))
#else
#define NORVLUMO_WIDE_VECTORS
#endif
