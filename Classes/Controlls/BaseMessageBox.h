// A box with a title, a message and one or two buttons. It stands on the top overlay, and nothing below it
// can be touched until it is answered. Of several, the player sees and answers the newest first.
#pragma once

#include "Controlls/TouchLayer.h"
#include "engine/label.h"

class NinePatch;
class QzButton;

class BaseMessageBox : public TouchLayer {
public:
    using Answer = Callback<Node*>; // gets the button; may be empty, and its target may be gone

    static constexpr auto answeredNote = "DEAL_MSG_BOX";
    static constexpr int buttonPriority = Priority::messageBox - 1; // for whatever is put into a box

    // Of two buttons the first stands on the right. An empty title or message gets no label.
    static BaseMessageBox* create(const std::string& title,
                                  const std::string& message,
                                  bool twoButtons,
                                  Answer first = {},
                                  Answer second = {});

    virtual bool showMessageBox(); // false when it has answered itself instead

    void setTitle(const std::string& text, const std::string& font = Fonts::bold, float size = 24);
    void setMsg(const std::string& text, const std::string& font = Fonts::bold, float size = 22);
    void setMsgAlignment(Align alignment);
    void moveMessage(Point distance);
    void setBtnText(int which, const std::string& text); // 1 or 2

    // Escape takes the cross, the second button or the only one; then it is the first, as Return does.
    void leaveByFirst();

    NinePatch* getWindow() const { return window; } // the parent of all that is seen

    bool onBackKey() override { return true; } // it waits for its answer

    // The two buttons. Each calls its answer while the box still stands, closes it, and posts answeredNote.
    virtual void onFunc1(Node* button);
    void onFunc2(Node* button);

protected:
    BaseMessageBox(
        const std::string& title, const std::string& message, bool twoButtons, Answer first, Answer second);

    Point middle() const; // of the window, in its own space
    void setBtnKeys(const char* first, const char* second);
    void addCloseButton(); // in the corner; it closes without an answer

    NinePatch* window = nullptr;
    Label* titleLabel = nullptr;
    Label* messageLabel = nullptr;
    QzButton* button1 = nullptr;
    QzButton* button2 = nullptr;

private:
    void closeWith(Answer answer, Node* button);

    Answer first, second;
};
