// Message boxes, what the top overlay shows, and item icons.

#include "Community/Control/BagItemButton.h"
#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/PressedButton.h"
#include "Controlls/BuyMessageBox.h"
#include "Controlls/GoldGuideMessageBox.h"
#include "Controlls/GoodsCountMessageBox.h"
#include "Controlls/GoodsUseMessageBox.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/QzWaitForConnectLayer.h"
#include "Controlls/RankAwardMessageBox.h"
#include "Controlls/RechargeMessageBox.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/LocalLanguage.h"
#include "tools/gallery/SampleStage.h"

using LocalLanguage::getLocalString;

// Most boxes and tips here go through this one shared layer, which puts them up itself. The boxes
// with a class of their own are created and then shown by showMessageBox, and neither kind is
// handed to the stage.
static QzTopLayer* overlay() { return QzTopLayer::getInstance(); }
// One text for many boxes, so that their layouts can be compared with the same words in them.
static const std::string& longText() { return getLocalString("net_fail_retry"); }

// Items of different kinds, used again in several samples below. These are u32 constants, which
// matters where they stand in one list with plain numbers.
constexpr u32 pill = 10002, gem = 20703, card = 60005, rareCard = 60069, fragment = 102002, tea = 69002;

SAMPLE(BoxOk) { overlay()->showOKMsgBox(longText()); }
SAMPLE(BoxOkCancel) { overlay()->showOKCancelMsgBox(longText(), Align::left, {}, {}, {}, {}); }
SAMPLE(BoxUpdate) { overlay()->ShowUpdate(QzTopLayer::optionalUpdate); }
SAMPLE(BoxRemind) { overlay()->showRemindMsgBox(1, longText(), {}); }
SAMPLE(BoxBuy) { BuyMessageBox::create(longText(), "item_5.png", 30, 50, true)->showMessageBox(); }
SAMPLE(BoxGoldGuide) { GoldGuideMessageBox::showGetGuideLayer(longText()); }
SAMPLE(BoxRecharge) { RechargeMessageBox::create()->showMessageBox(); }
SAMPLE(BoxRankAward) { RankAwardMessageBox::create(250'000, 480)->showMessageBox(); }

SAMPLE(BoxGoodsCount) {
    const std::string name = GameData::getItem(pill)->item_name;
    GoodsCountMessageBox::create(getLocalString("word_buy"), name, {ItemId::gold, 25}, 20)->showMessageBox();
}

SAMPLE(BoxGoodsUse) {
    GoodsUseMessageBox::create(getLocalString("word_use"), GameData::getItem(pill)->item_name, 3)
        ->showMessageBox();
}

// Unlike the boxes, the waiting layer is shown on the stage and its loading is started by hand.
SAMPLE(OverlayWaiting) { stage.show(QzWaitForConnectLayer::WaitLayerInit())->runLoading(); }
SAMPLE(OverlayTip) { overlay()->ShowTip(longText()); }
SAMPLE(OverlayColourTip) {
    // Dollar signs enclose the marked pieces: the player's name, 20 and GOLD_ICON. The colours go
    // by order, green to the name and yellow to the 20; the icon needs none, and the text between
    // is white.
    overlay()->ShowTip("$" + getLocalString("example_player") + "$ +$20$ $GOLD_ICON$",
                       {Colors::green, Colors::yellow},
                       Colors::white);
}
SAMPLE(OverlaySimpleTip) {
    overlay()->ShowSimpleTip({getLocalString("txt_hp") + " +120", getLocalString("txt_def_crit") + " +8"},
                             Colors::green);
}
SAMPLE(OverlayCardReveal) { overlay()->popCardLayer(rareCard); }

SAMPLE(OverlayReward) {
    overlay()->ShowSingleTip(fragment, 12);
    stage.settlingTime = 0.75;
}

SAMPLE(OverlayAwardDetail) {
    QzTopLayer::Items items{{ItemId::silver, 250'000}, {ItemId::gold, 60}, {pill, 3}, {gem, 2}, {21001, 5}};
    // The u on the numbers is needed: the constants are u32, and a braced list in a loop must have
    // a single type. With the five above, eleven items are shown, enough to fill more than a short
    // row.
    for (u32 id : {card, fragment, tea, 102003u, 102004u, 102005u}) items.push_back({id, 1});
    overlay()->ShowAwardLayer(items, true);
}

SAMPLE(ItemControls) {
    Node* const page = stage.show(ColorLayer::create({30, 28, 26, 255}));
    auto* const currencies = place(page, ItemInfoControl::create(), {100, 600});
    currencies->loadView({ItemId::silver, ItemId::gold, ItemId::power, ItemId::energy}, -20, true);

    float x = 70;
    // One column for each item, at x 70, 180, 290, 400 and 510, with three ways of showing it one
    // below the other.
    for (u32 id : {pill, gem, card, fragment, tea}) {
        // The two looks differ so that between them the options are seen: a frame behind and a
        // plain name here, the effect, the rich name and the frame in front below.
        const IconLook framed{.withName = true, .withFrame = true};
        const IconLook shining{.withEffect = true, .withName = true, .richName = true, .foreFrame = true};
        // A count of 150'000 tries the room for a long number; the next row has a count of 1.
        place(page, CommonUtility::createItemSprite(id, 150'000, -30, framed), {x, 510});
        place(page, CommonUtility::createItemSprite(id, 1, -30, shining), {x, 385});
        // The tea gets -1 where the others get 7, so that the button is also seen without an
        // ordinary count.
        place(page, BagItemButton::create(CommonUtility::getItemIcon(id), -30), {x, 260})
            ->setItemNum(id == tea ? -1 : 7, id);
        x += 110;
    }

    // A follower with experience beside one whose other fields are left at their defaults.
    place(page, CommonUtility::createFollowerHeadIcon({.item_id = card, .exp = 5000}, -30, true), {70, 140});
    place(page, CommonUtility::createFollowerHeadIcon({.item_id = tea}, -30, false, {}, true), {180, 140});
    // The same button in both states, at x 330 and 465; the first is the selected one.
    for (int tab = 0; tab < 2; ++tab) {
        auto* const button =
            PressedButton::create("public/public_btn_menu.png", "public/public_btn_menu_sele.png", -30, true);
        place(page, button, {330.f + 135 * tab, 140})->setSelected(tab == 0);
    }
    // The id is worked out from the rare card's: 60069 + 3 = 60072.
    place(page, CommonUtility::createFollowerCardIcon(rareCard + 3, 42, 3, true), {770, 300});
}
