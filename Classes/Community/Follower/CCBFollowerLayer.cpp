/*
 * Switches the pages of the followers' window and guides its lesson. A choice in nodeTabs reaches
 * selectTab, which drops the old page and creates the new one by class name, so what a page holds
 * is lost with it. Each page carries its tab number as tag, by which showFollower and the lesson
 * find the first one. The lesson is taken up again whenever the window enters the stage or a page
 * is built.
 */
#include "Community/Follower/CCBFollowerLayer.h"

#include "Community/Follower/CCBFollowerAttribute.h"
#include "Controlls/QzTopLayer.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(CCBFollowerLayer)
CCB_PANEL(CCBFollowerAttribute)

static constexpr const char* followerTabClasses[] = {"CCBFollowerAttribute",
                                                     "CCBFollowerSkill",
                                                     "CCBFollowerQuality",
                                                     "CCBFollowerCombine",
                                                     "CCBFollowerMap",
                                                     "CCBFollowerSynthesis"};

void CCBFollowerLayer::loadLayer() {
    for (int tab = attributeTab; tab <= synthesisTab; ++tab)
        nodeTabs->addTab(tab, formatText("follower_tab%d", tab));
    touch(FollowerPriority::window, FollowerPriority::buttons);
    // Set before the first selection, which would otherwise build no page.
    nodeTabs->onSelect = {this, &Self::selectTab};
    nodeTabs->select(attributeTab);
}

void CCBFollowerLayer::onEnter() {
    // The base goes first, since resumeLesson does nothing until the window is on stage.
    LayoutPanel::onEnter();
    resumeLesson();
}

void CCBFollowerLayer::selectTab(int tab) {
    // Also ends the nested call when the selection is put back below: shownTab is chosen again and
    // nothing is rebuilt.
    if (tab == shownTab) return;
    // Without followers the other tabs stay shut, and the player is offered the draws instead.
    if (tab != attributeTab && UserDataEx::shareInstance()->followers.empty()) {
        nodeTabs->select(shownTab);
        QzTopLayer::getInstance()->showOKCancelMsgBox(LocalLanguage::getLocalString("str_goto_draw_card"),
                                                      Align::centre,
                                                      {},
                                                      {},
                                                      {},
                                                      {this, [](Self*) { openFollowerDraws(); }});
        return;
    }

    shownTab = tab;
    Content->removeAllChildren();
    // Tabs start at 1 and the array at 0: combineTab is 4 and takes entry 3.
    if (Node* const page = CCBDefine::createCCBNode(followerTabClasses[tab - 1])) {
        setButtonPriorities(page, FollowerPriority::buttons);
        Content->addChild(page, 0, tab);
    }
    resumeLesson();
}

void CCBFollowerLayer::showFollower(u32 followerId) {
    // If the first tab is already open its page stays; otherwise selecting builds it, so the
    // lookup below comes second.
    nodeTabs->select(attributeTab);
    if (auto* const page = Content->getChildByTag<CCBFollowerAttribute>(attributeTab))
        page->select(followerId);
}

void CCBFollowerLayer::onClose() {
    TutorialManager::getInstance()->trySkipStepAndFinish(lessonStep);
    removeFromParent();
}

// The lesson

Node* CCBFollowerLayer::getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) {
    if (step != lessonStep) return nullptr;
    if (subStep == leave) return btnClose;

    auto* const page = Content->getChildByTag<CCBFollowerAttribute>(attributeTab);
    Node* const fight = page ? page->selectDefaultFollowerCard() : nullptr;
    // The page is there but has no button to point at, so the lesson's status is set to confirm
    // instead of waiting for a tap.
    if (page && !fight) TutorialManager::getInstance()->setNextTutorialStatus(Tutorial_status::confirm);
    return fight;
}

// The hand leaves with the tab or the window that it pointed into, and comes back with it.
void CCBFollowerLayer::resumeLesson() {
    const TutorialManager& tutorial = *TutorialManager::getInstance();
    if (!isOnStage() || !tutorial.isCurTutorial(lessonStep, TutorialManager::anySubStep, true)) return;
    // The old hand is taken away before the lesson is shown again for the current page.
    QzTutorialLayer::getInstance()->removeControlTip();
    onShowTutorial(lessonStep, tutorial.getCurSubStep());
}
