#include "host/Window.h"

#include "engine/clock.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/layer.h"
#include "engine/screen.h"
#include "engine/utf8.h"
#include "host/SystemBox.h"

#include <memory>
#include <stdexcept>

namespace {

constexpr int mouseFinger = 0;

Point inWorld(float x, float y) { return Screen::toWorld({x, y}); }

SDL_Rect inWindow(Rect world) {
    const Point corner = inWorld(0, 0), unit = inWorld(1, 1) - corner; // unit.y is negative
    return {int((world.x - corner.x) / unit.x),
            int((world.top() - corner.y) / unit.y),
            int(world.width / unit.x),
            int(world.height / -unit.y)};
}

void toggleFullScreen() {
    const bool isFull = SDL_GetWindowFlags(Screen::window()) & SDL_WINDOW_FULLSCREEN;
    SDL_SetWindowFullscreen(Screen::window(), isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void pasteInto(EditBox* box) {
    // A Russian key has typed its letter, too, which follows it at once.
    SDL_Event next;
    if (SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 &&
        next.type == SDL_TEXTINPUT)
        SDL_PeepEvents(&next, 1, SDL_GETEVENT, SDL_TEXTINPUT, SDL_TEXTINPUT);
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    if (text) box->type(text.get());
}

// A key gives one character of an alphabet, or in Arabic a lam with its alef. What else comes in words or is
// Chinese, an input method has composed; and these marks it gives for ' and ".
bool isComposed(std::string_view text) {
    const std::size_t ofOneKey = text.starts_with("\u0644") ? 2 : 1;
    if (Utf8::length(text) > ofOneKey || std::string_view("‘’“”").find(text) != text.npos) return true;
    const char32_t letter = Utf8::take(text);
    return letter >= 0x2E80 && !(letter >= 0xFB00 && letter < 0xFF00); // there the Arabic forms stand
}

void typeInto(EditBox* box, std::string_view text) {
    if (!box->password || !isComposed(text)) return box->type(text);
    // Else "314" would stay of "woaini1314", and no dot would tell: he begins anew, without the input method.
    box->text.clear();
    const bool chinese = Device::language() == Device::Language::chinese;
    box->placeholder = chinese ? "请切换到英文输入" : "No input method here";
    box->close();
}

} // namespace

Window::Window(const std::string& title, Size size, bool fullScreen)
    : launchSize(size == Size{} ? Director::designSize() : size) {
    // Or each finger would come twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1"); // the input method shows what is being composed
    if (!Screen::openWindow(title, size))
        throw std::runtime_error("No window can be opened here; --drive plays without one");

    SDL_PumpEvents();
    SDL_FlushEvent(SDL_WINDOWEVENT); // while it was set up it may have been hidden, which is no leaving

    if (fullScreen) {
        toggleFullScreen();
        SDL_DisplayMode desktop;
        if (SDL_GetDesktopDisplayMode(SDL_GetWindowDisplayIndex(Screen::window()), &desktop) == 0)
            launchSize = {float(desktop.w), float(desktop.h)};
    }
    Device::setMessageBoxShower([](const Device::MessageBox& box) {
        Touches::cancelAll(); // the fingers will lift over the box
        showSystemBox(box);
    });
    Director::setPresenter([](Scene* scene) { Screen::show(scene); });
    nameKeys();
}

Window::~Window() {
    Director::setPresenter({});
    Device::setMessageBoxShower({});
    Screen::close();
}

void Window::forwardInput() {
    // What a tap does may be done only when the frame ends, so the next one waits for that.
    const auto isLift = [](const SDL_Event& event) {
        return event.type == SDL_MOUSEBUTTONUP || event.type == SDL_FINGERUP;
    };
    const double now = Clock::elapsed();
    SDL_PumpEvents();
    SDL_Event event{};
    while (!isLift(event) && SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) > 0)
        handle(event);
    if (!isLift(event)) allSeenAt = now;
    keys.walkOn();
    forwardMoves();
    followEditBox();

    // On Wayland who waits for the display gets few frames a second out of sight, and a fight goes by frames.
    const bool isFightAlone = areKeysElsewhere && Director::needsKeys;
    if (isFightAlone != std::exchange(wasFightAlone, isFightAlone))
        SDL_RenderSetVSync(Screen::renderer(), !isFightAlone);
    const bool rests = isOutOfSight ? !Director::goesOnUnseen || !Director::goesOnUnseen()
                                    : isFightAlone && Director::needsKeys();
    if (rests) Director::enterBackground();
}

void Window::handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT:
        return Director::end();
    case SDL_APP_WILLENTERBACKGROUND:
        return Director::enterBackground();
    case SDL_APP_DIDENTERFOREGROUND:
        return Director::enterForeground();
    case SDL_WINDOWEVENT:
        return handleWindow(event.window);

    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT) return;
        forwardMoves();
        if (event.button.state == SDL_PRESSED) {
            // This click only brings the game back. SDL 2 keeps it to itself, SDL 3 on X11 does not; and
            // without a window manager the keys do not follow it.
            if (areKeysElsewhere) return returnToGame();
            Touches::beginByHand(mouseFinger, inWorld(event.button.x, event.button.y), allSeenAt);
        } else {
            Touches::end(mouseFinger, inWorld(event.button.x, event.button.y));
        }
        return;
    case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK)
            moves[mouseFinger] = inWorld(event.motion.x, event.motion.y);
        return;
    case SDL_MOUSEWHEEL:
        return turnWheel(inWorld(event.wheel.mouseX, event.wheel.mouseY), event.wheel.preciseY);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return handleTouch(event.tfinger);

    case SDL_KEYDOWN:
        return handleKey(event.key);
    case SDL_KEYUP:
        return keys.release(event.key.keysym.scancode);
    case SDL_TEXTINPUT:
        if (EditBox* const box = EditBox::opened()) typeInto(box, event.text.text);
        return;
    }
}

