#include "host/Fingers.h"

#include "engine/device.h"
#include "engine/edit_box.h"
#include "engine/node.h"
#include "engine/scroll_view.h"
#include "engine/touches.h"
#include "host/Driver.h"

#include <SDL_keyboard.h>

#include <algorithm>

namespace {

struct Binding {
    SDL_Scancode key; // by its place, so that A and D lie side by side on every keyboard
    const char* button;
    int finger; // below those of the mouse and the screen
};

constexpr int thumb = -1; // for both directions

constexpr Binding bindings[] = {
    {SDL_SCANCODE_SPACE, "GoOn", -9},
    {SDL_SCANCODE_RETURN, "GoOn", -9},
    {SDL_SCANCODE_KP_ENTER, "GoOn", -9},
    {SDL_SCANCODE_J, "GoOn", -9}, // a story in a fight comes before the blow
    {SDL_SCANCODE_SPACE, "MainDeed", -9},
    {SDL_SCANCODE_RETURN, "MainDeed", -9},
    {SDL_SCANCODE_KP_ENTER, "MainDeed", -9},
    {SDL_SCANCODE_LEFT, "PadLeft", thumb},
    {SDL_SCANCODE_A, "PadLeft", thumb},
    {SDL_SCANCODE_RIGHT, "PadRight", thumb},
    {SDL_SCANCODE_D, "PadRight", thumb},
    {SDL_SCANCODE_J, "PadAttack", -2},
    {SDL_SCANCODE_K, "PadRoll", -3},
    {SDL_SCANCODE_1, "PadSkill1", -4},
    {SDL_SCANCODE_2, "PadSkill2", -5},
    {SDL_SCANCODE_3, "PadSkill3", -6},
    {SDL_SCANCODE_4, "PadSkill4", -7},
    {SDL_SCANCODE_Q, "PadMedicine", -8},
};

bool isStoryShown() { return Driver::find(Driver::Name{"GoOn"}); }

} // namespace

Node* Fingers::press(int finger, Point place) {
    const bool isNew = down.insert_or_assign(finger, place).second;
    if (isNew) return Touches::begin(finger, place);
    Touches::move(finger, place);
    return nullptr;
}

void Fingers::release(int finger) {
    if (const auto lifted = down.extract(finger)) Touches::end(finger, lifted.mapped());
}

void nameKeys() {
    for (const Binding& binding : bindings) {
        const std::string key = SDL_GetKeyName(SDL_GetKeyFromScancode(binding.key));
        if (key.size() == 1) Device::setKey(binding.button, key); // the arrows need no name
    }
}

void KeyFingers::press(SDL_Scancode key) {
    if (key == SDL_SCANCODE_ESCAPE) return Touches::pressEscape();
    for (const Binding& binding : bindings) {
        if (binding.key != key) continue;
        const Node* const button = Driver::find(Driver::Name{binding.button});
        if (binding.finger == thumb && (!button || isStoryShown())) waiting.push_back(key);
        if (!button) continue;
        held.insert(held.begin(), {key, binding.finger, button->getWorldBox().centre()});
        return void(fingers.press(held.front().finger, held.front().place));
    }
}

void KeyFingers::walkOn() {
    if (waiting.empty() || isStoryShown()) return;
    for (const SDL_Scancode key : std::vector(waiting)) {
        release(key);
        press(key);
    }
}

void KeyFingers::release(SDL_Scancode key) {
    std::erase(waiting, key);
    const auto released = std::ranges::find(held, key, &Held::key);
    if (released == held.end()) return;
    const int finger = released->finger;
    held.erase(released);

    const auto other = std::ranges::find(held, finger, &Held::finger);
    if (other == held.end()) fingers.release(finger);
    else fingers.press(finger, other->place);
}

void openNextEditBox() {
    std::vector<EditBox*> boxes;
    for (Node* node : Driver::nodes())
        if (auto* const box = dynamic_cast<EditBox*>(node); box && box->isShown()) boxes.push_back(box);
    if (boxes.empty()) return;

    const EditBox* const current = EditBox::opened();
    const Node* const form = (current ? current : boxes.back())->getParent();
    std::erase_if(boxes, [form](const EditBox* box) { return box->getParent() != form; });
    const auto found = std::ranges::find(boxes, current);
    const bool isLast = found == boxes.end() || found + 1 == boxes.end();
    (isLast ? boxes.front() : found[1])->open();
}

void turnWheel(Point place, float notches) {
    constexpr float notch = 60;
    ScrollView* list = nullptr;
    for (Node* node : Driver::nodes())
        if (auto* const view = dynamic_cast<ScrollView*>(node);
            view && view->isShown() && view->getWorldBox().contains(place))
            list = view;
    if (!list || list->direction != ScrollView::Direction::vertical) return;

    const Point offset = list->getOffset();
    const float top = list->getMinOffset().y, bottom = std::max(top, list->getMaxOffset().y);
    list->setOffset({offset.x, std::clamp(offset.y - notches * notch, top, bottom)});
}
