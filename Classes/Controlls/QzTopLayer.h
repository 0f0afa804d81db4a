// What is seen above every panel: the waiting mark, floating tips, flying rewards, boxes and popups. There is
// one, and it moves from scene to scene with all that it shows. It never swallows a touch itself.
#pragma once

#include "Controlls/BaseMessageBox.h"
#include "Utility/Records.h"

class QzWaitForConnectLayer;

// What the overlay tells the two panels that it knows only by name.
struct AwardPopup { // "CCBPrayAward"
    virtual ~AwardPopup() = default;
    virtual void loadAwards(const std::vector<item_unit_t>& items) = 0;
};
struct FollowerInfoPopup { // "CCBShowFollowInfo"
    virtual ~FollowerInfoPopup() = default;
    virtual void setItem(int itemId, int value) = 0;
};

class QzTopLayer : public Layer {
public:
    using Answer = BaseMessageBox::Answer;
    using Items = std::vector<item_unit_t>;

    static constexpr int zOrder = 131; // in its scene
    static constexpr int waitingTag = 888, cardRevealTag = 1001;
    static constexpr int waitingZ = 10; // above all that can be touched, but the question whether to quit

    static QzTopLayer* getInstance();

    // The waiting mark. There is only one, however often it is asked for.

    void ShowWaiting();
    void RemoveWaiting();

    // Tips rise from the middle of the screen and fade.

    void ShowTip(const std::string& text);
    void ShowTip(const std::string& text, const std::vector<Color>& colors, Color other); // "$" ends a piece
    void ShowSimpleTip(const std::vector<std::string>& lines, Color color); // from the bottom up
    Point getTipPosition() const;

    // Rewards fly to where the player keeps them, one after the other.

    void ShowRewards(const Items& items);
    void ShowRewards(const std::vector<package_item_t>& stacks);
    void ShowRecipeRewards(int exchangeId);
    void ShowSingleTip(u32 itemId, u32 count);
    void ShowBoxTip(const std::vector<package_item_t>& stacks, Point from); // slowly, out of an opened box
    void showTipEffect(Point place = {});                                   // {0, 0} is the middle
    bool areRewardsFlying() const;                                          // what wants to be read may wait
    static bool isItemNoIcon(u32 itemId) { return itemId == 100101; }       // that one never flies

    // Points are the screen's. `index` is the item's turn.
    void flyItemToPortrait(u32 itemId, u32 count, Point from, int index, bool bounce, bool normalSize);
    void flySpritToPortrait(Node* sprite, Point from, Point to);

    // Popups

    void ShowAwardLayer(const Items& items, bool merge); // merges only a list too long for the compact popup
    void showCompactAwardLayer(const Items& items);
    static Items mergeItemUnit(const Items& items); // one entry for each id, ascending

    // Null when there is no such panel. Without a file it has its own layout.
    Node*
    showPopupLayer(const std::string& className, const std::string& layoutFile = {}, bool centred = false);
    template <class Panel> Panel* showPopup(bool centred = false) {
        Panel* const panel = Panel::create();
        addPopup(panel, centred);
        return panel;
    }

    void showFollowerInfo(int itemId, int value);
    void onItem(Node* itemSprite); // shows its item's tip

    // Fills the screen with a new follower's card. When that has landed, a touch calls back and closes it.
    void popCardLayer(u32 cardId, Callback<Node*> touched = {}, u32 level = 1, u32 skillLevel = 1);

    // Boxes. An empty title or caption is the usual one.

    BaseMessageBox* showOKMsgBox(const std::string& message,
                                 Align alignment = Align::centre,
                                 const std::string& title = {},
                                 const std::string& okText = {},
                                 Answer ok = {},
                                 bool keepPlace = false); // else the message stands a little higher
    BaseMessageBox* showOKCancelMsgBox(const std::string& message,
                                       Align alignment,
                                       const std::string& title,
                                       const std::string& okText,
                                       const std::string& cancelText,
                                       Answer ok,
                                       Answer cancel = {});
    void showRemindMsgBox(int key, const std::string& message, Answer ok, Answer cancel = {});
    bool HasShowAnyKindOfBox() const; // one about a lost connection, or a login elsewhere

    enum UpdateMode { optionalUpdate = 1, forcedUpdate = 2, updateByPhone = 3 };
    void ShowUpdate(int mode);
    void ShowNetClose(Answer retry);
    void goExit(const std::string& message);
    void showBulletinDelay();

private:
    QzTopLayer();
    ~QzTopLayer() override;

    Node* addTipBand();
    void flyItems(const Items& items, Point from, bool bounce);
    void addPopup(Node* popup, bool centred);
    void goUpdate();

    const Ref<QzWaitForConnectLayer> waiting;
};

void showLocalTip(std::string_view textKey); // the tip that most panels need
