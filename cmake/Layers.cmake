# How folders of sources become libraries and test programs.
include(GoogleTest)

# vellix_sources(VARIABLE): the sources of the current folder and of those below it.
#
# Most of a source's compile time goes into the headers that it shares with its neighbours, so a few sources
# of one folder are compiled as one unit. Their file-local names must therefore differ. The preset `debug`
# compiles file by file, and so shows a missing include.
function(vellix_sources variable)
  set(sources_in_unit 4)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  foreach(source ${sources})
    get_filename_component(folder ${source} DIRECTORY)
    get_filename_component(folder ${folder} NAME)
    # The rules change often, and everybody who includes them is compiled anew then: no unit holds others, too.
    file(STRINGS ${source} rules REGEX "^#include \"game/hole/board/GameBoard.h\"")
    set(group ${folder})
    if(rules)
      set(group ${folder}_rules)
    endif()
    list(APPEND in_${group} ${source})
    list(LENGTH in_${group} count)
    math(EXPR unit "(${count} - 1) / ${sources_in_unit}")
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group}_${unit})
  endforeach()
  set(${variable} ${sources} PARENT_SCOPE)
endfunction()

function(vellix_compile_in_units target)
  set_target_properties(${target} PROPERTIES UNITY_BUILD ${VELLIX_UNITS} UNITY_BUILD_MODE GROUP)
endfunction()

# vellix_layer(NAME dependencies...): all sources here and below as one static library.
function(vellix_layer name)
  vellix_sources(sources)
  add_library(${name} STATIC ${sources})
  vellix_compile_in_units(${name})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${ARGN})
endfunction()

# vellix_program(NAME dependencies...): all sources here and below as one program.
function(vellix_program name)
  vellix_sources(sources)
  add_executable(${name} ${sources})
  vellix_compile_in_units(${name})
  target_link_libraries(${name} PRIVATE ${ARGN})
endfunction()

set(VELLIX_TEST_ENVIRONMENT "LSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/tests/leaks.txt:print_suppressions=0")

# vellix_tests(NAME dependencies...): all sources here and below as one test program. Each test runs in a
# process of its own (tests/main.cpp), so none has to undo what another left in static state.
function(vellix_tests name)
  vellix_program(${name} ${ARGN} test_main)
  target_sources(${name} PRIVATE $<TARGET_OBJECTS:test_main>)
  target_compile_options(${name} PRIVATE -O0)
  gtest_discover_tests(${name} TEST_PREFIX ${name}. DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
                       PROPERTIES ENVIRONMENT ${VELLIX_TEST_ENVIRONMENT} TIMEOUT 600)
endfunction()

# vellix_subfolders(): every folder here that has a CMakeLists.txt.
function(vellix_subfolders)
  file(GLOB entries CONFIGURE_DEPENDS */CMakeLists.txt)
  foreach(entry ${entries})
    get_filename_component(folder ${entry} DIRECTORY)
    add_subdirectory(${folder})
  endforeach()
endfunction()
