# Installs what a Debian package has beside its program: a manual page, the changelog, and the notices of the libraries
# that are compiled in, rather than opened as the game starts.
set(libraries libbullet-dev libcxxopts-dev libfmt-dev libglm-dev libimgui-dev libre2-dev nlohmann-json3-dev)

execute_process(COMMAND help2man --no-info --section 6 --name "${summary}" ${program}
    OUTPUT_VARIABLE page COMMAND_ERROR_IS_FATAL ANY)
string(REPLACE "Usage:\n.IP\nholdfast [OPTION...]" ".SH SYNOPSIS\n.B holdfast\n[OPTION...]\n.SH OPTIONS" page "${page}")
file(WRITE ${work}/holdfast.6 "${page}")

file(READ ${CMAKE_CURRENT_LIST_DIR}/copyright copyright)
foreach(library IN LISTS libraries)
    file(READ /usr/share/doc/${library}/copyright notice)
    string(APPEND copyright "\n\n==== ${library} ====\n\n${notice}")
endforeach()
file(WRITE ${work}/copyright "${copyright}")

file(COPY ${CMAKE_CURRENT_LIST_DIR}/changelog DESTINATION ${work})
execute_process(COMMAND gzip -9nf ${work}/holdfast.6 ${work}/changelog COMMAND_ERROR_IS_FATAL ANY)
file(INSTALL ${work}/holdfast.6.gz DESTINATION ${CMAKE_INSTALL_PREFIX}/share/man/man6)
file(INSTALL ${work}/changelog.gz ${work}/copyright DESTINATION ${CMAKE_INSTALL_PREFIX}/share/doc/holdfast)
