#include "engine/screen.h"

#include "engine/canvas.h"
#include "engine/director.h"
#include "engine/driver_excuses.h"
#include "engine/log_file.h"
#include "engine/node.h"
#include "engine/texture.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

namespace {

struct Output {
    SDL_Window* window = nullptr; // the offscreen kind has one too, which nobody sees
    SDL_Renderer* renderer = nullptr;
    bool videoStarted = false;
    bool visible = false;
};
constinit Output output;

bool fail(const char* what, const char* why) {
    logFault("No %s: %s", what, why);
    Screen::close();
    return false;
}

// Where there is no display SDL goes on with a driver that shows nothing, which only who asks for it wants.
bool fellBackToNothing() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return (driver == "offscreen" || driver == "dummy") && !SDL_GetHint(SDL_HINT_VIDEODRIVER);
}

// 960 x 640, or a whole multiple where a dense display has room for it. On a small one the window and its
// title bar fill, in the same shape, what the desktop leaves free.
SDL_Rect usualPlace() {
    SDL_Rect room{0, 0, 960, 800}, left{};
    SDL_GetDisplayBounds(0, &room);
    if (const int times = std::min(room.w / 960, room.h / 800))
        return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, 960 * times, 640 * times};

    SDL_GetDisplayUsableBounds(0, &left);
    if (!SDL_RectEmpty(&left)) room = left; // with several displays some desktops name only another one
    constexpr int titleBar = 40;
    room.y += titleBar;
    room.h -= titleBar;
    const int part = std::min({320, room.w / 3, room.h / 2});
    return {room.x + (room.w - 3 * part) / 2, room.y + (room.h - 2 * part) / 2, 3 * part, 2 * part};
}

// SDL tries its renderers from the best to its own software one.
bool open(const std::string& title, Size size, bool visible) {
    const char* const what = visible ? "window" : "offscreen picture";
    Screen::close();
    [[maybe_unused]] const DriverExcuses excuses;

    if (!visible) {
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // nobody would read the quit event that they make
    }
    // Where SDL 3 answers for SDL 2, it would take the window's size for pixels of a dense display.
    SDL_SetHintWithPriority("SDL_VIDEO_WAYLAND_SCALE_TO_DISPLAY", "0", SDL_HINT_OVERRIDE);
    output.videoStarted = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    if (!visible) SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    if (!output.videoStarted) return fail(what, SDL_GetError());
    if (visible && fellBackToNothing()) return fail(what, "there is no display");

    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    const Uint32 flags = visible ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : 0;
    SDL_Rect place{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.width), int(size.height)};
    if (size == Size{}) place = usualPlace();
    output.window = SDL_CreateWindow(
        title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, place.w, place.h, flags);
    if (output.window) output.renderer = SDL_CreateRenderer(output.window, -1, 0);
    if (!output.renderer) return fail(what, SDL_GetError());

    if (!SDL_WINDOWPOS_ISCENTERED(place.x)) {
        SDL_PumpEvents(); // only now does it know of its title bar
        SDL_SetWindowPosition(output.window, place.x, place.y);
    }
    if (visible) SDL_RenderSetVSync(output.renderer, true);
    output.visible = visible;
    return true;
}

bool ensureOpen() { return output.renderer || Screen::openOffscreen(Director::designSize()); }

// The design size, as large as it fits, in the middle of the screen.
struct Letterbox {
    float scale;
    Rect pixels;
};

Letterbox letterbox() {
    const Size screen = Screen::size(), design = Director::designSize();
    const float scale = std::min(screen.width / design.width, screen.height / design.height);
    const float width = std::round(design.width * scale), height = std::round(design.height * scale);
    return {
        scale,
        {std::floor((screen.width - width) / 2), std::floor((screen.height - height) / 2), width, height}};
}

void paint(Node* root, const Letterbox& box, std::uint8_t groundAlpha) {
    SDL_SetRenderDrawColor(output.renderer, 0, 0, 0, groundAlpha);
    SDL_RenderClear(output.renderer);
    Canvas canvas(output.renderer, box.pixels, box.scale);
    if (root) root->visit(canvas);
}

Image readBack(Size size) {
    Image image = Image::filled(int(size.width), int(size.height));
    const int pitch = image.width * int(sizeof(Rgba));
    if (SDL_RenderReadPixels(output.renderer, nullptr, SDL_PIXELFORMAT_RGBA32, image.pixels.data(), pitch) !=
        0)
        logFault("The picture cannot be read back: %s", SDL_GetError());
    return image;
}

// Blending onto a clear ground leaves colours multiplied by their alpha, and added light without any.
Rgba unmultiplied(Rgba pixel) {
    const std::uint8_t alpha = std::max({pixel.r, pixel.g, pixel.b, pixel.a});
    if (alpha == 0) return {};
    const auto scaled = [&](std::uint8_t channel) {
        return std::uint8_t((channel * 255 + alpha / 2) / alpha);
    };
    return {scaled(pixel.r), scaled(pixel.g), scaled(pixel.b), alpha};
}

} // namespace

bool Screen::openWindow(const std::string& title, Size size) { return open(title, size, true); }
bool Screen::openOffscreen(Size size) { return open({}, size, false); }

void Screen::close() {
    Texture::withdrawAll();
    if (output.renderer) SDL_DestroyRenderer(output.renderer);
    if (output.window) SDL_DestroyWindow(output.window);
    if (output.videoStarted) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    output = {};
}

SDL_Window* Screen::window() { return output.visible ? output.window : nullptr; }
SDL_Renderer* Screen::renderer() { return output.renderer; }

Size Screen::size() {
    int width = 0, height = 0;
    if (!output.renderer || SDL_GetRendererOutputSize(output.renderer, &width, &height) != 0)
        return Director::designSize();
    return {float(width), float(height)};
}

Point Screen::toWorld(Point inWindow) {
    // On a dense display a window has more pixels than its events count.
    int width = 0;
    if (output.window) SDL_GetWindowSize(output.window, &width, nullptr);
    const Point pixel = width > 0 ? inWindow * (size().width / float(width)) : inWindow;
    const Letterbox box = letterbox();
    return Point{pixel.x - box.pixels.x, box.pixels.y + box.pixels.height - pixel.y} / box.scale;
}

void Screen::show(Node* root) {
    if (!output.renderer) return;
    paint(root, letterbox(), 255);
    SDL_RenderPresent(output.renderer);
}

Image Screen::capture(Node* root) {
    if (!ensureOpen()) return {};
    paint(root, letterbox(), 255);
    Image image = readBack(size());
    for (Rgba& pixel : image.pixels) pixel.a = 255;
    return image;
}

Image Screen::render(Node* node, Size wanted) {
    const Size size{std::ceil(wanted.width), std::ceil(wanted.height)};
    if (Rect::of(size).isEmpty() || !ensureOpen()) return {};
    const std::unique_ptr<SDL_Texture, void (*)(SDL_Texture*)> target(
        SDL_CreateTexture(output.renderer,
                          SDL_PIXELFORMAT_RGBA32,
                          SDL_TEXTUREACCESS_TARGET,
                          int(size.width),
                          int(size.height)),
        SDL_DestroyTexture); // which also turns the renderer back to the screen
    if (!target || SDL_SetRenderTarget(output.renderer, target.get()) != 0) {
        logFault("No picture of %g x %g can be drawn: %s", size.width, size.height, SDL_GetError());
        return {};
    }
    paint(node, {1, Rect::of(size)}, 0);
    Image image = readBack(size);
    std::ranges::transform(image.pixels, image.pixels.begin(), unmultiplied);
    return image;
}
