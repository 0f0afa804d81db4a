// What the popups of another player (Control/RelateTips.h) ask of the chat, which lies above them.
#pragma once

// Each is posted once the chat window is open.
namespace ChatRequest {
inline constexpr auto withFriend = "CHAT_WITH_FRIEND_NOTE";      // with the TouchedPlayer
inline constexpr auto mention = "CMTMAP_TALKTO_OTHER_HERO_NOTE"; // with his name
} // namespace ChatRequest
