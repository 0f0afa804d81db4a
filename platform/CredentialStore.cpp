/*
 * Chooses the store for remembered secrets: a supplied one goes first, even after the desktop's
 * has been made.
 */
#include "platform/CredentialStore.h"

#include "engine/files.h"
#include "platform/SealedCredentials.h"

static CredentialStore* supplied = nullptr;

CredentialStore* CredentialStore::getInstance() {
    if (supplied) return supplied;
    // Made at the first call that needs it, and never deleted.
    static auto* const desktop =
        new SealedCredentials(Files::writableFolder(), SealedCredentials::thisUser());
    return desktop;
}

void CredentialStore::setInstance(CredentialStore* store) { supplied = store; }
