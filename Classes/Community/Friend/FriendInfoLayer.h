// Another player's profile: his hero with all that he wears, and his followers.
#pragma once

#include <cstdint>

enum class ProfileFrom { thisServer, anyServer };

// Opens it above every panel, and asks for its content. It closes again when the server refuses.
void showProfile(std::uint32_t userId, ProfileFrom from = ProfileFrom::thisServer);
