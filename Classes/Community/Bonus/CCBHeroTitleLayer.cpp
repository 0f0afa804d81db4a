// The hall of titles: all that there are, what each asks and gives, and the one that the hero wears.

#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzSelectButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Activity.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/ParticleResource.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/FormatText.h"
#include "Utility/LocalLanguage.h"

#include <cmath>

using LocalLanguage::getLocalString;

namespace {

// ask() requests the titles owned and initRes() builds the sorted list from the answer. A tap on a
// title goes through SelectHeroTitle() to refresh(), which sets selected and redraws the details;
// the button then wears or takes off whatever selected points to. Titles are held as pointers into
// the game data and never copied, so those entries must stay in place while the panel is open.
class CCBHeroTitleLayer : public LayoutPanel<CCBHeroTitleLayer, GrayLayer>, public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "Bonus/HeroTitle.ccbi";

private:
    static constexpr int buttons = -30;
    static constexpr int lesson = 86, firstTitle = 901072; // which the lesson has him wear
    enum LessonStep { choose = 1, wear, close };

    CCB_NODES(ListBox, Titles)
    CCB_NODES(Node, TotalInfo, Glory, BtnClose)
    CCB_NODES(ControlButton, BtnGet)
    CCB_NODES(Sprite, HeroTitlename)
    CCB_NODES(Label, LblCondition, LblMotto, LblPeriod, LblGet)
    CCB_NUMBERED(Label, info_, 1, 3)
    CCB_SELECTOR_AS("onGetReward", onGetreward)
    CCB_RENEW(ask())

    void loadLayer() override { touch(Priority::routedPanel, buttons); }

