// The list of zones, in pages of twenty and the newest first. Above it stands the one that the player most
// likely wants, selected: the last played, or else one that the service puts forward.
#include "Controlls/HRichLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzGroup.h"
#include "Controlls/QzScrollView.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/QzHttpLogin.h"
#include "LoginLayer/RoleCreationPanel.h"
#include "LoginLayer/ZoneEntry.h"
#include "Utility/LocalLanguage.h"
#include "engine/device.h"
#include "engine/timers.h"

#include <algorithm>

// The zones may arrive after the layer does, so loadLayer() either builds the page buttons or
// polls until it can. showPage() then rebuilds the rows, the highlighted zone and their common
// group for each page. A button carries only an index into zones, which onEnterZone() uses to find
// the entry again; so zones must keep its order while buttons stand.
class CCBSelectServerLayer : public LayoutPanel<CCBSelectServerLayer> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBSelectServerLayer.ccbi";

private:
    CCB_AT(Sprite, backdrop, "248")
    CCB_NODES(Node, node_particle, ZonePlace, PagePlace)
    CCB_NODES(Sprite, LastLogin) // holds the highlighted zone
    CCB_NODES(Label, LblHighlight)
    CCB_NODES(ControlButton, BtnBack)
    CCB_SELECTOR_AS("onEnter", onEnterZone)
    CCB_SELECTORS(onBack)

    void loadLayer() override;
    void refreseSerList(); // while there are no zones
    void createLabelBtn(); // one for each page
    void showPage(int page);
    void setServerList(int first, int end);
    void highlightZone(int first, int end);
    QzSelectButton* createServerButton(int index, bool plain); // joins the group; its tag is the index

    void onLabelBtnCb(Node* button) { showPage(button->tag); }
    void onEnterZone();
    void onBack();

    std::vector<ZoneEntry> zones;
    Ref<QzGroup> group = QzGroup::create(); // of this page
    // Not owned: the buttons belong to the list in PagePlace, which is filled only once.
    std::vector<QzBaseButton*> pageButtons;
};

CCB_PANEL(CCBSelectServerLayer)

using LocalLanguage::getLocalString;

namespace {

enum TouchOrder { backKey = -115, ownButtons = -20, containers = -19, lists = -18, rows = -16, panel = -15 };

constexpr int zonesPerPage = 20;
constexpr Size zoneCell{266, 60};
constexpr float pagePitch = 100;
constexpr int mostEmptySeconds = 5;

LoginController* loginController() { return LoginController::sharedInstance(); }

// Fills the place with a list that shows its top, and answers what takes the rows.
Node* makeList(Node* place, float height) {
    const Size window = place->getContentSize();
    Node* const container = QzContainLayer::create(containers);
    // A container lower than its window is stretched to it, because rows are placed down from the
    // container's top: three zones need 120, but in a window of 400 they still have to start at
    // 400.
    container->setContentSize({window.width, std::max(height, window.height)});

    // This also removes the former page's buttons, which is why showPage() starts a new group
    // before it fills the list.
    place->removeAllChildren();
    QzScrollView* const view = place->addChild(QzScrollView::create(lists, window, container));
    view->direction = ScrollView::Direction::vertical;
    view->setOffset(view->getMinOffset());
    return container;
}

bool isRecommended(const ZoneEntry& zone) {
    return zone.state == ZoneEntry::recommended || zone.state == ZoneEntry::preselected;
}

const char* markOf(const ZoneEntry& zone) {
    if (zone.state == ZoneEntry::busy) return "CCBLoginResource/icon_busy.png";
    return isRecommended(zone) ? "CCBLoginResource/icon_recommend.png" : nullptr;
}

void addRole(Node* button, const ZoneEntry& zone) {
    const Size size = button->getContentSize();
    const float x = size.width - 35;
    Sprite* const head = Sprite::create(formatText("headicon/headicon_%d.png", zone.roleType));
    // The head is scaled only if it could be placed; the level is shown in either case.
    if (place(button, head, {x, size.height / 2 + 4})) head->setScale(0.4f);

    auto* const level =
        HRichLabelTTF::create(formatText("Lv.%d", zone.roleLevel), Fonts::bold, 16, {255, 255, 0});
    level->setStroke({38, 21, 38}, 1.5f);
    place(button, level, {x, 13});
}

} // namespace

