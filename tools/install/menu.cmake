# Menus leave out a program that they do not find, and a new ~/.local/bin is nowhere they look: the entry names the whole path.
get_filename_component(folder ${CMAKE_INSTALL_PREFIX} ABSOLUTE)
configure_file(${CMAKE_CURRENT_LIST_DIR}/plumora.desktop $ENV{DESTDIR}${folder}/share/applications/plumora.desktop @ONLY)
