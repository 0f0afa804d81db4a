#include "platform/CredentialStore.h"

#include <map>

namespace {

class MemoryStore : public CredentialStore {
    std::string get(const std::string& name) override { return secrets[name]; }
    void set(const std::string& name, const std::string& secret) override { secrets[name] = secret; }

    std::map<std::string, std::string> secrets;
};

CredentialStore* supplied = nullptr;

} // namespace

CredentialStore* CredentialStore::getInstance() {
    static auto* const inMemory = new MemoryStore;
    return supplied ? supplied : inMemory;
}

void CredentialStore::setInstance(CredentialStore* store) { supplied = store; }
