// The screen on which a new guest reads the account's name and password, to note them down.
#pragma once

#include <string>

class Node;

Node* createGuestAccountPicture(const std::string& appName);
