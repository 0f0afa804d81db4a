# What is installed rather than written. cmake/packages.txt names the Debian packages.

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

pkg_check_modules(MEDIA REQUIRED IMPORTED_TARGET sdl2 SDL2_image SDL2_ttf SDL2_mixer libdeflate libcurl tinyxml2 fmt)
pkg_check_modules(DOCUMENTS REQUIRED IMPORTED_TARGET libxml-2.0 jsoncpp zlib minizip libcrypto)
pkg_check_modules(DATABASE REQUIRED IMPORTED_TARGET sqlite3)

# Debian 13's libcurl names a folder with -isystem. CMake moves it from the flags to the folders, but caches both as
# they were before: at the second start their order would differ, and all be compiled once more.
foreach(moved MEDIA_INCLUDE_DIRS MEDIA_CFLAGS_OTHER)
    set(${moved} "${${moved}}" CACHE INTERNAL "")
endforeach()

# A compiler takes headers from /usr/local first, but CMake links the system's fmt, which may be of another version.
if(EXISTS /usr/local/include/fmt)
    add_compile_definitions(FMT_HEADER_ONLY)
endif()

# After an upgrade of the system a library's files may be older than the build, and Ninja would keep what was compiled
# for the last version. So every command has in it which files these are.
foreach(library IN LISTS MEDIA_LINK_LIBRARIES DOCUMENTS_LINK_LIBRARIES)
    file(REAL_PATH ${library} library)
    list(APPEND libraries ${library})
endforeach()
string(MD5 libraries "${libraries}")
add_compile_definitions(LIBRARIES=${libraries})

# What the 2D layer stands on.
add_library(media INTERFACE)
target_link_libraries(media INTERFACE PkgConfig::MEDIA Threads::Threads)

# What the game reads tables, answers and archives with.
add_library(documents INTERFACE)
target_link_libraries(documents INTERFACE PkgConfig::DOCUMENTS)

# What the local server keeps its world in.
add_library(database INTERFACE)
target_link_libraries(database INTERFACE PkgConfig::DATABASE)

include_directories(${PROJECT_SOURCE_DIR} ${PROJECT_SOURCE_DIR}/Classes)
