// Helpers that panels of every kind share. Item icons and buttons are in the widget kit, and what needs the
// player is in HelpUtility.h. Main thread only.
#pragma once

#include "Utility/Records.h"
#include "Utility/messageBody.h"
#include "engine/geometry.h"

#include <ctime>
#include <initializer_list>
#include <map>
#include <optional>

class DigitLabel;
class Label;

namespace CommonUtility {

// Chat history: the stores "Global", "Friend" and "Union", whose slots the settings keep for each zone and
// user.

inline constexpr int messageCapacity = 50;

// Into the first free slot, else in place of the oldest message; and saves that slot.
void insertMessage(std::map<int, messageBody>& store,
                   const std::string& name,
                   int zone,
                   u32 user,
                   const messageBody& body,
                   int capacity = messageCapacity);
void saveMessage(const std::string& name, int zone, u32 user, int index, const messageBody& body);
bool loadMessage(const std::string& name, int zone, u32 user, int index, messageBody& body);
void clearMessage(const std::string& name, int zone, u32 user, int count = messageCapacity);
std::string encodeMessageBody(const messageBody& body);
bool decodeMessageBody(const std::string& text, messageBody& body);

// Coloured chat texts, in which "$" separates the pieces.

struct ColouredMessage {
    std::string text;
    std::vector<Color> colors;
};
std::string getJsonMessage(const std::string& text, const std::vector<Color>& colors);
std::optional<ColouredMessage> readJsonMessage(const std::string& json); // nothing when the JSON is none

std::vector<item_unit_t> toItemUnitVector(const std::vector<package_item_t>& stacks);

// Texts, counted in characters

std::size_t getUTF8Length(std::string_view text);
std::string getStringByLength(std::string_view text, std::size_t count);

// Empty when a broken character is in the way.
std::string getUTF8Substring(std::string_view text, std::size_t start, std::size_t count = std::string::npos);

std::string trim(std::string_view text); // of spaces only

// At each of the separators. Empty pieces count, so there is always one.
std::vector<std::string> split(std::string_view text, std::string_view separators);

std::string snprintf_hex36(u64 number);              // in base 36, lower case
std::string getTalentString(int kind, double share); // empty unless the kind is 1 to 10

// Labels that show a number; null is no label.

void setLabelNumText(Label* label, int number);
void setLabelNumTextAndColor(Label* label, int number, Color color, bool visible, bool asTag = false);
DigitLabel* createUIntAtlasLabel(u32 number, const std::string& strip); // of the ten digits

// Local dates, written as the number yyyymmdd, and times

u32 getCurrentMillisecond(); // wraps
int encodeDate(int year, int month, int day);
void decodeDate(int date, int& year, int& month, int& day);
std::tm convertDateTime(int date); // its day, month and year; of 0, all are 0
i64 GetTimeStamp(int date);        // at its midnight
i64 getTimeStamp(int year, int month, int day, int hour, int minute, int second);
void decodeDiffSeconds(int duration, int& days, int& hours, int& minutes, int& seconds);

// The first follower in that position: his place in the list, or noFollower.
inline constexpr u32 noFollower = 0xFFFFFFFF;
u32 getFollowerBattleIndex(const std::vector<follower_info_t>& followers, int position);

// Launch and login

bool setSearchpath();  // downloads before what was shipped; then reads the texts again
bool checkGuestBind(); // asks the player of a trial account to bind it, and says whether it did

} // namespace CommonUtility

std::vector<std::string> split(std::string_view text, std::string_view separator); // at a whole text
int get_hex(char digit);                                                           // 0 for what is none
std::string hex2str(std::string_view digits);
void trim_blank(std::string& text); // removes all spaces, tabs and line feeds

// The device

namespace HelpUtility {
bool channelMatch(std::initializer_list<int> channelIds);
}

namespace GeometryUtility {
Rect GetIntersectRect(const Rect& a, const Rect& b); // a side is negative by as much as they are apart
}

namespace Clipboard {
void copy(const std::string& text);
}

// The game has no list of forbidden words; the server judges names.
struct DirtyWordManager {
    static DirtyWordManager* sharedManager();
    static bool isDirtyWord(const std::string&) { return false; }
};

// In megabytes; 0 where the system does not tell.
double usedMemory(); // by the game's own data, without its code and libraries
double availableMemory();

inline bool isDeviceNetConnect() { return true; } // the phone does not tell this edition
