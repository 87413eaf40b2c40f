# Prices and damage depend on exact single-precision results, so nothing may be contracted.
add_compile_options(-ffp-contract=off -Wall -Wextra -Wno-missing-field-initializers -Wno-missing-designated-field-initializers
    -Werror -fdebug-prefix-map=${CMAKE_BINARY_DIR}=. "SHELL:-Xclang -fno-pch-timestamp")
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
    file(CONFIGURE OUTPUT CMakeFiles/${name}.dir/cmake_pch.hxx.pch.sum
        CONTENT "${ARGN} ${CMAKE_CXX_COMPILER_VERSION} ${fmt_VERSION} ${glm_VERSION} ${GTest_VERSION}\n")
endfunction()

set(common_headers
    <algorithm> <array> <atomic> <chrono> <cmath> <coroutine> <deque> <filesystem> <functional> <map> <memory> <mutex>
    <numeric> <optional> <ranges> <set> <span> <stdexcept> <string> <string_view> <thread> <unordered_map>
    <unordered_set> <utility> <variant> <vector> <fmt/format.h> <glm/glm.hpp> <glm/gtc/quaternion.hpp>
    <nlohmann/json_fwd.hpp>)
holdfast_pch(engine_pch ${common_headers})
target_compile_options(engine_pch PRIVATE ${HOLDFAST_ENGINE_FLAGS})
holdfast_pch(game_pch ${common_headers})
holdfast_pch(test_pch ${common_headers} <gtest/gtest.h> <gmock/gmock.h>)
target_link_libraries(test_pch PRIVATE holdfast_test_libraries)

find_program(HOLDFAST_CCACHE ccache)
if(HOLDFAST_CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1
        CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${HOLDFAST_CCACHE})
endif()
