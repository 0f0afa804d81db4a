// A frame with a grid of icons, each for a menu tag, with its count and its red dot. It hangs from a point
// near its upper right corner.
#pragma once

#include "Community/Control/PanelOpening.h"
#include "engine/callback.h"
#include "engine/notifications.h"
#include "engine/sprite.h"

class CommonPanel : public NinePatch {
public:
    static CommonPanel* create() { return new CommonPanel; }

    void setInfo(int slots, int columns);
    void addIconBtn(const std::string& image, kUIMenuTag tag); // unless the tag is locked
    void removeIconBtn(kUIMenuTag tag);
    Node* getIconBtn(kUIMenuTag tag) const { return getChildByTag(tag); }

    // It gets the icon, whose tag is its menu tag.
    void setBtnCb(Callback<Node*> callback) { onIcon = std::move(callback); }

private:
    CommonPanel();

    void onShowSubViewByTag(Node* icon);
    void reSortIcon();
    void showBadges();

    int columns = 1, rows = 1;
    std::vector<Ref<Node>> icons;
    Callback<Node*> onIcon;
    Observer news{"HAS_DAILY_NOTE", this, &CommonPanel::showBadges};
};
