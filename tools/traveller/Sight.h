// What the traveller can see. Of several that fit, he takes the one that is drawn last.
#pragma once

#include "engine/director.h"
#include "engine/layer.h"

#include <ranges>

namespace Sight {

template <class T, class Fits> T* find(Fits&& fits, Node* within = Director::runningScene()) {
    if (!within || !within->visible) return nullptr;
    for (const std::vector<Node*> children = within->getChildren();
         Node * child : children | std::views::reverse)
        if (T* const found = find<T>(fits, child)) return found;
    T* const itself = dynamic_cast<T*>(within);
    return itself && fits(*itself) ? itself : nullptr;
}

template <class T> T* any(Node* within = Director::runningScene()) {
    return find<T>([](const T&) { return true; }, within);
}

template <class T = Node> T* named(std::string_view name, Node* within = Director::runningScene()) {
    return find<T>([name](const T& node) { return node.name == name; }, within);
}

} // namespace Sight
