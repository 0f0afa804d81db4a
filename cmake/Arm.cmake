# The toolchain of ./check --arm: the processor of the phone, with Debian's libraries for it (tools/sysroot.sh).

set(CMAKE_SYSTEM_NAME Linux)
set(CMAKE_SYSTEM_PROCESSOR arm)
set(CMAKE_CXX_COMPILER arm-linux-gnueabihf-g++)

cmake_path(SET NATIVE_BUILD NORMALIZE ${CMAKE_CURRENT_LIST_DIR}/../build)
set(CMAKE_SYSROOT ${NATIVE_BUILD}/arm/sysroot)
set(CMAKE_FIND_ROOT_PATH_MODE_PROGRAM NEVER)
set(CMAKE_FIND_ROOT_PATH_MODE_LIBRARY ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_PACKAGE ONLY)
set(ENV{PKG_CONFIG_SYSROOT_DIR} ${CMAKE_SYSROOT})
set(ENV{PKG_CONFIG_LIBDIR} ${CMAKE_SYSROOT}/usr/lib/arm-linux-gnueabihf/pkgconfig:${CMAKE_SYSROOT}/usr/share/pkgconfig)

# `build/arm/emulate PROGRAM...` runs what was built; a test that starts another program finds it in $EMULATOR.
# Mesa draws with its plain driver there, which compiles no code as it goes.
set(CMAKE_CROSSCOMPILING_EMULATOR ${NATIVE_BUILD}/arm/emulate)
file(CONFIGURE OUTPUT ${CMAKE_CROSSCOMPILING_EMULATOR} @ONLY CONTENT [[#!/bin/sh
here=$(cd "$(dirname "$0")" && pwd -P)
EMULATOR="$here/emulate" GALLIUM_DRIVER=softpipe exec qemu-arm -L "$here/sysroot" "$@"
]])
file(CHMOD ${CMAKE_CROSSCOMPILING_EMULATOR} PERMISSIONS OWNER_READ OWNER_WRITE OWNER_EXECUTE)
