#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzListView.h"
#include "bench/Bounds.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/layout_file.h"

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

BENCHMARK(scrollAThousandRows)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(openAPanelOfTwoHundredNodes)->Unit(benchmark::kMillisecond);
