/*
 * Runs the game by calling Director::frame itself, either for one frame interval, which lets time
 * pass, or for no time, which only delivers input. waitUntil is the one loop that moves the clock,
 * and before each of its frames awaitAnswers may hold it back in real time. Input goes through
 * give or frameOf to the touches, the open edit box or the key fingers. Lookups start from nodes,
 * whose drawing order makes the last match the topmost.
 */
#include "host/Driver.h"

#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/layer.h"
#include "engine/main_thread.h"
#include "engine/screen.h"
#include "engine/scroll_view.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cxxabi.h>
#include <memory>
#include <thread>

namespace {

constexpr int tapping = 0; // the finger

// Children with a negative z-order come before the node and the others after it, so later in the
// list means drawn on top. This needs getChildren sorted by z-order, as the first loop stops at
// the first child that is not negative.
void collect(Node* node, std::vector<Node*>& all) {
    const std::vector<Node*> children = node->getChildren();
    auto child = children.begin();
    for (; child != children.end() && (*child)->getZOrder() < 0; ++child) collect(*child, all);
    all.push_back(node);
    for (; child != children.end(); ++child) collect(*child, all);
}

// Whether its middle is on the screen, and not cut off by a node above it.
bool isInSight(const Node* node) {
    // The centre decides because taps on a found node and key fingers land there. The walk starts
    // at the parent, so a node's own clipping does not count.
    const Point middle = node->getWorldBox().centre();
    for (const Node* above = node->getParent(); above; above = above->getParent()) {
        const auto* const view = dynamic_cast<const ScrollView*>(above);
        const bool clips = (view && view->clips) || dynamic_cast<const ClippingNode*>(above);
        if (clips && !above->getWorldBox().contains(middle)) return false;
    }
    return Rect::of(Director::designSize()).contains(middle);
}

// One frame of no length.
void frameOf(const std::function<void()>& input) {
    Awaited::heldBack = true;
    Director::frame(0, input);
    Awaited::heldBack = false;
}

// The input answers who took it.
Driver::Taken give(const std::function<const Node*()>& input) {
    Driver::Taken taken;
    frameOf([&] {
        // Copied inside the callback, since the node may be gone once the frame is over; null
        // leaves taken empty.
        if (const Node* const node = input()) taken = {Driver::kindOf(node), node->name, node->tag};
    });
    return taken;
}

} // namespace

// Time

void Driver::step(double seconds) {
    waitUntil([] { return false; }, seconds);
}

bool Driver::waitUntil(const std::function<bool()>& condition, double seconds) {
    while (!condition()) {
        // The small limit absorbs the rounding error of the repeated subtraction, which could cost
        // an extra frame. A larger remainder still runs a whole frame, so time is rounded up.
        if (seconds < 1e-6 || Director::hasEnded()) return false;
        awaitAnswers();
        seconds -= Director::frameInterval;
        Director::frame(Director::frameInterval);
    }
    return true;
}

// The clock cannot simply stand until the answer is in: it may be a timer that takes it in, or it may never
// come. So the frames get rare, and when patience has run out they come as fast as they would in a window. No
// time-out ends sooner than it would there.
void Driver::awaitAnswers() {
    using namespace std::chrono;
    constexpr double shortestRest = 0.05, longestRest = 0.5, patience = 6;

    // Each rest is as long as the wait so far, within the limits: about 0.05, 0.05, 0.1, 0.2 and
    // 0.4 s, then 0.5 s each. From 6 s on it is one frame interval, until nothing is awaited and
    // waited returns to 0.
    const double rest =
        waited < patience ? std::clamp(waited, shortestRest, longestRest) : Director::frameInterval;
    const auto start = steady_clock::now();
    for (double passed = 0; Awaited::any(); passed = duration<double>(steady_clock::now() - start).count()) {
        if (passed >= rest) {
            waited += passed;
            return;
        }
        std::this_thread::sleep_for(1ms);
        // Runs what was posted to this thread in the meantime, so an answer that comes that way
        // can end the rest early.
        runPostedWork();
    }
    waited = 0;
}

// Looking

std::vector<Node*> Driver::nodes() {
    std::vector<Node*> all;
    if (Scene* const scene = Director::runningScene()) collect(scene, all);
    return all;
}

bool Driver::matches(const Node* node, const What& what) {
    if (const auto* byName = std::get_if<Name>(&what))
        return !byName->name.empty() && node->name == byName->name;
    if (const auto* byText = std::get_if<Text>(&what))
        return !byText->text.empty() && node->shownText() == byText->text;
    return node->getWorldBox().contains(std::get<Point>(what));
}

Node* Driver::find(const What& what) {
    return find([&](const Node* node) { return matches(node, what); });
}

Node* Driver::find(const std::function<bool(const Node*)>& matches) {
    std::vector<Node*> found = nodes();
    std::erase_if(found, [&](const Node* node) { return !matches(node) || !node->isShown(); });
    if (found.empty()) return nullptr;

    // The rows of a list share their names, and most of them are scrolled away.
    const auto inSight = std::find_if(found.rbegin(), found.rend(), isInSight);
    // Searched from the end, so the topmost match in sight wins; if none is in sight, the topmost
    // of all is still given.
    return inSight == found.rend() ? found.back() : *inSight;
}

std::string Driver::kindOf(const Node* node) {
    const char* const mangled = typeid(*node).name();
    // __cxa_demangle allocates with malloc, so free has to release it. On failure it gives null,
    // and the raw name serves instead.
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr), std::free);
    std::string_view kind = readable ? readable.get() : mangled;
    constexpr std::string_view unnamed = "(anonymous namespace)::";
    if (kind.starts_with(unnamed)) kind.remove_prefix(unnamed.size());
    return std::string(kind);
}

Image Driver::shot() { return Screen::capture(Director::runningScene()); }

// Input

Driver::Taken Driver::tap(Point place) { return drag(place, place); }

Driver::Taken Driver::drag(Point from, Point to) {
    const Taken taken = give([&] { return Touches::begin(tapping, from); });
    // A drag makes ten moves, a frame for each: from x 0 to 100 they land on 10, 20 and so on up
    // to 100. A tap makes none.
    const int moves = from == to ? 0 : 10;
    for (int move = 1; move <= moves; ++move)
        frameOf([&] { Touches::move(tapping, from + (to - from) * float(move) / moves); });
    frameOf([&] { Touches::end(tapping, to); });
    return taken;
}

Driver::Taken Driver::press(int finger, Point place) {
    return give([&] { return fingers.press(finger, place); });
}

void Driver::release(int finger) {
    frameOf([&] { fingers.release(finger); });
}

Driver::Taken Driver::type(std::string_view text) {
    return give([&] {
        EditBox* const first = EditBox::opened();
        // The open box is asked for again after each Return, which may have changed it. In a, line
        // feed, b, the b goes to the box that is open by then, or is dropped if there is none.
        while (EditBox* const box = EditBox::opened()) {
            const std::size_t lineEnd = text.find('\n');
            box->type(text.substr(0, lineEnd));
            if (lineEnd == text.npos) break;
            box->pressReturn();
            text.remove_prefix(lineEnd + 1);
        }
        return first;
    });
}

Driver::Taken Driver::back() {
    const Taken taken = give([&] { return keys.press(SDL_SCANCODE_ESCAPE); });
    frameOf([&] { keys.release(SDL_SCANCODE_ESCAPE); });
    return taken;
}

void Driver::strike(SDL_Scancode key) {
    frameOf([&] { keys.press(key); });
    frameOf([&] { keys.release(key); });
}
