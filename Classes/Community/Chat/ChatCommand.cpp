/*
 * Picks a staff command out of a chat text and carries it out at once: one shows the running
 * configuration in a box, the others flip global switches for codes and payment. runChatCommand
 * finds the prefix and passes what follows to showConfiguration or setSwitch. The latter shows
 * nothing itself but answers a text key, which runChatCommand turns into the tip.
 */
#include "Community/Chat/ChatCommand.h"

#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/ServerConfig.h"
#include "Network/OnlineManager.h"
#include "Utility/ConfigTXT.h"
#include "Utility/Deployment.h"
#include "Utility/LocalLanguage.h"
#include "platform/OcProxy.h"
#include "platform/SDKInterface.h"

using LocalLanguage::getLocalString;

static void showConfiguration() {
    const std::string text =
        LocalLanguage::formatLocalString("chat_command_cfg",
                                         OnlineManager::sharedManager()->getVersion(),
                                         OcProxy::Inst()->getChannelId(),
                                         ConfigTXT::getInstance()->readString("AppstoreProductId"),
                                         ServerConfig::baseUrl());
    QzTopLayer::getInstance()->showOKMsgBox(text, Align::left, getLocalString("chat_command_cfg_title"));
}

// "NAME:1" switches on, any other last character off. Answers the key of the tip.
static const char* setSwitch(std::string_view command) {
    // The length comes first: size() - 2 would wrap around for a shorter command. "showcdkey:1"
    // gives the name "showcdkey" and the last character '1'.
    if (command.size() < 2 || command.find(':') == command.npos) return "chat_command_unknown";
    const std::string_view name = command.substr(0, command.size() - 2);
    const bool on = command.back() == '1';

    if (name == "showcdkey") {
        Global::_open_cdkey = on;
        return on ? "chat_command_codes_on" : "chat_command_codes_off";
    }
    if (name == "showthirdpay") {
        Global::_open_alipay = Global::_open_weixinpay = on;
        // Switching on leaves payChannel as it is.
        if (!on) SDKInterface::getInstance()->payChannel.clear();
        return on ? "chat_command_pay_on" : "chat_command_pay_off";
    }
    return "chat_command_unknown";
}

bool runChatCommand(std::string_view text) {
    const std::string prefix = Deployment::get("chat_command_prefix");
    const std::size_t start = text.find(prefix);
    // An empty prefix is found at position 0 of any text, so without this test each line of chat
    // would be taken for a command.
    if (prefix.empty() || start == text.npos) return false;

    const std::string_view command = text.substr(start + prefix.size());
    if (command == "cfg") showConfiguration();
    else showLocalTip(setSwitch(command));
    // An unknown command counts as handled too: it brings its tip and is not reported as ordinary
    // text.
    return true;
}
