// What every panel owes: its layout has all that it declares, it opens without a complaint, "onClose" closes
// it, and it leaves nothing behind. The list grows by itself with each CCB_PANEL and SAMPLE.

#include "Community/MenuRoutes.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzBaseTouchSprite.h"
#include "engine/device.h"
#include "tools/gallery/SampleStage.h"

#include <gtest/gtest.h>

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
                if (!std::ranges::count(bare, node)) node->addChild(new Probe);
            }
        }
        SampleStage().step(0.1);
        EXPECT_EQ(Probe::alive, 0) << "nodes have outlived their stage";
        EXPECT_EQ(Observer::count(), observers.value_or(Observer::count()));
        observers = Observer::count();
    }
}

TEST_P(EveryPanel, ClosesByItsCloseButtonAndSpeaksChinese) {
    Device::setLanguage(Device::Language::chinese);
    SampleStage stage;
    LogCapture log;
    stage.present(SampleStage::samples().at(GetParam()));
    expectNoComplaint(log);

    for (Node* node : nodesOn(stage)) {
        const auto* const panel = dynamic_cast<Binder*>(node);
        if (!panel) continue;
        const auto& handlers = panel->declaredHandlers();
        const auto close = std::ranges::find(handlers, "onClose", &Binder::Handler::name);
        if (close == handlers.end() || !close->button || !close->button->isShown()) continue;
        const Weak<Node> watched(node);
        Node* const button = close->button;
        if (auto* control = dynamic_cast<Control*>(button)) control->tap();
        else dynamic_cast<QzBaseTouchSprite&>(*button).touchEnd();
        stage.step(1);
        EXPECT_TRUE(!watched || !watched->isOnStage() || !watched->isShown());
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
