#include "Utility/HelpUtility.h"

#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/OutsideCounts.h"
#include "platform/OcProxy.h"

#include <algorithm>
#include <fstream>

std::uint64_t HelpUtility::getItemCountByID(std::uint32_t id) {
    const UserData* player = UserData::sharedInstance();
    switch (id) {
    case ItemId::silver:
        return player->getyxb();
    case ItemId::heroExp:
        return player->hero->getExp();
    case ItemId::gold:
        return player->getGold();
    case ItemId::power:
        return player->getPower();
    case ItemId::nerve:
        return player->getNerveValue();
    case ItemId::energy:
        return player->getEnery();
    case ItemId::prestige:
        return player->getPrestige();
    case ItemId::forceExp:
        return player->hero->getInForceExp();
    case ItemId::starExp:
        return player->getStarStoneExp();
    default:
        return OutsideCounts::keeps(id) ? OutsideCounts::get(id) : player->getItemCount(id);
    }
}

bool HelpUtility::channelMatch(std::initializer_list<int> channelIds) {
    const std::string channel = OcProxy::Inst()->getChannelId();
    return std::ranges::any_of(channelIds, [&](int id) { return std::to_string(id) == channel; });
}

Rect GeometryUtility::GetIntersectRect(const Rect& a, const Rect& b) {
    const float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    return {left, bottom, std::min(a.right(), b.right()) - left, std::min(a.top(), b.top()) - bottom};
}

void Clipboard::copy(const std::string& text) { OcProxy::Inst()->nativeWriteToClipboard(text); }

DirtyWordManager* DirtyWordManager::sharedManager() {
    static DirtyWordManager instance;
    return &instance;
}

// From the line "name: 1234 kB" of one of the kernel's reports.
static double megabytesIn(const char* report, std::string_view name) {
    std::ifstream lines(report);
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with(name)) return std::atof(line.c_str() + name.size()) / 1024;
    return 0;
}

double usedMemory() { return megabytesIn("/proc/self/status", "RssAnon:"); }
double availableMemory() { return megabytesIn("/proc/meminfo", "MemAvailable:"); }
