// A stage with a menu node on which every feature's panel is a stand-in: for tests of the ways between them.
#pragma once

#include "Community/MenuRoutes.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/OverlayHooks.h"
#include "Controlls/PanelHooks.h"
#include "Utility/LocalLanguage.h"
#include "tests/support/Player.h"
#include "tools/gallery/SampleStage.h"

// Remembers how it was opened.
struct StandInPanel : TouchLayer, RoutedPanel {
    StandInPanel() { setContentSize({400, 300}); }
    static StandInPanel* create() { return new StandInPanel; }

    void onRouted(kUIMenuTag tag, int step) override {
        routedAs = tag;
        stepClosed = step;
    }
    void showPage(Page shown) override { page = shown; }
    void onSelectTab(int selected) override { tab = selected; }
    void selectMissionByMissionID(int selected) override { mission = selected; }

    kUIMenuTag routedAs = MenuTag::none;
    int stepClosed = -1;
    std::optional<Page> page;
    std::optional<int> tab, mission;
};

struct RoutedTown {
    RoutedTown() {
        fillOverlayHooks();
        panelHooks().lockedFunction = [this](int tag) {
            return locked.contains(tag) ? std::optional(locked[tag]) : std::nullopt;
        };

        auto& known = const_cast<std::map<std::string, PanelKind>&>(panels());
        for (const MenuRoute& route : menuRoutes()) {
            if (*route.panelClass && route.tag != MenuTag::functions && route.tag != MenuTag::feedback)
                known[route.panelClass] = panelKindOf<StandInPanel>();
        }
    }

    StandInPanel* open(kUIMenuTag tag, ShowSubLayerType type = ShowSubLayerType::push) {
        router.showSubLayerByTag(tag, type);
        stage.step(0);
        return shown();
    }

    StandInPanel* shown() const { return stage.menuNode->getChildByTag<StandInPanel>(shownTag()); }

    int shownTag() const {
        const std::vector<Node*> all = stage.menuNode->getChildren();
        EXPECT_LE(all.size(), 1u);
        return all.empty() ? 0 : all.front()->tag;
    }

    std::vector<int> wayBack() const {
        std::vector<int> tags;
        for (const Node* const panel : router.getMenuNav()) tags.push_back(panel->tag);
        return tags;
    }

    static const std::string& text(const char* key) { return LocalLanguage::getLocalString(key); }

    SampleStage stage;
    Player player;
    SubLayerManager& router = *SubLayerManager::getInstance();
    std::map<int, std::uint32_t> locked; // functions by menu tag
};
