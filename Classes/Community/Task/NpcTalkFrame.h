// The window in which one of the townsfolk speaks: his bust, his name and his words. Layouts can contain it,
// and put their buttons into it.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "engine/label.h"
#include "engine/sprite.h"

class NpcTalkFrame : public LayoutPanel<NpcTalkFrame, Node> {
public:
    static constexpr auto layoutFile = "CCBTaskResource/NpcTalkFrame.ccbi";

    // Of the panels that have one: before all that the town has, and behind the tutorial.
    static constexpr int panelPriority = -64;

    void say(int npcId, const std::string& words);

private:
    CCB_NODES(Sprite, SprBust)
    CCB_NODES(Label, LblName, LblSpeaker, LblTalk)
};

// Gives the sprite that NPC's bust; an unknown one hides it.
void showNpcBust(Sprite* sprite, int npcId);
