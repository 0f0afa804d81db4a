// What better equipment does for a hero's looks: he stands three times, each time finer.
#include "Community/CmtLayer/CmtHero.h"
#include "Controlls/LayoutPanel.h"
#include "UserData.h"
#include "engine/actions.h"
#include "engine/sprite.h"

namespace {

class CCBHelp : public LayoutPanel<CCBHelp, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBHeroResource/Help.ccbi";

private:
    CCB_NUMBERED(Sprite, Plat, 0, 2)
    CCB_NUMBERED(Sprite, Ring, 1, 2)

    void loadLayer() override {
        touch(-31, -32);
        // Each ring swells to 0.7 of its size and shrinks to 0.5 again, one second each way, for
        // as long as it lives.
        for (Sprite* ring : Ring)
            ring->runAction(Act::forever(Act::sequence({Act::scaleTo(1, 0.7f), Act::scaleTo(1, 0.5f)})));

        const int roleId = UserData::sharedInstance()->hero->roleId;
        // The platform's number is also the look, so Plat[0] carries look 0 and Plat[2] look 2;
        // each figure stands at the middle of its platform.
        for (int look = 0; look < Plat.size(); ++look)
            Plat[look]->addChild(
                CmtHero::create(roleId, "", Plat[look]->getContentSize().centre(), false, 0, look));
    }
};

} // namespace

CCB_PANEL(CCBHelp)
