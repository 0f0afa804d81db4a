/*
 * Plays somebody who does not know the game: looks for what can be touched, picks something by
 * chance and by how little it has been tried, and does it through the hands. Each deed answers a
 * line of text that says what was done. The counts of taps, and what was learnt about where a tap
 * leads, live on from one call to the next, so roaming drifts towards what is new. Heading home
 * keeps counts of its own and favours buttons that sound like a way out.
 */
#include "tests/stories/Stranger.h"

#include "BattleScene/SubLayer/BattleUILayer.h"
#include "Community/Control/ItemSprite.h"
#include "Community/Farmland/WareHouse.h"
#include "Controlls/QzBaseTouchSprite.h"
#include "Controlls/QzContainLayer.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Utility/LocalLanguage.h"
#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/scroll_view.h"
#include "engine/touches.h"

#include <fmt/format.h>

#include <regex>

namespace {

template <class... Kinds> bool isOneOf(const Node* node) { return (dynamic_cast<const Kinds*>(node) || ...); }

std::vector<Node*> touchables() {
    std::vector<Node*> nodes = Driver::nodes();
    std::erase_if(nodes, [](const Node* node) { return !node->isTouchEnabled() || !node->isOnStage(); });
    return nodes;
}

// The first layer that takes a touch wherever it is, or null.
const Node* frontWall(const std::vector<Node*>& nodes) {
    const Node* front = nullptr;
    for (const Node* node : nodes) {
        // The layers named below swallow touches too, but are not taken for walls, so the buttons
        // behind them stay in the choice.
        if (!node->swallowsTouches || !isOneOf<Layer>(node)) continue;
        if (isOneOf<ScrollView, QzContainLayer, WareHouse, QzTutorialLayer, BattleUILayer>(node)) continue;
        if (!front || Touches::isAskedBefore(node, front)) front = node;
    }
    return front;
}

// The nearest list above the node whose window does not contain the place, or null if the place is
// in view or there is no list.
const Node* listThatHides(const Node* node, Point place) {
    for (const Node* above = node->getParent(); above; above = above->getParent())
        if (isOneOf<ScrollView>(above) && !above->getWorldBox().contains(place)) return above;
    return nullptr;
}

std::string kindOfButton(const Node* button) {
    std::string kind = button->name.empty() ? Driver::kindOf(button) : button->name;
    // Stops before the topmost node, which would be the same for everybody. A button "buy" in a
    // ShopRow of a ShopLayer becomes "buy in ShopRow in ShopLayer".
    for (const Node* above = button->getParent(); above->getParent(); above = above->getParent())
        if (const std::string name = Driver::kindOf(above); name != "Node" && name != "NinePatch")
            kind += " in " + name;
    return kind;
}

std::string captionOn(const Node* node) {
    std::string caption = node->shownText();
    for (const Node* child : node->getChildren()) caption += captionOn(child);
    return caption;
}

// They tell the rows under one tab from those under another. Numbers change too often.
std::string wordsBeside(const Node* button) {
    // What is typed into a box must not turn it into another button, so its words are left out.
    if (isOneOf<EditBox>(button)) return {};
    if (const auto* const icon = dynamic_cast<const ItemSprite*>(button)) return std::to_string(icon->itemId);
    const bool isInRow = Driver::kindOf(button->getParent()).ends_with("Row");
    std::string words = captionOn(isInRow ? button->getParent() : button);
    // "Level 12" and "Level 13" both become "Level ", so a button keeps its identity, and its
    // count of taps, when a number on it moves.
    std::erase_if(words, [](char letter) { return letter >= '0' && letter <= '9'; });
    return words.substr(0, 30);
}

} // namespace

// Looking

bool Stranger::isCovered(int touchPriority) {
    const Node* const wall = frontWall(touchables());
    return wall && wall->getTouchPriority() < touchPriority;
}

