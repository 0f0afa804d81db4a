/*
 * Reads the table of thrown things into records found by id, and turns the frame ranges in them
 * into animations or ready actions. initAllThrowResource has to run before getConf can find
 * anything. The two create methods are static and use only the effect handed to them, so they need
 * no loaded table. purgeInstance empties the records but keeps the one instance, which can then be
 * filled again.
 */
#include "ResourcesManager/ThrowResource.h"

#include "ResourcesManager/FrameAnimation.h"
#include "engine/actions.h"
#include "engine/files.h"

namespace {

constexpr float throwFrameTime = 0.025f;

// Of several elements with this name the last one counts. No element, or one that lacks any of the
// three fields, gives an empty result; the loader does not treat that as a failure and keeps the
// record without this action.
std::optional<AttackEffectInfo_t> readAction(ConfReader owner, const char* name) {
    const std::vector<ConfReader> elements = owner.children(name);
    if (elements.empty()) return {};

    const ConfReader element = elements.back();
    AttackEffectInfo_t action;
    // Only these three fields are read here, so offset and isScale keep their defaults for thrown
    // things.
    const bool complete = element.require<Str<63>>("fileHead", action.fileHead) &&
                          element.require<i16>("startFrame", action.frameStart) &&
                          element.require<i16>("frameCount", action.frameCount);
    if (!complete) return {};
    return action;
}

} // namespace

ThrowResource* ThrowResource::sharedInstance() {
    static auto* const instance = new ThrowResource;
    return instance;
}

void ThrowResource::purgeInstance() { sharedInstance()->throws.clear(); }

bool ThrowResource::initAllThrowResource() {
    constexpr TableMessages messages{
        "ThrowResource::initAllThrowResource xmlParseDoc throw_resource_config.dat failded",
        "ThrowResource::initAllThrowResource xmlDocGetRootElement throw_resource_config.dat failded"};
    const auto readThrows = [&](ConfReader root) {
        for (ConfReader element : root.children("THROW_RESOURCE")) {
            ThrowResource_t thrown;
            if (!element.read(thrown)) return false;
            thrown.createAction = readAction(element, "CREATE_ACTION");
            thrown.moveAction = readAction(element, "MOVE_ACTION");
            thrown.attackAction = readAction(element, "ATTACK_ACTION");
            throws.add(thrown.id, std::move(thrown));
        }
        return true;
    };
    // The old records are cleared inside the callback, so they stay until Files::load hands over a
    // path.
    return Files::load("config_dat/throw_resource_config.dat", [&](const std::string& path) {
        throws.clear();
        return loadTable(path, false, messages, readThrows);
    });
}

const ThrowResource_t* ThrowResource::getConf(u32 id) const { return throws.find(id); }

Animation ThrowResource::createAnimation(const AttackEffectInfo_t& effect) {
    return FrameAnimation::build(
        FrameAnimation::numbered(effect.fileHead, effect.frameStart, effect.frameCount),
        throwFrameTime,
        FrameAnimation::complainWith("please_chk_pic_throw"));
}

Action* ThrowResource::createAnimate(const AttackEffectInfo_t& effect) {
    return Act::animate(createAnimation(effect));
}
