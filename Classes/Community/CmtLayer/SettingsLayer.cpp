// Holds the settings in the middle of the town's screen, which it does not darken.
#include "Controlls/LayoutPanel.h"
#include "Controlls/TouchLayer.h"
#include "Global.h"

class SettingsLayer : public TouchLayer {
public:
    static SettingsLayer* create() {
        Node* const settings = CCBDefine::createCCBNode("QzSettings");
        if (!settings) return nullptr;

        auto* const holder = new SettingsLayer;
        holder->setPrority(Priority::routedPanel);
        settings->position = Global::_screen_middle;
        holder->addChild(settings);
        return holder;
    }
};

CCB_PANEL(SettingsLayer);
