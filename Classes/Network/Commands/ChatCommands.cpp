// Chat. One command carries what players write, the signals about friend requests, and the server's notices.
#include "Network/ChatLines.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Shop.h"
#include "Network/Messages/Town.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "Rules/CommerceRules.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "engine/timers.h"

namespace {

// The kinds of line beside the channels. What the other notices say is up to the town's notice bar.
enum : u32 {
    worldNotice = 603,
    activityNotice = 604,
    welcomeNotice = 608,
    limitedShopNotice = 615,
    forcedNotice = 619,
    barOnlyNotice = 690,
};

messageBody welcomeMessage;

// Cuts the text at its first zero byte. Without one, find gives npos and substr keeps the whole
// text, so "abc" stays "abc" and "ab", zero, "c" becomes "ab".
std::string upToZero(std::string_view bytes) { return std::string(bytes.substr(0, bytes.find('\0'))); }

// The text of a notice that begins with a number.
struct NumberedText {
    explicit NumberedText(std::string_view bytes) {
        // The number is read as four raw bytes in the machine's own order, not as digits. The copy
        // stops at the end of the bytes and returns how many it took, so a text of two bytes fills
        // half of the number, leaves the rest at 0 and removes just those two.
        bytes.remove_prefix(bytes.copy(reinterpret_cast<char*>(&number), sizeof number));
        text = upToZero(bytes);
    }

    u32 number = 0;
    std::string text;
};

messageBody lineOf(const cli_user_chat_out& reply) {
    return {.UserID = reply.sender_id,
            .Time = reply.time,
            .Nick = reply.nick.str(),
            .Level = reply.level,
            .UnitID = reply.unit_id,
            .VipLevel = reply.vip_level,
            .ChannelID = reply.kind,
            .TargetID = reply.target_id,
            .Msg = upToZero(reply.text)};
}

// Both kinds of signal end in a refresh of the friend list, but the count of waiting requests
// grows with a new request alone. It must be raised before the note, so that listeners read the
// new value.
void signalFriendRequests(u32 kind) {
    if (kind == friendRequested) {
        ++UserDataEx::shareInstance()->friendRequests;
        post("FRIEND_REQUEST_NOTE");
    }
    post("REFRESH_FRIEND_LIST_NOTE");
}

void replaceWelcomeMessage(const cli_user_chat_out& reply) {
    // The message begins with its interval in minutes. lineOf does not know of that number and
    // would take its bytes as words, so Msg is set again below from the text behind it.
    const auto [minutes, text] = NumberedText(reply.text);
    welcomeMessage = lineOf(reply);
    welcomeMessage.UnitID = systemSpeaker;
    welcomeMessage.Msg = text;

    OnlineManager* const online = OnlineManager::sharedManager();
    // The old timer must go before a new one is set, and before the return for 0. Otherwise a
    // replaced message would go on at the old interval, or could not be stopped at all.
    unschedule(online, &OnlineManager::showWelcomeMessage);
    // An interval of 0 stores the message but neither shows nor repeats it.
    if (minutes == 0) return;
    online->showWelcomeMessage();
    // The message was shown once just above, and the timer takes care of the repeats. An interval
    // of 5 minutes gives 300.0; the product is a double, so a large number cannot wrap as a u32
    // would.
    scheduleFree(online, &OnlineManager::showWelcomeMessage, every(minutes * 60.0));
}

void showForcedNotice(const std::string& text) {
    logLine("msg->force_noti.buf==%s", text.c_str());
    UserDataEx::shareInstance()->forcedNotices.push_back(text);
    post("GLOBAL_MESSAGE_SYSTEM", text);
}

void updateLimitedShop(u32 state) {
    constexpr u32 opened = 2, closed = 4;
    constexpr u32 firstPage = 1;
    // States other than 2 and 4 change no flag, ask for nothing and post nothing.
    if (state != opened && state != closed) return;
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.limitShop = state == opened;
    ex.saleAnnounced = state == opened;
    // The first page is asked for on closing as well as on opening, so the shop's contents follow
    // either change.
    OnlineManager::sharedManager()->userGetShopInfo(CommerceRules::limitedShop, firstPage);
    post("LIMIT_SHOP_STATE_UPDATE", state == opened);
}

void showNotice(const cli_user_chat_out& reply) {
    // This comes before the search for words, because the return below would otherwise skip the
    // shop's change when the notice has no text.
    if (reply.kind == limitedShopNotice) updateLimitedShop(NumberedText(reply.text).number); // needs no words

    const std::optional<NoticeText> notice = networkHooks().makeNoticeText(reply);
    if (!notice) return;

    messageBody line = lineOf(reply);
    if (notice->recognised) line.UnitID = systemSpeaker;
    line.IsJson = !notice->colours.empty();
    // Colours decide the form of the line: with at least one the text is packed as JSON and IsJson
    // is set, with none it goes in as it is. The flag and the text must change together.
    line.Msg = line.IsJson ? CommonUtility::getJsonMessage(notice->text, notice->colours) : notice->text;
    addWorldLine(line);

    if (reply.kind == activityNotice) {
        UserDataEx::shareInstance()->activityFlag = 1;
        post("HAS_DAILY_NOTE");
        // This object lives to the end of the block and so spans the sending below. As an unnamed
        // temporary it would be gone before the question is sent.
        const Unasked question; // of its end
        const u32 activityId = NumberedText(reply.text).number;
        OnlineManager::sharedManager()->sendDataToOnline(Cmd::getActivityTimes, {{activityId}}, true);
    }
}

void userChatToOnlineCbk(const cli_user_chat_out& reply) {
    // Friend signals are taken out by their range of kinds and leave here, so they reach neither
    // the notice hook nor the chat. Their kinds must stay contiguous for this test.
    if (reply.kind >= friendRequested && reply.kind <= friendRemoved) return signalFriendRequests(reply.kind);

    networkHooks().pushNotice(reply);
    switch (reply.kind) {
    case worldChannel:
    case worldNotice:
        return addWorldLine(lineOf(reply));
    case friendChannel:
        return addFriendLine(lineOf(reply));
    case guildChannel:
        return addGuildLine(lineOf(reply));
    case welcomeNotice:
        return replaceWelcomeMessage(reply);
    case forcedNotice:
        return showForcedNotice(NumberedText(reply.text).text);
    case barOnlyNotice:
        return;
    // Kinds without a case of their own come here, and they give a line only if the hook can make
    // words for them.
    default:
        return showNotice(reply);
    }
}

} // namespace

int OnlineManager::userChatToOnline(u32 channel, u32 targetId, std::string_view text) {
    return sendDataToOnline(Cmd::chat, {.channel = channel, .target_id = targetId, .text = text});
}

// The chat sorts by the time, and so it stands among what is said now.
void OnlineManager::showWelcomeMessage() {
    // The time moves forward only: a message stored at 100 is shown at 160 when the server's time
    // is 160, but one stored at 200 stays at 200.
    welcomeMessage.Time = std::max(welcomeMessage.Time, UserDataEx::shareInstance()->serverTime);
    addWorldLine(welcomeMessage);
}

static const Replies chatReplies = {
    handled(Cmd::chat, userChatToOnlineCbk, checked),
};
