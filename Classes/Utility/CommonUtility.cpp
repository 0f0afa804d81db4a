/*
 * Keeps the chat history in the settings and gathers small helpers for texts, labels, dates,
 * launch and device. A chat line goes from insertMessage, which picks its slot in the caller's
 * map, through saveMessage and encodeMessageBody into one settings entry; loadMessage and
 * decodeMessageBody bring it back. Both ways meet in the key from slotKey and in the XML attribute
 * names, so changing either cuts off the lines already saved. The text and date helpers work on
 * their arguments alone, whereas setSearchpath changes the search paths of the whole program.
 */
#include "Utility/CommonUtility.h"

#include "GameHooks.h"
#include "Utility/DictGenerator.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/label.h"
#include "engine/pictures.h"
#include "engine/settings.h"
#include "engine/utf8.h"
#include "platform/OcProxy.h"
#include "platform/ThirdPlatform.h"

#include <tinyxml2.h>

#include <charconv>
#include <cmath>
#include <fstream>

namespace {

// The user number is written as a signed one, so 4294967295 appears as -1. Entries already saved
// are found only while this format stays the same.
std::string slotKey(const std::string& name, int zone, u32 user, int index) {
    return formatText("%s%dMessage%dBody%d", name, zone, static_cast<i32>(user), index);
}

int slotFor(const std::map<int, messageBody>& store, int capacity) {
    int oldest = 0;
    for (int slot = 0; slot < capacity; ++slot) {
        if (!store.contains(slot)) return slot;
        // Slot 0 is known to be filled once this line runs, so at() finds both entries. The strict
        // comparison lets the lowest slot win among equal times, which keeps the rounds in order.
        if (store.at(slot).Time < store.at(oldest).Time) oldest = slot;
    }
    return oldest;
}

std::vector<std::string> cut(std::string_view text, std::size_t cutLength, auto findCut) {
    std::vector<std::string> pieces;
    // findCut gets the remaining text and must return a position within that, not within the
    // whole. The rest after the last cut is added below, so "a,,b" cut at commas gives "a", "" and
    // "b".
    for (auto end = findCut(text); end != text.npos; end = findCut(text)) {
        pieces.emplace_back(text.substr(0, end));
        text.remove_prefix(end + cutLength);
    }
    pieces.emplace_back(text);
    return pieces;
}

void showNumber(Label* label, const std::string& text, int number, Color color, bool visible, bool asTag) {
    if (!label) return;
    label->text = text;
    label->color = color;
    label->visible = visible;
    if (asTag) label->tag = number;
}

} // namespace

// Chat history

void CommonUtility::insertMessage(std::map<int, messageBody>& store,
                                  const std::string& name,
                                  int zone,
                                  u32 user,
                                  const messageBody& body,
                                  int capacity) {
    // Must be read before the line is stored: with 49 of 50 slots filled, the store would
    // afterwards look full and the new line's time could be changed.
    const bool isFull = std::cmp_greater_equal(store.size(), capacity);
    const int slot = slotFor(store, capacity);
    // A reference into the map, so a changed time reaches both the store and the settings, but not
    // the caller's body. With capacity 3 and every time 10, the next three lines get 11, 11 and
    // 11, and the one after them, in slot 0 again, gets 12.
    messageBody& line = store[slot] = body;
    // A full store is written round and round. Each round begins a second later than the last has ended, so
    // that the times tell the oldest line, however many come within one second.
    if (isFull)
        line.Time = std::max(line.Time, slot == 0 ? store[capacity - 1].Time + 1 : store[slot - 1].Time);
    saveMessage(name, zone, user, slot, line);
}

void CommonUtility::saveMessage(
    const std::string& name, int zone, u32 user, int index, const messageBody& body) {
    Settings::setText(slotKey(name, zone, user, index), encodeMessageBody(body));
    Settings::flush();
}

bool CommonUtility::loadMessage(const std::string& name, int zone, u32 user, int index, messageBody& body) {
    const std::string text = Settings::getText(slotKey(name, zone, user, index));
    // An empty text leaves the body untouched, whereas one that does not parse sets its UserID to
    // 0.
    return !text.empty() && decodeMessageBody(text, body);
}

