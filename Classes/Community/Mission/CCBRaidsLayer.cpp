/*
 * Reveals the rounds of a raid row by row, keeps a running total, and offers another raid at the
 * end. setBattleResult and addBattlePrize append rounds; update then adds one row, waits for its
 * animation and calls itself until there are as many rows as rounds. Beside this chain a schedule
 * calls showState every second, which reads RaidManager and decides which labels and buttons are
 * visible. Haul sums the prizes, both for a single row and for the total.
 */
#include "Community/Mission/CCBRaidsLayer.h"

#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Mission/CCBRaidTimesLayer.h"
#include "Community/Mission/RaidManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/MissionRules.h"
#include "Tutorial/QzTutorialLayer.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/timers.h"

#include <ranges>

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

CCB_PANEL(CCBRaidsLayer)

namespace {

// The prizes of some rounds, summed up.
struct Haul {
    // takeOut looks at the first match alone, so the items must be merged here: 100 silver from
    // each of two rounds has to be one entry of 200.
    explicit Haul(std::span<const auto_battle_t> rounds) {
        for (const auto_battle_t& round : rounds) {
            items.insert(items.end(), round.prizes.begin(), round.prizes.end());
            bonusExp += round.bonus_exp;
        }
        items = QzTopLayer::mergeItemUnit(items);
    }

    // How many there were of it; it is no longer among the items then.
    u32 takeOut(u32 itemId) {
        const auto found = std::ranges::find(items, itemId, &item_unit_t::item_id);
        // The count is read before the erase, which invalidates the iterator. An item that is not
        // there answers 0 and leaves the list as it is.
        const u32 count = found == items.end() ? 0 : found->count;
        if (found != items.end()) items.erase(found);
        return count;
    }

    // Each is empty when there was none.
    std::string takeLine(u32 itemId, const char* key) {
        const u32 count = takeOut(itemId);
        return count == 0 ? "" : formatLocalString(key, count);
    }

    // The hour of double experience may end between the rounds.
    std::string takeExpLine() {
        const u32 exp = takeOut(ItemId::heroExp);
        if (exp == 0) return "";
        // The doubled text appears only if all of the experience was doubled. A round of 300 with
        // a bonus of 150 passes, as 300 is 2 * 150. Add a plain round of 150 and the sum is 450
        // with the same bonus, so the plain text is used.
        return exp == 2 * bonusExp ? formatLocalString("str_exp_got_and_add", bonusExp, 2)
                                   : formatLocalString("str_exp_got", exp);
    }

    std::vector<item_unit_t> items; // by their ids
    u32 bonusExp = 0;               // the part of the experience that a doubling has brought
};

// One round's row.
class RaidInfo : public LayoutPanel<RaidInfo, Node> {
public:
    static constexpr auto layoutFile = "CCBRaidsResource/RaidInfo.ccbi";

    // Its lines and then its items appear in turn. Answers the seconds until the next row may follow.
    double reveal(int number, const auto_battle_t& round) {
        const bool elite = MissionRules::isElite(round.mission_id);
        LblRound->text = formatLocalString(elite ? "str_raid_xth_eliteboss" : "str_raid_xth", number);

        Haul haul({&round, 1});
        // Taken ahead of the loop, though shown last, because the waiting time at the end also
        // depends on whether there was any power. All three kinds must be out of the haul before
        // Items shows the rest, or they would appear twice.
        const std::string power = haul.takeLine(ItemId::power, "str_inner_got");
        int line = 1;
        // Only a text that is not empty uses up a line, so a round without silver starts with its
        // experience on the first line and leaves no gap. Three texts at most fit the three lines
        // of the layout.
        for (const std::string& text :
             {haul.takeLine(ItemId::silver, "str_money_got"), haul.takeExpLine(), power})
            if (!text.empty()) showLine(Line[line++], text);

        Items->show(haul.items);
        // The icons start at 0.6 seconds, when the lines have waited 0.4 and faded in for 0.2. Two
        // icons pop up at 0.6 and 0.8, which leaves delay at 1.0; the answer is then 1.4 seconds,
        // or 1.6 with a power line.
        double delay = 3 * beat;
        for (Node* icon : Items->getChildren()) popUp(icon, std::exchange(delay, delay + beat));
        return delay + beat * (power.empty() ? 2 : 3);
    }

private:
    static constexpr double beat = 0.2; // seconds

    CCB_NODES(Label, LblRound)
    CCB_NUMBERED(ColorLabelTTF, Line, 1, 3)
    CCB_NODES(RewardSlots, Items)

    static void showLine(ColorLabelTTF* line, const std::string& text) {
        line->setText(text);
        // The fade runs on the pieces of the text and not on the label, so it has to follow
        // setText.
        for (Node* piece : line->getChildren()) {
            piece->opacity = 0;
            piece->runAction(Act::sequence({Act::delay(2 * beat), Act::fadeIn(beat)}));
        }
    }

    static void popUp(Node* icon, double delay) {
        // The layout may have scaled the icon, so it swells relative to its own size: from 0.8 to
        // 1.12 and back to 0.8, each way in 0.1 seconds.
        const float size = icon->scaleX;
        icon->visible = false;
        icon->runAction(Act::sequence({Act::delay(delay),
                                       Act::show(),
                                       Act::scaleTo(beat / 2, size * 1.4f),
                                       Act::scaleTo(beat / 2, size)}));
    }
};

} // namespace

