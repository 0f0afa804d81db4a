/*
 * Drives NetResourceManager against a local HTTP peer and compares the events it reports and the
 * files it leaves with what is expected. The fixture points the manager at the folder res and
 * registers Listener; start asks for a file, finish runs frames until the manager is idle and
 * hands back the events, and written collects the files. Answers are queued on the peer
 * beforehand, and several for one path are given out in turn. SealedPeer is a small TLS server for
 * the test about certificates.
 */
#include "ResourcesManager/NetResourceManager.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/main_thread.h"
#include "tests/support/HttpPeer.h"
#include "tests/support/Sandbox.h"
#include "tests/support/Zips.h"

#include <gmock/gmock.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include <sys/socket.h>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

// Keeps events as text in the order they arrive, but of the progress only the latest pair. The
// function in next runs inside onSuccess, so a test can start another download from within the
// callback.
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

    // Runs frames until the manager is idle, and takes the events out of the listener, so a later
    // call returns just what happened since. The limit of 20,000 frames, at least one millisecond
    // apart, keeps a stuck transfer from hanging the run.
    std::vector<std::string> finish() {
        for (int frame = 0; frame < 20'000 && manager->isDownloading(); ++frame) {
            std::this_thread::sleep_for(1ms);
            Director::frame(1.0 / 60);
        }
        return std::exchange(listener->heard, {});
    }

    // Maps paths relative to the writable folder to file contents. Directories are skipped, so an
    // empty one does not show up in a comparison.
    static FileSet written() {
        FileSet files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Files::writableFolder())) {
            if (!entry.is_regular_file()) continue;
            files[entry.path().lexically_relative(Files::writableFolder())] = *Files::readPath(entry.path());
        }
        return files;
    }

    // Members are destroyed in reverse order, so the manager goes first while its listener and the
    // peer still exist. It sits in an optional so that a test can destroy it earlier.
    HttpPeer peer;
    Ref<Listener> listener = new Listener;
    std::optional<NetResourceManager> manager{std::in_place};
};

// Answers whatever is asked over TLS, with a certificate that it has signed itself.
class SealedPeer {
public:
    explicit SealedPeer(const std::string& certificateFile) {
        std::signal(SIGPIPE, SIG_IGN); // a refusal may find the other side gone; each host does so too
        EVP_PKEY* const key = EVP_EC_gen("P-256");
        X509* const certificate = X509_new();
        X509_set_version(certificate, X509_VERSION_3);
        // The certificate is valid from an hour ago until an hour from now, which tolerates small
        // differences between clocks.
        X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_NAME* const name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(
            name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1, 0);
        X509_set_issuer_name(certificate, name);
        // The address is also entered as an IP alternative name, which is where clients look when
        // the host in the URL is an address and not a name.
        X509_EXTENSION* const address =
            X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
        X509_add_ext(certificate, address, -1);
        X509_EXTENSION_free(address);
        X509_set_pubkey(certificate, key);
        X509_sign(certificate, key, EVP_sha256());
        BIO* const file = BIO_new_file(certificateFile.c_str(), "w");
        PEM_write_bio_X509(file, certificate);
        BIO_free(file);

        // The context takes its own references to certificate and key, so both can be freed right
        // after these calls.
        SSL_CTX_use_certificate(context, certificate);
        SSL_CTX_use_PrivateKey(context, key);
        X509_free(certificate);
        EVP_PKEY_free(key);

        // Each accepted connection gets a copy of this TLS layer in front of it. The 0 selects the
        // server side, and the handshake takes place during the first read.
        BIO_set_accept_bios(listener, BIO_new_ssl(context, 0));
        BIO_do_accept(listener); // the first only opens the port
        server = std::thread([this] {
            // Accepting blocks until a client comes, and fails once the destructor has shut the
            // socket down, which ends the loop and the thread.
            while (BIO_do_accept(listener) > 0) {
                // Taking the connection off the listener lets it be freed alone, while the
                // listener goes on accepting.
                BIO* const connection = BIO_pop(listener);
                char request[4096];
                // A client that refuses the certificate makes the handshake fail, so the read
                // returns nothing and no answer is sent.
                if (BIO_read(connection, request, sizeof request) > 0)
                    BIO_puts(connection, "HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\nsealed");
                BIO_free_all(connection);
            }
        });
    }
    ~SealedPeer() {
        // The shutdown wakes the thread from its blocked accept. Joining has to come before the
        // two frees, because the thread uses both the listener and the context.
        shutdown(int(BIO_get_fd(listener, nullptr)), SHUT_RDWR);
        server.join();
        BIO_free_all(listener);
        SSL_CTX_free(context);
    }
    SealedPeer(const SealedPeer&) = delete;

