#include "Community/CmtLayer/CmtMap.h"
#include "Community/CmtLayer/CmtPlayersData.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzListView.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ResourcesManager.h"
#include "UserData.h"
#include "bench/Bounds.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/layout_file.h"
#include "engine/pictures.h"
#include "engine/random.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>

namespace {

constexpr double frameSeconds = 1.0 / 60;

// A running scene whose frames do all but the driver's drawing.
struct BareStage {
    BareStage() {
        Director::setPresenter([](Scene* shown) {
            Canvas canvas(nullptr, Rect::of(Director::designSize()), 1);
            shown->visit(canvas);
        });
        Director::replaceScene(scene);
        Director::frame(frameSeconds);
    }
    ~BareStage() {
        Director::setPresenter({});
        Director::shutDown();
    }

    const Ref<Scene> scene = Scene::create();
};

// The first town with all who stand in it, and thirty players who never rest.
void townFrameWithThirtyWalkers(benchmark::State& state) {
    ResourcesManager::initResources();
    if (!GameData::loadAllConf()) return state.SkipWithError("the tables cannot be loaded");
    UserData::sharedInstance()->hero->roleId = 1;
    OnlineManager::sharedManager()->serverStandIn = [](u16, std::any) {};

    const CommunitymapConf_t& town = *GameData::getCmdMapConf(1);
    for (const std::string& sheet : town.plists) Pictures::loadSheet("Community/" + sheet);
    for (const int id : town.npcIds)
        Pictures::loadSheet("npc/" +
                            GameData::getNpcResourceConf(GameData::getNpcConf(id)->ResourceID)->roleFile);

    Dice dice(1);
    const auto somewhere = [&dice] { return Point{dice.between(100, 1900), dice.between(40, 300)}; };
    CmtPlayersData* const crowd = CmtPlayersData::sharedInstance();
    crowd->setCommunity(town.ID);
    for (int n = 1; n <= 30; ++n)
        crowd->players[n] = {
            "少侠 Wanderer " + std::to_string(n), n % 4, u32(1 + n % 3), n % 2, n % 5, somewhere()};

    const BareStage stage;
    stage.scene->addChild(CmtMap::create(town, false));
    measureWithin(state, 0.002, [&] {
        for (auto& [id, player] : crowd->players) player.position = somewhere();
        Director::frame(frameSeconds);
    });
    OnlineManager::sharedManager()->serverStandIn = nullptr;
}

Node* newRow(int number) {
    NinePatch* const row = NinePatch::create("public/row.png");
    row->setContentSize({600, 80});
    place(row, Sprite::create("public/gold.png"), {50, 40});
    addLabel(row, "少侠 Wanderer " + std::to_string(number), 24, {100, 40}, Colors::gold, Anchor::left);
    place(row, ControlButton::create("Challenge", "public/public_btn_red.png"), {510, 40});
    return row;
}

// Swipe after swipe, each row seen for the first time. The ratio is the slowest frame's.
void scrollAThousandRows(benchmark::State& state) {
    const BareStage stage;
    double slowest = 0;
    for (auto _ : state) {
        QzListView::Items rows;
        for (int number = 1; number <= 1000; ++number) rows.push_back(newRow(number));
        const Ref<QzListView> list = stage.scene->addChild(QzListView::createWith(-22, {600, 560}, rows));
        Director::frame(frameSeconds);

        const auto frame = [&](const std::function<void()>& input = {}) {
            slowest = std::max(slowest, secondsFor([&] { Director::frame(frameSeconds, input); }));
        };
        while (list->getScrollView()->getOffset().y < 0) {
            frame([] { Touches::begin(0, {510, 40}); });
            for (float y = 120; y <= 520; y += 80) frame([y] { Touches::move(0, {510, y}); });
            frame([] { Touches::end(0, {510, 520}); });
            for (int coasting = 0; coasting < 20; ++coasting) frame();
        }
        list->removeFromParent();
    }
    reportRatio(state, slowest / frameSeconds, 1);
}

std::string layoutOfTwoHundredNodes() {
    std::string cells;
    for (int i = 0; i < 50; ++i) {
        cells += fmt::format(R"(<NinePatch picture="public/row.png" size="180,60" at="{},{}">
                                  <Sprite picture="public/gold.png" at="20,30"/>
                                  <Label text="Item {}" at="75,30"/>
                                  <ControlButton picture="public/public_btn_red.png" text="Buy" size="56,40" at="145,30"/>
                                </NinePatch>)",
                             100 + i % 5 * 190,
                             35 + i / 5 * 62,
                             i);
    }
    return LayoutNode::fromXml("<Layer>" + cells + "</Layer>").value().pack();
}

// From the file to the end of its first frame, in which all its texts are set.
void openAPanelOfTwoHundredNodes(benchmark::State& state) {
    const std::string file = "bench_panel.ccbi";
    Files::writeSafely(Files::resourceFolder() + file, layoutOfTwoHundredNodes());
    Files::forgetLookups();

    const BareStage stage;
    measureWithin(state, frameSeconds, [&] {
        stage.scene->removeAllChildren();
        if (!stage.scene->addChild(CCBDefine::createSimpleCCBNode(file))) state.SkipWithError("no layout");
        Director::frame(frameSeconds);
    });

    std::filesystem::remove(Files::resourceFolder() + file);
}

} // namespace

BENCHMARK(townFrameWithThirtyWalkers)->Unit(benchmark::kMillisecond);
BENCHMARK(scrollAThousandRows)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(openAPanelOfTwoHundredNodes)->Unit(benchmark::kMillisecond);
