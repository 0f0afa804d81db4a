/*
 * Builds a picture of the guest's name and password, with advice on keeping them, as a tree of
 * nodes the size of the design screen. The background comes first, then the card, then the lines
 * of text, so that each lies over the one before. The name is read from the settings and the
 * password from the credential store, so both must be stored before this is called.
 */
#include "platform/GuestAccountPicture.h"

#include "engine/director.h"
#include "engine/label.h"
#include "engine/settings.h"
#include "engine/sprite.h"
#include "platform/CredentialStore.h"
#include "platform/PlatformHooks.h"

Node* createGuestAccountPicture(const std::string& appName) {
    constexpr Size card{560, 440};
    constexpr Color gold{242, 190, 106}, paper{244, 236, 216};
    const Size screen = Director::designSize();

    Node* picture = Node::create();
    picture->setContentSize(screen);
    // An image that cannot be had is left out, and the text is still written.
    if (Sprite* background = picture->addChild(Sprite::create("CCBLoginResource/start_bg.jpg"))) {
        const Size size = background->getContentSize();
        background->position = screen.centre();
        // The larger ratio fills the screen and lets the rest spill over: an image of 1000 by 500
        // on a screen of 1200 by 900 gives 1.2 and 1.8, so it becomes 1800 by 900.
        background->setScale(std::max(screen.width / size.width, screen.height / size.height));
    }
    if (NinePatch* window = picture->addChild(NinePatch::create("public/window.png"))) {
        window->setContentSize(card);
        window->position = screen.centre();
    }

    Node* lines = picture->addChild(Node::create());
    // The heights below are counted from the screen's centre. The card reaches 220 either way, so
    // 165 and -172 still lie on it.
    lines->position = screen.centre();
    const auto write = [&](const std::string& text, const char* font, float size, Color color, float y) {
        Label* label = lines->addChild(Label::create(text, font, size));
        label->color = color;
        label->position = {0, y};
        return label;
    };
    const auto& localText = platformHooks().localText;
    const std::string password = CredentialStore::getInstance()->get(CredentialStore::passwordName);
    write(localText("guest_account_name", ""), "Helvetica", 24, gold, 165);
    write(Settings::getText("UserName"), "Helvetica-Bold", 40, paper, 118);
    write(localText("guest_account_password", ""), "Helvetica", 24, gold, 50);
    write(password, "Helvetica-Bold", 40, paper, 3);
    // The advice is the one long text, so it gets a box 460 wide, 100 less than the card.
    write(localText("guest_account_advice", appName), "Helvetica", 22, paper, -92)->box = {card.width - 100,
                                                                                           0};
    write(localText("guest_account_go_on", ""), "Helvetica", 20, gold, -172);
    return picture;
}
