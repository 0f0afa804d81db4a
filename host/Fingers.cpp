/*
 * Keeps track of the fingers that are down, and lets keys act as fingers that rest on buttons.
 * KeyFingers::press finds the topmost shown button bound to the key, notes it in held and puts the
 * binding's finger on it; release uses held to see whether another key still needs that finger.
 * Directions pressed too early stay in waiting until walkOn, which has to be called each frame,
 * presses them again. Tab and the wheel choose their target by the drawing order of the nodes.
 */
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
    const char* button;
    int finger;                               // below those of the mouse and the screen
    std::initializer_list<SDL_Scancode> keys; // by their place, so that A and D lie side by side everywhere

    bool has(SDL_Scancode key) const { return std::ranges::count(keys, key) > 0; }
};

constexpr int thumb = -1; // for both directions
constexpr int answering = -9;

// A key may stand in several rows: the button that is shown on top decides, not the order here.
// Left and right share a finger, so the thumb is on one of them at a time.
constexpr Binding bindings[] = {
    {"GoOn",
     answering,
     {SDL_SCANCODE_SPACE, SDL_SCANCODE_RETURN, SDL_SCANCODE_KP_ENTER, SDL_SCANCODE_ESCAPE, SDL_SCANCODE_J}},
    {"Dismiss",
     answering,
     {SDL_SCANCODE_SPACE, SDL_SCANCODE_RETURN, SDL_SCANCODE_KP_ENTER, SDL_SCANCODE_ESCAPE}},
    {"MainDeed", answering, {SDL_SCANCODE_SPACE, SDL_SCANCODE_RETURN, SDL_SCANCODE_KP_ENTER}},
    {"WayOut", answering, {SDL_SCANCODE_ESCAPE}},
    {"PadLeft", thumb, {SDL_SCANCODE_LEFT, SDL_SCANCODE_A}},
    {"PadRight", thumb, {SDL_SCANCODE_RIGHT, SDL_SCANCODE_D}},
    {"PadAttack", -2, {SDL_SCANCODE_J}},
    {"PadRoll", -3, {SDL_SCANCODE_K}},
    {"PadSkill1", -4, {SDL_SCANCODE_1}},
    {"PadSkill2", -5, {SDL_SCANCODE_2}},
    {"PadSkill3", -6, {SDL_SCANCODE_3}},
    {"PadSkill4", -7, {SDL_SCANCODE_4}},
    {"PadMedicine", -8, {SDL_SCANCODE_Q}},
};

bool isStoryShown() { return Driver::find(Driver::Name{"GoOn"}); }

bool isWithin(const Node* node, const Node* branch) {
    while (node && node != branch) node = node->getParent();
    return node;
}

} // namespace

Node* Fingers::press(int finger, Point place) {
    // second is false for a finger that is down already. Its new place is stored all the same,
    // because release ends the touch there.
    const bool isNew = down.insert_or_assign(finger, place).second;
    if (isNew) return Touches::begin(finger, place);
    Touches::move(finger, place);
    return nullptr;
}

void Fingers::release(int finger) {
    if (const auto lifted = down.extract(finger)) Touches::end(finger, lifted.mapped());
}

void nameKeys() {
    for (const Binding& binding : bindings)
        for (const SDL_Scancode code : binding.keys) {
            // Gives the letter at that place on the present layout: on a French keyboard the place
            // of A is named Q.
            const std::string key = SDL_GetKeyName(SDL_GetKeyFromScancode(code));
            if (key.size() == 1) Device::setKey(binding.button, key); // the arrows need no name
        }
}

const Node* KeyFingers::press(SDL_Scancode key) {
    if (EditBox* const box = EditBox::opened(); box && key == SDL_SCANCODE_ESCAPE) {
        box->close();
        return box;
    }

    const auto bindingOf = [key](const Node* node) {
        return std::ranges::find_if(
            bindings, [&](const Binding& one) { return node->name == one.button && one.has(key); });
    };
    const Node* const button =
        Driver::find([&](const Node* node) { return bindingOf(node) != std::end(bindings); });

    const auto isDirection = [key](const Binding& one) { return one.finger == thumb && one.has(key); };
    // While a story is shown the direction waits even if its arrow was found, as the touch may
    // land on the story instead.
    if ((!button || isStoryShown()) && std::ranges::any_of(bindings, isDirection)) waiting.push_back(key);
    if (!button) return key == SDL_SCANCODE_ESCAPE ? Touches::pressBack() : nullptr;

    held.insert(held.begin(), {key, bindingOf(button)->finger, button->getWorldBox().centre()});
    const auto& [_, finger, place] = held.front();
    const Node* const taker = fingers.press(finger, place);
    // Whatever lies over the button is not what the key means.
    if (!taker || isWithin(button, taker) || isWithin(taker, button)) return taker;
    // Cancelled, not ended, so that what lies on top does not get a finished tap. The key stays in
    // held, and its release still lifts the finger.
    Touches::cancel(finger);
    return nullptr;
}

void KeyFingers::walkOn() {
    if (waiting.empty() || isStoryShown()) return;
    // Goes over a copy, because release erases from waiting and press may add the key again if its
    // arrow is still not shown. release comes first, or a key that is in held already would be
    // entered twice.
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

    // With A held and then D, letting go of D moves the thumb back to the left arrow. Only the
    // last key on a finger lifts it.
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
    // Boxes with the same parent make up a form. Of three, the second leads to the third and the
    // third back to the first; if none is open, the first is next.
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
    // max keeps the bounds in order, which clamp requires. With top at 0 and the offset at 100,
    // two notches up give 100 - 120 = -20, which becomes 0.
    const float top = list->getMinOffset().y, bottom = std::max(top, list->getMaxOffset().y);
    list->setOffset({offset.x, std::clamp(offset.y - notches * notch, top, bottom)});
}
