# Installs the built library under SCRATCH and builds and runs the project HOST with what was installed alone.
function(run)
  execute_process(COMMAND ${ARGN} COMMAND_ERROR_IS_FATAL ANY)
endfunction()

file(REMOVE_RECURSE ${SCRATCH}/prefix ${SCRATCH}/host)
# An earlier version lies there, whose files serve no longer.
foreach(file config-release config-version configVersion)
  file(WRITE ${SCRATCH}/prefix/${PACKAGE}/norvlumo-${file}.cmake "message(FATAL_ERROR [[An old file is read]])")
endforeach()
run(${CMAKE_COMMAND} --install ${BUILD} --prefix ${SCRATCH}/prefix)
run(${CMAKE_COMMAND} -G ${GENERATOR} -S ${HOST} -B ${SCRATCH}/host
  -D CMAKE_PREFIX_PATH=${SCRATCH}/prefix -D CMAKE_CXX_COMPILER=${COMPILER} -D CMAKE_CXX_FLAGS=${FLAGS})
run(${CMAKE_COMMAND} --build ${SCRATCH}/host)
run(${SCRATCH}/host/host ${SCRATCH}/host)
