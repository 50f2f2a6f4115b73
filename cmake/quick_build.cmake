# What keeps the build quick: precompiled headers, and source files compiled together.

set(UNOPTIMISED_FLOORS "" CACHE STRING "Floors that are compiled quickly rather than run quickly")

file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/precompiled.cpp CONTENT "")

# Floors that need the same headers and are compiled alike share them.
function(use_precompiled_header target floor)
  set(name precompiled)
  set(headers src/precompiled.h)
  if(floor MATCHES "^(rules|game|app)$")
    string(APPEND name _game)
    list(APPEND headers src/rules/precompiled.h)
  endif()
  if(floor IN_LIST UNOPTIMISED_FLOORS)
    string(APPEND name _unoptimised)
    set(options -O0)
  endif()
  if(NOT TARGET ${name})
    add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/precompiled.cpp)
    target_link_libraries(${name} PUBLIC common)
    target_compile_options(${name} PRIVATE ${options})
    target_precompile_headers(${name} PRIVATE ${headers})
  endif()
  target_compile_options(${target} PRIVATE ${options})
  target_precompile_headers(${target} REUSE_FROM ${name})
endfunction()

# Reading the headers and making their templates is most of a file's cost, and neighbours share both. A batch never leaves its
# folder, so a new file disturbs no other room. Files named "…_alone.cpp" stay by themselves: they hold a large library's header.
set(BATCH_SIZE 12 CACHE STRING "How many source files are compiled together; 1 shows an include that is missing")

function(compile_in_batches target)
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
  get_target_property(sources ${target} SOURCES)
  list(FILTER sources EXCLUDE REGEX "_alone\\.cpp$")
  foreach(source ${sources})
    get_filename_component(folder ${source} DIRECTORY)
    file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${folder})
    string(MAKE_C_IDENTIFIER ${folder} room)
    math(EXPR batch "(${count_${room}} + 0) / ${BATCH_SIZE}")
    math(EXPR count_${room} "${count_${room}} + 1")
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${room}_${batch})
  endforeach()
endfunction()
