# How everything is compiled and linked.

set(SANITIZE "" CACHE STRING "sanitizers, as -fsanitize= takes them")

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/lib)
set(CMAKE_BUILD_RPATH_USE_ORIGIN ON) # by its own folder a program finds it wherever that lies, and nobody else's

# The formulas must come out to the last digit on every processor, hence no fused multiply-add. Records are filled
# by naming some of their fields, which is no fault. g++ 12 sees overlaps in std::string that are not there.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Wno-restrict -ffp-contract=off)
if(CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    add_compile_options(-Werror)
else() # They see references that dangle, and objects too small, where none are. What else they see stops no player.
    add_compile_options(-Wno-dangling-reference -Wno-array-bounds)
endif()
add_compile_options(-fPIC -fno-semantic-interposition) # the same for all, so that all share one precompiled header

# Where a folder is compiled as one, g++ takes its files for headers, whose classes must not use local types.
add_compile_options($<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage>)

# Clang does not know all of g++'s warnings, and minds what a macro leaves unused. Its own library hides std::jthread
# before version 20.
if(CMAKE_CXX_COMPILER_ID MATCHES Clang)
    add_compile_options(-Wno-unknown-warning-option -Wno-unused-lambda-capture)
    add_compile_definitions(_LIBCPP_ENABLE_EXPERIMENTAL)
endif()

if(SANITIZE)
    add_compile_options(-fsanitize=${SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_compile_definitions(_GLIBCXX_ASSERTIONS)
    add_link_options(-fsanitize=${SANITIZE})
else()
    # Who writes past the end of a buffer is stopped. Some compilers define _FORTIFY_SOURCE themselves, hence the -U.
    add_compile_options(-fstack-protector-strong -U_FORTIFY_SOURCE -D_FORTIFY_SOURCE=2)
    if(NOT APPLE) # whose linker knows no such options
        add_link_options(LINKER:-z,relro,-z,now)
    endif()
endif()

find_program(MOLD mold)
if(MOLD AND NOT CMAKE_CROSSCOMPILING)
    add_link_options(-fuse-ld=mold)
endif()
