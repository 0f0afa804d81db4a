// A plain chat screen to start from. It shows what is typed and sends nothing; the game's own chat is
// elsewhere.
#pragma once

#include "engine/edit_box.h"
#include "engine/scroll_view.h"

class ChatLayer : public Layer, public EditBoxDelegate {
public:
    static ChatLayer* create() { return new ChatLayer; }

    void setUser(const std::string& name) { user = name; }
    void setChannel(const std::string& name) { title->text = name; }

private:
    ChatLayer();

    void onEnter() override;
    void editBoxReturned(EditBox*) override { sendCallback(); }
    void sendCallback(); // "@name text" speaks to one
    void addLine(const std::string& text, float fontSize);

    std::string user;
    Ref<Label> title;
    Ref<ScrollView> messages;
    Ref<EditBox> input;
};
