// Stands in for the phone's Java side. It does what a desktop can (name, version, clipboard, folders, exit)
// and records every call.
#pragma once

#include "platform/JavaHost.h"

class DesktopHost : public JavaHost {
public:
    static DesktopHost* getInstance();

    std::optional<JavaValue> call(const JavaCall& call) override;

    std::string appName = "Sword and Cloud";
    std::string appVersion = "1.0.0";
    std::vector<JavaCall> calls;
};
