// The player writes to those who run the game, and reads what they have answered.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Session.h"
#include "engine/edit_box.h"

class QzListView;

class CCBFeedback : public LayoutPanel<CCBFeedback, GrayLayer>, public EditBoxDelegate {
public:
    static constexpr auto layoutFile = "Helper/Feedback.ccbi";

private:
    enum Kind : u32 { bug = 1, complaint, advice }; // as they are sent

    CCB_NODES(Sprite, OptBug, OptComplain, OptAdvice)
    CCB_NODES(Label, LblQQ, LblWeiXin) // how else to reach the operators
    CCB_NODES(Label, LblID, LblVersion, LblContent, LblContentTip)
    CCB_NODES(ControlButton, BtnClose, BtnSubmit, BtnEmptyQQ, BtnBug, BtnComplain, BtnAdvice, BtnContent)
    CCB_NODES(EditBox, qqBox)
    CCB_NODES(EditBox, contentBox) // hidden, as it has one line only: LblContent shows what is typed
    CCB_AT(Node, historyPlace, "1/5078")
    CCB_SELECTORS(onBug, onComplain, onAdvice, onContent, onEmptyQQ, onSubmit)
    CCB_OBSERVE("USER_GET_FEEDBACK_NOTE", getFeedbackSucc)
    CCB_OBSERVE("USER_ADD_FEEDBACK_NOTE", submitFeedbackSucc)
    CCB_RENEW(askForHistory())

    void loadLayer() override;
    void askForHistory();
    void getFeedbackSucc(const cli_user_get_feedback_out* reply);

    void onBug() { setOption(bug); }
    void onComplain() { setOption(complaint); }
    void onAdvice() { setOption(advice); }
    void onContent() { contentBox->open(); }
    void editBoxChanged(EditBox*, const std::string&) override { showMessage(); }
    void onEmptyQQ() { qqBox->text.clear(); }
    void onSubmit();
    void submitFeedbackSucc();

    void setOption(Kind chosen);
    void showMessage();
    void refreshContainer();

    Kind kind = bug;
    std::vector<feedback_info_t> history; // the oldest first
    QzListView* historyView = nullptr;
};
