# Prices and damage depend on exact single-precision results, so nothing may be contracted. A warning stops the build
# only with the compiler that CI has, since later ones know new warnings.
add_compile_options(-ffp-contract=off -Wall -Wextra -Wno-missing-field-initializers -Wno-missing-designated-field-initializers
    $<$<AND:$<BOOL:${HOLDFAST_DEVELOP}>,$<VERSION_LESS:${CMAKE_CXX_COMPILER_VERSION},20>>:-Werror>
    -fdebug-prefix-map=${CMAKE_BINARY_DIR}=. "SHELL:-Xclang -fno-pch-timestamp")
# The standard library of Debian 12 trips over its own deprecation notices in stable_sort.
add_compile_options(-Wno-deprecated-declarations)
add_link_options(-fuse-ld=mold)
if(NOT CMAKE_BUILD_TYPE STREQUAL RelWithDebInfo)
    # Play tests start hundreds of processes; this spares each its relocations.
    add_link_options(-no-pie)
endif()

if(HOLDFAST_SANITIZE)
    add_compile_options(-fsanitize=${HOLDFAST_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_link_options(-fsanitize=${HOLDFAST_SANITIZE})
endif()

# A precompiled header holds its own path, so it is never cached, and ccache knows it by a checksum of what went into
# it. That lets checkouts in different folders share their objects.
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)
function(holdfast_pch name)
    file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
    add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/${name}.cpp)
    target_link_libraries(${name} PRIVATE holdfast_common)
    target_precompile_headers(${name} PRIVATE ${ARGN})
    set(sum "${CMAKE_CXX_COMPILER_VERSION} ${fmt_VERSION} ${glm_VERSION} ${GTest_VERSION}")
    foreach(header IN LISTS ARGN)
        string(APPEND sum " ${header}")
        string(REGEX REPLACE "^<(engine/.*)>$" "${CMAKE_SOURCE_DIR}/src/\\1" file ${header})
        if(EXISTS ${file})
            file(SHA1 ${file} hash)
            string(APPEND sum " ${hash}")
            set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${file})
            file(STRINGS ${file} includes REGEX "^#include \"")
            list(TRANSFORM includes REPLACE "^#include \"(.*)\"$" "<\\1>")
            list(REMOVE_ITEM includes ${ARGN})
            if(includes)
                message(FATAL_ERROR "${header} is precompiled, so the list of such headers needs ${includes}")
            endif()
        endif()
    endforeach()
    file(CONFIGURE OUTPUT CMakeFiles/${name}.dir/cmake_pch.hxx.pch.sum CONTENT "${sum}\n")
endfunction()

set(common_headers
    <algorithm> <array> <atomic> <chrono> <cmath> <coroutine> <deque> <filesystem> <functional> <map> <memory> <mutex>
    <numeric> <optional> <ranges> <set> <span> <stdexcept> <string> <string_view> <thread> <unordered_map>
    <unordered_set> <utility> <variant> <vector> <fmt/format.h> <glm/glm.hpp> <glm/gtc/quaternion.hpp>
    <nlohmann/json_fwd.hpp>)
# The engine headers that nearly every file includes and that seldom change, with all that they include.
list(APPEND common_headers
    <engine/animation/ease.h> <engine/animation/tween.h> <engine/animation/tween_path.h> <engine/assets/asset.h>
    <engine/assets/codecs.h> <engine/assets/data.h> <engine/assets/described.h> <engine/assets/fields.h>
    <engine/assets/type_registry.h> <engine/async/routine.h> <engine/base/date_time.h> <engine/base/enum_names.h>
    <engine/base/event.h> <engine/base/log.h> <engine/base/ref.h> <engine/base/strings.h> <engine/base/time.h>
    <engine/math/color.h> <engine/math/curve.h> <engine/math/math.h> <engine/math/random.h>
    <engine/scene/authored_event.h> <engine/scene/component.h> <engine/scene/object.h>)
holdfast_pch(engine_pch ${common_headers})
target_compile_options(engine_pch PRIVATE ${HOLDFAST_ENGINE_FLAGS})
holdfast_pch(game_pch ${common_headers})
if(HOLDFAST_DEVELOP)
    holdfast_pch(test_pch ${common_headers} <gtest/gtest.h> <gmock/gmock.h>)
    # Tests spend their time in the game, not in their own code.
    target_compile_options(test_pch PRIVATE -O0)
    target_link_libraries(test_pch PRIVATE holdfast_test_libraries)
endif()

find_program(HOLDFAST_CCACHE ccache)
if(HOLDFAST_CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1
        CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${HOLDFAST_CCACHE})
endif()
