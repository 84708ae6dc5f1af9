# The functions that turn folders into targets. Sources are found by their place, so a new file needs no entry.

# These sources stay out of their folder's batch: the first ones wrap a library that is slow to compile, and the game
# server links the others without their neighbours.
set(UNBATCHED "^platform/network/web_|^platform/benchmarks/|/(physics_layers|config_text|rpc_frames)\\.cpp$")

# Code that runs on a tap or a server's reply, and tests, gain nothing from the optimiser, which takes two fifths of
# their compile time. Their start-up functions still lie apart from the rest, which a race server never runs.
set(LIGHTLY_OPTIMISED "^(meta|analytics|ui\\.(screens|tutorial))\\.|\\.(tests|examples)$")

# Most folders have a hundred lines of tests, which take less time to compile than the headers that they include. So
# the tests of a subsystem share a batch, and those of the smaller layers one for each layer. The gallery's examples are
# shorter still.
set(TESTED_TOGETHER "(analytics|foundation|graphics|rendering|server|services)|ui/screens/[a-z_]+|[a-z_]+/[a-z_]+")

# These compile jobs would need 1.5 GB and more. They collect their garbage earlier, so that a machine with 4 GB has room for
# two jobs.
set(HEAVY "^(gameserver\\.(calls\\.)?tests|app\\.tests|ui\\.examples)$")
set(HEAVY_OPTIONS --param=ggc-min-heapsize=524288 --param=ggc-min-expand=30)

# Turns a list of sources, relative to the project, into one generated file for each folder. The batches include by
# relative path and don't depend on other folders, so that all work trees share them in the compiler cache.
function(batch_by_folder sources_variable)
  set(result "")
  set(batches "")
  foreach(source ${${sources_variable}})
    if(source MATCHES "${UNBATCHED}")
      list(APPEND result ${source})
      continue()
    endif()
    get_filename_component(folder ${source} DIRECTORY)
    string(REGEX REPLACE "^(${TESTED_TOGETHER})/(.*/)?tests$" "\\1/tests" folder ${folder})
    string(REGEX REPLACE "^ui/.*/examples$" "ui/examples" folder ${folder})
    string(REPLACE / . batch ${folder})
    list(APPEND batches ${batch})
    string(APPEND text_${batch} "#include \"${source}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES batches)
  foreach(batch ${batches})
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/batches/${batch}.cpp CONTENT "${text_${batch}}" @ONLY)
    list(APPEND result ${CMAKE_BINARY_DIR}/batches/${batch}.cpp)
    if(batch MATCHES "${LIGHTLY_OPTIMISED}" AND CMAKE_BUILD_TYPE STREQUAL Release)
      set_source_files_properties(${CMAKE_BINARY_DIR}/batches/${batch}.cpp PROPERTIES COMPILE_OPTIONS "-Og;-freorder-functions")
    endif()
    if(batch MATCHES "${HEAVY}")
      set_property(SOURCE ${CMAKE_BINARY_DIR}/batches/${batch}.cpp APPEND PROPERTY COMPILE_OPTIONS ${HEAVY_OPTIONS})
    endif()
  endforeach()
  set(${sources_variable} ${result} PARENT_SCOPE)
endfunction()

# Finds the sources below a top-level folder. `kind` is tests, benchmarks, examples or code; code leaves out the others
# and the main files of programs.
function(find_sources folder kind result)
  file(GLOB_RECURSE found RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(kind STREQUAL code)
    list(FILTER found EXCLUDE REGEX "/(tests|benchmarks|examples|tools)/|/main\\.cpp$")
  else()
    list(FILTER found INCLUDE REGEX "/${kind}/")
  endif()
  batch_by_folder(found)
  set(${result} ${found} PARENT_SCOPE)
endfunction()

function(use_prelude target)
  if(target STREQUAL prelude)
    target_precompile_headers(prelude PRIVATE <platform/prelude.h>)
  else()
    target_precompile_headers(${target} REUSE_FROM prelude)
  endif()
endfunction()

# The precompiled header has a target of its own, so that no layer waits for another one to be compiled.
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/batches/prelude.cpp CONTENT "")
add_library(prelude OBJECT ${CMAKE_BINARY_DIR}/batches/prelude.cpp)
use_prelude(prelude)

# layer(target folder USES ...): the code below the folder as an object library. Objects, not archives, because types
# register themselves at start-up and the linker must not drop them.
function(layer target folder)
  cmake_parse_arguments(ARG "" "" USES ${ARGN})
  find_sources(${folder} code sources)
  list(APPEND sources ${GENERATED_${folder}})
  if(NOT sources)
    add_library(${target} INTERFACE)
    return()
  endif()
  add_library(${target} OBJECT ${sources})
  target_link_libraries(${target} PUBLIC ${ARG_USES})
  use_prelude(${target})
endfunction()

# program(name SOURCES ... USES ...)
function(program name)
  cmake_parse_arguments(ARG "" "" "SOURCES;USES" ${ARGN})
  add_executable(${name} ${ARG_SOURCES})
  target_link_libraries(${name} PRIVATE ${ARG_USES})
  use_prelude(${name})
endfunction()

# tests(folder USES ...): every tests/ below the folder becomes the program <folder>_tests, and every benchmarks/ the
# program <folder>_benchmarks, which is built on request. The tests run in several shards, to use all cores, the last
# folder's first: those of the upper layers take longest.
set(TEST_SHARDS 8)
set(TEST_TIMEOUT 1800)  # seconds, for two runs in one process on a busy machine
if(SANITIZE)
  set(TEST_TIMEOUT 3600)
  # Once in some hundred programs the compiler's search for leaks crashes itself, after all tests have passed.
  set(CRASHED_SEARCH SKIP_REGULAR_EXPRESSION
      "PASSED  . [0-9]+ tests?[.][\r\n]+(.  SKIPPED . [0-9]+ tests?[.][\r\n]+)?Tracer caught signal")
endif()
function(tests folder)
  cmake_parse_arguments(ARG "" "" USES ${ARGN})
  find_sources(${folder} tests sources)
  if(sources)
    program(${folder}_tests SOURCES ${sources} USES ${ARG_USES} testing GTest::gtest_main)
    get_directory_property(lower TESTS)
    list(LENGTH lower cost)
    foreach(shard RANGE 1 ${TEST_SHARDS})
      math(EXPR index "${shard} - 1")
      add_test(NAME ${folder}.${shard} COMMAND ${folder}_tests --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
      set_tests_properties(${folder}.${shard} PROPERTIES TIMEOUT ${TEST_TIMEOUT} COST ${cost} ${CRASHED_SEARCH}
                           ENVIRONMENT "GTEST_TOTAL_SHARDS=${TEST_SHARDS};GTEST_SHARD_INDEX=${index}")
    endforeach()
  endif()
  find_sources(${folder} benchmarks sources)
  if(sources)
    program(${folder}_benchmarks SOURCES ${sources} USES ${ARG_USES} testing benchmark::benchmark_main)
    set_target_properties(${folder}_benchmarks PROPERTIES EXCLUDE_FROM_ALL ON)
  endif()
endfunction()