    // The listener is opened on port 0, so the system picks a free one; it is known only after the
    // first accept call in the constructor.
    std::string url() const { return std::string("https://127.0.0.1:") + BIO_get_accept_port(listener); }

private:
    SSL_CTX* const context = SSL_CTX_new(TLS_server_method());
    BIO* const listener = BIO_new_accept("127.0.0.1:0");
    std::thread server;
};

} // namespace

TEST_F(DownloadThreads, EachSuccessMayStartTheNextFile) {
    for (const char* body : {"one", "two", "three"}) peer.answer("/file", {.body = body});
    int number = 1;
    listener->next = [&] {
        // The first success raises number to 2 and starts lists/2, the second starts lists/3, and
        // the third makes it 4 and stops the chain.
        if (++number <= 3) start("lists/" + std::to_string(number));
    };
    start("lists/1");
    // This request comes while lists/1 is under way and is ignored: no such file appears, and the
    // running download keeps its own name.
    start("while one runs");

    EXPECT_THAT(finish(), ElementsAre("success", "success", "success"));
    EXPECT_EQ(written(), (FileSet{{"res/lists/1", "one"}, {"res/lists/2", "two"}, {"res/lists/3", "three"}}));
    // The last body, "three", has 5 bytes.
    EXPECT_THAT(listener->progress, Pair(100, 5));
}

