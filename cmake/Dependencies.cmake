# What the game needs. Everything comes from Debian packages, which the files packages-*.txt list.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(ZLIB REQUIRED)
find_package(CURL REQUIRED)
find_package(pugixml REQUIRED)

foreach(package sdl2 epoxy openal sndfile libebur128 fribidi liblz4 dbus-1 freetype2 librsvg-2.0 cairo)
  string(REGEX REPLACE "[^a-z0-9]" "_" name ${package})
  pkg_check_modules(${name} REQUIRED IMPORTED_TARGET ${package})
endforeach()

# The navigation mesh library ships neither a CMake config nor a pkg-config file.
add_library(recast INTERFACE)
foreach(library DetourTileCache Detour Recast)
  find_library(${library}_LIBRARY ${library} REQUIRED)
  target_link_libraries(recast INTERFACE ${${library}_LIBRARY})
endforeach()
