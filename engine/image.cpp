#include "engine/image.h"

#include "engine/files.h"
#include "engine/log_file.h"
#include "engine/sdl_surface.h"

#include <SDL_image.h>
#include <libdeflate.h>

#include <algorithm>
#include <cmath>
#include <cstring>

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

// It must come upon the same frame as the decoder does.
std::size_t frameOfJpeg(std::string_view bytes) {
    if (!bytes.starts_with("\xFF\xD8")) return bytes.npos;
    for (std::size_t at = 2; bigEndian(bytes, at, 1) == 0xFF;) {
        const std::uint32_t marker = bigEndian(bytes, at + 1, 1);
        const bool isPadding = marker == 0xFF, isTable = marker == 0xC4 || marker == 0xCC,
                   hasNoLength = marker == 0x01 || (marker >= 0xD0 && marker <= 0xD7);
        if (marker == 0) break;
        if (marker >= 0xC0 && marker <= 0xCF && !isTable) return at;
        at += isPadding ? 1 : hasNoLength ? 2 : 2 + bigEndian(bytes, at + 2, 2);
    }
    return bytes.npos;
}

// Of a JPEG that was cut off, the decoder paints the rest grey.
bool hasItsEnd(std::string_view bytes) {
    return isPng(bytes) || bytes.find("\xFF\xD9", frameOfJpeg(bytes)) != bytes.npos;
}

// Eight bits a channel with alpha, in one chunk, and no row filtered: that is only to be inflated, which
// takes a third of the general decoder's time. Nothing for any other PNG.
std::optional<Image> decodePlainPng(std::string_view bytes, Size size) {
    using namespace std::string_view_literals;
    constexpr std::size_t firstChunk = 8, form = 24, chunkFrame = 12;
    if (!bytes.substr(std::min(form, bytes.size())).starts_with("\x08\x06\0\0\0"sv)) return {};

    std::string_view packed;
    for (std::string_view rest = bytes.substr(firstChunk); packed.empty();) {
        const std::size_t length = bigEndian(rest, 0, 4);
        if (rest.size() < chunkFrame || length > rest.size() - chunkFrame) return {};
        if (rest.substr(4, 4) == "IDAT") packed = rest.substr(8, length);
        rest.remove_prefix(chunkFrame + length);
    }

    // Each row comes with a byte that names its filter, so at first they need a little more room.
    Image image{int(size.width), int(size.height)};
    const std::size_t rows = image.height, rowLength = image.width * sizeof(Rgba);
    image.pixels.resize(rows * image.width + rows / sizeof(Rgba) + 1);
    char* const room = reinterpret_cast<char*>(image.pixels.data());
    const std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> inflater(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    if (!inflater ||
        libdeflate_zlib_decompress(
            inflater.get(), packed.data(), packed.size(), room, rows * (rowLength + 1), nullptr) != 0)
        return {};

    for (std::size_t row = 0; row < rows; ++row) {
        const char* const filtered = room + row * (rowLength + 1);
        if (*filtered != 0) return {};
        std::memmove(room + row * rowLength, filtered + 1, rowLength);
    }
    image.pixels.resize(rows * image.width);
    return image;
}

std::optional<Image> decodeAny(std::string_view bytes) {
    SDL_RWops* const stream = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    if (!stream) return {};
    std::optional<Image> image = takeImage(isPng(bytes) ? IMG_LoadPNG_RW(stream) : IMG_LoadJPG_RW(stream));
    SDL_RWclose(stream);
    return image;
}

std::optional<Image> decodeOrLog(std::string_view bytes, const std::string& what) {
    const std::optional<Size> size = Image::measure(bytes);
    std::optional<Image> image = size && isPng(bytes) ? decodePlainPng(bytes, *size) : std::nullopt;
    if (size && !image && hasItsEnd(bytes)) image = decodeAny(bytes);
    if (!image) logFault("Picture %s is no PNG or JPEG that can be read", what.c_str());
    return image;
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
    if (!Files::exists(file)) logFault("Picture %s is missing", file.c_str());
    return Files::load(file, [&](const std::string& path) {
        const auto bytes = Files::readPath(path);
        return bytes ? decodeOrLog(*bytes, path) : std::nullopt;
    });
}

std::optional<Size> Image::measure(std::string_view bytes) {
    if (isPng(bytes)) {
        if (bytes.find("IHDR") != 12) return {};
        return ifSane(bigEndian(bytes, 16, 4), bigEndian(bytes, 20, 4));
    }

    const std::size_t frame = frameOfJpeg(bytes);
    if (frame == bytes.npos) return {};
    return ifSane(bigEndian(bytes, frame + 7, 2), bigEndian(bytes, frame + 5, 2));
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
    const int first = std::max(0, -left), length = std::min(cut.width, width - left) - first;
    for (int y = std::max(0, -top); length > 0 && y < std::min(cut.height, height - top); ++y)
        std::copy_n(&pixels[std::size_t(top + y) * width + left + first], length, &cut.at(first, y));
    return cut;
}
