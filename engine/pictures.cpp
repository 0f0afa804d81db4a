#include "engine/pictures.h"

#include "engine/director.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/log_file.h"
#include "engine/plist.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <map>
#include <unordered_map>

namespace {

// Textures and the frames cut from them. A single picture is a sheet with one frame.
struct Sheet {
    std::vector<Ref<Texture>> textures;
    std::unordered_map<std::string, Ref<SpriteFrame>> frames;
    std::uint64_t lastAsked = 0;

    bool isUsed() const {
        std::size_t holders = 0;
        for (const Texture* texture : textures) holders += texture->holderCount();
        return holders > textures.size() + frames.size() ||
               std::ranges::any_of(frames, [](const auto& named) { return named.second->holderCount() > 1; });
    }

    std::size_t bytes() const {
        std::size_t pixels = 0;
        for (const Texture* texture : textures)
            pixels += std::size_t(texture->getSize().width * texture->getSize().height);
        return pixels * sizeof(Rgba);
    }
};

using Shelf = std::map<std::string, Sheet>;

struct Store {
    Shelf sheets, kept;
    Shelf files;              // by full path, since a download may come to hide what was shipped
    std::uint64_t sweeps = 0; // how often the unused were dropped: the clock of `lastAsked`

    std::array<Shelf*, 3> shelves() { return {&sheets, &kept, &files}; }
};

Store& store() {
    static auto& one = *new Store;
    return one;
}

Sheet* ask(Shelf& shelf, const std::string& name) {
    const auto found = shelf.find(name);
    if (found == shelf.end()) return nullptr;
    found->second.lastAsked = store().sweeps;
    return &found->second;
}

SpriteFrame* findSingle(Shelf& shelf, const std::string& name) {
    const Sheet* const single = ask(shelf, name);
    return single ? single->frames.begin()->second : nullptr;
}

SpriteFrame* addSingle(Shelf& shelf, const std::string& name, Texture* texture) {
    SpriteFrame* const frame = SpriteFrame::create(texture);
    shelf[name] = {{frame->texture}, {{name, frame}}, store().sweeps};
    return frame;
}

// A PNG tells it in its first bytes, a JPEG anywhere.
std::optional<Size> sizeInFile(const std::string& path) {
    char head[32];
    const std::size_t length = std::ifstream(path, std::ios::binary).read(head, sizeof head).gcount();
    if (const std::optional<Size> size = Image::measure({head, length})) return size;
    return Image::measure(Files::readPath(path).value_or(""));
}

// Null, and a log line, for what is no picture.
Texture* textureOfFile(const std::string& name) {
    Texture* const texture = Files::load(name, [&](const std::string& path) -> Texture* {
        const std::optional<Size> size = sizeInFile(path);
        if (!size) return nullptr;
        return Texture::create(*size, [name] { return Image::load(name).value_or(Image{}); });
    });
    if (!texture)
        logFault("Picture %s is %s",
                 name.c_str(),
                 Files::exists(name) ? "no PNG or JPEG that can be read" : "missing");
    return texture;
}

// The textures in a sheet's picture file.
class TextureFile {
public:
    explicit TextureFile(std::string bytes) : bytes(std::move(bytes)) {}

    // Null unless the frame's bytes lie within the file, and begin as a picture does.
    Texture* textureOf(const Plist& frame) {
        const std::size_t start = byteCount(frame, "start", 0);
        if (start >= bytes.size()) return nullptr;
        Texture*& texture = byStart[start];
        if (texture) return texture;

        const std::size_t rest = bytes.size() - start, length = byteCount(frame, "length", rest);
        if (length > rest) return nullptr;
        std::string encoded = bytes.substr(start, length);
        const std::optional<Size> size = Image::measure(encoded);
        if (!size) return nullptr;
        texture = Texture::create(
            *size, [encoded = std::move(encoded)] { return Image::decode(encoded).value_or(Image{}); });
        textures.emplace_back(texture);
        return texture;
    }

    std::vector<Ref<Texture>> textures;

private:
    static std::size_t byteCount(const Plist& frame, std::string_view key, std::size_t fallback) {
        const Plist* const value = frame.find(key);
        return value ? std::strtoul(value->text.c_str(), nullptr, 10) : fallback;
    }

