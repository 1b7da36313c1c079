# Each folder is a part: an object library of its own, with its tests beside its code.
# A file *_test.cpp belongs to the folder's test program, every other source to the part.
# New files are found by themselves.

add_library(project_options INTERFACE)
target_compile_options(project_options INTERFACE
    $<$<COMPILE_LANGUAGE:CXX>:-Wall -Wextra -Werror -Wno-missing-field-initializers -Wno-unknown-pragmas -Wno-deprecated-declarations>)
# Reading a tree is millions of small calls into its library: they go there without the detour of lazy binding.
target_compile_options(project_options INTERFACE -fno-plt)
target_compile_definitions(project_options INTERFACE QT_NO_CAST_TO_ASCII PANDO_VERSION="${PROJECT_VERSION}")
target_include_directories(project_options INTERFACE ${CMAKE_SOURCE_DIR})

# pando_use_precompiled(TARGET [HEADER]): the first target that asks for a header of cmake/ compiles it for all others.
function(pando_use_precompiled target)
    set(header precompiled)
    if(ARGN)
        set(header ${ARGN})
    endif()
    # Tests take longer to optimise than to run.
    if(header STREQUAL precompiled_tests)
        target_compile_options(${target} PRIVATE -O0)
    endif()
    get_property(maker GLOBAL PROPERTY maker_of_${header})
    if(maker)
        target_precompile_headers(${target} REUSE_FROM ${maker})
    else()
        set_property(GLOBAL PROPERTY maker_of_${header} ${target})
        target_precompile_headers(${target} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/${header}.h)
    endif()
endfunction()

# A new header alone doesn't make the toolkit's compiler look again; a changed list of files does.
function(pando_watch_files name)
    set(list ${CMAKE_CURRENT_BINARY_DIR}/${name}_files.txt)
    set(known "")
    if(EXISTS ${list})
        file(READ ${list} known)
    endif()
    if(NOT known STREQUAL "${ARGN}")
        file(WRITE ${list} "${ARGN}")
        file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${name}_autogen/timestamp ${CMAKE_CURRENT_BINARY_DIR}/${name}_autogen/deps)
    endif()
endfunction()

# pando_part(NAME FOLDER [LIBRARIES...])
function(pando_part name folder)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h ${folder}/*.qrc)
    list(FILTER sources EXCLUDE REGEX "_test\\.(cpp|h)$|/main\\.cpp$|/testing/|/bench/|/libraries/")
    if(NOT sources)
        set(sources ${CMAKE_SOURCE_DIR}/cmake/precompiled.h)
    endif()
    add_library(${name} OBJECT ${sources})
    pando_watch_files(${name} ${sources})
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX AUTORCC ON)
    target_link_libraries(${name} PUBLIC project_options ${ARGN})
    if(pandohost IN_LIST ARGN)
        pando_use_precompiled(${name} precompiled_model)
    else()
        pando_use_precompiled(${name})
    endif()
endfunction()

# pando_tests(NAME FOLDER SHARDS [LIBRARIES...]): one program; ctest runs it in SHARDS processes side by side.
function(pando_tests name folder shards)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*_test.cpp ${folder}/*_test.h)
    list(FILTER sources EXCLUDE REGEX "/testing/")
    if(NOT sources)
        return()
    endif()
    add_executable(${name} ${sources})
    pando_watch_files(${name} ${sources})
    target_link_libraries(${name} PRIVATE project_options ${ARGN} GTest::gtest GTest::gmock GTest::gtest_main)
    if(pandohost IN_LIST ARGN)
        pando_use_precompiled(${name} precompiled_tests)
    else()
        pando_use_precompiled(${name})
    endif()
    math(EXPR last "${shards} - 1")
    foreach(shard RANGE ${last})
        add_test(NAME ${name}.${shard} COMMAND ${name} WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
        set_tests_properties(${name}.${shard} PROPERTIES
            ENVIRONMENT "GTEST_TOTAL_SHARDS=${shards};GTEST_SHARD_INDEX=${shard};${PANDO_TEST_ENVIRONMENT}"
            TIMEOUT 1500)
    endforeach()
endfunction()

# pando_addon(NAME VERSION [SUBFOLDER]): lays the library NAME where the application looks for add-ons,
# with a manifest that holds its digest.
function(pando_addon name version)
    set(folder ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/frameworks/addons/${name})
    set_target_properties(${name} PROPERTIES PREFIX "" LIBRARY_OUTPUT_DIRECTORY ${folder}/${ARGN})
    add_custom_command(TARGET ${name} POST_BUILD
        COMMAND ${CMAKE_COMMAND} -DNAME=${name} -DVERSION=${version} -DFOLDER=${folder}
            -DLIBRARY=$<TARGET_FILE:${name}> -P ${CMAKE_SOURCE_DIR}/cmake/manifest.cmake
        VERBATIM)
endfunction()
