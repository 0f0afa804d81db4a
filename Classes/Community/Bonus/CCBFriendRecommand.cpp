// Players whom the hero might befriend, all with one tap; the first time in each bracket of levels brings a
// reward.

#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Friend.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/FormatText.h"

namespace {

// The players and the bracket are read once, when the panel is built, and stay as they were then.
// One tap asks to befriend the whole list in a single request, and its reply stamps the reward if
// a bracket was open at the start.
class CCBFriendRecommand : public LayoutPanel<CCBFriendRecommand, GrayLayer> {
public:
    static constexpr auto layoutFile = "Bonus/FriendRecommand.ccbi";

private:
    CCB_NODES(ListBox, nodeFriendListNode)
    CCB_NODES(RewardSlots, rewardNode)
    CCB_NODES(ControlButton, btnAdd)
    CCB_NODES(Node, btnDown, LblReward, Stamp)
    CCB_SELECTORS(onGetRewardAndAddFriend, onDown)

    void loadLayer() override {
        // With 9 players the arrow stays hidden; the tenth makes it appear.
        constexpr std::size_t inSight = 9;
        touch(Priority::routedPanel, -30);
        nodeFriendListNode->fill(players, createCard);
        btnDown->visible = players.size() > inSight;
        LblReward->visible = bracket.has_value();
        // Without an open bracket there is no recipe to look up, and the slots are left as the
        // layout has them.
        if (bracket) rewardNode->showRecipe(WelfareRules::friendRecipe(*bracket));
    }

    static Node* createCard(const friend_info_t& player) {
        constexpr Size size{252, 88};
        Node* const card = Node::create();
        card->setContentSize(size);
        addNinePatch(card, "public/row.png", 12, size.centre(), size);
        if (Sprite* const head = place(card, Sprite::create(headOfRole(player.unit_id)), {46, 44}))
            shrinkInto(head, {70, 70});
        // A long nick is shrunk into its room, so that it can't run over the card's edge.
        shrinkInto(addLabel(card, fitToShow(player.nick.view()), 20, {90, 58}, Colors::white, Anchor::left),
                   {154, 30});
        addLabel(card, formatText("Lv.%d", player.level), 18, {90, 28}, Colors::title, Anchor::left);
        return card;
    }

    void onDown() { nodeFriendListNode->scrollToRow(3); }

    void onGetRewardAndAddFriend() {
        List<add_friend_info_t> asked;
        // Nobody can be left out: each player of the list goes into the request, by nick and id
        // only.
        for (const friend_info_t& player : players)
            asked.push_back({.nick = player.nick, .user_id = player.user_id});
        adding.send([&] { return OnlineManager::sharedManager()->useraddFriendListCode(asked); },
                    {this, &CCBFriendRecommand::onGetreward_cbk});
    }

    void onGetreward_cbk() {
        // Nothing here enables the button again, so the same list can't be asked twice once the
        // reply has come.
        btnAdd->enabled = false;
        if (!bracket) return;

        Stamp->visible = true;
        // The recipe is used only to show its items; with none found, the stamp alone tells of the
        // reward.
        if (const SwapItem_t* const recipe = GameData::getSwapItem(WelfareRules::friendRecipe(*bracket)))
            QzTopLayer::getInstance()->ShowAwardLayer(recipe->itemsOut, true);
    }

    // This must stay above the next two fields: members are initialised in the order of their
    // declaration, and both read from it.
    UserData& user = *UserData::sharedInstance();
    // A copy, so that the list shown and the list asked for are the same even if the user's data
    // changes meanwhile.
    const std::vector<friend_info_t> players = user.getfriendList();
    const std::optional<u32> bracket =
        WelfareRules::openFriendBracket(user.hero->getLV(), user.ex->recommendFlags);
    PendingRequest adding{Cmd::addFriends, "USER_BY_ADD_FRIEND_LIST_CMD"};
};

} // namespace

CCB_PANEL(CCBFriendRecommand)
