/*
 * Downloads a file or zip package on a worker thread and reports to a delegate on the main thread.
 * update() copies the settings into an Order, and a Download runs it: fetch to a draft, check the
 * digest, rename, unpack if asked. The worker never calls the delegate. It queues Messages, and
 * the Helper takes one each frame and delivers it. The two threads share just that queue, under a
 * mutex, and the atomic speed. The message marked as last ends the Download.
 */
#include "ResourcesManager/NetResourceManager.h"

#include "Utility/Md5.h"
#include "Utility/ZipArchive.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/main_thread.h"
#include "engine/settings.h"
#include "engine/timers.h"
#include "platform/ThirdPlatform.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <deque>
#include <filesystem>
#include <mutex>
#include <thread>

#include <strings.h>

namespace {

constexpr auto temporaryName = "downloading-package.zip";
constexpr int attempts = 2;
constexpr int stopCheckMilliseconds = 20;

// A copy of what was asked for, so that a later setPackage() or setStoragePath() does not touch a
// running download. With folder "res/" and name "a.txt", target() is "res/a.txt", or
// "res/downloading-package.zip" for a package.
struct Order {
    std::string url, md5, folder, name;
    bool unzip = false, singleFile = false;

    std::string target() const { return folder + (unzip ? temporaryName : name); }
};

// A delegate call that is still to be made. The worker builds it and the main thread runs it, so
// it must hold its values by copy.
struct Message {
    std::function<void(ResourceDelegate&)> tell;
    bool isLast = false;
};

Message errorMessage(ResourceDelegate::ErrorCode code) {
    return {[=](ResourceDelegate& delegate) { delegate.onError(code); }};
}

// One order, from the start of its worker until that is joined.
class Download {
public:
    explicit Download(Order order)
        : order(std::move(order)), worker([this](std::stop_token stop) { run(stop); }) {}

    // Takes the oldest message, so the delegate hears them in the order they were posted. Empty
    // means nothing new, not that the download has ended.
    std::optional<Message> takeMessage() {
        const std::scoped_lock lock(guard);
        if (messages.empty()) return std::nullopt;
        Message message = std::move(messages.front());
        messages.pop_front();
        return message;
    }

    std::atomic<double> speed = 0;

private:
    void run(std::stop_token stop) {
        // Each way out of fetchAndUnpack() comes back here as one message, so exactly one is
        // marked as last, and it is queued after all others.
        Message last = fetchAndUnpack(stop);
        last.isLast = true;
        post(std::move(last));
    }

    // Answers how it ended.
    Message fetchAndUnpack(std::stop_token stop) {
        const std::string target = order.target(), draft = target + ".part";
        // Two attempts at most. The first failure is posted as an ordinary message and the loop
        // goes on. The second is returned and becomes the last one, as does a failure after a stop
        // was requested.
        for (int attempt = 1;; ++attempt) {
            std::FILE* file = createFile(draft);
            if (!file) return errorMessage(ResourceDelegate::cannotCreateFile);
            const bool transferred = transfer(file, stop);
            // The order matters: fclose() runs first, so the file is closed even after a failed
            // transfer, a failed final write counts as a failure, and the digest is taken from
            // bytes that have left the buffer.
            if (std::fclose(file) == 0 && transferred && matchesDigest(draft)) break;

            std::remove(draft.c_str());
            logLine("error when download package");
            if (attempt == attempts || stop.stop_requested())
                return errorMessage(ResourceDelegate::transferFailed);
            post(errorMessage(ResourceDelegate::transferFailed));
        }
        // The file that is there goes only for a whole one.
        if (std::rename(draft.c_str(), target.c_str()) != 0)
            return errorMessage(ResourceDelegate::cannotCreateFile);
        // noteProgress() reports at most once a second and knows no percentage without a length,
        // so the end is reported here.
        postProgress(100);
        logLine("succeed downloading package %s", order.url.c_str());

        // A package that cannot be unpacked is not fetched again.
        if (order.unzip && !unpack(target, stop)) return errorMessage(ResourceDelegate::cannotUnpack);
        return {&ResourceDelegate::onSuccess};
    }

    std::FILE* createFile(const std::string& path) const {
        // A plain file's name becomes part of the path. One that would leave the folder gives
        // null, which ends the download with cannotCreateFile.
        const bool isAllowed = order.unzip || Files::staysInside(order.name);
        std::FILE* file = isAllowed ? std::fopen(path.c_str(), "wb") : nullptr;
        if (!file) logLine("can not create file %s", path.c_str());
        return file;
    }

