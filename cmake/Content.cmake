# Builds the package that the game reads at run time, ${CMAKE_BINARY_DIR}/package. Each file is made again only
# when what it is made of changes.
#
#   textures/   sheets (.png, .xml) and single pictures, drawn from art/sheets, art/pictures, art/scenery and
#               art/maps
#   zirEva/     first picture of the start
#   symbols/    art/symbols as it is
#   data/       data/ as it is, and the layouts made from the figures in data/layouts
#   sounds/     see Sounds.cmake
#   videos/     the intro film, shot from art/film
#
# Beside it, ${CMAKE_BINARY_DIR}/packs/COURSE holds the pictures and the tune of each course that is downloaded.
set(package ${CMAKE_BINARY_DIR}/package)
set(art ${CMAKE_SOURCE_DIR}/art)
set(content_files)

# content_sources(VARIABLE FOLDER PATTERN): the files of a folder, and a list of them, so that a file that is
# taken away counts as a change, too.
function(content_sources variable folder pattern)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${folder}/${pattern})
  file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR} ${folder})
  set(list ${CMAKE_BINARY_DIR}/content/${name}.txt)
  file(GENERATE OUTPUT ${list} CONTENT "${files}")
  set(${variable} ${files} ${list} PARENT_SCOPE)
endfunction()

# content_sheet(SOURCE FILE WIDTH HEIGHT PIXELS_PER_UNIT): a folder of pictures, or the named groups of one
# file, as one sheet.
function(content_sheet source file width height pixels_per_unit)
  if(IS_DIRECTORY ${art}/${source})
    content_sources(files ${art}/${source} *.svg)
  else()
    set(files ${art}/${source})
  endif()
  set(out ${package}/textures/${file})
  get_filename_component(folder ${out} DIRECTORY)
  add_custom_command(
    OUTPUT ${out}.png ${out}.xml
    COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}
    COMMAND pack sheet ${art}/${source} ${out} ${width} ${height} ${pixels_per_unit}
    DEPENDS pack ${files}
    COMMENT "Packing ${file}"
    VERBATIM)
  set(content_files ${content_files} ${out}.png PARENT_SCOPE)
endfunction()

# content_picture(SOURCE FILE PIXELS_PER_UNIT)
function(content_picture source file pixels_per_unit)
  set(out ${package}/${file})
  get_filename_component(folder ${out} DIRECTORY)
  add_custom_command(
    OUTPUT ${out}
    COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}
    COMMAND pack picture ${art}/${source} ${out} ${pixels_per_unit}
    DEPENDS pack ${art}/${source}
    COMMENT "Drawing ${file}"
    VERBATIM)
  set(content_files ${content_files} ${out} PARENT_SCOPE)
endfunction()

# content_scenery(FOLDER COURSE): a course's background and the pieces before it.
function(content_scenery folder course)
  content_picture(${folder}/${course}/background.svg textures/${course}/background.png 2)
  content_sheet(${folder}/${course}/foreground.svg ${course}/foreground 3584 704 2)
  set(content_files ${content_files} PARENT_SCOPE)
endfunction()

# content_pack(COURSE SCORE): scenery and tune of a course in art/packs, which stay out of the package.
function(content_pack course score)
  set(package ${CMAKE_BINARY_DIR}/packs/${course})
  content_scenery(packs ${course})
  set(content_files ${content_files} PARENT_SCOPE)
  set(pack_of_${score}.txt ${package} PARENT_SCOPE)
endfunction()

