// For developers: asks the server for currencies and items. Nothing in the game opens it.

#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/FormatText.h"

namespace {

// What one button asks for. The amount is signed, and the list holds negative amounts and a zero
// too; they are sent as they stand.
struct Grant {
    u32 itemId;
    i32 amount;
};

// The buttons appear in this order, ahead of the materials and pieces. An id that the item table
// lacks gets no button, because makeEntry returns null for it.
constexpr Grant fixedGrants[] = {
    {ItemId::silver, 50000},
    {ItemId::silver, -500},
    {ItemId::heroExp, 500},
    {ItemId::heroExp, -500},
    {ItemId::heroExp, 50000},
    {ItemId::heroExp, 5000},
    {ItemId::gold, 50000},
    {ItemId::gold, -500},
    {ItemId::power, 50000},
    {ItemId::nerve, 50000},
    {ItemId::energy, 50000},
    {100003, 500},
    {100004, 500},
    {100005, 500},
    {100006, 500},
    {100007, 500},
    {10013, 500},
    {10006, 0},
    {ItemId::prestige, 500},
};
// Each of these is offered in tens.
constexpr u32 grantedMaterials[] = {20706,
                                    20707,
                                    20708,
                                    20711,
                                    20712,
                                    20713,
                                    20721,
                                    20722,
                                    20723,
                                    20731,
                                    20732,
                                    20733,
                                    20741,
                                    20742,
                                    20743,
                                    10082,
                                    10060};

class CheatLayer : public LayoutPanel<CheatLayer> {
public:
    static constexpr auto layoutFile = "Helper/CheatLayer.ccbi";

private:
    CCB_NODES(Label, LblUser)
    CCB_NODES(ListBox, Grants)

    void loadLayer() override {
        touch(-40, -41);
        const UserData& user = *UserData::sharedInstance();
        LblUser->text = formatText("UserID:  %d", user.userId);

        std::vector<Grant> grants(std::begin(fixedGrants), std::end(fixedGrants));
        for (const u32 itemId : grantedMaterials) grants.push_back({itemId, 10});
        for (u32 index = 0; index < 24; ++index) {
            // Twelve pairs of ids, a hundred apart: index 0 and 1 give 40001 and 40002, index 2
            // gives 40101, and index 23 gives 41102.
            const item* const piece = GameData::getItem(40001 + index / 2 * 100 + index % 2);
            // Profession 0 fits every hero; other pieces are offered only to the hero whose role
            // they match.
            if (piece && (piece->profession == 0 || piece->profession == user.hero->roleId))
                grants.push_back({u32(piece->item_id), 1});
        }
        Grants->fill(grants, [this](Grant grant) { return makeEntry(grant); });
    }

    Node* makeEntry(Grant grant) {
        // This test has to come before describe, which dereferences the item, both here and later
        // when the reply arrives.
        if (!GameData::getItem(grant.itemId)) return nullptr;
        QzButton* const entry = QzButton::create("public/row.png", 0);
        entry->stretchTo({210, 46});
        entry->setLbl(describe(grant), Fonts::bold, 18);
        // The grant is captured by value, since the tap comes long after this call has returned.
        entry->onTouchEnd = {this, [grant](CheatLayer* self) { self->cheatItem(grant); }};
        return entry;
    }

    static std::string describe(Grant grant) {
        return formatText("%s X%d", GameData::getItem(grant.itemId)->item_name, grant.amount);
    }

    // One request at a time: taps made while an answer is awaited are dropped silently. The tip
    // naming the grant waits for the server's reply, while a request that could not be sent is
    // reported at once.
    void cheatItem(Grant grant) {
        if (asking.isWaiting()) return;
        const bool sent = asking.send(
            [&] { return OnlineManager::sharedManager()->userCheatItem(grant.itemId, grant.amount); },
            {this, [grant](CheatLayer*) { QzTopLayer::getInstance()->ShowTip(describe(grant)); }});
        if (!sent) showLocalTip("cheat_not_sent");
    }

    PendingRequest asking{Cmd::cheatItem, "CHEAT_ITEM_NOTE"};
};

} // namespace

CCB_PANEL(CheatLayer)