    const std::string bytes;
    std::unordered_map<std::size_t, Texture*> byStart;
};

// Null unless the frame lies within its texture, and within its own full size.
SpriteFrame* readFrame(const Plist& entry, Texture* texture) {
    static constexpr float unreadable = -1, longestSide = 8192;
    const auto number = [&](std::string_view key, float fallback) {
        const Plist* const value = entry.find(key);
        if (!value) return fallback;
        const std::vector<float> numbers = value->numbers();
        return numbers.size() == 1 ? numbers[0] : unreadable;
    };
    const auto liesWithin = [](Rect rect, Size size) {
        return std::min({rect.x, rect.y, rect.width, rect.height}) >= 0 && rect.right() <= size.width &&
               rect.top() <= size.height && std::max(size.width, size.height) <= longestSide;
    };

    if (!texture) return nullptr;
    const Size whole = texture->getSize();
    const Rect rect{
        number("x", 0), number("y", 0), number("width", whole.width), number("height", whole.height)};
    SpriteFrame* const frame = SpriteFrame::create(texture, rect);
    frame->trimmed = {number("left", 0), number("top", 0)};
    frame->fullSize = {number("fullWidth", rect.width), number("fullHeight", rect.height)};
    return liesWithin(rect, whole) && liesWithin(frame->untrimmed(), frame->fullSize) ? frame : nullptr;
}

std::optional<Sheet> cut(const Plist& frames, const std::string& picturePath, const std::string& file) {
    TextureFile textureFile(Files::readPath(picturePath).value_or(""));
    Sheet sheet{.lastAsked = store().sweeps};
    for (const Plist& entry : frames.entries) {
        SpriteFrame* const frame = readFrame(entry, textureFile.textureOf(entry));
        if (!frame) {
            logFault(
                "Sheet %s: frame %s has no picture, or impossible measures", file.c_str(), entry.key.c_str());
            return {};
        }
        sheet.frames.emplace(entry.key, frame);
    }
    sheet.textures = std::move(textureFile.textures);
    return sheet;
}

std::optional<Sheet> readSheet(const std::string& file) {
    const auto plist = Plist::load(file);
    if (!plist) return {};
    const Plist *const picture = plist->find("texture"), *const frames = plist->find("frames");
    if (!picture || !frames) {
        logFault("Sheet %s names no texture or no frames", file.c_str());
        return {};
    }
    return Files::load(file.substr(0, file.rfind('/') + 1) + picture->text,
                       [&](const std::string& path) { return cut(*frames, path, file); });
}

} // namespace

SpriteFrame* Pictures::find(const std::string& name) {
    if (SpriteFrame* const frame = findInSheets(name)) return frame;
    if (SpriteFrame* const frame = findKept(name)) return frame;

    if (SpriteFrame* const frame = findSingle(store().files, Files::fullPath(name))) return frame;
    Texture* const texture = textureOfFile(name);
    return texture ? addSingle(store().files, Files::fullPath(name), texture) : nullptr;
}

bool Pictures::exists(const std::string& name) {
    return findInSheets(name) || findKept(name) || Files::exists(name);
}

SpriteFrame* Pictures::findInSheets(const std::string& name) {
    for (auto& [file, sheet] : store().sheets) {
        const auto found = sheet.frames.find(name);
        if (found == sheet.frames.end()) continue;
        sheet.lastAsked = store().sweeps;
        return found->second;
    }
    return nullptr;
}

SpriteFrame* Pictures::findKept(const std::string& name) { return findSingle(store().kept, name); }

SpriteFrame* Pictures::keep(const std::string& name, Image image) {
    return addSingle(store().kept, name, Texture::create(std::move(image)));
}

bool Pictures::loadSheet(const std::string& plist) {
    if (ask(store().sheets, plist)) return true;
    auto sheet = Files::load(plist, [&](const std::string&) { return readSheet(plist); });
    if (sheet) store().sheets[plist] = std::move(*sheet);
    return sheet.has_value();
}

void Pictures::dropSheet(const std::string& plist) { store().sheets.erase(plist); }

static void sweepAfterFrame(std::vector<Shelf*> shelves) {
    Director::afterFrame([shelves = std::move(shelves), sweep = ++store().sweeps] {
        for (Shelf* shelf : shelves) {
            std::erase_if(*shelf, [&](const auto& named) {
                return named.second.lastAsked < sweep && !named.second.isUsed();
            });
        }
    });
}

void Pictures::dropUnused() { sweepAfterFrame({&store().sheets, &store().kept, &store().files}); }
void Pictures::dropUnusedPictures() { sweepAfterFrame({&store().kept, &store().files}); }

void Pictures::logLoaded() {
    for (const Shelf* shelf : store().shelves()) {
        for (const auto& [name, sheet] : *shelf) {
            logLine("%s: %zu KB%s", name.c_str(), sheet.bytes() / 1024, sheet.isUsed() ? "" : ", unused");
        }
    }
    logLine("Pictures in all: %zu KB, in the renderer %zu KB",
            loadedBytes() / 1024,
            Texture::bytesInRenderer() / 1024);
}

std::size_t Pictures::loadedBytes() {
    std::size_t bytes = 0;
    for (const Shelf* shelf : store().shelves()) {
        for (const auto& [name, sheet] : *shelf) bytes += sheet.bytes();
    }
    return bytes;
}
