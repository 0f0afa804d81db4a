#include "host/SystemBox.h"

#include "engine/director.h"
#include "engine/label.h"
#include "engine/layer.h"
#include "engine/screen.h"

#include <SDL.h>

namespace {

constexpr Size buttonSize{140, 48};

Node* makeButton() {
    Node* const button = ColorLayer::create({90, 90, 96, 255}, buttonSize);
    button->ignoresAnchor = false;
    const bool chinese = Device::language() == Device::Language::chinese;
    button->addChild(Label::create(chinese ? "确定" : "OK"))->position = buttonSize.centre();
    return button;
}

Label* makeParagraph(const std::string& text, const std::string& font) {
    Label* const label = Label::create(text, font, 24);
    label->box = {640, 0};
    return label;
}

// One below the other, in the middle of the screen.
Node* stacked(std::initializer_list<Node*> rows) {
    constexpr float gap = 28;
    float height = -gap;
    for (const Node* row : rows) height += row->getContentSize().height + gap;

    Node* const page = ColorLayer::create({44, 44, 48, 255});
    Point top = Director::designSize().centre() + Point{0, height / 2};
    for (Node* row : rows) {
        row->anchor = Anchor::top;
        page->addChild(row)->position = top;
        top.y -= row->getContentSize().height + gap;
    }
    return page;
}

bool closes(const SDL_Event& event, const Node* button) {
    if (event.type == SDL_MOUSEBUTTONDOWN)
        return button->getWorldBox().contains(
            Screen::toWorld({float(event.button.x), float(event.button.y)}));
    if (event.type == SDL_KEYDOWN && !event.key.repeat) {
        const SDL_Keycode key = event.key.keysym.sym;
        return key == SDLK_RETURN || key == SDLK_KP_ENTER || key == SDLK_ESCAPE || key == SDLK_AC_BACK;
    }
    return event.type == SDL_FINGERDOWN &&
           SDL_GetTouchDeviceType(event.tfinger.touchId) == SDL_TOUCH_DEVICE_DIRECT;
}

} // namespace

void showSystemBox(const Device::MessageBox& box) {
    Node* const button = makeButton();
    Node* const page =
        stacked({makeParagraph(box.title, Fonts::bold), makeParagraph(box.text, Fonts::regular), button});

    // Only keys, mouse and fingers are taken from the queue: news of the window, and the wish to quit, wait
    // there for the game.
    while (!SDL_QuitRequested()) {
        for (SDL_Event event; SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_KEYDOWN, SDL_MULTIGESTURE) > 0;) {
            if (closes(event, button)) return;
        }
        Screen::show(page);
        SDL_Delay(30);
    }
}
