#include "Community/CommunityLayer.h"

#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CmtLayer/CmtHero.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/Control/CommonNoticeNode.h"
#include "Community/Control/NoticeNode.h"
#include "Community/SubLayerManager.h"
#include "Global.h"
#include "LoginLayer/ProgressLayerNew.h"
#include "ResourcesManager/AudioResource.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "Utility/FormatText.h"
#include "Utility/TimerManager.h"
#include "engine/pictures.h"

namespace {

enum ZOrder { mapZ = -1, noticeZ = 128, loadingZ = 1000 };

const CommunitymapConf_t* currentTown() {
    return GameData::getCmdMapConf(UserData::sharedInstance()->getCurCommunityID());
}

// What every panel of the town may show without asking.
void loadCommonSheets() {
    Pictures::loadSheet("item/items.plist");
    Pictures::loadSheet("cardicon/cardicon.plist");
    for (int hero = 1; hero <= 3; ++hero) {
        for (const char* clothes : {"", "_a", "_b", "_c"})
            Pictures::loadSheet(formatText("action/player_1/Role_stay_%d%s.plist", hero, clothes));
    }
}

} // namespace

CommunityLayer::CommunityLayer(bool isFromMission)
    : isFromMission(isFromMission), menuNode(addChild(Node::create(), SubLayerManager::panelZOrder)) {
    loadCommonSheets();
    EffectResource::sharedInstance()->updateEffectInQueue(this);

    std::vector<std::string> sheets;
    if (const CommunitymapConf_t* const town = currentTown()) {
        for (const std::string& sheet : town->plists) sheets.push_back("Community/" + sheet);
    }
    Node* const loading = ProgressLayerNew::create(sheets, true, {this, &CommunityLayer::createCommunity});
    addChild(loading, loadingZ)->position = Global::_screen_middle;
}

void CommunityLayer::createCommunity() {
    if (const CommunitymapConf_t* const town = currentTown()) {
        map = addChild(CmtMap::create(*town, isFromMission), mapZ);
        if (!town->music.empty()) AudioResource::shareAudioResource()->playBgSound("music/" + town->music);
    }
    btnLayer = addChild(CmtBtnLayer::create());
    noticeNode = addChild(NoticeNode::create(), noticeZ);
    addChild(CommonNoticeNode::create(), noticeZ)->position = {Global::_screen_middle.x,
                                                               Global::_screen_height / 4};
    addChild(TimerManager::getInstance());
    showPanelAfterBattle();
}

void CommunityLayer::showPanelAfterBattle() {
    const kUIMenuTag tag = std::exchange(panelAfterBattle, MenuTag::none);
    if (tag == MenuTag::missions || tag == MenuTag::hardMissions) {
        showSubLayerByTag(MenuTag::worldMap, ShowSubLayerType::fresh);
        showSubLayerByTag(tag, ShowSubLayerType::push);
    } else if (tag != MenuTag::none) {
        showSubLayerByTag(tag, ShowSubLayerType::fresh);
    }
}

Node* CommunityLayer::showSubLayerByTag(kUIMenuTag tag, ShowSubLayerType type) {
    return SubLayerManager::getInstance()->showSubLayerByTag(tag, type);
}

Node* CommunityLayer::getHero() const { return map ? map->getHero() : nullptr; }

void CommunityLayer::stopHero() {
    if (getHero()) map->getHero()->playstand();
}

void CommunityLayer::onMovieOver(bool finished) {
    if (btnLayer) btnLayer->visible = finished;
}

void CommunityLayer::onExit() {
    SubLayerManager::getInstance()->cleanAllTag(); // it may keep panels of this town
    Layer::onExit();
}
