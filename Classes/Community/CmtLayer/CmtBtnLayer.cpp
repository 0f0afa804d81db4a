#include "Community/CmtLayer/CmtBtnLayer.h"

#include "Community/SubLayerManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ResourcesManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(CmtBtnLayer);

void CmtBtnLayer::showPlayer() {
    const UserData* const user = UserData::sharedInstance();
    LblName->text = user->nickname;
    LblLevel->text = LocalLanguage::formatLocalString("town_hero_level", user->hero->getLV());
    BarExp->percentage = 100 * GameData::getExpPercent(user->hero->getExp());

    if (const UnitResource_t* const look = ResourcesManager::getUnitResConf(user->hero->roleId))
        SprHead->setPicture(look->headImage);
    if (const CommunitymapConf_t* const town = GameData::getCmdMapConf(user->getCurCommunityID()))
        LblTown->text = town->name;
}

void CmtBtnLayer::onMenu(Node* button) {
    SubLayerManager::getInstance()->showSubLayerByTag(kUIMenuTag(button->tag), ShowSubLayerType::fresh);
}
