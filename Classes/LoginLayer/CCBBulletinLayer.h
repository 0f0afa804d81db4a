// The operator's notice: a file that it downloads and lays out, or a web page that the phone puts over it.
// ThirdPlatform::onShowBulletin() opens it.
#pragma once

#include "Controlls/LayoutPanel.h"

class CCBBulletinLayer : public LayoutPanel<CCBBulletinLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/BulletinLayer.ccbi";

    static void fillPlatformHooks();

    void setTitle(const std::string& title) { lblTitle->text = title; }
    void showWebPage(const std::string& url);
    void show(const std::string& url);
    void onFileDataRecieved(const std::string& bytes);

private:
    CCB_AT(Node, textArea, "250")
    CCB_NODES(Label, lblTitle)
    CCB_SELECTOR_AS("onOk", removeFromParent)

    void loadLayer() override { touch(-100, -111); }
    void onExit() override;

    bool showsWebPage = false;
};
