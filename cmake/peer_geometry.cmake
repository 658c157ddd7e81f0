# Open CASCADE is an independent judge of curves and surfaces, for tests and benchmarks. Where it is installed
# (on Debian libocct-modeling-algorithms-dev), the target peer_geometry exists. It is not built with the sanitizers.
find_path(NORVLUMO_PEER_HEADERS Geom_BSplineSurface.hxx PATH_SUFFIXES opencascade)
set(peer_libraries)
foreach(name TKGeomAlgo TKGeomBase TKG3d TKMath TKernel)
  find_library(NORVLUMO_PEER_${name} ${name})
  list(APPEND peer_libraries ${NORVLUMO_PEER_${name}})
endforeach()

if(NORVLUMO_PEER_HEADERS AND NOT peer_libraries MATCHES NOTFOUND AND NOT NORVLUMO_SANITIZE AND NOT CMAKE_CROSSCOMPILING)
  add_library(peer_geometry STATIC EXCLUDE_FROM_ALL ${PROJECT_SOURCE_DIR}/tests/support/peer_geometry.cpp)
  target_include_directories(peer_geometry PUBLIC ${PROJECT_SOURCE_DIR})
  target_include_directories(peer_geometry SYSTEM PUBLIC ${NORVLUMO_PEER_HEADERS})
  target_compile_definitions(peer_geometry PUBLIC NORVLUMO_HAS_PEER)
  target_link_libraries(peer_geometry PUBLIC ${peer_libraries} PRIVATE norvlumo_options)
endif()

# With its reader of STEP files (libocct-data-exchange-dev), so does peer_reader.
find_library(NORVLUMO_PEER_TKSTEP TKSTEP)
find_library(NORVLUMO_PEER_TKXSBase TKXSBase)
if(TARGET peer_geometry AND NORVLUMO_PEER_TKSTEP AND NORVLUMO_PEER_TKXSBase)
  add_library(peer_reader INTERFACE)
  target_compile_definitions(peer_reader INTERFACE NORVLUMO_HAS_PEER_READER)
  target_link_libraries(peer_reader INTERFACE peer_geometry ${NORVLUMO_PEER_TKSTEP} ${NORVLUMO_PEER_TKXSBase})
endif()
