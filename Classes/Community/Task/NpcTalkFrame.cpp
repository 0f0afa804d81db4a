/*
 * Fills the speaking window from an NPC id and a text. Without config for the id the words still
 * appear, but both name labels keep what they held.
 */
#include "Community/Task/NpcTalkFrame.h"

#include "Controlls/CRUtils.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "Utility/LocalLanguage.h"

CCB_KIND(NpcTalkFrame);

void NpcTalkFrame::say(int npcId, const std::string& words) {
    showNpcBust(SprBust, npcId);
    LblTalk->text = words;
    if (const CommunityNPC_t* const npc = GameData::getNpcConf(npcId)) {
        LblName->text = npc->name;
        LblSpeaker->text = LocalLanguage::formatLocalString("str_name_title", npc->name.c_str());
    }
}

void showNpcBust(Sprite* sprite, int npcId) {
    const CommunityNPC_t* const npc = GameData::getNpcConf(npcId);
    const CmtNPCResource_t* const look = npc ? GameData::getNpcResourceConf(npc->ResourceID) : nullptr;
    // A missing NPC, look or image ends in null alike, and that hides the sprite below.
    SpriteFrame* const bust = look ? CRUtils::getJpgImage("bust/" + look->bustImage) : nullptr;
    sprite->setFrame(bust);
    sprite->visible = bust != nullptr;
}
