#include "platform/GuestAccountPicture.h"

#include "engine/director.h"
#include "engine/label.h"
#include "engine/layer.h"
#include "engine/settings.h"
#include "engine/sprite.h"
#include "platform/CredentialStore.h"
#include "platform/PlatformHooks.h"

Node* createGuestAccountPicture(const std::string& appName) {
    const Size screen = Director::designSize();
    const Point middle = screen.centre();

    Node* picture = Node::create();
    picture->setContentSize(screen);
    if (Sprite* background = picture->addChild(Sprite::create("CCBLoginResource/start_bg.jpg"))) {
        background->position = middle;
    }

    Node* veil = picture->addChild(ColorLayer::create({255, 255, 255, 155}, screen));
    const auto write = [&](const std::string& text, const char* font, float size, float y) {
        Label* label = veil->addChild(Label::create(text, font, size));
        label->color = Colors::black;
        label->position = {middle.x, y};
    };
    const auto& localText = platformHooks().localText;
    write(localText("guest_account_name", ""), "Helvetica", 26, middle.y + 50);
    write(Settings::getText("UserName"), "Helvetica-Bold", 24, middle.y + 10);
    write(localText("guest_account_password", ""), "Helvetica", 26, middle.y - 90);
    write(CredentialStore::getInstance()->get(CredentialStore::passwordName),
          "Helvetica-Bold",
          24,
          middle.y - 130);
    write(localText("guest_account_advice", appName), "Helvetica", 26, 160);
    return picture;
}