void CommonUtility::clearMessage(const std::string& name, int zone, u32 user, int count) {
    // Clears the settings only; the caller's map keeps its lines. A store filled with a larger
    // capacity needs that number as the count.
    for (int index = 0; index < count; ++index) Settings::remove(slotKey(name, zone, user, index));
    Settings::flush();
}

std::string CommonUtility::encodeMessageBody(const messageBody& body) {
    constexpr bool compact = true;
    tinyxml2::XMLPrinter printer(nullptr, compact);
    printer.OpenElement("body", compact);
    printer.PushAttribute("UserID", body.UserID);
    printer.PushAttribute("Time", body.Time);
    // PushAttribute writes quotes, ampersands and angle brackets as entities, so a nick or message
    // that contains them still parses.
    printer.PushAttribute("Nick", body.Nick.c_str());
    printer.PushAttribute("Level", body.Level);
    printer.PushAttribute("UnitID", body.UnitID);
    printer.PushAttribute("VipLevel", body.VipLevel);
    printer.PushAttribute("ChannelID", body.ChannelID);
    printer.PushAttribute("TargetID", body.TargetID);
    printer.PushAttribute("IsJson", body.IsJson);
    printer.PushAttribute("Msg", body.Msg.c_str());
    printer.CloseElement(compact);
    return printer.CStr();
}

bool CommonUtility::decodeMessageBody(const std::string& text, messageBody& body) {
    body.UserID = 0;
    tinyxml2::XMLDocument document;
    if (document.Parse(text.c_str()) != tinyxml2::XML_SUCCESS || !document.RootElement()) return false;

    const tinyxml2::XMLElement& element = *document.RootElement();
    // Attribute() returns null for a missing name, from which a std::string must not be built.
    const auto words = [&](const char* name) {
        return element.Attribute(name) ? element.Attribute(name) : "";
    };
    // Missing numbers become 0 and a missing IsJson false, but a missing UnitID becomes 1. The
    // fields must stand in the order in which messageBody declares them.
    body = {
        .UserID = element.UnsignedAttribute("UserID"),
        .Time = element.UnsignedAttribute("Time"),
        .Nick = words("Nick"),
        .Level = element.UnsignedAttribute("Level"),
        .UnitID = element.UnsignedAttribute("UnitID", 1),
        .VipLevel = element.UnsignedAttribute("VipLevel"),
        .ChannelID = element.UnsignedAttribute("ChannelID"),
        .TargetID = element.UnsignedAttribute("TargetID"),
        .IsJson = element.BoolAttribute("IsJson"),
        .Msg = words("Msg"),
    };
    return true;
}

// Coloured chat texts

std::string CommonUtility::getJsonMessage(const std::string& text, const std::vector<Color>& colors) {
    QzString::List colorList;
    for (Color color : colors)
        colorList.push_back(QzString::Map{{"R", color.r}, {"G", color.g}, {"B", color.b}});
    return DictGenerator::toCompactJSON(QzString::Map{{"Msg", text}, {"ColorVec", colorList}});
}

std::optional<CommonUtility::ColouredMessage> CommonUtility::readJsonMessage(const std::string& json) {
    const auto values = DictGenerator::dictionaryFromJSON(json);
    if (!values) return {};

    ColouredMessage message{(*values)["Msg"].text()};
    for (const QzString& color : (*values)["ColorVec"].elements()) {
        // The cast keeps the lowest eight bits, so 256 would become 0.
        const auto part = [&](const char* name) { return static_cast<u8>(color[name].intValue()); };
        message.colors.push_back({part("R"), part("G"), part("B")});
    }
    return message;
}

std::vector<item_unit_t> CommonUtility::toItemUnitVector(const std::vector<package_item_t>& stacks) {
    std::vector<item_unit_t> items;
    for (const package_item_t& stack : stacks) items.push_back({stack.item_id, stack.count});
    return items;
}

// Texts

std::size_t CommonUtility::getUTF8Length(std::string_view text) { return Utf8::length(text); }

std::string CommonUtility::getStringByLength(std::string_view text, std::size_t count) {
    return std::string(Utf8::first(text, count));
}

std::string CommonUtility::getUTF8Substring(std::string_view text, std::size_t start, std::size_t count) {
    const std::string_view skipped = Utf8::first(text, start);
    const std::string_view part = Utf8::first(text.substr(skipped.size()), count);
    // Checks the skipped characters as well as the wanted ones, because a broken one before the
    // start makes the count doubtful too. What follows the part is not looked at.
    for (std::string_view walked = text.substr(0, skipped.size() + part.size()); !walked.empty();) {
        if (Utf8::take(walked) == Utf8::broken) return {};
    }
    return std::string(part);
}

