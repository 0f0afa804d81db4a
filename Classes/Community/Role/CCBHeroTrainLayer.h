// Training: the player chooses a kind and pays its pills, sees what it would change, and keeps that or not.
#pragma once

#include "Community/Control/PendingRequest.h"
#include "Community/Role/RoleView.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzGroup.h"
#include "Network/Commands.h"
#include "UserData.h"
#include "engine/control_button.h"
#include "engine/label.h"

class CCBHeroTrainLayer : public LayoutPanel<CCBHeroTrainLayer, RoleView> {
public:
    static constexpr auto layoutFile = "CCBHeroResource/HeroTrainLayer.ccbi";
    static constexpr int lesson = 39;
    enum LessonStep { openTab = 1, trainOnce, saveResult, closeWindow };

    Node* getTrainButton() const { return BtnTrain; }
    Node* getSaveButton() const; // null unless there is a result, or one is on its way

private:
    CCB_NODES(Label, LblOutAttackBase, LblInAttackBase, LblOutDefenceBase, LblInDefenceBase)
    CCB_NODES(Label, LblOutAttackBase1, LblInAttackBase1, LblOutDefenceBase1, LblInDefenceBase1) // afterwards
    CCB_NODES(Label, LblOutAttack, LblInAttack, LblOutDefence, LblInDefence) // the changes
    CCB_NODES(Label, lblTrainDan, lblTrainTimes)                             // pills, potential
    CCB_NODES(Label, NoPotential)                                            // in the button's place
    CCB_NODES(ControlButton, BtnTrain, BtnSave)
    CCB_NUMBERED(QzSelectButton, Kind, 1, 4)
    CCB_NODES(Node, choosingPart, resultPart)
    CCB_SELECTORS(onTrain, onSave, onCancle)
    CCB_OBSERVE("REFRESH_ALLITEM_COUNT_NOTE", refreshHeroData)
    CCB_OBSERVE("EQUIPCHANGE_NOTE", refreshHeroData)
    CCB_OBSERVE("HEROTRAIN_CONFIRM_NOTE", refreshHeroData)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)

    void loadLayer() override;
    void show(RoleData& shown) override;
    u32 chosenKind() const { return kinds->getSelectIndex() + 1; }

    void onTrain();
    void offerPills();
    void train();
    void onRefused(const Refusal* refusal);
    void onSave();
    void onCancle();

    const Ref<QzGroup> kinds = QzGroup::create();
    PendingRequest training{Cmd::train, "HEROTRAIN_ADD_NOTE"};
    std::optional<Training>& result = UserData::sharedInstance()->trained; // which waits to be kept
};
