# The habits that all folders share: language, warnings, where things are put, and the functions that make a
# folder a target. Sources are found by name, so a new file needs no line anywhere.

set(SANITIZE "" CACHE STRING "Sanitizers to build with: address,undefined or thread")
option(DEBUGGER "Describe variables and types too; line tables alone are enough for crash reports and profiles" OFF)

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_COMPILE_WARNING_AS_ERROR ON)
set(CMAKE_BUILD_RPATH_USE_ORIGIN ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

# -fPIC everywhere, so that programs and libraries can share one precompiled header;
# -fno-semantic-interposition and -fno-plt, so that this costs no inlining and no detour for each call;
# -fpch-preprocess, so that the compiler cache can look into it.
add_compile_options(-Wall -Wextra -Wshadow -Wconversion -Wno-sign-conversion -Wno-missing-field-initializers
    -Wnon-virtual-dtor -Woverloaded-virtual -fPIC -fno-semantic-interposition -fno-plt -fpch-preprocess)
set(CMAKE_CXX_FLAGS_DEBUG "")
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -DNDEBUG")
add_compile_options($<IF:$<BOOL:${DEBUGGER}>,-g,-g1>)
# When it optimises, g++ 12 sees overruns in the standard library's sums of strings that cannot happen.
if((NOT CMAKE_BUILD_TYPE STREQUAL Debug OR SANITIZE STREQUAL thread) AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread)
endif()
add_link_options(-fuse-ld=mold -Wl,--no-undefined)
set(longest_test 1500) # seconds; only what hangs comes near it, however busy the machine is
if(SANITIZE)
    add_compile_options(-fsanitize=${SANITIZE} -fno-omit-frame-pointer)
    add_link_options(-fsanitize=${SANITIZE})
    set(longest_test 3000)
else()
    add_compile_definitions($<$<CONFIG:Debug>:_GLIBCXX_ASSERTIONS>)
    # Each test program holds the libraries, and half of that is line tables. Sanitizers can't read them so.
    add_link_options($<$<CONFIG:Debug>:-Wl,--compress-debug-sections=zstd>)
endif()
if(SANITIZE STREQUAL thread)
    # It can't follow fences, of which the standard library has one, and takes long without any optimisation. What
    # libraries of others do among themselves is theirs; races.txt names what they do with our memory.
    add_compile_options(-O1 -Wno-tsan -Wno-maybe-uninitialized)
    set(sanitizer_options "TSAN_OPTIONS=ignore_noninstrumented_modules=1:atexit_sleep_ms=100:\
suppressions=${CMAKE_CURRENT_LIST_DIR}/races.txt;")
elseif(SANITIZE)
    # One finding ends a test. The browser deletes its own objects by other sizes than it made them with, and leaks.txt
    # names whose memory is never given back.
    set(sanitizer_options "ASAN_OPTIONS=new_delete_type_mismatch=0;UBSAN_OPTIONS=halt_on_error=1:print_stacktrace=1;\
LSAN_OPTIONS=suppressions=${CMAKE_CURRENT_LIST_DIR}/leaks.txt:print_suppressions=0;")
endif()
# What a test finds around it. Without a screen the toolkit misses a signal so often that a failure would go unseen.
set(test_surroundings "${sanitizer_options}QT_QPA_PLATFORM=offscreen;\
QT_LOGGING_RULES=qt.core.qobject.connect.warning=false;QTWEBENGINE_DISABLE_SANDBOX=1;LC_ALL=C.UTF-8;\
TEST_PICTURES=${CMAKE_BINARY_DIR}/pictures")

find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(Qt6 REQUIRED COMPONENTS Widgets PrintSupport)

set(standard_headers <algorithm> <array> <atomic> <charconv> <chrono> <cmath> <cstdint> <deque> <functional> <limits>
    <map> <memory> <mutex> <numeric> <optional> <ranges> <set> <span> <string> <string_view> <thread> <tuple>
    <unordered_map> <utility> <variant> <vector>)
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/generated/Empty.cpp CONTENT "")

add_library(precompiled OBJECT ${CMAKE_BINARY_DIR}/generated/Empty.cpp)
target_precompile_headers(precompiled PRIVATE ${standard_headers})

add_library(precompiled_tests OBJECT ${CMAKE_BINARY_DIR}/generated/Empty.cpp)
target_precompile_headers(precompiled_tests PRIVATE ${standard_headers} <gtest/gtest.h>)
target_link_libraries(precompiled_tests PRIVATE GTest::gtest)

# link_with_objects(PROGRAM LINKS...): object libraries keep their class records, which no call leads to. Their objects
# go only to whoever links them by name, so this names those that stand behind the links as well.
function(link_with_objects program)
    set(links ${ARGN})
    set(waiting ${ARGN})
    while(waiting)
        list(POP_FRONT waiting link)
        if(TARGET ${link})
            get_target_property(type ${link} TYPE)
            if(type STREQUAL OBJECT_LIBRARY)
                get_target_property(behind ${link} LINK_LIBRARIES)
                list(REMOVE_ITEM behind ${links})
                list(APPEND links ${behind})
                list(APPEND waiting ${behind})
            endif()
        endif()
    endwhile()
    target_link_libraries(${program} PRIVATE ${links})
