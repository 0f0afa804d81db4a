// One of the townsfolk. Above his name floats the mark of his most urgent task; a tap on him or on that calls
// onTouchEnd. His position is that of his feet, and his tag his id.
#pragma once

#include "Controlls/QzBaseTouchSprite.h"
#include "engine/notifications.h"

struct CmtNPCResource_t;
struct CommunityNPC_t;

class CmtNpc : public QzBaseTouchSprite {
public:
    static CmtNpc* create(const CommunityNPC_t& record, int priority); // null without his look

    void updateState();
    Rect getTouchRect() const override;

private:
    CmtNpc(const CommunityNPC_t& record, const CmtNPCResource_t& look, const Animation& frames);

    Rect person; // his body and his name, within the frames
    Sprite* shopBadge = nullptr;
    Sprite* mark = nullptr;
    int markState = 0; // a kNpcTaskState; 0: none

    Observer tasksChanged{"UPDATE_TASK_LIST_NOTE", this, &CmtNpc::updateState};
};
