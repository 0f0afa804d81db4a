// A stranger's fingers: they tap whatever answers, and prefer what they have tapped least. Nothing may crash,
// open a system box or miss a picture, and in the end game and server know the same player. For a longer run:
//
//     STRANGER_SEED=7 STRANGER_TAPS=3000 build/check/bin/stories_tests --gtest_filter='Stranger.*Veteran*'

#include "BattleScene/BattleLayerBase.h"
#include "BattleScene/BattleMapUnits.h"
#include "Community/CommunityLayer.h"
#include "Controlls/QzBaseTouchSprite.h"
#include "engine/control.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/log.h"
#include "engine/random.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

namespace {

int setting(const char* name, int usual) {
    const char* const value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

struct Stranger : LaunchedGame {
    // Buttons of one name in one kind of panel count as one: so a list of a hundred rows holds nobody up.
    static std::string identityOf(const Node* button) {
        std::string identity = button->name.empty() ? Driver::kindOf(button) : button->name;
        for (const Node* above = button->getParent(); above; above = above->getParent())
            if (const std::string kind = Driver::kindOf(above); kind != "Node" && kind != "NinePatch")
                identity += " in " + kind;
        return identity;
    }

    // The settings would end the session.
    static bool isButton(const Node* node) {
        const bool takesTaps =
            dynamic_cast<const Control*>(node) || dynamic_cast<const QzBaseTouchSprite*>(node);
        return takesTaps && node->isShown() && node->acceptsInput() && node->name != "BtnSettings" &&
               Rect::of(Director::designSize()).contains(node->getWorldBox().centre());
    }

    // One that something covers is tried too, and so has had its turn.
    void tapSomething() {
        const Node* choice = nullptr;
        float fewest = 0;
        for (const Node* node : player.nodes()) {
            if (!isButton(node)) continue;
            const float turns = float(taps[identityOf(node)]) + dice.between(0, 1.5f);
            if (!choice || turns < fewest) choice = node, fewest = turns;
        }
        if (!choice || dice.below(12) == 0) {
            player.drag(somewhere(), dice.below(2) ? somewhere() : Point{480, 320});
            return;
        }
        logLine("The stranger taps %s", identityOf(choice).c_str());
        ++taps[identityOf(choice)];
        player.tap(choice->getWorldBox().centre());
    }

    Point somewhere() { return {dice.between(100, 860), dice.between(100, 540)}; }

    void roam() {
        for (int turn = setting("STRANGER_TAPS", 120); turn > 0 && !HasFailure(); --turn) {
            LogCapture log;
            tapSomething();
            if (!Director::isPaused()) settle(); // a paused game reads no replies
            player.step(0.25);
            if (auto* const battle = game.getBattleLayer<BattleLayerBase>();
                battle && battle->getHero() && dice.below(8) == 0)
                battle->getWorld()->onWinNotice();

            std::string tapped;
            for (const std::string& line : log.take()) {
                if (line.starts_with("The stranger")) std::puts((tapped = line).c_str());
                for (const char* sign : {"is missing", "Assert failed", "exception", "which its panel lacks"})
                    EXPECT_EQ(line.find(sign), line.npos) << line << "\n" << tapped;
            }
            EXPECT_TRUE(Device::messageBoxes().empty()) << Device::messageBoxes().back().text << "\n"
                                                        << tapped;
        }
        Director::resume();
        settle();
        if (game.getCommunityLayer()) expectAgreement(server); // a fight tells the server only at its end
    }

    Dice dice{u32(setting("STRANGER_SEED", 1))};
    std::map<std::string, int> taps;
};

TEST_F(Stranger, HarmsNothingAsAVeteran) {
    server.edit(Server::addResidents);
    enterTown(Server::makeVeteran);
    roam();
}

} // namespace
