# Flags that all of our own code is built with.
add_compile_options(-Wall -Wextra)
# Other compilers know other warnings: only CI, where the compiler is known, stops at one.
if("$ENV{CI}")
  set(CMAKE_COMPILE_WARNING_AS_ERROR ON)
endif()
# Records are built by naming the fields that differ from their defaults.
add_compile_options(-Wno-missing-field-initializers)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  # Sources that are compiled as one unit look like headers to this warning.
  add_compile_options(-Wno-subobject-linkage)
  # gcc 12 reports these in the standard library's own inlined code.
  add_compile_options(-Wno-error=maybe-uninitialized -Wno-error=stringop-overflow -Wno-error=array-bounds)
else()
  add_compile_options(-Wshadow)  # in one unit, it would report names of neighbouring sources
endif()

# Line numbers are enough for a backtrace; all else would be most of the build's time and size.
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1 -DNDEBUG")
# Light optimisation: the software rasteriser and the art converter are unusable without.
set(CMAKE_CXX_FLAGS_DEBUG "-O1 -g1")
add_compile_options(-fmacro-prefix-map=${CMAKE_SOURCE_DIR}/=)
add_link_options(-fuse-ld=lld)

if(VELLIX_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # Several build folders share one cache: paths below the project count as relative.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()