# content_small_map(COURSE): the whole map, small and block-compressed, for the time of a scroll.
function(content_small_map course)
  file(GLOB layers CONFIGURE_DEPENDS ${art}/maps/${course}/layers/*.svg)
  set(map ${art}/maps/${course}/map.svg)
  set(folder ${package}/textures/${course})
  add_custom_command(
    OUTPUT ${folder}/map_lowres.atf
    COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}
    COMMAND pack blocks ${map} ${folder}/map_lowres.atf 512
    DEPENDS pack ${map} ${layers}
    COMMENT "Compressing the map of ${course}"
    VERBATIM)
  set(content_files ${content_files} ${folder}/map_lowres.atf PARENT_SCOPE)
endfunction()

# content_folder(SOURCE NAME): copied whole.
function(content_folder source name)
  content_sources(files ${source} *)
  set(stamp ${CMAKE_BINARY_DIR}/content/${name}.stamp)
  add_custom_command(
    OUTPUT ${stamp}
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${package}/${name}
    COMMAND ${CMAKE_COMMAND} -E copy_directory ${source} ${package}/${name}
    COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
    DEPENDS ${files}
    COMMENT "Copying ${name}"
    VERBATIM)
  set(content_files ${content_files} ${stamp} PARENT_SCOPE)
endfunction()

# The game knows the sizes of its sheets. Playing cards fit theirs only because their own rim is clear.
#             pictures          file        width height px per unit
content_sheet(sheets/Cards      PCCards     2048  2048   2)
content_sheet(sheets/Cardbacks  cardbacks   512   1024   2)
content_sheet(sheets/MiscGame   MiscInGame  2048  978    2)
content_sheet(sheets/Megas      Megas       1959  325    1)
content_sheet(sheets/Map        Map         820   2032   2)
content_sheet(sheets/CampaignSign campaignSign 1024 2048 2)
content_sheet(sheets/Powerups   Powerups    1999  940    2)
content_sheet(sheets/SpinWheel1 SpinWheel1  1408  1920   2)
content_sheet(sheets/SpinWheel2 SpinWheel2  2048  2048   2)
content_sheet(sheets/SpinChars  SpinChars   2048  1280   1.5)
content_sheet(sheets/SpinZephrine      SpinZephrine     1920 1536 1.25)
content_sheet(sheets/SpinZephrine/gale SpinZephrineGale 1664 1440 1.25)

file(GLOB courses CONFIGURE_DEPENDS RELATIVE ${art}/scenery ${art}/scenery/*/background.svg)
foreach(background ${courses})
  get_filename_component(course ${background} DIRECTORY)
  content_scenery(scenery ${course})
endforeach()
content_pack(iceberg_bay IcebergBay)
content_pack(sakura_garden SakuraGarden)

file(GLOB maps CONFIGURE_DEPENDS RELATIVE ${art}/maps ${art}/maps/*/map.svg)
foreach(map ${maps})
  get_filename_component(course ${map} DIRECTORY)
  content_sheet(maps/${course} ${course}/map 1920 1688 2)
  content_small_map(${course})
endforeach()
file(GLOB postcards CONFIGURE_DEPENDS RELATIVE ${art}/maps ${art}/maps/*/postcards/*.svg)
foreach(postcard ${postcards})
  string(REGEX REPLACE "\\.svg$" ".png" file ${postcard})
  content_picture(maps/${postcard} textures/${file} 1.5)
endforeach()

content_picture(scenery/sky.svg textures/sky.png 1)
content_picture(scenery/underground.svg textures/underground.png 1.5)
content_picture(scenery/transition.svg textures/transition.png 1)
file(GLOB_RECURSE pictures CONFIGURE_DEPENDS RELATIVE ${art}/pictures ${art}/pictures/*.svg)
foreach(picture ${pictures})
  string(REGEX REPLACE "\\.svg$" ".png" file ${picture})
  if(NOT file MATCHES "/")
    set(file textures/${file})
  endif()
  content_picture(pictures/${picture} ${file} 1)
endforeach()

content_folder(${art}/symbols symbols)
content_folder(${CMAKE_SOURCE_DIR}/data data)

# The copy above clears the folder, so the layouts always follow it.
set(layout_stamp ${CMAKE_BINARY_DIR}/content/layouts.stamp)
add_custom_command(
  OUTPUT ${layout_stamp}
  COMMAND layouts make ${CMAKE_SOURCE_DIR}/data/layouts ${package}/textures ${package}/data/layouts
  COMMAND ${CMAKE_COMMAND} -E touch ${layout_stamp}
  DEPENDS layouts ${CMAKE_BINARY_DIR}/content/data.stamp ${package}/textures/PCCards.png
  COMMENT "Laying out tableaus"
  VERBATIM)
list(APPEND content_files ${layout_stamp})

include(Sounds)

content_sources(film_sources ${art}/film *)
file(GLOB film_cards ${art}/sheets/Cards/card0*.svg)
add_custom_command(
  OUTPUT ${package}/videos/intro.mp4
  COMMAND ${CMAKE_COMMAND} -E make_directory ${package}/videos
  COMMAND film ${art}/film/screenplay.json ${package}/sounds ${package}/videos/intro.mp4
  DEPENDS film sounds ${film_sources} ${film_cards} ${sound_stamps}
  COMMENT "Shooting the film"
  VERBATIM)
list(APPEND content_files ${package}/videos/intro.mp4)

add_custom_target(content ALL DEPENDS ${content_files})
add_dependencies(content sounds)
if(TARGET vellix)
  add_dependencies(vellix content)
endif()