void CCBSelectServerLayer::loadLayer() {
    touch(panel, ownButtons);
    BtnBack->setTouchPriority(backKey);
    coverScreen(backdrop);
    LoginLayer::addLoginParticle(node_particle, 0, 0);

    if (loginController()->getSverList().empty())
        schedule(this, &CCBSelectServerLayer::refreseSerList, every(1));
    else createLabelBtn();
}

void CCBSelectServerLayer::refreseSerList() {
    static int emptySeconds = 0; // who has waited once is told at once the next time
    const bool isEmpty = loginController()->getSverList().empty();
    // The first five empty polls, a second apart, pass in silence and the sixth brings the
    // message. Polls that find zones are not counted.
    if (isEmpty && ++emptySeconds <= mostEmptySeconds) return;

    // Polling ends in both cases. After the message the list is not looked at again until the
    // layer is opened anew.
    unschedule(this, &CCBSelectServerLayer::refreseSerList);
    if (isEmpty) QzTopLayer::getInstance()->showOKMsgBox(getLocalString("CCBSelectServerLayer_tip_1"));
    else createLabelBtn();
}

void CCBSelectServerLayer::createLabelBtn() {
    // The layer works on its own list, so the tags keep their meaning even if the controller's
    // list changes later.
    zones = loginController()->getSverList();
    // Rounded up: 45 zones make (45 + 19) / 20 = 3 pages.
    const int count = zones.size(), pages = (count + zonesPerPage - 1) / zonesPerPage;
    Node* const list = makeList(PagePlace, pages * pagePitch);

    for (int page = 0; page < pages; ++page) {
        const char* const picture = "CCBLoginResource/selectServerBtn.png";
        auto* const button = QzBaseButton::createWithFileAndPriority(
            picture, "CCBLoginResource/selectServerBtn_light.png", picture, rows);
        if (!button) continue;
        // Captions count from one and name the full range even on a page that is not full: the
        // third page of 45 zones reads 41 to 60.
        const int first = page * zonesPerPage + 1;
        Label* const caption = button->setLbl(
            LocalLanguage::formatLocalString("d_server_d_server", first, first + zonesPerPage - 1),
            Fonts::bold,
            25);
        caption->color = Colors::white;
        button->tag = page;
        button->onTouchEnd = {this, &CCBSelectServerLayer::onLabelBtnCb};
        // The last page stands at the top. With three pages in a container of 300, page 2 has its
        // upper edge at 300 and page 0 at 100.
        const float top = list->getContentSize().height - pagePitch * (pages - 1 - page);
        pageButtons.push_back(place(list, button, {0, top}, Anchor::topLeft));
    }

    // The newest page is shown unless the last zone is in the list: at index 5 it opens page 5 /
    // 20 = 0.
    int shown = pages - 1;
    for (int index = 0; index < count; ++index)
        if (zones[index].id == loginController()->getLastedSver()) shown = index / zonesPerPage;
    showPage(shown);
}

void CCBSelectServerLayer::showPage(int page) {
    for (QzBaseButton* button : pageButtons) button->setButtonLight(button->tag == page);

    // The end is exclusive and stops at the last zone: page 2 of 45 zones covers 40 up to 45.
    const int first = page * zonesPerPage, end = std::min<int>(first + zonesPerPage, zones.size());
    group = QzGroup::create();
    // The rows must join the group before the highlighted zone does, since highlightZone() selects
    // whichever button joined last.
    setServerList(first, end);
    highlightZone(first, end);
}