std::vector<Stranger::Button> Stranger::buttonsInReach() {
    const std::vector<Node*> nodes = touchables();
    const Node* const wall = frontWall(nodes);

    std::vector<Button> buttons;
    std::map<std::string, int> counts;
    for (const Node* node : nodes) {
        if ((wall && Touches::isAskedBefore(wall, node)) || !node->acceptsInput()) continue;
        if (!isOneOf<Control, QzBaseTouchSprite>(node) || !node->visible) continue;

        const Point place = node->toWorld(node->getTouchRect().centre());
        const Node* const list = listThatHides(node, place);
        if (!(list ? list : node)->isShown()) continue; // a list hides the rows outside its window

        const std::string kind = kindOfButton(node);
        // These share one identity without a number. A tap on one then counts for its siblings,
        // and counts twice, as identity and kind are the same key.
        const bool onlyShowsTip = kind.find("RewardSlots") != kind.npos; // one of them will do
        const std::string identity =
            onlyShowsTip ? kind : fmt::format("{} #{} {}", kind, ++counts[kind], wordsBeside(node));
        // A button outside its list's window is in reach if the list can be dragged. Without such
        // a list, the place has to be on the screen.
        if (list ? list->isTouchEnabled() : Rect::of(Director::designSize()).contains(place))
            buttons.push_back({identity, kind, node, place, list});
    }
    return buttons;
}

// Choosing

// The taps on its kind count a little, so that a list of a hundred rows holds nobody up.
float Stranger::staleness(const Button& button) {
    // Tapped twice itself, with 24 taps on its kind, a button stands at 2 + 2 = 4, and an
    // untouched sibling at 2.
    const float own = float(taps[button.identity]) + float(taps[button.kind]) / 12;
    const auto behind = stalenessBehind.find(button.identity);
    return behind == stalenessBehind.end() ? own : std::min(own, behind->second);
}

void Stranger::learnWhereLastTapLed(const std::vector<Button>& buttons) {
    constexpr float detour = 0.3f;
    float freshest = std::numeric_limits<float>::max();
    std::set<std::string> seen;
    for (const Button& button : buttons) {
        // Looks only at buttons that were not there before the tap. Each step on the way adds 0.3,
        // so something fresh two taps away still draws, but less than the same thing one tap away.
        if (!seenBefore.contains(button.identity)) freshest = std::min(freshest, staleness(button) + detour);
        seen.insert(button.identity);
    }
    // With nothing new the value stays at the maximum, and staleness falls back on the button's
    // own count. Emptying lastTapped keeps a later drag or stroll from being credited to this
    // button.
    if (!lastTapped.empty()) stalenessBehind[std::exchange(lastTapped, {})] = freshest;
    seenBefore = std::move(seen);
}

std::string Stranger::roam() {
    std::vector<Button> buttons = buttonsInReach();
    // While nothing is in reach the lesson waits, as the screen that the tap led to may not be
    // there yet.
    if (!buttons.empty()) learnWhereLastTapLed(buttons);
    if (EditBox::opened() && dice.below(8) != 0) return type();

    // Taken out at once, so the pull lasts for a single turn after typing. In two of three cases
    // the button nearest to the field is tapped, which adds nothing to the counts.
    if (const auto field = std::exchange(typedAt, {}); field && dice.below(3) != 0) {
        std::erase_if(buttons,
                      [](const Button& one) { return one.hidingList || isOneOf<EditBox>(one.node); });
        const auto distance = [&](const Button& one) { return (one.place - *field).length(); };
        if (!buttons.empty()) return tap(std::ranges::min(buttons, {}, distance));
    }

    // Of a hundred, 1 is the back key, 3 drag, 14 stroll, 5 tap anywhere and 77 choose a button.
    // When a wall covers the street, the 14 go to choosing as well.
    const int whim = dice.below(100);
    if (whim < 1) return hands.back(), "presses the back key";
    if (whim < 4) return drag();
    if (whim > 85 && !isCovered(0)) return stroll();
    if (whim < 9 || buttons.empty()) return tapAnywhere();

    std::map<float, const Button*> byStaleness;
    // The chance of up to 0.5 mixes buttons that are about equally stale. Those that need
    // scrolling first start 0.5 behind.
    for (const Button& button : buttons)
        byStaleness[staleness(button) + dice.between(0, 0.5f) + (button.hidingList ? 0.5f : 0)] = &button;
    const Button* choice = byStaleness.begin()->second;
    if (choice->hidingList) {
        // Copied, because the buttons are gathered anew below and choice then points into a list
        // that is gone.
        const std::string identity = choice->identity, kind = choice->kind;
        ++taps[identity], ++taps[kind]; // whether or not the list will show it
        scrollTo(*choice);
        buttons = buttonsInReach();
        const auto found = std::ranges::find(buttons, identity, &Button::identity);
        if (found == buttons.end() || found->hidingList) return "looks for " + identity;
        // Taken back, since the tap below counts it again. A button that the list fails to show
        // keeps the count, and so loses its pull in time.
        --taps[identity], --taps[kind];
        choice = &*found;
    }
    ++taps[lastTapped = choice->identity];
    ++taps[choice->kind];
    return tap(*choice);
}

