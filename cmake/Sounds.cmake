# Renders the game's sounds into the package. What one file of sounds/ describes is made again when
# that file changes; a new instrument or a new synth makes everything again, which takes seconds.
set(sound_folder ${CMAKE_SOURCE_DIR}/sounds)
set(instruments ${sound_folder}/recipes/instruments.json)
file(GLOB sound_sources CONFIGURE_DEPENDS ${sound_folder}/recipes/*.json ${sound_folder}/scores/*.txt)
list(REMOVE_ITEM sound_sources ${instruments})

set(sound_stamps)
foreach(source ${sound_sources})
  get_filename_component(name ${source} NAME)
  set(stamp ${CMAKE_BINARY_DIR}/sounds/${name}.stamp)
  set(root ${CMAKE_BINARY_DIR}/package)
  if(pack_of_${name})  # see content_pack
    set(root ${pack_of_${name}})
  endif()
  add_custom_command(
    OUTPUT ${stamp}
    COMMAND synth make ${sound_folder} ${root}/sounds ${name}
    COMMAND ${CMAKE_COMMAND} -E make_directory ${CMAKE_BINARY_DIR}/sounds
    COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
    DEPENDS synth ${source} ${instruments}
    COMMENT "Playing ${name}"
    VERBATIM)
  list(APPEND sound_stamps ${stamp})
endforeach()
add_custom_target(sounds ALL DEPENDS ${sound_stamps})
