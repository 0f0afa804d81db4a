// What the phone's Java side calls; JniExports.cpp hands each on. Any thread may call them, also before
// launch: whatever touches the game is done at the start of its next frame, and the four questions are
// answered from what was true in its last.
#pragma once

#include "platform/OcProxy.h"

namespace NativeEntries {

void keepAnswersFresh(); // at launch, on the main thread

// About the device
void setUserToken(const UserToken& token);
void setSdPath(const std::string& path);
void setAndroidVersionCode(std::int32_t code);
void setServerInfo(const KoreaServerInfo& server);

// For the phone's reminders
std::int64_t getServerTime();
std::int32_t getStaminaRecover(); // minutes until the energy is full
std::int32_t getUserZoneId();
std::string getWorldBossTime(); // the day's starts, as "120000;200000"

// The channel's SDK
void sdkInit();
void initSDKEnvCbk();
void commandToNative(std::int32_t type, const std::optional<std::string>& text);
void changeAccount(); // back to the login, a second later
void removeWaiting();

// Paying
void onOpenShop();
void onPayOK(std::int32_t billId, const std::string& billNo);
void qqPaySuccessCb();

// Leaving
void gameExit(); // asks first
void finish();   // at once, also in the background; a launch forgets an earlier one

} // namespace NativeEntries
