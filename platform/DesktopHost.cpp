/*
 * Records each call first, then answers it or acts on it. A method it does not know still gets an
 * empty value, not nullopt.
 */
#include "platform/DesktopHost.h"

#include "platform/OcProxy.h"
#include "platform/PlatformHooks.h"

#include <SDL.h>

#include <filesystem>

DesktopHost* DesktopHost::getInstance() {
    static auto* const instance = new DesktopHost;
    return instance;
}

std::optional<JavaValue> DesktopHost::call(const JavaCall& call) {
    calls.push_back(call);
    if (call.method == "onGetAppName") return appName;
    if (call.method == "onGetAppVersion") return appVersion;

    // A missing argument becomes an empty value, so the comparisons below need no check of their
    // own.
    const JavaValue first = call.arguments.empty() ? JavaValue{} : call.arguments[0];
    const auto* text = std::get_if<std::string>(&first);
    if (call.method == "exitApp" ||
        (call.method == "onNativeCommand" && first == JavaValue(OcProxy::endGameCommand))) {
        // Reached by two ways: the plain exit call and a native command whose first argument is
        // the end-game one.
        platformHooks().endGame();
    } else if (call.method == "onWriteToClipboard" && SDL_WasInit(SDL_INIT_VIDEO)) {
        SDL_SetClipboardText(text ? text->c_str() : "");
    } else if (call.method == "createDirectoryAndroid" && text) {
        std::error_code error; // shows when a file is made there
        std::filesystem::create_directories(*text, error);
    }
    return JavaValue{};
}
