/*
 * A prompt whose first button leads to another panel: onFunc1 opens that panel through
 * SubLayerManager and then lets the base class finish the answer. The flag given at creation picks
 * the panel and whether a tab is selected in it.
 */
#include "Controlls/GoldGuideMessageBox.h"

#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzButton.h"
#include "Utility/LocalLanguage.h"

GoldGuideMessageBox* GoldGuideMessageBox::create(const std::string& message, bool toVip) {
    return new GoldGuideMessageBox(message, toVip);
}

void GoldGuideMessageBox::showGetGuideLayer(const std::string& message, bool toVip) {
    create(message, toVip)->showMessageBox();
}

GoldGuideMessageBox::GoldGuideMessageBox(const std::string& message, bool toVip)
    : BaseMessageBox(LocalLanguage::getLocalString("word_tip"), message, true, {}, {}), toVip(toVip) {
    setBtnKeys("word_recharge", "word_cancel");
    setMsgAlignment(Align::centre);
    button1->setButtonBgImage("Recharge/top_up.png", "Recharge/top_up_light.png");
}

void GoldGuideMessageBox::onFunc1(Node* button) {
    onOK();
    BaseMessageBox::onFunc1(button);
}

void GoldGuideMessageBox::onOK() {
    constexpr int vipTab = 2;
    Node* const panel = SubLayerManager::getInstance()->showSubLayerByTag(
        toVip ? MenuTag::activityWindow : MenuTag::recharge, ShowSubLayerType::push);
    // The cast gives null for no panel or one of another type, and then no tab is selected.
    if (auto* const routed = dynamic_cast<RoutedPanel*>(panel); routed && toVip) routed->onSelectTab(vipTab);
}
