// The resource update against a package server that is honest, careless or hostile.

#include "Global.h"
#include "LoginLayer/CheckResLayer.h"
#include "Utility/CommonUtility.h"
#include "Utility/Deployment.h"
#include "Utility/LocalLanguage.h"
#include "Utility/Md5.h"
#include "engine/files.h"
#include "tests/support/HttpPeer.h"
#include "tests/support/Player.h"
#include "tests/support/Sandbox.h"
#include "tests/support/Zips.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// The second test vector of RFC 8032: a key, and its signature of the one byte "r".
constexpr auto publicKey = "3d4017c3e843895a92b70aa74d1b7ebc9c982ccf2ec4968cc0cd55f12af4660c";
constexpr auto signatureOfR = "92a009a9f0d4cab8720e820b5f642540a2b27b5416503f8fb3762223ebdb69da"
                              "085ac1e43e15996e458f3613d0f11d8c387b2eaeb4302aeeb00d291612bb0c00";

// The members are built before the constructor's body runs, so peer is already listening when its
// address is entered as the package address. One list grows through a test: every offer() adds a
// line, and a second update() publishes the same lines again unless the test resets it.
struct UpdateThreads : testing::Test {
    UpdateThreads() {
        CommonUtility::setSearchpath();
        Global::_package_url = peer.url("/");
    }

    // Lists the file with those bytes, and serves them, or others.
    void offer(const std::string& name, const std::string& bytes, std::optional<std::string> served = {}) {
        // The digest is always that of bytes, even where others are served. That is how a test
        // makes a download that does not match its line in the list.
        std::string digest = md5Hex(bytes);
        for (char& digit : digest) digit = std::toupper(digit);
        list += digest + " " + name + "\r\n";
        peer.answer("/" + name, {.body = served.value_or(bytes)});
    }

    // Answers what the screen says when it has stopped; "finished" when it has closed.
    std::string update() {
        // Published at this point and not in offer(), so that the list holds all the lines offered
        // so far.
        peer.answer("/md5.txt", {.body = list});
        // A weak reference, because the panel removes itself when it has finished; waiting on a
        // strong one would keep it alive.
        const Weak<CheckResLayer> panel = player.show(CheckResLayer::create());
        // An empty name means that nothing has been decided yet. The listener is held here and not
        // by the panel, so its name can still be read after the panel has gone.
        const Ref<Node> listener = Node::create();
        panel->onFinished = {static_cast<Node*>(listener), [](Node* node) { node->name = "finished"; }};
        const auto hasFailed = [&] {
            for (const char* key : {"txt_network_error", "txt_createfile_error", "txt_uncompress_error"})
                if (player.sees(LocalLanguage::getLocalString(key))) listener->name = key;
            return !listener->name.empty();
        };
        EXPECT_TRUE(player.waitUntil([&] { return !panel || hasFailed(); }));
        // A failed panel stays on the screen with its message. Left there, the next update() would
        // see the old message and take it for its own.
        if (panel) panel->removeFromParent();
        return listener->name;
    }

    // In the order of arrival, and over the whole test, so that a second update() adds to what the
    // first has asked.
    std::vector<std::string> asked() const {
        std::vector<std::string> targets;
        for (const HttpPeer::Request& request : peer.requests()) targets.push_back(request.target);
        return targets;
    }

    // Looks into the writable folder alone and not along the search path, so an empty answer means
    // that the update has written no such file there.
    static std::optional<std::string> stored(const std::string& name) {
        return Files::readPath(Files::writableFolder() + name);
    }

    HttpPeer peer;
    Player player;
    std::string list = "version 7\n";
};

// The package address ends in a slash and the listed names begin with one, hence the double slash
// in the requests. The pack is fetched before the loose file although it is listed last. The
// second run stops after the list, as nothing in it differs from what was recorded.
TEST_F(UpdateThreads, FetchesOnlyWhatHasChangedAndOnlyOnce) {
    writeFile("res/ui/same.png", "same");
    writeFile("res/ui/changed.png", "old");
    offer("/ui/changed.png", "new");
    offer("/ui/same.png", "same");
    offer("/pack.zip", zipOf({{"res/ui/packed.png", "packed"}}));

    EXPECT_EQ(update(), "finished");
    EXPECT_EQ(Files::read("ui/changed.png"), "new");
    EXPECT_EQ(Files::read("ui/packed.png"), "packed");
    EXPECT_EQ(stored("res/md5c.txt"), list);

    EXPECT_EQ(update(), "finished");
    EXPECT_THAT(asked(), ElementsAre("/md5.txt", "//pack.zip", "//ui/changed.png", "/md5.txt"));
}

