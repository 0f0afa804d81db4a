/*
 * Plays the lines of a task's talk one at a time, typing each out, and reports to the listener and
 * the server at the end. create() picks the lines for the given state and puts the player's name
 * into them, so that the clip holds finished text. After that, taps drive it: play() sets up a
 * line, a timer adds characters through showCharacters(), and touchBegan() decides between
 * completing the line, the next line and finish(). nextLine already points past the line on show,
 * which is therefore lines[nextLine - 1].
 */
#include "Tutorial/MovieClip.h"

#include "Controlls/CRUtils.h"
#include "Controlls/Placement.h"
#include "Controlls/TouchLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/UnitResource.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/timers.h"
#include "engine/utf8.h"

#include <algorithm>

namespace {

constexpr int theHeroSpeaks = 0;
constexpr Size textBox{480, 130};
constexpr float clearOfBust = 130; // how far the text stands from the middle of the screen

// What is put in is not searched again.
void replace_all(std::string& text, const std::string& what, const std::string& with) {
    // An empty text is found at every position, so the loop would never end.
    if (what.empty()) return;
    for (auto at = text.find(what); at != text.npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
}

struct Speaker {
    std::string name, bust;
};

// The last two digits choose the picture, without a leading zero: 1203 gives bust_3.jpg.
std::string bustOf(u32 resourceId) { return formatText("bust/bust_%d.jpg", resourceId % 100); }

Speaker theHero() {
    const UserData& player = *UserData::sharedInstance();
    const UnitResource_t* const look = UnitResource::sharedInstance()->getUnitResConf(player.hero->roleId);
    return {player.nickname, look ? bustOf(look->id) : ""};
}

// In a mission's talk the others are its monsters; in any other it is the task's NPC.
Speaker theOther(const TaskConfig_t& task, int speaker) {
    // For a mission the number in the line is a monster's id. Otherwise it only says that the hero
    // is not speaking, and the NPC comes from the task.
    if (task.finishType == TaskConfig_t::passMission) {
        const MonsterUnitConf* const monster = GameData::getMonsterConf(speaker);
        return monster ? Speaker{monster->name, bustOf(monster->resourceId)} : Speaker{};
    }
    const CommunityNPC_t* const npc = GameData::getNpcConf(task.npcID);
    if (!npc) return {};
    const CmtNPCResource_t* const look = GameData::getNpcResourceConf(npc->ResourceID);
    return {npc->name, look ? formatText("bust/%s", look->bustImage) : ""};
}

} // namespace

MovieClip* MovieClip::create(int taskId, kClipState state, MovieOver* listener) {
    const TaskConfig_t* const task = GameData::getTaskConf(taskId);
    if (!task) return nullptr;

    const int count = int(task->talks.size());
    const int split = std::clamp(task->overIndex, 0, count);
    const int first = state == kClipState::afterWin ? split : 0;
    const int end = state == kClipState::beforeBattle ? split : count;

    std::vector<Line> lines;
    for (int i = first; i < std::min(std::max(end, first + 1), count); ++i) { // the first plays in any case
        Line& line = lines.emplace_back(Line{task->talks[i].talkRoleID, task->talks[i].msg});
        replace_all(line.text,
                    LocalLanguage::getLocalString("str_name_place_holder"),
                    UserData::sharedInstance()->nickname);
    }
    auto* const clip = new MovieClip(taskId, std::move(lines), listener);
    if (state == kClipState::afterWin) {
        // Taps are still taken during this time, so they do not reach what lies below; they just
        // do nothing.
        clip->isListening = false;
        schedule(clip, &MovieClip::listen, after(0.5));
    }
    return clip;
}

MovieClip::MovieClip(int taskId, std::vector<Line> talk, MovieOver* movieOver)
    : taskId(taskId), lines(std::move(talk)), listener(movieOver) {
    name = KeyNames::goOn;
    setTouchPriority(Priority::messageBox);
    setTouchEnabled(true);
    // Sent while the clip is being built, before the caller has added it anywhere.
    if (listener) listener->onMovieOver(false);

    if (Sprite* background = place(this, Sprite::create("public/task_dialog.png"), {}, Anchor::bottomLeft)) {
        background->scaleX = getContentSize().width / background->getContentSize().width;
        background->scaleY = getContentSize().height / background->getContentSize().height;
    }
    page = addChild(Node::create());
    // Without lines the page stays empty, and the first tap that counts goes straight to finish().
    if (!lines.empty()) play();
}

bool MovieClip::touchBegan(const Touch&) {
    if (!isListening) return true;
    if (shown < length) showCharacters(length);
    else if (nextLine < lines.size()) play();
    else finish();
    return true;
}

void MovieClip::play() {
    const Line& line = lines[nextLine++];
    page->removeAllChildren();
    const std::string speaker = showSpeaker(line.speaker);

    // The hero's bust stands on the right, so his text moves left of the middle: on a screen 960
    // wide it is centred at 350, anyone else's at 610.
    const float x = getContentSize().width / 2 + (line.speaker == theHeroSpeaks ? -clearOfBust : clearOfBust);
    textLabel = addLabel(page, "", 22, {x, 140}, Colors::white, Anchor::top);
    textLabel->box = textBox;
    textLabel->align = Align::left;
    addLabel(textLabel,
             LocalLanguage::formatLocalString("str_name_title", speaker),
             22,
             {0, textBox.height},
             Colors::title,
             Anchor::bottomLeft);

    // Counted in characters, as showCharacters() cuts by characters; a count of bytes would be too
    // high for text outside ASCII.
    length = Utf8::length(line.text);
    shown = 0;
    // Thirty characters a second, so a line of 60 takes two seconds.
    schedule(this, &MovieClip::typeNext, every(1.0 / 30));
}

std::string MovieClip::showSpeaker(int speaker) {
    const TaskConfig_t* const task = GameData::getTaskConf(taskId);
    // If the task cannot be found, the hero speaks in any case, since the other speaker is looked
    // up through it.
    const bool isHero = speaker == theHeroSpeaks || !task;
    const Speaker who = isHero ? theHero() : theOther(*task, speaker);

    if (SpriteFrame* bust = CRUtils::getJpgImage(who.bust)) {
        const Point corner = isHero ? Anchor::bottomRight : Anchor::bottomLeft;
        place(page, Sprite::create(bust), getContentSize().at(corner), corner)->flipX = isHero;
    }
    return who.name;
}

void MovieClip::showCharacters(std::size_t count) {
    shown = count;
    textLabel->text = Utf8::first(lines[nextLine - 1].text, shown);
    if (shown < length) return;
    // The timer stops here whether typing or a tap completed the line, so the marks are added
    // once.
    unschedule(this, &MovieClip::typeNext);
    addEndMarks(); // after the last line too, which waits for a tap like the others
}

void MovieClip::addEndMarks() {
    const Point where{textLabel->getBoundingBox().right() - 10, 40};
    place(page, Sprite::create("public/talk_end2.png"), where);
    if (Sprite* mark = place(page, Sprite::create("public/talk_end1.png"), where))
        mark->runAction(Act::forever(Act::sequence({Act::moveBy(0.3, {0, -5}), Act::moveBy(0.3, {0, 5})})));
}

void MovieClip::finish() {
    if (listener) listener->onMovieOver(true);
    const TaskConfig_t* const task = GameData::getTaskConf(taskId);
    // Only a task that consists of the talk itself is reported here; a talk around a mission
    // changes nothing on the server.
    if (task && task->finishType == TaskConfig_t::talkToNpc)
        OnlineManager::sharedManager()->userSetTask(taskId, 1);
    removeFromParent();
}
