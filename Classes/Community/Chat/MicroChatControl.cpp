// The chat's corner of the town: its button with the count of unread private lines, and the two newest lines
// of the world. It also shows the notices that the server wants read.
#include "Community/Chat/ChatLineView.h"
#include "Community/Control/QzTips.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/ChatLines.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/timers.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// The panel keeps no messages of its own: it draws from UserData and UserDataEx when a note comes.
// New world lines merely set hasNewLines and are drawn by the next frame's check, while the count
// and the notices are handled at once.
class MicroChatControl : public LayoutPanel<MicroChatControl, Node> {
public:
    static constexpr auto layoutFile = "Chat/MicroChat.ccbi";

private:
    static constexpr double fadeSeconds = 0.3;

    CCB_NODES(Node, Button, Badge, Bar)
    CCB_NODES(Label, LblUnread)
    CCB_NUMBERED(Node, Line, 1, 2) // the newest first
    CCB_SELECTORS(onChatClick)
    CCB_OBSERVE("GLOBAL_MESSAGE_UPDATE", noteNewLine)
    CCB_OBSERVE("MESSAGE_NUMBER_UPDATE", showChatNum)
    CCB_OBSERVE("MESSAGE_RESET_NUM_NOTE", resetChatNum)
    CCB_OBSERVE("HAS_DAILY_NOTE", showChatNum) // a login may bring some
    CCB_OBSERVE("GLOBAL_MESSAGE_SYSTEM", showSystemMsg)
    CCB_OBSERVE("TOWN_BAR_FOLD_NOTE", onBarFolds)
    CCB_OBSERVE("TOWN_MOVIE_NOTE", onMovie)

    void loadLayer() override {
        // What was stored before the panel existed has no note to come, so each part is shown once
        // here.
        refreshMessage();
        showChatNum();
        showSystemMsg();
        schedule(this, &Self::showNewLines, every(0)); // once, however many come in a frame
    }

    void onChatClick() {
        SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::chat, ShowSubLayerType::fresh);
    }

    // The preview

    void noteNewLine() { hasNewLines = true; }
    void showNewLines() {
        if (std::exchange(hasNewLines, false)) refreshMessage();
    }

    void refreshMessage() {
        // This is a sorted copy, so taking lines off its end leaves the store alone.
        std::vector<messageBody> lines = inOrder(UserData::sharedInstance()->globalMessages);
        Bar->visible = !lines.empty();
        for (Node* const room : Line) {
            room->removeAllChildren();
            // Both rooms are emptied before this test, so with a single line the second room goes
            // blank instead of keeping an old preview.
            if (lines.empty()) continue;
            shrinkInto(
                place(room, previewOf(lines.back()), {0, room->getContentSize().height / 2}, Anchor::left),
                room->getContentSize());
            lines.pop_back();
        }
        // The previews are new nodes that know nothing of an earlier fade. If the bar is hidden,
        // they must be made transparent too, or they would show over the unfolded buttons.
        if (!isBarShown) fade(Bar, 0, 0);
    }

    static Node* previewOf(const messageBody& line) {
        constexpr float fontSize = 18, height = 26;
        Node* const preview = Node::create();
        float x = 0;
        const auto add = [&](Node* part) {
            // Each part is followed by 5 points, the last one too: parts of 40 and 60 put x at 45
            // and then 110, which becomes the preview's width.
            x += place(preview, part, {x, height / 2}, Anchor::left)->getContentSize().width + 5;
        };
        const auto addWord = [&](const std::string& word, Color color) {
            Label* const label = Label::create(word, Fonts::bold, fontSize);
            label->color = color;
            add(label);
        };

        if (isSystemLine(line)) {
            addWord(getLocalString("MicroChatControl_tip_1") + getLocalString("chat_colon"),
                    Colors::lightRed);
        } else {
            addWord(formatLocalString("txt_new_re_vip", line.VipLevel), Colors::gold);
            addWord(formatLocalString("CCBChatLayer1_tip_16", fitToShow(line.Nick)) +
                        getLocalString("chat_colon"),
                    Colors::yellow);
        }
        // A width of 0 keeps the preview on one line. The limits are doubled for plain ASCII text,
        // to 40 and 32 characters.
        add(createColorLabelTTF(line, fontSize, 0, line.IsJson ? 20 : 16));
        preview->setContentSize({x, height});
        return preview;
    }

    // The town's buttons unfold into its place.
    void onBarFolds(const bool* isFolded) {
        // The state is kept for refreshMessage, which may run long after the fold. A note without
        // a value counts as folded, and the bar is shown.
        isBarShown = !isFolded || *isFolded;
        fade(Bar, fadeSeconds, isBarShown ? 255 : 0);
    }

    // Opacity is not inherited.
    static void fade(Node* branch, double seconds, u8 to) {
        // An earlier fade still under way would go on changing the opacity against the new one.
        // This ends any other action on these nodes as well.
        branch->stopAllActions();
        if (seconds > 0) branch->runAction(Act::fadeTo(seconds, to));
        else branch->opacity = to;
        for (Node* child : branch->getChildren()) fade(child, seconds, to);
    }

    // The whole corner is hidden while the movie runs; a note without a value brings it back.
    void onMovie(const bool* isOver) { visible = !isOver || *isOver; }

    // Unread lines

    void showChatNum() {
        const u32 unread = UserDataEx::shareInstance()->unreadFriendMessages;
        LblUnread->text = std::to_string(unread);
        Badge->visible = unread != 0;
        // Each update starts the pulse anew. Without the stop, several would run at once, and
        // without the reset a button caught in mid-pulse would stay enlarged when the count drops
        // to 0.
        Button->stopAllActions();
        Button->setScale(1);
        if (unread != 0)
            Button->runAction(Act::forever(Act::sequence({Act::scaleTo(0.5, 1.1f), Act::scaleTo(0.5, 1)})));
    }

    void resetChatNum() {
        // This comes first, since showChatNum draws the count as it stands at that moment.
        countUnreadLines(0);
        showChatNum();
    }

    // Also what came while there was no town.
    void showSystemMsg() {
        // The list is taken out of UserDataEx before the first box opens, so a notice is not shown
        // again when the next note calls this.
        for (const std::string& text : std::exchange(UserDataEx::shareInstance()->forcedNotices, {}))
            QzTopLayer::getInstance()->showOKMsgBox(
                text, Align::centre, getLocalString("dialog_notice_title"), getLocalString("str_known"));
    }

    bool isBarShown = true;
    bool hasNewLines = false;
};

} // namespace

CCB_PANEL(MicroChatControl)
