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

# add_room(name SOURCES pattern... USES room-or-library...)
function(add_room name)
    cmake_parse_arguments(ARG "" "" "SOURCES;USES" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${ARG_SOURCES})
    get_property(taken GLOBAL PROPERTY SOURCES_IN_ROOMS)
    list(REMOVE_ITEM sources "" ${taken})
    set_property(GLOBAL APPEND PROPERTY SOURCES_IN_ROOMS ${sources})

    add_library(${name} OBJECT ${sources} ${CMAKE_BINARY_DIR}/precompiled.cpp)
    target_link_libraries(${name} PUBLIC ${ARG_USES})
    use_precompiled(${name})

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
