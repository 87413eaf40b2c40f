# Everything comes from the system's packages; scripts/setup installs them.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(fmt REQUIRED)
find_package(glm REQUIRED)
find_package(nlohmann_json REQUIRED)
pkg_check_modules(libraries REQUIRED IMPORTED_TARGET
    sdl2 x11 egl glesv2 bullet openal freetype2 muparser libcurl libcrypto imgui stb)
find_library(HOLDFAST_CSV_LIBRARY csv REQUIRED)
find_library(HOLDFAST_RE2_LIBRARY re2 REQUIRED)

set(font_folders /usr/share/fonts /usr/local/share/fonts)
find_file(HOLDFAST_TEXT_FONT LeagueSpartan-ExtraBold.otf PATHS ${font_folders}
    PATH_SUFFIXES opentype/league-spartan REQUIRED)
find_file(HOLDFAST_DEBUG_FONT LeagueSpartan-Medium.otf PATHS ${font_folders}
    PATH_SUFFIXES opentype/league-spartan REQUIRED)
find_file(HOLDFAST_ICON_FONT NotoColorEmoji.ttf PATHS ${font_folders} PATH_SUFFIXES truetype/noto REQUIRED)

add_library(holdfast_common INTERFACE)
target_include_directories(holdfast_common INTERFACE src)
target_link_libraries(holdfast_common INTERFACE
    PkgConfig::libraries ${HOLDFAST_CSV_LIBRARY} ${HOLDFAST_RE2_LIBRARY}
    fmt::fmt glm::glm nlohmann_json::nlohmann_json Threads::Threads)
target_compile_definitions(holdfast_common INTERFACE
    GLM_FORCE_CTOR_INIT GLM_FORCE_LEFT_HANDED GLM_ENABLE_EXPERIMENTAL
    HOLDFAST_TEXT_FONT="${HOLDFAST_TEXT_FONT}" HOLDFAST_ICON_FONT="${HOLDFAST_ICON_FONT}")

if(HOLDFAST_DEVELOP)
    find_package(GTest REQUIRED)
    pkg_check_modules(httplib REQUIRED IMPORTED_TARGET cpp-httplib libssl)
    add_library(holdfast_test_libraries INTERFACE)
    target_link_libraries(holdfast_test_libraries INTERFACE GTest::gtest GTest::gmock PkgConfig::httplib)
endif()
