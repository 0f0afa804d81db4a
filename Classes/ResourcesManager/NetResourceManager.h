// Fetches one file or zip package at a time into a folder, on a thread of its own. Make it a member of the
// panel that asks: when it goes, a download that is under way is given up.
#pragma once

#include "engine/object.h"

#include <cstdint>
#include <string>

// Hears of a download on the main thread, one message a frame.
class ResourceDelegate {
public:
    enum ErrorCode { cannotCreateFile = 0, transferFailed = 1, cannotUnpack = 3 };

    virtual ~ResourceDelegate() = default;

    // A transfer that fails is tried once more, and reported both times: see isDownloading().
    virtual void onError(ErrorCode) {}
    virtual void onProgress(std::int32_t /*percent*/,
                            std::int32_t /*downloaded*/,
                            std::int32_t /*total*/,
                            double /*bytesPerSecond*/) {}
    virtual void onSuccess() {}
    virtual void onUnzip() {}
};

class NetResourceManager {
public:
    NetResourceManager();
    ~NetResourceManager();
    NetResourceManager(const NetResourceManager&) = delete;

    // The name counts from the storage folder, and may not leave it. With a digest, in either case of
    // letters, other bytes are a failed transfer.
    void setPackage(const std::string& url, const std::string& name, const std::string& md5 = {});
    void setStoragePath(const std::string& path);
    const std::string& getStoragePath() const { return storagePath; } // ends in a slash
    void setDelegate(ResourceDelegate* delegate);                     // an Object, which is only watched

    // Only kept: a transfer may stall for as long as any other request.
    void setConnectionTimeout(unsigned seconds) { connectionTimeout = seconds; }
    unsigned getConnectionTimeout() const { return connectionTimeout; }

    // Starts a download, unless one runs. A package is unpacked into the storage folder, or, as a single
    // file, under the package's name.
    void update(bool unzip, bool singleFile);
    bool isDownloading() const;  // no longer during the last message, which may thus start the next one
    double getSpeedInfo() const; // the average in bytes a second; 0 while nothing is transferred

    // The version that the settings hold for the package's address.
    std::string getVersion() const;
    void deleteVersion();

    void setSearchPath(); // the storage folder before all others

private:
    class Helper;

    std::string storagePath, packageUrl, packageName, packageMd5;
    unsigned connectionTimeout = 0;
    Ref<Helper> helper;
};
