/*
 * Fetches a list of files, downloads those that are outdated against the local list, then the
 * library if it has a URL, and reports the end through onFinished. One download runs at a time:
 * updateResource starts it and stores the step that onSuccess will call, so the work is a chain of
 * callbacks and not a loop. Packs and the library first land under temporary names, and their
 * install steps move them into place. A step that goes wrong calls fail, which removes those
 * temporaries and starts nothing more. The new list is saved last, so a run cut short is compared
 * with the old list next time.
 */
#include "LoginLayer/CheckResLayer.h"

#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Global.h"
#include "LoginLayer/LoginController.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Utility/LocalLanguage.h"
#include "engine/files.h"
#include "engine/pictures.h"
#include "platform/SealedCredentials.h"

#include <cstdio>
#include <filesystem>

CCB_PANEL(CheckResLayer)

namespace {

constexpr u32 giftRecipe = 10203;
constexpr float giftPitch = 150;

// In the writable folder. Library and packs go to their places only when they have passed their checks.
constexpr auto listFile = "md5.txt", uncheckedLibrary = "library.part", signatureFile = "library.sig";
constexpr auto uncheckedPack = "pack.part/";

std::string pathOf(const std::string& name) { return Files::writableFolder() + name; }
// A file that cannot be read gives empty text, so callers cannot tell it from an empty one.
std::string downloaded(const std::string& name) { return Files::readPath(pathOf(name)).value_or(""); }

// With their drafts, their journals and what was set aside of them.
bool isPlayersOwn(const std::string& fileName) {
    return std::ranges::any_of(std::array{"settings", SealedCredentials::fileName, "localserver.save"},
                               [&](const char* own) { return fileName.starts_with(own); });
}

void removeUnchecked() {
    std::error_code ignored;
    for (const char* name : {uncheckedLibrary, uncheckedPack})
        std::filesystem::remove_all(pathOf(name), ignored);
}

} // namespace

void CheckResLayer::loadLayer() {
    coverScreen(backdrop);

    const SwapItem_t* const gift = GameData::getSwapItem(giftRecipe);
    if (!gift) return;
    Pictures::loadSheet("item/items.plist");
    // Centres the row: three gifts start at -150 * 2 / 2 = -150 and stand at -150, 0 and 150. The
    // float 1.0f keeps the unsigned size from wrapping when there are none.
    float x = -giftPitch * (gift->itemsOut.size() - 1.0f) / 2;
    for (const ItemUnit_t& item : gift->itemsOut) {
        const IconLook look{.withName = true, .withFrame = true};
        place(GiftPlace, CommonUtility::createItemSprite(item.item_id, item.count, -100, look), {x, 0});
        x += giftPitch;
    }
}

void CheckResLayer::onEnter() {
    TouchLayer::onEnter();
    downloader.emplace();
    downloader->setConnectionTimeout(3);
    downloader->setDelegate(this);
    updateResource(
        Global::_package_url + listFile, {.name = listFile}, Packing::none, &CheckResLayer::getUpdateResList);
}

void CheckResLayer::onExit() {
    downloader.reset();
    TouchLayer::onExit();
}

void CheckResLayer::getUpdateResList() {
    serverList = downloaded(listFile);
    const auto outdated = UpdateList::outdated(serverList, Files::read("md5c.txt").value_or(""));
    // No result ends the run with a message; an empty one means that no file is due, and goes on
    // to the library.
    if (!outdated) return fail("txt_createfile_error");

    queue = *outdated;
    total = queue.size() + (Global::_so_url.empty() ? 0 : 1);
    updateNextRes();
}

void CheckResLayer::updateNextRes() {
    // Worked out from what is left, with the library counted apart. Four files and a library make
    // a total of 5; after the first file three are queued, and done is 5 - 3 - 1 = 1.
    done = total - queue.size() - (Global::_so_url.empty() ? 0 : 1);
    if (queue.empty()) {
        if (Global::_so_url.empty()) return updateFinish();
        return updateResource(
            Global::_so_url, {.name = uncheckedLibrary}, Packing::zippedFile, &CheckResLayer::fetchSignature);
    }

    // A copy, since pop_back destroys the element.
    const UpdateList::Entry file = queue.back();
    queue.pop_back();
    const bool isPack = file.name.ends_with(".zip");
    updateResource(Global::_package_url + file.name,
                   {file.digest, "res" + file.name},
                   isPack ? Packing::zip : Packing::none,
                   isPack ? &CheckResLayer::installPack : &CheckResLayer::updateNextRes);
}

