/*
 * Turns lines of text into calls on the driver and writes each result back as one line of JSON.
 * run reads a line, and obey looks up its first word in a table and hands the rest to that
 * command's method, which takes its arguments off from the left. What is wrong with a line is
 * thrown by refuse and becomes an "error" answer in obey, so a bad line does not end the session.
 * The commands share one driver, so fingers and time carry over from line to line.
 */
#include "host/DriveSession.h"

#include "engine/clock.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/layer.h"
#include "engine/screen.h"
#include "engine/utf8.h"
#include "host/Options.h"

#include <SDL_keyboard.h>
#include <fmt/format.h>
#include <json/json.h>

#include <cmath>
#include <istream>
#include <map>
#include <ostream>
#include <stdexcept>

namespace {

// Reading a line. Each take… removes what it has read.

[[noreturn]] void refuse(const std::string& why) { throw std::runtime_error(why); }

std::string_view trimmed(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    return text;
}

std::string_view takeWord(std::string_view& text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    const std::string_view word = text.substr(0, text.find(' '));
    // Drops one space after the word as well; min covers a word that ends the text. Further spaces
    // stay, so that type can keep the leading ones of its text.
    text.remove_prefix(std::min(word.size() + 1, text.size()));
    return word;
}

double takeNumber(std::string_view& text) {
    const std::string_view word = takeWord(text);
    const auto number = numberIn<double>(word);
    // Written as a negated less-than so that NaN, which is not less than anything, is refused too.
    // The bound also keeps the number within the range of the float that takePoint makes of it.
    if (!number || !(std::abs(*number) < 1e9)) refuse(fmt::format("a number is needed, not '{}'", word));
    return *number;
}

double takeSeconds(std::string_view& text) {
    const double seconds = takeNumber(text);
    if (seconds < 0) refuse("time does not go backwards");
    return seconds;
}

int takeFinger(std::string_view& text) {
    const std::string_view word = takeWord(text);
    const auto finger = numberIn<int>(word);
    // Zero is kept back because the driver taps and drags with that finger.
    if (!finger || *finger < 1) refuse(fmt::format("a finger's number from 1 on is needed, not '{}'", word));
    return *finger;
}

// The braces guarantee that X is read before Y; as arguments of a function call the two reads
// could run in either order.
Point takePoint(std::string_view& text) { return {float(takeNumber(text)), float(takeNumber(text))}; }

Driver::What takeWhat(std::string_view& text) {
    text = trimmed(text);
    if (text.empty()) refuse("a name, a \"text\" or X Y is needed");
    if (text.starts_with('"')) {
        const std::size_t closing = text.rfind('"'); // the last: the text may have quotes of its own
        // rfind comes back with the opening quote if there is no other. From "a "b" c" 5 the text
        // is a "b" c, and the 5 is left for wait.
        if (closing == 0) refuse("the closing quote is missing");
        const Driver::Text quoted{std::string(text.substr(1, closing - 1))};
        text.remove_prefix(closing + 1);
        return quoted;
    }
    // The first word alone decides. After 12 a second number must follow, so 12 by itself is
    // refused and not looked up as a name.
    if (numberIn<double>(text.substr(0, text.find(' ')))) return takePoint(text);
    return Driver::Name{std::string(takeWord(text))};
}

void expectNoMore(std::string_view text) {
    if (!trimmed(text).empty()) refuse(fmt::format("'{}' is too much", trimmed(text)));
}

Driver::What onlyWhat(std::string_view text) {
    const Driver::What what = takeWhat(text);
    expectNoMore(text);
    return what;
}

// Gives a point as it is, and a node as the centre of its box. onlyWhat gets a copy of the view,
// so the message can still quote the whole text.
Point onlyPlace(std::string_view text) {
    const Driver::What what = onlyWhat(text);
    if (const auto* const place = std::get_if<Point>(&what)) return *place;
    const Node* const node = Driver::find(what);
    if (!node) refuse(fmt::format("no {} is shown", trimmed(text)));
    return node->getWorldBox().centre();
}

// Writing an answer

using Fields = std::initializer_list<std::pair<const char*, Json::Value>>;

Json::Value object(Fields fields) {
    Json::Value value(Json::objectValue);
    for (const auto& [key, field] : fields) value[key] = field;
    return value;
}

Json::Value list(std::initializer_list<Json::Value> items) {
    Json::Value value(Json::arrayValue);
    for (const Json::Value& item : items) value.append(item);
    return value;
}

// JSON is UTF-8, whatever the game was sent.
std::string mended(std::string_view text) {
    std::string whole;
    while (!text.empty()) {
        // Must come before take, which moves text on. A valid character is copied byte for byte,
        // and a broken byte becomes one U+FFFD.
        const std::string_view bytes = Utf8::first(text, 1);
        whole += Utf8::take(text) == Utf8::broken ? "\uFFFD" : bytes;
    }
    return whole;
}

Json::Value describe(const Driver::Taken& taken) {
    if (!taken) return object({{"taken", {}}});
    return object(
        {{"taken", object({{"kind", taken->kind}, {"name", mended(taken->name)}, {"tag", taken->tag}})}});
}

// Describes the whole branch below the node, hidden children included. The empty list is there so
// that a leaf has "children" too.
Json::Value describe(const Node* node) {
    const Rect box = node->getWorldBox();
    Json::Value value = object({{"kind", Driver::kindOf(node)},
                                {"name", mended(node->name)},
                                {"tag", node->tag},
                                {"text", mended(node->shownText())},
                                {"visible", node->isShown()},
                                {"enabled", node->acceptsInput()},
                                {"rect", list({box.x, box.y, box.width, box.height})},
                                {"children", list({})}});
    for (const Node* child : node->getChildren()) value["children"].append(describe(child));
    return value;
}

} // namespace