    // Driven step by step, so that the main thread never waits long for a stop.
    bool transfer(std::FILE* file, std::stop_token stop) {
        const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> driver(curl_multi_init(),
                                                                           curl_multi_cleanup);
        const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle(curl_easy_init(), curl_easy_cleanup);
        if (!driver || !handle) return false;
        Http::prepare(handle.get());
        curl_easy_setopt(handle.get(), CURLOPT_URL, order.url.c_str());
        // An address with another scheme, such as file, fails instead of being read.
        curl_easy_setopt(handle.get(), CURLOPT_PROTOCOLS_STR, "http,https");
        // Keeps libcurl from using signals for its timeouts, which does not go together with
        // threads.
        curl_easy_setopt(handle.get(), CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle.get(), CURLOPT_CONNECTTIMEOUT, Http::patience);
        // There is no limit on the whole time, so a big file may take long. A transfer ends when
        // it stays below 1 byte a second for Http::patience seconds.
        curl_easy_setopt(handle.get(), CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(handle.get(), CURLOPT_LOW_SPEED_TIME, Http::patience);
        curl_easy_setopt(handle.get(), CURLOPT_QUICK_EXIT, 1L); // or a stop would wait for a name server
        curl_easy_setopt(handle.get(), CURLOPT_WRITEDATA, file);
        curl_multi_add_handle(driver.get(), handle.get());

        int running = 0;
        // Each round moves what data there is, then waits for more, 20 ms at most, so a stop
        // request is noticed soon even on a silent connection.
        while (curl_multi_perform(driver.get(), &running) == CURLM_OK) {
            noteProgress(handle.get());
            if (!running || stop.stop_requested()) break;
            curl_multi_poll(driver.get(), nullptr, 0, stopCheckMilliseconds, nullptr);
        }
        // Otherwise getSpeedInfo() would go on showing the last speed while the package is
        // unpacked.
        speed = 0;

        int unread = 0;
        long status = 0;
        // Null when the loop was left before the transfer was through, by a stop or a driver
        // error.
        const CURLMsg* end = curl_multi_info_read(driver.get(), &unread);
        const CURLcode result = end ? end->data.result : CURLE_ABORTED_BY_CALLBACK; // given up
        curl_easy_getinfo(handle.get(), CURLINFO_RESPONSE_CODE, &status);
        // An easy handle has to leave the multi handle before either is cleaned up.
        curl_multi_remove_handle(driver.get(), handle.get());
        // libcurl counts an error page as a success, so the status decides too: 404 / 100 is 4 and
        // fails, 200 / 100 is 2 and passes.
        if (result == CURLE_OK && status / 100 == 2) return true;
        logLine("A download has ended: %s, HTTP status %ld", curl_easy_strerror(result), status);
        return false;
    }

    void noteProgress(CURL* handle) {
        const auto ask = [&](CURLINFO what) {
            curl_off_t value = 0;
            curl_easy_getinfo(handle, what, &value);
            // The delegate takes 32-bit counts, so larger values stop at INT32_MAX. An unknown
            // length, which libcurl gives as -1, becomes 0.
            return static_cast<std::int32_t>(std::clamp<curl_off_t>(value, 0, INT32_MAX));
        };
        received = ask(CURLINFO_SIZE_DOWNLOAD_T);
        expected = ask(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
        speed = averageSpeed = ask(CURLINFO_SPEED_DOWNLOAD_T);

        const std::time_t second = std::time(nullptr); // the game's clock is the main thread's
        // Lets one report through for each new second, though the loop may come by many times. The
        // speed above is still renewed each time.
        if (std::exchange(lastProgressSecond, second) == second) return;
        // 50 of 200 bytes give 25. Without a known length it stays 0, which also avoids a division
        // by zero.
        const auto percent = static_cast<std::int32_t>(expected > 0 ? 100.0 * received / expected : 0);
        postProgress(percent);
        logLine("downloading... %d%%   ....speed %f", percent, averageSpeed);
    }

    bool matchesDigest(const std::string& path) const {
        // Without a digest, whatever has arrived is accepted.
        if (order.md5.empty()) return true;
        const auto bytes = Files::readPath(path);
        const bool matches = bytes && strcasecmp(md5Hex(*bytes).c_str(), order.md5.c_str()) == 0;
        if (!matches) logLine("A download is not the file that was asked for");
        return matches;
    }

    bool unpack(const std::string& archive, std::stop_token stop) {
        post({&ResourceDelegate::onUnzip});
        // Answers the name under which an entry is stored. For a single file, each file entry
        // takes the package's name and folder entries get an empty one.
        const auto rename = [&](const std::string& entry) {
            if (!order.singleFile) return entry;
            return entry.ends_with('/') ? std::string() : order.name;
        };
        const bool unpacked = uncompressZip(archive, order.folder, rename, stop);
        // The archive goes whether or not it could be unpacked. Failing to remove it is only
        // logged.
        if (std::remove(archive.c_str()) != 0)
            logLine("can not remove downloaded zip file %s", archive.c_str());
        return unpacked;
    }

    void postProgress(std::int32_t percent) {
        // std::bind copies the numbers now. The main thread runs this later, while the worker may
        // already be changing its fields.
        post({std::bind(&ResourceDelegate::onProgress,
                        std::placeholders::_1,
                        percent,
                        received,
                        expected,
                        averageSpeed)});
    }

    void post(Message message) {
        const std::scoped_lock lock(guard);
        messages.push_back(std::move(message));
    }

    const Order order;
    const Awaited awaited{[this] {
        const std::scoped_lock lock(guard);
        return messages.empty();
    }};

    std::mutex guard;
    std::deque<Message> messages;

    // The worker's own.
    std::int32_t received = 0, expected = 0;
    double averageSpeed = 0;
    std::time_t lastProgressSecond = 0;

    std::jthread worker; // last: it starts when all else is there, and is stopped and joined first
};

// Each package address has a settings entry of its own.
std::string versionKey(const std::string& url) { return url + "-current-version-code"; }

} // namespace

// Hands the worker's messages to the delegate.
class NetResourceManager::Helper : public Object {
public:
    void start(Order order) {
        download.emplace(std::move(order));
        scheduleFree(this, &Helper::update, everyFrame());
    }

