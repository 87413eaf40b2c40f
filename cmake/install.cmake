# The program looks for its assets beside itself, and else in ../share/games/holdfast. Its fonts are the system's.
# Under the prefix ~/.local, share/holdfast is the player's data folder.
# What an older version left behind may no longer load, and the game would not start.
install(CODE [[file(REMOVE_RECURSE "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}/share/games/holdfast/assets")]])
install(DIRECTORY assets DESTINATION share/games/holdfast)
install(FILES assets/icon.png DESTINATION share/icons/hicolor/256x256/apps RENAME holdfast.png)

# A desktop hides an entry whose program it does not find, and a new ~/.local/bin is in its path only from the next login
# on. So the entry names the program in full.
install(TARGETS holdfast DESTINATION bin COMPONENT program)
install(FILES cmake/holdfast.desktop DESTINATION share/applications COMPONENT program)
install(CODE [[
    get_filename_component(program "${CMAKE_INSTALL_PREFIX}/bin/holdfast" ABSOLUTE)
    set(file "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}/share/applications/holdfast.desktop")
    file(READ "${file}" entry)
    string(REPLACE "Exec=holdfast" "Exec=\"${program}\"" entry "${entry}")
    file(WRITE "${file}" "${entry}")]] COMPONENT program)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME holdfast)
set(CPACK_PACKAGE_CONTACT "The Holdfast developers")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "Hold a walled base against the horde, with one thumb")
set(CPACK_DEBIAN_PACKAGE_DESCRIPTION 
    "An action game in a portrait window: fight waves of zombies, and build out\nyour base between them.")
set(CPACK_DEBIAN_PACKAGE_SECTION games)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_STRIP_FILES ON)
# The libraries are found from the program. These are what it only opens as it runs.
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
set(CPACK_DEBIAN_PACKAGE_DEPENDS "fonts-league-spartan, fonts-noto-color-emoji, libegl-mesa0, libgl1, libgl1-mesa-dri")
# A message box needs one of the last two.
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "ca-certificates, xfonts-base | zenity")

# Debian keeps games apart from other programs, and expects documents with each.
install(TARGETS holdfast DESTINATION games COMPONENT debian EXCLUDE_FROM_ALL)
install(FILES cmake/holdfast.desktop DESTINATION share/applications COMPONENT debian EXCLUDE_FROM_ALL)
install(CODE "
    set(program \"$<TARGET_FILE:holdfast>\")
    set(summary \"${CPACK_PACKAGE_DESCRIPTION_SUMMARY}\")
    set(work \"${CMAKE_BINARY_DIR}/documents\")
    include(\"${CMAKE_SOURCE_DIR}/cmake/debian/documents.cmake\")" COMPONENT debian EXCLUDE_FROM_ALL)
set(CPACK_INSTALL_CMAKE_PROJECTS
    "${CMAKE_BINARY_DIR};${PROJECT_NAME};Unspecified;/;${CMAKE_BINARY_DIR};${PROJECT_NAME};debian;/")
include(CPack)