// The list is the same in both runs and its record is in place, so it is the missing file alone
// that brings the second download.
TEST_F(UpdateThreads, WhatWasSetAsideIsFetchedAgain) {
    offer("/config_dat/shop.dat", "sound");
    EXPECT_EQ(update(), "finished");
    Files::setAside(writeFile("res/config_dat/shop.dat", "damaged since"));
    Files::forgetLookups();
    EXPECT_EQ(update(), "finished");
    EXPECT_EQ(stored("res/config_dat/shop.dat"), "sound");
}

// The list has the digest of all 17 bytes and the server sends 9. With the list recorded as done,
// a later run could take the file for up to date, so neither may be stored.
TEST_F(UpdateThreads, ATruncatedFileIsNeitherKeptNorRecorded) {
    offer("/ui/a.png", "the whole picture", "the whole");
    EXPECT_EQ(update(), "txt_network_error");
    EXPECT_FALSE(stored("res/ui/a.png"));
    EXPECT_FALSE(stored("res/md5c.txt"));
}

// One bad name is enough: the harmless picture behind it is not asked for either.
TEST_F(UpdateThreads, AListThatPointsOutsideIsRefusedWhole) {
    offer("/../settings.txt", "hostile");
    offer("/ui/a.png", "harmless");
    EXPECT_EQ(update(), "txt_createfile_error");
    EXPECT_THAT(asked(), ElementsAre("/md5.txt"));
}

// The list has the right digest for this pack, so the refusal has to come from the name of the
// entry.
TEST_F(UpdateThreads, APackCannotSmuggleALibraryIn) {
    offer("/pack.zip", zipOf({{"libgamecore0.so", "unsigned"}}));
    EXPECT_EQ(update(), "txt_uncompress_error");
    EXPECT_FALSE(stored("libgamecore0.so"));
}

TEST_F(UpdateThreads, APackCannotReplaceWhatIsThePlayers) {
    for (const char* name :
         {"settings", "./credentials.sealed", "localserver.save", "localserver.save-journal"}) {
        // The player's file exists beforehand, so the test covers overwriting and not just
        // creating.
        writeFile(name, "");
        // Starts the list anew, or the packs of the earlier rounds would still be in it with their
        // old digests.
        list = "version 7\n";
        // The harmless entry comes first and must not be unpacked before the bad one is noticed.
        // One of the names begins with "./", which must not hide what it leads to.
        offer("/pack.zip", zipOf({{"res/ui/a.png", "harmless"}, {name, "hostile"}}));
        EXPECT_EQ(update(), "txt_uncompress_error") << name;
        EXPECT_NE(stored(name), "hostile");
        EXPECT_FALSE(stored("res/ui/a.png"));
    }
}

// The signature fits the content "r" under publicKey. The first attempt has the right library but
// no key, the second the right key but another library, and the third has both. The name inside
// the archive does not matter: any.so is stored as libgamecore7.so, after the version code.
TEST_F(UpdateThreads, ALibraryIsInstalledOnlyWithThePublishersSignature) {
    Global::_so_url = peer.url("/library");
    Global::_android_version_code = 7;
    peer.answer("/library.sig", {.body = hex2str(signatureOfR)});
    const struct {
        const char *key, *library, *outcome;
    } attempts[] = {{"", "r", "txt_network_error"},
                    {publicKey, "forged", "txt_network_error"},
                    {publicKey, "r", "finished"}};
    // Answered in the order of the attempts, so that the one address gives each run its own
    // library.
    for (const auto& attempt : attempts)
        peer.answer("/library", {.body = zipOf({{"any.so", attempt.library}})});

    for (const auto& [key, library, outcome] : attempts) {
        // Checked before each attempt, which shows that the refused one before it has left no
        // library behind.
        EXPECT_FALSE(stored("libgamecore7.so"));
        Deployment::set("library_public_key", key);
        EXPECT_EQ(update(), outcome);
        EXPECT_FALSE(stored("library.part"));
    }
    EXPECT_EQ(stored("libgamecore7.so"), "r");
}

} // namespace
