/*
 * Builds a scene's layers from their pictures and moves them with the view. A layer's content size
 * grows with each picture that could be made, and the endless band later uses that width as its
 * length. Each frame the far, middle and near layers either slide in proportion to the view or run
 * on by themselves, as the scene's Marquee flag says. The land layer is not moved here and simply
 * goes with the world.
 */
#include "BattleScene/BattleMap.h"

#include "AudioResource.h"
#include "BattleScene/MapCoord.h"
#include "Controlls/CRUtils.h"
#include "Controlls/Placement.h"
#include "Global.h"
#include "ResourcesManager/BattleSceneConf.h"
#include "engine/actions.h"

BattleSubBGNode* BattleSubBGNode::createNearScene(const SceneLayer_t& layer) {
    return layer.pictures.empty() ? nullptr : new BattleSubBGNode(layer);
}

BattleSubBGNode::BattleSubBGNode(const SceneLayer_t& layer) : width(layer.width) {
    position.y = layer.posY;
    for (const MissionBG_t& entry : layer.pictures) {
        Sprite* const picture =
            place(this, Sprite::create(entry.pic), {entry.fPosX, entry.fPosY}, Anchor::bottomLeft);
        if (!picture) continue;
        picture->flipX = entry.flipX;
        const Rect box = picture->getBoundingBox(), all = getBounds();
        setContentSize({std::max(all.width, box.right()), std::max(all.height, box.top())});
    }
}

// While the view crosses the whole map, the layer crosses just its own width.
void BattleSubBGNode::slideWith(float view, float mapLength) {
    const float screen = Global::_screen_width;
    // On a map no wider than the screen the division would fail or change sign, so the layer stays
    // put. Example: screen 1000, map 3000, width 1500, view 2000 gives 2000 - 2000 / 2000 * 500 =
    // 1500, and the right ends of layer, map and screen meet at 3000.
    if (mapLength > screen) position.x = view - view / (mapLength - screen) * (width * scaleX - screen);
}

void BattleSubBGNode::recreateBackGround(float speed) {
    position.x -= speed;
    const float origin = MapCoord::layerToScreen(position).x, extent = getContentSize().width;
    const float leftEnd = -Global::_screen_width / 2; // of the band
    for (Node* picture : getChildren()) {
        const float right = origin + picture->getBoundingBox().right() * scaleX;
        // Example: with leftEnd at -480 and an unscaled extent of 2000, a right edge at -481 jumps
        // to 1519. That is just inside the other end at 1520, so the picture does not jump back in
        // the next frame.
        if (right < leftEnd) picture->position.x += extent;
        else if (right > leftEnd + extent * scaleX) picture->position.x -= extent; // the hero walks back
    }
}

BattleMap::BattleMap(Node& world, const SceneConf_t& scene, float highestLift)
    : world(world), scene(scene),
      farLayer(world.addChild(BattleSubBGNode::createNearScene(scene.farLayer), 0)),
      midLayer(world.addChild(BattleSubBGNode::createNearScene(scene.midLayer), 1)),
      landLayer(world.addChild(BattleSubBGNode::createNearScene(scene.landLayer), 2)),
      nearLayer(world.addChild(BattleSubBGNode::createNearScene(scene.nearLayer), 15)) {
    if (farLayer) {
        farLayer->position.y -= highestLift; // as low as it is ever seen
        reachTop(farLayer);
        farLayer->position.y += highestLift;
    }
    if (!scene.music.empty()) AudioResource::shareAudioResource()->playBgSound("music/" + scene.music);
    if (!scene.Marquee) return;

    const Animation rush = CRUtils::createAni("90_effect_", 1, 8);
    for (const Point spot : {Point{300, 300}, Point{800, 280}})
        place(&world, Sprite::create(), spot)->runAction(Act::forever(Act::animate(rush)));
}

float BattleMap::getBattleMapLength() const { return scene.landLayer.width; }

void BattleMap::resetBackGroud() {
    const std::pair<BattleSubBGNode*, float> layers[] = {{farLayer, 2}, {midLayer, 7}, {nearLayer, 5}};
    for (const auto& [layer, marqueeSpeed] : layers) {
        if (!layer) continue;
        // The view's left edge is the world's x with its sign turned, as the world moves left when
        // the hero walks right.
        if (scene.Marquee) layer->recreateBackGround(marqueeSpeed);
        else layer->slideWith(-world.position.x, getBattleMapLength());
    }
}

void BattleMap::convertoBlack(float seconds) {
    for (const Node* layer : {farLayer, midLayer, landLayer, nearLayer}) {
        if (!layer) continue;
        // For 4 seconds this takes 0.1 down, 3.7 held and 0.1 back, 3.9 in all. Below 0.3 the
        // delay would be negative.
        for (Node* picture : layer->getChildren())
            picture->runAction(
                Act::sequence({Act::fadeTo(0.1, 50), Act::delay(seconds - 0.3), Act::fadeTo(0.1, 255)}));
    }
}
