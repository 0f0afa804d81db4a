#include "ResourcesManager/NetResourceManager.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/main_thread.h"
#include "tests/support/HttpPeer.h"
#include "tests/support/Sandbox.h"
#include "tests/support/Zips.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

struct Listener : Object, ResourceDelegate {
    void onError(ErrorCode code) override { heard.push_back("error " + std::to_string(code)); }
    void onProgress(int percent, int downloaded, int, double) override { progress = {percent, downloaded}; }
    void onUnzip() override { heard.push_back("unzip"); }
    void onSuccess() override {
        heard.push_back("success");
        if (next) next();
    }

    std::vector<std::string> heard;
    std::pair<int, int> progress;
    std::function<void()> next;
};

struct DownloadThreads : testing::Test {
    DownloadThreads() {
        std::filesystem::create_directory(Files::writableFolder() + "res");
        manager->setStoragePath(Files::writableFolder() + "res");
        manager->setDelegate(listener);
    }

    void
    start(const std::string& name, bool unzip = false, bool singleFile = false, const std::string& md5 = {}) {
        manager->setPackage(peer.url("/file"), name, md5);
        manager->update(unzip, singleFile);
    }

    std::vector<std::string> finish() {
        for (int frame = 0; frame < 20'000 && manager->isDownloading(); ++frame) {
            std::this_thread::sleep_for(1ms);
            Director::frame(1.0 / 60);
        }
        return std::exchange(listener->heard, {});
    }

    static FileSet written() {
        FileSet files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Files::writableFolder())) {
            if (!entry.is_regular_file()) continue;
            files[entry.path().lexically_relative(Files::writableFolder())] = *Files::readPath(entry.path());
        }
        return files;
    }

    HttpPeer peer;
    Ref<Listener> listener = new Listener;
    std::optional<NetResourceManager> manager{std::in_place};
};

} // namespace

TEST_F(DownloadThreads, EachSuccessMayStartTheNextFile) {
    for (const char* body : {"one", "two", "three"}) peer.answer("/file", {.body = body});
    int number = 1;
    listener->next = [&] {
        if (++number <= 3) start("lists/" + std::to_string(number));
    };
    start("lists/1");
    start("while one runs");

    EXPECT_THAT(finish(), ElementsAre("success", "success", "success"));
    EXPECT_EQ(written(), (FileSet{{"res/lists/1", "one"}, {"res/lists/2", "two"}, {"res/lists/3", "three"}}));
    EXPECT_THAT(listener->progress, Pair(100, 5));
}

TEST_F(DownloadThreads, APackageIsUnpackedAndRemoved) {
    const std::string large(20'000, 'x');
    peer.answer("/file", {.body = zipOf({{"empty/", ""}, {"a/b/large", large}, {"small", ""}})});
    peer.answer("/file", {.body = zipOf({{"lib/", ""}, {"lib/anything", "code"}})});
    start("pack", true);
    EXPECT_THAT(finish(), ElementsAre("unzip", "success"));
    start("library", true, true);
    EXPECT_THAT(finish(), ElementsAre("unzip", "success"));
    EXPECT_EQ(written(), (FileSet{{"res/a/b/large", large}, {"res/small", ""}, {"res/library", "code"}}));
}

TEST_F(DownloadThreads, AFailedTransferIsTriedOnceMoreAndLeavesWhatWasThere) {
    peer.answer("/file", {.status = 404, .body = "Not found"});
    peer.answer("/file", {.body = "cut short", .cutAfter = 3});
    writeFile("res/a", "good");
    start("a");
    EXPECT_THAT(finish(), ElementsAre("error 1", "error 1"));
    EXPECT_EQ(written(), (FileSet{{"res/a", "good"}}));
}

TEST_F(DownloadThreads, OtherBytesThanTheDigestSaysAreAFailure) {
    peer.answer("/file", {.body = "b"});
    peer.answer("/file", {.body = "a"});
    start("a", false, false, "0CC175B9C0F1B6A831C399E269772661");
    EXPECT_THAT(finish(), ElementsAre("error 1", "success"));
    EXPECT_EQ(written(), (FileSet{{"res/a", "a"}}));
}

TEST_F(DownloadThreads, NothingDamagedIsKeptAndNothingLeavesTheFolder) {
    std::string damaged = zipOf({{"a", "sound"}});
    damaged[damaged.find("sound")] = 'w';
    const std::string packages[] = {zipOf({{"../out", "x"}}),
                                    zipOf({{Files::writableFolder() + "out", "x"}}),
                                    zipOf({{"..\\out", "x"}}),
                                    damaged,
                                    "no archive"};
    for (const std::string& package : packages) peer.answer("/file", {.body = package});
    for (std::size_t i = 0; i < std::size(packages); ++i) {
        start("pack", true);
        EXPECT_THAT(finish(), ElementsAre("unzip", "error 3")) << i;
    }
    start("../out");
    EXPECT_THAT(finish(), ElementsAre("error 0"));
    EXPECT_THAT(written(), IsEmpty());
}

TEST_F(DownloadThreads, ClosingGivesUpATransfer) {
    peer.answer("/file", {.body = "never whole", .cutAfter = 3, .hangs = true});
    start("a");
    while (peer.requests().empty()) std::this_thread::sleep_for(1ms);
    Director::frame(1.0 / 60);
    EXPECT_TRUE(manager->isDownloading());

    manager.reset();
    for (int frame = 0; frame < 5; ++frame) Director::frame(1.0 / 60);
    EXPECT_FALSE(Awaited::any());
    EXPECT_THAT(listener->heard, IsEmpty());
    EXPECT_THAT(written(), IsEmpty());
}
