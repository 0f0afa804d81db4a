// Keeps the sanitizers from blaming the game for Mesa, in whichever program draws. One lives while the
// graphics driver is started; without sanitizers it is nothing. Lists of suppressions would not do: they go
// by the library's name, and the driver is unloaded before they are looked at.
#pragma once

#if defined(__SANITIZE_ADDRESS__)

#include <dlfcn.h>
#include <link.h>
#include <sanitizer/lsan_interface.h>

// What the driver sets up it never frees; and what it keeps in statics later would look lost once it is
// unloaded.
struct DriverExcuses : __lsan::ScopedDisabler {
    ~DriverExcuses() {
        const auto keepLoaded = [](dl_phdr_info* library, std::size_t, void*) {
            dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        };
        dl_iterate_phdr(keepLoaded, nullptr);
    }
};

#elif defined(__SANITIZE_THREAD__)

#include <cstdlib>

// The driver's workers wait for each other in ways that the sanitizer cannot see, so it gets none.
struct DriverExcuses {
    DriverExcuses() {
        setenv("LP_NUM_THREADS", "0", true);
        setenv("MESA_SHADER_CACHE_DISABLE", "true", true);
    }
};

#else

struct DriverExcuses {};

#endif
