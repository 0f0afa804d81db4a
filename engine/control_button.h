// A title on a stretched background, both of which may differ from state to state.
#pragma once

#include "engine/control.h"
#include "engine/label.h"
#include "engine/sprite.h"

#include <array>

// Its opacity reaches its title and background, not its children.
class ControlButton : public Control {
public:
    enum class State { normal, highlighted, selected, disabled };

    ControlButton();
    static ControlButton* create() { return new ControlButton; }
    static ControlButton* create(const std::string& title, const std::string& background);

    bool selected = false;
    bool zoomsOnPress = true;
    State getState() const; // disabled goes before highlighted, and that before selected

    // A state that was given none has the normal one's.
    void setTitle(const std::string& title, State state = State::normal);
    void setTitleColor(Color color, State state = State::normal);
    void setTitleSize(float size, State state = State::normal);
    void setBackground(NinePatch* background, State state = State::normal);
    void setBackground(const std::string& picture, State state = State::normal);
    std::string getTitle(State state = State::normal) const;
    Color getTitleColor(State state = State::normal) const;
    float getTitleSize(State state = State::normal) const;
    NinePatch* getBackground(State state = State::normal) const;

    Label* getTitleLabel() const; // for its font and outline; a title that is too long shrinks

    // The content size is the preferred one. A side of 0 follows the background, or the title where that is
    // larger.
    Size getContentSize() const override;
    std::string shownText() const override { return getTitle(getState()); }

protected:
    void draw(Canvas& canvas) override;
    void drawBranch(Canvas& canvas) override;
    void drawBackground(Canvas& canvas);

private:
    struct Look {
        std::optional<std::string> title;
        std::optional<Color> titleColor;
        std::optional<float> titleSize;
        Ref<NinePatch> background;
    };

    template <class Part> const Part& lookUp(Part Look::*part, State state) const;

    std::array<Look, 4> looks; // by state
    Ref<Label> titleLabel;     // no child, nor are the backgrounds: the children are the game's own
};
