// Gives the hero a new name, or his guild. A card from the bag leads here, and pays for it.
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Controlls/CRUtils.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/edit_box.h"

using LocalLanguage::getLocalString;

namespace {

// The menu tag that opened the panel decides what is renamed: onRouted keeps it in ofGuild, and
// onSure reads that to choose the request. Sending does not close the panel; only
// CHANGE_NAME_SUCCESS does, so after a refusal the typed name is still there to be corrected.
class CCBChangeName : public LayoutPanel<CCBChangeName, GrayLayer>, public RoutedPanel {
public:
    static constexpr auto layoutFile = "CCBCommunityResource/ChangeNanme.ccbi";

private:
    CCB_NODES(Label, lblName, lblnowName) // the title; the name until now
    CCB_NODES(Label, lblNowCaption, lblNextCaption)
    CCB_NODES(EditBox, btnEdit)
    CCB_NODES(ControlButton, BtnDice)
    CCB_SELECTORS(onDice, onSure)
    CCB_OBSERVE_ON_STAGE("CHANGE_NAME_SUCCESS", removeFromParent)

    void loadLayer() override {
        touch(-50, -90);
        lblnowName->text = UserData::sharedInstance()->nickname;
    }

    // The layout speaks of the hero.
    void onRouted(kUIMenuTag tag, int) override {
        ofGuild = tag == MenuTag::renameGuild;
        if (!ofGuild) return;
        // An empty guild name means that the player is in no guild, and a phrase that says so
        // takes its place.
        const std::string& guild = UserData::sharedInstance()->guildName;
        lblnowName->text = guild.empty() ? getLocalString("not_in_gang") : guild;
        lblName->text = getLocalString("gang_for_chang_name");
        lblNowCaption->text = getLocalString("gang_for_change_cur_name");
        lblNextCaption->text = getLocalString("gang_for_change_next_name");
        // The dice fills in a random name from CRUtils, so with it hidden a guild's name can only
        // be typed.
        BtnDice->visible = false;
    }

    void onDice() { btnEdit->text = CRUtils::randomName(); }

    void onSure() {
        constexpr std::size_t longest = 6;
        // The trimmed copy is what is measured, checked and sent, so blanks at either end neither
        // count nor reach the server.
        const std::string wanted = CommonUtility::trim(btnEdit->text);
        // The accepted range is 1 to 6 as getUTF8Length counts. A name of blanks alone is empty
        // after trimming and gets the same tip as one that is too long.
        if (wanted.empty() || CommonUtility::getUTF8Length(wanted) > longest) showLocalTip("role_name_1_6");
        else if (DirtyWordManager::isDirtyWord(wanted) || hasIllegalSign(wanted))
            showLocalTip("name_include_word");
        else if (ofGuild) OnlineManager::sharedManager()->userAskForChangeName(wanted);
        else OnlineManager::sharedManager()->userAskForChangeUserName(wanted);
    }

    bool ofGuild = false;
};

} // namespace

CCB_PANEL(CCBChangeName)
