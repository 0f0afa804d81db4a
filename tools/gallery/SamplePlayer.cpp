#include "tools/gallery/SamplePlayer.h"

#include "Global.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/director.h"
#include "engine/pictures.h"

void loadSamplePlayer() {
    if (static bool loaded = false; !std::exchange(loaded, true)) {
        LocalLanguage::loadLocalString();
        Global::initGlobalParams(Director::designSize().width, Director::designSize().height);
        GameData::loadAllConf();
    }
    Pictures::loadSheet("item/items.plist");
    Pictures::loadSheet("cardicon/cardicon.plist");

    UserData* const user = UserData::sharedInstance();
    user->resetData();
    user->zoneId = 1;
    user->userId = user->loginRoleId = 10001;
    user->nickname = "Lin Yun";
    user->setyxb(128'400);
    user->setGold(860);
    user->setPower(5200);
    user->setPrestige(310);
    user->setNerveValue(940);
    user->setMaxEnery(120);
    user->setEnery(85);
    user->bagCapacity = 100;
}
