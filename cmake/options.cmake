# Compiler settings that every target of the project shares, as the interface target norvlumo_options.
add_library(norvlumo_options INTERFACE)

if(MSVC)
  target_compile_options(norvlumo_options INTERFACE /W4 /utf-8 $<$<BOOL:${NORVLUMO_WARNINGS_AS_ERRORS}>:/WX>)
else()
  target_compile_options(norvlumo_options INTERFACE -Wall -Wextra -Wpedantic -Wshadow -Wnon-virtual-dtor -Wimplicit-fallthrough
    $<$<BOOL:${NORVLUMO_WARNINGS_AS_ERRORS}>:-Werror>)
endif()

# Where vectors grow, GCC's optimiser warns of overflows, and of freed memory that was never allocated: there are none.
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  target_compile_options(norvlumo_options INTERFACE -Wno-stringop-overflow -Wno-array-bounds -Wno-restrict
    -Wno-free-nonheap-object)
endif()

# GCC moves what seldom runs of a function to a half of its own. Of an empty half lld keeps the unwind entry, and drops
# that of the function which begins there: an exception that passes it would end the host's process.
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  target_compile_options(norvlumo_options INTERFACE -fno-reorder-blocks-and-partition)
endif()

# GCC 13 also warns of overloads that repeat a name from an outer scope, and of references that outlive their key alone.
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  target_compile_options(norvlumo_options INTERFACE -Wno-overloaded-virtual -Wno-dangling-reference)
endif()

# Clang also warns of enumerators and of overloads that repeat a name from an outer scope.
if(CMAKE_CXX_COMPILER_ID STREQUAL "Clang" AND NOT MSVC)
  target_compile_options(norvlumo_options INTERFACE -Wno-shadow -Wno-overloaded-virtual)
endif()

# The standard library then checks what it is given: indexes, and that optionals and pointers hold something.
target_compile_definitions(norvlumo_options INTERFACE $<$<CONFIG:Debug>:_GLIBCXX_ASSERTIONS>)

if(NORVLUMO_SANITIZE)
  target_compile_options(norvlumo_options INTERFACE -fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
  target_link_options(norvlumo_options INTERFACE -fsanitize=address,undefined)
endif()

# Tracing comparisons would cost a third of the runs, and real documents as seeds have the magic numbers already.
if(NORVLUMO_FUZZ)
  target_compile_options(norvlumo_options INTERFACE -fsanitize=fuzzer-no-link -fno-sanitize-coverage=trace-cmp,indirect-calls)
  target_link_options(norvlumo_options INTERFACE -fsanitize=fuzzer-no-link)
endif()

# A host that adds the project chooses its own tools.
if(NOT PROJECT_IS_TOP_LEVEL)
  return()
endif()

find_program(NORVLUMO_CCACHE ccache)
if(NORVLUMO_CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
  # With paths relative to the checkout, one cache serves all checkouts.
  set(CMAKE_CXX_COMPILER_LAUNCHER
    ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${NORVLUMO_CCACHE})
endif()

# What GCC leaves to optimise at link time is nothing to lld, and it says so in no error.
set(NORVLUMO_GCC_LTO OFF)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  foreach(configuration "" ${CMAKE_BUILD_TYPE} ${CMAKE_CONFIGURATION_TYPES})
    string(TOUPPER "_${configuration}" suffix)
    string(REGEX REPLACE "^_$" "" suffix "${suffix}")
    if(CMAKE_INTERPROCEDURAL_OPTIMIZATION${suffix} OR "${CMAKE_CXX_FLAGS${suffix}}" MATCHES "-flto")
      set(NORVLUMO_GCC_LTO ON)
    endif()
  endforeach()
endif()

find_program(NORVLUMO_LLD ld.lld)
if(NORVLUMO_LLD AND NOT WIN32 AND NOT NORVLUMO_GCC_LTO)
  target_link_options(norvlumo_options INTERFACE -fuse-ld=lld)
endif()
