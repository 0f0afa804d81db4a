#include "engine/touches.h"

#include "engine/clock.h"
#include "engine/director.h"
#include "engine/layer.h"
#include "engine/scroll_view.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <unordered_map>

namespace {

struct Registration {
    bool multiTouch;
    int priority;
    std::int64_t age;
    bool swallows;
    std::int64_t since; // the age of the node's first registration after it had none
};

// A node as it was registered at one time. Once it has left, it is not the same again, even if it comes back.
struct Receiver {
    Node* node;
    Registration registration;
    std::array<std::int64_t, 6> turn; // the lowest is asked first
};

struct Finger {
    Touch touch;
    std::vector<Receiver> claimers;
    Weak<Node> taker;
    std::string takerText;            // one that says something else is not the same any more
    std::vector<std::int64_t> passed; // who lay there too and let it pass, by Registration::since
    bool byHand = false, cancelled = false;
};

struct Dispatcher {
    std::unordered_map<const Node*, Registration> registered;
    // Shared: a handler may cancel the touch that it is handling, as a message box does.
    std::map<int, std::shared_ptr<Finger>> fingers;
    std::int64_t nextAge = 0;
    bool multiTouch = false;
    std::shared_ptr<const Finger> lastTap; // of a hand
    double lastTapEnd = 0;
};

Dispatcher& dispatcher() {
    static auto& one = *new Dispatcher;
    return one;
}

void add(Node* node, bool multiTouch, int priority, bool swallows) {
    const std::int64_t age = dispatcher().nextAge++;
    Registration& entry = dispatcher().registered.try_emplace(node, Registration{.since = age}).first->second;
    entry = {multiTouch, priority, age, swallows, entry.since};
}

bool isStillThere(const Receiver& receiver) {
    const auto now = dispatcher().registered.find(receiver.node);
    return now != dispatcher().registered.end() && now->second.since == receiver.registration.since &&
           !receiver.node->isClosed();
}

Receiver receiverOf(const Node* node, const Registration& entry) {
    Receiver receiver{const_cast<Node*>(node), entry, {entry.multiTouch, entry.priority, 1, entry.age}};
    for (const Node* pile = node->getParent(); pile; node = std::exchange(pile, pile->getParent())) {
        if (!pile->asksTopmostFirst) continue;
        const std::vector<Node*> lying = pile->getChildren();
        const auto depth = lying.end() - std::ranges::find(lying, node);
        receiver.turn = {entry.multiTouch, pile->getTouchPriority(), 0, depth, entry.priority, entry.age};
    }
    return receiver;
}

std::vector<Receiver> receiversInOrder() {
    std::vector<Receiver> all;
    for (const auto& [node, entry] : dispatcher().registered) all.push_back(receiverOf(node, entry));
    std::ranges::sort(all, {}, &Receiver::turn);
    return all;
}

// What a scroll view's container holds cannot be touched where the view has cut it off.
bool isScrolledAway(const Node* node, Point location) {
    for (const Node* container = node->getParent(); container; container = container->getParent()) {
        const auto* const view = dynamic_cast<const ScrollView*>(container->getParent());
        if (view && view->clips && !view->getBounds().contains(view->fromWorld(location))) return true;
    }
    return false;
}

// Whether it would take a touch there, as far as can be told without asking it.
bool liesAt(const Node* node, Point place) {
    return node->isShown() && node->acceptsInput() && !isScrolledAway(node, place) &&
           node->getTouchRect().contains(node->fromWorld(place));
}

// Whether a hand's touch is the second of a quick two, and meets something else than the first.
bool isStray(Point location, double notBefore) {
    constexpr double hasty = 0.25, quick = 0.5;
    const Finger* const first = dispatcher().lastTap.get();
    const double gap = notBefore - dispatcher().lastTapEnd;
    if (!first || gap >= quick) return false;
    if ((location - first->touch.location).length() > Touch::dragDistance) return false;

    const Node* const met = first->taker;
    for (const Receiver& receiver : receiversInOrder()) {
        if (receiver.node->takesEachPress && liesAt(receiver.node, location)) return false;
        if (receiver.node == met)
            return met->isSwitch || (met->paysAnew && gap < hasty) || met->shownText() != first->takerText ||
                   !liesAt(met, first->touch.start);
        const bool isNew = !std::ranges::count(first->passed, receiver.registration.since);
        if (isNew && receiver.registration.swallows && liesAt(receiver.node, location))
            return gap < hasty || (met && met->isOnStage()) || !receiver.node->isHarmless ||
                   receiver.node->shownText() != first->takerText;
    }
    return !first->claimers.empty();
}

using Targeted = void (Node::*)(const Touch&);
using Multi = void (Layer::*)(std::span<const Touch>);

void tell(const Receiver& claimer, const Touch& touch, Targeted targeted, Multi multi) {
    if (!isStillThere(claimer)) return;
    contained([&] {
        if (claimer.registration.multiTouch) (static_cast<Layer*>(claimer.node)->*multi)({&touch, 1});
        else (claimer.node->*targeted)(touch);
    });
}

void tellClaimers(const Finger& finger, Targeted targeted, Multi multi) {
    for (const Receiver& claimer : finger.claimers) {
        if (!finger.cancelled) tell(claimer, finger.touch, targeted, multi);
    }
}

std::shared_ptr<Finger> moved(int id, std::optional<Point> location) {
    const auto found = dispatcher().fingers.find(id);
    if (found == dispatcher().fingers.end()) return nullptr;
    Touch& touch = found->second->touch;
    touch.previous = std::exchange(touch.location, location.value_or(touch.location));
    touch.farthest = std::max(touch.farthest, (touch.location - touch.start).length());
    return found->second;
}

Layer* offerBackKey(Node* node) {
    if (!node || !node->visible || !node->isOnStage()) return nullptr;
    const std::vector<Node*> children = node->getChildren();
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        if (Layer* taker = offerBackKey(*child)) return taker;
    }
    auto* const layer = dynamic_cast<Layer*>(node);
    bool taken = false;
    if (layer) contained([&] { taken = layer->onBackKey(); });
    return taken ? layer : nullptr;
}

} // namespace

