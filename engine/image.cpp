#include "engine/image.h"

#include "engine/files.h"
#include "engine/log.h"
#include "engine/sdl_surface.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>

namespace {

// A few bytes can claim any size, so it is looked at before a decoder asks for the memory.
constexpr std::uint32_t longestSide = 8192;

std::uint32_t bigEndian(std::string_view bytes, std::size_t at, std::size_t length) {
    std::uint32_t number = 0;
    for (const char byte : bytes.substr(std::min(at, bytes.size()), length))
        number = number << 8 | std::uint8_t(byte);
    return number;
}

std::optional<Size> ifSane(std::uint32_t width, std::uint32_t height) {
    if (std::min(width, height) == 0 || std::max(width, height) > longestSide) return {};
    return Size{float(width), float(height)};
}

bool isPng(std::string_view bytes) { return bytes.starts_with("\x89PNG"); }

std::optional<Size> claimedSize(std::string_view bytes) {
    if (isPng(bytes)) return ifSane(bigEndian(bytes, 16, 4), bigEndian(bytes, 20, 4));

    constexpr std::uint32_t baselineFrame = 0xC0, progressiveFrame = 0xC2, padding = 0xFF;
    if (!bytes.starts_with("\xFF\xD8")) return {};
    for (std::size_t at = 2; bigEndian(bytes, at, 1) == padding;) {
        const std::uint32_t marker = bigEndian(bytes, at + 1, 1);
        if (marker >= baselineFrame && marker <= progressiveFrame)
            return ifSane(bigEndian(bytes, at + 7, 2), bigEndian(bytes, at + 5, 2));
        at += marker == padding ? 1 : 2 + bigEndian(bytes, at + 2, 2);
    }
    return {};
}

void logUnreadable(const std::string& what) {
    logLine("Picture %s is no PNG or JPEG that can be read", what.c_str());
}

std::optional<Image> decodeOrLog(std::string_view bytes, const std::string& what) {
    std::optional<Image> image;
    if (SDL_RWops* const stream =
            claimedSize(bytes) ? SDL_RWFromConstMem(bytes.data(), int(bytes.size())) : nullptr) {
        image = takeImage(isPng(bytes) ? IMG_LoadPNG_RW(stream) : IMG_LoadJPG_RW(stream));
        SDL_RWclose(stream);
    }
    if (!image) logUnreadable(what);
    return image;
}

std::optional<std::string> readOrLog(const std::string& file) {
    std::optional<std::string> bytes = Files::read(file);
    if (!bytes) logLine("Picture %s is missing", file.c_str());
    return bytes;
}

} // namespace

std::optional<Image> takeImage(SDL_Surface* taken) {
    Surface surface(taken);
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface.reset(SDL_ConvertSurfaceFormat(taken, SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) return {};

    Image image{surface->w, surface->h};
    image.pixels.reserve(std::size_t(image.width) * image.height);
    for (int y = 0; y < image.height; ++y) {
        const Rgba* const row =
            static_cast<const Rgba*>(surface->pixels) + y * (surface->pitch / sizeof(Rgba));
        image.pixels.insert(image.pixels.end(), row, row + image.width);
    }
    return image;
}

Image Image::filled(int width, int height, Rgba fill) {
    if (width <= 0 || height <= 0) return {};
    return {width, height, std::vector<Rgba>(std::size_t(width) * height, fill)};
}

std::optional<Image> Image::decode(std::string_view bytes) {
    return decodeOrLog(bytes, "of " + std::to_string(bytes.size()) + " bytes");
}

std::optional<Image> Image::load(const std::string& file) {
    const auto bytes = readOrLog(file);
    return bytes ? decodeOrLog(*bytes, file) : std::nullopt;
}

std::optional<Size> Image::measure(const std::string& file) {
    const auto bytes = readOrLog(file);
    const auto size = bytes ? claimedSize(*bytes) : std::nullopt;
    if (bytes && !size) logUnreadable(file);
    return size;
}

std::string Image::toPng() const {
    std::string png;
    SDL_RWops sink{};
    sink.hidden.unknown.data1 = &png;
    sink.seek = [](SDL_RWops*, Sint64, int) { return Sint64(0); };
    sink.write = [](SDL_RWops* self, const void* bytes, std::size_t size, std::size_t count) {
        static_cast<std::string*>(self->hidden.unknown.data1)
            ->append(static_cast<const char*>(bytes), size * count);
        return count;
    };
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Rgba*>(pixels.data()),
                                                             width,
                                                             height,
                                                             32,
                                                             width * int(sizeof(Rgba)),
                                                             SDL_PIXELFORMAT_RGBA32));
    if (pixels.empty() || !surface || IMG_SavePNG_RW(surface.get(), &sink, false) != 0) return {};
    return png;
}

Image Image::part(Rect rect) const {
    const int left = int(std::lround(rect.x)), top = int(std::lround(rect.y));
    Image cut = filled(int(std::lround(rect.width)), int(std::lround(rect.height)));
    for (int y = std::max(0, -top); y < std::min(cut.height, height - top); ++y) {
        for (int x = std::max(0, -left); x < std::min(cut.width, width - left); ++x)
            cut.at(x, y) = at(left + x, top + y);
    }
    return cut;
}
