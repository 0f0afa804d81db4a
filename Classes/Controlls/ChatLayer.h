// A plain chat screen to start from. It shows what is typed and sends nothing. Nothing in the game opens it:
// its chat is in Community/Chat.
#pragma once

#include "engine/edit_box.h"
#include "engine/scroll_view.h"

class ChatLayer : public Layer, public EditBoxDelegate {
public:
    using Queue = std::weak_ptr<const std::vector<std::string>>; // stays its owner's

    static ChatLayer* create() { return new ChatLayer; }

    void setUser(const std::string& name) { user = name; }
    void setChannel(const std::string& name) { title->text = name; }
    void setMessageQueue(Queue queue) { messageQueue = std::move(queue); }
    void setUserQueue(Queue queue) { userQueue = std::move(queue); }

private:
    ChatLayer();

    void onEnter() override;
    void onExit() override;

    void editBoxBegan(EditBox* box) override;
    void editBoxChanged(EditBox* box, const std::string& text) override;
    void editBoxEnded(EditBox* box) override;
    void editBoxReturned(EditBox* box) override;

    void sendCallback();     // "@name text" speaks to one
    void updateUICallback(); // a message in the queue counts as read, and turns to the newest line
    void addLine(const std::string& text, float fontSize);
    void scrollTo(float offset);

    // The next chat screen goes on from these.
    static inline std::size_t messagesRead = 0;
    static inline float scrollPoint = 0;

    Queue messageQueue, userQueue;
    std::string user;
    Ref<Label> title;
    Ref<ScrollView> messages;
    Ref<EditBox> input;
};
