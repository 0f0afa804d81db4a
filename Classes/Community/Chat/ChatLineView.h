// Lines of chat as they are read: in their order, and each as a row of a list.
#pragma once

#include "UserData.h"
#include "engine/node.h"

// The oldest first; those of one second in the order in which they came.
std::vector<messageBody> inOrder(const UserData::MessageStore& store);
std::vector<messageBody> inOrder(const UserData::MessageStore& one, const UserData::MessageStore& another);

bool isSystemLine(const messageBody& line); // a team's invitation too
u32 otherPartyOf(const messageBody& friendLine);

// The text, wrapped at that width unless it is 0, and cut after so many characters unless that is 0. A
// coloured one that cannot be read is shown plain.
Node* createColorLabelTTF(const messageBody& line,
                          float fontSize,
                          float width,
                          std::size_t mostCharacters = 0);

struct ChatLineActions {
    Callback<u32 /*userId*/, const std::string& /*nick*/> onName;
    Callback<const messageBody&> onJoinTeam;
};

// Rows of that width, as high as their text.
Node* createPublicLine(const messageBody& line, float width, const ChatLineActions& actions);
Node* createFriendLine(const messageBody& line,
                       const std::string& friendName,
                       float width,
                       const ChatLineActions& actions);
