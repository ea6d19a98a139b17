# Functions that create targets. All except hc_program use every source file of a folder, so a new file needn't be
# listed. The patterns begin with `[^.]` to leave out hidden files, such as Emacs' locks. `#include` paths start at the
# top of the project.

add_library(hc_flags INTERFACE)
target_compile_features(hc_flags INTERFACE cxx_std_20)
target_include_directories(hc_flags INTERFACE ${PROJECT_SOURCE_DIR} ${PROJECT_BINARY_DIR}/generated)
# -ffp-contract=off, and never -ffast-math, since a match must have the same result on every machine.
# -Wno-unused-parameter, since virtual functions with empty bodies name their parameters, too.
target_compile_options(hc_flags INTERFACE -Wall -Wextra -Werror -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual
                                          -Wno-unused-parameter -ffp-contract=off @${PROJECT_BINARY_DIR}/leniency)
if(CMAKE_SIZEOF_VOID_P EQUAL 4 AND CMAKE_SYSTEM_PROCESSOR MATCHES "86")
    # By default, 32-bit Intel code computes with more digits than other machines, so a match would have another result.
    target_compile_options(hc_flags INTERFACE -msse2 -mfpmath=sse)
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    # From version 13 on, g++ warns if a function takes a temporary and returns a reference, even if the reference
    # doesn't refer to the temporary.
    target_compile_options(hc_flags INTERFACE -Wno-dangling-reference)
endif()
# In a player's build, which has no tests, warnings aren't errors, because a newer compiler may have new warnings. The
# compiler reads this flag from a file. If the flag were on the command line, everything would be compiled again when
# the player later adds the tests.
set(leniency -Wno-error)
if(HC_TESTS)
    # After an update, g++ can't use the headers that its old version has precompiled. It warns, and reads them anew.
    set(leniency -Wno-error=invalid-pch)
endif()
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/leniency CONTENT "${leniency}\n")

if(HC_SANITIZE)
    target_compile_options(hc_flags INTERFACE -fsanitize=${HC_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
    target_link_options(hc_flags INTERFACE -fsanitize=${HC_SANITIZE})
    if(HC_SANITIZE MATCHES address)
        # Some kernels, such as Ubuntu's, choose 32 bits of a program's address at random. They may load a
        # position-independent program where this sanitizer has its heap.
        target_link_options(hc_flags INTERFACE -no-pie)
    endif()
endif()

# Most of a build's time would go into reading the standard headers again and again, and into optimising tests. So tests
# aren't optimised, and the headers are precompiled. This is done once for each optimisation level, because a file can
# only use headers that were precompiled with its own flags. With a compiler launcher, such as ccache, there are no
# precompiled headers, no unity builds and no mold. Then the first build takes much longer, and later ones are faster.
if(NOT CMAKE_CXX_COMPILER_LAUNCHER)
    target_compile_options(hc_flags INTERFACE -pthread)
    target_link_options(hc_flags INTERFACE -fuse-ld=mold)
    file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/nothing.cpp CONTENT "")
    function(hc_compile_headers name flags)
        add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/nothing.cpp)
        target_link_libraries(${name} PRIVATE hc_flags)
        target_compile_options(${name} PRIVATE ${flags})
        target_precompile_headers(
            ${name} PRIVATE <algorithm> <array> <charconv> <chrono> <cmath> <coroutine> <deque> <filesystem> <functional>
                            <map> <memory> <mutex> <optional> <ranges> <set> <span> <string> <thread> <unordered_map>
                            <variant> <vector> ${ARGN})
    endfunction()
    hc_compile_headers(hc_headers "")
    hc_compile_headers(hc_light_headers $<$<CONFIG:Release>:-Og>)
    if(HC_TESTS)
        hc_compile_headers(hc_test_headers -O0 <gtest/gtest.h>)
        target_link_libraries(hc_test_headers PRIVATE GTest::gtest)
    endif()
endif()

# Compiles a module's class descriptions as one source file that includes them all, since they use the same headers and
# types. They are thousands of one-line functions, which gain nothing from more than -Og.
function(hc_build_descriptions name)
    get_target_property(descriptions ${name} SOURCES)
    list(FILTER descriptions INCLUDE REGEX "/Describe[A-Za-z]*\\.cpp$")
    if(NOT descriptions)
        return()
    endif()
    list(TRANSFORM descriptions REPLACE ".+" "#include \"\\0\"\n" OUTPUT_VARIABLE includes)
    string(JOIN "" includes ${includes})
    set(unit ${CMAKE_CURRENT_BINARY_DIR}/${name}/Descriptions.cpp)
    file(CONFIGURE OUTPUT ${unit} CONTENT "${includes}" @ONLY)
    target_sources(${name} PRIVATE ${unit})
    set_source_files_properties(${descriptions} PROPERTIES HEADER_FILE_ONLY ON)
    set_source_files_properties(${unit} PROPERTIES COMPILE_OPTIONS $<$<CONFIG:Release>:-Og> SKIP_PRECOMPILE_HEADERS ON)
endfunction()

