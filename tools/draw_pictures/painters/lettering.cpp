// Pictures that are words or digits.
#include "chance.h"
#include "painters.h"
#include "patterns.h"

using namespace palette;

namespace {
// Takes letters laid out around their own origin and moves that origin to at. Light colours get a
// wide dark edge first and the fill second, so the fill hides the inner half of the edge. At size
// 40 the edge is 4.4 wide; at size 20 the floor of 2.4 takes over from 2.2.
void drawLetters(Canvas& canvas, const Path& letters, Point at, double size, Colour colour) {
    const Canvas::Scope scope(canvas);
    canvas.place(at);
    const bool dark = colour.r + colour.g + colour.b < 0.9;
    if (dark) { // ink needs no edge, only a fuller brush
        canvas.stroke(letters, colour, size * 0.015);
        canvas.fill(letters, colour);
        return;
    }
    canvas.stroke(letters, colour.darker(0.88), std::max(2.4, size * 0.11));
    canvas.fill(letters,
                Paint::flowing({0, -size * 0.8},
                               {0, size * 0.1},
                               {colour.lighter(0.7), colour.lighter(0.15), colour.darker(0.12)}));
}

// Splits UTF-8 into characters: a byte of the form 10xxxxxx joins the string before it, so the
// three bytes e4 b8 ad stay together. If such a byte comes first it opens a string of its own,
// since back() needs an element. Empty text gives an empty list.
std::vector<std::string> charactersOf(const std::string& text) {
    std::vector<std::string> characters;
    for (const char byte : text) {
        if ((byte & 0xc0) != 0x80 || characters.empty()) characters.emplace_back();
        characters.back() += byte;
    }
    return characters;
}
} // namespace

void writeText(Canvas& canvas, const std::string& text, Box box, Colour colour, Canvas::Face face) {
    // Measured at size 1, the bounds are ratios to the size. For a box of 100 by 30 and a unit of
    // 3 by 0.8, height allows 30 / 1.05 = 28.6 and width 32.1, so 28.6 wins. The floor of 1.05
    // stops low glyphs from being blown up.
    const Box unit = Canvas::letters(text, 1, face).bounds();
    const double size = std::min(box.h / std::max(unit.h + 0.1, 1.05), box.w / (unit.w + 0.12));
    const Path letters = Canvas::letters(text, size, face);
    drawLetters(canvas, letters, box.centre() - letters.bounds().centre(), size, colour);
}

void painters::lettering(Canvas& canvas, const Recipe& recipe) {
    const Colour colour = recipe.colour("colour", gold);
    Box box = canvas.box().inset(2);
    if (recipe.has("text.zh")) {
        // This strip must be cut from the full box before the next line shortens it for the main
        // text.
        writeText(canvas, recipe.text("text.zh"), box.part(0, 0.7, 1, 0.3), colour);
        box.h *= 0.69;
    }
    const auto lines =
        recipe.has("upright") ? charactersOf(recipe.text("text")) : split(recipe.text("text"), '~');
    for (size_t i = 0; i < lines.size(); ++i)
        writeText(canvas, lines[i], box.part(0, double(i) / lines.size(), 1, 1.0 / lines.size()), colour);
    canvas.halo(recipe.colour("glow", black.faded(0.5)), recipe.has("glow") ? 5 : 2);
}

void painters::digits(Canvas& canvas, const Recipe& recipe) {
    const auto characters = charactersOf(recipe.text("text", "0123456789"));
    // Empty text makes this infinite, but then the loop below does not run.
    const double share = 1.0 / characters.size();
    for (size_t i = 0; i < characters.size(); ++i) {
        const Box cell = recipe.has("upright") ? canvas.box().part(0, i * share, 1, share)
                                               : canvas.box().part(i * share, 0, share, 1);
        const double size = std::min(cell.h * 1.05, cell.w * 1.42);
        const Path letters = Canvas::letters(characters[i], size, Canvas::Face::Sans);
        const Canvas::Scope scope(canvas);
        canvas.clip(Path::rounded(cell));
        // Across, each glyph is centred by its own bounds; down, the offset depends on size alone,
        // so digits of one size share a baseline.
        drawLetters(canvas,
                    letters,
                    cell.centre() + Point{-letters.bounds().centre().x, size * 0.37},
                    size,
                    recipe.colour("colour", gold));
    }
}

// A stamp in seal paste, which never takes evenly.
void painters::seal(Canvas& canvas, const Recipe& recipe) {
    const Box box = canvas.box().inset(canvas.box().shorter() * recipe.number("margin", 0.05));
    canvas.fill(Path::rounded(box, box.shorter() * 0.12), recipe.colour("colour", cinnabar));
    canvas.stroke(Path::rounded(box.inset(box.shorter() * 0.08), box.shorter() * 0.07),
                  paper.faded(0.85),
                  std::max(1.0, box.shorter() * 0.025));
    const Box room = box.inset(box.shorter() * 0.17);
    const auto lines = split(recipe.text("text"), '~');
    for (size_t i = 0; i < lines.size(); ++i) {
        const Box line = room.part(0, double(i) / lines.size(), 1, 1.0 / lines.size());
        const Path letters = Canvas::letters(lines[i], 1);
        const Canvas::Scope scope(canvas);
        // The call made last acts on the letters first: their centre goes to the origin, is
        // scaled, then lands in the middle of the line.
        canvas.place(line.centre(),
                     std::min(line.w / letters.bounds().w, line.h / std::max(1.0, letters.bounds().h)));
        canvas.place(letters.bounds().centre() * -1);
        canvas.fill(letters, white);
    }
    // Runs after border and letters so that they wear too. The factor falls from 1 where ramp
    // gives 0 to 0.5 where it gives 1.
    for (int y = 0; y < canvas.height; ++y)
        for (int x = 0; x < canvas.width; ++x)
            canvas.setPixel(x, y, canvas.pixel(x, y).faded(1 - 0.5 * ramp(0.66, 0.85, noise(x * 7, y * 7))));
}

void painters::placeholder(Canvas& canvas, const Recipe& recipe) {
    plate(canvas, {{{"colour", "slate/85"}}});
    const Box box = canvas.box().inset(4);
    writeText(canvas, recipe.text("text"), {box.x, box.centre().y - 8, box.w, 16}, paper, Canvas::Face::Sans);
}
