#include "engine/fonts.h"

#include "engine/files.h"
#include "engine/log_file.h"
#include "engine/sdl_surface.h"
#include "engine/utf8.h"

#include <SDL_ttf.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <utility>

namespace {

constexpr int unitsPerEm = 1000;              // of the font's design: at this size its advances are exact
constexpr float middleAboveBaseline = 0.375f; // of capitals and of Chinese alike, in ems
constexpr float lineSpacing = 1.2f;           // the font's own 1.45 is too tall for buttons and rows

bool isWide(char32_t character) { return character >= 0x2E80; }

bool isInvisible(char32_t character) {
    return (character < ' ' && character != '\t') || character == 0x7F || character == 0xFEFF;
}

// For good. Through a plain stream each glyph would cost a dozen calls to the system.
SDL_RWops* mapped(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    const auto length = file < 0 ? 0 : lseek(file, 0, SEEK_END);
    void* const bytes = length > 0 ? mmap(nullptr, length, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    if (file >= 0) close(file);
    return bytes == MAP_FAILED ? SDL_RWFromFile(path.c_str(), "rb") : SDL_RWFromConstMem(bytes, int(length));
}

TTF_Font* openFace(const std::string& path) {
    constexpr long simplifiedChinese = 2; // among the faces of the collection
    return TTF_OpenFontIndexRW(mapped(path), true, 16, simplifiedChinese);
}

// One cut of the font. The file is opened when first needed, and read only where it is needed.
class Face {
public:
    explicit Face(std::string file) : file(std::move(file)) {}

    int advance(char32_t character) {
        if (character >= 0x4E00 && character <= 0x9FFF) return unitsPerEm; // as all ideographs
        if (isInvisible(character)) return 0;
        if (character == '\t') character = ' ';

        const auto [entry, isNew] = advances.try_emplace(character, unitsPerEm / 2);
        if (TTF_Font* const sized = isNew ? atSize(unitsPerEm) : nullptr)
            TTF_GlyphMetrics32(sized, character, nullptr, nullptr, nullptr, nullptr, &entry->second);
        return entry->second;
    }

    // What brings two letters closer together, such as the T and the o of "To".
    int kerning(char32_t left, char32_t right) {
        if (left < firstKerned || left > lastKerned || right < firstKerned || right > lastKerned) return 0;
        std::int16_t& known = kernings[(left - firstKerned) * kernedLetters + right - firstKerned];
        if (known == unmeasured) {
            const int apart = 2 * advance(' ') + advance(left) + advance(right);
            const char pair[] = {' ', char(left), char(right), ' ', '\0'}; // spaces: no letter juts out of it
            int together = apart;
            if (TTF_Font* const sized = atSize(unitsPerEm)) TTF_SizeUTF8(sized, pair, &together, nullptr);
            known = std::int16_t(together - apart);
        }
        return known;
    }

    TTF_Font* atSize(float pixels) {
        // Sizes are whole points, 72 to the inch; so at 9 pixels an inch they are eighths of a pixel.
        constexpr int stepsPerPixel = 8, dotsPerInch = 72 / stepsPerPixel;
        if (!std::exchange(opened, true)) open();
        const int steps = int(std::lround(pixels * stepsPerPixel));
        if (font && std::exchange(currentSteps, steps) != steps)
            TTF_SetFontSizeDPI(font, steps, dotsPerInch, dotsPerInch);
        return font;
    }

private:
    static constexpr char32_t firstKerned = '!', lastKerned = '~',
                              kernedLetters = lastKerned - firstKerned + 1;
    static constexpr std::int16_t unmeasured = INT16_MAX;

    void open() {
        if (!TTF_WasInit()) TTF_Init();
        font = Files::load("fonts/" + file, openFace);
        // Fitted to the pixels in height only, a line is as wide as its advances and kernings say.
        if (font) TTF_SetFontHinting(font, TTF_HINTING_LIGHT_SUBPIXEL);
        else logFault("Font %s cannot be opened: %s", file.c_str(), TTF_GetError());
    }

    std::string file;
    bool opened = false;
    TTF_Font* font = nullptr;
    int currentSteps = 0;
    std::unordered_map<char32_t, int> advances;
    std::vector<std::int16_t> kernings = std::vector(kernedLetters * kernedLetters, unmeasured);
};

Face& faceOf(const std::string& font) {
    static auto& regular = *new Face("NotoSansCJK-Regular.ttc");
    static auto& bold = *new Face("NotoSansCJK-Bold.ttc");
    return font.find("Bold") == font.npos ? regular : bold;
}

bool mayBreakBetween(char32_t before, char32_t after) {
    constexpr std::u32string_view neverFirst = U" ,.!?:;)]%，。、！？：；）】》」』”’…",
                                  neverLast = U"([（【《「『“‘";
    if (after == ' ') return false;
    if (before == ' ') return true;
    if (neverFirst.find(after) != neverFirst.npos || neverLast.find(before) != neverLast.npos) return false;
    return isWide(before) || isWide(after);
}

// Removes the first line of a paragraph. Spaces at a break belong to neither line.
Fonts::Line takeLine(std::string_view& paragraph, Face& face, float size, float width) {
    struct Extent {
        std::size_t bytes = 0;
        std::int64_t units = 0;
    };
    const auto points = [&](std::int64_t units) { return float(double(units) * size / unitsPerEm); };

    Extent taken, inked;    // so far, and that without the spaces at its end
    Extent atBreak;         // what was inked at the last place where the line may end
    std::size_t resume = 0; // where the next line would then begin
    char32_t previous = 0;

    for (std::string_view rest = paragraph; !rest.empty();) {
        const char32_t character = Utf8::take(rest);
        const int advance = face.advance(character) + face.kerning(previous, character);
        if (width > 0 && inked.bytes > 0 && character != ' ') {
            const bool overflows = points(taken.units + advance) > width;
            if (mayBreakBetween(previous, character) || (overflows && resume == 0)) {
                atBreak = inked;
                resume = taken.bytes;
            }
            if (overflows) {
                const Fonts::Line line{paragraph.substr(0, atBreak.bytes), points(atBreak.units)};
                paragraph.remove_prefix(resume);
                return line;
            }
        }
        taken = {paragraph.size() - rest.size(), taken.units + advance};
        if (character != ' ') inked = taken;
        previous = character;
    }
    if (width > 0 && points(taken.units) > width) taken = inked;
    return {std::exchange(paragraph, {}).substr(0, taken.bytes), points(taken.units)};
}

// As the font library wants it: valid, and without control characters.
std::string printable(std::string_view text) {
    std::string clean;
    while (!text.empty()) {
        const std::string_view before = text;
        const char32_t character = Utf8::take(text);
        if (character == Utf8::broken) clean += "\uFFFD";
        else if (character == '\t') clean += ' ';
        else if (!isInvisible(character)) clean += before.substr(0, before.size() - text.size());
    }
    return clean;
}

} // namespace

bool Fonts::has(char32_t character) {
    TTF_Font* const any = faceOf(bold).atSize(unitsPerEm);
    return !any || TTF_GlyphIsProvided32(any, character);
}

float Fonts::lineHeight(float size) { return std::round(size * lineSpacing); }

std::vector<Fonts::Line>
Fonts::breakLines(std::string_view text, const std::string& font, float size, float width) {
    std::vector<Line> lines;
    if (text.empty() || !(size > 0)) return lines;
    Face& face = faceOf(font);
    for (std::size_t start = 0; start <= text.size();) {
        std::string_view paragraph = text.substr(start, text.find('\n', start) - start);
        start += paragraph.size() + 1;
        do lines.push_back(takeLine(paragraph, face, size, width));
        while (!paragraph.empty());
    }
    return lines;
}

Size Fonts::measure(std::string_view text, const std::string& font, float size, float width) {
    Size all;
    for (const Line& line : breakLines(text, font, size, width)) {
        all.width = std::max(all.width, std::ceil(line.width));
        all.height += lineHeight(size);
    }
    return all;
}

Fonts::Lettering Fonts::draw(std::string_view line, const std::string& font, float pixelSize) {
    const std::string text = printable(line);
    TTF_Font* const sized = !text.empty() && pixelSize >= 1 ? faceOf(font).atSize(pixelSize) : nullptr;
    if (!sized) return {};
    return {takeImage(TTF_RenderUTF8_Blended(sized, text.c_str(), {255, 255, 255, 255})).value_or(Image{}),
            float(TTF_FontAscent(sized)) - middleAboveBaseline * pixelSize};
}