void CCBRaidsLayer::loadLayer() {
    touch(-100, -101);
    // Called once directly, so that labels and buttons are right before the schedule first fires.
    showState();
    schedule(this, &CCBRaidsLayer::showState, every(1));
}

void CCBRaidsLayer::setBattleResult(const MissionConf_t& mission,
                                    const std::vector<auto_battle_t>& roundsSoFar) {
    missionId = mission.ID;
    const auto suffix = MissionRules::isElite(missionId) ? "str_eliteboss_in_raid" : "str_normal_in_raid";
    lblName->text = mission.name + getLocalString(suffix);
    addBattlePrize(roundsSoFar);
}

void CCBRaidsLayer::addBattlePrize(const std::vector<auto_battle_t>& newRounds) {
    // New rounds cancel an earlier wish to stop: onStopped then leaves the panel open, and the
    // player gets to see them.
    stopAsked = false;
    rounds.insert(rounds.end(), newRounds.begin(), newRounds.end());
    // While a row is being revealed, the update that is already waiting will find the new rounds.
    // A second call here would start a second chain and reveal two rows at once.
    if (!revealing) update();
}

void CCBRaidsLayer::update() {
    // Once the rows have caught up there is no new row, revealing turns false and the chain ends.
    // addBattlePrize starts it again when more rounds come.
    RaidInfo* const row = rows.size() < rounds.size() ? RaidInfo::create() : nullptr;
    revealing = row != nullptr;
    if (row) {
        // Rows and rounds belong together by position, so the index is taken before the row is
        // added. Index 0 becomes round 1 for the player.
        const int index = int(rows.size());
        rows.push_back(row);
        Rounds->setCells({rows.begin(), rows.end()});
        Rounds->scrollToRow(index);

        const double duration = row->reveal(index + 1, rounds[index]);
        runAction(Act::sequence({Act::delay(duration), Act::call(this, &CCBRaidsLayer::update)}));
        onGetAll();
    }
    showState();
}

void CCBRaidsLayer::onGetAll() {
    constexpr std::size_t mostItemLines = 5;
    // Sums only the rounds that have a row: with 10 received and 3 rows it covers the first 3, and
    // so does not give away what is still to come.
    Haul haul({rounds.data(), rows.size()});

    std::vector<std::string> lines = {haul.takeLine(ItemId::silver, "str_money_got"), haul.takeExpLine()};
    std::erase(lines, "");
    // Power is not taken out here, so it counts as an ordinary item. The limit of five applies
    // before the lookup: an id without a configuration uses up one of the five and shows nothing.
    for (const auto& [id, count] : haul.items | std::views::take(mostItemLines))
        if (const item* thing = GameData::getItem(id))
            lines.push_back(formatLocalString("str_item_got", thing->item_name, count));

    Total->removeAllChildren();
    const Size box = Total->getContentSize();
    // The lines run down from the top, 42 apart: in a box 300 high they stand at 280, 238 and 196.
    float y = box.height - 20;
    for (const std::string& text : lines) {
        Node* const line = ColorLabelTTF::createParagraph(text, 22, Colors::white, {Colors::title});
        shrinkInto(place(Total, line, {0, y}, Anchor::left), box);
        y -= 42;
    }
}

// The clock tells the time of a running raid; of one that is fought, the rounds still to be revealed.
void CCBRaidsLayer::showState() {
    const RaidManager& raid = *RaidManager::sharedInstance();
    const bool runs = raid.getNum() > 0;
    // update adds a row only while there are more rounds than rows, so this difference cannot fall
    // below 0. With 10 rounds and 4 rows it is 6, shown as 00:00:06; a running raid with 125
    // seconds left shows 00:02:05.
    const int left = runs ? raid.getCounter() : int(rounds.size() - rows.size());

    LblLastTime->text = formatText("00:%02d:%02d", left / 60 % 60, left % 60);
    lblLast->visible = LblLastTime->visible = runs || revealing;
    Waiting->visible = runs && rows.empty();
    BtnRemove->visible = runs;
    // Needs the raid to be over, whereas BtnRemove needs it to run, so the two are never visible
    // together.
    BtnSure->visible = !runs && !revealing && !rows.empty();
}

void CCBRaidsLayer::onRemove() {
    // Set before the request, so that an end note arriving during the call already finds it.
    stopAsked = true;
    RaidManager::sharedInstance()->onStopRaid();
}

// The reply, or a login's word when that was lost.
void CCBRaidsLayer::onStopped() {
    // If the player has not asked to stop, the note leaves the panel open with its results.
    if (stopAsked) removeFromParent();
}

// Once more
void CCBRaidsLayer::onSure() {
    removeFromParent();
    if (QzTutorialLayer::getInstance()->isInTutorialMode()) return;

    QzTopLayer* const overlay = QzTopLayer::getInstance();
    // The energy has to suffice for one round only; how many more it allows is for the popup to
    // work out. In the tutorial the button just closes the panel.
    if (UserData::sharedInstance()->getEnery() < MissionRules::energyFor(missionId))
        CCBGetGuideLayer::showGetGuideLayer(GuideType::energy, getLocalString("mission_tip4"));
    else if (CCBRaidTimesLayer::fightsLeftToday(missionId) == 0)
        overlay->showOKMsgBox(getLocalString("mission_tip19"));
    else CCBRaidTimesLayer::showOn(overlay, missionId);
}
