// The check for the end of every story: the game has entered what the replies meant, the server has done the
// same by its rules, and now the two must know one and the same player.
#pragma once

class LocalServer;

// Currencies, experience, energy, VIP level, the bag, what is worn, skills, sword and followers, fight
// points, the guild or the applications to some, and the words of what is claimed. Nothing is fetched for it,
// and no reply may be on its way.
void expectAgreement(LocalServer& server);
