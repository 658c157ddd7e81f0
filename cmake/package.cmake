# What find_package(norvlumo) reads, once it is installed as norvlumo-config.cmake. By that name it would be found
# here, too, where there is no library.
include(${CMAKE_CURRENT_LIST_DIR}/norvlumo-targets.cmake)
