// The smithy: the slots of a role on the left, and on the right one of six tabs, which works on the piece
// that is selected. The window is in this class's own source file, what it asks of the server in Forging.cpp,
// and its lessons in SmithyLessons.cpp. It waits off stage while the player is led elsewhere.
#pragma once

#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/SmithyPanel.h"
#include "Community/Control/TabColumn.h"
#include "Community/Equipment/CCBEquipmentConfirm.h"
#include "Community/Equipment/IEquipmentLayer.h"
#include "Community/RoutedPanel.h"
#include "Tutorial/TutorialUIDelegate.h"

class DiamondBagPanel;
class EquipmentPanel;

class CCBEquipmentTitleLayer : public LayoutPanel<CCBEquipmentTitleLayer, GrayLayer>,
                               public RoutedPanel,
                               public SmithyPanel,
                               public EquipmentPartDelegate,
                               public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "Equipment/EquipmentTitleLayer.ccbi";
    enum Tab { strengthenTab = 1, upgradeTab, washTab, inlayTab, fusingTab, refiningTab };

    CCBEquipmentTitleLayer();

    void onSelectTab(int tab) override; // a tip explains one that is not open yet
    void showPage(Page page) override;
    void setSelect(int roleId, int slot) override;
    void setDiamondEquipmentType(std::array<i32, 2> slots) override { slotsOfGem = slots; }
    void openExtractLayer(u32 patternId) override;

    // Whether the player has all that it takes, but for the silver.
    static bool canStrengthen(const package_equipment_t& piece);
    static bool canUpgrade(const package_equipment_t& piece);

private:
    static constexpr int buttonPriority = -40;

    CCB_NODES(TabColumn, Tabs)
    CCB_NODES(Node, SlotPlace, TabPlace, NothingWorn)
    CCB_NODES(ItemInfoControl, node_item_info)
    CCB_NODES(ControlButton, BtnClose, btnGetItem, btnGetJewel)
    CCB_SELECTORS(onClose, onGetItem, onGetJewel)
    CCB_OBSERVE("BAGCHANGE_NOTE", refresh)
    CCB_OBSERVE("ATTRBITECHANGE_NOTE", refresh)
    CCB_OBSERVE("GET_EQUIPMENT_STRENGTHEN_CD_SUCC_NOTE", onCoolDownKnown)
    CCB_RENEW(refresh(); askForCoolDown()) // he may come back with more silver, or wearing something else

    // The window
    void loadLayer() override;
    void onOptionSelect(int tab);
    template <class Layer> Layer* addTabLayer();
    void selectPieceFor(int tab);
    void refresh();
    void showSelectedPiece();
    void onPartLayerItemClick(Node* icon, u32 itemId) override;
    void onPartLayerMaterialClick(Node* icon, u32 itemId) override;
    void findMaterial(u32 itemId);
    void onStrengthenPartLayerExtract() override { openExtractLayer(0); }
    void onGetItem();
    void onGetJewel();
    void onClose();

    // Forging
    void onStrengthenPartLayerStrengthen() override;
    void onStrengthenPartLayerOneStrengthen() override;
    void strengthen(const package_equipment_t& piece, bool oneKey);
    void onStrengthened(const Payload& news);
    void askForCoolDown();
    void onCoolDownKnown(const std::vector<int>* lockedAndSeconds);
    void showCoolDown(bool locked, u32 seconds);
    void onStrengthenPartLayerCancelCoolDown() override;
    void clearCoolDown();
    void onUpgradePartLayerUpgrade() override;
    void confirmUpgrade(const package_equipment_t& piece, u32 nextItemId, u32 gold);
    void onUpgraded();
    void onWashPartLayerWash(u32 washMode) override;
    void wash(const package_equipment_t& piece, u32 washMode);
    void onConcisePartLayerUpgrade() override;
    CCBEquipmentConfirm* confirm(EquipmentConfirmType type,
                                 const package_equipment_t& after,
                                 Callback<> confirmed,
                                 const std::map<u32, u64>& price = {});
    void send(PendingRequest& pending, const std::function<int()>& request, Callback<const Payload&> done);
    void celebrate();
    void giveButtonsBack();

    // Lessons
    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo& info) override;
    void checkTutorialStatus();
    void followLessonTo(int tab);
    void pointAtTipButton();
    static void countLessonStrengthening();
    static int upgradeLessonAtItsButton(); // the step, or 0
    static void endLessons();

    EquipmentPanel* slots = nullptr;
    DiamondBagPanel* gemBag = nullptr;
    Weak<IEquipmentLayer> tabLayer;               // none on the fusing tab
    std::optional<std::array<i32, 2>> slotsOfGem; // for the next choice of the inlay tab
    PendingRequest strengthening, cooling, upgrading, washing, refining;
};
