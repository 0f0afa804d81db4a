// Where the remembered password lives. A phone supplies its protected storage; the desktop keeps a sealed
// file, see SealedCredentials.
#pragma once

#include <string>

class CredentialStore {
public:
    static constexpr auto passwordName = "Password";

    static CredentialStore* getInstance();           // once the writable folder is known
    static void setInstance(CredentialStore* store); // before launch; not owned; null for the desktop's

    virtual ~CredentialStore() = default;
    virtual std::string get(const std::string& name) = 0; // empty when there is none
    virtual void set(const std::string& name, const std::string& secret) = 0;
};
