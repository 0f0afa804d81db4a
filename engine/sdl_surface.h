// Between SDL's surfaces and our pictures; for the sources of the 2D layer only.
#pragma once

#include "engine/image.h"

#include <SDL_surface.h>

#include <memory>

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// The pixels of a surface of any format, which is freed. Nothing for null.
std::optional<Image> takeImage(SDL_Surface* surface);