TEST_F(DownloadThreads, APackageIsUnpackedAndRemoved) {
    const std::string large(20'000, 'x');
    peer.answer("/file", {.body = zipOf({{"empty/", ""}, {"a/b/large", large}, {"small", ""}})});
    peer.answer("/file", {.body = zipOf({{"lib/", ""}, {"lib/anything", "code"}})});
    start("pack", true);
    EXPECT_THAT(finish(), ElementsAre("unzip", "success"));
    // In single-file mode the content is stored under the package name, so lib/anything ends up as
    // res/library. The archive itself is in neither case left behind.
    start("library", true, true);
    EXPECT_THAT(finish(), ElementsAre("unzip", "success"));
    EXPECT_EQ(written(), (FileSet{{"res/a/b/large", large}, {"res/small", ""}, {"res/library", "code"}}));
}

TEST_F(DownloadThreads, AFailedTransferIsTriedOnceMoreAndLeavesWhatWasThere) {
    peer.answer("/file", {.status = 404, .body = "Not found"});
    // The second try breaks off after 3 bytes. Both failures are reported, and the older res/a is
    // untouched because an incomplete transfer never takes its place.
    peer.answer("/file", {.body = "cut short", .cutAfter = 3});
    writeFile("res/a", "good");
    start("a");
    EXPECT_THAT(finish(), ElementsAre("error 1", "error 1"));
    EXPECT_EQ(written(), (FileSet{{"res/a", "good"}}));
}

TEST_F(DownloadThreads, OtherBytesThanTheDigestSaysAreAFailure) {
    peer.answer("/file", {.body = "b"});
    peer.answer("/file", {.body = "a"});
    // The digest is that of "a". The first answer, "b", therefore counts as a failed transfer, and
    // the second try brings the right bytes.
    start("a", false, false, "0CC175B9C0F1B6A831C399E269772661");
    EXPECT_THAT(finish(), ElementsAre("error 1", "success"));
    EXPECT_EQ(written(), (FileSet{{"res/a", "a"}}));
}

TEST_F(DownloadThreads, NothingDamagedIsKeptAndNothingLeavesTheFolder) {
    std::string damaged = zipOf({{"a", "sound"}});
    // Turns "sound" into "wound" inside the archive. The length stays the same, so the entry's
    // checksum is what gives the change away.
    damaged[damaged.find("sound")] = 'w';
    // The first three entries try to leave the folder by a parent path, an absolute path and a
    // backslash path. The last two are a changed entry and bytes that are no archive.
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
    // Here the package name itself climbs out of the storage folder; it gets an error code of its
    // own and no unzip event.
    start("../out");
    EXPECT_THAT(finish(), ElementsAre("error 0"));
    EXPECT_THAT(written(), IsEmpty());
}

TEST_F(DownloadThreads, AProxyIsAskedOnlyForWhatLiesElsewhere) {
    const std::string elsewhere = "http://game.example/file";
    setenv("http_proxy", peer.url().c_str(), true);
    // An empty no_proxy removes exceptions that the environment may bring along, so going directly
    // to the near peer is the manager's own choice.
    setenv("no_proxy", "", true);
    peer.answer("/file", {.body = "near"});
    // A request through a proxy carries the full URL where a direct one has just the path. This
    // answer is therefore found only if the proxy was asked, and the one for /file only if it was
    // not.
    peer.answer(elsewhere, {.body = "far"});
    start("near");
    EXPECT_THAT(finish(), ElementsAre("success"));
    manager->setPackage(elsewhere, "far");
    manager->update(false, false);
    EXPECT_THAT(finish(), ElementsAre("success"));
    EXPECT_EQ(written(), (FileSet{{"res/far", "far"}, {"res/near", "near"}}));
}

TEST_F(DownloadThreads, ClosingGivesUpATransfer) {
    // After three bytes the connection stays open, so the transfer neither completes nor fails by
    // itself.
    peer.answer("/file", {.body = "never whole", .cutAfter = 3, .hangs = true});
    start("a");
    while (peer.requests().empty()) std::this_thread::sleep_for(1ms);
    Director::frame(1.0 / 60);
    EXPECT_TRUE(manager->isDownloading());

    manager.reset();
    // Anything the closed transfer had still posted would be delivered in these frames. No event
    // may arrive, no awaited work may remain, and the three bytes must not be left as a file.
    for (int frame = 0; frame < 5; ++frame) Director::frame(1.0 / 60);
    EXPECT_FALSE(Awaited::any());
    EXPECT_THAT(listener->heard, IsEmpty());
    EXPECT_THAT(written(), IsEmpty());
}

using Certificates = DownloadThreads;

TEST_F(Certificates, CountForEveryTransferWhenTheHostNamesTheirFile) {
    const std::string file = Files::writableFolder() + "certificates.pem";
    const SealedPeer sealed(file);
    // Asks the same URL twice, once through Http directly and once through the manager, since both
    // have to obey the certificate setting.
    const auto transfer = [&] {
        std::string bytes;
        Http::send({.url = sealed.url(), .always = [&](auto& response) { bytes = response.bytes; }});
        manager->setPackage(sealed.url(), "a");
        manager->update(false, false);
        auto heard = finish();
        while (Http::isUnderWay()) Director::frame(1.0 / 60);
        // finish waits for the manager alone, so the loop before this also waits for the direct
        // request, whose callback writes to the local variable bytes.
        return std::pair(bytes, heard);
    };
    const LogCapture log;
    EXPECT_THAT(transfer(), Pair("", ElementsAre("error 1", "error 1")));
    // One line comes from the direct request and two from the manager, which tries twice.
    EXPECT_EQ(log.count("certificate"), 3) << "each says why";
    Http::setCertificates(file);
    EXPECT_THAT(transfer(), Pair("sealed", ElementsAre("success")));
}
