// What the stories of the smithy, the flying sword and the followers share. At the end of each, game and
// server agree, and again after a restart of the game.
#pragma once

#include "Community/Control/ItemView.h"
#include "Network/Messages/All.h"
#include "Network/NetworkManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/TutorialManager.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

class GearStory : public LaunchedGame {
protected:
    using Role = Server::Role;
    using Names = std::vector<std::string>;

    void TearDown() override {
        if (HasFatalFailure()) return;
        settle();
        expectAgreement(server);
        logInAgain();
        settle();
        expectAgreement(server);
    }

    // A veteran, to whom everything is open; without a sword, followers, or anything in his bag.
    void enterWith(const List<item_unit_t>& goods, const Prepare& prepare = {}) {
        enterTown([&](Role& role) {
            Server::makeVeteran(role);
            role.stacks.clear();
            role.spare_equipment.clear();
            role.followers.clear();
            role.atlas_collected = {};
            role.sword_state = role.sword_level = 0;
            role.sword_value = role.sword_strengthen = 0;
            role.silver = role.gold = 0;
            for (package_equipment_t& piece : role.equipment) piece = {piece.key, piece.item_id, 1};
            role.give(goods);
            if (prepare) prepare(role);
        });
    }

    void open(kUIMenuTag tag) {
        ASSERT_TRUE(game.showLayerWithMenuType(tag, ShowSubLayerType::fresh));
        settle();
    }

    void pause(double seconds) {
        settle();
        player.step(seconds);
        settle();
    }

    // One after the other, each when the one before is answered and its flame has gone out.
    void tap(std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) {
            player.tap(button);
            pause(0.7);
        }
    }

    // What he asks here reaches the server, and the line is cut before its answer.
    void loseReply(u16 command, const std::function<void()>& ask) {
        server.script(command, {.cutAfter = 4});
        ask();
        const auto isConnected = [] { return NetworkManager::shareNetworkManager()->isOnlineConnected(); };
        ASSERT_TRUE(player.waitUntil([&] { return !isConnected(); }));
        comeBack();
        pause(0.7);
    }

    template <class T> static std::vector<T*> shown() {
        std::vector<T*> found;
        for (Node* node : Player::nodes())
            if (auto* one = dynamic_cast<T*>(node); one && one->isShown()) found.push_back(one);
        return found;
    }

    static bool isShown(const std::string& kind) {
        return std::ranges::count(shown<Node>(), kind, Player::kindOf) > 0;
    }

    // The last slot that shows it, or one before that.
    void tapItem(u32 itemId, std::size_t before = 0) {
        std::vector<ItemView*> views = shown<ItemView>();
        std::erase_if(views, [=](ItemView* view) { return view->getItemId() != itemId; });
        ASSERT_GT(views.size(), before) << "item " << itemId;
        player.tap(views.rbegin()[std::ptrdiff_t(before)]);
        settle();
    }

    static Node* handsTarget() {
        const std::vector<ControlTipsEx*> hands = shown<ControlTipsEx>();
        return hands.empty() ? nullptr : hands.back()->getTarget();
    }

    // Taps away what only wants to be seen, and taps where the hand points until it has done so with `last`,
    // or has gone for good. Answers the names, or else the texts, of what it has pointed at.
    Names followTheHand(const std::string& last = {}) {
        Names tapped;
        for (int turn = 0, idle = 0; turn < 80 && idle < 12; ++turn) {
            pause(0.5);
            Node* const target = handsTarget();
            if (isShown("LaunchTutorial") || isShown("AssistantControl") || isShown("CardReveal")) {
                player.tap(Point{480, 320});
            } else if (target) {
                idle = 0;
                tapped.push_back(target->name.empty() ? target->shownText() : target->name);
                player.tap(target);
                if (!last.empty() && tapped.back() == last) break;
            } else {
                ++idle;
            }
        }
        settle();
        return tapped;
    }

    Role kept() { return server.role(user.userId); }
};
