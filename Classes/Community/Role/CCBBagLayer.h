// The bag in three pages, from which things are used, worn and sold. The role window shows it, and so does a
// merchant:
//
//     CCBBagLayer* const bag = BagPlace->addChild(CCBBagLayer::create());
//     bag->inShop = true;
//     bag->setHeroData(hero);
//     bag->setBagSelectByType(CCBBagLayer::equipmentPage);
//     touch(own, buttons);        with at least two free priorities before that of the buttons
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Control/TabColumn.h"
#include "Community/Role/RoleView.h"
#include "Controlls/GoodsCountMessageBox.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzListScrollView.h"
#include "Controlls/QzNumberView.h"
#include "Network/Messages/Sword.h"
#include "engine/control_button.h"
#include "engine/label.h"

class ItemView;

class CCBBagLayer : public LayoutPanel<CCBBagLayer, RoleView>,
                    public QzScrollDelegate,
                    public QzNumberViewDelegate {
public:
    static constexpr auto layoutFile = "CCBHeroResource/BagLayer.ccbi";
    enum Page { itemPage, equipmentPage, stuffPage, pageCount }; // books lie with the equipment

    bool inShop = false; // there equipment is only sold, not worn

    void setBagSelectByType(int page) { nodeMenu->select(page); } // any other number changes nothing
    void setButtonPriority(int priority) override;

private:
    CCB_NODES(Node, nodeBag)
    CCB_NODES(TabColumn, nodeMenu)
    CCB_NODES(ControlButton, BtnAddBag)
    CCB_NODES(Label, lblBagCount)
    CCB_SELECTORS(onAddBag)
    CCB_OBSERVE_ON_STAGE("BAGCHANGE_NOTE", refreshHeroData)
    CCB_OBSERVE_ON_STAGE("BAGITEMCHANGE_NOTE", showItems)
    CCB_OBSERVE_ON_STAGE("BAGEQUIPCHANGE_NOTE", showEquipment)
    CCB_OBSERVE_ON_STAGE("BAGSTUFFCHANGE_NOTE", showStuff)
    CCB_OBSERVE_ON_STAGE("BAGSIZECHANGE_NOTE", setBagCount)
    CCB_OBSERVE_ON_STAGE("UNIQUE_KUNG_FU_DEAL", dealResult)

    void loadLayer() override;
    void onExit() override;
    void onSelectType(int page) { pageView->setListIndex(page, isOnStage()); }
    void scrollViewIndex(int page) override { setBagSelectByType(page); }

    void show(RoleData&) override;
    void showItems();
    void showStuff();
    void showStacks(Page page, const std::map<u32, package_item_t>& stacks);
    void showEquipment();
    ItemView* createCell(u32 itemId, u32 count, Callback<Node*> onTap) const;
    void createGrid(Page page, std::vector<Node*> cells);
    void setBagCount();

    void onItemInfo(const package_item_t& stack, Node* cell);
    void onEquipInfo(const package_equipment_t& piece, Node* cell);
    void onSaleItem(const package_item_t& stack);
    void dealResult(const cli_user_decompose_book_out* result);

    void onAddBag();
    void numberChange(int index) override;
    void onConfirmBuy(Node* counted);

    QzListScrollView* pageView = nullptr;
    std::array<ListBox*, pageCount> grids{};
    Weak<GoodsCountMessageBox> expansionBox;
};
