#include "Community/CommunityLayer.h"

#include "Community/SubLayerManager.h"

CommunityLayer::CommunityLayer(bool isFromMission)
    : isFromMission(isFromMission), menuNode(addChild(Node::create(), SubLayerManager::panelZOrder)) {}

Node* CommunityLayer::showSubLayerByTag(kUIMenuTag tag, ShowSubLayerType type) {
    return SubLayerManager::getInstance()->showSubLayerByTag(tag, type);
}

Node* CommunityLayer::getHero() const { return nullptr; }

void CommunityLayer::stopHero() {}
