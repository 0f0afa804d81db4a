#include "tools/gallery/SampleStage.h"

#include "Controlls/LayoutPanel.h"
#include "Controlls/OverlayHooks.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/QzTopLayer.h"
#include "engine/director.h"
#include "tools/gallery/SamplePlayer.h"

static std::map<std::string, SampleStage::Sample>& written() {
    static auto& all = *new std::map<std::string, SampleStage::Sample>;
    return all;
}

bool SampleStage::addSample(const char* name, Sample sample) {
    return written().emplace(name, std::move(sample)).second;
}

std::map<std::string, SampleStage::Sample> SampleStage::samples() {
    auto all = written();
    for (const auto& [name, kind] : panels())
        all.try_emplace(name, [name](SampleStage& stage) { stage.show(CCBDefine::createCCBNode(name)); });
    return all;
}

SampleStage::SampleStage() {
    loadSamplePlayer();
    scene->addChild(ColorLayer::create({0x6b, 0x7a, 0x70, 255}));
    scene->addChild(menuNode, panelZ);
    panelHooks().menuNode = [this]() -> Node* { return menuNode; };
    scene->addChild(QzTopLayer::getInstance(), QzTopLayer::zOrder);
    fillOverlayHooks();
    Director::replaceScene(scene);
    step(0);
}

SampleStage::~SampleStage() {
    panelHooks().menuNode = []() -> Node* { return nullptr; };
    QzTopLayer::getInstance()->removeAllChildren();
    scene->removeAllChildren();
}

void SampleStage::step(double seconds) {
    do Director::frame(Director::frameInterval);
    while ((seconds -= Director::frameInterval) > 1e-6);
}
