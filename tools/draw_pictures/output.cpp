#include "output.h"

#include "painters.h"

#include <algorithm>
#include <fstream>
#include <png.h>

namespace fs = std::filesystem;

namespace {
constexpr int gap = 2;            // between frames, so that smoothing does not mix them
constexpr int widestSheet = 2048; // what every phone can load

struct Frame {
    Canvas canvas;
    Box kept;    // what is left of it after trimming
    Point place; // of that, in the texture
};

Canvas drawn(const Picture& picture) {
    try {
        return paint(picture.recipe);
    } catch (const std::exception& error) {
        throw std::runtime_error(picture.origin + ": " + error.what());
    }
}

// Smoothing mixes in the colour of transparent neighbours; left black, they would draw a dark seam round
// everything.
void bleedIntoTransparent(std::vector<uint8_t>& bytes, size_t width) {
    const size_t count = bytes.size() / 4;
    for (size_t i = 0; i < count; ++i) {
        if (bytes[4 * i + 3] != 0) continue;
        for (size_t neighbour : {i - 1, i + 1, i - width, i + width})
            if (neighbour < count && bytes[4 * neighbour + 3] != 0)
                std::copy_n(&bytes[4 * neighbour], 3, &bytes[4 * i]);
    }
}

void save(const fs::path& file, const Canvas& canvas) {
    std::vector<uint8_t> bytes = canvas.bytes();
    bleedIntoTransparent(bytes, canvas.width);
    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = png_uint_32(canvas.width),
                    .height = png_uint_32(canvas.height),
                    .format = PNG_FORMAT_RGBA,
                    .flags = PNG_IMAGE_FLAG_FAST};
    fs::create_directories(file.parent_path());
    if (!png_image_write_to_file(&image, file.c_str(), 0, bytes.data(), 0, nullptr))
        throw std::runtime_error(file.string() + ": " + image.message);
}

// The picture without transparency, and below it in white and black where it is to be seen.
Canvas withMaskBelow(const Canvas& picture) {
    Canvas both(picture.width, 2 * picture.height);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const Colour colour = picture.pixel(x, y);
            both.setPixel(x, y, {colour.r, colour.g, colour.b});
            both.setPixel(x, y + picture.height, rgb(colour.a < 0.5 ? 0x000000 : 0xffffff));
        }
    }
    return both;
}

// Puts the frames on shelves, the tallest first, and answers a texture that holds them.
Canvas pack(std::vector<Frame*> frames) {
    std::ranges::stable_sort(frames, std::greater{}, [](const Frame* frame) { return frame->kept.h; });
    double area = 0, widest = 0;
    for (const Frame* frame : frames) {
        area += (frame->kept.w + gap) * (frame->kept.h + gap);
        widest = std::max(widest, frame->kept.w + 2 * gap);
    }
    const double shelfLength = std::max(widest, std::min<double>(widestSheet, std::sqrt(area) * 1.1));

    Point next{gap, gap}, size{gap, gap};
    for (Frame* frame : frames) {
        if (next.x + frame->kept.w + gap > shelfLength) next = {gap, size.y};
        frame->place = next;
        next.x += frame->kept.w + gap;
        size = {std::max(size.x, next.x), std::max(size.y, next.y + frame->kept.h + gap)};
    }

    Canvas texture(int(size.x), int(size.y));
    for (const Frame* frame : frames) texture.draw(frame->canvas, frame->place - frame->kept.at(0, 0));
    return texture;
}
} // namespace

void writePicture(const fs::path& file, const Picture& picture) {
    const Canvas canvas = drawn(picture);
    if (picture.recipe.has("masked")) save(file, withMaskBelow(canvas));
    else save(file, canvas);
}

void writeSheet(const fs::path& file, const fs::path& texture, const Pictures& frames) {
    std::map<std::string, Frame> byRecipe; // frames that look alike share their place
    std::vector<Frame*> distinct;
    for (const auto& [name, picture] : frames) {
        const std::string recipe = picture.recipe.written();
        if (byRecipe.contains(recipe)) continue;
        Frame& frame = byRecipe.emplace(recipe, Frame{drawn(picture)}).first->second;
        frame.kept = frame.canvas.painted();
        distinct.push_back(&frame);
    }
    save(texture, pack(distinct));

    std::ofstream list(file);
    list << "<plist><dict>\n<key>texture</key><string>" << texture.filename().string()
         << "</string>\n<key>frames</key><dict>\n";
    for (const auto& [name, picture] : frames) {
        const auto& [canvas, kept, place] = byRecipe.at(picture.recipe.written());
        const std::pair<const char*, double> fields[] = {{"x", place.x},
                                                         {"y", place.y},
                                                         {"width", kept.w},
                                                         {"height", kept.h},
                                                         {"left", kept.x},
                                                         {"top", kept.y},
                                                         {"fullWidth", canvas.width},
                                                         {"fullHeight", canvas.height}};
        list << "<key>" << name << "</key><dict>";
        for (const auto& [key, value] : fields)
            list << "<key>" << key << "</key><integer>" << int(value) << "</integer>";
        list << "</dict>\n";
    }
    if (!(list << "</dict>\n</dict></plist>\n").flush())
        throw std::runtime_error(file.string() + " cannot be written");
}