// A pack has no signature, so it may not bring a library, nor take the place of what is the player's.
void CheckResLayer::installPack() {
    namespace fs = std::filesystem;
    const fs::path pack = pathOf(uncheckedPack);
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(pack, error))
        if (entry.path().extension() == ".so" || isPlayersOwn(entry.path().filename()))
            return fail("txt_uncompress_error");

    // Each takes its place at once, or not at all.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(pack, error)) {
        // pack.part/res/a.png becomes res/a.png in the writable folder. The walk meets a folder
        // before its contents, so the folder is there when a file is renamed into it.
        const fs::path place = pathOf(entry.path().lexically_relative(pack));
        if (entry.is_directory()) fs::create_directories(place, error);
        else fs::rename(entry, place, error);
        if (error) return fail("txt_createfile_error");
    }
    removeUnchecked();
    updateNextRes();
}

void CheckResLayer::fetchSignature() {
    updateResource(
        Global::_so_url + ".sig", {.name = signatureFile}, Packing::none, &CheckResLayer::installLibrary);
}

void CheckResLayer::installLibrary() {
    if (!UpdateList::isSignedByPublisher(downloaded(uncheckedLibrary), downloaded(signatureFile)))
        return fail("txt_network_error");

    const std::string library = pathOf(formatText("libgamecore%d.so", Global::_android_version_code));
    if (std::rename(pathOf(uncheckedLibrary).c_str(), library.c_str()) != 0)
        return fail("txt_createfile_error");
    updateFinish();
}

void CheckResLayer::updateFinish() {
    if (!Files::writeSafely(pathOf("res/md5c.txt"), serverList)) return fail("txt_createfile_error");
    Files::forgetLookups();
    onFinished();
    // Comes last, as the panel may not survive being closed.
    LoginController::sharedInstance()->close(this);
}

void CheckResLayer::updateResource(const std::string& url,
                                   const UpdateList::Entry& target,
                                   Packing packing,
                                   Step then) {
    // Set before the download starts, since onSuccess calls whatever stands here.
    next = then;
    LblInfo->text.clear();
    BarFile->percentage = 0;

    const std::string folder = pathOf(packing == Packing::zip ? uncheckedPack : "");
    std::error_code reportedByTheDownload;
    std::filesystem::create_directories(folder, reportedByTheDownload);
    downloader->setStoragePath(folder);
    downloader->setPackage(url, target.name, target.digest);
    // The first flag asks for unpacking, the second says that the archive is one zipped file. A
    // pack gives true and false, the library true and true.
    downloader->update(packing != Packing::none, packing == Packing::zippedFile);
}

void CheckResLayer::fail(const char* textKey) {
    removeUnchecked();
    LblInfo->text = LocalLanguage::getLocalString(textKey);
}

void CheckResLayer::onError(ErrorCode code) {
    if (downloader->isDownloading()) return; // it has one more try
    fail(code == cannotCreateFile ? "txt_createfile_error"
         : code == cannotUnpack   ? "txt_uncompress_error"
                                  : "txt_network_error");
}

// With total 5, done 2 and the current file at 50 percent, overall is (200 + 50) / 5 = 50.
void CheckResLayer::onProgress(std::int32_t percent, std::int32_t, std::int32_t, double) {
    // The upper bar only shows that something moves.
    const int overall = total > 0 ? (done * 100 + percent) / total : 0;
    // Grows by 3 with each call, up to 99 and then 102, and starts again at 0; hence the cap of
    // 100 in the text.
    BarFile->percentage = overall >= 100 ? 100 : BarFile->percentage <= 99 ? BarFile->percentage + 3 : 0;
    LblInfo->text = formatText("%d%%", std::min<int>(BarFile->percentage, 100));
    if (total == 0) return;

    BarTotal->percentage = overall;
    LblCount->text = formatText("%d/%d", done + (percent > 99 ? 1 : 0), total);
}

void CheckResLayer::onUnzip() {
    LblInfo->text = LocalLanguage::getLocalString("update_unpacking");
    BarFile->percentage = 100;
}
