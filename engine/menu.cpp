#include "engine/menu.h"

MenuItem* MenuItem::create(Node* face, Callback<Node*> handler, Node* pressed) {
    auto* const item = new MenuItem;
    item->setFace(face, pressed);
    item->addHandler(std::move(handler));
    return item;
}

void MenuItem::setFace(Node* newFace, Node* pressed) {
    for (Node* old : {face, pressedFace}) {
        if (old && old->getParent() == this) old->detach();
    }
    face = newFace;
    pressedFace = pressed == newFace ? nullptr : pressed;
    for (Node* one : {face, pressedFace}) {
        if (!one) continue;
        one->anchor = Anchor::bottomLeft;
        one->position = {};
        one->visible = one == face;
        addChild(one, -1);
    }
}

Size MenuItem::getContentSize() const {
    return face ? face->getBoundingBox().size() : Control::getContentSize();
}

void MenuItem::registerForTouches() {
    const Node* const menu = dynamic_cast<Menu*>(getParent());
    Touches::addTargeted(this, (menu ? menu : this)->getTouchPriority(), swallowsTouches);
}

void MenuItem::drawBranch(Canvas& canvas) {
    if (pressedFace) {
        pressedFace->visible = highlighted;
        if (face) face->visible = !highlighted;
    }
    if (isPressed() && !pressedFace) drawZoomed(canvas);
    else Control::drawBranch(canvas);
}

Menu::Menu() {
    setTouchPriority(defaultPriority);
    setTouchEnabled(true);
}

Menu* Menu::create(const std::vector<MenuItem*>& items) {
    auto* const menu = new Menu;
    for (MenuItem* item : items) menu->addChild(item);
    return menu;
}

void Menu::registerForTouches() {
    for (Node* child : getChildren()) {
        auto* const item = dynamic_cast<MenuItem*>(child);
        if (item && item->isOnStage() && item->isTouchEnabled()) item->registerForTouches();
    }
}