void Touches::addTargeted(Node* node, int priority, bool swallows) { add(node, false, priority, swallows); }
void Touches::addMultiTouch(Layer* layer, int priority) { add(layer, true, priority, false); }
void Touches::remove(Node* node) { dispatcher().registered.erase(node); }

bool Touches::isAskedBefore(const Node* one, const Node* other) {
    const auto& all = dispatcher().registered;
    const auto first = all.find(one), second = all.find(other);
    return first != all.end() && (second == all.end() || receiverOf(one, first->second).turn <
                                                             receiverOf(other, second->second).turn);
}

void Touches::setMultiTouch(bool on) { dispatcher().multiTouch = on; }
bool Touches::isMultiTouch() { return dispatcher().multiTouch; }

Node* Touches::begin(int id, Point location) {
    cancel(id); // its end was lost
    if (!isMultiTouch() && !dispatcher().fingers.empty()) return nullptr;
    const auto finger = dispatcher().fingers[id] =
        std::make_shared<Finger>(Touch{id, location, location, location});

    Node* taker = nullptr;
    for (const Receiver& receiver : receiversInOrder()) {
        if (!isStillThere(receiver) || isScrolledAway(receiver.node, location)) continue;
        bool claims = receiver.registration.multiTouch;
        contained([&] {
            if (claims) static_cast<Layer*>(receiver.node)->touchesBegan({&finger->touch, 1});
            else claims = receiver.node->touchBegan(finger->touch);
        });
        if (finger->cancelled) {
            if (!claims) break;
            tell(receiver, finger->touch, &Node::touchCancelled, &Layer::touchesCancelled);
            return receiver.node;
        }
        if (!claims) {
            if (liesAt(receiver.node, location)) finger->passed.push_back(receiver.registration.since);
            continue;
        }
        finger->claimers.push_back(receiver);
        finger->taker = taker = receiver.node;
        finger->takerText = taker->shownText();
        if (receiver.registration.swallows) break;
    }
    return taker;
}

Node* Touches::beginByHand(int id, Point location, double notBefore) {
    if (isStray(location, notBefore)) return nullptr;
    Node* const taker = begin(id, location);
    const auto finger = dispatcher().fingers.find(id);
    if (finger != dispatcher().fingers.end()) finger->second->byHand = true;
    return taker;
}

void Touches::move(int id, Point location) {
    if (const auto finger = moved(id, location))
        tellClaimers(*finger, &Node::touchMoved, &Layer::touchesMoved);
}

void Touches::end(int id, Point location) {
    const auto finger = moved(id, location);
    dispatcher().fingers.erase(id);
    if (!finger) return;
    tellClaimers(*finger, &Node::touchEnded, &Layer::touchesEnded);
    if (!finger->byHand) return;
    dispatcher().lastTap = finger->touch.isDrag() ? nullptr : finger; // a drag has pressed nothing
    dispatcher().lastTapEnd = Clock::elapsed();                       // what the tap has done is done
}

void Touches::cancel(int id) {
    const auto finger = moved(id, std::nullopt);
    dispatcher().fingers.erase(id);
    if (!finger) return;
    tellClaimers(*finger, &Node::touchCancelled, &Layer::touchesCancelled);
    finger->cancelled = true;
}

void Touches::cancelAll() {
    while (!dispatcher().fingers.empty()) cancel(dispatcher().fingers.begin()->first);
}

Layer* Touches::pressBack() { return offerBackKey(Director::runningScene()); }
