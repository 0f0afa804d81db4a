/*
 * Fills one row of a ranking. of() creates the row, keeps where the profile would be opened from
 * and has show() set pictures and texts, so a caller gets either a finished row or null.
 * showPrize(), setExtras() and showPicture() are later additions; the last looks the picture up
 * under the userId that show() has stored.
 */
#include "Community/Arena/RankRow.h"

#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/FormatText.h"
#include "engine/pictures.h"

RankRow* RankRow::of(const rank_info_t& entry, ProfileFrom from) {
    RankRow* const row = create();
    if (!row) return nullptr;
    row->from = from;
    row->show(entry);
    return row;
}

void RankRow::show(const rank_info_t& entry) {
    userId = entry.user_id;
    OwnLight->visible = userId == UserData::sharedInstance()->userId;
    Head->setPicture(headOfRole(entry.unit_id));
    LblName->text = fitToShow(entry.nick);
    LblLevel->text = formatText("Lv.%d", entry.level);
    LblFight->text = std::to_string(entry.score);

    if (entry.rank >= 1 && entry.rank <= 3) {
        const std::string ground = formatText("CCBSportsResource/cellbg_%d.png", entry.rank);
        BtnRow->setButtonBgImage(ground);
        RankMark->setPicture(formatText("CCBSportsResource/NO%d.png", entry.rank));
    } else {
        LblRank->text = std::to_string(entry.rank);
    }
    if (entry.rank == 1) LblName->color = Colors::title;
    if (entry.rank == 3) LblName->color = {250, 164, 42};
}

void RankRow::showPrize(u32 prestige) {
    Prize->visible = true;
    LblPrize->text = formatText("+%d", prestige);
}

void RankRow::setExtras(Node* extras) {
    Extras->addChild(extras);
    Eye->visible = false;
    // The row's own tap area ends where Extras begins, so that taps there are left to the buttons
    // inside.
    BtnRow->setTouchRect({0, 0, Extras->position.x, getContentSize().height});
}

void RankRow::showPicture() {
    if (SpriteFrame* const picture = Pictures::findKept(std::to_string(userId))) {
        // The room is measured before the frame changes, for afterwards the box would be that of
        // the new picture.
        const Size room = Head->getBoundingBox().size();
        Head->setFrame(picture);
        shrinkInto(Head, room);
    }
}