    void stop() {
        // update() uses the download without checking it, so its calls must end before the reset.
        // The reset asks the worker to stop and waits until it has.
        unscheduleAll(this);
        download.reset();
        // Files that were looked up in vain before the download may exist now.
        Files::forgetLookups();
    }

    std::optional<Download> download;
    Weak<ResourceDelegate> delegate;

private:
    void update() {
        const auto message = download->takeMessage();
        if (!message) return;
        // The message has left the queue, so it outlives the Download that stop() destroys.
        // Nothing of the Helper is used after tell().
        if (message->isLast) stop();
        if (ResourceDelegate* listener = delegate) message->tell(*listener);
    }
};

NetResourceManager::NetResourceManager() : helper(new Helper) {}

// Waits for the worker, so no thread outlives the manager.
NetResourceManager::~NetResourceManager() { helper->stop(); }

void NetResourceManager::setPackage(const std::string& url, const std::string& name, const std::string& md5) {
    packageUrl = url;
    packageName = name;
    packageMd5 = md5;
}

void NetResourceManager::setStoragePath(const std::string& path) {
    // Paths are built by plain joining, hence the slash. An empty path stays empty, as a slash
    // alone would mean the root folder.
    storagePath = path.empty() || path.ends_with('/') ? path : path + '/';
}

void NetResourceManager::setDelegate(ResourceDelegate* delegate) { helper->delegate = delegate; }

void NetResourceManager::update(bool unzip, bool singleFile) {
    // A call during a download is dropped, not queued.
    if (isDownloading()) return;
    // A name such as "a/b.txt" needs the folder "a" below the storage path before the worker can
    // open the file.
    if (const auto slash = packageName.rfind('/');
        slash != packageName.npos && Files::staysInside(packageName)) {
        const std::string folder = storagePath + packageName.substr(0, slash);
        std::error_code error;
        if (!std::filesystem::is_directory(folder, error)) ThirdPlatform::createDirectory(folder);
    }
    helper->start({packageUrl, packageMd5, storagePath, packageName, unzip, singleFile});
}

bool NetResourceManager::isDownloading() const { return helper->download.has_value(); }

double NetResourceManager::getSpeedInfo() const {
    return isDownloading() ? helper->download->speed.load() : 0;
}

std::string NetResourceManager::getVersion() const { return Settings::getText(versionKey(packageUrl)); }

void NetResourceManager::deleteVersion() { Settings::setText(versionKey(packageUrl), ""); }

void NetResourceManager::setSearchPath() {
    std::vector<std::string> paths = Files::searchPaths();
    // Taken out first, so that repeated calls move the folder to the front instead of listing it
    // twice.
    std::erase(paths, storagePath);
    paths.insert(paths.begin(), storagePath);
    Files::setSearchPaths(paths);
}