void CCBSelectServerLayer::setServerList(int first, int end) {
    // Two zones share a row, and an odd one gets a row to itself: five zones take 3 rows, or 180.
    Node* const list = makeList(ZonePlace, (end - first + 1) / 2 * zoneCell.height);
    const float top = list->getContentSize().height;
    for (int index = first; index < end; ++index) {
        // Counted from the end, so that the newest comes first. On the page from 40 to 45, index
        // 44 gets cell 0 at the top left, and index 41 gets cell 3, the right column of the second
        // row.
        const int cell = end - 1 - index, row = cell / 2, column = cell % 2;
        const Point at{zoneCell.width * column, top - zoneCell.height * (row + 0.5f)};
        place(list, createServerButton(index, false), at, Anchor::left);
    }
}

void CCBSelectServerLayer::highlightZone(int first, int end) {
    const int lastZone = loginController()->getLastedSver();
    // The last zone is sought among all zones and so stays highlighted on every page, whereas a
    // preselected one is sought only on the page shown.
    auto found = std::ranges::find(zones, lastZone, &ZoneEntry::id);
    const bool isChosen = lastZone > 0 && found != zones.end(); // by him, or for him
    if (!isChosen)
        found = std::ranges::find(
            zones.begin() + first, zones.begin() + end, ZoneEntry::preselected, &ZoneEntry::state);

    const int index = found - zones.begin();
    LastLogin->removeAllChildren();
    // A search of the page that fails ends at index == end, which hides the frame. A chosen zone
    // may lie beyond this page, so its index is not compared.
    LastLogin->visible = isChosen || index < end;
    // Visibility is tested first because index may be one past the last zone, where there is no
    // entry to read.
    LblHighlight->text = getLocalString(!LastLogin->visible           ? "select_server"
                                        : zones[index].hasRole()      ? "login_last_server"
                                        : isRecommended(zones[index]) ? "login_recommended_server"
                                                                      : "select_server");
    if (LastLogin->visible) {
        const Point middle = LastLogin->getContentSize().centre();
        // This button lies outside the scrolling list, so it trades the priority of the rows for
        // that of the panel's own buttons.
        if (Node* const button = place(LastLogin, createServerButton(index, true), middle))
            button->setTouchPriority(ownButtons);
    }
    group->setSelectButtonByIndex(group->getButtons().size() - 1); // that one, or else the page's newest
}

QzSelectButton* CCBSelectServerLayer::createServerButton(int index, bool plain) {
    auto* const button = QzSelectButton::create(
        "CCBLoginResource/button_server_normal.png", "CCBLoginResource/button_server_select.png", rows, true);
    if (!button) return nullptr;

    const ZoneEntry& zone = zones[index];
    const Size size = button->getContentSize();
    button->tag = index;
    // The name keeps 58 clear on either side, for the mark on the left and the hero's head on the
    // right, and shrinks if it is longer.
    shrinkInto(button->setLbl(zone.name, Fonts::bold, 22), {size.width - 2 * 58, size.height});
    // Type and level must both be known; with either at zero no hero is drawn.
    if (zone.roleType != 0 && zone.roleLevel != 0) addRole(button, zone);
    if (!plain && markOf(zone)) place(button, Sprite::create(markOf(zone)), {30, size.height / 2});
    group->addBtn(button);
    return button;
}

void CCBSelectServerLayer::onEnterZone() {
    const Node* const selected = group->getSelectBtn();
    // The group can be without a selection, for instance when no button could be created; then
    // there is no tag to go by.
    if (!selected) return Device::showMessageBox(getLocalString("select_server"));

    const ZoneEntry& zone = zones[selected->tag];
    // The controller keeps the choice, and createLabelBtn() and highlightZone() go by it when the
    // list is opened again.
    loginController()->setLastedSver(zone.id);
    QzHttpLogin::getInstance()->selectServer(zone);
    // With a hero on the zone, selecting it is all that is done here; only a player without one
    // goes on to create it.
    if (zone.hasRole()) return;

    Node* const next = loginController()->pushLayer(LOGINLAYERTYPE::roleCreation);
    // pushLayer() answers a plain Node, so the zone is passed on only if the layer really is a
    // creation panel.
    if (auto* const creation = dynamic_cast<RoleCreationPanel*>(next)) creation->setZoneId(zone.id);
}

void CCBSelectServerLayer::onBack() { loginController()->popLayer(); }
