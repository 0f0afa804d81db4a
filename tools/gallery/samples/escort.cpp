// The caravan road.

#include "BattleScene/ResultPopups.h"
#include "Community/bodyguard/BodyGuardData.h"
#include "Community/bodyguard/Interception.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "tools/gallery/SampleStage.h"

// Shows the caravan road and its panels, filled by prepared answers in place of a server. An
// answer is given to the stage before the panel that asks for it is opened, or the request would
// find nothing. The road also draws on the shared BodyGuardData, to which caravans are added once
// its layer is up. This helper builds a panel by name and casts it to a reference, so a panel of
// another type throws std::bad_cast instead of giving a null pointer.
template <class Popup = Node>
static Popup& openEscortPanel(SampleStage& stage, const char* name, const char* layout = "") {
    return dynamic_cast<Popup&>(*stage.show(CCBDefine::createCCBNode(name, layout)));
}

static void fillRoad(SampleStage& stage, u32 ownLosses) {
    // The data is shared between samples, so caravans left from an earlier one are cleared first.
    BodyGuardData::sharedInstance()->setHorse({});
    stage.answer(Cmd::getEscortRoad, {.escorts_done = 2, .intercepts_done = 1, .own_taken = ownLosses});
    openEscortPanel(stage, "CCBBodyGuardLayer");
    // Gives the layer a moment to take in its answer before the caravans arrive.
    stage.step(0.1);

    u32 n = 0;
    for (const char* name :
         {"Old Pine", "Shy Mei", "Iron Niu", "Jade Wan", "Red Zhao", "Snow Bai", "Lone Goose", "Swift Yan"}) {
        ++n;
        // Spreads qualities and times without a table: the quality 1 + n * 2 % 5 runs 3, 5, 2, 4,
        // 1 and then again 3, 5, 2, so it stays within 1 to 5. The time left grows from 66 to 528
        // seconds.
        BodyGuardData::sharedInstance()->addHorse(
            {.user_id = n, .nick = said(name), .quality = 1 + n * 2 % 5, .seconds_left = 66 * n});
    }
}

SAMPLE(CCBBodyGuardLayer) { fillRoad(stage, 0); }

SAMPLE(EscortUnderWay) {
    fillRoad(stage, 0x000101);
    const UserData& user = *UserData::sharedInstance();
    // Added after the eight others and under the user's own id, which is what marks it as his.
    BodyGuardData::sharedInstance()->addHorse(
        {.user_id = user.userId, .nick = user.nickname, .quality = 4, .seconds_left = 372});
}

SAMPLE(CCBBodyguardInfoLayer) {
    stage.answer(Cmd::chooseHorse, {.quality = 3, .refresh_count = 2});
    openEscortPanel(stage, "CCBBodyguardInfoLayer");
}

SAMPLE(CCBBodyguardPlayerLayer) {
    stage.answer(
        Cmd::getEscortOwner,
        {.level = 43, .nick = said("Snow Bai"), .fight_point = 48'210, .quality = 5, .taken = 0x010001});
    // Created by its class and not by name, since getUserInfo is needed; the answer has to be
    // ready before that call.
    stage.show(CCBBodyguardPlayerLayer::create())->getUserInfo(7, 0);
}

SAMPLE(CCBBodyguardReportLayer) {
    // Six reports of differing kinds, so that the wordings can be compared. Rows with fewer values
    // leave the remaining fields at their defaults.
    stage.answer(Cmd::getEscortReports,
                 {List<user_escort_file_info_t>{{3, 9, "$%s$", 7, 7},
                                                {2, 2, said("Iron Niu"), 0, 2},
                                                {3, 1, said("Old Pine"), 0, 1},
                                                {3, 5, said("Lady Frost"), 2, 1},
                                                {2, 4, said("Shy Mei"), 1},
                                                {1, 5, "", 0x010001}}});
    openEscortPanel(stage, "CCBBodyguardReportLayer");
}

SAMPLE(CCBBodyguardCompleteLayer) {
    // The popup's type is named here because setAward belongs to it and not to Node.
    openEscortPanel<RewardResultPopup>(stage, "CCBBodyguardCompleteLayer")
        .setAward(RewardResultPopup::Occasion::escortArrived, {{0, 19'400}, {69003, 3}, {10096, 2}});
}

SAMPLE(ArenaDuelWon) {
    // The same popup class as for an arrived caravan, but with a layout file of its own and
    // another occasion.
    openEscortPanel<RewardResultPopup>(
        stage, "CCBBodyguardCompleteLayer", "CCBSportsResource/CCBCompleteLayer.ccbi")
        .setAward(RewardResultPopup::Occasion::victory, {{6, 40}, {1, 720}});
}

SAMPLE(CCBInterceptWinLayer) {
    openEscortPanel<InterceptWinPopup>(stage, "CCBInterceptWinLayer").setLoot({10096, 1});
}

SAMPLE(CCBInterceptLoseLayer) {
    // The name is put into the sentence first, so the popup receives finished text.
    openEscortPanel<InterceptLosePopup>(stage, "CCBInterceptLoseLayer")
        .setDescription(LocalLanguage::formatLocalString("str_beat_you", said("Snow Bai")));
}
