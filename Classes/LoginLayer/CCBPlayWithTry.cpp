// Asks the player of a trial account to bind it to a real one, and leads back to the login once that is done.
#include "Controlls/LayoutPanel.h"
#include "LoginLayer/GameManager.h"
#include "Utility/LocalLanguage.h"

class CCBPlayWithTry : public LayoutPanel<CCBPlayWithTry> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBPlayWithTry.ccbi";

private:
    CCB_AT(Label, message, "10")
    CCB_NODES(ControlButton, btn_Ok, btn_Cancel)
    CCB_SELECTORS(onOk, onCancel)
    CCB_OBSERVE("BIND_ID_OK_NOTE", showBound)

    void loadLayer() override { touch(-30, -31); }
    void showBound();
    void onOk();
    void onCancel() { removeFromParent(); }
};

CCB_PANEL(CCBPlayWithTry)

void CCBPlayWithTry::showBound() {
    message->text = LocalLanguage::getLocalString("str_bind_id_ok");
    btn_Cancel->visible = false;
    btn_Ok->position = {240, 52};
}

void CCBPlayWithTry::onOk() {
    if (!btn_Cancel->visible) GameManager::sharedInstance()->backToLoginLayer();
}
