// The hub's third tab: a follower takes in his twin, and becomes the card of the next quality.
#include "AudioResource.h"
#include "Community/Control/PanelEffects.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Follower/CardPickers.h"
#include "Community/Follower/FollowerViews.h"
#include "Controlls/CRUtils.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using LIB_FORMULA::get_united_exp, LIB_FORMULA::is_follower_top_quality;

// The panel turns on two cards, main and second. chooseMain sets the first and proposes a twin,
// then hands over to chooseSecond, which sets the other and redraws everything. After a successful
// promotion the effects run first, and only then is main read again as the new card.
class CCBFollowerQuality : public LayoutPanel<CCBFollowerQuality, Node> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerQuality.ccbi";

private:
    CCB_NODES(Node, MainCard, SecondCard, MainHint, SecondHint, Explanation)
    CCB_NODES(Label, MainName, SecondName)
    CCB_NODES(AttributeRows, Attributes)
    CCB_NODES(ControlButton, btnLevelUp, manCardBtn, secondCardBtn)
    CCB_SELECTORS(onManCard, onSecondCard, onLevelUp)
    CCB_RENEW(refreshMain())

    void loadLayer() override {
        MainHint->runAction(CRUtils::createPulse());
        SecondHint->runAction(CRUtils::createPulse());
        // The two cards live in the user data, so they may still hold an earlier choice. An empty
        // record clears both and draws the empty panel.
        chooseMain({});
    }

    // There is no separate flag: a card is chosen when its follower id differs from that of a
    // default FollowerFullInfo.
    static bool isChosen(const FollowerFullInfo& card) {
        return card.followerId != FollowerFullInfo().followerId;
    }
    static follower_info_t recordOf(const FollowerFullInfo& card) {
        return UserDataEx::shareInstance()->getFollowerInfo(u32(card.followerId));
    }
    static void refuse(const char* key) {
        QzTopLayer::getInstance()->showOKMsgBox(LocalLanguage::getLocalString(key));
    }

    // Choosing

    void onManCard() { pick(nullptr, {this, &Self::chooseMain}); }

    void onSecondCard() {
        // The missing main card is reported first, because the question of his quality makes sense
        // only once there is one.
        if (!isChosen(main)) return refuse("str_select_card_tip2");
        if (is_follower_top_quality(u32(main.itemId))) return refuse("str_card_to_max_quality");
        const follower_info_t record = recordOf(main);
        pick(&record, {this, &Self::chooseSecond});
    }

    // Null asks for a main card, a record for a twin of that follower. The record is a local of
    // onSecondCard, so the pointer holds only until this call returns.
    void pick(const follower_info_t* twinOf, Callback<const follower_info_t&> onChosen) {
        auto* const picker = CCBFollowerSelectCardLayer::create();
        if (!picker) return;
        picker->setSelectCardType(twinOf);
        picker->onChosen = std::move(onChosen);
        showOverWindow(this, picker);
    }

    void chooseMain(const follower_info_t& follower) {
        main = fullInfoOf(follower);
        // A new main card always replaces the second one too, as the former twin need not fit him.
        // If none is found, the empty record leaves that place blank.
        chooseSecond(CCBFollowerSelectCardLayer::findFitfollow(follower).value_or(follower_info_t{}));
    }

    // Draws both sides and not just the second, since chooseMain relies on it for the main card as
    // well.
    void chooseSecond(const follower_info_t& follower) {
        second = fullInfoOf(follower);
        showCard(MainCard, u32(main.itemId), u32(main.level), u32(main.skillLevel));
        showCard(SecondCard, u32(second.itemId), u32(second.level), u32(second.skillLevel));
        showItemName(MainName, u32(main.itemId));
        showItemName(SecondName, u32(second.itemId));
        MainName->visible = isChosen(main);
        SecondName->visible = isChosen(second);
        MainHint->visible = Explanation->visible = !isChosen(main);
        SecondHint->visible = !isChosen(second);
        setCardAttrNum();
    }

    void setCardAttrNum() {
        if (!isChosen(main)) return Attributes->show({});
        std::vector<AttributeRows::Row> rows =
            followerRows(attributesOfCard(u32(main.itemId), u32(main.level)));
        if (isChosen(second)) {
            // The card of the next quality has the next item id: card 1001 would become 1002.
            const u32 nextCard = u32(main.itemId) + 1, heroLevel = UserData::sharedInstance()->hero->getLV();
            const u32 exp = get_united_exp(nextCard, u32(main.exp), u32(second.exp), heroLevel);
            // The level is looked up for the quality he will have, because the same experience can
            // mean another level there.
            const AttrArray then =
                attributesOfCard(nextCard, GameData::getFollowerLevelByExp(exp, main.quality + 1));
            // Matched by the kind of attribute and not by position, so each row gets its own new
            // value whatever the order of the rows.
            for (AttributeRows::Row& row : rows) row.remark = formatText("→ %d", then[row.kind]);
        }
        Attributes->show(rows);
    }

    // He may have been promoted, and only that reply lost.
    void refreshMain() {
        // The follower id survives a promotion while the item id changes. A different item id
        // under the same follower id therefore shows that it went through.
        const follower_info_t record = recordOf(main);
        if (isChosen(main) && record.item_id != u32(main.itemId)) chooseMain(record);
    }

    // Promoting

    void onLevelUp() {
        // Comes before the test for a second card: a follower of top quality has nothing to be
        // promoted to, and asking the player to choose a twin would mislead him.
        if (isChosen(main) && is_follower_top_quality(u32(main.itemId))) return refuse("str_card_to_max_lv");
        if (!isChosen(main) || !isChosen(second)) return refuse("str_select_card_tip");
        const auto request = [this] {
            return OnlineManager::sharedManager()->userFollowerPromote(
                u32(main.followerId), u32(main.itemId), u32(second.followerId), u32(second.itemId));
        };
        // The sound belongs to the sending, and stays silent when send reports that nothing was
        // sent.
        if (promoting.send(request, {this, &Self::onPromoteCardSuccessCb}))
            AudioResource::shareAudioResource()->playEffect("music/qualityUp.mp3");
    }

    void setButtonsEnabled(bool enabled) {
        btnLevelUp->enabled = manCardBtn->enabled = secondCardBtn->enabled = enabled;
    }

    // The twin's card glides into the main one, which shines for a while and is then the new card.
    void onPromoteCardSuccessCb() {
        const auto shine = [](Self* self) {
            self->SecondCard->removeAllChildren();
            PanelEffects::playBurst(self->MainCard, PanelEffects::glory, 3);
            PanelEffects::playBurst(self->MainCard, PanelEffects::pillar, 1.5f);
        };
        const auto showPromoted = [](Self* self) {
            self->chooseMain(recordOf(self->main));
            self->setButtonsEnabled(true);
        };
        // The buttons stay off until showPromoted runs 4.5 seconds later, so the pair cannot be
        // changed or sent again during the effects.
        setButtonsEnabled(false);
        PanelEffects::playBurst(SecondCard, PanelEffects::kindling, 2);
        // The card waits 0.5 seconds and glides for 1, so it arrives at 1.5, just when shine
        // removes it. The target is converted to the space of SecondCard, because the moving card
        // is its child and is placed relative to it.
        for (Node* const card : SecondCard->getChildren())
            card->runAction(
                Act::sequence({Act::delay(0.5), Act::moveTo(1, MainCard->toSpaceOf(SecondCard, {}))}));
        runAction(Act::sequence(
            {Act::delay(1.5), Act::call(this, shine), Act::delay(3), Act::call(this, showPromoted)}));
    }

    // References into the user data, not copies: writing to main or second here changes
    // qualityCards itself.
    FollowerFullInfo& main = UserDataEx::shareInstance()->qualityCards[0];
    FollowerFullInfo& second = UserDataEx::shareInstance()->qualityCards[1];
    PendingRequest promoting{Cmd::promoteFollower, "USER_PROMOTE_FOLLOWER_SUCC"};
};

CCB_PANEL(CCBFollowerQuality)
