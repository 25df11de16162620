# What every target of the project shares, and the functions that declare one.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_CXX_SCAN_FOR_MODULES OFF)
# For programs too, which would get -fPIE otherwise and could not share the precompiled headers.
add_compile_options(-fPIC)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

find_program(CCACHE ccache)
if(CCACHE)
  # Without this sloppiness ccache refuses every file that uses a precompiled header.
  set(ccache_settings CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_DEPEND=1 CCACHE_INODECACHE=1)
  if(CMAKE_CXX_COMPILER_ID MATCHES Clang)
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
  else()
    # Lets build folders and checkouts share objects. Not for clang, whose precompiled headers hold absolute paths.
    list(APPEND ccache_settings CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1)
    add_compile_options(-fpch-preprocess)
  endif()
  set(CMAKE_CXX_COMPILER_LAUNCHER env ${ccache_settings} ${CCACHE})
endif()

option(BRISVALE_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)

add_library(brisvale_flags INTERFACE)
target_include_directories(brisvale_flags INTERFACE ${CMAKE_SOURCE_DIR})
target_compile_options(brisvale_flags INTERFACE -Wall -Wextra -Werror -Wnon-virtual-dtor -Woverloaded-virtual)
if(BRISVALE_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
  target_sources(brisvale_flags INTERFACE
    $<$<STREQUAL:$<TARGET_PROPERTY:TYPE>,EXECUTABLE>:${CMAKE_CURRENT_LIST_DIR}/SanitizerOptions.cpp>)
  if(CMAKE_CXX_COMPILER_ID MATCHES Clang)
    # Lets the fuzz targets see which ways through the libraries their inputs take.
    add_compile_options(-fsanitize=fuzzer-no-link)
  endif()
endif()

# A phone's toolchain brings the linker that fits its programs.
find_program(MOLD mold)
if(MOLD AND NOT CMAKE_CROSSCOMPILING)
  # Without the second option, mold 1.10 now and then writes a program that the system refuses to load.
  add_link_options(-fuse-ld=mold LINKER:-z,separate-loadable-segments)
endif()

# brisvale_precompiled_header(NAME HEADER [LINKS target...]): compiles HEADER, a file of this folder, once. Other targets
# use the result with target_precompile_headers(TARGET REUSE_FROM NAME); they must have the same compiler options.
function(brisvale_precompiled_header name header)
  cmake_parse_arguments(ARG "" "" "LINKS" ${ARGN})
  file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
  add_library(${name} OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${name}.cpp)
  target_link_libraries(${name} PRIVATE brisvale_flags Threads::Threads ${ARG_LINKS})
  # Not by its absolute path, which would keep checkouts from sharing any object that uses it.
  target_precompile_headers(${name} PRIVATE <cmake/${header}>)
endfunction()

brisvale_precompiled_header(standard_headers StandardHeaders.h)

# brisvale_library(NAME [LINKS target...]): a static library of every .cpp file below the current folder, but
# for those below its folder tools/. What it links is public: whoever links NAME has it too.
function(brisvale_library name)
  cmake_parse_arguments(ARG "" "" "LINKS" ${ARGN})
  file(GLOB_RECURSE sources RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CONFIGURE_DEPENDS *.cpp)
  list(FILTER sources EXCLUDE REGEX "^tools/")
  add_library(${name} STATIC ${sources})
  target_link_libraries(${name} PUBLIC brisvale_flags Threads::Threads ${ARG_LINKS})
  target_precompile_headers(${name} REUSE_FROM standard_headers)
endfunction()

# Generates the code of all .proto files without compiling anything.
add_custom_target(generated_sources)

# brisvale_proto_library(NAME FILE): a static library of the code generated from the .proto file FILE, a path from
# the repository root. Its header is included by the same path with the ending .pb.h.
function(brisvale_proto_library name proto)
  find_package(Protobuf REQUIRED)
  set(folder ${CMAKE_BINARY_DIR}/generated)
  string(REGEX REPLACE "\\.proto$" ".pb" generated ${folder}/${proto})
  file(MAKE_DIRECTORY ${folder})
  add_custom_command(
    OUTPUT ${generated}.cc ${generated}.h
    COMMAND protobuf::protoc --proto_path=${CMAKE_SOURCE_DIR} --cpp_out=${folder} ${proto}
    DEPENDS ${CMAKE_SOURCE_DIR}/${proto}
    VERBATIM)
  add_custom_target(${name}_sources DEPENDS ${generated}.cc ${generated}.h)
  add_dependencies(generated_sources ${name}_sources)
  add_library(${name} STATIC ${generated}.cc)
  target_compile_options(${name} PRIVATE -w)
  target_include_directories(${name} SYSTEM PUBLIC ${folder})
  target_link_libraries(${name} PUBLIC protobuf::libprotobuf-lite)
endfunction()

set(BRISVALE_TEST_FILES "" CACHE STRING
  "A regular expression of test sources. Test programs that have any of them are built without their others.")

# brisvale_tests(FOLDER LINKS target... [ENVIRONMENT NAME=VALUE]): one test program of every .cpp file below tests/FOLDER.
# CTest runs each of its tests in a process of its own, as FOLDER.Suite.Name.
function(brisvale_tests folder)
  cmake_parse_arguments(ARG "" "ENVIRONMENT" "LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${folder}/*.cpp)
  set(chosen ${sources})
  list(FILTER chosen INCLUDE REGEX "${BRISVALE_TEST_FILES}")
  if(chosen)
    set(sources ${chosen})
  endif()
  add_executable(${folder}_tests ${sources})
  target_link_libraries(${folder}_tests PRIVATE ${ARG_LINKS} GTest::gmock GTest::gtest_main)
  target_precompile_headers(${folder}_tests REUSE_FROM test_headers)
  set(properties TIMEOUT 120)
  if(ARG_ENVIRONMENT)
    list(APPEND properties ENVIRONMENT ${ARG_ENVIRONMENT})
  endif()
  gtest_discover_tests(${folder}_tests TEST_PREFIX ${folder}. NO_PRETTY_VALUES
    DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} PROPERTIES ${properties})
endfunction()

# brisvale_java(NAME FOLDER [CLASSPATH folder]): compiles the Java classes below FOLDER. The target's property CLASSES is
# the folder that a virtual machine finds them in.
function(brisvale_java name folder)
  cmake_parse_arguments(ARG "" "CLASSPATH" "" ${ARGN})
  find_package(Java REQUIRED COMPONENTS Development)
  set(classes ${CMAKE_CURRENT_BINARY_DIR}/${name})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.java)
  add_custom_command(
    OUTPUT ${classes}.stamp
    COMMAND ${Java_JAVAC_EXECUTABLE} -Xlint:all -Werror -classpath "${ARG_CLASSPATH}" -d ${classes} ${sources}
    COMMAND ${CMAKE_COMMAND} -E touch ${classes}.stamp
    DEPENDS ${sources}
    VERBATIM)
  add_custom_target(${name} DEPENDS ${classes}.stamp)
  set_target_properties(${name} PROPERTIES CLASSES ${classes})
endfunction()
