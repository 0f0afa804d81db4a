#include "Community/Control/CCBIntroduction.h"

#include "Controlls/CCBUtils.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(CCBIntroduction);

static constexpr int ahead = 9; // of the popup's priority: its button and its text

static const std::string& textNumbered(int number) {
    return LocalLanguage::getLocalString(formatText("CCBIntroduction_tip_%d", number));
}

// So that it can be closed even if nobody gives it a content.
void CCBIntroduction::loadLayer() { touch(Priority::routedPanel, Priority::routedPanel - ahead); }

void CCBIntroduction::setContent(kIntroductionType kind, int priority) {
    touch(priority, priority - ahead);
    LblTitle->text = textNumbered(int(kind));

    Label* const rules = Label::create(textNumbered(int(kind) + 100), Fonts::regular, 20);
    rules->align = Align::left;
    rules->box = {textPlace->getContentSize().width, 0};

    if (!textView) textView = CCBUtils::createListView(priority - ahead, textPlace);
    if (textView) textView->resetarr({rules});
}