# Compiles a target as a unity build: five .cpp files of a folder are included in one source file, and so compiled
# together. This takes a third of the time, since the files use the same headers and templates. With more than five
# files, recompiling after a small change would take long. Sanitized builds are seldom recompiled, so they combine ten.
function(hc_build_quickly name)
    if(NOT TARGET hc_headers)
        return()
    endif()
    set(files_at_once 5)
    if(HC_SANITIZE)
        set(files_at_once 10)
    endif()
    set_target_properties(${name} PROPERTIES UNITY_BUILD ON UNITY_BUILD_BATCH_SIZE ${files_at_once})
    if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
        # In a unity build, the .cpp files are included, so g++ warns about them as if they were headers.
        target_compile_options(${name} PRIVATE -Wno-subobject-linkage)
    endif()
    set(tests ${PROJECT_SOURCE_DIR}/tests)
    cmake_path(IS_PREFIX tests ${CMAKE_CURRENT_SOURCE_DIR} is_test)
    if(is_test)
        target_compile_options(${name} PRIVATE -O0)
        target_precompile_headers(${name} REUSE_FROM hc_test_headers)
    else()
        set(headers hc_headers)
        if(CMAKE_CXX_FLAGS_RELEASE STREQUAL -Og)
            set(headers hc_light_headers)
        endif()
        target_precompile_headers(${name} REUSE_FROM ${headers})
        hc_build_descriptions(${name})
    endif()
endfunction()

# hc_library(name [BELOW] [WITH folder...] [DEPS target...]): a static library of this folder's sources. BELOW adds its
# subfolders, and WITH adds other folders.
function(hc_library name)
    cmake_parse_arguments(ARG "BELOW" "" "WITH;DEPS" ${ARGN})
    list(TRANSFORM ARG_WITH APPEND /[^.]*.cpp)
    if(ARG_BELOW)
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS [^.]*.cpp [^.]*.h ${ARG_WITH})
    else()
        file(GLOB sources CONFIGURE_DEPENDS [^.]*.cpp [^.]*.h ${ARG_WITH})
    endif()
    add_library(${name} STATIC ${sources})
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
    target_link_libraries(${name} PUBLIC hc_flags ${ARG_DEPS})
    hc_build_quickly(${name})
endfunction()

# hc_parts(name [DEPS target...]): a static library of this folder, and an object library `name_subfolder` for each
# subfolder. The object libraries may depend on each other. A target that needs only a few of them can link just those.
function(hc_parts name)
    cmake_parse_arguments(ARG "" "" "DEPS" ${ARGN})
    add_library(${name} STATIC)
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
    target_link_libraries(${name} PUBLIC hc_flags ${ARG_DEPS})
    file(GLOB_RECURSE folders CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} [^.]*.cpp)
    list(TRANSFORM folders REPLACE "/[^/]*$" "")
    list(REMOVE_DUPLICATES folders)
    foreach(folder IN LISTS folders)
        string(REPLACE / _ part ${name}_${folder})
        file(GLOB sources CONFIGURE_DEPENDS ${folder}/[^.]*.cpp)
        add_library(${part} OBJECT ${sources})
        target_link_libraries(${part} PUBLIC hc_flags ${ARG_DEPS})
        hc_build_quickly(${part})
        target_sources(${name} PRIVATE $<TARGET_OBJECTS:${part}>)
    endforeach()
endfunction()

# hc_program(name SOURCES file... [DEPS target...]): a program in build/bin.
function(hc_program name)
    cmake_parse_arguments(ARG "" "" "SOURCES;DEPS" ${ARGN})
    add_executable(${name} ${ARG_SOURCES})
    target_link_libraries(${name} PRIVATE hc_flags ${ARG_DEPS})
    set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
    hc_build_quickly(${name})
endfunction()

# hc_tests(name [PACKAGE] [TABLES] [DEPS target...]): all tests of this folder as one program in build/tests, which
# ctest runs. With PACKAGE, the game's package is built first; with TABLES, its tables are also loaded before the tests.
function(hc_tests name)
    cmake_parse_arguments(ARG "PACKAGE;TABLES" "" "DEPS" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS [^.]*.cpp)
    if(ARG_TABLES)
        list(APPEND sources ${PROJECT_SOURCE_DIR}/tests/GameTables.cpp)
    endif()
    add_executable(${name} ${sources})
    target_link_libraries(${name} PRIVATE hc_flags ${ARG_DEPS} GTest::gtest GTest::gtest_main)
    set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/tests)
    hc_build_quickly(${name})
    add_test(NAME ${name} COMMAND ${name})
    set_tests_properties(${name} PROPERTIES COST 50)  # starts before the many short playtests
    if(ARG_PACKAGE OR ARG_TABLES)
        add_dependencies(${name} package sounds)
    endif()
endfunction()

# hc_benchmark(name [DEPS target...]): all benchmarks of this folder as one program in build/bin.
function(hc_benchmark name)
    cmake_parse_arguments(ARG "" "" "DEPS" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS [^.]*.cpp)
    hc_program(${name} SOURCES ${sources} DEPS ${ARG_DEPS} benchmark::benchmark benchmark::benchmark_main)
endfunction()
