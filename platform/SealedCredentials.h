// The desktop's credential store: one file that only its owner may read, sealed with AES-256-GCM under a key
// made of the machine's id, the user's id and a random salt.
//
// That keeps a password from other users of the machine, from a glance or a search, and from whoever gets the
// folder alone, as a backup or with a bug report; and a file that was altered reads as empty, and is never
// written over.
//
// It does not keep it from a program that runs as this user, from the administrator, or from anybody who has
// both the file and the machine's id, as on a stolen disk: all that the key is made of is there for them to
// read. Nor does it hide a secret's length.
#pragma once

#include "platform/CredentialStore.h"

#include <map>

class SealedCredentials : public CredentialStore {
public:
    static constexpr auto fileName = "credentials.sealed";

    static std::string thisUser(); // on this machine

    // Another owner finds nothing. Where the file cannot be written, secrets last as long as the program.
    SealedCredentials(const std::string& folder, std::string owner);

    std::string get(const std::string& name) override;
    void set(const std::string& name, const std::string& secret) override;

private:
    const std::string path, owner;
    std::map<std::string, std::string> secrets;
    bool isUnreadable = false; // the file that is there
};
