// A look ahead at the martial arts: the hero among the six best books, and how far he has to go.
#include "Community/Control/ItemView.h"
#include "Community/Control/SkillHero.h"
#include "Community/UniqueKungFu/BookAttributes.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

namespace {

class CCBUniqueKungFuForeshow : public LayoutPanel<CCBUniqueKungFuForeshow, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBUniqueKungFu/CCBUniqueKungFuForeshow.ccbi";

private:
    CCB_NUMBERED(ItemView, SprItem, 0, 5)
    CCB_NODES(Node, NodeHero, SprLight)
    CCB_NODES(ColorLabelTTF, LblTip)
    CCB_SELECTOR_AS("onOK", removeFromParent)

    void loadLayer() override {
        constexpr u32 books[] = {70025, 70026, 70029, 70027, 70028, 70030};
        const HeroData& hero = *UserData::sharedInstance()->hero;

        touch(-22, -23);
        // The loop runs over the views, so books needs an entry for each of them: views 0 to 5
        // match the six ids by position.
        for (int index = 0; index < SprItem.size(); ++index) {
            SprItem[index]->setItem(books[index]);
            addBookName(SprItem[index], books[index], 130);
        }
        // The figure is animated only if one came back for the hero's role; otherwise the node
        // stays without it.
        if (SkillHero* figure = NodeHero->addChild(SkillHero::create(hero.roleId))) figure->playstand();
        SprLight->runAction(Act::forever(Act::rotateBy(40, 360)));

        // The lookup writes the opening level here through the pointer. Starting from 0 means
        // that, if nothing is written, no level counts as missing.
        int opensAt = 0;
        const TutorialConfig_t* const step =
            GameData::pTutorialConfig->getTutorialConfByFuncID(Function::uniqueKungFu, &opensAt);
        const TaskConfig_t* const task = step ? GameData::getTaskConf(step->task_id) : nullptr;
        // The cast keeps the subtraction signed, so a hero past the level gives a negative number
        // and not a huge one. If it opens at 40, level 33 gives 7 and the first tip; level 45
        // gives -5 and the tip naming the task. With neither, the label is left as it was.
        const int missing = opensAt - int(hero.getLV());
        if (missing > 0)
            LblTip->setText(LocalLanguage::formatLocalString("txt_kungfu_forshow_tip1", missing));
        else if (task)
            LblTip->setText(LocalLanguage::formatLocalString("txt_kungfu_forshow_tip2", task->name));
    }
};

} // namespace

CCB_PANEL(CCBUniqueKungFuForeshow)
