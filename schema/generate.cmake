# schema/{records,calls}/*.thrift -> generated/schema/{enumerations,types}/*: the Thrift compiler reads the interface files and writes what it
# understood as XML, schema/tools/generate.cpp makes the records of that.
find_program(THRIFT_COMPILER thrift REQUIRED)
find_package(pugixml REQUIRED)

add_executable(schema_generator schema/tools/generate.cpp)
target_link_libraries(schema_generator PRIVATE pugixml::pugixml)

file(GLOB SCHEMA_FILES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/schema/records/*.thrift
     ${CMAKE_SOURCE_DIR}/schema/calls/*.thrift)
set(SCHEMA_FOLDERS -I ${CMAKE_SOURCE_DIR}/schema/records -I ${CMAKE_SOURCE_DIR}/schema/calls)
set(xml ${CMAKE_BINARY_DIR}/generated/schema/xml)
set(enumerations ${CMAKE_BINARY_DIR}/generated/schema/enumerations)
set(types ${CMAKE_BINARY_DIR}/generated/schema/types)
set(sources ${enumerations}/all.cpp ${types}/all.cpp)
set(headers ${types}/calls.h ${types}/all.h)
set(read_files "")
foreach(file ${SCHEMA_FILES})
  get_filename_component(group ${file} NAME_WE)
  list(APPEND sources ${types}/${group}.cpp)
  list(APPEND headers ${enumerations}/${group}.h ${types}/${group}.h)
  list(APPEND read_files COMMAND ${THRIFT_COMPILER} ${SCHEMA_FOLDERS} --gen xml:no_namespaces,no_default_ns
       -out ${xml} ${file})
endforeach()
add_custom_command(OUTPUT ${sources} ${headers}
  COMMAND ${CMAKE_COMMAND} -E rm -rf ${xml}
  COMMAND ${CMAKE_COMMAND} -E make_directory ${xml}
  ${read_files}
  COMMAND schema_generator ${xml} ${CMAKE_BINARY_DIR}/generated/schema
  DEPENDS schema_generator ${SCHEMA_FILES}
  COMMENT "Making the schema's records" VERBATIM)
set(GENERATED_schema ${sources} ${headers})
cmake_language(DEFER CALL set_target_properties schema PROPERTIES UNITY_BUILD ON UNITY_BUILD_BATCH_SIZE 6)
# The configuration holds nearly every record, which is enough for a compile job.
set_source_files_properties(${types}/prefabs.cpp PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON
                            COMPILE_OPTIONS "${HEAVY_OPTIONS}")
# A target of their own lets the records be made at once; otherwise they would wait until the layer below is compiled.
add_custom_target(schema_types DEPENDS ${GENERATED_schema})

# The library's binary protocol takes any byte of the input for a wire type; skipping refuses the unknown ones.
if(SANITIZE)
  set_source_files_properties(schema/records.cpp PROPERTIES COMPILE_OPTIONS -fno-sanitize=enum
                              SKIP_PRECOMPILE_HEADERS ON)
endif()

# The same records as the stock compiler makes them, in namespace peer: the tests hold ours against a few of them, the
# benchmark against the whole configuration. Two of its members are words of C++ that the compiler lets through.
set(peer ${CMAKE_BINARY_DIR}/generated/schema/peer)
set(peer_sources "")
set(peer_commands "")
foreach(file ${SCHEMA_FILES})
  get_filename_component(group ${file} NAME_WE)
  list(APPEND peer_sources ${peer}/${group}_types.cpp)
  list(APPEND peer_commands
    COMMAND sed -e "s/^namespace .*/namespace cpp peer/" -e "s/ friend = / friend_ = /" -e "s/ template,/ template_,/"
            ${file} > ${peer}/${group}.thrift)
endforeach()
foreach(source ${peer_sources})
  string(REPLACE _types.cpp .thrift file ${source})
  list(APPEND peer_commands COMMAND ${THRIFT_COMPILER} --gen cpp:no_skeleton,moveable_types -out ${peer} ${file})
endforeach()
file(MAKE_DIRECTORY ${peer})
add_custom_command(OUTPUT ${peer_sources} ${peer_commands} DEPENDS ${SCHEMA_FILES}
  COMMENT "Making the stock compiler's records" VERBATIM)

function(add_schema_peer name)
  add_library(${name} STATIC EXCLUDE_FROM_ALL ${ARGN})
  target_compile_options(${name} PRIVATE -w)
  set_target_properties(${name} PROPERTIES UNITY_BUILD ON)
  target_include_directories(${name} SYSTEM INTERFACE ${CMAKE_BINARY_DIR}/generated/schema)
  target_link_libraries(${name} PUBLIC PkgConfig::THRIFT)
endfunction()
set(tested common cars collections achievements economy events global_events lootboxes mail packets progress seasons
    settings tasks)
list(TRANSFORM tested PREPEND ${peer}/)
list(TRANSFORM tested APPEND _types.cpp)
add_schema_peer(schema_peer ${tested})
target_compile_options(schema_peer PRIVATE -O0)  # much to compile, little to run
set(configuration ${peer_sources})
list(FILTER configuration EXCLUDE REGEX "_calls|/(account|cheats|packets|rpc|sync)_types")
add_schema_peer(schema_peer_whole ${configuration})
cmake_language(DEFER CALL target_link_libraries schema_tests PRIVATE schema_peer)
cmake_language(DEFER CALL target_link_libraries schema_benchmarks PRIVATE schema_peer_whole)