    void ask() {
        const auto request = [] {
            return OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::titles);
        };
        // The tutorial waits for the list; without an answer, that of the login will do.
        ex.titleAsked =
            asking.send(request, {this, &CCBHeroTitleLayer::initRes}, {this, &CCBHeroTitleLayer::initRes});
        if (!ex.titleAsked) initRes();
    }

    void onExit() override {
        // Closing the panel early must clear the flag too, or the tutorial would go on waiting for
        // a list that nobody builds.
        ex.titleAsked = false;
        TutorialManager::getInstance()->trySkipStepAndFinish(lesson);
        GrayLayer::onExit();
    }

    // The list

    static int indexOf(const HeroTitleinfo_t& title) { return GameData::getHTindex(u32(title.id)); }
    bool isWorn(const HeroTitleinfo_t& title) const {
        return indexOf(title) == int(UserData::sharedInstance()->hero->titleIndex);
    }
    // The index counts from 1 and the bits from 0: index 1 is bit 0 of the first word, index 33
    // gives place 32 and so bit 0 of the second. One title may be looked up in both words, which
    // needs hasBit() to answer false for a place outside its word.
    bool isOwned(const HeroTitleinfo_t& title) const {
        const int place = indexOf(title) - 1;
        return hasBit(ex.titlesOwned[0], place) || hasBit(ex.titlesOwned[1], place - 32);
    }

    std::vector<const HeroTitleinfo_t*> sortedTitles() const {
        const TutorialManager& tutorial = *TutorialManager::getInstance();
        // The lesson's title leads as long as place 32, that of index 33, is not owned, the lesson
        // has not been done, or it is running now. The lesson points at the topmost button, so it
        // depends on this order.
        const bool firstLeads = !hasBit(ex.titlesOwned[1], 0) || !tutorial.hasExecStep(lesson) ||
                                tutorial.isCurTutorial(lesson, TutorialManager::anySubStep, false);

        std::vector<const HeroTitleinfo_t*> titles;
        for (const auto& [kind, ofKind] : GameData::getAllHTInfo())
            for (const HeroTitleinfo_t& title : ofKind) titles.push_back(&title);
        // Tuples compare from left to right and true comes first: the lesson's title, then the
        // worn one, then the owned ones. An owned title (false, false, true) thus stands before
        // one not owned (false, false, false), and the stable sort keeps equals in the order of
        // the game data.
        std::ranges::stable_sort(titles, std::greater{}, [&](const HeroTitleinfo_t* title) {
            return std::tuple(firstLeads && title->id == firstTitle, isWorn(*title), isOwned(*title));
        });
        return titles;
    }

    void initRes() {
        ex.titleAsked = false;
        // createButton() appends to entries while the list is filled, so the old ones, whose
        // buttons are being replaced, have to go first.
        entries.clear();
        Titles->fill(sortedTitles(), [this](const HeroTitleinfo_t* title) { return createButton(*title); });
        if (entries.empty()) return;
        // A renewed list keeps the title chosen before; the first time the topmost is chosen.
        refresh(selected ? *selected : *entries.front().title);
        // The hand left with the buttons of the list before.
        TutorialManager::getInstance()->addControlTipIfIs(
            entries.front().button, lesson, choose, false, false);
    }

    // Null for a title without a picture.
    Node* createButton(const HeroTitleinfo_t& title) {
        // Such a title never gets into entries either, so it can't become the first choice or the
        // tutorial's target.
        Sprite* const plaque = Sprite::create(formatText("Bonus/HeroTitle_%d.png", title.id));
        if (!plaque) return nullptr;
        QzSelectButton* const button =
            QzSpecialSelectButton::create("Bonus/title_tab.png", "Bonus/title_tab_sele.png", buttons, true);
        button->name = formatText("Title%d", title.id);
        button->onTouchEnd = {this, [&title](CCBHeroTitleLayer* self) { self->SelectHeroTitle(title); }};

        const Size size = button->getContentSize();
        place(button, plaque, size.centre())->grey = !isOwned(title);
        if (isOwned(title))
            ParticleResource::createFireEffect(button, {4, 4, size.width - 8, size.height - 8}, 0.5f);
        entries.push_back({&title, button});
        return button;
    }

    void SelectHeroTitle(const HeroTitleinfo_t& title) {
        TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, choose, true);
        refresh(title);
    }

    // The chosen title

    void refresh(const HeroTitleinfo_t& title) {
        constexpr int glorious[] = {932034, 931079, 931078, 931014, 922033};
        // The fourth digit from the right decides: 901072 / 1000 is 901, which ends in 1, so it
        // lasts; 932034 gives 932, ends in 2 and is weekly.
        const bool lasts = title.id / 1000 % 10 == 1;

        // Set before the loop, which compares with it, and before checkButtonState(), which reads
        // it.
        selected = &title;
        for (const Entry& entry : entries)
            entry.title == selected ? entry.button->selet() : entry.button->unselet();
        TotalInfo->visible = true;
        HeroTitlename->setPicture(formatText("Bonus/ht_%d.png", title.id));
        Glory->visible = std::ranges::count(glorious, title.id) > 0;
        LblCondition->text = title.des;
        LblMotto->text = title.titledes;
        LblPeriod->text = getLocalString(lasts ? "hero_title_lasting" : "hero_title_weekly");
        LblPeriod->color = lasts ? Colors::yellow : Colors::lightRed;
        showAttributes(title);
        checkButtonState();
    }

    static std::string bonusText(f32 value) {
        // Values between 0 and 1 are shares: 0.15 becomes +15%, while 5 becomes +5. Rounding
        // matters, since many such fractions have no exact binary form and a plain cast could lose
        // one per cent.
        if (value > 0 && value < 1) return formatText("+%d%%", int(std::lround(value * 100)));
        // A negative number brings its own sign, so only the others get a plus.
        return formatText(value < 0 ? "%d" : "+%d", int(value));
    }

    void showAttributes(const HeroTitleinfo_t& title) {
        constexpr Color byRank[] = {Colors::white, {0, 255, 0}, {255, 97, 0}, {254, 14, 0}};
        // All lines are emptied first, or a title with fewer attributes would keep some of the
        // last one's.
        for (Label* const line : info_) line->text.clear();
        int filled = 0;
        for (const auto& [value, name] : title.attributes()) {
            if (value == 0 || filled == info_.size()) continue;
            Label* const line = info_[++filled];
            line->text = name + ' ' + bonusText(value);
            // The fifth digit from the right picks the colour: 901072 has 0 and is white, 922033
            // has 2 and gets the third; anything above 3 takes the last.
            line->color = byRank[std::min(title.id / 10000 % 10, 3)];
        }
    }

    void checkButtonState() {
        const bool owned = isOwned(*selected);
        LblGet->text = getLocalString(owned && isWorn(*selected) ? "hero_title_take_off" : "hero_title_wear");
        BtnGet->selected = !owned; // grey, but it says why
    }

    // Wearing it

    void onGetreward() {
        // Nothing is selected until a list with at least one button has been built.
        if (!selected) return;
        TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, wear, true);
        if (!isOwned(*selected))
            return QzTopLayer::getInstance()->ShowTip(getLocalString("hero_title_not_owned"));

        // Index 0 means no title, so the same request takes off the one that is worn. The index
        // travels in one byte and must not exceed 255.
        const u8 index = isWorn(*selected) ? 0 : u8(indexOf(*selected));
        // The reply redraws only the button; the worn title moves up in the list when initRes()
        // next runs.
        wearing.send([index] { return OnlineManager::sharedManager()->getHeroTitle(index); },
                     {this, &CCBHeroTitleLayer::checkButtonState});
    }

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) override {
        // Until the list stands there is nothing to point at, and the tutorial gets null.
        if (step != lesson || entries.empty()) return nullptr;
        if (subStep == choose) return entries.front().button;
        return subStep == wear ? static_cast<Node*>(BtnGet) : static_cast<Node*>(BtnClose);
    }

    struct Entry {
        const HeroTitleinfo_t* title;
        QzSelectButton* button;
    };

    UserDataEx& ex = *UserDataEx::shareInstance();
    std::vector<Entry> entries; // from the top
    const HeroTitleinfo_t* selected = nullptr;
    PendingRequest asking{Cmd::getEventCount, "GET_ALL_HEROTITLE_INFO"};
    PendingRequest wearing{Cmd::useHeroTitle, "GET_HERO_TITLE_OR_DOWN"};
};

} // namespace

CCB_PANEL(CCBHeroTitleLayer)