std::string CommonUtility::trim(std::string_view text) {
    const auto first = text.find_first_not_of(' ');
    // For "  ab " the first letter is at 2 and the last at 3, so 3 + 1 - 2 = 2 characters are
    // kept.
    return first == text.npos ? "" : std::string(text.substr(first, text.find_last_not_of(' ') + 1 - first));
}

std::vector<std::string> CommonUtility::split(std::string_view text, std::string_view separators) {
    // Works byte by byte, so the separators must be ASCII; a longer character would be taken as
    // several separators.
    return cut(text, 1, [&](std::string_view rest) { return rest.find_first_of(separators); });
}

std::vector<std::string> split(std::string_view text, std::string_view separator) {
    // An empty separator would be found at position 0 again and again without shortening the text,
    // and the loop in cut() would not end.
    if (separator.empty()) return {std::string(text)};
    return cut(text, separator.size(), [&](std::string_view rest) { return rest.find(separator); });
}

std::string CommonUtility::snprintf_hex36(u64 number) {
    // The largest 64-bit number takes 13 digits in base 36, so to_chars has room enough. It writes
    // no closing zero, hence the string is built from the two ends.
    char digits[16];
    return {digits, std::to_chars(std::begin(digits), std::end(digits), number, 36).ptr};
}

std::string CommonUtility::getTalentString(int kind, double share) {
    if (kind < 1 || kind > 10) return {};
    // The share is a fraction and the text receives a percentage: 0.25 is passed as 25.
    return LocalLanguage::formatLocalString("talent_desc_" + std::to_string(kind), share * 100);
}

int get_hex(char digit) {
    if (digit >= 'a' && digit <= 'f') return digit - 'a' + 10;
    if (digit >= 'A' && digit <= 'F') return digit - 'A' + 10;
    return digit >= '0' && digit <= '9' ? digit - '0' : 0;
}

std::string hex2str(std::string_view digits) {
    std::string bytes;
    // Takes two digits for each byte, so an odd last digit is dropped: "4a4" gives the single byte
    // 0x4A.
    for (; digits.size() >= 2; digits.remove_prefix(2)) {
        bytes += static_cast<char>(get_hex(digits[0]) * 16 + get_hex(digits[1]));
    }
    return bytes;
}

void trim_blank(std::string& text) {
    std::erase_if(text, [](char letter) { return letter == ' ' || letter == '\t' || letter == '\n'; });
}

// Labels

void CommonUtility::setLabelNumText(Label* label, int number) {
    if (label) label->text = std::to_string(number);
}

void CommonUtility::setLabelNumTextAndColor(Label* label, int number, Color color, bool visible, bool asTag) {
    showNumber(label, std::to_string(number), number, color, visible, asTag);
}

DigitLabel* CommonUtility::createUIntAtlasLabel(u32 number, const std::string& strip) {
    const SpriteFrame* picture = Pictures::find(strip);
    if (!picture) return nullptr;
    // The strip holds ten digits of equal width. Truncation keeps the cell at whole units, so a
    // strip 203 wide gives cells of 20 and leaves 3 unused.
    const Size cell{std::trunc(picture->fullSize.width / 10), picture->fullSize.height};
    return DigitLabel::create(std::to_string(number), strip, cell);
}

// Dates and times

u32 CommonUtility::getCurrentMillisecond() { return static_cast<u32>(Clock::milliseconds()); }

// Gives 20240305 for 5 March 2024. Since month and day take two places each, comparing two such
// numbers compares the dates.
int CommonUtility::encodeDate(int year, int month, int day) { return year * 10000 + month * 100 + day; }

void CommonUtility::decodeDate(int date, int& year, int& month, int& day) {
    year = date / 10000;
    // For 20240305 the remainder is 305, and 305 / 100 gives month 3.
    month = date % 10000 / 100;
    day = date % 100;
}

std::tm CommonUtility::convertDateTime(int date) {
    // Without this, date 0 would come out as month -1 and year -1900.
    if (date == 0) return {};
    return {.tm_mday = date % 100, .tm_mon = date / 100 % 100 - 1, .tm_year = date / 10000 - 1900};
}

