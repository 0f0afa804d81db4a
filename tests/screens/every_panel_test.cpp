// What every panel owes: its layout has all that it declares, it opens without a complaint, Escape closes it,
// and it leaves nothing behind. The list grows by itself with each CCB_PANEL and SAMPLE.

#include "Community/CmtLayer/CmtMap.h"
#include "Community/MenuRoutes.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzBaseTouchSprite.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/scroll_view.h"
#include "host/Driver.h"
#include "tools/gallery/SampleStage.h"

#include <gtest/gtest.h>

#include <ranges>

namespace {

// Lives as long as the node that it is hung on.
struct Probe : Node {
    Probe() { ++alive; }
    ~Probe() override { --alive; }
    static inline int alive = 0;
};

void collect(Node* node, std::vector<Node*>& all) {
    all.push_back(node);
    for (Node* child : node->getChildren()) collect(child, all);
}

std::vector<Node*> nodesOn(const SampleStage& stage) {
    std::vector<Node*> all;
    collect(stage.scene, all);
    return all;
}

bool holds(Node* node, const std::function<bool(const Node*)>& matches) {
    std::vector<Node*> all;
    collect(node, all);
    return std::ranges::any_of(all, matches);
}

bool isButton(const Node* node) {
    return dynamic_cast<const Control*>(node) || dynamic_cast<const QzBaseTouchSprite*>(node);
}

// What a list or the street holds comes into sight as that scrolls.
void expectWithinReach(const Node* button) {
    for (const Node* above = button; above; above = above->getParent())
        if (dynamic_cast<const ScrollView*>(above) || dynamic_cast<const CmtMap*>(above)) return;
    const Point place = button->getWorldBox().centre();
    EXPECT_TRUE(Rect::of(Director::designSize()).contains(place))
        << Driver::kindOf(button) << " " << button->name << " lies at " << place.x << ", " << place.y;
}

// Takes touches anywhere: what a popup covers comes back as that closes.
const Node* windowOf(const Node* node) {
    const auto isWindow = [](const Node* above) {
        return dynamic_cast<const Layer*>(above) && !dynamic_cast<const ScrollView*>(above) &&
               above->isTouchEnabled();
    };
    do node = node->getParent();
    while (node && !isWindow(node));
    return node;
}

bool isScrolledAway(const Node* node, Point place) {
    for (const Node* above = node->getParent(); above; above = above->getParent())
        if (dynamic_cast<const ScrollView*>(above) && !above->getWorldBox().contains(place)) return true;
    return false;
}

// Two buttons of one window may overlap, as a plant and its plot do, but a third of each can be pressed.
void expectFree(const Node* button) {
    constexpr int steps = 5;
    const Rect box = button->getWorldBox();
    int covered = 0;
    const Node* cover = nullptr;
    for (int i = 0; i < steps * steps; ++i) {
        const Point place = box.at({(i % steps + 0.5f) / steps, (i / steps + 0.5f) / steps});
        if (isScrolledAway(button, place)) continue;
        const Node* const taker = Touches::begin(0, place);
        Touches::cancel(0);
        if (!taker || taker == button || !isButton(taker) || windowOf(taker) != windowOf(button)) continue;
        ++covered;
        cover = taker;
    }
    EXPECT_LE(covered * 3, steps * steps * 2)
        << Driver::kindOf(button) << " " << button->name << " \"" << button->shownText() << "\" lies under "
        << Driver::kindOf(cover) << " " << cover->name << " \"" << cover->shownText() << "\"";
}

void expectNoComplaint(LogCapture& log) {
    for (const std::string& line : log.take()) {
        if (line.starts_with("m_ParnterFileNames")) continue; // a battle names its followers' sheets
        if (line.find(" KB") != line.npos) continue;          // the router lists what is loaded
        for (const char* sign : {".ccbi", ".png", ".jpg", ".plist", "layout", "Assert failed", "exception"})
            EXPECT_EQ(line.find(sign), line.npos) << line;
    }
}

TEST(EveryRoute, HasItsPanel) {
    for (const MenuRoute& route : menuRoutes())
        EXPECT_TRUE(!*route.panelClass || panels().contains(route.panelClass)) << route.panelClass;
}

struct EveryPanel : testing::TestWithParam<std::string> {};

TEST_P(EveryPanel, OpensAndLeavesNothingBehind) {
    const SampleStage::Sample sample = SampleStage::samples().at(GetParam());
    std::optional<std::size_t> observers; // those of singletons come with the first round
    for (int round = 0; round < 2; ++round) {
        {
            SampleStage stage;
            LogCapture log;
            const std::vector<Node*> bare = nodesOn(stage);
            stage.present(sample);
            expectNoComplaint(log);

            const std::vector<Node*> shown = nodesOn(stage);
            EXPECT_GT(shown.size(), bare.size());
            for (Node* node : shown) {
                if (std::ranges::count(bare, node)) continue;
                if (isButton(node) && node->isShown()) expectWithinReach(node);
                node->addChild(new Probe);
            }
            // From the topmost down, for some close when another place is touched.
            for (const Node* node : shown | std::views::reverse)
                if (isButton(node) && node->isShown()) expectFree(node);
        }
        SampleStage().step(0.1);
        EXPECT_EQ(Probe::alive, 0) << "nodes have outlived their stage";
        EXPECT_EQ(Observer::count(), observers.value_or(Observer::count()));
        observers = Observer::count();
    }
}

// What covers the screen and has buttons.
bool isWindow(Node* node) {
    const auto* const layer = dynamic_cast<TouchLayer*>(node);
    const bool covers =
        layer && layer->isTouchEnabled() &&
        (dynamic_cast<GrayLayer*>(node) || layer->getTouchPriority() <= Priority::routedPanel);
    return covers && holds(node, isButton);
}

bool letsGo(const Node* node) {
    return node->name == KeyNames::wayOut || node->name == KeyNames::dismiss || node->name == KeyNames::goOn;
}

TEST_P(EveryPanel, ClosesByEscapeAndSpeaksChinese) {
    Device::setLanguage(Device::Language::chinese);
    SampleStage stage;
    LogCapture log;
    stage.present(SampleStage::samples().at(GetParam()));
    expectNoComplaint(log);

    for (Node* node : nodesOn(stage)) {
        if (!isWindow(node) || holds(node, letsGo)) continue;
        const std::string kind = Driver::kindOf(node);
        const Weak<Node> window(node);
        stage.step(20); // a wait ends by itself
        EXPECT_FALSE(window && window->isOnStage()) << kind << ": which of its buttons is the wayOut?";
        break;
    }

    const auto closer = [](const Binder::Handler& one) {
        return one.name == "onClose" && one.button && one.button->isShown();
    };
    for (Node* node : nodesOn(stage) | std::views::reverse) {
        const auto* const panel = dynamic_cast<Binder*>(node);
        if (!panel || std::ranges::none_of(panel->declaredHandlers(), closer)) continue;
        const Weak<Node> window(node);
        const auto isOpen = [&] { return window && window->isOnStage() && window->isShown(); };
        for (int presses = 0; presses < 2 && isOpen(); ++presses) { // a question over it closes first
            Driver().strike(SDL_SCANCODE_ESCAPE);
            stage.step(1);
        }
        EXPECT_FALSE(isOpen());
        break;
    }
}

std::vector<std::string> allNames() {
    std::vector<std::string> names;
    for (const auto& [name, sample] : SampleStage::samples()) names.push_back(name);
    return names;
}

INSTANTIATE_TEST_SUITE_P(, EveryPanel, testing::ValuesIn(allNames()), [](const auto& one) {
    return one.param;
});
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(EveryPanel);

} // namespace