endfunction()

# folder_library(NAME KIND [LINKS...]): this folder's sources as one library. Its headers are included by the
# folder's name ("core/Text.h"). A main.cpp is not part of it.
function(folder_library name kind)
    file(GLOB sources CONFIGURE_DEPENDS *.cpp)
    list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
    add_library(${name} ${kind} ${sources})
    target_precompile_headers(${name} REUSE_FROM precompiled)
    target_include_directories(${name} PUBLIC ..)
    target_link_libraries(${name} PUBLIC ${ARGN})
endfunction()

# folder_program(NAME [LINKS...]): the folder's main.cpp as a program.
function(folder_program name)
    add_executable(${name} main.cpp)
    target_precompile_headers(${name} REUSE_FROM precompiled)
    link_with_objects(${name} ${ARGN})
    set_target_properties(${name} PROPERTIES ENABLE_EXPORTS ON) # crash reports name its functions
endfunction()

# folder_tests(NAME [FOLDER below] [SHARES n] [LINKS...]): the folder's tests/ as one test program. It links what it
# tests and a main. A long one runs in several shares side by side, each with some of its cases.
function(folder_tests name)
    cmake_parse_arguments(tests "" "FOLDER;SHARES" "" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ./${tests_FOLDER}/tests/*.cpp)
    if(NOT sources)
        return()
    endif()
    add_executable(${name}_tests ${sources})
    target_precompile_headers(${name}_tests REUSE_FROM precompiled_tests)
    link_with_objects(${name}_tests GTest::gtest ${tests_UNPARSED_ARGUMENTS})
    foreach(loaded kyVersionTWCN system_files) # what is loaded while it runs, where it stands below this folder
        if(TARGET ${loaded})
            add_dependencies(${name}_tests ${loaded})
        endif()
    endforeach()
    if(NOT tests_SHARES)
        set(tests_SHARES 1)
    endif()
    foreach(share RANGE 1 ${tests_SHARES})
        set(test ${name})
        if(share GREATER 1)
            string(APPEND test _${share})
        endif()
        math(EXPR place "${share} - 1")
        add_test(NAME ${test} COMMAND ${name}_tests --gtest_brief=1)
        set_tests_properties(${test} PROPERTIES
            TIMEOUT ${longest_test}
            ENVIRONMENT "${test_surroundings};\
GTEST_TOTAL_SHARDS=${tests_SHARES};GTEST_SHARD_INDEX=${place};XDG_DATA_HOME=${CMAKE_BINARY_DIR}/home/${test}")
    endforeach()
endfunction()

# folder_guest(NAME [LINKS...] [TEST_LINKS links...]): a guest of the host, which reaches the program, its tests and the
# benchmarks by this alone. All sources below the folder are one library, included as "NAME/subject/File.h". Each tests/
# below it is a test program on the house market (NAME_subject_tests); what these share with each other and with the
# guests above stands in testing/ and is the library NAME_testing. A folder with a CMakeLists.txt is left out.
function(folder_guest name)
    cmake_parse_arguments(guest "" "" TEST_LINKS ${ARGN})
    file(GLOB_RECURSE all CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.cpp)
    file(GLOB own_targets RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} */CMakeLists.txt)
    foreach(file ${own_targets})
        cmake_path(GET file PARENT_PATH folder)
        list(FILTER all EXCLUDE REGEX "^${folder}/")
    endforeach()
    foreach(kind sources shared tests)
        set(${kind} ${all})
    endforeach()
    list(FILTER sources EXCLUDE REGEX "(^|/)(tests|testing)/")
    list(FILTER shared INCLUDE REGEX "^testing/")
    list(FILTER tests INCLUDE REGEX "(^|/)tests/")

    add_library(${name} OBJECT ${sources})
    target_precompile_headers(${name} REUSE_FROM precompiled)
    target_include_directories(${name} PUBLIC ..)
    target_link_libraries(${name} PUBLIC ${guest_UNPARSED_ARGUMENTS})
    set_property(GLOBAL APPEND PROPERTY GUESTS ${name})

    add_library(${name}_testing OBJECT ${shared} ${CMAKE_BINARY_DIR}/generated/Empty.cpp)
    target_precompile_headers(${name}_testing REUSE_FROM precompiled_tests)
    target_link_libraries(${name}_testing PUBLIC ${name} host_testing house_market ${guest_TEST_LINKS})
    set_property(GLOBAL APPEND PROPERTY GUESTS_TESTING ${name}_testing)

    list(TRANSFORM tests REPLACE "/?tests/.*" "/")
    list(REMOVE_DUPLICATES tests)
    foreach(folder ${tests})
        string(MAKE_C_IDENTIFIER "${name}/${folder}" program)
        string(REGEX REPLACE "_+$" "" program ${program})
        folder_tests(${program} FOLDER ${folder} ${name}_testing)
    endforeach()
endfunction()
