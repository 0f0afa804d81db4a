/*
 * Builds one of the townsfolk from his record and his look, plays his frames in a loop and keeps
 * the mark above his name in step with his tasks. The constructor first works out the box of his
 * body and name, since the name, the badge, the mark and the touch area are all placed by it. The
 * mark is set once at the end of construction, and again with each UPDATE_TASK_LIST_NOTE.
 */
#include "Community/CmtLayer/CmtNpc.h"

#include "Community/CmtLayer/CmtWalker.h"
#include "Community/Control/PanelEffects.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/FrameAnimation.h"
#include "ResourcesManager/GameData.h"
#include "UserDataEx.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"

CmtNpc* CmtNpc::create(const CommunityNPC_t& record, int priority) {
    const CmtNPCResource_t* const look = GameData::getNpcResourceConf(record.ResourceID);
    if (!look) return nullptr;

    const Animation frames =
        FrameAnimation::build(FrameAnimation::numbered(look->resFile, look->frameStart, look->frameCount),
                              FrameAnimation::frameTime,
                              FrameAnimation::complainWith("CmtNpc_tip_1"));
    if (frames.frames.empty()) return nullptr;

    auto* const npc = new CmtNpc(record, *look, frames);
    npc->setTouchPriority(priority);
    return npc;
}

CmtNpc::CmtNpc(const CommunityNPC_t& record, const CmtNPCResource_t& look, const Animation& frames) {
    constexpr float nameHeight = 36;

    tag = record.npcID;
    name = formatText("Npc%d", record.npcID);
    setFrame(frames.frames.front());
    runAction(Act::forever(Act::animate(frames)));

    // The body is taken to stand in the middle of the frame, which may be larger. With a frame of
    // 200 by 200 and a body of 80 by 120, the feet are at (100, 40), the box is {60, 40, 80, 156}
    // with the name's 36 on top, and the anchor is (0.5, 0.2), so that position means the feet.
    const Size size = getContentSize(), body = look.contentSize;
    const Point feet = size.centre() - Point{0, body.height / 2};
    person = {feet.x - body.width / 2, feet.y, body.width, body.height + nameHeight};
    anchor = {0.5f, feet.y / size.height};
    position = record.pos;
    setZOrder(CmtWalker::depthAt(position.y));

    if (Sprite* const shade = addChild(Sprite::create("public/public_role_shade.png"), -1))
        shade->position = feet;
    addLabel(this, record.name, 20, person.at(Anchor::top), Colors::white, Anchor::top)->outline.width = 2;
    if (record.secretShop == 1)
        shopBadge = place(this,
                          Sprite::create("CCBCommunityResource/secrtshop.png"),
                          person.at(Anchor::top),
                          Anchor::bottom);
    updateState();
}

void CmtNpc::updateState() {
    const std::vector<TaskState> tasks = UserDataEx::shareInstance()->getNpcTasks(tag);
    // Only the first task counts, so the mark depends on the order in which getNpcTasks lists
    // them.
    const int state = tasks.empty() ? 0 : tasks.front().state;
    // An unchanged state leaves the mark alone, so its bobbing does not start anew with every
    // notice.
    if (std::exchange(markState, state) == state) return;

    // Badge and mark hang from the same point, so the badge gives way while there is a task.
    if (shopBadge) shopBadge->visible = state == 0;
    if (mark) std::exchange(mark, nullptr)->removeFromParent();
    if (state == 0) return;

    mark = place(this,
                 Sprite::create(formatText("public/mark_%d.png", state)),
                 person.at(Anchor::top),
                 Anchor::bottom);
    if (mark) mark->runAction(PanelEffects::bobbing());
}

Rect CmtNpc::getTouchRect() const {
    Rect rect = person;
    // Makes room for what floats above the name, which lies outside the box.
    if (mark || shopBadge) rect.height += 60;
    return rect;
}
