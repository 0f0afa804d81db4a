// A page of the activity window: what each VIP level adds to the privileges.
#include "Community/Control/ListBox.h"
#include "Community/Control/TabWindow.h"
#include "Community/Recharge/VipProgress.h"
#include "Controlls/Placement.h"
#include "Controlls/QzListScrollView.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/VipConf.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/sprite.h"

namespace {

struct Privilege {
    int row; // of the VIP table, counted from 1, which chooses the icon
    std::string text;
};

constexpr int plainRow = 0, giftRow = 2, firstPrivilegeRow = 3, newFeatureRow = 20;

// The level's texts belong, in their order, to the rows that have grown with it. A new feature comes first.
std::vector<Privilege> privilegesOf(int level) {
    const auto valueAt = [](int vipLevel, int row) {
        return GameData::getVipFunction(vipLevel, eVipFunc(row - 1));
    };
    std::vector<int> rows;
    for (int row = firstPrivilegeRow; row < newFeatureRow; ++row)
        if (row != 6 && row != 17 && valueAt(level, row) > valueAt(level - 1, row)) rows.push_back(row);
    if (valueAt(level, newFeatureRow) != 0) rows.push_back(newFeatureRow);

    const std::vector<std::string> texts = CommonUtility::split(GameData::pVipConf->getVipText(level), "#");
    std::vector<Privilege> privileges;
    for (std::size_t i = 1; i < texts.size(); ++i)
        privileges.push_back({i <= rows.size() ? rows[i - 1] : plainRow, texts[i]});
    std::ranges::stable_partition(privileges, [](const Privilege& one) { return one.row == newFeatureRow; });
    privileges.insert(privileges.begin(),
                      {giftRow, LocalLanguage::formatLocalString("vip_gift_title", level)});
    return privileges;
}

Node* createPrivilegeCell(const Privilege& privilege) {
    constexpr Size size{214, 118};
    Node* const cell = Node::create();
    cell->setContentSize(size);
    addNinePatch(cell, "public/row.png", 12, size.centre(), size);
    place(cell,
          Sprite::create(formatText("BonusNew/privilege_icon_%d.png", privilege.row)),
          {size.width / 2, 84});
    if (privilege.row == newFeatureRow) place(cell, Sprite::create("Shop/new.png"), {34, 92});
    ColorLabelTTF* const text =
        ColorLabelTTF::createParagraph(privilege.text, 17, Colors::white, {Colors::green}, size.width - 16);
    text->align = Align::centre;
    text->refresh();
    place(cell, text, {size.width / 2, 28});
    return cell;
}

class CCBVipPrivilegePanel : public LayoutPanel<CCBVipPrivilegePanel, Node>, public QzScrollDelegate {
public:
    static constexpr auto layoutFile = "BonusNew/VIPPrivilegePanel.ccbi";

private:
    static constexpr int pageCount = VipConf::maxLevel; // the first is that of level 1

    CCB_NODES(VipProgress, Header)
    CCB_NODES(Label, LblPageLevel)
    CCB_NODES(Node, scrollBg)
    CCB_SELECTOR_AS("onLeft", onLeftClick)
    CCB_SELECTOR_AS("onRight", onRightClick)

    void loadLayer() override {
        const Size size = scrollBg->getContentSize();
        Node* const strip = Node::create();
        strip->setContentSize({pageCount * size.width, size.height});
        pages = scrollBg->addChild(QzHorizeListScrollView::create(
            0, pageCount, size.width, TabWindow::buttonPriority - 1, size, strip));
        pages->scrollDelegate = this;
        turnTo(std::clamp<int>(UserData::sharedInstance()->getVipLevel(), 1, pageCount) - 1, false);
    }

    void onLeftClick() { turnTo(pages->getIndex() - 1, true); }
    void onRightClick() { turnTo(pages->getIndex() + 1, true); }

    void turnTo(int page, bool animated) {
        if (page < 0 || page >= pageCount) return;
        pages->setListIndex(page, animated);
        scrollViewIndex(page);
    }

    // Its neighbours are built with it, for a drag shows them first.
    void scrollViewIndex(int page) override {
        for (const int near : {page - 1, page, page + 1}) showScrollNodeByIndex(near);
        LblPageLevel->text = LocalLanguage::formatLocalString("vip_privileges_of", page + 1);
        Header->setGoal(page + 1);
    }

    void showScrollNodeByIndex(int page) {
        Node* const strip = pages->getContainer();
        if (page < 0 || page >= pageCount || strip->getChildByTag(page)) return;

        const Size size = scrollBg->getContentSize();
        ListBox* const grid = ListBox::create(size, TabWindow::buttonPriority);
        place(strip, grid, {page * size.width, 0}, Anchor::bottomLeft)->tag = page;
        grid->columns = 3;
        grid->gap = 5;
        grid->fill(privilegesOf(page + 1), createPrivilegeCell);
    }

    QzListScrollView* pages = nullptr;
};

} // namespace

CCB_PANEL(CCBVipPrivilegePanel)
