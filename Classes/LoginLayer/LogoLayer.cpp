/*
 * Shows the white first screen, loads the game's tables behind it and then opens the login. With a
 * title, the loading starts once it has faded in, and after the fade-out doSomethingWhenDelay runs
 * a second time, now to prepare the SDK; without one, its single run does the loading. Both ways
 * meet in onQQLogoFinished, and delayCalls tells the runs apart.
 */
#include "LoginLayer/LogoLayer.h"

#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/AppDelegate.h"
#include "LoginLayer/GameManager.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/log_file.h"
#include "engine/sprite.h"
#include "platform/OcProxy.h"
#include "platform/ThirdPlatform.h"

using LocalLanguage::getLocalString;

LogoLayer::LogoLayer(Splash splash) {
    logTime("LogoLayer::init begin");
    setPrority(Priority::messageBox);
    addChild(ColorLayer::create({255, 255, 255, 255}));

    Sprite* const title = splash == Splash::shown ? Sprite::create("Video/Logo.png") : nullptr;
    // Fading in, standing and fading out take 1.5 + 3 + 1.5 = 6 seconds. A title that cannot be
    // placed is passed over like a skipped one.
    if (place(this, title, Global::_screen_middle)) {
        title->opacity = 0;
        title->runAction(Act::sequence({Act::fadeIn(1.5),
                                        Act::call(this, &LogoLayer::doSomethingWhenDelay),
                                        Act::delay(3),
                                        Act::fadeOut(1.5),
                                        Act::call(this, &LogoLayer::onQQLogoFinished)}));
    } else {
        onQQLogoFinished();
    }
    logTime("LogoLayer::init end");
}

// As actions, so that the white screen is drawn before the work begins.
void LogoLayer::onQQLogoFinished() {
    runAction(Act::sequence({Act::call(this, &LogoLayer::doSomethingWhenDelay),
                             Act::call(this, &LogoLayer::onTavekLogoFinished)}));
}

void LogoLayer::doSomethingWhenDelay() {
    // The count rises before the test, so the run that makes it 1 loads, and the one that makes it
    // 2 turns to the SDK.
    if (++delayCalls > 1) return OcProxy::Inst()->initSDKEnv();
    if (GameManager::sharedInstance()->init()) return;

    logFault("The tables cannot be loaded, and the game goes no further");
    cleanUp(); // and so never moves on
    QzTopLayer::getInstance()->showOKMsgBox(getLocalString("launch_data_damaged"),
                                            Align::centre,
                                            {},
                                            getLocalString("launch_quit"),
                                            {ThirdPlatform::getInstance(), &ThirdPlatform::onMemError});
}

void LogoLayer::onTavekLogoFinished() { GameManager::sharedInstance()->enterLoginLayer(true); }
