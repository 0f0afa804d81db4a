#include "tools/gallery/SampleStage.h"

#include "Community/SubLayerManager.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/OverlayHooks.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/QzTopLayer.h"
#include "Network/CommandInfo.h"
#include "Network/OnlineManager.h"
#include "Utility/ConfReader.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/main_thread.h"
#include "tools/gallery/SamplePlayer.h"

// The order of the words is fixed by the order of the collect calls, which lets said match two
// lists by position.
static std::vector<std::string> serverWords(const std::string& folder) {
    std::vector<std::string> words;
    loadTable(folder + "config_dat/practice.dat", false, {"no words"}, [&](ConfReader root) {
        return root.collect<Str<255>>("RESIDENT", "name", words) &&
               root.collect<Str<255>>("GUILD", "name", words) &&
               root.collect<Str<255>>("GUILD", "bulletin", words) &&
               root.collect<Str<255>>("GIFT", "title", words) &&
               root.collect<Str<255>>("NOTICE", "text", words);
    });
    loadTable(folder + "config_dat/mall.dat", false, {"no goods"}, [&](ConfReader root) {
        return root.collect<Str<255>>("GOODS", "name", words) &&
               root.collect<Str<255>>("GOODS", "desc", words);
    });
    return words;
}

std::string said(const std::string& english) {
    // Both lists are read at the first call and kept, so the language has to be chosen before
    // that.
    static const auto original = serverWords(Files::resourceFolder()), translated = serverWords("");
    const auto found = std::ranges::find(original, english);
    // A text that is not in the first list comes back unchanged.
    return found == original.end() ? english : translated.at(found - original.begin());
}

static std::map<std::string, SampleStage::Sample>& written() {
    // Made at first use, because samples register while the statics of other source files are
    // being set up, in no fixed order between files.
    static auto& all = *new std::map<std::string, SampleStage::Sample>;
    return all;
}

bool SampleStage::addSample(const char* name, Sample sample) {
    // A second sample of the same name is not taken: the first stays and the answer is false.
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
    OnlineManager::sharedManager()->serverStandIn = nullptr;
    panelHooks().menuNode = []() -> Node* { return nullptr; };
    SubLayerManager::getInstance()->cleanAllTag(); // the way back keeps some panels
    QzTopLayer::getInstance()->removeAllChildren();
    scene->removeAllChildren();
}

void SampleStage::present(const Sample& sample) {
    OnlineManager::sharedManager()->serverStandIn = [this](u16 command, std::any context) {
        // Empty replies to these would take away what the sample player owns.
        constexpr u16 belongings[] = {Cmd::getAttributes, Cmd::getPackage, Cmd::getFollowers, Cmd::getSkills};
        // Without an answer from the sample, these commands get no reply at all, not even a blank
        // one.
        if (!answers.contains(command) && std::ranges::count(belongings, command)) return;
        const auto body = answers.contains(command) ? answers[command] : findCommand(command)->reply.blank();
        // The posted work holds copies of command, body and context, so it does not depend on the
        // stage.
        postToMain([=] {
            OnlineManager::sharedManager()->process_Online_CMD({{.cmd = command}, body}, context);
        });
    };
    sample(*this);
    step(settlingTime);
}

void SampleStage::step(double seconds) {
    // Draws at least one frame, even for 0 seconds. The small tolerance keeps a rounding remainder
    // from adding a frame: with an interval of 0.02, 0.1 seconds make five.
    do Director::frame(Director::frameInterval);
    while ((seconds -= Director::frameInterval) > 1e-6);
}
