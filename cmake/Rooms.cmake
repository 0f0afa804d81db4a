# A room is a set of objects, never an archive: nothing refers to a panel but its own CCB_PANEL line, and a linker
# would leave it in the archive.

# The standard library is parsed once, for all who ask with use_precompiled().
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/precompiled.cpp CONTENT "")
add_library(precompiled OBJECT ${CMAKE_BINARY_DIR}/precompiled.cpp)
target_link_libraries(precompiled PRIVATE media)
set(STANDARD_HEADERS
    <algorithm> <array> <chrono> <cmath> <cstdint> <cstring> <deque> <filesystem> <functional> <map> <memory> <mutex>
    <optional> <ranges> <set> <span> <string> <string_view> <thread> <unordered_map> <variant> <vector>
    <fmt/format.h>)
target_precompile_headers(precompiled PRIVATE ${STANDARD_HEADERS})

function(use_precompiled target)
    target_precompile_headers(${target} REUSE_FROM precompiled)
endfunction()

# A short file spends nearly all its time on its headers, so the files of a folder are compiled together.
set(UNITY_FILES 16 CACHE STRING "how many files of one folder are compiled as one, at most")

function(compile_by_folder target)
    set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
    get_target_property(sources ${target} SOURCES)
    list(FILTER sources INCLUDE REGEX "\\.cpp$")
    foreach(source IN LISTS sources)
        cmake_path(ABSOLUTE_PATH source NORMALIZE OUTPUT_VARIABLE path)
        cmake_path(GET path PARENT_PATH folder)
        cmake_path(GET folder FILENAME folder)
        list(APPEND files_of_${folder} ${source})
        list(LENGTH files_of_${folder} count)
        math(EXPR batch "(${count} - 1) / ${UNITY_FILES}")
        set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${folder}_${batch})
    endforeach()
endfunction()

# add_room(name SOURCES pattern... USES room-or-library...)
function(add_room name)
    cmake_parse_arguments(ARG "" "" "SOURCES;USES" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${ARG_SOURCES})
    get_property(taken GLOBAL PROPERTY SOURCES_IN_ROOMS)
    list(REMOVE_ITEM sources "" ${taken})
    set_property(GLOBAL APPEND PROPERTY SOURCES_IN_ROOMS ${sources})

    add_library(${name} OBJECT ${sources})
    target_link_libraries(${name} PUBLIC ${ARG_USES})
    use_precompiled(${name})
    compile_by_folder(${name})

    set(objects $<TARGET_OBJECTS:${name}>)
    foreach(below IN LISTS ARG_USES)
        list(APPEND objects ${OBJECTS_OF_${below}})
    endforeach()
    set(OBJECTS_OF_${name} ${objects} PARENT_SCOPE)
endfunction()

# Links a room and all below it into a target, and nothing from above: so a call that points upwards is found.
function(link_room target room)
    target_sources(${target} PRIVATE ${OBJECTS_OF_${room}})
    target_link_libraries(${target} PUBLIC media documents)
endfunction()
