#include "Community/CCBCommunityHeroSprite.h"

#include "Community/Control/EnergyOffer.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/ButtonHolder.h"
#include "Network/Messages/Activity.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "Rules/EventRules.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

CCB_PANEL(CCBCommunityHeroSprite);

void CCBCommunityHeroSprite::loadLayer() {
    constexpr int buttonPriority = -11; // before the townsfolk who pass beneath them
    setButtonPriorities(this, buttonPriority);

    const UserData* const user = UserData::sharedInstance();
    const int kind = user->hero->roleId;
    BtnRole->setButtonBgImage(formatText("CCBCommunityResource/role_sprite_%d.png", kind));
    rolekuang->setPicture(formatText("CCBCommunityResource/headicon_border_%d.png", kind));
    roleTypeBg->setPicture(formatText("CCBCommunityResource/role_type_bg_%d.png", kind), {}, {18, 18, 2, 2});
    roleType->text = LocalLanguage::getLocalString(formatText("role_%d_short_name", kind));
    BtnHidePlayers->setselect(user->hiddenPlayer);

    giveVipX = BtnGiveVIP->position.x;
    adjustGiveVIPBtn();

    barExp = user->shownExp;
    setLv(int(GameData::getLV(barExp)));
    expBar->percentage = 100 * GameData::getExpPercent(barExp);
}

Point CCBCommunityHeroSprite::getAvailableBtnPosition() const { return GiftPlace->toWorld({}); }

// What it shows

void CCBCommunityHeroSprite::refresh() {
    constexpr u32 littleEnergy = 10;

    const UserData* const user = UserData::sharedInstance();
    LblGold->text = UserData::getShortNum(user->getGold());
    LblYXB->text = UserData::getShortNum(user->getyxb());
    LblFightVal->text = std::to_string(user->hero->getFightPoint());

    const u32 energy = user->getEnery(), most = user->getMaxEnery();
    LblStrength->text = formatText("%d/%d", energy, most);
    energyBar->percentage = most ? float(u64(energy) * 100 / most) : 0;
    if (energy > littleEnergy) {
        BtnAdd->stopAllActions();
        BtnAdd->setScale(1);
    } else if (!BtnAdd->hasActions()) {
        BtnAdd->runAction(Act::forever(Act::sequence({Act::scaleTo(0.5, 1.2f), Act::scaleTo(0.5, 1)})));
    }

    onExpChange(); // the server's reply about the attributes sets the experience without saying so
}

// The bar runs on from where it stands, once through for each level gained, and the level's number with it.
void CCBCommunityHeroSprite::onExpChange() {
    constexpr double secondsPerPercent = 0.02;
    constexpr float full = 99.9f;

    UserData* const user = UserData::sharedInstance();
    const u64 exp = user->shownExp = user->hero->getExp();
    if (std::exchange(barExp, exp) == exp) return;

    const int level = int(GameData::getLV(exp));
    const float goal = 100 * GameData::getExpPercent(exp);
    if (std::pair(barLevel, expBar->percentage) > std::pair(level, goal)) {
        setLv(level);
        expBar->percentage = 0;
    }

    std::vector<Action*> runs;
    float from = expBar->percentage;
    for (int passed = barLevel; passed < level; ++passed, from = 0) {
        runs.push_back(Act::progressFromTo((100 - from) * secondsPerPercent, from, full));
        runs.push_back(Act::call(this, &CCBCommunityHeroSprite::onBarFull));
    }
    runs.push_back(Act::progressFromTo((goal - from) * secondsPerPercent, from, goal));
    expBar->stopAllActions();
    expBar->runAction(Act::sequence(runs));
}

void CCBCommunityHeroSprite::setLv(int level) {
    barLevel = level;
    LblLevel->text = std::to_string(level);
}

void CCBCommunityHeroSprite::onBarFull() {
    setLv(barLevel + 1);
    expBar->percentage = 0;
}

// It moves up into the place of the payments' gifts, once those are gone.
void CCBCommunityHeroSprite::adjustGiveVIPBtn() {
    const UserDataEx* const ex = UserDataEx::shareInstance();
    BtnGiveVIP->visible = !hasBit(ex->giveVip, WelfareRules::freeVipClaimedBit);
    BtnGiveVIP->position.x = ex->secondRecharge == EventRules::claimed ? GiftPlace->position.x : giveVipX;
}

// Its buttons

Node* CCBCommunityHeroSprite::open(kUIMenuTag menu, ShowSubLayerType type) {
    post("CMTHEROSTOPRUN_NOTE");
    return SubLayerManager::getInstance()->showSubLayerByTag(menu, type);
}

void CCBCommunityHeroSprite::onRoleIconBtn() { open(MenuTag::role); }

void CCBCommunityHeroSprite::onAdd() {
    post("CMTHEROSTOPRUN_NOTE");
    OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::energyPurchases, true);
}

void CCBCommunityHeroSprite::onShowDialog() { offerEnergy(); }

void CCBCommunityHeroSprite::onHidePlayers() {
    UserData::sharedInstance()->setHiddenPlayer(BtnHidePlayers->getTurnOn());
}

void CCBCommunityHeroSprite::onShowVipInfo() { open(MenuTag::activityWindow); }

void CCBCommunityHeroSprite::onGiveVIP() {
    constexpr int freeVipActivity = 8;
    if (auto* const welfare = dynamic_cast<RoutedPanel*>(open(MenuTag::welfare)))
        welfare->selectActivity(freeVipActivity);
}

void CCBCommunityHeroSprite::OnHTRecharge() { open(MenuTag::activityWindowTab3); }

void CCBCommunityHeroSprite::OnUnionWarActivity() {
    SubLayerManager::getInstance()->cleanAllTag(); // the war's window closes into the street
    if (UserData::sharedInstance()->guildId != 0) OnlineManager::sharedManager()->userUnionBossStateAndRank();
    else open(MenuTag::guild);
}
