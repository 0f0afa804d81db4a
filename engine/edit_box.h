// A field to type into. At most one is open at a time, and gets what the keyboard gives.
#pragma once

#include "engine/control_button.h"

class EditBox;

// Hears what the player does; of what the code sets, nothing. An Object, so that it can be held weakly.
class EditBoxDelegate {
public:
    virtual ~EditBoxDelegate() = default;
    virtual void editBoxBegan(EditBox*) {}
    virtual void editBoxChanged(EditBox*, const std::string& /*text*/) {}
    virtual void editBoxEnded(EditBox*) {}
    virtual void editBoxReturned(EditBox*) {} // after editBoxEnded()
};

// Backgrounds, size and priority are those of a button. A tap opens it; a touch elsewhere, or leaving the
// stage, closes it. Its handlers are called by the Return key, after the delegate: so a form's last field
// sends it.
class EditBox : public ControlButton {
public:
    enum class ReturnType { done, send };

    EditBox();
    static EditBox* create() { return new EditBox; }
    static EditBox* create(Size size, NinePatch* background);

    std::string text;
    std::string placeholder;
    std::string font = Fonts::regular;
    float fontSize = 22;
    Color textColor = Colors::white;
    Color placeholderColor = Colors::grey;
    Align align = Align::left;
    int maxLength = 0; // in characters; 0: no limit
    bool password = false;
    bool singleLine = true;
    ReturnType returnType = ReturnType::done;
    Weak<EditBoxDelegate> delegate;

    void open(); // also while it is hidden
    void close();
    static EditBox* opened();

    // The keyboard, for hosts and tests. What the font lacks is not taken.
    void type(std::string_view characters);
    void pressBackspace();
    void pressReturn();

    void tap() override;
    std::string shownText() const override; // of a password, dots

protected:
    void onExit() override;
    void draw(Canvas& canvas) override;

private:
    template <class News, class... Args> void tell(News news, const Args&... args);
    void drawCaret(Canvas& canvas, Point middle);

    Ref<Label> textLabel;
};
