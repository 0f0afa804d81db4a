// From the title screen to a new hero.

#include "Controlls/QzTopLayer.h"
#include "LoginLayer/CCBBulletinLayer.h"
#include "LoginLayer/CCBLoginLayer.h"
#include "LoginLayer/CCBLoginSelect.h"
#include "LoginLayer/CCBSelectRoleLayer.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/LoginSettings.h"
#include "Utility/FormatText.h"
#include "Utility/LocalLanguage.h"
#include "engine/device.h"
#include "platform/GuestAccountPicture.h"
#include "platform/PlatformHooks.h"
#include "platform/ThirdPlatform.h"
#include "tools/gallery/SampleStage.h"

namespace {

// The samples here choose their own names by the device's language, as these are not taken from
// the language tables.
bool isChinese() { return Device::language() == Device::Language::chinese; }

// Fills the shared controller with 45 zones worked out from their ids, so the list looks the same
// on each run.
void listZones() {
    std::vector<ZoneEntry> zones;
    for (int id = 1; id <= 45; ++id) {
        // For ids 1 to 5 the state comes out as 1, 2, 0, 1, 0 and then repeats, so the three
        // values 0 to 2 are all on show.
        ZoneEntry zone{.id = id,
                       .name = formatText(isChinese() ? "%d区 五钟山" : "Five Bells %d", id),
                       .state = id % 5 % 3};
        // Gives the player a role in zones 2, 8, 14 and so on up to 44. Zone 32 gets type 32 / 6 %
        // 3 + 1 = 3 and level 42; the rest keep the defaults of ZoneEntry.
        if (id % 6 == 2) zone.roleUid = id, zone.roleType = id / 6 % 3 + 1, zone.roleLevel = id + 10;
        zones.push_back(zone);
    }
    LoginController::sharedInstance()->setSverList(zones);
    // Zone 32 is among those with a role, so the last visited zone has a hero to show. If the rule
    // above changes, this id should be checked against it.
    LoginController::sharedInstance()->setLastedSver(32);
}

// The login scene, with that panel uppermost.
void showStep(SampleStage& stage, LOGINLAYERTYPE type) {
    // The flag is static and outlives any one layer, so it is cleared before the layer is created.
    CCBLoginLayer::ms_bFirstEnter = false;
    listZones();
    stage.show(LoginController::sharedInstance()->creatLayer());
    // For login nothing is pushed: the layer from creatLayer is left as it is. The other steps are
    // laid over it.
    if (type != LOGINLAYERTYPE::login) LoginController::sharedInstance()->pushLayer(type);
}

} // namespace

SAMPLE(CCBLoginLayer) { showStep(stage, LOGINLAYERTYPE::login); }
SAMPLE(CCBStartLayer) { showStep(stage, LOGINLAYERTYPE::start); }
SAMPLE(CCBSelectServerLayer) { showStep(stage, LOGINLAYERTYPE::zoneList); }

SAMPLE(CCBLoginSelect) {
    CCBLoginLayer::ms_bFirstEnter = false;
    // Uses the login layer by itself, without the controller or the zone list, since it needs no
    // more than a host for the dialog.
    stage.show(CCBLoginLayer::create())->openDialog(CCBLoginSelect::create());
}

SAMPLE(CCBSelectRoleLayer) {
    // Stored before the layer is created, so that it can be read while the layer is built.
    LoginSettings::setLastZoneName(isChinese() ? "五钟山" : "Five Bells");
    stage.show(CCBSelectRoleLayer::create())->setUser(1, 42, isChinese() ? "慕容雪" : "MuXue");
}

SAMPLE(CCBPlayWithTry) { QzTopLayer::getInstance()->showPopupLayer("CCBPlayWithTry", {}, true); }

SAMPLE(GuestAccountPicture) {
    // The hook is set before the picture is created, so texts asked for through it can already be
    // found. It captures nothing and therefore stays valid after this sample returns.
    platformHooks().localText = [](const std::string& key, const std::string& argument) {
        return LocalLanguage::formatLocalString(key, argument);
    };
    LoginSettings::rememberAccount("k7mq2xta5", "402913");
    stage.show(createGuestAccountPicture(LocalLanguage::getLocalString("game_title")));
}

SAMPLE(CCBBulletinLayer) {
    // Has to come before onShowBulletin: the static_cast below is unchecked and relies on the
    // filled hooks to have made a CCBBulletinLayer.
    CCBBulletinLayer::fillPlatformHooks();
    Node* const bulletin = ThirdPlatform::getInstance()->onShowBulletin(stage.menuNode, "", false);
    // The two %s are filled in order, heading first. The texts land inside quoted attributes, so
    // neither may contain a double quote.
    static_cast<CCBBulletinLayer*>(bulletin)->onFileDataRecieved(formatText(
        R"(<notice>
             <PHASE fontSize="26" colorR="242" colorG="190" colorB="106"><LINE text="%s"/></PHASE>
             <PHASE fontSize="20" colorR="255" colorG="255" colorB="255">
               <LINE text="%s"/>
             </PHASE>
           </notice>)",
        said("Welcome, traveller"),
        LocalLanguage::getLocalString("foreshow_union_text")));
}
