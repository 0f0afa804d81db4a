// The town's notices and its small pop-ups.

#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/Control/CCBIntroduction.h"
#include "Community/Control/CommonNoticeNode.h"
#include "Community/Control/NoticeNode.h"
#include "Community/Control/NoticeTexts.h"
#include "Community/Helper/CCBFeedback.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/QzTopLayer.h"
#include "UserData.h"
#include "Utility/FormatText.h"
#include "Utility/LocalLanguage.h"
#include "tools/gallery/SampleStage.h"

// The sole sample here that fills its pop-up straight after showing it, with no answer or note to
// prepare.
SAMPLE(CCBIntroduction) { stage.show(CCBIntroduction::create())->setContent(kIntroductionType::escort, -26); }

SAMPLE(CCBGetGuideLayer) {
    // The static call brings up the pop-up itself, so the stage is not used. The second sample
    // differs in the type and the message.
    CCBGetGuideLayer::showGetGuideLayer(GuideType::gold,
                                        LocalLanguage::getLocalString("temple_too_little_gold"));
}

SAMPLE(CCBGetGuideLayerRecommending) {
    CCBGetGuideLayer::showGetGuideLayer(GuideType::prestige,
                                        LocalLanguage::getLocalString("prestige_not_enough"));
}

SAMPLE(CCBFeedback) {
    // Two messages in different states: the first has a second time and a reply, the second has 0
    // for that time and no text, so it is still waiting for an answer.
    const cli_user_get_feedback_out reply{"800123456",
                                          "bells_support",
                                          {{0,
                                            1'790'000'000,
                                            1'790'040'000,
                                            "My sword flew off without me.",
                                            LocalLanguage::getLocalString("CCBFeedback_tip_1")},
                                           {0, 1'790'500'000, 0, "More hats, please."}}};
    // Must precede the panel's creation, so that its request finds the reply.
    stage.answer(Cmd::getFeedback, reply);
    stage.show(CCBFeedback::create());
}

SAMPLE(Notices) {
    stage.show(NoticeNode::create());
    // The notice carries its numbers as raw bytes, not as readable text.
    const u32 content[] = {12, 40701};
    // The length is given outright, 8 bytes for two u32, because the bytes contain zeros at which
    // a C string would end. The view does not copy, so content has to stay alive during the call.
    NoticeNode::pushNotice(
        {.nick = UserData::sharedInstance()->nickname,
         .kind = NoticeKind::strengthened,
         .text = std::string_view(reinterpret_cast<const char*>(content), sizeof content)});

    // The node has to exist before the note is posted, or nobody would receive the three counts.
    stage.show(CommonNoticeNode::create())->position = {480, 160};
    post("UPDATE_OTHER_MSG_NOTE",
         std::map<int, int>{{SysMsg::escortRobbed, 2}, {SysMsg::giftsWaiting, 1}, {SysMsg::friendReward, 1}});
    // Allows the notice pushed above time to run before the picture is taken.
    stage.settlingTime = 5.2;
}
