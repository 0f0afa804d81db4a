// What thrown things look like, and where they hit. How they fly is in ThrowAttackConfig.
#pragma once

#include "ResourcesManager/UnitResource.h"

struct ThrowResource_t {
    CONF_FIELDS((u32, id, required, "ID"),
                (Point, collideStart),
                (Point, explodeStart),
                (Size, contentSize),
                (Size, explodeSize),
                (i32, attackCount, required),
                (f32, hitRecover, required),
                (i32, underAttackIndex, required),
                (f32, fScale, 1.0f))

    std::optional<AttackEffectInfo_t> createAction, moveAction, attackAction;
};

class ThrowResource {
public:
    static ThrowResource* sharedInstance();
    static void purgeInstance();

    bool initAllThrowResource(); // after a failure, the records read so far stay
    const ThrowResource_t* getConf(u32 id) const;

    static Animation createAnimation(const AttackEffectInfo_t& effect);
    static Action* createAnimate(const AttackEffectInfo_t& effect);

private:
    RecordMap<u32, ThrowResource_t> throws;
};