i64 CommonUtility::GetTimeStamp(int date) {
    int year = 0, month = 0, day = 0;
    decodeDate(date, year, month, day);
    return getTimeStamp(year, month, day, 0, 0, 0);
}

i64 CommonUtility::getTimeStamp(int year, int month, int day, int hour, int minute, int second) {
    return Clock::fromLocal({.tm_sec = second,
                             .tm_min = minute,
                             .tm_hour = hour,
                             .tm_mday = day,
                             .tm_mon = month - 1,
                             .tm_year = year - 1900});
}

void CommonUtility::decodeDiffSeconds(int duration, int& days, int& hours, int& minutes, int& seconds) {
    days = duration / Clock::secondsADay;
    hours = duration % Clock::secondsADay / 3600;
    // A day is a whole number of hours, so the days need not be taken off first. A duration of
    // 93784 gives 1 day, 2 hours, 3 minutes and 4 seconds.
    minutes = duration % 3600 / 60;
    seconds = duration % 60;
}

u32 CommonUtility::getFollowerBattleIndex(const std::vector<follower_info_t>& followers, int position) {
    const auto found = std::ranges::find(followers, position, &follower_info_t::position);
    return found != followers.end() ? static_cast<u32>(found - followers.begin()) : noFollower;
}

// Launch and login

bool CommonUtility::setSearchpath() {
    const std::string writable = Files::writableFolder(), downloads = writable + "res/";
    const std::string chinese =
        "lang/zh/"; // where a place keeps the tables for every device but an English one
    std::vector<std::string> places = Files::searchPaths();
    // Takes out what an earlier call has put in, so that calling again does not pile up the same
    // folders.
    std::erase_if(places, [&](const std::string& path) {
        return path == downloads || path == writable || path.ends_with(chinese);
    });
    if (!writable.empty()) {
        // The first path that has a file wins: downloads go to the front to replace shipped files,
        // and the writable folder itself comes last.
        places.insert(places.begin(), downloads);
        places.push_back(writable);
    }

    std::vector<std::string> paths;
    for (const std::string& place : places) {
        // Each place is preceded by its own language folder, so a downloaded common file still
        // wins over a shipped Chinese one.
        if (Device::language() != Device::Language::english) paths.push_back(place + chinese);
        paths.push_back(place);
    }
    Files::setSearchPaths(paths);
    // Must follow the new paths, or the texts would be read by the old order.
    LocalLanguage::loadLocalString();
    return true;
}

bool CommonUtility::checkGuestBind() {
    const bool isTrial = ThirdPlatform::LoginPlatformId() == ThirdPlatform::trialLogin;
    if (isTrial) gameHooks().showBindAccount();
    return isTrial;
}

// The device

bool HelpUtility::channelMatch(std::initializer_list<int> channelIds) {
    const std::string channel = OcProxy::Inst()->getChannelId();
    // Compared as text, so a channel id that is not a number simply matches none.
    return std::ranges::any_of(channelIds, [&](int id) { return std::to_string(id) == channel; });
}

Rect GeometryUtility::GetIntersectRect(const Rect& a, const Rect& b) {
    const float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    // Spans 0 to 10 and 15 to 20 give left 15 and width 10 - 15 = -5, so callers must check the
    // sign before using the result.
    return {left, bottom, std::min(a.right(), b.right()) - left, std::min(a.top(), b.top()) - bottom};
}

void Clipboard::copy(const std::string& text) { OcProxy::Inst()->nativeWriteToClipboard(text); }

DirtyWordManager* DirtyWordManager::sharedManager() {
    static DirtyWordManager instance;
    return &instance;
}

// From the line "name: 1234 kB" of one of the kernel's reports.
static double megabytesIn(const char* report, std::string_view name) {
    // A report that cannot be opened yields no lines, and the result is then 0.
    std::ifstream lines(report);
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with(name)) return std::atof(line.c_str() + name.size()) / 1024;
    return 0;
}

// The colon belongs to the name: atof starts right behind it, skips the blanks and stops before
// "kB", so 2048 kB gives 2.
double usedMemory() { return megabytesIn("/proc/self/status", "RssAnon:"); }
double availableMemory() { return megabytesIn("/proc/meminfo", "MemAvailable:"); }
