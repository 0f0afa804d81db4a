// A part of the role window. Whoever holds one gives its buttons their priority, and says whom it shows.
#pragma once

#include "Controlls/ButtonHolder.h"
#include "RoleData.h"

class RoleView : public ButtonHolder {
public:
    void setHeroData(RoleData* shown) {
        role = shown;
        refreshHeroData();
    }

    // News passes a window by while it waits behind another panel: so this is also done on entering.
    void refreshHeroData() {
        if (role && isOnStage()) show(*role);
    }

protected:
    virtual void show(RoleData& shown) = 0;

    void onEnter() override {
        ButtonHolder::onEnter();
        refreshHeroData();
    }

    Weak<RoleData> role;
};
