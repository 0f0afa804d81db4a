// Brings the resources up to date from Global::_package_url, and the game's library from Global::_so_url,
// whose signature lies beside it as ".sig". After a failure it stays, and says why. Nothing in the game opens
// it.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "LoginLayer/UpdateList.h"
#include "ResourcesManager/NetResourceManager.h"
#include "engine/progress.h"

class CheckResLayer : public LayoutPanel<CheckResLayer>, public ResourceDelegate {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CheckResLayer.ccbi";

    Callback<> onFinished; // when all has arrived and passed its check

private:
    using Step = void (CheckResLayer::*)();
    enum class Packing { none, zip, zippedFile };

    CCB_AT(Sprite, backdrop, "248")
    CCB_NODES(Node, GiftPlace)
    CCB_NODES(Progress, BarFile, BarTotal)
    CCB_NODES(Label, LblInfo, LblCount)

    void loadLayer() override;
    void onEnter() override;
    void onExit() override;

    // The steps, in their order.
    void getUpdateResList();
    void updateNextRes();
    void installPack();
    void fetchSignature();
    void installLibrary();
    void updateFinish();

    void updateResource(const std::string& url, const UpdateList::Entry& target, Packing packing, Step then);
    void fail(const char* textKey);

    void onSuccess() override { (this->*next)(); }
    void onError(ErrorCode code) override;
    void onProgress(std::int32_t percent, std::int32_t, std::int32_t, double) override;
    void onUnzip() override;

    std::optional<NetResourceManager> downloader; // while it is on stage, so that no worker outlives the game
    Step next = nullptr;
    std::string serverList;
    std::vector<UpdateList::Entry> queue; // worked from its end
    int total = 0, done = 0;
};