void DriveSession::run(std::istream& commands, std::ostream& answers) {
    Json::StreamWriterBuilder style;
    style["indentation"] = "";
    style["emitUTF8"] = true;
    // With "decimal" the 4 counts places after the point: 1.23456 is written as 1.2346. Otherwise
    // it would count significant digits.
    style["precisionType"] = "decimal";
    style["precision"] = 4;

    Director::frame(0); // the first scene enters
    // hasEnded is asked before getline, so that after quit has been answered the loop does not
    // block on input for one more line.
    for (std::string line; answers && !Director::hasEnded() && std::getline(commands, line);) {
        if (line.ends_with('\r')) line.pop_back();
        // endl flushes, which matters to a program that waits for this answer before it sends its
        // next line.
        answers << Json::writeString(style, obey(line)) << std::endl;
    }
}

// The try spans the whole body, so a std::exception from the driver is answered as well. An empty
// line has an empty word, which is no command, and so gets its error: lines and answers stay
// paired.
Json::Value DriveSession::obey(std::string_view line) try {
    static const std::map<std::string_view, Json::Value (DriveSession::*)(std::string_view)> commands{
        {"step", &DriveSession::step},
        {"wait", &DriveSession::wait},
        {"tree", &DriveSession::tree},
        {"tap", &DriveSession::tap},
        {"drag", &DriveSession::drag},
        {"press", &DriveSession::press},
        {"release", &DriveSession::release},
        {"type", &DriveSession::type},
        {"back", &DriveSession::back},
        {"key", &DriveSession::key},
        {"shot", &DriveSession::shot},
        {"log", &DriveSession::log},
        {"quit", &DriveSession::quit},
    };
    const std::string_view word = takeWord(line);
    if (!commands.contains(word)) refuse(fmt::format("'{}' is no command", word));
    return (this->*commands.at(word))(line);
} catch (const std::exception& failure) {
    return object({{"error", mended(failure.what())}});
}

