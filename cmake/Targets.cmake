# Helper functions that define the project's targets.

add_library(warnings INTERFACE)
target_compile_options(warnings INTERFACE -Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual
                       -Wno-restrict  # GCC 12 sees it in plain additions of strings
                       -Wno-dangling-reference  # GCC 14 sees it wherever a temporary key finds a lasting object
                       -Wno-psabi)  # notes for users of old ARM compilers

# find_sources(VARIABLE folder...): all .cpp files under the folders.
function(find_sources variable)
  set(sources)
  foreach(folder ${ARGN})
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${folder}/*.cpp)
    list(APPEND sources ${found})
  endforeach()
  set(${variable} ${sources} PARENT_SCOPE)
endfunction()

# layer(NAME FOLDERS folder... USES library...): the library of one layer, from all sources under its folders.
function(layer name)
  cmake_parse_arguments(A "" "" "FOLDERS;USES" ${ARGN})
  find_sources(sources ${A_FOLDERS})
  if(NOT sources)
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(${name} INTERFACE ${A_USES})
    return()
  endif()
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${A_USES} PRIVATE warnings)
  set_target_properties(${name} PROPERTIES UNITY_BUILD_CODE_AFTER_INCLUDE
    "#ifdef _GLIBCXX_MATH_H\n#error <math.h> is included: see src/CMakeLists.txt\n#endif")
endfunction()

# tests(NAME FOLDERS folder... USES library...): one program for a layer's tests. Every test runs in a process of its
# own.
function(tests name)
  cmake_parse_arguments(A "" "" "FOLDERS;USES" ${ARGN})
  find_sources(sources ${A_FOLDERS})
  if(NOT sources)
    return()
  endif()
  add_executable(${name} ${CMAKE_SOURCE_DIR}/tests/main.cpp ${sources})
  target_link_libraries(${name} PRIVATE ${A_USES} build_paths warnings GTest::gtest GTest::gmock)
  gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST PROPERTIES TIMEOUT 300)
endfunction()

# tool(NAME USES library...): a program of the content compiler, all sources in the current folder.
function(tool name)
  cmake_parse_arguments(A "" "" "USES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  add_executable(${name} ${sources})
  target_include_directories(${name} PRIVATE ${CMAKE_CURRENT_SOURCE_DIR})
  target_link_libraries(${name} PRIVATE tool_files ${A_USES} warnings)
endfunction()

# content(NAME SOURCES glob... COMMAND tool arguments... [DEPENDS target...]): one part of the data folder. The command runs
# again when a source or the tool itself has changed, and when a source has been added, renamed or deleted.
#
# With TAVRIN_CONTENT_PRESET, the data folder is a link to that preset's, and only that preset ever writes to it.
if(TAVRIN_CONTENT_PRESET)
  if(NOT IS_SYMLINK ${TAVRIN_DATA})
    file(REMOVE_RECURSE ${TAVRIN_DATA})
    file(CREATE_LINK ../${TAVRIN_CONTENT_PRESET}/data ${TAVRIN_DATA} SYMBOLIC)
  endif()
  add_custom_target(content ALL COMMAND bash -c "source cmake/prepare.sh && build ${TAVRIN_CONTENT_PRESET} content"
                    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} USES_TERMINAL VERBATIM)
else()
  add_custom_target(content ALL)
endif()
function(content name)
  if(TAVRIN_CONTENT_PRESET)
    return()
  endif()
  cmake_parse_arguments(A "" "" "SOURCES;COMMAND;DEPENDS" ${ARGN})
  set(sources)
  if(A_SOURCES)  # a tool may carry its sources in itself
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${A_SOURCES})
  endif()
  list(GET A_COMMAND 0 tool)
  if(TARGET ${tool})
    list(APPEND A_DEPENDS ${tool})
  endif()
  # Written only when it changes. A deleted source alone would not make any file newer than the stamp.
  set(source_list ${CMAKE_BINARY_DIR}/content/${name}.sources)
  string(REPLACE ";" "\n" lines "${sources}")
  file(CONFIGURE OUTPUT ${source_list} CONTENT "${lines}\n" @ONLY)
  set(stamp ${CMAKE_BINARY_DIR}/content/${name}.stamp)
  add_custom_command(
    OUTPUT ${stamp}
    COMMAND ${CMAKE_COMMAND} -E make_directory ${CMAKE_BINARY_DIR}/content ${TAVRIN_DATA}
    COMMAND ${A_COMMAND}
    COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
    DEPENDS ${sources} ${source_list} ${A_DEPENDS}
    COMMENT "Content: ${name}"
    JOB_POOL heavy
    VERBATIM)
  add_custom_target(content_${name} DEPENDS ${stamp})
  add_dependencies(content content_${name})
endfunction()
