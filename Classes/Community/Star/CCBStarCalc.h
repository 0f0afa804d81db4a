// The astrologers. One of the five is on duty: he draws a stone for silver, and may then hand on to the next,
// who draws better ones.
#pragma once

#include "Community/Star/StarBag.h"
#include "engine/control_button.h"
#include "engine/label.h"
#include "engine/sprite.h"

class CCBStarCalc : public LayoutPanel<CCBStarCalc, StarPage> {
public:
    static constexpr auto layoutFile = "Star/StarCalc.ccbi";
    static constexpr int lesson = 62;

    Node* getDrawAllButton() const { return BtnOneCalc; }
    void onItemClick(StarBagItem* square) override;

private:
    CCB_NODES(Sprite, Eight)
    CCB_NUMBERED(Sprite, Head, 0, 4)
    CCB_NUMBERED(Sprite, Effect, 0, 4) // the glow behind the one on duty
    CCB_NUMBERED(Sprite, Num, 0, 4)    // and the plate with his price
    CCB_NODES(ControlButton, BtnEquip, BtnOneConvert, BtnOneCalc, BtnCalc, BtnCall)
    CCB_SELECTORS(onEquip, onOneConvert, onOneCalc, onCalc, onCall)
    CCB_OBSERVE("GET_STAR_LIST_NOTE", getStarList)
    CCB_OBSERVE("ASTROLOGY_NOTE", astrology)
    CCB_OBSERVE("CALL_ASTROLOGER_NOTE", callAstrologer)

    void loadLayer() override;
    void setIndex(u32 number);
    void getStarList(const cli_user_get_star_list_out* list);

    void onCalc() { drawStones(DrawMode::once); }
    void onOneCalc();
    void drawStones(u32 mode);
    void astrology(const cli_user_astrology_out* result);
    void setButtonsEnabled(bool enabled);

    void onCall();
    void callAstrologer();

    void onOneConvert();
    void onEquip() { onSwitchClick(); }

    u32 astrologer = 1;
    u32 drawMode = DrawMode::once; // of the last draw
};