Json::Value DriveSession::step(std::string_view arguments) {
    const double seconds = takeSeconds(arguments);
    expectNoMore(arguments);
    driver.step(seconds);
    return object({{"time", Clock::elapsed()}});
}

Json::Value DriveSession::wait(std::string_view arguments) {
    const Driver::What what = takeWhat(arguments);
    const double seconds = trimmed(arguments).empty() ? Driver::defaultWait : takeSeconds(arguments);
    expectNoMore(arguments);
    // Looked up afresh before each frame and after the last, so a node that is shown already is
    // found without any time passing.
    const bool found = driver.waitUntil([&] { return Driver::find(what) != nullptr; }, seconds);
    return object({{"found", found}, {"time", Clock::elapsed()}});
}

Json::Value DriveSession::tree(std::string_view arguments) {
    if (trimmed(arguments).empty()) {
        if (!Director::runningScene()) refuse("no scene is running");
        return describe(Director::runningScene());
    }
    const Driver::What what = onlyWhat(arguments);
    if (const Node* const shown = Driver::find(what)) return describe(shown);
    // Reached only if no shown node matches. The first hidden match in drawing order is then
    // described, where find would have preferred the topmost.
    for (const Node* hidden : Driver::nodes()) {
        if (Driver::matches(hidden, what)) return describe(hidden);
    }
    refuse(fmt::format("there is no {}", trimmed(arguments)));
}

Json::Value DriveSession::tap(std::string_view arguments) {
    return describe(driver.tap(onlyPlace(arguments)));
}

Json::Value DriveSession::drag(std::string_view arguments) {
    const Point from = takePoint(arguments), to = takePoint(arguments);
    expectNoMore(arguments);
    return describe(driver.drag(from, to));
}

Json::Value DriveSession::press(std::string_view arguments) {
    const int finger = takeFinger(arguments);
    return describe(driver.press(finger, onlyPlace(arguments)));
}

Json::Value DriveSession::release(std::string_view arguments) {
    const int finger = takeFinger(arguments);
    expectNoMore(arguments);
    driver.release(finger);
    return object({});
}

Json::Value DriveSession::type(std::string_view arguments) {
    std::string text(arguments);
    // A line cannot hold a line feed, so a backslash and an n at the very end stand for one;
    // elsewhere they are typed as they are.
    if (text.ends_with("\\n")) text.replace(text.size() - 2, 2, "\n");
    return describe(driver.type(text));
}

Json::Value DriveSession::back(std::string_view arguments) {
    expectNoMore(arguments);
    return describe(driver.back());
}

Json::Value DriveSession::key(std::string_view arguments) {
    const std::string name(trimmed(arguments));
    const SDL_Scancode code = SDL_GetScancodeFromName(name.c_str());
    if (code == SDL_SCANCODE_UNKNOWN) refuse(fmt::format("'{}' is no key", name));
    driver.strike(code);
    return object({});
}

Json::Value DriveSession::shot(std::string_view arguments) {
    const std::string file(trimmed(arguments));
    if (file.empty()) refuse("the name of a file is needed");
    // Opened at the first shot, so a session without pictures needs no screen. A failure leaves
    // the flag false, and the next shot tries again.
    if (!screenIsOpen) screenIsOpen = Screen::openOffscreen(screenPixels);
    const Image picture = screenIsOpen ? driver.shot() : Image{};
    if (picture.pixels.empty()) refuse("nothing can be drawn here; the log says why");
    if (!Files::writeSafely(file, picture.toPng())) refuse(file + " cannot be written");
    return object({{"size", list({picture.width, picture.height})}});
}

Json::Value DriveSession::log(std::string_view arguments) {
    expectNoMore(arguments);
    Json::Value answer = object({{"lines", list({})}});
    for (const std::string& line : logCapture.take()) answer["lines"].append(mended(line));
    return answer;
}

Json::Value DriveSession::quit(std::string_view) {
    Director::end();
    return object({});
}
