/*
 * Turns painted recipes into files: single pictures as PNG, and sheets as a list of frames beside
 * one file that holds their PNGs end to end. Both ways go through drawn, which paints, and asPng,
 * which packs; writeSheet lets addFrame trim each different frame and note where its bytes begin.
 * Errors are thrown, for the caller to collect.
 */
#include "output.h"

#include "painters.h"

#include <libdeflate.h>

#include <fstream>
#include <memory>

namespace fs = std::filesystem;

namespace {
Canvas drawn(const Picture& picture) {
    try {
        return paint(picture.recipe);
    } catch (const std::exception& error) {
        throw std::runtime_error(picture.origin + ": " + error.what());
    }
}

std::string bigEndian(size_t number) {
    return {char(number >> 24), char(number >> 16), char(number >> 8), char(number)};
}

// The length leaves out the four letters of the kind, but the checksum covers them: "IEND" alone
// has length 0.
std::string chunk(const std::string& kindAndData) {
    return bigEndian(kindAndData.size() - 4) + kindAndData +
           bigEndian(libdeflate_crc32(0, kindAndData.data(), kindAndData.size()));
}

std::string deflated(const std::string& bytes) {
    constexpr int level = 3;
    // Each thread keeps a packer of its own, since one must not be used by two at once, and making
    // a new one for each picture would be wasteful.
    thread_local const std::unique_ptr<libdeflate_compressor, decltype(&libdeflate_free_compressor)> packer(
        libdeflate_alloc_compressor(level), libdeflate_free_compressor);
    std::string packed(libdeflate_zlib_compress_bound(packer.get(), bytes.size()), '\0');
    packed.resize(
        libdeflate_zlib_compress(packer.get(), bytes.data(), bytes.size(), packed.data(), packed.size()));
    return packed;
}

// With alpha and without filters: the form that the game decodes fastest.
std::string asPng(const Canvas& canvas) {
    using namespace std::string_literals;
    const std::vector<uint8_t> bytes = canvas.bytes();
    const size_t rowLength = 4 * size_t(canvas.width);
    std::string rows;
    rows.reserve(bytes.size() + canvas.height);
    // PNG wants a byte before each row that names its filter; 0 is none.
    for (size_t start = 0; start < bytes.size(); start += rowLength)
        (rows += '\0').append(reinterpret_cast<const char*>(&bytes[start]), rowLength);

    // The header's end contains zero bytes, at which a plain literal would be cut off; hence the
    // "s". It says 8 bits a channel, red, green, blue and alpha.
    return "\x89PNG\r\n\x1A\n" +
           chunk("IHDR" + bigEndian(canvas.width) + bigEndian(canvas.height) + "\x08\x06\0\0\0"s) +
           chunk("IDAT" + deflated(rows)) + chunk("IEND");
}

void save(const fs::path& file, const std::string& bytes) {
    fs::create_directories(file.parent_path());
    // Flushing here brings a full disk to light; the stream's destructor would keep silent about
    // it.
    if (!(std::ofstream(file, std::ios::binary) << bytes).flush())
        throw std::runtime_error(file.string() + " cannot be written");
}

// The picture without transparency, and below it in white and black where it is to be seen.
Canvas withMaskBelow(const Canvas& picture) {
    Canvas both(picture.width, 2 * picture.height);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const Colour colour = picture.pixel(x, y);
            both.setPixel(x, y, {colour.r, colour.g, colour.b});
            // The mask knows no halves: an alpha of 0.5 or more is white, anything less black.
            both.setPixel(x, y + picture.height, rgb(colour.a < 0.5 ? 0x000000 : 0xffffff));
        }
    }
    return both;
}

// Adds the frame, trimmed, to the sheet's textures, and answers its entry in the list.
std::string addFrame(std::string& textures, const Canvas& whole) {
    const Box kept = whole.painted();
    Canvas trimmed(int(kept.w), int(kept.h));
    trimmed.draw(whole, {-kept.x, -kept.y});
    const std::string png = asPng(trimmed);

    // The start is the length so far, so it must be taken before the PNG is added: after a first
    // one of 900 bytes the second starts at 900. Left, top and the full size tell where the
    // trimmed part belongs in the whole frame.
    const std::pair<std::string, size_t> fields[] = {{"start", textures.size()},
                                                     {"length", png.size()},
                                                     {"left", size_t(kept.x)},
                                                     {"top", size_t(kept.y)},
                                                     {"fullWidth", whole.width},
                                                     {"fullHeight", whole.height}};
    textures += png;
    std::string entry = "<dict>";
    for (const auto& [key, value] : fields)
        entry += "<key>" + key + "</key><integer>" + std::to_string(value) + "</integer>";
    return entry + "</dict>\n";
}
} // namespace

void writePicture(const fs::path& file, const Picture& picture) {
    Canvas painted = drawn(picture);
    const Canvas canvas = picture.recipe.has("masked") ? withMaskBelow(painted) : std::move(painted);
    // Tested after the mask is added, as that makes the sheet opaque. The bytes are PNG whatever
    // the extension says.
    if (file.extension() == ".jpg" && !canvas.isOpaque())
        throw std::runtime_error(picture.origin + ": a .jpg must cover its whole sheet");
    save(file, asPng(canvas));
}

void writeSheet(const fs::path& file, const fs::path& textureFile, const Pictures& frames) {
    std::map<std::string, std::string> entryByRecipe; // frames that look alike share their texture
    std::string textures, entries;
    for (const auto& [name, picture] : frames) {
        // Keyed by the recipe without name or origin. An empty entry is one just made, whose frame
        // is still to be drawn.
        std::string& entry = entryByRecipe[picture.recipe.written()];
        if (entry.empty()) entry = addFrame(textures, drawn(picture));
        entries += "<key>" + name + "</key>" + entry;
    }
    // Goes first, so that the list is not replaced if the textures cannot be written. The list
    // names them without a folder, so both files must lie side by side.
    save(textureFile, textures);
    save(file,
         "<plist><dict>\n<key>texture</key><string>" + textureFile.filename().string() +
             "</string>\n<key>frames</key><dict>\n" + entries + "</dict>\n</dict></plist>\n");
}