// A new size needs nothing from here: the screen asks for it when it draws.
void Window::handleWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN: // also by a change of the desktop
        isOutOfSight = true;
        return;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_SHOWN:
        isOutOfSight = false;
        return Director::enterForeground();
    case SDL_WINDOWEVENT_EXPOSED: // another window has moved away
        if (Director::isInBackground()) Screen::show(Director::runningScene());
        return;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        areKeysElsewhere = true;
        return;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        return returnToGame();
    }
}

void Window::returnToGame() {
    isOutOfSight = areKeysElsewhere = false;
    Director::enterForeground();
}

void Window::handleTouch(const SDL_TouchFingerEvent& event) {
    if (SDL_GetTouchDeviceType(event.touchId) != SDL_TOUCH_DEVICE_DIRECT) return; // a touchpad is the mouse
    int width = 0, height = 0;
    SDL_GetWindowSize(Screen::window(), &width, &height);
    const Point place = inWorld(event.x * width, event.y * height);

    const auto [entry, isNew] = fingers.try_emplace(event.fingerId, lastFinger + 1);
    lastFinger += isNew;
    const int finger = entry->second;
    if (event.type == SDL_FINGERMOTION) {
        moves[finger] = place;
        return;
    }
    forwardMoves();
    if (event.type == SDL_FINGERDOWN) {
        Touches::beginByHand(finger, place, allSeenAt);
    } else {
        fingers.erase(entry);
        Touches::end(finger, place);
    }
}

void Window::handleKey(const SDL_KeyboardEvent& event) {
    const SDL_Keycode key = event.keysym.sym;
    EditBox* const box = EditBox::opened();
    // Where that key has no Latin letter, its place counts.
    const bool isV = key == SDLK_v || (key > 127 && event.keysym.scancode == SDL_SCANCODE_V);
    const bool paste =
        (isV && (event.keysym.mod & KMOD_CTRL)) || (key == SDLK_INSERT && (event.keysym.mod & KMOD_SHIFT));

    if (box && key == SDLK_BACKSPACE) box->pressBackspace();
    else if (box && paste) pasteInto(box);
    else if (event.repeat) return;
    else if (box && (key == SDLK_RETURN || key == SDLK_KP_ENTER)) box->pressReturn();
    else if (key == SDLK_TAB) openNextEditBox();
    else if (box && (key == SDLK_ESCAPE || key == SDLK_AC_BACK)) box->close();
    else if (key == SDLK_AC_BACK) {
        keys.press(SDL_SCANCODE_ESCAPE);
        keys.release(SDL_SCANCODE_ESCAPE);
    } else if (key == SDLK_F11) toggleFullScreen();
    else if (!box) keys.press(event.keysym.scancode);
}

void Window::forwardMoves() {
    for (const auto& [finger, place] : std::exchange(moves, {})) Touches::move(finger, place);
}

// An input method shows its candidates beside the box, and only while there is one to type into.
void Window::followEditBox() {
    const EditBox* const box = EditBox::opened();
    if (box) {
        const SDL_Rect place = inWindow(box->getWorldBox());
        SDL_SetTextInputRect(&place);
    }
    if (box && !SDL_IsTextInputActive()) SDL_StartTextInput();
    if (!box && SDL_IsTextInputActive()) SDL_StopTextInput();
}
