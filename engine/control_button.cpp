#include "engine/control_button.h"

#include <algorithm>

static constexpr float titleMargin = 14; // to either side, clear of the frame; an eighth of a small button

ControlButton::ControlButton() : titleLabel(Label::create()) {
    looks[int(State::normal)] = {"", Colors::white, titleLabel->fontSize};
    titleLabel->anchor = Anchor::centre;
    titleLabel->shrinksToFit = true;
}

ControlButton* ControlButton::create(const std::string& title, const std::string& background) {
    ControlButton* const button = create();
    button->setTitle(title);
    if (!background.empty()) button->setBackground(background);
    return button;
}

ControlButton::State ControlButton::getState() const {
    if (!enabled) return State::disabled;
    if (highlighted) return State::highlighted;
    return selected ? State::selected : State::normal;
}

void ControlButton::setTitle(const std::string& title, State state) { looks[int(state)].title = title; }
void ControlButton::setTitleColor(Color color, State state) { looks[int(state)].titleColor = color; }
void ControlButton::setTitleSize(float size, State state) { looks[int(state)].titleSize = size; }

void ControlButton::setBackground(NinePatch* background, State state) {
    looks[int(state)].background = background;
}

void ControlButton::setBackground(const std::string& picture, State state) {
    if (NinePatch* const background = NinePatch::create(picture)) setBackground(background, state);
}

template <class Part> const Part& ControlButton::lookUp(Part Look::*part, State state) const {
    const Part& own = looks[int(state)].*part;
    return own ? own : looks[int(State::normal)].*part;
}

std::string ControlButton::getTitle(State state) const { return *lookUp(&Look::title, state); }
Color ControlButton::getTitleColor(State state) const { return *lookUp(&Look::titleColor, state); }
float ControlButton::getTitleSize(State state) const { return *lookUp(&Look::titleSize, state); }
NinePatch* ControlButton::getBackground(State state) const { return lookUp(&Look::background, state); }

Label* ControlButton::getTitleLabel() const {
    const State state = getState();
    titleLabel->text = getTitle(state);
    titleLabel->color = getTitleColor(state);
    titleLabel->fontSize = getTitleSize(state);
    const float width = std::max(Node::getContentSize().width, 0.0f);
    titleLabel->box = {width - 2 * std::min(titleMargin, width / 8), 0};
    return titleLabel;
}

Size ControlButton::getContentSize() const {
    Size size = Node::getContentSize();
    if (size.width > 0 && size.height > 0) return size;

    const Size background = getBackground() ? getBackground()->getNaturalSize() : Size{};
    Size title;
    if (!getTitleLabel()->text.empty()) {
        title = titleLabel->getContentSize();
        title.width += 2 * titleMargin;
    }
    if (size.width <= 0) size.width = std::max(background.width, title.width);
    if (size.height <= 0) size.height = std::max(background.height, title.height);
    return size;
}

void ControlButton::drawBranch(Canvas& canvas) {
    if (zoomsOnPress && isPressed()) drawZoomed(canvas);
    else Control::drawBranch(canvas);
}

void ControlButton::drawBackground(Canvas& canvas) {
    NinePatch* const background = getBackground(getState());
    if (!background) return;
    background->setContentSize(getContentSize());
    background->position = getContentSize().at(background->anchor);

    // Its own opacity and tint are the game's, and come back.
    const auto ownOpacity = std::exchange(background->opacity, background->opacity * opacity / 255);
    const Color ownColor =
        std::exchange(background->color, color == Colors::white ? background->color : color);
    background->visit(canvas);
    background->opacity = ownOpacity;
    background->color = ownColor;
}

void ControlButton::draw(Canvas& canvas) {
    drawBackground(canvas);
    Label* const title = getTitleLabel();
    if (title->text.empty()) return;
    title->position = getContentSize().centre();
    title->opacity = opacity;
    title->visit(canvas);
}
