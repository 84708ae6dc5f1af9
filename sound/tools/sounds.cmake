# content/sounds/source/*.txt -> content/sounds/made/. The maker uses none of the game's code, so this step runs again
# only for a text that has changed.
pkg_check_modules(SNDFILE REQUIRED IMPORTED_TARGET sndfile)
find_program(FLUIDSYNTH fluidsynth REQUIRED)
find_file(SOUND_FONT MuseScore_General_Lite.sf3 PATHS /usr/share/sounds/sf3 REQUIRED)
add_executable(make_sounds sound/tools/make_sounds.cpp)
target_link_libraries(make_sounds PRIVATE PkgConfig::SNDFILE)

file(GLOB SOUND_TEXTS CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/sounds/source/*.txt)
set(made ${CMAKE_SOURCE_DIR}/content/sounds/made)
set(stamps "")
foreach(text ${SOUND_TEXTS})
  get_filename_component(name ${text} NAME_WE)
  add_custom_command(OUTPUT ${made}/${name}.stamp
    COMMAND make_sounds ${text} ${made} ${FLUIDSYNTH} ${SOUND_FONT}
    COMMAND ${CMAKE_COMMAND} -E touch ${made}/${name}.stamp
    DEPENDS make_sounds ${text} COMMENT "Making the sounds of ${name}.txt" VERBATIM)
  list(APPEND stamps ${made}/${name}.stamp)
endforeach()
add_custom_target(sounds ALL DEPENDS ${stamps})
