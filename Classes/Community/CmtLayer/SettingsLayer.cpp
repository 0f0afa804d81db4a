#include "Community/CmtLayer/SettingsLayer.h"

#include "Controlls/LayoutPanel.h"
#include "Global.h"

CCB_PANEL(SettingsLayer);

SettingsLayer* SettingsLayer::create() {
    Node* const settings = CCBDefine::createCCBNode("QzSettings");
    if (!settings) return nullptr;

    auto* const holder = new SettingsLayer;
    holder->setPrority(Priority::routedPanel);
    settings->position = Global::_screen_middle;
    holder->addChild(settings);
    return holder;
}
