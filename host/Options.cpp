/*
 * Holds the help text and turns the command line into an Options value. parse walks the arguments
 * once and hands the value of an option to a reader, which answers nothing if the text will not
 * do. Problems are thrown as std::invalid_argument with a message that names the option, so the
 * caller gets either a complete result or none.
 */
#include "host/Options.h"

#include <fmt/format.h>

#include <stdexcept>

// A raw string, so the \n in the line about type is shown as a backslash and an n and does not
// break the line.
const char* const Options::usage = R"(Usage: game [OPTION]...

  --size WxH        of the window or the pictures, in pixels, each 16 to 8192 (as suits the display; pictures 960x640)
  --fullscreen      start on the whole screen; F11 goes there and back
  --lang en|zh      the language (Chinese where the system's is, else English)
  --data FOLDER     where settings, downloads and game.log go (~/.local/share/tarnix; with --drive a temporary one)
  --server URL      another configuration service, as http://HOST:PORT
  --seed N          the same chance in every run: 0 to 4294967295
  --drive FILE      no window: obey the lines of FILE, or of standard input for -
  --help            this text

The mouse is a finger, and its wheel scrolls. Tab goes to the next field. Escape closes what is open. Space and
Return go on in a story or a lesson, as J does, and press the red button of a talk, a form or a question.
In a fight the arrows or A and D walk, J strikes, K rolls, 1 to 4 are the skills, and Q takes a medicine.

With --drive, each line is answered with one line of JSON:

  step SECONDS         let time pass; it does so only here and in wait
  wait WHAT [SECONDS]  until WHAT is shown, for 10 s at most
  tree [WHAT]          describe the scene, or a part of it
  tap WHAT
  drag X Y X Y
  press N WHAT         finger N, from 1 on, goes down and stays; or it moves there
  release N
  type TEXT            into the open edit box; \n at its end is the Return key
  back
  key NAME             a key goes down and up, as Escape, Space or J
  shot FILE.png
  log                  what was logged since the last time
  quit

WHAT is a member name, a "text" in quotes, or X Y in design points from the lower left corner.
)";

// The limits stand in the usage too, and ./play reads them there.
static std::optional<Size> sizeIn(std::string_view text) {
    const std::size_t cross = text.find('x');
    // In 960x640 the cross is at 3, which leaves 960 and 640. A side of 15 or 8193 refuses the
    // whole size.
    if (cross == text.npos) return std::nullopt;
    const auto width = numberIn<int>(text.substr(0, cross)), height = numberIn<int>(text.substr(cross + 1));
    const auto sensible = [](std::optional<int> side) { return side && *side >= 16 && *side <= 8192; };
    if (!sensible(width) || !sensible(height)) return std::nullopt;
    return Size{float(*width), float(*height)};
}

static std::optional<Device::Language> languageIn(std::string_view text) {
    if (text == "en") return Device::Language::english;
    if (text == "zh") return Device::Language::chinese;
    return std::nullopt;
}

// Always succeeds; it gives plain texts the same shape as the readers that can fail. An empty text
// does not get here, as value refuses it first.
static std::optional<std::string> anyText(std::string_view text) { return std::string(text); }

// The program's own name must not be among the arguments, as the first is read as an option too.
// An option given twice keeps its last value, and --help does not stop the walk, so a wrong option
// after it still throws.
Options Options::parse(std::span<char*> arguments) {
    Options options;
    for (auto next = arguments.begin(); next != arguments.end();) {
        const std::string_view option = *next++;
        // Moves next past the value, so the loop goes on with the following option. A missing
        // value and an empty one are refused alike, and --lang --help fails because --help is read
        // as the language.
        const auto value = [&](auto read) {
            const std::string_view text = next == arguments.end() ? "" : *next++;
            if (text.empty()) throw std::invalid_argument(fmt::format("{} needs a value", option));
            if (const auto good = read(text)) return *good;
            throw std::invalid_argument(fmt::format("'{}' will not do for {}", text, option));
        };
        if (option == "--help") options.help = true;
        else if (option == "--fullscreen") options.fullScreen = true;
        else if (option == "--size") options.size = value(sizeIn);
        else if (option == "--lang") options.language = value(languageIn);
        else if (option == "--seed") options.seed = value(numberIn<std::uint32_t>);
        else if (option == "--data") options.dataFolder = value(anyText);
        else if (option == "--server") options.server = value(anyText);
        else if (option == "--drive") options.drive = value(anyText);
        else throw std::invalid_argument(fmt::format("'{}' is no option", option));
    }
    return options;
}
