/*
 * Prints range reports to standard output, flushing after each one.
 */
#include "norvlumo/reader/core/base/ut_vector.h"

#include <iostream>

void norvlumo::PrintRangeMessage(const char* message) { std::cout << message << std::endl; }
