# schema/*.thrift -> generated/schema/types/*.{h,cpp}: the Thrift compiler reads the interface files and writes what it
# understood as XML, schema/tools/generate.cpp makes the records of that.
find_program(THRIFT_COMPILER thrift REQUIRED)
find_package(pugixml REQUIRED)

add_executable(schema_generator schema/tools/generate.cpp)
target_link_libraries(schema_generator PRIVATE pugixml::pugixml)

file(GLOB SCHEMA_FILES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/schema/*.thrift)
set(xml ${CMAKE_BINARY_DIR}/generated/schema/xml)
set(types ${CMAKE_BINARY_DIR}/generated/schema/types)
set(sources ${types}/enumerations.cpp ${types}/all.cpp)
set(headers ${types}/enumerations.h ${types}/calls.h ${types}/all.h)
set(read_files "")
foreach(file ${SCHEMA_FILES})
  get_filename_component(group ${file} NAME_WE)
  list(APPEND sources ${types}/${group}.cpp)
  list(APPEND headers ${types}/${group}.h)
  list(APPEND read_files COMMAND ${THRIFT_COMPILER} --gen xml:no_namespaces,no_default_ns -out ${xml} ${file})
endforeach()
add_custom_command(OUTPUT ${sources} ${headers}
  COMMAND ${CMAKE_COMMAND} -E rm -rf ${xml}
  COMMAND ${CMAKE_COMMAND} -E make_directory ${xml}
  ${read_files}
  COMMAND schema_generator ${xml} ${types}
  DEPENDS schema_generator ${SCHEMA_FILES}
  COMMENT "Making the schema's records" VERBATIM)
set(GENERATED_schema ${sources} ${headers})