std::string Stranger::headHome() {
    static const std::regex wayOut(
        "close|cancel|return|leave|quit|exit|backgame|btn_screen|start|enter|create", std::regex::icase);
    std::vector<Button> buttons = buttonsInReach();
    std::erase_if(buttons, std::mem_fn(&Button::hidingList));
    // One turn in six is left to chance, so that a button that leads nowhere cannot hold him for
    // good.
    if (buttons.empty() || dice.below(6) == 0) return tapAnywhere();

    std::map<float, const Button*> byPromise;
    for (const Button& button : buttons) {
        const bool looksRight = std::regex_search(button.node->name, wayOut) ||
                                captionOn(button.node) == LocalLanguage::getLocalString("word_ok");
        const int tried = tapsOnWayHome[button.kind];
        // A promising kind has a lead of three taps: after three it is level with an untried other
        // one, and after four it falls behind.
        byPromise[float(tried) + dice.between(0, 0.9f) - (looksRight ? 3 : 0)] = &button;
    }
    const Button& choice = *byPromise.begin()->second;
    ++tapsOnWayHome[choice.kind];
    return tap(choice);
}

// Doing

std::string Stranger::tap(const Button& button) {
    const std::string deed = "taps " + button.identity;
    hands.tap(button.place);
    return deed;
}

std::string Stranger::tapAnywhere() {
    const Point place = anywhere();
    const Driver::Taken taken = hands.tap(place);
    return fmt::format(
        "taps {:.0f} {:.0f}: {}", place.x, place.y, taken ? taken->kind + " " + taken->name : "");
}

void Stranger::scrollTo(const Button& button) {
    // Drags from the middle of the list by the opposite of the button's offset. With the middle at
    // 320 and the button at 500, the finger goes to 140 and should bring the button to the middle.
    const Point middle = button.hidingList->getWorldBox().centre();
    hands.drag(middle, middle - (button.place - middle));
}

// Along the street, where there are people whom the screen does not show yet.
std::string Stranger::stroll() {
    // Keeps its direction from call to call and turns round about once in five, so that he gets
    // some way along the street.
    if (dice.below(5) == 0) strollsRight = !strollsRight;
    hands.tap({strollsRight ? Director::designSize().width - 150 : 150, dice.between(160, 220)});
    return strollsRight ? "strolls to the right" : "strolls to the left";
}

// Mostly within a list, if there is one.
std::string Stranger::drag() {
    std::vector<Node*> lists = touchables();
    std::erase_if(lists, [](const Node* node) { return !isOneOf<ScrollView>(node) || !node->isShown(); });
    // Three drags in four start in the middle of a random list. Where they end is left to chance,
    // in or out of it.
    const bool inList = !lists.empty() && dice.below(4) != 0;
    const Point from = inList ? lists[dice.below(int(lists.size()))]->getWorldBox().centre() : anywhere();
    const Point to = anywhere();
    hands.drag(from, to);
    return fmt::format("drags from {:.0f} {:.0f} to {:.0f} {:.0f}", from.x, from.y, to.x, to.y);
}

std::string Stranger::type() {
    // clang-format off
    static const std::string words[] = {
        "wanderer", "wanderer", "secret7", "Old Pine", "Old Pine", "Crane", "WELCOME", "100003", "7", "0", "-1",
        "99999999999999999999", "剑云", " ", "%s%n%d", "$a$b$", "<b>&\"'\\", "😀 a\u0301\u202e",
        std::string(300, 'W')};
    // clang-format on
    const std::string& word = words[dice.below(std::size(words))];
    // One time in four the word is added to what the box already holds. Needs an open box, which
    // roam has made sure of.
    if (dice.below(4) != 0) EditBox::opened()->text.clear();
    // Noted before the typing, because the line break at the end may close the box.
    typedAt = EditBox::opened()->getWorldBox().centre();
    hands.type(word + "\n");
    // Shows at most 20 columns, so that the word of 300 letters does not flood the account.
    return fmt::format("types \"{:.20}\"", word);
}

Point Stranger::anywhere() {
    const Size screen = Director::designSize();
    return {dice.between(0, screen.width), dice.between(0, screen.height)};
}
