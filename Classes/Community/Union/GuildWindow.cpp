/*
 * Sends a player back to the guild entry when his membership ends, and supplies the byte limit,
 * wording and table rows that guild windows share. Both the membership check and the guild events
 * end in startAfresh: an event leads there at once, the check by way of an action on the window.
 * Rows come in two steps: createRow lays texts under the headers and reports taps on them, then
 * addRowButton sets buttons in from the right end.
 */
#include "Community/Union/GuildWindow.h"

#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GuildLevelConf.h"
#include "ResourcesManager/TableSlot.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/clock.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

// A guildId of 0 means no guild. The way out is put off because the router is still busy with this
// window when it asks.
bool GuildWindow::isStillHis() {
    if (UserData::sharedInstance()->guildId != 0) return true;
    GuildViews::startAfreshSoon(this);
    return false;
}

void GuildWindow::hearGuildEvent(const cli_guild_event_noti_out* event) {
    if (!event) return;
    // An expulsion counts here only if it names this user; that of another member goes on to
    // onGuildEvent like other news.
    const bool expelled =
        event->kind == GuildEvent::expelled && event->target_id == UserData::sharedInstance()->userId;
    if (expelled || event->kind == GuildEvent::dismissed) GuildViews::startAfresh();
    else onGuildEvent(*event);
}

// The edit box

static const bool guildEditBoxIsAKind = Layouts::addKind("GuildEditBox", [](LayoutProperties& from) {
    auto* const box = new GuildEditBox;
    from.read("maxBytes", box->maxBytes);
    from.readText("tooLong", box->tooLong);
    return box;
});

// The box is its own delegate, so giving it another one would switch off the byte limit.
GuildEditBox::GuildEditBox() { delegate = this; }

void GuildEditBox::editBoxChanged(EditBox*, const std::string& typed) {
    // Bytes are counted, not characters: with maxBytes at 21, seven characters of three bytes fit
    // and an eighth makes 24. Left at 0, the limit refuses any text but an empty one.
    if (std::ssize(typed) <= maxBytes) {
        accepted = typed;
        return;
    }
    // Goes back to the last text that fitted, which editBoxBegan sets at the start of each edit,
    // so a long paste is undone as a whole.
    text = accepted;
    close();
    QzTopLayer::getInstance()->ShowTip(tooLong);
}

// Ways and words

void GuildViews::open(kUIMenuTag tag) {
    SubLayerManager::getInstance()->showSubLayerByTag(tag, ShowSubLayerType::push);
}

// The two share their tag, and the router would keep the one that is shown.
void GuildViews::startAfresh() {
    SubLayerManager& router = *SubLayerManager::getInstance();
    router.removeAllSubLayers();
    router.showSubLayerByTag(MenuTag::guild, ShowSubLayerType::fresh);
}

void GuildViews::startAfreshSoon(Node* window) {
    window->runAction(Act::call(window, [](Node*) { startAfresh(); }));
}

void GuildViews::inform(const char* textKey) {
    QzTopLayer::getInstance()->showOKMsgBox(getLocalString(textKey));
}

// Null shows nothing; true and false each have their own tip.
void GuildViews::showFriendResult(const bool* blackListed) {
    if (blackListed) showLocalTip(*blackListed ? "unionapplylist_2" : "unionapplylist_3");
}

std::string GuildViews::membersText(std::size_t members, u32 guildExp) {
    const GuildLevelConf_t* const level =
        GameData::pGuildLevelConf->getGuildLevelConfData(UserDataEx::getUnionLevelByUnionExp(guildExp));
    // A level without a record gives a limit of 0, as in "7/0".
    return formatText("%d/%d", members, level ? level->member_num : 0);
}

std::string GuildViews::ageText(u32 serverTime) {
    // Widened before subtracting, so that a time ahead of the server's gives a negative number
    // instead of a huge one; it then reads as 1 minute. Divisions round down: 7199 seconds are 1
    // hour, and 59 seconds are raised from 0 to 1 minute.
    const i64 seconds = i64(UserDataEx::shareInstance()->serverTime) - serverTime;
    if (seconds >= Clock::secondsADay) return getLocalString("str_long_ago");
    if (seconds >= 3600) return formatLocalString("str_x_hours_ago", seconds / 3600);
    return formatLocalString("str_x_minutes_ago", std::max<i64>(seconds / 60, 1));
}

// Rows

Node* GuildViews::createRow(const Node* headers,
                            const std::vector<std::string>& texts,
                            Callback<> onTap,
                            bool lit) {
    const Size size{headers->getContentSize().width, 56};
    Node* const row = Node::create();
    row->setContentSize(size);
    addNinePatch(row, lit ? "public/row_light.png" : "public/row.png", 12, size.centre(), size);

    float textsEnd = 0;
    for (int column = 0; column < std::ssize(texts); ++column) {
        // Column 0 belongs to the header with tag 1. A text without a header is left out.
        const Label* const header = headers->getChildByTag<Label>(column + 1);
        if (!header) continue;
        Label* const label =
            addLabel(row, fitToShow(texts[column]), 20, {header->position.x, size.height / 2});
        label->box = {header->box.width, size.height - 8};
        label->verticalAlign = VerticalAlign::centre;
        label->shrinksToFit = true;
        // Ends as the right edge of the last header found, so the tap area below stops there and
        // leaves the rest of the row to buttons.
        textsEnd = header->getBoundingBox().right();
    }

    if (QzBaseButton* const area = onTap ? QzBaseButton::create("public/empty.png", 0) : nullptr) {
        place(row, area, {}, Anchor::bottomLeft)->setTouchRect({0, 0, textsEnd, size.height});
        area->onTouchEnd = {row, [onTap](Node*) { onTap(); }};
    }
    return row;
}

QzButton*
GuildViews::addRowButton(Node* row, const char* textKey, int placeFromRight, Callback<Node*> onTap) {
    constexpr Size size{112, 44};
    QzButton* const button = QzButton::createRed(textKey, 0, std::move(onTap));
    button->stretchTo(size);
    const Point end = row->getContentSize().at(Anchor::right);
    // Place 0 lies 8 + 56 = 64 in from the right end, and each further place 112 + 6 = 118 more,
    // so place 1 is at 182.
    return place(row, button, end - Point{8 + size.width / 2 + (size.width + 6) * placeFromRight, 0});
}
