#include "LoginLayer/CCBPlayWithTry.h"

#include "LoginLayer/GameManager.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(CCBPlayWithTry)

void CCBPlayWithTry::showBound() {
    message->text = LocalLanguage::getLocalString("str_bind_id_ok");
    btn_Cancel->visible = false;
    btn_Ok->position = {240, 52};
}

void CCBPlayWithTry::onOk() {
    if (!btn_Cancel->visible) GameManager::sharedInstance()->backToLoginLayer();
}
